/*
 * Drives the lists that drop down from the cells of a DataWindow, using clicks, keys and raw mouse
 * events as a user would. A list is a top-level window of its own over a child DataStore, so the
 * tests look it up among the application's widgets and check where it stands and which window a
 * click reaches. A choice passes through three stages: highlighted in the list, shown in the cell,
 * and stored once the text is accepted. Many checks therefore compare what is shown with what at()
 * reads.
 */
#include "runtime/view/droplist.h"

#include "runtime/testing/fingers.h"
#include "runtime/values/functions.h"
#include "runtime/view/painter.h"
#include "runtime/window/keyboard.h"
#include "tests/runtime/view/screentest.h"

#include <QMouseEvent>
#include <QWindow>

namespace {
// Puts up a grid of two records whose lists share one source. The part column stores the name and
// allows free typing; the code column shows the name but stores the code.
class Lists : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        // The list's definition has to be known by its name before the grid that refers to it is
        // shown.
        Definition::add(Definition::load(R"(
kind: list
columns:
  name: {heading: 名称, type: text(20)}
  code: {heading: 拼音, type: text(20)}
rows: [[机油, JY], [刹车片, SCP], [刹车盘, SCPA], [轮胎, LT]]
)",
                                         "d_screen_parts"));
        show(R"(
kind: grid
columns:
  part: {heading: 配件, type: text(20), list: {object: d_screen_parts, show: name, store: name, typing: true}}
  code: {heading: 编码, type: text(20), list: {object: d_screen_parts, show: name, store: code, width: 200}}
  note: {heading: 备注, type: text(20)}
)",
             2);
        dw().SetItem(1, "code", "SCP");
    }
    // Finds the visible list, or answers null when none is open. It is asked anew each time, as a
    // closed list may be gone and an old pointer would dangle.
    DropList* list() const {
        for (auto* widget : QApplication::topLevelWidgets())
            if (auto* list = dynamic_cast<DropList*>(widget); list && list->isVisible())
                return list;
        return nullptr;
    }
};

TEST_F(Lists, OpenOnTheirValue) {
    Desk::clickCell(dw(), 1, "code");
    ASSERT_FALSE(list()); // the first click only goes there
    press(Qt::Key_Space);
    ASSERT_TRUE(list());
    // The cell holds SCP, which is the second entry.
    EXPECT_EQ(list()->current(), 2);
    EXPECT_GE(list()->width(), 2 * dw().cellRect(1, "code").width());
    press(Qt::Key_Down);
    press(Qt::Key_Tab); // leaving takes the highlighted entry along
    EXPECT_EQ(at(1, "code"), "SCPA");
    EXPECT_EQ(place(), "1 note");
    EXPECT_FALSE(list());

    // The cursor has moved on to note, so one click goes back to the cell and the second opens its
    // list.
    Desk::clickCell(dw(), 1, "code");
    Desk::clickCell(dw(), 1, "code");
    ASSERT_TRUE(list());
    // Five pixels above the lower edge lies the last entry, 轮胎, whose code is LT.
    const QPoint last(10, list()->viewport()->height() - 5);
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        QMouseEvent event(type, last, list()->viewport()->mapToGlobal(last), Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(list()->viewport(), &event);
    }
    Desk::settle();
    EXPECT_EQ(at(1, "code"), "LT");
    EXPECT_FALSE(list());
}

// Of two that begin alike, one would be taken for the other.
TEST_F(Lists, ShowLongNamesWhole) {
    // The two long names differ in a single character near the end, 达 or 通.
    Definition::add(Definition::load(R"(
kind: list
columns:
  name: {heading: 名称, type: text(60)}
  code: {heading: 编码, type: text(10)}
rows: [[机油, J], [广州市白云区永福国际汽车配件城恒达商行, G1], [广州市白云区永福国际汽车配件城恒通商行, G2]]
)",
                                     "d_screen_suppliers"));
    show(R"(
kind: grid
columns:
  code: {heading: 编码, type: text(20), list: {object: d_screen_suppliers, show: name, store: code}}
  name: {heading: 名称, type: text(60), list: {object: d_screen_suppliers, show: name, store: name, typing: true}}
)",
         1);
    // Both conditions are needed: a name may fit its own field while that field reaches beyond the
    // visible part of the list.
    const auto isWhole = [&](const char* column, long entry) {
        const DataStore& names = *dw().child(column);
        const LayoutObject& name = *names.layout().find("name");
        return Painter::hiddenText({names, names.context()}, name, entry).isEmpty() &&
               Painter::place(name).right() < list()->viewport()->width();
    };
    Desk::clickCell(dw(), 1, "code"); // where the cursor stands already
    ASSERT_TRUE(list());
    EXPECT_TRUE(isWhole("code", 2) && isWhole("code", 3));

    Desk::clickCell(dw(), 1, "name");
    DataStore& names = *dw().child("name");
    // The first filter leaves only the short 机油. Clearing it brings the long names back, and the
    // list must then be wide enough for them, not for what it showed before.
    for (const char* const filter : {"code = 'J'", ""}) { // as scripts set it while the user types
        names.SetFilter(filter);
        names.Filter();
        type("J");
        ASSERT_TRUE(list());
        EXPECT_TRUE(isWhole("name", names.RowCount()));
    }
}

