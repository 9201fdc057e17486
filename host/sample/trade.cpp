/*
 * Makes the trading documents: sales, purchases, returns, orders and various other slips. As a
 * rule a document draws its part lines by chance and writes a head row with their total; if it
 * counts on an account, the total goes to owes() or owed(), and payByChance() works on the item
 * these return. Orders and the other slips leave nothing on an account. Parties and parts have to
 * be made before, as the draws need filled vectors.
 */
#include "host/sample/samplebusiness.h"

void SampleBusiness::addPartLines(const QString& kind, const QString& document, const std::vector<Line>& lines) {
    for (const Line& line : lines)
        add("qp_danju_mx", {{"lb", kind},
                            {"yw_code", document},
                            {"pjbm", line.part->code},
                            {"pjmc", line.part->name},
                            {"cd", "原厂"},
                            {"cx", line.part->model},
                            {"dw", line.part->unit},
                            {"ck", "主仓库"},
                            {"sl", line.quantity},
                            {"dj", line.price},
                            {"je", line.amount()}});
}

void SampleBusiness::makeSales() {
    for (int i = 0; i < 32; ++i) {
        // Documents 5, 13, 21 and 29 are returns.
        const bool returned = i % 8 == 5;
        // Multiplying before dividing spreads the 32 documents over days 58 to 2: i = 1 gives 57
        // days ago, i = 2 gives 55.
        const QDateTime date = daysAgo(58 - i * 58 / 32);
        // Every third document goes to a vehicle, the others to buyers, who have no plate and
        // leave cp empty.
        const Party& customer = i % 3 ? one(buyers) : one(vehicles);
        const QString code = documentNumber(returned ? "XT" : "XS", date);
        auto sold = lines(4, &Part::retail);
        // Negative quantities turn amount() and total() negative, so the code below serves returns
        // unchanged and the customer's account goes down: 3 pieces at 29 count as -87.
        if (returned)
            for (Line& line : sold)
                line.quantity = -line.quantity;
        addPartLines(returned ? "xsth" : "xs", code, sold);
        const bool posted = i < 29;
        add(returned ? "HY_qxqp_qipei_XS_tuihuo_main" : "HY_qxqp_qipei_XS_outstore_main", {{"yw_code", code},
                                                                                           {"rq", date},
                                                                                           {"khmc", customer.name},
                                                                                           {"cp", customer.plate},
                                                                                           {"khcode", customer.code},
                                                                                           {"zje", total(sold)},
                                                                                           {"sh", posted ? 1 : 0}});
        // The last three documents, the return 29 among them, have sh 0 and leave nothing on the
        // account.
        if (posted)
            payByChance(owes(date, code, returned ? "xsth" : "xs", customer, total(sold)));
    }
}

// Serves receipts and orders alike. dj is the price of the line, while lsj and pfj come from the
// part itself.
void SampleBusiness::addReceiptLines(const QString& table, const QString& code, const std::vector<Line>& bought) {
    for (const Line& line : bought)
        add(table, {{"yw_code", code},
                    {"pjbm", line.part->code},
                    {"pjmc", line.part->name},
                    {"cd", "原厂"},
                    {"by_1", line.part->model},
                    {"by_2", line.part->pinyin},
                    {"cangwei", line.part->place},
                    {"dw", line.part->unit},
                    {"sl", line.quantity},
                    {"dj", line.price},
                    {"lsj", line.part->retail},
                    {"pfj", line.part->wholesale},
                    {"je", line.amount()}});
}

