#pragma once

#include "groundwork/documents/firstentry.h"
#include "groundwork/documents/w_jh_class.h"
#include "workshop/purchasing/receiptlines.h"

// Purchase receipts: the header of one, its lines, and the parts in stock to pick from. A posted one is locked.
class w_jhd_main : public w_jh_class {
    Q_OBJECT

public:
    w_jhd_main();

    u_dw dw_jhdd{this, "d_jh_jhdd_main_grid", {416, 280, 992, 372}}; // orders to import
    u_dw dw_jhddmx{this, "d_jh_jhdd_mx", {795, 640, 466, 372}};      // lines of the current one
    u_dw dw_6{this, "d_kc_list", {14, 1212, 3557, 640}};

    void wf_protect(bool abswitch); // true: may be changed
    void wf_dataobject();           // who sees which receipts
    void wf_stock_lookup();         // by what the user is asked for

public slots:
    void open() override;
    void activate() override;
    void resize(long type, long width, long height) override;
    void key(long code, long flags) override;
    void ue_open() override;
    void ue_prefind() override;
    void ue_retrievedw1() override;
    void ue_gettime() override;
    void ue_refresh() override;
    void ue_zbs(); // who sees which receipts
    void ue_kucun();

    long ue_insertdw1() override; // 1 a new receipt, -1 refused
    void ue_f_insert(bool abswitch) override;
    void ue_presave() override;
    void ue_sum() override;
    long ue_save(long abswitch) override; // 1 saved, 0 nothing to save, -1 refused or failed
    void ue_delete() override;
    void ue_deletedw2() override;
    void ue_fk();
    void ue_print() override;

protected:
    void readStored() override;
    QString documentName() const override;
    void requireDeletable(Posting& posting) override;

private:
    // The current receipt
    String header(const QString& column) const;
    bool isAsStored(const QString& column) const;
    bool isLocked(const String& status) const; // for this user
    void showTotal();

    // Reading
    void readHeaders(const std::function<void()>& read);
    void followReceipt();
    void readLines(const std::function<void()>& read);
    void startLine(long line);
    bool isChangedElsewhere();
    void readUnderEntries();
    bool readAgain();

    // Its purchase order
    void importOrder();
    bool fitsLines(long order);
    bool receivesAgain(const String& order, const QString& question);
    bool receiveOrder(Posting& posting);
    void reopenOrder(Posting& posting);
    void forgetOrder();

    // Saving
    bool isComplete();
    bool isOtherDebt() const;
    bool isSupplierMeant() const; // asks, where it was another one's
    void followSupplier(Posting& posting);
    void drawNumbers(Posting& posting);
    bool readyToPay();    // false, with a message, when what is missing can't be stored
    bool confirmPrices(); // asks about parts without one

    void draw(const QString& typed); // key and date of a new one

    FirstEntry firstEntry{dw_1, &dw_2, [this](const QString& typed) { draw(typed); }};
    ReceiptLines entry{dw_2, dw_6};
    String supplier;      // code of the one that was chosen; receipts name him only
    String is_select;     // of all receipts
    Record shown;         // the stored receipt that was on screen last
    String receivedAgain; // the order that the user wants to receive once more
    bool followsReceipt = true;
    long refusedLine = 0; // by the database, for its average price
};
