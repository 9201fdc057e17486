/*
 * Gives each test a fresh database file in a temporary folder, built from a schema and a single
 * seed row. SetUp writes both descriptions before Installation::prepare is handed the folder, and
 * tests then work through db or reduce a query to one value with answer. TearDown resets the
 * current schema, which is shared through static calls and would otherwise reach the next test.
 */
#pragma once

#include "runtime/database/installation.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

// A database file with two small tables, and a folder that describes it.
class SmallDatabase : public testing::Test {
protected:
    void SetUp() override {
        write("schema.yaml", schema);
        write("seed.yaml", "item:\n  - {name: 现金, price: 12.50}\n");
        ASSERT_TRUE(db.Connect(source())) << db.SQLErrText.toStdString();
        db.forReading().run("pragma synchronous = off"); // no test cuts the power
        Installation::prepare(db, folder.path());
    }
    void TearDown() override { Schema::setCurrent({}); }

    QString path(const QString& file) const { return folder.filePath(file); }
    QString source() const { return "file:" + path("business.db"); }
    void write(const QString& file, const QString& text) {
        QFile target(path(file));
        ASSERT_TRUE(target.open(QIODevice::WriteOnly));
        target.write(text.toUtf8());
    }

    // The first column of the first row, or the error.
    String answer(const QString& sql, const u_transaction::Values& arguments = {}) {
        Any value;
        db.Select(sql, arguments, value);
        // A Select without a row leaves value untouched, so "null" stands both for a null and for
        // no row at all.
        return db.SQLCode < 0 ? String(db.SQLErrText) : value.isNull() ? String("null") : value.toString();
    }

    static constexpr auto schema = R"(version: 1
tables:
  item:
    id: id
    name: t20 index
    code: t10 unique where filled
    price: d2 default 0
    rate: d4
    count: n
    day: date
    moment: dt
    zt: t20 default '未付'
  stock:
    place: t10
    item: t20
    amount: d4
    (key): [place, item]
rules:
  no_gift:
    embedded: |
      create trigger no_gift before insert on stock when new.amount < 0
      begin select raise(abort, '-12 less than nothing'); end;
    server: ''
)";

    // Declared before db so that db is destroyed first, while its file still exists.
    QTemporaryDir folder;
    u_transaction db;
};
