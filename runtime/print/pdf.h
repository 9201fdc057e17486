#pragma once

#include "runtime/print/pages.h"

class QPagedPaintDevice;

// Writes pages into a PDF file whose Chinese text can be searched and copied. "" or why it failed; then an
// older file of that name is as it was.
QString writePdf(const Pages& pages, const std::vector<int>& wanted, const QString& path, const QString& title);

// Draws the pages one by one; false when the device failed.
bool drawPages(const Pages& pages, const std::vector<int>& wanted, QPagedPaintDevice& device);
