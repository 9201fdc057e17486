/*
 * Turns the rows of a DataStore into strips stacked downwards from pixel 0 and finds them again by
 * index, pixel or row. arrange() has to run first, and again after rows or layout change, because
 * the queries read only what it has stored. With groups it lists the strips that have a height;
 * without, the list stays empty and positions are calculated from the row height, which is how the
 * queries tell the two cases apart.
 */
#include "runtime/view/strips.h"

#include "runtime/window/units.h"

#include <algorithm>

void Strips::arrange(const DataStore& store) {
    const auto& layout = store.layout();
    rows = store.RowCount();
    across = std::max(1, layout.across);
    rowHeight = Units::pixelsY(layout.detail.height);
    summaryHeight = rows ? Units::pixelsY(layout.summary.height) : 0;
    grouped.clear();
    if (layout.groups.empty())
        return;

    const auto& context = store.context();
    const auto levels = static_cast<int>(layout.groups.size());
    std::vector<std::pair<long, long>> ranges(layout.groups.size(), {0, 0}); // rows of the running groups
    int y = 0;
    const auto add = [&](Band band, int group, long row, int height) {
        if (height > 0)
            grouped.push_back({band, group, row, y, height});
        y += height;
    };
    for (long row = 1; row <= rows; ++row) {
        for (int level = 1; level <= levels; ++level) {
            auto& range = ranges[static_cast<size_t>(level - 1)];
            // Ranges start as {0, 0}, so row 1 opens a group at each level.
            if (row <= range.second)
                continue;
            range = context.rowsOfGroup(row, level);
            // The range must reach the row itself, or its trailer would not come.
            range.second = std::max(range.second, row);
            add(Band::GroupHeader, level, row,
                Units::pixelsY(layout.groups[static_cast<size_t>(level - 1)].header.height));
        }
        add(Band::Detail, 0, row, rowHeight);
        // Inner groups close first: header 1, header 2, row, trailer 2, trailer 1.
        for (int level = levels; level >= 1; --level)
            if (ranges[static_cast<size_t>(level - 1)].second == row)
                add(Band::GroupTrailer, level, row,
                    Units::pixelsY(layout.groups[static_cast<size_t>(level - 1)].trailer.height));
    }
    add(Band::Summary, 0, rows, summaryHeight);
}

// Rounded up: 7 rows at 3 across need (7 + 2) / 3 = 3 strips.
long Strips::plain() const { return rowHeight > 0 ? (rows + across - 1) / across : 0; }

long Strips::count() const {
    return grouped.empty() ? plain() + (summaryHeight > 0) : static_cast<long>(grouped.size());
}

Strips::Strip Strips::strip(long index) const {
    if (!grouped.empty())
        return grouped[static_cast<size_t>(index)];
    const int top = static_cast<int>(index) * rowHeight;
    if (index < plain())
        return {Band::Detail, 0, index * across + 1, top, rowHeight};
    return {Band::Summary, 0, rows, top, summaryHeight};
}

long Strips::indexAt(int y) const {
    if (y <= 0 || count() == 0)
        return 0;
    if (grouped.empty())
        return std::min<long>(rowHeight > 0 ? y / rowHeight : 0, count() - 1);
    // The first strip that starts below y, less one: tops 0, 20, 50 and y = 20 give strip 1.
    const auto after =
        std::upper_bound(grouped.begin(), grouped.end(), y, [](int at, const Strip& strip) { return at < strip.top; });
    return std::max<long>(0, after - grouped.begin() - 1);
}

long Strips::indexOf(long row) const {
    if (grouped.empty())
        return (row - 1) / across;
    // Strips stand in the order of their rows; of those that name a row, one is its own.
    auto found = std::lower_bound(grouped.begin(), grouped.end(), row,
                                  [](const Strip& strip, long wanted) { return strip.row < wanted; });
    // Group headers carry the number of the row that follows them and are passed over. Without a
    // detail strip the result is count(), which callers must check.
    while (found != grouped.end() && found->band != Band::Detail)
        ++found;
    return found - grouped.begin();
}

int Strips::height() const {
    if (count() == 0)
        return 0;
    return strip(count() - 1).bottom();
}
