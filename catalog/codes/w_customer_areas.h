#pragma once

#include "groundwork/lists/w_code_list.h"

// Areas as a flat list. One that is needed stays, and the code of a stored one, by which customers name it.
class w_customer_areas : public w_code_list {
    Q_OBJECT

public:
    w_customer_areas(const String& title, const QString& object, const CodeListOptions& options);

public slots:
    void ue_del() override;
    long ue_save() override;

private:
    std::vector<String> deletedAreas() const; // since the last save
};
