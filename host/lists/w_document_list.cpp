/*
 * Shows all documents of one kind and, if the kind has part lines, those of the current document
 * in a second pane that follows the row focus. Commands from the kind become toolbar buttons;
 * pressing one rereads the current row before the command acts on it. A list with a recent limit
 * opens on the last year when older documents exist. On return from another window a list written
 * here is read in place as a whole, others only where rows are visible. The remaining rows are
 * then marked by outdated and reread, and wait for readRest, which scrolling, Home, End or a
 * resize can bring about.
 */
#include "host/lists/w_document_list.h"

#include "groundwork/finders/search.h"
#include "groundwork/grids/partcolumns.h"
#include "groundwork/lists/readinplace.h"
#include "host/frame/menus.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/popupmenu.h"
#include "runtime/window/script.h"

#include <QScopedValueRollback>
#include <QScrollBar>

w_document_list::w_document_list(const Kind& kind) : kind(kind) {
    Title(kind.title);
    Resize(4200, 2200);
    dw_main.setDataObject(kind.object);
    dw_lines.setDataObject(kind.lines.isEmpty() ? "" : "d_document_lines");
    dw_lines.Visible(!kind.lines.isEmpty());
    if (kind.isPurchase)
        hidePurchasePrices(dw_lines, {"dj"});
    for (u_dw* dw : {static_cast<u_dw*>(&dw_main), &dw_lines}) {
        dw->set_edit_protect(true);
        dw->of_set_sortbycolumn(true);
        dw->of_setfilter(true);
        dw->of_setfind(true);
    }
    if (!kind.isWrittenHere)
        dw_main.sayWhenEmpty(kind.title + "由别的程序录入，目前还没有记录。");

    for (const Command& command : kind.commands)
        addCommand(command);
    dw_toolbar.of_add();
    dw_toolbar.of_add("定位", "ue_locate", "按条件找到一行");
    dw_toolbar.of_add("刷新", "ue_retrieve", "显示全部单据 (F5)");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭 (Esc)");

    dw_main.rowfocuschanged += [this] { showLines(); };
    dw_main.emptied += [this] { dw_lines.Reset(); };
    // True only while rereadShown is at work, which thereby tells this handler that the reading
    // was not asked for by the user.
    dw_main.dberror += [this] { return isReturning; };

    dw_main.surveyed += [this] { readRest(); };
    dw_main.dwnkey += [this](long key, long) { // to the first and the last of all
        if (key == Keyboard::Home || key == Keyboard::End)
            readRest();
    };
    auto* const bar = dw_main.verticalScrollBar();
    connect(bar, &QScrollBar::valueChanged, this, &w_document_list::sightChanged);
    // Qt emits actionTriggered before the bar takes its new value, hence the post. At the end of
    // the list the value no longer changes, so valueChanged alone would miss it.
    connect(bar, &QScrollBar::actionTriggered, this, [this] { // by the mouse, also where the list ends
        Script::post(this, [this] { readRest(); });
    });
}

// While the window is built, running counts the buttons. A command the user may not raise gets no
// number, so of three commands with the second refused, the others become ue_command_1 and
// ue_command_2.
void w_document_list::addCommand(const Command& command) {
    if (!::mayRaise(command.window))
        return;
    const int number = ++running;
    const String event = "ue_command_" + QString::number(number);
    dw_toolbar.of_add(command.caption, event, command.tip);
    // The command is held by reference, as is kind itself, so the Kind must outlive the window.
    on(event.text()) += [this, number, &command] {
        if (command.needsRow) {
            if (!dw_main.requireRow("请先选择一行。"))
                return;
            // A negative answer means that the reading failed, 0 that the row is gone. Either way
            // the command must not run on what the list still shows.
            const long found = dw_main.rereadRow(dw_main.GetRow());
            if (found < 0)
                return; // it is told why
            if (found == 0) {
                MessageBox("提示", "这条记录已不存在，可能已被其他用户删除。");
                return reload();
            }
        }
        if (refuseWithheld(command.window)) // since the list was opened
            return;
        // From here on running is the button last pressed; choose() needs it to place its menu, so
        // it is set before the command runs.
        running = number;
        command.run ? command.run(*this) : void(Open(command.window));
    };
}

