#pragma once

#include "groundwork/grids/u_dw.h"

struct st_pjcx;

// How the lines of a purchase receipt come about: parts are typed, by name or code, or picked out of the stock list,
// which shows what the line could mean; amounts and sale prices follow.
class ReceiptLines {
public:
    ReceiptLines(u_dw& lines, u_dw& stock);

    bool haveParts() const; // any of them

    // What the line says, which may be nothing: then quantity by price
    Decimal due(long line, bool asStored = false, Buffer buffer = Buffer::Primary) const;
    void bill(long line); // its amount; what others have stored stays until quantity by price is another one
    Decimal total() const;
    bool isOtherTotal() const; // since they were read, an amount has changed, come or gone
    static bool isTooLarge(const Decimal& amount);
    static inline const QString tooLarge = "金额不能超过 999,999,999.99，请检查数量和进价。";

    void takeName(); // from the drop-down list, when the cursor is there
    void showStock(const st_pjcx& wanted);

private:
    bool hasPart(long line) const;
    long changed(long line, const QString& column, const String& data);
    void takePrice(long line, const Decimal& price);
    void typing(const QString& column, const String& text);
    void searchName(const String& text);
    void followName(long line, const String& name);

    Decimal amount(long line, bool asStored = false, Buffer buffer = Buffer::Primary) const; // quantity by price

    using Part = std::vector<String>; // what a line takes over of it
    void take(long line, const Part& part);
    void giveUp(long line, const DataStore& part); // all of it but its name
    bool takeOnly(long line, const QString& column, const String& text);
    void pick();
    long lineForPicked();

    DataStore& names() { return *lines.child("pjmc"); }
    void filterNames(const String& expression);
    void filterStock(const String& expression); // by what is typed, until the cursor goes to another line
    void searchStock(const String& expression); // while somebody types
    void liftFilter();

    u_dw &lines, &stock;
    String typedFilter; // of the stock
    Record renamed;     // the line whose name or code was typed after its quantity
};
