/*
 * Checks what opening a database file does for the user: a first start creates it and may fill it,
 * an older file is upgraded, an unusable one is refused. The tests that open a file go through the
 * global connection sqlca, so it has to be disconnected before they replace, spoil or compare the
 * file. A refusal arrives as a Fault, which the fixture turns into its text, so an empty string
 * stands for success. The last two tests open nothing and look at how settings and connection
 * strings are read.
 */
#include "host/start/opening.h"

#include "host/login/staff.h"
#include "host/start/settings.h"
#include "runtime/database/sqliteconnection.h"
#include "runtime/testing/saboteur.h"
#include "tests/support/olderdatabase.h"
#include "tests/support/testdesk.h"

#include <QStandardPaths>
#include <QStringEncoder>
#include <QTemporaryDir>
#include <unistd.h>

// What a user meets when he starts the program with one database file or another.
class Opening : public TestDesk {
protected:
    void TearDown() override {
        // Some tests end while still connected; the file has to be let go before the folder member
        // removes it with its directory.
        sqlca.Disconnect();
        TestDesk::TearDown();
    }

    QString path() const { return folder.filePath("data/business.db"); }
    // "" when one can work with it
    QString start(bool empty = true) const {
        try {
            openDatabase("file:" + path(), empty);
            return {};
        } catch (const Fault& fault) {
            EXPECT_FALSE(sqlca.isConnected());
            return fault.text();
        }
    }
    void setUpAndLeave() const {
        ASSERT_EQ(start(), "");
        sqlca.Disconnect();
    }
    QByteArray content() const {
        QFile file(path());
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void write(qint64 at, const QByteArray& bytes) const {
        QFile file(path());
        // ReadWrite keeps the rest of the file; WriteOnly would cut it down to the bytes written
        // here.
        ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.seek(at) && file.write(bytes) == bytes.size());
    }
    static qint64 count(const QString& table) {
        Long rows = -1;
        sqlca.Select("select count(*) from " + table, {}, rows);
        return rows.toInt();
    }

    QTemporaryDir folder;
};

TEST_F(Opening, FirstStartBringsASampleBusinessUnlessToldNotTo) {
    ASSERT_EQ(start(false), "");
    EXPECT_GT(count("HY_qxqp_wtd_repair_main"), 50);
    sqlca.Disconnect();
    ASSERT_TRUE(QFile::remove(path()));
    ASSERT_EQ(start(true), "");
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main"), 0);
    EXPECT_EQ(count("fb_khzl"), 1);
    sqlca.Disconnect();
    EXPECT_TRUE(openDatabase("file:" + path(), true)); // nobody has begun to work
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main"), 0);
    // Adding the first of the staff is all that happens between the two openings, and it turns the
    // answer of openDatabase from true to false.
    ASSERT_EQ(Staff::addFirst("李明", "lim", "geheim1"), "");
    sqlca.Disconnect();
    EXPECT_FALSE(openDatabase("file:" + path(), true));
}

TEST_F(Opening, AFirstStartThatFailsLeavesNoEmptyBusiness) {
    for (const char* step : {"qx_jsd_fkmx", "commit"}) { // filled last
        Saboteur::fail(step);
        EXPECT_NE(start(false), "") << step;
        EXPECT_TRUE(Saboteur::hasStruck());
        Saboteur::rest();
    }
    // Nothing is removed after the failures, so the sample can only come if they left no file that
    // passes for a started business.
    ASSERT_EQ(start(false), "");
    EXPECT_GT(count("HY_qxqp_wtd_repair_main"), 50);
}

TEST_F(Opening, FilesThatCannotBeUsedAreNamedAndLeftAlone) {
    // Each case spoils a good file in its own way. Bytes 60 to 63 of an SQLite file hold the user
    // version, highest byte first: 000003e7 is 999, which is taken for the work of a newer
    // program, while 0 marks a database of somebody else.
    const struct {
        const char* text; // expected
        std::function<void()> spoil;
    } cases[] = {
        {"已损坏", [this] { write(0, QByteArray(4000, 'x')); }},
        {"已损坏", [this] { QFile::resize(path(), 20000); }}, // copied halfway
        {"更新的程序", [this] { write(60, QByteArray::fromHex("000003e7")); }},
        {"不是本程序的数据库", [this] { write(60, QByteArray(4, '\0')); }},
    };
    for (const auto& [text, spoil] : cases) {
        SCOPED_TRACE(text);
        QFile::remove(path());
        setUpAndLeave();
        spoil();
        const QByteArray before = content();
        EXPECT_TRUE(start().contains(text)) << start().toStdString();
        EXPECT_EQ(content(), before);
    }
}

