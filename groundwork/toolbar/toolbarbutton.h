#pragma once

#include <QAbstractButton>

// One button of a toolbar: a drawing and a caption below it, beside it, or none.
class ToolbarButton : public QAbstractButton {
    Q_OBJECT

public:
    ToolbarButton(QWidget* parent, const QString& caption, const QString& tooltip);

    void setTextMode(int mode);
    QSize sizeHint() const override;
    void setVisible(bool visible) override { QAbstractButton::setVisible(visible && !withheld); }

    bool beginsGroup = false;
    bool withheld = false; // from this user; never shown

protected:
    void paintEvent(QPaintEvent* event) override;
    bool event(QEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override; // Enter presses it, too

private:
    QString glyph;
    int textMode = 1;
};
