/*
 * Drives the main window as a user would and checks its menus, its tabbed sheets, the keyboard
 * focus, user rights and the start page. Helpers open the frame, choose a menu entry by its
 * caption, turn to a tab and withhold a right; the tests then look at the sheet in front or at the
 * widget with the focus. Many tests send keys to the frame and not to the field, so they pass only
 * if the focus has come back by itself. Rights are rows in the database, looked up for the user in
 * g_ry_code.
 */
#include "common/globals.h"
#include "groundwork/lists/w_base_template.h"
#include "host/frame/m_main.h"
#include "host/frame/startpage.h"
#include "host/frame/w_frame.h"
#include "host/office/w_user_rights.h"
#include "ledger/documents/w_finance_document.h"
#include "runtime/testing/fingers.h"
#include "tests/support/office.h"
#include "workshop/purchasing/w_jhd_main.h"

#include <QAbstractButton>
#include <QTabBar>
#include <QTimer>

class FrameTest : public Office {
protected:
    w_frame& open() {
        Open("w_main");
        return *static_cast<w_frame*>(openWindow("w_main"));
    }
    // Collects the captions a user can see. Text from the bracket on is cut off, so "确定(&O)" would
    // give "确定".
    static QStringList captions(const QWidget& menu) {
        QStringList found;
        for (const QAction* action : menu.actions())
            if (action->isVisible() && !action->isSeparator())
                found += action->text().section('(', 0, 0);
        return found;
    }
    // Compares only the beginning, because an access key may follow the caption. Returns null if
    // there is no such menu, which tests use to show that one has been withheld.
    static QMenu* menu(w_frame& frame, const QString& caption) {
        for (const QAction* action : frame.findChild<m_main*>()->actions())
            if (action->text().startsWith(caption))
                return action->menu();
        return nullptr;
    }
    // The menu itself must exist, since it is dereferenced. An entry that isn't there is recorded
    // as a failure.
    static void choose(w_frame& frame, const QString& menuCaption, const QString& caption) {
        for (QAction* action : menu(frame, menuCaption)->actions())
            if (action->text().startsWith(caption)) {
                action->trigger();
                Desk::settle();
                return;
            }
        ADD_FAILURE() << "no menu entry " << caption.toStdString();
    }
    // Clicks the tab with the mouse, so the focus moves as it does for a user. Tabs count from 0
    // in the order in which the sheets were opened.
    static void turnTo(w_frame& frame, int tab) {
        QTabBar& tabs = *frame.mdi_1.findChild<QTabBar*>();
        Fingers::click(tabs, tabs.tabRect(tab).center());
        Desk::settle();
    }
    static void withhold(const char* right) {
        // A row in this table takes the right away from the user and doesn't grant it; without a
        // row he has it.
        execute("insert into safe_menu_right (menu_id, user_id) values (?, 'wf')", {right});
    }
};

TEST_F(FrameTest, WindowsOpenFromTheMenuAsSheetsOfTheFrame) {
    w_frame& frame = open();
    choose(frame, "资料", "供应商");
    choose(frame, "销售", "配件销售单");
    EXPECT_EQ(frame.mdi_1.subWindowList().size(), 2);
    Window* const sales = openWindow("w_list_xs");
    ASSERT_TRUE(sales);
    EXPECT_EQ(sales->ParentWindow(), &frame);
    EXPECT_EQ(frame.mdi_1.currentSubWindow()->widget(), sales);
    EXPECT_TRUE(static_cast<w_base_template*>(sales)->dw_main.hasFocus()) << "the arrow keys work at once";
    // Choosing an open window again must not create a second sheet, so the number stays at 2.
    choose(frame, "资料", "供应商"); // comes to the front again
    EXPECT_EQ(frame.mdi_1.subWindowList().size(), 2);
    EXPECT_EQ(frame.mdi_1.currentSubWindow()->widget(), openWindow("w_basic_gongyingshang_info_list_wh"));
}

