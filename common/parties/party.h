#pragma once

#include "runtime/values/values.h"

#include <optional>

class Posting;

// A customer or supplier as documents name him.
struct Party {
    String code, name, address;
    String taxNumber, bank; // of suppliers

    // The beginning of the code tells who keeps him. None: he can't be read.
    static std::optional<Party> read(const String& code);
    static bool isGone(const String& code); // he was deleted, which retail customers never are
    // The repair customer with this vehicle, else the owner's first one
    static std::optional<Party> ofOwner(const String& owner, const String& plate);
    static std::optional<Party> ofPlate(const String& plate); // who has the vehicle now
    // Ends the posting unless the party still has this name: its code may be gone, or stand for somebody else.
    static void require(Posting& posting, const String& code, const String& name);
};
