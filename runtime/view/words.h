#pragma once

#include <QFont>
#include <QRectF>
#include <QString>

class QPainter;
class QTextLayout;

// A text in its place: on one line, condensed or cut where it is too wide, or wrapped over several.
struct Words {
    // What becomes of a line that is too wide. Each does what those before it do, too.
    enum Tight { Cuts, TakesMargins, Condenses, Shrinks };

    static constexpr int padding = 6; // between a field's edge and its text

    QString text;
    QFont font;
    QRectF place;
    Qt::Alignment align = Qt::AlignLeft;
    double room = padding; // left and right of a line
    double leastRoom = 1;  // … that is too wide
    Tight tight = TakesMargins;
    bool isWrapped = false;
    bool inMiddle = false; // the wrapped lines, where they leave room below

    void paint(QPainter& painter) const;
    bool areCut() const;   // something can't be read
    double height() const; // that the wrapped text needs

private:
    struct Line {
        QString text;
        double x, across, down; // place and scale
    };
    Line line() const;

    // Of a wrapped text. Measuring and painting share its lines.
    QRectF inside() const;
    double breakLines(QTextLayout& lines) const;
    int readableLines(const QTextLayout& lines) const; // that the place has room for
    void paintWrapped(QPainter& painter) const;
};
