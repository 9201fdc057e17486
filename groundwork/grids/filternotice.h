#pragma once

#include <QWidget>
#include <functional>

class QLabel;

// The line below a grid that leaves out some rows: by what, and the way back to all of them.
class FilterNotice : public QWidget {
    Q_OBJECT

public:
    FilterNotice(QWidget* grid, const QString& conditions, const std::function<void()>& showAll);

    ~FilterNotice() override { setFocusProxy(nullptr); } // or Qt would take the focus away from there

    void leaveCursor(); // where it is, which may be another control: a click here moves it no more

    static constexpr int lineHeight = 26;

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    QLabel* words;
};
