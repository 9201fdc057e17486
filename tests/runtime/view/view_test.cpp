/*
 * Tests what the DataWindow shows and how the mouse, scroll bars and scripts act on it. Mouse
 * events are made by hand and sent to the viewport, at points taken from cellRect(), which also
 * serves to check where rows, headings and footer stand. Row 0 there means the parts that belong
 * to no record, such as headings, named after their column with "_t", and the footer. Several
 * tests change the list in the middle of a click or a drag, since the control must keep to the
 * record that was meant.
 */
#include "tests/runtime/view/screentest.h"

#include <QMouseEvent>
#include <QScrollBar>

namespace {
class View : public ScreenTest {
protected:
    void send(QEvent::Type type, const QPoint& at, Qt::MouseButtons down) {
        // cellRect() counts from the corner of the control, the event from that of the viewport.
        const auto point = at - dw().viewport()->pos();
        // Qt names no button as the cause of a move; those held down are passed separately.
        const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, point, dw().viewport()->mapToGlobal(point), button, down, {});
        QCoreApplication::sendEvent(dw().viewport(), &event);
    }
    // Drags the mouse over the control from one point to another.
    void drag(const QPoint& from, const QPoint& to) {
        send(QEvent::MouseButtonPress, from, Qt::LeftButton);
        send(QEvent::MouseMove, to, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, to, Qt::NoButton);
        Desk::settle();
    }
};

TEST_F(View, ClicksTellWhereTheyFell) {
    show(lines, 3);
    QStringList heard;
    dw().clicked += [&](long, long, long row, const DwObject& object) {
        heard << QStringLiteral("%1 %2 %3").arg(row).arg(object.name, object.type);
        // A refused click leaves the current row alone: it stays at 2 after the click on row 3.
        return row == 3; // refused
    };
    dw().doubleclicked += [&](long, long, long row, const DwObject& object) {
        heard << QStringLiteral("twice %1 %2").arg(row).arg(object.name);
    };
    // A heading answers with row 0 and its own name and type, code_t and text.
    Desk::clickHeading(dw(), "code");
    Desk::clickCell(dw(), 2, "note");
    EXPECT_EQ(dw().GetRow(), 2); // also where nothing can be typed
    Desk::clickCell(dw(), 3, "code");
    EXPECT_EQ(dw().GetRow(), 2);
    Desk::doubleClickCell(dw(), 2, "code"); // the second press falls into the editor
    EXPECT_EQ(heard.join(", ").toStdString(),
              "0 code_t text, 2 note column, 3 code column, 2 code column, twice 2 code");
    // Disabled, the control ignores the click, and the current row is still 2.
    dw().Enabled(false);
    Desk::clickCell(dw(), 1, "code");
    EXPECT_EQ(dw().GetRow(), 2);
}

TEST_F(View, EventsAreTriggeredByName) {
    show(lines, 3);
    dw().SetRow(2);
    dw().SetColumn("code");
    int ran = 0;
    // Without a script TriggerEvent() gives -1, with one 1, and the script must have run exactly
    // once. The event is passed by reference because the script is hung on it here.
    const auto expectKnown = [&](const char* name, auto& event) {
        EXPECT_EQ(dw().TriggerEvent(name), -1) << name << " has no script";
        event = [&] { ++ran; };
        const int before = ran;
        EXPECT_EQ(dw().TriggerEvent(name), 1) << name;
        EXPECT_EQ(ran, before + 1) << name;
    };
    // The capitals are on purpose: case does not matter in the names.
    expectKnown("RowFocusChanged", dw().rowfocuschanged);
    expectKnown("itemchanged", dw().itemchanged);
    expectKnown("itemerror", dw().itemerror);
    expectKnown("itemfocuschanged", dw().itemfocuschanged);
    expectKnown("editchanged", dw().editchanged);
    expectKnown("retrieveend", dw().retrieveend);
    expectKnown("updatestart", dw().updatestart);
    expectKnown("dberror", dw().dberror);
    expectKnown("buttonclicked", dw().buttonclicked);
    expectKnown("rbuttondown", dw().rbuttondown);
    expectKnown("rbuttonup", dw().rbuttonup);
    expectKnown("scrollvertical", dw().scrollvertical);
    expectKnown("ue_dropdown", dw().dropdown);
}

