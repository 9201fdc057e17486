/*
 * Answers and changes layout properties that are addressed by text, as `name.property` and
 * `name.property=value`. Two tables pair each property name with a reader and, where it can be
 * changed, a writer: one for single objects, one for the whole under the name `datawindow`.
 * describe() looks up one path after the other and never throws for an unknown one. modify() lets
 * Changes apply the text to a copy of the layout, from left to right, and puts the copy into the
 * store when the whole text has gone through; a Fault on the way becomes the returned message.
 */
#include "runtime/datawindow/properties.h"

#include "runtime/datawindow/quotedtext.h"
#include "runtime/values/fault.h"

namespace {

// "!" answers for a property that doesn't exist or doesn't fit the object, "?" for one that has no
// value.
const QString unknown = "!", empty = "?";

// What Modify puts into a property.
struct Value {
    // For a property of an object this is what stands before the tab, and the expression is what
    // follows it. Without a tab the expression is empty.
    QString text;
    Expression expression;

    int number() const {
        bool isNumber;
        const int number = text.toInt(&isNumber);
        if (!isNumber)
            throw Fault("'" + text + "' is no whole number");
        return number;
    }
    // Upper and lower case are alike. Any other word throws instead of counting as no, and so does
    // an empty text.
    bool flag() const {
        const QString word = text.toLower();
        if (word != "yes" && word != "no" && word != "true" && word != "false" && word != "1" && word != "0")
            throw Fault("'" + text + "' is neither yes nor no");
        return word == "yes" || word == "true" || word == "1";
    }
    Attribute color() const {
        const auto color = parseColor(text);
        // An empty text passes only beside an expression, which then gives the colour alone. A
        // text that is there must be a colour even when an expression follows it.
        if (!color && (expression.isEmpty() || !text.isEmpty()))
            throw Fault("'" + text + "' is no colour");
        return {color ? QString::number(*color) : QString(), expression};
    }
    Attribute switching() const {
        // Without an expression the word becomes "1" or "0", and setVisible() relies on that when
        // it compares with "1". With one the text is kept as given and isn't checked.
        return expression.isEmpty() ? Attribute{flag() ? "1" : "0", {}} : Attribute{text, expression};
    }
};

// An expression goes before the fixed value, and `otherwise` stands in when both are empty. So
// `visible` answers "1" for an object on which nothing was set.
QString answer(const Attribute& attribute, const QString& otherwise = empty) {
    if (!attribute.expression.isEmpty())
        return attribute.expression.text();
    return attribute.value.isEmpty() ? otherwise : attribute.value;
}

QString answer(const QString& text) { return text.isEmpty() ? empty : text; }
QString answer(int number) { return QString::number(number); }
// A plain string literal given to answer() would end up here, since a pointer turns into bool
// before it turns into a QString. Pass a QString for texts.
QString answer(bool flag) { return flag ? "yes" : "no"; }

struct Subject {
    const DataStore& store;
    const LayoutObject& object;

