#pragma once

#include "runtime/values/values.h"

class DataStore;
class DataWindow;
class Window;
class datawin_base;

// The records that windows hand to each other. Each is a value; object fields only refer.

// What to print, and how: the parameter of the print windows.
struct str_print {
    String dw_object;
    String filter; // "peijian": retitle the part columns
    String retrieve1;
    Date retrieve2;
    String retrieve3;
    int retrieve4 = 0;
    String retrieve5; // document kind, or the repair team of a wage detail
    String name;
    DataWindow* dw = nullptr;
    // Alternative layouts and their captions, which belong together by their numbers: see `printAlternatives`
    String dw_object1, dw_object2, dw_object3, dw_object4, dw_object5, dw_object6, dw_object7, dw_object8, dw_object9,
        dw_object10, dw_object11, dw_object12, dw_object13;
    String name13, name12, name1, name2, name3, name4, name5, name6, name7, name8, name9, name11, name10;
};
struct PrintAlternative {
    String str_print::*dw_object;
    String str_print::*name;
};
inline constexpr PrintAlternative printAlternatives[] = {
    {&str_print::dw_object1, &str_print::name1},   {&str_print::dw_object2, &str_print::name2},
    {&str_print::dw_object3, &str_print::name3},   {&str_print::dw_object4, &str_print::name4},
    {&str_print::dw_object5, &str_print::name5},   {&str_print::dw_object6, &str_print::name6},
    {&str_print::dw_object7, &str_print::name7},   {&str_print::dw_object8, &str_print::name8},
    {&str_print::dw_object9, &str_print::name9},   {&str_print::dw_object10, &str_print::name10},
    {&str_print::dw_object11, &str_print::name11}, {&str_print::dw_object12, &str_print::name12},
    {&str_print::dw_object13, &str_print::name13},
};

// What a finder shows, and whose rows it shares.
struct str_query {
    String dw_object;
    DataWindow* dw = nullptr;
    bool isAll = false; // the rows of `dw` are all that the user may see: nothing else is read
};

struct str_kccx {
    String gys_code;
    String ck_code;
    String sp_code;
    int history = 0; // 1 to 6
};

// Which field a help pop-up serves, and where that stands on the screen; with a null the pop-up opens in the
// middle of the screen.
struct st_position_for_help_window {
    Long posx = Null;       // left edge
    Long hight_posy = Null; // top edge
    Long lower_posy = Null; // bottom edge
    int normal_width = 0;
    String ms;
    String fie_name;
    long row = 0;
    datawin_base* dw = nullptr;
    Window* win = nullptr;
    DataWindow* dw_sp = nullptr;
    String xgdj_code;
};

// What the receipt and payment dialogs are opened with.
struct st_fk {
    String khmc;
    String yw_code;
    Decimal zje;
    String cp;
    String zt;
    DateTime zd_date;
    String khcode;
    Long item; // of the books, when the rest of one is paid
};

// One value of a window's store of named values.
struct st_elem_value {
    char valuetype = 0; // S str, N num, D dat
    String str;
    Decimal num;
    DateTime dat;
};
struct st_elem_var : st_elem_value {
    String var_name;
};

// The panes of the frame's status bar.
struct st_microhelp_status {
    String text_1, text_2, text_3, text_4, text_5, text_6;
    long width_1 = 0, width_2 = 0, width_3 = 0, width_4 = 0, width_5 = 0, width_6 = 0;
    short color_1 = 0, color_2 = 0, color_3 = 0, color_4 = 0, color_5 = 0, color_6 = 0;
};
struct MicrohelpPane {
    String st_microhelp_status::*text;
    long st_microhelp_status::*width;
    short st_microhelp_status::*color;
};
inline constexpr MicrohelpPane microhelpPanes[] = {
    {&st_microhelp_status::text_1, &st_microhelp_status::width_1, &st_microhelp_status::color_1},
    {&st_microhelp_status::text_2, &st_microhelp_status::width_2, &st_microhelp_status::color_2},
    {&st_microhelp_status::text_3, &st_microhelp_status::width_3, &st_microhelp_status::color_3},
    {&st_microhelp_status::text_4, &st_microhelp_status::width_4, &st_microhelp_status::color_4},
    {&st_microhelp_status::text_5, &st_microhelp_status::width_5, &st_microhelp_status::color_5},
    {&st_microhelp_status::text_6, &st_microhelp_status::width_6, &st_microhelp_status::color_6},
};

struct st_message {
    String gs_message;
    String gs_type;
    Date gs_date1;
    Date gs_date2;
};

// Properties of a column's edit style, as texts.
struct st_edit_compute {
    String edit_type, alignment, format;
};
struct st_edit_dddw {
    String edit_type, alignment, format, allowedit, autohscroll, dddw_case, hscrollbar, line, percentwidth, showlist,
        useasborder, vscrollbar;
};
struct st_edit_edit {
    String edit_type, alignment, format, autohscroll, autoselect, autovscroll, edit_case, focusrectangle, edit_format,
        hscrollbar, password, vscrollbar;
};
struct st_edit_mask {
    String edit_type, alignment, format, mask, focusrectangle, autoskip;
};

// A report that is put together from several sources.
struct st_report_datasource {
    int id_datasource = 0;
    String name;
    int ptype = 0;
    DataStore* dt = nullptr;
};
struct st_report_internal {
    int id_page = 0;
    DataStore* dt = nullptr;
    int id_datasource = 0;
};
struct st_report_nested_rep {
    String name;
    int id_page = 0;
    int id_datasource = 0;
    bool autosize = false;
    long first_row = 0;
    long last_row = 0;
    long last_first_row = 0;
    int group_count = 0;
    int detail_height = 0;
    int array_index = 0;
    long begin_row = 0;
    long end_row = 0;
};