TEST_F(View, ByNameTheCurrentRowIsMeantAndWhatMayBeDoneThere) {
    show(lines, 3);
    dw().SetRow(2);
    dw().SetColumn("code");
    QStringList heard;
    const auto hear = [&](const char* name) {
        return [&heard, name](long row) { heard << name + String(row).text(); };
    };
    // An event triggered by name has no click behind it, so the current row takes the place of the
    // row that was hit.
    dw().doubleclicked += [=](long, long, long row, const DwObject&) { hear("picked ")(row); };
    dw().rowfocuschanged += hear("came to ");
    dw().dropdown += [&] { heard << "list"; };
    bool staysElsewhere = false; // something there has to be saved first
    // Returning 1 keeps the cursor where it is. An arrival that would be refused is then not
    // announced by name either.
    dw().rowfocuschanging += [&](long, long) { return staysElsewhere; };
    const auto trigger = [&] {
        heard.clear();
        for (const char* name : {"doubleclicked", "rowfocuschanged", "ue_dropdown"})
            dw().TriggerEvent(name);
        return heard.join(", ").toStdString();
    };
    EXPECT_EQ(trigger(), "picked 2, came to 2, list");
    staysElsewhere = true;
    // A protected list lets nobody choose, so its drop-down is silent as well. Only the double
    // click is left, and after Reset() it reports row 0.
    dw().setEditProtected(true);
    EXPECT_EQ(trigger(), "picked 2");
    dw().Reset();
    EXPECT_EQ(trigger(), "picked 0");
}

TEST_F(View, TextsTakeTheWidthThatIsLeft) {
    show(lines, 3);
    // The width that the columns ask for in the definition, before any stretching.
    const int own = Definition::load(lines, "d_screen")->layout.width();
    const auto end = [&] { return dw().cellRect(1, "note").right(); };
    EXPECT_NEAR(end(), dw().viewport()->geometry().right(), 4);
    dw().Resize(2600, 1200);
    Desk::settle();
    EXPECT_NEAR(end(), dw().viewport()->geometry().right(), 4);
    dw().Resize(800, 1200);
    Desk::settle();
    EXPECT_EQ(dw().layout().width(), own) << "never narrower than they need";
}

TEST_F(View, DraggingSelectsTextAtOnce) {
    show(lines, 3);
    dw().SetItem(2, "code", "ABCDEFGH");
    dw().SetFocus();
    const auto place = dw().cellRect(2, "code");
    // The press opens the editor, and the same drag already marks text in it. The mark runs from
    // the middle of the cell to the front, so it has to be a beginning of the text and shorter
    // than its eight letters.
    drag(place.center(), place.center() + QPoint(-200, 0));
    auto* field = qobject_cast<QLineEdit*>(sheet->focusWidget());
    ASSERT_TRUE(field);
    EXPECT_TRUE(field->hasSelectedText());
    EXPECT_TRUE(field->text().startsWith(field->selectedText()));
    EXPECT_LT(field->selectedText().size(), 8);
}

