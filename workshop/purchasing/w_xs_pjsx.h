#pragma once

#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"
#include "workshop/framework/w_passing.h"

// The part to sell in place of another; "": none was chosen.
struct st_pjsx {
    String pjbm, pjmc, cd, cx, dw;
};

// A part on a document, for windows that are kept elsewhere.
struct st_pjmx {
    String pjbm, cd, zt;
};

// What can be sold in place of a part: interchangeable ones and its kits. Opened with its code, answers a st_pjsx.
class w_xs_pjsx : public w_passing {
    Q_OBJECT

public:
    w_xs_pjsx();

    StaticText st_1{this, "帮助：双击互换件或套件列表中的一行，选中这个配件。按 Esc 键退出。", {55, 44, 3000, 64}};
    CommandButton cb_1{this, "取消", {3255, 24, 329, 104}};
    u_dw dw_1{this, "d_xs_pjsx", {55, 152, 3529, 236}};
    u_dw dw_2{this, "d_xs_fb_hhj", {55, 404, 3529, 440}};
    u_dw dw_3{this, "d_xs_fb_tj", {55, 860, 3529, 468}};

public slots:
    void open() override;
    void ue_close() { CloseWithReturn(*this, ist_pjsx); }

private:
    void choose(const u_dw& parts, const QString& code, const QString& name);

    st_pjsx ist_pjsx;
};
