/*
 * Makes the money side of the sample data: fees, prepayments, statements, reversals and vouchers.
 * Open items are collected in memory, one list for customers and one for suppliers, and changed
 * there by payments and statements before they are written. For each side, makeStatements must run
 * after its items exist and before they are written, because it records openAtPosting and the
 * settlements from which runBalances works out the balances. Writing an item also marks the
 * document it came from.
 */
#include "host/sample/samplebusiness.h"

#include <algorithm>

// The last choice looks at received alone: an unpaid item of 300 with 150 received is partly paid,
// with 0 received it is on account.
Any SampleBusiness::Item::status() const {
    if (!posted)
        return Null; // not open yet
    if (isPaid())
        return "已付清";
    return received == Decimal(0) ? "挂账" : "已付部分款";
}

// The sign of due tells the direction: a positive amount is owed by the party, a negative one to
// it. The returned reference lets the caller complete the item in the list; appending further
// items to the deque leaves it valid, but sorting later puts other contents behind it.
SampleBusiness::Item& SampleBusiness::owes(const QDateTime& date, const QString& document, const QString& kind,
                                           const Party& party, Decimal due) {
    Item item;
    item.date = date;
    item.document = document;
    item.kind = kind;
    item.party = party;
    item.due = due;
    customerItems.push_back(item);
    return customerItems.back();
}

SampleBusiness::Item& SampleBusiness::owed(const QDateTime& date, const QString& document, const QString& kind,
                                           const Party& party, Decimal due) {
    // Builds the item at the end of the customer list, copies it over and removes it again, so
    // customerItems ends as it began. The reference from owes dies with pop_back, hence the return
    // of the supplier's copy.
    owes(date, document, kind, party, due);
    supplierItems.push_back(customerItems.back());
    customerItems.pop_back();
    return supplierItems.back();
}

// Most pay at once, some a part of it, some later.
void SampleBusiness::payByChance(Item& item) {
    // Values below 5 pay in full, 5 and 6 pay half rounded to whole units, so 240 gives 120. The
    // rest leave received as it was and get another method.
    const int chance = pick(10);
    if (chance < 5)
        item.received = item.due;
    else if (chance < 7)
        item.received = Round(item.due / 2, 0);
    else
        item.method = "2";
}

