/*
 * Checks how Pages divides the rows of a store into sheets and what stands on each of them. Most
 * tests load a definition, fill the store and compare the text of the pages with the rows that
 * Pages reports for them. Where text can't show the result, a page is painted into an image and
 * its pixels are examined. Nested reports must be registered under their name before the page that
 * refers to them is built.
 */
#include "runtime/print/pages.h"
#include "runtime/print/paper.h"

#include <QPainter>
#include <gtest/gtest.h>

namespace {

// The head shows code from the first row of a page and the foot from its last, which lets a test
// check the page breaks in the text.
constexpr auto statement = R"(
kind: print
title: 对账单
head:
  - [{label: 首单：, value: code}]
columns:
  code: {heading: 单号, type: text(20)}
  sum: {heading: 金额, type: amount(2), format: "0.00"}
computed:
  total: {under: sum, value: sum(sum for all), format: "0.00"}
foot:
  - [{label: 末单：, value: code}, {value: "'第 ' + page() + ' 页，共 ' + pageCount() + ' 页'"}]
closing:
  - [{text: 以下空白}]
)";

// Sets columns by number, so a definition passed here needs a text column first and a number
// column second. The numbers run from 1 to rows, so their sum is known: 5050 for 100 rows.
void fill(DataStore& store, const char* yaml, int rows) {
    store.setDefinition(Definition::load(yaml, "d_pages"));
    for (int row = 1; row <= rows; ++row) {
        store.InsertRow(0);
        // Padded to three digits, as D007, so that one code is not the beginning of another.
        store.SetItem(row, 1, QString("D%1").arg(row, 3, 10, QChar('0')));
        store.SetItem(row, 2, row);
    }
}

QString whole(const Pages& pages) {
    QStringList texts;
    for (int page = 1; page <= pages.count(); ++page)
        texts << pages.text(page);
    // The form feed keeps a search from matching across the end of a page.
    return texts.join('\f');
}

} // namespace

TEST(Pages, EveryPageHasHeadAndFootOfItsRows) {
    DataStore store;
    fill(store, statement, 100);
    const Pages pages(store);
    ASSERT_GT(pages.count(), 2);
    // The first row expected on the next page. Checked on each round, it proves that no row is
    // lost or repeated, and 101 at the end that all 100 were placed.
    long next = 1;
    for (int page = 1; page <= pages.count(); ++page) {
        const auto [first, last] = pages.rows(page);
        EXPECT_EQ(first, next);
        next = last + 1;
        const auto text = pages.text(page);
        const auto code = [](long row) { return QString("D%1").arg(row, 3, 10, QChar('0')); };
        EXPECT_TRUE(text.startsWith("对账单\n首单： " + code(first))) << text.toStdString();
        EXPECT_TRUE(text.contains("末单： " + code(last))) << text.toStdString();
        EXPECT_TRUE(text.contains(QString("第 %1 页，共 %2 页").arg(page).arg(pages.count())));
        EXPECT_EQ(text.contains("5050.00"), page == pages.count()) << "one slip, one total";
        EXPECT_EQ(text.contains("接下页"), page < pages.count());
        EXPECT_EQ(text.contains("以下空白"), page == pages.count());
        EXPECT_EQ(pages.pageOfRow(first), page);
        EXPECT_EQ(pages.pageOfRow(last), page);
    }
    EXPECT_EQ(next, 101);
}

TEST(Pages, TotalsStandOnEachWhereTheLayoutSaysSo) {
    DataStore store;
    // Cutting out the closing block leaves the line break after it, so the added key starts on a
    // line of its own. The temporary bytes live until fill() returns.
    fill(store, (QByteArray(statement).replace("\nclosing:\n  - [{text: 以下空白}]", "") + "totals: repeated\n").data(),
         100);
    const Pages pages(store);
    EXPECT_EQ(whole(pages).count("5050.00"), pages.count());
    EXPECT_FALSE(whole(pages).contains("接下页"));
}

