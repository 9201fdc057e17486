#pragma once

#include "runtime/values/values.h"

#include <optional>

class Posting;
struct Partners;

// A customer or supplier as documents name him.
struct Party {
    String code, name, address;
    String taxNumber, bank; // of suppliers

    // Who keeps a customer is told by his code. Where all parties are of one kind, the caller names their keeper: then
    // a code means nobody else. None: he can't be read.
    static std::optional<Party> read(const String& code, const Partners* keeper = nullptr);
    // The repair customer with this name and vehicle; where no plate is named, the owner's first card
    static std::optional<Party> ofOwner(const String& owner, const String& plate);
    // Walk-ins are all called so: another card of the name is somebody else's.
    static bool isAnybody(const String& name);
    // Whose a work order is. Owner or plate may have been corrected since it was written: then it asks who is meant.
    // One without an owner is his who has the plate. None: nobody who is known.
    static std::optional<Party> askOwner(const String& owner, const String& plate);
    // As he is called now, whatever a document says. Ends the posting when he is gone or has no name.
    static Party require(Posting& posting, const String& code, const String& said, const Partners* keeper = nullptr);
};
