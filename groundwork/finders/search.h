#pragma once

#include "groundwork/dates/uo_comctl_datetime.h"
#include "groundwork/grids/datawin_base.h"
#include "runtime/window/controls.h"

// Lasts as long as somebody looks for something in a list. Unless he chooses, the list comes back to the record,
// order and filter that it had. Of searches within each other the outermost brings it back.
class Search {
public:
    explicit Search(datawin_base* list); // null: there is nothing to bring back
    Search(const Search&) = delete;
    Search& operator=(const Search&) = delete;
    ~Search();

    void keep(); // the list stays as it is now …
    void goOn(); // … or comes back to how it is now

private:
    QPointer<datawin_base> list;
    std::shared_ptr<const datawin_base::Standing> before;
};

// The list that a finder was opened over: both show the same rows, when they are of one kind.
class CallersList {
public:
    void show(DataWindow* caller, datawin_base& grid);
    void readAnew();       // as the list itself reads: it may leave out what isn't for everybody
    void choose(long row); // the list stands there, and goes on leaving out what the finder did
    void leave() { search = nullptr; }

private:
    datawin_base* list() const;

    DataWindow* caller = nullptr;
    datawin_base* grid = nullptr;
    std::shared_ptr<Search> search;
};

// The fields below a finder's list make one condition. It applies as soon as one of them changes, and the first row
// that fits is current; Enter goes on to it. Whoever filters the list in another way empties them.
class SearchFields {
public:
    explicit SearchFields(datawin_base& list);

    // A part of one; the first names them. What is typed into the list is one, too.
    void number(SingleLineEdit& field, const QStringList& columns);
    void text(SingleLineEdit& field, const QStringList& columns);
    void choice(DropDownListBox& field, const QStringList& tests); // one for each entry; "": all rows
    // The same by what a column looks like, whatever blanks other programs leave behind it; "%": all rows
    void choice(DropDownListBox& field, const QString& column, const QStringList& patterns);
    void tick(CheckBox& field, const QString& test);
    void days(uo_comctl_datetime& from, uo_comctl_datetime& to, const QString& column);

    // The list opens on these days. A number is found whatever its date: while one is typed, the field of a day that
    // the user didn't set himself is empty.
    void openOn(const Date& from, const Date& to);
    void apply();
    void search();            // the same, and the keys go on to the list
    void requireDays() const; // whoever goes on with a half-typed one hears it

private:
    struct Day {
        uo_comctl_datetime* field = nullptr;
        Date suggested = Null; // until the user sets another
    };
    void add(std::initializer_list<Control*> fields, const std::function<Limit()>& limit,
             const std::function<void()>& clear);
    void suggestDays();
    bool limitList(); // false: they say what they said before
    void clear();

    datawin_base& list;
    std::vector<std::function<Limit()>> limits;
    std::vector<std::function<void()>> clearings;
    SingleLineEdit* numberField = nullptr;
    bool hasNumber = false; // as the days on screen know it
    Day first, last;
    bool isBusy = false; // what changes now isn't the user's doing
};
