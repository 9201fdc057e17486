/*
 * Fills a sample business with made-up workshop records: repair orders with operations, parts and
 * fees, two further kinds of order, and insurance arranged for customers. The special cases follow
 * from remainders of the running number, so their mix is fixed, while vehicles, repairs and parts
 * are drawn by helpers. makeWorkOrder adds up one order, writes its header and, if it is settled,
 * hands the total either to payOnNote or to owes and payByChance. The vehicles must be filled
 * beforehand, since makeAgency divides by their count.
 */
#include "host/sample/samplebusiness.h"

namespace {
// A fault and its cause are found by the same index, so both lists must keep the same length and
// order: entry 1, an air conditioner that doesn't cool, belongs to leaking refrigerant.
const std::vector<const char*> faults = {"刹车时有异响", "空调不制冷", "发动机怠速抖动", "方向跑偏", "冷车难启动"};
const std::vector<const char*> causes = {"刹车片磨损到极限", "雪种泄漏", "火花塞老化", "轮胎气压不一致",
                                         "蓄电池电量不足"};
} // namespace

// Number 0 lies 60 days back and number 59 one day, so numbers and dates rise together. By the
// limits in makeWorkOrder, 0 to 54 are settled, 55 and 56 only finished, and 57 to 59 unfinished,
// except for the quotations 7, 27 and 47.
void SampleBusiness::makeWorkOrders() {
    for (int i = 0; i < 60; ++i)
        makeWorkOrder(i, 60 - i);
}

