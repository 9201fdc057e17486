#include "runtime/database/filemark.h"

#include "runtime/database/connection.h"

#include <QFileInfo>
#include <fcntl.h>
#include <unistd.h>

bool syncFolder(const QString& folder) {
    const int handle = open(QFile::encodeName(folder).constData(), O_RDONLY);
    const bool isSynced = fsync(handle) == 0;
    close(handle);
    return isSynced;
}

FileMark::FileMark(const QString& path) : lock(path + ".lock") {
    lock.setStaleLockTime(0); // however long somebody works
    claim();
    if (lock.error() != QLockFile::LockFailedError)
        return;
    QObject::connect(&succession, &QTimer::timeout, &succession, [this] {
        if (otherComputer().isEmpty() && lock.tryLock(0))
            succession.stop();
    });
    succession.start(1000);
}

// A stick may be pulled out at once, and its mark must not go along.
FileMark::~FileMark() {
    if (!lock.isLocked())
        return;
    lock.unlock();
    syncFolder(QFileInfo(lock.fileName()).path());
}

void FileMark::claim() {
    if (lock.isLocked())
        return;
    refuseOther();
    if (!lock.tryLock(0))
        refuseOther(); // it may have been quicker
}

void FileMark::refuseOther() const {
    if (const QString owner = otherComputer(); !owner.isEmpty())
        throw DatabaseError("另一台电脑“" + owner +
                            "”正在使用这个数据库文件。同时只能有一台使用它，请先在那里退出程序。\n"
                            "如果那里早已没有程序在使用它，请删除这个文件：\n" +
                            lock.fileName());
}

// A computer started anew knows itself by its number, but so does one whose disk is a copy: then the names differ.
QString FileMark::otherComputer() const {
    QFile file(lock.fileName());
    QString owner;
    if (!file.open(QFile::ReadOnly) || !lock.getLockInfo(nullptr, &owner, nullptr))
        return {};
    const QByteArray written = file.readAll();
    const bool isThis = written.contains(QSysInfo::bootUniqueId()) ||
                        (written.contains(QSysInfo::machineUniqueId()) && owner == QSysInfo::machineHostName());
    return isThis ? QString() : owner;
}
