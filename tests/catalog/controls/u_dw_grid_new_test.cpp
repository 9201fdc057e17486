/*
 * Works the parts grid of the linked window by clicks, keys and named events, and checks
 * selection, sorting, dragging, paging, saving and messages. SetUp reads the whole parts table
 * into it without linking, so a test starts with the five rows J1, J2, L1, L2 and Z1. Answers to
 * boxes and file dialogs are laid ready before the step that raises them. The bar and the strip of
 * the same window, and a form placed on it, are tested here as well.
 */
#include "tests/catalog/controls/linkedgrids.h"

#include "catalog/controls/u_dw_free.h"
#include "runtime/window/hooks.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QMouseEvent>
#include <QTemporaryDir>
#include <QThread>

class GridTest : public LinkedGrids {
protected:
    void SetUp() override {
        LinkedGrids::SetUp();
        grid().setDataObject("d_test_parts");
        grid().ue_modify();
        grid().Retrieve();
        Desk::settle();
    }
    u_dw_grid_new& grid() { return parts(); }

    // Clicks with keys held, such as "2 ^4 +5": Ctrl on row 4, Shift on row 5. Answers the selected rows.
    std::string select(const QString& clicks) {
        for (const QString& click : clicks.split(' ')) {
            const int held = click[0] == '^' ? Qt::Key_Control : click[0] == '+' ? Qt::Key_Shift : 0;
            // The held key reaches the window as a press before the click and a release after it;
            // without one, nothing is sent.
            const auto send = [&](QEvent::Type type) {
                QKeyEvent event(type, held, Qt::NoModifier);
                if (held)
                    QCoreApplication::sendEvent(sheet, &event);
            };
            send(QEvent::KeyPress);
            // Just the last character is the row, so "^4" and "4" both click row 4, and rows past
            // 9 cannot be given.
            Desk::clickCell(grid(), click.last(1).toLong(), "mc");
            send(QEvent::KeyRelease);
        }
        std::string rows;
        for (long row = 1; row <= grid().RowCount(); ++row)
            if (grid().IsSelected(row))
                rows += std::to_string(row);
        return rows;
    }
};

TEST_F(GridTest, SelectsRowsInItsStyle) {
    const struct {
        const char *style, *clicks, *selected;
    } cases[] = {
        {"none", "3", "3"},        {"multi", "3", "3"},      {"multi", "2 ^4", "24"},
        {"multi", "2 ^4 ^2", "4"}, {"multi", "4 +2", "234"}, {"multi", "3 +1 +5", "345"},
        {"radio", "2 2", "2"},     {"single", "2 3", "3"},   {"single", "2 3 3", ""},
    };
    // Shift measures from the last row clicked without it: "3 +1 +5" first takes 1 to 3, then 3 to
    // 5, and ends as 345. Ctrl turns one row over. In "single" a second click on the selected row
    // clears it, while "radio" keeps it.
    for (const auto& [style, clicks, selected] : cases) {
        grid().SetRow(1);
        EXPECT_EQ(grid().uf_setrowselectstyle(style), 1);
        EXPECT_EQ(select(clicks), selected) << style << ": " << clicks;
    }
    EXPECT_EQ(grid().uf_setrowselectstyle("Multi"), -1);
}

TEST_F(GridTest, SortsByItsHeadingAndHandsRowsOver) {
    // Row 0 with "bm_t" is the heading. The rows came in this order already, so the second double
    // click is what shows the sorting.
    Desk::doubleClickCell(grid(), 0, "bm_t");
    EXPECT_EQ(texts(grid(), "bm"), "J1 J2 L1 L2 Z1");
    Desk::doubleClickCell(grid(), 0, "bm_t");
    EXPECT_EQ(texts(grid(), "bm"), "Z1 L2 L1 J2 J1");
    EXPECT_EQ(grid().GetRow(), 5); // still J1
    EXPECT_EQ(sheet->strip.st_current.Text().text(), "5");
    long chosen = 0;
    grid().iuo_dwsvr.uf_selectcode += [&](DataWindow*, const DwObject&, long row) { chosen = row; };
    grid().uf_setselectcode(true);
    Desk::doubleClickCell(grid(), 2, "mc");
    EXPECT_EQ(chosen, 2);
}

