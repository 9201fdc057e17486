/*
 * Joins a check box, a DateField and a pop-up MonthView into one date control. An unticked box
 * means no date, whatever the field holds; otherwise the field's text decides. Ticking, typing and
 * picking all end in changed. Scripts ask through date(), which gives the date, Null, or an
 * Objection that ends the script and leads the user back to the field. Keys that the field ignores
 * come up to this widget, which opens the calendar or goes on to the next date.
 */
#include "groundwork/dates/uo_comctl_datetime.h"

#include "groundwork/dates/datefield.h"
#include "groundwork/dates/monthview.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QKeyEvent>
#include <QScreen>
#include <QStyleOptionComboBox>
#include <QStylePainter>

uo_comctl_datetime::uo_comctl_datetime(QWidget* parent, const QRect& place)
    : QWidget(parent), Control(this, parent, place), box(new QCheckBox(this)),
      field(new DateField(this, Today().date())) {
    // Ticked before anything is connected, so that no changed is fired; the box stays hidden until
    // style() asks for it.
    box->setChecked(true);
    box->hide();
    field->installEventFilter(this);
    setToolTip("F4 打开日历");
    setFocusPolicy(Qt::TabFocus); // or it gets no place in the tab order
    setFocusProxy(field);
    // toggled also comes when a script sets the date, clicked just from the user. That is why
    // moving the focus into the field is left to the latter.
    connect(box, &QCheckBox::toggled, this, [this](bool dated) {
        if (!dated)
            field->setDate(field->lastDate()); // a half one isn't kept
        // A disabled field can't take the focus, so without a date the box takes it.
        setFocusProxy(dated ? static_cast<QWidget*>(field) : box);
        field->setEnabled(dated);
        update();
        fire(changed);
    });
    connect(box, &QCheckBox::clicked, this, [this](bool dated) {
        if (!dated)
            return;
        field->setFocus();
        field->selectWhole();
    });
    connect(field, &DateField::dateChanged, this, [this] { fire(changed); });
    // date() is called for its objection, which tells the user what is wrong.
    connect(field, &DateField::refused, this, [this] { enter([this] { date(); }); });
}

void uo_comctl_datetime::style(long bits) {
    box->setVisible(bits & ShowNone);
    field->setDisplayFormat(bits & LongFormat ? "yyyy年M月d日" : "yyyy-MM-dd");
    // The box may have come or gone, which moves the field; the handler doesn't use its event.
    resizeEvent(nullptr);
}

void uo_comctl_datetime::of_getobject(nvo_comctl_datetime& holder) const { holder.held = DateTime(date()); }

Date uo_comctl_datetime::date() const {
    if (!box->isChecked())
        return Null;
    const QDate day = field->date();
    if (day.isValid())
        return day;
    // DateField takes this reason for a pause and leaves the text as it was typed.
    field->setFocus(Qt::PopupFocusReason); // back to what was typed
    field->selectWhole();
    throw Objection(field->text().isEmpty()
                        ? "请输入日期。"
                        : "“" + field->text() + "”不是有效的日期。" + Format::dayAdvice(field->text()));
}

// The field comes first, so that changed, fired by the box, already finds the new date. With Null
// the field keeps its last date for when the box is ticked again.
void uo_comctl_datetime::date(const Date& date) {
    if (!date.isNull())
        field->setDate(date.date());
    box->setChecked(!date.isNull());
}

bool uo_comctl_datetime::isOutdated() const { return box->isChecked() && field->isOutdated(); }

