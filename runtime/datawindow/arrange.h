#pragma once

#include "runtime/datawindow/definition.h"

#include <map>

// Gives objects their places where the definition prescribes none.

// A field with its label or heading. A place that is set already holds.
struct LabelledField {
    LayoutObject object;
    LayoutObject label; // without text: none
    int width = 0;      // that the content wants
};

inline constexpr int textLine = 76; // each further line of a tall field

// Widths in units that texts want at the usual font.
int widthOf(const QString& text, int fontSize = 0);
int widthOf(const Definition::Column& column, const LayoutObject& object);

// A grid: columns side by side, headings above them. Returns the right edge.
struct GridStyle {
    int headingTop = 0;
    int headingHeight = 96;
    int rowHeight = 88;
    int width = 0; // to fill; 0: what the columns want
    bool headings = true;
};
int arrangeGrid(std::vector<LayoutObject>& objects, std::vector<LabelledField> columns, const GridStyle& style);

// A form: lines of cells on a common grid. Returns the lower edge.
struct FormCell {
    std::optional<LabelledField> field; // none: the place stays empty
    int span = 1;
};
using FormLines = std::vector<std::vector<FormCell>>;
struct FormStyle {
    int top = 24, left = 36;
    int width = 0, height = 0; // of the whole form; 0: what it wants
    int fieldHeight = 88, gap = 24;
    int columnGap = 64;     // between a field and the next label
    bool lastFills = false; // the last cell of a line reaches to the right edge
    std::vector<QRect> free;
    std::map<QString, QRect> behind; // column: area that follows right after its field
};
int arrangeForm(std::vector<LayoutObject>& objects, FormLines lines, const FormStyle& style);
