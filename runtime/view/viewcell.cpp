#include "runtime/print/preview.h"
#include "runtime/view/view.h"
#include "runtime/window/script.h"

#include <QScopedValueRollback>

// The current cell and the editor that stands on it.

namespace {
bool isChoice(const EditStyle& style) { return style.kind == EditStyle::CheckBox || style.kind == EditStyle::Radio; }
} // namespace

long DataWindow::View::run(const std::function<long()>& script) {
    long answer = 0;
    dw.enter([&] { answer = script(); });
    return answer;
}

bool DataWindow::View::hasFocus() const {
    const auto* focus = dw.QWidget::window()->focusWidget();
    return focus && (focus == &dw || dw.isAncestorOf(focus));
}

// Something drops down and the field itself takes no typing.
bool DataWindow::View::isList(const LayoutObject& cell) const {
    if (cell.edit.kind != EditStyle::Codes)
        return cell.edit.kind == EditStyle::List && !cell.edit.typing;
    const auto type = dw.definition()->columns[static_cast<size_t>(cell.column - 1)].type;
    return !cell.edit.codes.empty() || (type != Schema::Date && type != Schema::DateTime);
}

bool DataWindow::View::opensDialog(const LayoutObject& cell) const {
    return cell.edit.kind == EditStyle::Codes && cell.edit.codes.empty() && isList(cell);
}

bool DataWindow::View::takesText(const LayoutObject& cell) const { return !isChoice(cell.edit) && !isList(cell); }

// Where the arrow opens something else, only that gives a value; and so do a code that each row begins with and a
// column of the table that always has one.
bool DataWindow::View::canBeEmptied(const LayoutObject& cell) const {
    const auto& column = dw.definition()->columns[static_cast<size_t>(cell.column - 1)];
    const bool isCode = cell.edit.kind == EditStyle::Codes;
    if (!isList(cell) || column.required || (isCode && (cell.edit.codes.empty() || !column.initial.isNull())))
        return false;
    const auto* table = Schema::current().table(dw.definition()->updateTable);
    const auto* stored = table ? table->column(column.source.section('.', -1)) : nullptr;
    return !stored || !stored->notNull;
}

const LayoutObject* DataWindow::View::currentCell() const {
    const long row = dw.GetRow();
    const int column = dw.GetColumn();
    if (row < 1 || column < 1 || !dw.isEnterable(row, column))
        return nullptr;
    const auto values = context();
    for (const auto& object : dw.layout().objects)
        if (object.kind == LayoutObject::Column && object.column == column && object.band == Band::Detail &&
            Painter::isVisible(values, object, row))
            return &object;
    return nullptr;
}

void DataWindow::View::enterFirstCell() {
    const long row = dw.GetRow();
    if (row < 1)
        return;
    for (const auto* object : tabOrder())
        if (canEnter(row, *object)) {
            run([&, column = object->column] { return dw.SetColumn(column); });
            return;
        }
}

void DataWindow::View::dropEditor() {
    if (!editor)
        return;
    auto* old = editor.data();
    editor = nullptr;
    offered = nullptr; // the next key may lie at the same address
    const bool hadFocus = hasFocus();
    dw.setFocusProxy(nullptr);
    if (hadFocus)
        dw.setFocus(Qt::NoFocusReason);
    old->hide();
    Script::destroy(old); // it may be telling of a keystroke that has opened a dialog
}

void DataWindow::View::sync() {
    if (isSyncing || !dw.definition())
        return;
    isSyncing = true;
    arrange();
    const auto* current = hasFocus() ? currentCell() : nullptr;
    // Entries of lists and rows are found by Chinese characters, too. But a letter that the input method still holds
    // when a dialog opens is lost: shortly before, they come without it. Not earlier, or the next digits of a scanned
    // code would overtake those that it still holds.
    dw.setAttribute(Qt::WA_InputMethodEnabled,
                    !letters.areResting() && (dw.texttyped.isScripted() || (current && isList(*current))));
    if (list && (!hasFocus() || dw.rowOf(listRecord) != dw.GetRow() || listColumn != dw.GetColumn()))
        closeList();
    const auto* cell = dw.isEnabled() && !Preview::of(dw) ? currentCell() : nullptr;
    if (cell && (!takesText(*cell) || (!hasFocus() && !dw.isEditing())))
        cell = nullptr;
    const bool fits = cell && editor && editorRow == dw.GetRow() && editorCell == cell->name;
    if (!fits)
        dropEditor();
    if (cell) {
        const auto& column = dw.definition()->columns[static_cast<size_t>(cell->column - 1)];
        const InputRule rule(column, cell->edit);
        if (!editor) {
            const bool drops = cell->edit.kind == EditStyle::List || cell->edit.kind == EditStyle::Codes ||
                               (rule.kind == InputRule::Date && dw.dropdown.isScripted());
            editor = new CellEditor(dw.viewport(), rule, cell->edit.lines, drops,
                                    {[this](QKeyEvent& event) {
                                         const bool used = key(event);
                                         offered = used ? nullptr : &event;
                                         return used;
                                     },
                                     [this](const QString& text) { typed(text); },
                                     [this] { wasOpen ? closeList() : openList(); },
                                     [this](QMouseEvent& event) { mouse(event); }});
            editorRow = dw.GetRow();
            editorCell = cell->name;
            editor->setLook(Painter::font(*cell), cell->align);
            dw.setFocusProxy(editor);
            editor->setGeometry(objectPlace(editorRow, *cell));
            editor->show();
            editor->lower();
            if (hasFocus())
                editor->setFocus(Qt::OtherFocusReason);
            editor->begin(dw.GetText().text());
            if (dw.isEditing())
                editor->goOn();
        } else if (const auto text = dw.GetText().text();
                   editor->text() != text || (editor->isTyped() && !dw.isEditing())) {
            editor->begin(text); // accepted in place, perhaps
        }
        // Scrolled away it keeps the focus and what was typed.
        const auto place = objectPlace(editorRow, *cell);
        const auto inside = body();
        editor->setGeometry(place.intersects(inside) ? place : place.translated(0, -10000));
        if (inside.contains(place) || !place.intersects(inside))
            editor->clearMask();
        else
            editor->setMask(QRegion(inside.translated(-place.topLeft())));
    }
    isSyncing = false;
    dw.viewport()->update();
}

void DataWindow::View::typed(const QString& text) {
    const long row = dw.GetRow();
    {
        const QScopedValueRollback keepsText(isSyncing, true); // of which the engine doesn't know yet
        showRow(row);                                          // it may have been scrolled away
        if (const auto* cell = currentCell())
            showObject(*cell);
    }
    dw.enter([&] { dw.type(text); });
    sync();
    // A field with a list shows while typing what it could mean.
    const auto* cell = currentCell();
    if (!cell || dw.GetRow() != row || cell->edit.kind != EditStyle::List || !editor || dw.isListPressed())
        return;
    const auto* child = dw.child(cell->column);
    if (!child || child->RowCount() == 0)
        return closeList();
    if (!list)
        openList();
    if (list)
        list->refresh(entryOfText(*cell, text));
}

// The cell as it was before the user typed. Scripts hear of it as of anything typed.
bool DataWindow::View::undo() {
    if (!dw.isEditing())
        return false;
    dw.enter([&] { dw.undoTyping(); });
    sync();
    return true;
}

void DataWindow::View::choose(const QString& data) {
    dw.enter([&] { dw.choose(data); });
    sync();
}
