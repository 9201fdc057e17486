/*
 * Checks the repair reports, the wage choosers, the document state dialog and the line tables of a
 * work order against orders put into the database first. Each test fills the tables, then either
 * drives a window through simulated clicks and keys or retrieves a data object directly, and
 * compares rows, groups, totals or printed text with values worked out by hand. Handlers for
 * windows that open during a step are handed over before the step that opens them, so that order
 * must stay. Expected sequences depend on the collation of the Chinese names and on the period the
 * windows offer when opened.
 */
#include "catalog/controls/w_lookup.h"
#include "groundwork/dialogs/w_printtool.h"
#include "groundwork/dialogs/w_set_dwsort.h"
#include "host/sample/sample.h"
#include "runtime/print/pages.h"
#include "tests/support/office.h"
#include "workshop/repair/ownerreports.h"
#include "workshop/repair/w_gzb_choose.h"
#include "workshop/repair/w_jsd_sh.h"

#include <QScrollBar>
#include <set>

namespace {
class RepairReports : public Office {
protected:
    // Puts the same moment into yw_date and jc_date, so a test does not depend on which of the two
    // a report filters by. The plate is fixed, so orders of one owner also share one vehicle. The
    // total is a whole number; a test that needs fractions has to update zje afterwards.
    static void order(const char* number, const char* came, const char* owner, const char* state, int total) {
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, jc_date, cz, cp, djzt, zje) "
                "values (?, ?, ?, ?, '粤A1', ?, ?)",
                {number, came, came, owner, state, total});
    }
    // Lists the order numbers in the row order of the report, so one comparison covers both which
    // orders were selected and how they were sorted.
    static std::string found(const DataWindow& report) {
        QStringList orders;
        for (long row = 1; row <= report.RowCount(); ++row)
            orders << report.GetItemString(row, "yw_code").text();
        return orders.join(" ").toStdString();
    }
    template <class Report>
    static Report& open(const char* name) {
        // The window is fetched again by its name and cast without a check, so Report must be the
        // class that belongs to that name.
        Open(name);
        return *static_cast<Report*>(openWindow(name));
    }
};

TEST_F(RepairReports, APeriodEndsWithItsLastDay) {
    // W0 lies one second before the period and W3 begins at the very midnight that ends it. W1 and
    // W2 sit on its first and last second, so a last day compared as plain midnight would lose W2.
    order("W0", "2016-12-31 23:59:59", "宋佳", "完工已结算", 1);
    order("W1", "2017-01-01 00:00:00", "宋佳", "完工已结算", 2);
    order("W2", "2017-01-06 23:59:59", "马超", "完工未结算", 4);
    order("W3", "2017-01-07 00:00:00", "马超", "未完工未结算", 8);

    auto& byOwner = open<w_repair_car_chezhu_huizong_search>("w_repair_car_chezhu_huizong_search");
    Desk::click(byOwner.cb_1);
    EXPECT_EQ(found(byOwner.dw_report), "W2 W1"); // 马, 宋
    // Must stand before ue_print, which opens the preview this handler looks into.
    Desk::inNextWindow([](Window& preview) {
        const QString page = Pages(static_cast<w_printtool&>(preview).dw_report).text(1);
        EXPECT_TRUE(page.contains("2017-01-01 至 2017-01-06")) << page.toStdString();
        EXPECT_EQ(page.count("车主汇总表"), 1);
    });
    byOwner.ue_print();

    auto& byState = open<w_repair_car_jiesuan_case_report>("w_repair_car_jiesuan_case_report");
    // Return in the text field has to start the same search as the button, here with the fields as
    // the window offers them.
    Desk::press(byState.sle_1, Qt::Key_Return);
    EXPECT_EQ(found(byState.dw_report), "W2 W1");
    // Without an end date W3 falls into the period too, so from here on only the state and the
    // name can keep it out.
    byState.uo_4.date(Null);
    Desk::choose(byState.ddlb_djzt, byState.ddlb_djzt.FindItem("完工未结算"));
    Desk::click(byState.cb_2);
    EXPECT_EQ(found(byState.dw_report), "W2");
    Desk::choose(byState.ddlb_djzt, byState.ddlb_djzt.FindItem("所有状态"));
    // The blanks around the text are ignored and a part of the name is enough: 超 finds 马超 and
    // leaves out 宋佳. W3 appears here because the end date is still empty.
    Desk::type(byState.sle_1, " 超 ");
    Desk::click(byState.cb_2);
    EXPECT_EQ(found(byState.dw_report), "W2 W3");
}

