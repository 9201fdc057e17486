#pragma once

#include "groundwork/dialogs/u_query_and_sort.h"
#include "groundwork/lists/w_base_template.h"
#include "runtime/values/functions.h"

// The documents of one kind, each list with what can be done to its documents.
class w_document_list : public w_base_template {
    Q_OBJECT

public:
    struct Command {
        QString caption, tip;
        QString window;
        std::function<void(w_document_list&)> run; // has a current row; none: opens the window
        bool needsRow = true;
    };
    // Documents of the last year, without a date, or not paid in full: every row of a long list has its way to go.
    struct Recent {
        QString table, date, state; // columns
        QStringList paid;           // states, the most frequent first: each is asked for in turn
    };
    struct Kind {
        QString title;
        QString object;
        std::vector<Any> arguments; // to see all of them
        QString lines;              // kind of the documents whose part lines stand below; "": none do
        std::vector<Command> commands;
        Recent recent = {};      // that it opens on; none: on all
        bool isPurchase = false; // the lines show what was paid for the parts
        bool isWrittenHere = false;
    };
    explicit w_document_list(const Kind& kind);

    u_dw dw_lines{this, "", {0, 1200, 3022, 468}};

    const Kind& kind;

    // For the commands: values of the current row, or of the current part line.
    String item(const QString& column) const;
    Decimal amount(const QString& column) const;
    String part(const QString& column) const;
    // Below the button of the running command.
    void choose(const std::vector<std::pair<QString, std::function<void()>>>& entries);
    void reload();        // as stored now, filter and current document stay
    void rereadCurrent(); // that document alone
    // Opens a finder over all documents. One that was chosen is current, and they all stay.
    void find(const QString& finder, bool readsItself);
    void showAll(const QString& wanted); // and the first that is so

public slots:
    void open() override;
    void activate() override;
    void resize(long type, long width, long height) override;
    void key(long code, long flags) override;
    void ue_retrieve(); // all documents, whatever a finder left out
    void ue_locate();

private:
    void addCommand(const Command& command);
    void showLines();
    void rereadShown();
    void readRest();
    void sightChanged();
    std::vector<Record> inSight() const;
    Limit recent() const;

    u_query_and_sort query;                         // conditions of the locate dialog
    const Date since = RelativeDate(Today(), -365); // what is recent
    int running = 0;                                // number of the command's button
    bool isReturning = false;
    quint64 outdated = 0;       // the reading whose rows are old, but for those that were in sight on return
    std::vector<Record> reread; // these
};
