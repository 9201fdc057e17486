#pragma once

#include "common/parties/partners.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/grids/uo_dwsort.h"
#include "groundwork/structures.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// Chooses a customer, and adds or corrects one on the spot. It always answers a str_select, which is empty when
// nothing was chosen, and closes in no other way.
class w_sale_sel_4s : public Window {
    Q_OBJECT

public:
    w_sale_sel_4s();

    DataWindow dw_3{this, "dw_condone", {618, 132, 1355, 104}};
    CommandButton cb_2{this, "万能条件查询", {64, 1924, 544, 112}};
    RadioButton rb_2{this, "配件客户", {64, 48, 343, 60}};
    RadioButton rb_1{this, "汽修客户", {443, 48, 343, 60}};
    CommandButton cb_1{this, "刷新(&F)", {2575, 1924, 343, 112}};
    StaticText st_3{this, "请输入姓名快速查找", {64, 152, 562, 60}};
    CommandButton cb_select{this, "选中", {3712, 1924, 343, 112}};
    u_dw dw_free{this, "dw_salecustomer_info_input_qx", {2000, 48, 2434, 1740}};
    StaticText st_1{this,
                    "操作提示：单击左边的客户显示他的资料，双击选中他；列表中没有的客户，请先选“配件客户”或“汽修客户”，"
                    "再点“新增”。",
                    {64, 1820, 4370, 72}};
    uo_dwsort dw_grid{this, "dw_salecustomer_info_list", {64, 256, 1895, 1532}};
    CommandButton cb_cancel{this, "关闭(&C)", {4091, 1924, 343, 112}};
    CommandButton cb_save{this, "保存(&S)", {3333, 1924, 343, 112}};
    CommandButton cb_modify{this, "新增(&M)", {2954, 1924, 343, 112}};

    String wf_get_code(); // draws the next code into the form

public slots:
    void open() override;
    long closequery() override { return ib_clicked ? 0 : 1; }

protected:
    void keyPressEvent(QKeyEvent* event) override; // only Esc alone leaves it

private:
    // What tells retail from repair customers
    struct Kind {
        const Partners& partners;
        QString list, form;
        RequiredFields required;
        QStringList homes; // windows of these customers. Who may open none of them can choose, but change nothing
    };
    static const Kind retail, repair;

    void show(const Kind& shown);
    void followRights();
    void search(const String& typed); // in the other group, too, when this one has nobody
    void filter(const String& name);
    static bool hasAnybody(const Kind& other, const String& name);
    bool load(long row); // into the form; false: the clerk goes on with the one there
    void add();
    void refresh();
    bool save();
    bool mayDropForm(); // asks when something was typed
    void touchForm();
    void followList();
    void choose();
    String current() const; // code of the list's current customer; null when there is none
    void leave();

    const Kind* kind = &retail;
    str_select istr_select;
    bool ib_clicked = false; // may close
    bool isTouched = false;  // the form, since it was filled
    // Whose form was used last, null for somebody who isn't stored. None: the list was, its current row is meant.
    std::optional<String> ofForm;
    String listed; // the list's current customer
};
