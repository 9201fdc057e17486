#pragma once

#include "groundwork/dialogs/w_response.h"
#include "groundwork/grids/fields.h"
#include "runtime/window/controls.h"

// Filters the DataWindow it is opened with by up to five conditions. It answers them in words.
class w_set_dwfilter : public w_response {
    Q_OBJECT

public:
    w_set_dwfilter();

    struct Condition {
        Condition(w_set_dwfilter& window, int y);
        void fill(const Field* chosen, DataWindow* dw); // null: none
        Comparison chosenComparison() const;
        String value() const;

        DropDownListBox field;
        DropDownListBox comparison;
        SingleLineEdit text;     // what is compared with …
        DropDownListBox choices; // … or one of the values that the field offers
    };

    StaticText st_1{this, "项目", {46, 36, 560, 60}};
    StaticText st_2{this, "条件", {640, 36, 360, 60}};
    StaticText st_3{this, "内容", {1024, 36, 800, 60}};
    std::vector<std::unique_ptr<Condition>> conditions = makeConditions();
    RadioButton rb_all{this, "满足全部条件", {46, 692, 480, 72}};
    RadioButton rb_any{this, "满足任一条件", {560, 692, 480, 72}};
    CommandButton cb_ok{this, "确定(&O)", {1174, 812, 320, 100}};
    CommandButton cb_clear{this, "显示全部(&A)", {46, 812, 400, 100}};
    CommandButton cb_cancel{this, "取消", {1518, 812, 320, 100}};

public slots:
    void open() override;

private:
    std::vector<std::unique_ptr<Condition>> makeConditions();
    const Field* fieldOf(const Condition& condition) const;
    void apply();
    void showAll();

    DataWindow* dw = nullptr;
    std::vector<Field> fields;
};