// Not even in the list's own DataWindow
TEST_F(Lists, ADoubleClickOnAnEntryReachesNothingBelow) {
    Desk::clickCell(dw(), 1, "code");
    press(Qt::Key_Space);
    ASSERT_TRUE(list());
    // This point is in the second record, which the list of the first one covers while open.
    const QPoint place = dw().mapToGlobal(dw().cellRect(2, "code").center());
    // Events go to the native window, so Qt itself picks the widget and decides from the time
    // stamps whether two presses make a double click.
    const auto click = [&](QWidget& window, quint64 time) { // as the window system tells it
        QWindow* const receiver = window.windowHandle();
        for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
            QMouseEvent event(type, receiver->mapFromGlobal(place), place, Qt::LeftButton,
                              type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, {});
            event.setTimestamp(time);
            QCoreApplication::sendEvent(receiver, &event);
        }
        Desk::settle();
    };
    click(*list(), 50'000);
    ASSERT_FALSE(list());
    // A tenth of a second later the list is gone and the sheet gets the second click, which must
    // not move the cursor. A click a whole second later is a new one and goes to record 2.
    click(*sheet, 50'100);
    EXPECT_EQ(dw().GetRow(), 1);
    click(*sheet, 51'000);
    EXPECT_EQ(dw().GetRow(), 2);
}

// A dialog's scripts run until it closes, and what they have done with lives as long.
TEST_F(Lists, OfADialogAreClickedWhereTheyAreWiderThanIt) {
    struct Dialog : Window {
        Dialog() {
            setKind(Response);
            Resize(1200, 900);
        }
        DataWindow dw{this, "", {0, 0, 1100, 700}};
    };
    // Open makes the window by this name, so the class has to be registered first.
    static const WindowClass<Dialog> registered("w_screen_dialog");
    // Open returns only when the dialog has closed, so the steps to take inside it are handed over
    // beforehand.
    Desk::inNextWindow([&](Window& window) {
        DataWindow& form = dynamic_cast<Dialog&>(window).dw;
        form.setDefinition(Definition::load(R"(
kind: form
columns:
  code: {heading: 编码, type: text(20), list: {object: d_screen_parts, show: name, store: code}}
  part: {heading: 配件, type: text(20), list: {object: d_screen_parts, show: name, store: name, width: 400}}
)",
                                            "d_screen"));
        form.InsertRow(0);
        Desk::settle();
        // Each column comes twice, so that a list also works when it is opened again after use.
        for (const char* const column : {"code", "part", "code", "part"}) {
            form.SetItem(1, column, "");
            Desk::clickCell(form, 1, column);
            ASSERT_TRUE(list());
            // The lower right corner of a list wider than the dialog lies outside it, where a
            // click could miss the list.
            const QPoint place = list()->geometry().bottomRight() - QPoint(5, 5);
            // The window under the point is looked up again for the release, since the press may
            // already have closed the list.
            for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
                if (QWindow* const receiver = QGuiApplication::topLevelAt(place)) {
                    QMouseEvent event(type, receiver->mapFromGlobal(place), place, Qt::LeftButton,
                                      type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, {});
                    QCoreApplication::sendEvent(receiver, &event);
                    Desk::settle();
                }
            // The std::string makes this compare letters; two plain pointers would compare
            // addresses.
            EXPECT_EQ(form.at(1, column).toString().text(), column == std::string("code") ? "LT" : "轮胎");
            EXPECT_FALSE(list());
        }
    });
    Open("w_screen_dialog");
}

TEST_F(Lists, StayOnTheScreen) {
    const auto room = sheet->screen()->availableGeometry();
    // The sheet hangs over the left edge, then leaves too little room at the right and below, then
    // both at the left and below. The list has to move sideways or open upwards.
    const QPoint corners[]{room.topLeft() - QPoint(60, 0), room.bottomRight() - QPoint(120, 130),
                           room.bottomLeft() - QPoint(60, 130)};
    for (const auto& corner : corners) {
        sheet->move(corner);
        Desk::clickCell(dw(), 2, "code");
        // The cursor goes from record 2 up to record 1, whose field is the one measured below.
        press(Qt::Key_Up);
        press(Qt::Key_Down, Qt::AltModifier);
        ASSERT_TRUE(list());
        EXPECT_TRUE(room.contains(list()->geometry()));
        // cellRect counts from the DataWindow's corner, while the list's geometry is in screen
        // coordinates.
        const auto field = dw().cellRect(1, "code").translated(dw().mapToGlobal(QPoint()));
        EXPECT_FALSE(list()->geometry().intersects(field));
        press(Qt::Key_Escape);
    }
}

// Typing narrows the list, and Enter takes what stands highlighted in it.
TEST_F(Lists, FilteredWhileTyping) {
    DataStore* parts = dw().child("part");
    ASSERT_TRUE(parts);
    // Plays the part of a script: each typed text becomes a filter on the codes, and an empty text
    // lifts it.
    dw().editchanged += [&](long, const DwObject&, const String& text) {
        parts->SetFilter(text.isEmpty() ? String("") : "code like '%" + Escape(Upper(text)) + "%'");
        parts->Filter();
    };
    dw().keydown += [&](long code, long) {
        if (code != Keyboard::Enter)
            return 0;
        // With no entry left there is no current row, and the typed text is kept.
        if (parts->GetRow() > 0) {
            dw().SetItem(dw().GetRow(), "note", parts->GetItemString(parts->GetRow(), "code"));
            dw().SetItem(dw().GetRow(), "part", parts->GetItemString(parts->GetRow(), "name"));
        }
        // Returning 1 suppresses Enter's own effect; the posted Tab moves the cursor on to the
        // next column instead.
        Post(Handle(dw()), 256, Keyboard::Tab);
        return 1;
    };
    Desk::clickCell(dw(), 2, "part");
    type("sc");
    ASSERT_TRUE(list());
    EXPECT_EQ(parts->RowCount(), 2);
    // The first match stands highlighted already, so one step down reaches the second.
    press(Qt::Key_Down);
    EXPECT_EQ(dw().GetText().text(), "刹车盘");
    // Moving the highlight changes the text but must not raise editchanged: no code contains 刹车盘,
    // so that filter would empty the list.
    EXPECT_EQ(parts->RowCount(), 2); // scripts narrow it by what is typed only
    press(Qt::Key_Return);
    EXPECT_EQ(at(2, "part"), "刹车盘");
    EXPECT_EQ(at(2, "note"), "SCPA");
    EXPECT_EQ(place(), "2 code");

    Desk::clickCell(dw(), 1, "part");
    type("xyz"); // fits nothing and stays as typed
    EXPECT_FALSE(list());
    press(Qt::Key_Return);
    EXPECT_EQ(at(1, "part"), "xyz");
}

// The arrow of a date tells the window, which shows a calendar; the day it sets replaces what was typed.
TEST_F(Lists, CalendarInPlaceOfAList) {
    show(R"(
kind: form
columns:
  code: {heading: 编码, type: text(10)}
  paid: {heading: 付款日期, type: datetime, codes: []}
)",
         2);
    QStringList asked;
    // Stands in for the window with the calendar; returning 1 says that the event has been dealt
    // with.
    dw().dropdown += [&] {
        asked << dw().GetColumnName();
        dw().SetItem(1, dw().GetColumnName(), QDate(2017, 1, 5));
        return 1;
    };
    const QRect field = dw().cellRect(1, "paid");
    // The arrow sits at the right end of the field.
    Fingers::click(dw(), {field.right() - 5, field.center().y()});
    EXPECT_EQ(asked.join(' ').toStdString(), "paid"); // at the first click
    press(Qt::Key_Down);
    press(Qt::Key_Up);
    // Down and Up each ask once more, making three. They must not move between the two records
    // here.
    EXPECT_EQ(asked.join(' ').toStdString(), "paid paid paid") << "of this record, not the next";
    asked.clear();
    Desk::clickCell(dw(), 1, "paid");
    // The typed year is still pending when the handler sets the day; it has to be dropped, or it
    // would overwrite that day on leaving.
    type("2016");
    press(Qt::Key_Down, Qt::AltModifier);
    EXPECT_EQ(asked.join(' ').toStdString(), "paid");
    EXPECT_EQ(dw().GetText().text(), "2017-01-05");
    EXPECT_FALSE(dw().isEditing());
    EXPECT_FALSE(list());
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "paid"), "2017-01-05 00:00:00");
}

