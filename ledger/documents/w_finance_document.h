#pragma once

#include "common/structures.h"
#include "groundwork/documents/w_public_window.h"
#include "groundwork/grids/u_dw.h"
#include "ledger/documents/numberseries.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/statictext.h"

// What one kind of finance document has of its own.
struct FinanceDocument {
    QString title;
    NumberSeries numbers;          // in the table of headers
    QString date;                  // column of the document's date
    QString lineTable, lineNumber; // where its lines are, and their column with its number
    QString finder, choices;       // window that finds one, and the grid it shows
    QString layout, printKind;     // on paper
    QString saveEvent;             // of the button 保存

    struct Face { // a DataWindow object and its place
        QString object;
        QRect place;
    };
    QSize size;
    Face form, lines;
    QRect stamp;
};

// A document of the finance department: a header in dw_1, lines in dw_2. It is numbered when it begins, saved,
// audited once, and read-only from then on.
class w_finance_document : public w_public_window {
    Q_OBJECT

public:
    explicit w_finance_document(const FinanceDocument& document);

private:
    const FinanceDocument& document;

public:
    u_dw dw_1{this, document.form.object, document.form.place};
    u_dw dw_2{this, document.lines.object, document.lines.place};
    StaticText st_sh{this, "已 审 核", document.stamp};

    String wf_get_code() const; // the next number for the document on screen

public slots:
    void open() override;
    void resize(long type, long width, long height) override; // the lines fill what the frame gives
    long closequery() override;                               // offers to save
    virtual void ue_add();                                    // a new document; what is on screen is dropped
    void ue_open() override;
    virtual void ue_sh() {} // audits
    void ue_find() override;
    void ue_delete() override;
    void ue_print() override;
    void ue_close() override;

protected:
    String header(const QString& column) const { return dw_1.GetItemString(dw_1.GetRow(), column); }
    bool isMissing(const QString& column) const; // nothing but blanks

    // The number under which the database knows the document, "" when it doesn't: on screen it may be another.
    String storedNumber() const;

    // Editable, or read-only with its stamp
    virtual void showAudited(bool audited);

    // Saves header and lines as they stand on screen, and whatever belongs to it, or nothing. An audited document
    // is refused. A new number that somebody else has used meanwhile is drawn again, and the user is told.
    Posted store(const std::function<void(Posting&)>& further = {});
    // The same, and marks the document audited.
    Posted audit(const std::function<void(Posting&)>& further);
    void offerAudit(); // after a save

private:
    void begin(const DateTime& date);
    void refuseAudited(Posting& posting) const;
};
