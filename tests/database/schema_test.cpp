/*
 * Checks the business schema in three ways: against an in-memory database prepared from it,
 * against the fingerprint recorded for its version, and against the upgrade scripts for servers.
 * For the last one ServerDatabase replays SQL scripts as text and keeps the resulting parts in a
 * map, so no server is needed. Two such maps, one upgraded from version 1 and one made from the
 * current schema, must be equal. The fixture sets up the global current schema that the tests
 * read.
 */
#include "runtime/database/installation.h"
#include "runtime/database/tablesql.h"
#include "runtime/database/yamlnode.h"
#include "runtime/values/textfile.h"

#include <QCryptographicHash>
#include <QFile>
#include <gtest/gtest.h>

class BusinessSchema : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(db.Connect("memory:"));
        Installation::prepare(db, ":/database");
    }
    // The current schema is global and would otherwise outlive the database it was prepared with.
    void TearDown() override { Schema::setCurrent({}); }

    u_transaction db;
};

TEST_F(BusinessSchema, EveryTableCanBeRead) {
    // Selecting from each table shows that the prepared database has it under the name the schema
    // uses.
    for (const auto& table : Schema::current().tables()) {
        db.Open("select * from " + table.name);
        EXPECT_EQ(db.SQLCode, 0) << db.SQLErrText.toStdString();
    }
}

namespace {
// Writes out the parts of the schema in their order and hashes the text, so moving a column
// changes the result just as a new type or default does. The first 16 hex digits are what
// versions.yaml records.
QString fingerprint(const Schema& schema) {
    QString all;
    QTextStream out(&all);
    for (const auto& table : schema.tables()) {
        out << table.name << '(' << table.key.join(',') << ")\n";
        for (const auto& column : table.columns)
            out << column.name << ' ' << column.type << ' ' << column.size << ' ' << column.identity << ' '
                << column.notNull << ' ' << column.defaultValue << '\n';
        for (const auto& index : table.indexes)
            out << index.columns.join(',') << ' ' << index.unique << ' ' << index.whereFilled << '\n';
    }
    // Both wordings of a rule count, the one for the embedded database and the one for a server.
    for (const auto& rule : schema.rules())
        out << rule.name << rule.embedded << rule.server;
    return QCryptographicHash::hash(all.toUtf8(), QCryptographicHash::Sha256).toHex().left(16);
}
} // namespace

TEST_F(BusinessSchema, ChangesOnlyWithItsVersion) {
    const QString path = ":/database/versions.yaml", number = QString::number(Schema::current().version());
    const QString now = fingerprint(Schema::current());
    // A version without a line in the file can't match the fingerprint, so a raised number alone
    // fails as well.
    const QString known = YamlNode::parse(readTextFile(path), path)[number].text();
    EXPECT_EQ(known.toStdString(), now.toStdString())
        << "The tables differ from those that databases of version " << number.toStdString() << " have.\n"
        << "Raise `version` in database/schema.yaml, write upgrade-N.sql and upgrade-N-server.sql for it, and add to "
           "database/versions.yaml:\nN: "
        << now.toStdString() << "\nWhile nobody works with version " << number.toStdString()
        << " yet, change its upgrade and its line there instead.";
    // Version 1 is where upgrades start, hence the first scripts belong to 2. Each version needs
    // one for the embedded database and one for servers.
    for (int version = 2; version <= Schema::current().version(); ++version)
        for (const char* const ending : {"", "-server"})
            EXPECT_TRUE(QFile::exists(QString(":/database/upgrade-%1%2.sql").arg(version).arg(ending))) << version;
}

