/*
 * Drives a document window from its toolbar: buttons fire events, the events have the Document
 * save, find, delete or print, and showState sets buttons and stamp by whether it is audited.
 * Adding, finding and closing first pass through mayBeDropped, which can save by way of
 * saveAndTell and go on to the audit. The set of typed fields is shared: editchanged fills it,
 * showState and offerAudit empty it, and activate and beginNext read it.
 */
#include "ledger/documents/w_finance_document.h"

#include "common/rows.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

#include <QAbstractButton>

std::vector<DocumentFace::Button> DocumentFace::usualButtons(const QString& saveEvent) {
    return {{" 新单", "ue_add"},
            {"删单", "ue_delete", true},
            {"保存", saveEvent, true},
            {"打印", "ue_print"},
            {},
            {"打开", "ue_find"},
            {"审核", "ue_sh", true},
            {},
            {"关闭", "ue_close"}};
}

w_finance_document::w_finance_document(const DocumentKind& kind, const DocumentFace& face)
    : face(face), document(kind, dw_1, dw_2) {
    Title(kind.title);
    Resize(face.size.width(), face.size.height());
    MaxBox(false);
    Resizable(false);
    st_sh.Font("Arial", 18, true);
    st_sh.Align(Qt::AlignRight | Qt::AlignVCenter); // above the buttons
    st_sh.Visible(false);

    // The trimmed caption serves as the button's name, so " 新单" is found later as "新单".
    for (const DocumentFace::Button& button : face.buttons)
        if (button.caption.isEmpty())
            dw_button.of_add();
        else
            dw_button.of_add(button.caption, button.event, button.caption.trimmed());
    dw_button.enterAt("保存");
    dw_button.igo_event = this;
    dw_1.enterAsTab();
    document.showing += [this] { showState(); };
    // Both DataWindows report to one set, so a field is known by its DataWindow and its name
    // together.
    for (DataWindow* const part : {&dw_1, &dw_2})
        part->editchanged += [this, part](long, const DwObject& column, const String&) {
            if (part->isEditing())
                typed.insert({part, column.name});
            else
                typed.erase({part, column.name}); // it was taken back
        };
}

void w_finance_document::open() {
    w_public_window::open();
    document.begin();
    dw_button.of_setenabled("审核", false);
    beginTyping();
}

void w_finance_document::resize(long type, long width, long height) {
    w_public_window::resize(type, width, height);
    dw_1.Resize(int(width) - dw_1.X(), dw_1.Height());
    dw_2.Resize(int(width) - dw_2.X(), int(height) - dw_2.Y());

    constexpr int gap = 32;
    int x = int(width);
    // x runs from the right edge, and a control that fits uses up its share, too. In a window 1000
    // wide, one 200 wide gets x = 1000 - 232 = 768 and is centred in the toolbar's height, unless
    // its own place ends before the window does.
    for (const auto& [control, place] : besideForm) {
        x -= place.width() + gap;
        const bool fits = place.right() < width;
        control->Move(fits ? place.x() : x, fits ? place.y() : (dw_button.Height() - control->Height()) / 2);
    }
}

void w_finance_document::activate() {
    if (wasLeftForAnother() && typed.empty())
        document.readInPlace();
}

// Posted, so that the running event ends before the document on screen is replaced.
void w_finance_document::ue_add() {
    if (mayBeDropped())
        PostEvent("ue_open");
}

void w_finance_document::ue_open() {
    w_public_window::ue_open();
    document.begin();
    showState();
    beginTyping();
}

void w_finance_document::beginTyping() { dw_1.enterRow(1); }

void w_finance_document::showState() {
    typed.clear();
    const bool audited = document.isAudited();
    for (const DocumentFace::Button& button : face.buttons)
        if (button.changes)
            dw_button.of_setenabled(button.caption, !audited);
    st_sh.Text(audited ? "已 审 核" : "未 审 核");
    st_sh.TextColor(audited ? Look::danger : Look::faint);
    st_sh.Visible(audited || (face.stampsDrafts && document.isStored()));
}

// A false from prepare ends the save without a message here, because prepare says itself what is
// missing. requireCurrent runs as a step of the posting, so its refusal leaves nothing stored.
bool w_finance_document::save() {
    if (!prepare())
        return false;
    const Posted done = document.store([this](Posting& posting) { requireCurrent(posting); });
    if (done)
        showState();
    else
        MessageBox("存盘失败...", document.whyUnsaved(done), Icon::StopSign);
    return bool(done);
}

