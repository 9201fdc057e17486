/*
 * Finds DataWindow objects by name and keeps each one loaded. Definition::find looks among the
 * known definitions first and only then for a YAML file in the resources, which load hands to a
 * DefinitionReader. Reading one object may call find for others, so find is recursive and guards
 * itself against circles. DefinitionScope gives expressions the names of a definition, in small
 * letters.
 */
#include "runtime/datawindow/definition.h"

#include "runtime/datawindow/definitionreader.h"
#include "runtime/values/textfile.h"

#include <QDirIterator>
#include <QFileInfo>
#include <QScopeGuard>

namespace {

// File of each object, by its name in small letters.
QHash<QString, QString> filesOfLibraries() {
    // Folders don't count: of two files with the same name in different folders, the one found
    // later replaces the other.
    QHash<QString, QString> files;
    QDirIterator found(":/datawindows", {"*.yaml"}, QDir::Files, QDirIterator::Subdirectories);
    while (found.hasNext()) {
        const QString path = found.next();
        files.insert(found.fileInfo().completeBaseName().toLower(), path);
    }
    return files;
}

// Created at the first call, so it is there however early add or find is called.
QHash<QString, std::shared_ptr<const Definition>>& known() {
    static QHash<QString, std::shared_ptr<const Definition>> definitions;
    return definitions;
}

} // namespace

int Definition::column(const QString& name) const {
    for (size_t i = 0; i < columns.size(); ++i) {
        if (columns[i].name.compare(name, Qt::CaseInsensitive) == 0)
            return int(i) + 1;
    }
    return 0;
}

std::vector<int> Definition::key() const {
    std::vector<int> key;
    for (size_t i = 0; i < columns.size(); ++i)
        if (columns[i].key)
            key.push_back(int(i) + 1);
    // For columns a, b, c with only c marked this gives {3}, with none marked {1}, and without
    // columns an empty list.
    return key.empty() && !columns.empty() ? std::vector<int>{1} : key;
}

QStringList Definition::columnNames() const {
    QStringList names;
    for (const Column& column : columns)
        names << column.name;
    return names;
}

std::shared_ptr<const Definition> Definition::find(const QString& name) {
    static const QHash<QString, QString> files = filesOfLibraries();
    const QString key = name.trimmed().toLower();
    // Comes before the files, so a definition given to add hides a library's file of the same
    // name.
    if (const auto loaded = known().constFind(key); loaded != known().constEnd())
        return *loaded;
    const auto path = files.constFind(key);
    if (path == files.constEnd())
        return nullptr;
    // If a names b and b names a, the second find of a comes while a is still being read and would
    // never end; it throws instead, listing a, b.
    static QStringList opening; // each one because the former drops it down
    if (opening.contains(key))
        throw Fault(name + " drops down itself: " + opening.join(", "));
    opening << key;
    // Takes the name off again even when load throws; otherwise the next find of it would be
    // mistaken for a circle.
    const auto opened = qScopeGuard([] { opening.removeLast(); });
    auto definition = load(readTextFile(*path), QFileInfo(*path).completeBaseName());
    // Reached only after a successful load, so a faulty file is read again, and fails again, at
    // the next find.
    known().insert(key, definition);
    return definition;
}

std::shared_ptr<const Definition> Definition::load(const QString& yaml, const QString& name) {
    return std::make_shared<const Definition>(DefinitionReader(yaml, name).read());
}

void Definition::add(std::shared_ptr<const Definition> definition) {
    // Replaces an earlier entry of that name; stores that already hold the former definition keep
    // it through their shared pointer.
    known().insert(definition->name.toLower(), definition);
}

QStringList Definition::all() {
    QStringList names;
    for (const QString& path : filesOfLibraries())
        names << QFileInfo(path).completeBaseName();
    names.sort();
    return names;
}

// The order decides who wins a shared name: a column before a computed field, and both before an
// argument. Only columns carry a number from 1; the others have 0.
DefinitionScope::DefinitionScope(const Definition& definition, bool globalFunctions)
    : globalFunctions(globalFunctions) {
    for (size_t i = 0; i < definition.columns.size(); ++i) {
        const Definition::Column& column = definition.columns[i];
        add(column.name, {int(i) + 1, column.valueType(), column.noCase});
    }
    for (const LayoutObject& object : definition.layout.objects) {
        if (object.kind == LayoutObject::Compute)
            add(object.name, {0, object.text.expression.type(), false});
    }
    for (const Definition::Argument& argument : definition.arguments)
        add(argument.name, {0, argument.type, false, true});
}

const ExpressionScope::Name* DefinitionScope::find(const QString& name) const {
    const auto found = names.constFind(name.toLower());
    return found == names.constEnd() ? nullptr : &*found;
}

void DefinitionScope::add(const QString& name, const Name& what) {
    if (!name.isEmpty() && !names.contains(name.toLower()))
        names.insert(name.toLower(), what);
}

Any::Type Definition::Column::valueType() const {
    switch (type) {
    case Schema::Integer:
        return Any::LongType;
    case Schema::Amount:
        return Any::DecimalType;
    case Schema::Date:
        return Any::DateType;
    case Schema::DateTime:
        return Any::DateTimeType;
    case Schema::Text:
    // A blob is treated as a string, like text.
    case Schema::Blob:
        break;
    }
    return Any::StringType;
}
