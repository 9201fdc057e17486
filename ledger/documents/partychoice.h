#pragma once

#include "common/parties/party.h"
#include "ledger/documents/document.h"

// How the documents of one kind choose and name their customer or supplier.
struct PartyChoice {
    struct Columns { // "": there is none
        QString code, name, address, bank, taxNumber;
        QString account; // typed, so another party begins without one
        // Who stands there already brings only what is filled in on his card and nobody can type here.
        void write(DataStore& rows, long row, const Party& party) const;
    };

    QString picker;       // the window that chooses one
    QString word, field;  // what messages call him, and the field with his code
    const Partners* keeper = nullptr; // of all who can be chosen; null: their codes tell
    Columns header, line; // a line is written when the document has one
    // What a stored document gets with another party; a new one gets both.
    bool renumbers = false, dates = false;

    // Begins with what was typed in place of his code. None: nobody was chosen, or he can't be read, and the user was
    // told.
    std::optional<Party> ask(const String& typed = "") const;
    void sayUnreadable() const;
    void rename(Document& document) const; // as his card has him now, before it is saved
    void enter(const Party& party, Document& document) const;
};
