/*
 * Keeps a tree of grids in step: when a master's row changes, its details filter, retrieve or
 * scroll by the column pairs in inv_linkargs. Calls go down the tree through eachDetail, where a
 * step answers 1 to go on and another number to stop. Link with uf_linkto before uf_setarguments,
 * which needs the master. A row change enters at ue_rowfocuschanged, goes through uf_refresh to
 * the chosen style, and puts the master back on its former row when a detail refuses. Saving lines
 * the tree up in one sequence and updates it grid by grid.
 */
#include "catalog/controls/u_ncs_dwsrv_linkage.h"

#include "catalog/controls/u_dw_grid_new.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"

#include <algorithm>

// Stands in for an empty condition, because an empty filter would show the rows of all masters.
static const String noRow = "1 = 2";

int u_ncs_dwsrv_linkage::eachDetail(const std::function<int(u_ncs_dwsrv_linkage&)>& step) const {
    for (const auto& detail : Grids(idw_details)) { // a step may change them
        if (!detail)
            continue;
        // A detail without its link service breaks the chain: the walk ends here with -1, though
        // the details before it have already taken the step.
        if (!detail->inv_linkage)
            return -1;
        if (const int answer = step(*detail->inv_linkage); answer != 1)
            return answer;
    }
    return 1;
}

// The chain --------------------------------------------------------------------------------------------

int u_ncs_dwsrv_linkage::uf_linkto(u_dw_grid_new* master, const String& description) {
    // The new master has to agree first, so a refusal leaves the old link as it was.
    if (!master || !master->inv_linkage || master->inv_linkage->uf_linkdetail(idw_requestor, description) != 1)
        return -1;
    // When former and new master are the same grid, it now lists this detail twice; the call below
    // clears the first place and the new one stays.
    const auto former = std::exchange(idw_master, master);
    if (former && former->inv_linkage)
        former->inv_linkage->uf_unlinkdetail(idw_requestor);
    return 1;
}

int u_ncs_dwsrv_linkage::uf_linkdetail(u_dw_grid_new* detail, const String& description) {
    if (!detail)
        return -1;
    // Collects the detail and all grids below it. If A leads B, linking A below B finds B in {A,
    // B} and is refused, as the walks down the tree would never end in a ring.
    Grids below{detail};
    if (detail->inv_linkage)
        detail->inv_linkage->uf_createupdatesequence(below);
    if (std::find(below.begin(), below.end(), idw_requestor) != below.end())
        return -1;
    // The grid and its description go in together, so both lists share one index. The detail's own
    // idw_master is set in uf_linkto, not here.
    idw_details.push_back(detail);
    is_details << description.text();
    return 1;
}

int u_ncs_dwsrv_linkage::uf_unlinkdetail(const u_dw_grid_new* detail) {
    const auto found = std::find(idw_details.begin(), idw_details.end(), detail);
    if (!detail || found == idw_details.end())
        return -1;
    // Clears the pointer but keeps the place, so that the later details still match their
    // descriptions in is_details.
    found->clear();
    return 1;
}

int u_ncs_dwsrv_linkage::uf_unlink() {
    if (uf_isroot())
        return -1;
    if (idw_master->inv_linkage)
        idw_master->inv_linkage->uf_unlinkdetail(idw_requestor);
    // Cleared before going down; each detail then takes itself out of this grid's list, which is
    // why eachDetail walks a copy.
    idw_master.clear();
    return eachDetail([](auto& detail) { return detail.uf_unlink(); });
}

bool u_ncs_dwsrv_linkage::uf_islinked() const {
    return idw_master || std::ranges::any_of(idw_details, [](const auto& detail) { return !detail.isNull(); });
}

int u_ncs_dwsrv_linkage::uf_findroot(u_dw_grid_new*& root) const {
    if (!uf_isroot())
        return idw_master->inv_linkage ? idw_master->inv_linkage->uf_findroot(root) : -1;
    root = idw_requestor;
    return 1;
}

int u_ncs_dwsrv_linkage::uf_getdetails(Grids& details) const {
    details = idw_details;
    return int(details.size());
}

