#pragma once

#include "runtime/values/values.h"

// Who works here, and for whom. The host sets them at login.
extern String gs_operid;                // stands in document numbers
extern String gs_opername;              // stands in documents
extern String g_ry_code;                // login code, for rights
bool flagsReceipts(const String& user); // by the letter that his code begins with; he sees no others
extern String gs_organ;
extern Date g_dqrq;     // working date, may be null
extern bool pjjj_right; // may see purchase prices
extern int use_pycode;  // 1: search by pinyin in receipt lines
extern int gi_rowcount; // lines to print, set by the caller of a print window

// The enterprise, from its record and app.ini.
extern String gs_zgs;
extern String gs_gs;
extern String gs_sh;
extern String gs_my;
extern String is_报表标题;

class Window;
extern Window* w_main; // the frame

// The first screen, in layout units.
struct u_engine {
    int screenwidth() const;
    int screenheight() const;
};
extern const u_engine engine;