void SampleBusiness::makePurchases() {
    // The purchase window's own receipts, with their lines
    for (int i = 0; i < 14; ++i) {
        const QDateTime date = daysAgo(57 - i * 4);
        const Party& supplier = suppliers[i % suppliers.size()];
        // Joins the head to its lines. It is made from the time alone and is unique because these
        // receipts lie 4 days apart; the first, 57 days ago at 14:39, ends in 143900. The account
        // gets the number below instead.
        const QString code = date.toString("yyyyMMddHHmmss");
        // The serial is i + 1 and doesn't start again with a new month.
        const QString number = "JH" + date.toString("yyyyMM") + QString::number(i + 1).rightJustified(4, '0');
        const auto bought = lines(5, &Part::cost);
        const bool posted = i < 12;
        add("qp_jhdmain", {{"yw_code", code},
                           {"jhd_id", number},
                           {"zd_date", date},
                           {"gys", supplier.name},
                           {"ck", "主仓库"},
                           {"zje", total(bought)},
                           {"ismodify", 0}});
        addReceiptLines("qp_jhdmx", code, bought);
        // Receipts 12 and 13, the two latest, leave nothing on the supplier's account.
        if (posted)
            payByChance(owed(date, number, "进货单", supplier, total(bought)));
    }

    // Purchases and returns of other windows
    for (int i = 0; i < 12; ++i) {
        const bool returned = i % 5 == 3;
        const QDateTime date = daysAgo(55 - i * 4);
        const Party& supplier = one(suppliers);
        const QString code = documentNumber(returned ? "JT" : "CG", date);
        auto bought = lines(3, &Part::cost);
        // Only the returns, 3 and 8, store their lines; for a purchase the lines drawn serve just
        // for the total.
        if (returned) {
            for (Line& line : bought)
                line.quantity = -line.quantity;
            addPartLines("jhth", code, bought);
        }
        add(returned ? "HY_qxqp_qipei_JH_Cancel_main" : "HY_qxqp_qipei_JH_Stock_main", {{"yw_code", code},
                                                                                        {"zd_date", date},
                                                                                        {"gys_code", supplier.code},
                                                                                        {"gys_name", supplier.name},
                                                                                        {"zje", total(bought)},
                                                                                        {"sh", 1}});
        payByChance(owed(date, code, returned ? "配件采购退货单" : "配件采购入库单", supplier, total(bought)));
    }
    for (int i = 0; i < 3; ++i) {
        const QDateTime date = daysAgo(40 - i * 9);
        const QString code = documentNumber("JP", date);
        add("HY_jingpin_qipei_JH_Stock_main", {{"yw_code", code}});
        // No lines are drawn here; the amounts are 680, 800 and 920.
        payByChance(owed(date, code, "精品采购入库单", one(suppliers), 680 + i * 120));
    }
}

void SampleBusiness::makeOrders() {
    for (int i = 0; i < 6; ++i) {
        const QDateTime date = daysAgo(30 - i * 5);
        const QString code = documentNumber("DD", date);
        const auto ordered = lines(4, &Part::cost);
        // The three older orders have the state 已进货, and only the latest, 5 days ago, has sh 0.
        add("qp_jhddmain", {{"yw_code", code},
                            {"rq", date},
                            {"gys", one(suppliers).name},
                            {"ck", "主仓库"},
                            {"zje", total(ordered)},
                            {"zt", i < 3 ? "已进货" : "未进货"},
                            {"sh", i < 5 ? 1 : 0}});
        addReceiptLines("qp_jhddmx", code, ordered);
    }
}

void SampleBusiness::makeOtherDocuments() {
    // types says how many values lx runs through, 1 where a row leaves it out; with 4 the five
    // slips get 1, 2, 3, 4 and 1. Serials are counted by prefix, so each kind needs one that no
    // other document uses: DD is taken by makeOrders.
    const struct {
        const char *kind, *prefix, *state;
        int types = 1;
    } kinds[] = {{"gjly", "GL", "已领用", 4}, {"gjtl", "GT", "已退还", 4}, {"cksy", "SY", "已完成", 2},
                 {"dd", "LD", "未零售"},      {"xsbj", "BJ", "未进货"},    {"yyxc", "YY", "已预约"},
                 {"xsdd", "XD", "未出货"},    {"kcdb", "DB", "已调拨"},    {"xkj", "XK", "已完成"},
                 {"dj", "DJ", "已完成"},      {"ptsp", "PT", "已完成"}};
    for (const auto& kind : kinds)
        for (int i = 0; i < 5; ++i) {
            const QDateTime date = daysAgo(24 - i * 5);
            const QString code = documentNumber(kind.prefix, date);
            const Party& customer = one(vehicles);
            // Hides the member parts within the loop; lines() still draws from the member.
            const auto parts = lines(3, &Part::retail);
            addPartLines(kind.kind, code, parts);
            // The slips are dated 24, 19, 14, 9 and 4 days ago, and the latest of each kind has sh
            // 0.
            add("qp_danju_main", {{"lb", kind.kind},
                                  {"yw_code", code},
                                  {"rq", date},
                                  {"zt", kind.state},
                                  {"lx", QString::number(i % kind.types + 1)},
                                  {"sh", i < 4 ? 1 : 0},
                                  {"khmc", customer.name},
                                  {"cp", customer.plate},
                                  {"zje", total(parts)},
                                  {"czr", "黄建华"}});
        }
}
