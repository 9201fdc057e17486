#pragma once

#include "groundwork/documents/firstentry.h"
#include "ledger/documents/numberseries.h"
#include "runtime/datawindow/posting.h"
#include "runtime/view/datawindow.h"

// Columns of the header that say whether a document is audited, by whom and when. Without a flag the name says it.
struct AuditMark {
    QString flag = "by_5", auditor = "shr", date = "sh_date";
    bool books = true; // the document, which counts nowhere before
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
    QString party, total;          // columns of its customer's or supplier's name, and of what the lines add up to
    QString lineTable, lineNumber; // where its lines are, and their column with its number
    QString lineStatus;            // and the one that is filled once they are on the books, if they are items of them
    QString finder, choices;       // window that finds one, and the grid it shows
    DocumentPrint print;
    QString removesLine; // how to delete one alone, where lines are typed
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
    bool open(const String& number); // false: it is gone, and what is on screen stays
    bool find();                     // lets the user choose; false: he didn't, or it is gone
    void readInPlace(); // as somebody else may have stored it; not while it is being worked on, or can't be read

    String text(const QString& column) const { return header.GetItemString(header.GetRow(), column); }
    String number() const { return text(kind.numbers.column); }
    String nextNumber() const;
    void renumber(); // for the operator who is at work; a new one keeps the number that he has typed
    void draw(const QString& typed = ""); // date and number, but for the column that is being typed
    bool isAudited() const;
    bool isStored() const { return !storedNumber().isEmpty(); }
    String stored(const QString& column) const; // of the header, whatever is on screen by now
    QString named() const;                      // for questions, as it is stored
    // Asks before what isn't saved is dropped, and saves it if wanted; false: it stays.
    bool mayBeDropped(const std::function<bool()>& save, const String& caption = "提示");

    bool accept(); // what is being typed
    bool hasChanges() const { return header.hasChanges() || lines.hasChanges(); }
    // More than blanks, or the user is told, the cursor in the field.
    bool isFilled(const QString& column, const QString& name);

    // Saves header and lines as they stand on screen, and whatever belongs to it, or nothing. An audited document
    // is refused. A new number that somebody else has used meanwhile is drawn again, and the user is told. What
    // somebody else has changed, deleted or audited meanwhile is refused, too, and read under what isn't saved yet.
    Posted store(const std::function<void(Posting&)>& further = {});
    // What to tell after a failed save, with these words or the advice to check what was typed.
    QString whyUnsaved(const Posted& failed, const QString& beginning = "") const;
    Event<> completing; // puts the rows in order for that; a refusal brings them back
    // Does something with a document that is stored just as it stands on screen; any other is refused.
    Posted confirm(const std::function<void(Posting&)>& further);
    // Stores it, and marks the document audited.
    Posted audit(const std::function<void(Posting&)>& further);
    bool wasOutdone() const { return isOutdone; } // somebody else was quicker at the last attempt

    bool remove(); // asks first, and deletes only what was seen; true: it is gone, and nothing is on screen
    // Paper shows what is stored: `save` is asked for first, with the user's consent, when the screen shows more.
    void print(const std::function<bool()>& save, const std::function<void(Posting&)>& further = {});

    Event<> showing; // a stored document as it was just read, perhaps under changes

private:
    // The number under which the database knows the document, "" when it doesn't: on screen it may be another.
    String storedNumber() const;
    bool exists(const String& number) const;
    void refuseAudited(Posting& posting) const;
    void refuseUnseen(Posting& posting) const; // what somebody else has changed since it was read
    Posted write(const std::function<void(Posting&)>& steps);
    void becomeNew();          // what is on screen; the next save stores it
    String otherParty() const; // whom the stored document names, "" when the screen does, too
    QString follow();          // shows what is stored by now; what to tell of it
    void save(Posting& posting);
    void protect(bool protect);

    FirstEntry firstEntry{header, &lines, [this](const QString& typed) { draw(typed); }};
    DateTime drawn; // date of a new one
    String drawnNumber;
    bool isOutdone = false;
};
