/*
 * Finds a picture by the last part of its path and keeps it for the next call. The picture folders
 * are listed once, at the first call, so files added later are not noticed.
 */
#include "runtime/look/pictures.h"

#include <QCoreApplication>
#include <QDir>
#include <QHash>

QPixmap Pictures::find(const QString& path, int size) {
    static const auto files = [] {
        QHash<QString, QString> found; // name in small letters, with and without its ending
        for (const auto& folder : {QStringLiteral(":/pictures"), QCoreApplication::applicationDirPath() + "/pictures"})
            for (const auto& file : QDir(folder).entryInfoList(QDir::Files)) {
                // A later insert replaces an earlier one: the folder beside the application wins
                // over the built-in pictures.
                found.insert(file.fileName().toLower(), file.filePath());
                found.insert(file.completeBaseName().toLower(), file.filePath());
            }
        return found;
    }();
    static QHash<QString, QPixmap> loaded;

    auto name = path.toLower().replace('\\', '/');
    name = name.mid(name.lastIndexOf('/') + 1).trimmed();
    if (name.endsWith('!')) // a stock picture
        name.chop(1);
    // The size belongs to the key because drawn pictures depend on it. Null results are kept, too,
    // so a missing name is searched once per size.
    const QString key = name + ' ' + QString::number(size);
    const auto known = loaded.constFind(key);
    if (known != loaded.cend())
        return *known;
    auto file = files.value(name);
    if (file.isEmpty())
        file = files.value(name.section('.', 0, -2));
    QPixmap picture = file.isEmpty() ? QPixmap() : QPixmap(file);
    if (picture.isNull() && draw)
        picture = draw(name.section('.', 0, 0), size);
    return *loaded.insert(key, picture);
}
