/*
 * Loads schema descriptions and checks lookups by name, the text of the fault for a malformed
 * description, and the table-creating SQL written for a server. The first and last tests read the
 * schema from the program's Qt resources, while the middle one writes small files of its own. No
 * database is opened here.
 */
#include "smalldatabase.h"

#include "runtime/database/tablesql.h"

TEST(Schema, KnowsItsTablesInAnyLetterCase) {
    const Schema schema = Schema::load(":/database/schema.yaml");
    const Schema::Table* items = schema.table("hy_QXQP_repair_jiesuan_main");
    ASSERT_TRUE(items);
    const Schema::Column* column = items->column("customerfree");
    ASSERT_TRUE(column);
    EXPECT_EQ(column->type, Schema::Amount);
    EXPECT_EQ(column->size, 2);
    EXPECT_EQ(items->column("BCSK")->defaultValue, "0");
    // The key is compared as a list, so the order counts: menu_id comes before user_id, as in the
    // primary key clause expected below.
    EXPECT_EQ(schema.table("safe_menu_right")->key, QStringList({"menu_id", "user_id"}));
    EXPECT_TRUE(schema.table("HY_qxqp_wtd_repair_xiangmu_fb")->column("wg_date"));
    // An unknown table gives a result that tests false, not a fault, so a caller has to test it
    // before using it.
    EXPECT_FALSE(schema.table("nowhere"));
}

TEST(Schema, NamesFileLineAndRemedy) {
    QTemporaryDir folder;
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"version: 1\ntables:\n  a:\n    x: id\n    b: d9\n", ":5: an amount has at most 6 places"},
        {"version: 1\ntables:\n  a:\n    x: txt\n", ":4: unknown type 'txt'"},
        {"version: 1\ntables:\n  a:\n    x: t5 uniqe\n", ":4: 'uniqe' isn't understood"},
        {"version: 1\ntables:\n  a:\n    x: t5\n", ":3: table 'a' needs either an id or a key"},
        {"version: 1\ntables:\n  a:\n    x: id\n    (index): [y]\n", ":5: 'y' is no column"},
        {"version: 1\ntables:\n  a:\n    x: id\n    X: n\n", ":5: column 'X' stands twice"},
        {"version: 1\ntable: {}\n", ":2: unknown key 'table', did you mean 'tables'?"},
    };
    // Each case overwrites the same file, since WriteOnly truncates it. Lines count from 1: in the
    // first case "b: d9" is the fifth, hence ":5:".
    for (const auto& one : cases) {
        QFile file(folder.filePath("schema.yaml"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(one.text);
        file.close();
        try {
            Schema::load(file.fileName());
            ADD_FAILURE() << one.text;
        } catch (const Fault& fault) {
            EXPECT_TRUE(fault.text().startsWith(file.fileName() + one.message)) << fault.what();
        }
    }
}

TEST(Schema, DescribesItselfToAServer) {
    const QString sql = serverTables(Schema::load(":/database/schema.yaml"));
    // Only fragments are compared. The filter on the unique index lets many rows have an empty
    // jhd_id.
    for (const char* part : {"xh bigint identity primary key", "bcsk decimal(19, 2) default 0", "yw_date datetime2(0)",
                             "zt nvarchar(20) default N'未入账'", "primary key (menu_id, user_id)",
                             "create unique index qp_jhdmain_jhd_id on qp_jhdmain (jhd_id) where jhd_id <> ''"})
        EXPECT_TRUE(sql.contains(part)) << part;
}