    const Definition::Column* column() const {
        // Columns are numbered from 1 and 0 means that the object shows none, so column 3 is found
        // at index 2. The pointer goes into the store's definition and lasts no longer than that.
        return object.column ? &store.definition()->columns[size_t(object.column) - 1] : nullptr;
    }
};

// A column answers with the type the definition declares, a computed object with the type of its
// expression. Objects of another kind have none and answer "!".
QString columnTypeOf(const Subject& subject) {
    if (const Definition::Column* column = subject.column()) {
        switch (column->type) {
        case Schema::Text:
            return QString("char(%1)").arg(column->size);
        case Schema::Integer:
            return "long";
        case Schema::Amount:
            return QString("decimal(%1)").arg(column->size);
        case Schema::Date:
            return "date";
        case Schema::DateTime:
            return "datetime";
        case Schema::Blob:
            return "blob";
        }
    }
    if (subject.object.kind != LayoutObject::Compute)
        return unknown;
    switch (subject.object.text.expression.type()) {
    case Any::DateType:
        return "date";
    case Any::TimeType:
        return "time";
    case Any::DateTimeType:
        return "datetime";
    case Any::StringType:
        // The result of an expression has no declared length, hence the 0.
        return "char(0)";
    default:
        return "number";
    }
}

QString editStyleOf(const Subject& subject) {
    // Indexed by the edit kind, so the order of these names must follow the order of that
    // enumeration.
    constexpr const char* names[] = {"edit", "editmask", "ddlb", "dddw", "checkbox", "radiobuttons"};
    return subject.column() ? names[subject.object.edit.kind] : unknown;
}

QString hasSeveralLines(const Subject& subject) {
    if (!subject.column())
        return unknown;
    // Only a plain edit can answer yes or no: 3 lines give yes, 1 line gives no. Other edit styles
    // answer "?", and an object without a column has already answered "!".
    return subject.object.edit.kind == EditStyle::Edit ? answer(subject.object.edit.lines > 1) : empty;
}

QString textOf(const Subject& subject) {
    // A column shows data and has no text of its own, so it answers "!" rather than "?".
    return subject.object.kind == LayoutObject::Column ? unknown : answer(subject.object.text);
}

// The name must be in lower case, because paths are lowered before they are compared with it.
// Without `write` the property can be described, but Modify refuses it.
struct Property {
    const char* name;
    std::function<QString(const Subject&)> read;
    std::function<void(Layout&, LayoutObject&, const Value&)> write = nullptr;
};

void setWidth(Layout& layout, LayoutObject& object, const Value& value) {
    object.grows = false; // the script knows how wide
    object.grown = 0;
    // In the detail band of a grid the width belongs to the whole column, so the layout sets it.
    // Elsewhere it is the object's own.
    if (layout.style == Layout::Grid && object.band == Band::Detail)
        layout.setColumnWidth(object, value.number());
    else
        object.place.setWidth(value.number());
}

void setVisible(Layout& layout, LayoutObject& object, const Value& value) {
    const Attribute visible = value.switching();
    // A grid can show or hide a whole column only for a fixed answer. An expression has none yet
    // at this point, so it is stored with the object instead.
    if (layout.style == Layout::Grid && object.band == Band::Detail && visible.expression.isEmpty())
        layout.setColumnShown(object, visible.value == "1");
    else
        object.visible = visible;
}

void setText(Layout&, LayoutObject& object, const Value& value) {
    if (object.kind != LayoutObject::Text && object.kind != LayoutObject::Button)
        throw Fault("only texts and buttons have a text");
    // The whole attribute is replaced, so an expression that gave the text before is gone as well.
    object.text = {value.text, {}};
}

void setPicture(Layout&, LayoutObject& object, const Value& value) {
    if (object.kind != LayoutObject::Picture)
        throw Fault("it is no picture");
    object.text = {value.text, {}};
}

const std::vector<Property>& objectProperties() {
    using O = LayoutObject;
    using V = Value;
    // Built at the first call and kept, so iterators that findProperty() returns stay valid and
    // can be compared with the end() of a later call.
    static const std::vector<Property> all = {
        {"name", [](auto& s) { return s.object.name; }},
        {"id", [](auto& s) { return s.column() ? answer(s.object.column) : unknown; }},
        {"type", [](auto& s) { return s.object.kindName(); }},
        {"band", [](auto& s) { return s.object.bandName(); }},
        {"coltype", columnTypeOf},
        {"x", [](auto& s) { return answer(s.object.place.x()); },
         [](Layout&, O& o, const V& v) { o.place.moveLeft(v.number()); }},
        {"y", [](auto& s) { return answer(s.object.place.y()); },
         [](Layout&, O& o, const V& v) { o.place.moveTop(v.number()); }},
        {"width", [](auto& s) { return answer(s.object.place.width()); }, setWidth},
        {"height", [](auto& s) { return answer(s.object.place.height()); },
         [](Layout&, O& o, const V& v) { o.place.setHeight(v.number()); }},
        {"text", textOf, setText},
        {"filename", [](auto& s) { return s.object.kind == O::Picture ? answer(s.object.text) : unknown; }, setPicture},
        {"tag", [](auto& s) { return answer(s.object.tag); }, [](Layout&, O& o, const V& v) { o.tag = v.text; }},
        {"format", [](auto& s) { return answer(s.object.format); },
         [](Layout&, O& o, const V& v) { o.format = v.text; }},
        {"visible", [](auto& s) { return answer(s.object.visible, "1"); }, setVisible},
        {"protect", [](auto& s) { return answer(s.object.protect, "0"); },
         [](Layout&, O& o, const V& v) { o.protect = v.switching(); }},
        {"tabsequence", [](auto& s) { return s.column() ? answer(s.object.tab) : unknown; },
         [](Layout&, O& o, const V& v) { o.tab = v.number(); }},
        {"border", [](auto& s) { return answer(s.object.border); },
         [](Layout&, O& o, const V& v) { o.border = v.number(); }},
        {"color", [](auto& s) { return answer(s.object.color, "33554432"); },
         [](Layout&, O& o, const V& v) { o.color = v.color(); }},
        {"background.color", [](auto& s) { return answer(s.object.background, "536870912"); },
         [](Layout&, O& o, const V& v) { o.background = v.color(); }},
        {"background.mode",
         [](auto& s) { return answer(s.object.backgroundMode, s.object.background.isSet() ? "2" : "1"); },
         [](Layout&, O& o, const V& v) {
             // Goes through a number and back, so "02" is kept as "2" and a text that is no whole
             // number throws.
             o.backgroundMode = {QString::number(v.number()), {}};
         }},
        {"edit.style", editStyleOf},
        {"edit.displayonly", [](auto& s) { return s.column() ? answer(s.object.edit.displayOnly) : unknown; },
         [](Layout&, O& o, const V& v) { o.edit.displayOnly = v.flag(); }},
        {"edit.autovscroll", hasSeveralLines},
        {"edit.vscrollbar", hasSeveralLines},
        {"multiline", hasSeveralLines},
    };
    return all;
}

struct WholeProperty {
    const char* name;
    std::function<QString(const DataStore&)> read;
    std::function<void(Layout&, const Value&)> write = nullptr;
};

// Both limits are allowed: 10 and 1000 pass, 9 and 1001 throw.
int zoomOf(const Value& value) {
    const int zoom = value.number();
    if (zoom < 10 || zoom > 1000)
        throw Fault("a zoom is between 10 and 1000 percent");
    return zoom;
}

const std::vector<WholeProperty>& wholeProperties() {
    using L = Layout;
    using V = Value;
    // Readers see the whole store, writers just the layout. What comes from the definition, the
    // sort or the SELECT therefore has no writer here.
    static const std::vector<WholeProperty> all = {
        {"column.count", [](auto& s) { return answer(int(s.definition()->columns.size())); }},
        {"objects",
         [](auto& s) {
             QStringList names;
             // Objects without a name are left out, as no path could address them.
             for (const LayoutObject& object : s.layout().objects) {
                 if (!object.name.isEmpty())
                     names << object.name;
             }
             return names.join('\t');
         }},
        {"table.sort", [](auto& s) { return answer(s.sortCriteria()); }},
        {"table.select", [](auto& s) { return answer(s.select().text()); }},
        {"readonly", [](auto& s) { return answer(s.layout().readOnly); },
         [](L& l, const V& v) { l.readOnly = v.flag(); }},
        {"header.height", [](auto& s) { return answer(s.layout().header.height); },
         [](L& l, const V& v) { l.header.height = v.number(); }},
        {"detail.height", [](auto& s) { return answer(s.layout().detail.height); },
         [](L& l, const V& v) { l.detail.height = v.number(); }},
        {"footer.height", [](auto& s) { return answer(s.layout().footer.height); },
         [](L& l, const V& v) { l.footer.height = v.number(); }},
        {"header.color", [](auto& s) { return answer(s.layout().header.color); },
         [](L& l, const V& v) { l.header.color = v.color(); }},
        {"detail.color", [](auto& s) { return answer(s.layout().detail.color); },
         [](L& l, const V& v) { l.detail.color = v.color(); }},
        {"print.preview", [](auto& s) { return answer(s.layout().preview.on); },
         [](L& l, const V& v) { l.preview.on = v.flag(); }},
        {"print.preview.zoom", [](auto& s) { return answer(s.layout().preview.zoom); },
         [](L& l, const V& v) { l.preview.zoom = zoomOf(v); }},
        {"print.preview.rulers", [](auto& s) { return answer(s.layout().preview.rulers); },
         [](L& l, const V& v) { l.preview.rulers = v.flag(); }},
        {"print.margin.left", [](auto& s) { return answer(s.layout().margins.left()); },
         [](L& l, const V& v) { l.margins.setLeft(v.number()); }},
        {"print.paper.size", [](auto& s) { return answer(s.layout().paperSize); },
         [](L& l, const V& v) {
             l.paperSize = v.number();
             // What `paper` held goes with the former size, so it must not outlive the change.
             l.paper = {};
         }},
    };
    return all;
}

template <class Properties>
auto findProperty(const Properties& properties, const QString& name) {
    // The comparison is exact, so callers pass the property in lower case. The end of the list
    // means that there is none.
    return std::find_if(properties.begin(), properties.end(),
                        [&](const auto& property) { return name == QLatin1String(property.name); });
}

QString describeOne(const DataStore& store, const QString& path) {
    const qsizetype dot = path.indexOf('.');
    // Only the first dot separates: `datawindow.print.preview.zoom` asks `datawindow` for
    // `print.preview.zoom`. Without a dot the answer is "!".
    const QString name = path.left(dot), property = path.mid(dot + 1).toLower();
    if (dot < 0 || !store.definition())
        return unknown;
    if (name.compare("datawindow", Qt::CaseInsensitive) == 0) {
        const auto found = findProperty(wholeProperties(), property);
        // What the table doesn't know is passed on to the store, which may answer it from the
        // screen.
        return found == wholeProperties().end() ? answer(store.screenProperty(property)) : found->read(store);
    }
    const LayoutObject* object = store.layout().find(name);
    const auto found = findProperty(objectProperties(), property);
    return object && found != objectProperties().end() ? found->read({store, *object}) : unknown;
}

// Reads "name.property=value" after "name.property=value".
class Changes {
public:
    // Holds references to the store and the text, so both must outlive it. The layout is a copy,
    // which is why a fault halfway through leaves the store as it was.
    Changes(const DataStore& store, const QString& text) : store(store), text(text), layout(store.layout()) {}

