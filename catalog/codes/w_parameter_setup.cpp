/*
 * Runs one kind of settings dialog under two window names, each with its own title, data object
 * and place. Opening reads the records and goes to the last, or inserts a first one. The OK button
 * and the question on closing save through the same method. The price ratio dialog adds two
 * handlers: one checks what is typed, the other tells which band shows and where its neighbours
 * begin or end.
 */
#include "catalog/codes/w_parameter_setup.h"

#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "groundwork/toolbar/glyph.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

#include <QPainter>

namespace {
// What p_1 shows when its file is missing.
QPixmap panel(const QSize& size) {
    QPixmap picture(size);
    picture.fill(Look::selection);
    QPainter painter(&picture);
    // The sign is a centred square of half the width: in 200 by 300 it is 100 wide and starts at
    // 50, 100.
    const int side = size.width() / 2;
    Glyph::draw(painter, "setup", QRectF((size.width() - side) / 2, (size.height() - side) / 2, side, side),
                Look::accent);
    return picture;
}

// Parts whose price is between two bands have no sale price, and the bands stand in any order.
QString neighbours(const DataStore& bands, long row) {
    const auto from = [&](long band) { return bands.GetItemDecimal(band, "s_je"); };
    long below = 0, above = 0;
    // Looks for the nearest start on either side, as the rows aren't sorted. With starts 500, 0
    // and 100 and row 3 asked for, below becomes 2 and above 1. A band with the same start, the
    // row itself included, is neither; 0 means there is none on that side.
    for (long band = 1; band <= bands.RowCount(); ++band) {
        if (from(band) < from(row) && (below == 0 || from(band) > from(below)))
            below = band;
        if (from(band) > from(row) && (above == 0 || from(band) < from(above)))
            above = band;
    }
    const auto amount = [&](long band, const char* column) {
        return String(bands.GetItemDecimal(band, column), "#,##0.00").text() + " 元";
    };
    QStringList words;
    if (below > 0)
        words << "上一档到 " + amount(below, "e_je");
    if (above > 0)
        words << "下一档从 " + amount(above, "s_je");
    return words.join("，");
}
} // namespace

w_parameter_setup::w_parameter_setup(const String& title, const QString& object, const QRect& place)
    : st_5(this, title, {765, 72, 1400, 120}), dw_1(this, object, place) {
    Title(title);
    Resize(2254, 1300);
    if (p_1.pixmap().isNull())
        p_1.setPixmap(panel(p_1.size()));
    st_5.Font("黑体", 15, true);
    dw_1.Border(false);
    dw_1.HScrollBar(false);
    dw_1.VScrollBar(false);
    dw_1.enterAsTab();

    cb_1.Default(true);
    cb_2.Cancel(true);
    cb_1.clicked += [this] { save(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_parameter_setup::open() {
    w_response::open();
    dw_1.SetTransObject(sqlca);
    dw_1.Retrieve();
    if (dw_1.RowCount() > 0)
        dw_1.ScrollToRow(dw_1.RowCount());
    else
        dw_1.InsertRow(1);
}

long w_parameter_setup::closequery() {
    return dw_1.hasChanges() ? offerSaving([this] { return save(); }) : 0;
}

bool w_parameter_setup::save() {
    // Text still in the edit field has to reach the row first, or the commit would miss it.
    if (!acceptTyped(dw_1))
        return false;
    const bool saved = dw_1.commitChanges();
    if (saved)
        MessageBox("数据", "数据保存成功！");
    else
        followStored(dw_1);
    return saved;
}

static const WindowFactory setups[] = {
    {"w_basic_shoujiaxishu_setup",
     [] {
         auto* const setup =
             new w_parameter_setup("售价系数设置", "dw_baisc_car_shoujiaxishu_weihu", {736, 324, 1454, 468});
         // Answering 1 rejects the value and keeps the cursor in the field. An empty value is
         // refused outright, an unusual ratio only when the user doesn't confirm it.
         setup->dw_1.itemchanged += [](long, const DwObject& column, const String& data) -> long {
             if (Trim(data).isEmpty()) {
                 MessageBox("提示", "这里不能为空，请输入一个数。");
                 return 1;
             }
             // 1 and 10 themselves pass without a question; 0.9 and 12 ask.
             const bool isOdd = (column.name == "lsbl" || column.name == "pflb") && (Dec(data) > 10 || Dec(data) < 1);
             return isOdd && !isYes("提示", "售价将是进价的 " + data + " 倍，确定吗？\n加价三成请输入 1.3 或 130%。");
         };
         // Attached before the dialog is handed out, so that the scrolling in open() can already
         // fill st_1. With fewer than two bands there is nothing to page through and the text is
         // empty.
         setup->dw_1.rowfocuschanged += [setup](long row) {
             const long bands = setup->dw_1.RowCount();
             setup->st_1.Text(bands < 2 ? ""
                                        : QString("第 %1 档，共 %2 档，用 PageUp、PageDown 翻看\n%3")
                                              .arg(row)
                                              .arg(bands)
                                              .arg(neighbours(setup->dw_1, row)));
         };
         return setup;
     }},
    {"w_basic_jiesuanfangshi_setup",
     [] {
         return new w_parameter_setup("派工结算方式设置", "dw_basic_jiesuanfangshi_weihu", {754, 304, 1381, 540});
     }},
};
