#pragma once

#include "runtime/datawindow/rowset.h"

// Which rows of one reading are the same records in the next one. A record without an identity may have changed its
// key: where it is gone, a new one that has most of it, and at least half, is its heir. A customer's first bill brings
// his plate, and a supplier may be renamed.
class Succession {
public:
    Succession(const RowSet& before, const RowSet& now, const std::vector<int>& key); // its columns

    Slot heirOf(Slot before) const { return heirs[before]; } // none: gone
    // The records that were there stand as they did. Others stand where the order of the rows has them, or at the end
    // where there is none.
    void arrange(RowSet& now, bool areSorted) const;

private:
    void findHeirs(const RowSet& before, const RowSet& now, const std::vector<int>& key, std::vector<Slot>& gone,
                   std::vector<Slot>& come);

    std::vector<Slot> heirs; // by slot
    std::vector<Slot> kept;  // the heirs, in the order of before
};
