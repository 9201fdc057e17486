#pragma once

#include "common/books/books.h"
#include "ledger/settlement/statementline.h"

// One open item as a statement's line has it, and what is settled of it.
struct SettledItem {
    Long identity; // 0: only party, document and kind are known, as a stored statement has them
    String party, document, kind;
    StatementLine amounts;
};

// Books what the line settles. Refuses when its item is gone or no longer as it was when the statement took it.
void settle(Posting& posting, const Books& books, const SettledItem& item);