void uo_comctl_datetime::openCalendar() {
    // With a half-typed date, the calendar opens at the last valid one.
    month = new MonthView(this, field->lastDate());
    month->setWindowFlags(Qt::Popup);
    month->setAttribute(Qt::WA_DeleteOnClose);
    connect(month, &MonthView::picked, this, [this](const QDate& day) {
        month->close();
        field->setDate(day);
    });
    connect(month, &MonthView::dismissed, month, &QWidget::close);
    const QRect place(mapToGlobal(QPoint()), size()), room = screen()->availableGeometry();
    // With the field's bottom at 1000, a height of 166 and a screen that ends at 1039, 1166 is too
    // low, and the calendar goes above the field.
    const bool fits = place.bottom() + month->height() <= room.bottom();
    month->move(std::min(place.x(), room.right() + 1 - month->width()),
                fits ? place.bottom() + 1 : place.y() - month->height());
    month->show();
    month->setFocus();
}

bool uo_comctl_datetime::keepsKey(long code) const {
    return month || (code == Keyboard::Enter && !field->date().isValid());
}

// Whoever opens a list or presses a button isn't interrupted: a script that wants the date will say what is wrong.
// Nor is who was called back to another date. Posted, it changes no list under a click that is just falling.
void uo_comctl_datetime::left() {
    const QWidget* const now = QApplication::focusWidget();
    const auto* const other = qobject_cast<const DateField*>(now);
    const auto* const button = qobject_cast<const QAbstractButton*>(now);
    // A push button or a list keeps this silent. A check box or radio button does so while no
    // valid date stands here, and another date field while it has none itself.
    if ((!button || (button->isCheckable() && field->date().isValid())) && !qobject_cast<const QComboBox*>(now) &&
        (!other || other->date().isValid()))
        Script::post(this, [this] {
            // An objection ends the script here, so tell() isn't reached with a wrong date.
            date();
            field->tell();
        });
}

// It looks like a field with a list, which its calendar is.
void uo_comctl_datetime::paintEvent(QPaintEvent*) {
    QStylePainter painter(this);
    QStyleOptionComboBox look;
    look.initFrom(this);
    // Unticking disables just the field, and the focus lies in it too, so the frame takes both
    // states from there.
    look.state.setFlag(QStyle::State_Enabled, isEnabled() && field->isEnabled());
    look.state.setFlag(QStyle::State_HasFocus, field->hasFocus());
    painter.drawComplexControl(QStyle::CC_ComboBox, look);
}

void uo_comctl_datetime::resizeEvent(QResizeEvent*) {
    const int boxed = box->isHidden() ? 0 : 20;
    box->setGeometry(6, 1, 18, height() - 2);
    // At a width of 200 the field ends at 176 with or without the box: 4 + 172 or 24 + 152. The 24
    // pixels left over are the arrow, where clicks reach this widget.
    field->setGeometry(4 + boxed, 1, width() - 28 - boxed, height() - 4);
}

void uo_comctl_datetime::mousePressEvent(QMouseEvent*) {
    if (field->isEnabled())
        openCalendar();
}

void uo_comctl_datetime::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_F4 || (event->key() == Qt::Key_Down && event->modifiers() & Qt::AltModifier))
        openCalendar();
    else if (uo_comctl_datetime* const last =
                 event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter ? nextDay() : nullptr)
        last->SetFocus();
    else
        QWidget::keyPressEvent(event);
}

uo_comctl_datetime* uo_comctl_datetime::nextDay() const {
    // The first stop outside this control that Tab could reach decides. If that is no date field,
    // the answer is null and later ones aren't tried.
    for (QWidget* stop = field->nextInFocusChain(); stop != field; stop = stop->nextInFocusChain())
        if (!isAncestorOf(stop) && stop->isVisible() && stop->isEnabled() && stop->focusPolicy() & Qt::TabFocus)
            return dynamic_cast<uo_comctl_datetime*>(controlOf(stop));
    return nullptr;
}

bool uo_comctl_datetime::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut)
        update();
    return false;
}

String gf_getdate(const uo_comctl_datetime& field) {
    nvo_comctl_datetime holder;
    // An objection from date() passes through here: 1900-01-01 stands for no date, not for a wrong
    // one.
    field.of_getobject(holder);
    const DateTime picked = holder.of_getdatetime();
    return picked.isNull() ? String("1900-01-01") : String(picked, "yyyy-mm-dd");
}
