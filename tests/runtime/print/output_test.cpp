/*
 * Checks what a DataWindow gives to the outside: printed pages, PDF, CSV, text and HTML, the way
 * back through ImportFile, the print preview and the paper setup. The fixture opens a window with
 * one DataWindow, and the tests fill it through add() or load a definition of their own. Dialogs
 * are answered through Desk, whose answers are prepared before the call that opens the box.
 * Results are read from the files written, from the recorded pages or from Pages, which serves as
 * the measure for page counts and texts.
 */
#include "runtime/print/preview.h"
#include "runtime/print/printing.h"
#include "runtime/print/w_printsetup.h"
#include "runtime/window/hooks.h"
#include "tests/support/testdesk.h"

namespace {

// The screen list puts sum before code, so saved files begin with 金额 although code is declared
// first. The column secret is invisible and must not turn up in any output.
constexpr auto sheet = R"(
kind: grid
columns:
  code: {heading: 单号, type: text(20)}
  note: {heading: 备注, type: text(60)}
  sum: {heading: 金额, type: amount(2), format: "#,##0.00"}
  day: {heading: 日期, type: date}
  pay: {heading: 付款方式, type: text(4), codes: {"0": 支票, "1": 现金}}
  secret: {heading: 进价, type: amount(2), visible: "0"}
screen: [sum, code, note, day, pay]
computed:
  total: {under: sum, value: sum(sum for all), format: "#,##0.00"}
)";

class Output : public TestDesk {
protected:
    struct Sheet : Window {
        Sheet() { Resize(3400, 2000); }
        DataWindow dw{this, "", {0, 0, 3300, 1900}};
    };

    void SetUp() override {
        TestDesk::SetUp();
        // Static, so the class is registered once and not again for each test of the fixture.
        static const WindowClass<Sheet> registered("w_output");
        Open("w_output");
        window = dynamic_cast<Sheet*>(openWindow("w_output"));
        // A slash cannot stand in a file name; the tests expect "对账单 2026" in its place.
        window->Title("对账单/2026");
        show();
    }
    DataWindow& dw() { return window->dw; }
    // Tests also call this in mid-course to start over with a fresh definition, which takes the
    // preview away as well.
    void show() { dw().setDefinition(Definition::load(sheet, "d_output")); }
    void add(const Any& code, const Any& note, const Any& sum) {
        const long row = dw().InsertRow(0);
        dw().SetItem(row, "code", code);
        dw().SetItem(row, "note", note);
        dw().SetItem(row, "sum", sum);
        dw().SetItem(row, "day", Date(2026, 3, 1));
        dw().SetItem(row, "pay", "1");
        // A value that occurs nowhere else in the test data, so finding it in an output proves
        // that the hidden column leaked.
        dw().SetItem(row, "secret", 7777);
    }
    void addMany(int rows) {
        for (int row = 1; row <= rows; ++row)
            add(QString("K%1").arg(row), "", row);
    }
    QString path(const char* name) { return folder.filePath(name); }
    static QByteArray content(const QString& path) {
        QFile file(path);
        // A file that can't be opened reads as empty, so the comparison in the test fails and
        // nothing else happens.
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    static QStringList printedFiles() { return QDir(Hooks::printFolder()).entryList({"*.pdf"}); }

    QTemporaryDir folder;
    QPointer<Sheet> window;
};

} // namespace

TEST_F(Output, PrintsIntoAFileNamedAfterTheWindow) {
    addMany(100);
    Desk::answer(1);
    EXPECT_EQ(dw().Print(), 1);
    const auto files = printedFiles();
    ASSERT_EQ(files.size(), 1);
    EXPECT_TRUE(Desk::lastBox().text.contains(files[0])) << "the user is told where it is";
    EXPECT_TRUE(files[0].startsWith("对账单 2026 ")) << files[0].toStdString();
    const auto pdf = content(Hooks::printFolder() + '/' + files[0]);
    EXPECT_TRUE(pdf.startsWith("%PDF"));
    // The page tree of a PDF states its number of pages under /Count, so the file can be checked
    // without a reader.
    EXPECT_TRUE(pdf.contains("/Count " + QByteArray::number(Pages(dw()).count())));
    EXPECT_EQ(Desk::printedPages().size(), Pages(dw()).count());
    EXPECT_TRUE(Desk::printedPages().last().contains("K100"));

    Desk::answer(1);
    EXPECT_EQ(dw().Print(), 1);
    EXPECT_EQ(printedFiles().size(), 2) << "a second print in the same second leaves the first alone";
}

