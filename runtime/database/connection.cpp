/*
 * Holds what both kinds of database share: choosing the connection by the prefix of its source,
 * turning a column into a value of its type, and telling a schema rule's number from the
 * database's own.
 */
#include "runtime/database/connection.h"

#include "runtime/database/odbcconnection.h"
#include "runtime/database/sqliteconnection.h"

DatabaseError DatabaseError::ofDatabase(const QString& text, int code) {
    // "-267 Too much" gives -267 with the rest as text; a first word that is no number gives 0, so
    // text and code stay whole.
    const int rule = text.section(' ', 0, 0).toInt();
    return rule < 0 ? DatabaseError(text.section(' ', 1), rule) : DatabaseError(text, code);
}

Any Statement::value(int column, Schema::Type type) const {
    if (isNull(column))
        return Null;
    const auto text = [&] { return QString::fromUtf8(utf8(column)); };
    switch (type) {
    case Schema::Integer:
        return integer(column);
    case Schema::Amount:
        return Decimal::fromMillionths(millionths(column));
    case Schema::Date:
        return Date(text());
    case Schema::DateTime:
        return DateTime(text());
    case Schema::Text:
    case Schema::Blob:
        break;
    }
    return text();
}

std::unique_ptr<Connection> Connection::open(const QString& source) {
    if (source == "memory:")
        return std::make_unique<SqliteConnection>(":memory:");
    if (source.startsWith("file:"))
        return std::make_unique<SqliteConnection>(source.mid(5));
    if (source.startsWith("odbc:"))
        return std::make_unique<OdbcConnection>(source.mid(5));
    throw DatabaseError("the database is given as file:…, memory: or odbc:…");
}
