#pragma once

#include "common/globals.h"

#include <vector>

// Where documents of one kind are stored, and how their numbers are drawn.
struct NumberSeries {
    // Prefix, day, operator, and a serial that runs on from his highest number; or nothing but prefix and the
    // server's clock to the ten-thousandth of a second.
    enum Rule { DocumentDay, ServerDay, ServerClock };

    QString prefix, table, column;
    std::vector<std::pair<QString, QString>> prefixes; // instead, by what szfs says: 应收款 or 应付款
    Rule rule = DocumentDay;
    QString maker = "czr";                   // column of the operator
    const String* operatorName = &gs_operid; // what it says of him

    String next(const DateTime& documentDate, const String& direction) const;
    bool isTaken(const String& number) const;

private:
    String nextByClock(const String& beginning, const DateTime& now) const;
};
