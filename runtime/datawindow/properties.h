#pragma once

#include "runtime/datawindow/datastore.h"

// Describe and Modify over the layout of a store.
namespace Properties {
QString describe(const DataStore& store, const QString& names);
// "" on success; otherwise what is wrong, and nothing of the text is applied.
QString modify(DataStore& store, const QString& changes);
} // namespace Properties
