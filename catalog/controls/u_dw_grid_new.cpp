/*
 * Gives a grid its selection styles, key handling, checked saving and ties to detail grids, mostly
 * through handlers that the constructor attaches to its events. It starts read-only until
 * ue_modify. Two optional helpers, inv_linkage and inv_dddwlinkage, exist only while switched on,
 * so they are tested before use. holdsRow stands in front of inserting, deleting, filtering and
 * reading, and isKept and wouldLoseMasters protect new details from losing their master row.
 */
#include "catalog/controls/u_dw_grid_new.h"

#include "groundwork/documents/offersaving.h"
#include "runtime/window/filedialog.h"
#include "runtime/window/hooks.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/window.h"

#include <QDesktopServices>
#include <QGuiApplication>
#include <QScopedValueRollback>
#include <QUrl>

u_dw_grid_new::u_dw_grid_new(QWidget* parent, const QString& dataObject, const QRect& place)
    : datawin_base(parent, "", place) {
    declare("ue_keyenter", ue_keyenter);
    declare("ue_keydown", ue_keydown);
    declare("ue_lbuttondown", ue_lbuttondown);
    declare("ue_lbuttonup", ue_lbuttonup);
    declare("ue_mousemove", ue_mousemove);
    clicked += [this](long, long, long row, const DwObject&) { return click(row); };
    doubleclicked += [this](long, long, long row, const DwObject& object) { return doubleClick(row, object); };
    // A true answer becomes 1, which keeps the focus on the current row.
    rowfocuschanging += [this](long, long) { return holdsRow(); };
    rowfocuschanged += [this](long row) {
        if (inv_linkage)
            inv_linkage->ue_rowfocuschanged(row);
        if (inv_dddwlinkage)
            inv_dddwlinkage->ue_rowfocuschanged(row);
        ue_microhelp();
        // While click() scrolls, it sets isChoosing and does the selecting itself; otherwise a
        // multiple selection would shrink to the current row here.
        if (!isChoosing)
            selectOnly(GetRow());
    };
    retrieveend += [this] { ue_microhelp(); };
    getfocus += [this] { ue_microhelp(); };
    itemchanged += [this](long row, const DwObject& column, const String& data) {
        if (inv_dddwlinkage)
            inv_dddwlinkage->ue_itemchanged(row, column, data);
    };
    itemerror += [this](long, const DwObject& column, const String& data) {
        if (column.type != "column")
            return 0;
        ue_itemerrormsg("数据项：" + iuo_dwsvr.uf_get_headerlabel(*this, column.name) +
                        (data.isEmpty() ? " 不能为空！" : " 输入错误!") + advice(column.name, data.text()));
        // The message has just been shown, so 1 rejects the value without the standard one.
        return 1;
    };
    scrollvertical += [this] { return ib_keystatus; };
    keydown += [this](long code, long flags) { return key(code, flags); };
    // Enter is passed on as a Tab and goes no further itself.
    keyenter += [this] {
        Send(Handle(*this), 256, Keyboard::Tab);
        return 1;
    };
    // Adapts the event's arguments: the pressed buttons aren't among them and are asked from Qt,
    // while row and object are dropped.
    const auto raise = [](Event<long, long, long>& event) {
        return [&event](long x, long y, long, const DwObject&) { event(QGuiApplication::mouseButtons(), x, y); };
    };
    lbuttondown += raise(ue_lbuttondown);
    lbuttonup += raise(ue_lbuttonup);
    mousemove += raise(ue_mousemove);
    // Pressing the button only arms the drag, and only with ib_drag set. The first move starts it
    // and disarms it at once, so further moves don't start another.
    ue_lbuttondown += [this] { ib_lbtdown = ib_drag; };
    ue_lbuttonup += [this] { ib_lbtdown = false; };
    ue_mousemove += [this] {
        if (std::exchange(ib_lbtdown, false)) // the drop ends without a button-up
            Drag();
    };
    // Comes last, when the handlers are attached; the base class was built with an empty name. The
    // class is named because a constructor doesn't reach overrides of derived classes.
    u_dw_grid_new::setDataObject(dataObject);
}

void u_dw_grid_new::setDataObject(const QString& name) {
    datawin_base::setDataObject(name);
    // The connection, the colours and the read-only state belong to the data object, so they are
    // set again after each change of it.
    SetTransObject(sqlca);
    ue_constructor_after();
    Modify("datawindow.readonly=yes");
}

void u_dw_grid_new::ue_constructor_after() {
    if (ib_style)
        uf_setdwshowstyle();
}

