#pragma once

class DataWindow;
class String;

// Shows the rows of `dw` as they will be printed, in a window of their own.
void gf_dw_printpreview_popup(DataWindow& dw);
// The same under the name of the business and a title, or the user is told that there are none.
void printReport(DataWindow& dw, const String& title);
