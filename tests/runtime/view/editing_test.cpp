/*
 * Drives the DataWindow of the test window with clicks and keys, and compares the text that stands
 * in the editor, from GetText(), with the value stored in the row, from at(). The two differ from
 * the first keystroke until the text is accepted, by AcceptText() or by leaving the cell, except
 * for check boxes, which store at once. Scripts hang on the events in between: editchanged hears
 * the text as it changes, itemchanged may refuse it, itemerror answers for a value of the wrong
 * type. What they do there, down to closing the window, is tested as well.
 */
#include "tests/runtime/view/screentest.h"

namespace {
class EditingOnScreen : public ScreenTest {
protected:
    // The base has to run first, since it opens the window that show() fills. Three rows, A1 to
    // A3, give room to move down and to leave the first row; tests that need another list call
    // show() again.
    void SetUp() override {
        ScreenTest::SetUp();
        show(lines, 3);
    }
};

TEST_F(EditingOnScreen, TextWaitsUntilItIsAccepted) {
    Desk::clickCell(dw(), 1, "code");
    type("X");
    EXPECT_EQ(at(1, "code"), "A1");
    Desk::click(sheet->after); // buttons accept nothing, and nothing is lost
    EXPECT_EQ(at(1, "code"), "A1");
    EXPECT_EQ(dw().GetText().text(), "X");
    // Goes on behind the X, so the click on the button has neither accepted the text nor marked it
    // for replacing.
    Desk::press(dw(), Qt::Key_Y);
    EXPECT_EQ(dw().GetText().text(), "Xy");
    EXPECT_EQ(dw().AcceptText(), 1);
    EXPECT_EQ(at(1, "code"), "Xy");
}

TEST_F(EditingOnScreen, RefusedTextHoldsTheCell) {
    // Returning 1 refuses the value and 0 lets it through. Just the exact word "bad" is refused,
    // so the test can mend it with a single key.
    dw().itemchanged += [&](long, const DwObject&, const String& data) { return data.text() == "bad" ? 1 : 0; };
    Desk::clickCell(dw(), 1, "code");
    type("bad");
    // Three ways of leaving in a row, by Tab, by a click on another record and by Down, and all of
    // them have to fail with the text still there.
    press(Qt::Key_Tab);
    Desk::clickCell(dw(), 2, "code");
    press(Qt::Key_Down);
    EXPECT_EQ(place(), "1 code");
    EXPECT_EQ(dw().GetText().text(), "bad");
    // A script that refuses is expected to do its own talking; the control adds no box.
    EXPECT_TRUE(Desk::boxes().isEmpty());
    // Takes one letter off, "bad" to "ba", which also shows that the refused word is not marked as
    // a whole. The next Tab asks the script again and stores it.
    press(Qt::Key_Backspace);
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "ba");
}

TEST_F(EditingOnScreen, WrongValueIsExplained) {
    Desk::clickCell(dw(), 1, "day");
    // Eight digits that fill the mask but name the 31st of February, so nothing is wrong until the
    // text is accepted.
    type("20170231");
    // The answer must lie ready before the key, because the box opens while the key is still being
    // handled.
    Desk::answer(1);
    press(Qt::Key_Tab);
    EXPECT_EQ(place(), "1 day");
    EXPECT_EQ(Desk::boxes().size(), 1);
    // With 1 the script takes the explaining upon itself: the second Tab fails as before, but the
    // count of boxes stays at 1.
    dw().itemerror += [] { return 1; };
    press(Qt::Key_Tab);
    EXPECT_EQ(Desk::boxes().size(), 1);
}

TEST_F(EditingOnScreen, BoxAndNewValueOnEachKeystroke) {
    // The script does two awkward things inside the keystroke: it opens a box, which takes the
    // focus, and it writes to the very cell that is being edited. Afterwards the editor has to
    // show the new value, drop the 7 and still stand in its cell.
    dw().editchanged += [&](long row, const DwObject&, const String&) {
        MessageBox("提示", "请先选择收支方式！");
        dw().SetItem(row, "sum", 0);
    };
    Desk::clickCell(dw(), 1, "sum");
    // Repeated because the second and third keystroke start from the state that a box and a
    // SetItem have left behind. Each needs an answer of its own.
    for (int n = 0; n < 3; ++n) {
        Desk::answer(1);
        type("7");
        // The stored value comes without its mask, "0", the editor's text with it, "0.00".
        EXPECT_EQ(at(1, "sum"), "0");
        EXPECT_EQ(dw().GetText().text(), "0.00");
    }
    EXPECT_EQ(place(), "1 sum");
}

