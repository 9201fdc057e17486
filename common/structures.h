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
    // Alternative layouts and their captions, by number from 0: dw_object1 is alternatives[0].
    struct Alternative {
        String dw_object;
        String name;
    };
    Alternative alternatives[13];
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
    String text[6];
    long width[6] = {};
    short color[6] = {};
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
    long group_count = 0;
    int detail_height = 0;
    int array_index = 0;
    long begin_row = 0;
    long end_row = 0;
};
