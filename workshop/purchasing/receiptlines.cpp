/*
 * Ties the lines of a receipt to the list of parts in stock. What the user types in a line filters
 * that list and, where it means a single part, fills the line from it; picking from the list fills
 * a line too. A change of sl or dj sets je, and a new dj the sale prices as well. Two fields carry
 * state between events: typedFilter is the filter that typing left and a change of row lifts,
 * renamed the record whose part was just typed, which the next pick may replace.
 */
#include "workshop/purchasing/receiptlines.h"

#include "common/globals.h"
#include "common/partcodes.h"
#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/datawindow/cells.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"
#include "runtime/values/width.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/messagebox.h"
#include "workshop/purchasing/w_pjcx.h"

namespace {
// What a line takes over of a part in stock, and where.
const std::pair<const char*, const char*> partColumns[] = {{"pjbm", "pjbm"}, {"pjmc", "pjmc"}, {"cd", "cd"},
                                                           {"cx", "by_1"},   {"dw", "dw"},     {"pycode", "by_2"}};

// In the order of partColumns, which take() counts on.
std::vector<String> partOf(const DataStore& stock, long row) {
    std::vector<String> part;
    for (const auto& [from, to] : partColumns)
        part.push_back(stock.GetItemString(row, from));
    return part;
}

// A code in either width
String contains(const QString& column, const String& text) {
    const String like = column + " like '%", half = halfWidth(text.text());
    // A code gives two conditions joined by "or", for "A1" in half and in full width, so a caller
    // that adds an "and" must put the result in brackets.
    return column == "pjbm" ? like + Escape(half) + "%' or " + like + Escape(fullWidth(half.text())) + "%'"
                            : like + Escape(text) + "%'";
}

// Parts in stock that have this code or name.
class Stocked : public DataStore {
public:
    Stocked(const QString& column, const String& text) : DataStore("d_kc_list") {
        SetTransObject(sqlca);
        // The text is bound as an argument; what goes into the SQL itself is the column, pjbm or
        // pjmc.
        setSelect(narrowed(select().text(), column + " = :value_1"), {text});
        Retrieve();
    }
};

struct SalePrices {
    Decimal retail, wholesale;
};
// By the band that holds the purchase price, of several the one that begins lowest; none outside all bands.
std::optional<SalePrices> salePrices(const Decimal& price) {
    Decimal retail, wholesale;
    // A band includes its beginning and not its end: with bands 0 to 100 and 100 to 500, a price
    // of 100 belongs to the second, and with lsbl 1.3 it sells for 130. An empty answer means no
    // band or a failed query, which sqlca.SQLCode tells apart.
    if (!sqlca.Select("select lsbl, pflb from BA_qxqp_saleprice_xishu_info where s_je <= ? and e_je > ? order by s_je",
                      {price, price}, retail, wholesale))
        return {};
    return SalePrices{Round(price * retail, 0), Round(price * wholesale, 0)};
}
} // namespace

ReceiptLines::ReceiptLines(u_dw& lines, u_dw& stock) : lines(lines), stock(stock) {
    lines.itemchanged_user +=
        [this](long line, const DwObject& column, const String& data) { return changed(line, column.name, data); };
    lines.postmodify_user += [this](long line, const DwObject& column, const String&) {
        if (column.name == "sl" || column.name == "dj")
            bill(line);
    };
    lines.editchanged += [this](long, const DwObject& column, const String& text) { typing(column.name, text); };
    lines.itemfocuschanged += [this] { filterNames(""); };
    lines.rowfocuschanged += [this] { liftFilter(); };
    stock.rowpicked += [this] { pick(); };
    stock.dwnkey += [this](long key, long) -> long {
        if (key == Keyboard::Enter)
            pick();
        else if (key == Keyboard::Esc)
            this->lines.SetFocus(); // back to the line
        else
            return 0;
        return 1;
    };
}

bool ReceiptLines::hasPart(long line) const {
    return !isBlank(lines.GetItemString(line, "pjbm")) || !isBlank(lines.GetItemString(line, "pjmc"));
}

bool ReceiptLines::haveParts() const {
    long line = lines.RowCount();
    while (line > 0 && !hasPart(line))
        --line;
    return line > 0;
}

// Typing --------------------------------------------------------------------------------------------------

