#pragma once

#include "common/books/books.h"
#include "common/structures.h"
#include "groundwork/grids/u_dw.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"
#include "workshop/receipts/paidamounts.h"

// Where nothing is left to pay
inline QString isPaidOff(const Books& books) { return "这张单据已付清。要更正，" + books.takeBackFirst() + "。"; }

// What to ask before a document is settled at a total of 0; "": it has another one, or none yet.
QString whatZeroMeans(const std::optional<Books::Document>& document);

// How the entry forms of customers and suppliers name what is typed into them, where the books don't.
struct ItemForm {
    const Books& books;
    QString discount, net; // of the document
    QString total = books.items.total;
    QString opening = books.items.before, closing = books.items.after;
    QString method = books.items.method;
    bool waivesCents = false; // the part of a total below one yuan is a discount from the start
};

// Money at the counter. The dialog is opened with one document of one party, a st_fk; the clerk says what is
// paid on it and how, and confirms. That books an open item and moves the party's running balance. Answers
// "1" when nothing is left to pay, "-1" when a part is, "0" when nothing has been paid, "" when cancelled.
//
// One of them pays the rest of an item that is booked already. It answers "1" or "0": something is left.
class w_fk : public win_respones_base {
    Q_OBJECT

public:
    // What one of the dialogs has of its own.
    struct Dialog {
        struct Face { // a text or DataWindow object and its place; none: not there
            QString what;
            QRect place;
        };
        QString title;
        QSize size;
        Face entry;
        Face help[3];
        QRect helpFrame, formFrame;
        Face hint; // lies over the form
        Face confirm, cancel;

        const ItemForm& form;
        QString kind;      // of the item; none: as the opener says
        QString status[3]; // by PaidAmounts::State
        QString noMethodCaption, noMethod;
        bool mayOverpay = true;
        bool looksUpPlate = false;                                           // of the owner, when the opener gives none
        bool paysBooked = false;                                             // st_fk.item
        void (*prepare)(Posting& posting, const String& document) = nullptr; // in the posting that books it
    };
    explicit w_fk(const Dialog& dialog);

private:
    const Dialog& dialog;

public:
    const ItemForm& form{dialog.form};
    const Books& books{form.books};

    StaticText st_2{this, dialog.help[0].what, dialog.help[0].place};
    StaticText st_3{this, dialog.help[1].what, dialog.help[1].place};
    StaticText st_4{this, dialog.help[2].what, dialog.help[2].place};
    GroupBox gb_1{this, "帮助", dialog.helpFrame};
    CommandButton cb_1{this, dialog.confirm.what, dialog.confirm.place};
    CommandButton cb_2{this, dialog.cancel.what, dialog.cancel.place};
    u_dw dw_1{this, dialog.entry.what, dialog.entry.place};
    GroupBox gb_2{this, "", dialog.formFrame};
    StaticText st_1{this, dialog.hint.what, dialog.hint.place};

public slots:
    void open() override;
    long closequery() override; // asks before typed amounts are dropped
    void ue_new();              // fills in the item; amounts that were typed stay
    void ue_add() { ue_new(); } // for a party that owes already

private:
    void confirm();
    // It is booked; after a lost answer perhaps not as it is typed by now.
    void finish(const PaidAmounts& paid, const PaidAmounts& typed);
    bool isRefused(const PaidAmounts& paid);      // and the user was told why
    bool isMeant(const PaidAmounts& paid);        // asks, where it may be a slip
    QString whatSetsOff(const PaidAmounts& paid); // money that needn't move; "": nothing does
    String itemKind() const;
    // Without one, money goes to a party or a debt is noted.
    bool hasDocument() const { return dialog.paysBooked || !ist_fk.yw_code.isEmpty(); }
    QString takeStored(const std::optional<Books::Document>& document); // what is new in it
    bool hasChanged() const;                                            // the document, since it was shown
    void showChanged();                                                 // anew, unless it is gone
    void nameRefund();
    void book(Posting& posting, PaidAmounts& paid);
    void settle(Posting& posting, const PaidAmounts& paid);
    bool findBooked(); // false: nothing can be paid on it, and the user was told
    void leave();      // nothing is asked any more
    String lookUp(const QString& sql, const u_transaction::Values& keys);

    long typed(long row, const QString& column, const String& text);
    void typing(const QString& column, const String& text);
    void show(const PaidAmounts& amounts);
    QString label(const QString& column) { return dw_1.Describe(column + "_t.text").text(); }

    // Columns of the amounts, in the order of PaidAmounts::Field
    const QStringList columns{form.discount, form.net, books.items.received, books.items.open};
    st_fk ist_fk;
    OpenItem booked; // as it was when the dialog opened
    std::optional<Books::Document> stored;
    Decimal unsettled; // what a statement could set off
    PaidAmounts amounts;
    PaidAmounts shown;                     // without what is being typed
    std::optional<PaidAmounts> bookedLate; // as became known after the answer had been lost
};
