#pragma once

#include "runtime/datawindow/datastore.h"
#include "runtime/window/control.h"

#include <QAbstractScrollArea>

// The DataWindow control: the engine with a screen. Only rows in view cost anything, and only the current
// cell has an editor.
class DataWindow : public QAbstractScrollArea, public Control, public DataStore {
    Q_OBJECT

public:
    // Scroll bars come when they are needed; `dataObject` may be "".
    DataWindow(QWidget* parent, const QString& dataObject, const QRect& place);
    ~DataWindow() override;

    using Control::window;
    using DataStore::layout;

    void SetRedraw(bool redraw); // not counted; drawing is on again when the outermost script has ended
    void SetRowFocusIndicator(bool shown);
    void HScrollBar(bool shown);
    void VScrollBar(bool shown);
    void Border(bool shown);
    void enterAsTab(); // Enter goes from field to field, and on to what follows the form
    // For Enter in a list that is filled in: the next field that takes text, and below a last row that something stands
    // in the one that `add` makes. 0: there was neither.
    long enterNextText(const std::function<void()>& add);
    void setRowColors(const QColor& first, const QColor& second); // under the objects' own backgrounds
    void setSelectionColor(const QColor& color);                  // of selected rows
    long startRow(long row);                                      // makes it current, in its first field
    long enterRow(long row);                                      // the same, and the keys go there
    bool hasNextCell() const override;                            // in this row or below
    long ScrollNextPage();                                        // row now at the top, -1 on failure
    long ScrollPriorPage();
    long firstRowOnPage() const;
    // The mouse is down on it, or on the open list of a cell. What has been typed before narrows no rows there now: the
    // one that the user sees is meant.
    bool isPressed() const;
    bool isListPressed() const;
    // The latest press has ended a word, and fell elsewhere: nobody has seen yet which rows that leaves.
    bool isUnseen() const;

    // Printing what is shown; without a printer into a PDF file. Defined in runtime/print.
    long Print();
    long PrintSetup();
    long SaveAs();                                                         // asks for name and format
    long SaveAs(const String& file, const QString& format, bool headings); // "csv", "text", "html", "pdf"
    long ImportFile(const String& file);
    QString htmlTable() const;

    // Results: 1 in clicked refuses the change of row, in others it stops what would follow.
    Event<long, long, long, DwObject> clicked; // x, y in units, row (0: heading or empty), object
    Event<long, long, long, DwObject> doubleclicked;
    Event<long, long, long, DwObject> rbuttondown;
    Event<long, long, long, DwObject> rbuttonup;
    Event<long, long, long, DwObject> lbuttondown; // before `clicked`
    Event<long, long, long, DwObject> lbuttonup;
    Event<long, long, long, DwObject> mousemove;
    Event<long, long, DwObject> buttonclicked;   // row, action code, object
    Event<> dropdown;                            // before a list opens; 1: no list
    String soughtText() const { return sought; } // typed letters that open it; "" otherwise
    Event<> keyenter;                            // Enter, before it is handled; 1 swallows it
    Event<> belowlast;                           // Down, Enter or Tab beyond the last row, accepted; 1: one was added
    Event<String> texttyped;                     // what no field takes, also by an input method
    Event<long> scrollvertical;                  // 1 refuses
    Event<long, long> printpage;                 // page, copy; 1 skips it

    // For the tests and pop-ups: where an object stands, in pixels of this control. Row 0: the heading's band.
    QRect cellRect(long row, const ColumnName& object) const;
    void bringIntoView(long row, const ColumnName& object); // scrolls, changes nothing else

    struct View;

signals:
    void recordChanged(); // another one may be current

protected:
    void changed(Change change, long row) override;
    void showError(const QString& caption, const QString& text) override;
    bool askArguments(std::vector<Any>& arguments) override;
    QString screenProperty(const QString& name) const override;
    void left() override;
    bool keepsKey(long code) const override;
    bool focusNextPrevChild(bool next) override;
    bool viewportEvent(QEvent* event) override;
    bool eventFilter(QObject* receiver, QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

private:
    void declareEvents();
    void showCurrent(); // brings the current cell into view

    std::unique_ptr<View> view;
    String sought;
};
