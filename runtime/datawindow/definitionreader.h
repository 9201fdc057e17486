#pragma once

#include "runtime/database/yamlnode.h"
#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/sources.h"

// Makes an object of its file; datawindows/README.md describes the format. This class reads what the rows
// are, LayoutReader how they look.
class DefinitionReader {
public:
    DefinitionReader(const QString& yaml, const QString& name);

    Definition read();

private:
    void readKind();
    void readTables();
    void readColumns();
    void readSource(const YamlNode& node, Definition::Column& column, const QString& selected);
    void readType(const YamlNode& node, Definition::Column& column);
    void readInitial(const YamlNode& node, Definition::Column& column);
    void readArguments();
    void readSelect();
    void readWriting();
    void readRows();

    YamlNode root;
    Definition definition;
    Sources sources;
    std::vector<QString> selected; // for each column what a generated SELECT says
};
