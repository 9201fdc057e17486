#pragma once

#include "runtime/values/values.h"

// Who the business is, for letterheads and titles. Print layouts call these by name, and each call reads the
// enterprise record afresh.
void gf_ini(); // once after connecting: gs_zgs, gs_gs, and gs_sh, gs_my from app.ini

String gf_zgs(); // head company, also into gs_zgs
String gf_gs();  // company, also into the report title
String gf_dh();  // line with telephone and fax; "" without a telephone
String gf_dz();  // line with the address; "" without one
String gf_czr(); // id of the operator
String gf_sh();  // abbreviation of the province
