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
    QString unique; // a column in which no value may occur twice; such lists are read anew, too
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
    long repeated() const; // the first row whose unique value stands before already; 0: none
    void readAnew();
};
