/*
 * Lists insurance registrations, opens their cards, prints them, and audits them or takes the
 * audit back. Auditing marks the record and books its total as the customer's debt in
 * Books::customers; taking it back reopens the record and removes the debt, unless something was
 * already paid or discounted. Both steps check the current row, reread it and hand a booking
 * function to confirm(), which asks the user and runs it in one posting. The function checks
 * again, because others may change the record while the question is open.
 */
#include "agency/w_car_daiban_baoxian_list.h"

#include "common/books/books.h"
#include "common/globals.h"
#include "common/parties/partners.h"
#include "common/parties/party.h"
#include "common/texts.h"
#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "groundwork/lists/readcurrent.h"
#include "runtime/values/functions.h"

static const WindowClass<w_car_daiban_baoxian_list> registered("w_car_daiban_baoxian_list");

namespace {
// Booking, lookup and reopening all pass this text, so a debt booked with one wording has to be
// looked up with the same.
const QString itemKind = "维修保险代办单 "; // of the items, with its blank
const QString gone = "这条记录已不存在，可能已被其他用户删除。";

std::optional<Books::Entry> itemOf(const String& number) { return Books::customers.itemOf(number, itemKind); }

bool isSettled(const std::optional<Books::Entry>& item) {
    // Without an item nothing is settled; with one, either a payment or a discount is enough.
    return item && bool(item->received != 0 || item->discounted != 0);
}
} // namespace

w_car_daiban_baoxian_list::w_car_daiban_baoxian_list() {
    Title("车辆代上保险列表");
    dw_main.setDataObject("dw_car_daiban_baoxian_list_new");
    dw_print.Visible(false);
    dw_toolbar.of_add();
    // "ue_check" and "ue_uncheck" name slots of this class, so renaming a slot means changing its
    // text here too.
    dw_toolbar.of_add("审核", "ue_check", "审核记录");
    dw_toolbar.of_add();
    dw_toolbar.of_add("弃审", "ue_uncheck", "审核记录");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭");
    dw_main.rowpicked += [this] {
        if (const String number = text("业务编号"); !number.isEmpty())
            openCard("BROW", number);
    };
}

String w_car_daiban_baoxian_list::text(const QString& column) const {
    const long row = dw_main.GetRow();
    return row < 1 ? String(Null) : dw_main.GetItemString(row, column);
}

Decimal w_car_daiban_baoxian_list::amount() const {
    // An empty total counts as zero, so auditing refuses both alike.
    return orZero(dw_main.GetItemDecimal(dw_main.GetRow(), "合计金额"));
}

// Filters ------------------------------------------------------------------------------------------------

void w_car_daiban_baoxian_list::ue_search_today_add() {
    // The day is the server's, not that of the workstation, whose clock may differ.
    filter({"今天", "date(代办时间) = date('" + String(sqlca.ServerNow(), "yyyy-mm-dd").text() + "')"});
}

void w_car_daiban_baoxian_list::filter(const Limit& limit) {
    OpenWithParm("w_message", "正在统计数据...");
    dw_main.limitRows(limit);
    if (dw_main.RowCount() < 1)
        MessageBox("提示信息", "此范围内无统计数据！");
    // The message is looked up by name and closed only if it is still open.
    if (Window* const message = openWindow("w_message"))
        Close(*message);
}

// Cards and printing -------------------------------------------------------------------------------------

void w_car_daiban_baoxian_list::openCard(const String& model, const String& number) {
    is_update = {model, number, gs_organ, &dw_main};
    OpenWithParm("w_car_daiban_baoxian_add_new", is_update, this);
}

void w_car_daiban_baoxian_list::ue_add() {
    openCard("NEW", ""); // shows in the list what it adds
    ue_insert_row();
}

void w_car_daiban_baoxian_list::ue_modify() {
    if (!dw_main.requireRow("无数据，不能修改！"))
        return;
    openCard("MODI", text("业务编号"));
    readCurrent(dw_main);
    ue_insert_row();
}

void w_car_daiban_baoxian_list::ue_print() {
    // Sharing lets the report print the very rows that the list holds, without a retrieval of its
    // own. It ends once the report is done.
    dw_main.ShareData(dw_print);
    dw_print.takeLimit(dw_main);
    printReport(dw_print, Title());
    dw_print.ShareDataOff();
}

// Auditing -----------------------------------------------------------------------------------------------

bool w_car_daiban_baoxian_list::isStillThere() {
    // Also refreshes the row, so a caller has to ask this before it judges by text() or amount().
    // If the row is gone, the whole list is read anew.
    if (dw_main.rereadRow(dw_main.GetRow()) != 0)
        return true;
    MessageBox("提示", gone);
    dw_main.Retrieve();
    return false;
}

