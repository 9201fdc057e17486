/*
 * Measures a DataStore at reading, filtering, sorting and saving 100,000 rows, each beside a
 * plainer way to do the same work. Shop builds a temporary database once, and the measured
 * functions share it together with its one store and a second, direct SQLite handle. main
 * retrieves the rows, notes the memory they take and registers the pairs, which run only in
 * runComparisons. As the store is shared, a function must leave it usable for the next:
 * filterStore ends without a filter, and the sorting functions first put the rows in order of id.
 */
#include "ratios.h"

#include "runtime/database/installation.h"
#include "runtime/database/sqlitefunctions.h"
#include "runtime/datawindow/datastore.h"

#include <QAbstractTableModel>
#include <QCoreApplication>
#include <QFile>
#include <QSortFilterProxyModel>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlTableModel>
#include <QTemporaryDir>
#include <malloc.h>
#include <random>
#include <sqlite3.h>

// 100,000 rows of 20 mixed columns.
namespace {
constexpr int rowCount = 100'000;
constexpr int changedRows = 10'000;

constexpr auto schema = R"(version: 1
tables:
  goods: {id: id, code: t20, name: t60, kind: t20, unit: t10, place: t20, remark: t100, maker: t40, zt: t10,
    price: d2, cost: d2, amount: d4, tax: d2, total: d2, count: n, minimum: n, level: n, made: dt, sold: dt, seen: date}
)";
constexpr auto object =
    "table: goods\nkey: id\ncolumns: {id: , code: , name: , kind: , unit: , place: , remark: , maker: , "
    "zt: , price: , cost: , amount: , tax: , total: , count: , minimum: , level: , made: , sold: , seen: }\n";
// bareLoop picks its reading function by the position in this list, so the order must not change
// alone: counted from 0, columns 1 to 8 and 17 to 19 are read as text, the others as integers.
const QString select = "select id, code, name, kind, unit, place, remark, maker, zt, price, cost, amount, tax, total, "
                       "count, minimum, level, made, sold, seen from goods";

// The order of construction counts. The YAML files must lie in the folder before prepare gets its
// path, the table must exist before fill, and the definition must be loaded before open hands it
// to the store. On the way out the direct handle is closed first; then the members go in reverse
// order, so that the folder is removed after the store and the transaction.
struct Shop {
    Shop() {
        const auto write = [&](const char* name, const QByteArray& text) {
            QFile file(folder.filePath(name));
            if (!file.open(QIODevice::WriteOnly) || file.write(text) < 0)
                qFatal("%s", qPrintable(file.errorString()));
        };
        write("schema.yaml", schema);
        write("seed.yaml", "{}\n");
        path = folder.filePath("shop.db");
        if (!transaction.Connect("file:" + path))
            qFatal("%s", qPrintable(transaction.SQLErrText));
        Installation::prepare(transaction, folder.path());
        fill();
        definition = Definition::load(object, "d_goods");
        open(store);
        // A second connection to the same file, for the comparisons that do without the store. It
        // is opened after fill has committed, so it finds the rows.
        sqlite3_open(path.toUtf8().constData(), &bare);
        addServerFunctions(bare);
    }
    ~Shop() { sqlite3_close(bare); }

