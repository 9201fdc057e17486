/*
 * Holds rows as slots: a slot is an index shared by the columns, info and identities, and it keeps
 * its meaning until the set is cleared or exchanged. The buffers are lists of slots, and a slot's
 * place tells which list it is in, so both must change together. While rows are hidden, order
 * keeps the common sequence of shown and hidden ones. Originals keep what a cell held before a
 * change and, with the row status, tell what is left to save.
 */
#include "runtime/datawindow/rowset.h"

#include <algorithm>

namespace {
// Rows count from 1; a position of 0 or past the end appends.
void insertAt(std::vector<Slot>& rows, Slot slot, long before) {
    const bool inside = before > 0 && before <= static_cast<long>(rows.size());
    rows.insert(inside ? rows.begin() + (before - 1) : rows.end(), slot);
}

void erase(std::vector<Slot>& rows, Slot slot) {
    if (!rows.empty() && rows.back() == slot)
        rows.pop_back();
    else
        std::erase(rows, slot);
}
} // namespace

void RowSet::touch() { version = newVersion(); }

// One counter serves all row sets, so two of them don't get the same number from it.
quint64 RowSet::newVersion() {
    static quint64 latest = 0;
    return ++latest;
}

RowSet::RowSet(const std::vector<Definition::Column>& definition) {
    for (const auto& column : definition)
        columns.emplace_back(column);
}

bool RowSet::isLike(const RowSet& other) const {
    return !columns.empty() && std::equal(columns.begin(), columns.end(), other.columns.begin(), other.columns.end(),
                                          [](const Cells& a, const Cells& b) { return a.sameType(b); });
}

const std::vector<Slot>& RowSet::rows(Buffer buffer) const {
    return buffer == Buffer::Primary ? shown : buffer == Buffer::Filter ? hidden : deleted;
}

Slot RowSet::slot(long row, Buffer buffer) const {
    const auto& records = rows(buffer);
    return row >= 1 && row <= static_cast<long>(records.size()) ? records[row - 1] : none;
}

// Tries the guess and its neighbours before searching the whole list, as a row seldom moves far.
// Gives 0 for a row that isn't shown. The slot must be none or lie within info.
long RowSet::rowOf(Slot slot, long guess) const {
    if (slot == none || info[slot].place != Shown)
        return 0;
    for (const long row : {guess, guess + 1, guess - 1}) {
        if (this->slot(row, Buffer::Primary) == slot)
            return row;
    }
    return std::find(shown.begin(), shown.end(), slot) - shown.begin() + 1;
}

// Gives the row of the next shown slot behind this one in order, or 0 if none follows. With a b c
// d in order and b and c hidden, b leads to d, which is row 2.
long RowSet::placeOfHidden(Slot slot) const {
    const auto behind = std::find_if(std::find(order.begin(), order.end(), slot), order.end(),
                                     [&](Slot other) { return info[other].place == Shown; });
    return behind == order.end() ? 0 : rowOf(*behind);
}

bool RowSet::isAlive(Slot slot) const {
    return slot < info.size() && (info[slot].place == Shown || info[slot].place == Hidden);
}

// The slot is in no buffer until insert is called for it.
Slot RowSet::append() {
    for (Cells& column : columns)
        column.grow();
    info.push_back({New, Nowhere});
    identities.push_back(0);
    return static_cast<Slot>(info.size() - 1);
}

Slot RowSet::append(const Statement& stored) {
    const auto slot = static_cast<Slot>(info.size());
    for (size_t i = 0; i < columns.size(); ++i)
        columns[i].read(slot, stored, static_cast<int>(i));
    info.push_back({NotModified, Nowhere});
    identities.push_back(0);
    return slot;
}

void RowSet::appendCopy(const RowSet& other, Slot slot) {
    const Slot copy = append();
    for (size_t i = 0; i < columns.size(); ++i)
        columns[i].set(copy, other.columns[i].value(slot));
    identities[copy] = other.identities[slot];
    setStored(copy);
    insert(copy, 0);
}

void RowSet::reread(Slot slot, const Statement& stored) {
    touch();
    lastWrite = version;
    for (size_t i = 0; i < columns.size(); ++i) {
        columns[i].set(slot, Null);
        columns[i].read(slot, stored, static_cast<int>(i));
    }
    originals.erase(slot);
    info[slot].status = NotModified;
}

