/*
 * Opens report windows over sample data, searches them by period and party, changes the inputs
 * afterwards, prints, and reads the first page of the preview. The page must name what the rows
 * were asked for, not what the fields hold when printing begins. A second test switches to another
 * kind of report after a search and expects no such statement. Inputs are found by their place
 * among the visible controls, not by name.
 */
#include "groundwork/dates/uo_comctl_datetime.h"
#include "groundwork/dialogs/w_printtool.h"
#include "groundwork/grids/u_dw.h"
#include "host/sample/sample.h"
#include "runtime/print/pages.h"
#include "runtime/window/controls.h"
#include "tests/support/office.h"

namespace {
class PrintedReports : public Office {
protected:
    // Hidden fields are dropped here, so first() and last() in the tests mean the first and last
    // visible ones.
    template <class Field>
    static QList<Field*> visible(const Window& window) {
        QList<Field*> fields = window.findChildren<Field*>();
        fields.removeIf([](Field* field) { return !field->Visible(); });
        return fields;
    }
    // Clicks the first visible button whose caption, cut at the first '(', is in the list: "检索(Q)"
    // counts as "检索". Without a match the test is marked as failed but runs on, since ADD_FAILURE
    // doesn't return.
    static void click(const Window& window, const QStringList& captions) {
        for (CommandButton* const button : visible<CommandButton>(window))
            if (captions.contains(QString(button->Text().text()).section('(', 0, 0)))
                return Desk::click(*button);
        ADD_FAILURE() << "no button " << captions.join(' ').toStdString();
    }
};
} // namespace

// Whatever is typed later, it says what its rows were asked for.
TEST_F(PrintedReports, SayWhatTheirTotalsCover) {
    addSample(sqlca);
    ASSERT_TRUE(sqlca.Commit());
    const struct {
        const char *window, *party;
    } reports[] = {
        {"w_car_cw_ys_detail", "kh"},
        {"w_car_cw_yf_detail", "gys_name"},
        {"w_car_cw_ys_main", "cz"},
        {"w_car_cw_bus_ys_report", "kh"},
        {"w_car_cw_bus_yf_report", "gys_name"},
        {"w_car_cw_sz", ""},
        {"w_car_cw_pz_find", "hy_qxqp_pzgl_detail_pz_km"},
        {"w_repair_car_chezhu_huizong_search", ""},
        {"w_repair_car_jiesuan_case_report", ""},
    };
    for (const auto& [name, party] : reports) {
        SCOPED_TRACE(name);
        Open(name);
        Window& window = *openWindow(name);
        auto& list = *window.findChildren<u_dw*>().last();
        const auto days = visible<uo_comctl_datetime>(window);
        const QStringList search = {"检索", "查询"};
        // The first date field gets the start of the period, any other one the end.
        for (auto* const day : days)
            day->date(Date(day == days.first() ? "2016-11-01" : "2017-01-05"));
        click(window, search);
        ASSERT_GT(list.RowCount(), 0);
        String wanted;
        // The party comes from row 1 of the wider search, so it exists in the data. After the
        // second search the field is overwritten with x, so a page that took its text from the
        // field would show the wrong party.
        if (*party) {
            wanted = list.GetItemString(1, party);
            Desk::type(*visible<SingleLineEdit>(window).last(), wanted.text());
            click(window, search);
            Desk::type(*visible<SingleLineEdit>(window).last(), "x");
        }
        if (!days.isEmpty())
            days.first()->date(Date("2016-12-24"));
        Desk::inNextWindow([&](Window& preview) {
            const QString page = Pages(static_cast<w_printtool&>(preview).dw_report).text(1);
            // A window without date fields expects an empty period, which any page contains; there
            // the count of 统计范围 decides.
            const QString period = days.isEmpty() ? "" : "2016-11-01 至 2017-01-05";
            EXPECT_TRUE(page.contains(period)) << page.left(200).toStdString();
            // The blank before and the line break behind make the whole value match, not just a
            // part of a longer one.
            EXPECT_TRUE(page.contains(" " + wanted.text() + "\n") || wanted.isEmpty()) << page.left(200).toStdString();
            EXPECT_EQ(page.count("统计范围"), 1);
        });
        window.TriggerEvent("ue_print");
        Close(window);
    }
}

// What the one before was asked for isn't said of another report.
TEST_F(PrintedReports, OfAnotherKindWereNotAskedYet) {
    Open("w_car_cw_sz");
    Window& window = *openWindow("w_car_cw_sz");
    // Searching before the kind is changed leaves an earlier scope that could be carried over.
    click(window, {"检索"});
    Desk::choose(*visible<DropDownListBox>(window).first(), 2);
    Desk::inNextWindow([](Window& preview) {
        const QString page = Pages(static_cast<w_printtool&>(preview).dw_report).text(1);
        EXPECT_TRUE(page.contains("日收支明细表") && !page.contains("统计范围")) << page.toStdString();
    });
    window.TriggerEvent("ue_printview");
}
