/*
 * Decides what a key does in a DataWindow and carries out the moves. key() asks in a fixed order:
 * the print preview, letters being gathered, the keyenter script, the open list, undo, and only
 * then the key itself; true means the key is used up. Moves between columns search the tab order
 * through fieldBeyond() or moveWithin() and end in goTo(), moves between rows in moveRow(), and
 * all of them finish with sync(). Printable characters that no editor takes go to search(), which
 * opens the list and looks for an entry.
 */
#include "runtime/print/preview.h"
#include "runtime/view/view.h"
#include "runtime/window/input.h"
#include "runtime/window/window.h"

#include <QKeyEvent>
#include <QScrollBar>

// Holds pointers into the layout, so the result is to be used at once and not kept across a
// script. Equal tab values stay in layout order.
std::vector<const LayoutObject*> DataWindow::View::tabOrder() const {
    std::vector<const LayoutObject*> order;
    for (const auto& object : dw.layout().objects)
        if (object.kind == LayoutObject::Column && object.tab > 0 && object.band == Band::Detail)
            order.push_back(&object);
    std::stable_sort(order.begin(), order.end(), [](const auto* a, const auto* b) { return a->tab < b->tab; });
    return order;
}

bool DataWindow::View::canEnter(long row, const LayoutObject& object) const {
    // Both are needed: a column may take input in this row and yet be hidden there, where the user
    // could not see what is typed.
    return dw.isEnterable(row, object.column) && Painter::isVisible(context(), object, row);
}

bool DataWindow::View::goTo(long row, int column) {
    dw.enter([&] {
        if (row == dw.GetRow() || dw.SetRow(row) == 1)
            dw.SetColumn(column);
    });
    sync();
    return true;
}

// The next column that takes input, after the last one the next row's first.
const LayoutObject* DataWindow::View::fieldBeyond(long& row, int direction, bool onlyText) const {
    // Searches from the current cell, without moving anything. The row found comes back through
    // the reference, which is changed even if the answer is null, so callers use it only together
    // with a field.
    const auto order = tabOrder();
    const int count = static_cast<int>(order.size());
    int place = direction > 0 ? -1 : count;
    for (int n = 0; n < count; ++n)
        if (order[static_cast<size_t>(n)]->column == dw.GetColumn())
            place = n;
    for (row = dw.GetRow(); row >= 1 && row <= dw.RowCount() && count; row += direction) {
        for (place += direction; place >= 0 && place < count; place += direction) {
            const auto& object = *order[static_cast<size_t>(place)];
            // Columns marked isPassed are skipped by Tab, though moveWithin() still reaches them.
            if (!object.isPassed && canEnter(row, object) && (!onlyText || takesText(object)))
                return &object;
        }
        place = direction > 0 ? -1 : count;
    }
    return nullptr;
}

bool DataWindow::View::moveColumn(int direction) {
    long row = 0;
    const auto* field = fieldBeyond(row, direction);
    // Going forward past the last cell, belowlast has its chance before the focus leaves; going
    // back there is only leaving.
    return field ? goTo(row, field->column) : (direction > 0 && extend()) || leave(direction > 0);
}

bool DataWindow::View::moveToText() {
    long row = 0;
    // Starts beyond the current cell, and unlike Tab it neither fires belowlast nor leaves the
    // control: without a further text field the answer is false.
    const auto* field = fieldBeyond(row, 1, true);
    return field && goTo(row, field->column);
}

// Beyond the last cell the next control has its turn.
bool DataWindow::View::leave(bool forward) {
    // Text that is refused holds the focus here, and the key still counts as used.
    if (run([&] { return dw.AcceptText(); }) != 1)
        return true;
    dropEditor();
    dw.QAbstractScrollArea::focusNextPrevChild(forward);
    sync();
    return true;
}

bool DataWindow::View::moveRow(long by) {
    const long count = dw.RowCount();
    if (count == 0)
        return false;
    const bool isNowhere = dw.GetRow() < 1; // the record has vanished: on from what shows
    // Without a current row the distance is ignored and the first row shown becomes current.
    const long row = isNowhere ? firstRow() : std::clamp(dw.GetRow() + by, 1L, count);
    if (row == dw.GetRow()) {
        run([&] { return dw.AcceptText(); });
        // Also when the row stays the same, since it may have been scrolled out of sight.
        showAround(row);
        sync();
        return count > 1;
    }
    run([&] { return dw.SetRow(row); });
    if (!currentCell())
        enterFirstCell();
    showAround(dw.GetRow());
    sync();
    return true;
}