void w_car_daiban_baoxian_list::ue_check() {
    const QString audited = "该单已经审核，无需再审核！";
    if (!dw_main.requireRow("无数据，不能审核！") || !isStillThere())
        return;
    const String number = text("业务编号");
    if (text("是否审核") == "1") {
        MessageBox("提示", audited);
        return;
    }
    const auto book = [&](Posting& posting) {
        const DateTime now = sqlca.ServerNow();
        // Check and mark are one statement: if two users audit at once, only the first still finds
        // the record unmarked. A null mark counts as not audited. Marking comes first, so that the
        // values compared below are read after the record was claimed.
        posting.require(posting.tryExecute("update Car_daiban_baoxian_info_list set 是否审核 = '1', 审核人 = ?, "
                                           "审核时间 = ? where 业务编号 = ? and isnull(是否审核, '') <> '1'",
                                           {gs_opername, now, number}),
                        audited);
        String code, name, plate;
        Decimal total;
        posting.select("select 客户编码, 客户名称, 车牌号, 合计金额 from Car_daiban_baoxian_info_list "
                       "where 业务编号 = ?",
                       {number}, code, name, plate, total);
        const auto isSeen = [&](const char* column, const String& stored) {
            return text(column).text() == stored.text();
        };
        // The grid still holds what the user saw when he agreed. If the stored total, customer or
        // plate differs from it, nothing is booked, so he never confirms one amount and books
        // another.
        posting.require(bool(orZero(total) == amount()) && isSeen("客户编码", code) && isSeen("客户名称", name) &&
                            isSeen("车牌号", plate),
                        "该单刚刚被其他用户修改，请核对后再审核。");
        posting.require(bool(amount() != 0), "该单合计金额为空或为零，不能审核！");
        const Party party = Party::require(posting, code, name, &Partners::repairCustomers);
        // Gives the record the same customer name under which the debt is booked next.
        posting.execute("update Car_daiban_baoxian_info_list set 客户名称 = ? where 业务编号 = ?",
                        {party.name, number});
        // Number and kind are what itemOf() later finds the debt by, and its date is the same
        // moment as the audit time.
        Books::customers.add(posting,
                             {.code = code,
                              .party = party.name,
                              .plate = plate,
                              .document = number,
                              .kind = itemKind,
                              .date = now,
                              .due = total},
                             "挂账");
    };
    // The success text is put together before the question is asked, from the row as it was just
    // reread.
    confirm("审核", book, "已审核成功\n" + Books::customers.newDebt(text("客户名称"), amount()));
}

void w_car_daiban_baoxian_list::ue_uncheck() {
    const QString settled = "该单已经有付款记录，不能反审核。" + Books::customers.takeBackFirst() + "。";
    const QString unaudited = "该单没有审核，无需反审核！";
    if (!dw_main.requireRow("无数据，不能反审核！"))
        return;
    const String number = text("业务编号");
    const auto refuse = [](const QString& why) { MessageBox("提示", why); };
    if (!isStillThere())
        return;
    // Only "0" is refused at once. With an empty mark the step goes on, and reopen() decides
    // inside the posting.
    if (text("是否审核") == "0")
        return refuse(unaudited);
    if (isSettled(itemOf(number)))
        return refuse(settled);
    const auto takeBack = [&](Posting& posting) {
        // Looked up again, since a payment may have arrived while the question was open.
        const auto item = itemOf(number);
        posting.require(!isSettled(item), settled);
        posting.require(Books::customers.reopen(posting, number, itemKind), unaudited);
        // A record can be reopened even if no debt was found for it.
        if (item)
            Books::customers.takeBack(posting, *item);
    };
    confirm("反审核", takeBack, "反已审核成功");
}

void w_car_daiban_baoxian_list::confirm(const QString& step, const std::function<void(Posting&)>& book,
                                        const QString& success) {
    const QString question = "你确定要立即" + step + text("客户名称").text() + " " + text("车牌号").text() +
                             " 的代办单 " + text("业务编号").text() + "（合计 " + yuan(amount()) + "）吗?";
    // The 2 makes No the default button, and the answer 1 means Yes.
    if (MessageBox("提示信息", question, Icon::Exclamation, Buttons::YesNo, 2) == 1) {
        const Posted done = post(sqlca, [&](Posting& posting) {
            String stored;
            // Tells a deletion apart from other refusals. Without it, auditing a record deleted
            // meanwhile would be answered as if it had been audited already.
            posting.require(posting.select("select 业务编号 from Car_daiban_baoxian_info_list where 业务编号 = ?",
                                           {text("业务编号")}, stored),
                            gone);
            book(posting);
        });
        MessageBox(done ? "提示！" : "提示", done ? success : done.why);
    }
    // Runs after a No or a refusal as well, because the stored row may have changed in the
    // meantime.
    readCurrent(dw_main);
}
