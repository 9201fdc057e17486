#include "workshop/framework/win_help_base.h"

#include "runtime/look/look.h"
#include "runtime/values/functions.h"

#include <QPainter>

win_help_base::win_help_base() : win_base(Popup) {
    Title("");
    TitleBar(false);
}

void win_help_base::open() {
    win_base::open();
    if (!Message.PowerObjectParm.has_value())
        return centre();
    st = Message.parm<st_position_for_help_window>();
    if (st.dw)
        connect(st.dw, &QObject::destroyed, this, [this] {
            st.dw = nullptr; // the calculator would write its result there
            Close(*this);
        });
    change_size();
    if (st.posx.isNull() || st.hight_posy.isNull() || st.lower_posy.isNull())
        return centre();

    const auto under = int(st.lower_posy.toInt());
    const int left = int(st.posx.toInt()), above = int(st.hight_posy.toInt());
    const QRect room = Units::screenAt({left, above});
    const int y = under + Height() <= room.y() + room.height() ? under : above - Height();
    const int x = std::min(left, room.x() + room.width() - Width());
    Move(std::max(x, room.x()), std::max(y, room.y()));
}

void win_help_base::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setPen(Look::line.darker(130));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

// The grid may stand elsewhere by now. An opener that names no field means the current one.
bool win_help_base::type(const String& text) {
    if (!st.dw)
        return false;
    // Going there would accept what still stands in the field.
    const bool isElsewhere = (st.row > 0 && st.dw->GetRow() != st.row) ||
                             (!st.fie_name.isEmpty() && !(Lower(st.dw->GetColumnName()) == Lower(st.fie_name)));
    if (isElsewhere &&
        ((st.row > 0 && st.dw->SetRow(st.row) != 1) || (!st.fie_name.isEmpty() && st.dw->SetColumn(st.fie_name) != 1)))
        return false;
    st.dw->SetText(text);
    st.dw->SetFocus(); // for when its window is in front again
    return true;
}

bool win_help_base::fill(const String& text) { return type(text) && st.dw->AcceptText() == 1; }