    Layout applied() {
        // Blanks are skipped before each test of the end, otherwise trailing ones would be taken
        // for another change without a value.
        for (skipBlanks(); at < text.size(); skipBlanks())
            applyOne();
        // The layout is moved out, so this can be called once per object.
        return std::move(layout);
    }

private:
    void skipBlanks() {
        while (at < text.size() && text[at].isSpace())
            ++at;
    }

    void applyOne() {
        // The path reaches up to the next equals sign. In `a.x=10 b.y=20` the first sign is at 3,
        // the path is `a.x`, and value() reads "10" and leaves `at` at 6. As a value is consumed
        // before the next search, an equals sign within quotes is never taken for the end of a
        // path.
        const qsizetype equals = text.indexOf('=', at);
        if (equals < 0)
            throw Fault("'" + text.mid(at) + "' has no value");
        const QString path = text.mid(at, equals - at).trimmed();
        at = equals + 1;
        try {
            change(path.section('.', 0, 0), path.section('.', 1).toLower());
        } catch (const Fault& fault) {
            // The path is put in front so that the message tells which of several changes was
            // wrong.
            throw Fault(path + ": " + fault.text());
        }
    }

    void change(const QString& name, const QString& property) {
        const QString given = value();
        if (name.compare("datawindow", Qt::CaseInsensitive) == 0) {
            const auto found = findProperty(wholeProperties(), property);
            if (found == wholeProperties().end() || !found->write)
                throw Fault("there is no such property to change");
            // No tab is looked for here: properties of the whole take their text as it is and
            // never get an expression.
            return found->write(layout, {given, {}});
        }
        LayoutObject* object = layout.find(name);
        const auto found = findProperty(objectProperties(), property);
        if (!object)
            throw Fault("there is no object '" + name + "'");
        if (found == objectProperties().end() || !found->write)
            throw Fault("there is no such property to change");
        // Captions come from data: a tab in them is no expression.
        const bool isText = property == "text" || property == "tag" || property == "filename";
        const qsizetype tab = isText ? -1 : given.indexOf('\t');
        if (tab < 0)
            return found->write(layout, *object, {given, {}});
        // The expression is built within the scope of the definition, which modify() has made sure
        // exists. A value of `0`, a tab and `if(a > 1, 255, 0)` gives the text "0" and the rest as
        // the expression.
        const DefinitionScope scope(*store.definition(), false);
        found->write(layout, *object, {given.left(tab).trimmed(), Expression(given.mid(tab + 1).trimmed(), scope)});
    }

