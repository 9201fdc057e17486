/*
 * Turns mouse and key events on a DataWindow into moves of the current cell, changed values,
 * dropped lists and script events. mouse() and key() sort the input, and the handlers behind them
 * end for the most part in sync(), which makes the text editor and the open list fit the current
 * cell. In between, scripts run through run() or dw.fire and may move the cell, change the layout
 * or delete the control. So a handler keeps a QPointer, asks it after a script, and looks rows and
 * cells up again. press() leaves resized, pressedName and wasOpen behind for move(), release() and
 * click().
 */
#include "runtime/view/view.h"

#include "runtime/print/preview.h"
#include "runtime/window/script.h"

#include <QMouseEvent>
#include <QScrollBar>

namespace {
// Counts to both sides: an edge at x 200 is caught from 196 to 204.
constexpr int edgeWidth = 4; // of a heading's edge that can be dragged
// In layout units as Units::x() gives them, not in pixels; move() lets no dragged column get
// narrower.
constexpr int narrowest = 100;

// These two change their value by click or key, so sync() gives them no text editor.
bool isChoice(const EditStyle& style) { return style.kind == EditStyle::CheckBox || style.kind == EditStyle::Radio; }
} // namespace

// Every script may delete the control: what follows asks `alive` first.
long DataWindow::View::run(const std::function<long()>& script) {
    // Written from inside the lambda by reference; 0 is what remains if enter() does not call the
    // script.
    long answer = 0;
    dw.enter([&] { answer = script(); });
    return answer;
}

bool DataWindow::View::hasFocus() const {
    // A window keeps its focus widget while another window is active, so this stays true when the
    // user only switches windows.
    const auto* focus = dw.QWidget::window()->focusWidget();
    // The editor is a child of the viewport, so typing in it counts as focus here.
    return focus && (focus == &dw || dw.isAncestorOf(focus));
}

// Something drops down and the field itself takes no typing.
bool DataWindow::View::isList(const LayoutObject& cell) const {
    if (cell.edit.kind != EditStyle::Codes)
        return cell.edit.kind == EditStyle::List && !cell.edit.typing;
    // Columns count from 1 and the vector from 0: column 3 is columns[2].
    const auto type = dw.definition()->columns[static_cast<size_t>(cell.column - 1)].type;
    // A date column without codes is the exception: it counts as no list and so keeps its text
    // editor.
    return !cell.edit.codes.empty() || (type != Schema::Date && type != Schema::DateTime);
}

// Mouse -----------------------------------------------------------------------------------------------

void DataWindow::View::mouse(QMouseEvent& event) {
    switch (event.type()) {
    case QEvent::MouseButtonPress:
        return press(event);
    case QEvent::MouseButtonRelease:
        return release(event);
    case QEvent::MouseButtonDblClick:
        return doubleClick(event);
    default:
        // Whatever is neither press, release nor double click is taken as a move.
        return move(event);
    }
}

void DataWindow::View::press(QMouseEvent& event) {
    arrange();
    const auto point = event.position().toPoint();
    const auto hit = at(point);
    const QPointer alive(&dw);
    // Described before the first script runs: hit.object points into the layout, which a script
    // may change, so later steps compare by name.
    const auto object = describe(hit.object);
    const long x = Units::x(point.x()), y = Units::y(point.y());
    if (event.button() == Qt::RightButton) {
        // The right button only tells the script: it closes no list and moves no row.
        dw.fire(dw.rbuttondown, x, y, hit.row, object);
        return;
    }
    if (event.button() != Qt::LeftButton)
        return;

    if (const auto* edge = edgeAt(point)) {
        resized = edge->name;
        // The distance from pointer to edge keeps the column from jumping when the drag starts:
        // with the edge at 200 and the press at 198 it is 2, and move() adds it to each later
        // position.
        resizeOffset = objectPlace(firstRow(), *edge).right() - point.x();
        return;
    }
    // Kept before the list is closed, so that click() can tell a click meant to close the list
    // from one meant to open it.
    wasOpen = list;
    closeList();
    // Has to be asked before the scripts and the row change below, since click() wants to know
    // whether the cell was current before this press.
    const bool wasCurrent = hit.row > 0 && hit.row == dw.GetRow() && hit.object && hit.object == currentCell();
    dw.fire(dw.lbuttondown, x, y, hit.row, object);
    // Either event may delete the control, so alive is asked after each, before dw is touched
    // again. An answer of 1 from clicked stops the press here: no row or column changes.
    if (!alive || dw.fire(dw.clicked, x, y, hit.row, object) == 1 || !alive)
        return;
    // The scripts may have changed what stands here.
    arrange();
    const auto now = at(point);
    // Row and name must both match what was pressed, or the click would land on something the user
    // did not aim at. Empty space within the same row still makes that row current.
    if (!now.object || now.row != hit.row || now.object->name != object.name) {
        if (hit.row > 0 && now.row == hit.row && !now.object)
            run([&] { return dw.SetRow(hit.row); });
    } else {
        click(now, point, wasCurrent);
    }
    if (alive)
        sync();
}

