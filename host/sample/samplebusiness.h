#pragma once

#include "runtime/database/u_transaction.h"

#include <QMap>
#include <deque>

// The sample business while it is being made. The documents are written as they happen; what they leave on
// the accounts is collected, settled by the statements and written last.
class SampleBusiness {
public:
    explicit SampleBusiness(u_transaction& transaction);
    void make();

private:
    // A customer, a customer's vehicle or a supplier.
    struct Party {
        QString code, name, address, phone;
        QString plate, model, engine, frame; // of a vehicle
        Decimal opening = 0;
    };
    struct Part {
        QString code, name, model, unit, category, supplier, place;
        Decimal cost, retail, wholesale;
        QString pinyin;
    };
    struct Staff {
        QString id, name;
    };
    // What a document leaves on a party's account; money that the business owes has a minus.
    struct Item {
        QDateTime date;
        QString document, kind, word; // word: of fees and prepayments
        Party party;
        Decimal due;
        Decimal received = 0, discount = 0;
        bool posted = true; // fees count once they are audited
        bool typed = false; // the amount was typed into the item itself
        QString method = "1";
        bool settledLater = false;
        Decimal openAtPosting = 0;
        Decimal before = 0, after = 0; // the party's balance

        Decimal open() const { return due - received - discount; }
        bool isPaid() const { return bool(open() == Decimal(0)); }
        Any status() const;
    };
    // A line of parts on any document.
    struct Line {
        const Part* part;
        int quantity;
        Decimal price;
        Decimal amount() const { return price * Decimal(quantity); }
    };
    struct Settlement { // by a statement
        QString party;
        QDateTime date;
        Decimal amount;
    };
    using Row = std::vector<std::pair<QString, Any>>;

    // Writing
    void add(const QString& table, const Row& row);
    void run(const QString& sql, const u_transaction::Values& values);

    // Chance that is the same every time
    int pick(int count);
    template <class T>
    const T& one(const std::vector<T>& all) {
        return all[pick(static_cast<int>(all.size()))];
    }
    QDateTime daysAgo(int days) const;                                                  // at some hour of work
    QString number(const QString& prefix, const QDateTime& date, const QString& staff); // with a serial of the staff's
    QString documentNumber(const QString& prefix, const QDateTime& date);
    std::vector<Line> lines(int most, Decimal Part::*price, const QString& model = {});
    static Decimal total(const std::vector<Line>& lines);

    // What the business consists of
    void makeCompany();
    void makeVehicles();
    void makeBuyers();
    void makeSuppliers();
    void makeParts();
    void makeRepairItems();

    // What happened
    void makeWorkOrders();
    void makeWorkOrder(int number, int daysBefore);
    void payOnNote(const QString& order, const QDateTime& date, const Decimal& due, int payments);
    void makeInsuranceOrders();
    void makeSales();
    void makePurchases();
    void makeOrders();
    void makeOtherDocuments();
    void makeAgency();
    void addReceiptLines(const QString& table, const QString& code, const std::vector<Line>& bought);
    void addPartLines(const QString& kind, const QString& document, const std::vector<Line>& lines);

    // The books
    Item& owes(const QDateTime& date, const QString& document, const QString& kind, const Party& party, Decimal due);
    Item& owed(const QDateTime& date, const QString& document, const QString& kind, const Party& party, Decimal due);
    void payByChance(Item& item);
    void makeFees();
    void makeStatements(bool ofCustomers);
    void makeStatement(bool ofCustomer, int number, const std::vector<Item*>& open);
    void makeReversals();
    void makeVouchers();
    void runBalances(std::deque<Item>& items) const;
    Decimal settled(const Party& party, const QDateTime& since, const QDateTime& until) const;
    void writeCustomerItems();
    void writeSupplierItems();
    void markSource(const Item& item);

    u_transaction& transaction;
    QDate today;
    quint32 chance = 20;
    QMap<QString, int> serials;

    std::vector<Staff> staff;
    std::vector<Party> vehicles, buyers, suppliers;
    std::vector<Part> parts;
    std::vector<std::tuple<QString, QString, int>> repairs; // name, craft, price
    static constexpr const char* insurers[] = {"安顺汽车保险公司广州番禺营业部", "南粤财产保险公司广州天河支公司"};
    std::deque<Item> customerItems, supplierItems;
    std::vector<Settlement> settlements;
};