TEST_F(Output, PdfKnowsItsCharacters) {
    add("客户", "橡胶，食品", 1); // 户, 胶 and 食 look like others, which no search would find
    ASSERT_EQ(dw().SaveAs(path("a.pdf"), "pdf", true), 1);
    const auto pdf = content(path("a.pdf"));
    // These are the Unicode numbers of 户, 胶 and 食 in hexadecimal. A PDF maps its glyphs back to
    // such numbers, and search and copying depend on that map.
    for (const char* const seen : {"<6237>", "<80F6>", "<98DF>"})
        EXPECT_TRUE(pdf.contains(seen)) << seen;
    // Characters that may share a glyph with the ones above. With one of them in the map the page
    // would look right, but a search for the typed character would miss it.
    for (const char* const alike : {"<2F3E>", "<3B35>", "<2EDD>", "<2FB7>"})
        EXPECT_FALSE(pdf.contains(alike)) << alike;
}

TEST_F(Output, PrintsChosenPagesAndSkipsRefusedOnes) {
    addMany(200);
    ASSERT_GE(Pages(dw()).count(), 4);
    // Returning 1 skips that page. Pages 2 and 3 in two copies make four, less the first copy of
    // page 3 makes three. The order is 2, 2, 3 whether copies are printed as sets or page by page.
    dw().printpage += [](long page, long copy) { return page == 3 && copy == 1 ? 1 : 0; };
    Desk::answer(1);
    EXPECT_EQ(Printing::print(dw(), {.from = 2, .to = 3, .copies = 2}), 1);
    const auto printed = Desk::printedPages();
    ASSERT_EQ(printed.size(), 3);
    EXPECT_EQ(printed[0], Pages(dw()).text(2));
    EXPECT_EQ(printed[1], Pages(dw()).text(2));
    EXPECT_EQ(printed[2], Pages(dw()).text(3));
}

TEST_F(Output, SaysWhyAFileIsNotWritten) {
    add("A", "", 1);
    // The folder does not exist, so opening the file fails whatever the format, and each round
    // needs an answer for its own box.
    for (const char* format : {"csv", "text", "html", "pdf"}) {
        Desk::answer(1);
        EXPECT_EQ(dw().SaveAs(path("no such folder/a"), format, true), -1);
        EXPECT_EQ(Desk::lastBox().icon, Icon::StopSign) << format;
    }
}

TEST_F(Output, SavesWhatIsShown) {
    // Quotation marks and a line break force the CSV field into quotes, with the inner quotes
    // doubled.
    add("A1", "他说\"好\",\n再来", Decimal("1234.5"));
    add("A2", "hidden", 1);
    dw().SetFilter("code = 'A1'");
    dw().Filter();
    // SaveAs without arguments asks for the file, so the name has to be ready.
    Desk::answerFile(path("list.csv"));
    EXPECT_EQ(dw().SaveAs(), 1);
    // The file holds the bare number 1234.5 and not the formatted 1,234.50, but for pay it holds
    // the shown 现金 and not the code 1. The filtered row A2 and the column secret are missing.
    EXPECT_EQ(QString::fromUtf8(content(path("list.csv"))),
              QString("\uFEFF金额,单号,备注,日期,付款方式\r\n1234.5,A1,\"他说\"\"好\"\",\n再来\",2026-03-01,现金\r\n"));
    EXPECT_EQ(dw().SaveAs(path("list.txt"), "text", false), 1);
    EXPECT_TRUE(QString::fromUtf8(content(path("list.txt"))).contains("1234.5\tA1\t"));
    Desk::answerFile("");
    EXPECT_EQ(dw().SaveAs(), -1) << "cancelled, without a box";

    EXPECT_EQ(Printing::nameOf(dw()), "对账单 2026");
    dw().setDefinition(Definition::load("kind: print\ntitle: 客户结算单\narguments: {no: text}\n"
                                        "select: select :no\ncolumns:\n  no: {type: text(20)}\n",
                                        "d_statement"));
    dw().SetTransObject(sqlca);
    Desk::answer(1); // there is no database
    // The retrieval can't succeed, yet its argument must still become part of the name, with the
    // slash replaced.
    dw().Retrieve("JS/001");
    EXPECT_EQ(Printing::nameOf(dw()), "客户结算单 JS 001");

    dw().setDefinition(Definition::load(
        "kind: print\ntitle: {text: 代上保险, name: t_1}\ncolumns:\n  no: {type: text(20)}\n", "d_card"));
    // Changes the text on the sheet, while the name keeps to the title in the definition.
    dw().Modify("t_1.text='广州骏达'");
    EXPECT_EQ(Printing::nameOf(dw()), "代上保险");
}

