#pragma once

#include "runtime/view/datawindow.h"

#include <functional>

// For lists whose records are changed on cards.

// Reads the list anew, with the record of this code current. It may stand elsewhere by now, or be gone.
void readAnew(DataWindow& list, const QString& column, const String& code);

// Runs what may add records to a table that numbers them, and answers the newest one's code; null: none was added.
String addedBy(const std::function<void()>& steps, const QString& table, const QString& column, const QString& number);
