/*
 * Holds the program-wide variables with the values they have until somebody sets them, and
 * measures the primary screen.
 */
#include "common/globals.h"

#include "runtime/window/units.h"

#include <QGuiApplication>
#include <QScreen>

String gs_operid;
String gs_opername;
String g_ry_code;
String gs_organ;
Date g_dqrq = Null;
bool pjjj_right = false;
int use_pycode = 1;
int gi_rowcount = 0;

String gs_zgs;
String gs_gs;
String gs_sh;
String gs_my;
String is_报表标题;

Window* w_main = nullptr;

const u_engine engine;
// Measured anew on each call, so the application object must exist by then.
int u_engine::screenwidth() const { return Units::x(qApp->primaryScreen()->size().width()); }
int u_engine::screenheight() const { return Units::y(qApp->primaryScreen()->size().height()); }

bool flagsReceipts(const String& user) { return user.text().startsWith('A', Qt::CaseInsensitive); }
