#pragma once

#include "groundwork/dialogs/w_response.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/commandbutton.h"

// What is said when a field is empty, or holds what another record has already.
struct FieldRule {
    QString column;
    String missing;
    String repeated = Null; // may be repeated
};

struct RecordDialog {
    String title;
    QString form;
    QSize size;        // of the form
    bool adds = false; // a new record, not a stored one
    QString table;
    QString key;
    std::vector<FieldRule> rules; // in the order of their checks
};

// New records, one after the other, or a stored one in a small form. It stays open after saving.
class w_record_dialog : public w_response {
    Q_OBJECT

public:
    explicit w_record_dialog(const RecordDialog& dialog);

    DataWindow dw_1;
    CommandButton cb_1{this, "保存", {0, 0, 293, 104}};
    CommandButton cb_2{this, "退出", {0, 0, 293, 104}};

public slots:
    void open() override;
    long closequery() override; // offers to save

protected:
    virtual void load() = 0;     // the record, by what the opener handed over; once more for each further new one
    virtual Any own() const = 0; // the key that the record has in its table
    String otherWith(const QString& column, const String& value); // name of another record with it; null: none

    const RecordDialog dialog;

private:
    void begin();
    bool keep();       // checks and stores the record; else the user is told
    bool mayBeSaved(); // else the user is told
};