TEST_F(Opening, UpgradesMakeWhatANewDatabaseHas) {
    ASSERT_EQ(start(false), "");
    const qint64 orders = count("HY_qxqp_wtd_repair_main");
    sqlca.Disconnect();
    const QStringList now = structureOf(path());
    makeVersion1(path());
    // Guards the test itself: had makeVersion1 changed nothing, the upgrade would have nothing to
    // prove.
    ASSERT_NE(structureOf(path()), now);
    ASSERT_EQ(start(), "");
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main"), orders);
    sqlca.Disconnect();
    const QStringList upgraded = structureOf(path());
    for (const QString& part : now)
        EXPECT_TRUE(upgraded.contains(part)) << "an upgrade leaves out " << part.toStdString();
    for (const QString& part : upgraded)
        EXPECT_TRUE(now.contains(part)) << "only an upgraded database has " << part.toStdString();
}

TEST_F(Opening, OthersCannotReadANewDatabase) {
    ASSERT_TRUE(QDir(folder.path()).mkdir("data"));
    setUpAndLeave();
    EXPECT_FALSE(QFile::permissions(path()) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_F(Opening, AFileHeldByAnotherProgramIsNamed) {
    setUpAndLeave();
    u_transaction other;
    ASSERT_TRUE(other.Connect("file:" + path()));
    ASSERT_TRUE(other.Execute("update fb_khzl set gs = '别人的公司'"));
    // patience is static and outlasts the test, so it is shortened just for the refusal; the
    // EXPECT in between lets the line that sets 5000 run even on failure.
    SqliteConnection::patience = 50;
    EXPECT_TRUE(start().contains("其他程序占用"));
    SqliteConnection::patience = 5000;
    ASSERT_TRUE(other.Commit());
    EXPECT_EQ(start(), "");
}

TEST_F(Opening, AReadOnlyFileIsNamedBeforeAnybodyTypes) {
    setUpAndLeave();
    constexpr auto all = QFile::ReadOwner | QFile::ReadGroup | QFile::ReadOther;
    QFile::setPermissions(path(), all);
    // Others may still enter and read the directories, or the user switched to below would fail on
    // the way to the file rather than at writing.
    for (const QString& entered : {folder.path(), folder.filePath("data")})
        QFile::setPermissions(entered, all | QFile::WriteOwner | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther);
    const uid_t user = geteuid();
    if (user == 0) { // whom no permission stops
        ASSERT_EQ(seteuid(65534), 0);
    }
    const QString why = start();
    // The former user comes back before the check, so a failed check can't leave later tests
    // without their rights.
    ASSERT_EQ(seteuid(user), 0);
    EXPECT_TRUE(why.contains("只读")) << why.toStdString();
}

TEST_F(Opening, SettingsNameADatabaseOrNothingOpens) {
    const QByteArray before = qgetenv("XDG_CONFIG_HOME");
    const auto restore = qScopeGuard([&] { qputenv("XDG_CONFIG_HOME", before); });
    qputenv("XDG_CONFIG_HOME", folder.path().toUtf8());
    const QDir place(QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation));
    // Without this check the settings of the real user could be overwritten.
    ASSERT_TRUE(place.absolutePath().startsWith(folder.path()) && place.mkpath("."));
    EXPECT_TRUE(Settings::database().endsWith("/business.db"));

    const QString right = "[database]\nsource=file:shop/our.db\n";
    const auto named = [&](const QByteArray& written) -> QString {
        QFile file(place.filePath("settings.ini"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(written) == written.size());
        file.close();
        try {
            return Settings::database();
        } catch (const Fault& fault) {
            EXPECT_TRUE(fault.text().contains(file.fileName()));
            return "refused";
        }
    };
    // A relative path counts from the directory of settings.ini, so file:shop/our.db becomes that
    // directory plus /shop/our.db; a byte order mark ahead of the text changes nothing.
    EXPECT_EQ(named(right.toUtf8()), "file:" + place.filePath("shop/our.db"));
    EXPECT_EQ(named("\xEF\xBB\xBF" + right.toUtf8()), "file:" + place.filePath("shop/our.db"));
    EXPECT_EQ(named("[database]\nsource=file:/srv/our.db"), "file:/srv/our.db");
    EXPECT_EQ(named("[database]\nsource=odbc:Server=a;UID=b"), "odbc:Server=a;UID=b");
    const QByteArray utf16 = QStringEncoder(QStringEncoder::Utf16LE, QStringConverter::Flag::WriteBom)(right);
    // A settings file that is there but names no usable source is refused; falling back to the
    // default path would quietly open another database.
    for (const QByteArray& useless : {utf16, QByteArray(), QByteArray("source=file:our.db"), QByteArray("\x01\x02\xFE"),
                                      QByteArray("[database]\nsource=file: "), QByteArray("[database]\nsource=memory:"),
                                      QByteArray("[database]\nsource=Driver=FreeTDS;Server=shop")})
        EXPECT_EQ(named(useless), "refused") << useless.toStdString();
}

TEST_F(Opening, APasswordIsNeverShown) {
    EXPECT_EQ(databaseName("odbc:Driver=FreeTDS;Server=shop-1;Database=garage;UID=sa;PWD=secret"), "shop-1 / garage");
    EXPECT_EQ(databaseName("file:/home/a/business.db"), "/home/a/business.db");
}