void SampleBusiness::makeFees() {
    for (int i = 0; i < 4; ++i) {
        // The four rounds lie 38, 30, 22 and 14 days back with amounts of 200, 350, 500 and 650.
        // The last round stays unaudited, so its documents have no auditor and its items remain
        // unposted.
        const QDateTime date = daysAgo(38 - i * 8);
        const Decimal amount = 200 + i * 150;
        const bool audited = i < 3;
        const Row audit = {{"by_5", audited ? 1 : 0},
                           {"shr", audited ? Any("陈志强") : Any()},
                           {"sh_date", audited ? Any(date.addSecs(3600)) : Any()}};
        // The row comes by value, so the shared audit columns can be appended to it before it is
        // stored. All four documents of a round thus agree on being audited or not.
        const auto document = [&](const QString& table, Row row) {
            row.insert(row.end(), audit.begin(), audit.end());
            add(table, row);
        };
        // The flag typed makes the write methods leave the balance columns null and fill the
        // amount column instead. An item that isn't posted is passed over by statements and
        // doesn't move a balance.
        const auto finish = [&](Item& item, const QString& word) {
            item.word = word;
            item.posted = audited;
            item.typed = true;
            item.method = "现金";
        };

        // A copy, because the plate is cleared and the vehicle must keep its own. The indexes are
        // 2, 9, 16 and 23, so at least 24 vehicles are needed.
        Party customer = vehicles[i * 7 + 2];
        customer.plate.clear(); // these documents have none
        // Even rounds are receivable and odd ones payable, so the customer items come to 200,
        // -350, 500 and -650. The documents themselves keep the positive amount and tell the
        // direction in szfs.
        const bool receivable = i % 2 == 0;
        const QString fee = number(receivable ? "KHYSK" : "KHYFK", date, "C01");
        document("HY_qxqp_cw_custom_fy", {{"yw_code", fee},
                                          {"kh_code", customer.code},
                                          {"kh_name", customer.name},
                                          {"kh_dz", customer.address},
                                          {"szfs", receivable ? "应收款" : "应付款"},
                                          {"bcje", amount},
                                          {"yw_date", date},
                                          {"fk_date", date},
                                          {"czr", "C01"},
                                          {"bz", receivable ? "代垫拖车费" : "赔偿洗车刮花"}});
        finish(owes(date, fee, receivable ? "KHYSK" : "KHYFK", customer, receivable ? amount : -amount),
               receivable ? "客户应收款" : "客户应付款");

        // Money paid in advance is owed back to the customer until it is used, so this item is
        // negative in each round.
        const QString advance = number("CHYFK", date, "L02");
        document("HY_qxqp_cw_custom_ys", {{"po_no", advance},
                                          {"kh_code", customer.code},
                                          {"kh_name", customer.name},
                                          {"kh_dz", customer.address},
                                          {"szfs", "客户预收款"},
                                          {"bcje", amount},
                                          {"po_date", date},
                                          {"fk_date", date},
                                          {"czr", "L02"},
                                          {"bz", "维修订金"}});
        finish(owes(date, advance, "CHYFK", customer, -amount), "客户预收款");

        // Takes suppliers 2 to 5, so at least six must exist. The same flag is used the other way
        // round here: when the customer owes a fee, the business owes the supplier one, positive
        // in the supplier list.
        const Party& supplier = suppliers[i + 2];
        // The code is day, hour, minute and second followed by four zeros: the 5th at 09:30:00
        // gives GHSFY050930000000. The rounds span 24 days, so their day numbers differ.
        const QString cost = "GHSFY" + date.toString("ddHHmmss") + "0000";
        document("HY_qxqp_cw_business_fy", {{"yw_code", cost},
                                            {"gys_code", supplier.code},
                                            {"gys_name", supplier.name},
                                            {"gys_dz", supplier.address},
                                            {"szfs", receivable ? "应付款" : "应收款"},
                                            {"bcje", amount},
                                            {"yw_date", date},
                                            {"fk_date", date},
                                            {"czr", "H03"},
                                            {"bz", receivable ? "运费" : "返利"}});
        // Suppliers have the Chinese text as kind and the short code as word, the reverse of
        // customers. Both are stored as given, so the two sides can't share a comparison on kind.
        finish(owed(date, cost, receivable ? "供货商应付款" : "供货商应收款", supplier, receivable ? amount : -amount),
               receivable ? "GHSYFK" : "GHSYSK");

        const QString prepaid = number("GYF", date, "H03");
        document("HY_qxqp_cw_business_yf", {{"po_no", prepaid},
                                            {"gys_code", supplier.code},
                                            {"gys_name", supplier.name},
                                            {"gys_dz", supplier.address},
                                            {"szfs", "供货商预付款"},
                                            {"bcje", amount},
                                            {"po_date", date},
                                            {"fk_date", date},
                                            {"czr", "H03"},
                                            {"bz", "订货预付款"}});
        finish(owed(date, prepaid, "供货商预付款", supplier, -amount), "CHSYFK");
    }
}

// Some parties settle what was open; the last statement is still a draft.
void SampleBusiness::makeStatements(bool ofCustomers) {
    // Grouped in the order in which parties first appear, which decides who gets a statement. The
    // pointers lead into the item lists, so nothing may be added, removed or sorted there until
    // the statements are made.
    std::vector<std::pair<QString, std::vector<Item*>>> parties;
    for (Item& item : ofCustomers ? customerItems : supplierItems) {
        // Recorded for each item, even those skipped below, and before any statement raises what
        // is received. runBalances adds this amount and subtracts settlements separately; taking
        // the later remainder would count a settlement twice.
        item.openAtPosting = item.open();
        // Only items at least nine days old qualify. The earliest statement is dated eight days
        // back, so none settles an item before its own day.
        if (item.isPaid() || !item.posted || item.date.date() > today.addDays(-9))
            continue;
        auto party = std::find_if(parties.begin(), parties.end(),
                                  [&](const auto& known) { return known.first == item.party.code; });
        if (party == parties.end())
            party = parties.insert(parties.end(), {item.party.code, {}});
        party->second.push_back(&item);
    }
    // With seven or more customers open, the numbers run from 0 to 5 and the seventh statement
    // gets -1. With only five, they are 0 to 4 and all are audited.
    const int statements = ofCustomers ? 7 : 4;
    for (int i = 0; i < std::min<int>(statements, static_cast<int>(parties.size())); ++i)
        makeStatement(ofCustomers, i == statements - 1 ? -1 : i, parties[i].second);
}