void u_dw_grid_new::uf_setdwshowstyle() {
    setRowColors(QColor(255, 251, 240), QColor(206, 227, 237));
    QStringList columns;
    iuo_dwsvr.uf_get_objects(*this, columns, "column", "*");
    // Only columns that are shown and can be entered get the colour rule: black by default, red
    // while their row is modified.
    for (const QString& column : columns)
        if (Describe(column + ".visible").text() != "0" && Describe(column + ".tabsequence").text() != "0")
            Modify(column + ".color='0~tif(isrowmodified(), rgb(192,0,0), 0)'");
}

// Options ----------------------------------------------------------------------------------------------

int u_dw_grid_new::uf_setlinkage(Boolean on) {
    if (on.isNull())
        return -1;
    // Nothing to switch gives 0, a real change 1 and null -1. Keeping the existing helper matters,
    // since a new one would start without its state.
    if (bool(on) == bool(inv_linkage))
        return 0;
    inv_linkage = on ? std::make_unique<u_ncs_dwsrv_linkage>(*this) : nullptr;
    return 1;
}

int u_dw_grid_new::uf_setdddwlinkage(Boolean on) {
    if (on.isNull())
        return -1;
    if (bool(on) == bool(inv_dddwlinkage))
        return 0;
    inv_dddwlinkage = on ? std::make_unique<u_ncs_dddwlinkage>() : nullptr;
    if (on)
        inv_dddwlinkage->uf_setrequestor(*this);
    return 1;
}

void u_dw_grid_new::uf_setenterstatus(bool enter, bool insertAtEnd) {
    ib_enter = enter;
    ib_enterlastinsert = insertAtEnd;
}

int u_dw_grid_new::uf_getparentwindow(Window*& parent) const {
    parent = window();
    return parent ? 1 : -1;
}

void u_dw_grid_new::ue_microhelp() {
    if (iuo_microhelp)
        iuo_microhelp->uf_setrowcount(RowCount(), GetRow());
}

// Rows -------------------------------------------------------------------------------------------------

void u_dw_grid_new::ue_modify() { Modify("datawindow.readonly=no"); }

int u_dw_grid_new::ue_insert(long row) {
    if (holdsRow())
        return -1;
    // Row 0 appends at the end, and negative numbers are treated the same.
    const long fresh = InsertRow(std::max(row, 0L));
    if (fresh < 1)
        return -1;
    // Without its master's key it would belong to nobody.
    if (inv_linkage && !inv_linkage->uf_isroot() && inv_linkage->ue_insertrow(fresh) != 1) {
        // The row was already inserted when the linkage refused it, so it has to be taken out
        // again.
        DeleteRow(fresh);
        return -1;
    }
    ScrollToRow(fresh);
    ue_afterinsert(fresh);
    return 1;
}

int u_dw_grid_new::ue_afterinsert(long) {
    SetFocus();
    return 0;
}

int u_dw_grid_new::ue_delete(long row) {
    // Row 0 means the current row, which isKept needs as a real number. The tests run from left to
    // right, so DeleteRow is reached only after the others have agreed.
    if (holdsRow() || isKept(row == 0 ? GetRow() : row) || ue_deletebefore(row) != 1 || DeleteRow(row) != 1)
        return -1;
    if (inv_linkage)
        inv_linkage->ue_deleterow(0);
    ue_microhelp();
    if (GetRow() > 0)
        SetFocus();
    return 1;
}

int u_dw_grid_new::ue_retrieve() { return inv_linkage && !inv_linkage->uf_isroot() ? 0 : int(Retrieve()); }

bool u_dw_grid_new::isKept(long row, const QString& column) const {
    // Tells the user itself, so a caller only has to give up. Rows below 1 and grids without
    // linkage are never kept.
    const bool isKept = inv_linkage && row > 0 && inv_linkage->hasNewDetails(row, column);
    if (isKept)
        MessageBox("提示", "这条记录下有未保存的新明细，请先保存或删除这些明细。");
    return isKept;
}

long u_dw_grid_new::itemChanging(long row, const DwObject& column, const String& data) {
    return isKept(row, column.name) ? 1 : datawin_base::itemChanging(row, column, data);
}

// New details would go on naming a row that was never stored, or not with this key.
bool u_dw_grid_new::wouldLoseMasters() const {
    // Without a linkage the loop ends before its first row and the answer is false. Stored rows
    // without changes are passed over, because their details name a key that exists.
    for (long row = 1; inv_linkage && row <= RowCount(); ++row)
        if (GetItemStatus(row, 0) != NotModified && inv_linkage->hasNewDetails(row))
            return true;
    return false;
}