// By as many rows as fit, with the headings and totals between them.
bool DataWindow::View::movePage(int direction) {
    const long row = dw.GetRow();
    const auto index = strips.indexOf(std::max(1L, row));
    // A row without a strip of its own gives no place to measure from, so it moves a single step.
    if (index >= strips.count())
        return moveRow(direction);
    const auto here = strips.strip(index);
    const int rows = std::max(1, body().height() / std::max(1, here.height));
    // Measured in height, not in rows: from top 1000 with rows of 40 and a body of 410 the target
    // is 10 rows on, at 1400. Headings and totals on the way take their share, so fewer records
    // are passed.
    const auto there = strips.strip(strips.indexAt(here.top + direction * rows * here.height));
    const long across = std::max(1, dw.layout().across);
    // The sign is taken out, so going back from row 25 to 15 also gives 10. The lower limit of one
    // line of records keeps the key from standing still where the target lies in the same row.
    const long by = (there.row - here.row) * direction;
    return moveRow(direction * std::max(by, across));
}

bool DataWindow::View::extend() {
    // Only from the last row, and only if a script handles belowlast and editing is allowed;
    // otherwise callers go on with their usual move.
    if (!dw.belowlast.isScripted() || dw.isEditProtected() || dw.GetRow() != dw.RowCount())
        return false;
    // Refused text counts as done as well, so that the caller does not move away from it. Any
    // answer but 1 from belowlast lets the usual move follow.
    const bool isDone = run([&] { return dw.AcceptText(); }) != 1 || dw.fire(dw.belowlast) == 1;
    sync();
    return isDone;
}

bool DataWindow::View::key(QKeyEvent& event) {
    if (auto* preview = Preview::of(dw))
        return preview->key(event);
    arrange();
    const int key = event.key();
    const auto modifiers = event.modifiers() & ~Qt::KeypadModifier;
    // Once letters are being gathered, they get each key, even Enter and Esc, before keyenter or
    // the list can take it.
    if (!letters.isEmpty())
        return letters.take(event);
    const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
    if (isEnter && dw.fire(dw.keyenter) == 1)
        return true;

    if (list) {
        const bool isTab = key == Qt::Key_Tab || key == Qt::Key_Backtab;
        if (key == Qt::Key_Escape || isEnter || isTab) {
            closeList();
            if (key == Qt::Key_Escape) {
                // Esc takes back a choice made in this list; without one it merely closes the
                // list.
                if (hasChosen)
                    undo();
                return true;
            }
            // Without a choice Enter goes on below like one with no list open.
            if (isEnter && hasChosen) { // Tab accepts it when it leaves the cell
                run([&] { return dw.AcceptText(); });
                sync();
                return true;
            }
        } else if (key == Qt::Key_Backspace && !editor) {
            // Takes the last letter off the search: "abc" becomes "ab". With an editor the key
            // belongs to its text instead.
            seek(list->letters().chopped(list->letters().isEmpty() ? 0 : 1));
            return true;
        } else if (!(modifiers & Qt::AltModifier) && list->key(event)) {
            return true;
        }
    }

    // In a dialog Esc leaves it, typed or not.
    const bool isDialog = dw.window() && dw.window()->kind() == Window::Response;
    // The Undo shortcut goes to the editor as long as it has steps of its own; only then is the
    // cell as a whole undone.
    if ((key == Qt::Key_Escape && !isDialog) || (event.matches(QKeySequence::Undo) && editor && !editor->canUndo()))
        return undo();

    const auto* cell = currentCell();
    const int across = std::max(1, dw.layout().across);
    switch (key) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab: // with Ctrl it goes to the next sheet
        return !(modifiers & Qt::ControlModifier) && moveColumn(modifiers & Qt::ShiftModifier ? -1 : 1);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // Enter on the last row tries belowlast before it moves.
        return editor && editor->hasLines() ? false : extend() || moveRow(across);
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const int direction = key == Qt::Key_Up ? -1 : 1;
        if (modifiers & Qt::AltModifier) {
            toggleList();
            return true;
        }
        if (editor && editor->hasLines() && !(direction < 0 ? editor->isAtStart() : editor->isAtEnd()))
            return false;
        if (direction > 0 && extend())
            return true;
        // No other row to go to, or none that is seen: what is typed next would go to another record.
        if (cell && (Painter::hasCalendar(context(), *cell) ||
                     (isList(*cell) && (dw.RowCount() <= across || dw.definition()->kind == Definition::Form)))) {
            // Here Down opens the list or calendar instead of changing the record.
            openList();
            return true;
        }
        return moveRow(direction * across);
    }
    case Qt::Key_PageUp:
        return movePage(-1);
    case Qt::Key_PageDown:
        return movePage(1);
    case Qt::Key_Left:
    case Qt::Key_Right: {
        const int direction = key == Qt::Key_Left ? -1 : 1;
        if (modifiers || (editor && !(direction < 0 ? editor->isAtStart() : editor->isAtEnd())))
            return false;
        if (cell && cell->edit.kind == EditStyle::Radio)
            return stepRadio(*cell, direction);
        return cell ? moveWithin(direction) : scrollAcross(direction);
    }
    case Qt::Key_Home:
    case Qt::Key_End:
        if (modifiers & Qt::ControlModifier)
            return moveRow(key == Qt::Key_Home ? -dw.RowCount() : dw.RowCount());
        return false;
    case Qt::Key_Space:
        if (!cell || editor)
            return false;
        if (cell->edit.kind == EditStyle::CheckBox) {
            const bool isOn = dw.item(dw.GetRow(), cell->column).toString().text() == cell->edit.on;
            choose(isOn ? cell->edit.off : cell->edit.on);
        } else if (cell->edit.kind == EditStyle::Radio) {
            return stepRadio(*cell, 1);
        } else {
            toggleList();
        }
        return true;
    case Qt::Key_Backspace:
    case Qt::Key_Delete:
        // Where an editor stands the key deletes text, and with the list open it must not empty
        // the cell behind it.
        if (!cell || editor || list || !canBeEmptied(*cell))
            return false;
        choose({});
        return true;
    default:
        break;
    }
    if (Input::isByHand(event) && cell && opensDialog(*cell)) // a key of a script stands alone
        return letters.take(event);
    // Space never gets here, as its case above returns.
    return !(modifiers & (Qt::ControlModifier | Qt::AltModifier)) && !event.text().isEmpty() &&
           event.text()[0].isPrint() && search(event.text());
}

