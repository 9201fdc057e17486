/*
 * Looks in a grid for what is typed, in one chosen column, and makes the row it finds current.
 * ue_preopen takes the grid from Message and fills ddlb_1 and is_objs in the same order, so that
 * the chosen entry leads condition() to its layout object. ue_findnext searches with that
 * condition. The window closes itself when the grid is destroyed or another sheet comes to the
 * front.
 */
#include "catalog/controls/w_lookup.h"

#include "groundwork/finders/search.h"
#include "groundwork/grids/fields.h"
#include "runtime/values/functions.h"

#include <QMdiArea>
#include <QMdiSubWindow>

static WindowClass<w_lookup> w_lookup_("w_lookup");

namespace {
// What the list leaves out by habit can be found, too.
datawin_base* limitedList(DataWindow* dw) {
    // Null for a control of another type, too, not just for a list without such a limit.
    auto* const list = dynamic_cast<datawin_base*>(dw);
    return list && list->isLimitedByHabit() ? list : nullptr;
}
} // namespace

w_lookup::w_lookup() {
    setKind(Popup);
    Title("查找表格");
    Resize(1255, 740);
    rb_all.Checked(true);
    cb_1.Default(true);
    cb_3.Cancel(true);
    ddlb_1.selectionchanged += [this] { sle_1.SetFocus(); };
    cb_1.clicked += [this] { ue_findnext(); };
    cb_3.clicked += [this] { Close(*this); };
}

long w_lookup::ue_preopen(long wparam, long lparam) {
    w_public_respone::ue_preopen(wparam, lparam);
    idw_parm = &existing(Message.parm<DataWindow*>());
    // An empty list that is limited may still be searched, since ue_findnext lifts the limit
    // before it looks.
    if (idw_parm->RowCount() < 1 && !limitedList(idw_parm)) {
        MessageBox("信息提示", "表格无数据，不能执行查找功能！");
        Close(*this);
        return -1;
    }
    connect(idw_parm, &QObject::destroyed, this, [this] { Close(*this); });
    for (QWidget* around = idw_parm; around; around = around->parentWidget())
        if (auto* const sheets = qobject_cast<QMdiArea*>(around))
            connect(sheets, &QMdiArea::subWindowActivated, this, [this](const QMdiSubWindow* sheet) {
                // Qt passes null when no sheet is active; that alone doesn't end the search.
                if (sheet && !sheet->isAncestorOf(idw_parm)) // another tab
                    Close(*this);
            });
    const Layout& layout = std::as_const(*idw_parm).layout();
    for (const LayoutObject* const object : layout.groupColumns()) {
        is_objs << object->name;
        ddlb_1.AddItem(object->tag);
    }
    for (const LayoutObject& object : layout.objects) {
        const bool holdsValue = object.kind == LayoutObject::Column || object.kind == LayoutObject::Compute;
        if (!holdsValue || object.band != Band::Detail || object.tag.isEmpty() || object.name == "asd")
            continue;
        is_objs << object.name;
        ddlb_1.AddItem(object.tag);
    }
    const auto* const list = dynamic_cast<const datawin_base*>(idw_parm.data());
    qsizetype start = list ? is_objs.indexOf(list->clickedColumn()) : -1;
    // Without a clicked column among those offered, the first entry is taken, or the second when
    // the first is the row number. The index counts from 0 and the entries from 1, hence the added
    // 1.
    if (start < 0 || ddlb_1.Text(long(start) + 1) == "序号") // nobody looks for a row by its number
        start = is_objs.size() > 1 && ddlb_1.Text(1) == "序号" ? 1 : 0;
    ddlb_1.SelectItem(is_objs.isEmpty() ? 0 : long(start) + 1);
    sle_1.SetFocus();
    return 1;
}

void w_lookup::close() {
    if (idw_parm && unmarks)
        idw_parm->SelectRow(0, false);
}

String w_lookup::condition() const {
    const String typed = Trim(sle_1.Text());
    if (ddlb_1.Selected() < 1 || typed.isEmpty())
        return "";
    const LayoutObject& object = existing(std::as_const(*idw_parm).layout().find(is_objs[ddlb_1.Selected() - 1]));
    const Field field = Field::of(*idw_parm, object);
    // Text need only contain what was typed; other types must equal it.
    const bool isText = field.type == Any::StringType;
    return field.test(*idw_parm, isText ? Comparison::Contains : Comparison::Equal, typed);
}

void w_lookup::ue_findnext() {
    // Asked before the limit is lifted, which may give the list a current row that the user never
    // chose. The search then begins with row 1.
    const bool stoodNowhere = existing(idw_parm.data()).GetRow() < 1;
    std::optional<Search> search;
    // Made before lookInEverything changes the list, and told to keep the result only after a hit.
    if (auto* const list = limitedList(idw_parm))
        search.emplace(list);
    if (auto* const list = dynamic_cast<datawin_base*>(idw_parm.data()))
        list->lookInEverything();
    const long current = stoodNowhere ? 0 : std::max(idw_parm->GetRow(), 1L);
    const String wanted = condition();
    long found = 0;
    // From row 4 of 10, "all" looks through 5 to 10 and then 1 to 4. An empty condition skips both
    // searches and ends in the message.
    if (!wanted.isEmpty() && !rb_up.Checked())
        found = idw_parm->Find(wanted, current + 1, idw_parm->RowCount());
    if (!wanted.isEmpty() && found < 1 && !rb_down.Checked()) // "all" goes on from the top, the current row last
        found = idw_parm->Find(wanted, 1, rb_up.Checked() ? current - 1 : current);
    if (found < 1) {
        MessageBox("信息提示", "没有找到符合条件的数据！");
    } else if (idw_parm->SetRow(found) == 1) {
        if (search)
            search->keep();
        // A list may mark its rows itself, and a report shows in no other way where one stands.
        const bool isReport = idw_parm->definition()->kind == Definition::Print;
        // Stays true once set. A row that the list had already marked by itself doesn't set it, so
        // close() leaves such a list its marks.
        unmarks = unmarks || (!isReport && !idw_parm->IsSelected(found));
        idw_parm->SelectRow(0, false);
        idw_parm->SelectRow(found, true);
    }
    sle_1.SetFocus();
}