void RowSet::insert(Slot slot, long before, Buffer buffer) {
    touch();
    if (buffer == Buffer::Delete) {
        info[slot].place = Deleted;
        insertAt(deleted, slot, before);
        return;
    }
    // The common sequence is kept only while something is hidden, so the first hidden row starts
    // it from shown.
    if (buffer == Buffer::Filter && hidden.empty())
        order = shown;
    if (buffer == Buffer::Filter || !hidden.empty()) {
        const Slot next = this->slot(before, buffer);
        order.insert(next == none ? order.end() : std::find(order.begin(), order.end(), next), slot);
    }
    info[slot].place = buffer == Buffer::Primary ? Shown : Hidden;
    insertAt(buffer == Buffer::Primary ? shown : hidden, slot, before);
}

void RowSet::hide(Slot slot, long before) {
    touch();
    // Copied before the slot leaves shown, so that order still knows where the row stood.
    if (hidden.empty())
        order = shown;
    erase(shown, slot);
    info[slot].place = Hidden;
    insertAt(hidden, slot, before);
}

// Takes the slot out of its buffer but leaves its cells and info, so the other slots keep their
// numbers.
void RowSet::remove(Slot slot) {
    touch();
    const Place place = std::exchange(info[slot].place, Nowhere);
    erase(place == Shown ? shown : place == Hidden ? hidden : deleted, slot);
    if (place != Deleted && !order.empty())
        erase(order, slot);
    if (hidden.empty())
        order.clear();
}

// A new row has nothing in the database to delete, so it just goes; a stored one waits in the
// delete buffer.
void RowSet::discard(Slot slot) {
    remove(slot);
    if (isNew(slot))
        originals.erase(slot);
    else
        insert(slot, 0, Buffer::Delete);
}

void RowSet::clear() {
    touch();
    // The new reading shows that slots from before no longer count; resetFlags compares it with
    // that of its copy.
    reading = version;
    for (Cells& column : columns)
        column.clear();
    info.clear();
    identities.clear();
    originals.clear();
    for (auto* rows : {&shown, &hidden, &deleted, &order})
        rows->clear();
}

// Only the contents are swapped. The reading, question, sort and sharing stores stay, so to its
// users this remains the same set.
void RowSet::exchange(RowSet& other) {
    touch();
    columns.swap(other.columns);
    info.swap(other.info);
    identities.swap(other.identities);
    originals.swap(other.originals);
    shown.swap(other.shown);
    hidden.swap(other.hidden);
    deleted.swap(other.deleted);
    order.swap(other.order);
}

void RowSet::squeeze() {
    for (Cells& column : columns)
        column.squeeze();
    info.shrink_to_fit();
    identities.shrink_to_fit();
    shown.shrink_to_fit();
}

// The flags run parallel to everything(), and both buffers keep that sequence.
void RowSet::show(const std::vector<bool>& passes) {
    touch();
    std::vector<Slot> sequence = everything();
    shown.clear();
    hidden.clear();
    for (size_t i = 0; i < sequence.size(); ++i) {
        info[sequence[i]].place = passes[i] ? Shown : Hidden;
        (passes[i] ? shown : hidden).push_back(sequence[i]);
    }
    if (hidden.empty())
        sequence.clear();
    order = std::move(sequence);
}

void RowSet::showToo(Slot wanted) {
    if (wanted == none || rowOf(wanted, 0) > 0)
        return;
    std::vector<bool> passes;
    for (const Slot slot : everything())
        passes.push_back(info[slot].place == Shown || slot == wanted);
    show(passes);
}

// The sequence must hold every shown and hidden slot once, since both lists are rebuilt from it;
// the place of each slot decides which list it joins.
void RowSet::arrange(std::vector<Slot> sequence) {
    touch();
    if (hidden.empty()) {
        shown = std::move(sequence);
        return;
    }
    shown.clear();
    hidden.clear();
    for (const Slot slot : sequence)
        (info[slot].place == Shown ? shown : hidden).push_back(slot);
    order = std::move(sequence);
}

// Must be called before the cell is overwritten, as the first call stores the present value and
// later ones leave it: writing 7 and then 9 over 5 keeps 5. The reference holds only until another
// original is added for the row.
RowSet::Original& RowSet::keepOriginal(Slot slot, int column) {
    auto& kept = originals[slot];
    for (Original& original : kept) {
        if (original.column == column)
            return original;
    }
    return kept.emplace_back(Original{column, false, value(slot, column)});
}

const RowSet::Original* RowSet::findOriginal(Slot slot, int column) const {
    const auto kept = originals.find(slot);
    if (kept == originals.end())
        return nullptr;
    for (const Original& original : kept->second) {
        if (original.column == column)
            return &original;
    }
    return nullptr;
}

Any RowSet::original(Slot slot, int column) const {
    if (isNew(slot))
        return Null;
    const Original* original = findOriginal(slot, column);
    return original ? original->value : value(slot, column);
}

