#pragma once

#include "runtime/datawindow/datastore.h"

#include <optional>

// The car-condition sheet of a work order: where the marks stand on the picture of the car. It is kept as text,
// a line for each mark with its name, x and y in layout units: "cte_1_14 830 412".
class ConditionSheet {
public:
    // Nothing when a line is damaged or a mark would stand outside the picture.
    static std::optional<ConditionSheet> read(const QString& text, const QSize& picture);

    void place(DataStore& picture) const; // the marks of the same names; the others stay

private:
    std::vector<std::pair<QString, QPoint>> marks;
};
