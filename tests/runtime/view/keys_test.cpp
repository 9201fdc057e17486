/*
 * Tests how keys move through the cells and out of the control. A key reaches the control directly
 * or through the editor of the current cell; scripts on keydown and keyenter see it first and may
 * refuse it, and only then does it move the cursor. The tests therefore watch the place, the
 * widget with the focus and what the scripts have heard.
 */
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"
#include "tests/runtime/view/screentest.h"

#include <QTimer>

namespace {
class Keys : public ScreenTest {};

TEST_F(Keys, FillLinesWithoutTheMouse) {
    show(lines, 2);
    dw().SetFocus();
    Desk::settle();
    EXPECT_EQ(place(), "1 done");
    for (const char* code : {"P1", "P2"}) {
        // Ticks the box, from its initial 0 to 1.
        press(Qt::Key_Space);
        press(Qt::Key_Tab);
        type(code);
        press(Qt::Key_Tab);
        type("转"); // an entry is found by its letters
        press(Qt::Key_Tab);
        type("1234.5");
        press(Qt::Key_Tab);
        type("20170105");
        // The column after the date is read-only and is passed over.
        press(Qt::Key_Tab); // after the last field the next line's first
    }
    for (const long row : {1, 2}) {
        EXPECT_EQ(at(row, "done"), "1");
        EXPECT_EQ(at(row, "code"), "P" + std::to_string(row));
        EXPECT_EQ(at(row, "pay"), "2");
        EXPECT_EQ(at(row, "sum"), "1234.5");
        EXPECT_EQ(at(row, "day"), "2017-01-05");
    }
    // After the last field of all the next control has its turn, and back again.
    EXPECT_EQ(sheet->focusWidget(), sheet->after.widget());
    Desk::press(sheet->after, Qt::Key_Tab, Qt::ShiftModifier);
    // The focus may lie with an editor inside the control or with the control itself; either
    // counts as being back.
    EXPECT_TRUE(dw().isAncestorOf(sheet->focusWidget()) || dw().hasFocus());
}

TEST_F(Keys, MoveBetweenCells) {
    show(lines, 50);
    Desk::clickCell(dw(), 2, "code");
    // The steps build on one another, each starting where the one before has ended, so their order
    // matters. The first Left stays within the text and only the second, at its front, leaves the
    // cell.
    const struct {
        int key;
        Qt::KeyboardModifiers modifiers;
        const char* place;
    } steps[]{
        {Qt::Key_Return, Qt::NoModifier, "3 code"},
        {Qt::Key_Down, Qt::NoModifier, "4 code"},
        {Qt::Key_Up, Qt::NoModifier, "3 code"},
        {Qt::Key_Left, Qt::NoModifier, "3 code"}, // within the text
        {Qt::Key_Left, Qt::NoModifier, "3 done"},
        {Qt::Key_Right, Qt::NoModifier, "3 code"},
        {Qt::Key_Tab, Qt::ShiftModifier, "3 done"},
        {Qt::Key_Backtab, Qt::ShiftModifier, "2 day"},
        {Qt::Key_Backtab, Qt::ControlModifier | Qt::ShiftModifier, "2 day"}, // changes the sheet
        {Qt::Key_End, Qt::ControlModifier, "50 day"},
        {Qt::Key_Home, Qt::ControlModifier, "1 day"},
    };
    for (const auto& [key, modifiers, expected] : steps) {
        press(key, modifiers);
        EXPECT_EQ(place(), expected) << key;
    }
    press(Qt::Key_PageDown);
    const long page = dw().GetRow();
    EXPECT_GT(page, 5);
    EXPECT_EQ(dw().firstRowOnPage() > 1, true);
    press(Qt::Key_PageUp);
    EXPECT_EQ(place(), "1 day");
}

TEST_F(Keys, PassHiddenColumns) {
    show(lines, 2);
    dw().Modify("done.visible=0 pay.visible=0");
    dw().SetFocus();
    Desk::settle();
    EXPECT_EQ(place(), "1 code");
    // Puts the cursor behind the text, so that the next Right leaves the cell at once. Both
    // directions have to jump over the hidden list between code and sum.
    press(Qt::Key_End);
    press(Qt::Key_Right);
    EXPECT_EQ(place(), "1 sum");
    press(Qt::Key_Tab, Qt::ShiftModifier);
    EXPECT_EQ(place(), "1 code");
}

TEST_F(Keys, ScriptsComeFirst) {
    show(lines, 3);
    Desk::clickCell(dw(), 1, "code");
    // The Tab is sent from inside the handler, and the 1 returned then drops the Enter itself;
    // otherwise both would move the cursor.
    dw().keyenter += [&] { // Enter acts as Tab
        Send(Handle(dw()), 256, Keyboard::Tab);
        return 1;
    };
    press(Qt::Key_Return);
    EXPECT_EQ(place(), "1 pay");
    QStringList heard;
    // The list reads 40 for the refused Down, 13 for Enter and 9 for the Tab that the script above
    // sends in its place, which passes through here too.
    dw().keydown += [&](long code, long) {
        heard << QString::number(code);
        return code == Keyboard::Down; // Down is refused
    };
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(place(), "1 sum");
    EXPECT_EQ(heard.join(' ').toStdString(), "40 13 9"); // each once, though the editor stands in between
}

TEST_F(Keys, AnEditorOutlivesTheDialogThatItsKeyHasOpened) {
    show(lines, 2);
    Desk::clickCell(dw(), 1, "code");
    // Turns null when the widget is destroyed, which makes its end visible to the test.
    const QPointer<QWidget> editor = sheet->focusWidget();
    bool lived = false;
    // The handler runs a loop of its own while the editor's key event is still under way. The
    // first timer moves to a cell without an editor, and the second gives the loop another turn
    // before ending it. If the editor were deleted in there, the key event would return into a
    // destroyed widget.
    dw().keydown += [&](long, long) {
        Script::Loop dialog;
        QTimer::singleShot(0, &dw(), [&] {
            dw().SetColumn("done"); // which takes no typing
            QTimer::singleShot(0, &dw(), [&] { dialog.quit(); });
        });
        dialog.exec();
        lived = editor;
    };
    press(Qt::Key_F2);
    EXPECT_TRUE(lived);
    EXPECT_FALSE(editor) << "gone now";
}

TEST_F(Keys, TwoRowsSideBySide) {
    show(R"(
kind: tabular
across: 2
columns:
  code: {heading: 编码, type: text(10)}
  name: {heading: 名称, type: text(10)}
)",
         4);
    // With two across, rows 1 and 2 share the first line and rows 3 and 4 the second. Tab goes
    // from row 1 to row 2 beside it, Down from row 2 to row 4 beneath it.
    Desk::clickCell(dw(), 1, "name");
    press(Qt::Key_Tab);
    EXPECT_EQ(place(), "2 code"); // left row, then right row
    press(Qt::Key_Down);
    EXPECT_EQ(place(), "4 code");
    const auto left = dw().cellRect(3, "code"), right = dw().cellRect(4, "code");
    EXPECT_EQ(left.top(), right.top());
    EXPECT_GT(right.left(), left.right());
}
} // namespace
