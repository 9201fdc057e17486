#pragma once

#include "groundwork/finders/w_finder.h"
#include "ledger/settlement/w_statement.h"
#include "tests/support/office.h"

#include <QAbstractButton>

// Works with one of the windows for statements.
class StatementDesk : public Office {
protected:
    explicit StatementDesk(const QString& name = "w_car_cw_ysjsd") : name(name) {}
    QString name;

    w_statement& openStatement() const {
        if (Window* const before = openWindow(name))
            Close(*before);
        Open(name);
        Desk::settle();
        return static_cast<w_statement&>(*openWindow(name));
    }
    // A further window on the same workplace stands for another workstation.
    std::unique_ptr<w_statement> anotherWindow() const {
        std::unique_ptr<w_statement> other(static_cast<w_statement*>(createWindow(name).release()));
        other->open();
        return other;
    }

    static void find(w_statement& w, const char* number) {
        Desk::inNextWindow([=](Window& window) {
            auto& finder = static_cast<w_finder&>(window);
            finder.dw_1.ScrollToRow(finder.dw_1.Find("po_no = '" + String(number) + "'", 1, finder.dw_1.RowCount()));
            Desk::click(finder.cb_2);
        });
        press(w, "打开");
    }
    static void press(w_statement& w, const char* caption) {
        QAbstractButton* const button = w.dw_button.button(caption);
        ASSERT_TRUE(button && button->isEnabled()) << caption;
        button->click();
        Desk::settle();
    }
    static bool isEnabled(w_statement& w, const char* caption) { return w.dw_button.button(caption)->isEnabled(); }
    static long rowOf(w_statement& w, const char* document) {
        return w.dw_2.Find("yw_code = '" + String(document) + "'", 1, w.dw_2.RowCount());
    }
};