TEST(Pages, WithoutRowsAreOneSheetAndWithoutObjectNone) {
    DataStore store;
    // A store without a definition has no pages, while one with a definition but no rows still
    // gives a sheet with its headings.
    EXPECT_EQ(Pages(store).count(), 0);
    fill(store, statement, 0);
    EXPECT_EQ(Pages(store).count(), 1);
    EXPECT_TRUE(Pages(store).text(1).contains("单号 金额"));
}

TEST(Pages, GroupsKeepTheirHeadingsAndTotalsTogether) {
    DataStore store;
    store.setDefinition(Definition::load(R"(
kind: print
columns:
  team: {type: text(20)}
  sum: {heading: 金额, type: amount(2), format: "0.00"}
groups:
  - by: team
    header:
      - [{label: 班组：, value: team}]
    trailer:
      - [{label: 小计：, value: sum(sum for group 1), format: "0.00"}]
closing:
  - [{label: 总计：, value: sum(sum for all), format: "0.00"}]
)",
                                         "d_groups"));
    for (int row = 1; row <= 130; ++row) {
        store.InsertRow(0);
        // Makes groups of 90, 1 and 39 rows. At 2 a row the subtotals are 180, 2 and 78, and the
        // total is 260.
        store.SetItem(row, 1, row <= 90 ? "甲" : row <= 91 ? "乙" : "丙");
        store.SetItem(row, 2, 2);
    }
    const Pages pages(store);
    for (int page = 1; page <= pages.count(); ++page) {
        const auto text = pages.text(page);
        EXPECT_TRUE(text.contains("班组：")) << "a group that goes on repeats its heading";
        // A first row above 0 means that the page holds rows and not just a subtotal or the
        // closing line.
        EXPECT_GT(pages.rows(page).first, 0);
        EXPECT_FALSE(text.trimmed().endsWith("班组： 丙")) << "no heading without a row";
    }
    const auto all = whole(pages);
    EXPECT_EQ(all.count("小计： 180.00"), 1);
    EXPECT_EQ(all.count("小计： 2.00"), 1);
    EXPECT_EQ(all.count("小计： 78.00"), 1);
    EXPECT_EQ(all.count("总计： 260.00"), 1);
    EXPECT_TRUE(pages.text(pages.count()).endsWith("总计： 260.00"));
}

TEST(Pages, NestedReportGrowsOverPages) {
    QString lines = "kind: print\ncolumns:\n  work: {heading: 项目, type: text(20)}\nrows:\n";
    // The full stop ends the number, so "W1." is not also found in "W10.".
    for (int n = 1; n <= 90; ++n)
        lines += QString("  - [\"W%1.\"]\n").arg(n);
    Definition::add(Definition::load(lines, "d_pages_lines"));
    DataStore store;
    fill(store, R"(
kind: print
title: 工资表
columns:
  code: {type: text(20)}
  sum: {type: amount(2)}
objects:
  - {text: 明细, name: t_1, band: detail, at: [0, 0, 400, 80]}
  - {report: d_pages_lines, name: lines, band: detail, at: [0, 100, 3000, 200]}
  - {text: 签字, name: t_2, band: detail, at: [0, 320, 400, 80]}
)",
         2);
    const Pages pages(store);
    const auto all = whole(pages);
    // Two outer rows hold the same report, hence two of each line.
    for (int n = 1; n <= 90; ++n)
        EXPECT_EQ(all.count(QString("W%1.").arg(n)), 2) << n;
    EXPECT_EQ(all.count("明细"), 2);
    EXPECT_EQ(all.count("签字"), 2);
    // When page 1 ends with row 1, one added heading is expected: a later page then carries the
    // end of the first report and the start of the second.
    EXPECT_EQ(all.count("项目"), pages.count() + (pages.rows(1).second < 2)) << "headings of the report on each page";
    // The signature is placed at 320, below a report laid out 200 high, and has to move down as
    // the report grows.
    EXPECT_LT(all.indexOf("W90."), all.indexOf("签字"));
}

