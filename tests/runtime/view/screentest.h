/*
 * The fixture for tests that work a DataWindow as a user does. SetUp() opens the window, show()
 * gives the control a definition and rows, and press(), type() and compose() send it input.
 * Results are read back with at() for a stored value and place() for the current cell. The events
 * run through Qt's queue, so the helpers settle before anything is compared.
 */
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include "tests/support/testdesk.h"

#include <QPointer>

// A window with a DataWindow between two buttons, as a clerk sits before it.
class ScreenTest : public TestDesk {
protected:
    struct Sheet : Window {
        Sheet() { Resize(3400, 1700); }

        CommandButton before{this, "before", {0, 0, 400, 80}};
        DataWindow dw{this, "", {0, 100, 3200, 1200}};
        CommandButton after{this, "after", {0, 1400, 400, 80}};
    };

    // Tab visits the columns in this order; the read-only note is passed over. The mask shapes sum
    // and day in the editor, while pay stores the code and shows the word.
    static constexpr const char* lines = R"(
kind: grid
columns:
  done: {heading: 已清, type: number, check: "", initial: 0}
  code: {heading: 编码, type: text(10)}
  pay: {heading: 付款方式, type: text(4), codes: {"0": 支票, "1": 现金, "2": 转账}}
  sum: {heading: 金额, type: amount(2), mask: "###,##0.00"}
  day: {heading: 日期, type: date, mask: yyyy-mm-dd}
  note: {heading: 备注, type: text(20), readonly: true}
computed:
  total: {under: sum, value: sum(sum for all), format: "0.00"}
)";

    void SetUp() override {
        TestDesk::SetUp();
        // Static because the class is registered once per process, though SetUp() runs for every
        // test and in some tests several times.
        static const WindowClass<Sheet> registered("w_screen");
        Open("w_screen");
        sheet = dynamic_cast<Sheet*>(openWindow("w_screen"));
    }

    DataWindow& dw() { return sheet->dw; }
    // Rows with the codes A1, A2, …
    void show(const char* yaml, long rows) {
        dw().setDefinition(Definition::load(yaml, "d_screen"));
        for (long row = 1; row <= rows; ++row)
            dw().SetItem(dw().InsertRow(0), dw().definition()->column("code"), QStringLiteral("A%1").arg(row));
        Desk::settle();
    }
    std::string at(long row, const char* column) { return dw().at(row, column).toString().text().toStdString(); }
    std::string place() { return QStringLiteral("%1 %2").arg(dw().GetRow()).arg(dw().GetColumnName()).toStdString(); }
    void press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) { Desk::press(dw(), key, modifiers); }
    void type(const QString& text) { Desk::type(dw(), text); }
    // As an input method does: letters first, which are no text yet, then the characters that were chosen.
    void compose(const QString& letters, const QString& characters) {
        QInputMethodEvent composing(letters, {});
        QCoreApplication::sendEvent(sheet->focusWidget(), &composing);
        Desk::settle();
        QInputMethodEvent chosen;
        chosen.setCommitString(characters);
        QCoreApplication::sendEvent(sheet->focusWidget(), &chosen);
        Desk::settle();
    }

    // Null as soon as the window is destroyed. dw() does not check this, so a test that closes the
    // window has to.
    QPointer<Sheet> sheet;
};
