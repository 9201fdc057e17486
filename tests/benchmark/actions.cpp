// What a clerk does, in the business that one names: a copy of it is worked in.
//     build-benchmark/bin/actions business.db USER PASSWORD
// A filter lets the login pass too: --benchmark_filter="password|F5"
#include "catalog/items/w_basic_car_partinfo_list_new.h"
#include "catalog/partners/w_customer_list.h"
#include "common/structures.h"
#include "groundwork/dialogs/w_select.h"
#include "groundwork/f_get_py.h"
#include "host/lists/w_document_list.h"
#include "host/login/staff.h"
#include "host/start/opening.h"
#include "ledger/ledgers/w_car_cw_sz.h"
#include "ledger/ledgers/w_detail_ledger.h"
#include "ledger/settlement/w_sale_sel_4s.h"
#include "ledger/settlement/w_statement.h"
#include "runtime/look/look.h"
#include "runtime/testing/desk.h"
#include "runtime/testing/offscreen.h"
#include "runtime/values/functions.h"
#include "runtime/window/application.h"
#include "workshop/purchasing/w_jhd_main.h"

#include <QAbstractButton>
#include <QFile>
#include <QPushButton>
#include <QTemporaryDir>
#include <benchmark/benchmark.h>
#include <cstdio>

namespace {
using benchmark::State;

// Returns the first value that the query finds. An error, no row or an empty value ends the
// program, as an action without its data would give a time that means nothing.
String value(const QString& sql) {
    String found;
    sqlca.Select(sql, {}, found);
    if (sqlca.SQLCode < 0 || found.isEmpty())
        qFatal("nothing to work with: %s %s", qPrintable(sql), qPrintable(sqlca.SQLErrText));
    return found;
}

void press(kvt_vo_toolbar& toolbar, const char* caption) {
    toolbar.button(caption)->click();
    Desk::settle();
}

// An action that the user can repeat as it is.
void repeat(State& state, const std::function<void()>& act) {
    // Only this loop is timed; what callers do before and after it, such as opening and closing a
    // window, isn't.
    for (auto _ : state)
        act();
}

// The time until a modal window can be worked in.
void openModal(State& state, const QString& window, const Parameter& parameter) {
    for (auto _ : state) {
        // Queued first, because OpenWithParm returns only when the modal window is done. The timer
        // is stopped from inside the window, so closing it doesn't count, and it has to run again
        // before the next round.
        Desk::inNextWindow([&](Window&) { state.PauseTiming(); });
        OpenWithParm(window, parameter);
        state.ResumeTiming();
    }
}

w_document_list& listOf(const char* documents) {
    Open(documents);
    Desk::settle();
    return static_cast<w_document_list&>(*openWindow(documents));
}
w_document_list& orders() { return listOf("w_list_wtd"); }

void standOn(w_document_list& list, const String& order) {
    list.dw_main.ScrollToRow(list.dw_main.Find("yw_code = '" + order + "'", 1, list.dw_main.RowCount()));
}

void logIn(State& state, const QString& user, const QString& password) {
    for (auto _ : state) { // once: the frame stays for the others
        const Staff::Admission admission = Staff::admit(user, password);
        if (!admission.objection.isEmpty())
            qFatal("%s", qPrintable(admission.objection));
        Staff::begin(admission.code);
        Open("w_main");
        Desk::settle();
    }
}

void openOrders(State& state) {
    for (auto _ : state) {
        w_document_list& list = orders();
        state.PauseTiming();
        Close(list);
        state.ResumeTiming();
    }
}

void takeMoney(State& state) {
    w_document_list& list = orders();
    for (auto _ : state) {
        // Finding the order and standing on it is preparation and isn't timed. An order with a row
        // in qx_jsd_fkmx is passed over and the highest number left is taken; when none is left,
        // value() ends the program.
        state.PauseTiming();
        const String order =
            value("select max(yw_code) from HY_qxqp_wtd_repair_main a where jsfs = '未付款' and zje > 0 "
                  "and not exists (select 1 from qx_jsd_fkmx b where b.yw_code = a.yw_code)");
        standOn(list, order);
        // Queued while the timer stands, but run within the press of 收款, so filling in the form
        // and the click on 确定 are timed with it.
        Desk::inNextWindow([](Window& dialog) {
            auto& form = *dialog.findChild<u_dw*>();
            Desk::enter(form, 1, "bcsk", "1");
            form.SetItem(1, "rzfangshi", "1");
            Desk::answer(1);
            for (auto* button : dialog.findChildren<QPushButton*>())
                if (button->text().contains("确定"))
                    button->click();
        });
        state.ResumeTiming();
        press(list.dw_toolbar, "收款");
    }
    Close(list);
}

void openNote(State& state) {
    w_document_list& list = orders();
    standOn(list, value("select max(yw_code) from qx_jsd_fk"));
    for (auto _ : state) {
        press(list.dw_toolbar, "付款单");
        state.PauseTiming();
        Close(*openWindow("w_jsd_main"));
        state.ResumeTiming();
    }
    Close(list);
}

void find(State& state, const char* documents) {
    w_document_list& list = listOf(documents);
    for (auto _ : state) {
        Desk::inNextWindow([&](Window&) { state.PauseTiming(); });
        press(list.dw_toolbar, "查找");
        state.ResumeTiming();
    }
    Close(list);
}

// Everything that is open with a supplier, on one statement
void auditStatement(State& state) {
    // The supplier with the most open items comes first, and value() takes that row. Those with a
    // statement whose by_5 is still 0 are left out; the check after saving expects 1 there.
    const String supplier =
        value("select gys_code from HY_qxqp_repair_ruzhang_main where zt = '挂账' and gys_code not in "
              "(select gys_code from HY_qxqp_cw_yf_jsd where by_5 = 0) "
              "group by gys_code order by count(*) desc");
    Open("w_car_cw_yfjsd");
    auto& window = static_cast<w_statement&>(*openWindow("w_car_cw_yfjsd"));
    Desk::inNextWindow([&](Window& chooser) {
        Desk::type(static_cast<w_select&>(chooser).sle_1, supplier.text());
        Desk::press(static_cast<w_select&>(chooser).sle_1, Qt::Key_Return);
    });
    Desk::clickObject(window.dw_1, "b_select");
    Desk::click(window.cb_2);
    window.dw_1.SetItem(1, "fkfs", "现金");
    state.SetLabel(std::to_string(window.dw_2.RowCount()) + " lines");
    for (auto _ : state) { // once
        Desk::answer(1);
        Desk::answer(1);
        press(window.dw_button, "保存");
    }
    const String number = window.dw_1.GetItemString(1, "po_no");
    // A refused save would have been timed as well, so the result is checked and the last message
    // shown if by_5 isn't 1.
    if (value("select by_5 from HY_qxqp_cw_yf_jsd where po_no = '" + number.text() + "'") != "1")
        qFatal("%s", qPrintable(Desk::lastBox().text));
    Close(window);
}

// A customer of many years, with so many open items that a wait would show
void settleThousand(State& state) {
    constexpr int all = 20000, open = 1000;
    sqlca.Execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('QXKH-many', '大客户')",
                  {});
    // Items 0 to 999 are open, with nothing received; 1,000 to 19,999 are paid in full, 1 of 1.
    for (int i = 0; i < all; ++i)
        sqlca.Execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, ysje, bcsk, kh, khcode, by_1) "
                      "values (?, 'jsd', 1, ?, '大客户', 'QXKH-many', ?)",
                      {"many" + QString::number(i), i < open ? 0 : 1, i < open ? "挂账" : "已付清"});
    if (!sqlca.Commit())
        qFatal("%s", qPrintable(sqlca.SQLErrText));
    Open("w_car_cw_ysjsd");
    auto& window = static_cast<w_statement&>(*openWindow("w_car_cw_ysjsd"));
    for (auto _ : state) { // once
        Desk::inNextWindow([](Window& opened) {
            auto& chooser = static_cast<w_sale_sel_4s&>(opened);
            Desk::click(chooser.rb_1);
            Desk::type(chooser.dw_3, "大客户");
            Desk::doubleClickCell(chooser.dw_grid, 1, "cz");
        });
        Desk::click(window.cb_select);
        Desk::click(window.cb_1);
        window.dw_1.SetItem(1, "fkfs", "现金");
        Desk::answer(1);
        Desk::answer(1);
        press(window.dw_button, "保存");
    }
    // 19,000 items were paid from the start; the count reaches 20,000 only if the save settled the
    // other 1,000.
    if (value("select count(*) from HY_qxqp_repair_jiesuan_main where khcode = 'QXKH-many' and by_1 = '已付清'") !=
        QString::number(all))
        qFatal("%s", qPrintable(Desk::lastBox().text));
    Close(window);
}