TEST(Pages, SignaturesStandBelowALineOfTheReport) {
    // Each length moves the end of the report a line further, so the range also meets the lengths
    // where the signature just misses the page. At least the last line must then go over with it.
    for (int rows = 30; rows < 75; ++rows) {
        QString lines = "kind: print\ncolumns:\n  work: {heading: 项目, type: text(20)}\nrows:\n";
        for (int n = 1; n <= rows; ++n)
            lines += QString("  - [\"W%1.\"]\n").arg(n);
        const QString report = QString("d_pages_lines_%1").arg(rows);
        Definition::add(Definition::load(lines, report));
        DataStore store;
        fill(store,
             ("kind: print\ncolumns:\n  code: {type: text(20)}\n  sum: {type: amount(2)}\nobjects:\n  - {report: " +
              report + ", band: detail, at: [0, 16, 3000, 16]}\nclosing:\n  - [{text: 签字}]\n")
                 .toUtf8(),
             1);
        const Pages pages(store);
        const QString last = pages.text(pages.count());
        EXPECT_TRUE(last.contains(QString("W%1.").arg(rows)) && last.contains("签字")) << last.toStdString();
    }
}

TEST(Pages, CompositeShowsItsReport) {
    Definition::add(Definition::load("kind: print\ncolumns:\n  a: {heading: 甲, type: text(9)}\nrows: [[x1], [x2]]\n",
                                     "d_pages_inner"));
    DataStore store;
    // No row is inserted: a composite shows its report without rows of its own.
    store.setDefinition(Definition::load(R"(
kind: composite
objects:
  - {report: d_pages_inner, name: dw_1, band: detail, at: [0, 0, 3000, 200]}
)",
                                         "d_pages_outer"));
    EXPECT_EQ(Pages(store).text(1), "甲\nx1\nx2");
}

TEST(Pages, RowsStandSideBySide) {
    DataStore store;
    // Rows run from left to right and then down, so five rows make two full lines and one half
    // line. The headings are repeated for the second place.
    fill(store, R"(
kind: tabular
across: 2
columns:
  code: {heading: 单号, type: text(20)}
  sum: {heading: 金额, type: amount(2)}
)",
         5);
    const auto text = Pages(store).text(1);
    EXPECT_TRUE(text.contains("单号 金额 单号 金额")) << text.toStdString();
    EXPECT_TRUE(text.contains("D001 1.00 D002 2.00\nD003 3.00 D004 4.00\nD005 5.00")) << text.toStdString();
}

TEST(Pages, LongTextsMakeTheirRowHigher) {
    DataStore store;
    fill(store, statement, 40);
    // Shows that 40 short rows fit on one sheet, so the further pages below come from the long
    // texts.
    ASSERT_EQ(Pages(store).count(), 1);
    for (long row = 1; row <= 40; ++row)
        store.SetItem(row, 1, QString(400, QChar(0x7532)));
    const Pages pages(store);
    EXPECT_GT(pages.count(), 1);
    // Each of the 40 rows has the text once, and head and foot repeat it on each page. A text cut
    // by a single character would not be counted.
    EXPECT_EQ(whole(pages).count(QString(400, QChar(0x7532))), 40 + 2 * pages.count());
}

