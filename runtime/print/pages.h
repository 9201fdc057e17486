#pragma once

#include "runtime/view/painter.h"

#include <QPageLayout>
#include <memory>

// A DataWindow laid out on pages: headings and footers on each, groups, nested reports. The preview, the
// printer and the PDF file all draw these pages.
class Pages {
public:
    explicit Pages(const DataStore& store);
    ~Pages();

    int count() const;
    QSizeF size() const;                           // of a sheet, in pixels at 96 dpi
    QPageLayout pageLayout() const;                // the same for printers
    void paint(QPainter& painter, int page) const; // from 1
    QString text(int page) const;                  // the texts on it, line by line
    std::pair<long, long> rows(int page) const;
    int pageOfRow(long row) const;

private:
    struct Book;
    std::unique_ptr<Book> book;
};
