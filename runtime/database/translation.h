#pragma once

#include "runtime/database/schema.h"
#include "runtime/values/values.h"

#include <optional>
#include <vector>

// A statement in the server's dialect, understood well enough to run it on the embedded database, whose
// amounts are whole millionths and whose moments are texts. Types come from the schema: a constant or a
// parameter takes the type of what it meets, so that `ysje - bcsk > 0.5` and `sum(je) > ?` mean what they say.
//
// Understood are select (joins, subselects, union, group by, having, order by, top), insert, update and
// delete with the functions count sum min max abs round isnull coalesce nullif len left substring upper lower ltrim
// rtrim getdate convert(integer, …) convert(varchar, …). Anything that begins otherwise passes unchanged.
struct Translation {
    struct Parameter {
        std::optional<Schema::Type> type; // none: as the bound value has it
        int places = 6;                   // an amount that is stored is rounded to its column
        bool pattern = false;             // right of `like`

        // The value as one of this type. Throws DatabaseError for a text that is no number or no date.
        Any converted(const Any& value) const;
    };

    QString sql;
    std::vector<Parameter> parameters;
    std::vector<std::optional<Schema::Type>> columns; // of the result
    bool writes = false;

    enum Target { Embedded, Server };
    // Throws DatabaseError that names the place.
    static Translation of(const QString& sql, const Schema& schema, Target target = Embedded);
};