// A number from 0 up means audited and dates the statement 8 - number days back; -1 is the draft
// of yesterday. The list must not be empty, since the party is taken from its first item.
void SampleBusiness::makeStatement(bool ofCustomer, int number, const std::vector<Item*>& open) {
    const bool audited = number >= 0;
    const QDateTime date = daysAgo(audited ? 8 - number : 1);
    const Party& party = open.front()->party;
    const QString staff = ofCustomer ? "L02" : "H03";
    const QString code = this->number(ofCustomer ? "A" : "P", date, staff);
    Decimal sum = 0;
    for (Item* item : open) {
        const Decimal rest = item->open();
        // Statement 1 pays half of its first item, and statement 2 lets 5 off its first item if
        // that is no jsd and more than 50 is open. With 240 open, the first pays 120 without
        // discount, the second 235 with a discount of 5. Everything else is paid in full, and
        // negative items lower the sum.
        const bool part = number == 1 && item == open.front();
        const bool rounded = number == 2 && item == open.front() && item->kind != "jsd" && rest > Decimal(50);
        const Decimal paid = part ? Round(rest / 2, 0) : rounded ? rest - Decimal(5) : rest;
        const Decimal discount = rounded ? 5 : 0;
        sum += paid;
        // Built before the item is changed below, so received, discount and status show how things
        // stood before this statement. The plate comes from the item, not from the party, as one
        // customer may have several vehicles.
        Row line = {{"yw_code", item->document}, {"yw_date", item->date},        {"zje", item->due}, {"bcye", rest},
                    {"yhje", discount},          {"xz", part || rounded ? 0 : 1}};
        if (ofCustomer)
            line.insert(line.end(), {{"po_no", code},
                                     {"kh_code", party.code},
                                     {"kh_name", party.name},
                                     {"cp", item->party.plate},
                                     {"ysje", item->received},
                                     {"by_3", item->discount},
                                     {"bcsk", paid},
                                     {"zt", item->kind},
                                     {"by_1", item->status()},
                                     {"rzfangshi", "现金"}});
        else
            line.insert(line.end(), {{"by_2", code},
                                     {"gys_code", party.code},
                                     {"gys_name", party.name},
                                     {"js_date", item->date},
                                     {"by_1", item->kind},
                                     {"yfje", item->received},
                                     {"yfyh", item->discount},
                                     {"bcje", paid},
                                     {"zt", item->status()},
                                     {"rzfs", "现金"},
                                     {"lrr", "黄建华"}});
        add(ofCustomer ? "HY_qxqp_repair_ysjsd_detail" : "HY_qxqp_repair_yfjsd_detail", line);
        // A draft writes its lines but leaves the items and balances untouched. In an audited
        // statement the discount is part of the settlement, because it reduces the debt as well:
        // 235 paid and 5 let off settle 240.
        if (audited) {
            item->received += paid;
            item->discount += discount;
            item->settledLater = true;
            item->method = "现金";
            settlements.push_back({party.name, date, paid + discount});
        }
    }
    const QString prefix = ofCustomer ? "kh" : "gys";
    // The sum holds what is paid, without discounts, so it equals the total of the paid amounts in
    // the lines.
    add(ofCustomer ? "HY_qxqp_cw_ys_jsd" : "HY_qxqp_cw_yf_jsd", {{"po_no", code},
                                                                 {prefix + "_code", party.code},
                                                                 {prefix + "_name", party.name},
                                                                 {prefix + "_dz", party.address},
                                                                 {"fkfs", "现金"},
                                                                 {"bcje", sum},
                                                                 {"po_date", date},
                                                                 {"czr", staff},
                                                                 {"shr", audited ? Any("陈志强") : Any()},
                                                                 {"sh_date", audited ? Any(date.addSecs(1200)) : Any()},
                                                                 {"by_5", audited ? 1 : 0}});
}