// Ours follow the digits, but never those that the user has typed: he may have meant the point.
TEST_F(EditingOnScreen, OnlyTypedCommasStay) {
    // Commas that were put in are set anew after a change: 88500 shows as 88,500, and without its
    // last digit as 8,850. One that was typed stays put, so 88,500 turns into 88,50. In "1234[[[<"
    // the cursor stands right behind the comma of 1,234, and the backspace takes the 1 in front of
    // it. In the last case the zeros have to outlive the moment without their 1, or the 2 would
    // not make 20,000 of them.
    const struct {
        const char *keys, *shown; // "<" is the backspace key, "[" goes to the left
    } cases[]{
        {"88500<", "8,850"}, {"88,500<", "88,50"},        {"88,<.5", "88.5"},         {"1762/5[<", "17,625"},
        {"1234[[[<", "234"}, {"1,234.50[[[[<", "124.50"}, {"10000[[[[[<2", "20,000"},
    };
    for (const auto& [keys, shown] : cases) {
        Desk::clickCell(dw(), 1, "sum");
        for (const QChar key : QString(keys))
            if (key == '<' || key == '[')
                press(key == '<' ? Qt::Key_Backspace : Qt::Key_Left);
            else
                type(key);
        EXPECT_EQ(dw().GetText().text(), shown) << keys;
        // Drops the text, so that the next case finds the cell as this one did.
        press(Qt::Key_Escape);
    }
}

// A script may take away what is being edited, at any moment.
TEST_F(EditingOnScreen, NothingIsLeftToEdit) {
    // Each of these pulls the row, the column, the right to edit or the whole window from under
    // the open editor. The test has no expectations of its own: it passes when it gets to the end
    // without a crash.
    const std::function<void()> ends[]{
        [&] { dw().Reset(); },
        [&] { dw().DeleteRow(0); },
        [&] { dw().setDataObject(""); },
        [&] { dw().setDefinition(Definition::load(lines, "d_other")); },
        [&] { dw().setEditProtected(true); },
        [&] { dw().SetFilter("code = 'none'"), dw().Filter(); },
        [&] { dw().Visible(false); },
        [&] { Close(*sheet); },
    };
    for (const bool whileTyping : {true, false})
        for (const auto& end : ends) {
            // The ends ruin the window for whoever comes next, so every round gets a new one. The
            // pair is balanced with the fixture's own calls: the first TearDown answers its SetUp,
            // and its TearDown answers the last SetUp here.
            TearDown();
            SetUp();
            // With editchanged the end comes inside the keystroke, with itemchanged inside the Tab
            // that accepts the text.
            if (whileTyping)
                dw().editchanged += [&] { end(); };
            else
                dw().itemchanged += [&] { end(); };
            Desk::clickCell(dw(), 2, "code");
            type("Z");
            // The sheet is a guarded pointer and null once the window is gone, so it has to be
            // looked at before dw(), which follows it unchecked. The same question comes again
            // below because the Tab itself may have run the end.
            if (sheet && dw().isVisible())
                press(Qt::Key_Tab);
            if (sheet && dw().isVisible())
                Desk::picture(dw());
        }
}

TEST_F(EditingOnScreen, EscapeGivesTheOldValueBack) {
    QStringList heard;
    dw().editchanged += [&](long, const DwObject&, const String& text) { heard << text.text(); };
    // Both keys go the same way, Escape and Ctrl+Z.
    for (const auto& [key, modifiers] : {std::pair(Qt::Key_Escape, Qt::NoModifier), {Qt::Key_Z, Qt::ControlModifier}}) {
        Desk::clickCell(dw(), 1, "sum");
        type("1234"); // grouped: the field itself can't undo it
        press(key, modifiers);
        // Giving up counts as a change of the text: the last thing editchanged heard is the old
        // value, as the editor shows it again.
        EXPECT_EQ(heard.takeLast().toStdString(), dw().GetText().text().toStdString()); // scripts follow
        EXPECT_FALSE(dw().isEditing());
        type("5"); // replaces it again
        press(Qt::Key_Tab);
        EXPECT_EQ(at(1, "sum"), "5");
        // The second round thus starts from a stored 3, the first one from a cell that nobody had
        // set.
        dw().SetItem(1, "sum", 3);
    }
}

