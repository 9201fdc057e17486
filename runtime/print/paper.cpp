/*
 * Works out the sheet for a layout: its size, whether it is turned, and margins no smaller than
 * the printer's edges. Paper::of() does this in pixels, and pageLayout() translates the result
 * back to millimetres for Qt, also while of() is still asking for the edges.
 */
#include "runtime/print/paper.h"

#include "runtime/print/printing.h"

#include <QPrinter>
#include <QPrinterInfo>

namespace {
constexpr double pixelsPerMillimetre = 96 / 25.4;

QSizeF sizeOn(const QPrinterInfo& printer) { // millimetres; A4 without one
    const auto size = printer.defaultPageSize();
    return size.isValid() ? size.size(QPageSize::Millimeter) : QSizeF(210, 297);
}

// What the printer leaves out around the sheet, in pixels.
QMarginsF edgesOn(const QPrinterInfo& printer, const QPageLayout& sheet) {
    if (printer.isNull())
        return {};
    QPrinter device(printer);
    device.setPageSize(sheet.pageSize());
    // Points to pixels: 18 become 24.
    const auto edges = device.pageLayout().minimumMargins() * (96 / 72.0);
    if (sheet.orientation() == QPageLayout::Portrait)
        return edges;
    // Some drivers turn to the left, others to the right.
    const double ends = std::max(edges.top(), edges.bottom()), sides = std::max(edges.left(), edges.right());
    // The larger edge of each pair goes on both sides, so it is enough whichever way the sheet
    // turns.
    return {ends, sides, ends, sides};
}
} // namespace

const std::vector<Paper::Size>& Paper::sizes() {
    static const std::vector<Size> sizes{
        {9, "A4", {210, 297}},         {11, "A5", {148, 210}},     {8, "A3", {297, 420}},
        {13, "B5", {182, 257}},        {15, "Quarto", {215, 275}}, {27, "DL", {110, 220}},
        {28, "C5", {162, 229}},        {30, "C4", {229, 324}},     {34, "B5 (176 × 250 mm)", {176, 250}},
        {1, "Letter", {215.9, 279.4}},
    };
    return sizes;
}

Paper Paper::of(const Layout& layout, double width) {
    Paper paper;
    const auto printer = QPrinterInfo::printerInfo(Printing::printer()); // asked once: it may be far away
    const auto& units = layout.margins;
    paper.margins = {units.left() * 7 / 32.0, units.top() / 4.0, units.right() * 7 / 32.0, units.bottom() / 4.0};

    if (!layout.paper.isEmpty())
        paper.size = {layout.paper.width() * 7 / 32.0, layout.paper.height() / 4.0};
    else {
        // A code that isn't listed takes the printer's own page size.
        const auto known = std::ranges::find(sizes(), layout.paperSize, &Size::code);
        paper.size = (known != sizes().end() ? known->millimetres : sizeOn(printer)) * pixelsPerMillimetre;
    }
    // body() needs size and margins, so both are set before this. A4 is about 794 pixels wide;
    // with margins of 40 it leaves 714, and a layout of 900 turns it.
    const bool tooNarrow = layout.paper.isEmpty() && !layout.upright && width > paper.body().width() + 1;
    paper.turned = (layout.landscape || tooNarrow) && paper.size.width() < paper.size.height();
    if (paper.turned)
        paper.size.transpose();
    // The larger of both on each side. Must follow the turning, which pageLayout() reads.
    paper.margins = paper.margins | edgesOn(printer, paper.pageLayout());
    return paper;
}

QPageLayout Paper::pageLayout() const {
    // Whole millimetres, so that printers recognise the sizes they know.
    auto fed = this->size / pixelsPerMillimetre;
    // Qt expects the upright size together with the orientation, so a turned sheet is turned back
    // first.
    if (turned)
        fed.transpose();
    const QPageSize size(QSizeF(fed.toSize()), QPageSize::Millimeter, {}, QPageSize::ExactMatch);
    QPageLayout result(size, turned ? QPageLayout::Landscape : QPageLayout::Portrait, {});
    result.setMode(QPageLayout::FullPageMode);
    return result;
}