// Two sales were posted by mistake and taken back.
void SampleBusiness::makeReversals() {
    for (int i = 0; i < 2; ++i) {
        // The sales lie 20 and 14 days back, and the log dates each reversal one day later.
        const QDateTime date = daysAgo(20 - i * 6);
        const Party& customer = buyers[i];
        const auto sold = lines(2, &Part::retail);
        const Decimal amount = total(sold);
        const QString code = documentNumber("XS", date);
        addPartLines("xs", code, sold);
        add("HY_qxqp_qipei_XS_outstore_main",
            {{"yw_code", code}, {"rq", date}, {"khmc", customer.name}, {"khcode", customer.code}, {"zje", amount}});
        // The sale is never added to customerItems, so it has no part in the customer's balances.
        // The log records it as wholly unpaid, with a balance from 0 to the full amount.
        add("HY_qxqp_repair_fanruzhang_rizhi", {{"yw_date", date},
                                                {"yw_code", code},
                                                {"kh", customer.name},
                                                {"cp", ""},
                                                {"qc", 0},
                                                {"qm", amount},
                                                {"bcfse", amount},
                                                {"ysje", amount},
                                                {"bcsk", 0},
                                                {"by_3", 0},
                                                {"bcye", amount},
                                                {"rzfs", "2"},
                                                {"zt", "xs"},
                                                {"sc_date", date.date().addDays(1)},
                                                {"scr", "陈志强"},
                                                {"yysm", "金额录入错误"}});
    }
}

void SampleBusiness::makeVouchers() {
    const struct {
        const char *subject, *text;
        int amount; // expenses have a minus
    } lines[] = {{"5001", "维修收入", 3860},  {"6001", "购买打印纸", -120}, {"5002", "配件销售收入", 2450},
                 {"6002", "缴付电费", -1860}, {"6003", "发放工资", -28600}, {"6001", "快递费", -45}};
    // One voucher every three days, from 57 down to 6 days ago.
    for (int i = 0; i < 18; ++i) {
        const QDateTime date = daysAgo(57 - i * 3);
        const QString code = number("PZ", date, "H03");
        // Vouchers 0 to 11 are approved and reviewed, 12 to 14 only approved, and 15 to 17
        // neither, so each stage has examples.
        const bool approved = i < 15, reviewed = i < 12;
        add("hy_qxqp_pzgl_main", {{"pz_code", code},
                                  {"pz_date", date},
                                  {"pz_jsfs", "现金"},
                                  {"pz_zbh", QString::number(i + 1)},
                                  {"pz_czr", "黄建华"},
                                  {"pz_shr", approved ? Any("陈志强") : Any()},
                                  {"pz_fhr", reviewed ? Any("林晓敏") : Any()},
                                  {"pz_shdate", approved ? Any(date) : Any()},
                                  {"pz_fhdate", reviewed ? Any(date) : Any()}});
        // Odd vouchers have two lines. The second is taken two places further on, wrapping at the
        // end: voucher 5 uses entries 5 and 1.
        for (int j = 0; j < 1 + i % 2; ++j) {
            const auto& line = lines[(i + j * 2) % std::size(lines)];
            // Only income grows with the voucher number, so voucher 6 has 3860 + 210 = 4070, while
            // expenses repeat unchanged.
            const int amount = line.amount + (line.amount > 0 ? i * 35 : 0);
            // The sign picks the column: -120 becomes 0 in pz_sr and 120 in pz_zc, so neither is
            // ever negative.
            add("hy_qxqp_pzgl_detail", {{"pz_code", code},
                                        {"pz_km", line.subject},
                                        {"pz_date", date},
                                        {"pz_zy", line.text},
                                        {"pz_sr", std::max(amount, 0)},
                                        {"pz_zc", std::max(-amount, 0)},
                                        {"pz_hsr", "林晓敏"}});
        }
    }
}

// In the order of posting, each with the party's balance before and after it.
void SampleBusiness::runBalances(std::deque<Item>& items) const {
    // Items of the same moment keep the order in which they were made, so their balances follow on
    // from each other. This reorders the list itself, and the rows are later written in this
    // order.
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.date < b.date; });
    QMap<QString, Decimal> posted;
    for (Item& item : items) {
        Decimal& sum = posted[item.party.name];
        // Opening balance plus earlier posted items, less what was settled up to this moment. With
        // an opening of 1000, a posted item of 300 goes from 1000 to 1300; once that 300 is
        // settled, a later item of 200 goes from 1000 to 1200.
        item.before = item.party.opening + sum - settled(item.party, {}, item.date);
        // An unposted item adds nothing, so its balance is the same before and after.
        if (item.posted)
            sum += item.openAtPosting;
        item.after = item.party.opening + sum - settled(item.party, {}, item.date);
    }
}

// The start is excluded and the end included, so adjoining periods count a settlement once. An
// invalid start means from the beginning. Parties are matched by name, as runBalances does, so two
// parties with one name would share their settlements.
Decimal SampleBusiness::settled(const Party& party, const QDateTime& since, const QDateTime& until) const {
    Decimal sum = 0;
    for (const Settlement& one : settlements)
        if (one.party == party.name && (!since.isValid() || one.date > since) && one.date <= until)
            sum += one.amount;
    return sum;
}

