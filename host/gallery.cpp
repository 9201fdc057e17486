/*
 * Draws the program's windows into a folder from a database held in memory. drawGallery opens the
 * database and begins a staff session, registers what particular windows and library objects are
 * opened with, and then lets Gallery draw. Window parameters are registered as functions that
 * query or open other windows when called, while the arguments of library objects are read at
 * once, so the database has to be open before addObjects runs. A Fault during the start comes back
 * as the sole answer.
 */
#include "host/gallery.h"

#include "common/globals.h"
#include "common/structures.h"
#include "groundwork/dialogs/u_query_and_sort.h"
#include "groundwork/finders/w_finder.h"
#include "groundwork/lists/w_base_template.h"
#include "groundwork/structures.h"
#include "host/login/staff.h"
#include "host/start/opening.h"
#include "runtime/database/u_transaction.h"
#include "runtime/testing/gallery.h"
#include "runtime/values/functions.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/window.h"
#include "workshop/framework/win_help_base.h"
#include "workshop/purchasing/w_part_deals.h"

namespace {
// The grid of a list with data, opened behind the window that is drawn.
datawin_base& grid(const QString& list = "w_list_xs") {
    // Open comes first so that openWindow has a window to find. The cast is unchecked, so the list
    // has to name a window derived from w_base_template. The reference is good for as long as that
    // window exists.
    Open(list);
    return static_cast<w_base_template*>(openWindow(list))->dw_main;
}

String value(const QString& sql) {
    String found;
    sqlca.Select(sql, {}, found);
    return found;
}

// Both arguments are pasted into the query, so code may be an expression and table may bring its
// own condition. With "max(业务编号)" and "Car_daiban_baoxian_info_list where 是否审核 = '0'" it becomes
// "select max(业务编号) from Car_daiban_baoxian_info_list where 是否审核 = '0'".
str_bw_open card(const QString& code, const QString& table) {
    return {.model = "MODI", .code = value("select " + code + " from " + table), .dw_fresh = &grid()};
}

// The number is passed as the query that finds it, not as the number itself; the kind and the
// title are plain text.
str_print document(const QString& layout, const QString& number, const QString& kind, const QString& title) {
    return {.dw_object = layout, .retrieve1 = value(number), .retrieve5 = kind, .name = title};
}

// The first three arguments are queries that yield one value apiece, and only the kind is taken as
// it stands. The total arrives as text and is converted to Dec.
st_fk payment(const QString& party, const QString& number, const QString& total, const QString& kind) {
    return {.khmc = value(party), .yw_code = value(number), .zje = Dec(value(total)), .zt = kind, .zd_date = Today()};
}

// The values are fetched by separate queries. They belong to the same order because the queries
// share one filter and one sorting; changing either for a single column would mix two orders.
st_fk receipt() {
    const QString order = " from HY_qxqp_wtd_repair_main where djzt = '完工未结算' order by yw_code";
    st_fk fk = payment("select cz" + order, "select yw_code" + order, "select zje" + order, "jsd");
    fk.cp = value("select cp" + order);
    return fk;
}

// What the windows are opened with that can't stand alone.
void addParameters() {
    // Hands the maker on without calling it, so what it captures has to last beyond this function.
    // That is why the texts below are captured by value.
    const auto add = [](const QStringList& windows, const std::function<Parameter()>& make) {
        for (const QString& window : windows)
            Gallery::parameter(window, make);
    };
    const QString someOrder = "select yw_code from HY_qxqp_wtd_repair_main where djzt = '完工已结算'";

    add({"w_login", "w_password", "w_user_rights"}, [] { return "linxm"; });
    add({"w_message"}, [] { return "正在读取数据，请稍候..."; });
    add({"w_message_free"}, [] { return "轮胎205/55R16   零售 1,650.00   批发 1,420.00"; });
    add({"win_report_zoom"}, [] { return "100"; });
    // The cast fixes the type that the parameter is made from: a DataWindow pointer, not one to
    // datawin_base.
    add({"w_set_dwfilter", "w_filter", "w_set_dwsort", "w_set_dwcolumn", "w_lookup", "win_report_print",
         "w_printsetup"},
        [] { return static_cast<DataWindow*>(&grid()); });
    add({"w_printtool"},
        [] { return str_printtool{.str_dw = &grid(), .str_title_1 = is_报表标题, .str_title_2 = "配件销售单"}; });
    add({"win_report_bz"},
        [] { return str_print{.dw_object = "d_xs_main_grid", .name = "配件销售单", .dw = &grid()}; });

    // currentField depends on the current column, so the column is set before it is asked.
    add({"win_help_date", "win_help_calculator"}, [] {
        datawin_base& field = grid("w_users");
        field.SetColumn("fopername");
        return currentField(field);
    });

    // The window gets a pointer, so the query must outlive this call and is static. Both windows
    // share the one object, which is offered a grid anew at each call.
    add({"win_query", "win_query_condition"}, [] {
        static u_query_and_sort query;
        query.offer(grid());
        return &query;
    });

    add({"w_basic_customer_info_list_weihu_add"},
        [] { return card("customer_id", "BA_qxqp_repair_repaircustomer_info"); });
    add({"w_basic_lingshoucustomer_info_list_add"},
        [] { return card("customer_id", "BA_qxqp_repair_salecustomer_info"); });
    add({"w_basic_gongyingshang_info_list_add"}, [] { return card("gys_type", "BA_qxqp_repair_gonghuoshang_info"); });

    add({"w_basic_cars_part_info_add"}, [] { return card("配件编码", "ba_car_partinfo_list"); });
    add({"w_basic_car_xmlb_info_update", "w_basic_car_xmmx_info_add"}, [] { return "00002"; });
    add({"w_basic_car_xmmx_info_update"}, [] { return 1; });
    add({"w_car_daiban_baoxian_add_new"},
        [] { return card("max(业务编号)", "Car_daiban_baoxian_info_list where 是否审核 = '0'"); });
    add({"w_car_daiban_baoxian_add"}, [] { return card("max(代办编号)", "Car_daiban_baoxian_info"); });

    add({"w_jsjsd_fk", "w_jsxs_fk", "w_jsxsth_fk"}, receipt);
    // The shared text keeps party, number, total and identity on the same row. The identity is
    // read straight into fk.item, because value() would give it as text.
    add({"w_qpgl_cw_fukuan", "w_jsjh_fk", "w_jsjhth_fk", "w_cw_fk"}, [] {
        const QString from = " from HY_qxqp_repair_ruzhang_main where bcye > 0 and zt <> '' order by xh";
        st_fk fk = payment("select gys_name" + from, "select yw_code" + from, "select zje" + from, "配件采购入库单");
        sqlca.Select("select xh" + from, {}, fk.item);
        return fk;
    });

    // The subquery looks at the customer of the outer row through the alias a, so the alias has to
    // stay in the shared text. Number and customer code come from the same item by the common
    // sorting.
    add({"w_car_cw_ysjsd_customer_public"}, [] {
        const QString from =
            " from HY_qxqp_repair_jiesuan_main a where bcye > 0 and bcsk > 0 and not exists "
            "(select 1 from HY_qxqp_cw_ys_jsd b where b.kh_code = a.khcode and b.by_5 = 0) order by xh";
        return st_fk{.yw_code = value("select yw_code" + from), .khcode = value("select khcode" + from)};
    });
    // The parameter is empty; this maker is here to have w_main open beforehand.
    add({"w_jsd_main"}, [] {
        Open("w_main");
        return "";
    });
    add({"w_wtdmx_gzfx", "w_wtdmx_yyfx", "w_wtd_bz"}, [] { return value("select yw_code from qx_wtd_gzfx"); });

    add({"w_xs_pjsx"}, [] { return value("select max(pjbm) from fb_hhj"); });
    // History 1 is 进货历史, by the numbering that showHistory gives the kinds in the stock list.
    add({"w_help_history"}, [] { return str_kccx{.sp_code = value("select min(pjbm) from qp_jhdmx"), .history = 1}; });
    // Takes a sold line whose part also occurs in qp_jhdmx, so that the sales history and the
    // purchase history can be drawn from the same parameter. The customer's name stands in the
    // sale's main table and is fetched by a subquery that refers to the line.
    add({"w_xs_jyls", "w_xs_jhls"}, [] {
        const QString sold = " from qp_danju_mx where lb = 'xs' and pjbm in (select pjbm from qp_jhdmx) order by xh";
        return st_jyls{.khmc = value("select (select khmc from HY_qxqp_qipei_XS_outstore_main a where a.yw_code = "
                                     "qp_danju_mx.yw_code)" +
                                     sold),
                       .pjbm = value("select pjbm" + sold),
                       .pjmc = value("select pjmc" + sold)};
    });

    // The usual layout is repeated as the first alternative, just as Commands::print fills the
    // alternatives from the first layout on. The choice would otherwise lack it.
    add({"win_report_choose_ckdj"}, [=] {
        str_print print = document("dw_repair_check_wtd_print1", someOrder, "wtd", "维修委托单");
        print.dw_object1 = print.dw_object;
        print.name1 = "维修委托单";
        print.dw_object2 = "r_wtd_print4";
        print.name2 = "车间施工单";
        return print;
    });
    add({"win_report_choose"},
        [] { return document("r_xs_mx", "select yw_code from HY_qxqp_qipei_XS_outstore_main", "xsd", "配件销售单"); });
    add({"win_report_retrieve"}, [=] { return document("dw_repair_check_jsd_print5", someOrder, "", "结算单"); });

    // The finders, which read their documents themselves
    for (const QString& name : windowNames()) {
        // A window is created here just to read its kind and is destroyed at the end of the round.
        // Names without the prefix are not created at all, and a window that is no finder gives a
        // null cast.
        const std::unique_ptr<Window> window = name.startsWith("w_query") ? createWindow(name) : nullptr;
        if (const auto* finder = dynamic_cast<w_finder*>(window.get())) {
            const QString object = finder->kind.object.isEmpty() ? "d_xs_main_grid" : finder->kind.object;
            // The name of the object is copied, because the finder it came from is gone when the
            // maker is called.
            add({name}, [object] { return str_query{object, nullptr}; });
        }
    }
    // This name has the loop's prefix too, so its own object is registered after the loop.
    add({"w_query_wtd"}, [] { return str_query{"dw_car_repair_wtd_main_grid_find", nullptr}; });
}

// What the library holds for windows that are kept elsewhere.
void addObjects() {
    // Arguments count by position, as {"%", from, until} and {from, until, "%"} show. They are
    // evaluated before add is entered, and each object's function keeps its own copy.
    const auto add = [](const std::vector<Any>& arguments, const QStringList& objects) {
        for (const QString& object : objects)
            Gallery::object(object, [arguments] { return arguments; });
    };
    // Asks the detail table itself for an order number, so that the object is given an order that
    // has lines there. The default condition holds for every row and keeps the query whole.
    const auto order = [](const QString& table, const QString& where = "1 = 1") {
        return value("select yw_code from " + table + " where " + where + " order by yw_code");
    };
    const Any from = Date(2000, 1, 1), until = Today();
    const QString orders = "HY_qxqp_wtd_repair_main", items = "HY_qxqp_wtd_repair_xiangmu";

    add({value("select jsd_id from " + orders), "%", "%"}, {"dw_car_recevice_repair_main"});
    add({order(orders), "%", "%"}, {"d_pgd_main"});
    add({from, until, "%", "%"}, {"d_wxll_main_list_copy"});
    add({"%", from, until}, {"dw_car_repair_wtd_main_grid_find_new"});
    add({from, until, "%"}, {"dw_wtd_repair_wxll_end_check"});

    add({order(items)}, {"dw_car_recevice_repair_project", "d_pg_xlxm_gs", "dw_car_recevice_repair_part",
                         "dw_car_recevice_repair_part_jsd_bx", "dw_car_recevice_repair_part_old", "d_wtd_clxm"});
    add({order(items + "_fb")}, {"dw_car_recevice_repair_project_fb"});
    // An order without lines of this nature would leave the object empty, hence the narrower
    // condition; the same goes for 三包.
    add({order(items, "wxnature = '保险'")}, {"dw_car_recevice_repair_project_bx"});
    add({order(items, "wxnature = '三包'")}, {"dw_car_recevice_repair_project_sp"});
    add({order("HY_qxqp_wtd_repair_otherfree")},
        {"hy_qxqp_car_repair_other_money", "hy_qxqp_car_repair_other_money_kx"});
    add({order("HY_qxqp_wtd_repair_otherfree_fb")}, {"hy_qxqp_car_repair_other_money_fb"});

    add({from, Date(2100, 1, 1)}, {"dw_repair_search_repair_services_report"});
    add({from, until, "%", "%", "%"}, {"dw_car_repair_report_czhzb_djzt", "dw_car_repair_chezhujiesuan_case_search"});
    add({from, until}, {"dw_repair_search_chezhu_case_list_report"});
    add({"1"}, {"dw_car_repair_report_czhzb_sum"});
    add({}, {"d_kc_list_unvisible", "d_qt_clby", "dw_car_daiban_shouhou_list", "hy_qxqp_car_repai_xinzhi_ddw",
             "hy_qxqp_car_repair_other_money_ddw", "dw_car_wtd_fb_xlxm_ddw", "dw_car_repair_pgd_xlxm_ddw",
             "d_wtd_fb_xlxm", "d_wtd_fb_cz", "d_wtd_fb_jcr", "dw_car_check_jcr_ddw", "dw_car_wtd_xllb_ddw", "d_fb_wxgz",
             "d_gz_xlz", "d_gz_xlz_select"});
}
} // namespace

QStringList drawGallery(const QString& folder, const QStringList& windows) {
    try {
        openDatabase("memory:", false);
        Staff::begin("chenzq");
    } catch (const Fault& fault) {
        return {fault.text()};
    }
    addParameters();
    addObjects();
    Gallery::frame("w_main");
    Gallery::leaveOut({"w_dw_export"}); // a file dialog only
    return Gallery::draw(folder, windows);
}
