#include "host/start/opening.h"

#include "runtime/database/sqliteconnection.h"
#include "tests/support/testdesk.h"

#include <QTemporaryDir>
#include <unistd.h>

// What a user meets when he starts the program with one database file or another.
class Opening : public TestDesk {
protected:
    void TearDown() override {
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
    ASSERT_EQ(start(false), ""); // no longer a first start
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main"), 0);
}

TEST_F(Opening, FilesThatCannotBeUsedAreNamedAndLeftAlone) {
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

TEST_F(Opening, AFileHeldByAnotherProgramIsNamed) {
    setUpAndLeave();
    u_transaction other;
    ASSERT_TRUE(other.Connect("file:" + path()));
    ASSERT_TRUE(other.Execute("update fb_khzl set gs = '别人的公司'"));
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
    for (const QString& entered : {folder.path(), folder.filePath("data")})
        QFile::setPermissions(entered, all | QFile::WriteOwner | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther);
    const uid_t user = geteuid();
    if (user == 0) { // whom no permission stops
        ASSERT_EQ(seteuid(65534), 0);
    }
    const QString why = start();
    ASSERT_EQ(seteuid(user), 0);
    EXPECT_TRUE(why.contains("只读")) << why.toStdString();
}

TEST_F(Opening, APasswordIsNeverShown) {
    EXPECT_EQ(databaseName("odbc:Driver=FreeTDS;Server=shop-1;Database=garage;UID=sa;PWD=secret"), "shop-1 / garage");
    EXPECT_EQ(databaseName("file:/home/a/business.db"), "/home/a/business.db");
}