    // The seed is fixed, so each run of the program gets the same rows. One number decides a whole
    // row: 123456 gives code A0000123456, name 刹车片456, kind 0006, place K16-4, count 56 and, as it
    // is divisible by 3, no remark. The id is left out of the insert and comes from the database.
    void fill() {
        std::mt19937 random(1);
        const QStringList names = {"刹车片", "机油滤清器", "火花塞", "雨刮片", "正时皮带", "减震器", "蓄电池", "轮胎"};
        const QStringList units = {"件", "套", "个", "桶"};
        const auto statement = transaction.forWriting().prepare(
            "insert into goods (code, name, kind, unit, place, remark, maker, zt, price, cost, amount, tax, total, "
            "count, "
            "minimum, level, made, sold, seen) values (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
        for (int row = 0; row < rowCount; ++row) {
            const int number = static_cast<int>(random() % 1'000'000);
            // The largest number, 999,999, makes 59,999,940 seconds, which still fits an int.
            const QDateTime moment = QDateTime(QDate(2017, 1, 1), QTime(8, 0)).addSecs(number * 60);
            const std::vector<Any> values = {QString("A%1").arg(number, 10, 10, QChar('0')),
                                             names[number % 8] + QString::number(number % 1000),
                                             QString("%1").arg(number % 50, 4, 10, QChar('0')),
                                             units[number % 4],
                                             QString("K%1-%2").arg(number % 20).arg(number % 7),
                                             number % 3 ? Any(QString("适用于 %1 型").arg(number % 90)) : Any(),
                                             "Fabrik " + QString::number(number % 300),
                                             "0",
                                             Decimal::scaled(number, 2),
                                             Decimal::scaled(number / 2, 2),
                                             Decimal::scaled(number, 4),
                                             Decimal::scaled(number / 6, 2),
                                             Decimal::scaled(number * 3LL, 2),
                                             number % 100,
                                             number % 10,
                                             number % 5 ? Any(number % 3) : Any(),
                                             moment,
                                             moment.addDays(30),
                                             moment.date()};
            // Parameters count from 1, the vector from 0. The values must stand in the order of
            // the column names in the insert.
            for (size_t i = 0; i < values.size(); ++i)
                statement->bind(static_cast<int>(i + 1), values[i]);
            statement->step();
            // Makes the one prepared statement ready for the next row, which saves parsing the SQL
            // 100,000 times.
            statement->reset();
        }
        transaction.Commit();
    }
    void open(DataStore& target) {
        target.setDefinition(definition);
        target.SetTransObject(transaction);
    }

    QTemporaryDir folder;
    QString path;
    u_transaction transaction;
    std::shared_ptr<const Definition> definition;
    DataStore store;
    sqlite3* bare = nullptr;
};

// Ends the process when the condition fails, in release builds too, where an assert may be
// compiled away. A benchmark that did the wrong work thus yields no figure.
void check(bool condition, const char* what) {
    if (!condition)
        qFatal("%s", what);
}

// Reading

void bareLoop(Shop& shop, benchmark::State& state) {
    // Preparing and finalizing belong to the measured time, as they happen once in each iteration.
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        check(sqlite3_prepare_v2(shop.bare, select.toUtf8().constData(), -1, &statement, nullptr) == SQLITE_OK,
              "select");
        qint64 sum = 0;
        while (sqlite3_step(statement) == SQLITE_ROW) {
            for (int column = 0; column < 20; ++column) {
                if ((column >= 1 && column <= 8) || column >= 17) {
                    // The text is fetched before its length, so that the length is that of the
                    // UTF-8 form. For a null SQLite gives a null pointer and 0 bytes, which leaves
                    // the sum as it is.
                    benchmark::DoNotOptimize(sqlite3_column_text(statement, column));
                    sum += sqlite3_column_bytes(statement, column);
                } else {
                    sum += sqlite3_column_int64(statement, column);
                }
            }
        }
        // The sum is used here so that the compiler can't drop the reading as work without a
        // result.
        benchmark::DoNotOptimize(sum);
        sqlite3_finalize(statement);
    }
}

// The inner block ends the life of the QSqlDatabase handle before removeDatabase is called. Qt
// would otherwise warn that the connection is still in use.
void fillTableModel(Shop& shop, benchmark::State& state) {
    {
        QSqlDatabase database = QSqlDatabase::addDatabase("QSQLITE", "model");
        database.setDatabaseName(shop.path);
        check(database.open(), "QSqlDatabase");
        for (auto _ : state) {
            QSqlTableModel model(nullptr, database);
            model.setTable("goods");
            check(model.select(), "QSqlTableModel");
            // select() alone loads just the first rows when the driver can't tell the size of a
            // result, as with SQLite. The loop fetches the rest, so that the model holds as many
            // rows as the store.
            while (model.canFetchMore())
                model.fetchMore();
            check(model.rowCount() == rowCount, "all rows");
        }
    }
    QSqlDatabase::removeDatabase("model");
}

// Filtering

class PlainModel : public QAbstractTableModel {
public:
    explicit PlainModel(const DataStore& store) {
        for (long row = 1; row <= store.RowCount(); ++row)
            rows.push_back(
                {store.GetItemString(row, "name").text(), static_cast<int>(store.GetItemNumber(row, "count").toInt())});
    }
    int rowCount(const QModelIndex&) const override { return static_cast<int>(rows.size()); }
    int columnCount(const QModelIndex&) const override { return 2; }
    QVariant data(const QModelIndex& index, int) const override {
        return index.column() == 0 ? QVariant(rows[index.row()].first) : QVariant(rows[index.row()].second);
    }
    std::vector<std::pair<QString, int>> rows;
};

