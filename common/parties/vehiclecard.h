#pragma once

#include "runtime/view/datawindow.h"

class Posting;

// A plate that is typed into the column in full-width letters is the same one.
void keepPlatesAlike(DataWindow& form, const QString& column);

// The card of a repair customer on its way to be stored. It says who owns a vehicle, and so who owes for it: a debt
// never passes to another owner. Who buys a vehicle gets a card of his own, with the same plate.
class VehicleCard {
public:
    explicit VehicleCard(DataWindow& form) : form(form) {}

    // Asks what the owner or the plate that was typed means. false: the cursor is in the field that can't stay so.
    bool mayBeStored();
    void prepare(Posting& posting) const; // in the posting that stores the card, before it

private:
    String item(const QString& column, bool isStored = false) const;
    bool isNew() const;
    bool isOtherOwner() const; // than the stored one, or the same under another name
    bool isOwedFor() const;
    bool isSameOwner() const;
    bool hasOtherPlate() const;             // than the stored one
    std::vector<Long> unpaidOrders() const; // that still say the stored plate
    QString whyRepeated() const;            // owner and plate are those of another card; "": they aren't
    bool refuse(const QString& column) const;
    bool mayHaveOwner();
    bool mayHavePlate();
    bool mayBeAdded() const;

    DataWindow& form;
    bool isRenamed = false, isSameCar = false; // as the user answered
};