TEST_F(GridTest, IsDraggedOnlyWhereThatIsOn) {
    int drags = 0;
    Hooks::drag = [&] { ++drags; };
    for (const bool on : {false, true}) {
        grid().uf_setdragdrop(on);
        Desk::pullCell(grid(), 2, "mc");
        Desk::pullCell(grid(), 2, "mc");
        EXPECT_EQ(drags, on ? 2 : 0);
    }
}

TEST_F(GridTest, KeysAndMouseAreTriggeredByName) {
    grid().SetColumn("bm");
    grid().SetFocus();
    EXPECT_EQ(grid().TriggerEvent("ue_keydown"), 1);
    EXPECT_EQ(grid().TriggerEvent("ue_keyenter"), 1);
    EXPECT_EQ(grid().GetColumnName(), "mc");
    int drags = 0;
    Hooks::drag = [&] { ++drags; };
    grid().uf_setdragdrop(true);
    // A drag needs a move after a press that has not been released: the move after down and up
    // starts none, the one after the second down does.
    for (const auto& [event, expected] :
         {std::pair("ue_mousemove", 0), std::pair("ue_lbuttondown", 0), std::pair("ue_lbuttonup", 0),
          std::pair("ue_mousemove", 0), std::pair("ue_lbuttondown", 0), std::pair("ue_mousemove", 1)}) {
        EXPECT_EQ(grid().TriggerEvent(event), 1) << event;
        EXPECT_EQ(drags, expected) << event;
    }
}

TEST_F(GridTest, ItsObjectsAreListedByTypeAndName) {
    const struct {
        const char *type, *pattern, *names;
    } cases[] = {{"column", "*", "bm mc lb xsj"}, {"column", "?M", "bm"}, {"text", "m*", "mc_t"}, {"line", "*", ""}};
    // "?M" finds bm, so a question mark stands for one character and case does not count. "line"
    // matches nothing and leaves the list empty with the number 0.
    for (const auto& [type, pattern, names] : cases) {
        QStringList found;
        const int number = grid().iuo_dwsvr.uf_get_objects(grid(), found, type, pattern);
        EXPECT_EQ(found.join(' '), names) << type;
        EXPECT_EQ(number, found.size());
    }
    const DataWindow paper(nullptr, "r_xs_mx", {0, 0, 100, 100});
    QStringList found;
    grid().iuo_dwsvr.uf_get_objects(paper, found, "column", "khmc*");
    EXPECT_EQ(found.join(' '), "khmc") << "once, though it stands in the heading, too";
}

TEST_F(GridTest, ANullSwitchesNothing) {
    const Boolean null = Boolean::null();
    EXPECT_EQ(grid().uf_setdddwlinkage(null), -1);
    EXPECT_EQ(grid().uf_setlinkage(null), -1);
    grid().uf_setlinkage(true);
    EXPECT_EQ(grid().uf_setlinkage(null), -1);
    // One changed cell gives the refused updates something to save or reset; the count of 1 at the
    // end shows they did neither.
    grid().SetItem(1, "mc", "x");
    EXPECT_EQ(grid().inv_linkage->uf_update(null), -1);
    EXPECT_EQ(grid().inv_linkage->uf_update(true, null), -1);
    EXPECT_EQ(grid().inv_linkage->uf_setupdatebottomup(null), -1);
    EXPECT_EQ(grid().ModifiedCount(), 1);
}