// Goes from the row to the column to the value. After SetRow and SetColumn it reads the position
// back instead of relying on their answer, because a script may refuse the move or go elsewhere;
// then the click ends there.
void DataWindow::View::click(const Hit& hit, const QPoint& point, bool wasCurrent) {
    const QPointer alive(&dw);
    const long row = hit.row;
    const auto cell = *hit.object; // scripts may change the layout
    if (cell.kind == LayoutObject::Button || cell.border == 6) {
        // release() compares these with what lies under the pointer then, and the repaint shows
        // the pressed state at once.
        pressedName = cell.name;
        pressedRow = row;
        dw.viewport()->update();
    }
    // Row 0 stands for everything outside the rows, such as headings: there is no cell to enter.
    if (row == 0)
        return;
    if (row != dw.GetRow()) {
        run([&] { return dw.SetRow(row); });
        if (!alive || dw.GetRow() != row)
            return;
    }
    // The row has changed by now, so a click on a text or on a column that takes no input still
    // selects its row.
    if (cell.kind != LayoutObject::Column || !dw.isEnterable(row, cell.column))
        return;
    if (dw.GetColumn() != cell.column) {
        run([&] { return dw.SetColumn(cell.column); });
        if (!alive || dw.GetColumn() != cell.column || dw.GetRow() != row)
            return;
    }
    // A lambda, so the value is read when it is needed, after the scripts of SetRow and SetColumn
    // have run.
    const auto stored = [&] { return dw.item(row, cell.column).toString().text(); };
    if (cell.edit.kind == EditStyle::CheckBox) {
        // Anything but the on value counts as off: a null or unknown value becomes on with the
        // first click.
        choose(stored() == cell.edit.on ? cell.edit.off : cell.edit.on);
    } else if (cell.edit.kind == EditStyle::Radio) {
        // Place n belongs to code n, so both must keep the same order. A click on the button
        // already chosen changes nothing and fires no script through choose().
        const auto places = Painter::choices(cell, hit.place);
        for (int n = 0; n < places.size(); ++n)
            if (places[n].contains(point) && cell.edit.codes[static_cast<size_t>(n)].stored != stored())
                return choose(cell.edit.codes[static_cast<size_t>(n)].stored);
    } else if (isList(cell) && !(wasOpen && wasCurrent)) {
        // In a grid the first click only goes there.
        const bool onArrow = point.x() > hit.place.right() - Painter::arrowWidth;
        if (dw.layout().style != Layout::Grid || wasCurrent || onArrow) {
            // Comes before openList(), because sync() drops the editor of the cell just left and
            // closes a list that belongs to another cell.
            sync();
            openList();
        }
    }
}

void DataWindow::View::release(QMouseEvent& event) {
    const auto point = event.position().toPoint();
    const QPointer alive(&dw);
    // The end of a drag is no click: neither lbuttonup nor buttonclicked is fired.
    if (!resized.isEmpty()) {
        resized.clear();
        return;
    }
    arrange();
    const auto hit = at(point);
    const auto object = describe(hit.object);
    const long x = Units::x(point.x()), y = Units::y(point.y());
    if (event.button() == Qt::RightButton) {
        dw.fire(dw.rbuttonup, x, y, hit.row, object);
        return;
    }
    // Both are emptied before a script runs, so no later release can find an old press.
    const auto name = std::exchange(pressedName, {});
    const long row = std::exchange(pressedRow, 0);
    dw.viewport()->update();
    dw.fire(dw.lbuttonup, x, y, hit.row, object);
    // Pointer away, other row or other object: then the press is called off and only lbuttonup has
    // been fired.
    if (alive && object.type == QLatin1String("button") && object.name == name && hit.row == row)
        dw.fire(dw.buttonclicked, row, 0, object);
}

