#include "groundwork/grids/datawin_base.h"

#include "groundwork/grids/filternotice.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

datawin_base::datawin_base(QWidget* parent, const QString& dataObject, const QRect& place)
    : datawin_apply(parent, dataObject, place) {
    rowfocuschanged += [this](long row) { selectOnly(row); };
    clicked += [this](long, long, long row, const DwObject&) { selectOnly(row); };
    doubleclicked += [this](long, long, long, const DwObject& object) {
        if (sortsByDoubleClick)
            sortByHeading(object);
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
    SelectRow(0, false);
    SelectRow(row, true);
}

void datawin_base::set_sort_by_doubleclick(bool sort) { sortsByDoubleClick = sort; }

void datawin_base::set_red_blue() {
    if (!definition() || !definition()->column("hzcxbj"))
        return;
    for (const auto& column : definition()->columns)
        Modify(column.name + ".color='0~tif(hzcxbj <> 0, rgb(255,0,0), 0)'");
}

long datawin_base::how_retrieve() {
    if (hasChanges() && MessageBox("提示", "数据已修改但没有保存，重新检索会放弃这些修改。是否继续?", Icon::Question,
                                   Buttons::YesNo, 2) != 1)
        return -1;
    return retrieve(arguments());
}

void datawin_base::openLookup() {
    if (Window* const open = openWindow("w_lookup"))
        Close(*open);
    OpenWithParm("w_lookup", static_cast<DataWindow*>(this), window());
}

QString datawin_base::restriction() const {
    return Describe("datawindow.table.filter").text() + '\n' + select().text();
}

void datawin_base::tellFiltered(const String& conditions, const std::function<void()>& showAll) {
    delete notice;
    noticed = restriction();
    if (!conditions.isEmpty()) {
        notice = new FilterNotice(this, conditions.text(), [this, showAll] { enter(showAll); });
        notice->show();
    }
    setViewportMargins(0, 0, 0, notice ? FilterNotice::lineHeight : 0);
}

void datawin_base::changed(Change change, long row) {
    datawin_apply::changed(change, row);
    if (notice && (change == Change::Object || change == Change::Order) && noticed != restriction())
        Script::post(this, [this] {
            if (noticed != restriction())
                tellFiltered("", {});
        });
}

void datawin_base::resizeEvent(QResizeEvent* event) {
    datawin_apply::resizeEvent(event);
    if (notice)
        notice->setGeometry(viewport()->x(), viewport()->geometry().bottom() + 1, viewport()->width(),
                            FilterNotice::lineHeight);
}

// Headings are texts named after their column: cz_t stands above cz.
void datawin_base::sortByHeading(const DwObject& heading) {
    if (heading.band != "header" || !heading.name.endsWith("_t"))
        return;
    const QString column = heading.name.chopped(2);
    const bool ascends = Describe("datawindow.table.sort").text().compare(column + " A", Qt::CaseInsensitive) == 0;
    if (SetSort(column + (ascends ? " D" : " A")) == 1)
        Sort();
}

void datawin_base::itemStored(long row, const DwObject& column, const String& data) {
    postmodify_user(row, column, data);
}
