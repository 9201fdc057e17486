/*
 * Keeps account of what the user leaves out of a list, and adds selecting, sorting and picking by
 * mouse. Two records, rows for the filter and reading for the SELECT, each hold the window's own
 * part, the combined text and the user's limit. A record is in force only while the present text
 * equals its combined one, so a filter or SELECT set elsewhere retires it without further ado.
 * limitRows() and limitReading() write the records, showAll() lifts them, standing() and
 * comeBack() save and restore them for a Search, and showNotice() names them on screen.
 */
#include "groundwork/grids/datawin_base.h"

#include "groundwork/dialogs/openanew.h"
#include "groundwork/grids/filternotice.h"
#include "runtime/datawindow/query.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

datawin_base::datawin_base(QWidget* parent, const QString& dataObject, const QRect& place)
    : datawin_apply(parent, dataObject, place) {
    declare("dwnkey", dwnkey);
    rowfocuschanged += [this](long row) { selectOnly(row); };
    clicked += [this](long, long, long row, const DwObject& object) {
        noteColumn(object);
        selectOnly(row);
    };
    rbuttondown += [this](long, long, long, const DwObject& object) { noteColumn(object); };
    doubleclicked += [this](long, long, long row, const DwObject& object) {
        if (sortsByDoubleClick)
            sortByHeading(object);
        const bool isPicked = row > 0 && !isTickable(row, object.name) && rowpicked.isScripted();
        if (isPicked)
            rowpicked();
        return isPicked;
    };
}

void datawin_base::dwinit() { set_edit_protect(isEditProtected()); }

void datawin_base::set_edit_protect(bool protect) { setEditProtected(protect); }

void datawin_base::set_can_be_selected(bool select) {
    selects = select;
    selectOnly(GetRow());
}

void datawin_base::selectOnly(long row) {
    if (!selects || row < 1)
        return;
    // Row 0 stands for all rows: the old selection goes before the new row is marked.
    SelectRow(0, false);
    SelectRow(row, true);
}

bool datawin_base::isTickable(long row, const QString& field) const {
    const LayoutObject* const object = layout().find(field);
    return object && object->edit.kind == EditStyle::CheckBox && isEnterable(row, object->column);
}

void datawin_base::set_sort_by_doubleclick(bool sort) { sortsByDoubleClick = sort; }

void datawin_base::set_red_blue() {
    if (!definition() || !definition()->column("hzcxbj"))
        return;
    // The 0 before ~t is the plain colour; the expression behind it is worked out for each row.
    for (const auto& column : definition()->columns)
        Modify(column.name + ".color='0~tif(hzcxbj <> 0, rgb(255,0,0), 0)'");
}

long datawin_base::how_retrieve() {
    // showAll() relies on the -1 of a refusal to put its old limit back.
    if (hasChanges() && !isYes("提示", "数据已修改但没有保存，重新检索会放弃这些修改。是否继续?"))
        return -1;
    return retrieve(arguments());
}

bool datawin_base::requireRow(const QString& whenEmpty) {
    if (GetRow() > 0)
        return true;
    if (const QString why = RowCount() > 0 ? "请先选择一行。" : whenEmpty; !why.isEmpty())
        MessageBox("提示", why);
    return false;
}

void datawin_base::openLookup() { openAnew("w_lookup", static_cast<DataWindow*>(this), window()); }

// What the user leaves out -------------------------------------------------------------------------------

bool datawin_base::limitRows(const Limit& limit) {
    // Takes the user's previous limit off again, so that a new one replaces it instead of piling
    // up on it. A filter that isn't the combined one counts as the window's own as a whole.
    const QString own = rows.ownOf(filterCriteria());
    QString both = limit.condition;
    if (!own.isEmpty() && !both.isEmpty())
        both = (own.contains(" or ", Qt::CaseInsensitive) ? "(" + own + ")" : own) + " and (" + both + ")";
    // A condition that is refused returns here, before the record changes.
    if (SetFilter(both.isEmpty() ? own : both) != 1)
        return false;
    // The filter is read back rather than taken from both, as isInForce() and ownOf() later
    // compare with what filterCriteria() gives.
    rows = {own, filterCriteria(), limit.condition.isEmpty() ? Limit() : limit, {}};
    // Comes before Filter(), so that rows it may read are filtered as well.
    if (!limit.condition.isEmpty())
        lookInEverything();
    Filter();
    showNotice();
    limited();
    return true;
}

QString datawin_base::limitOfRows() const {
    return rows.isInForce(filterCriteria()) ? rows.limit.condition : QString();
}

void datawin_base::limitReading(const Limit& limit, const Limit& always) {
    // Starts from the window's own SELECT, so limits don't add up. `always` is only noted in the
    // record; showAll() makes it the limit later.
    const QString own = reading.ownOf(select().text()), both = narrowed(own, limit.condition);
    setSelect(both, limit.values);
    reading = {own, both, limit, always};
    showNotice();
}

void datawin_base::showAll() {
    if (limitedList) {
        limitedList->showAll();
        showNotice();
        return void(limited());
    }
    limitRows({});
    // Without a reading limit in force there is no habit either, and lookInEverything() comes down
    // to surveyed().
    if (!reading.isInForce(select().text()))
        return lookInEverything();
    // A copy, since limitReading() overwrites the record and the old limit may be needed again.
    const Limited before = reading;
    limitReading(before.always);
    // When the user would rather keep his unsaved changes, the rows on screen are still the
    // limited ones, and the notice has to go on saying so.
    if (how_retrieve() == -1)
        limitReading(before.limit, before.always);
}

