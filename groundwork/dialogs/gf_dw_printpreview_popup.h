#pragma once

class DataWindow;

// Shows the rows of `dw` as they will be printed, in a window of their own.
void gf_dw_printpreview_popup(DataWindow& dw);
