/*
 * Loads a whole file at once and decodes it, or throws with the reason.
 */
#include "runtime/values/textfile.h"

#include "runtime/values/fault.h"

#include <QFile>

QString readTextFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw Fault(path + ": " + file.errorString());
    return QString::fromUtf8(file.readAll());
}
