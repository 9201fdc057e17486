#pragma once

#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/grids/uo_dwsort.h"
#include "groundwork/structures.h"
#include "runtime/window/controls.h"

// Picks a customer or supplier: the list narrows while the user types any part of a name, plate, number or
// pinyin. It always answers a str_select, empty when nothing was chosen.
class w_select : public w_public_respone {
    Q_OBJECT

public:
    // One of the lists to choose from, and the column that is answered.
    struct Source {
        String caption;
        QString object;
        QString code;
        QString name; // pinyin searches this column
    };
    w_select(const String& title, const std::vector<Source>& sources);

    StaticText st_1{this, "查找", {46, 52, 160, 64}};
    SingleLineEdit sle_1{this, "", {210, 40, 1000, 88}};
    uo_dwsort dw_1{this, "", {37, 160, 3400, 1240}};
    CommandButton cb_ok{this, "确定(&O)", {2773, 1430, 320, 100}};
    std::vector<std::unique_ptr<RadioButton>> choices; // of the list, when there are several
    CommandButton cb_cancel{this, "取消", {3117, 1430, 320, 100}};

public slots:
    void open() override;
    void close() override;

private:
    void show(const Source& source);
    void search();
    void filter();
    void addInitials();
    void choose();

    std::vector<Source> sources;
    const Source* shown = nullptr;
    bool hasInitials = false; // of the names, in every row
    str_select chosen;
};