void DataWindow::View::doubleClick(QMouseEvent& event) {
    arrange();
    const auto point = event.position().toPoint();
    // On a heading's edge a double click belongs to resizing and fires nothing.
    if (event.button() != Qt::LeftButton || edgeAt(point))
        return;
    const auto hit = at(point);
    const QPointer alive(&dw);
    // Qt sends the double click in place of the second press, so neither lbuttondown nor clicked
    // is fired a second time.
    dw.fire(dw.doubleclicked, Units::x(point.x()), Units::y(point.y()), hit.row, describe(hit.object));
    if (alive)
        sync();
}

void DataWindow::View::move(QMouseEvent& event) {
    arrange();
    const auto point = event.position().toPoint();
    if (!resized.isEmpty()) {
        // Looked up by name on each move, since the layout may have changed since the press and a
        // kept pointer could be stale.
        if (auto* column = dw.changeLayout().find(resized)) {
            const int left = objectPlace(firstRow(), *column).left();
            // With left at 100, an offset of 2 and the pointer at 248 the column gets 150 pixels,
            // turned into layout units before the lower limit applies.
            dw.changeLayout().setColumnWidth(*column, std::max(narrowest, Units::x(point.x() + resizeOffset - left)));
            arrangeLater();
        }
        // Also when the column is gone: during a drag no mousemove event reaches the script.
        return;
    }
    dw.viewport()->setCursor(edgeAt(point) ? Qt::SplitHCursor : Qt::ArrowCursor);
    // Moves come in great numbers; without a script the search for the object below is spared.
    if (!dw.mousemove.isScripted())
        return;
    const auto hit = at(point);
    dw.fire(dw.mousemove, Units::x(point.x()), Units::y(point.y()), hit.row, describe(hit.object));
}

// The column whose right edge can be dragged here, in the headings of a grid.
const LayoutObject* DataWindow::View::edgeAt(const QPoint& point) const {
    // Only above the body, where the headings are; within the rows the same x is an ordinary
    // click.
    if (dw.layout().style != Layout::Grid || point.y() >= body().top())
        return nullptr;
    const auto values = context();
    for (const auto& object : dw.layout().objects) {
        // The edges come from the columns and computed fields of the detail band, not from the
        // heading texts. Row 0 asks for visibility apart from any record.
        if (object.band != Band::Detail || !Painter::isVisible(values, object, 0) ||
            (object.kind != LayoutObject::Column && object.kind != LayoutObject::Compute))
            continue;
        // Layout places do not know of scrolling: a right edge at 500 with the bar at 120 stands
        // at 380 on screen.
        const int right = Painter::place(object).right() - dw.horizontalScrollBar()->value();
        if (std::abs(right - point.x()) <= edgeWidth)
            return &object;
    }
    return nullptr;
}

// The current cell ------------------------------------------------------------------------------------

const LayoutObject* DataWindow::View::currentCell() const {
    const long row = dw.GetRow();
    const int column = dw.GetColumn();
    // Rows and columns count from 1, so 0 means there is none. Callers must expect null, and the
    // pointer they get holds only until the layout changes.
    if (row < 1 || column < 1 || !dw.isEnterable(row, column))
        return nullptr;
    const auto values = context();
    // If a column stands in the layout more than once, the first one visible in this row is the
    // current cell.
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
        if (dw.isEnterable(row, object->column)) {
            // The column number is copied, because scripts run by SetColumn may change the layout
            // that object points into.
            run([&, column = object->column] { return dw.SetColumn(column); });
            return;
        }
}

void DataWindow::View::dropEditor() {
    if (!editor)
        return;
    auto* old = editor.data();
    // Cleared before the focus moves, so that anything called back from here already finds no
    // editor.
    editor = nullptr;
    // Must be asked before the editor is hidden, as hiding takes the focus away from it.
    const bool hadFocus = hasFocus();
    // While the proxy is set, setFocus() would hand the focus straight back to the old editor.
    dw.setFocusProxy(nullptr);
    if (hadFocus)
        dw.setFocus(Qt::NoFocusReason);
    old->hide();
    old->deleteLater(); // it may be telling of a keystroke right now
}