// Whoever has looked something up goes on where he was.
TEST_F(FrameTest, TheCursorWaitsInItsTab) {
    w_frame& frame = open();
    choose(frame, "财务", "凭证录入");
    choose(frame, "销售", "配件销售单");
    turnTo(frame, 0);
    auto& lines = static_cast<w_finance_document*>(openWindow("w_car_cw_pz"))->dw_2;
    Desk::clickCell(lines, 1, "pz_zy");
    turnTo(frame, 1);
    turnTo(frame, 0);
    // Typed at the frame, so the text reaches the cell only if its editor got the focus back with
    // the tab.
    Desk::type(frame, "货款");
    EXPECT_EQ(lines.GetText().text(), "货款");
}

// Also who has opened the other window himself, with nothing done in the first or in the middle of a line.
TEST_F(FrameTest, ATabTakesTheKeysAgain) {
    w_frame& frame = open();
    choose(frame, "采购", "进货单");
    auto& receipt = *static_cast<w_jhd_main*>(openWindow("w_jhd_main"));
    // Makes sure that the focus is inside the receipt before it sends the key to the focused
    // widget. A failed assertion leaves only this lambda; the test goes on.
    const auto press = [&](int key) {
        QWidget* const focused = QApplication::focusWidget();
        ASSERT_TRUE(focused && (focused == &receipt || receipt.isAncestorOf(focused)));
        Desk::press(*focused, key);
    };
    choose(frame, "销售", "配件销售单");
    turnTo(frame, 0);
    // Nothing in the receipt has been clicked yet, so the new line shows that the sheet takes keys
    // as soon as its tab is chosen.
    press(Qt::Key_Insert);
    ASSERT_EQ(receipt.dw_2.RowCount(), 1);

    Desk::clickCell(receipt.dw_2, 1, "sl");
    // Another sheet is opened and closed before each digit. The cell can end as 42 only if the 4
    // outlives the second change and the 2 is added behind it; an editor that started anew would
    // hold just the 2.
    for (const int digit : {Qt::Key_4, Qt::Key_2}) {
        choose(frame, "资料", "供应商");
        Close(*openWindow("w_basic_gongyingshang_info_list_wh"));
        Desk::settle();
        press(digit);
    }
    EXPECT_EQ(receipt.dw_2.GetText().text(), "42");
}