TEST_F(RepairReports, OwnersStayTogetherHoweverTheReportIsSorted) {
    // Odd numbers go to 宋佳 and even ones to 马超, so the owners alternate from W101 to W140 and any
    // sort that ignored the grouping would tear them apart.
    for (int n = 1; n <= 40; ++n)
        order(("W" + std::to_string(100 + n)).c_str(), "2017-01-02", n % 2 ? "宋佳" : "马超", "完工未结算", n);
    auto& window = open<w_repair_car_chezhu_huizong_search>("w_repair_car_chezhu_huizong_search");
    auto& report = window.dw_report;
    Desk::click(window.cb_1);
    // Adds a name whenever the owner differs from the row before, so an owner split into two runs
    // would show up twice. The test for row 1 comes first and keeps row 0 from being read.
    const auto owners = [&] {
        QString names;
        for (long row = 1; row <= report.RowCount(); ++row)
            if (row == 1 || report.GetItemString(row, "cz") != report.GetItemString(row - 1, "cz"))
                names += report.GetItemString(row, "cz").text();
        return names.toStdString();
    };
    Desk::inNextWindow([](Window& dialog) {
        EXPECT_EQ(static_cast<w_set_dwsort&>(dialog).first.field.Text().text(), QString("车主"));
        Desk::press(dialog, Qt::Key_Return);
    });
    report.TriggerEvent("pfc_sortdlg");
    EXPECT_EQ(owners(), "马超宋佳");
    // The amount sorts only within an owner. W140 with 40 leads 马超's rows, although W139 with 39
    // belongs to 宋佳 and is larger than the rest of them.
    report.SetSort("zje D");
    report.Sort();
    EXPECT_EQ(owners(), "马超宋佳");
    EXPECT_EQ(report.GetItemString(1, "yw_code").text(), QString("W140"));
    // Naming cz in the sort turns the owners round, even though it stands behind zje. 宋佳 then
    // fills rows 1 to 20, beginning with W139, and 马超 rows 21 to 40.
    report.SetSort("zje D, cz D");
    report.Sort();
    EXPECT_EQ(owners(), "宋佳马超");

    // The search starts from the first row, so the first hit for 马超 is row 21, just behind the 20
    // rows of 宋佳.
    report.SetRow(1);
    OpenWithParm("w_lookup", static_cast<DataWindow*>(&report), &window);
    auto& lookup = *static_cast<w_lookup*>(openWindow("w_lookup"));
    EXPECT_EQ(lookup.ddlb_1.Text().text(), QString("车主"));
    Desk::type(lookup.sle_1, "马超");
    Desk::press(lookup.sle_1, Qt::Key_Return);
    EXPECT_EQ(report.GetRow(), 21);
    Close(lookup);

    // The keys show the headings and totals that stand around their row.
    report.SetFocus();
    Desk::press(report, Qt::Key_End, Qt::ControlModifier);
    EXPECT_EQ(report.GetRow(), 40);
    EXPECT_EQ(report.verticalScrollBar()->value(), report.verticalScrollBar()->maximum());
    // The limit of ten presses makes a row that no longer moves fail the check below instead of
    // looping for ever.
    for (int n = 0; n < 10 && report.GetRow() > 1; ++n)
        Desk::press(report, Qt::Key_PageUp);
    EXPECT_EQ(report.GetRow(), 1);
    EXPECT_EQ(report.verticalScrollBar()->value(), 0);

    QTemporaryDir folder;
    // The file follows the sort set above, so its first data line is W139. Phone and car type were
    // never filled in and leave the empty places between the commas.
    ASSERT_EQ(report.SaveAs(folder.filePath("a.csv"), "csv", true), 1);
    QFile file(folder.filePath("a.csv"));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString saved = file.readAll();
    EXPECT_TRUE(saved.section("\r\n", 0, 0).startsWith("\uFEFF车主,电话,车牌,车型,委托单号")) << saved.toStdString();
    EXPECT_TRUE(saved.section("\r\n", 1, 1).startsWith("宋佳,,粤A1,,W139")) << saved.toStdString();
}

