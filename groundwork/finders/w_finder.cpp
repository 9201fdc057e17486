/*
 * Builds a finder window from a Kind and runs it. The constructor lays out and wires the controls;
 * open() takes the caller's str_query, shares or reads the rows and sets the opening limit;
 * choose() hands the row over and closes. Limiting is left to SearchFields, and dealing with the
 * caller's list to CallersList. arrange() has to run after the DataWindow object is set, since it
 * looks up columns there, and before openOn(), which fills the day fields that arrange()
 * registers.
 */
#include "groundwork/finders/w_finder.h"

#include "runtime/database/u_transaction.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

namespace {
// One behind the other; labels as wide as their text.
void line(std::initializer_list<Control*> controls) {
    int x = 37;
    for (Control* control : controls) {
        if (!control->Visible())
            continue;
        const auto* label = dynamic_cast<StaticText*>(control);
        if (label)
            control->Resize(Units::x(label->sizeHint().width()) + 8, control->Height());
        // A label 200 wide at x 37 puts its field at 253 (37 + 200 + 16); a field 700 wide there
        // puts the next control at 1025 (253 + 700 + 72).
        control->Move(x, control->Y());
        x += control->Width() + (label ? 16 : 72);
    }
}

// People search for what they see: a document may be known to others by a column that isn't on screen.
QString onScreen(const u_dw& grid, const QString& wanted, bool isDate = false) {
    QString first;
    for (const LayoutObject& field : grid.layout().objects) {
        if (field.kind != LayoutObject::Column || !field.isShown())
            continue;
        if (field.name == wanted)
            return wanted;
        // Keeps the first visible column of the same sort, date or not, but the loop goes on,
        // since the wanted one may still follow. Column numbers start at 1, the vector at 0.
        if (first.isEmpty() && Any::isDate(grid.definition()->columns[size_t(field.column) - 1].valueType()) == isDate)
            first = field.name;
    }
    return first.isEmpty() ? wanted : first;
}
} // namespace

bool w_finder::add(const std::map<QString, Kind>& finders) {
    for (const auto& [name, kind] : finders)
        WindowFactory(name, [kind] { return new w_finder(kind); });
    return true;
}

w_finder::w_finder(const Kind& kind) : kind(kind) {
    Title(kind.title);
    Resize(4361, 1820);
    ControlMenu(false);
    if (kind.date.isEmpty()) { // one line is enough
        Resize(4361, 1480);
        cb_2.Move(cb_2.X(), cb_5.Y());
        cb_3.Move(cb_3.X(), cb_5.Y());
    }
    st_6.TextColor(Look::faint);
    st_6.setWordWrap(true);
    for (uo_comctl_datetime* day : {&uo_1, &uo_2}) {
        day->style(uo_comctl_datetime::ShowNone | uo_comctl_datetime::LongFormat);
        day->date(Null); // as long as all rows show
    }
    // The entries must keep the order of the patterns in arrange(): a position in the list picks
    // the pattern.
    for (const Status& status : kind.statuses)
        ddlb_1.AddItem(status.text);
    cb_2.Default(true);
    cb_3.Cancel(true);

    cb_5.clicked += [this] { fields.search(); };
    cb_1.clicked += [this] {
        OpenWithParm("w_set_dwfilter", &dw_1);
        dw_1.SetFocus(); // Enter chooses
    };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_finder::open() {
    const auto query = Message.parm<str_query>();
    w_public_respone::open();
    dw_1.setDataObject(query.dw_object.text());
    dw_1.SetTransObject(sqlca);
    callers.show(query.dw, dw_1);
    arrange();
    // A single shared row is enough for a finder that opens on recent days; any other reads
    // afresh, as 1 < 2. With isAll the rows stay as they came, even when there are none.
    if (!query.isAll && dw_1.RowCount() < (kind.opensRecent ? 1 : 2)) {
        // Lifted first, or the limit taken over from the caller would also hide rows that are now
        // read.
        dw_1.limitRows({});
        callers.readAnew();
    } else if (kind.opensRecent) {
        fields.openOn(RelativeDate(Today(), -30), Today());
    }
    offerChoice(dw_1, [this] { choose(); });
    dw_1.SetFocus();
}

void w_finder::arrange() {
    const bool hasDate = !kind.date.isEmpty(), hasAudit = !kind.audited.isEmpty();
    const bool hasStatus = !kind.statuses.empty() && existing(dw_1.definition()).column(kind.status);
    for (Control* control : std::initializer_list<Control*>{&st_3, &uo_1, &st_4, &uo_2, &cb_1, &st_6})
        control->Visible(hasDate);
    for (Control* control : std::initializer_list<Control*>{&st_2, &ddlb_1})
        control->Visible(hasStatus);
    for (Control* control : std::initializer_list<Control*>{&st_5, &ddlb_2})
        control->Visible(hasAudit);
    // Visibility is settled above, because line() gives hidden controls no room.
    line({&st_3, &uo_1, &st_4, &uo_2, &st_1, &sle_1, &st_2, &ddlb_1, &cb_5});
    line({&cb_1, &st_5, &ddlb_2});

    // The search may run over another column that is visible; choose() still answers with
    // kind.number.
    fields.number(sle_1, {onScreen(dw_1, kind.number)});
    if (hasStatus) {
        QStringList patterns;
        for (const Status& status : kind.statuses)
            patterns << status.pattern;
        fields.choice(ddlb_1, kind.status, patterns);
    }
    if (hasAudit) // a document without a mark isn't audited
        fields.choice(ddlb_2, {"", kind.audited + " = 1", "isnull(" + kind.audited + ") or " + kind.audited + " <> 1"});
    if (hasDate)
        fields.days(uo_1, uo_2, onScreen(dw_1, kind.date, true));
}

// Dropping the Search brings the caller's list back, unless choose() has kept it.
void w_finder::close() { callers.leave(); }

void w_finder::choose() {
    fields.requireDays();
    const long row = dw_1.GetRow();
    if (row < 1 || dw_1.isUnseen())
        return Beep(1);
    // Must precede the closing: close() calls leave(), and a Search not yet kept would return the
    // list to its old record.
    callers.choose(row);
    CloseWithReturn(*this, dw_1.GetItemString(row, kind.number));
}