void RowSet::write(Slot slot, int column, const Any& value) {
    touch();
    lastWrite = version;
    if (isNew(slot)) {
        info[slot].status = NewModified;
    } else {
        keepOriginal(slot, column).modified = true;
        info[slot].status = DataModified;
    }
    columns[column - 1].set(slot, value);
}

// A new row has no flags per cell: its cells all count as modified once the row is NewModified.
ItemStatus RowSet::status(Slot slot, int column) const {
    if (isNew(slot))
        return status(slot) == New ? NotModified : DataModified;
    const Original* original = findOriginal(slot, column);
    return original && original->modified ? DataModified : NotModified;
}

void RowSet::setStatus(Slot slot, ItemStatus wanted) {
    if (wanted == status(slot))
        return;
    touch();
    // A row that becomes new is no longer tied to a database row, so its originals and identity
    // go.
    if (::isNew(wanted)) {
        originals.erase(slot);
        identities[slot] = 0;
        info[slot].status = wanted;
    } else if (isNew(slot)) {
        // It isn't in the database: the next change makes it a row to be inserted.
        info[slot].status = wanted == NotModified ? New : NewModified;
    } else {
        for (int column = 1; column <= static_cast<int>(columns.size()); ++column) {
            if (wanted == DataModified)
                keepOriginal(slot, column).modified = true;
        }
        // Only the flags are taken back; the kept values stay, and original() still gives them.
        if (const auto kept = originals.find(slot); wanted == NotModified && kept != originals.end()) {
            for (Original& original : kept->second)
                original.modified = false;
        }
        info[slot].status = wanted;
    }
}

void RowSet::setStatus(Slot slot, int column, ItemStatus wanted) {
    touch();
    if (isNew(slot)) {
        if (wanted == DataModified)
            info[slot].status = NewModified;
        return;
    }
    // Taking back the flag of a cell leaves the row's status alone, even if it was the last one.
    keepOriginal(slot, column).modified = wanted == DataModified;
    if (wanted == DataModified)
        info[slot].status = DataModified;
}

long RowSet::modifiedCount() const {
    const auto modified = [&](Slot slot) { return isModified(slot); };
    return std::count_if(shown.begin(), shown.end(), modified) + std::count_if(hidden.begin(), hidden.end(), modified);
}

void RowSet::resetFlags() {
    touch();
    for (const auto* rows : {&shown, &hidden}) {
        for (const Slot slot : *rows) {
            if (status(slot) != New) // which nothing has saved
                info[slot].status = NotModified;
        }
    }
    for (const Slot slot : deleted)
        info[slot].place = Nowhere;
    deleted.clear();
    for (auto& [slot, kept] : originals) // what a script has only shown isn't saved: the database has the original
        std::erase_if(kept, [](const Original& original) { return original.modified; });
}

// Compares with a copy that has been saved, while the rows here may have changed since. What still
// differs from the saved state remains to be saved. Slots added after the copy was made lie beyond
// its slotCount and aren't touched.
void RowSet::resetFlags(const RowSet& stored) {
    if (reading != stored.reading) // they were given up
        return;
    touch();
    for (Slot slot = 0; slot < stored.slotCount(); ++slot) {
        const Place place = stored.info[slot].place;
        if (place == Deleted && info[slot].place == Deleted)
            remove(slot);
        if (place == Nowhere || place == Deleted || !stored.isModified(slot))
            continue;
        std::vector<Original> kept;
        for (int column = 1; column <= static_cast<int>(columns.size()); ++column) {
            const bool isSaved = stored.status(slot, column) == DataModified;
            // This is what the database holds now. If 7 was saved and the cell has since become 9,
            // 7 is the new original and the row stays DataModified; if it is still 7, nothing is
            // kept.
            const Any before = isSaved ? stored.value(slot, column) : stored.original(slot, column);
            const Any now = value(slot, column);
            // Null is compared apart from the text, so that null and an empty text count as
            // different.
            if (before.isNull() != now.isNull() || before.toString().text() != now.toString().text())
                kept.push_back({column, status(slot, column) == DataModified, before});
        }
        // Must come after the loop, where status(slot, column) still needs the old row status, and
        // before kept is moved away.
        info[slot].status = std::ranges::any_of(kept, &Original::modified) ? DataModified : NotModified;
        identities[slot] = stored.identities[slot];
        originals[slot] = std::move(kept);
        // As a new row it was discarded without a trace, but the save has stored it, so it must
        // reach the delete buffer after all.
        if (info[slot].place == Nowhere) // deleted while it seemed new
            insert(slot, 0, Buffer::Delete);
    }
}
