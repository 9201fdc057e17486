#pragma once

#include "runtime/window/scriptobject.h"
#include "runtime/window/units.h"

#include <QRect>
#include <QWidget>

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
    void SetFocus();
    int TabOrder() const { return tabOrder; }
    void TabOrder(int order);     // default: order of creation
    void BringToTop();

    Event<> getfocus;
    Event<> losefocus;
    // Before the control handles the key; 1 swallows it. Codes and flags as scripts know them.
    Event<long, long> keydown;

protected:
    Control(QWidget* self, QWidget* parent, const QRect& place);

private:
    QWidget* self;
    QRect place;
    int tabOrder = 0;
};
