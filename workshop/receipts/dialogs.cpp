/*
 * Describes seven payment dialogs as data and registers each under a window name; one class, w_fk,
 * shows them all. A Dialog holds the layout, the entry form, the texts and the points in which it
 * differs; what isn't named keeps its default. The order of the definitions matters: they are
 * initialised from top to bottom, so item forms and shared texts must stand above the dialogs that
 * use them, and bookedItem below supplierPayment.
 */
#include "workshop/receipts/w_fk.h"
#include "workshop/repair/paymentnote.h"

namespace {
using Dialog = w_fk::Dialog;

// Of a customer's total of 128.60 the 0.60 is a discount from the start; supplierItem leaves
// waivesCents false.
const ItemForm customerItem{
    .books = Books::customers,
    .discount = "by_3",
    .net = "bcfse",
    .waivesCents = true,
};

const ItemForm supplierItem{
    .books = Books::suppliers,
    .discount = "yhje",
    .net = "yfje",
};

// The sentence runs on in the next help line. Labels 2126 wide take it without its last character,
// which then begins that next line; the wider ones take it whole.
const QString pay = "       录入单据的收付款金额(如果不是即时付款,请输入付款金额为零),确定后系统自动";
const QString receiptHint =
    "温馨提示：如本次收款未收完或未收款，请在‘财务’菜单‘应收总账’的‘明细账’中选择对应单号‘收款’即可";
const QString paymentHint = "温馨提示：如本次没有结清，请在‘财务’菜单‘应付总账’的‘明细账’中选择对应单号‘付款’即可";

// The status texts are for paid in full, partly paid and unpaid, in this order; here the last two
// read the same. No other dialog sets prepare.
const Dialog settlement{
    .title = "结算单收款",
    .size = {1587, 1580},
    .entry = {"d_jsjsd_fk", {50, 448, 1061, 828}},
    .help = {{"       录入单据的收付款金额(如果不是即时付款,请", {105, 120, 1303, 76}},
             {"输入付款金额为零),确定后系统自动生成收款单,并纪", {105, 212, 1303, 76}},
             {"录应收应付款。", {105, 308, 1303, 76}}},
    .helpFrame = {46, 48, 1477, 392},
    .confirm = {"   确定", {859, 1316, 320, 100}},
    .cancel = {"   取消", {1203, 1316, 320, 100}},
    .form = customerItem,
    .kind = "jsd",
    .status = {"付讫", "挂帐", "挂帐"},
    .noMethodCaption = "提示",
    .noMethod = "未选择入帐方式,请重新选择!",
    .prepare = prepareBooking,
};

// Where there is a formFrame, the buttons start 40 below its end: 420 + 1168 = 1588, then 1628. A
// taller entry form moves the frame's end, the buttons and the window's height.
const Dialog sale{
    .title = "零售收款单",
    .size = {2359, 1892},
    .entry = {"d_jsxs_fk", {78, 508, 1934, 1036}},
    .help = {{pay, {105, 156, 2181, 76}}, {"生成收款单,并纪录应收应付款。", {105, 248, 1303, 76}}},
    .helpFrame = {46, 48, 2249, 352},
    .formFrame = {46, 420, 2249, 1168},
    .hint = {receiptHint, {1243, 884, 1030, 304}},
    .confirm = {"确定", {1631, 1628, 320, 100}},
    .cancel = {"取消", {1975, 1628, 320, 100}},
    .form = customerItem,
    .kind = "xs",
    .status = {"已付清", "已付部分款", "挂账"},
    .noMethodCaption = "信息",
    .noMethod = "请选择入账方式！",
};

const Dialog saleRefund{
    .title = "销售退货付款",
    .size = {2354, 1924},
    .entry = {"d_jsxsth_fk", {69, 492, 2190, 1096}},
    .help = {{pay, {105, 156, 2217, 76}}, {"生成收款单,并纪录应收应付款。", {105, 248, 1303, 76}}},
    .helpFrame = {46, 48, 2244, 352},
    .formFrame = {46, 420, 2244, 1200},
    .hint = {receiptHint, {1234, 980, 1030, 304}},
    .confirm = {"确定", {1626, 1660, 320, 100}},
    .cancel = {"取消", {1970, 1660, 320, 100}},
    .form = customerItem,
    .kind = "xsth",
    .status = {"已付清", "已付部分款", "挂账"},
    .noMethodCaption = "信息",
    .noMethod = "请选择入账方式！",
    .looksUpPlate = true,
};

const Dialog supplierPayment{
    .title = "进货单付款",
    .size = {2258, 1952},
    .entry = {"d_jsjh_fk", {64, 376, 2103, 1248}},
    .help = {{pay.chopped(1), {78, 116, 2126, 76}}, {"动生成收款单,并纪录应收应付款。", {105, 212, 1303, 76}}},
    .helpFrame = {46, 48, 2148, 280},
    .formFrame = {46, 356, 2148, 1292},
    .confirm = {"确定", {1530, 1688, 320, 100}},
    .cancel = {"取消", {1874, 1688, 320, 100}},
    .form = supplierItem,
    .status = {"已付清", "已付部分款", "挂账"},
    .noMethodCaption = "提示",
    .noMethod = "未选择入帐方式,请重新选择!",
};

// The rest of an item that is booked
const Dialog bookedItem = [] {
    // Being a copy, it takes on each change to the layout or texts of supplierPayment; w_cw_fk
    // changes with w_qpgl_cw_fukuan.
    Dialog same = supplierPayment;
    same.paysBooked = true;
    return same;
}();

// Shares the entry form d_jsjh_fk with supplierPayment and bookedItem, so a change to that form
// shows in three windows. Only this dialog sets mayOverpay to false.
const Dialog purchase{
    .title = "进货单付款",
    .size = {2309, 1884},
    .entry = {"d_jsjh_fk", {105, 440, 2103, 1112}},
    .help = {{pay.chopped(1), {105, 120, 2126, 76}}, {"动生成收款单,并纪录应收应付款。", {105, 212, 1303, 76}}},
    .helpFrame = {46, 48, 2199, 280},
    .formFrame = {46, 368, 2199, 1212},
    .hint = {paymentHint, {1033, 724, 1088, 304}},
    .confirm = {"确定", {1581, 1620, 320, 100}},
    .cancel = {"取消", {1925, 1620, 320, 100}},
    .form = supplierItem,
    .kind = "进货单",
    .status = {"已付清", "已付部分款", "挂账"},
    .noMethodCaption = "提示",
    .noMethod = "未选择入帐方式,请重新选择!",
    .mayOverpay = false,
};

const Dialog purchaseRefund{
    .title = "退货收款",
    .size = {2418, 1884},
    .entry = {"d_jsjhth_fk", {105, 440, 2235, 1112}},
    .help = {{pay, {105, 120, 2181, 76}}, {"生成收款单,并纪录应收应付款。", {105, 212, 1303, 76}}},
    .helpFrame = {46, 48, 2308, 316},
    .formFrame = {46, 392, 2308, 1188},
    .hint = {paymentHint, {1033, 724, 1088, 304}},
    .confirm = {"  确定", {1690, 1620, 320, 100}},
    .cancel = {"取消", {2034, 1620, 320, 100}},
    .form = supplierItem,
    .kind = "退货单",
    .status = {"已付清", "已付部分款", "挂账"},
    .noMethodCaption = "提示",
    .noMethod = "未选择入帐方式,请重新选择!",
};

WindowFactory w_jsjsd_fk("w_jsjsd_fk", [] { return new w_fk(settlement); });
WindowFactory w_jsxs_fk("w_jsxs_fk", [] { return new w_fk(sale); });
WindowFactory w_jsxsth_fk("w_jsxsth_fk", [] { return new w_fk(saleRefund); });
WindowFactory w_qpgl_cw_fukuan("w_qpgl_cw_fukuan", [] { return new w_fk(supplierPayment); });
WindowFactory w_cw_fk("w_cw_fk", [] { return new w_fk(bookedItem); });
WindowFactory w_jsjh_fk("w_jsjh_fk", [] { return new w_fk(purchase); });
WindowFactory w_jsjhth_fk("w_jsjhth_fk", [] { return new w_fk(purchaseRefund); });
} // namespace