TEST_F(Output, HtmlTableIsWholeAndEscaped) {
    add("<b>", "a & b", Decimal("1234.5"));
    const auto html = dw().htmlTable();
    EXPECT_TRUE(html.startsWith("<table"));
    EXPECT_TRUE(html.endsWith("</table>"));
    EXPECT_TRUE(html.contains("<th>单号</th>"));
    EXPECT_TRUE(html.contains("<td>&lt;b&gt;</td><td>a &amp; b</td>"));
    // Matched without its opening tag, which may carry attributes. Unlike the CSV, the table shows
    // the number in its format.
    EXPECT_TRUE(html.contains(">1,234.50</td>"));
    EXPECT_FALSE(html.contains("7777")) << "a hidden column stays hidden";
}

TEST_F(Output, SpreadsheetsLeaveTextsAsTheyAre) {
    // Texts that a spreadsheet would calculate get an apostrophe in front, but plain numbers such
    // as -5 and +86 do not. Digits that it would alter are wrapped as ="0107": those with a
    // leading zero, and those longer than the 15 digits it can hold, so 123456789012345 stays bare
    // and the 18-digit number is wrapped. A text that already looks marked, such as '=1 or ="01",
    // gets one more apostrophe, or the import would take away a mark that belongs to the text.
    const struct {
        const char* text;
        const char* written;
    } cases[] = {{"=1+1", "'=1+1"},
                 {"+cmd", "'+cmd"},
                 {"-x", "'-x"},
                 {"@a", "'@a"},
                 {"-5", "-5"},
                 {"+86", "+86"},
                 {"a=b", "a=b"},
                 {"5W-30;4L", "\"5W-30;4L\""},
                 {"'=1", "''=1"},
                 {"'t", "'t"},
                 {"", ""},
                 {"0", "0"},
                 {"107", "107"},
                 {"0107", "\"=\"\"0107\"\"\""},
                 {"00.5", "00.5"},
                 {"123456789012345", "123456789012345"},
                 {"440106199001011234", "\"=\"\"440106199001011234\"\"\""},
                 {"=\"01\"", "\"'=\"\"01\"\"\""}};
    // The negative sum shows that a number column is not marked for its minus sign.
    for (const auto& [text, written] : cases)
        add(text, "", -3);
    ASSERT_EQ(dw().SaveAs(path("a.csv"), "csv", true), 1);
    const auto lines = QString::fromUtf8(content(path("a.csv"))).split("\r\n");
    for (size_t n = 0; n < std::size(cases); ++n)
        EXPECT_EQ(lines[static_cast<qsizetype>(n) + 1], QString("-3,%1,,2026-03-01,现金").arg(cases[n].written));

    show();
    ASSERT_EQ(dw().ImportFile(path("a.csv")), static_cast<long>(std::size(cases)));
    for (size_t n = 0; n < std::size(cases); ++n)
        EXPECT_EQ(dw().GetItemString(static_cast<long>(n) + 1, "code").text(), QString(cases[n].text));
}

