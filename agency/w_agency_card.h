#pragma once

#include "groundwork/cards/requiredfields.h"
#include "groundwork/cards/w_base_parent_input_jxc.h"
#include "groundwork/documents/firstentry.h"

// What one card has of its own.
struct AgencyCard {
    QString title, heading; // of the window; above the form, with what is being done
    QString form, print;
    QString table, number, prefix; // where the records are, the column of their numbers, and how these begin
    QString list = {};             // where numbers may be equal: what shows all records …
    QString identity = {};         // … and the column that tells them apart
    RequiredFields required;
    std::vector<std::pair<QString, QString>> customer; // fields that a chosen repair customer fills, and with what
    QString same;                                      // the one of them that tells whether he was chosen before
    QSize size;
    QRect choice;        // of the button for him, in the form
    QStringList moments; // fields that say when the record was begun
    bool isTimed = true; // to the second, not only to the day
    QString note = {};   // what to tell after a save
};

// The card of something done for a repair customer around his insurance. What is audited can only be looked at.
class w_agency_card : public w_base_parent_input_jxc {
    Q_OBJECT

public:
    explicit w_agency_card(const AgencyCard& card);

    CommandButton cb_select{this, "...", {}};

    String wf_get_code(); // draws the next number into the form

public slots:
    void open() override;
    long ue_check_save() override;

protected:
    void write(Posting& posting) override;

private:
    void find(const ::str_bw_open& opening); // which record is meant
    void begin(const QString& mode);
    void draw(const QString& typed); // number and time of a new record
    void chooseCustomer();
    String number() const { return dw_1.GetItemString(dw_1.GetRow(), card.number); }
    bool isAudited(const String& number) const;

    const AgencyCard card;
    Long record = Null;              // the identity of the one that the opener's list stands on
    QHash<QString, QString> brought; // into the fields by the customer who was chosen last
    FirstEntry firstEntry{dw_1, nullptr, [this](const QString& typed) { draw(typed); }};
};
