#pragma once

#include <QByteArray>
#include <QString>

// GBK at the edges: files, widths in bytes, byte order of texts.
namespace Gbk {
QByteArray encode(const QString& text); // a character outside GBK becomes '?'
QString decode(const QByteArray& bytes);
int length(const QString& text);               // bytes; a character outside GBK counts as two
QString cut(const QString& text, int bytes);   // the longest beginning that fits
int compare(const QString& a, const QString& b); // by bytes
}
