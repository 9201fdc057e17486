/*
 * Declares a window with a grid of sales over a row of buttons, where choosing a row closes it
 * with a text as the answer.
 */
#pragma once

#include "groundwork/finders/choice.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Chooses one of all sales. Answers its number with the customer's name directly behind it.
class w_query_xs_select : public win_respones_base {
    Q_OBJECT

public:
    w_query_xs_select();

    u_dw dw_1{this, "d_xs_main_grid", {37, 32, 3440, 1176}};
    Line ln_1{this, {37, 1236, 3440, 4}};
    CommandButton cb_1{this, "    查找", {37, 1272, 343, 96}};
    // The picture lies over the left end of cb_1, whose caption starts with blanks to leave room.
    // It must be declared after the button, as later children are stacked on top.
    Picture p_1{this, ".\\bmp\\u_find.bmp", {78, 1288, 73, 60}};
    CommandButton cb_4{this, "   打印", {412, 1272, 343, 96}};
    Picture p_4{this, ".\\bmp\\u_printsetup.bmp", {453, 1288, 73, 60}};
    CommandButton cb_2{this, "确定", {2759, 1272, 343, 96}};
    CommandButton cb_3{this, "取消", {3134, 1272, 343, 96}};

public slots:
    void open() override;

private:
    void choose();
};
