#pragma once

#include "runtime/datawindow/fieldreader.h"

// Reads how an object looks; its columns must be known. Tables and forms place their fields differently.
class LayoutReader : protected FieldReader {
public:
    static void read(const YamlNode& root, Definition& definition);
    virtual ~LayoutReader() = default;

protected:
    using FieldReader::FieldReader;

    virtual void placeFields() = 0;

    // Lines of cells, as forms and the surroundings of printed tables have them
    FormLines readLines(const YamlNode& node, bool onPaper);
    LayoutObject title(int top, int width);
    void add(LayoutObject object, Band band, int group = 0);
    int lowerEdge(Band band, int group = 0) const;

    // Places of a panel that raise an event when they are clicked, by object name
    struct Press {
        QString caption, picture;
    };
    std::map<QString, Press> presses;
    static constexpr int pressMargin = 37, pictureWidth = 91, pictureGap = 18; // 8, 20 and 4 pixels

    // Printable width of an A4 sheet in units, upright and across.
    static constexpr int uprightWidth = 3282, acrossWidth = 4786;
    static constexpr int titleHeight = 104;

private:
    void readAll();
    FormCell readCell(const YamlNode& node, bool onPaper);
    FormCell readInlineCell(const YamlNode& node);
    LayoutObject readValue(const YamlNode& node);
    void readObjects();
    LayoutObject readObject(const YamlNode& node);
    void readPaper();
    void readBand(const YamlNode& node, BandLayout& band, int contents);
    void readBands();
    void setTabs();
    QString freeName(const QString& wanted); // with a number behind it when it is taken

    QStringList given;
};