// Whatever accepts text takes the choice, and Esc takes it back.
TEST_F(Lists, ChoicesWaitLikeTypedText) {
    const auto shown = [&] { return dw().displayText(1, *std::as_const(dw()).layout().find("code")).toStdString(); };
    // An entry is reached by the arrow keys, by letters of its code or by its name. "scp" means
    // SCP, although SCPA begins the same way.
    const struct {
        const char* letters;
        int arrow;
        const char *name, *code;
    } ways[]{{"", Qt::Key_Down, "刹车盘", "SCPA"},
             {"lt", 0, "轮胎", "LT"},
             {"scp", 0, "刹车片", "SCP"},
             {"机", 0, "机油", "JY"}};
    for (const auto& [letters, arrow, name, code] : ways) {
        dw().SetItem(1, "code", "SCP");
        Desk::clickCell(dw(), 1, "code");
        press(Qt::Key_Down, Qt::AltModifier);
        type(letters);
        if (arrow)
            press(arrow);
        // Leaving for another control keeps the choice shown but not stored: at() still reads SCP
        // until AcceptText takes it.
        Desk::click(sheet->after);
        EXPECT_EQ(shown(), name);
        EXPECT_EQ(at(1, "code"), "SCP");
        EXPECT_EQ(dw().AcceptText(), 1);
        EXPECT_EQ(at(1, "code"), code);
    }
    for (const bool isOpen : {true, false}) {
        Desk::clickCell(dw(), 1, "code");
        type("lt");
        if (!isOpen)
            Desk::click(sheet->after);
        press(Qt::Key_Escape);
        // The last way above stored JY, so Esc returns to 机油, whether the list was still open or
        // the choice was already waiting.
        EXPECT_EQ(shown(), "机油") << isOpen;
        EXPECT_FALSE(dw().isEditing());
    }
}

