/*
 * Tests the editors for remarks on an order, and the one for settlements, by opening each window
 * and clicking through its toolbar. A handler passed to Desk::inNextWindow() does the work inside
 * the window, so it is laid in before the call or click that opens it, and the tables are checked
 * once the opening call returns. The editors for orders differ only in window and table here, so
 * one set of tests runs for each such pair. Printing and settlement remarks have tests of their
 * own.
 */
#include "workshop/repair/w_note_editor.h"

#include "tests/support/office.h"
#include "workshop/printing/win_report.h"

namespace {
// Pairs an editor's window with the table that its remarks go to.
struct Notes {
    const char* window;
    const char* table;
};

class NoteEditor : public Office, public testing::WithParamInterface<Notes> {};

// Three remarks of W1 must be stored: the one from before, the new one and the changed copy. The
// last line was never typed in and is dropped.
TEST_P(NoteEditor, KeepsTheNotesOfOneOrder) {
    const auto& [window, table] = GetParam();
    const QString insert = QStringLiteral("insert into %1 (yw_code, bz) values (?, ?)").arg(table);
    execute(insert, {"W1", "异响"});
    execute(insert, {"W2", "漏油"});

    Desk::inNextWindow([](Window& opened) {
        auto& editor = static_cast<w_note_editor&>(opened);
        // A failing ASSERT in here leaves only the handler; the checks after OpenWithParm() still
        // run.
        ASSERT_EQ(editor.dw_1.RowCount(), 1);
        Desk::clickObject(editor.dw_2, "button_new");
        Desk::type(editor.dw_1, "抖动");
        Desk::clickObject(editor.dw_2, "button_copy");
        Desk::type(editor.dw_1, "再次");
        Desk::clickObject(editor.dw_2, "button_new"); // nothing typed: no note
        Desk::answer(1);
        Desk::clickObject(editor.dw_2, "button_save");
        // Reads the table again, so the 3 counts what was stored and not what was left on screen.
        Desk::clickObject(editor.dw_2, "button_retrieve");
        EXPECT_EQ(editor.dw_1.RowCount(), 3);
    });
    OpenWithParm(window, "W1");
    EXPECT_EQ(count(QStringLiteral("%1 where yw_code = 'W1'").arg(table)), 3);
    // The remark of W2 is still there, which makes 4 in all.
    EXPECT_EQ(count(table), 4);
}

TEST_P(NoteEditor, ItsFirstNoteMayBeBegunAsACopy) {
    const auto& [window, table] = GetParam();
    Desk::inNextWindow([](Window& opened) {
        auto& editor = static_cast<w_note_editor&>(opened);
        // With no line to copy from, the button has to begin an empty one, and that line still
        // needs its order number.
        Desk::clickObject(editor.dw_2, "button_copy");
        Desk::type(editor.dw_1, "异响");
        Desk::answer(1);
        Desk::clickObject(editor.dw_2, "button_save");
    });
    OpenWithParm(window, "W1");
    EXPECT_EQ(row(table, "yw_code bz"), "W1 异响");
}

TEST_P(NoteEditor, ShowsNothingWithoutAnOrder) {
    const auto& [window, table] = GetParam();
    // Remarks are stored under blank orders as well. An editor that merely looked up its parameter
    // would show them.
    for (const char* const order : {"", " ", "W1"})
        execute(QStringLiteral("insert into %1 (yw_code, bz) values (?, '异响')").arg(table), {order});
    for (const char* const order : {"", " "}) {
        Desk::inNextWindow([](Window& opened) {
            auto& editor = static_cast<w_note_editor&>(opened);
            EXPECT_EQ(editor.dw_1.RowCount(), 0);
            // Neither a reload nor a new or copied line may get round the missing order, since
            // such a remark would belong to nobody.
            for (const char* const button : {"button_retrieve", "button_new", "button_copy"})
                Desk::clickObject(editor.dw_2, button);
            EXPECT_EQ(editor.dw_1.RowCount(), 0);
        });
        OpenWithParm(window, order);
    }
}

// Deleting only marks the line; the table is touched at the save. A colleague's change in between
// must make that save fail, and the rewritten remark has to survive.
TEST_P(NoteEditor, DeletesNothingThatAColleagueHasRewritten) {
    const auto& [window, table] = GetParam();
    for (const char* const remark : {"异响", "漏油"})
        execute(QStringLiteral("insert into %1 (yw_code, bz) values ('W1', ?)").arg(table), {remark});
    Desk::inNextWindow([&](Window& opened) {
        auto& editor = static_cast<w_note_editor&>(opened);
        Desk::clickCell(editor.dw_1, editor.dw_1.Find("bz = '异响'", 1, 2), "bz");
        Desk::answer(1);
        Desk::clickObject(editor.dw_2, "button_delete");
        // Comes after the deletion on screen and before its save, so the editor still holds the
        // old text.
        execute(QStringLiteral("update %1 set bz = '异响，已换轴承' where bz = '异响'").arg(table));
        for (int box = 0; box < 3; ++box) // what the database says, the failure, whose work counts
            Desk::answer(1);
        Desk::clickObject(editor.dw_2, "button_save");
        // The deleted line is back in the list beside the other one.
        EXPECT_EQ(editor.dw_1.RowCount(), 2);
    });
    OpenWithParm(window, "W1");
    EXPECT_EQ(count(QStringLiteral("%1 where bz = '异响，已换轴承'").arg(table)), 1);
}

// The window's name becomes part of the test's name, which has to be unique and may hold only
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, NoteEditor,
                         testing::Values(Notes{"w_wtdmx_gzfx", "qx_wtd_gzfx"}, Notes{"w_wtdmx_yyfx", "qx_wtd_yyfx"},
                                         Notes{"w_wtd_bz", "qx_wtd_bz"}),
                         [](const auto& info) { return std::string(info.param.window); });

