#pragma once

#include "runtime/window/scriptobject.h"
#include "runtime/window/units.h"

#include <QColor>
#include <QRect>
#include <QWidget>
#include <functional>
#include <type_traits>

class Window;

// What all controls of a window share. Every control is a member of its window, declared in the order of
// creation with its text and its rectangle in layout units:
//   CommandButton cb_1{this, "确定(&O)", {96, 812, 320, 104}};
class Control : public ScriptObject {
public:
    ~Control() override;

    QWidget* widget() const { return self; }
    Window* window() const;
    QString ClassName() const; // the member's name when the window gave one, see `name`
    void name(const QString& name);

    // As written, also negative or zero; what is drawn is clamped.
    int X() const { return place.x(); }
    int Y() const { return place.y(); }
    int Width() const { return place.width(); }
    int Height() const { return place.height(); }
    void Move(int x, int y);
    void Resize(int width, int height);

    bool Visible() const;
    void Visible(bool visible);
    bool Enabled() const;
    void Enabled(bool enabled);
    void SetFocus(); // selects the text of a field of its own
    int TabOrder() const { return tabOrder; }
    void TabOrder(int order); // 0: never; 1, the default: as the eye goes; higher: behind those
    virtual QList<QWidget*> innerTabStops() const { return {}; } // that are no controls, in their order
    void BringToTop();
    void moveInto(Window& window); // from another one or from none
    void TextColor(const QColor& color);
    void BackColor(const QColor& color); // a transparent one: none
    void Font(const QString& family, int points, bool bold = false);

    // Drags the control until the mouse button is released; what it means is up to the place of the drop.
    void Drag();
    static Control* dragged(); // null when nothing is dragged

    Event<> getfocus;
    Event<> losefocus;
    // Before the control handles the key; 1 swallows it. Codes and flags as scripts know them.
    Event<long, long> keydown;

protected:
    Control(QWidget* self, QWidget* parent, const QRect& place);

    // Raises an event from Qt's side: faults end here, and a closed window hears nothing.
    template <class... Arguments>
    long fire(const Event<Arguments...>& event, const std::type_identity_t<Arguments>&... arguments) {
        long answer = 0;
        if (event.isScripted())
            enter([&] { answer = event(arguments...); });
        return answer;
    }
    void enter(const std::function<void()>& script);

    // The focus went elsewhere in the application; before `losefocus`.
    virtual void left() {}
    // Keys that the control needs for itself just now; scripts don't hear of them.
    virtual bool keepsKey(long /*code*/) const { return false; }
    virtual bool hasNextCell() const { return false; } // where Tab leads

private:
    friend class Input;

    QWidget* self;
    QRect place;
    int tabOrder = 1;
    QString memberName;
};

// The control that a widget is or is a part of; null when there is none.
Control* controlOf(QObject* widget);
