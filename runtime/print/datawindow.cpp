/*
 * Connects the control with printers and files. Saving turns the rows into bytes with Exchange or
 * hands a PDF to Printing; importing reads a file and lets Exchange fill the rows. Problems come
 * back as a text or a Fault and end in one message box and the result -1.
 */
#include "runtime/view/datawindow.h"

#include "runtime/print/exchange.h"
#include "runtime/print/printing.h"
#include "runtime/window/filedialog.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

#include <QFile>

// What the control writes and reads outside the database.

long DataWindow::Print() { return Printing::print(*this); }

long DataWindow::PrintSetup() {
    OpenWithParm("w_printsetup", this, window());
    // The window leaves its answer in Message, so this must be read before anything else opens a
    // window with a parameter. Anything but 1 counts as cancelled.
    return Message.DoubleParm.toLong().toInt() == 1 ? 1 : -1;
}

long DataWindow::SaveAs() {
    String path = Printing::nameOf(*this), name;
    if (GetFileSaveName("另存为", path, name, "csv",
                        "表格 (*.csv),*.csv,文本 (*.txt),*.txt,网页 (*.html),*.html,PDF (*.pdf),*.pdf") != 1)
        return -1;
    const auto suffix = path.text().section('.', -1).toLower();
    // The ending chooses the format: "txt" becomes "text" and "htm" becomes "html", the names that
    // the other SaveAs knows.
    return SaveAs(path, suffix == "txt" ? "text" : suffix == "htm" ? "html" : suffix, true);
}

long DataWindow::SaveAs(const String& file, const QString& format, bool headings) {
    if (!definition())
        return -1;
    if (format == "pdf")
        return Printing::print(*this, {.file = file.text()});
    QString problem;
    if (format == "csv" || format == "text")
        problem = Exchange::write(file.text(), Exchange::table(*this, format == "csv" ? ',' : '\t', headings));
    else if (format == "html")
        problem = Exchange::write(file.text(), Exchange::htmlPage(*this, dataObject()));
    else
        problem = QStringLiteral("未知的文件格式“%1”").arg(format);
    if (problem.isEmpty())
        return 1;
    MessageBox("另存为", "文件没有保存：\r\n" + file.text() + "\r\n" + problem, Icon::StopSign);
    return -1;
}

long DataWindow::ImportFile(const String& file) {
    String path = file, name;
    // Asks for a file only when none is given; cancelling ends without a message.
    if (path.isEmpty() && GetFileOpenName("导入", path, name, "csv", "表格和文本 (*.csv *.txt),*.csv,*.txt") != 1)
        return -1;
    QFile source(path.text());
    QString problem;
    // The faults that read() throws itself come before its first inserted row, so the message
    // below holds.
    try {
        if (source.open(QIODevice::ReadOnly))
            return Exchange::read(*this, source.readAll());
        problem = source.errorString();
    } catch (const Fault& fault) {
        problem = fault.text();
    }
    MessageBox("导入", "没有导入任何数据：\r\n" + problem, Icon::StopSign);
    return -1;
}

QString DataWindow::htmlTable() const { return Exchange::htmlTable(*this); }
