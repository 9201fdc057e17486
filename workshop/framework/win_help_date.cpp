/*
 * Lets the user pick a day from a grid of 42 cells and hands it to the field as the window closes.
 * The starting date comes from the field; after that spinner, list, mouse and keys all work on the
 * one date in shown, through go for another month or year and choose for a day of the same month.
 * Both end in setday, which moves the highlight. Only commit sets isChosen, so closing in another
 * way leaves the field as it was.
 */
#include "workshop/framework/win_help_date.h"

#include "common/globals.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

namespace {
WindowClass<win_help_date> registered("win_help_date");

constexpr int firstYear = 1900, lastYear = 2100;
constexpr int cells = 42;

String cellName(int number) { return "w" + String(number); }

// The cell of the month's first day; weeks begin on Sunday.
int firstCell(const QDate& month) { return QDate(month.year(), month.month(), 1).dayOfWeek() % 7; }

// An opener that names no field means the current one.
QDate dateIn(const st_position_for_help_window& field) {
    const datawin_base& dw = existing(field.dw);
    const QString column = field.fie_name.isEmpty() ? dw.GetColumnName() : field.fie_name.text();
    // Without a row of its own the opener gets the current one. An invalid date, or one not after
    // 1 January 1900, counts as none: g_dqrq takes its place, or today when that is null.
    QDate date = dateAtHand(dw, field.row > 0 ? field.row : dw.GetRow(), column).date();
    if (!date.isValid() || date <= QDate(1900, 1, 1))
        date = (g_dqrq.isNull() ? Today() : g_dqrq).date();
    return date;
}
} // namespace

win_help_date::win_help_date() {
    Resize(823, 664);
    BackColor(QColor(255, 251, 240));
    dw_1.HScrollBar(false);
    dw_1.VScrollBar(false);
    dw_1.Border(false);
    vsb_1.BringToTop();
    em_1.DisplayOnly(true);
    em_1.setFocusPolicy(Qt::NoFocus);
    em_1.setAlignment(Qt::AlignLeft | Qt::AlignVCenter); // the arrows stand at the right

    // The year goes round in a ring: up from 2100 adds 1900 - 2100 = -200, down from 1900 adds
    // 200.
    vsb_1.lineup += [this] { go(shown.addYears(shown.year() < lastYear ? 1 : firstYear - shown.year())); };
    vsb_1.linedown += [this] { go(shown.addYears(shown.year() > firstYear ? -1 : lastYear - firstYear)); };
    ddlb_1.selectionchanged += [this](long month) { go(shown.addMonths(int(month) - shown.month())); };
    dw_1.keydown += [this](long key, long flags) { return press(key, flags); };
    // 0 stands for a place that is no day, and both handlers below do nothing then.
    const auto dayAt = [this](long row, const DwObject& object) {
        const bool isDay = row > 0 && object.name.startsWith('w');
        return isDay ? int(Integer(dw_1.GetItemString(row, object.name)).toInt()) : 0;
    };
    dw_1.clicked += [this, dayAt](long, long, long row, const DwObject& object) {
        if (const int day = dayAt(row, object))
            choose(day);
    };
    // The day isn't taken from here: commit uses the one in shown, which a click has to have
    // chosen.
    dw_1.doubleclicked += [this, dayAt](long, long, long row, const DwObject& object) {
        if (dayAt(row, object))
            commit();
    };
}

void win_help_date::open() {
    win_help_base::open();
    shown = dateIn(st);
    drawall();
}

void win_help_date::close() {
    win_help_base::close();
    if (isChosen)
        fill(String(shown.year()) + "-" + String(shown.month()) + "-" + String(shown.day()));
}

void win_help_date::drawall() {
    ddlb_1.SelectItem(shown.month());
    em_1.Text(String(shown.year()));
    const int first = firstCell(shown);
    for (int cell = 0; cell < cells; ++cell) {
        // In a month that begins on a Wednesday first is 3, so w0 to w2 stay blank and w3 gets day
        // 1. At worst 6 blanks and 31 days need 37 cells.
        const int day = cell - first + 1;
        dw_1.SetItem(1, cellName(cell), day >= 1 && day <= shown.daysInMonth() ? String(day) : String());
    }
    // The same sum backwards: with first 3, day 15 stands in w17.
    setday(cellName(first + shown.day() - 1));
    dw_1.SetFocus();
}

void win_help_date::setday(const String& name) {
    if (name == cur_name)
        return;
    // Empty until the first highlight, when there is nothing to take back.
    if (!cur_name.isEmpty())
        dw_1.Modify(cur_name + ".border=0 " + cur_name + ".background.color='79741120' " + cur_name +
                    ".background.mode='1'");
    dw_1.Modify(name + ".border=5 " + name + ".background.color='15780518' " + name + ".background.mode='2'");
    cur_name = name;
}

// A field may hold a later year, from which one goes back.
void win_help_date::go(const QDate& day) {
    // With 2150 on view years up to 2150 are let through, with 2024 on view only those up to 2100.
    // A refused step changes nothing.
    if (day.year() < firstYear || day.year() > std::max(lastYear, shown.year()))
        return;
    shown = day;
    drawall();
}

// Down on the 28th of a month with 30 days asks for 35 and gets 30; Left on the 1st stays there.
void win_help_date::choose(int day) {
    shown.setDate(shown.year(), shown.month(), std::clamp(day, 1, shown.daysInMonth()));
    setday(cellName(firstCell(shown) + shown.day() - 1));
}

void win_help_date::commit() {
    // Must be set before Close, as close looks at it.
    isChosen = true;
    Close(*this);
}

// Arrows stay within the month.
long win_help_date::press(long key, long flags) {
    const int months = flags == 2 ? 12 : 1;
    switch (key) {
    case Keyboard::Enter:
        return commit(), 1;
    case Keyboard::PageUp:
        return go(shown.addMonths(-months)), 1;
    case Keyboard::PageDown:
        return go(shown.addMonths(months)), 1;
    case Keyboard::Left:
        return choose(shown.day() - 1), 1;
    case Keyboard::Up:
        return choose(shown.day() - 7), 1;
    case Keyboard::Right:
        return choose(shown.day() + 1), 1;
    case Keyboard::Down:
        return choose(shown.day() + 7), 1;
    default:
        return 0;
    }
}
