/*
 * Sets up a small database with a registered d_item layout and helps tests to open, fill and read
 * stores over it. A store is opened first, which gives it its layout and db; then rows can be
 * added or retrieved and read back as text. Reported data errors are collected in a list on the
 * way.
 */
#pragma once

#include "runtime/datawindow/datastore.h"
#include "tests/runtime/database/smalldatabase.h"

// Stores over the tables of a small database file.
class StoreTest : public SmallDatabase {
protected:
    static void define(const char* name, const char* yaml) { Definition::add(Definition::load(yaml, name)); }

    void SetUp() override {
        SmallDatabase::SetUp();
        define("d_item", items);
        reportDataError = [this](const QString&, const QString& text) { errors << text; };
    }
    void TearDown() override {
        // The handler captures the fixture, so it must not outlive it.
        reportDataError = nullptr;
        SmallDatabase::TearDown();
    }

    void open(DataStore& store, const char* name) {
        store.setDataObject(name);
        // A failure leaves open() alone: the calling test runs on, with a store that was not given
        // db.
        ASSERT_TRUE(store.definition()) << name;
        store.SetTransObject(db);
    }
    // A new row with these values; its number.
    long add(DataStore& store, const std::vector<std::pair<const char*, Any>>& values) {
        const long row = store.InsertRow(0);
        for (const auto& [column, value] : values)
            EXPECT_EQ(store.SetItem(row, column, value), 1) << column;
        return row;
    }
    // A column of all shown rows: "a b c".
    static std::string column(const DataStore& store, const char* name) {
        QStringList values;
        // Rows count from 1. A null reads as "-", which tells it from an empty text.
        for (long row = 1; row <= store.RowCount(); ++row)
            values << (store.at(row, name).isNull() ? "-" : store.at(row, name).toString().text());
        return values.join(' ').toStdString();
    }
    std::string stored(const char* sql) { return answer(sql).text().toStdString(); }

    static constexpr auto items = R"(
table: item
key: id
columns:
  id:
  name: 名称
  code: {heading: 编码, nocase: true}
  price: {heading: 单价, format: "0.00"}
  count: 数量
  day: 日期
  zt:
)";

    QStringList errors; // that a user would have been shown
};

inline std::ostream& operator<<(std::ostream& out, const QString& text) { return out << text.toStdString(); }
