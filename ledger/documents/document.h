#pragma once

#include "ledger/documents/numberseries.h"
#include "runtime/datawindow/posting.h"
#include "runtime/view/datawindow.h"

// Columns of the header that say whether a document is audited, by whom and when. Without a flag the name says it.
struct AuditMark {
    QString flag = "by_5", auditor = "shr", date = "sh_date";
};

// On paper
struct DocumentPrint {
    QString layout, kind, name;
};

// What one kind of document has of its own.
struct DocumentKind {
    QString title;
    NumberSeries numbers; // in the table of headers
    bool isNumberedBySave = false;
    QString date;                  // column of the document's date
    QString lineTable, lineNumber; // where its lines are, and their column with its number
    QString lineStatus;            // and the one that is filled once they are on the books, if they are items of them
    QString finder, choices;       // window that finds one, and the grid it shows
    DocumentPrint print;
    AuditMark audit;
    void (*fill)(DataStore& header, DataStore& lines) = nullptr; // what the one row of each begins with, besides
};

// A document: a header and its lines, on two DataWindows of whatever window shows them. It is saved and deleted
// as one, audited once, and read-only from then on.
class Document {
public:
    Document(const DocumentKind& kind, DataWindow& header, DataWindow& lines)
        : kind(kind), header(header), lines(lines) {}

    const DocumentKind& kind;
    DataWindow& header;
    DataWindow& lines;

    // Another document; what is on screen is dropped.
    void begin();
    bool open(const String& number); // false: it is gone
    bool find();                     // lets the user choose; false: he didn't

    String text(const QString& column) const { return header.GetItemString(header.GetRow(), column); }
    String number() const { return text(kind.numbers.column); }
    String nextNumber() const;
    void renumber(); // for the operator who is at work
    bool isAudited() const;
    bool isStored() const { return !storedNumber().isEmpty(); }
    bool mayBeDropped(); // asks when something isn't saved

    bool accept(); // what is being typed
    bool hasChanges() { return header.hasChanges() || lines.hasChanges(); }
    // More than blanks, or the user is told, the cursor in the field.
    bool isFilled(const QString& column, const QString& name);

    // Saves header and lines as they stand on screen, and whatever belongs to it, or nothing. An audited document
    // is refused. A new number that somebody else has used meanwhile is drawn again, and the user is told.
    Posted store(const std::function<void(Posting&)>& further = {});
    // Does something with a document that is stored just as it stands on screen; any other is refused.
    Posted confirm(const std::function<void(Posting&)>& further);
    // Stores it, and marks the document audited.
    Posted audit(const std::function<void(Posting&)>& further);

    bool remove(); // asks first; true: it is deleted, and nothing is on screen
    // Paper shows what is stored: `save` is asked for first, with the user's consent, when the screen shows more.
    void print(const std::function<bool()>& save);

private:
    // The number under which the database knows the document, "" when it doesn't: on screen it may be another.
    String storedNumber() const;
    void refuseAudited(Posting& posting) const;
    void refuseForeignLines(Posting& posting) const;          // which aren't on screen
    Posted write(const std::function<void(Posting&)>& steps); // refused, it leaves nothing changed
    void save(Posting& posting);
    void protect(bool protect);
};