// A question has kept the release to itself.
TEST_F(View, NothingIsDraggedWithoutTheButton) {
    show(lines, 3);
    dw().SetItem(2, "code", "ABCDEFGH");
    int released = 0;
    dw().lbuttonup += [&] { ++released; };
    const auto place = dw().cellRect(2, "code");
    send(QEvent::MouseButtonPress, place.center(), Qt::LeftButton);
    // A move with no button down means that the release went elsewhere. The first such move has to
    // stand in for it and the second must not do so again, hence one release in all.
    send(QEvent::MouseMove, place.center() - QPoint(200, 0), Qt::NoButton);
    send(QEvent::MouseMove, place.center() - QPoint(250, 0), Qt::NoButton);
    Desk::settle();
    EXPECT_EQ(released, 1);
    type("X");
    EXPECT_EQ(dw().GetText().text(), "X") << "the field is as the click left it";

    const int width = dw().cellRect(1, "code").width();
    // The right edge of the column at the height of its heading, where its width is dragged.
    // There, too, a move without the button must change nothing.
    const QPoint edge(place.right(), dw().cellRect(0, "code_t").center().y());
    send(QEvent::MouseButtonPress, edge, Qt::LeftButton);
    send(QEvent::MouseMove, edge + QPoint(30, 0), Qt::NoButton);
    EXPECT_EQ(dw().cellRect(1, "code").width(), width);
}

// Whatever scripts do to the list inside the click, and wherever it falls.
TEST_F(View, ThePressedRecordBecomesCurrent) {
    // Most of these shift the records or the view between the press and its effect: after
    // InsertRow(1) the record A6 stands in row 7, after DeleteRow(1) in row 5.
    const std::function<void()> meanwhile[]{
        [&] { dw().SetSort("code D"), dw().Sort(); },
        [&] { dw().InsertRow(1); },
        [&] { dw().DeleteRow(1); },
        [&] { dw().ScrollToRow(90); },
        [&] { dw().ScrollToRow(1); },
    };
    // The events that a click on another record runs through: 0 is clicked, 1 itemchanged, 2
    // rowfocuschanging.
    for (const int event : {0, 1, 2})
        for (size_t n = 0; n < std::size(meanwhile); ++n)
            for (const char* const column : {"code", "note"}) {
                SCOPED_TRACE(std::to_string(event) + " " + std::to_string(n) + " " + column);
                TearDown();
                SetUp();
                show(lines, 100);
                Desk::clickCell(dw(), 2, "code");
                // Leaves a change pending in row 2, without which the click would have no
                // itemchanged to trigger.
                type("Z"); // accepted by the click
                bool isDone = false;
                const auto act = [&] {
                    // Once only, because the deed may trigger the same event again.
                    if (!std::exchange(isDone, true))
                        meanwhile[n]();
                };
                if (event == 0)
                    dw().clicked += act;
                else if (event == 1)
                    dw().itemchanged += act;
                else
                    dw().rowfocuschanging += act;
                Desk::clickCell(dw(), 6, column);
                EXPECT_TRUE(isDone);
                // Compares the code and not the row number, which may have changed in the
                // meantime.
                EXPECT_EQ(at(dw().GetRow(), "code"), "A6");
            }
}

TEST_F(View, AListStaysWhereItIsUnderAClick) {
    show(lines, 100);
    QStringList heard;
    dw().doubleclicked += [&](long, long, long row, const DwObject&) { heard << QString::number(row); };
    const int footer = dw().cellRect(0, "total").top();
    // Looks for the first row that the footer covers in part. Bringing it into view on the first
    // press would slide another row under the pointer before the second.
    long cut = 1;
    while (dw().cellRect(cut, "note").bottom() < footer)
        ++cut;
    const auto place = dw().cellRect(cut, "note");
    ASSERT_LT(place.top() + 3, footer);
    // A double click and one more click, all at the same point. Just one double click may be
    // heard, with the row that was there from the start.
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseButtonDblClick,
                            QEvent::MouseButtonRelease, QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        send(type, {place.center().x(), place.top() + 2},
             type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton);
        Desk::settle();
    }
    EXPECT_EQ(heard, QStringList(QString::number(cut)));
    EXPECT_EQ(dw().GetRow(), cut);
    press(Qt::Key_Up); // the keys bring it into view
    press(Qt::Key_Down);
    EXPECT_LT(dw().cellRect(cut, "note").bottom(), footer);
}