Decimal ReceiptLines::amount(long line, bool asStored, Buffer buffer) const {
    const auto value = [&](const char* column) { return lines.GetItemDecimal(line, column, buffer, asStored); };
    return Round(orZero(value("sl") * value("dj")), 2);
}

Decimal ReceiptLines::due(long line, bool asStored, Buffer buffer) const {
    const Decimal said = lines.GetItemDecimal(line, "je", buffer, asStored);
    // A je of 0 counts as said; the product stands in only where je is null.
    return said.isNull() ? amount(line, asStored, buffer) : said;
}

void ReceiptLines::bill(long line) {
    // Keeps a stored je that differs from the product: for a line saved with 3 at 10 and je 29, sl
    // 4 gives 40, and going back to 3 gives 29 again, not 30.
    const bool isAsStored = !lines.isNewRow(line) && amount(line) == amount(line, true);
    put(lines, line, "je", isAsStored ? lines.GetItemDecimal(line, "je", Buffer::Primary, true) : amount(line));
}

Decimal ReceiptLines::total() const {
    Decimal total;
    for (long line = 1; line <= lines.RowCount(); ++line)
        total += due(line);
    return total;
}

bool ReceiptLines::isOtherTotal() const {
    // Compares line by line and not the sums, so changes of +5 and -5 still count. A deleted line
    // counts unless nothing was due for it.
    long line = lines.RowCount(), gone = lines.DeletedCount();
    while (line > 0 && due(line) == due(line, true))
        --line;
    while (gone > 0 && due(gone, true, Buffer::Delete) == 0)
        --gone;
    return line > 0 || gone > 0;
}

bool ReceiptLines::isTooLarge(const Decimal& amount) {
    static const Decimal most("999999999.99");
    return amount > most || amount < -most;
}

// Runs before the line takes the value: data is the new one, the line still holds the old. 1
// refuses the entry, 0 lets it in.
long ReceiptLines::changed(long line, const QString& column, const String& data) {
    Decimal number;
    if (column == "sl" || column == "dj") {
        const Definition& definition = *lines.definition();
        // Converted as the column will hold it, so the limit is tested on the rounded number; a
        // text that can't be converted counts as 0. Columns are numbered from 1, the vector from
        // 0.
        const auto held = convert(definition.columns[size_t(definition.column(column)) - 1], data); // rounded
        number = held ? orZero(held->toDecimal()) : Decimal(0);
        const Decimal other = orZero(lines.GetItemDecimal(line, column == "sl" ? "dj" : "sl"));
        if (isTooLarge(Round(number * other, 2))) {
            MessageBox("输入错误", tooLarge, Icon::StopSign);
            return 1;
        }
    }
    const String meant = column == "pjbm" ? PartCodes::of(data) : column == "pjmc" ? Trim(data) : data;
    if (meant.text() != data.text())
        lines.SetItem(line, column, meant);
    // A quantity settles the part, so that the next pick goes to another line instead of replacing
    // it.
    if (column == "sl")
        renamed = {};
    else if (column == "dj")
        takePrice(line, number);
    else if (column == "pjmc")
        followName(line, meant);
    else if (column == "pjbm") {
        // The record and not the line number, which changes when lines are inserted or deleted
        // above.
        renamed = lines.record(line);
        takeOnly(line, column, meant);
    } else if (column == "cangwei")
        filterStock(data.isEmpty() ? "" : "qp_kucun_cangwei = '" + Escape(data) + "'");
    else if (column == "by_1") {
        String name = lines.GetItemString(line, "pjmc");
        if (name.text().contains('%'))
            name = gf_delete_percent(name);
        const String model = "cx = '" + Escape(data) + "'";
        // Model X1 and name bolt give (cx = 'X1') and (pjmc like '%bolt%'); without a name the
        // model stands alone.
        filterStock(data.isEmpty()   ? ""
                    : name.isEmpty() ? model
                                     : "(" + model + ") and (" + contains("pjmc", name) + ")");
    }
    return 0;
}