bool DataWindow::View::search(const QString& text) {
    const auto* cell = currentCell();
    if (!cell || !isList(*cell))
        return false;
    if (!list) {
        // Set only while the list opens, so that what runs in openList() can see which letters
        // were typed.
        dw.sought = text;
        openList();
        dw.sought = "";
    }
    // Letters add up while the edit is under way: "a" and then "b" look for "ab". Otherwise the
    // search starts again with the new one.
    if (list) // letters that were accepted or refused lead on to nothing
        seek((dw.isEditing() ? list->letters() : QString()) + text);
    return true;
}

// Left and Right at the edge of the text: the neighbour in the same row.
bool DataWindow::View::moveWithin(int direction) {
    const auto order = tabOrder();
    const int count = static_cast<int>(order.size());
    int place = 0;
    while (place < count && order[static_cast<size_t>(place)]->column != dw.GetColumn())
        ++place;
    // Stays in this row and passes over hidden columns; at the end nothing moves, yet the key is
    // used up.
    for (place += direction; place >= 0 && place < count; place += direction)
        if (canEnter(dw.GetRow(), *order[static_cast<size_t>(place)]))
            return goTo(dw.GetRow(), order[static_cast<size_t>(place)]->column);
    return true;
}

bool DataWindow::View::scrollAcross(int direction) {
    auto* bar = dw.horizontalScrollBar();
    bar->setValue(bar->value() + direction * bar->singleStep());
    // The bar keeps the value within its range, so a step at the end does nothing.
    return bar->maximum() > 0;
}

bool DataWindow::View::stepRadio(const LayoutObject& cell, int direction) {
    const auto stored = dw.item(dw.GetRow(), cell.column).toString().text();
    const auto& codes = cell.edit.codes;
    const int count = static_cast<int>(codes.size());
    int place = direction > 0 ? -1 : count;
    for (int n = 0; n < count; ++n)
        if (codes[static_cast<size_t>(n)].stored == stored)
            place = n;
    place += direction;
    // With three choices, Right from the third gives place 3, so it goes on to the next column
    // instead of starting over.
    if (place < 0 || place >= count)
        return moveWithin(direction);
    choose(QString(codes[static_cast<size_t>(place)].stored));
    return true;
}
