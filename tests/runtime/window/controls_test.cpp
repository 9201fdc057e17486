/*
 * Drives controls, sheets and message boxes with clicks, keys, wheel turns and drops, and checks
 * what scripts get to see of it. The Controls fixture opens a fresh w_controls for its tests;
 * frame and sheets write into one shared diary, so the order of events across windows can be
 * compared as a list. Answers to boxes and choices from menus are arranged before the call that
 * asks for them, because the test gets no turn while that call runs. The Boxes tests do without
 * the fixture and send their keys by timers that fire while the box is open.
 */
#include "runtime/testing/fingers.h"
#include "runtime/window/controls.h"
#include "runtime/window/mdiclient.h"
#include "runtime/window/popupmenu.h"
#include "runtime/window/script.h"

#include "tests/support/testdesk.h"

#include "runtime/testing/gallery.h"

#include <QApplication>
#include <QDialog>
#include <QMouseEvent>
#include <QTemporaryDir>
#include <QTimer>
#include <QWheelEvent>

// The layout matters to the tests. The group box spans x 40 to 840, so rb_all and rb_open stand
// inside it and rb_other, at 1000, outside. The picture at {50, 610} lies on top of cb_1, which
// begins at {40, 600}.
class w_controls : public Window {
    Q_OBJECT

public:
    w_controls() {
        Title("控件");
        Resize(3000, 2000);
    }

    GroupBox gb_1{this, "范围", {40, 40, 800, 300}};
    RadioButton rb_all{this, "全部", {80, 120, 300, 72}};
    RadioButton rb_open{this, "未付款", {440, 120, 300, 72}};
    RadioButton rb_other{this, "组外", {1000, 120, 300, 72}};
    DropDownListBox ddlb_1{this, {"现金", "支票", "银行转账"}, {40, 400, 500, 80}};
    EditMask em_1{this, "###,###.00", {600, 400, 500, 80}};
    SingleLineEdit sle_1{this, "", {1200, 400, 500, 80}};
    CommandButton cb_1{this, "    确定", {40, 600, 400, 104}};
    Picture p_1{this, "no such.bmp", {50, 610, 73, 64}};
    Spinner vsb_1{this, {600, 600, 73, 64}};
    TreeView tv_1{this, {}, {40, 800, 1000, 900}};

public slots:
    // A slot, so that a menu entry can find it by its name.
    virtual void ue_add() { ++added; }

public:
    int added = 0;
};

class w_test_frame : public Window {
    Q_OBJECT

public:
    w_test_frame() : Window(Frame) {}
    MdiClient mdi_1{this, {0, 0, 3000, 2000}};

public slots:
    // Keeps the area for the sheets as large as the frame; the sheets' own widths follow from it.
    void resize(long, long width, long height) override { mdi_1.Resize(int(width), int(height)); }
    void activate() override { diary << "frame"; }
    void deactivate() override { diary << "no frame"; }

public:
    // Static and shared by the frame and its sheets. It outlives the windows, so a test clears it
    // before the steps it wants to compare.
    static inline QStringList diary;
};

class w_test_sheet : public Window {
    Q_OBJECT

public:
    w_test_sheet() : Window(Sheet) { Title("单据"); }
    SingleLineEdit sle_1{this, "", {40, 40, 400, 80}};
    bool stays = false;
    // The width last told by resize, and what it was when closequery ran. Together they show
    // whether a sheet got its size before it was asked.
    long width = 0, widthWhenAsked = 0;

public slots:
    void resize(long, long now, long) override { width = now; }
    void activate() override { w_test_frame::diary << ClassName(); }
    void deactivate() override { w_test_frame::diary << "no " + ClassName(); }
    // Any result but 0 refuses to close. With stays set a box comes up first, so a test must have
    // an answer ready.
    long closequery() override {
        if (stays)
            MessageBox("", "保存吗?");
        widthWhenAsked = width;
        return stays;
    }
};

// Lives in a window that opened it.
class uo_test : public QWidget, public Control {
    Q_OBJECT

public:
    // The parent may be null: an object can be made first and put into a window later.
    explicit uo_test(QWidget* parent) : QWidget(parent), Control(this, parent, {0, 0, 400, 200}) {}
    using Control::window;
    QString parameter;

public slots:
    // Message is shared, so the text is taken over while the event runs.
    void constructor() { parameter = Message.StringParm.text(); }
};

