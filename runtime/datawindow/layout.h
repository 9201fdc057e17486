#pragma once

#include "runtime/datawindow/expression.h"

#include <QColor>
#include <QRect>
#include <optional>

// How a DataWindow looks: bands and the objects on them. The same layout is drawn on screen, in the
// preview and on paper. Every control has its own copy, which Modify changes.

// A property that is a plain text or an expression evaluated per row.
struct Attribute {
    QString value;
    Expression expression;

    bool isSet() const { return !value.isEmpty() || !expression.isEmpty(); }
    QString text(const ExpressionContext& context, long row) const;
    bool isTrue(const ExpressionContext& context, long row) const; // a number other than 0, "yes", "true"
};

// Colours of scripts: red + 256 green + 65536 blue, the high byte marks system colours.
QColor colorOf(qint64 value);                          // transparent: alpha 0
std::optional<qint64> parseColor(const QString& text); // "255", "rgb(1,2,3)", "blue"

enum class Band { Header, Detail, Summary, Footer, GroupHeader, GroupTrailer };

struct EditStyle {
    enum Kind { Edit, Mask, Codes, List, CheckBox, Radio };
    struct Code {
        QString shown;
        QString stored;
    };

    Kind kind = Edit;
    QString mask;
    std::vector<Code> codes;           // Codes, Radio
    QString on = "1", off = "0", text; // CheckBox
    QString list, show, store;         // List: object and its columns
    int listWidth = 100;               // % of the field
    bool typing = false;               // List: text may be typed
    bool filledByScript = false;
    bool upper = false;
    bool latin = false; // no input method: a scanner types here
    bool displayOnly = false;
    int lines = 1;
};

struct LayoutObject {
    enum Kind { Text, Column, Compute, Line, Rectangle, Picture, Button, Report };

    Kind kind = Text;
    QString name;
    int column = 0; // Column: number in the result, from 1
    Band band = Band::Detail;
    int group = 0;     // GroupHeader, GroupTrailer: level from 1
    QRect place;       // units, from the band's corner; Line: from this corner to the opposite one
    int thickness = 5; // Line, Rectangle: units
    QString follows;   // heading or footer of a grid: the column it stands with
    Attribute text;    // Text, Button: the words; Compute: an expression; Picture: the path
    Attribute visible{"1", {}};
    Attribute color;      // "" window text
    Attribute background; // "" none
    Attribute backgroundMode;
    Attribute protect;
    QString format;
    QString tag;
    int fontSize = 0; // points, 0: the usual one
    bool bold = false;
    bool underline = false;
    Qt::Alignment align = Qt::AlignLeft;
    int border = 0;        // 0 none, 2 box, 5 lowered, 6 raised
    int tab = 0;           // 0: not enterable
    bool isPassed = false; // by Tab and Enter; a click goes there
    EditStyle edit;
    bool isPicture = false; // Column: the value is the path of a picture
    bool grows = false;     // Column of a grid: takes a share of the width that is left
    int grown = 0;          // … which is in its place now
    QString report;         // Report: object
    std::vector<Expression> reportArguments;

    bool isShown() const; // or may be, by an expression
    // As scripts know them: "column", "header.1"
    QString kindName() const;
    QString bandName() const;
};

struct BandLayout {
    int height = 0;
    Attribute color;
};

struct Layout {
    enum Style { Grid, Form, Tabular, Composite };

    Style style = Grid;
    BandLayout header, detail, summary, footer;
    struct Group {
        std::vector<int> by; // columns
        BandLayout header, trailer;
    };
    std::vector<Group> groups;
    int across = 1;                    // rows side by side
    std::vector<LayoutObject> objects; // in drawing order
    QRect paper;                       // size in units; empty: A4
    bool landscape = false;
    bool upright = false;                 // even when it is wider than the sheet
    QMargins margins{173, 152, 173, 152}; // units; 10 mm
    int paperSize = 0;                    // as scripts set it, 0 the printer's
    bool readOnly = false;
    struct {
        bool on = false;
        int zoom = 100;
        bool rulers = false;
    } preview;

    LayoutObject* find(const QString& name); // any letter case, "#3" for a column by number
    const LayoutObject* find(const QString& name) const;
    // Columns that stand above or below groups but not in the rows, from the outermost group on.
    std::vector<const LayoutObject*> groupColumns() const;
    int width() const; // right edge of the rightmost visible object; with several across, from row to row

    // Grids: the columns to the right move along, with their headings and footers.
    void setColumnWidth(LayoutObject& column, int width);
    void fillWidth(int width); // by the columns that grow; 0: as wide as the definition has them
    void setColumnShown(LayoutObject& column, bool shown);
};