int u_ncs_dwsrv_linkage::uf_getdetails(Grids& details, QStringList& descriptions) const {
    descriptions = is_details;
    return uf_getdetails(details);
}

// What matches -----------------------------------------------------------------------------------------

int u_ncs_dwsrv_linkage::uf_setarguments(const String& master, const String& detail) {
    // Needs a master with a link service, so uf_linkto comes first.
    if (isBlank(master) || isBlank(detail) || uf_isroot() || !idw_master->inv_linkage)
        return -1;
    // The two lists are read by a common index and have to grow together. The master also notes
    // its column as a key.
    inv_linkargs.is_mastercolarg << master.text();
    inv_linkargs.is_detailcolarg << detail.text();
    return idw_master->inv_linkage->uf_setkeycols(master);
}

int u_ncs_dwsrv_linkage::uf_getarguments(u_ncs_linkageattrib& arguments) const {
    arguments = inv_linkargs;
    return 1;
}

int u_ncs_dwsrv_linkage::uf_resetarguments() {
    if (uf_isroot())
        return -1;
    inv_linkargs = {};
    is_keycols.clear();
    return 1;
}

int u_ncs_dwsrv_linkage::uf_setkeycols(const String& column) {
    if (isBlank(column))
        return -1;
    is_keycols << column.text();
    return 1;
}

int u_ncs_dwsrv_linkage::uf_setkeyvalues(long row) {
    if (uf_isroot() || idw_master->GetRow() < 1)
        return -1;
    const auto& server = idw_requestor->iuo_dwsvr;
    for (int i = 0; i < inv_linkargs.is_mastercolarg.size(); ++i) {
        // A blank master value is skipped and leaves the detail's column as it is. When a column
        // fails, those set before it keep their new values.
        const String value = server.uf_getitem(*idw_master, idw_master->GetRow(), inv_linkargs.is_mastercolarg[i]);
        if (!isBlank(value) && server.uf_setitem(*idw_requestor, row, inv_linkargs.is_detailcolarg[i], value) == -1)
            return -1;
    }
    return 1;
}

String u_ncs_dwsrv_linkage::uf_getvalue(long row, const String& column) const {
    if (uf_isroot() || row < 1 || row > idw_master->RowCount() || isBlank(column))
        return "";
    const Any value = idw_requestor->iuo_dwsvr.uf_getitemany(*idw_master, row, column);
    const String text(value);
    // Text and dates need quotes or a conversion to be read as literals in an expression: the text
    // AB becomes 'AB', while the number 42 stays 42.
    switch (value.type()) {
    case Any::StringType:
        return "'" + Escape(text) + "'";
    case Any::DateType:
        return "Date('" + text + "')";
    case Any::DateTimeType:
        return "DateTime('" + text + "')";
    default:
        return text;
    }
}

int u_ncs_dwsrv_linkage::uf_setusecollinks(int style) {
    if (style < Filter || style > Scroll)
        return -1;
    ii_collinkuse = style;
    // The call climbs from master to master and the root's 0 comes back down as the answer, so
    // here 0 means done. Details below keep their style.
    if (uf_isroot())
        return 0;
    return idw_master->inv_linkage ? idw_master->inv_linkage->uf_setusecollinks(style) : -1;
}

// All grids from here on -------------------------------------------------------------------------------

int u_ncs_dwsrv_linkage::uf_settransobject(u_transaction& transaction) {
    if (idw_requestor->SetTransObject(transaction) != 1)
        return -1;
    return eachDetail([&](auto& detail) { return detail.uf_settransobject(transaction); });
}

int u_ncs_dwsrv_linkage::uf_triggerevent(const String& event) {
    if (isBlank(event))
        return -2;
    int lowest = int(idw_requestor->TriggerEvent(event.text()));
    // The step answers 1 whatever the event gave, so a low answer doesn't keep the other grids
    // from getting the event.
    const int walked = eachDetail([&](auto& detail) {
        lowest = std::min(lowest, detail.uf_triggerevent(event));
        return 1;
    });
    return walked == 1 ? lowest : -2;
}