namespace {
WindowClass<w_controls> w_controls_("w_controls");
WindowClass<w_test_frame> w_test_frame_("w_test_frame");
WindowClass<w_test_sheet> w_test_sheet_("w_test_sheet");
// The same class under a second name: two sheets can be open at once, and ClassName tells them
// apart in the diary.
WindowClass<w_test_sheet> w_test_sheet_2_("w_test_sheet_2");

class Controls : public TestDesk {
protected:
    void SetUp() override {
        TestDesk::SetUp();
        Open("w_controls");
        Desk::settle();
        // The cast is unchecked and relies on the name being registered for w_controls above.
        w = static_cast<w_controls*>(openWindow("w_controls"));
    }
    w_controls* w = nullptr;
};

TEST_F(Controls, RadioButtonsOfAGroupExcludeEachOther) {
    int clicks = 0;
    w->rb_open.clicked = [&] { ++clicks; };
    w->rb_other.Checked(true);
    w->rb_all.Checked(true);
    Desk::click(w->rb_open);
    Desk::click(w->rb_open);
    EXPECT_EQ(clicks, 2) << "also on the checked one";
    EXPECT_FALSE(w->rb_all.Checked());
    EXPECT_TRUE(w->rb_open.Checked());
    EXPECT_TRUE(w->rb_other.Checked()) << "stands outside the group box";
    // An arrow key moves the check within the group, back from rb_open to rb_all.
    Desk::press(w->rb_open, Qt::Key_Left);
    EXPECT_TRUE(w->rb_all.Checked());
}

TEST_F(Controls, ListsTellOnlyWhatTheUserChooses) {
    QList<long> chosen;
    w->ddlb_1.selectionchanged = [&](long index) { chosen << index; };
    EXPECT_EQ(w->ddlb_1.Text().text(), "");
    // Items count from 1. Of three items the fourth gives -1 and leaves the second selected;
    // neither call by script raises selectionchanged.
    EXPECT_EQ(w->ddlb_1.SelectItem(2), 2);
    EXPECT_EQ(w->ddlb_1.SelectItem(4), -1);
    EXPECT_EQ(chosen, QList<long>());
    // Down goes on from item 2 to 3, and this time the event comes, as it does for the choice of
    // item 1 after it.
    Desk::press(w->ddlb_1, Qt::Key_Down);
    Desk::choose(w->ddlb_1, 1);
    EXPECT_EQ(chosen, QList<long>({3, 1}));
    w->ddlb_1.AllowEdit(true);
    w->ddlb_1.SetFocus();
    EXPECT_EQ(w->ddlb_1.lineEdit()->selectedText(), "现金") << "what is typed takes its place";
    w->ddlb_1.AllowEdit(false);
    // Sorting renumbers the items: 支票 moves from second place to last and 银行转账 becomes 2. The text
    // shown stays what it was.
    w->ddlb_1.Sorted(true);
    EXPECT_EQ(w->ddlb_1.Text(1).text(), "现金") << "in GBK order";
    EXPECT_EQ(w->ddlb_1.Text(2).text(), "银行转账");
    EXPECT_EQ(w->ddlb_1.Text().text(), "现金");
}

TEST_F(Controls, MasksTakeWhatFits) {
    // The a is refused, 1 to 6 fill the places before the point and the 7 finds none left. After
    // the point 8 and 9 fit and the last 1 is dropped.
    Desk::type(w->em_1, "12a34567.891");
    EXPECT_EQ(w->em_1.Text().text(), "123,456.89");
    Desk::press(w->em_1, Qt::Key_Tab);
    EXPECT_EQ(w->em_1.Text().text(), "123,456.89");
    EXPECT_TRUE(bool(w->em_1.Number() == Decimal("123456.89")));

    // 车 takes 2, a takes 1 and 辆 takes 2, which makes 5, so b no longer fits.
    w->sle_1.Limit(5);
    Desk::type(w->sle_1, "车a辆b");
    EXPECT_EQ(w->sle_1.Text().text(), "车a辆") << "Chinese characters count two";
    Desk::press(w->sle_1, Qt::Key_Home);
    Desk::type(w->sle_1, "x");
    EXPECT_EQ(w->sle_1.Text().text(), "车a辆") << "what stands there isn't pushed out";
    EXPECT_EQ(Desk::beeps(), 2) << "and each time it is said";

    w->em_1.Text("1"); // a click, a wrong key, a script: the number typed next takes its place
    Fingers::click(w->em_1, {40, 8});
    // The refused x must not use up the replacing: the 2 still takes the place of the 1.
    Desk::type(w->em_1, "x2");
    EXPECT_EQ(w->em_1.Text().text(), "2");
    w->em_1.SetFocus();
    Desk::type(w->em_1, "3");
    EXPECT_EQ(w->em_1.Text().text(), "3");
    w->em_1.Text("1");
    // The 2 replaces the 1 set by script, but the 5 joins the 2 that was typed. Clicking again
    // must not make typed digits replaceable, or the result would be 5.
    for (const char* const typed : {"2", "5"}) { // beside the digits, again and again
        Fingers::click(w->em_1, {5, 8});
        Fingers::click(w->em_1, {5, 8});
        Desk::type(w->em_1, typed);
    }
    EXPECT_EQ(w->em_1.Text().text(), "25");
}

TEST_F(Controls, DisabledPicturesLetClicksThrough) {
    int clicks = 0;
    w->cb_1.clicked = [&] { ++clicks; };
    // Now the picture spans 50 to 450 by 610 to 714 and covers the middle of the button at {240,
    // 652}, so a click there reaches the button only through the picture.
    w->p_1.Resize(400, 104);
    w->p_1.Enabled(false);
    Desk::click(w->cb_1);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Controls, TheArrowsOfASpinnerStep) {
    QString heard;
    w->vsb_1.lineup = [&] { heard += 'u'; };
    w->vsb_1.linedown = [&] { heard += 'd'; };
    // The upper half steps up, the lower half down. Only presses are sent, so the step may not
    // wait for the release.
    for (const double y : {3.0, 12.0}) {
        QMouseEvent press(QEvent::MouseButtonPress, QPointF(8, y), w->vsb_1.mapToGlobal(QPointF(8, y)), Qt::LeftButton,
                          Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(&w->vsb_1, &press);
    }
    EXPECT_EQ(heard, "ud");
}

class Trees : public Controls {
protected:
    // Handles follow the order of insertion: north and south are children of root, city is a child
    // of north. The handler is set last, so that heard starts out empty and holds only what a test
    // causes, as pairs of old and new handle.
    void SetUp() override {
        Controls::SetUp();
        insert(0, "root");  // 1
        insert(1, "north"); // 2
        insert(1, "south"); // 3
        insert(2, "city");  // 4
        w->tv_1.SelectItem(1);
        w->tv_1.ExpandAll(1);
        w->tv_1.selectionchanged = [this](long from, long to) { heard << from << to; };
    }
    // Returns the new handle, or -1 when the parent doesn't exist. Label and Data get the same
    // text, so a test can tell by either which item it got.
    long insert(long parent, const char* label) {
        TreeViewItem item;
        item.Label = label;
        item.Data = label;
        return w->tv_1.InsertItemLast(parent, item);
    }
    QList<long> heard;
};

TEST_F(Trees, FindItemsByHandle) {
    const auto& tree = w->tv_1;
    EXPECT_EQ(tree.FindItem(TreeView::RootTreeItem, 0), 1);
    // Handle 0 stands for the tree itself, whose first child is the root item.
    EXPECT_EQ(tree.FindItem(TreeView::ChildTreeItem, 0), 1);
    EXPECT_EQ(tree.FindItem(TreeView::ChildTreeItem, 1), 2);
    EXPECT_EQ(tree.FindItem(TreeView::NextTreeItem, 2), 3);
    EXPECT_EQ(tree.FindItem(TreeView::NextTreeItem, 3), -1);
    EXPECT_EQ(tree.FindItem(TreeView::ChildTreeItem, 99), -1);
    TreeViewItem item;
    item.Label = "kept";
    // A failed GetItem must leave the caller's item as it was.
    EXPECT_EQ(tree.GetItem(99, item), -1);
    EXPECT_EQ(item.Label.text(), "kept");
    EXPECT_EQ(tree.GetItem(4, item), 1);
    EXPECT_EQ(item.Data.toString().text(), "city");
    EXPECT_EQ(insert(99, "lost"), -1);
}

TEST_F(Trees, TellEachSelectionOnce) {
    EXPECT_EQ(w->tv_1.SelectItem(2), 1);
    EXPECT_EQ(heard, QList<long>({1, 2})) << "before the call returns";
    // Selecting the item that is already current tells nothing; the click on city then adds 2 and
    // 4.
    w->tv_1.SelectItem(2);
    Desk::clickItem(w->tv_1, 4);
    EXPECT_EQ(heard, QList<long>({1, 2, 2, 4}));
    heard.clear();

    // A right click names the item under it but leaves the selection on city.
    long right = -1;
    w->tv_1.rightclicked = [&](long handle) { right = handle; };
    Desk::clickItem(w->tv_1, 3, Qt::RightButton);
    EXPECT_EQ(right, 3);
    EXPECT_EQ(heard, QList<long>());

    // City goes along with its parent north. The selection moves to south and is told once, from
    // the deleted handle 4 to 3.
    w->tv_1.DeleteItem(2); // with the selected city
    EXPECT_EQ(heard, QList<long>({4, 3}));
    EXPECT_EQ(w->tv_1.FindItem(TreeView::CurrentTreeItem, 0), 3);
    // With no sibling left, the selection falls back to the parent.
    w->tv_1.DeleteItem(3);
    EXPECT_EQ(w->tv_1.FindItem(TreeView::CurrentTreeItem, 0), 1);
    EXPECT_EQ(insert(1, "new"), 5) << "handles are never used again";
}

TEST_F(Trees, KeepTheirHighlightWhenEmptySpaceIsClicked) {
    w->tv_1.SelectItem(3);
    QWidget& space = *w->tv_1.viewport();
    // Five pixels above the lower edge, well below the four rows.
    Fingers::click(space, {20, space.height() - 5});
    ASSERT_TRUE(w->tv_1.currentItem());
    // Qt keeps the current item and the highlight apart, so one can be lost without the other;
    // both are checked.
    EXPECT_TRUE(w->tv_1.currentItem()->isSelected());
    EXPECT_EQ(w->tv_1.FindItem(TreeView::CurrentTreeItem, 0), 3);
}

TEST_F(Trees, TakeWhatIsDropped) {
    QStringList dropped;
    w->tv_1.dragwithin = [&](Control* source, long handle) {
        dropped << QStringLiteral("%1 over %2").arg(source->ClassName()).arg(handle);
    };
    w->tv_1.dragdrop = [&](Control*, long handle) { dropped << QString::number(handle); };
    Desk::dropOn(w->tv_1, 3, [&] { w->cb_1.Drag(); });
    EXPECT_EQ(dropped, QStringList({"CommandButton over 3", "3"}));
    // Handle 0 means a place without an item. Neither dragwithin nor dragdrop may add to the list
    // there.
    Desk::dropOn(w->tv_1, 0, [&] { w->cb_1.Drag(); });
    EXPECT_EQ(dropped.size(), 2) << "no item there, no drop";
}

TEST_F(Controls, TheWheelChangesOnlyAListThatIsWorkedIn) {
    const auto roll = [&] {
        // One notch down, sent straight to the list whether or not it has the focus.
        QWheelEvent turn({9, 9}, w->ddlb_1.mapToGlobal(QPointF(9, 9)), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                         Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&w->ddlb_1, &turn);
    };
    w->ddlb_1.SelectItem(1);
    w->cb_1.SetFocus();
    roll();
    EXPECT_EQ(w->ddlb_1.Selected(), 1);
    EXPECT_FALSE(w->ddlb_1.hasFocus());
    w->ddlb_1.SetFocus();
    roll();
    EXPECT_EQ(w->ddlb_1.Selected(), 2);
}

TEST_F(Controls, MenusTriggerEventsByName) {
    PopupMenu menu(*w);
    // The window has no such event. The entry can be added all the same and isn't chosen here.
    menu.add("增加[&A]", "us_unknown");
    menu.addSeparator();
    // Written in other case than the slot ue_add, which must still be found.
    menu.add("新增", "UE_Add");
    Desk::chooseFromMenu("新增");
    menu.PopMenu(10, 10);
    // An empty choice closes the menu without an entry, so added stays at 1.
    Desk::chooseFromMenu("");
    menu.PopMenu(10, 10);
    EXPECT_EQ(w->added, 1);
}

TEST_F(Controls, OpenObjectsInsideAWindow) {
    // One pointer is null, so the call has to create the object; the other brings an object along,
    // which is used. A QPointer turns null when its object is deleted, which is how the test sees
    // the closing.
    QPointer<uo_test> made, prepared = new uo_test(nullptr);
    w->OpenUserObjectWithParm(made, "made", 100, 200);
    w->OpenUserObjectWithParm(prepared, "prepared", 300, 400);
    EXPECT_EQ(made->parameter, "made");
    EXPECT_EQ(prepared->parameter, "prepared");
    EXPECT_EQ(prepared->X(), 300);
    EXPECT_TRUE(made->isVisible() && prepared->isVisible());
    EXPECT_TRUE(w->controls().contains(prepared));
    w->CloseUserObject(made);
    Desk::settle();
    EXPECT_FALSE(made);
    // The pointer is null by now, and closing must put up with that.
    w->CloseUserObject(made); // again
}

TEST_F(Controls, SheetsShareTheirFrame) {
    auto& diary = w_test_frame::diary;
    Open("w_test_frame");
    auto& frame = *openWindow("w_test_frame");
    diary.clear();
    OpenSheet("w_test_sheet", frame);
    Desk::settle();
    EXPECT_EQ(diary, QStringList({"w_test_sheet"}));
    auto& sheet = static_cast<w_test_sheet&>(*openWindow("w_test_sheet"));
    EXPECT_FALSE(sheet.sle_1.hasFocus()) << "a sheet gives no control the focus";
    EXPECT_EQ(sheet.ParentWindow(), &frame);
    diary.clear();

    OpenSheet("w_test_sheet_2", frame);
    Desk::activate(w);
    Desk::activate(&frame);
    // Leaving for another window, the sheet is told before its frame; coming back, the frame comes
    // first and then the sheet that was active.
    EXPECT_EQ(diary, QStringList({"no w_test_sheet", "w_test_sheet_2", "no w_test_sheet_2", "no frame", "frame",
                                  "w_test_sheet_2"}));
    diary.clear();
    Close(*openWindow("w_test_sheet_2"));
    Desk::settle();
    EXPECT_EQ(diary, QStringList({"w_test_sheet"}));

    // The second sheet is in front now, so the first one must be brought forward before it can ask
    // its question.
    OpenSheet("w_test_sheet_2", frame);
    Desk::settle();
    sheet.stays = true;
    // Answers the box that closequery opens; without it the desk would report a failure.
    Desk::answer(1);
    Close(frame);
    EXPECT_TRUE(frame.isOpen()) << "a sheet refused";
    EXPECT_EQ(sheet.widthWhenAsked, sheet.WorkSpaceWidth());
    EXPECT_GT(sheet.widthWhenAsked, 2000) << "it is seen whole, and stays so";
    EXPECT_EQ(sheet.width, sheet.widthWhenAsked);
    // One answer serves one box, so the next attempt needs its own.
    Desk::answer(1);
    Close(frame); // now it is asked last
    // The second sheet had already agreed when the first refused. Closing may therefore begin only
    // after the last sheet has been asked.
    EXPECT_TRUE(openWindow("w_test_sheet_2")) << "when one stays, all do";
    sheet.stays = false;
    Close(frame);
    Desk::settle();
    EXPECT_FALSE(openWindow("w_test_frame"));
    EXPECT_FALSE(openWindow("w_test_sheet"));
}

TEST_F(Controls, NothingWaitsForAPerson) {
    QStringList failures;
    // The handler holds a reference to the local list, so it must be replaced before the test
    // ends.
    Desk::onFailure([&](const QString& what) { failures << what; });
    // Nothing was arranged, so the desk reports a failure and the box returns 2, its last button,
    // instead of waiting.
    EXPECT_EQ(MessageBox("注意", "真的吗？", Icon::Question, Buttons::YesNo), 2);
    Desk::answer(3);
    MessageBox("注意", "真的吗？", Icon::Question, Buttons::YesNo);
    w->rb_other.Visible(false);
    Desk::click(w->rb_other);
    // The window is 2000 high and the picture now reaches from 1990 to 2054, with its middle
    // outside.
    w->p_1.Move(2900, 1990);
    Desk::click(w->p_1);
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });
    ASSERT_EQ(failures.size(), 4);
    EXPECT_TRUE(failures[0].contains("真的吗"));
    EXPECT_TRUE(failures[1].contains("no button 3"));
    EXPECT_TRUE(failures[2].contains("not visible"));
    EXPECT_TRUE(failures[3].contains("outside"));
}