// Brings list and editor in line with the current cell and may be called at any time. Setting text
// or focus can lead back here, so isSyncing turns such calls away. No return may stand between
// setting and clearing it, or all later calls would do nothing.
void DataWindow::View::sync() {
    if (isSyncing || !dw.definition())
        return;
    isSyncing = true;
    arrange();
    // A list lives only as long as the control has the focus and its own cell is current.
    if (list && (!hasFocus() || listCell != CellId{dw.GetRow(), dw.GetColumn()}))
        closeList();
    const auto* cell = dw.isEnabled() && !Preview::of(dw) ? currentCell() : nullptr;
    // Check boxes, radio buttons and pure lists do without an editor. A text cell without focus
    // has one only while an edit is under way, so that typed text is not lost.
    if (cell && (isChoice(cell->edit) || isList(*cell) || (!hasFocus() && !dw.isEditing())))
        cell = nullptr;
    // Compared by row and name, not by pointer, so an editor survives a changed layout as long as
    // its cell is the same.
    const bool fits = cell && editor && editorRow == dw.GetRow() && editorCell == cell->name;
    if (!fits)
        dropEditor();
    if (cell) {
        const auto& column = dw.definition()->columns[static_cast<size_t>(cell->column - 1)];
        const InputRule rule(column, cell->edit);
        if (!editor) {
            // Decides on the drop-down arrow: lists and codes have it, a date only if a script
            // handles dropdown.
            const bool drops = cell->edit.kind == EditStyle::List || cell->edit.kind == EditStyle::Codes ||
                               (rule.kind == InputRule::Date && dw.dropdown.isScripted());
            // The editor decides nothing itself: keys, text, arrow and mouse come back through
            // these callbacks. key() runs first, and its answer tells the editor whether the key
            // is used up.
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
            editor->setText(dw.GetText().text());
            // From here on focus given to the DataWindow lands in the editor.
            dw.setFocusProxy(editor);
            editor->setGeometry(objectPlace(editorRow, *cell));
            editor->show();
            editor->lower();
            if (hasFocus())
                editor->setFocus(Qt::OtherFocusReason);
            editor->selectAll();
        } else if (const auto text = dw.GetText().text(); editor->text() != text) {
            // Set only when it differs, as after a script changed the value; otherwise each
            // keystroke would lose the cursor and select everything.
            editor->setText(text);
            editor->selectAll();
        }
        // Scrolled away it keeps the focus and what was typed.
        const auto place = objectPlace(editorRow, *cell);
        const auto inside = body();
        // Moved far above instead of hidden, because a hidden widget would lose the focus.
        editor->setGeometry(place.intersects(inside) ? place : place.translated(0, -10000));
        // The mask cuts off what reaches beyond the body. It is in the editor's own coordinates:
        // with the editor at y 40 and the body from 50 on, its upper 10 pixels are masked.
        if (inside.contains(place) || !place.intersects(inside))
            editor->clearMask();
        else
            editor->setMask(QRegion(inside.translated(-place.topLeft())));
    }
    isSyncing = false;
    dw.viewport()->update();
}

void DataWindow::View::typed(const QString& text) {
    const QPointer alive(&dw);
    // Kept to notice below whether a script went to another row; then the list is left alone.
    const long row = dw.GetRow();
    showRow(row); // it may have been scrolled away
    if (const auto* cell = currentCell())
        showObject(*cell);
    run([&] {
        dw.type(text);
        return 0;
    });
    if (!alive)
        return;
    // This may have replaced or dropped the editor, which is why both cell and editor are asked
    // for anew below.
    sync();
    // A field with a list shows while typing what it could mean.
    const auto* cell = currentCell();
    if (!cell || dw.GetRow() != row || cell->edit.kind != EditStyle::List || !editor)
        return;
    const auto* child = dw.child(cell->column);
    if (!child || child->RowCount() == 0)
        return closeList();
    if (!list)
        openList();
    // openList() need not succeed, so the list is asked for once more before it is told which
    // entry the text means.
    if (list)
        list->refresh(entryOfText(*cell, text));
}