// However they were typed
TEST_F(RepairReports, OrdersOfOneNameAreOneOwnersAndOfOnePlateOneVehicles) {
    // The seven orders vary one owner by a trailing blank, one plate by letter case, and a missing
    // owner as empty text or null. 散客 has two different plates, which must stay two vehicles.
    const std::pair<const char*, const char*> orders[] = {{"王伟", "粤A1"}, {"王伟 ", "粤a1"},  {"王伟", "粤B2"},
                                                          {"", ""},         {nullptr, nullptr}, {"散客", "粤C1"},
                                                          {"散客", "粤C2"}};
    // The row count before the insert gives the number, so the orders become W0 to W6. Only the
    // null entry gets a state with a trailing blank, which must not open a group of its own.
    for (const auto& [owner, plate] : orders)
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, jc_date, cz, cp, djzt, zje) values "
                "(?, '2017-01-02', '2017-01-02', ?, ?, ?, 1)",
                {"W" + String(count("HY_qxqp_wtd_repair_main")), owner ? Any(owner) : Any(), plate ? Any(plate) : Any(),
                 plate ? "完工未结算" : "完工未结算 "});
    const auto expectGroups = [](w_report_class& window, CommandButton& search) {
        Desk::click(search);
        const DataWindow& report = window.dw_report;
        // Walks from group to group: it reads the size at the first row of a group and moves on by
        // that many rows. With sizes 2, 2 and 3 it stops at rows 1, 3 and 5. A count of 0 would
        // never end the loop, so zje must be filled in each order.
        const auto sizes = [&](size_t level) {
            std::string all;
            const Expression size(QString("count(zje for group %1)").arg(level),
                                  DefinitionScope(*report.definition(), false));
            for (long row = 1; row <= report.RowCount();) {
                const String found = report.evaluate(size, row).toString();
                all += found.text().toStdString() + " ";
                row += found.text().toInt();
            }
            return all;
        };
        // The innermost group is the vehicle and the one around it the owner. Counting from the
        // inside lets one expectation serve both reports, whatever groups lie further out.
        const size_t vehicles = report.layout().groups.size();
        EXPECT_EQ(sizes(vehicles - 1), "2 2 3 "); // nobody, 散客, 王伟
        EXPECT_EQ(sizes(vehicles), "2 1 1 2 1 ");
    };
    auto& byOwner = open<w_repair_car_chezhu_huizong_search>("w_repair_car_chezhu_huizong_search");
    expectGroups(byOwner, byOwner.cb_1);
    auto& byState = open<w_repair_car_jiesuan_case_report>("w_repair_car_jiesuan_case_report");
    expectGroups(byState, byState.cb_2);
}

