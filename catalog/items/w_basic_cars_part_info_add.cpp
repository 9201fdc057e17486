/*
 * Wires up the card on which one part is entered, changed or viewed, with dw_print beside the form
 * for printing. The constructor hangs a handler on each way in, ue_new, ue_edit and ue_brow, which
 * fill or lock the form and end in begin(). A typed code is checked at once in itemchanged, and
 * the whole row again in ue_check_save before it is stored. On closing, is_update goes back to the
 * opener.
 */
#include "catalog/items/w_basic_cars_part_info_add.h"

#include "common/partcodes.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/grids/partcolumns.h"
#include "runtime/look/look.h"
#include "runtime/window/filedialog.h"

static WindowClass<w_basic_cars_part_info_add> w_basic_cars_part_info_add_("w_basic_cars_part_info_add");

w_basic_cars_part_info_add::w_basic_cars_part_info_add() {
    Resize(3067, 1532);
    st_1.TextColor(Look::faint);
    dw_1.setDataObject("dw_bais_car_part_info_list_add");
    dw_print.setDataObject("dw_bais_car_part_info_list_add_print");
    hidePurchasePrices(dw_print);

    dw_1.ue_new += [this] {
        if (is_code != "0000") // the root is no category
            dw_1.SetItem(dw_1.GetRow(), "商品类别", is_code);
        begin("配件基本资料【新增】");
    };
    dw_1.ue_edit += [this] {
        hidePurchasePrices(dw_1);
        dw_1.Retrieve(is_code);
        dw_1.Modify("配件编码.edit.displayonly='Yes'");
        begin("配件基本资料【修改】");
    };
    dw_1.ue_brow += [this] {
        hidePurchasePrices(dw_1);
        dw_1.Retrieve(is_code);
        dw_1.Modify("datawindow.readonly=yes t_1.visible=0");
        cb_save.Visible(false);
        begin("配件基本资料【浏览】");
    };
    dw_1.itemchanged += [this](long row, const DwObject& field, const String& typed) {
        if (field.name != "配件编码")
            return 0;
        // Returning 1 makes the DataWindow refuse the value and keep the focus on the code.
        if (!PartCodes::onCard(typed).isNull()) {
            MessageBox("提示", "亲，已经存在你录入的编码记录，请重新录入", Icon::StopSign);
            return 1;
        }
        if (const String code = PartCodes::of(typed); code != typed)
            dw_1.SetItem(row, field.name, code);
        return 0;
    };
    dw_1.doubleclicked += [this](long, long, long row, const DwObject& field) {
        // Browsing hides cb_save, so the button also tells whether a picture may still be changed.
        if (field.name == "图片" && cb_save.Visible())
            choosePicture(row);
    };
    dw_1.ue_close += [this] { CloseWithReturn(*this, is_update); };
    dw_1.ue_retrieve += [this] { dw_print.ue_retrieve(); };
    dw_print.ue_retrieve = [this] { dw_print.Retrieve(dw_1.GetItemString(dw_1.GetRow(), "配件编码")); };
}

void w_basic_cars_part_info_add::begin(const String& title) {
    Title(title);
    dw_1.SetFocus();
    dw_1.SetColumn(1);
}

long w_basic_cars_part_info_add::ue_check_save() {
    static const RequiredFields required = {{"配件编码", "配件编码不能为空,请输入配件编码!"},
                                            {"配件规格", "配件规格不能为空,请输入配件规格!"},
                                            {"配件名称", "配件名称不能为空,请输入配件名称!"}};
    if (!isComplete(dw_1, required))
        return -1;
    const String code = dw_1.GetItemString(dw_1.GetRow(), "配件编码");
    // A card opened as NEW stays so after its first save, and its code is then found in the table.
    // The original value in the row tells the two cases apart: once A1 is stored, the original is
    // A1 too and the next save passes; a card never stored has another original and is refused.
    const bool isTaken = is_flag == "NEW" && !PartCodes::onCard(code).isNull();
    if (isTaken && code.text() != dw_1.GetItemString(dw_1.GetRow(), "配件编码", Buffer::Primary, true).text()) {
        MessageBox("信息提示", "配件编码重复,不能保存!");
        dw_1.SetFocus();
        dw_1.SetColumn("配件编码");
        return -1;
    }
    return 1;
}

void w_basic_cars_part_info_add::choosePicture(long row) {
    String path, name;
    // Only the path goes into the row, not the picture. Cancelling returns something other than 1
    // and leaves the old path.
    if (GetFileOpenName("请选择图片路径", path, name, "jpg",
                        "jpg Files (*.jpg),*.jpg,bmp Files (*.bmp),*.bmp,All Files (*.*), *.*") == 1)
        dw_1.SetItem(row, "图片", path);
}