int u_ncs_dwsrv_linkage::uf_retrieve() {
    if (idw_requestor->ue_retrieve() == -1)
        return -1;
    // Goes before the details' turn, since they in turn match against the current row of this
    // grid.
    if (!uf_isroot() && ii_collinkuse == Filter)
        uf_filterdetails(idw_master->GetRow());
    return eachDetail([](auto& detail) { return detail.uf_retrieve(); });
}

int u_ncs_dwsrv_linkage::uf_reset() {
    if (idw_requestor->Reset() != 1)
        return -1;
    return eachDetail([](auto& detail) { return detail.uf_reset(); });
}

int u_ncs_dwsrv_linkage::uf_accepttext(bool focusOnError) {
    if (focusOnError ? !acceptTyped(*idw_requestor) : idw_requestor->AcceptText() != 1)
        return -1;
    return eachDetail([=](auto& detail) { return detail.uf_accepttext(focusOnError); });
}

int u_ncs_dwsrv_linkage::uf_validation() {
    // The step turns a detail's 0 into 1 to keep the walk going, and the end turns the 1 of a full
    // walk back into 0.
    const int answer = eachDetail([](auto& detail) { return detail.uf_validation() < 0 ? -1 : 1; });
    return std::min(answer, 0);
}

// What is being typed counts, too.
int u_ncs_dwsrv_linkage::uf_getupdatespending() {
    bool isPending = idw_requestor->hasChanges();
    // Changes found don't end the walk, but a negative answer from below does and is passed on
    // instead of 1 or 0.
    const int answer = eachDetail([&](auto& detail) {
        const int below = detail.uf_getupdatespending();
        isPending |= below == 1;
        return below < 0 ? below : 1;
    });
    return answer < 0 ? answer : isPending;
}

int u_ncs_dwsrv_linkage::uf_resetupdate() {
    idw_requestor->ResetUpdate();
    return eachDetail([](auto& detail) { return detail.uf_resetupdate(); });
}

int u_ncs_dwsrv_linkage::uf_createupdatesequence(Grids& sequence) {
    // If A leads B and D, and B leads C, the sequence is A, B, C, D. Reversed for saving it is D,
    // C, B, A, with each detail before its master.
    sequence.push_back(idw_requestor);
    return eachDetail([&](auto& detail) { return detail.uf_createupdatesequence(sequence); });
}

// Saving -----------------------------------------------------------------------------------------------

int u_ncs_dwsrv_linkage::uf_update(Boolean accept, Boolean resetFlags) {
    if (accept.isNull() || resetFlags.isNull() || (accept && uf_accepttext() != 1))
        return -1;
    // The flags are cleared only after the whole chain is saved, so grids that weren't reached
    // still know what to send.
    const int saved = save(ib_updatebottomup);
    return saved == 1 && resetFlags ? uf_resetupdate() : saved;
}

int u_ncs_dwsrv_linkage::uf_updatetopdown() { return save(false); }
int u_ncs_dwsrv_linkage::uf_updatebottomup() { return save(true); }

int u_ncs_dwsrv_linkage::save(bool bottomUp) {
    Grids sequence;
    if (uf_createupdatesequence(sequence) != 1)
        return -1;
    if (bottomUp)
        std::ranges::reverse(sequence);
    // Text was accepted before by uf_update, and the flags stay set for now; hence both arguments
    // are false. The search stops at the first grid that fails.
    const auto failed = std::ranges::find_if(sequence, [](auto& grid) { return grid->ue_update(false, false) != 1; });
    if (failed == sequence.end())
        return 1;
    // With A, B, C and a failure in B, A is already saved and loses its flags, while B and C keep
    // theirs for the next attempt.
    std::for_each(sequence.begin(), failed, [](auto& grid) { grid->ResetUpdate(); });
    return -1;
}

int u_ncs_dwsrv_linkage::uf_setupdatebottomup(Boolean bottomUp) {
    if (bottomUp.isNull())
        return -1;
    ib_updatebottomup = bool(bottomUp);
    return 1;
}

