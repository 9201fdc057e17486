/*
 * Describes the dialogs that add and change repair categories and repair items, and lists them
 * under their window names. The RecordDialog constants hold form, table, key and rules; the two
 * classes add load(), which fills the form, and own(), which tells the record at hand from others.
 * The flag adds decides in load() between a fresh row and a stored record.
 */
#include "catalog/controls/nextcode.h"
#include "catalog/items/w_record_dialog.h"
#include "groundwork/f_get_py.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"

namespace {
const QString categories = "BA_qxqp_repair_xiangmudalei_info";
const QString items = "BA_qxqp_repair_xiangmu_info";

// A rule holds the column, the text for a missing value and, where there is one, the text for a
// duplicate.
const RecordDialog newCategory{.title = "增加修理大类",
                               .form = "dw_bais_car_part_xmdl_info",
                               .size = {1463, 240},
                               .adds = true,
                               .table = categories,
                               .key = "bh",
                               .rules = {{"bh", "编号未输入", "编号重复"}, {"mc", "类别名称未输入", "类别名称重复"}}};

const RecordDialog storedCategory{.title = "增加修理大类",
                                  .form = "dw_bais_car_part_xmdl_update",
                                  .size = {1463, 240},
                                  .table = categories,
                                  .key = "bh",
                                  .rules = {{"mc", "类别名称未输入"}}};

const RecordDialog newItem{.title = "增加维修项目",
                           .form = "dw_xiangmu_add",
                           .size = {2880, 440},
                           .adds = true,
                           .table = items,
                           .key = "xh",
                           .rules = {{"xmbh", "编号未输入", "编号重复"}, {"mc", "类别名称未输入", "项目名称重复"}}};

// These rules have no text for duplicates; w_repair_item refuses a code or name that is taken
// while it is typed.
const RecordDialog storedItem{
    .title = "修改维修项目",
    .form = "dw_xiangmu_add",
    .size = {2880, 440},
    .table = items,
    .key = "xh",
    .rules = {{"wxgz", "维系工艺未输入，请输入维修工艺"}, {"xmbh", "编号未输入"}, {"mc", "类别名称未输入"}}};

// Opened with the code of the category, or without for a new one.
class w_repair_category : public w_record_dialog {
public:
    using w_record_dialog::w_record_dialog;

protected:
    void load() override {
        if (!dialog.adds) {
            dw_1.Retrieve(Message.StringParm);
            return;
        }
        DataStore stored("dw_basic_car_repair_xiangmuleibie");
        stored.SetTransObject(sqlca);
        stored.Retrieve();
        dw_1.Reset();
        // The code is worked out from the categories as they are stored now. It is a proposal: the
        // cursor is put on it, and the rules of newCategory have a text for a duplicate.
        dw_1.SetItem(dw_1.InsertRow(), "bh", nextCode(stored, categories, "bh", "00000"));
        dw_1.SetColumn("bh");
    }
    // The code as it was read, so that the record is still recognised after the code has been
    // overtyped.
    Any own() const override { return dw_1.GetItemString(1, "bh", Buffer::Primary, true); }
};

// Opened with the code of the category for a new item, else with the item's number, or its category and code with a
// hyphen between them. Codes and names that another item has are refused as soon as they are typed.
class w_repair_item : public w_record_dialog {
public:
    explicit w_repair_item(const RecordDialog& dialog) : w_record_dialog(dialog) {
        followWithPinyin(dw_1, "mc");
        dw_1.itemchanged += [this](long, const DwObject& field, const String& typed) {
            const bool isCode = field.name == "xmbh";
            if (!isCode && field.name != "mc")
                return 0;
            const String other = otherWith(field.name, typed);
            // An empty value passes here, as the rules have their own text for it. A null name
            // means that no other item has the value; 1 refuses what was typed, 0 accepts it.
            if (!typed.isEmpty() && !other.isNull()) {
                MessageBox("提示",
                           (isCode ? "已经存在此项目编号记录，名称为" : "已经存在此项目项目名称记录，名称为") + other +
                               "的记录",
                           Icon::StopSign);
                return 1;
            }
            return 0;
        };
    }

protected:
    void load() override {
        if (!dialog.adds) {
            Long item = Message.DoubleParm.toLong();
            // A text, when given, takes the place of the number. The joined codes are compared as
            // a whole: "01-A-7" finds category "01" with code "A-7", but also "01-A" with "7", and
            // min() then settles on the lowest number.
            if (const String codes = Message.StringParm; !codes.isEmpty()) // which may hold hyphens, too
                sqlca.Read("维修项目",
                           "select min(xh) from BA_qxqp_repair_xiangmu_info "
                           "where isnull(lb, '') + '-' + isnull(xmbh, '') = ?",
                           {codes}, item);
            // The number becomes a further condition of the form's select; without it the "%"
            // below would bring other items as well.
            dw_1.setSelect(narrowed(dw_1.select().text(), "xh = :value_1"), {item}); // its code may change meanwhile
            dw_1.Retrieve("%");
            return;
        }
        // A row that is already in the form hands its category on to the next new item. It must be
        // read before Reset clears it.
        const String category = dw_1.RowCount() > 0 ? dw_1.GetItemString(1, "lb") : Message.StringParm;
        dw_1.Reset();
        dw_1.SetItem(dw_1.InsertRow(), "lb", category);
        dw_1.SetColumn("xmbh");
    }
    Any own() const override { return dw_1.at(1, "xh"); }
};

// Adding and changing share a class and differ only in the description passed to it.
const WindowFactory dialogs[] = {
    {"w_basic_car_xmlb_info_list", [] { return new w_repair_category(newCategory); }},
    {"w_basic_car_xmlb_info_update", [] { return new w_repair_category(storedCategory); }},
    {"w_basic_car_xmmx_info_add", [] { return new w_repair_item(newItem); }},
    {"w_basic_car_xmmx_info_update", [] { return new w_repair_item(storedItem); }},
};
} // namespace