TEST_F(RepairReports, TotalsAgreeWithTheOrders) {
    addSample(sqlca);
    ASSERT_TRUE(sqlca.Commit());
    // Both sides of a comparison go through the same format, so differences in number type or
    // scale cannot make equal amounts look unequal.
    const auto amount = [](const Any& total) { return String(total, "#,##0.00").text().toStdString(); };
    for (const char* const object :
         {"dw_repair_search_chezhu_case_list_report", "dw_car_repair_chezhujiesuan_case_search"}) {
        // The isnull in the expected count matters: in SQL a null xllb compared with <> is neither
        // true nor false, and such an order would drop out of the count.
        DataStore report(object);
        report.SetTransObject(sqlca);
        ASSERT_EQ(report.Retrieve(Date(2000, 1, 1), Date(2100, 1, 1), "%", "%", "%"),
                  count("HY_qxqp_wtd_repair_main where isnull(xllb, '') <> '报价'"));
        const long last = report.RowCount();
        // Evaluated at the last row, "group 1" means the outermost group that this row belongs to,
        // which is why the expected sum is taken for the state or owner of the same row.
        const auto total = [&](const char* rows) {
            return amount(report.evaluate(
                Expression(QString("sum(zje for %1)").arg(rows), DefinitionScope(*report.definition(), false)), last));
        };
        EXPECT_EQ(total("all"),
                  amount(value("select sum(zje) from HY_qxqp_wtd_repair_main where isnull(xllb, '') <> '报价'")));
        const bool byState = QString(object).contains("jiesuan");
        const String group = report.GetItemString(last, byState ? "djzt" : "cz");
        EXPECT_EQ(total("group 1"),
                  amount(value(
                      QString("select sum(zje) from HY_qxqp_wtd_repair_main where %1 = ?").arg(byState ? "djzt" : "cz"),
                      {group})));
    }
}

// Three times 33.335 show as 33.34, and so does their sum.
TEST_F(RepairReports, TotalsAreTheSumOfWhatTheLinesShow) {
    for (const char* const number : {"W1", "W2", "W3"}) {
        order(number, "2017-01-06", "宋佳", "完工已结算", 0);
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlxm, xlz, wg_date, pgje) "
                "values (?, '换机油', '机修一组', '2017-01-06', 33.335)",
                {number});
    }
    // Set here because order() takes whole numbers only. The exact sum is 100.005, which cannot
    // show as 100.02; rounding each line first gives 3 × 33.34 = 100.02.
    execute("update HY_qxqp_wtd_repair_main set zje = 33.335");
    const Date first(2017, 1, 1), last(2017, 1, 31);
    // The last field is how often 100.02 must stand on the first page. The three orders share
    // owner, plate and state, so a subtotal over them equals the grand total.
    const struct {
        const char* object;
        std::vector<Any> arguments;
        int totals;
    } reports[] = {{"d_jsd_main_grid", {"%", "%", "%"}, 1},
                   {"dw_repair_search_chezhu_case_list_report", {first, last}, 3},
                   {"dw_car_repair_chezhujiesuan_case_search", {first, last, "%", "%", "%"}, 4},
                   {"d_gzmx", {first, last}, 1},
                   {"dw_repair_search_psn_gongzi_huizong", {first, last}, 2}}; // one team
    for (const auto& [object, arguments, totals] : reports) {
        DataStore report(object);
        report.SetTransObject(sqlca);
        report.retrieve(arguments);
        const QString page = Pages(report).text(1);
        EXPECT_EQ(page.count("100.02"), totals) << page.toStdString();
    }
}

