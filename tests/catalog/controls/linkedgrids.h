/*
 * Fills a test database with part categories, parts and stock, and shows each in a grid of its own
 * in one window with a bar and a help strip. SetUp registers the grid definitions, inserts the
 * rows and opens the window; the lower two grids have no definition until link() gives them one.
 * link() chains categories to parts and parts to stock in the style asked for and reads them, and
 * may be called again for another style. texts() and details() then turn what the grids show into
 * plain strings to compare.
 */
#pragma once

#include "tests/support/office.h"

#include "catalog/controls/u_dw_grid_new.h"

// Part categories, their parts and the parts' stock, each grid following the one before.
class LinkedGrids : public Office {
protected:
    struct Sheet : Window {
        Sheet() {
            Title("配件类别与库存");
            Resize(3520, 1900);
            bar.uf_register(*this, categories, parts, 5, 0);
            strip.uf_setmicrohelp("双击标题可以排序");
            for (auto* grid : {&categories, &parts, &stock})
                grid->uf_setmicrohelp(&strip);
        }

        u_dw_grid_new categories{this, "d_test_categories", {37, 40, 1100, 900}};
        u_dw_grid_new parts{this, "", {1160, 40, 2300, 900}};
        u_st_vpanel bar{this, {1137, 40, 23, 900}};
        u_dw_grid_new stock{this, "", {37, 980, 3423, 600}};
        u_vcs_microhelp strip{this, {37, 1640, 3423, 104}};
    };

    void SetUp() override {
        Office::SetUp();
        Definition::add(Definition::load(R"(
table: sys_sp_type
key: sptype
order: sptype
columns:
  sptype: {heading: 类别编码, required: true, width: 400}
  spname: {heading: 类别名称, required: true, width: 560}
)",
                                         "d_test_categories"));
        // Registers one text twice: as it is, and under the name with "_of", behind a where clause
        // on the link column. "d_test_parts_of" thus begins with "where: 商品类别 = :master" and reads
        // just the parts of one category.
        const auto add = [](const QString& name, const QString& link, const QString& text) {
            Definition::add(Definition::load(text.toUtf8(), name));
            const QString chosen = "where: " + link + " = :master\narguments: {master: text}\n";
            Definition::add(Definition::load((chosen + text).toUtf8(), name + "_of"));
        };
        add("d_test_parts", "商品类别", R"(
table: ba_car_partinfo_list
key: bm
order: 配件编码
columns:
  bm: {from: 配件编码, heading: 配件编码, required: true, width: 480}
  mc: {from: 配件名称, heading: 配件名称, required: true, width: 700}
  lb: {from: 商品类别, heading: 类别, width: 300, readonly: true}
  xsj: {from: 销售价格, heading: 销售价格, width: 400}
)");
        add("d_test_stock", "pjbm", R"(
table: HY_qxqp_qipei_KC_kucun_main
order: ck
columns:
  pjbm: {heading: 配件编码, width: 480, readonly: true}
  ck: {heading: 仓库, width: 560}
  cangwei: {heading: 仓位, width: 480}
  kcl: {heading: 库存量, width: 400}
)");
        // The doubled quote stores the code as O'3, which part Z1 carries too, so following that
        // category has to bring a quote through.
        for (const char* row : {"'01', '机油'", "'02', '滤清器'", "'O''3', '自制件'"})
            execute(QString("insert into sys_sp_type (sptype, spname) values (%1)").arg(row));
        for (const char* row :
             {"'J1', '机油 5W-30', '01', 268", "'J2', '机油 10W-40', '01', 198", "'L1', '空气滤清器', '02', 45.5",
              "'L2', '机油滤清器', '02', 32", "'Z1', '支架', 'O''3', 15"})
            execute(QString("insert into ba_car_partinfo_list (配件编码, 配件名称, 商品类别, 销售价格) values (%1)")
                        .arg(row));
        for (const char* row : {"'J1', '总库', 'A-01', 12", "'J1', '分库', 'B-07', 3", "'L2', '总库', 'A-14', 40"})
            execute(QString("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, ck, cangwei, kcl) values (%1)").arg(row));
        // Static, because SetUp runs for each test while the window class is registered once in
        // the process.
        static const WindowClass<Sheet> registered("w_linked_grids");
        Open("w_linked_grids");
        sheet = static_cast<Sheet*>(openWindow("w_linked_grids"));
    }

    // Links the grids in this style and reads them.
    void link(int style) {
        // Retrieve takes the definitions with the where clause; another style takes the full ones.
        const QString suffix = style == u_ncs_dwsrv_linkage::Retrieve ? "_of" : "";
        parts().setDataObject("d_test_parts" + suffix);
        stock().setDataObject("d_test_stock" + suffix);
        for (auto* grid : {&categories(), &parts(), &stock()}) {
            grid->uf_setlinkage(true);
            grid->ue_modify();
        }
        EXPECT_EQ(parts().inv_linkage->uf_linkto(&categories()), 1);
        EXPECT_EQ(parts().inv_linkage->uf_setarguments("sptype", "lb"), 1);
        EXPECT_EQ(stock().inv_linkage->uf_linkto(&parts()), 1);
        EXPECT_EQ(stock().inv_linkage->uf_setarguments("bm", "pjbm"), 1);
        stock().inv_linkage->uf_setusecollinks(style);
        // The full definitions need no master value, so both details are read here once; those
        // with a where clause are left to the reading of the categories below.
        if (suffix.isEmpty()) {
            parts().Retrieve();
            stock().Retrieve();
        }
        EXPECT_EQ(categories().inv_linkage->uf_retrieve(), 1);
        categories().SetRow(1); // where the grids were linked before, another one is current
        Desk::settle();
    }

    u_dw_grid_new& categories() { return sheet->categories; }
    u_dw_grid_new& parts() { return sheet->parts; }
    u_dw_grid_new& stock() { return sheet->stock; }
    static std::string texts(const u_dw_grid_new& grid, const char* column) {
        QStringList shown;
        for (long row = 1; row <= grid.RowCount(); ++row)
            shown << grid.at(row, column).toString().text();
        return shown.join(' ').toStdString();
    }
    // Parts L1 and L2 over the stock of L2 give "L1 L2 / A-14".
    std::string details() { return texts(parts(), "bm") + " / " + texts(stock(), "cangwei"); }

    Sheet* sheet = nullptr;
};