// TriggerEvent runs the audit at once, so its outcome can be asked for right after it. That the
// document is audited isn't enough: somebody else may have done it first, and then wasOutdone
// makes this false. Declining the audit counts as success.
bool w_finance_document::offerAudit() {
    typed.clear();
    dw_button.of_setenabled("审核", true);
    const String question = "存盘成功!是否立即审核" + Title() +
                            "?\n选择<是>--该单据将会立即生效;\n"
                            "选择<否>--只保存当前单据但不生效，只到审核后，该单据才会生效！\n"
                            "在下次打开未审核的单据时，您可以进行审核！" +
                            effectOfAudit();
    if (!isWithheld("ue_sh") && isYes("正在存盘...", question)) {
        TriggerEvent("ue_sh");
        return document.isAudited() && !document.wasOutdone();
    }
    tellSaved("提示");
    QAbstractButton* const next = dw_button.button("新单");
    if (next && focusWidget() == dw_button.button("保存")) // Enter would save it again, and what is typed be lost
        next->setFocus();
    return true;
}

// The longer text is for an operator who may not audit a document that goes on the books.
void w_finance_document::tellSaved(const String& caption) {
    const bool isForOthers = document.kind.audit.books && isWithheld("ue_sh");
    MessageBox(caption,
               isForOthers ? "存盘成功!\n该单据审核后才会生效，请有审核权限的人审核。" + effectOfAudit() : "存盘成功!");
}

void w_finance_document::ue_find() {
    w_public_window::ue_find();
    if (mayBeDropped() && document.find())
        beginReading();
}

void w_finance_document::ue_delete() {
    w_public_window::ue_delete();
    if (document.remove())
        PostEvent("ue_open");
}

void w_finance_document::ue_print() {
    w_public_window::ue_print();
    document.print([this] { return save(); }, [this](Posting& posting) { requireCurrent(posting); });
}

// False also when the save worked but the audit that was wanted did not. Through mayBeDropped this
// keeps the window open, since closequery then returns 1.
bool w_finance_document::saveAndTell() {
    if (!save())
        return false;
    if (document.kind.audit.books)
        return offerAudit();
    tellSaved("正在存盘...");
    return true;
}

bool w_finance_document::mayBeDropped(const String& caption) {
    return document.mayBeDropped([this] { return saveAndTell(); }, caption);
}

// Compares with the stored code, not the one on screen, which may have been changed already. With
// yes nothing happens here, and the document stays on screen to be corrected; with no the next one
// begins.
void w_finance_document::chooseFor(const Party& party, const PartyChoice& choice) {
    if (!document.isStored() || document.stored(choice.header.code).text() == party.code.text())
        return;
    const QString question = document.named() + "已经保存。要把它改成 " + party.name.text() +
                             " 的吗?\n选择<否>--它保持不变，为 " + party.name.text() + " 另开新单。";
    if (!isYes("提示", question))
        beginNext(choice);
}

// What is to be taken over is collected before ue_open, which drops the rows and empties the set
// of typed fields. A document that isn't stored hands on nothing.
void w_finance_document::beginNext(const PartyChoice& choice) {
    std::vector<std::tuple<DataWindow*, QString, Any>> taken;
    for (DataWindow* const part : {&dw_1, &dw_2})
        if (const long row = part->GetRow(); document.isStored() && row > 0)
            for (const Definition::Column& column : part->definition()->columns) {
                // Either sign will do: typing is noted before the item has changed, and an item
                // can be changed without typing.
                const bool isTyped =
                    typed.contains({part, column.name}) || part->GetItemStatus(row, column.name) == DataModified;
                const bool isItsOwn = column.name == choice.header.code || column.name == document.kind.numbers.column;
                if (!isItsOwn && isTyped && part->isEnterable(row, part->definition()->column(column.name)))
                    taken.emplace_back(part, column.name, part->at(row, column.name));
            }
    ue_open();
    for (const auto& [part, column, value] : taken)
        put(*part, 1, column, value); // a statement has no lines yet
}

void w_finance_document::ue_close() {
    w_public_window::ue_close();
    Close(*this);
}
