#pragma once

#include <QStringList>

// Draws the windows of the system into a folder, as they look in the sample business. Answers what went wrong.
QStringList drawGallery(const QString& folder, const QStringList& windows);
