#pragma once

#include "runtime/datawindow/posting.h"

// Where a work order is collected: on its payment note, or in the books once its item is booked. Never in both.

QString whyNotBooked(const String& order);                   // "": nothing is paid on its note
void requireUnbooked(Posting& posting, const String& order); // refuses a payment on the note of a booked order

// What is to be paid on a note: the order's total of now, in cents, or the note's own when the order is gone.
Decimal totalOfNote(const String& order);
Decimal paidOnNote(const String& order);
// Stores it with what is still open, after each payment, too. False: there is no note.
bool balanceNote(Posting& posting, const String& order);
// Whether all is received on the note of an order that doesn't say so yet
bool awaitsMark(const String& order);
// Marks an order as paid once its note has received all.
void markPaid(Posting& posting, const String& order);
// The note of an order, made when there is none yet.
Posted preparePaymentNote(const String& order);
