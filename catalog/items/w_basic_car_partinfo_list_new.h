#pragma once

#include "catalog/items/w_tree_window.h"
#include "groundwork/structures.h"

// The parts beside their categories. They are added, changed and shown on cards.
class w_basic_car_partinfo_list_new : public w_tree_window {
    Q_OBJECT

public:
    w_basic_car_partinfo_list_new();

    struct ::str_bw_open str_bw_open; // for the card

public slots:
    void open() override;
    void activate() override;
    void us_add();
    void ue_modify() override;
    void us_del();

protected:
    bool showCategory() override;

private:
    String current() const; // code of the current part; null when there is none
    void openCard(const String& model, const String& code);
    void readCategories();
};