// Applies the same condition as the filter string in filterStore: with the number 9 the name is
// 机油滤清器9 and the count 9, so the row is accepted; with 1 the count is 1 and it is not.
class Proxy : public QSortFilterProxyModel {
public:
    bool filterAcceptsRow(int row, const QModelIndex& parent) const override {
        const QAbstractItemModel& source = *sourceModel();
        return source.index(row, 0, parent).data().toString().contains("机油") &&
               source.index(row, 1, parent).data().toInt() >= 5;
    }
    void again() { invalidateFilter(); }
};

// Only setting and applying the filter is timed. While the clock stands still, both parts are
// checked to be non-empty and an empty filter brings the rows back, so that the next iteration
// starts with the full store.
void filterStore(Shop& shop, benchmark::State& state) {
    for (auto _ : state) {
        shop.store.SetFilter("(name like '%机油%') and (count >= 5)");
        shop.store.Filter();
        state.PauseTiming();
        check(shop.store.RowCount() > 0 && shop.store.FilteredCount() > 0, "filter");
        shop.store.SetFilter("");
        shop.store.Filter();
        state.ResumeTiming();
    }
}

void filterProxy(Shop& shop, benchmark::State& state) {
    PlainModel model(shop.store);
    for (auto _ : state) {
        // A new proxy for each iteration, because a proxy keeps its mapping once it is built. The
        // mapping is made on demand: asking for rowCount is what runs filterAcceptsRow over the
        // rows.
        Proxy proxy;
        proxy.setSourceModel(&model);
        benchmark::DoNotOptimize(proxy.rowCount());
    }
}

// Sorting

void sortStore(Shop& shop, benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // Without this untimed sort, later iterations would sort rows that are already in the
        // wanted order.
        shop.store.SetSort("id A");
        shop.store.Sort();
        shop.store.SetSort("kind A, total D");
        state.ResumeTiming();
        shop.store.Sort();
    }
}

// Takes the rows in order of id, as sortStore does, and sorts a fresh copy each time. It reads
// rows 1 to rowCount, so the store must hold all of them unfiltered. Copying happens outside the
// measured time.
void sortStructs(Shop& shop, benchmark::State& state) {
    struct Plain {
        std::string kind;
        qint64 total;
        int row;
    };
    shop.store.SetSort("id A");
    shop.store.Sort();
    std::vector<Plain> unsorted;
    for (int row = 1; row <= rowCount; ++row)
        unsorted.push_back({shop.store.GetItemString(row, "kind").text().toStdString(),
                            shop.store.GetItemDecimal(row, "total").toMillionths(), row});
    for (auto _ : state) {
        state.PauseTiming();
        auto rows = unsorted;
        state.ResumeTiming();
        std::stable_sort(rows.begin(), rows.end(), [](const Plain& a, const Plain& b) {
            const int order = a.kind.compare(b.kind);
            // Kind ascending, then total descending: of two rows with kind 0006 the one with the
            // larger total comes first. Rows equal in both keep their order, as the sort is
            // stable.
            return order != 0 ? order < 0 : a.total > b.total;
        });
        state.PauseTiming();
        // Destroys the elements while the clock stands still.
        rows = {};
        state.ResumeTiming();
    }
}

// Saving

void updateStore(Shop& shop, benchmark::State& state) {
    int round = 0;
    for (auto _ : state) {
        state.PauseTiming();
        ++round;
        for (int row = 1; row <= changedRows; ++row) {
            shop.store.SetItem(row * 10, "price", Decimal(round));
            shop.store.SetItem(row * 10, "remark", "geändert");
        }
        state.ResumeTiming();
        check(shop.store.Update() == 1 && shop.transaction.Commit(), "Update");
    }
}