// By the day the order was finished, not by the deadline; old orders without that day go by the deadline.
TEST_F(RepairReports, WagesArePaidForFinishedWorkOnce) {
    // W1 and W2 have a deadline in another month than the finishing day, so mixing up the two
    // dates would move them. W4 is unfinished, W5 is a quotation by its kind 报价, and the item of
    // W6 has xszt 0; none of these three is paid.
    const struct {
        const char *number, *state, *kind, *finished, *deadline;
        int itemInUse;
        const char* month; // in which it is paid; "": never
    } orders[] = {
        {"W1", "完工未结算", "小修", "2017-01-31 17:30:00", "2016-12-20", 1, "01"},
        {"W2", "完工已结算", "小修", "2017-02-01 08:00:00", "2017-01-20", 1, "02"},
        {"W3", "完工已结算", "", nullptr, "2017-01-31", 1, "01"},
        {"W4", "未完工未结算", "小修", "2017-01-05", "2017-01-05", 1, ""},
        {"W5", "完工已结算", "报价", "2017-01-05", "2017-01-05", 1, ""},
        {"W6", "完工已结算", "小修", "2017-01-05", "2017-01-05", 0, ""},
    };
    for (const auto& [number, state, kind, finished, deadline, inUse, month] : orders) {
        order(number, "2017-01-01", "宋佳", state, 0);
        execute("update HY_qxqp_wtd_repair_main set xllb = ?, gjwg_date = ? where yw_code = ?",
                {kind, finished ? Any(finished) : Any(), number});
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlxm, xlz, wg_date, xszt) "
                "values (?, '换机油', '机修一组', ?, ?)",
                {number, deadline, inUse});
    }
    for (const int month : {1, 2}) {
        // The last day is given without a time, yet W1, finished at 17:30 on 31 January, must
        // still count for January.
        const Date first(2017, month, 1), last = month == 1 ? Date(2017, 1, 31) : Date(2017, 2, 28);
        DataStore wages("d_gzmx"), teams("dw_repair_search_psn_gongzi_huizong");
        std::set<std::string> paid, wanted;
        for (DataStore* const report : {&wages, &teams}) {
            report->SetTransObject(sqlca);
            report->Retrieve(first, last);
        }
        for (long row = 1; row <= wages.RowCount(); ++row)
            paid.insert(wages.GetItemString(row, "yw_code").text().toStdString());
        // An empty month converts to 0 and matches neither run. January therefore expects W1 and
        // W3, February only W2.
        for (const auto& each : orders)
            if (QString(each.month).toInt() == month)
                wanted.insert(each.number);
        EXPECT_EQ(paid, wanted) << month;
        // The sets above would hide an order listed twice; this count would not. All work belongs
        // to one team, so row 1 holds everything: 2 items in January, 1 in February.
        EXPECT_EQ(teams.GetItemNumber(1, "items"), qint64(wanted.size()));
    }
}

TEST_F(RepairReports, WagesAreThoseOfTheChosenTeam) {
    order("W1", "2017-01-01", "宋佳", "完工已结算", 0);
    const struct {
        const char *team, *item, *day;
    } work[] = {
        {"机修一组", "换机油", "2017-01-06"}, {"钣喷组", "补漆", "2017-01-06"}, {"机修一组", "换轮胎", "2017-01-07"}};
    for (const auto& [team, item, day] : work) {
        execute("insert into BA_qxqp_repair_xiulizhu_info (mc, tybz) values (?, 0)", {team});
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlxm, xlz, wg_date, pgje) values ('W1', ?, ?, ?, 80)",
                {item, team, day});
    }
    // Both names are opened as the same class and have to behave alike.
    for (const char* const name : {"w_gzb_choose", "w_repair_psn_gzb_choose"}) {
        Desk::inNextWindow([](Window& opened) {
            auto& chooser = static_cast<w_gzb_choose&>(opened);
            // The answer must be ready before Return is pressed, because pressing it with nothing
            // chosen brings up the message box.
            Desk::answer(1);
            Desk::press(chooser, Qt::Key_Return);
            EXPECT_TRUE(Desk::lastBox().text.contains("请先选择"));

            // Collects the item names from the nested gzmx report of the preview. The inner
            // handler has to be set before cb_1 is clicked, and it fills items before the click
            // returns.
            const auto wages = [&] {
                std::string items;
                Desk::inNextWindow([&](Window& preview) {
                    DataStore& lines = existing(preview.findChildren<DataWindow*>().last()->child("gzmx"));
                    for (long row = 1; row <= lines.RowCount(); ++row)
                        items += lines.GetItemString(row, "xlxm").text().toStdString() + " ";
                });
                Desk::click(chooser.cb_1);
                return items;
            };
            Desk::click(chooser.rb_1); // by mistake
            Desk::click(chooser.rb_2);
            // The tyre change of 7 January is missing here and below because the period offered
            // ends on the 6th.
            EXPECT_EQ(wages(), "换机油 补漆 ");
            Desk::clickCell(chooser.dw_1, 1, "xlz");
            Desk::press(chooser.dw_1, Qt::Key_Down); // behind the empty entry; the click on the button takes it
            EXPECT_EQ(wages(), "换机油 ");
        });
        Open(name);
    }
}