// Once one has been moved, another comes to the front on return from another program.
TEST_F(FrameTest, TabsStayWhereTheyAre) {
    w_frame& frame = open();
    choose(frame, "资料", "供应商");
    choose(frame, "采购", "进货单");
    QTabBar& tabs = *frame.mdi_1.findChild<QTabBar*>();
    const QPoint from = tabs.tabRect(0).center(), to = tabs.tabRect(1).center();
    // The event carries a pressed left button, so that moves between press and release count as
    // dragging.
    const auto mouse = [&](QEvent::Type type, const QPoint& place) {
        QMouseEvent event(type, place, tabs.mapToGlobal(place), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(&tabs, &event);
    };
    mouse(QEvent::MouseButtonPress, from);
    // Drags the first tab to the middle of the second in steps of 5 pixels. If tabs could be
    // moved, 进货单 would then be at index 0.
    for (int x = from.x(); x < to.x(); x += 5)
        mouse(QEvent::MouseMove, {x, from.y()});
    mouse(QEvent::MouseButtonRelease, to);
    EXPECT_EQ(tabs.tabText(1), "进货单");
}

TEST_F(FrameTest, AToolbarKeepsTheKeysInItsTab) {
    w_frame& frame = open();
    choose(frame, "销售", "配件销售单");
    choose(frame, "资料", "供应商");
    turnTo(frame, 0);
    QAbstractButton* const payment = static_cast<w_base_template*>(openWindow("w_list_xs"))->dw_toolbar.button("收款");
    // The limit of 20 ends the loop if the button can't be reached by Tab, and the assertion below
    // then reports it.
    for (int stop = 0; stop < 20 && !payment->hasFocus(); ++stop)
        Desk::press(*QApplication::focusWidget(), Qt::Key_Tab);
    ASSERT_TRUE(payment->hasFocus());
    turnTo(frame, 1);
    turnTo(frame, 0);
    EXPECT_TRUE(payment->hasFocus());
}

// Whoever goes on without leaving the menu bar by Esc finds himself where he was.
TEST_F(FrameTest, TheMenuBarGivesTheKeysBack) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    w_frame& frame = open();
    choose(frame, "资料", "供应商");
    const auto& list = static_cast<w_base_template&>(*openWindow("w_basic_gongyingshang_info_list_wh")).dw_main;
    // Moves the focus to the menu bar by Alt and checks that it got there, since the steps below
    // would prove nothing otherwise.
    const auto enterMenuBar = [&] {
        Desk::press(frame, Qt::Key_Alt);
        ASSERT_TRUE(frame.findChild<m_main*>()->hasFocus());
    };
    enterMenuBar();
    Desk::press(frame, Qt::Key_F, Qt::ControlModifier);
    // Asks the frame for its own focus widget, because the lookup window has the application's
    // focus at this moment. The list must already be the one to return to.
    EXPECT_EQ(frame.focusWidget(), &list);
    Close(*openWindow("w_lookup"));
    Desk::settle();
    EXPECT_TRUE(list.hasFocus());

    enterMenuBar();
    // Another top-level window takes the activation and so stands in for a different program.
    QWidget other;
    other.show();
    other.activateWindow();
    Desk::settle();
    frame.activateWindow();
    Desk::settle();
    EXPECT_TRUE(list.hasFocus());

    choose(frame, "采购", "进货单");
    auto& receipt = *static_cast<w_jhd_main*>(openWindow("w_jhd_main"));
    Desk::press(receipt, Qt::Key_Insert);
    Desk::clickCell(receipt.dw_2, 1, "sl"); // its editor goes while the menu bar has the keys
    enterMenuBar();
    Desk::press(frame, Qt::Key_Escape);
    // Typed after Esc without another click, so the cell's editor must have been opened again.
    Desk::type(frame, "7");
    EXPECT_EQ(receipt.dw_2.GetText().text(), "7");

    frame.findChild<m_main*>()->setFocus(); // as after Alt and a letter, and a click on the caption of that menu
    Desk::type(frame, "89");
    // The new digits are added to the 7 typed before. Had the text been selected on return, only
    // 89 would be left.
    EXPECT_EQ(receipt.dw_2.GetText().text(), "789");
}

TEST_F(FrameTest, WhatIsNotSavedIsInFrontWhenTheProgramAsks) {
    w_frame& frame = open();
    choose(frame, "系统", "用户与权限");
    auto& users = *static_cast<w_base_template*>(openWindow("w_users"));
    // Leaves a new user unsaved, and the next sheet then covers it.
    users.dw_toolbar.button("增加")->click();
    choose(frame, "销售", "配件销售单");
    ASSERT_NE(frame.mdi_1.currentSubWindow()->widget(), &users);
    // The third answer calls off the closing. The frame has to stay open, with the unsaved sheet
    // in front and the focus inside it.
    Desk::answer(3);
    Close(frame);
    Desk::settle();
    ASSERT_TRUE(frame.isOpen());
    EXPECT_EQ(frame.mdi_1.currentSubWindow()->widget(), &users);
    EXPECT_TRUE(frame.isAncestorOf(QApplication::focusWidget()));
    Desk::answer(2);
    // Puts off the closing until the event loop below runs. Closed before exec, the frame could no
    // longer end that loop and the test would hang.
    QTimer::singleShot(0, [&] { Close(frame); });
    QCoreApplication::exec(); // ends with the frame
}

TEST_F(FrameTest, AClosedSheetGivesWayToTheOneUsedBefore) {
    w_frame& frame = open();
    choose(frame, "销售", "配件销售单");
    choose(frame, "系统", "用户与权限");
    choose(frame, "资料", "供应商");
    // The sheets were last used in the order users, suppliers, sales, while the tabs stand as
    // sales, users, suppliers. When sales is closed, going by use gives suppliers and going by the
    // neighbouring tab gives users, so the two rules can be told apart.
    choose(frame, "销售", "配件销售单");
    for (const char* const closed : {"w_list_xs", "w_users"}) { // the one in front, one behind it
        Close(*openWindow(closed));
        Desk::settle();
        const QMdiSubWindow* const front = frame.mdi_1.currentSubWindow();
        ASSERT_TRUE(front);
        EXPECT_EQ(front->widget(), openWindow("w_basic_gongyingshang_info_list_wh"));
        // The sheet that comes forward must still fill the whole area.
        EXPECT_EQ(front->size(), frame.mdi_1.viewport()->size()) << closed;
    }
}

