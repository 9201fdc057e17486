#pragma once

#include "workshop/printing/win_report.h"

#include <map>

// Prints a document by its number, in the layout that was chosen last for documents of its kind. The caller may
// offer others, which stand in a list on the panel.
class win_report_chooser : public win_report {
    Q_OBJECT

public:
    // What tells the two choosers apart.
    struct Differences {
        QString panel;
        // Kinds of documents whose layout is remembered, and what is remembered when the first one is printed;
        // "" is the caller's layout.
        std::map<QString, QString> kinds;
        // Sizes of pre-printed paper for up to so many lines
        std::vector<std::pair<int, int>> papers;
    };
    explicit win_report_chooser(const Differences& differences);

protected:
    QString chooseLayout(); // for the opening, which commits
    void offerLayouts();
    void usePrintedPaper();
    void commit();
    virtual void loadChosen(const String& layout); // from the list
    void ue_panelchanged(const String& column, const String& data) override;

    String dwname; // kind of document

private:
    void remember(const String& layout);

    const Differences& differences;
};
