#pragma once

#include "runtime/view/datawindow.h"

// Copies rows from one DataWindow into another, column by column of equal name. With `a_bcreatenewrows` rows
// are appended to the target first, and one more than needed unless it was empty. Answers the number of source
// rows, null when an end of the block is null. A row that doesn't exist is a Fault.
Long uf_transfer_rows(const DataStore& a_dwprimary, Long a_lprimarystart, Long a_lprimaryend, DataWindow& a_dwsecondary,
                      long a_lsecondarystart, Boolean a_bcreatenewrows);

long findRow(const DataStore& dw, const QString& column, const String& text); // the first with this text, 0: none

// SetItem of a value that differs; any other would count as a change, too.
void put(DataStore& dw, long row, const QString& column, const Any& value);
// The same where it is only shown: nothing waits to be saved for it.
void showOnly(DataStore& dw, long row, const QString& column, const Any& value);

// Texts that were entered lose the blanks around them: others find the records by them.
void trimNames(DataStore& dw);

bool gf_exist_column(const DataStore& dw_parm, const String& col_name);
