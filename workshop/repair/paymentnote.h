#pragma once

#include "runtime/datawindow/posting.h"

// Where a work order is collected: on its payment note, or in the books once its item is booked. Never in both.

QString whyNotBooked(const String& order);                   // "": nothing is paid on its note
void requireUnbooked(Posting& posting, const String& order); // refuses a payment on the note of a booked order

// The note with the order's present total; made when there is none yet.
Posted preparePaymentNote(const String& order);
