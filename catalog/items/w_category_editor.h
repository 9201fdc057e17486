#pragma once

#include "catalog/controls/needs.h"
#include "catalog/items/w_tree_window.h"

// In what the two editors differ.
struct Categories {
    String title;
    QString object; // stands in the captions: 增加分类
    QString table, code, name;
    QString form, list;
    Needs needs;
    bool areAreas = false; // deleted at once; with a menu
};

// Adds, names and deletes categories in their tree. What was changed waits for the save.
class w_category_editor : public w_tree_window {
    Q_OBJECT

public:
    explicit w_category_editor(const Categories& categories);

    DataStore dw_2; // all categories; dw_1 shows a copy of the chosen one

public slots:
    void open() override;
    long closequery() override;
    void us_addxiaji(); // below the chosen one; beside one that was just added
    void ue_daochu() override;
    void us_delfenlei();
    void us_save() { save(); }
    void us_close() { ue_close(); }
    void us_textmode();
    void ue_expand() { tv_1.ExpandItem(tv_1.current()); }
    void ue_expandall() { ue_tv_list(); }
    void ue_collapse() { tv_1.CollapseItem(tv_1.current()); }

protected:
    bool showCategory() override;

private:
    void fill();
    void readAnew();                                      // what isn't saved yet stays
    void keep(const DwObject& field, const String& text); // what is typed into the form
    bool save();
    void adoptOrphans(Posting& posting) const;
    bool hasOrphans() const;
    void renumber();
    bool isNamed(); // else the user is told
    long rowOf(const String& code) const;
    void showMenu();

    const Categories categories;
    bool wasAdded = false; // the chosen one, and nobody has clicked since
};
