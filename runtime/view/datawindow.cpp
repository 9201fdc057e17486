/*
 * Connects Qt's scroll area and the engine with the View, which arranges, paints and edits. Qt's
 * events are passed on to the View, and the engine's reports come in through changed, which mostly
 * asks for a later arrangement. Whoever needs a row or a place at once calls arrange first. Keys
 * and composed text are offered to the View, and what it doesn't use ends in texttyped. The base
 * classes are built before `view`, so handlers that may run that early test it.
 */
#include "runtime/view/datawindow.h"

#include "runtime/print/preview.h"
#include "runtime/view/argumentbox.h"
#include "runtime/view/view.h"
#include "runtime/window/input.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTransform>

DataWindow::DataWindow(QWidget* parent, const QString& dataObject, const QRect& place)
    : QAbstractScrollArea(parent), Control(this, parent, place), view(std::make_unique<View>(*this)) {
    declareEvents();
    setFocusPolicy(Qt::StrongFocus);
    setFrameShape(QFrame::StyledPanel);
    viewport()->setMouseTracking(true);
    // Qt no longer clears the background, so View::paint has to fill the whole region it is given.
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    // Refused scrolling leaves the bar where it was.
    connect(verticalScrollBar(), &QScrollBar::actionTriggered, this, [this] {
        // The signal comes before the bar's value changes: sliderPosition is where it would go,
        // value where it still is. Setting the first back to the second cancels the step.
        auto* bar = verticalScrollBar();
        if (scrollvertical.isScripted() && fire(scrollvertical, Units::y(bar->sliderPosition())) == 1)
            bar->setSliderPosition(bar->value());
    });
    verticalScrollBar()->installEventFilter(this);
    // Comes last, when the events are declared and the View stands. The call is qualified because
    // an override in a derived class can't be reached from a constructor.
    if (!dataObject.isEmpty())
        DataWindow::setDataObject(dataObject);
}

// Defined here because the header only declares View, and unique_ptr needs the whole type to
// delete it.
DataWindow::~DataWindow() = default;

void DataWindow::declareEvents() {
    declare("clicked", clicked);
    declare("rbuttondown", rbuttondown);
    declare("rbuttonup", rbuttonup);
    declare("buttonclicked", buttonclicked);
    declare("scrollvertical", scrollvertical);
    declare("editchanged", editchanged);
    declare("itemchanged", itemchanged);
    declare("itemerror", itemerror);
    declare("itemfocuschanged", itemfocuschanged);
    declare("retrieveend", retrieveend);
    declare("updatestart", updatestart);
    declare("dberror", dberror);
    // By their names these mean where the user stands, and do no more than he could there.
    declare("doubleclicked", doubleclicked, [this] { doubleclicked(0, 0, GetRow(), {}); });
    // The current row is both the old and the new one for rowfocuschanging, whose 1 stops the
    // event here, too. Without a row nothing happens.
    declare("rowfocuschanged", rowfocuschanged, [this] {
        const long row = GetRow();
        if (row > 0 && rowfocuschanging(row, row) != 1)
            rowfocuschanged(row);
    });
    declare("ue_dropdown", dropdown, [this] {
        if (view->currentCell())
            dropdown();
    });
}

// Qt repaints the viewport when updates are enabled again, so changes made meanwhile do appear.
void DataWindow::SetRedraw(bool redraw) {
    viewport()->setUpdatesEnabled(redraw);
    if (!redraw)
        Script::atEnd(this, [this] { viewport()->setUpdatesEnabled(true); });
}

void DataWindow::SetRowFocusIndicator(bool shown) {
    view->rowIndicator = shown;
    viewport()->update();
}