void DataWindow::View::choose(const QString& data) {
    const QPointer alive(&dw);
    run([&] {
        dw.choose(data);
        return 0;
    });
    if (alive)
        sync();
}

// Keys ------------------------------------------------------------------------------------------------

std::vector<const LayoutObject*> DataWindow::View::tabOrder() const {
    std::vector<const LayoutObject*> order;
    for (const auto& object : dw.layout().objects)
        if (object.kind == LayoutObject::Column && object.tab > 0 && object.band == Band::Detail)
            order.push_back(&object);
    // Stable, so equal tab values keep their order in the layout: 20, 10, 20 gives 10, then the
    // first 20, then the second. Objects with tab 0 are left out.
    std::stable_sort(order.begin(), order.end(), [](const auto* a, const auto* b) { return a->tab < b->tab; });
    return order;
}

bool DataWindow::View::goTo(long row, int column) {
    const QPointer alive(&dw);
    run([&] {
        // The column changes only if the row did: if SetRow is refused, the old cell stays
        // current. The answer is true even then, since the key has been used.
        if (row == dw.GetRow() || dw.SetRow(row) == 1)
            dw.SetColumn(column);
        return 0;
    });
    if (alive)
        sync();
    return true;
}

// Tab: the next column that takes input, after the last one the next row's first.
bool DataWindow::View::moveColumn(int direction) {
    const auto order = tabOrder();
    const int count = static_cast<int>(order.size());
    // If the current column is not in the order, the first step leads to place 0 going forward or
    // to the last one going back.
    int place = direction > 0 ? -1 : count;
    for (int n = 0; n < count; ++n)
        if (order[static_cast<size_t>(n)]->column == dw.GetColumn())
            place = n;
    const auto values = context();
    // Without a row or any tab column the loop does not run and the focus leaves the control.
    for (long row = dw.GetRow(); row >= 1 && row <= dw.RowCount() && count; row += direction) {
        for (place += direction; place >= 0 && place < count; place += direction) {
            const auto& object = *order[static_cast<size_t>(place)];
            if (dw.isEnterable(row, object.column) && Painter::isVisible(values, object, row))
                return goTo(row, object.column);
        }
        // The next row starts outside its range again: of three columns, forward from place 2 in
        // row 5 leads to place 0 in row 6.
        place = direction > 0 ? -1 : count;
    }
    return leave(direction > 0);
}

// Beyond the last cell the next control has its turn.
bool DataWindow::View::leave(bool forward) {
    const QPointer alive(&dw);
    // Refused text keeps the focus here; true tells the caller that the key is used up.
    if (run([&] { return dw.AcceptText(); }) != 1 || !alive)
        return true;
    // Has to go first, so that the search for the next control starts at the DataWindow and not at
    // its editor.
    dropEditor();
    dw.QAbstractScrollArea::focusNextPrevChild(forward);
    if (alive)
        sync();
    return true;
}

bool DataWindow::View::moveRow(long by) {
    const long count = dw.RowCount();
    if (count == 0)
        return false;
    // At the ends the move is cut short: from row 9 of 10, five further is row 10.
    const long row = std::clamp(dw.GetRow() + by, 1L, count);
    const QPointer alive(&dw);
    if (row == dw.GetRow()) {
        run([&] { return dw.AcceptText(); });
        if (alive)
            sync();
        // With a single row the key had nowhere to go and is left to others.
        return count > 1;
    }
    run([&] { return dw.SetRow(row); });
    // The column may take no input in the new row; then the first that does is entered.
    if (alive && !currentCell())
        enterFirstCell();
    if (alive)
        sync();
    return true;
}