TEST_F(EditingOnScreen, TallFieldsHaveRoomForTheirLines) {
    for (const char* kind : {"kind: grid", "kind: form"}) {
        const QString yaml = QString(kind) + "\ncolumns:\n  note: {heading: 备注, type: text(200), lines: 3}\n";
        // No rows from show() here: it fills the column "code", which this definition lacks. The
        // row is inserted by hand instead.
        show(yaml.toUtf8().constData(), 0);
        dw().InsertRow(0);
        Desk::clickCell(dw(), 1, "note");
        for (const char* line : {"一", "二", "三"}) {
            // Return only between the lines, not before the first. In a field with "lines" it
            // breaks the line, where in other fields it accepts and moves on.
            if (!dw().GetText().isEmpty())
                press(Qt::Key_Return);
            type(line);
        }
        const auto* field = qobject_cast<QPlainTextEdit*>(sheet->focusWidget());
        ASSERT_TRUE(field) << kind;
        EXPECT_EQ(field->toPlainText().toStdString(), "一\n二\n三");
        // A maximum of 0 means that there is nothing to scroll, so all three lines are visible at
        // once.
        EXPECT_EQ(field->verticalScrollBar()->maximum(), 0) << kind;
    }
}

TEST_F(EditingOnScreen, TallFieldsTakeWhatHasBeenCopiedIfAnything) {
    show("kind: form\ncolumns:\n  note: {heading: 备注, type: text(200), lines: 3}\n", 0);
    dw().InsertRow(0);
    Desk::clickCell(dw(), 1, "note");
    // The clipboard now holds an object without any text, and owns it. Pasting that must do
    // nothing, and the paste after it must work as usual, with its line break kept.
    QGuiApplication::clipboard()->setMimeData(new QMimeData); // as an X server has it after log-in
    press(Qt::Key_V, Qt::ControlModifier);
    QGuiApplication::clipboard()->setText("一\n二");
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(dw().GetText().text().toStdString(), "一\n二");
}

TEST_F(EditingOnScreen, PastedLinesBecomeOne) {
    Desk::clickCell(dw(), 1, "code");
    QGuiApplication::clipboard()->setText("P1\tB\r\n"); // a row of a spreadsheet
    press(Qt::Key_V, Qt::ControlModifier);
    // The tab inside becomes a space and the line break at the end is dropped, since a field of
    // one line can hold neither.
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "P1 B");
}

TEST_F(EditingOnScreen, ComposedCharactersCountWhenChosen) {
    QStringList heard;
    dw().editchanged += [&](long, const DwObject&, const String& text) { heard << text.text(); };
    Desk::clickCell(dw(), 1, "code");
    compose("sha", "刹");
    compose("che", "车片轮胎盘"); // a column of ten bytes takes four more characters
    // Letters are not heard, only the chosen characters. Each of these counts as two bytes: the
    // first leaves eight of the ten, so four of the next five fit and the last is cut off.
    EXPECT_EQ(heard.join('|').toStdString(), "刹|刹车片轮胎");
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "刹车片轮胎");
    compose("zhuan", "转"); // the list has no field for text, but is searched
    press(Qt::Key_Return);
    // What is stored is the code of the entry found, 2, not the word shown for it.
    EXPECT_EQ(at(1, "pay"), "2");
}

// Some input methods type a word once more when it leads to another field before it has quite arrived.
TEST_F(EditingOnScreen, AComposedWordThatLeadsOnArrivesOnce) {
    show("kind: grid\ncolumns:\n  code: {heading: 编码, type: text(10), readonly: true}\n", 3);
    // The column is read-only, so there is no editor; the word arrives at the control itself and
    // goes to texttyped. compose() sends to the widget with the focus, which therefore has to be
    // set.
    dw().SetFocus();
    QStringList heard;
    dw().texttyped += [&](const String& word) {
        heard << word.text();
        QInputMethodEvent again;
        again.setCommitString("刘"); // as it was shown, whatever has been chosen
        // The repeated word is sent from inside the handler and has to be swallowed. If it were
        // not, each would call the handler again; the limit turns that endless recursion into a
        // failed comparison.
        if (heard.size() < 9)
            QCoreApplication::sendEvent(&dw(), &again);
    };
    compose("刘", "刘");
    compose("刘", "六");
    compose("刘", "六"); // on purpose
    EXPECT_EQ(heard.join(' ').toStdString(), "刘 六 六");
}

