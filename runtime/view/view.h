#pragma once

#include "runtime/view/celleditor.h"
#include "runtime/view/datawindow.h"
#include "runtime/view/droplist.h"
#include "runtime/view/painter.h"
#include "runtime/view/strips.h"
#include "runtime/view/words.h"
#include "runtime/window/typedletters.h"

#include <QPointer>

// The screen of a DataWindow control: what stands where, and what mouse and keys do to it.
struct DataWindow::View {
    explicit View(DataWindow& dw);
    ~View();

    struct Hit {
        Band band = Band::Detail;
        long row = 0; // 0 outside the rows
        const LayoutObject* object = nullptr;
        QRect place; // of the object, in pixels of the viewport
    };

    // To change places and nothing else: nobody need hear of it.
    static Layout& places(const DataStore& rows);

    // Where things stand
    void arrange();        // after a change of rows, layout or size
    void arrangeLater();   // before the next input or picture
    QRect body() const;    // between heading and footer
    int top() const;       // of the body, in pixels from the first strip; at the start of a row
    long firstRow() const; // the first one that shows
    int rowWidth() const;
    QRect rowPlace(long row) const;
    QRect objectPlace(long row, const LayoutObject& object) const;
    Hit at(const QPoint& point) const;
    DwObject describe(const LayoutObject* object) const;
    void showRow(long row);
    void showAround(long row); // with the headings and totals that stand next to it
    void showObject(const LayoutObject& object);
    long scrollPage(int direction); // the row then at the top
    void scrolled();
    void followBar();             // to the row that it shows, where a row fills the control
    void holdBar(bool isPressed); // by the mouse
    bool isUnderHand(long row);   // a click is for it: the list stays where it is

    // Painting
    void paint(QPainter& painter, const QRegion& region);

    // Input
    bool key(QKeyEvent& event); // true: used
    void mouse(QMouseEvent& event);
    void press(QMouseEvent& event);
    void release(QMouseEvent& event);
    void doubleClick(QMouseEvent& event);
    void move(QMouseEvent& event);
    bool showTip(const QHelpEvent& event);
    bool hasFocus() const;
    bool search(const QString& text); // goes on searching the current cell's list; false: it has none

    // The current cell and its editor
    const LayoutObject* currentCell() const; // where something can be typed or chosen; null: nowhere
    void sync();                             // the editor follows the current cell
    void dropEditor();
    void closeList();
    void enterFirstCell(); // of the current row
    bool moveToText();     // onwards; false: no further field takes any
    const LayoutObject* fieldBeyond(long& row, int direction, bool onlyText = false) const;

    DataWindow& dw;
    Strips strips;
    bool isStale = true, isWaiting = false, isSyncing = false, isArranging = false;
    QColor rowColors[2], selection = Look::selection;
    bool hasToShow = false; // the current cell, once it is on screen
    bool rowIndicator = false;

    QPointer<CellEditor> editor;
    long editorRow = 0;
    QString editorCell;
    const QKeyEvent* offered = nullptr; // a key that the editor let climb
    QString composed;                   // letters that are no text yet, where there is no editor

    QPointer<DropList> list;
    Record listRecord; // that it chooses for
    int listColumn = 0;
    bool wasOpen = false;   // when the mouse went down, which closed it
    bool hasChosen = false; // in the list; else what was typed counts

    // What the left button holds from its press on. A question that comes up meanwhile keeps the release to itself:
    // then the next movement without the button ends it.
    struct Hold {
        enum { Nothing, Place, Edge, Bar } what = Nothing;
        QString name;                         // of the button at that place, or of the column whose edge is dragged
        std::optional<QPoint> selectionStart; // of text, where the mouse went down
        int offset = 0;                       // from the edge to the mouse
    } held;
    Record pressedRecord; // that the mouse went down on last
    bool isClicking = false;
    TypedLetters letters; // that open a dialog together: it would take the keyboard in their midst

private:
    long run(const std::function<long()>& script);
    const LayoutObject* edgeAt(const QPoint& point) const;
    bool rowFills() const; // the control of a form

    Painter::Context context() const;
    void paintStrip(QPainter& painter, const Painter::Context& context, const Strips::Strip& strip);
    void paintCurrentCell(QPainter& painter, const Painter::Context& context);

    void click(const Hit& hit, const QPoint& point, bool wasCurrent);
    std::vector<const LayoutObject*> tabOrder() const;
    bool canEnter(long row, const LayoutObject& object) const;
    bool goTo(long row, int column);
    bool moveColumn(int direction);
    bool moveWithin(int direction);
    bool moveRow(long by);
    bool movePage(int direction);
    bool extend(); // by a row below the last; true: the key is used
    bool scrollAcross(int direction);
    bool stepRadio(const LayoutObject& cell, int direction);
    bool leave(bool forward);

    void typed(const QString& text);
    bool undo();
    void choose(const QString& data);

    bool isList(const LayoutObject& cell) const;
    bool takesText(const LayoutObject& cell) const;    // an editor stands on it
    bool canBeEmptied(const LayoutObject& cell) const; // a list's cell
    void openList();
    void toggleList();
    void goToEntry(long entry); // by keys: it waits to be accepted
    void chooseEntry(long entry);
    void seek(const QString& letters);
    bool opensDialog(const LayoutObject& cell) const; // to choose from, in place of a list
    QString valueOf(const LayoutObject& cell, long entry) const;
    DropList::Entries codeEntries(const LayoutObject& cell);
    DropList::Entries storeEntries(const LayoutObject& cell, DataStore& child);
    long entryOfValue(const LayoutObject& cell, DataStore* child) const;
    long entryOfText(const LayoutObject& cell, const QString& text);
};
