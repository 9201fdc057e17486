#include "runtime/database/installation.h"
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
    void TearDown() override { Schema::setCurrent({}); }

    u_transaction db;
};

TEST_F(BusinessSchema, EveryTableCanBeRead) {
    for (const auto& table : Schema::current().tables()) {
        db.Open("select * from " + table.name);
        EXPECT_EQ(db.SQLCode, 0) << db.SQLErrText.toStdString();
    }
}

namespace {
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
    for (const auto& rule : schema.rules())
        out << rule.name << rule.embedded << rule.server;
    return QCryptographicHash::hash(all.toUtf8(), QCryptographicHash::Sha256).toHex().left(16);
}
} // namespace

TEST_F(BusinessSchema, ChangesOnlyWithItsVersion) {
    const QString path = ":/database/versions.yaml", number = QString::number(Schema::current().version());
    const QString now = fingerprint(Schema::current());
    const QString known = YamlNode::parse(readTextFile(path), path)[number].text();
    EXPECT_EQ(known.toStdString(), now.toStdString())
        << "The tables differ from those that databases of version " << number.toStdString() << " have.\n"
        << "Raise `version` in database/schema.yaml, write upgrade-N.sql and upgrade-N-server.sql for it, and add to "
           "database/versions.yaml:\nN: "
        << now.toStdString() << "\nWhile nobody works with version " << number.toStdString()
        << " yet, change its upgrade and its line there instead.";
    for (int version = 2; version <= Schema::current().version(); ++version)
        for (const char* const ending : {"", "-server"})
            EXPECT_TRUE(QFile::exists(QString(":/database/upgrade-%1%2.sql").arg(version).arg(ending))) << version;
}

TEST_F(BusinessSchema, ServersAreUpgradedAlike) {
    static const QRegularExpression made("\\b(?:add column|create (?:unique )?index|create table)\\s+(\\w+)",
                                         QRegularExpression::UseUnicodePropertiesOption);
    for (int version = 3; version <= Schema::current().version(); ++version) {
        const QString path = QString(":/database/upgrade-%1%2.sql").arg(version);
        const QString embedded = readTextFile(path.arg("")), server = readTextFile(path.arg("-server"));
        for (auto found = made.globalMatch(embedded); found.hasNext();) {
            const QString name = found.next().captured(1);
            EXPECT_TRUE(server.contains(name)) << "upgrade-" << version << "-server.sql lacks " << name.toStdString();
        }
    }
}

TEST_F(BusinessSchema, RefusesAnAveragePriceOfZeroOrLess) {
    ASSERT_TRUE(db.Execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, kcl, pjjj) values ('P1', 10, 5)"));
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
        EXPECT_EQ(db.SQLDBCode, one.accepted ? 0 : -267);
    }
    EXPECT_FALSE(db.Execute("update qp_jhdmx set dj = 0 where pjbm = 'P2'"));
    EXPECT_EQ(db.SQLDBCode, -267);
}