// Updates the same rows as updateStore, found by the ids the store has at these positions, with
// one prepared statement in one transaction.
void updateByHand(Shop& shop, benchmark::State& state) {
    std::vector<qint64> ids;
    for (int row = 1; row <= changedRows; ++row)
        ids.push_back(shop.store.GetItemNumber(row * 10, "id").toInt());
    int round = 0;
    // The where clause below expects the values of the round before. This gives round 1 something
    // to find, also when the benchmark library calls the function again and round starts at 0.
    sqlite3_exec(shop.bare, "update goods set remark = 'geändert', price = 0", nullptr, nullptr, nullptr);
    for (auto _ : state) {
        ++round;
        // Takes the write lock at once instead of at the first update.
        sqlite3_exec(shop.bare, "begin immediate", nullptr, nullptr, nullptr);
        sqlite3_stmt* statement = nullptr;
        const char* sql = "update goods set remark = ?, price = ? where id = ? and remark = ? and price = ? and id = ?";
        check(sqlite3_prepare_v2(shop.bare, sql, -1, &statement, nullptr) == SQLITE_OK, "update");
        for (const qint64 id : ids) {
            sqlite3_bind_text(statement, 1, "geändert", -1, SQLITE_TRANSIENT);
            sqlite3_bind_int64(statement, 2, round * 1'000'000LL);
            sqlite3_bind_int64(statement, 3, id);
            sqlite3_bind_text(statement, 4, "geändert", -1, SQLITE_TRANSIENT);
            // Round 1 expects 0 and writes 1,000,000, round 2 expects 1,000,000 and writes
            // 2,000,000. A row that doesn't hold the old value isn't changed, and the check of
            // sqlite3_changes ends the run.
            sqlite3_bind_int64(statement, 5, (round - 1) * 1'000'000LL);
            sqlite3_bind_int64(statement, 6, id);
            check(sqlite3_step(statement) == SQLITE_DONE && sqlite3_changes(shop.bare) == 1, "step");
            sqlite3_reset(statement);
        }
        sqlite3_finalize(statement);
        check(sqlite3_exec(shop.bare, "commit", nullptr, nullptr, nullptr) == SQLITE_OK, "commit");
    }
}

// A text by its UTF-8 bytes, every other value by eight, nothing for null.
size_t bytesOfData(const DataStore& store) {
    size_t bytes = 0;
    for (long row = 1; row <= store.RowCount(); ++row) {
        for (int column = 1; column <= 20; ++column) {
            const Any value = store.item(row, column);
            // 件 counts 3 bytes, a date or a number 8.
            if (value.type() == Any::StringType)
                bytes += value.toString().text().toUtf8().size();
            else if (!value.isNull())
                bytes += 8;
        }
    }
    return bytes;
}

// Large blocks are mapped on their own by glibc and are missing in uordblks, so hblkhd is added.
// Only the difference between two calls is of use.
size_t allocated() {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
}
} // namespace

int main(int argc, char** argv) {
    QCoreApplication application(argc, argv);
    Shop shop;
    // Taken after Shop is built, so that the figure covers what Retrieve adds and not the filling
    // of the database.
    const size_t before = allocated();
    check(shop.store.Retrieve() == rowCount, "Retrieve");
    const size_t taken = allocated() - before;
    note("memory", static_cast<double>(taken), "bytes of the data", static_cast<double>(bytesOfData(shop.store)), 3);

    // Turns a function of two parameters into the one-parameter form that compare takes. The shop
    // is held by reference and must live until runComparisons returns.
    const auto with = [&](void (*work)(Shop&, benchmark::State&)) {
        return [&shop, work](benchmark::State& state) { work(shop, state); };
    };
    const auto retrieve = [](Shop& all, benchmark::State& state) {
        for (auto _ : state)
            check(all.store.Retrieve() == rowCount, "Retrieve");
    };
    // The benchmarks run in the order of these calls. The last number is the ratio allowed: with
    // 2, the store may take twice the time of the loop.
    compare({"retrieve", with(retrieve), "loop over sqlite3_step", with(bareLoop), 2});
    compare({"retrieve all", with(retrieve), "QSqlTableModel filled completely", with(fillTableModel), 1});
    compare({"filter", with(filterStore), "QSortFilterProxyModel", with(filterProxy), 1});
    compare({"sort by two columns", with(sortStore), "std::stable_sort on structs", with(sortStructs), 2});
    compare({"update of 10,000 rows", with(updateStore), "the same statements by hand", with(updateByHand), 2});
    return runComparisons(argc, argv);
}
