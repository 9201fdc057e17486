/*
 * Turns a column, a comparison and some typed words into a test for rows, and lists the columns
 * and values that can be offered for it. Field::of describes what the DataWindow shows;
 * Field::test takes such a description back and settles empty values, check boxes and negation
 * itself. The rest goes to Writer::plain, or to coded() when the column shows words in place of
 * stored codes. Writer phrases each test as SQL if `bind` is set and as a DataWindow expression
 * otherwise, so both forms have to change together.
 */
#include "groundwork/grids/fields.h"

#include "runtime/values/format.h"
#include "runtime/values/functions.h"
#include "runtime/values/width.h"

#include <QRegularExpression>
#include <QSet>
#include <algorithm>

// In the order of Comparison, whose values are the indexes into this list.
const QStringList Field::comparisons = {"包含",     "开头是", "等于",     "不等于", "大于",
                                        "大于等于", "小于",   "小于等于", "为空"};

namespace {
// Shown and stored values of a field with a list of them.
std::vector<EditStyle::Code> codesOf(DataWindow& dw, const LayoutObject& object) {
    // Edit styles without a list give no codes, which makes Field::test compare the stored value
    // directly.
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

bool matches(const QString& text, Comparison comparison, const QString& wanted) {
    if (comparison == Comparison::Contains)
        return text.contains(wanted, Qt::CaseInsensitive);
    return comparison == Comparison::Begins ? text.startsWith(wanted, Qt::CaseInsensitive)
                                            : text.trimmed().compare(wanted, Qt::CaseInsensitive) == 0;
}

// A number without its commas and the zeros that end its decimals, as values are written.
QString bare(QString number) {
    // Used only behind a decimal point, or 100 would become 1. "1,250.50" becomes "1250.5", and
    // "100.00" loses its point too and becomes "100".
    static const QRegularExpression zeros(R"((?<=\d)\.?0+$)");
    number.remove(',');
    return number.contains('.') ? number.remove(zeros) : number;
}

// Writes tests of one column, in either language.
struct Writer {
    QString column;
    Any::Type type;
    const Field::Bind& bind;

    bool isText() const { return type == Any::StringType; }
    bool isDate() const { return Any::isDate(type); }
    QString isMissing() const { return bind ? column + " is null" : "isnull(" + column + ")"; }

    // Blanks around stored words don't count, and neither does the case of letters.
    QString word() const { return bind ? "ltrim(rtrim(" + column + "))" : "upper(trim(" + column + "))"; }

    // In SQL the value goes through `bind`, whose text follows the sign with no space between. In
    // an expression text is quoted and in capitals, to match word(), while numbers and dates stand
    // without quotes.
    QString compared(const char* sign, const Any& value) const {
        const QString text = value.toString().text().trimmed();
        if (bind)
            return (isText() ? word() : column) + " " + sign + bind(isText() ? Any(String(text)) : value);
        return isText() ? word() + " " + sign + " '" + Escape(Upper(text)).text() + "'"
                        : column + " " + sign + " " + text;
    }

    // Dates and numbers are searched as text, dates in the form yyyy-mm-dd. "2024-05" with Begins
    // gives pos(string(d,'yyyy-mm-dd'),'2024-05') = 1 for a column d, or like '2024-05%' through
    // `bind`.
    QString holds(const QString& part, Comparison comparison) const {
        const bool begins = comparison == Comparison::Begins;
        if (bind) {
            const QString text = isText()   ? word()
                                 : isDate() ? "convert(varchar(10), " + column + ", 120)"
                                            : "convert(varchar(40), " + column + ")";
            return text + " like" + bind((begins ? "" : "%") + part + "%");
        }
        const QString text = isText()   ? word()
                             : isDate() ? "string(" + column + ",'yyyy-mm-dd')"
                                        : "string(" + column + ")";
        return "pos(" + text + ",'" + Escape(Upper(part)).text() + "')" + (begins ? " = 1" : " > 0");
    }

    // A day stands for all its hours.
    QString onDay(Comparison comparison, const Date& day) const {
        // Comparing with the next midnight keeps times within the day on the right side. For
        // 2024-05-01, Greater means >= 2024-05-02, NotGreater means < 2024-05-02, and Equal takes
        // everything from the first up to but not including the second.
        const Date next = RelativeDate(day, 1);
        switch (comparison) {
        case Comparison::Greater:
            return compared(">=", next);
        case Comparison::NotLess:
            return compared(">=", day);
        case Comparison::Less:
            return compared("<", day);
        case Comparison::NotGreater:
            return compared("<", next);
        default:
            return "(" + compared(">=", day) + " and " + compared("<", next) + ")";
        }
    }

    // Null: the text is no such value.
    String plain(Comparison comparison, const String& typed) const {
        const bool isPart = comparison == Comparison::Contains || comparison == Comparison::Begins;
        if (isDate() && !isPart) {
            const auto day = Format::parseDay(typed.text());
            return day ? String(onDay(comparison, *day)) : String(Null);
        }
        const String value = isDate()              ? Field::partOfDate(typed)
                             : isText() || !isPart ? typed
                                                   : String(bare(typed.text()));
        // Part of a number need not be a number itself, so only whole comparisons are checked.
        // Without this check Dec would get words that it can't represent.
        if (value.isNull() || (!isText() && !isPart && !IsNumber(value)))
            return Null;
        if (isPart)
            return holds(value.text(), comparison);
        // Unequal and Empty have no sign here and at() would throw for them; Field::test deals
        // with both before it calls plain().
        static const std::map<Comparison, const char*> signs = {{Comparison::Equal, "="},
                                                                {Comparison::Greater, ">"},
                                                                {Comparison::NotLess, ">="},
                                                                {Comparison::Less, "<"},
                                                                {Comparison::NotGreater, "<="}};
        return compared(signs.at(comparison), isText() ? Any(value) : Any(Dec(value)));
    }
};

String coded(const Writer& writer, const std::vector<EditStyle::Code>& codes, Comparison comparison,
             const String& typed) {
    // Compares with the stored code as the column's type has it: as text, or as a decimal for all
    // other types.
    const auto stored = [&](const EditStyle::Code& code) {
        return writer.compared("=", writer.isText() ? Any(String(code.stored)) : Any(Dec(code.stored)));
    };
    // With the code 1 shown as 现金, typing 现金 finds the rows that store 1. Typing 1 puts that code
    // among the others, and its rows are taken out of the direct test again, because nobody sees a
    // 1 in them.
    QStringList shown, others; // others look like the word only in the table
    for (const auto& code : codes)
        if (matches(code.shown, comparison, typed.text()))
            shown << stored(code);
        else if (matches(code.stored, comparison, typed.text()))
            others << stored(code);
    String itself = writer.plain(comparison, typed); // what no code stands for is shown as it is
    if (!itself.isNull() && !others.isEmpty())
        itself = "(" + itself + " and not (" + others.join(" or ") + "))";
    if (!itself.isNull())
        shown << itself.text();
    return shown.isEmpty() ? String(Null) : String("(" + shown.join(" or ") + ")");
}
} // namespace

std::vector<Field> Field::of(DataWindow& dw) {
    std::vector<const LayoutObject*> shown;
    for (const LayoutObject& object : std::as_const(dw).layout().objects)
        if (object.kind == LayoutObject::Column && object.band == Band::Detail && object.isShown())
            shown.push_back(&object);
    // Stable, so objects at the same x keep their order in the layout.
    std::ranges::stable_sort(shown, {}, [](const LayoutObject* object) { return object->place.x(); });
    // Group columns come first, as their values stand above the rows and not in the detail band
    // that was searched so far.
    const auto ofGroups = std::as_const(dw).layout().groupColumns();
    shown.insert(shown.begin(), ofGroups.begin(), ofGroups.end());

    std::vector<Field> fields;
    for (const LayoutObject* const object : shown)
        fields.push_back(of(dw, *object));
    return fields;
}

Field Field::of(DataWindow& dw, const LayoutObject& object) {
    Field field{object.name, headingOf(dw, object.name), object.text.expression.type(), {}, object.name};
    if (object.column > 0) { // above a group, its object has another name
        const Definition::Column& column = dw.definition()->columns[size_t(object.column - 1)];
        field.name = column.name;
        field.type = column.valueType();
    }
    // Several codes may show the same word; it is offered once, and test() finds the rows of all
    // of them.
    for (const auto& code : codesOf(dw, object))
        if (!code.shown.isEmpty() && !field.choices.contains(code.shown))
            field.choices << code.shown;
    return field;
}

QStringList Field::values(DataWindow& dw) const {
    const LayoutObject* const shown = std::as_const(dw).layout().find(object);
    if (!shown || shown->edit.kind == EditStyle::CheckBox || type != Any::StringType)
        return choices;
    QSet<QString> known(choices.begin(), choices.end());
    // Stored codes count as known, so a row that holds one doesn't add the bare code beside its
    // word.
    for (const auto& code : codesOf(dw, *shown))
        known << code.stored.trimmed();
    QStringList others;
    for (const auto& [buffer, rows] : {std::pair(Buffer::Primary, dw.RowCount()), {Buffer::Filter, dw.FilteredCount()}})
        for (long row = 1; row <= rows; ++row)
            if (const QString text = dw.GetItemString(row, name, buffer).text().trimmed();
                !text.isEmpty() && !known.contains(text)) {
                known << text;
                others << text;
            }
    // Only the values from the rows are sorted; the choices stay in front in the order of their
    // list.
    others.sort();
    return choices + others;
}

QString Field::headingOf(const DataStore& store, const QString& column) {
    // A heading is the object named like the column with `_t` behind it. The text "名 称：*" becomes
    // "名称": spaces go first, then the marks at the end one by one.
    const LayoutObject* const heading = store.layout().find(column + "_t");
    QString text = heading ? heading->text.value.simplified().remove(' ') : QString();
    while (text.endsWith(':') || text.endsWith("：") || text.endsWith('*')) // a star asks for a value
        text.chop(1);
    return text.isEmpty() ? column : text;
}

QString Field::words(Comparison comparison, const String& value) const {
    // Trimmed because Empty comes without a value and would leave a blank at the end.
    return QString(heading + " " + comparisons[int(comparison)] + " " + value.text()).trimmed();
}

String Field::test(DataWindow& dw, Comparison comparison, const String& typed, const Bind& bind) const {
    // SQL needs the column's source, an expression its name in the DataWindow. What isn't a column
    // of the definition keeps its name in both.
    const int column = bind ? dw.definition()->column(name) : 0;
    const LayoutObject* const shown = std::as_const(dw).layout().find(object);
    const Writer writer{column ? dw.definition()->columns[size_t(column - 1)].source : name, type, bind};
    if (comparison == Comparison::Empty)
        return "(" + writer.isMissing() + (writer.isText() ? " or " + writer.word() + " = ''" : "") + ")";

    const bool isUnequal = comparison == Comparison::Unequal;
    if (shown && shown->edit.kind == EditStyle::CheckBox) {
        const QString on = shown->edit.on;
        // Nothing, 0 or a word that begins with one of these negations means "not ticked";
        // anything else means ticked. Equal 否 thus looks for boxes that aren't ticked, and Unequal
        // 否 for ticked ones. Other comparisons than Unequal count as Equal here.
        static const QRegularExpression empty("^(0?$|[否未不没无])");
        const bool isTicked = typed.text().contains(empty) == isUnequal;
        const QString ticked = writer.compared("=", writer.isText() ? Any(String(on)) : Any(Dec(on)));
        return isTicked ? ticked : "(" + writer.isMissing() + " or not " + ticked + ")";
    }
    if (isUnequal)
        comparison = Comparison::Equal;
    // Relies on the order of Comparison: all from Greater on compare by size, and they do so with
    // stored values, not with the words shown. Empty has returned already.
    const bool isOrdered = comparison >= Comparison::Greater;
    const auto codes = shown && !isOrdered ? codesOf(dw, *shown) : std::vector<EditStyle::Code>();
    String test = codes.empty() ? writer.plain(comparison, typed) : coded(writer, codes, comparison, typed);
    // Text typed in full-width characters also finds rows that have the usual ones; both tests are
    // joined in brackets so that the negation below covers them together.
    if (const QString usual = halfWidth(typed.text());
        usual != typed.text() && codes.empty() && writer.isText() && !isOrdered)
        test = "(" + test + " or " + writer.plain(comparison, usual) + ")";
    // A comparison with a missing value isn't true, and neither is its negation, so rows without a
    // value must be named to count as unequal.
    return isUnequal && !test.isNull() ? "(" + writer.isMissing() + " or not " + test + ")" : test;
}

// Each column is tested with each spelling, so two columns and two spellings give four tests. The
// result has no brackets around it: whoever joins it to other conditions with "and" must add them.
QString Field::anyContains(const QStringList& columns, const QString& typed) {
    QStringList tests;
    for (const QString& column : columns)
        for (const QString& text : eitherWidth(typed))
            tests << column + " like '%" + Escape(text).text() + "%'";
    return typed.isEmpty() ? QString() : tests.join(" or ");
}

String Field::partOfDate(const String& typed) {
    // Takes one or two numbers with an optional mark at the end: "2024年5月" becomes "2024-05",
    // "5月1日" becomes "05-01" and "5" becomes "05". Three numbers don't match and are read as a
    // whole day instead.
    static const QRegularExpression written(R"(^\d{1,4}([-/.年月]\d{1,2}){0,1}[-/.年月日]?$)"), number(R"(\d+)");
    // Full-width digits and signs become plain ones first, or the pattern would miss them.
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
