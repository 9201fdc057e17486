/*
 * Turns the rows of a DataStore into CSV, tabbed text or HTML, and reads such text back into rows.
 * Both ways start from shownColumns, which decides what a reader sees and in which order. fileText
 * and quoted protect values that a spreadsheet would change, and records and stored undo exactly
 * that, so the two sides have to be changed together. Nested reports are written as further
 * tables; reading fills the columns of the store itself.
 */
#include "runtime/print/exchange.h"

#include "runtime/values/functions.h"
#include "runtime/values/gbk.h"
#include "runtime/view/painter.h"

#include <QRegularExpression>
#include <QSaveFile>
#include <QStringDecoder>

namespace {

// Points into the layout of the store and is valid only as long as that layout.
struct Shown {
    const LayoutObject* object;
    QString heading;
};

// The text of the label named like the column with "_t" comes first, then the tag, then the name.
// Line breaks become blanks, and colons at the end go, ASCII or full width: "单价：" gives "单价".
QString headingOf(const Layout& layout, const LayoutObject& object) {
    const auto* label = layout.find(object.name + "_t");
    auto text = label && !label->text.value.isEmpty() ? label->text.value : object.tag;
    text.replace('\n', ' ');
    while (text.endsWith(':') || text.endsWith(QChar(0xFF1A)))
        text.chop(1);
    return text.isEmpty() ? object.name : text;
}

std::vector<Shown> shownColumns(const DataStore& store) {
    std::vector<Shown> result;
    const auto& layout = store.layout();
    const Painter::Context context{store, store.context(), true};
    // Visibility may depend on the row, but a table has the same columns throughout, so the first
    // row decides, or row 0 when there is none.
    for (const auto& object : layout.objects)
        if (object.band == Band::Detail &&
            (object.kind == LayoutObject::Column || object.kind == LayoutObject::Compute) && object.place.width() > 0 &&
            Painter::isVisible(context, object, std::min(1L, store.RowCount())))
            result.push_back({&object, headingOf(layout, object)});
    std::ranges::stable_sort(result, [](const Shown& a, const Shown& b) {
        const auto& one = a.object->place;
        const auto& other = b.object->place;
        // Two objects share a line when each begins above the middle of the other. With a height
        // of 20, tops of 10 and 14 are one line, ordered from left to right; tops of 10 and 32 are
        // two.
        const bool sameLine = one.top() < other.center().y() && other.top() < one.center().y();
        return sameLine ? one.left() < other.left() : one.top() < other.top();
    });
    std::vector<Shown> ofGroups;
    for (const auto* object : layout.groupColumns())
        ofGroups.push_back({object, headingOf(layout, *object)});
    // Columns of group headings go in front, and since their value is written for each row, the
    // table needs no heading lines in between.
    result.insert(result.begin(), ofGroups.begin(), ofGroups.end());
    return result;
}

// What a document shows as tables: its own lines, then those of the reports inside it.
struct Table {
    const DataStore* store;
    std::vector<Shown> columns;
};

std::vector<Table> tablesOf(const DataStore& store) {
    std::vector<Table> tables;
    // A document that only holds reports has no columns of its own and gives no empty table.
    if (auto columns = shownColumns(store); !columns.empty())
        tables.push_back({&store, std::move(columns)});
    const Painter::Context context{store, store.context(), true};
    // Walks the rows in order and goes down into the reports of each, to any depth. The tables
    // keep pointers to the nested stores, so they must be used while the outer store still has
    // them.
    for (long row = 1; row <= store.RowCount(); ++row)
        for (const auto& object : store.layout().objects)
            if (object.kind == LayoutObject::Report && Painter::isVisible(context, object, row))
                if (const auto* report = const_cast<DataStore&>(store).nestedReport(row, object.name))
                    std::ranges::move(tablesOf(*report), std::back_inserter(tables));
    return tables;
}

// Fields of these kinds show something else than they store; files get what is shown, and stored()
// looks the code up again.
bool isCoded(const LayoutObject& object) {
    return object.edit.kind == EditStyle::Codes || object.edit.kind == EditStyle::List ||
           object.edit.kind == EditStyle::Radio;
}

// Behind any apostrophes of its own.
bool looksLikeFormula(const QString& text) {
    // Apostrophes are skipped so that a text which has one already gets another: "=A1" is written
    // as "'=A1" and "'=A1" as "''=A1". Reading takes off one, and both come back as they were.
    // What IsNumber accepts is left alone.
    qsizetype n = 0;
    while (n < text.size() && text[n] == '\'')
        ++n;
    return n < text.size() && QStringView(u"=+-@\t\r").contains(text[n]) && !IsNumber(text);
}

// Spreadsheets take digits for a number, which has no leading zeros and no more than 15 places.
bool losesDigits(const QString& text) {
    // Matches "007" and numbers of 16 digits or more, but not a single "0".
    static const QRegularExpression digits("^(0[0-9]+|[0-9]{16,})$");
    return digits.match(text).hasMatch();
}

QString fileText(const DataStore& store, const LayoutObject& object, long row) {
    // Written as a formula that yields a text, 007 becomes ="007" and keeps its zeros in a
    // spreadsheet. stored() recognises this form.
    const auto formula = [](const QString& digits) { return "=\"" + digits + '"'; };
    if (object.kind == LayoutObject::Column && isCoded(object)) {
        const auto shown = store.displayText(row, object);
        return losesDigits(shown) ? formula(shown) : shown;
    }
    const auto value = object.kind == LayoutObject::Column ? store.item(row, object.column)
                                                           : store.evaluate(object.text.expression, row);
    const auto text = value.toString().text();
    // Only texts need protection; the other types are written just as they convert.
    if (value.type() != Any::StringType)
        return text;
    return losesDigits(text) ? formula(text) : looksLikeFormula(text) ? '\'' + text : text;
}

// Whichever parts the fields: some spreadsheets take comma, semicolon and tab together.
QString quoted(QString text) {
    // Blanks at either end call for quotes, too, or a reader might cut them off. Quotes inside are
    // doubled: a"b becomes "a""b".
    static const QRegularExpression special("[,;\t\"\r\n]");
    if (!text.contains(special) && text.trimmed().size() == text.size())
        return text;
    return '"' + text.replace('"', "\"\"") + '"';
}

// Lines of fields; the number of each line in the file counts for messages.
struct Record {
    int line;
    QStringList fields;
};

std::vector<Record> records(const QString& text) {
    // The first line tells the separator: a tab if it has one, a semicolon if it has no comma,
    // else a comma.
    const auto firstLine = QStringView(text).left(text.indexOf('\n') < 0 ? text.size() : text.indexOf('\n'));
    const QChar separator = firstLine.contains('\t')                              ? '\t'
                            : firstLine.contains(';') && !firstLine.contains(',') ? ';'
                                                                                  : ',';
    std::vector<Record> result;
    Record record{1, {}};
    QString field;
    int line = 1;
    // begun tells an empty line, which gives no record, from a line with one empty field in
    // quotes, which does.
    bool inside = false, begun = false; // between quotes; the record has something
    const auto endField = [&] { record.fields << std::exchange(field, {}); };
    const auto endRecord = [&] {
        if (begun) {
            endField();
            result.push_back(record);
        }
        // The loop has already counted the line break, so this is the line on which the next
        // record starts.
        record = {line, {}};
        begun = false;
    };
    for (qsizetype n = 0; n < text.size(); ++n) {
        const auto c = text[n];
        // Counted inside quotes as well, so that messages name the line of the file even behind
        // fields of several lines.
        if (c == '\n')
            ++line;
        if (inside) {
            // Between quotes separators and line breaks are plain characters, and a doubled quote
            // stands for one.
            if (c != '"')
                field += c;
            else if (n + 1 < text.size() && text[n + 1] == '"')
                field += text[++n];
            else
                inside = false;
        } else if (c == '\n')
            endRecord();
        else if (c == '\r' && (n + 1 == text.size() || text[n + 1] == '\n'))
            continue;
        else {
            begun = true;
            // A quote opens a quoted field only at its beginning; further on it is a character
            // like others.
            if (c == '"' && field.isEmpty())
                inside = true;
            else if (c == separator)
                endField();
            else
                field += c;
        }
    }
    // An open quote has swallowed the rest of the file, so the message names the line where its
    // record began.
    if (inside)
        throw Fault(QStringLiteral("第 %1 行的引号没有结束").arg(record.line));
    // The last line may lack its line break.
    endRecord();
    return result;
}

QString decoded(const QByteArray& file) {
    // A byte order mark settles the encoding. Without one, UTF-8 is tried first, because its
    // errors show that a file is something else; then it is read as GBK.
    if (const auto encoding = QStringConverter::encodingForData(file))
        return QStringDecoder(*encoding)(file);
    QStringDecoder utf8(QStringDecoder::Utf8);
    // Must be a QString, not auto: the decoder converts only when its result becomes a string, and
    // hasError is asked afterwards.
    const QString text = utf8(file);
    return utf8.hasError() ? Gbk::decode(file) : text;
}

// The stored value of a text as it is shown in a file; nothing when the column can't take it.
std::optional<Any> stored(DataStore& store, const LayoutObject& object, QString text) {
    // Columns count from 1, so the object must be a column, not a computed field.
    const auto& column = store.definition()->columns[static_cast<size_t>(object.column) - 1];
    static const QRegularExpression formula("^=\"([0-9]+)\"$"); // as fileText writes it
    if (const auto match = formula.match(text); match.hasMatch())
        text = match.captured(1);
    // The first code with this text wins. A text that matches none goes on unchanged and is
    // checked as a value below.
    for (const auto& code : object.edit.codes)
        if (code.shown.trimmed() == text.trimmed()) {
            text = code.stored;
            break;
        }
    if (object.edit.kind == EditStyle::List)
        if (auto* list = store.child(object.name))
            for (long row = 1; row <= list->RowCount(); ++row)
                if (list->at(row, object.edit.show).toString().text() == text) {
                    text = list->at(row, object.edit.store).toString().text();
                    break;
                }
    if (column.type == Schema::Text) {
        // Takes off the apostrophe that fileText added, before the length is measured, so "'=A1"
        // fits into a column of 3 bytes.
        if (text.startsWith('\'') && looksLikeFormula(text))
            text.remove(0, 1);
        if (column.size > 0 && Gbk::length(text) > column.size)
            return {};
        return Any(text);
    }
    text = text.trimmed();
    // An empty field is a null value here, while {} refuses the text. In a text column it stays an
    // empty text.
    if (text.isEmpty())
        return Any(Null);
    if (column.type == Schema::Date || column.type == Schema::DateTime) {
        if (!IsDate(text.section(' ', 0, 0)))
            return {};
        return column.type == Schema::Date ? Any(Date(String(text))) : Any(DateTime(String(text)));
    }
    if (!IsNumber(text))
        return {};
    return Any(Decimal(text));
}

} // namespace

