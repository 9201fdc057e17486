/*
 * Declares the style that Look::apply gives to the application. It is a proxy: what an override
 * doesn't handle goes to the style underneath, so a new control works before it is drawn here.
 */
#pragma once

#include <QProxyStyle>

// Draws the controls: flat, with thin borders, and the accent colour where the focus is.
class Style : public QProxyStyle {
public:
    Style();

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override;
    // Painting and mouse handling both ask this, so a scroll bar's geometry must be changed here,
    // not in drawComplexControl.
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override;
};
