#pragma once

#include "runtime/view/datawindow.h"

// Headings of part columns get the captions that the business has given them.
void retitlePartColumns(DataWindow& dw);

// From users who may not see purchase prices: pjjj, zxjj, je and 进价, their headings and what is calculated from them.
void hidePurchasePrices(DataWindow& dw, const QStringList& more = {}); // names of further columns
