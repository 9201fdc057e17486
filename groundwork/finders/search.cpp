/*
 * Lets a finder borrow a list and either leave it as it was found or hand it over narrowed. A
 * Search notes the list's standing when it starts and restores it in its destructor, unless keep()
 * let go of the list before. CallersList shares the caller's rows with the finder's grid and holds
 * that Search. SearchFields gathers a limit function and a clearing function per field, joins the
 * conditions with "and" and gives them to limitRows(). While isBusy is true, events come from the
 * code's own changes and start no further round.
 */
#include "groundwork/finders/search.h"

#include "groundwork/dates/period.h"
#include "groundwork/grids/fields.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

#include <QScopedValueRollback>

Search::Search(datawin_base* wanted) {
    // The list points at its outermost search. A nested one finds that pointer set, stays without
    // a list, and so does nothing in keep(), goOn() or the destructor.
    if (!wanted || wanted->search)
        return;
    list = wanted;
    list->search = this;
    goOn();
}

void Search::goOn() {
    if (list)
        before = list->standing();
}

void Search::keep() {
    if (list)
        list->search = nullptr;
    list = nullptr;
}

Search::~Search() {
    if (!list)
        return;
    list->search = nullptr;
    // before is set whenever list is, as the constructor calls goOn(). A list destroyed meanwhile
    // has made the QPointer null.
    list->comeBack(*before);
}

void CallersList::show(DataWindow* wanted, datawin_base& shown) {
    caller = wanted;
    grid = &shown;
    if (caller)
        caller->ShareData(shown);
    // Comes after ShareData(), because list() tests whether the rows are shared, and before the
    // finder's own limits change the filter.
    search = std::make_shared<Search>(list());
    if (list())
        return grid->takeLimit(*list());
    // A caller that shares rows but is no datawin_base has no limit to take over and no Search
    // behind it, so its filter is emptied by hand.
    if (caller && caller->sharesRowsWith(*grid)) { // the last search may have left its filter
        grid->SetFilter("");
        grid->Filter();
    }
}

datawin_base* CallersList::list() const {
    return caller && caller->sharesRowsWith(*grid) ? dynamic_cast<datawin_base*>(caller) : nullptr;
}

void CallersList::readAnew() {
    if (!list())
        return void(grid->Retrieve());
    list()->SetTransObject(sqlca); // its window may never have
    list()->retrieve(list()->arguments());
}

void CallersList::choose(long row) {
    // The copy keeps the Search alive when leave() resets the member; otherwise its destructor
    // would bring the list back before keep() is reached.
    const auto chosen = search; // the finder may be closed meanwhile
    if (caller)
        caller->ScrollToRow(row);
    if (list())
        list()->takeLimit(*grid);
    chosen->keep();
}

SearchFields::SearchFields(datawin_base& list) : list(list) {
    list.limited += [this] {
        // limitRows() raises this event for the fields' own limit, too. Without the test each
        // search would empty the field just typed in.
        if (!isBusy)
            clear();
    };
}

void SearchFields::add(std::initializer_list<Control*> fields, const std::function<Limit()>& limit,
                       const std::function<void()>& clear) {
    limits.push_back(limit);
    clearings.push_back(clear);
    for (Control* const field : fields)
        field->keydown += [this, field](long code, long) {
            if (code != Keyboard::Enter)
                return 0;
            apply();
            (list.RowCount() > 0 ? &list : field)->SetFocus();
            return 1;
        };
}

void SearchFields::number(SingleLineEdit& field, const QStringList& columns) {
    numberField = &field;
    text(field, columns);
    list.texttyped += [&field](const String& typed) {
        if (!field.hasFocus()) {
            if (Trim(typed).isEmpty()) // which begins no number
                return;
            field.SetFocus();
            // With the old number selected, the first character typed into the list replaces it;
            // later ones go in at the cursor.
            field.selectAll();
        }
        field.insert(typed.text());
    };
}

void SearchFields::text(SingleLineEdit& field, const QStringList& columns) {
    const auto limit = [this, &field, columns]() -> Limit {
        const QString typed = Trim(field.Text()).text();
        if (typed.isEmpty())
            return {};
        return {Field::headingOf(list, columns.front()) + " 包含 " + typed, Field::anyContains(columns, typed)};
    };
    add({&field}, limit, [&field] { field.Text(""); });
    QObject::connect(&field, &QLineEdit::textEdited, &field, [this] {
        if (!list.isPressed())
            Script::run([this] { apply(); });
    });
}

