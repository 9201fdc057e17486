#pragma once

#include "groundwork/grids/u_dw.h"
#include "workshop/framework/win_main_base.h"

// For callers that keep several payment notes at hand.
struct st_jsdfb {
    String yw_code;
    DataWindow* dw1 = nullptr;
    DataWindow* dw2 = nullptr;
    DataWindow* dw3 = nullptr;
    DataWindow* dw4 = nullptr;
    long row = 0;
};

// Payment notes, one for each work order, and what has been paid on the current one. An order whose note comes to 0 is
// marked as paid.
class w_jsd_main : public win_main_base {
    Q_OBJECT

public:
    w_jsd_main();

    u_dw dw_1{this, "d_jsmain", {0, 0, 3639, 1080}};
    u_dw dw_2{this, "d_jsmx", {0, 1096, 3639, 700}};
    DataWindow dw_time{this, "d_databasetime", {0, 0, 0, 0}};

    int ii_win = 0; // the list in use: 1 notes, 2 payments, 0 neither yet
    str_query istr_query;
    String is_yw_code; // the server's time, yyyymmddhhmmss
    Decimal id_jsje;   // to be paid on the current note

    // Of this order, as it is stored now; unless they all have just been read. False: the user stays on another.
    bool showNote(const String& number, bool hasRead = false);

public slots:
    void open() override;
    void activate() override; // orders may have been paid elsewhere
    long closequery() override;
    void resize(long type, long width, long height) override;
    long toolbar_buttonpressed(const String& pressed_who) override;
    long ue_insert() override;
    long ue_delete() override; // from the list in use
    virtual void ue_deletedw1();
    virtual void ue_deletedw2();
    long ue_sum() override; // balances after each payment
    long ue_save(int abswitch) override;
    long ue_retrieve() override; // all notes; the current one stays
    void ue_cancel() override;
    long ue_find() override;
    long ue_print() override;
    void ue_close() override { Close(*this); }
    virtual void ue_gettime();

private:
    String number() const;      // of the current note
    Decimal paid() const;       // by what is on screen
    Decimal storedPaid() const; // as they were last read or saved
    bool paysNothing() const;   // with a payment of 0
    bool confirmAmounts();      // asks about what may be a slip; false: nothing is saved
    bool awaitsAnother() const; // payment, on an untouched last line
    void showPayments();
    bool isChanged() const { return dw_1.hasChanges() || dw_2.hasChanges(); }
    long leaveNote();
    bool keep(); // saves, unless what was typed last is what is stored; false: something isn't saved
    long keepChanges(bool changed, const String& caption = "提示"); // 1: the user wants to go on with them
};

// Brings the payment note of a work order to the front, where the cursor waits for a payment.
void openPaymentNote(const String& order);
