/*
 * Reads SQL just far enough to tell which tables it names and which schema column a name means.
 * wordsOf splits the text and notes the bracket depth; the keyword tests accept depth 0 only, so a
 * nested SELECT is passed over. The constructor turns the words behind FROM into tables with the
 * names the statement gives them, and the lookups work on that list.
 */
#include "runtime/datawindow/sources.h"

#include "runtime/database/tokenizer.h"
#include "runtime/values/fault.h"

namespace {

struct Word {
    QString text; // a name, a text in quotes or one character
    qsizetype start;
    int depth; // brackets around it
};

bool belongsToName(QChar c) { return c.isLetterOrNumber() || c == '_' || c == '.' || c == '#'; }

qsizetype endOf(const Word& word) { return word.start + word.text.size(); }

std::vector<Word> wordsOf(const QString& sql) {
    std::vector<Word> words;
    int depth = 0;
    for (const Token& token : tokenize(sql)) {
        // Pieces are joined only when nothing stands between them: "a", "." and "xh" side by side
        // become "a.xh".
        const bool belongsTogether = !words.empty() && (token.is(".") || words.back().text.endsWith('.'));
        if (belongsTogether && endOf(words.back()) == token.position) { // a.xh
            words.back().text += token.output;
            continue;
        }
        // Lowered before a word is stored and raised after it, so both brackets have the depth
        // outside them: the words of "f(x)" get 0, 0, 1, 0.
        depth -= token.is(")");
        if (token.kind != Token::End)
            words.push_back({token.output, token.position, depth});
        depth += token.is("(");
    }
    return words;
}

bool is(const Word& word, const char* keyword) {
    return word.depth == 0 && word.text.compare(QLatin1String(keyword), Qt::CaseInsensitive) == 0;
}

bool isAny(const Word& word, std::initializer_list<const char*> keywords) {
    return std::any_of(keywords.begin(), keywords.end(), [&](const char* keyword) { return is(word, keyword); });
}

} // namespace

Sources::Sources(const QString& from, bool mayBeUnknown) {
    const auto words = wordsOf(from);
    // True where a table must come next: at the start and behind a join or comma. In "fb_hhj a
    // join fb_pjsx b on a.pjbm = b.pjbm", fb_hhj uses it up, "join" sets it again and fb_pjsx uses
    // it up, so the words of the condition are passed over.
    bool expected = true;
    for (size_t i = 0; i < words.size(); ++i) {
        if (isAny(words[i], {"where", "group", "order", "union"}))
            break;
        if (isAny(words[i], {"join", ","})) {
            expected = true;
            continue;
        }
        if (!expected)
            continue;
        expected = false;
        if (words[i].text == "(")
            continue; // a SELECT inside has no columns of the schema
        QString name = words[i].text;
        const Schema::Table* table = Schema::current().table(name);
        if (!table && mayBeUnknown)
            continue;
        if (!table)
            throw Fault("there is no table '" + name + "' in the schema");
        if (i + 1 < words.size() && is(words[i + 1], "as"))
            ++i;
        // The short name replaces the table's own, so find then knows the table by the short one
        // only.
        if (i + 1 < words.size() && belongsToName(words[i + 1].text[0]) && !isReservedWord(words[i + 1].text))
            name = words[++i].text;
        tables.push_back({table, name});
    }
}

Sources Sources::ofSelect(const QString& select) {
    for (const Word& word : wordsOf(select)) {
        if (is(word, "from"))
            return Sources(select.mid(endOf(word)), true);
    }
    return {};
}

QStringList Sources::columnsOfSelect(const QString& select) {
    const auto words = wordsOf(select);
    QStringList columns;
    size_t i = 1; // behind SELECT
    // TOP is skipped together with the number behind it.
    while (i < words.size() && isAny(words[i], {"distinct", "top"}))
        i += is(words[i], "top") ? 2 : 1;
    while (i < words.size() && !is(words[i], "from")) {
        const size_t first = i;
        while (i < words.size() && !isAny(words[i], {",", "from", "union"}))
            ++i;
        // With no word before the separator, last would lie before first.
        if (i == first)
            break;
        // "sum(b.je) as zj" has six words; last moves from the sixth to the fourth, the closing
        // bracket, and "sum(b.je)" remains.
        size_t last = i - 1;
        // "… as name" and "a.xh name"
        if (last > first && is(words[last - 1], "as"))
            last -= 2;
        else if (last == first + 1 && belongsToName(words[first].text[0]))
            last = first;
        columns << select.mid(words[first].start, endOf(words[last]) - words[first].start);
        if (i < words.size() && is(words[i], ","))
            ++i;
        else
            break;
    }
    return columns;
}

Sources::Column Sources::column(const Table& table, const QString& name) const {
    const Schema::Column* column = table.table->column(name);
    return {table.table, column, tables.size() > 1 ? table.name + "." + name : name};
}

Sources::Column Sources::find(const QString& name) const {
    const qsizetype dot = name.indexOf('.');
    Column found;
    for (const Table& table : tables) {
        if (dot >= 0 && table.name.compare(name.left(dot), Qt::CaseInsensitive) != 0)
            continue;
        // Without a dot the index is -1, so mid(0) gives the whole name and each table is asked
        // for it.
        const Column here = column(table, name.mid(dot + 1));
        if (!here.column)
            continue;
        if (found.column)
            throw Fault("several tables have a column '" + name + "'; write which one, such as 'from: " + table.name +
                        "." + name + "'");
        found = here;
    }
    // Tried only when no table has the name as it stands: "fb_hhj_xh" is then column xh of fb_hhj.
    // The first match wins.
    for (const Table& table : tables) {
        if (!found.column && name.startsWith(table.table->name + "_", Qt::CaseInsensitive))
            found = column(table, name.mid(table.table->name.size() + 1));
    }
    // After a prefix that matched in vain, found holds a table without a column; the caller gets
    // an empty result instead.
    return found.column ? found : Column();
}

QStringList Sources::identities() const {
    QStringList names;
    for (const Table& table : tables) {
        for (const Schema::Column& one : table.table->columns) {
            if (one.identity)
                names << column(table, one.name).written;
        }
    }
    return names;
}

// Names come without their table, so one that two tables share appears twice.
QStringList Sources::columnNames() const {
    QStringList names;
    for (const Table& table : tables) {
        for (const Schema::Column& column : table.table->columns)
            names << column.name;
    }
    return names;
}
