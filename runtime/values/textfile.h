#pragma once

#include <QString>

// All of a UTF-8 file. Throws Fault that names the file when it can't be read.
QString readTextFile(const QString& path);