// The details follow -----------------------------------------------------------------------------------

int u_ncs_dwsrv_linkage::ue_rowfocuschanged(long) {
    if (idw_details.empty())
        return 1;
    int answer = 0;
    const int walked = eachDetail([&](auto& detail) {
        // Each detail overwrites the answer, so the last one's counts. A 0 becomes 1 for the walk,
        // because having nothing to do is no reason to stop.
        answer = detail.uf_refresh(idw_requestor->GetRow());
        return answer < 0 ? answer : 1;
    });
    // A detail that can't follow holds the master: it returns to the row where the details last
    // followed, so both sides show the same key.
    if (answer < 0)
        idw_requestor->SetRow(il_priorrow);
    else
        il_priorrow = idw_requestor->GetRow();
    return walked == 1 ? answer : walked;
}

int u_ncs_dwsrv_linkage::ue_insertrow(long row) {
    // Linked without column pairs there is no key to hand down, and the new row is fine as it is.
    if (!uf_isroot() && inv_linkargs.is_mastercolarg.isEmpty())
        return 1;
    // Takes in what is being typed in the master first, as that may be the key. Without a key
    // value the new detail would belong to no row.
    if (uf_isroot() || !acceptTyped(*idw_master) || condition(idw_master->GetRow()).isEmpty())
        return -1;
    return uf_setkeyvalues(row);
}

int u_ncs_dwsrv_linkage::uf_refresh(long row) {
    // A new row of the master has no details yet.
    if (ii_collinkuse == Retrieve && !uf_isroot() && (row < 1 || idw_master->isNewRow(row)))
        return uf_reset();
    return ii_collinkuse == Filter     ? uf_filterdetails(row)
           : ii_collinkuse == Retrieve ? uf_retrievedetails(row)
                                       : uf_scrolldetails(row);
}

// Picks the rows that belong to a row of the master; "" when that has no values to match.
String u_ncs_dwsrv_linkage::condition(long row) const {
    String all;
    for (int i = 0; i < inv_linkargs.is_mastercolarg.size(); ++i) {
        const String value = uf_getvalue(row, inv_linkargs.is_mastercolarg[i]);
        // Blank values are left out, so the rest of the key decides alone. Values 7 and 2024 for
        // the detail columns id and yr give "id = 7 and yr = 2024".
        if (!isBlank(value))
            all += (all.isEmpty() ? "" : " and ") + inv_linkargs.is_detailcolarg[i] + " = " + value;
    }
    return all;
}

bool u_ncs_dwsrv_linkage::isFilteredBy(const String& condition) const {
    const QString current = idw_requestor->filterCriteria();
    // The second form is the one keepFilter builds. Comparing just the beginning would take "id =
    // 12" for "id = 1".
    return current == condition.text() || current.startsWith(condition.text() + " and (");
}

int u_ncs_dwsrv_linkage::uf_filterdetails(long row) {
    if (uf_isroot())
        return -1;
    const String found = condition(row);
    const String& wanted = found.isEmpty() ? noRow : found;
    // Leaves a filter that the user has narrowed within the same master row. For another row only
    // the new condition is set, and the user's part is dropped.
    if (!found.isEmpty() && isFilteredBy(found))
        return 0;
    const QString before = idw_requestor->filterCriteria();
    const bool isAccepted = idw_requestor->SetFilter(wanted) == 1;
    if (!isAccepted) // rather no rows than another master's
        idw_requestor->SetFilter(noRow);
    if (idw_requestor->Filter() != 1) { // something typed there is refused
        // Puts the old criteria back, so that the text matches the rows still shown; the -1 then
        // makes ue_rowfocuschanged return the master to its former row.
        idw_requestor->SetFilter(before);
        return -1;
    }
    idw_requestor->ue_rowchanged();
    return isAccepted ? 1 : -1;
}