QByteArray Exchange::table(const DataStore& store, QChar separator, bool headings) {
    QString text(QChar(0xFEFF)); // spreadsheets recognise the encoding by it
    for (const auto& [rows, columns] : tablesOf(store)) {
        // Takes a function that gives the field of a column, so headings and rows are quoted and
        // joined in the same way.
        const auto line = [&](auto field) {
            QStringList fields;
            for (const auto& column : columns)
                fields << quoted(field(column));
            // One empty field is no empty line.
            text += (fields == QStringList("") ? QString("\"\"") : fields.join(separator)) + "\r\n";
        };
        // More than the mark at the start means that a table came before; an empty line parts
        // them, and records() skips it.
        if (text.size() > 1)
            text += "\r\n";
        if (headings)
            line([](const Shown& column) { return column.heading; });
        for (long row = 1; row <= rows->RowCount(); ++row)
            line([&](const Shown& column) { return fileText(*rows, *column.object, row); });
    }
    return text.toUtf8();
}

QString Exchange::htmlTable(const DataStore& store) {
    QString html;
    for (const auto& [rows, columns] : tablesOf(store)) {
        const Painter::Context context{*rows, rows->context(), true};
        html += "<table border=\"1\" cellspacing=\"0\" cellpadding=\"4\"><tr>";
        for (const auto& column : columns)
            html += "<th>" + column.heading.toHtmlEscaped() + "</th>";
        html += "</tr>";
        for (long row = 1; row <= rows->RowCount(); ++row) {
            html += "<tr>";
            for (const auto& [object, heading] : columns) {
                auto text = Painter::text(context, *object, row);
                // A box has no text of its own worth showing: its value becomes a tick when it
                // equals the one for "on", else nothing.
                if (object->edit.kind == EditStyle::CheckBox)
                    text = text == object->edit.on ? "√" : "";
                html += object->align & Qt::AlignRight ? "<td align=\"right\">" : "<td>";
                // Escaping comes first, or the <br> put in for line breaks would be escaped as
                // well.
                html += text.toHtmlEscaped().replace('\n', "<br>") + "</td>";
            }
            html += "</tr>";
        }
        html += "</table>";
    }
    return html;
}