// A price without a band has no sale prices, but for those that the user has typed. When the bands can't be read,
// everything stays.
void ReceiptLines::takePrice(long line, const Decimal& price) {
    std::optional<SalePrices> prices = price == 0 ? SalePrices{0, 0} : salePrices(price);
    if (!prices && sqlca.SQLCode >= 0) {
        // The line still has the former dj here. A sale price equal to what that dj gave was
        // computed and falls to 0; another was typed and stays: where 130 was computed, 130
        // becomes 0 and 135 is kept.
        const SalePrices before = salePrices(lines.GetItemDecimal(line, "dj")).value_or(SalePrices{0, 0});
        const auto typed = [&](const char* column, const Decimal& computed) {
            const Decimal held = orZero(lines.GetItemDecimal(line, column));
            return held == computed ? Decimal(0) : held;
        };
        prices = {typed("lsj", before.retail), typed("pfj", before.wholesale)};
    }
    if (!prices)
        return;
    lines.SetItem(line, "lsj", prices->retail);
    lines.SetItem(line, "pfj", prices->wholesale);
}

// Follows the keystrokes. An emptied name shows the whole stock again, while an emptied pjbm or cd
// leaves the filter.
void ReceiptLines::typing(const QString& column, const String& text) {
    if (column == "pjmc")
        searchName(text);
    else if ((column == "pjbm" || column == "cd") && !text.isEmpty())
        searchStock(contains(column, text));
}

// Chinese is looked for in the names, anything else in their initials.
void ReceiptLines::searchName(const String& text) {
    const bool isPinyin = use_pycode == 1 && std::ranges::all_of(text.text(), [](QChar c) { return c < u'\x80'; });
    const auto search = [&](const QString& name, const QString& initials) -> String {
        return text.isEmpty() ? "" : isPinyin ? contains(initials, Upper(text)) : contains(name, text);
    };
    // Not while the list is pressed, or its rows would move under the click.
    if (use_pycode == 1 && !lines.isListPressed())
        filterNames(search("name", "code"));
    searchStock(search("pjmc", "pycode"));
}

// The entry that the list stands on, when it is what the user has been typing.
void ReceiptLines::takeName() {
    if (lines.GetColumnName() != "pjmc" || !lines.isEditing() || names().GetRow() < 1)
        return;
    const String name = names().GetItemString(names().GetRow(), "name");
    const String code = names().GetItemString(names().GetRow(), "code");
    const QString typed = lines.GetText().text();
    // The list may stand on an entry that has nothing to do with the typed text; taking it would
    // replace what the user wrote.
    if (typed.isEmpty() ||
        !(name.text().contains(typed, Qt::CaseInsensitive) || code.text().contains(typed, Qt::CaseInsensitive)))
        return;
    lines.SetItem(lines.GetRow(), "pjmc", name);
    followName(lines.GetRow(), name);
}

// A name from the list brings its initials, and the stock shows which parts have it. What the line took over of another
// part goes; a code that the stock doesn't know was typed for a new one.
void ReceiptLines::followName(long line, const String& name) {
    renamed = lines.record(line);
    const String code = lines.GetItemString(line, "pjbm");
    const Stocked present("pjbm", code);
    const bool isNewPart = !isBlank(code) && present.RowCount() == 0;
    const bool isTaken = !isNewPart && takeOnly(line, "pjmc", name);
    // The code belongs to a part in stock that doesn't bear this name, so what came from that part
    // is cleared.
    if (!isTaken && !isBlank(code) && present.RowCount() > 0 && findRow(present, "pjmc", name) == 0)
        giveUp(line, present);
    const QString isNamed = "name = '" + Escape(name).text() + "'";
    // From the current entry on, since equal names may have different initials and the user stands
    // on one of them.
    const long entry = names().Find(isNamed, std::max(1L, names().GetRow()), names().RowCount());
    if (!isTaken)
        lines.SetItem(line, "by_2", names().GetItemString(entry, "code"));
    if (entry > 0)
        filterStock("pjmc = '" + Escape(name) + "'");
}

// The part in stock that has this name or code, in however many warehouses, unless several have it.
bool ReceiptLines::takeOnly(long line, const QString& column, const String& text) {
    if (isBlank(text))
        return false;
    const Stocked parts(column, text);
    const auto code = [&](long row) { return parts.GetItemString(row, "pjbm").text().toLower(); };
    // Equal ends therefore mean one part: A1, A1, A1 from three warehouses is taken, A1, A2 is
    // not.
    if (parts.RowCount() < 1 || code(1) != code(parts.RowCount())) // they stand in its order
        return false;
    take(line, partOf(parts, 1));
    return true;
}

