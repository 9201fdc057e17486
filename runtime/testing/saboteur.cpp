/*
 * Makes one writing statement fail through the hook sqlca.beforeWrite. Calling fail sets a plan,
 * which beforeWrite checks at each statement and uses up when it strikes; victim keeps the
 * statement until the next fail or rest. Comparing contents from before and after shows whether
 * anything was left behind.
 */
#include "runtime/testing/saboteur.h"

#include "runtime/database/schema.h"
#include "runtime/database/u_transaction.h"

#include <QRegularExpression>

namespace {
struct {
    QString table;
    int nth = 0; // writing statements until the failure, 0: none
    QString victim;
} plan;

void beforeWrite(const QString& sql) {
    // Matches the name as a whole word in any case: “item” is found in “update Item set”, but not
    // in “items”.
    const bool touched =
        !plan.table.isEmpty() &&
        QRegularExpression("\\b" + QRegularExpression::escape(plan.table) + "\\b",
                           QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption)
            .match(sql)
            .hasMatch();
    // With nth = 3 the first two statements count down to 2 and 1 and pass, and the third reaches
    // 0 and is struck.
    if (!touched && (plan.nth == 0 || --plan.nth > 0))
        return;
    // Done before striking, so that the plan is used up and statements that strike itself may
    // write pass through.
    plan = {{}, 0, sql};
    if (!Saboteur::strike)
        throw DatabaseError("disk I/O error", 10);
    Saboteur::strike();
}
} // namespace

void Saboteur::fail(const QString& table) {
    plan = {table, 0, {}};
    sqlca.beforeWrite = beforeWrite;
}

void Saboteur::fail(int nth) {
    plan = {{}, nth, {}};
    sqlca.beforeWrite = beforeWrite;
}

bool Saboteur::hasStruck() { return !plan.victim.isEmpty(); }
QString Saboteur::victim() { return plan.victim; }

void Saboteur::rest() {
    plan = {};
    sqlca.beforeWrite = {};
}

QString Saboteur::contents() {
    QString all;
    for (const auto& table : Schema::current().tables()) {
        const auto rows = sqlca.forReading().prepare(QStringLiteral("select * from \"%1\"").arg(table.name));
        all += table.name + '\n';
        while (rows->step()) {
            // Null is written out to differ from an empty text: a row of 1, null and an empty text
            // reads “1|null||”.
            for (int column = 0; column < rows->columnCount(); ++column)
                all += rows->isNull(column)
                           ? QStringLiteral("null|")
                           : QString::fromUtf8(rows->utf8(column).data(), qsizetype(rows->utf8(column).size())) + '|';
            all += '\n';
        }
    }
    return all;
}
