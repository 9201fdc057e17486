#pragma once

#include "groundwork/grids/datawin_base.h"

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
    void leave() { search.reset(); }

private:
    datawin_base* list() const;

    DataWindow* caller = nullptr;
    datawin_base* grid = nullptr;
    std::optional<Search> search;
};
