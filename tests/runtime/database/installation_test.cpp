/*
 * Drives Installation::prepare over the database in the fixture's folder and checks when it
 * creates, upgrades or refuses. The tests put another schema and upgrade script into the folder,
 * call prepare again on the connected db, then compare query results, the stored version and the
 * files left behind. A refusal comes as a thrown Fault, which the fixture turns into text. Some
 * tests go past the connection and rename or overwrite business.db itself.
 */
#include "smalldatabase.h"

#include <QDir>
#include <sys/wait.h>
#include <unistd.h>

class InstallationTest : public SmallDatabase {
protected:
    // An empty string means that prepare went through, so a test looking for a word of the message
    // also fails when nothing is thrown.
    QString refusal() {
        try {
            Installation::prepare(db, folder.path());
        } catch (const Fault& fault) {
            return fault.text();
        }
        return {};
    }
    // Starts from the unchanged schema each time: version 1 becomes 2 and a column bonus is put
    // before rate. The number in the script's name is the version it leads to.
    void raiseVersion(const QString& upgrade) {
        write("schema.yaml",
              QString(schema).replace("version: 1", "version: 2").replace("rate:", "bonus: d2\n    rate:"));
        write("upgrade-2.sql", upgrade);
    }
    QByteArray bytes() const {
        QFile file(path("business.db"));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
};

TEST_F(InstallationTest, CreatesOnce) {
    EXPECT_EQ(answer("select zt from item where name = '现金' and price = 12.5").text(), "未付");
    EXPECT_FALSE(Installation::prepare(db, folder.path()).created);
    EXPECT_EQ(answer("select count(*) from item").text(), "1");
}

TEST_F(InstallationTest, UpgradesBesideACopy) {
    // The script writes the stored form of a decimal: 1500000 millionths are read back as 1.5.
    raiseVersion("alter table item add column bonus integer; update item set bonus = 1500000;");
    const auto result = Installation::prepare(db, folder.path());
    EXPECT_EQ(answer("select bonus from item").text(), "1.5");

    ASSERT_TRUE(QFile::exists(result.copy)) << result.copy.toStdString();
    ASSERT_TRUE(db.Connect("file:" + result.copy));
    EXPECT_EQ(db.forReading().version(), 1);
    EXPECT_EQ(answer("select price from item").text(), "12.5");
    EXPECT_EQ(QDir(folder.path()).entryList({"*.part"}).size(), 0);
}

TEST_F(InstallationTest, AKilledUpgradeLeavesNoCopy) {
    raiseVersion("alter table item add column bonus integer;");
    const pid_t killed = fork();
    if (killed == 0) {
        u_transaction own;
        own.Connect(source());
        // SIGKILL can't be caught, so no destructor tidies up and the half-made copy stays behind
        // under the child's process id.
        Installation::prepare(own, folder.path(), {{2, [](u_transaction&) { kill(getpid(), SIGKILL); }}});
    }
    // Until the child is reaped its process id still exists, and its leftover would look like the
    // file of a living process.
    waitpid(killed, nullptr, 0);
    const QDir copies(folder.path(), "business*.part;business-*");
    EXPECT_EQ(copies.entryList().join(' ').toStdString(), QString("business.db.%1.part").arg(killed).toStdString());
    // The parent process is surely running, so the file with its id must survive, while the dead
    // child's file goes.
    const QString living = QString("business.db.%1.part").arg(getppid());
    write(living, "");
    Installation::prepare(db, folder.path());
    EXPECT_EQ(QDir(copies).entryList(QDir::Files).join(' ').toStdString(), "business-v1.db " + living.toStdString());
}

TEST_F(InstallationTest, AFailedUpgradeChangesNothing) {
    // The first statement succeeds before the second fails, so the old version number must come
    // back by a rollback.
    raiseVersion("alter table item add column bonus integer; update item set nonsense = 1;");
    EXPECT_TRUE(refusal().contains("nonsense"));
    EXPECT_EQ(db.forReading().version(), 1);
    EXPECT_FALSE(db.inTransaction());
    EXPECT_EQ(QDir(folder.path()).entryList({"*.db"}).size(), 1) << "each try would leave another copy";
    write("schema.yaml", schema);
    EXPECT_EQ(refusal(), "");
}

TEST_F(InstallationTest, AnUpgradeThatLeavesSomethingOutIsNone) {
    // Both scripts run without an error, yet neither gives item its bonus; the second only creates
    // a column of that name elsewhere.
    for (const char* const upgrade : {"", "create table other (bonus integer);"}) {
        raiseVersion(upgrade);
        EXPECT_TRUE(refusal().contains("不完整")) << refusal().toStdString();
        EXPECT_EQ(db.forReading().version(), 1);
        EXPECT_EQ(answer("select price from item").text(), "12.5");
    }
}

TEST_F(InstallationTest, AFileTakenAwayIsNotCalledReadOnly) {
    ASSERT_TRUE(QFile::rename(path("business.db"), path("elsewhere.db")));
    write("business.db", "");
    EXPECT_FALSE(db.Execute("update item set price = 1"));
    EXPECT_TRUE(db.SQLErrText.contains("移走")) << db.SQLErrText.toStdString();
    EXPECT_FALSE(db.inTransaction());
}

TEST_F(InstallationTest, ANewerOrForeignDatabaseStaysUntouched) {
    db.forReading().setVersion(9);
    const QByteArray newer = bytes();
    EXPECT_TRUE(refusal().contains("更新的程序"));
    db.forReading().setVersion(0);
    EXPECT_TRUE(refusal().contains("不是本程序的数据库"));
    db.forReading().setVersion(9);
    db.Disconnect();
    EXPECT_EQ(bytes().size(), newer.size());
}

TEST_F(InstallationTest, ADamagedFileIsNamed) {
    db.Disconnect();
    write("business.db", QString(5000, 'x'));
    EXPECT_FALSE(db.Connect(source()));
    EXPECT_TRUE(db.SQLErrText.contains("损坏") && db.SQLErrText.contains("business.db")) << db.SQLErrText.toStdString();
    EXPECT_FALSE(db.Execute("update item set price = 1"));
    EXPECT_EQ(bytes(), QByteArray(5000, 'x'));
}