TEST_F(FrameTest, ASheetCanBeUsedWithoutTheMouse) {
    w_frame& frame = open();
    for (const auto& [menu, caption] : {std::pair("代办保险", "代办保险登记"), {"财务", "凭证报表统计"}}) {
        choose(frame, menu, caption);
        const QWidget* const sheet = frame.mdi_1.currentSubWindow()->widget();
        // The focus must be on a control inside the sheet. On the sheet itself, keys would reach
        // no field.
        EXPECT_TRUE(QApplication::focusWidget() != sheet && sheet->isAncestorOf(QApplication::focusWidget()))
            << caption;
    }
}

TEST_F(FrameTest, WithheldRightsAreNotOffered) {
    // The three rows show the kinds of rights: one window, a whole menu and one action wherever it
    // occurs.
    withhold("w_list_xs");
    withhold("menu_stock");
    withhold("action_delete");
    w_frame& frame = open();
    EXPECT_FALSE(captions(*menu(frame, "销售")).contains("配件销售单"));
    EXPECT_TRUE(captions(*menu(frame, "销售")).contains("销售退货单"));
    EXPECT_FALSE(menu(frame, "库存"));
    // w_list_kc has no row of its own; it is refused because its menu is withheld. Hiding entries
    // is not enough, since one window can open another.
    for (const auto& [window, mayOpen] : {std::pair("w_list_kc", false), {"w_list_xs", false}, {"w_list_xsth", true}})
        EXPECT_EQ(mayRaise(window), mayOpen) << window << ", from another window";

    choose(frame, "系统", "用户与权限");
    auto* const users = static_cast<w_base_template*>(openWindow("w_users"));
    EXPECT_TRUE(users->dw_toolbar.button("增加")->isVisible());
    EXPECT_TRUE(users->dw_toolbar.button("删除")->isVisible()) << "for who was added by mistake";
    Open("w_basic_gongyingshang_info_list_wh");
    EXPECT_TRUE(static_cast<w_base_template*>(openWindow("w_basic_gongyingshang_info_list_wh"))
                    ->dw_toolbar.button("删除")
                    ->isHidden());
    // Answers the box that refuses the event, after which TriggerEvent returns -1.
    Desk::answer(1); // nor by a key or a panel
    EXPECT_EQ(users->TriggerEvent("ue_del"), -1);
    EXPECT_TRUE(Desk::lastBox().text.contains("权限"));
}

