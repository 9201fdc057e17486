/*
 * Reads the stored text of a condition sheet into named points and writes them as x and y of the
 * objects with those names; one bad line refuses the whole text.
 */
#include "workshop/printing/conditionsheet.h"

#include <QRegularExpression>

std::optional<ConditionSheet> ConditionSheet::read(const QString& text, const QSize& picture) {
    static const QRegularExpression mark("^(cte_[1-5]_(?:[1-9]|1[0-4])) ([0-9]{1,5}) ([0-9]{1,5})$");
    ConditionSheet sheet;
    for (const QString& line : text.split('\n', Qt::SkipEmptyParts)) {
        const auto parts = mark.match(line.trimmed());
        const QPoint place(parts.captured(2).toInt(), parts.captured(3).toInt());
        // The right and lower edges are outside: in a picture 800 wide an x of 799 passes and 800
        // does not.
        if (!parts.hasMatch() || !QRect(QPoint(), picture).contains(place))
            return {};
        sheet.marks.emplace_back(parts.captured(1), place);
    }
    return sheet;
}

void ConditionSheet::place(DataStore& picture) const {
    for (const auto& [name, place] : marks)
        picture.Modify(QString("%1.x=%2 %1.y=%3").arg(name).arg(place.x()).arg(place.y()));
}