TEST_F(GridTest, ALockedRowIsNotLeft) {
    EXPECT_EQ(grid().uf_getlastcolumnname().text(), "xsj");
    grid().SetRow(2);
    grid().SetColumn("bm");
    grid().uf_setkeyscroll(true);
    // Three steps at most lead from bm to the last column xsj, so the fourth, the Tab, would reach
    // row 3 if the row could be left.
    for (const int key : {Qt::Key_Down, Qt::Key_Up, Qt::Key_PageDown, Qt::Key_PageUp, Qt::Key_Return, Qt::Key_Return,
                          Qt::Key_Return, Qt::Key_Tab})
        Desk::press(grid(), key);
    Desk::press(grid(), Qt::Key_End, Qt::ControlModifier);
    Desk::clickCell(grid(), 4, "mc");
    EXPECT_EQ(grid().GetRow(), 2);
    EXPECT_EQ(grid().GetColumnName(), "xsj");
    grid().uf_setkeyscroll(false);
    Desk::press(grid(), Qt::Key_Return); // as Tab
    EXPECT_EQ(grid().GetRow(), 3);
    EXPECT_EQ(grid().GetColumnName(), "bm");
}

TEST_F(GridTest, TurnsPages) {
    // This makes 105 rows. A last page that begins after row 80 holds at most 25 of them, so there
    // are pages to turn.
    for (int row = 0; row < 100; ++row)
        grid().InsertRow();
    grid().ue_lastpage();
    const long last = grid().firstRowOnPage();
    EXPECT_GT(last, 80);
    grid().ue_priorpage();
    EXPECT_LT(grid().firstRowOnPage(), last);
    grid().ue_firstpage();
    EXPECT_EQ(grid().firstRowOnPage(), 1);
}

TEST_F(GridTest, SavesAPageAndOpensIt) {
    QTemporaryDir folder;
    // Stored markup must come out escaped, as text in the page rather than as bold type.
    execute("update ba_car_partinfo_list set 配件名称 = '<b>机油</b>' where 配件编码 = 'J1'");
    grid().Retrieve();
    Desk::answerFile(folder.filePath("配件 清单.htm"));
    grid().TriggerEvent("ue_saveashtml");
    QFile page(folder.filePath("配件 清单.htm"));
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    const QString text = page.readAll();
    EXPECT_TRUE(text.contains("<h1>配件 清单</h1>"));
    EXPECT_TRUE(text.contains("&lt;b&gt;机油&lt;/b&gt;"));
    EXPECT_EQ(Desk::openedFiles().size(), 1);

    // The folder does not exist, so saving fails into a box and the count of opened files stays at
    // 1.
    Desk::answerFile(folder.filePath("missing/list.htm"));
    Desk::answer(1);
    grid().ue_saveashtml();
    EXPECT_EQ(Desk::openedFiles().size(), 1);
}

TEST_F(GridTest, NamesWhatWasTypedWrong) {
    Desk::answer(1);
    Desk::enter(grid(), 1, "xsj", "abc");
    EXPECT_EQ(Desk::lastBox().text, "数据项：销售价格 输入错误!");
}

