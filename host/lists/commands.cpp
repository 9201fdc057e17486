/*
 * Builds the commands that several document lists share: finding, editing, booking a payment,
 * printing and changing one value. The functions that return a Run or a Command do nothing yet;
 * their lambdas keep copies of the settings and work on the current row of the list they are later
 * given. Booking and printing pass a structure to a dialog, while change writes to the database
 * directly.
 */
#include "host/lists/commands.h"

#include "common/globals.h"
#include "common/parties/party.h"
#include "common/structures.h"
#include "common/texts.h"
#include "runtime/datawindow/posting.h"
#include "workshop/receipts/w_fk.h"

namespace {
using Commands::Booking;

st_fk payment(const Booking& booking, const w_document_list& list) {
    st_fk fk{.khmc = list.item(booking.party),
             .yw_code = list.item("yw_code"),
             .zje = list.amount("zje"),
             .zt = booking.kind};
    if (!booking.date.isEmpty())
        fk.zd_date = list.dw_main.GetItemDateTime(list.dw_main.GetRow(), booking.date);
    // Not every list has this column, so the definition is asked first.
    if (list.dw_main.definition()->column("cp"))
        fk.cp = list.item("cp");
    if (!booking.code.isEmpty())
        fk.khcode = list.item(booking.code);
    return fk;
}

// Which the size of pre-printed paper depends on.
int linesOf(const QString& layout, const String& number) {
    DataStore paper(layout);
    paper.SetTransObject(sqlca);
    paper.Retrieve(number);
    // A layout without nested reports counts its own rows. As soon as a nested report is counted,
    // own drops to 0, because the outer rows are then mere carriers: one row with nested reports
    // of 4 and 2 rows gives 6, not 7.
    long own = paper.RowCount(), inside = 0;
    for (const LayoutObject& object : std::as_const(paper).layout().objects)
        if (object.kind == LayoutObject::Report)
            for (long row = 1; row <= paper.RowCount(); ++row, own = 0)
                inside += paper.nestedReport(row, object.name)->RowCount();
    return int(own + inside);
}
} // namespace

Commands::Command Commands::find(const QString& window, bool readsItself) {
    return {"查找", "按单号、日期和状态查找", window, [=](w_document_list& list) { list.find(window, readsItself); },
            false};
}

Commands::Command Commands::editor(const QString& caption, const QString& window) {
    return {caption, caption, window, [window](w_document_list& list) { OpenWithParm(window, list.item("yw_code")); }};
}

Commands::Run Commands::book(const Booking& booking) {
    // The copy of booking still holds books by reference, so that has to name an object that
    // lasts, such as Books::customers.
    return [booking](w_document_list& list) {
        st_fk fk = payment(booking, list);
        // Without a number nothing would tell that it is paid.
        const QString why = isBlank(fk.yw_code) ? "这张单据没有单号，不能入账。"
                            : booking.refusal   ? booking.refusal(fk.yw_code)
                                                : "";
        if (!why.isEmpty()) {
            // The refusal may itself have changed the document, as refuseCollected does, so the
            // row is read again before the message appears.
            list.rereadCurrent();
            MessageBox("提示", why);
            return;
        }
        const auto item = booking.books.itemOf(fk.yw_code, booking.kind);
        const QString outdated = item ? booking.books.whyOutdated(*item) : "";
        const bool isPaid = item && item->isPaid();
        // An outdated item is reported but can still be paid; a settled one ends here. Where both
        // hold, the message about the outdated item wins.
        if (isPaid || !outdated.isEmpty())
            MessageBox("提示", outdated.isEmpty() ? isPaidOff(booking.books) : outdated);
        if (isPaid)
            return;
        // Without a code column the party is found by owner. An owner that yields no party leaves
        // the code empty.
        if (booking.code.isEmpty()) {
            const auto owner = item ? Party::ofOwner(fk.khmc, fk.cp) : Party::askOwner(fk.khmc, fk.cp);
            fk.khcode = owner.value_or(Party()).code;
        }
        // The party recorded with the item takes precedence over what the list or the owner gave,
        // and the amount becomes what is open instead of the document's total.
        if (item) { // the rest of it
            if (!item->party.code.isEmpty())
                fk.khcode = item->party.code;
            fk.item = item->identity;
            fk.zje = item->open();
        }
        OpenWithParm(item ? booking.later : booking.window, fk);
        list.rereadCurrent();
    };
}

Commands::Run Commands::print(const QString& window, const std::vector<Paper>& papers) {
    // A paper needs at least one layout, and no more than printAlternatives has places for.
    // Captions are used from two layouts on.
    const auto show = [window](w_document_list& list, const Paper& paper) {
        str_print print;
        print.dw_object = paper.layouts.front().first;
        print.retrieve1 = list.item("yw_code");
        print.retrieve5 = paper.kind;
        print.name = paper.name;
        if (paper.layouts.size() > 1)
            for (size_t i = 0; i < paper.layouts.size(); ++i) {
                print.*printAlternatives[i].dw_object = paper.layouts[i].first;
                print.*printAlternatives[i].name = paper.layouts[i].second;
            }
        // Has to be set before the window opens, as it is passed through a global and not in
        // print.
        gi_rowcount = linesOf(print.dw_object.text(), print.retrieve1);
        OpenWithParm(window, print);
    };
    return [papers, show](w_document_list& list) {
        if (papers.size() == 1)
            return show(list, papers.front());
        std::vector<std::pair<QString, std::function<void()>>> entries;
        // The entries refer to list, show and the papers, so they are good only during this call.
        for (const Paper& paper : papers)
            entries.emplace_back(paper.name, [&] { show(list, paper); });
        list.choose(entries);
    };
}

bool Commands::change(w_document_list& list, const QString& table, const QString& column, const String& value,
                      const QString& further) {
    // Table, column and further become part of the statement itself and must come from the code;
    // further starts with its own comma. The last condition compares the stored value with the one
    // in the list, null counting as empty. If the list shows 未结算 and the table already holds
    // 完工未结算, no row matches.
    const Posted changed = post(sqlca, [&](Posting& posting) {
        posting.execute(
            QString("update %1 set %2 = ?%3 where yw_code = ? and isnull(%2, '') = ?").arg(table, column, further),
            {value, list.item("yw_code"), list.item(column).text()});
    });
    if (!changed)
        MessageBox("错误", changed.why);
    return changed.done;
}
