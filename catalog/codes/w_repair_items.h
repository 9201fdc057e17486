#pragma once

#include "groundwork/lists/w_code_list.h"

// Repair items of a category that the user is asked for when the list opens, and when he wants another one. Their
// pinyin code follows the name while it is typed.
class w_repair_items : public w_code_list {
    Q_OBJECT

public:
    w_repair_items(const String& title, const QString& object, const CodeListOptions& options);

public slots:
    void ue_add() override; // of that category
    long ue_save() override;
    void ue_category();
};