TEST_F(EditingOnScreen, LettersThatAreGivenUpLeaveTheTextAndWhatWasMarked) {
    for (const char* field : {"type: text(40)", "type: text(40), lines: 3"}) {
        const QString yaml = QStringLiteral("kind: form\ncolumns:\n  note: {heading: 备注, %1}\n").arg(field);
        show(yaml.toUtf8().constData(), 0);
        dw().SetItem(dw().InsertRow(0), "note", "市桥北路");
        Desk::clickCell(dw(), 1, "note");
        press(Qt::Key_End);
        // Marks the last two characters. They have to be there again, and still be marked, after
        // the letters are given up: the next word then replaces them and leaves three characters
        // in all.
        press(Qt::Key_Left, Qt::ShiftModifier);
        press(Qt::Key_Left, Qt::ShiftModifier);
        QInputMethodEvent letters("nan", {});
        QCoreApplication::sendEvent(sheet->focusWidget(), &letters);
        press(Qt::Key_Control); // touched
        compose("nan", "");
        // Asks through the input method interface because the two fields are different widgets,
        // and both answer it.
        const QString shown = sheet->focusWidget()->inputMethodQuery(Qt::ImSurroundingText).toString();
        EXPECT_EQ(shown.toStdString(), "市桥北路") << field;
        compose("nan", "南");
        EXPECT_EQ(dw().GetText().text().toStdString(), "市桥南") << field;
    }
}

TEST_F(EditingOnScreen, TheWheelWaitsForTheEndOfAWord) {
    show(lines, 100);
    Desk::clickCell(dw(), 1, "code");
    // One notch of the wheel downwards, sent to the viewport; the result is where the scroll bar
    // stands afterwards.
    const auto roll = [&] {
        QWheelEvent turn({9, 9}, dw().mapToGlobal(QPointF(9, 9)), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                         Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(dw().viewport(), &turn);
        return dw().verticalScrollBar()->value();
    };
    // Only the first half of compose(): the letters are shown but no word has been chosen, so the
    // list must hold still until compose() brings the word.
    QInputMethodEvent letters("sha", {});
    QCoreApplication::sendEvent(sheet->focusWidget(), &letters);
    EXPECT_EQ(roll(), 0);
    compose("sha", "刹");
    EXPECT_GT(roll(), 0);
}

TEST_F(EditingOnScreen, ChoicesCountAtOnce) {
    QStringList heard;
    dw().editchanged += [&](long, const DwObject& object, const String& text) { heard << object.name + text.text(); };
    Desk::clickCell(dw(), 1, "done");
    // A click alone stores the new state, with no Tab or AcceptText() behind it. From the initial
    // 0 the two clicks go to 1 and back to 0, and editchanged hears the new value each time.
    EXPECT_EQ(at(1, "done"), "1");
    Desk::clickCell(dw(), 1, "done");
    EXPECT_EQ(at(1, "done"), "0");
    EXPECT_EQ(heard.join(' ').toStdString(), "done1 done0");

    dw().itemchanged += [] { return 1; }; // refused: the old state shows, and nobody is stuck
    Desk::clickCell(dw(), 1, "done");
    EXPECT_EQ(at(1, "done"), "0");
    Desk::clickCell(dw(), 2, "code");
    EXPECT_EQ(place(), "2 code");
}

TEST_F(EditingOnScreen, ListDropsDown) {
    Desk::clickCell(dw(), 1, "pay");
    // Alt+Down opens the list. Nothing is chosen yet, so the first Down reaches the entry 0 and
    // the second the entry 1, which Return takes.
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(at(1, "pay"), "1");
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Down);
    press(Qt::Key_Escape); // leaves the old value
    EXPECT_EQ(at(1, "pay"), "1");
    int asked = 0;
    // A result other than 0 keeps the list shut. The plain Down afterwards moves to the next row,
    // as it does where no list is open.
    dw().dropdown += [&] { return ++asked; }; // 1: the script shows something else
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Down);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(place(), "2 pay"); // no list took the key
}
} // namespace