void datawin_base::lookInEverything() {
    if (!isLimitedByHabit())
        return void(surveyed());
    // This drops `always` together with the habit, where showAll() would retain it.
    limitReading({});
    retrieve(arguments());
}

void datawin_base::showLimitsOf(datawin_base& list) {
    limitedList = &list;
    showNotice();
}

void datawin_base::takeLimit(const datawin_base& other) {
    // Only the record is copied and no filter is set, so this fits a grid that shares its rows
    // with the other.
    rows = other.rows;
    showNotice();
}

std::shared_ptr<const datawin_base::Standing> datawin_base::standing() const {
    return std::make_shared<Standing>(arrangement(), select().text(), rows, reading);
}

void datawin_base::comeBack(const Standing& before) {
    rows = before.rows;
    reading = before.reading;
    // The combined SELECT needs the values for its :value_1 and so on again; a different one is
    // set only if it has changed since.
    if (before.select == reading.both)
        setSelect(reading.both, reading.limit.values);
    else if (before.select != select().text())
        setSelect(before.select);
    datawin_apply::comeBack(*before.arrangement);
    // Stands last, because limits() compares the records with the SELECT and filter that are back
    // in place by now.
    showNotice();
}

QString datawin_base::limits() const {
    if (limitedList)
        return limitedList->limits();
    QStringList words;
    if (reading.isInForce(select().text()))
        words << reading.limit.words;
    if (rows.isInForce(filterCriteria()))
        words << rows.limit.words;
    return words.join("，");
}

void datawin_base::askedFor(const std::vector<std::pair<QString, String>>& conditions) {
    QStringList words;
    for (const auto& [label, value] : conditions)
        if (const QString wanted = value.text().trimmed(); !wanted.isEmpty())
            words << label + " " + wanted;
    // Set even when each value was blank: coverage() then says 全部, whereas without any call it
    // says "".
    asked = words.join("，");
}

QString datawin_base::coverage() const {
    QStringList words{asked.value_or(""), limits()};
    words.removeAll("");
    return words.isEmpty() && asked ? "全部" : words.join("，");
}

void datawin_base::showNotice() {
    const QString words = limits();
    if (words == noticed)
        return;
    noticed = words;
    // The QPointer turns null with the delete, and the tests of notice below depend on that.
    delete notice;
    if (!words.isEmpty()) {
        notice = new FilterNotice(this, words, [this] { enter([this] { showAll(); }); });
        if (isForm()) // its lines are where one works
            notice->leaveCursor();
        notice->show();
    }
    // A grid gives up a strip at its bottom, into which placeNotice() puts the line; a form keeps
    // its full height.
    setViewportMargins(0, 0, 0, notice && !isForm() ? FilterNotice::lineHeight : 0);
    placeNotice();
}

bool datawin_base::isForm() const { return layout().style == Layout::Form; }

void datawin_base::placeNotice() {
    if (!notice)
        return;
    constexpr int gap = 12, narrowest = 200; // pixels
    QRect place = viewport()->geometry();
    if (isForm()) { // beside the fields, in line with the last ones
        // With the left edge at 0, the right at 999 and a form 500 pixels wide, the line starts at
        // 512. A form of 900 would leave too little, so it starts at 799 and covers part of the
        // form.
        place.setLeft(std::min(place.left() + Units::pixelsX(layout().width()) + gap, place.right() - narrowest));
        place.setTop(place.bottom() - FilterNotice::lineHeight - 2);
    } else {
        place.moveTop(place.bottom() + 1);
    }
    place.setHeight(FilterNotice::lineHeight);
    notice->setGeometry(place);
}

// The window may have taken another filter or SELECT.
void datawin_base::changed(Change change, long row) {
    datawin_apply::changed(change, row);
    if (change == Change::Object)
        asked.reset(); // for another report
    // Only a change of the words posts anything; showNotice() works them out anew when its turn
    // comes.
    if ((change == Change::Object || change == Change::Order) && noticed != limits())
        Script::post(this, [this] { showNotice(); });
}

void datawin_base::resizeEvent(QResizeEvent* event) {
    datawin_apply::resizeEvent(event);
    placeNotice();
}

// Headings are texts named after their column: cz_t stands above cz.
static QString columnBelow(const DwObject& heading) {
    return heading.band == "header" && heading.name.endsWith("_t") ? heading.name.chopped(2) : QString();
}

void datawin_base::noteColumn(const DwObject& object) {
    // A click that hits neither a field nor a column's heading leaves the last column noted.
    if (const QString clicked = object.band == "detail" ? object.name : columnBelow(object); !clicked.isEmpty())
        clickedLast = clicked;
}

void datawin_base::sortByHeading(const DwObject& heading) {
    const QString column = columnBelow(heading);
    if (column.isEmpty())
        return;
    // Only an exact "cz A" turns into "cz D"; after any other order, also one over several
    // columns, the heading begins with "cz A".
    const bool ascends = Describe("datawindow.table.sort").text().compare(column + " A", Qt::CaseInsensitive) == 0;
    if (SetSort(column + (ascends ? " D" : " A")) == 1)
        Sort();
}

void datawin_base::itemStored(long row, const DwObject& column, const String& data) {
    postmodify_user(row, column, data);
}