// Writes the detail rows first and sums labour, materials, fees and cost on the way, because the
// header needs the totals. Only `code` ties the rows of an order together.
void SampleBusiness::makeWorkOrder(int number, int daysBefore) {
    const bool quotation = number % 20 == 7;
    // Settled has to imply finished, which holds because its limit is the higher one: an order
    // five days back is finished only, one six days back is both. A quotation is neither, however
    // old.
    const bool finished = daysBefore > 3 && !quotation;
    const bool settled = daysBefore > 5 && !quotation;
    const QDateTime opened = daysAgo(daysBefore);
    // Work ends zero to two days after opening, so an order that counts as finished, at least four
    // days old, has its end in the past. The remainder keeps the minutes within 0 to 59, outside
    // which a QTime is invalid.
    const QDateTime ready(opened.date().addDays(number % 3), QTime(17, number % 60));
    const Party& vehicle = one(vehicles);
    const QString code = documentNumber("WX", opened);
    const QString nature = number % 9 == 0 ? "三包" : number % 9 == 4 ? "保险" : "维修";

    Decimal labour = 0, materials = 0, fees = 0, cost = 0;
    for (int i = pick(3) + 1; i > 0; --i) {
        const auto& [name, craft, price] = one(repairs);
        labour += price;
        // The 40 percent share is multiplied before it is divided: a price of 200 gives 400 / 5 =
        // 80, whereas 2 / 5 by itself would be an integer division and give 0.
        const Row line = {{"yw_code", code},
                          {"xlxm", name},
                          {"wxgz", craft},
                          {"xlf", price},
                          {"wxnature", nature},
                          {"zk", 1},
                          {"ssje", price},
                          {"jz_bj", nature == "三包" ? Any("O") : Any()},
                          {"pgzje", price * 2 / 5},
                          {"xlz", craft == "机修" || craft == "电工" ? "机修一组" : "钣喷组"},
                          {"pgbl", 1},
                          {"pgje", price * 2 / 5},
                          {"wg_date", ready.date()}};
        add("HY_qxqp_wtd_repair_xiangmu", line);
        if (quotation)
            add("HY_qxqp_wtd_repair_xiangmu_fb", line);
    }
    int position = 0;
    // Parts are summed twice, in materials at the price charged and in cost at part.cost. Only
    // materials enter what the customer owes.
    for (const Line& line : lines(3, &Part::retail, vehicle.model)) {
        const Part& part = *line.part;
        materials += line.amount();
        cost += part.cost * Decimal(line.quantity);
        add("hy_qxqp_car_repair_part", {{"yw_code", code},
                                        {"pjbm", part.code},
                                        {"pjmc", part.name},
                                        {"cx", part.model},
                                        {"dw", part.unit},
                                        {"sl", line.quantity},
                                        {"ssj", line.price},
                                        {"je", line.amount()},
                                        {"cb", part.cost * Decimal(line.quantity)},
                                        {"dj", line.price},
                                        {"by_1", nature}});
        // The quantity is signed, so a return gives a negative amount as well.
        const auto issue = [&](const Decimal& quantity) {
            add("HY_qxqp_repair_lingliao_detail", {{"yw_code", code},
                                                   {"pjbm", part.code},
                                                   {"pjmc", part.name},
                                                   {"ck", "主仓库"},
                                                   {"dw", part.unit},
                                                   {"sl", quantity},
                                                   {"ssj", line.price},
                                                   {"je", line.price * quantity}});
        };
        // For a line of 2, the rows are 3 and -1. Together they give 2 again, in quantity and in
        // amount, and so agree with what the order charges.
        if (number % 6 == 0) { // one too many, which came back
            issue(Decimal(line.quantity + 1));
            issue(-1);
        } else {
            issue(line.quantity);
        }
        add("qx_wtd_pjcl", {{"yw_code", code},
                            {"xh", ++position},
                            {"clxm", part.name},
                            {"dw", part.unit},
                            {"sl", line.quantity},
                            {"dj", line.price},
                            {"je", line.amount()}});
    }
    if (number % 6 == 0) {
        fees = 80;
        const Row line = {{"yw_code", code}, {"fymc", "检测费"}, {"je", fees}, {"zk", 1}, {"ssje", fees}, {"cb", 0}};
        add("HY_qxqp_wtd_repair_otherfree", line);
        add("HY_qxqp_wtd_repair_otherfree_fb", line);
    }
    // Dividing by 5 counts the orders that come here, and the remainder starts the lists again: 35
    // gives 7, then 2, the rough idle and its worn spark plugs. Without the division the index
    // would be 0 each time, as the lists have five entries.
    if (number % 5 == 0) {
        add("qx_wtd_gzfx", {{"yw_code", code}, {"bz", faults[number / 5 % faults.size()]}});
        add("qx_wtd_yyfx", {{"yw_code", code}, {"bz", causes[number / 5 % causes.size()]}});
        add("qx_wtd_bz", {{"yw_code", code}, {"bz", "旧件交还车主"}});
    }

    const Decimal all = labour + materials + fees;
    // The order of the tests matters. A settled order is also finished, so settled comes first,
    // and a quotation must be caught before its age is looked at: number 47, 13 days back, would
    // otherwise be shown as unfinished work.
    const QString state = settled          ? "完工已结算"
                          : finished       ? "完工未结算"
                          : quotation      ? "未结算"
                          : daysBefore > 1 ? "未完工未结算"
                                           : "待修";
    // Dates are filled only as far as the order has come: gjwg_date once finished, js_date and
    // cc_date once settled. zje is the sum of wxfzj, clfzj and fjfzj. The row has to be written
    // before payOnNote, which may update its jsfs.
    add("HY_qxqp_wtd_repair_main", {{"yw_code", code},
                                    {"jsd_id", "JS" + code.mid(2)},
                                    {"yw_date", opened},
                                    {"cp", vehicle.plate},
                                    {"cx", vehicle.model},
                                    {"cz", vehicle.name},
                                    {"czdh", vehicle.phone},
                                    {"khdz", vehicle.address},
                                    {"lxr", vehicle.name},
                                    {"lxdh", vehicle.phone},
                                    {"khly", "老客户介绍"},
                                    {"jcr", number % 2 ? "林晓敏" : "吴家豪"},
                                    {"fdjhm", vehicle.engine},
                                    {"cjhm", vehicle.frame},
                                    {"jc_date", opened},
                                    {"gjwg_date", finished ? Any(ready) : Any()},
                                    {"js_date", settled ? Any(ready) : Any()},
                                    {"cc_date", settled ? Any(ready.addSecs(1800)) : Any()},
                                    {"jclc", QString::number(23000 + number * 1310)},
                                    {"yl", "1/2"},
                                    {"xllb", quotation         ? "报价"
                                             : number % 3 == 0 ? "保养"
                                                               : "小修"},
                                    {"djzt", state},
                                    {"jsfs", "未付款"},
                                    {"zt", "否"},
                                    {"sh", settled ? 1 : 0},
                                    {"zje", all},
                                    {"wxfzj", labour},
                                    {"wxzk", 1},
                                    {"clfzj", materials},
                                    {"clzk", 1},
                                    {"clcb", cost},
                                    {"fjfzj", fees},
                                    {"fjfzk", 1}});
    if (!settled)
        return;

    // One number in four is paid by note, with 0 to 2 payments: number 1 gets one, 5 gets two, 9
    // none. The others go through owes instead, so no order is booked both ways.
    if (number % 4 == 1)
        payOnNote(code, ready, all, number % 3);
    else
        payByChance(owes(ready, code, "jsd", vehicle, all));
    // Labour goes here, parts and fees into the next row, so the two rows add up to the order's
    // total.
    add("report_czhzb", {{"report_id", "1"},
                         {"cz", vehicle.name},
                         {"cp", vehicle.plate},
                         {"yw_date", opened.date()},
                         {"xmlb", "工时费"},
                         {"xmmc", "维修工时"},
                         {"money", labour},
                         {"djzt", state}});
    add("report_czhzb", {{"report_id", "1"},
                         {"cz", vehicle.name},
                         {"cp", vehicle.plate},
                         {"yw_date", opened.date()},
                         {"xmlb", "材料费"},
                         {"xmmc", "维修配件"},
                         {"money", materials + fees},
                         {"djzt", state}});
    // The call is due at most 17 days after opening, two for the work and 15 of waiting. For
    // orders more than 20 days old that day has passed, so they can be shown as called.
    if (number % 2 == 0)
        add("HY_qxqp_repair_shouhou_service", {{"by_2", code},
                                               {"cp", vehicle.plate},
                                               {"cz", vehicle.name},
                                               {"cx", vehicle.model},
                                               {"lxr", vehicle.name},
                                               {"dh", vehicle.phone},
                                               {"czdh", vehicle.phone},
                                               {"sm", daysBefore > 20 ? "回访过,正常" : "未回访"},
                                               {"jsdh", daysBefore > 20 ? Any("客户满意") : Any()},
                                               {"gz_date", ready.date().addDays(15)},
                                               {"fdjhm", vehicle.engine},
                                               {"cjhm", vehicle.frame},
                                               {"xllb", "小修"}});
}

