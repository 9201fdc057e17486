#include "runtime/view/celleditor.h"

#include "runtime/look/field.h"
#include "runtime/values/width.h"
#include "runtime/view/painter.h"
#include "runtime/view/words.h"
#include "runtime/window/rulededit.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPainter>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextLayout>
#include <QToolTip>

namespace {
// Qt 6.4 takes the first format of what is pasted, also where there is none: nothing has been copied, or by a program
// that has ended.
class Lines : public QPlainTextEdit {
public:
    using QPlainTextEdit::QPlainTextEdit;

protected:
    void insertFromMimeData(const QMimeData* source) override {
        if (!source->formats().isEmpty())
            QPlainTextEdit::insertFromMimeData(source);
    }
};
} // namespace

CellEditor::CellEditor(QWidget* parent, const InputRule& rule, int rows, bool hasArrow, Owner owner)
    : QWidget(parent), rule(rule), owner(std::move(owner)), hasArrow(hasArrow) {
    QWidget* field = nullptr;
    if (rows > 1) {
        field = lines = new Lines(this);
        lines->setFrameShape(QFrame::NoFrame);
        lines->setTabChangesFocus(false);
        lines->document()->setDocumentMargin(1);
        lines->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        connect(lines, &QPlainTextEdit::textChanged, this, &CellEditor::shape);
    } else {
        field = line = new QLineEdit(this);
        line->setFrame(false);
        // The font stands a little lower in a field than the painter puts it. It goes up without a margin below, which
        // would cut the commas of large letters.
        line->setTextMargins(Words::padding - 3, -3, Words::padding - 4, 0);
        connect(line, &QLineEdit::textEdited, this, &CellEditor::shape);
    }
    field->setContextMenuPolicy(Qt::PreventContextMenu); // the control's own, if any
    field->installEventFilter(this);
    setFocusProxy(field);
    setFocusPolicy(Qt::ClickFocus);
    field->setFocusPolicy(Qt::ClickFocus);
    setCursor(hasArrow ? Qt::ArrowCursor : Qt::IBeamCursor);
    if (rule.kind != InputRule::Text) {
        field->setInputMethodHints(Qt::ImhPreferNumbers);
        field->setAcceptDrops(false);
    }
}

void CellEditor::begin(const QString& text) {
    const bool isOther = std::exchange(accepted, QString(text)) != text;
    hasTyped = isClicked = false;
    if (isOther)
        hasTypedCommas = false;
    if (line) {
        line->setText(text);
        selectAll();
    } else if (isOther) {
        const QSignalBlocker quiet(lines);
        lines->setPlainText(text);
        lines->moveCursor(QTextCursor::End);
    }
}

void CellEditor::goOn() {
    hasTyped = true;
    if (line)
        line->end(false);
}

void CellEditor::refused() {
    if (rule.kind != InputRule::Text)
        begin(accepted);
}

// With the cursor in front, so that a long text shows its beginning.
void CellEditor::selectAll() {
    line->setSelection(static_cast<int>(line->text().size()), -static_cast<int>(line->text().size()));
}

// But for letters that stand over what was marked.
void CellEditor::noteSelection() {
    if (lines) {
        if (!lines->textCursor().block().layout()->preeditAreaText().isEmpty())
            return;
        from = lines->textCursor().selectionStart();
        marked = lines->textCursor().selectionEnd() - from;
        return;
    }
    if (line->text() != accepted)
        return;
    from = line->hasSelectedText() ? line->selectionStart() : line->cursorPosition();
    marked = line->selectionLength();
    wasSelected = line->hasSelectedText() && line->selectedText() == accepted;
    wasBegun = wasSelected && line->cursorPosition() == 0; // as selectAll leaves it
}

void CellEditor::clicked(const QPoint& point) {
    isClicked = true;
    if (lines)
        select(point, point);
}

void CellEditor::select(const QPoint& from, const QPoint& to) {
    const auto inside = [&](const QPoint& point) { return focusProxy()->mapFrom(parentWidget(), point); };
    if (line) {
        const int start = line->cursorPositionAt(inside(from));
        line->setSelection(start, line->cursorPositionAt(inside(to)) - start);
        return;
    }
    auto cursor = lines->cursorForPosition(inside(from));
    cursor.setPosition(lines->cursorForPosition(inside(to)).position(), QTextCursor::KeepAnchor);
    lines->setTextCursor(cursor);
}

