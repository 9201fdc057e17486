/*
 * Gives windows a common base: button names are turned into events, DataWindow controls are
 * registered in dwarray, and named values are kept in vararray. The lookups of controls share
 * find(), which answers the first match in the order of registration. The set_var overloads all
 * end in variable(), which finds or creates the element, and get_var() copies it out. Resizing of
 * controls works only while of_setresize() has created inv_resize.
 */
#include "workshop/framework/win_base.h"

#include "runtime/values/functions.h"

namespace {
constexpr struct {
    const char* button;
    const char* event;
} commands[] = {
    {"button_new", "ue_insert"},    {"button_save", "ue_save"},         {"button_copy", "ue_copy"},
    {"button_modify", "ue_modify"}, {"button_delete", "ue_delete"},     {"button_cancel", "ue_cancel"},
    {"button_exit", "ue_close"},    {"button_retrieve", "ue_retrieve"}, {"button_print", "ue_print"},
    {"button_locate", "ue_find"},   {"button_other", "ue_other"},       {"button_jrbj", "ue_jrbj"},
    {"button_gqbj", "ue_gqbj"},
};

// These are matched against the dwtype of a control by get_dw_main() and get_dw_brow().
enum Role { MainList = 1, BrowseList = 2 };

String folded(const String& name) { return Upper(Trim(name)); }
bool sameName(const String& a, const String& b) { return bool(folded(a) == folded(b)); }
} // namespace

win_base::win_base(Kind kind) : Window(kind) {
    Title("Untitled");
    Move(823, 360);
    Resize(2016, 1208);
}

// The values are cleared here as well as on closing, so a descendant must call this before it sets
// any, or it would lose them.
void win_base::open() { vararray.empty_elem(); }

void win_base::close() { vararray.empty_elem(); }

void win_base::resize(long type, long, long) {
    // The handed-in sizes are ignored; the workspace is measured anew, in the same way as the
    // original size in of_setresize().
    if (inv_resize)
        inv_resize->pfc_resize(type, WorkSpaceWidth(), WorkSpaceHeight());
}

bool win_base::raiseOf(const String& button) {
    for (const auto& command : commands)
        if (button == command.button) {
            // The event is triggered by name, and true means only that the button is in the table,
            // whatever the event itself does or answers.
            TriggerEvent(command.event);
            return true;
        }
    return false;
}

int win_base::of_setresize(Boolean on) {
    if (on.isNull())
        return -1;
    if (bool(on) == bool(inv_resize))
        return 0;
    inv_resize.reset();
    if (on) {
        inv_resize = std::make_unique<n_cst_resize>();
        // The size at this moment becomes the original one that later resizing starts from, so
        // switch it on while the controls still fit the window.
        inv_resize->of_setorigsize(WorkSpaceWidth(), WorkSpaceHeight());
    }
    return 1;
}

int win_base::add_dw(datawin_apply& dw) {
    const bool isNamed = !dw.objectName().isEmpty(); // others are told apart as they are
    datawin_apply* known;
    // Named controls are looked up by name, so a second one with the same name is left out.
    // Unnamed ones are compared by address. The answer is 0 either way.
    if (isNamed ? get_dw(String(dw.ClassName()), known) != 0 : std::ranges::find(dwarray, &dw) == dwarray.end())
        dwarray.push_back(&dw);
    return 0;
}

int win_base::get_dw(long number, datawin_apply*& found) const {
    // Numbers start at 1: with three controls, 1 answers the first, while 0 and 4 answer -1.
    if (number < 1 || number > get_dw_num())
        return -1;
    found = dwarray[size_t(number - 1)];
    return 0;
}

int win_base::get_dw(const String& name, datawin_apply*& found) const {
    return find([&](const datawin_apply& dw) { return sameName(dw.ClassName(), name); }, found);
}

int win_base::get_dw_main(datawin_apply*& found) const {
    return find([](const datawin_apply& dw) { return dw.dwtype == MainList; }, found);
}

int win_base::get_dw_brow(datawin_apply*& found) const {
    return find([](const datawin_apply& dw) { return dw.dwtype == BrowseList; }, found);
}

int win_base::find(const std::function<bool(const datawin_apply&)>& fits, datawin_apply*& found) const {
    for (datawin_apply* dw : dwarray)
        if (fits(*dw)) {
            found = dw;
            return 0;
        }
    return -1;
}

st_elem_var& win_base::variable(const String& name, char type) {
    // Finding and adding must both use the folded name: " Qty" and "QTY" then share one element.
    long number = vararray.findvar(folded(name));
    if (number < 0)
        number = vararray.add_elem(folded(name));
    st_elem_var& element = vararray.elemarray(number);
    // The type follows the latest value. Members set earlier under another type are not cleared
    // here, so a reader has to go by valuetype.
    element.valuetype = type;
    return element;
}

// A date is stored as a DateTime with a default Time, so it carries the type D like any other
// moment.
int win_base::set_var(const String& name, const Date& value) { return set_var(name, DateTime(value, Time())); }

int win_base::set_var(const String& name, const DateTime& value) {
    variable(name, 'D').dat = value;
    return 0;
}

int win_base::set_var(const String& name, const Decimal& value) {
    variable(name, 'N').num = value;
    return 0;
}

// All plain numbers become Decimal, so a reader finds them under the one type N.
int win_base::set_var(const String& name, double value) { return set_var(name, Decimal::fromDouble(value)); }
int win_base::set_var(const String& name, int value) { return set_var(name, Decimal(value)); }
int win_base::set_var(const String& name, long value) { return set_var(name, Decimal(value)); }

int win_base::set_var(const String& name, const String& value) {
    variable(name, 'S').str = value;
    return 0;
}

int win_base::get_var(const String& name, st_elem_value& value) {
    const long number = vararray.findvar(folded(name));
    if (number < 0)
        return -1;
    value = vararray.elemarray(number);
    return 0;
}
