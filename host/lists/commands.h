#pragma once

#include "common/books/books.h"
#include "host/lists/w_document_list.h"

// What several of the lists offer.
namespace Commands {
using Command = w_document_list::Command;
using Run = std::function<void(w_document_list&)>;

Command find(const QString& window, bool readsItself = false); // one of the finders, over the list's own rows
Command editor(const QString& caption, const QString& window); // opened with the document's number

// A document's way into the books: one dialog books it, another takes what is still open afterwards.
struct Booking {
    const Books& books;
    QString kind; // of the item
    QString window, later;
    // Columns of the list. No code: known by owner and plate. No date: the item has the day on which it is booked.
    QString party, code, date;
    QString (*refusal)(const String& document) = nullptr; // "": may be booked
};
Run book(const Booking& booking);

struct Paper {
    QString name, kind;
    std::vector<std::pair<QString, QString>> layouts; // object and caption; the first is the usual one
};
Run print(const QString& window, const std::vector<Paper>& papers);

// Changes one value of the document; false, with a message, when somebody else has changed it meanwhile.
bool change(w_document_list& list, const QString& table, const QString& column, const String& value,
            const QString& further = {}); // assignments
} // namespace Commands