bool CellEditor::canUndo() const { return line ? line->isUndoAvailable() : lines->document()->isUndoAvailable(); }

void CellEditor::setLook(const QFont& font, Qt::Alignment align) {
    if (line) {
        line->setFont(font);
        line->setAlignment((align & Qt::AlignHorizontal_Mask) | Qt::AlignVCenter);
    } else {
        lines->setFont(font);
    }
}

bool CellEditor::isAtStart() const {
    return line ? !line->hasSelectedText() && line->cursorPosition() == 0 : lines->textCursor().atStart();
}

bool CellEditor::isAtEnd() const {
    return line ? !line->hasSelectedText() && line->cursorPosition() == line->text().size()
                : lines->textCursor().atEnd();
}

QString CellEditor::shown() const { return line ? line->text() : lines->toPlainText(); }

void CellEditor::restore() {
    if (line) {
        line->setText(accepted);
        wasBegun ? selectAll() : line->setSelection(from, marked);
        return;
    }
    lines->setPlainText(accepted);
    auto cursor = lines->textCursor();
    cursor.setPosition(from);
    cursor.setPosition(from + marked, QTextCursor::KeepAnchor);
    lines->setTextCursor(cursor);
}

// After each change by the user: the rule has its say before anybody hears of it.
void CellEditor::shape() {
    if (isComposing)
        return;
    QString now = shown();
    const bool isAsBefore = now == accepted; // typed once more, which counts as typing
    if (isAsBefore && !line)
        return;
    int cursor = line ? line->cursorPosition() : lines->textCursor().position();
    const QString typed = now;
    const QString added = line ? halfWidth(typed.mid(from, std::max(0, cursor - from))) : QString();
    hasTypedCommas |= added.contains(',');
    rule.shape(accepted, now, cursor, InputRule::Typing{hasTypedCommas, added.size() > 1});
    // In a number that has been pasted whole, or has a point, too, they part thousands for sure.
    if (!now.contains(',') || (Decimal::isNumber(now) && (added.size() > 1 || now.contains('.'))))
        hasTypedCommas = false;
    // A blank alone replaces nothing, but for words that the user has selected himself.
    if (wasSelected && (wasBegun || rule.kind != InputRule::Text) && !typed.isEmpty() && now.trimmed().isEmpty())
        now = accepted;
    if (!hasTyped)
        QToolTip::hideText(); // of the text that is being replaced
    tellWhatFits(*this, rule, typed, now);
    if (now != typed) {
        if (line) {
            line->setText(now);
            line->setCursorPosition(cursor);
        } else {
            const QSignalBlocker quiet(lines);
            lines->setPlainText(now);
            auto place = lines->textCursor();
            place.setPosition(std::min<int>(cursor, static_cast<int>(now.size())));
            lines->setTextCursor(place);
        }
    }
    if (now == accepted && !isAsBefore) {
        if (wasSelected) // the next character still replaces everything
            selectAll();
        return;
    }
    accepted = now;
    hasTyped = true;
    owner.typed(now); // may end this editor
}

// The first click, also where the cursor stands already. Later ones set the cursor, but in a date or beside the digits
// of a number nobody would go on typing.
bool CellEditor::takesAll() const {
    if (!line || hasTyped || line->hasSelectedText())
        return false;
    const int cursor = line->cursorPosition();
    const bool isBeside = cursor == 0 || cursor == line->text().size();
    return isFirstClick || rule.kind == InputRule::Date || (rule.kind == InputRule::Number && isBeside);
}

// Letters that are still being composed are no number, and replace no text: given up, they leave what was there, and
// marked what was.
bool CellEditor::compose(QInputMethodEvent& event) {
    isComposing = event.commitString().isEmpty();
    if (rule.kind != InputRule::Text)
        return isComposing;
    if (!isComposing)
        return false;
    QObject* const field = focusProxy();
    field->event(&event);
    if (event.preeditString().isEmpty() && marked > 0 && shown() != accepted)
        restore();
    isComposing = !event.preeditString().isEmpty();
    return true;
}

