#include "host/lists/w_document_list.h"

#include "runtime/values/functions.h"
#include "runtime/window/popupmenu.h"
#include "workshop/framework/gf_rz_right.h"

namespace {
constexpr long f3 = 114, f5 = 116, escape = 27;
}

w_document_list::w_document_list(const Kind& kind) : kind(kind) {
    Title(kind.title);
    Resize(4200, 2200);
    dw_main.setDataObject(kind.object);
    dw_lines.setDataObject(kind.lines.isEmpty() ? "" : "d_document_lines");
    dw_lines.Visible(!kind.lines.isEmpty());
    for (u_dw* dw : {static_cast<u_dw*>(&dw_main), &dw_lines}) {
        dw->set_edit_protect(true);
        dw->of_set_sortbycolumn(true);
        dw->of_setfilter(true);
        dw->of_setfind(true);
    }

    for (const Command& command : kind.commands)
        addCommand(command);
    dw_toolbar.of_add();
    if (windowNames().contains("win_query"))
        dw_toolbar.of_add("定位", "ue_locate", "按条件找到一行");
    dw_toolbar.of_add("刷新", "ue_retrieve", "显示全部单据 (F5)");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭 (Esc)");

    dw_main.rowfocuschanged += [this] { showLines(); };
    dw_main.emptied += [this] { dw_lines.Reset(); };
}

void w_document_list::addCommand(const Command& command) {
    if (!windowNames().contains(command.window, Qt::CaseInsensitive) || !gf_rz_right(command.window))
        return;
    const int number = ++running;
    const String event = "ue_command_" + QString::number(number);
    dw_toolbar.of_add(command.caption, event, command.tip);
    on(event.text()) += [this, number, &command] {
        if (command.needsRow && dw_main.GetRow() < 1) {
            MessageBox("提示", "请先选择一行。");
            return;
        }
        if (command.needsRow && dw_main.rereadRow(dw_main.GetRow()) == 0) {
            MessageBox("提示", "这条记录已不存在，可能已被其他用户删除。");
            return reload();
        }
        running = number;
        command.run ? command.run(*this) : void(Open(command.window));
    };
}

void w_document_list::open() {
    dw_main.SetTransObject(sqlca);
    dw_lines.SetTransObject(sqlca);
    dw_main.retrieve(kind.arguments);
    dw_main.SetFocus();
}

void w_document_list::activate() {
    if (reloadsOnReturn)
        reload();
}

void w_document_list::resize(long type, long width, long height) {
    w_base_template::resize(type, width, height);
    if (kind.lines.isEmpty())
        return;
    const int lines = int(height - dw_main.Y()) * 3 / 10;
    dw_main.Resize(dw_main.Width(), dw_main.Height() - lines - 16);
    dw_lines.Move(0, dw_main.Y() + dw_main.Height() + 16);
    dw_lines.Resize(int(width), lines);
}

void w_document_list::key(long code, long) {
    if (code == escape)
        ue_close();
    else if (code == f5)
        ue_retrieve();
    else if (code == f3)
        ue_locate();
}

void w_document_list::ue_retrieve() {
    dw_main.SetFilter("");
    if (query.dw) {
        query.dt_query_condition.Reset();
        query.set_sql();
    }
    reload();
}

void w_document_list::reload() { dw_main.retrieve(kind.arguments); }

void w_document_list::ue_locate() {
    if (!query.dw)
        query.offer(dw_main);
    OpenWithParm("win_query", &query);
}

void w_document_list::showLines() {
    if (!kind.lines.isEmpty() && dw_main.GetRow() > 0)
        dw_lines.Retrieve(kind.lines, item("yw_code"));
}

String w_document_list::item(const QString& column) const { return dw_main.at(dw_main.GetRow(), column).toString(); }

Decimal w_document_list::amount(const QString& column) const {
    return dw_main.GetItemDecimal(dw_main.GetRow(), column);
}

String w_document_list::part(const QString& column) const {
    const DataStore& parts = kind.lines.isEmpty() ? static_cast<const DataStore&>(dw_main) : dw_lines;
    return parts.GetRow() > 0 ? parts.GetItemString(parts.GetRow(), column) : String();
}

void w_document_list::choose(const std::vector<std::pair<QString, std::function<void()>>>& entries) {
    PopupMenu menu(*this);
    const std::function<void()>* chosen = nullptr;
    for (size_t i = 0; i < entries.size(); ++i) {
        const QString event = "ue_choice_" + QString::number(i);
        on(event) = [&chosen, &entries, i] { chosen = &entries[i].second; };
        menu.add(entries[i].first, event);
    }
    dw_toolbar.showBelow(running, menu);
    if (chosen)
        (*chosen)();
}