// At the counter instead of through the books: all, a part or nothing yet.
void SampleBusiness::payOnNote(const QString& order, const QDateTime& date, const Decimal& due, int payments) {
    // The second payment is whatever the rounded third leaves over, so two payments bring the
    // balance to exactly 0. Of 1000 the first is 333 and the second 667: one payment leaves 667
    // open, none the full 1000.
    const Decimal first = Round(due / 3, 0);
    Decimal open = due;
    for (const Decimal& paid : {first, due - first}) {
        if (payments-- <= 0)
            break;
        open -= paid;
        add("qx_jsd_fkmx", {{"yw_code", order}, {"bcje", paid}, {"ye", open}});
    }
    // Written even when nothing was paid; djye then equals jsje.
    add("qx_jsd_fk", {{"yw_code", order}, {"rq", date}, {"jsje", due}, {"djye", open}});
    if (open == 0)
        run("update HY_qxqp_wtd_repair_main set jsfs = '已付款 ' where yw_code = ?", {order});
}

// The two kinds alternate, three of each, from 45 to 15 days back, with amounts from 800 to 2550.
// Table, number prefix and key column must change together with the kind.
void SampleBusiness::makeInsuranceOrders() {
    for (int i = 0; i < 6; ++i) {
        const bool insurance = i % 2 == 0;
        const QDateTime date = daysAgo(45 - i * 6);
        const QString code = documentNumber(insurance ? "BX" : "SP", date);
        add(insurance ? "HY_qxqp_wtd_repair_main_bx" : "HY_qxqp_wtd_repair_main_sp",
            {{"yw_code", code}, {insurance ? "lp_code" : "sp_code", code}, {"jsfs", "未付款"}, {"djzt", "完工已结算"}});
        payByChance(owes(date, code, insurance ? "bx" : "sp", one(vehicles), 800 + i * 350));
    }
}