void w_document_list::open() {
    dw_main.SetTransObject(sqlca);
    dw_lines.SetTransObject(sqlca);
    if (const Recent& recent = kind.recent; !recent.table.isEmpty()) {
        Any oldest;
        sqlca.Select("select min(" + recent.date + ") from " + recent.table, {}, oldest);
        // The limit is set only if it would leave something out: a list whose oldest document is
        // 200 days old is read in full, one that reaches back 400 days is limited.
        if (bool(oldest.toDate() < since))
            dw_main.limitReading(this->recent());
    }
    dw_main.retrieve(kind.arguments);
    dw_main.SetFocus();
}

void w_document_list::activate() {
    if (!wasLeftForAnother())
        return;
    if (kind.isWrittenHere)
        readInPlace(dw_main);
    else
        rereadShown();
    if (dw_main.GetRow() > 0)
        readInPlace(dw_lines);
}

// In their places: the click that brings the window to the front comes afterwards, and means the row it falls on.
// What can't be read stays as it was; the next command says why.
void w_document_list::rereadShown() {
    // Takes isReturning back however the function is left.
    const QScopedValueRollback quiet(isReturning, true);
    // Remembers which reading the old rows belong to. Once the list is retrieved anew the numbers
    // differ, and readRest has nothing left to do.
    outdated = dw_main.record(0).reading;
    reread = inSight();
    for (const Record& record : reread)
        if (dw_main.rereadRow(dw_main.rowOf(record)) < 0)
            break;
}

std::vector<Record> w_document_list::inSight() const {
    std::vector<Record> records;
    const int bottom = dw_main.viewport()->y() + dw_main.maximumViewportSize().height(); // a scroll bar comes and goes
    // A row counts as soon as its top edge is above the bottom, so one that is cut off below is
    // included. Rows lie in order, so the first one below ends the search.
    const auto isShown = [&](long row) { return row <= dw_main.RowCount() && dw_main.cellRect(row, 1).top() < bottom; };
    for (long row = dw_main.firstRowOnPage(); row > 0 && isShown(row); ++row)
        records.push_back(dw_main.record(row));
    return records;
}

// What was out of sight then, before somebody sees or uses it. An order that was just paid stays among the unpaid ones.
void w_document_list::readRest() {
    // The mark is cleared before anything is read, so a second call returns here. With outdated 7
    // and the reading still 7 the rest is read; had a retrieve made it 8, all rows would be fresh
    // already.
    if (std::exchange(outdated, 0) != dw_main.record(0).reading)
        return;
    // The current row may have been scrolled out of sight on return, so it joins the visible ones
    // that are handed over.
    reread.push_back(dw_main.record(dw_main.GetRow()));
    readInPlace(dw_main, dw_main.arguments(), reread);
}

// A tab that comes to the front is small for a moment, which brings nothing else into sight.
void w_document_list::sightChanged() {
    if (outdated == 0)
        return;
    const auto step = [this] {
        // Records are compared by slot, not by row number.
        const auto isReread = [&](const Record& record) {
            return std::ranges::find(reread, record.slot, &Record::slot) != reread.end();
        };
        // Only a row that was not reread on return sets off the reading. An empty view has none,
        // so it leaves the mark for later.
        if (!std::ranges::all_of(inSight(), isReread))
            readRest();
    };
    if (Script::isRunning()) // it may be about to read them all
        Script::post(this, step);
    else
        Script::run(step);
}