void u_ncs_dwsrv_linkage::keepFilter() {
    if (uf_isroot() || ii_collinkuse != Filter)
        return;
    const String found = condition(idw_master->GetRow());
    const String& own = found.isEmpty() ? noRow : found;
    if (isFilteredBy(own))
        return;
    const QString wanted = idw_requestor->filterCriteria();
    // The brackets keep an "or" of the user's inside the master's row: "id = 7 and (qty > 5 or qty
    // < 1)".
    idw_requestor->SetFilter(wanted.isEmpty() ? own : own + " and (" + wanted + ")");
    idw_requestor->Filter();
}

int u_ncs_dwsrv_linkage::uf_retrievedetails(long row) {
    if (uf_isroot() || row < 1)
        return -1;
    if (idw_master->isNewRow(row))
        return 1;
    std::vector<Any> arguments;
    // Rows retrieved together share the key, so comparing the first one tells whether this
    // master's details are loaded. An empty grid is retrieved again.
    bool isHere = idw_requestor->RowCount() > 0;
    const auto& server = idw_requestor->iuo_dwsvr;
    for (int i = 0; i < inv_linkargs.is_mastercolarg.size(); ++i) {
        const Any value = server.uf_getitemany(*idw_master, row, inv_linkargs.is_mastercolarg[i]);
        isHere = isHere && bool(String(value) == server.uf_getitem(*idw_requestor, 1, inv_linkargs.is_detailcolarg[i]));
        arguments.push_back(value);
    }
    if (isHere)
        return 1;
    arguments.resize(std::max<size_t>(arguments.size(), 20)); // the object takes as many as it declares
    return idw_requestor->retrieve(arguments) < 0 ? -1 : 1;
}

int u_ncs_dwsrv_linkage::uf_scrolldetails(long row) {
    if (uf_isroot() || row < 1)
        return -1;
    const String wanted = condition(row);
    // An empty condition isn't searched for. Without a match the answer is 0 and the detail stays
    // on its row.
    const long found = wanted.isEmpty() ? 0 : idw_requestor->Find(wanted, 1, idw_requestor->RowCount());
    return found < 1 ? 0 : int(idw_requestor->SetRow(found));
}

bool u_ncs_dwsrv_linkage::holdsRow() {
    return eachDetail([](auto& detail) {
               // A filtered detail only hides its rows and keeps their changes, but grids below it
               // may lose theirs, so the search goes on there. A failed query counts as a loss.
               const bool isLost = detail.ii_collinkuse != Filter && detail.uf_getupdatespending() != 0;
               // Here 0 means found and ends the walk early, which is why the result is compared
               // with 0.
               return isLost || detail.holdsRow() ? 0 : 1;
           }) == 0;
}

bool u_ncs_dwsrv_linkage::hasNewDetails(long row, const QString& column) const {
    return eachDetail([&](const auto& detail) {
               const bool isConcerned =
                   column.isEmpty() || detail.inv_linkargs.is_mastercolarg.contains(column, Qt::CaseInsensitive);
               // As in holdsRow, 0 means found. Only direct details are asked, since their pairs
               // name this grid's columns.
               return isConcerned && detail.hasNewRowsOf(row) ? 0 : 1;
           }) == 0;
}

// Also those that a filter hides.
bool u_ncs_dwsrv_linkage::hasNewRowsOf(long row) const {
    const auto& [master, own] = std::tie(inv_linkargs.is_mastercolarg, inv_linkargs.is_detailcolarg);
    const auto belongs = [&](long detail, Buffer buffer) {
        // Unlike in condition, blank values are compared too, and each pair has to match.
        for (int i = 0; i < master.size(); ++i) {
            const Any key = idw_master->at(row, master[i]), value = idw_requestor->at(detail, own[i], buffer);
            if (key.toString().text() != value.toString().text())
                return false;
        }
        // Without pairs the loop finds no difference, yet no row can be said to belong by key.
        return !master.isEmpty();
    };
    for (const Buffer buffer : {Buffer::Primary, Buffer::Filter}) {
        const long rows = buffer == Buffer::Primary ? idw_requestor->RowCount() : idw_requestor->FilteredCount();
        for (long detail = 1; detail <= rows; ++detail)
            if (idw_requestor->isNewRow(detail, buffer) && belongs(detail, buffer))
                return true;
    }
    return false;
}