// The box that people see, without the desk's answers.
TEST(Boxes, AnswerKeys) {
    // Buttons and answers count from 1, from left to right: No is 2 in YesNo, and Cancel is 3 in
    // YesNoCancel.
    struct Case {
        Buttons buttons;
        int defaultButton;
        int key;
        long answer;
    };
    for (const auto& [buttons, defaultButton, key, answer] : std::initializer_list<Case>{
             {Buttons::OK, 1, Qt::Key_Escape, 1},
             {Buttons::OKCancel, 1, Qt::Key_Escape, 2},
             {Buttons::YesNo, 2, Qt::Key_Return, 2},
             {Buttons::YesNo, 2, Qt::Key_Y, 1},
             {Buttons::YesNoCancel, 1, Qt::Key_Escape, 3},
             {Buttons::YesNoCancel, 1, Qt::Key_N, 2},
         }) {
        bool posted = false;
        // Posted work has to wait until the box is answered; it runs when the desk settles
        // afterwards.
        Script::post(nullptr, [&] { posted = true; });
        // Fires once MessageBox runs its event loop. The key is copied under its own name because
        // a structured binding can't be captured directly before C++20.
        QTimer::singleShot(0, [key = key] {
            auto* box = QApplication::activeModalWidget();
            ASSERT_TRUE(box);
            // Letters carry their text as a real key press would; Escape and Return lie above 127
            // and carry none.
            QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, key < 128 ? QString(QChar(key)) : QString());
            QApplication::sendEvent(box->focusWidget(), &press);
        });
        EXPECT_EQ(MessageBox("标题", "文字", Icon::Question, buttons, defaultButton), answer);
        EXPECT_FALSE(posted) << "something changes behind the question";
        Desk::settle();
        EXPECT_TRUE(posted);
    }
    // A Null text returns 0 at once. No key is sent here, so a box would stay open.
    EXPECT_EQ(MessageBox("标题", Null), 0);
}

