/*
 * Enters accounting vouchers, with a head in dw_1 and lines in dw_2, and takes them through
 * approval and review. Two constants describe tables, columns and buttons to the base window; the
 * class adds moving by Enter, the checks before saving, and the signatures. isBlank() decides for
 * entering, saving and approving which lines count. Approval goes through document.audit(), while
 * the other signatures are written by sign() straight to the stored voucher, which is then opened
 * again.
 */
#include "ledger/vouchers/w_car_cw_pz.h"

#include "groundwork/documents/offersaving.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

namespace {
// The operator is given by address, so the name is read when it is needed and not when this
// constant is built.
const DocumentKind voucher{
    .title = "凭证录入",
    .numbers = {.prefix = "PZ",
                .table = "hy_qxqp_pzgl_main",
                .column = "pz_code",
                .maker = "pz_czr",
                .operatorName = &gs_opername},
    .isNumberedBySave = true,
    .date = "pz_date",
    .lineTable = "hy_qxqp_pzgl_detail",
    .lineNumber = "pz_code",
    .finder = "w_query_pzcx",
    .print = {"d_car_repair_cw_pz", "pz", "记账凭证"},
    .removesLine = "只删一行的，请选<否>，清空该行的会计科目，再保存。",
    .audit = {.flag = "", .auditor = "pz_shr", .date = "pz_shdate", .books = false},
};

// The second text of a button is the name of an event such as ue_insert1 or ue_fsh; whoever
// renames the method has to change it here, too, as the compiler doesn't notice.
const DocumentFace voucherFace{
    .size = {4983, 2628},
    .form = {"dw_car_repair_cw_pz_main", {0, 212, 4919, 464}},
    .lines = {"dw_car_repair_cw_pz_detail", {0, 704, 4937, 1792}},
    .stamp = {4000, 252, 654, 116},
    .stampsDrafts = true,
    .buttons = {{"新单", "ue_insert"},
                {"新明细", "ue_insert1", true},
                {"删除", "ue_delete", true},
                {"保存", "ue_save", true},
                {"打印", "ue_print"},
                {},
                {"查询单据", "ue_find"},
                {},
                {"审核", "ue_sh", true},
                {"反审核", "ue_fsh"},
                {},
                {"退出", "ue_close"}},
};
} // namespace

static WindowClass<w_car_cw_pz> w_car_cw_pz_("w_car_cw_pz");

w_car_cw_pz::w_car_cw_pz() : w_finance_document(voucher, voucherFace) {
    document.completing += [this] {
        // From the last line up, so that deleting one doesn't shift those still to be looked at.
        for (long line = dw_2.RowCount(); line > 0; --line)
            if (isBlank(line))
                dw_2.DeleteRow(line);
        if (!document.isStored())
            dw_2.SetItem(1, "pz_date", dw_1.GetItemDate(1, "pz_date"));
    };
    dw_2.itemchanged += [this](long row, const DwObject& column, const String& data) {
        if ((column.name == "pz_sr" || column.name == "pz_zc") && !data.isEmpty())
            dw_2.SetItem(row, column.name, Round(Dec(data), 2)); // as it is shown
    };
    dw_2.keyenter += [this] { return goOn(); };
    dw_2.belowlast += [this] { return beginLine(); };
}

void w_car_cw_pz::open() {
    w_finance_document::open();
    showState();
}

void w_car_cw_pz::showState() {
    w_finance_document::showState();
    // The button is addressed by its caption, which has to match the one in voucherFace.
    dw_button.of_setenabled("反审核", document.isAudited());
}

// Entering -----------------------------------------------------------------------------------------------

void w_car_cw_pz::ue_insert() {
    if (mayBeDropped())
        ue_open();
}

long w_car_cw_pz::ue_insert1(bool abswitch) {
    // -1 is kept for a missing voucher; a typed value that isn't accepted ends this with 1, and no
    // line is added.
    if (!acceptTyped(dw_2))
        return 1;
    if (dw_1.GetRow() < 1)
        return -1;
    const long line = dw_2.InsertRow(0);
    dw_2.SetItem(line, "pz_code", document.number());
    // Has to come after SetItem(), which marks the line as changed; otherwise a line nobody has
    // typed in would count as unsaved work.
    if (abswitch)
        dw_2.SetItemStatus(line, 0, Buffer::Primary, NotModified);
    dw_2.enterRow(line);
    return 1;
}