TEST_F(View, CutTextIsToldByABubble) {
    show(lines, 2);
    dw().SetItem(1, "note", "越秀区<b>永福路");
    const auto tip = [&](long row) {
        const auto point = dw().cellRect(row, "note").center() - dw().viewport()->pos();
        QHelpEvent event(QEvent::ToolTip, point, dw().viewport()->mapToGlobal(point));
        QCoreApplication::sendEvent(dw().viewport(), &event);
        // The text of the bubble is shared by the whole program and may be left from before, so it
        // counts only if this event was accepted.
        return event.isAccepted() ? QToolTip::text() : QString();
    };
    EXPECT_EQ(tip(1).toStdString(), "");
    // Now the text no longer fits and the bubble appears. Its angle brackets have to be escaped,
    // or the bubble would take them for markup.
    dw().Modify("note.width=300");
    EXPECT_TRUE(tip(1).contains("越秀区&lt;b&gt;永福路"));
    EXPECT_EQ(tip(2).toStdString(), "");
}

TEST_F(View, HeadingsMoveWithTheirColumns) {
    // Narrow enough that the columns do not fit, so there is something to scroll sideways further
    // down.
    dw().Resize(1500, 1200);
    show(lines, 100);
    const auto aligned = [&] {
        for (const char* column : {"code", "sum", "day"}) {
            EXPECT_EQ(dw().cellRect(5, column).left(), dw().cellRect(0, QString(column) + "_t").left()) << column;
            EXPECT_EQ(dw().cellRect(5, column).right(), dw().cellRect(0, QString(column) + "_t").right()) << column;
        }
    };
    aligned();
    const auto before = dw().cellRect(1, "code");
    const QPoint edge(before.right(), dw().cellRect(0, "code_t").center().y());
    drag(edge, edge + QPoint(30, 0));
    EXPECT_NEAR(dw().cellRect(1, "code").width(), before.width() + 30, 1);
    aligned();
    dw().horizontalScrollBar()->setValue(60);
    EXPECT_EQ(dw().cellRect(1, "code").left(), before.left() - 60);
    aligned();
}

TEST_F(View, FooterStaysInView) {
    show(lines, 100);
    const auto footer = dw().cellRect(0, "total");
    EXPECT_LT(footer.bottom(), dw().height());
    dw().ScrollToRow(100);
    // Scrolling to the last row moves the records only; the footer keeps its place, and row 100
    // ends above it.
    EXPECT_EQ(dw().cellRect(0, "total"), footer);
    const auto last = dw().cellRect(100, "code");
    EXPECT_LT(last.bottom(), footer.top());
    // A whole row stands below the headings.
    EXPECT_EQ(dw().cellRect(dw().firstRowOnPage(), "code").top(), dw().cellRect(0, "code_t").bottom() + 1);
}

TEST_F(View, PagesStopAtTheEnds) {
    show(lines, 100);
    long row = 0, pages = 0;
    // At the end a further page gives the same row again, which stops the loop.
    for (long next = dw().ScrollNextPage(); next != row; next = dw().ScrollNextPage(), ++pages)
        row = next;
    EXPECT_GT(row, 80);
    EXPECT_GT(pages, 3);
    while (dw().ScrollPriorPage() > 1)
        ;
    EXPECT_EQ(dw().firstRowOnPage(), 1);
    dw().Reset();
    // An empty list has no page to go to and says so with -1.
    EXPECT_EQ(dw().ScrollNextPage(), -1);
}