void w_document_list::resize(long type, long width, long height) {
    // The base must lay out dw_main first: the part lines take their height off what it has set,
    // and without that the list would shrink with every call.
    w_base_template::resize(type, width, height);
    sightChanged();
    if (kind.lines.isEmpty())
        return;
    // Three tenths of the height below the toolbar. With a height of 2200 and dw_main at 200 that
    // is 600, and dw_main gives up 616 with the gap.
    const int lines = int(height - dw_main.Y()) * 3 / 10;
    dw_main.Resize(dw_main.Width(), dw_main.Height() - lines - 16);
    dw_lines.Move(0, dw_main.Y() + dw_main.Height() + 16);
    dw_lines.Resize(int(width), lines);
}

void w_document_list::key(long code, long) {
    if (code == Keyboard::Esc)
        ue_close();
    else if (code == Keyboard::F5)
        ue_retrieve();
    else if (code == Keyboard::F3)
        ue_locate();
}

void w_document_list::ue_retrieve() {
    dw_main.SetFilter("");
    // Lifts a limit that a finder has set. The one of the last year is a habit and stays; reload()
    // sets it again.
    if (!dw_main.isLimitedByHabit())
        dw_main.limitReading({});
    query.dt_query_condition.Reset();
    reload();
}

void w_document_list::reload() {
    if (dw_main.isLimitedByHabit())
        dw_main.limitReading(recent());
    dw_main.retrieve(kind.arguments);
}

void w_document_list::rereadCurrent() {
    // 0 means that the document is gone, and only a full reading takes it off the list. After a
    // failure the list stays as it is.
    if (dw_main.rereadRow(dw_main.GetRow()) == 0)
        reload();
}

// The current document stays when it is paid.
Limit w_document_list::recent() const {
    const auto& [table, date, state, paid] = kind.recent;
    // The states are joined so that the quotes around %3 close them: for column s and the states A
    // and B this gives s <> 'A' and s <> 'B'. In SQL "and" binds tighter than "or", so the chain
    // needs no brackets. Null is asked for separately because a comparison with null is never
    // true.
    return {.words = "最近一年和未付清的",
            .condition = QString("(%1 >= :value_1 or %1 is null or %2 is null or %2 <> '%3' or yw_code = :current)")
                             .arg(date, state, paid.join("' and " + state + " <> '")),
            .values = {since},
            .isHabit = true};
}

void w_document_list::find(const QString& finder, bool readsItself) {
    // Made before filter and limit are dropped, and kept only when the finder answers a text.
    Search search(&dw_main);
    dw_main.SetFilter("");
    dw_main.limitReading({});
    // A finder that reads by itself would make this retrieve a wasted one.
    if (!readsItself)
        dw_main.retrieve(kind.arguments);
    OpenWithParm(finder, str_query{kind.object, &dw_main});
    if (!Message.StringParm.isEmpty())
        search.keep();
}

void w_document_list::showAll(const QString& wanted) {
    dw_main.SetFilter("");
    dw_main.limitReading({});
    dw_main.retrieve(kind.arguments);
    dw_main.ScrollToRow(dw_main.Find(wanted, 1, dw_main.RowCount()));
}

void w_document_list::ue_locate() {
    // The list is offered once. The conditions live in the member, so they are still there when
    // the dialog opens again, until ue_retrieve resets them.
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
    // Without a pane of part lines the rows of the main list are the parts themselves.
    const DataStore& parts = kind.lines.isEmpty() ? static_cast<const DataStore&>(dw_main) : dw_lines;
    return parts.GetRow() > 0 ? parts.GetItemString(parts.GetRow(), column) : String();
}

void w_document_list::choose(const std::vector<std::pair<QString, std::function<void()>>>& entries) {
    PopupMenu menu(*this);
    const std::function<void()>* chosen = nullptr;
    for (size_t i = 0; i < entries.size(); ++i) {
        const QString event = "ue_choice_" + QString::number(i);
        // Assigned, not added: the handlers of an earlier menu point to variables that no longer
        // exist, and must be replaced.
        on(event) = [&chosen, &entries, i] { chosen = &entries[i].second; };
        menu.add(entries[i].first, event);
    }
    dw_toolbar.showBelow(running, menu);
    // The choice is only noted while the menu is open and runs after it has been shown.
    if (chosen)
        (*chosen)();
}
