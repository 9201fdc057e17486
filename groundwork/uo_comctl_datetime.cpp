/*
 * Builds a date field from a check box, a date editor and an arrow that opens a calendar. The box
 * decides whether there is a date at all: unticked, date() is null whatever the editor still
 * holds. Changes of the box and of the editor both fire the changed event, whether they come from
 * the user or from code.
 */
#include "groundwork/uo_comctl_datetime.h"

#include "groundwork/monthview.h"
#include "runtime/values/functions.h"
#include "runtime/view/look.h"

#include <QCheckBox>
#include <QDateEdit>
#include <QPainter>
#include <QToolButton>

uo_comctl_datetime::uo_comctl_datetime(QWidget* parent, const QRect& place)
    : QWidget(parent), Control(this, parent, place), box(new QCheckBox(this)), field(new QDateEdit(this)),
      arrow(new QToolButton(this)) {
    // The start values are set before the signals are connected, so building the field fires
    // nothing.
    box->setChecked(true);
    box->hide();
    field->setFrame(false);
    field->setButtonSymbols(QAbstractSpinBox::NoButtons);
    field->setDisplayFormat("yyyy-MM-dd");
    field->setDateRange({1900, 1, 1}, {2999, 12, 31});
    field->setDate(Today().date());
    arrow->setArrowType(Qt::DownArrow);
    arrow->setAutoRaise(true);
    arrow->setFocusPolicy(Qt::NoFocus);
    arrow->setToolTip("选择日期");
    setFocusProxy(field);
    connect(box, &QCheckBox::toggled, this, [this](bool dated) {
        field->setEnabled(dated);
        arrow->setEnabled(dated);
        fire(changed);
    });
    connect(field, &QDateEdit::dateChanged, this, [this] { fire(changed); });
    connect(arrow, &QToolButton::clicked, this, &uo_comctl_datetime::openCalendar);
}

void uo_comctl_datetime::style(long bits) {
    box->setVisible(bits & ShowNone);
    field->setDisplayFormat(bits & LongFormat ? "yyyy年M月d日" : "yyyy-MM-dd");
    // Showing or hiding the box moves the editor, so the parts are laid out again.
    resizeEvent(nullptr);
}

void uo_comctl_datetime::of_getobject(nvo_comctl_datetime& holder) const { holder.held = DateTime(date()); }

Date uo_comctl_datetime::date() const { return box->isChecked() ? Date(field->date()) : Date(Null); }

void uo_comctl_datetime::date(const Date& date) {
    // Null leaves the old day in the editor, where it counts again once the box is ticked. A new
    // day set while the box is unticked fires changed twice, for the editor and for the box.
    if (!date.isNull())
        field->setDate(date.date());
    box->setChecked(!date.isNull());
}

void uo_comctl_datetime::openCalendar() {
    auto* const month = new MonthView(this, field->date());
    month->setWindowFlags(Qt::Popup);
    // The calendar is made anew each time and deletes itself on closing, by a pick or by
    // dismissal.
    month->setAttribute(Qt::WA_DeleteOnClose);
    connect(month, &MonthView::picked, this, [this, month](const QDate& day) {
        month->close();
        field->setDate(day);
    });
    connect(month, &MonthView::dismissed, month, &QWidget::close);
    month->move(mapToGlobal(QPoint(0, height())));
    month->show();
    month->setFocus();
}

void uo_comctl_datetime::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Look::paper);
    painter.setPen(field->hasFocus() ? Look::accent : Look::line);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

void uo_comctl_datetime::resizeEvent(QResizeEvent*) {
    // Asks isHidden, as isVisible would also be false while the parent isn't shown yet. At a width
    // of 200 the editor spans 3 to 176 without the box and 23 to 176 with it; the arrow starts at
    // 177.
    const int boxed = box->isHidden() ? 0 : 20;
    box->setGeometry(5, 0, 18, height());
    arrow->setGeometry(width() - 23, 1, 22, height() - 2);
    field->setGeometry(3 + boxed, 1, width() - 27 - boxed, height() - 2);
}

String gf_getdate(const uo_comctl_datetime& field) {
    nvo_comctl_datetime holder;
    field.of_getobject(holder);
    const DateTime picked = holder.of_getdatetime();
    // No date becomes 1900-01-01, which is also the earliest day the editor accepts, so callers
    // can't tell the two apart.
    return picked.isNull() ? String("1900-01-01") : String(picked, "yyyy-mm-dd");
}