TEST_F(Output, ReadsBackWhatItSaved) {
    add("A1", "两行\n\"引号\", 逗号\t制表", Decimal("-1234.56"));
    add("", " 空白 ", Null);
    for (const char* format : {"csv", "text"})
        for (const bool headings : {true, false}) {
            // The import isn't told about headings: it has to return 2 rows with them and without
            // them.
            ASSERT_EQ(dw().SaveAs(path(format), format, headings), 1);
            Desk::answerFile(path(format));
            ASSERT_EQ(dw().ImportFile(Null), 2) << format << headings;
            for (long row = 1; row <= 2; ++row) {
                // The column secret is left out, since it was never saved.
                for (const char* column : {"code", "note", "sum", "day", "pay"})
                    EXPECT_EQ(dw().at(row, column).toString().text(), dw().at(row + 2, column).toString().text())
                        << format << headings << column;
                // Imported rows count as new, so an update would insert them.
                EXPECT_EQ(dw().GetItemStatus(row + 2, 0), NewModified);
            }
            // From the end, because deleting row 3 first would turn row 4 into row 3.
            dw().DeleteRow(4);
            dw().DeleteRow(3);
        }
}

TEST_F(Output, ReadsFilesOfOtherPrograms) {
    // The file is closed when the lambda ends, so the bytes are on disk before the import opens
    // it.
    const auto write = [&](const QByteArray& bytes) {
        QFile file(path("in.csv"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    };
    // The second field is quoted because of its grouping comma and must still read as 1234.5.
    // Lines end in a bare \n here, and columns without a heading in the file stay null.
    write("\xB1\xB8\xD7\xA2,\xBD\xF0\xB6\xEE\n\xBC\xB1,\"1,234.50\"\n"); // GBK; two columns by their headings
    ASSERT_EQ(dw().ImportFile(path("in.csv")), 1);
    EXPECT_EQ(dw().GetItemString(1, "note").text(), QString("急"));
    EXPECT_TRUE(dw().GetItemDecimal(1, "sum") == Decimal("1234.5"));
    EXPECT_TRUE(dw().GetItemString(1, "code").isNull());

    const struct {
        const char* bytes;
        const char* said;
    } wrong[] = {
        {"金额,日期\n1,2026-01-01\n一百,2026-01-01\n", "第 3 行“金额”"},
        {"金额,日期\n1,2026-02-30\n", "第 2 行“日期”"},
        {"单号\nABCDEFGHIJKLMNOPQRSTU\n", "第 2 行“单号”"},
        {"1,2,3,2026-01-01,4,5,6,7\n", "第 1 行"},
        {"单号\n\"A\n", "引号"},
    };
    for (const auto& [bytes, said] : wrong) {
        write(bytes);
        Desk::answer(1);
        EXPECT_LT(dw().ImportFile(path("in.csv")), 0);
        EXPECT_TRUE(Desk::lastBox().text.contains(said)) << Desk::lastBox().text.toStdString();
        // The one row is from the import above. In the first case the good line before the bad one
        // must not stay either.
        EXPECT_EQ(dw().RowCount(), 1) << "all rows or none";
    }
}

TEST_F(Output, PreviewPagesAndStaysThroughChanges) {
    addMany(200);
    dw().Modify("datawindow.print.preview=yes datawindow.print.preview.zoom='80'");
    auto* preview = Preview::of(dw());
    ASSERT_TRUE(preview);
    Desk::settle();
    EXPECT_EQ(preview->page(), 1);
    // Scrolling by page returns the first row of the page it reaches, or -1 when there is none
    // further.
    EXPECT_EQ(dw().ScrollNextPage(), Pages(dw()).rows(2).first);
    EXPECT_EQ(preview->page(), 2);
    dw().ScrollToRow(dw().RowCount());
    EXPECT_EQ(preview->page(), preview->count());
    EXPECT_EQ(dw().ScrollNextPage(), -1);
    dw().ScrollToRow(1);
    EXPECT_EQ(preview->page(), 1);
    Desk::press(dw(), Qt::Key_End);
    EXPECT_EQ(preview->page(), preview->count());
    dw().ScrollToRow(1);
    EXPECT_EQ(preview->page(), 1) << "also when that row is the current one already";

    const int before = preview->count();
    // New rows must be paged afresh by the same preview object; a new definition further down ends
    // it.
    dw().Reset();
    addMany(10);
    EXPECT_EQ(Preview::of(dw()), preview);
    EXPECT_LT(preview->count(), before);
    show();
    EXPECT_FALSE(Preview::of(dw())) << "lost with the object";
}

TEST_F(Output, PreviewTurnsPagesThatAreInViewTogether) {
    QString lines = "kind: print\ncolumns:\n  work: {heading: 项目, type: text(20)}\nrows:\n";
    // One outer row holds a report of 120 lines, so its pages can't be told apart by their rows.
    for (int n = 1; n <= 120; ++n)
        lines += QString("  - [W%1]\n").arg(n);
    Definition::add(Definition::load(lines, "d_output_lines"));
    dw().setDefinition(Definition::load("kind: print\ncolumns:\n  n: {type: number}\nrows: [[1]]\nobjects:\n"
                                        "  - {report: d_output_lines, band: detail, at: [0, 0, 3000, 200]}\n",
                                        "d_output_outer"));
    // So small a zoom brings several pages into view at once, and page() must still move by
    // exactly one at a time.
    dw().Modify("datawindow.print.preview=yes datawindow.print.preview.zoom='15'");
    Desk::settle();
    Preview& preview = *Preview::of(dw());
    const int last = preview.count();
    ASSERT_GT(last, 2);
    // A number beyond the end is taken as the last page.
    preview.showPage(INT_MAX);
    for (int page = last; page > 1; --page) {
        EXPECT_EQ(preview.page(), page);
        dw().ScrollPriorPage();
    }
    EXPECT_EQ(preview.page(), 1);
    EXPECT_EQ(dw().ScrollPriorPage(), -1);
    Desk::press(dw(), Qt::Key_End);
    EXPECT_EQ(preview.page(), last);
}

TEST_F(Output, PreviewShowsWhatScriptsDoToNestedReports) {
    Definition::add(Definition::load(
        "kind: print\ncolumns:\n  team: {type: text(9), heading: 班组}\nrows: [[甲], [乙]]\n", "d_teams"));
    dw().setDefinition(Definition::load(R"(
kind: print
columns:
  n: {type: number}
rows: [[1], [2]]
objects:
  - {report: d_teams, name: gzmx, band: detail, at: [0, 0, 3000, 200]}
)",
                                        "d_wages"));
    dw().Modify("datawindow.print.preview=yes");
    // Painted once before the filter, so the second picture also shows whether the preview notices
    // a change made in the child store.
    const auto whole = Desk::picture(dw());
    DataStore* report = nullptr;
    ASSERT_EQ(dw().GetChild("gzmx", report), 1);
    report->SetFilter("team = '甲'");
    report->Filter();
    EXPECT_NE(Desk::picture(dw()), whole);
    // The report stands in both outer rows, and one filter on the child holds for both: heading
    // and 甲 twice, no 乙.
    EXPECT_EQ(Pages(dw()).text(1), "班组\n甲\n班组\n甲");

    // They are all that such a document has to save.
    ASSERT_EQ(dw().SaveAs(path("a.csv"), "csv", true), 1);
    // Each copy of the report is written as a block with its own heading, and an empty line parts
    // the blocks.
    EXPECT_EQ(QString::fromUtf8(content(path("a.csv"))), QString("\uFEFF班组\r\n甲\r\n\r\n班组\r\n甲\r\n"));
    EXPECT_EQ(dw().htmlTable().count("<td>甲</td>"), 2);
}

TEST_F(Output, SetupChoosesThePaper) {
    add("A", "", 1);
    const std::pair<const char*, QSize> directions[] = {{"横向", {210, 148}}, {"纵向", {148, 210}}};
    for (const auto& [direction, size] : directions) { // also where the list is too wide
        // Has to be set before PrintSetup, which returns only after its window has been answered.
        Desk::inNextWindow([&](Window& window) {
            auto& setup = dynamic_cast<w_printsetup&>(window);
            setup.ddlb_paper.SelectItem("A5");
            setup.ddlb_direction.SelectItem(direction);
            Desk::click(setup.cb_ok);
        });
        EXPECT_EQ(dw().PrintSetup(), 1);
        // Page sizes are in units of 1/96 inch: 210 mm are about 793.7 units, and the way back
        // rounds to 210.
        EXPECT_EQ((Pages(dw()).size() * 25.4 / 96).toSize(), size);
    }
    Desk::inNextWindow([](Window& window) { Desk::press(window, Qt::Key_Escape); });
    // Escape must leave the last choice, upright A5, in force.
    EXPECT_EQ(dw().PrintSetup(), -1);
    EXPECT_EQ((Pages(dw()).size() * 25.4 / 96).toSize(), QSize(148, 210));
}