TEST_F(RepairReports, ATeamIsPaidForWhatItDidUnderItsFormerName) {
    order("W1", "2017-01-01", "宋佳", "完工已结算", 0);
    execute("insert into BA_qxqp_repair_xiulizhu_info (mc, tybz) values ('钣喷组', 0)");
    // Only 钣喷组 is in the team table; 板喷组 exists solely in the work lines, twice, and one line has
    // no team at all.
    for (const char* const team : {"板喷组", "钣喷组", "", "板喷组"})
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlz, wg_date) values ('W1', ?, '2017-01-06')",
                {team});
    Desk::inNextWindow([](Window& chooser) {
        const DataStore& teams = existing(static_cast<w_gzb_choose&>(chooser).dw_1.child("xlz"));
        std::string offered;
        for (long row = 1; row <= teams.RowCount(); ++row)
            offered += teams.GetItemString(row, "mc").text().toStdString() + "/";
        // The empty entry comes first, then the team from the table, then the former name once.
        // The line without a team adds no second empty entry.
        EXPECT_EQ(offered, "/钣喷组/板喷组/");
    });
    Open("w_gzb_choose");
}

TEST_F(RepairReports, TheStateOfADocumentIsAnsweredByNumber) {
    // A click of 1 picks rb_1, 0 keeps what the dialog preselects and -1 leaves with Escape. Only
    // the exact text 完工已结算 preselects answer 3; with a trailing blank or an empty state it is 1,
    // and Escape gives 0.
    const struct {
        const char* state;
        int click, answer;
    } cases[] = {{"完工已结算", 0, 3}, {"完工未结算", 1, 1}, {"完工已结算 ", 0, 1}, {"", 0, 1}, {"完工未结算", -1, 0}};
    for (const auto& [state, click, answer] : cases) {
        Desk::inNextWindow([&](Window& opened) {
            auto& chooser = static_cast<w_jsd_sh&>(opened);
            if (click > 0)
                Desk::click(chooser.rb_1);
            Desk::press(chooser, click < 0 ? Qt::Key_Escape : Qt::Key_Return);
        });
        // The dialog is handled and closed within this call, so its answer can be read from
        // Message right after it.
        OpenWithParm("w_jsd_sh", state);
        EXPECT_EQ(Message.DoubleParm.toLong().toInt(), answer) << state;
    }
}

// A work order may hold the same twice, and each line is changed for itself.
TEST_F(RepairReports, EqualLinesOfAnOrderAreTwoRows) {
    const struct {
        const char *object, *table, *name, *amount;
    } lines[] = {
        {"dw_car_recevice_repair_project", "HY_qxqp_wtd_repair_xiangmu", "xlxm", "ssje"},
        {"dw_car_recevice_repair_part", "hy_qxqp_car_repair_part", "pjbm", "je"},
        {"hy_qxqp_car_repair_other_money_fb", "HY_qxqp_wtd_repair_otherfree_fb", "fymc", "je"},
    };
    for (const auto& [object, table, name, amount] : lines) {
        SCOPED_TRACE(object);
        DataStore store(object);
        store.SetTransObject(sqlca);
        // The names are captured by explicit copies because C++17 does not let a lambda capture
        // structured bindings implicitly.
        const auto add = [&, name = name, amount = amount](int price) {
            const long row = store.InsertRow(0);
            store.SetItem(row, "yw_code", "W1");
            store.SetItem(row, name, "同样的");
            store.SetItem(row, amount, price);
        };
        add(10);
        add(10);
        ASSERT_TRUE(store.commitChanges());
        // Reading the lines back makes the change below work on stored rows, as it would for an
        // order opened later.
        store.Retrieve("W1");
        store.SetItem(2, amount, 30);
        ASSERT_TRUE(store.commitChanges());
        // One line changed gives 10 + 30 = 40. An update that found its row by the visible values
        // would hit both and give 60.
        EXPECT_EQ(value(QString("select sum(%1) from %2").arg(amount, table)).toDecimal(), 40);
        store.DeleteRow(1);
        ASSERT_TRUE(store.commitChanges());
        // Only the line of 10 may go. A delete that matched by order and name would take both and
        // leave no 30.
        EXPECT_EQ(value(QString("select sum(%1) from %2").arg(amount, table)).toDecimal(), 30);
    }
}
} // namespace