QByteArray Exchange::htmlPage(const DataStore& store, const QString& title) {
    const auto heading = title.toHtmlEscaped();
    return ("<!DOCTYPE html><html><head><meta charset=\"utf-8\"><title>" + heading + "</title></head><body><h1>" +
            heading + "</h1>" + htmlTable(store) + "</body></html>")
        .toUtf8();
}

// Works in two passes: all lines are checked and converted first, and rows are inserted only when
// no line has thrown. Returns the number of rows inserted.
long Exchange::read(DataStore& store, const QByteArray& file) {
    auto lines = records(decoded(file));
    if (lines.empty() || !store.definition())
        return 0;
    const auto shown = shownColumns(store);
    std::vector<const LayoutObject*> columns;
    // The first line counts as headings only if every field of it names a column, by heading or by
    // object name. Then its order holds, and columns may be left out.
    for (const auto& field : lines.front().fields) {
        const auto known = std::ranges::find_if(shown, [&](const Shown& column) {
            return column.heading == field.trimmed() ||
                   column.object->name.compare(field.trimmed(), Qt::CaseInsensitive) == 0;
        });
        if (known == shown.end())
            break;
        columns.push_back(known->object);
    }
    if (static_cast<qsizetype>(columns.size()) == lines.front().fields.size())
        lines.erase(lines.begin());
    else {
        // One unknown field makes it a line of data, and the fields follow the order in which the
        // columns are shown.
        columns.clear();
        for (const auto& column : shown)
            columns.push_back(column.object);
    }

    std::vector<std::vector<Any>> rows;
    for (const auto& [line, fields] : lines) {
        // Too many fields are refused; with fewer, the remaining columns stay as InsertRow left
        // them.
        if (fields.size() > static_cast<qsizetype>(columns.size()))
            throw Fault(
                QStringLiteral("第 %1 行有 %2 列，表格只有 %3 列").arg(line).arg(fields.size()).arg(columns.size()));
        auto& row = rows.emplace_back();
        for (qsizetype n = 0; n < fields.size(); ++n) {
            const auto& object = *columns[static_cast<size_t>(n)];
            // A computed field can't be set. Its empty Any keeps the values in step with the
            // columns, and the loop below passes over it.
            const auto value = object.kind == LayoutObject::Column ? stored(store, object, fields[n]) : Any();
            if (!value)
                throw Fault(QStringLiteral("第 %1 行“%2”的内容无效：%3")
                                .arg(line)
                                .arg(headingOf(store.layout(), object), fields[n]));
            row.push_back(*value);
        }
    }
    for (const auto& values : rows) {
        const long row = store.InsertRow(0);
        for (size_t n = 0; n < values.size(); ++n)
            if (columns[n]->kind == LayoutObject::Column)
                store.SetItem(row, columns[n]->column, values[n]);
    }
    return static_cast<long>(rows.size());
}

QString Exchange::write(const QString& path, const QByteArray& content) {
    // QSaveFile writes to a temporary file and puts it in place with commit(), so a failure leaves
    // an existing file as it was. An empty result means success.
    QSaveFile file(path);
    if (file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.commit())
        return {};
    return file.errorString();
}
