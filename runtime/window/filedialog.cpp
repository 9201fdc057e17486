/*
 * Asks for a file to open or to save, both by way of `ask`, where a hook may answer in place of
 * the dialog. An empty answer counts as cancelled and returns before `path` and `name` are
 * written.
 */
#include "runtime/window/filedialog.h"

#include "runtime/window/hooks.h"
#include "runtime/window/script.h"

#include <QApplication>
#include <QFileDialog>
#include <QStandardPaths>

namespace {

// "Texts,*.txt,*.csv,All,*.*" as the dialog wants it: "Texts (*.txt *.csv);;All (*)".
QString filters(const QString& list) {
    QStringList kinds;
    for (const auto& part : list.split(',', Qt::SkipEmptyParts)) {
        // A part without a leading asterisk begins a new kind, cut at its bracket: "HTML Files
        // (*.htm)" becomes "HTML Files ()". Patterns then go in before the closing bracket, and
        // those ahead of the first name are dropped.
        if (!part.trimmed().startsWith('*'))
            kinds << part.section('(', 0, 0).trimmed() + " ()";
        else if (!kinds.isEmpty())
            kinds.last().insert(kinds.last().size() - 1, (kinds.last().endsWith("()") ? "" : " ") +
                                                             (part.trimmed() == "*.*" ? "*" : part.trimmed()));
    }
    return kinds.join(";;");
}

long ask(bool saving, const String& title, String& path, String& name, const String& extension, const String& filter) {
    QString chosen;
    const auto suffix = extension.text().section(';', 0, 0);
    Script::aboutToWait(title.text());
    if (Hooks::fileDialog)
        chosen = Hooks::fileDialog(title.text());
    else {
        // Shared by opening and saving while the program runs: the next dialog starts where the
        // last one was left, even if that was cancelled.
        static QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        QFileDialog dialog(QApplication::activeWindow(), title.text(), folder);
        dialog.setOption(QFileDialog::DontUseNativeDialog); // it speaks the desktop's language
        dialog.setAcceptMode(saving ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
        dialog.setFileMode(saving ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
        dialog.setNameFilters(filters(filter.text()).split(";;", Qt::SkipEmptyParts));
        dialog.setDefaultSuffix(suffix);
        dialog.selectFile(path.text());
        if (saving)
            QObject::connect(&dialog, &QFileDialog::filterSelected, &dialog, [&dialog](const QString& kind) {
                // The first pattern's extension: "Texts (*.txt *.csv)" gives "txt", and "All (*)"
                // gives none.
                dialog.setDefaultSuffix(kind.section("*.", 1, 1).section(' ', 0, 0).section(')', 0, 0));
            });
        Script::Loop loop;
        if (dialog.exec() == QDialog::Accepted)
            chosen = dialog.selectedFiles().value(0);
        folder = dialog.directory().path();
    }
    if (chosen.isEmpty())
        return 0;
    // Completes also what a hook answers or what the dialog left bare: with "txt", "report"
    // becomes "report.txt", while "report.csv" stays.
    if (saving && !suffix.isEmpty() && QFileInfo(chosen).suffix().isEmpty())
        chosen += '.' + suffix;
    path = chosen;
    name = QFileInfo(chosen).fileName();
    return 1;
}

} // namespace

long GetFileSaveName(const String& title, String& path, String& name, const String& extension, const String& filter) {
    return ask(true, title, path, name, extension, filter);
}

long GetFileOpenName(const String& title, String& path, String& name, const String& extension, const String& filter) {
    return ask(false, title, path, name, extension, filter);
}