// Given to everybody until it is taken from one of them.
TEST_F(FrameTest, WhoeverMayNotTakeMoneyDoesSoFromNoWindow) {
    execute("insert into qx_user (user_code, operid, fopername, password) values ('wf', '01', '王芳', 'x')");
    w_frame& frame = open();
    // Lists the captions about money that a user meets in these windows, from the menu 操作 and from
    // visible buttons. The windows are opened one at a time because that menu belongs to the sheet
    // in front. Repeated captions are kept, so the text also shows how many ways there are.
    const auto ways = [&] {
        QStringList found;
        for (const char* const name : {"w_list_wtd", "w_list_xs", "w_list_xsth", "w_list_cgjh", "w_list_cgth",
                                       "w_jhd_main", "w_car_cw_ys_detail", "w_car_cw_yf_detail"}) {
            OpenSheet(name, frame);
            Desk::settle();
            QStringList offered = captions(*menu(frame, "操作"));
            for (const auto* const button : openWindow(name)->findChildren<QAbstractButton*>())
                if (button->isVisible())
                    offered << button->text();
            for (const QString& caption : offered)
                if (QStringList{"收款", "付款", "退款", "入账", "新增"}.contains(caption))
                    found << caption;
            Close(*openWindow(name));
        }
        return found.join(' ').toStdString();
    };
    // Switches the right over: the first call takes it from wf, the second gives it back. The
    // callback is registered before the window opens.
    const auto clickTheTick = [] {
        Desk::inNextWindow([](Window& opened) {
            auto& rights = static_cast<w_user_rights&>(opened);
            const long row = rights.dw_1.Find("caption = '收款、付款'", 1, rights.dw_1.RowCount());
            Desk::clickCell(rights.dw_1, row, "allowed");
            Desk::click(rights.cb_ok);
        });
        OpenWithParm("w_user_rights", "wf");
    };
    const std::string all = "收款 收款 退款 付款 收款 入账 收款 付款 新增";
    EXPECT_EQ(ways(), all);

    clickTheTick();
    EXPECT_EQ(ways(), "");
    // Raises the events directly, past menu and buttons, to show that the refusal doesn't depend
    // on hiding them.
    for (const auto& [name, event] : {std::pair("w_jhd_main", "ue_fk"), {"w_car_cw_yf_detail", "ue_insert"}}) {
        Open(name);
        Desk::answer(1); // nor by a key
        openWindow(name)->TriggerEvent(event);
        EXPECT_EQ(Desk::lastBox().text, "您没有使用这项功能的权限。");
        Close(*openWindow(name));
    }
    // The row concerns wf alone, so another user still finds every way. The user is set back
    // before the right is returned.
    g_ry_code = "lim";
    EXPECT_EQ(ways(), all) << "a colleague";
    g_ry_code = "wf";
    clickTheTick();
    EXPECT_EQ(ways(), all);
}

TEST_F(FrameTest, ANewCompanyNameShowsAtOnce) {
    w_frame& frame = open();
    // The callback types into the field that has the focus at the start and saves with Alt and S.
    // It has to be queued before the menu entry opens the window.
    Desk::inNextWindow([](Window& letterhead) {
        Desk::type(letterhead, "新名字");
        Desk::press(letterhead, Qt::Key_S, Qt::AltModifier);
    });
    choose(frame, "系统", "企业资料");
    st_microhelp_status status;
    frame.microhelp.read_default_status(status);
    EXPECT_EQ(status.text_1.text(), "新名字");
}

// A misspelt name would take an entry or a right away without a word.
TEST_F(FrameTest, MenusAndRightsNameWindowsThatExist) {
    dataObjectMissing = nullptr; // windows of other tests want theirs
    QStringList opened;
    for (const MainMenu& menu : mainMenus())
        for (const MenuGroup& group : menu.groups)
            for (const MenuEntry& entry : group.entries) {
                opened << entry.window;
                // Both names may be empty; otherwise each must be the name of a window that can be
                // created.
                for (const QString& name : {entry.window, entry.right})
                    EXPECT_TRUE(name.isEmpty() || createWindow(name)) << name.toStdString();
            }
    for (const WindowAction& action : windowActions()) {
        const auto window = createWindow(action.window);
        EXPECT_TRUE(window && window->hasEvent(action.event)) << action.window.toStdString();
    }

    for (const GuardedAction& action : guardedActions())
        for (const QString& event : action.events)
            EXPECT_TRUE(!event.startsWith("w_") || createWindow(event)) << event.toStdString();

    int asked = 0;
    for (const QString& name : windowNames()) {
        // While each window is created, every right it asks for by a window's name must belong to
        // a window in the menu. The hook grants everything, so that creation isn't cut short.
        ScriptObject::mayRaise = [&](const QString& event) {
            asked += event.startsWith("w_");
            EXPECT_TRUE(!event.startsWith("w_") || opened.contains(event))
                << name.toStdString() << " asks for the right to " << event.toStdString();
            return true;
        };
        createWindow(name);
    }
    // The hook refers to local variables of this test and must not outlive them.
    ScriptObject::mayRaise = nullptr;
    // Without this count the test would also pass if no window asked for anything.
    EXPECT_GT(asked, 2) << "choosers ask for the right to the list of their entries";
}