// In the chooser of all customers
void inChooser(State& state, const std::function<void(w_select&)>& act) {
    // The loop runs inside the modal window: opening and closing it isn't timed, and the rounds
    // share one chooser, so act has to leave it as it found it.
    Desk::inNextWindow([&](Window& window) {
        for (auto _ : state)
            act(static_cast<w_select&>(window));
    });
    Open("w_sale_sel");
}

// The first one prepares the others.
void typeFirstKey(State& state) {
    for (auto _ : state) {
        // Stopped from the start of the round, the timer runs only around the one key. A fresh
        // chooser for each round makes that key the first one there.
        state.PauseTiming();
        Desk::inNextWindow([&](Window& window) {
            auto& chooser = static_cast<w_select&>(window);
            state.ResumeTiming();
            Desk::type(chooser.sle_1, "L");
            state.PauseTiming();
        });
        Open("w_sale_sel");
        state.ResumeTiming();
    }
}

void typeKey(w_select& chooser) {
    Desk::type(chooser.sle_1, "L");
    // Empties the field again, so that the next round starts from the same state.
    Desk::press(chooser.sle_1, Qt::Key_Backspace);
}

// Rows as a large business has them after years: `values` for each `i`, once for all actions that need them.
void grow(const char* table, const char* columns, long rows, const char* values) {
    // Goes by the table's name alone: a second call for the same table adds nothing, even with
    // other columns or another number of rows.
    static QStringList grown;
    if (grown.contains(table))
        return;
    grown << table;
    // n counts from 1 to rows, and each i makes one row. The three texts are put in by one call,
    // so a percent sign in values, as in i % 300, isn't taken for a placeholder.
    sqlca.Execute(QString("with recursive n(i) as (select 1 union all select i + 1 from n where i < %1) "
                          "insert into %2 (%3) select %4 from n")
                      .arg(rows)
                      .arg(table, columns, values));
    if (!sqlca.Commit())
        qFatal("%s", qPrintable(sqlca.SQLErrText));
}

