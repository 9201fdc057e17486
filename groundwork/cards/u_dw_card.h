#pragma once

#include "groundwork/grids/u_dw.h"

// The form of a record card, and its copy for printing, with the events that a card answers.
class u_dw_card : public u_dw {
    Q_OBJECT

public:
    using u_dw::u_dw;

    Event<>& ue_new = on("ue_new");   // a new record
    Event<>& ue_edit = on("ue_edit"); // change one
    Event<>& ue_brow = on("ue_brow"); // look at one
    Event<>& ue_save = on("ue_save");
    Event<>& ue_close = on("ue_close");       // a changed record was saved
    Event<>& ue_retrieve = on("ue_retrieve"); // load the record to print
    Event<String> ue_color;                   // the field that has the focus, while something can be changed
};