    QString value() {
        skipBlanks();
        const qsizetype start = at;
        const QChar quote = at < text.size() ? text[at] : QChar();
        // Without quotes the value ends at the next white space, so a text with blanks must be
        // quoted. Nothing after the equals sign gives an empty value, not a fault.
        if (quote != '\'' && quote != '"') {
            while (at < text.size() && !text[at].isSpace())
                ++at;
            return text.mid(start, at - start);
        }
        const auto quoted = readQuotedText(text, at);
        if (!quoted)
            throw Fault("the closing quote is missing");
        return *quoted;
    }

    const DataStore& store;
    const QString& text;
    Layout layout;
    // The reading position, shared by all the methods: each leaves it behind what it has consumed.
    qsizetype at = 0;
};

} // namespace

QString Properties::describe(const DataStore& store, const QString& names) {
    QStringList answers;
    // One answer per name, in the order asked. Runs of white space count as one separator, and an
    // empty list still gives a single "!".
    for (const QString& name : names.simplified().split(' '))
        answers << describeOne(store, name);
    return answers.join('\n');
}

QString Properties::modify(DataStore& store, const QString& changes) {
    // A blank text succeeds even without a definition, since there is nothing to apply.
    if (changes.trimmed().isEmpty())
        return {};
    if (!store.definition())
        return "there is no DataWindow object";
    try {
        // All changes are made on the copy before changeLayout() is called, so a Fault gets past
        // the store without touching it.
        Layout changed = Changes(store, changes).applied();
        store.changeLayout() = std::move(changed);
    } catch (const Fault& fault) {
        return fault.text();
    }
    return {};
}
