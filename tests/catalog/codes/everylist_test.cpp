/*
 * Takes one entry through its whole life, added, renamed and deleted, in each window of the table
 * at the bottom, and checks the database after each save. The parameters name a window, its table
 * and the column that holds the entry's name. The steps run inside the function given to use() and
 * build on one another: the row saved as 甲 becomes 乙, and that row is then deleted.
 */
#include "tests/catalog/codes/codelists.h"

// Where number stays null, only the name is typed. The default message ends in a full-width
// exclamation mark; windows that show the ASCII one pass their own text.
struct EachList {
    const char *window, *table, *column;
    const char* number = nullptr; // typed beside the name, where it must be
    const char* saved = "数据保存成功！";
};

class EveryCodeList : public CodeLists, public testing::WithParamInterface<EachList> {};

TEST_P(EveryCodeList, StoresWhatIsAddedChangedAndDeleted) {
    const EachList& each = GetParam();
    // The tail of a count query, for example "BA_qxqp_car_type_info where mc = ?", with the
    // entry's name bound to the placeholder.
    const QString named = QString("%1 where %2 = ?").arg(each.table, each.column);
    // Counted before the window opens, so rows already in the table don't matter and the last
    // check can ask for this number again.
    const int before = count(each.table);
    const QStringList success{each.saved};
    use(each.window, [&] {
        EXPECT_FALSE(list->Title().isEmpty());
        const long row = add(each.column, "甲");
        if (each.number)
            enter(row, each.number, "7");
        EXPECT_EQ(save(), success);
        EXPECT_EQ(count(named, {"甲"}), 1);
        press("撤销");
        // Undo after a save must not take the stored row away. ASSERT leaves only this lambda,
        // which is enough, as the remaining steps need the row.
        ASSERT_GT(find(each.column, "甲"), 0);
        enter(find(each.column, "甲"), each.column, "丙");
        undo();
        EXPECT_EQ(list->dw_main.GetRow(), find(each.column, "甲")) << "not its neighbour";
        // The blanks must be gone once the name is stored: the count below compares with 乙 alone.
        enter(find(each.column, "甲"), each.column, " 乙 ");
        EXPECT_EQ(save(), success);
        EXPECT_EQ(count(named, {"甲"}), 0);
        EXPECT_EQ(count(named, {"乙"}), 1);
        Desk::clickCell(list->dw_main, find(each.column, "乙"), each.column);
        press("删除");
        // Deleting takes effect in the table only with the next save, so the added row still
        // counts here.
        EXPECT_EQ(count(each.table), before + 1);
        EXPECT_EQ(save(), success);
        EXPECT_EQ(count(each.table), before);
    });
}

// The window becomes the test's name, so it must be unique and hold only letters, digits and
// underscores. The table wouldn't do: fb_bzbm, for one, stands behind two windows.
INSTANTIATE_TEST_SUITE_P(
    , EveryCodeList,
    testing::Values(EachList{"w_basic_cartype_list_wh", "BA_qxqp_car_type_info", "mc", nullptr, "数据保存成功!"},
                    EachList{"w_basic_carzhutype_list_wh", "fb_cz", "mc"},
                    EachList{"w_basic_car_repair_gongzhong_list_wh", "BA_qxqp_repair_gongyi_info", "mc"},
                    EachList{"w_basic_car_repair_leibei_list", "BA_qxqp_repair_type_info", "mc"},
                    EachList{"w_basic_car_otherfree_info_list", "BA_qxqp_otherfree_shezhi_info", "fymc"},
                    EachList{"w_basic_car_repair_banzhu_info_list", "BA_qxqp_repair_xiulizhu_info", "mc"},
                    EachList{"w_basic_car_repair_xinzhi_wh", "ba_basic_repair_xinzhi_setting", "维修性质", "编号",
                             "数据保存成功!"},
                    EachList{"w_basic_car_jiesuanfangshi_info_list", "BA_qxqp_car_flower_info", "mc"},
                    EachList{"w_basic_car_flower_info_list", "BA_qxqp_car_flower_info", "mc"},
                    EachList{"w_basic_xiuligong_info_list", "ba_repair_renyuan_info", "修理人"},
                    EachList{"w_basic_car_repair_depart_info_wh", "BA_qxqp_basic_depart_info", "bm_mc"},
                    EachList{"w_basic_lingliaoyuan_info_list", "BA_qxqp_lingliao_psn_info", "mc"},
                    EachList{"w_basic_jiecheren_info_list", "BA_qxqp_receive_psn_info", "jcr"},
                    EachList{"w_basic_car_repair_baoxian_list_wh", "HY_qxqp_repair_baoxian_info", "mc"},
                    EachList{"w_basic_car_repair_baoxian_list_ddw", "HY_qxqp_repair_baoxian_info", "mc"},
                    EachList{"w_basic_car_repair_suopei_list_wh", "HY_qxqp_repair_suopei_info", "mc"},
                    EachList{"w_basic_car_repair_suopei_list_ddw", "HY_qxqp_repair_suopei_info", "mc"},
                    EachList{"w_basic_car_repair_xianzhong_list_wh", "HY_qxqp_repair_xianzhong_info", "xz"},
                    EachList{"w_basic_customer_laiyuan_info_list", "BA_qxqp_receive_psn_info", "jcr"},
                    EachList{"w_basic_customer_type_info", "BA_customar_type_info", "客户类型"},
                    EachList{"w_basic_customer_info_list_qy", "fb_qy", "qy_name", "qy_code"},
                    EachList{"w_basic_fukuanfangshi_info_list", "BA_qxqp_pay_type_info", "namez"},
                    EachList{"w_basic_zffs_info_list_wh", "BA_qxqp_zffs_info", "zffs"},
                    EachList{"w_money_type_list_wh", "fb_bzbm", "namez"},
                    EachList{"w_customer_info_list_wh", "fb_bzbm", "namez"},
                    EachList{"w_basic_danwei_info_list", "BA_qxqp_unit_info", "mc"},
                    EachList{"w_basic_cangku_info_list_wh", "BA_qxqp_cangku_info", "mc"},
                    EachList{"w_basic_kjkm_info_list", "hy_qxqp_cw_kjkm", "km", "code"}),
    [](const auto& each) { return std::string(each.param.window); });