// Opens the window, repeats the action there and closes it, with only the action timed. List has
// to be the window's real class, as the cast isn't checked. A lambda as act needs List spelled
// out, while a std::function lets it be deduced.
template <class List>
void in(State& state, const QString& window, const std::function<void(List&)>& act) {
    Open(window);
    Desk::settle();
    auto& list = static_cast<List&>(*openWindow(window));
    repeat(state, [&] { act(list); });
    Close(list);
}

void inCustomers(State& state, const std::function<void(w_customer_list&)>& act) {
    grow("BA_qxqp_repair_repaircustomer_info", "customer_id, mc, cz, cx, phone, custarea", 100'000,
         "'many' || i, '粤A' || i, '客户' || i, '丰田凯美瑞', '13980085674', '0002'");
    in(state, "w_basic_customer_info_list_weihu", act);
}

// All parts, and those of one category
void turnToCategory(State& state) {
    grow("sys_sp_type", "sptype, spname, fatherid", 300, "'X' || i, '分类' || i, '0000'");
    // The parts are spread over X1 to X300: X7 gets i = 6, 306 and so on up to 4,806, which makes
    // 17 of the 5,000.
    grow("ba_car_partinfo_list", "配件编码, 配件名称, 商品类别", 5'000, "'many' || i, '滤芯', 'X' || (1 + i % 300)");
    in<w_basic_car_partinfo_list_new>(state, "w_basic_car_partinfo_list_new", [](auto& list) {
        for (const char* category : {"X7", "0000"})
            Desk::clickItem(list.tv_1, list.tv_1.find(category));
    });
}

void searchLedger(State& state, const String& customer, int days) {
    // Customer and car come from i % 500, so 客户77 has 400 of the 200,000 items. The dates go back
    // 0 to 364 days, so a range of 365 days takes in the added ones.
    grow("HY_qxqp_repair_jiesuan_main", "yw_code, zt, kh, cp, ysje, bcye, bcfse, by_1, yw_date", 200'000,
         "'many' || i, 'jsd', '客户' || (i % 500), '粤A' || (i % 500), 100, 100, 100, '挂账', "
         "datetime('now', '-' || (i % 365) || ' days')");
    in<w_detail_ledger>(state, receivables.detail.window, [&](w_detail_ledger& ledger) {
        ledger.uo_1.date(RelativeDate(Today(), -days));
        ledger.uo_2.date(Today());
        ledger.sle_2.Text(customer);
        Desk::click(ledger.cb_1);
        state.SetLabel(std::to_string(ledger.dw_1.RowCount()) + " items");
    });
}

// From another window, to all that the business has ever received and paid
void returnToJournal(State& state) {
    Open("w_car_cw_sz");
    auto& journal = static_cast<w_car_cw_sz&>(*openWindow("w_car_cw_sz"));
    Desk::choose(journal.ddlb_1, 2);
    // Without a first date the search isn't limited backwards, which gives the journal its full
    // size before the timing starts.
    journal.uo_1.date(Null);
    Desk::click(journal.cb_1);
    Open("w_list_wtd");
    Window& other = *openWindow("w_list_wtd");
    for (auto _ : state) {
        state.PauseTiming();
        // The other window has to be in front first, or activating the journal would change
        // nothing; that part isn't timed.
        Desk::activate(&other);
        state.ResumeTiming();
        Desk::activate(&journal);
    }
    state.SetLabel(std::to_string(journal.dw_1.RowCount()) + " items");
    Close(other);
    Close(journal);
}

// By keyboard, as for each line of a receipt: the part by its initials, quantity and price
void enterPart(State& state) {
    // The codes run from LX1X to LX10000X, so the lx7 typed below is the start of 1,111 of them:
    // 7, 70 to 79, 700 to 799 and 7000 to 7999.
    grow("HY_qxqp_qipei_KC_kucun_main", "pjbm, pjmc, pycode, cd", 10'000,
         "'many' || i, '滤芯' || i || '型', 'LX' || i || 'X', '原厂'");
    Open("w_jhd_main");
    Desk::settle();
    auto& receipt = static_cast<w_jhd_main&>(*openWindow("w_jhd_main"));
    const auto press = [&](std::initializer_list<int> keys) {
        for (const int key : keys)
            Desk::press(receipt, key);
    };
    press({Qt::Key_Insert});
    for (int list = 0; list < 2; ++list) // supplier and warehouse
        press({Qt::Key_Space, Qt::Key_Down, Qt::Key_Return});
    // F7 looks for the part by the typed initials and Return takes it; then come quantity 2 and
    // price 3. The last Returns have to lead to the next line, as the next round types straight
    // on.
    repeat(state, [&] {
        Desk::type(receipt, "lx7");
        press({Qt::Key_F7, Qt::Key_Return});
        Desk::type(receipt, "2");
        press({Qt::Key_Return});
        Desk::type(receipt, "3");
        press({Qt::Key_Return, Qt::Key_Return, Qt::Key_Return});
    });
    state.SetLabel(std::to_string(receipt.dw_2.RowCount()) + " lines");
    Desk::answer(2); // not saved
    Close(receipt);
}

// The order counts: the library runs the actions as registered, so the login comes first and its
// frame serves the rest. Those that add rows through grow() stand near the end, where they can't
// slow down the ones before.
void addActions(const QString& user, const QString& password) {
    const auto add = [](const char* name, int times, const std::function<void(State&)>& action) {
        // The number of rounds is fixed, as some actions change the data or can be done only once;
        // the library would otherwise choose it. Real time is taken, since waiting counts too.
        benchmark::RegisterBenchmark(name, [action](State& state) { action(state); })
            ->Unit(benchmark::kMillisecond)
            ->UseRealTime()
            ->Iterations(times);
    };
    // user and password are captured by value, because the actions run after addActions() has
    // returned.
    add("password to frame", 1, [=](State& state) { logIn(state, user, password); });
    add("work orders: open", 20, openOrders);
    add("work orders: F5", 20, [](State& state) {
        w_document_list& list = orders();
        repeat(state, [&] { Desk::press(list.dw_main, Qt::Key_F5); });
        Close(list);
    });
    add("work orders: take money", 5, takeMoney);
    add("work orders: find", 20, [](State& state) { find(state, "w_list_wtd"); });
    add("sales: find", 20, [](State& state) { find(state, "w_list_xs"); });
    add("work orders: payment note", 20, openNote);
    add("supplier statement: audit", 1, auditStatement);
    add("customer statement: 1,000 of 20,000 items", 1, settleThousand);
    add("customer chooser: open", 20, [](State& state) { openModal(state, "w_sale_sel", ""); });
    add("customer chooser: first key", 5, typeFirstKey);
    add("customer chooser: a key, and taking it back", 5, [](State& state) { inChooser(state, typeKey); });
    add("customer chooser: switch twice", 5, [](State& state) {
        inChooser(state, [](w_select& chooser) {
            // There and back, so that each round ends on the first choice.
            Desk::click(*chooser.choices[1]);
            Desk::click(*chooser.choices[0]);
        });
    });
    add("wages of a month", 5, [](State& state) {
        const str_print wages{.dw_object = "dw_repair_search_psn_gongzi_mingxi",
                              .retrieve1 = String(RelativeDate(Today(), -30)),
                              .retrieve3 = String(Today()),
                              .retrieve5 = "",
                              .name = "工资明细表"};
        openModal(state, "win_report_retrieve", wages);
    });
    add("payment to a supplier", 5, [](State& state) {
        const QString from = " from HY_qxqp_repair_ruzhang_main where bcye > 0 and zt = '挂账' and yw_code <> ''";
        st_fk payment{.khmc = value("select gys_name" + from), .yw_code = value("select yw_code" + from)};
        sqlca.Select("select xh, bcye" + from, {}, payment.item, payment.zje);
        openModal(state, "w_cw_fk", payment);
    });
    add("all stock on paper", 1, [](State& state) {
        Open("w_list_kc");
        auto& list = static_cast<w_document_list&>(*openWindow("w_list_kc"));
        Desk::answer(1); // where the file is
        repeat(state, [&] { list.dw_main.Print(); });
        state.SetLabel(std::to_string(list.dw_main.RowCount()) + " rows");
        Close(list);
    });

    // Makes an action from a key, and hides the press() for toolbars in the lines below.
    const auto press = [](int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) {
        return [=](w_customer_list& list) { Desk::press(list.dw_main, key, modifiers); };
    };
    add("100,000 customers: a line down", 100, [=](State& state) { inCustomers(state, press(Qt::Key_Down)); });
    add("100,000 customers: a page", 20, [=](State& state) { inCustomers(state, press(Qt::Key_PageDown)); });
    // Once only: from the last row a second press would have nowhere to go.
    add("100,000 customers: to the end", 1,
        [=](State& state) { inCustomers(state, press(Qt::Key_End, Qt::ControlModifier)); });
    add("5,000 parts: a category and back", 5, turnToCategory);
    // The first of these three to run adds the 200,000 items, off the clock; the others find them
    // there.
    add("200,000 open items: a month of one customer", 5, [](State& state) { searchLedger(state, "客户77", 30); });
    add("200,000 open items: a year of one customer", 5, [](State& state) { searchLedger(state, "客户77", 365); });
    add("200,000 open items: a year", 1, [](State& state) { searchLedger(state, "", 365); });
    add("journal: back from another window", 5, returnToJournal);
    add("receipt: a line, from 10,000 parts", 40, enterPart);
}
} // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    // Initialize() has taken its own options out of argv, so the program's name and three
    // arguments are left.
    if (argc != 4) {
        std::fprintf(stderr, "usage: actions business.db USER PASSWORD\n");
        return 2;
    }
    Offscreen::prepare();
    Application application(argc, argv);
    // Actions close windows between rounds, and Qt would otherwise quit with the last one.
    QApplication::setQuitOnLastWindowClosed(false);
    Look::apply(application);
    Desk::onFailure([](const QString& what) { qFatal("%s", qPrintable(what)); });

    // The folder and the copy in it go when main returns, after the connection has ended, so
    // payments and added rows don't reach the file that was named.
    const QTemporaryDir folder;
    const QString copy = folder.filePath("business.db");
    if (!QFile::copy(QString::fromLocal8Bit(argv[1]), copy))
        qFatal("%s can't be copied", argv[1]);
    openDatabase("file:" + copy, true);
    preparePinyin(); // as the program does
    Desk::start();
    const QString user = QString::fromLocal8Bit(argv[2]);
    addActions(user, QString::fromLocal8Bit(argv[3]));
    benchmark::RunSpecifiedBenchmarks();
    Desk::finish();
    sqlca.Disconnect();
    return 0;
}