void DataWindow::HScrollBar(bool shown) {
    setHorizontalScrollBarPolicy(shown ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
}

void DataWindow::VScrollBar(bool shown) {
    setVerticalScrollBarPolicy(shown ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
}

void DataWindow::Border(bool shown) { setFrameShape(shown ? QFrame::StyledPanel : QFrame::NoFrame); }

// The Enter itself is swallowed by the 1; only the Tab sent in its place has an effect.
void DataWindow::enterAsTab() {
    keyenter = [this] {
        Send(Handle(*this), 256, Keyboard::Tab);
        return 1;
    };
}

// A text that AcceptText refuses also gives 1: Enter counts as used, and the user stays in the
// field.
long DataWindow::enterNextText(const std::function<void()>& add) {
    if (view->moveToText() || AcceptText() != 1)
        return 1;
    // Only a last row that is no longer untouched gets another below it. In row 5 of 5 with
    // something entered `add` runs; in row 3 of 5, or in a row 5 that is still New, the result is
    // 0.
    if (!add || GetRow() < RowCount() || GetItemStatus(GetRow(), 0) == New)
        return 0;
    add();
    return 1;
}

void DataWindow::setRowColors(const QColor& first, const QColor& second) {
    view->rowColors[0] = first;
    view->rowColors[1] = second;
    viewport()->update();
}

void DataWindow::setSelectionColor(const QColor& color) {
    view->selection = color;
    viewport()->update();
}

// SetRow comes first because it can be refused; then nothing has been scrolled or entered.
long DataWindow::startRow(long row) {
    if (SetRow(row) != 1)
        return -1;
    horizontalScrollBar()->setValue(0);
    view->enterFirstCell();
    view->sync(); // keys that wait already are for this row
    return 1;
}

// The focus moves only after the row has been accepted, so a refusal leaves the keys where they
// were.
long DataWindow::enterRow(long row) {
    if (startRow(row) != 1)
        return -1;
    SetFocus();
    return 1;
}

// While a preview is open, paging belongs to it, and so does the result.
long DataWindow::ScrollNextPage() {
    if (auto* preview = Preview::of(*this))
        return preview->scrollPages(1);
    return view->scrollPage(1);
}

long DataWindow::ScrollPriorPage() {
    if (auto* preview = Preview::of(*this))
        return preview->scrollPages(-1);
    return view->scrollPage(-1);
}

// An arrangement may still be waiting from arrangeLater, and the first row would be the old one
// without this.
long DataWindow::firstRowOnPage() const {
    view->arrange();
    return view->firstRow();
}

bool DataWindow::isPressed() const { return Input::isPressed(*this); }
bool DataWindow::isUnseen() const { return Input::hasCutWord() && !isPressed(); }
bool DataWindow::isListPressed() const { return view->list && Input::isPressed(*view->list); }

// A number goes before the name: 3 is looked up as "#3". The View reckons from the viewport's
// corner, the caller from that of the control, hence the shift. An unknown object gives an empty
// rectangle.
QRect DataWindow::cellRect(long row, const ColumnName& object) const {
    view->arrange();
    const auto* found = layout().find(object.number ? '#' + QString::number(object.number) : object.name);
    if (!found)
        return {};
    return view->objectPlace(row, *found).translated(viewport()->pos());
}

// The row is shown even if the object isn't found.
void DataWindow::bringIntoView(long row, const ColumnName& object) {
    view->arrange();
    view->showRow(row);
    if (const auto* found = layout().find(object.number ? '#' + QString::number(object.number) : object.name))
        view->showObject(*found);
}

// What the engine reports ------------------------------------------------------------------------------

void DataWindow::changed(Change change, long row) {
    if (!view)
        return; // still being constructed
    Preview::follow(*this, change, row);
    view->arrangeLater();
    // List, editor and sideways position belong to the old object and go at once, before
    // showCurrent looks for a current cell.
    if (change == Change::Object) {
        view->closeList(); // its rows are gone
        view->dropEditor();
        horizontalScrollBar()->setValue(0);
    }
    if (change == Change::Refused && view->editor)
        view->editor->refused();
    // These are the changes after which the current cell may stand elsewhere.
    if (change == Change::Current || change == Change::Object || change == Change::Order)
        showCurrent();
    // Every other change is passed on, Refused among them, so a listener can't conclude that the
    // record really is another.
    if (change != Change::Items && change != Change::Edit)
        emit recordChanged();
}

// Before it is on screen, its size says nothing about what can be seen.
void DataWindow::showCurrent() {
    // While hidden this only leaves a note, and showEvent calls again. A current row that
    // isUnderHand reports isn't scrolled either.
    view->hasToShow = !isVisible();
    if (view->hasToShow || GetRow() < 1 || view->isUnderHand(GetRow()))
        return;
    view->showRow(GetRow());
    if (const auto* cell = view->currentCell())
        view->showObject(*cell);
}

void DataWindow::showEvent(QShowEvent* event) {
    QAbstractScrollArea::showEvent(event);
    if (view->hasToShow)
        showCurrent();
}

void DataWindow::showError(const QString& caption, const QString& text) { MessageBox(caption, text, Icon::StopSign); }

bool DataWindow::askArguments(std::vector<Any>& arguments) { return askForArguments(*definition(), arguments); }

// The names are compared exactly, in lower case. The scroll position is given in units, not
// pixels, and an unknown name gives an empty text.
QString DataWindow::screenProperty(const QString& name) const {
    if (name == QLatin1String("firstrowonpage"))
        return QString::number(firstRowOnPage());
    if (name == QLatin1String("horizontalscrollposition"))
        return QString::number(Units::x(horizontalScrollBar()->value()));
    return {};
}

// What Qt reports --------------------------------------------------------------------------------------

// Enter and Esc close an open list. Where the user types beside it, Enter means the text.
bool DataWindow::keepsKey(long code) const {
    // While there are letters every key is kept, whatever its code.
    return !view->letters.isEmpty() ||
           (view->list && (code == Keyboard::Esc || (code == Keyboard::Enter && !view->editor)));
}

bool DataWindow::hasNextCell() const {
    long row = 0;
    return view->fieldBeyond(row, 1);
}

void DataWindow::left() { view->arrangeLater(); }

// After false Qt delivers Tab to keyPressEvent like any other key, and so to the View.
bool DataWindow::focusNextPrevChild(bool) { return false; } // Tab moves between the cells

void DataWindow::focusInEvent(QFocusEvent* event) {
    QAbstractScrollArea::focusInEvent(event);
    // A click goes where it falls, and an editor that ends gives back what was here before.
    if (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::NoFocusReason)
        return view->arrangeLater();
    // Reached when the focus comes in another way, such as by Tab: then there must be a cell for
    // the keys to go to.
    if (!view->currentCell())
        view->enterFirstCell();
    view->sync(); // at once: a key may be on its way
    // Behind this event Qt tells the input method the place of the grid, and that of the field when it moves.
    if (QWidget* const field = view->editor ? view->editor->focusProxy() : nullptr)
        QCoreApplication::postEvent(field, new QMoveEvent(field->pos(), field->pos()));
}

void DataWindow::focusOutEvent(QFocusEvent* event) {
    QAbstractScrollArea::focusOutEvent(event);
    viewport()->update();
}

void DataWindow::changeEvent(QEvent* event) {
    QAbstractScrollArea::changeEvent(event);
    if (event->type() == QEvent::EnabledChange && view)
        view->arrangeLater();
}

// Arranged at once, not through arrangeLater, so the paint event that follows finds places for the
// new size.
void DataWindow::resizeEvent(QResizeEvent*) {
    view->isStale = true;
    view->arrange();
    view->sync();
}

void DataWindow::paintEvent(QPaintEvent* event) {
    QPainter painter(viewport());
    view->paint(painter, event->region());
}

// Qt's own version, which would repaint the viewport, isn't called; that is left to
// View::scrolled.
void DataWindow::scrollContentsBy(int, int) {
    if (view)
        view->scrolled();
}

// `offered` is the event that the View has already seen through the editor, and it mustn't act on
// it twice. The exchange clears it in any case, so that a later event at the same address isn't
// taken for it.
void DataWindow::keyPressEvent(QKeyEvent* event) {
    // The editor has offered it already.
    if (std::exchange(view->offered, nullptr) != event && view->key(*event))
        return;
    // Only text that begins with a printable character counts. Anything else is ignored, which
    // lets Qt offer the key to the parent.
    const QString text = event->text();
    if (texttyped.isScripted() && !text.isEmpty() && text.front().isPrint())
        fire(texttyped, text);
    else
        event->ignore();
}

void DataWindow::inputMethodEvent(QInputMethodEvent* event) {
    view->composed = event->preeditString();
    viewport()->update();
    // The candidates stand beside the cell, not where an editor was before.
    const QPoint place = mapTo(QWidget::window(), QPoint());
    QGuiApplication::inputMethod()->setInputItemTransform(QTransform::fromTranslate(place.x(), place.y()));
    updateMicroFocus(Qt::ImCursorRectangle);
    // Letters still being composed are only painted. They count once committed, and only while the
    // focus is here.
    if (event->commitString().isEmpty() || !QWidget::hasFocus())
        return;
    // Committed text takes the way of a typed key: first the View's search, then texttyped.
    if (!view->search(event->commitString()))
        fire(texttyped, event->commitString());
}

// The whole current cell stands for the cursor, in pixels of this control, so that the input
// method puts its window beside it.
QVariant DataWindow::inputMethodQuery(Qt::InputMethodQuery query) const {
    if (query == Qt::ImCursorRectangle)
        if (const auto* cell = view->currentCell())
            return view->objectPlace(GetRow(), *cell).translated(viewport()->pos());
    return QAbstractScrollArea::inputMethodQuery(query);
}

// This only watches: the result is that of the base class, so the bar still gets its press and
// release.
bool DataWindow::eventFilter(QObject* receiver, QEvent* event) {
    if (receiver == verticalScrollBar() &&
        (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonRelease))
        view->holdBar(event->type() == QEvent::MouseButtonPress);
    return QAbstractScrollArea::eventFilter(receiver, event);
}

// True ends the handling of mouse events here, so the mouse handlers of the base class don't run.
// The other events must go on to the base class, which calls paintEvent and resizeEvent for the
// viewport.
bool DataWindow::viewportEvent(QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
        view->mouse(static_cast<QMouseEvent&>(*event));
        return true;
    case QEvent::ToolTip:
        return view->showTip(static_cast<QHelpEvent&>(*event)) || QAbstractScrollArea::viewportEvent(event);
    default:
        return QAbstractScrollArea::viewportEvent(event);
    }
}