TEST(Pages, LongTotalsStandApartAndWhole) {
    for (const int width : {1000, 1200, 1350}) { // the totals get small, condensed, and just have room
        DataStore store;
        store.setDefinition(Definition::load(QString(R"(
kind: print
paper: {size: [%1, 2000]}
columns:
  paid: {heading: 已付, type: amount(2)}
  owed: {heading: 未付, type: amount(2)}
  rest: {heading: 余额, type: amount(2)}
computed:
  all_paid: {under: paid, value: sum(paid for all), format: "#,##0.00"}
  all_owed: {under: owed, value: sum(owed for all), format: "#,##0.00"}
  all_rest: {under: rest, value: sum(rest for all), format: "#,##0.00"}
)")
                                                 .arg(width),
                                             "d_totals"));
        store.InsertRow(0);
        for (const char* column : {"paid", "owed", "rest"})
            store.SetItem(1, column, Decimal("3538323.75"));

        const Pages pages(store);
        QImage page(pages.size().toSize(), QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter painter(&page);
        pages.paint(painter, 1);
        // Goes along one line of pixels until it meets a dark one; reaching the end means that the
        // stretch is blank.
        const auto hasInk = [&](int from, int to, int y) {
            while (from < to && qGray(page.pixel(from, y)) > 200)
                ++from;
            return from < to;
        };
        // Climbs from the lower edge to the lowest line with ink, which is the bottom of the
        // totals.
        int bottom = page.height() - 1; // nothing stands below the totals
        while (bottom > 0 && !hasInk(0, page.width(), bottom))
            --bottom;
        const double left = Paper::of(store.layout(), 1).body().left();
        // The first total has no neighbour on its left, so the gaps before the other two are
        // checked.
        for (const char* name : {"all_owed", "all_rest"}) {
            const auto& total = *store.layout().find(name);
            // An empty result means that no part of the total is cut off.
            EXPECT_EQ(Painter::hiddenText({store, store.context(), true}, total, 1), "") << width;
            const int edge = qRound(left + Painter::place(total).left());
            // Looks at a strip of six pixels around the left edge of the total, over the seven
            // lowest lines of the figures. Ink in it would mean that two totals run into each
            // other.
            for (int y = bottom - 6; y <= bottom; ++y)
                EXPECT_FALSE(hasInk(edge - 3, edge + 3, y)) << width << name;
        }
    }
}

TEST(Pages, TheirTableClosesAroundHighRowsOnly) {
    DataStore store;
    fill(store, R"(
kind: print
columns:
  code: {heading: 单号, type: text(20)}
  sum: {heading: 金额, type: amount(2)}
  remark: {type: text(200)}
)",
         2);
    // How far down the left edge of the table goes without a gap
    const auto edge = [&] {
        const Pages pages(store);
        QImage page(pages.size().toSize(), QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter painter(&page);
        pages.paint(painter, 1);
        const auto isInk = [&](int x, int y) { return qGray(page.pixel(x, y)) < 250; };
        for (int x = 0; x < page.width(); ++x)
            for (int y = 0; y < page.height(); ++y)
                if (int end = y; isInk(x, y)) {
                    while (isInk(x, end))
                        ++end;
                    return end - y;
                }
        return 0;
    };
    const int low = edge();
    // Heading and two rows make three lines, each taken as at least 15 pixels.
    EXPECT_GT(low, 3 * 15);
    // The column remark has no heading and is not printed, so even 200 characters in it must not
    // raise the row. The same kind of text in code must.
    store.SetItem(1, "remark", QString(200, QChar(0x7532)));
    EXPECT_EQ(edge(), low) << "what isn't printed takes no room";
    store.SetItem(1, "code", QString(400, QChar(0x7532)));
    EXPECT_GT(edge(), low + 100);
}

TEST(Pages, PaperFollowsTheCodesOfScripts) {
    // Codes as scripts set them in paperSize, with the upright size of the sheet that each has to
    // give.
    const struct {
        int code;
        QSize millimetres;
    } cases[] = {{9, {210, 297}},  {15, {215, 275}}, {27, {110, 220}},
                 {28, {162, 229}}, {30, {229, 324}}, {34, {176, 250}}};
    for (const auto& [code, millimetres] : cases) {
        Layout layout;
        layout.paperSize = code;
        // The second argument stands for the width of the layout: 100 fits the upright sheet, 5000
        // makes it turn.
        const auto upright = Paper::of(layout, 100);
        EXPECT_EQ((upright.size * 25.4 / 96).toSize(), millimetres) << code;
        // The page layout handed to Qt must agree with the size used for dividing the pages, or
        // the sheet would differ from what was laid out.
        EXPECT_EQ(upright.pageLayout().fullRect(QPageLayout::Millimeter).size().toSize(), millimetres) << code;
        const auto across = Paper::of(layout, 5000);
        EXPECT_EQ((across.size * 25.4 / 96).toSize(), millimetres.transposed()) << "a wide layout turns the sheet";
        EXPECT_EQ(across.pageLayout().fullRect(QPageLayout::Millimeter).size().toSize(), millimetres.transposed());
        // Code 9 must be known to Qt as A4 in both directions of the sheet, and no other code may
        // be taken for it.
        EXPECT_EQ(across.pageLayout().pageSize().id() == QPageSize::A4, code == 9);
    }
}