bool DataWindow::View::key(QKeyEvent& event) {
    if (auto* preview = Preview::of(dw))
        return preview->key(event);
    arrange();
    const QPointer alive(&dw);
    const int key = event.key();
    // Arrows on the number pad carry this modifier and would otherwise count as modified keys.
    const auto modifiers = event.modifiers() & ~Qt::KeypadModifier;
    const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
    if (isEnter && dw.fire(dw.keyenter) == 1)
        return true;
    if (!alive)
        return true;

    if (list) {
        if (key == Qt::Key_Escape) {
            closeList();
            return true;
        }
        const bool isTab = key == Qt::Key_Tab || key == Qt::Key_Backtab;
        if (isEnter || isTab) {
            // An entry counts only if the user moved in the list; otherwise 0, and Enter or Tab
            // closes it without choosing.
            const long entry = hasMovedInList ? list->current() : 0;
            if (entry > 0)
                chooseEntry(entry);
            if (!alive)
                return true;
            closeList();
            // Enter is spent by choosing. Tab goes on to the next column, and so does Enter to the
            // next row if nothing was chosen.
            if (isEnter && entry > 0)
                return true;
        } else if (!(modifiers & Qt::AltModifier) && list->key(event)) {
            return true;
        }
    }

    const auto* cell = currentCell();
    const int across = std::max(1, dw.layout().across);
    // At least one row, and no division by zero for a row without height. A body of 400 with rows
    // of 30 gives 13; with two records across, a page is 26 rows.
    const int page = std::max(1, body().height() / std::max(1, rowPlace(std::max(1L, firstRow())).height()));
    switch (key) {
    case Qt::Key_Tab:
        return modifiers & Qt::ControlModifier ? false : moveColumn(modifiers & Qt::ShiftModifier ? -1 : 1);
    case Qt::Key_Backtab:
        return moveColumn(-1);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // In a field of several lines Enter belongs to the text, so false leaves it to the editor.
        return editor && editor->hasLines() ? false : moveRow(across);
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const int direction = key == Qt::Key_Up ? -1 : 1;
        if (modifiers & Qt::AltModifier) {
            toggleList();
            return true;
        }
        // Within several lines the arrows move the cursor until it stands at the start or the end
        // of the text.
        if (editor && editor->hasLines() && !(direction < 0 ? editor->isAtStart() : editor->isAtEnd()))
            return false;
        if (cell && isList(*cell) && dw.RowCount() <= across) { // no other row to go to
            openList();
            return true;
        }
        return moveRow(direction * across);
    }
    case Qt::Key_PageUp:
        return moveRow(-page * across);
    case Qt::Key_PageDown:
        return moveRow(page * across);
    case Qt::Key_Left:
    case Qt::Key_Right: {
        const int direction = key == Qt::Key_Left ? -1 : 1;
        // With a modifier, as in selecting with Shift, or inside the text the key stays with the
        // editor.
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
    default:
        break;
    }
    // Letters look for an entry of the list.
    if (cell && isList(*cell) && !event.text().isEmpty() && event.text()[0].isPrint() &&
        !(modifiers & (Qt::ControlModifier | Qt::AltModifier))) {
        if (!list)
            openList();
        if (list)
            list->search(event.text());
        return true;
    }
    return false;
}

// Left and Right at the edge of the text: the neighbour in the same row.
bool DataWindow::View::moveWithin(int direction) {
    const auto order = tabOrder();
    const int count = static_cast<int>(order.size());
    // If the current column is not found, place ends at count: Left then starts with the last
    // column, Right finds nothing.
    int place = 0;
    while (place < count && order[static_cast<size_t>(place)]->column != dw.GetColumn())
        ++place;
    for (place += direction; place >= 0 && place < count; place += direction)
        if (dw.isEnterable(dw.GetRow(), order[static_cast<size_t>(place)]->column))
            return goTo(dw.GetRow(), order[static_cast<size_t>(place)]->column);
    return true;
}

bool DataWindow::View::scrollAcross(int direction) {
    auto* bar = dw.horizontalScrollBar();
    bar->setValue(bar->value() + direction * bar->singleStep());
    // True even at the end of the way; false only if there is nothing to scroll at all.
    return bar->maximum() > 0;
}

bool DataWindow::View::stepRadio(const LayoutObject& cell, int direction) {
    const auto stored = dw.item(dw.GetRow(), cell.column).toString().text();
    const auto& codes = cell.edit.codes;
    const int count = static_cast<int>(codes.size());
    // With no matching code stored, Right takes the first choice and Left the last. Past either
    // end the step goes on to the neighbouring column.
    int place = direction > 0 ? -1 : count;
    for (int n = 0; n < count; ++n)
        if (codes[static_cast<size_t>(n)].stored == stored)
            place = n;
    place += direction;
    if (place < 0 || place >= count)
        return moveWithin(direction);
    // Copied, because cell lies in the layout and the scripts run by choose() may change it.
    choose(QString(codes[static_cast<size_t>(place)].stored));
    return true;
}
