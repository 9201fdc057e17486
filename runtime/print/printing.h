#pragma once

#include "runtime/view/datawindow.h"

// Paper, or a PDF file where there is no printer.
namespace Printing {
struct Job {
    int from = 1;
    int to = 0; // 0: the last page
    int copies = 1;
    QString file; // a PDF file in place of the printer; none: the user is told where it is
};
// 1, or -1 when nothing could be printed or there are no such pages; the user has been told then.
long print(DataWindow& control, const Job& job = {});

// What its file or print job is called: its title, and its number when it was retrieved by one.
QString nameOf(const DataWindow& control);

QStringList printers();
// The one that is printed to, "" for PDF files in the user's documents: the system's default until the user
// chooses another.
QString printer();
void setPrinter(const QString& name);
} // namespace Printing