TEST_F(FrameTest, TheMenuOfTheWindowInFrontHasWhatTheRightButtonOffers) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    w_frame& frame = open();
    choose(frame, "资料", "供应商");
    EXPECT_EQ(captions(*menu(frame, "操作")).join(' '), "过滤 查找");
    auto* const list = static_cast<w_base_template*>(openWindow("w_basic_gongyingshang_info_list_wh"));
    // The key must do the same as the entry 查找 in the menu.
    Desk::press(list->dw_main, Qt::Key_F, Qt::ControlModifier);
    EXPECT_TRUE(openWindow("w_lookup"));
    choose(frame, "系统", "用户与权限");
    EXPECT_FALSE(menu(frame, "操作")->menuAction()->isVisible());
}

TEST_F(FrameTest, NobodyAndLostConnectionsHaveNoRights) {
    g_ry_code = "";
    EXPECT_TRUE(captions(*open().findChild<m_main*>()).isEmpty() || !menu(open(), "销售"));
    g_ry_code = "wf";
    sqlca.Disconnect();
    // The rights can't be read without a connection, and that must count as having none.
    Rights rights;
    EXPECT_FALSE(isOffered(mainMenus().front(), rights));
}

TEST_F(FrameTest, EveryEntryHasItsOwnAccessKey) {
    w_frame& frame = open();
    // The menu bar is checked along with the menus, each for itself, because a key may occur again
    // in another menu.
    QList<QWidget*> menus{frame.findChild<m_main*>()};
    for (QMenu* each : frame.findChildren<QMenu*>())
        menus += each;
    for (const QWidget* each : menus) {
        QStringList keys;
        for (const QAction* action : each->actions())
            if (!action->isSeparator())
                keys += action->text().section('&', 1).left(1);
        // The letter after "&" is the key, O in "确定(&O)". An entry without one gives an empty
        // text, and a repeated letter makes the set smaller than the list.
        EXPECT_FALSE(keys.contains(""));
        EXPECT_EQ(QSet<QString>(keys.begin(), keys.end()).size(), keys.size()) << keys.join(' ').toStdString();
    }
}

TEST_F(FrameTest, MenuBarShowsThatItTakesTheKeys) {
    w_frame& frame = open();
    auto* const menu = frame.findChild<m_main*>();
    // Taken before Alt is pressed. The bar must look different while it has the focus and exactly
    // like this again after Esc.
    const QImage idle = Desk::picture(*menu);
    Desk::press(frame, Qt::Key_Alt);
    ASSERT_TRUE(menu->hasFocus());
    EXPECT_NE(Desk::picture(*menu), idle);
    Desk::press(*menu, Qt::Key_Escape);
    EXPECT_EQ(Desk::picture(*menu), idle);
}

TEST_F(FrameTest, StartPageOpensWhatIsClicked) {
    w_frame& frame = open();
    auto* page = frame.findChild<StartPage*>();
    ASSERT_TRUE(page && page->isVisible());
    // Clicks down the page every 10 pixels until the window opens, so the test needs no exact
    // place for the entry.
    for (int y = 0; y < page->height() && !openWindow("w_list_wtd"); y += 10)
        Fingers::click(*page, QPoint(120, y));
    EXPECT_TRUE(openWindow("w_list_wtd"));

    frame.findChild<m_main*>()->actions().first()->trigger(); // in front of the sheets
    Desk::settle();
    Window* const again = openWindow("w_start");
    ASSERT_TRUE(again && again->isVisible());
    page = again->findChild<StartPage*>();
    ASSERT_TRUE(page && page->size() == again->size());
    // The list is already open this time, so the second loop watches for a change of the sheet in
    // front and not for a new window.
    const auto inFront = [&] { return frame.mdi_1.currentSubWindow()->widget(); };
    for (int y = 0; y < page->height() && inFront() == again; y += 10)
        Fingers::click(*page, QPoint(120, y));
    EXPECT_EQ(inFront(), openWindow("w_list_wtd"));
}