TEST_F(Lists, AreSearchedByAllLettersTyped) {
    Desk::clickCell(dw(), 1, "code");
    type("scpx");
    // The answer is laid ready first, because the message box opens during the Tab and waits for
    // it.
    Desk::answer(1);
    press(Qt::Key_Tab);
    EXPECT_TRUE(Desk::lastBox().text.contains("scpx"));
    // A text that fits no entry keeps the cursor in the cell and the old value in place, and the
    // typed letters are dropped.
    EXPECT_EQ(place(), "1 code");
    EXPECT_EQ(at(1, "code"), "SCP");
    EXPECT_FALSE(dw().isEditing());
    // Taking back the x leaves "lt", which is found again.
    type("ltx");
    press(Qt::Key_Backspace);
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "LT");
    EXPECT_EQ(place(), "1 note");
}

TEST_F(Lists, FindANameByWhatOnlyItContains) {
    Definition::add(Definition::load(R"(
kind: list
empty: 请先增加
columns:
  name: {heading: 名称, type: text(60)}
  code: {heading: 编码, type: text(10)}
rows: [[广州市越秀区恒星蓄电池经销部, "1002"], [广州市白云区恒达商行, "1003"], [恒通 Bosch 电装, HT], [达通轮胎, DT]]
)",
                                     "d_screen_firms"));
    show(R"(
kind: grid
columns:
  code: {heading: 编码, type: text(20), list: {object: d_screen_firms, show: name, store: code}}
)",
         1);
    // The start of a name or code comes first: 恒 occurs in three names but begins only 恒通, and of
    // the two that begin with 广州市 the first is taken. Otherwise a part has to belong to one name
    // alone, which 州市 does not. The single character 星 is refused although only one name has it,
    // and 02 does not find the code 1002.
    const struct {
        const char *letters, *code; // "": none is meant
    } cases[]{
        {"恒星", "1002"}, {"蓄电池经销部", "1002"}, {"bosch", "HT"}, {"达通", "DT"}, {"恒", "HT"},     {"ht", "HT"},
        {"1002", "1002"}, {"广州市", "1002"},       {"02", ""},      {"星", ""},     {"商行轮胎", ""}, {"州市", ""}};
    for (const auto& [letters, code] : cases) {
        dw().SetItem(1, "code", "");
        Desk::clickCell(dw(), 1, "code");
        type(letters);
        if (!*code)
            Desk::answer(1);
        dw().AcceptText();
        EXPECT_EQ(at(1, "code"), code) << letters;
        if (!*code) {
            // The message ends in one of two ways. If some name contains the letters, it asks for
            // more of them; if none does, it gives the advice from the list's own "empty" entry.
            const bool isPartOfSome = QStringList{"星", "州市"}.contains(letters);
            const QString advice = QString("\n有些名称包含“%1”，请多输入几个字，或从列表中选择。").arg(letters);
            EXPECT_EQ(Desk::lastBox().text, QString("列表中没有“%1”，内容没有改变。").arg(letters) +
                                                (isPartOfSome ? advice : "\n请先增加。"));
        }
    }
}

