#pragma once

#include "runtime/view/datawindow.h"

// The columns that a DataWindow shows, as its user knows them. Dialogs over any grid offer these.
struct Field {
    QString name;
    QString heading;
    Any::Type type = Any::StringType;
    QStringList choices; // what its list offers; empty for a plain field
    QString value;       // as an expression: an empty check box counts as not ticked

    static std::vector<Field> of(DataWindow& dw);                            // from left to right
    static QString headingOf(const DataStore& store, const QString& column); // else the column's name
    // The value behind a choice.
    static String stored(DataWindow& dw, const Field& field, const String& choice);
    // A day, a month or another part of a date as it stands in yyyy-mm-dd; null when it is none.
    static String partOfDate(const String& typed);
};