// Where no row is left, no event says so.
long u_dw_grid_new::retrieve(const std::vector<Any>& arguments) {
    // Stops before the base class replaces the rows; -1 is also what a failed read would give.
    if (holdsRow() || wouldLoseMasters()) {
        MessageBox("提示", "明细有未保存的修改，请先保存。");
        return -1;
    }
    const long rows = datawin_base::retrieve(arguments);
    if (GetRow() == 0)
        ue_rowchanged();
    return rows;
}

void u_dw_grid_new::ue_rowchanged() {
    if (inv_linkage)
        inv_linkage->ue_rowfocuschanged(GetRow());
}

// Saving -----------------------------------------------------------------------------------------------

int u_dw_grid_new::ue_save() { return std::min(ue_update(true, true), 0); }

// Answers 1 or -1, which ue_save turns into 0 or -1. The typed text is accepted before the check
// for required fields, so that the check sees it.
int u_dw_grid_new::ue_update(bool accept, bool resetFlags) {
    if ((accept && !acceptTyped(*this)) || ue_update_before() == -1)
        return -1;
    QString why;
    {
        // While failure points to why, showError collects the text instead of showing it. The
        // inner block ends before the messages, so that failure has its old value again when they
        // appear.
        const QScopedValueRollback saving(failure, &why);
        if (commitChanges(false, resetFlags))
            return 1;
    }
    if (!why.isEmpty())
        iuo_dwsvr.uf_db_error(sqlca, why);
    if (ib_messagebox)
        MessageBox("错误", "数据库保存错误！");
    return -1;
}

void u_dw_grid_new::showError(const QString& caption, const QString& text) {
    if (failure)
        *failure = text;
    else
        datawin_base::showError(caption, text);
}

int u_dw_grid_new::ue_update_before() {
    // Filtered rows are checked too. Their number counts within the filter buffer and can't be
    // scrolled to, so the message says the row isn't shown and the cursor stays.
    for (const Buffer buffer : {Buffer::Primary, Buffer::Filter}) {
        long row = 1;
        int column = 1;
        QString name;
        // Row 0 means that no required field is empty in this buffer.
        if (FindRequired(buffer, row, column, name, false) != 1 || row == 0)
            continue;
        const bool isShown = buffer == Buffer::Primary;
        MessageBox("错误", (isShown ? "第" : "未显示的第") + String(row) + "条记录的" +
                               iuo_dwsvr.uf_get_headerlabel(*this, name) + "不允许为空！");
        if (isShown) {
            ScrollToRow(row);
            SetColumn(name);
            SetFocus();
        }
        return -1;
    }
    return 1;
}

void u_dw_grid_new::ue_itemerrormsg(const String& message) { MessageBox("错误", message); }

// Output and search ------------------------------------------------------------------------------------

void u_dw_grid_new::ue_print() {
    if (AcceptText() != 1)
        return;
    SetPointer(Qt::WaitCursor);
    Print();
}

void u_dw_grid_new::ue_saveashtml() {
    String path, name;
    // The tests run in order, so no file dialog appears while the typed text is invalid, and a
    // cancelled dialog writes nothing.
    if (!definition() || AcceptText() != 1 ||
        GetFileSaveName("Select File", path, name, "htm;", "HTML Files (*.htm),*.html,*.htm") != 1 ||
        SaveAs(path, "html", true) != 1)
        return;
    const QUrl page = QUrl::fromLocalFile(path.text());
    if (Hooks::openFile)
        Hooks::openFile(page.toString());
    else if (!QDesktopServices::openUrl(page))
        MessageBox("Error", "Error running browser.");
}

int u_dw_grid_new::ue_import() {
    const long rows = ImportFile(Null);
    ue_microhelp();
    return int(rows);
}

void u_dw_grid_new::ue_filter() {
    if (holdsRow())
        return;
    OpenWithParm("w_filter", static_cast<DataWindow*>(this), window());
    if (inv_linkage)
        inv_linkage->keepFilter();
    // Another record may be current after the filter, so the details are told outright instead of
    // relying on a focus event.
    ue_rowchanged();
    ue_microhelp();
}

// Selection and mouse ----------------------------------------------------------------------------------

void u_dw_grid_new::selectOnly(long row) {
    // Row 0 stands for all rows: the selection is cleared before the one row is marked.
    SelectRow(0, false);
    SelectRow(row, true);
}

int u_dw_grid_new::uf_setrowselectstyle(const String& style) {
    // An unknown style is refused with -1 and the old one stays; the comparison is case-sensitive.
    if (!QStringList({"none", "multi", "radio", "single"}).contains(style.text()))
        return -1;
    is_selectstyle = style;
    return 1;
}

