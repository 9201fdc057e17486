#pragma once

#include "groundwork/lists/w_base_template_basic_other.h"

// In what a code list differs from the others, beside its title and its grid.
struct CodeListOptions {
    enum Save {
        Common,      // the list window's
        Reading,     // the list is read anew after each save, also a failed one
        WithWarning, // the same; a failure is probably a duplicate
    };

    Save save = Common;
    QString unique; // a column in which no value may occur twice; such lists are read anew, too, in its order
    QString needed; // a column that no new or changed row leaves empty
    QString home;   // of a chooser: the window of these entries. Who may not open it can choose, but change nothing
    QSize size;     // 0: the list window's
    bool modal = false;
    bool scrolls = true;
};

// The window over one code table.
class w_code_list : public w_base_template_basic_other {
    Q_OBJECT

public:
    w_code_list(const String& title, const QString& object, const CodeListOptions& options);

public slots:
    long ue_save() override;

protected:
    void tellWithWarning(bool saved); // a failure is probably a duplicate

    const CodeListOptions options;

private:
    bool mayBeSaved();             // else the user is told, the cursor in the field
    long incomplete() const;       // the first row that lacks what is needed; 0: none
    long repeated() const;         // the last row in which such a value was typed that another one has; 0: none
    bool isAddedElsewhere() const; // such a value, since the list was read
    void readAnew();
};
