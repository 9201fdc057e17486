#pragma once

#include "groundwork/lists/w_base_template_basic.h"

// The people who work with the program, their passwords and rights. Nobody can shut himself out, and new ones
// can't open this window until somebody allows it.
class w_users : public w_base_template_basic {
    Q_OBJECT

public:
    w_users();

public slots:
    void ue_add() override;
    void ue_del() override;
    long ue_save() override;
    void ue_password();
    void ue_rights();

protected:
    bool addsByEnter() const override { return false; }

private:
    bool isAcceptable(); // else the user is told why
    bool isNew(long row) const { return dw_main.isNewRow(row); }
    QString storedUser(); // "" with a message when the current row isn't stored as it stands
};
