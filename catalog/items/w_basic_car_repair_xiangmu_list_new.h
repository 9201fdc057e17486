#pragma once

#include "catalog/items/w_tree_window.h"

// The repair items beside their categories. Items are changed in the grid and on dialogs, categories on dialogs only.
class w_basic_car_repair_xiangmu_list_new : public w_tree_window {
    Q_OBJECT

public:
    w_basic_car_repair_xiangmu_list_new();

    void wf_tree(const String& as_id, long al_handle); // reads all anew and shows all items, whatever is handed over

public slots:
    void open() override;
    void activate() override;
    long closequery() override;
    void ue_add() override;    // a category
    void ue_modify() override; // the chosen category
    void ue_del() override;
    void ue_addcomm() override;  // an item of the chosen category
    void ue_dellevel() override; // the current item
    void ue_save() override { save(); }
    void ue_tv_list() override { tv_1.ExpandAll(CategoryTree::root); }

protected:
    bool showCategory() override;

private:
    void openDialog(const QString& name, const Parameter& parameter);
    void readAnew(); // categories and items, as stored; what isn't saved yet stays
    void readCategories();
    bool save();
    bool mayBeSaved(); // else the user is told, on the item that is to blame
    long rowOf(const Long& item) const;
};
