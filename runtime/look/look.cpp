/*
 * Sets up colours, fonts and pens for the application. apply() runs once on the QApplication: it
 * loads Qt's Chinese texts, installs the style, then builds the palette from the constants in the
 * header and sets the default font. Both font() functions start from one cached font, so a change
 * there reaches every font made here.
 */
#include "runtime/look/look.h"

#include "runtime/look/style.h"

#include <QApplication>
#include <QLibraryInfo>
#include <QPainter>
#include <QPalette>
#include <QTranslator>

namespace {
constexpr const char* sans = "Noto Sans CJK SC";
constexpr const char* serif = "Noto Serif CJK SC";

// Faces that windows name, and the installed ones that take their place.
struct Substitute {
    const char* named;
    const char* installed;
};
constexpr Substitute substitutes[] = {
    {"宋体", sans},          {"SimSun", sans}, {"黑体", sans},  {"SimHei", sans}, {"楷体_GB2312", serif},
    {"楷体", serif},         {"隶书", serif},  {"仿宋", serif}, {"Arial", sans},  {"Times New Roman", serif},
    {"MS Sans Serif", sans},
};
} // namespace

// A quarter of the ground and three quarters of a fixed grey. The selection colour 207, 224, 251
// becomes 225, 231, 240: (207 + 3 * 232) / 4 = 225.
QColor Look::faded(const QColor& ground) {
    const auto part = [](int one, int grey) { return (one + 3 * grey) / 4; };
    return {part(ground.red(), 0xE8), part(ground.green(), 0xEA), part(ground.blue(), 0xED)};
}

QPen Look::hairline(const QPainter& painter, const QColor& color) {
    const auto* device = painter.device();
    // A width of 1 that is not cosmetic grows and shrinks with the painter's scale, as paper needs
    // it.
    if (device->logicalDpiX() > 200) // paper
        return QPen(color, 1);
    // Rounded down, so that a ratio of 1.5 gives 1 whole pixel and 2 gives 2; cosmetic keeps that
    // width under any transformation.
    QPen pen(color, std::max(1.0, std::floor(device->devicePixelRatio())));
    pen.setCosmetic(true);
    return pen;
}

QFont Look::font() {
    static const QFont usual = [] {
        QFont font(QString::fromLatin1(sans));
        font.setPixelSize(12);
        // Every character is one picture of the font: quicker, and PDF files know what they show.
        font.setStyleStrategy(QFont::PreferNoShaping);
        return font;
    }();
    return usual;
}

QFont Look::font(const QString& family, int points, bool bold) {
    QFont font = Look::font();
    // A family that is not in the table keeps the face of font().
    for (const auto& [named, installed] : substitutes)
        if (family.compare(QString::fromUtf8(named), Qt::CaseInsensitive) == 0)
            font.setFamily(QString::fromLatin1(installed));
    // 9 points are 12 pixels, 10 points 13; 0 or less keeps the usual 12.
    if (points > 0) // at 96 dpi on every screen
        font.setPixelSize(qRound(points * 96 / 72.0));
    font.setBold(bold);
    return font;
}

void Look::apply(QApplication& application) {
    static QTranslator chinese; // of Qt's own dialogs and menus
    if (chinese.load("qtbase_zh_CN", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        application.installTranslator(&chinese);
    application.setStyle(new Style);
    QPalette palette(window);
    palette.setColor(QPalette::Window, window);
    palette.setColor(QPalette::Base, paper);
    palette.setColor(QPalette::AlternateBase, window);
    palette.setColor(QPalette::Button, paper);
    palette.setColor(QPalette::Mid, line);
    palette.setColor(QPalette::PlaceholderText, faint);
    palette.setColor(QPalette::ToolTipBase, paper);
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText,
                            QPalette::ToolTipText}) {
        // Sets the role for all groups, so the disabled colour has to follow it.
        palette.setColor(role, text);
        palette.setColor(QPalette::Disabled, role, faint);
    }
    palette.setColor(QPalette::Highlight, selection);
    application.setPalette(palette);
    application.setFont(font());
}