bool w_car_cw_pz::beginLine() {
    // A blank last line is used before another is added, so pressing Enter repeatedly doesn't pile
    // up empty ones.
    const bool isWanted = !isBlank(dw_2.RowCount());
    if (isWanted)
        ue_insert1();
    return isWanted;
}

// Field by field, and from the amount to the next line
long w_car_cw_pz::goOn() {
    if (dw_2.isEditProtected())
        return 0;
    const QString column = dw_2.GetColumnName();
    // Read from the edit field, since the amount isn't accepted yet. An income of 250 leads to the
    // next line; 0 or nothing leads on by Tab, so that an expense can be entered instead.
    const bool isIncome = column == "pz_sr" && orZero(Dec(dw_2.GetText())) != 0;
    if (!isIncome && column != "pz_zc" && column != "pz_hskm")
        Send(Handle(dw_2), 256, Keyboard::Tab);
    else if (dw_2.AcceptText() == 1 && dw_2.GetRow() < dw_2.RowCount())
        dw_2.enterRow(dw_2.GetRow() + 1);
    else if (!dw_2.isEditing())
        beginLine();
    return 1;
}

void w_car_cw_pz::key(long code, long) {
    if (code == Keyboard::F12 && !document.isAudited())
        TriggerEvent("ue_save");
}

// Looks at what a clerk enters. The voucher's number and the date, which the program fills in,
// don't count, so a line fresh from ue_insert1() is blank. Spaces count as empty, and a null
// amount as zero.
bool w_car_cw_pz::isBlank(long line) const {
    const auto isEmpty = [&](const char* column) { return Trim(dw_2.GetItemString(line, column)).isEmpty(); };
    const auto isZero = [&](const char* column) { return bool(orZero(dw_2.GetItemDecimal(line, column)) == 0); };
    return isEmpty("pz_km") && isEmpty("pz_zy") && isEmpty("pz_hsr") && isEmpty("pz_hskm") && isZero("pz_sr") &&
           isZero("pz_zc");
}

// Saving -------------------------------------------------------------------------------------------------

String w_car_cw_pz::wf_getcode() { return voucher.numbers.next(Null, ""); }

bool w_car_cw_pz::prepare() {
    // Returns false for prepare() to pass on, and leaves the cursor in the field that has to be
    // filled.
    const auto refuse = [](DataWindow& part, long row, const char* column, const QString& why) {
        MessageBox("提示", why);
        part.enterRow(row);
        part.SetColumn(column);
        return false;
    };
    if (!document.accept())
        return false;
    if (Trim(document.text("pz_jsfs")).isEmpty())
        return refuse(dw_1, 1, "pz_jsfs", "结算方式不能为空");
    if (dw_1.GetItemDateTime(1, "pz_date").isNull())
        return refuse(dw_1, 1, "pz_date", "日期不能为空");
    // Comes last because it may delete lines, which shouldn't happen to a voucher that is refused
    // for its head anyway.
    return dropWithoutSubject();
}

bool w_car_cw_pz::dropWithoutSubject() {
    // Lines are only collected while asking, so the numbers in the questions stay those on the
    // screen, and one refusal keeps them all. Entirely blank lines are passed over without a
    // question.
    std::vector<long> unwanted;
    for (long line = 1; line <= dw_2.RowCount(); ++line) {
        if (!Trim(dw_2.GetItemString(line, "pz_km")).isEmpty() || isBlank(line))
            continue;
        dw_2.enterRow(line);
        dw_2.SetColumn("pz_km");
        const QString question = QStringLiteral("第 %1 行没有会计科目，要删除这一行吗？").arg(line);
        if (!isYes("提示", question))
            return false;
        unwanted.push_back(line);
    }
    // Backwards again: with 2 and 5 collected, 5 goes first and 2 is still the right number.
    for (; !unwanted.empty(); unwanted.pop_back())
        dw_2.DeleteRow(unwanted.back());
    return true;
}

