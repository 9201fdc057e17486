#pragma once

#include "runtime/datawindow/posting.h"

// Where a work order is collected: on its payment note, or in the books once its item is booked. Never in both.

QString whyNotBooked(const String& order);                   // "": it may be collected, and nothing is paid on its note
void prepareBooking(Posting& posting, const String& order);  // refuses it for that reason; an unpaid note goes
void requireUnbooked(Posting& posting, const String& order); // refuses a change on the note of a booked order
void requireCollectable(Posting& posting, const String& order, const Decimal& money); // or money that nobody owes

// What is to be paid on a note, in cents: the order's total of now, or the note's own when there is none.
Decimal totalOfNote(const String& order);
Decimal paidOnNote(const String& order);
// Stores it with what is still open, after each payment, too. False: there is no note.
bool balanceNote(Posting& posting, const String& order);
// A note may have been opened long before, only to look: it gets the day of its first payment.
void dateFirstPayment(Posting& posting, const String& order);
// Whether all is received on the note of an order that doesn't say so yet. A payment of 0 is all for an order of 0, but
// counts only once the user was asked.
bool awaitsMark(const String& order, bool isZeroMeant = false);
// Marks an order as paid once its note has received all.
void markPaid(Posting& posting, const String& order, bool isZeroMeant = false);
// What to tell whoever has corrected the payments of an order that stays marked, "" when they still are all.
QString whatIsMissing(const String& order);
// The note of an order that may be collected there, made when there is none yet. One with payments always stays.
Posted preparePaymentNote(const String& order);
