#pragma once

#include "runtime/datawindow/layoutreader.h"

// Lines of labels and fields, also printed ones, and panels of buttons.
class FormReader : public LayoutReader {
public:
    using LayoutReader::LayoutReader;

private:
    void placeFields() override;
    bool isBar() const { return definition.kind == Definition::Panel && root["screen"]; }
    FormStyle readStyle();
    FormLines usualLines();
    void placeOthers(const QStringList& shown, int fieldHeight);
    void addPress(const LayoutObject& button, const Press& press);
};
