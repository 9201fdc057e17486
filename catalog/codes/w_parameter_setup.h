#pragma once

#include "groundwork/dialogs/w_response.h"
#include "groundwork/toolbar/u_command.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/picture.h"
#include "runtime/window/statictext.h"

// A dialog over a small table of settings. It opens on the last record, or on a new one when there is none,
// and stays open after saving.
class w_parameter_setup : public w_response {
    Q_OBJECT

public:
    w_parameter_setup(const String& title, const QString& object, const QRect& place);

    u_command cb_2{this, "取消(Esc)", {1846, 1036, 320, 100}};
    u_command cb_1{this, "确定(&O)", {1502, 1036, 320, 100}};
    Picture p_1{this, "reshypic\\win\\backup.jpg", {0, 0, 695, 1200}};
    StaticText st_1{this, "", {754, 812, 1436, 200}}; // which of several records shows
    StaticText st_5;
    DataWindow dw_1;

public slots:
    void open() override;
    long closequery() override; // offers to save

private:
    bool save();
};
