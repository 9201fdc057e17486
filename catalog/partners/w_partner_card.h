#pragma once

#include "common/parties/partners.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/cards/w_base_parent_input.h"

// What one card has of its own.
struct PartnerCard {
    const Partners& partners;
    QString form, print;
    QString titleOfNew, titleOfChange, titleOfView;
    RequiredFields required;
    bool canChangeInView = false;
    QSize size; // 0: the card window's
};

// The card of a customer or supplier. A new one gets a code, the operator and the area it is added to.
class w_partner_card : public w_base_parent_input {
    Q_OBJECT

public:
    explicit w_partner_card(const PartnerCard& card);

    String wf_get_code(); // draws the next code into the form

public slots:
    long ue_check_save() override;

protected:
    bool store() override;
    bool isNew() const;
    // Says that the value exists already, if it does in another record.
    bool isRepeated(const QString& column, const String& value);
    String code() const { return dw_1.GetItemString(dw_1.GetRow(), card.partners.code); }

private:
    void begin(const QString& title);
    bool isCodeOfAnother() const;

    const PartnerCard card;
};