int u_dw_grid_new::uf_shift_highlight(long clicked) {
    // With Control held as well, the new range is added to what was selected.
    if (!KeyDown(Keyboard::Control))
        SelectRow(0, false);
    // The range runs either way: after a click on row 7, Shift and a click on 4 select 4 to 7.
    // Without an earlier click it is just the clicked row. The starting row isn't moved, so the
    // next Shift click counts from 7 again.
    const auto [first, last] = std::minmax(il_lastclickedrow > 0 ? il_lastclickedrow : clicked, clicked);
    for (long row = first; row <= last; ++row)
        SelectRow(row, true);
    return 1;
}

long u_dw_grid_new::click(long row) {
    if (row < 1)
        return 0;
    if (isLocked(row))
        return 1;
    const QString style = is_selectstyle.text();
    {
        // For the style none the flag stays false, and a change of row selects through
        // rowfocuschanged alone.
        const QScopedValueRollback choosing(isChoosing, style != "none");
        // If the grid refuses to leave its row, the selection must not move either.
        if (ScrollToRow(row) != 1)
            return 1;
    }
    if (style == "multi" && KeyDown(Keyboard::Shift)) {
        uf_shift_highlight(row);
    } else if (style == "multi" && KeyDown(Keyboard::Control)) {
        // Control toggles one row and makes it the start of the next Shift range, even when it is
        // switched off.
        il_lastclickedrow = row;
        SelectRow(row, !IsSelected(row));
    } else if (style == "single" && IsSelected(row)) {
        // In the style single a second click clears the row, while radio falls through to the last
        // branch and keeps it selected.
        SelectRow(row, false);
    } else if (style != "none") {
        il_lastclickedrow = row;
        selectOnly(row);
    }
    return 0;
}

long u_dw_grid_new::doubleClick(long row, const DwObject& object) {
    if (isLocked(row))
        return 1;
    // Row numbers below 1 come from outside the rows, such as a heading, so the double click sorts
    // there.
    if (row < 1) {
        sortByHeading(object);
        if (!holdsRow())
            ue_rowchanged(); // the current row has another number now
        ue_microhelp();
    } else if (ScrollToRow(row) != 1) {
        return 1;
    } else if (ib_selectcode) {
        iuo_dwsvr.uf_selectcode(this, object, row);
    }
    return 0;
}

// Keys -------------------------------------------------------------------------------------------------

// Of those that the user can enter; 30000 and more stand outside the order.
QString u_dw_grid_new::edgeColumn(bool last) const {
    QString found;
    // 0 means nothing found yet. With tab orders 10, 30, 20 and 30000, the last column is the one
    // with 30 and the first the one with 10.
    int best = 0;
    for (const LayoutObject& object : layout().objects) {
        const bool counts = object.kind == LayoutObject::Column && object.tab > 0 && object.tab < 30000;
        if (counts && (best == 0 || (last ? object.tab > best : object.tab < best))) {
            best = object.tab;
            found = object.name;
        }
    }
    return found;
}

String u_dw_grid_new::uf_getlastcolumnname() const { return edgeColumn(true); }

// While the row is locked, no key leaves it.
long u_dw_grid_new::key(long code, long flags) const {
    if (!ib_keystatus)
        return 0;
    switch (code) {
    case Keyboard::PageUp:
    case Keyboard::PageDown:
    case Keyboard::Up:
    case Keyboard::Down:
        return 1;
    case Keyboard::Home:
    case Keyboard::End:
        // Flag 2 is Control. Without it, Home and End move within the field and stay allowed.
        return (flags & 2) != 0;
    case Keyboard::Tab:
        // Flag 1 is Shift. Tab would leave the row from the last column, Shift and Tab from the
        // first; only there is the key swallowed.
        return GetColumnName() == edgeColumn(!(flags & 1));
    default:
        return 0;
    }
}

void u_dw_grid_new::ue_firstpage() {
    SetRedraw(false);
    // Each call scrolls one page and answers the top row; 1 ends the loop, and so does a negative
    // answer for an error.
    while (ScrollPriorPage() > 1) {
    }
    SetRedraw(true);
}

void u_dw_grid_new::ue_lastpage() {
    SetRedraw(false);
    // The end is reached when the top row stops changing: answers of 11, 16 and 16 end the loop at
    // the third. Redrawing is off so that the pages in between don't flicker past.
    for (long top = 0, next = ScrollNextPage(); next > 0 && next != top; next = ScrollNextPage())
        top = next;
    SetRedraw(true);
}
