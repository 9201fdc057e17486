#pragma once

#include <QByteArray>
#include <QString>

// GBK at the edges: files, widths in bytes, byte order of texts.
namespace Gbk {
QByteArray encode(const QString& text); // a character outside GBK becomes '?'
QString decode(const QByteArray& bytes);
int length(QStringView text);                // bytes; a character outside GBK counts as two
QString cut(const QString& text, int bytes); // the longest beginning that fits
int compare(QStringView a, QStringView b);   // by bytes: < 0, 0, > 0; characters outside GBK come last
uint rank(QChar character);                  // its bytes as a number; 0x10000 and above outside GBK
} // namespace Gbk