bool w_car_cw_pz::save() {
    if (!prepare())
        return false;
    const Posted done = document.store();
    if (done)
        showState();
    else
        MessageBox("正在存盘...", "存盘失败，请稍后再存!\n" + done.why, Icon::StopSign);
    return bool(done);
}

long w_car_cw_pz::ue_save(long abswitch) {
    w_finance_document::ue_save(abswitch);
    // A voucher that isn't stored yet gets past this even without changes; prepare() then decides
    // whether it is complete.
    if (document.isStored() && !document.hasChanges()) {
        MessageBox("操作提示", "没有修改数据，不能保存！");
        return -1;
    }
    if (!save())
        return -1;
    if (abswitch == 0 || abswitch == 1)
        MessageBox("正在存盘...", "存盘成功!");
    ue_open();
    return 1;
}

void w_car_cw_pz::ue_delete() {
    if (document.isAudited())
        MessageBox("提示", "单号已经审核，不能删除");
    else
        w_finance_document::ue_delete();
}

// Signing ------------------------------------------------------------------------------------------------

// A stored voucher is approved as it is, whatever it lacks: another program may have written it.
void w_car_cw_pz::ue_sh() {
    if (!document.accept() || ((!document.isStored() || document.hasChanges()) && !prepare()))
        return;
    // The number of lines alone won't do, because prepare() leaves blank ones in place. Ends at 0
    // when there are no others.
    long line = dw_2.RowCount();
    while (line > 0 && isBlank(line))
        --line;
    if (line == 0) {
        MessageBox("提示", "凭证没有明细，不能审核。");
        return;
    }
    const Posted done = document.audit([](Posting&) {});
    if (!done) {
        MessageBox("错误", "单据审核失败：" + done.why, Icon::StopSign);
        return;
    }
    showState();
    MessageBox("提示", "已审核");
}

// A review of what is to be changed again says nothing.
void w_car_cw_pz::ue_fsh() {
    // Clears the review together with the approval, as ue_fh() allows a review only on an approved
    // voucher.
    if (document.isAudited() &&
        sign("pz_shr = '', pz_shdate = null, pz_fhr = '', pz_fhdate = null", {}, "pz_shr", "该单据的审核已经取消。"))
        MessageBox("提示", "反审核成功");
}

void w_car_cw_pz::ue_fh() {
    // Requires the approver's column to be filled, whereas ue_ffh() requires the reviewer's.
    sign("pz_fhr = ?, pz_fhdate = ?", {gs_opername, DateTime(Today())}, "pz_shr", "还未审核，请审核后复核！");
}

void w_car_cw_pz::ue_ffh() {
    if (!document.text("pz_fhr").isEmpty())
        sign("pz_fhr = '', pz_fhdate = null", {}, "pz_fhr", "该单据的复核已经取消。");
}

bool w_car_cw_pz::sign(const QString& changes, const std::vector<Any>& values, const QString& signer,
                       const QString& otherwise) {
    // Condition and change are one statement, so a signature that someone else has removed
    // meanwhile is noticed, and `otherwise` is what the user reads. The number is added last
    // because its placeholder follows those in `changes`. `changes` and `signer` become part of
    // the SQL text, so they have to be literals of this code; values belong in `values`.
    const Posted done = document.confirm([&](Posting& posting) {
        std::vector<Any> all = values;
        all.push_back(document.number());
        posting.require(posting.tryExecute("update hy_qxqp_pzgl_main set " + changes + " where pz_code = ? and " +
                                               signer + " <> ''",
                                           all),
                        otherwise);
    });
    // Done after a failure as well, since the signatures on the screen may be outdated then. With
    // unsaved changes it is left out, because opening the voucher again would lose them.
    if (!document.hasChanges()) // as it is signed now, by whomever
        document.open(document.number());
    if (!done)
        MessageBox("提示", done.why);
    return bool(done);
}
