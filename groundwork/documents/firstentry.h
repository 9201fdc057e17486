#pragma once

#include "runtime/view/datawindow.h"

// A new document may be left open overnight: its date, time and number are drawn again when the first thing is typed or
// chosen in it.
class FirstEntry {
public:
    // `draw` leaves the column alone in which the user is typing. A card has no lines.
    FirstEntry(DataWindow& header, DataWindow* lines, std::function<void(const QString& typed)> draw);

    void wait(bool isNew = true);          // the header stands on a new document; false: on one that has its date
    void begin(const QString& typed = ""); // before a script enters what was chosen

private:
    bool isBlank() const;
    void listen(DataWindow& part);

    DataWindow& header;
    DataWindow* const lines;
    const std::function<void(const QString&)> draw;
    bool isAwaited = false;
};