TEST_F(GridTest, TheBarMovesTheBorder) {
    const int end = parts().X() + parts().Width();
    // What holds at rest: categories, bar and parts touch without a gap, and the right edge of
    // parts stays where it began.
    const auto expectWhole = [&] {
        EXPECT_EQ(sheet->bar.X(), categories().X() + categories().Width());
        EXPECT_EQ(parts().X(), sheet->bar.X() + sheet->bar.Width());
        EXPECT_EQ(parts().X() + parts().Width(), end);
    };
    const auto send = [&](QEvent::Type type, int x, Qt::MouseButton button, Qt::MouseButtons held) {
        const QPointF at(x, 10);
        QMouseEvent event(type, at, sheet->bar.mapToGlobal(at), button, held, Qt::NoModifier);
        QCoreApplication::sendEvent(&sheet->bar, &event);
    };
    const auto color = [&] { return Desk::picture(sheet->bar).pixelColor(0, 0); };
    const int before = sheet->bar.X(), width = categories().Width();
    send(QEvent::MouseMove, 100, Qt::NoButton, Qt::NoButton);
    EXPECT_EQ(sheet->bar.X(), before);
    const QColor resting = color();
    send(QEvent::MouseButtonPress, 0, Qt::LeftButton, Qt::LeftButton);
    send(QEvent::MouseMove, 100, Qt::NoButton, Qt::LeftButton);
    // A place outside the grids is passed over, so the bar stays where the move by 100 pixels left
    // it. The tolerance covers the rounding between pixels and window units.
    send(QEvent::MouseMove, 5000, Qt::NoButton, Qt::LeftButton); // beyond the grids
    EXPECT_NEAR(sheet->bar.X(), before + Units::x(100), 15);
    EXPECT_EQ(color(), QColor(Qt::black));
    EXPECT_EQ(categories().Width(), width) << "not yet";
    send(QEvent::MouseButtonRelease, 0, Qt::LeftButton, Qt::NoButton);
    EXPECT_NEAR(categories().Width(), width + Units::x(100), 15);
    EXPECT_EQ(color(), resting);
    expectWhole();
    // Unlike a drag that goes too far, a resize by too much is cut off at the edge, leaving
    // categories no width.
    sheet->bar.uf_resize(-5000);
    EXPECT_EQ(categories().Width(), 0);
    expectWhole();
    sheet->bar.doubleclicked();
    EXPECT_NEAR(categories().Width(), parts().Width(), 2);
    expectWhole();
    const int half = categories().Width();
    sheet->bar.uf_resize(0, 0);
    // With two arguments the call sets the size of the whole. Coming back from zero must restore
    // the even split, so the proportion cannot be taken from the widths on screen.
    sheet->bar.uf_resize(end - categories().X(), 900);
    EXPECT_EQ(categories().Width(), half);
    expectWhole();
    EXPECT_EQ(sheet->bar.uf_register(*sheet, parts(), categories(), 5, 0), -1);
}

TEST_F(GridTest, TheStripKeepsItsBorderInPlace) {
    u_vcs_microhelp& strip = sheet->strip;
    const auto share = [&] { return double(strip.st_help.Width()) / (strip.Width() - strip.st_help.X()); };
    const double before = share();
    // At width 0 no proportion can be read off the parts, yet back at 3423, the width the strip
    // had at first, the share must be as before.
    for (const int width : {0, 500, 5000, 1500, 3423}) {
        strip.ue_resize(width);
        EXPECT_EQ(strip.Width(), width);
    }
    EXPECT_NEAR(share(), before, 0.01);
    EXPECT_EQ(strip.dw_time.X() + strip.dw_time.Width(), 3423);
    strip.st_help.Resize(300, strip.st_help.Height());
    EXPECT_EQ(strip.TriggerEvent("ue_open"), 1);
    EXPECT_EQ(strip.st_vpanel.X(), strip.st_help.X() + strip.st_help.Width()) << "no room is lost between them";
    EXPECT_EQ(strip.dw_time.X(), strip.st_vpanel.X() + strip.st_vpanel.Width());
}

TEST_F(GridTest, EnterGoesOnInAForm) {
    u_dw_free form(sheet, "", {0, 0, 2000, 600});
    form.setDefinition(Definition::load("kind: form\ncolumns:\n  a: {heading: A, type: text(9)}\n"
                                        "  b: {heading: B, type: text(9)}\nrows: [[x, y]]\n",
                                        "d_test_form"));
    form.Visible(true);
    form.SetFocus();
    form.SetColumn("a");
    Desk::press(form, Qt::Key_Return);
    EXPECT_EQ(form.GetColumnName(), "b");
}

TEST_F(GridTest, TheClockOfTheStripIsDrawnEachSecond) {
    struct Watcher : QObject {
        bool eventFilter(QObject*, QEvent* event) override {
            // Counts the paints and returns false, so that the clock still gets its events.
            paints += event->type() == QEvent::Paint;
            return false;
        }
        int paints = 0;
    } watcher;
    sheet->strip.dw_time.viewport()->installEventFilter(&watcher);
    // Stops at the second paint or after three seconds, whichever is first; settling in between
    // lets timers and paints through.
    for (const QDeadlineTimer end(3000); watcher.paints < 2 && !end.hasExpired(); QThread::msleep(20))
        Desk::settle();
    EXPECT_EQ(watcher.paints, 2);
}
