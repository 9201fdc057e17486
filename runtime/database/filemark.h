#pragma once

#include <QLockFile>
#include <QTimer>

bool syncFolder(const QString& folder); // false: some shares can't, and each commit would seem to fail there

// Stands beside a database file while a program has it open. On a share, the database's own locks may not reach other
// computers, and two would destroy the file. The mark is for all programs of one computer: when that ends which has
// made it, another makes it anew. Where it can't be read or made, it keeps nobody out.
class FileMark {
public:
    explicit FileMark(const QString& path);
    ~FileMark();
    void claim(); // throws DatabaseError while another computer has the file

private:
    QString otherComputer() const; // "" when it is this one
    void refuseOther() const;

    QLockFile lock;
    QTimer succession; // to the program that has made the mark
};
