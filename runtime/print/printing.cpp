/*
 * Turns a DataWindow into print jobs, or into one PDF file when a file is named or no printer is
 * set. Printing::print lays out the pages, lets the control's printpage event leave some out, and
 * sorts the rest into jobs that go to printOn or writePdf. Both answer with an empty string or the
 * problem, which the user is then shown. The printer choice is shared by the whole program.
 */
#include "runtime/print/printing.h"

#include "runtime/print/pdf.h"
#include "runtime/values/clock.h"
#include "runtime/window/hooks.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

#include <QDir>
#include <QLibrary>
#include <QPrinter>
#include <QPrinterInfo>
#include <QRegularExpression>
#include <QStandardPaths>

namespace {

// No value: the system's default printer. An empty string is a choice as well and means PDF files.
std::optional<QString> chosenPrinter;

QString freeFile(const QString& title) {
    const auto folder =
        Hooks::printFolder ? Hooks::printFolder() : QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    QDir().mkpath(folder);
    const auto begin =
        folder + '/' + title.left(80).trimmed() + ' ' + Clock::workstation().toString("yyyy-MM-dd hhmmss");
    auto path = begin + ".pdf";
    // Names that are taken get a number from 2 on: "x.pdf", then "x (2).pdf".
    for (int n = 2; QFile::exists(path); ++n)
        path = begin + QString(" (%1).pdf").arg(n);
    return path;
}

// Qt doesn't say what the print service has answered. The service's library is there, since Qt uses it.
bool isLatestJobRefused() {
    constexpr int lastSuccess = 0xFF;
    const auto answer = reinterpret_cast<int (*)()>(QLibrary("cups", 2).resolve("cupsLastError"));
    // Where the function can't be found, the job counts as accepted.
    return answer && answer() > lastSuccess;
}

QString printOn(const QString& name, const Pages& pages, const std::vector<int>& wanted, const QString& title) {
    QPrinter printer(QPrinter::HighResolution);
    printer.setPrinterName(name);
    if (printer.printerName() != name) // Qt would take another one
        return QStringLiteral("找不到打印机“%1”").arg(name);
    printer.setDocName(title);
    // Puts the origin at the corner of the paper instead of the corner of the printable area.
    printer.setFullPage(true);
    // One by one: where the driver has edges and no free sizes, Qt refuses a whole layout without margins.
    const auto sheet = pages.pageLayout();
    printer.setPageSize(sheet.pageSize());
    printer.setPageOrientation(sheet.orientation());
    if (!drawPages(pages, wanted, printer))
        return QStringLiteral("打印机“%1”没有响应").arg(name);
    // Asked after drawPages has ended the painter, since that completes the job.
    return isLatestJobRefused() ? QStringLiteral("打印机“%1”没有接受").arg(name) : QString();
}

} // namespace

// The first heading found wins: t_title, then t_1 of a print definition, then the window's title.
// If that is blank, the data object's name stands in. With the title "A/B" and the single argument
// "17" the result is "A B 17", as characters that file names can't hold become spaces.
QString Printing::nameOf(const DataWindow& control) {
    const auto* heading = control.layout().find("t_title");
    if (const auto* paper = control.definition(); !heading && paper && paper->kind == Definition::Print)
        heading = paper->layout.find("t_1"); // which says the company by now
    QString name = heading ? heading->text.value : control.window() ? control.window()->Title() : QString();
    if (name.trimmed().isEmpty())
        name = control.dataObject();
    const auto& arguments = control.arguments();
    if (arguments.size() == 1 && arguments[0].type() == Any::StringType && arguments[0].toString() != "%")
        name += ' ' + arguments[0].toString().text();
    static const QRegularExpression forbidden(R"([\\/:*?"<>|\x00-\x1f])");
    return name.replace(forbidden, " ").simplified();
}

QStringList Printing::printers() { return QPrinterInfo::availablePrinterNames(); }

QString Printing::printer() {
    // With a print folder set, everything without a file name of its own goes there as PDF.
    if (Hooks::printFolder)
        return {};
    return chosenPrinter ? *chosenPrinter : QPrinterInfo::defaultPrinterName();
}

void Printing::setPrinter(const QString& name) { chosenPrinter = name; }

long Printing::print(DataWindow& control, const Job& job) {
    control.changeLayout().fillWidth(0); // of the screen
    const Pages pages(control);
    // A `to` beyond the end is cut: 3 to 9 of 5 pages prints 3 to 5. A `from` beyond it is refused
    // below.
    const int last = job.to > 0 ? std::min(job.to, pages.count()) : pages.count();
    if (last < 1)
        return -1;
    if (job.from > last) {
        MessageBox("打印", QStringLiteral("没有这些页，共 %1 页。").arg(pages.count()));
        return -1;
    }
    const bool onPaper = job.file.isEmpty() && !printer().isEmpty();
    // Two copies of pages 1 and 2 become two jobs {1, 2} on paper, but a single {1, 2, 1, 2} for a
    // PDF file, which would otherwise be overwritten by its second copy.
    std::vector<std::vector<int>> jobs(1);
    for (int copy = 1; copy <= std::max(1, job.copies); ++copy) {
        if (onPaper && !jobs.back().empty()) // together they could share a sheet that is printed on both sides
            jobs.emplace_back();
        for (int page = std::max(1, job.from); page <= last; ++page)
            if (control.printpage(page, copy) != 1)
                jobs.back().push_back(page);
    }
    // A new job is begun only after one with pages, so just the last can be empty.
    if (jobs.back().empty())
        jobs.pop_back();
    // Leaving out every page is the script's decision and no failure.
    if (jobs.empty())
        return 1;

    const auto title = nameOf(control);
    const QString file = onPaper ? QString() : job.file.isEmpty() ? freeFile(title) : job.file;
    for (const auto& wanted : jobs) {
        const auto problem = onPaper ? printOn(printer(), pages, wanted, title) : writePdf(pages, wanted, file, title);
        if (!problem.isEmpty()) {
            MessageBox("打印", "没有打印成功：" + problem, Icon::StopSign);
            // The remaining copies are dropped; those before it have already gone out.
            return -1;
        }
        if (Hooks::pagePrinted)
            for (const int page : wanted)
                Hooks::pagePrinted(pages.text(page));
    }
    if (!onPaper && job.file.isEmpty())
        MessageBox("打印", "已存为 PDF 文件：\n" + file);
    return 1;
}
