#pragma once

#include "workshop/framework/w_fb_type.h"

// The vehicle of a work order, for callers.
struct st_clxx {
    String cp; // plate
    String cz; // owner
    String cx; // model
    String yw_code;
};

// The editors of remarks: one list, limited to the work order that the window is opened for.
class w_note_editor : public w_fb_type {
    Q_OBJECT

public:
    struct Kind {
        QString window;
        String title;
        QString object;
        String printTitle;   // "": there is nothing to print
        bool ofOrder = true; // else one list for all
    };
    explicit w_note_editor(const Kind& kind);

public slots:
    void open() override;
    long ue_retrieve() override;
    long ue_insert() override;
    void ue_printpreview() override;

private:
    bool lacksOrder() const;

    const Kind& kind;
    String is_yw_code;
    String plate; // stands on paper
};
