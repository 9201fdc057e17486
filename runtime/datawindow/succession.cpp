/*
 * Matches the rows of two readings and carries the old sequence over to the later one. Rows are
 * marked by their identity or a hash of their key, and the two sorted lists of marks are merged;
 * old rows without an identity that find no partner are then compared with the unmatched later
 * ones, part by part. arrange() has to get the rows that the constructor got as now, since kept
 * holds their slots.
 */
#include "runtime/datawindow/succession.h"

#include <algorithm>

namespace {
using Parts = std::vector<size_t>; // of a key, 0 for an empty one; as texts they would take most of the time

// Key columns count from 1. A null text and an empty one both give 0, and a cell of another type
// whose sortKey is 0 counts as empty too.
Parts partsOf(const RowSet& rows, Slot slot, const std::vector<int>& key) {
    Parts parts;
    std::string room;
    for (const int column : key) {
        const Cells& cells = rows.columns[column - 1];
        const std::string_view text = cells.isText() ? cells.utf8(slot, room).value_or("") : "";
        parts.push_back(text.empty() ? cells.isText() ? 0 : cells.sortKey(slot) : qHash(QByteArrayView(text)));
    }
    return parts;
}

// Two empty parts are not in common: {5, 0, 7} and {5, 0, 9} share one. The loop runs over other,
// which may have been cleared and then shares none.
size_t commonParts(const Parts& one, const Parts& other) {
    size_t common = 0;
    for (size_t i = 0; i < other.size(); ++i)
        common += one[i] != 0 && one[i] == other[i];
    return common;
}

// Ordered by what tells the records apart
std::vector<std::pair<size_t, Slot>> marksOf(const RowSet& rows, const std::vector<int>& key) {
    // A new row without an identity gets no mark, so it is neither matched nor taken for an heir.
    std::vector<std::pair<size_t, Slot>> marks;
    for (const Slot slot : rows.everything())
        if (const qint64 identity = rows.identity(slot); identity != 0) {
            marks.emplace_back(identity, slot);
        } else if (!rows.isNew(slot)) {
            const Parts parts = partsOf(rows, slot, key);
            marks.emplace_back(qHashRange(parts.begin(), parts.end()), slot);
        }
    std::ranges::sort(marks);
    return marks;
}

// The most numbers that ascend where others between them are left out, by their places.
std::vector<size_t> ascending(const std::vector<size_t>& numbers) {
    std::vector<size_t> ends, before(numbers.size()); // ends: the lowest one of each length
    for (size_t i = 0; i < numbers.size(); ++i) {
        const auto end = std::ranges::lower_bound(ends, numbers[i], {}, [&](size_t place) { return numbers[place]; });
        before[i] = end == ends.begin() ? i : end[-1];
        if (end == ends.end())
            ends.push_back(i);
        else
            *end = i;
    }
    // The places in ends may belong to different runs, so the longest is followed back from its
    // last one. For {2, 3, 1} ends is {2, 1} here; before[1] is 0, which gives {0, 1}, the places
    // of 2 and 3.
    for (size_t i = ends.size(); i-- > 1;)
        ends[i - 1] = before[ends[i]];
    return ends;
}
} // namespace

Succession::Succession(const RowSet& before, const RowSet& now, const std::vector<int>& key)
    : heirs(before.slotCount(), RowSet::none) {
    const auto old = marksOf(before, key), fresh = marksOf(now, key);
    std::vector<Slot> gone, come;
    auto next = fresh.begin();
    for (const auto& [mark, slot] : old) {
        for (; next != fresh.end() && next->first < mark; ++next)
            come.push_back(next->second);
        if (next != fresh.end() && next->first == mark)
            heirs[slot] = (next++)->second; // several may have the same key
        else if (before.identity(slot) == 0)
            gone.push_back(slot);
    }
    for (; next != fresh.end(); ++next)
        come.push_back(next->second);
    // Has to come before kept is gathered, as it adds to heirs.
    findHeirs(before, now, key, gone, come);
    for (const Slot slot : before.everything())
        if (heirs[slot] != RowSet::none)
            kept.push_back(heirs[slot]);
}

void Succession::findHeirs(const RowSet& before, const RowSet& now, const std::vector<int>& key,
                           std::vector<Slot>& gone, std::vector<Slot>& come) {
    constexpr size_t most = 30'000'000; // comparisons: where nearly all have changed, nobody's place is known
    if (gone.size() * come.size() > most)
        return;
    for (std::vector<Slot>* const records : {&gone, &come})
        std::ranges::sort(*records); // as they are read
    std::vector<Parts> candidates;
    for (const Slot slot : come)
        candidates.push_back(partsOf(now, slot, key));
    for (const Slot slot : gone) {
        const Parts lost = partsOf(before, slot, key);
        const auto likeness = [&](const Parts& other) { return commonParts(lost, other); };
        // Among equals the first one read wins. With three key columns two have to agree, since 2
        // * 1 < 3; with two columns one is enough.
        const auto heir = std::ranges::max_element(candidates, {}, likeness);
        if (heir == candidates.end() || 2 * likeness(*heir) < lost.size())
            continue;
        heirs[slot] = come[size_t(heir - candidates.begin())];
        heir->clear(); // nobody else's
    }
}

// Some of those that were there have other values by now. The new ones go by the others, which are still in order.
void Succession::arrange(RowSet& now, bool areSorted) const {
    const std::vector<Slot> order = now.everything();
    std::vector<size_t> places(now.slotCount()), numbers;
    for (size_t i = 0; i < order.size(); ++i)
        places[order[i]] = i;
    std::vector<bool> isKept(now.slotCount()), isSteady(now.slotCount());
    for (const Slot slot : kept) {
        isKept[slot] = true;
        numbers.push_back(places[slot]);
    }
    if (areSorted)
        for (const size_t place : ascending(numbers))
            isSteady[kept[place]] = true;

    std::vector<Slot> sequence;
    auto next = kept.begin();
    const auto keepUpTo = [&](auto end) {
        sequence.insert(sequence.end(), next, end);
        next = end;
    };
    if (!areSorted)
        keepUpTo(kept.end());
    // If A, B, C are kept and the rows now come as B, N, C, A, then B and C are steady. B brings A
    // along, N follows, then C: the result is A, B, N, C.
    for (const Slot slot : order)
        if (!isKept[slot])
            sequence.push_back(slot);
        else if (isSteady[slot])
            keepUpTo(std::find(next, kept.end(), slot) + 1);
    // Kept rows behind the last steady one are still to be added, or the sequence would lack them.
    keepUpTo(kept.end());
    now.arrange(std::move(sequence));
}
