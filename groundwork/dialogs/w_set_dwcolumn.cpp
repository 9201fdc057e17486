/*
 * Lets the user choose which columns of a grid show and in which order. open() lists the columns
 * in their present order, move() swaps rows of that list, and nothing reaches the grid before
 * apply(). That goes through the list from top to bottom, shows or hides what has changed, and
 * sets the columns side by side. For a form it changes just what is visible, and the fields keep
 * their places.
 */
#include "groundwork/dialogs/w_set_dwcolumn.h"

#include "groundwork/grids/fields.h"

#include <algorithm>

static WindowClass<w_set_dwcolumn> w_set_dwcolumn_("w_set_dwcolumn");

namespace {
// The columns of a grid as they stand, hidden ones before the next that shows; a value that never has a field is
// none of them. The fields of a form, line by line.
std::vector<const LayoutObject*> columnsOf(const DataWindow& grid) {
    std::vector<const LayoutObject*> columns;
    for (const LayoutObject& object : grid.layout().objects)
        if (object.band == Band::Detail &&
            (object.kind == LayoutObject::Column || object.kind == LayoutObject::Compute) &&
            (object.isShown() || grid.layout().find(object.name + "_t")))
            columns.push_back(&object);
    const bool isForm = grid.layout().style == Layout::Form;
    // In a grid y counts as 0, so x decides. At the same x false sorts before true, which puts a
    // hidden column before the shown one that place() has set on the same spot.
    std::ranges::stable_sort(columns, {}, [isForm](const LayoutObject* object) {
        return std::tuple(isForm ? object->place.y() : 0, object->place.x(), object->isShown());
    });
    return columns;
}

void showField(Layout& layout, LayoutObject& field, bool isShown) {
    field.visible = {isShown ? "1" : "0", {}};
    if (LayoutObject* const label = layout.find(field.name + "_t"))
        label->visible = field.visible;
}

// Otherwise the total of a hidden column would stand on that of the next one.
void showColumn(Layout& layout, LayoutObject& column, bool isShown) {
    // What follows a column, such as its total, is linked by `follows` and takes over its
    // visibility.
    layout.setColumnShown(column, isShown);
    for (LayoutObject& object : layout.objects)
        if (object.follows.compare(column.name, Qt::CaseInsensitive) == 0)
            object.visible = column.visible;
}

// Side by side; headings and totals go along with their columns.
void place(Layout& layout, const std::vector<LayoutObject*>& columns, int left) {
    // A hidden column is moved too but takes no room, so it shares its x with the next one. From a
    // left of 10, widths of 300, 200 (hidden) and 400 give x of 10, 310 and 310. columnsOf()
    // relies on this to find the same order again.
    for (const LayoutObject* const column : columns) {
        // Worked out before the inner loop, which changes the place of the column itself.
        const int moved = left - column->place.x();
        for (LayoutObject& object : layout.objects)
            if (&object == column || object.follows.compare(column->name, Qt::CaseInsensitive) == 0)
                object.place.translate(moved, 0);
        if (column->isShown())
            left += column->place.width();
    }
}
} // namespace

w_set_dwcolumn::w_set_dwcolumn() {
    Title("设置列");
    Resize(1470, 1400);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_up.clicked += [this] { move(-1); };
    cb_down.clicked += [this] { move(1); };
    cb_ok.clicked += [this] { apply(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

void w_set_dwcolumn::open() {
    w_response::open();
    grid = &existing(Message.parm<DataWindow*>());
    for (const LayoutObject* const column : columnsOf(*grid)) {
        const long row = dw_1.InsertRow(0);
        dw_1.SetItem(row, "name", column->name);
        dw_1.SetItem(row, "heading", Field::headingOf(*grid, column->name));
        dw_1.SetItem(row, "shown", column->isShown() ? 1 : 0);
    }
    dw_1.SetRow(1);
    if (grid->layout().style == Layout::Form) { // its fields stay where they are
        cb_up.Visible(false);
        cb_down.Visible(false);
    }
}

// Swaps the current row with the one `rows` away, value by value, and lets the selection go along.
// AcceptText() comes before the swap so that a pending entry moves with its row. A value that
// open() adds to the rows has to be named here as well, or it stays behind.
void w_set_dwcolumn::move(long rows) {
    const long from = dw_1.GetRow();
    const long to = from + rows;
    if (dw_1.AcceptText() != 1 || from < 1 || to < 1 || to > dw_1.RowCount())
        return;
    for (const char* column : {"name", "heading", "shown"}) {
        const Any moved = dw_1.at(from, column);
        dw_1.set(from, column, dw_1.at(to, column));
        dw_1.set(to, column, moved);
    }
    dw_1.SetRow(to);
}

void w_set_dwcolumn::apply() {
    if (dw_1.AcceptText() != 1)
        return;
    if (dw_1.Find("shown = 1", 1, dw_1.RowCount()) < 1) {
        MessageBox("提示", "至少要显示一列。");
        return;
    }
    // The check above has found a row, so there is a first column. Its x is taken before anything
    // moves and becomes the left edge of the new order.
    const int left = columnsOf(*grid).front()->place.x();
    Layout& layout = grid->changeLayout();
    const bool isForm = layout.style == Layout::Form;
    // These point into layout.objects, so no object may be added or removed until place() is done.
    std::vector<LayoutObject*> columns;
    for (long row = 1; row <= dw_1.RowCount(); ++row) {
        LayoutObject& column = *layout.find(dw_1.GetItemString(row, "name").text());
        const bool isShown(dw_1.GetItemNumber(row, "shown") == 1);
        columns.push_back(&column);
        // A column whose state is unchanged isn't touched and keeps what its `visible` holds.
        if (isShown != column.isShown())
            (isForm ? showField : showColumn)(layout, column, isShown);
    }
    if (!isForm)
        place(layout, columns, left);
    Close(*this);
}
