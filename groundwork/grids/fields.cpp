#include "groundwork/grids/fields.h"

#include "runtime/values/format.h"
#include "runtime/values/functions.h"

#include <QRegularExpression>
#include <algorithm>

namespace {
// Shown and stored values of a field with a list of them.
std::vector<EditStyle::Code> codesOf(DataWindow& dw, const LayoutObject& object) {
    const EditStyle& edit = object.edit;
    std::vector<EditStyle::Code> codes;
    if (edit.kind == EditStyle::Codes || edit.kind == EditStyle::Radio)
        codes = edit.codes;
    else if (edit.kind == EditStyle::CheckBox)
        codes = {{"是", edit.on}, {"否", edit.off}};
    else if (DataStore* const list = edit.kind == EditStyle::List ? dw.child(object.name) : nullptr)
        for (long row = 1; row <= list->RowCount(); ++row)
            codes.push_back({list->at(row, edit.show).toString().text(), list->at(row, edit.store).toString().text()});
    return codes;
}
} // namespace

std::vector<Field> Field::of(DataWindow& dw) {
    std::vector<const LayoutObject*> shown;
    for (const LayoutObject& object : std::as_const(dw).layout().objects)
        if (object.kind == LayoutObject::Column && object.band == Band::Detail && object.isShown())
            shown.push_back(&object);
    std::ranges::stable_sort(shown, {}, [](const LayoutObject* object) { return object->place.x(); });
    const auto ofGroups = std::as_const(dw).layout().groupColumns();
    shown.insert(shown.begin(), ofGroups.begin(), ofGroups.end());

    std::vector<Field> fields;
    for (const LayoutObject* const object : shown) {
        const Definition::Column& column = dw.definition()->columns[size_t(object->column - 1)];
        Field field{column.name, headingOf(dw, object->name), column.valueType(), {}, column.name};
        if (object->edit.kind == EditStyle::CheckBox) {
            const bool isText = field.type == Any::StringType;
            const String off = isText ? "'" + Escape(object->edit.off) + "'" : String(object->edit.off);
            field.value = "if(isnull(" + field.name + ")," + off.text() + "," + field.name + ")";
        }
        for (const auto& code : codesOf(dw, *object))
            if (!code.shown.isEmpty())
                field.choices << code.shown;
        fields.push_back(field);
    }
    return fields;
}

QString Field::headingOf(const DataStore& store, const QString& column) {
    const LayoutObject* const heading = store.layout().find(column + "_t");
    QString text = heading ? heading->text.value.simplified().remove(' ') : QString();
    while (text.endsWith(':') || text.endsWith("："))
        text.chop(1);
    return text.isEmpty() ? column : text;
}

String Field::stored(DataWindow& dw, const Field& field, const String& choice) {
    if (const LayoutObject* const object = std::as_const(dw).layout().find(field.name))
        for (const auto& code : codesOf(dw, *object))
            if (code.shown == choice.text())
                return code.stored;
    return choice;
}

String Field::partOfDate(const String& typed) {
    static const QRegularExpression written(R"(^\d{1,4}([-/.年月]\d{1,2}){0,1}[-/.年月日]?$)"), number(R"(\d+)");
    const QString text = typed.text().normalized(QString::NormalizationForm_KC).remove(' ');
    if (!written.match(text).hasMatch()) {
        const auto day = Format::parseDay(typed.text());
        return day ? String(*day) : String(Null);
    }
    QStringList parts;
    for (const auto& part : number.globalMatch(text))
        parts << part.captured().rightJustified(2, '0');
    return parts.join('-');
}
