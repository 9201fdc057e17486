#pragma once

#include "runtime/datawindow/datastore.h"

// How rows, group bands and the summary stand below one another on screen. Pixels from the top of the
// first strip. Without groups everything is computed, however many rows there are.
class Strips {
public:
    struct Strip {
        Band band = Band::Detail;
        int group = 0;
        long row = 0; // Detail: the leftmost one
        int top = 0;
        int height = 0;
        int bottom() const { return top + height; }
    };

    void arrange(const DataStore& store);

    long count() const;
    Strip strip(long index) const; // from 0
    long indexAt(int y) const;     // the nearest one
    long indexOf(long row) const;  // the strip that shows the row
    int height() const;

private:
    long plain() const; // strips of rows when there are no groups

    long rows = 0;
    int across = 1;
    int rowHeight = 0, summaryHeight = 0;
    std::vector<Strip> grouped;
};