namespace {
// What scripts make on a server: its tables, columns, indexes and rules, each with its definition.
class ServerDatabase {
public:
    // Comments go first, then the script is cut at lines that hold only "go". Spacing and case are
    // levelled, so that they don't count as differences when two databases are compared.
    void run(const QString& script) {
        static const QRegularExpression comment("--[^\\n]*"),
            separator("^go\\s*$", QRegularExpression::MultilineOption);
        for (const QString& part : QString(script).remove(comment).split(separator))
            if (const QString statement = part.simplified().toLower(); !statement.isEmpty())
                execute(statement);
    }
    // Keys are "table.column", "index name on table" or "trigger name", all in lower case; the
    // value is the rest of the definition.
    std::map<QString, QString> parts;

private:
    void execute(const QString& statement) {
        // Leaves its result in the member match, from which the chosen branch reads the captures.
        // A pattern must fit the whole statement.
        const auto is = [&](const char* pattern) {
            return match = QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(statement),
                   match.hasMatch();
        };
        if (is("create table (\\S+) \\((.*)\\)"))
            add(match.captured(1), match.captured(2));
        else if (is("alter table (\\S+) alter column (\\S+) (.*)")) {
            // at() throws for an unknown column, so a script can only alter what an earlier
            // statement made.
            QString& column = parts.at(match.captured(1) + '.' + match.captured(2));
            // Altering replaces type and nullability but not the default: "varchar(10) default ''"
            // altered to "varchar(20)" becomes "varchar(20) default ''".
            const qsizetype value = column.indexOf(" default ");
            column = match.captured(3) + (value < 0 ? "" : column.mid(value)); // which stays
        } else if (is("alter table (\\S+) add (?!column |constraint )(.*)"))
            add(match.captured(1), match.captured(2));
        else if (is("drop (index \\S+ on \\S+)"))
            EXPECT_EQ(parts.erase(match.captured(1)), 1u) << statement.toStdString();
        else if (is("create (unique )?(index \\S+ on \\S+) (.*)"))
            make(match.captured(2), match.captured(1) + match.captured(3));
        else if (is("create (trigger \\S+) (.*)"))
            make(match.captured(1), match.captured(2));
        else
            EXPECT_TRUE(is("insert into .*"))
                << "no server understands, or this test doesn't: " << statement.toStdString();
    }
    // Takes the list of a create table as well as that of an alter table add. "a int, b
    // decimal(19, 2)" for table t gives t.a = "int" and t.b = "decimal(19, 2)".
    void add(const QString& table, const QString& columns) {
        static const QRegularExpression comma(",\\s*(?![^()]*\\))"); // not in decimal(19, 2)
        for (const QString& column : columns.split(comma))
            make(table + '.' + column.section(' ', 0, 0), column.section(' ', 1));
    }
    // emplace doesn't replace an existing entry, so a script that makes a part twice fails here
    // instead of hiding the first definition.
    void make(const QString& part, const QString& definition) {
        EXPECT_TRUE(parts.emplace(part, definition).second) << "a server refuses a second " << part.toStdString();
    }
    QRegularExpressionMatch match;
};
} // namespace

TEST_F(BusinessSchema, UpgradesMakeWhatANewServerHas) {
    ServerDatabase upgraded, made;
    // The starting point is a fixed script of version 1. The upgrades must run in ascending order,
    // as later ones may alter what earlier ones added.
    upgraded.run(readTextFile(":/support/version-1-server.sql"));
    for (int version = 2; version <= Schema::current().version(); ++version)
        upgraded.run(readTextFile(QString(":/database/upgrade-%1-server.sql").arg(version)));
    made.run(serverTables(Schema::current()));
    // A part the upgrades forgot is created empty by operator[] and so reported as different. The
    // second loop looks the other way, for parts that only the upgrades leave behind.
    for (const auto& [part, definition] : made.parts)
        EXPECT_EQ(upgraded.parts[part].toStdString(), definition.toStdString())
            << part.toStdString() << " of an upgraded server is another";
    for (const auto& [part, definition] : upgraded.parts)
        EXPECT_TRUE(made.parts.contains(part)) << "only an upgraded server has " << part.toStdString();
}

TEST_F(BusinessSchema, RefusesAnAveragePriceOfZeroOrLess) {
    // The stock that the lines below are weighed against: 10 pieces at 5, worth 50.
    ASSERT_TRUE(db.Execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, kcl, pjjj) values ('P1', 10, 5)"));
    // Quantity and value of a line are added to the stock. 5 at 8 gives 90 / 15 = 6; -5 at 10
    // leaves 5 pieces worth 0; -4 at 20 leaves 6 worth -30; -20 at 1 leaves -10 worth 30. P2 has
    // no stock, so its own price must be above zero, and a missing one is refused while a missing
    // quantity is not.
    const struct {
        const char* part;
        Any quantity, price;
        bool accepted;
    } cases[] = {
        {"P1", 5, 8, true},    {"p1 ", -10, 5, true}, // nothing left
        {"P1", -5, 10, false},                        // five pieces worth nothing
        {"P1", -4, 20, false},                        // … or less than nothing
        {"P1", -20, 1, false},                        // a debt of pieces with a value
        {"P2", 3, 1, true},    {"P2", 3, 0, false},   {"P2", 3, Null, false}, {"P2", Null, 4, true},
    };
    for (const auto& one : cases) {
        const bool done = db.Execute("insert into qp_jhdmx (yw_code, pjbm, sl, dj) values ('1', ?, ?, ?)",
                                     {one.part, one.quantity, one.price});
        EXPECT_EQ(done, one.accepted) << one.part << one.quantity.toLong().toInt() << db.SQLErrText.toStdString();
        // The refusal arrives as this database code, which tells it from other failures of the
        // insert.
        EXPECT_EQ(db.SQLDBCode, one.accepted ? 0 : -267);
    }
    // The rule holds for updates too, here on the P2 lines accepted above.
    EXPECT_FALSE(db.Execute("update qp_jhdmx set dj = 0 where pjbm = 'P2'"));
    EXPECT_EQ(db.SQLDBCode, -267);
}
