#include "workshop/framework/win_help_base.h"

#include "groundwork/u_engine.h"

win_help_base::win_help_base() : win_base(Popup) {
    Title("");
    TitleBar(false);
}

void win_help_base::open() {
    win_base::open();
    if (!Message.PowerObjectParm.has_value())
        return centre();
    st = Message.parm<st_position_for_help_window>();
    change_size();
    if (st.posx.isNull() || st.hight_posy.isNull() || st.lower_posy.isNull())
        return centre();

    const auto under = int(st.lower_posy.toInt());
    const int y = under + Height() <= engine.screenheight() ? under : int(st.hight_posy.toInt()) - Height();
    const int x = std::min(int(st.posx.toInt()), engine.screenwidth() - Width());
    Move(std::max(x, 0), std::max(y, 0));
}

void win_help_base::key(long code, long) {
    if (code == 27)
        Close(*this);
}
