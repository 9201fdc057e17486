#include "workshop/repair/ownerreports.h"

#include "runtime/values/functions.h"
#include "runtime/values/width.h"

#include <QHash>
#include <QRegularExpression>
#include <numeric>

static WindowClass<w_repair_car_chezhu_huizong_search> opened("w_repair_car_chezhu_huizong_search");
static WindowClass<w_repair_car_jiesuan_case_report> byState("w_repair_car_jiesuan_case_report");

void w_owner_report::resize(long type, long width, long height) {
    const int scrollBar = 64, sheet = std::as_const(dw_report).layout().width() + scrollBar;
    dw_report.Move(std::max(0, (int(width) - sheet) / 2), dw_report.Y());
    w_report_class::resize(type, width, height);
    dw_report.Resize(std::min(int(width), sheet), dw_report.Height());
}

void w_owner_report::tellOwnersApart() {
    // Those whom a filter hides, too: they may be shown again.
    const QString filter = dw_report.filterCriteria();
    dw_report.SetRedraw(false);
    dw_report.SetFilter("");
    dw_report.Filter();
    const long rows = dw_report.RowCount();
    std::vector<long> same(size_t(rows) + 1); // an earlier order of the same person, or itself
    std::iota(same.begin(), same.end(), 0);
    const auto first = [&](long row) {
        while (same[size_t(row)] != row)
            row = same[size_t(row)];
        return row;
    };
    const auto join = [&](long row, long other) {
        const auto [one, next] = std::minmax({first(row), first(other)});
        same[size_t(next)] = one;
    };

    static const QRegularExpression company("..(公司|中心)$|...(厂|店|行|部|队|局|院|校|所|站)$");
    // What the orders say, read once: a number for each spelling, and what it means, 0 for nothing
    QHash<QString, long> spellings, texts{{"", 0}};
    std::vector<long> meanings;
    std::vector<bool> isCompany; // if it is a name
    const auto read = [&](const char* name) {
        const int column = dw_report.definition()->column(name);
        std::vector<long> says(size_t(rows) + 1);
        QString before;
        for (long row = 1; row <= rows; ++row) {
            const QString text = dw_report.GetItemString(row, column).text();
            if (row > 1 && text == before) { // as most do
                says[size_t(row)] = says[size_t(row) - 1];
                continue;
            }
            long& spelling = says[size_t(row)] = spellings.value(text, long(meanings.size()));
            if (spelling == long(meanings.size())) {
                const QString meant = Upper(Trim(text)).text();
                meanings.push_back(texts.value(meant, texts.size()));
                isCompany.push_back(company.match(meant).hasMatch());
                texts.insert(meant, meanings.back());
                spellings.insert(text, spelling);
            }
            before = text;
        }
        return says;
    };
    const std::vector<long> names = read("cz"), telephones = read("czdh"), plates = read("cp");
    const auto meant = [&](const std::vector<long>& says, long row) { return meanings[size_t(says[size_t(row)])]; };

    for (const std::vector<long>* const marks : {&telephones, &plates}) {
        QHash<std::pair<long, long>, long> known; // who has it
        for (long row = 1; row <= rows; ++row)
            if (const long mark = isCompany[size_t(names[size_t(row)])] ? -1 : meant(*marks, row); mark != 0) {
                long& other = known[{meant(names, row), mark}];
                other = other > 0 ? other : row;
                join(row, other);
            }
    }
    std::vector<bool> hasTelephone(same.size());
    for (long row = 1; row <= rows; ++row)
        if (meant(telephones, row) > 0)
            hasTelephone[size_t(first(row))] = true;
    std::vector<long> foremost(size_t(texts.size())); // of a name, whose are the orders that tell nothing
    for (const bool has : {true, false})
        for (long row = 1; row <= rows; ++row) {
            if (hasTelephone[size_t(first(row))] != has)
                continue;
            long& other = foremost[size_t(meant(names, row))];
            other = other > 0 ? other : row;
            if (!has)
                join(row, other);
        }

    std::vector<long> earliest(size_t(texts.size())); // of a name, who needs no number to be told by
    std::vector<long> vehicles(size_t(texts.size())); // the first order with a plate
    const auto spellAs = [&](long other, long row, const std::vector<long>& says, const char* column) {
        if (says[size_t(other)] != says[size_t(row)] || meant(says, row) == 0) // null isn't "" in a group
            dw_report.SetItem(row, column, dw_report.GetItemString(other, column));
    };
    for (long row = 1; row <= rows; ++row) {
        const long owner = first(row);
        long& other = earliest[size_t(meant(names, row))];
        other = other > 0 ? other : owner;
        if (owner != other)
            dw_report.SetItem(row, "owner", owner);
        spellAs(owner, row, names, "cz");
        long& vehicle = vehicles[size_t(meant(plates, row))];
        vehicle = vehicle > 0 ? vehicle : row;
        spellAs(vehicle, row, plates, "cp");
    }
    dw_report.Sort();
    dw_report.SetFilter(filter);
    dw_report.Filter();
    dw_report.SetRedraw(true);
}

w_repair_car_chezhu_huizong_search::w_repair_car_chezhu_huizong_search() {
    Title("车主汇总表");
    st_1.Text("开单时间从：");
    dw_report.setDataObject("dw_repair_search_chezhu_case_list_report");
    dw_report.of_setsort(true);
    dw_report.of_setfind(true);
    dw_report.of_setfilter(true);
    cb_1.clicked = [this] {
        SetPointer(Qt::WaitCursor);
        const Period period = this->period();
        dw_report.Retrieve(period.first, period.next);
        tellOwnersApart();
        dw_report.askedFor({{"开单日期", period.words}});
    };
}

w_repair_car_jiesuan_case_report::w_repair_car_jiesuan_case_report() {
    Title("结算状态车主汇总表");
    for (Control* const unused : std::initializer_list<Control*>{&st_1, &uo_1, &st_2, &uo_2, &cb_1})
        unused->Visible(false);
    cb_1.Default(false);
    cb_2.Default(true);
    ddlb_djzt.Sorted(true);
    for (uo_comctl_datetime* const day : {&uo_3, &uo_4})
        day->style(uo_comctl_datetime::ShowNone | uo_comctl_datetime::LongFormat);
    uo_3.date(firstOfMonth());
    dw_report.setDataObject("dw_car_repair_chezhujiesuan_case_search");
    cb_2.clicked += [this] { search(); };
    cb_1.clicked = [this] { // for callers: a report that was generated before
        dw_report.Retrieve(String(uo_1.date(), "yyyymmdd") + String(uo_2.date(), "yyyymmdd"));
        if (dw_report.RowCount() < 1)
            MessageBox("注意",
                       "要生成按结算状态的车主汇总表，请先生成不按结算状态的车主汇总表。请注意日期范围是否一至！");
    };
}

void w_repair_car_jiesuan_case_report::search() {
    SetPointer(Qt::WaitCursor);
    const auto containing = [](const String& typed) {
        const String text = Trim(typed);
        return text.isEmpty() ? text + "%" : "%" + text + "%";
    };
    const String state = ddlb_djzt.Text();
    const Period period(uo_3, uo_4);
    dw_report.SetFilter("");
    dw_report.Retrieve(period.first, period.next, containing(sle_1.Text()), containing(halfWidth(sle_2.Text().text())),
                       state.isEmpty() || state == "所有状态" ? String("%") : state);
    tellOwnersApart();
    dw_report.askedFor({{"进厂日期", period.words}, {"状态", state}, {"车主", sle_1.Text()}, {"车牌", sle_2.Text()}});
}