TEST_F(Lists, TheMouseChoosesByAClickOnly) {
    Desk::clickCell(dw(), 1, "code");
    press(Qt::Key_Space);
    const QPoint last(10, list()->viewport()->height() - 5);
    // A move without a button passes over the last entry. If it moved the highlight, the Tab would
    // store LT.
    QMouseEvent passing(QEvent::MouseMove, last, list()->viewport()->mapToGlobal(last), Qt::NoButton, {}, {});
    QCoreApplication::sendEvent(list()->viewport(), &passing);
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "SCP");
}

TEST_F(Lists, AreEmptiedWhereTheyMayBe) {
    show(R"(
kind: form
columns:
  code: {heading: 编码, type: text(20), list: {object: d_screen_parts, show: name, store: code}}
  pay: {heading: 付款方式, type: text(4), codes: {A1: 支票, "1": 现金}}
  must: {heading: 部门, type: text(20), required: true, list: {object: d_screen_parts, show: name, store: code}}
  mark: {heading: 停用, type: text(4), initial: A1, codes: {A1: 是, "1": 否}}
  party: {heading: 客户编码, type: text(20), codes: []}
)",
         1);
    for (const int key : {Qt::Key_Delete, Qt::Key_Backspace})
        for (const auto& [column, isEmptied] :
             {std::pair("code", true), {"pay", true}, {"must", false}, {"mark", false}, {"party", false}}) {
            dw().SetItem(1, column, "A1");
            // The cell is reached without a click, which might open its list before the key
            // arrives.
            dw().SetColumn(column);
            dw().SetFocus();
            press(key);
            EXPECT_EQ(at(1, column), isEmptied ? "" : "A1") << column;
        }
}

TEST_F(Lists, VanishWithTheirCell) {
    Desk::clickCell(dw(), 1, "code");
    press(Qt::Key_Down, Qt::AltModifier);
    ASSERT_TRUE(list());
    // Takes the whole layout away while the list still hangs on one of its cells.
    dw().setDataObject("");
    Desk::settle();
    EXPECT_FALSE(list());
}

// Letters that were deleted are looked for no more, and Esc closes the list first, not the dialog.
TEST_F(Lists, ForgetDeletedLetters) {
    Desk::clickCell(dw(), 1, "code");
    type("j");
    // If the j were still remembered, the search would be for "jlt" and find nothing.
    press(Qt::Key_Backspace);
    type("lt");
    press(Qt::Key_Return);
    EXPECT_EQ(at(1, "code"), "LT");
    sheet->setKind(Window::Response);
    type("j");
    press(Qt::Key_Backspace);
    ASSERT_TRUE(list());
    // Sent directly, so that the event can be asked afterwards whether it was accepted. An Esc
    // left unaccepted would go on to the window, which is now a dialog.
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QCoreApplication::sendEvent(&dw(), &escape);
    EXPECT_TRUE(escape.isAccepted());
    EXPECT_FALSE(list());
}

TEST_F(Lists, OpenAtADoubleClickThatDoesNothingElse) {
    // The double click has to open the list whether the cursor came from another cell or stood
    // there already; its second press must not close what the first one opened.
    for (const char* stands : {"note", "code"}) {
        Desk::clickCell(dw(), 1, stands);
        Desk::doubleClickCell(dw(), 1, "code");
        EXPECT_TRUE(list()) << stands;
        press(Qt::Key_Escape);
    }
    // A script that answers 1 has handled the double click itself, and no list opens.
    dw().doubleclicked += [] { return 1; };
    Desk::clickCell(dw(), 1, "note");
    Desk::doubleClickCell(dw(), 1, "code");
    EXPECT_FALSE(list());
}
} // namespace