bool CellEditor::eventFilter(QObject* receiver, QEvent* event) {
    if (rule.kind != InputRule::Text && event->isSinglePointEvent() &&
        static_cast<QSinglePointEvent*>(event)->button() == Qt::MiddleButton)
        return true; // it would paste beside the digits
    switch (event->type()) {
    case QEvent::MouseButtonPress:
        isFirstClick = !std::exchange(isClicked, true);
        return !tellMouse(static_cast<QWidget&>(*receiver), static_cast<QMouseEvent&>(*event));
    case QEvent::MouseButtonRelease:
        if (takesAll())
            selectAll();
        else if (line && rule.kind == InputRule::Number && line->cursorPosition() == 0 && !line->hasSelectedText())
            line->end(false); // nobody goes on typing in front of what he has typed
        return !tellMouse(static_cast<QWidget&>(*receiver), static_cast<QMouseEvent&>(*event));
    case QEvent::MouseButtonDblClick:
        if (!tellMouse(static_cast<QWidget&>(*receiver), static_cast<QMouseEvent&>(*event)))
            return true;
        if (!line || rule.kind == InputRule::Text)
            return false;
        selectAll(); // the cents of an amount are no word of their own
        return true;
    case QEvent::KeyPress:
        break;
    case QEvent::InputMethod:
        if (!isComposing)
            noteSelection();
        return compose(static_cast<QInputMethodEvent&>(*event));
    case QEvent::InputMethodQuery: // the field would ask for one all the same
        if (rule.latin)
            static_cast<QInputMethodQueryEvent*>(event)->setValue(Qt::ImEnabled, false);
        return rule.latin;
    case QEvent::FocusIn: // what was selected before is so no more when the focus had left
        if (line && !hasTyped && static_cast<QFocusEvent*>(event)->reason() == Qt::OtherFocusReason)
            selectAll();
        [[fallthrough]];
    case QEvent::FocusOut:
        update();
        parentWidget()->parentWidget()->update(); // the frame around all cells shows it, too
        return false;
    default:
        return QWidget::eventFilter(receiver, event);
    }
    auto& key = static_cast<QKeyEvent&>(*event);
    isComposing = false;
    noteSelection();
    if (owner.key(key)) {
        key.accept();
        return true;
    }
    // The commas of a masked number come back: deleting steps over them. Where it is none, they are what is wrong.
    if (line && rule.kind == InputRule::Number && !rule.mask.isEmpty() && !line->hasSelectedText() &&
        Decimal::isNumber(line->text())) {
        const int at = line->cursorPosition();
        const int next = key.key() == Qt::Key_Backspace ? at - 1 : key.key() == Qt::Key_Delete ? at : -1;
        if (next >= 0 && line->text().mid(next, 1) == QLatin1String(",")) {
            from = next == at ? at + 1 : next;
            line->setCursorPosition(from);
            hasTypedCommas = false;
        }
    }
    // Unused ones climb to the window instead of ending in the field.
    if (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab ||
        (line && (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter))) {
        key.ignore();
        return true;
    }
    return false;
}

void CellEditor::resizeEvent(QResizeEvent*) {
    auto inside = rect().adjusted(1, 1, -1, -1);
    if (hasArrow)
        inside.setRight(inside.right() - Painter::arrowWidth + 2);
    if (line)
        line->setGeometry(inside);
    else
        lines->setGeometry(inside.adjusted(Words::padding - 2, 1, 2 - Words::padding, 0));
}

void CellEditor::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    const auto color = focusProxy()->hasFocus() ? Look::accent : Look::faint; // typed text waits without the focus
    Look::field(painter, rect(), Look::paper, color);
    if (hasArrow)
        Painter::arrow(painter, rect(), color);
}

void CellEditor::mousePressEvent(QMouseEvent* event) {
    if (tellMouse(*this, *event) && hasArrow)
        owner.arrow();
}

bool CellEditor::tellMouse(QWidget& receiver, const QMouseEvent& event) {
    QMouseEvent told(event.type(), receiver.mapTo(parentWidget(), event.position()), event.globalPosition(),
                     event.button(), event.buttons(), event.modifiers());
    owner.mouse(told);
    return isVisible();
}
