#pragma once

#include "ledger/documents/w_finance_document.h"

// Enters vouchers, a line for each account subject, and signs them: approved ones are read-only, and can be reviewed.
class w_car_cw_pz : public w_finance_document {
    Q_OBJECT

public:
    w_car_cw_pz();

public slots:
    void open() override;
    void ue_insert() override; // a new voucher
    // A new line, which is no change before something is typed, unless `abswitch` is false. -1: there is no voucher.
    long ue_insert1(bool abswitch = true);
    void ue_delete() override;
    long ue_save(long abswitch) override; // and begins the next voucher; `abswitch` 2: without saying so
    void ue_sh() override;                // approves, what isn't saved yet included
    void ue_fsh();                        // takes that back
    void ue_fh();                         // reviews
    void ue_ffh();                        // takes that back
    void key(long code, long flags) override;
    String wf_getcode(); // the next number, for today

protected:
    bool save() override;
    void showState() override;

private:
    bool prepare();            // to be saved, or the user is told what is missing
    bool dropWithoutSubject(); // lines that are filled otherwise, each with the user's consent; false: one stays
    bool isBlank(long line) const;
    bool beginLine(); // below the others, unless the last one is still blank
    long goOn();      // for Enter in the lines; 0: it isn't used

    // Changes the signatures of the voucher as it is seen, or tells the user why not; `signer`: the column of whoever
    // must have signed before, `otherwise`: what is said when nobody has.
    bool sign(const QString& changes, const std::vector<Any>& values, const QString& signer, const QString& otherwise);
};