// Nor for the word that somebody was typing when the box came
TEST(Boxes, TakeNoTextForAnAnswer) {
    const auto type = [](QChar letter) {
        QKeyEvent press(QEvent::KeyPress, letter == '\r' ? int(Qt::Key_Return) : letter.toUpper().unicode(),
                        Qt::NoModifier, letter);
        // Once the box is gone, keys that are still due do nothing.
        if (const auto* box = QApplication::activeModalWidget())
            QApplication::sendEvent(box->focusWidget(), &press);
    };
    int at = 0;
    // The first text comes at 0 ms in one burst, the second from 500 to 1380, n at 1990 with
    // Return at 2100, and y alone at 2710. Return or n would give 2, so the expected 1 can only
    // come from the y. A letter therefore can't count the moment it arrives: the n has to be
    // dropped when Return follows it.
    for (const auto& [text, pause] : {std::pair("N90813202\r", 0), {"nanfang \r", 110}, {"n\r", 110}, {"y", 0}}) {
        for (const QChar letter : QString(text)) {
            // Copies letter and type, as the timers fire only after these loops have ended, inside
            // MessageBox.
            QTimer::singleShot(at, [=] { type(letter); });
            at += pause;
        }
        at += 500;
    }
    EXPECT_EQ(MessageBox("标题", "文字", Icon::Question, Buttons::YesNo, 2), 1);
}

TEST(Gallery, DrawsEveryWindow) {
    QTemporaryDir folder;
    // Names the frame in which sheets are opened; w_test_sheet needs one to be drawn.
    Gallery::frame("w_test_frame");
    const QStringList problems = Gallery::draw(folder.path(), {"w_controls", "w_test_sheet", "w_unknown"});
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });
    // A name that isn't registered becomes a line in the result and doesn't keep the other windows
    // from being drawn.
    EXPECT_EQ(problems, QStringList({"w_unknown: did not open"}));
    EXPECT_FALSE(QImage(folder.filePath("w_controls.png")).isNull());
    EXPECT_FALSE(QImage(folder.filePath("w_test_sheet.png")).isNull());
    EXPECT_FALSE(QImage(folder.filePath("contact-1.png")).isNull());
}
} // namespace

#include "controls_test.moc"
