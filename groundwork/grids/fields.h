#pragma once

#include "runtime/view/datawindow.h"

enum class Comparison { Contains, Begins, Equal, Unequal, Greater, NotLess, Less, NotGreater, Empty };

// The columns that a DataWindow shows, as its user knows them. Dialogs over any grid offer these.
struct Field {
    QString name;
    QString heading;
    Any::Type type = Any::StringType;
    QStringList choices = {}; // what its list offers; empty for a plain field
    QString object = {};      // that shows it

    QStringList values(DataWindow& dw) const; // these, and what else stands in the rows, filtered ones included

    static const QStringList comparisons; // their words
    QString words(Comparison comparison, const String& value) const;

    static std::vector<Field> of(DataWindow& dw); // from left to right
    static Field of(DataWindow& dw, const LayoutObject& object);
    static QString headingOf(const DataStore& store, const QString& column); // else the column's name

    // The one rule for whatever looks for rows. A word counts for each row that shows it, whatever code is stored;
    // a row without a value is unequal to any, and its check box isn't ticked. The test is an expression, or SQL when
    // `bind` takes the values. Null: what was typed is no date or number.
    using Bind = std::function<QString(const Any&)>;
    String test(DataWindow& dw, Comparison comparison, const String& typed, const Bind& bind = {}) const;

    // For what is typed into a search over several columns: one of them contains it, in either width. "": nothing is.
    static QString anyContains(const QStringList& columns, const QString& typed);

    // A day, a month or another part of a date as it stands in yyyy-mm-dd; null when it is none.
    static String partOfDate(const String& typed);
};
