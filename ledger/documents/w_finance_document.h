#pragma once

#include "groundwork/documents/w_public_window.h"
#include "groundwork/grids/u_dw.h"
#include "ledger/documents/partychoice.h"
#include "runtime/window/statictext.h"

#include <set>

// The window around one kind of document.
struct DocumentFace {
    struct Part { // a DataWindow object and its place
        QString object;
        QRect place;
    };
    struct Button { // of the toolbar; one without a caption ends a group
        QString caption, event;
        bool changes = false; // the document, so an audited one has no use for it
    };

    QSize size;
    Part form, lines;
    QRect stamp;
    bool stampsDrafts = false; // those that are stored
    std::vector<Button> buttons;

    static std::vector<Button> usualButtons(const QString& saveEvent);
};

// A document of the finance department with a toolbar: the header in dw_1, the lines in dw_2.
class w_finance_document : public w_public_window {
    Q_OBJECT

public:
    w_finance_document(const DocumentKind& kind, const DocumentFace& face);

private:
    const DocumentFace& face;

public:
    u_dw dw_1{this, face.form.object, face.form.place};
    u_dw dw_2{this, face.lines.object, face.lines.place};
    StaticText st_sh{this, "已 审 核", face.stamp};

    String wf_get_code() const { return document.nextNumber(); } // for the document on screen

public slots:
    void open() override;
    void resize(long type, long width, long height) override; // the lines fill what the frame gives
    long closequery() override { return !mayBeDropped("正在关闭..."); }
    void activate() override;
    virtual void ue_add();   // the same, once the user agrees
    void ue_open() override; // a new document; what is on screen is dropped
    virtual void ue_sh() {}  // audits
    void ue_find() override;
    void ue_delete() override;
    void ue_print() override;
    void ue_close() override;

protected:
    Document document;
    virtual void beginTyping();    // into a new document
    virtual void beginReading() {} // one that was just chosen
    // In the toolbar's line, from the right, where the window is too narrow for them
    std::vector<std::pair<Control*, QRect>> besideForm{{&st_sh, face.stamp}};

    virtual bool prepare() { return true; }            // what is on screen to be saved, or says what is missing
    virtual void requireCurrent(Posting&) {}           // of what it was made from, before it is saved or printed
    virtual bool save();                               // it, or says why not
    virtual QString effectOfAudit() { return {}; }     // what to know of it before
    bool offerAudit();                                 // after a save; false: it is wanted, but failed
    void tellSaved(const String& caption);             // also that somebody else has to audit it
    bool saveAndTell();                                // and offers the audit; false: one of them failed
    bool mayBeDropped(const String& caption = "提示"); // what is on screen; offers to save
    // Another party corrects a stored document, or it stays as it is stored and his begins.
    void chooseFor(const Party& party, const PartyChoice& choice);
    // The next document takes over what was typed into a stored one since it was saved, but for party and number.
    void beginNext(const PartyChoice& choice);

    // The toolbar and the stamp follow the document.
    virtual void showState();

private:
    std::set<std::pair<DataWindow*, QString>> typed; // fields, since it was read or stored: also what stood there
};
