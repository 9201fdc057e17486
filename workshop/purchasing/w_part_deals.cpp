/*
 * Shows a part's earlier sales to a customer or its earlier purchases in one window class. The
 * Kind chosen by the window name gives the DataWindow object, the fields of st_jyls it is
 * retrieved with, and whether the customer's labels are seen. open() takes the st_jyls from
 * Message, so it must be passed when the window is opened.
 */
#include "workshop/purchasing/w_part_deals.h"

#include "groundwork/grids/partcolumns.h"
#include "runtime/look/look.h"

namespace {
const w_part_deals::Kind sales{"d_xs_jyls_customer", {&st_jyls::khmc, &st_jyls::pjbm, &st_jyls::khcode}, true};
const w_part_deals::Kind purchases{"r_pjmx_jh", {&st_jyls::pjbm, &st_jyls::pjmc}, false};

WindowFactory w_xs_jyls("w_xs_jyls", [] { return new w_part_deals(sales); });
WindowFactory w_xs_jhls("w_xs_jhls", [] { return new w_part_deals(purchases); });
} // namespace

// The window keeps a reference to its Kind, which must outlive it; the two constants above do.
w_part_deals::w_part_deals(const Kind& kind) : w_passing(Popup), kind(kind) {
    TitleBar(false);
    Resize(3657, 1356);
    BackColor(QColor(255, 251, 240));
    st_1.TextColor(Qt::blue);
    st_4.TextColor(Look::faint);
    for (StaticText* const text : {&st_2, &st_3, &st_4, &st_5, &st_6})
        text->Visible(kind.isOfCustomer);
    if (!kind.isOfCustomer)
        st_1.Move(st_2.X(), st_2.Y());
    dw_1.setDataObject(kind.object);
    dw_1.of_set_sortbycolumn(true);
    dw_1.sayWhenEmpty("没有记录");
}

void w_part_deals::open() {
    const QRect room = desktop();
    Move(room.x() + 9, room.y() + std::min(1016, room.height() - Height()));
    ist_jyls = Message.parm<st_jyls>();
    st_5.Text(ist_jyls.khmc);
    st_6.Text(ist_jyls.pjbm);
    dw_1.SetTransObject(sqlca);
    std::vector<Any> arguments;
    // The order in Kind::arguments is the order in which the object gets its arguments.
    for (const auto argument : kind.arguments)
        arguments.push_back((ist_jyls.*argument).text());
    dw_1.retrieve(arguments);
    if (!kind.isOfCustomer) // what he paid is no purchase price
        hidePurchasePrices(dw_1);
}
