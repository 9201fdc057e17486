/*
 * Fills three pairs of lists from the DataWindow's sort string when the window opens, and puts the
 * chosen pairs together in the same form when it is confirmed. Both ways count on one rule:
 * fields[i] stands at entry i + 2 of a list, because entries count from 1 and the first is empty.
 */
#include "groundwork/dialogs/w_set_dwsort.h"

static WindowClass<w_set_dwsort> w_set_dwsort_("w_set_dwsort");

w_set_dwsort::w_set_dwsort() {
    Title("排序");
    Resize(1470, 712);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { answer(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

// Shows the order in force.
void w_set_dwsort::open() {
    w_response::open();
    auto* const dw = &existing(Message.parm<DataWindow*>());
    fields = Field::of(*dw);
    const QStringList current = dw->Describe("datawindow.table.sort").text().split(',');
    int line = 0;
    for (Criterion* const criterion : {&first, &second, &third}) {
        criterion->field.AddItem("");
        for (const Field& field : fields)
            criterion->field.AddItem(field.heading);
        // With no criterion left the text is empty, but splitting it still gives one empty word,
        // so words[0] exists.
        const QStringList words = current.value(line++).trimmed().split(' ');
        for (size_t i = 0; i < fields.size(); ++i)
            if (fields[i].name.compare(words[0], Qt::CaseInsensitive) == 0)
                criterion->field.SelectItem(long(i) + 2);
        criterion->direction.SelectItem(words.value(1).toUpper() == "D" ? 2 : 1);
    }
}

void w_set_dwsort::answer() {
    QStringList criteria;
    for (const Criterion* const criterion : {&first, &second, &third})
        if (const long chosen = criterion->field.Selected(); chosen > 1)
            criteria << fields[size_t(chosen - 2)].name + (criterion->direction.Selected() == 2 ? " D" : " A");
    CloseWithReturn(*this, String(criteria.join(", ")));
}
