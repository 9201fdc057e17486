/*
 * Opens a code list, lets a test work in it through the toolbar and the grid, and closes it again.
 * use() sets list before it runs the steps, and the other methods rely on that pointer. Answers to
 * message boxes are queued before the click that raises them.
 */
#pragma once

#include "groundwork/lists/w_code_list.h"
#include "tests/support/office.h"

#include <QAbstractButton>

// Uses code lists as a clerk does.
class CodeLists : public Office {
protected:
    // Opens a list and lets `steps` use it, whether it is modal or not.
    void use(const QString& name, std::function<void()> steps) {
        const auto run = [this, steps = std::move(steps)](Window& window) {
            list = dynamic_cast<w_code_list*>(&window);
            ASSERT_TRUE(list);
            steps();
        };
        // Opening a modal window returns only once it is closed, so the steps are handed over
        // beforehand.
        if (const auto window = createWindow(name); window && window->kind() == Window::Response)
            return Desk::inNextWindow(run), void(Open(name));
        ASSERT_EQ(Open(name), 1);
        Desk::settle();
        ASSERT_NO_FATAL_FAILURE(run(*openWindow(name)));
        // The steps may have closed the window themselves.
        if (openWindow(name))
            press("关闭");
    }
    void press(const char* caption) {
        list->dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    void undo() { // what was changed, once he is sure
        Desk::answer(1);
        press("撤销");
    }
    long add(const ColumnName& column, const QString& text) {
        press("增加");
        const long row = list->dw_main.RowCount();
        Desk::enter(list->dw_main, row, column, text);
        return row;
    }
    void enter(long row, const ColumnName& column, const QString& text) {
        Desk::enter(list->dw_main, row, column, text);
    }
    // Saves and reads the boxes that follow.
    QStringList save(int boxes = 1) {
        // Boxes shown earlier are skipped, so the result holds only those of this save.
        const qsizetype before = Desk::boxes().size();
        for (int i = 0; i < boxes; ++i)
            Desk::answer(1);
        press("保存");
        QStringList texts;
        for (const Desk::Box& box : Desk::boxes().mid(before))
            texts << box.text;
        return texts;
    }
    long find(const QString& column, const QString& text) {
        return list->dw_main.Find(column + " = '" + text + "'", 1, list->dw_main.RowCount());
    }

    w_code_list* list = nullptr;
};
