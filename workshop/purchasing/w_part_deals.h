#pragma once

#include "groundwork/grids/u_dw.h"
#include "runtime/window/statictext.h"
#include "workshop/framework/w_passing.h"

// The part that is being sold, and to whom.
struct st_jyls {
    String khmc, pjbm, pjmc, khcode;
};

// Earlier deals in the part, shown until another window is used.
class w_part_deals : public w_passing {
    Q_OBJECT

public:
    // What each of them has of its own.
    struct Kind {
        QString object;
        std::vector<String st_jyls::*> arguments;
        bool isOfCustomer;
    };
    explicit w_part_deals(const Kind& kind);

    StaticText st_2{this, "客户名称:", {23, 28, 300, 64}};
    StaticText st_5{this, "", {329, 28, 1000, 64}};
    StaticText st_3{this, "配件编码:", {1340, 28, 300, 64}};
    StaticText st_6{this, "", {1646, 28, 700, 64}};
    StaticText st_4{this, "注：这里显示最近15次的交易历史。", {2350, 72, 1280, 60}};
    StaticText st_1{this, "帮助: 点击题头排序!  ESC键退出!", {2350, 12, 1280, 60}};
    u_dw dw_1{this, "", {14, 144, 3629, 1196}};

public slots:
    void open() override;
    void close() override { Close(*this); } // also when it is raised by name

private:
    const Kind& kind;
    st_jyls ist_jyls;
};
