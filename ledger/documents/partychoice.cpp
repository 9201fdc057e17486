/*
 * Lets the user choose a customer or supplier and writes him into a document. The picker hands
 * back a code, Party::read fetches the card for it, and Columns::write puts the card into the
 * header and, for another party, into the current line.
 */
#include "ledger/documents/partychoice.h"

#include "common/rows.h"
#include "groundwork/structures.h"
#include "runtime/window/message.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

std::optional<Party> PartyChoice::ask(const String& typed) const {
    OpenWithParm(picker, str_sought{typed});
    const auto chosen = Message.parm<str_select>();
    if (!chosen.isChosen())
        return {};
    const auto party = Party::read(chosen.code(), keeper);
    if (!party)
        sayUnreadable();
    return party;
}

void PartyChoice::sayUnreadable() const { MessageBox("提示", "读取不到该" + word + "的资料，请重新选择！"); }

void PartyChoice::rename(Document& document) const {
    const String code = document.text(header.code);
    if (auto party = Party::read(code, keeper)) {
        party->code = code; // however it is written there, it is he
        header.write(document.header, document.header.GetRow(), *party);
    }
}

// The same code again refreshes the header alone: date, number and line stay. This is compared
// before the header is written, as afterwards the codes would match for anybody.
void PartyChoice::enter(const Party& party, Document& document) const {
    if (!party.code.isEmpty() && document.text(header.code).text() == party.code.text())
        return header.write(document.header, document.header.GetRow(), party);
    header.write(document.header, document.header.GetRow(), party);
    const bool isNew = !document.isStored(); // its window may be open since yesterday
    if (isNew || dates)
        document.header.SetItem(document.header.GetRow(), document.kind.date, sqlca.ServerNow());
    // The date comes first because a number may carry it.
    if (isNew || renumbers)
        document.renumber();
    if (document.lines.GetRow() > 0)
        line.write(document.lines, document.lines.GetRow(), party);
}

// Whether he stands there already is settled before the loop, which writes the code itself. If his
// card has no bank, the bank on screen stays for the same party but is blanked for another.
void PartyChoice::Columns::write(DataStore& rows, long row, const Party& party) const {
    const bool isHisAlready = !party.code.isEmpty() && rows.GetItemString(row, code).text() == party.code.text();
    if (!account.isEmpty() && !isHisAlready)
        rows.SetItem(row, account, "");
    for (const auto& [column, value] :
         {std::pair(&code, &party.code), std::pair(&name, &party.name), std::pair(&address, &party.address),
          std::pair(&bank, &party.bank), std::pair(&taxNumber, &party.taxNumber)}) {
        const bool stays =
            isHisAlready && (value->isEmpty() || rows.isEnterable(row, rows.definition()->column(*column)));
        if (!column->isEmpty() && !stays)
            put(rows, row, *column, *value);
    }
}
