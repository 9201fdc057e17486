/*
 * Calls draw once for a new header row, at the first entry in it. wait() arms it, begin() disarms
 * it, and the editchanged scripts of both parts call begin() while something is typed, or wait()
 * again when nothing entered is left.
 */
#include "groundwork/documents/firstentry.h"

FirstEntry::FirstEntry(DataWindow& header, DataWindow* lines, std::function<void(const QString& typed)> draw)
    : header(header), lines(lines), draw(std::move(draw)) {
    listen(header);
    if (lines)
        listen(*lines);
}

void FirstEntry::listen(DataWindow& part) {
    part.editchanged += [this, &part](long, const DwObject& column, const String&) {
        if (part.isEditing())
            begin(column.name);
        else if (isBlank()) // it was taken back
            wait();
    };
}

bool FirstEntry::isBlank() const {
    return header.GetItemStatus(header.GetRow(), 0) == New && (!lines || lines->ModifiedCount() == 0);
}

void FirstEntry::wait(bool isNew) { isAwaited = isNew; }

void FirstEntry::begin(const QString& typed) {
    const long row = header.GetRow();
    const ItemStatus before = header.GetItemStatus(row, 0);
    // The flag falls before draw runs, so what draw enters can't start a second drawing.
    if (!std::exchange(isAwaited, false) || !isNew(before))
        return;
    draw(typed);
    // Drawing has modified the row; without this isBlank() would not find it New.
    if (before == New)
        header.SetItemStatus(row, 0, Buffer::Primary, NotModified); // it may still be taken back
}