TEST_F(View, TallFormScrollsToItsFields) {
    show(R"(
kind: form
columns:
  code: {heading: 编码, type: text(10), at: [400, 40, 600, 88]}
  last: {heading: 最后, type: text(10), at: [400, 2400, 600, 88]}
)",
         1);
    Desk::clickCell(dw(), 1, "code");
    // The second field lies at 2400, far below a control of height 1200, so Tab has to scroll the
    // form to it.
    press(Qt::Key_Tab);
    type("unten");
    const auto place = dw().cellRect(1, "last");
    EXPECT_TRUE(dw().viewport()->geometry().contains(place));
    EXPECT_EQ(dw().GetText().text(), "unten");
}

TEST_F(View, TypingBringsTheCellBack) {
    show(lines, 100);
    Desk::clickCell(dw(), 1, "code");
    type("a");
    dw().verticalScrollBar()->setValue(dw().verticalScrollBar()->maximum());
    Desk::settle();
    // Both rows and text must recover: row 1 is in view again, and the b stands behind the a.
    type("b");
    EXPECT_EQ(dw().firstRowOnPage(), 1);
    EXPECT_EQ(dw().GetText().text(), "ab");
}

// A form that shows one row at a time stands on the row it shows.
TEST_F(View, ScrollingAFormMovesToItsRow) {
    show(R"(
kind: form
detail: {height: 1000}
columns:
  code: {heading: 编码, type: text(10)}
)",
         3);
    // Before the script is attached, so that this move is not among those heard.
    dw().SetRow(1);
    QStringList heard;
    dw().rowfocuschanged += [&](long row) { heard << QString::number(row); };
    auto* bar = dw().verticalScrollBar();
    bar->triggerAction(QAbstractSlider::SliderPageStepAdd);
    Desk::settle();
    EXPECT_EQ(dw().GetRow(), 2);
    bar->setValue(bar->maximum());
    Desk::settle();
    EXPECT_EQ(dw().GetRow(), 3);
    press(Qt::Key_PageUp);
    EXPECT_EQ(dw().GetRow(), 2);
    EXPECT_EQ(dw().firstRowOnPage(), 2);
    // Row 3 is not the current one, so its removal is not announced: the list ends with the 2 from
    // PageUp.
    dw().DeleteRow(3);
    Desk::settle();
    EXPECT_EQ(heard.join(' ').toStdString(), "2 3 2");

    // Whoever asks does so after the bar was let go, over the row that is meant.
    long shown = 0;
    // Notes which row is on view at the moment of asking. The 2 that it returns does not hold the
    // cursor, which stands on row 1 in the end.
    dw().rowfocuschanging += [&] { return shown = dw().firstRowOnPage(); };
    const auto hold = [&](QEvent::Type type) {
        QMouseEvent event(type, QPointF(5, 5), bar->mapToGlobal(QPointF(5, 5)), Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(bar, &event);
        Desk::settle();
    };
    hold(QEvent::MouseButtonPress);
    // While the bar is held nobody is asked, so shown is still 0. On release the form first stands
    // on row 2 again, the script is asked there, and only then does row 1 become current.
    bar->setValue(0);
    Desk::settle();
    EXPECT_EQ(shown, 0);
    hold(QEvent::MouseButtonRelease);
    EXPECT_EQ(shown, 2);
    EXPECT_EQ(dw().GetRow(), 1);
}

TEST_F(View, GroupsStandBetweenTheirRows) {
    show(R"(
kind: grid
columns:
  code: {heading: 编码, type: text(10)}
  kind: {heading: 类别, type: text(10)}
groups:
  - {by: [kind], trailer: {height: 80}}
)",
         0);
    // The group ends between the second and the third row, where the trailer has to stand.
    for (const char* kind : {"a", "a", "b"})
        dw().SetItem(dw().InsertRow(0), "kind", kind);
    const int height = dw().cellRect(2, "code").top() - dw().cellRect(1, "code").top();
    // The trailer's height of 80 comes to 20 pixels, on top of the distance between two rows of
    // the same group.
    EXPECT_EQ(dw().cellRect(3, "code").top() - dw().cellRect(2, "code").top(), height + 20);
}
} // namespace