void ReceiptLines::take(long line, const Part& part) {
    for (size_t i = 0; i < part.size(); ++i)
        lines.SetItem(line, partColumns[i].second, part[i]);
}

// Clears a field only if it still holds a value of that part, so what the user has typed over it
// stays; the name is the new one and is left out.
void ReceiptLines::giveUp(long line, const DataStore& part) {
    for (const auto& [from, to] : partColumns)
        if (QString(to) != "pjmc" && findRow(part, from, lines.GetItemString(line, to)) > 0)
            lines.SetItem(line, to, Null);
}

// Stock ---------------------------------------------------------------------------------------------------

void ReceiptLines::filterNames(const String& expression) {
    // Filtering again would throw the list back to its first row.
    if (names().filterCriteria() == expression.text())
        return;
    names().SetFilter(expression);
    names().Filter();
    names().SetRow(1); // the shortest
}

void ReceiptLines::filterStock(const String& expression) {
    stock.SetFilter(expression);
    stock.Filter();
    // Read back from the stock, so that liftFilter() compares the same form of the expression.
    typedFilter = stock.filterCriteria();
}

void ReceiptLines::searchStock(const String& expression) {
    if (!stock.isPressed())
        filterStock(expression);
}

void ReceiptLines::liftFilter() {
    renamed = {};
    if (!typedFilter.isEmpty() && typedFilter.text() == stock.filterCriteria()) // nothing else was looked for since
        filterStock("");
}

void ReceiptLines::showStock(const st_pjcx& wanted) {
    const std::pair<const char*, String> criteria[] = {{"pjbm", wanted.pjbm}, {"cx", wanted.cx},
                                                       {"pjmc", wanted.pjmc}, {"cd", wanted.zdy},
                                                       {"ck", wanted.ck},     {"pycode", wanted.pycode}};
    String expression;
    for (const auto& [column, text] : criteria)
        if (!text.isEmpty())
            expression += "(" + contains(column, text) + ") and ";
    // The closing condition follows the last "and" and keeps the filter valid without criteria; cx
    // X1 alone gives (cx like '%X1%') and (1 = 1).
    filterStock(expression + "(1 = 1)");
    typedFilter = ""; // this one stays
}

void ReceiptLines::pick() {
    if (stock.GetRow() < 1)
        return;
    const Part part = partOf(stock, stock.GetRow()); // what happens now may filter the stock
    if (lines.GetRow() < 1 || lines.isEditProtected())
        return Beep(5);
    // A name or code still being typed was a search for this part, so it isn't accepted but marks
    // the line to be filled. Anything else, such as a quantity, must be accepted first, or the
    // pick ends.
    if (lines.isEditing() && (lines.GetColumnName() == "pjmc" || lines.GetColumnName() == "pjbm"))
        renamed = lines.record(lines.GetRow());
    else if (!acceptTyped(lines))
        return;
    const long line = lineForPicked();
    take(line, part);
    renamed = {};
    // startRow() can raise rowfocuschanged, and liftFilter() would then lift the filter; with
    // typedFilter empty it doesn't.
    const String filter = std::exchange(typedFilter, ""); // there may be more to pick
    lines.startRow(line);
    typedFilter = filter;
    if (line == lines.RowCount())
        lines.InsertRow(0); // for the next part
    lines.SetColumn("sl");
    lines.SetFocus();
}

// The current one, unless it is complete and nothing else was looked for in it. One without a code is filled only where
// the cursor waits for that, as after a refused save: its part may be a new one.
long ReceiptLines::lineForPicked() {
    const auto hasQuantity = [&](long line) { return orZero(lines.GetItemDecimal(line, "sl")) != 0; };
    const long line = lines.GetRow(), last = lines.RowCount();
    const bool awaitsCode = lines.GetColumnName() == "pjbm" && isBlank(lines.GetItemString(line, "pjbm"));
    if (!hasPart(line) || !hasQuantity(line) || awaitsCode || lines.rowOf(renamed) == line)
        return line;
    return hasPart(last) || hasQuantity(last) ? lines.InsertRow(0) : last;
}
