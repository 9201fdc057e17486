/*
 * Puts a line of text into the header of a paper that tells which rows its list covers, and pushes
 * down what stood below. A list that is no datawin_base, or has nothing to tell, leaves the paper
 * unchanged.
 */
#include "groundwork/dialogs/coverage.h"

#include "groundwork/grids/datawin_base.h"
#include "runtime/view/painter.h"
#include "runtime/view/words.h"

void sayCoverage(DataWindow& paper, const DataWindow& list) {
    const auto* const asked = dynamic_cast<const datawin_base*>(&list);
    const QString words = asked ? asked->coverage() : QString();
    if (words.isEmpty())
        return;
    Layout& layout = paper.changeLayout();
    const LayoutObject* const title = std::as_const(layout).find("t_title");
    const bool isBelow = title && title->band == Band::Header;
    const int top = isBelow ? title->place.bottom() + 1 : 0;
    const int left = isBelow && title->align & Qt::AlignLeft ? title->place.left() : 0;

    LayoutObject line;
    line.name = "t_coverage";
    line.band = Band::Header;
    line.text.value = "统计范围：" + words;
    line.fontSize = 9;
    line.place = {left, top, layout.width() - left, 0};
    const QRectF room(QPointF(), Units::toPixels(line.place).size());
    line.place.setHeight(Units::y(std::ceil(Words{line.text.value, Painter::font(line), room}.height())));

    // The new line joins the objects after this loop, or it would be pushed down by its own
    // height, too.
    for (LayoutObject& object : layout.objects)
        if (object.band == Band::Header && object.place.top() >= top)
            object.place.translate(0, line.place.height());
    layout.header.height += line.place.height();
    layout.objects.push_back(line);
}