void SampleBusiness::makeAgency() {
    for (int i = 0; i < 12; ++i) {
        const QDateTime date = daysAgo(56 - i * 5);
        // The eight oldest, 56 to 21 days back, are audited. The other four have no auditor and,
        // further down, no debt.
        const bool audited = i < 8;
        const Party& vehicle = vehicles[i * 3 % vehicles.size()];
        const Decimal compulsory = 950, commercial = 2200 + i * 130, tax = 360, fee = 50;
        // For i = 0 the premium is 950 + 2200 = 3150 and the total 3150 + 360 + 50 = 3560. The
        // commission in the row, 38 + 330 = 368, is no part of it.
        const Decimal premium = compulsory + commercial, all = premium + tax + fee;
        // The ending is fixed at 0001, so the date alone keeps these numbers apart. That works
        // while the entries are five days apart; two on one day would get the same number.
        const QString code = "WXDBBX-" + date.toString("yyMMdd") + "-C01-0001";
        const QDate start = date.date().addDays(10);
        add("Car_daiban_baoxian_info_list", {{"业务编号", code},
                                             {"代办时间", date},
                                             {"操作时间", date},
                                             {"缴费时间", date},
                                             {"强险起始时间", start},
                                             {"强险截止时间", start.addYears(1).addDays(-1)},
                                             {"商险起始时间", start},
                                             {"商险截止时间", start.addYears(1).addDays(-1)},
                                             {"客户编码", vehicle.code},
                                             {"客户名称", vehicle.name},
                                             {"车牌号", vehicle.plate},
                                             {"车型", vehicle.model},
                                             {"车架号", vehicle.frame},
                                             {"发动机号", vehicle.engine},
                                             {"业务员", "林晓敏"},
                                             {"保险公司", insurers[i % 2]},
                                             {"结算方式", "现金"},
                                             {"座位", "5"},
                                             {"被保险人", vehicle.name},
                                             {"联系电话", vehicle.phone},
                                             {"强险单号", QString("PDZA%1").arg(44010012345 + i * 771)},
                                             {"商险单号", QString("PDAA%1").arg(44010067890 + i * 771)},
                                             {"强险保费", compulsory},
                                             {"商险保费", commercial},
                                             {"应缴保费", premium},
                                             {"强险返点", Decimal("0.04")},
                                             {"商险返点", Decimal("0.15")},
                                             {"合计返点", compulsory * Decimal("0.04") + commercial * Decimal("0.15")},
                                             {"车船税", tax},
                                             {"手续费", fee},
                                             {"合计金额", all},
                                             {"代办成本", 0},
                                             {"录入人", "C01"},
                                             {"是否审核", audited ? "1" : "0"},
                                             {"审核人", audited ? Any("陈志强") : Any()},
                                             {"审核时间", audited ? Any(date) : Any()}});
        if (audited) {
            // This has to be a reference: on a copy, the method would be set on a local object and
            // lost.
            Item& item = owes(date, code, "维修保险代办单 ", vehicle, all);
            item.method = "现金";
        }
    }
    // These go to another table and create no debt, in keeping with their 是否欠费. Four days between
    // them keep the numbers different.
    for (int i = 0; i < 6; ++i) {
        const QDateTime date = daysAgo(59 - i * 4);
        const Party& vehicle = one(vehicles);
        add("Car_daiban_baoxian_info", {{"代办编号", "DB-" + date.toString("yyMMdd") + "-C01-0001"},
                                        {"代办时间", date},
                                        {"投保时间", date},
                                        {"保险截止时间", date.addYears(1)},
                                        {"客户名称", vehicle.name},
                                        {"车辆代码", vehicle.plate},
                                        {"发动机号", vehicle.engine},
                                        {"底盘号", vehicle.frame},
                                        {"代办项目", "年审"},
                                        {"投保险种", "交强险"},
                                        {"保险公司", "华信保险"},
                                        {"保险单号", QString("PDZA%1").arg(44010081234 + i * 771)},
                                        {"录入人", "C01"},
                                        {"保险金额", 950},
                                        {"代办费用", 200},
                                        {"代办成本", 120},
                                        {"是否欠费", "否"}});
    }
}