void SearchFields::choice(DropDownListBox& field, const QStringList& tests) {
    const auto limit = [&field, tests]() -> Limit {
        // Entries count from 1. When none is selected, 0 asks for index -1, for which value()
        // gives "", and that means no limit.
        const QString test = tests.value(int(field.Selected()) - 1);
        return test.isEmpty() ? Limit() : Limit{field.Text().text(), test};
    };
    add({&field}, limit, [&field] { field.SelectItem(0); });
    field.selectionchanged += [this] { apply(); };
}

void SearchFields::choice(DropDownListBox& field, const QString& column, const QStringList& patterns) {
    QStringList tests;
    for (const QString& pattern : patterns)
        tests << (pattern == "%" ? "" : "trim(" + column + ") like '" + pattern + "'");
    choice(field, tests);
}

void SearchFields::tick(CheckBox& field, const QString& test) {
    add(
        {&field},
        [&field, test] {
            return field.Checked() ? Limit{field.Text().text(), test} : Limit();
        },
        [&field] { field.Checked(false); });
    field.clicked += [this] { apply(); };
}

void SearchFields::days(uo_comctl_datetime& from, uo_comctl_datetime& to, const QString& column) {
    first.field = &from;
    last.field = &to;
    const auto limit = [this, column]() -> Limit {
        const Period period(*first.field, *last.field);
        if (period.words.isEmpty())
            return {};
        // The upper end is open: a row at period.next itself is left out.
        return {Field::headingOf(list, column) + " " + period.words,
                column + " >= " + String(period.first).text() + " and " + column + " < " + String(period.next).text()};
    };
    add({&from, &to}, limit, [this] {
        for (Day* const day : {&first, &last}) {
            // The suggestion goes as well, or suggestDays() would write the date back.
            day->suggested = Null;
            day->field->date(Null);
        }
    });
    for (Day* const day : {&first, &last})
        day->field->changed += [this, day] {
            if (isBusy)
                return;
            day->suggested = Null;
            apply();
        };
}

void SearchFields::openOn(const Date& from, const Date& to) {
    first.suggested = from;
    last.suggested = to;
    // limitList() follows directly, instead of apply(), so opening doesn't jump to the first row.
    suggestDays();
    limitList();
}

void SearchFields::suggestDays() {
    const QScopedValueRollback busy(isBusy, true);
    // Typing a number empties a field that still shows its suggestion; the suggestion itself is
    // kept and returns when the number is deleted. A day set by the user has none and is passed
    // over.
    for (const Day& day : {first, last})
        if (!day.suggested.isNull())
            day.field->date(hasNumber ? Date(Null) : day.suggested);
}

void SearchFields::requireDays() const {
    if (first.field)
        Period(*first.field, *last.field);
}

void SearchFields::apply() {
    // An unchanged condition moves nothing, so Enter pressed twice doesn't throw the user back to
    // the first row.
    if (limitList())
        list.ScrollToRow(1);
}

void SearchFields::search() {
    apply();
    list.SetFocus();
}

bool SearchFields::limitList() {
    const QScopedValueRollback busy(isBusy, true);
    // The day fields must be switched before the conditions are gathered, as the limit of the days
    // reads them.
    if (const bool typed = numberField && !Trim(numberField->Text()).isEmpty(); typed != hasNumber) {
        hasNumber = typed;
        suggestDays();
    }
    QStringList words, tests;
    for (const auto& limit : limits)
        if (const Limit one = limit(); !one.condition.isEmpty()) {
            words << one.words;
            // Each part gets brackets because it may contain "or": "a = 1 or b = 2" and "c = 3"
            // become "(a = 1 or b = 2) and (c = 3)".
            tests << "(" + one.condition + ")";
        }
    const QString all = tests.join(" and ");
    return all != list.limitOfRows() && list.limitRows({words.join("，"), all});
}

void SearchFields::clear() {
    const QScopedValueRollback busy(isBusy, true);
    for (const auto& clearing : clearings)
        clearing();
}
