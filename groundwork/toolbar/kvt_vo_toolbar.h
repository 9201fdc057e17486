#pragma once

#include "runtime/window/control.h"

class PopupMenu;
class QAbstractButton;
class ToolbarButton;

// Where a button stands, in pixels.
struct us_rect {
    int top = 0, bottom = 0, left = 0, right = 0;
};

// The bar of commands along the top of a window. Buttons trigger events by name, on the window unless
// `igo_event` says otherwise. They are numbered from 1; group breaks have no number.
class kvt_vo_toolbar : public QWidget, public Control {
    Q_OBJECT

public:
    using Control::window;

    kvt_vo_toolbar(QWidget* parent, const QRect& place);

    // The drawing on a button follows from its caption. A button doesn't show whose event the user may not raise.
    void of_add(const String& caption, const String& event, const String& tooltip);
    void of_add(const String& /*picture*/, const String& caption, const String& event, const String& tooltip) {
        of_add(caption, event, tooltip);
    }
    void of_add(); // group break; several in a row are one

    void of_setenabled(const String& caption, bool enabled);
    void of_setenabled(long number, bool enabled);
    void of_setproperty(const String& caption, const String& property, bool value); // "visible", "enabled"

    void of_resize(int width, int height);
    void of_settextmode(int mode); // captions 0 below, 1 beside, 2 none; narrower when there is no room
    void of_getrect(int number, us_rect& rect) const;
    void showBelow(int number, PopupMenu& menu) const; // returns like PopMenu

    QAbstractButton* button(const String& caption) const;    // null when there is none
    void enterAt(const String& caption) { first = caption; } // what Enter and Tab reach first behind the last field
    QList<QWidget*> innerTabStops() const override;

    ScriptObject* igo_event = nullptr;
    int hl_textmode = 1;

protected:
    void resizeEvent(QResizeEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void arrange();
    int arrange(int textmode); // width needed

    QList<ToolbarButton*> buttons;
    String first;      // to be reached
    QList<int> breaks; // between groups on screen
    bool breakNext = false;
};