class Remarks : public Office {};

TEST_F(Remarks, OnPaperNameTheirOrder) {
    // Each order gets a plate made from its number, such as 粤A-W1, by which the page shows whose
    // remark it carries.
    for (const char* const order : {"W1", "W2"})
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cp) values (?, ?)", {order, QString("粤A-") + order});
    for (const char* const window : {"w_wtdmx_gzfx", "w_wtdmx_yyfx"})
        for (const char* const order : {"W1", "W2"}) {
            Desk::inNextWindow([&](Window& opened) {
                auto& editor = static_cast<w_note_editor&>(opened);
                Desk::clickObject(editor.dw_2, "button_new");
                Desk::type(editor.dw_1, "异响");
                Desk::answer(1);
                Desk::clickObject(editor.dw_2, "button_save");
                // Editor, preview and print dialog open one out of the other, so each handler lays
                // in the next before it clicks the button that opens it.
                Desk::inNextWindow([&](Window& preview) {
                    Desk::inNextWindow([](Window& dialog) {
                        Desk::answer(1);
                        Desk::press(dialog, Qt::Key_Return);
                    });
                    Desk::clickObject(static_cast<win_report&>(preview).dw_contral, "button_print");
                });
                Desk::clickObject(editor.dw_2, "button_print");
            });
            OpenWithParm(window, order);
            // The pages of earlier rounds are still in the list, so only the last one belongs to
            // this order.
            const QString page = Desk::printedPages().value(Desk::printedPages().size() - 1);
            EXPECT_TRUE(page.contains("异响") && page.contains(QString("粤A-") + order)) << page.toStdString();
        }
}

// This editor is opened without an order, and leaving it with an unsaved remark has to offer the
// save. The test never presses the save button, so the stored text comes from the exit alone.
TEST_F(Remarks, OfSettlementsBelongToNoOrder) {
    Desk::inNextWindow([](Window& opened) {
        auto& editor = static_cast<w_note_editor&>(opened);
        Desk::clickObject(editor.dw_2, "button_new");
        Desk::type(editor.dw_1, "月结");
        Desk::answer(1);
        Desk::answer(1);
        Desk::clickObject(editor.dw_2, "button_exit");
    });
    Open("w_jsd_bz");
    EXPECT_EQ(value("select bz from qx_jsd_bz").toString().text(), "月结");
}
} // namespace
