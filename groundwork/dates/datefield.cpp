/*
 * Edits a date as masked text and emits dateChanged when a valid date differs from the one told
 * last. While the text equals written, held is the date; any other text is parsed. hold() settles
 * a finished date: it sets held, rewrites the text and tells. The part selected by a click, a
 * separator or Up and Down is remembered in chosen, so that shape() notices when typing outgrows
 * it.
 */
#include "groundwork/dates/datefield.h"

#include "runtime/values/format.h"
#include "runtime/values/functions.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <utility>

namespace {
InputRule dateRule() {
    Definition::Column column;
    column.type = Schema::Date;
    EditStyle style;
    style.mask = "yyyy-mm-dd";
    return {column, style};
}

// The user comes back to what he was typing.
bool isPause(const QFocusEvent& event) {
    return event.reason() == Qt::PopupFocusReason || event.reason() == Qt::ActiveWindowFocusReason;
}
} // namespace

// told starts with the given date, so that one isn't announced.
DateField::DateField(QWidget* parent, const QDate& date)
    : RuledEdit("", parent), held(date), told(date), setOn(Today().date()) {
    rule = dateRule();
    setInputMethodHints(Qt::ImhPreferNumbers);
    setFrame(false);
    QPalette colors = palette();
    colors.setColor(QPalette::Base, Qt::transparent); // the field around it is grey when it is switched off
    setPalette(colors);
    connect(this, &QLineEdit::textEdited, this, [this] {
        setOn = Today().date();
        // 2017-01-05 is told at its tenth character, while 2017-1-5 waits for a later hold() or
        // tell().
        if (text().size() == 10) // nothing more can follow
            tell();
    });
    write();
}

QDate DateField::date() const {
    // The display format may be one that the parsing below can't read, so untouched text stands
    // for held.
    if (text() == written)
        return held;
    const QDate typed = QDate::fromString(text(), "yyyy-M-d");
    return Format::isUsual(typed) ? typed : QDate();
}

void DateField::setDate(const QDate& date) {
    if (!Format::isUsual(date))
        return;
    setOn = Today().date();
    hold(date);
}

// Set on the 31st to the 31st and asked on the 1st, this is true; set on the 31st to the 30th, it
// is false.
bool DateField::isOutdated() const { return date() == setOn && setOn != Today().date(); }

void DateField::hold(const QDate& date) {
    // held and the text come first, because tell() reads the date back through them.
    held = date;
    write();
    tell();
}

void DateField::tell() {
    // A half-typed date leaves told alone, so coming back to the same date is silent.
    if (const QDate now = date(); now.isValid() && std::exchange(told, now) != now)
        emit dateChanged();
}

void DateField::selectWhole() {
    chosen.reset();
    selectAll();
}

void DateField::setDisplayFormat(const QString& wanted) {
    format = wanted;
    write();
}

void DateField::write() {
    chosen.reset();
    written = held.toString(hasFocus() ? typing : format);
    setText(written);
}

void DateField::shape(QString& text, int& cursor) {
    if (chosen) {
        // With the month of 2017-01-31 chosen, before is 5 and behind is 3. Once 201 stands
        // between them, it is longer than a month and becomes the whole text.
        const QString typed = text.mid(chosen->before, text.size() - chosen->before - chosen->behind);
        if (typed.size() > (chosen->before == 0 ? 4 : 2)) { // than a year, a month or a day: the date begins anew
            text = typed;
            cursor = int(typed.size());
            accepted.clear();
            chosen.reset();
        }
    }
    RuledEdit::shape(text, cursor);
}

int DateField::part() const {
    // With the whole date selected the cursor may stand at its end; the start, 0, makes it the
    // year.
    const int cursor = hasSelectedText() ? selectionStart() : cursorPosition();
    return int(text().left(cursor).count('-'));
}

void DateField::selectPart(int number) {
    const QStringList parts = text().split('-');
    if (number >= parts.size())
        return;
    // For the month of 2017-01-31 this is 4 + 1 = 5, the place after the first separator.
    const int before = int(parts.mid(0, number).join('-').size()) + (number > 0 ? 1 : 0);
    setSelection(before, int(parts[number].size()));
    chosen = {before, int(text().size()) - selectionEnd()};
}

bool DateField::focusNextPrevChild(bool next) {
    if (date().isValid())
        return RuledEdit::focusNextPrevChild(next);
    // Returning true tells Qt that Tab is dealt with, so the focus stays here.
    emit refused();
    return true;
}

void DateField::focusInEvent(QFocusEvent* event) {
    // This changes the display format to the one for typing; text that is no date stays to be
    // mended.
    if (!isPause(*event) && date().isValid())
        hold(date());
    RuledEdit::focusInEvent(event);
}

void DateField::focusOutEvent(QFocusEvent* event) {
    RuledEdit::focusOutEvent(event);
    if (isPause(*event) || !date().isValid())
        return;
    held = date();
    write();
}

void DateField::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    if (event->modifiers() & Qt::AltModifier) {
        event->ignore();
    } else if (key == Qt::Key_Return || key == Qt::Key_Enter) {
        // This Enter stays accepted and ends here; the one after a valid date is ignored, so that
        // the parent gets it.
        if (!date().isValid())
            return emit refused();
        hold(date());
        selectWhole();
        event->ignore();
    } else if (key == Qt::Key_Up || key == Qt::Key_Down) {
        const int step = key == Qt::Key_Up ? 1 : -1, number = part();
        // The part is read before setDate() rewrites the text and is selected again afterwards.
        // One month on from 31 January is the last day of February.
        const QDate day = lastDate();
        setDate(number == 0 ? day.addYears(step) : number == 1 ? day.addMonths(step) : day.addDays(step));
        selectPart(number);
    } else if (QStringLiteral("-/.。年月").contains(event->text()) && !event->text().isEmpty() &&
               (hasSelectedText() ? selectionEnd() : cursorPosition()) < text().size()) {
        selectPart(part() + 1); // the separator stands there already
    } else {
        if (event->matches(QKeySequence::Paste) && Format::parseDay(QGuiApplication::clipboard()->text()))
            selectWhole();
        // Cursor keys carry no text; when one has moved the cursor, shape() must no longer measure
        // against the old part.
        const auto place = [this] { return std::pair(cursorPosition(), selectionStart()); };
        const auto before = place();
        RuledEdit::keyPressEvent(event);
        if (event->text().isEmpty() && place() != before) // the cursor has left the part
            chosen.reset();
    }
}

// A click is for one part of the date.
void DateField::mouseReleaseEvent(QMouseEvent* event) {
    RuledEdit::mouseReleaseEvent(event);
    if (!hasSelectedText())
        selectPart(part());
}
