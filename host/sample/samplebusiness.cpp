/*
 * Runs the making of the sample from start to end and holds the helpers that the other methods
 * share. make() writes the master data first, because the documents draw on the vectors it fills,
 * and the books last, because they need what the documents left on the accounts. Dates hang on the
 * server's day, and pick() starts from a fixed state, so the order of calls decides what is drawn.
 */
#include "host/sample/samplebusiness.h"

#include "common/books/books.h"
#include "host/sample/sample.h"
#include "runtime/database/installation.h"

void addSample(u_transaction& transaction) { SampleBusiness(transaction).make(); }

// The order of the staff counts: makeVehicles takes the first two as clerks, and make() enters the
// first as czr.
SampleBusiness::SampleBusiness(u_transaction& transaction)
    : transaction(transaction), today(transaction.ServerNow().date()),
      staff({{"C01", "陈志强"}, {"L02", "林晓敏"}, {"H03", "黄建华"}}) {}

void SampleBusiness::make() {
    Installation::insertRows(transaction, ":/database/sample.yaml");
    makeCompany();
    makeVehicles();
    makeBuyers();
    makeSuppliers();
    makeParts();
    makeRepairItems();

    makeWorkOrders();
    makeInsuranceOrders();
    makeSales();
    makePurchases();
    makeOrders();
    makeOtherDocuments();
    makeAgency();

    makeFees();
    makeStatements(true);
    makeStatements(false);
    makeReversals();
    makeVouchers();
    writeCustomerItems();
    writeSupplierItems();
    for (const Books& books : {std::cref(Books::customers), std::cref(Books::suppliers)}) {
        books.balance();
        run("update " + books.balances.table + " set czr = ?", {staff.front().name}); // nobody has logged in yet
        books.linkStatements();
    }
}

void SampleBusiness::add(const QString& table, const Row& row) {
    QStringList columns, marks;
    u_transaction::Values values;
    for (const auto& [column, value] : row) {
        columns += column;
        marks += "?";
        values.push_back(value);
    }
    run(QString("insert into %1 (%2) values (%3)").arg(table, columns.join(", "), marks.join(", ")), values);
}

// Any failure ends the making with a Fault; without a negative SQLCode it is reported as "no row".
void SampleBusiness::run(const QString& sql, const u_transaction::Values& values) {
    if (!transaction.Execute(sql, values))
        throw Fault(sql + ": " + (transaction.SQLCode < 0 ? transaction.SQLErrText : QString("no row")));
}

int SampleBusiness::pick(int count) {
    // Unsigned arithmetic wraps at 32 bits. The upper bits are used because the low ones repeat
    // soon. count must be above 0.
    chance = chance * 1664525u + 1013904223u;
    return static_cast<int>((chance >> 16) % static_cast<quint32>(count));
}

QDateTime SampleBusiness::daysAgo(int days) const {
    // Hours run from 9 to 16: 58 days ago gives 9 + 290 % 8 = 11 and 406 % 60 = 46, so 11:46.
    return QDateTime(today.addDays(-days), QTime(9 + days * 5 % 8, days * 7 % 60));
}

QString SampleBusiness::number(const QString& prefix, const QDateTime& date, const QString& staff) {
    const bool master = prefix.endsWith('-'); // QXKH-240105-C01-0001
    const QString serial = QString::number(++serials[prefix + staff]).rightJustified(4, '0');
    return prefix + date.toString("yyMMdd") + (master ? '-' + staff + '-' : staff) + serial;
}

QString SampleBusiness::documentNumber(const QString& prefix, const QDateTime& date) {
    return prefix + date.toString("yyyyMMdd") + QString::number(++serials[prefix]).rightJustified(3, '0');
}

std::vector<SampleBusiness::Line> SampleBusiness::lines(int most, Decimal Part::*price, const QString& model) {
    std::vector<Line> result;
    for (int i = pick(most) + 1; i > 0; --i) {
        const Part* part = &one(parts);
        // Draws until the model fits, so a given model must occur in parts.
        while (!model.isEmpty() && part->model != model)
            part = &one(parts);
        result.push_back({part, pick(4) + 1, part->*price});
    }
    return result;
}

Decimal SampleBusiness::total(const std::vector<Line>& lines) {
    Decimal sum = 0;
    for (const Line& line : lines)
        sum += line.amount();
    return sum;
}