void SampleBusiness::writeCustomerItems() {
    // Has to come first, since before and after are set nowhere else in this code.
    runBalances(customerItems);
    for (const Item& item : customerItems) {
        // Typed items leave qc and qm null and carry the amount without its sign, so -350 is
        // stored as 350. The change bcfse is net of discount: 240 with 5 let off gives 235.
        add("HY_qxqp_repair_jiesuan_main",
            {{"yw_date", item.date},
             {"kh", item.party.name},
             {"khcode", item.party.code},
             {"cp", item.party.plate},
             {"yw_code", item.document},
             {"qc", item.typed ? Any() : Any(item.before)},
             {"qm", item.typed ? Any() : Any(item.after)},
             {"bcfse", item.due - item.discount},
             {"ysje", item.due},
             {"bcsk", item.received},
             {"by_3", item.discount},
             {"bcye", item.open()},
             {"CustomerFree", item.typed ? Any(item.due < Decimal(0) ? -item.due : item.due) : Any()},
             {"zt", item.kind},
             {"by_1", item.status()},
             {"by_2", item.word.isEmpty() ? Any() : Any(item.word)},
             {"rzfangshi", item.method}});
        markSource(item);
    }
}

void SampleBusiness::writeSupplierItems() {
    runBalances(supplierItems);
    for (const Item& item : supplierItems) {
        // Status and kind stand in zt and by_1, the other way round from the customer table. The
        // full amount goes into both zje and yfje, and what was paid into bcje.
        add("HY_qxqp_repair_ruzhang_main",
            {{"yw_date", item.date},
             {"js_date", item.date},
             {"gys_code", item.party.code},
             {"gys_name", item.party.name},
             {"yw_code", item.document},
             {"zje", item.due},
             {"yfje", item.due},
             {"yfyh", item.discount},
             {"bcje", item.received},
             {"bcye", item.open()},
             {"qcye", item.typed ? Any() : Any(item.before)},
             {"qmye", item.typed ? Any() : Any(item.after)},
             {"suppyfree", item.typed ? Any(item.due < Decimal(0) ? -item.due : item.due) : Any()},
             {"zt", item.status()},
             {"by_1", item.kind},
             {"by_2", item.word.isEmpty() ? Any() : Any(item.word)},
             {"rzfs", item.method},
             {"lrr", item.typed ? "H03" : "黄建华"}});
        markSource(item);
    }
}

// The document says how far it is paid.
void SampleBusiness::markSource(const Item& item) {
    const QString paid = item.isPaid() ? "已入账已付清" : "已入账未付清";
    const auto mark = [&](const QString& table, const QString& column, const QString& word,
                          const QString& number = "yw_code") {
        // Placeholders can't stand for table or column names, so those are put into the text,
        // while the word and the document number are bound as values.
        run(QString("update %1 set %2 = ? where %3 = ?").arg(table, column, number), {word, item.document});
    };
    // Plain jsd has the unsuffixed table, and the others add their kind, as in
    // HY_qxqp_wtd_repair_main_bx. Here a payment by statement is worded differently from one made
    // at once. Kinds not named in this chain, such as fees and prepayments, change no document.
    if (item.kind == "jsd" || item.kind == "bx" || item.kind == "sp")
        mark(QString("HY_qxqp_wtd_repair_main") + (item.kind == "jsd" ? "" : "_" + item.kind), "jsfs",
             item.isPaid() ? (item.settledLater ? "已入账已付清" : "已付清")
                           : (item.received == Decimal(0) ? "未付款" : "已付部分款"));
    else if (item.kind == "xs")
        mark("HY_qxqp_qipei_XS_outstore_main", "zt", paid);
    else if (item.kind == "xsth")
        mark("HY_qxqp_qipei_XS_tuihuo_main", "zt", paid);
    else if (item.kind == "进货单")
        mark("qp_jhdmain", "zt", item.isPaid() ? "付讫" : "挂账", "jhd_id");
    else if (item.kind == "配件采购入库单")
        mark("HY_qxqp_qipei_JH_Stock_main", "zt", paid);
    else if (item.kind == "配件采购退货单")
        mark("HY_qxqp_qipei_JH_Cancel_main", "zt", paid);
    else if (item.kind == "精品采购入库单")
        mark("HY_jingpin_qipei_JH_Stock_main", "zt", paid);
}
