#pragma once

#include "runtime/database/u_transaction.h"

// Fills a newly created database with a small business of the last two months: vehicles and their owners,
// parts with stock, work orders, sales, purchases and books that add up. Doesn't commit; throws Fault.
void addSample(u_transaction& transaction);
