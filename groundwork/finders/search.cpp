#include "groundwork/finders/search.h"

Search::Search(datawin_base* wanted) {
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
    list->comeBack(*before);
}

void CallersList::show(DataWindow* wanted, datawin_base& shown) {
    caller = wanted;
    grid = &shown;
    if (caller)
        caller->ShareData(shown);
    search.emplace(list());
    if (list())
        grid->takeLimit(*list());
}

datawin_base* CallersList::list() const {
    return caller && caller->sharesRowsWith(*grid) ? dynamic_cast<datawin_base*>(caller) : nullptr;
}

void CallersList::readAnew() {
    if (list())
        list()->retrieve(list()->arguments());
    else
        grid->Retrieve();
}

void CallersList::choose(long row) {
    if (caller)
        caller->ScrollToRow(row);
    if (list())
        list()->takeLimit(*grid);
    search->keep();
}
