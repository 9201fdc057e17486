/*
 * Builds a filter from lines of field, comparison and value, and applies it to the DataWindow
 * given as parameter. open() offers the fields, and choosing one makes fill() set up the rest of
 * its line. apply() checks the lines in order and joins their tests and their words side by side.
 * The window answers the words of the filter, or an empty text after showAll().
 */
#include "groundwork/dialogs/w_set_dwfilter.h"

#include "groundwork/grids/datawin_base.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"

static WindowClass<w_set_dwfilter> w_set_dwfilter_("w_set_dwfilter");
static WindowClass<w_set_dwfilter> w_filter_("w_filter");

namespace {
QStringList headings(const std::vector<Field>& fields) {
    QStringList result{""};
    for (const Field& field : fields)
        result << field.heading;
    return result;
}
} // namespace

// `text` and `choices` have the same place, and fill() shows one of them. Without a field the line
// starts with its text and comparison disabled.
w_set_dwfilter::Condition::Condition(w_set_dwfilter& window, int y)
    : field(&window, {}, {46, y, 576, 88}), comparison(&window, Field::comparisons, {640, y, 366, 88}),
      text(&window, "", {1024, y, 814, 88}), choices(&window, {}, {1024, y, 814, 88}) {
    fill(nullptr, nullptr);
    field.selectionchanged += [this, &window] { fill(window.fieldOf(*this), window.dw); };
    // Comparison::Empty needs no value, so there is nothing to type.
    comparison.selectionchanged += [this] { text.Enabled(chosenComparison() != Comparison::Empty); };
}

// `dw` is used only for a field with choices, so both arguments may be null to reset the line.
void w_set_dwfilter::Condition::fill(const Field* chosen, DataWindow* dw) {
    const bool offers = chosen && !chosen->choices.isEmpty();
    choices.Reset();
    if (offers)
        choices.addItems(chosen->values(*dw));
    choices.SelectItem(0);
    choices.Visible(offers);
    text.Visible(!offers);
    text.Enabled(chosen);
    comparison.Enabled(chosen);
    // Typed text is mostly a part of a value, so it starts with Contains; numbers, dates and
    // choices start with Equal.
    const auto usual = chosen && chosen->type == Any::StringType && !offers ? Comparison::Contains : Comparison::Equal;
    // Entries count from 1 and Comparison from 0; chosenComparison() takes the 1 off again.
    // Field::comparisons therefore has to keep the order of the enumeration.
    comparison.SelectItem(chosen ? long(usual) + 1 : 0);
}

Comparison w_set_dwfilter::Condition::chosenComparison() const { return Comparison(comparison.Selected() - 1); }

String w_set_dwfilter::Condition::value() const { return Trim(text.Visible() ? text.Text() : choices.Text()); }

w_set_dwfilter::w_set_dwfilter() {
    Title("过滤");
    Resize(1925, 1096);
    rb_all.Checked(true);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { apply(); };
    cb_clear.clicked += [this] { showAll(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

// The handlers of a Condition hold its address, so the lines are kept by pointer and never move.
// They stand at y 104, 216, 328, 440 and 552.
std::vector<std::unique_ptr<w_set_dwfilter::Condition>> w_set_dwfilter::makeConditions() {
    std::vector<std::unique_ptr<Condition>> lines;
    for (int line = 0; line < 5; ++line)
        lines.push_back(std::make_unique<Condition>(*this, 104 + line * 112));
    return lines;
}

void w_set_dwfilter::open() {
    w_response::open();
    dw = &existing(Message.parm<DataWindow*>());
    fields = Field::of(*dw);
    for (const auto& condition : conditions)
        condition->field.addItems(headings(fields));
}

const Field* w_set_dwfilter::fieldOf(const Condition& condition) const {
    const long chosen = condition.field.Selected(); // the first entry is none
    // Entry 2 is the first field, fields[0]: one off for the empty entry and one because entries
    // count from 1.
    return chosen > 1 ? &fields[size_t(chosen - 2)] : nullptr;
}

void w_set_dwfilter::apply() {
    String all, label;
    for (const auto& condition : conditions) {
        const Field* const field = fieldOf(*condition);
        if (!field)
            continue;
        // A field without a value stops here with the focus on what is to be filled in, and no
        // filter is changed.
        if (condition->value().isEmpty() && condition->chosenComparison() != Comparison::Empty)
            return condition->text.Visible() ? condition->text.SetFocus() : condition->choices.SetFocus();
        const String one = field->test(*dw, condition->chosenComparison(), condition->value());
        // A null test means that the value doesn't fit the type of the field. The window stays
        // open with the text selected for typing over.
        if (one.isNull()) {
            MessageBox("提示", field->heading + (Any::isDate(field->type)
                                                     ? "要填日期。" + Format::dayAdvice(condition->value().text())
                                                     : "要填数字。"));
            condition->text.selectAll();
            return condition->text.SetFocus();
        }
        // One choice joins all lines, so "and" and "or" don't mix between them. The words get the
        // matching separator, to tell the user the same as the filter does.
        if (!all.isEmpty()) {
            all += rb_all.Checked() ? " and " : " or ";
            label += rb_all.Checked() ? "，" : " 或 ";
        }
        all += one;
        label += field->words(condition->chosenComparison(), condition->value());
    }
    // No line with a field means no filter, the same as clearing it.
    if (all.isEmpty())
        return showAll();
    auto* const grid = dynamic_cast<datawin_base*>(dw);
    // A datawin_base takes the words along with the test; another DataWindow gets the test alone
    // and needs Filter() below to apply it. If either refuses, the window stays open with the
    // conditions as entered.
    if (grid ? !grid->limitRows({label.text(), all.text()}) : dw->SetFilter(all) != 1)
        return void(MessageBox("提示", "这些条件不能用于过滤，请检查。"));
    if (!grid)
        dw->Filter();
    CloseWithReturn(*this, label);
}

void w_set_dwfilter::showAll() {
    if (auto* const grid = dynamic_cast<datawin_base*>(dw)) {
        grid->showAll();
    } else {
        existing(dw).SetFilter("");
        dw->Filter();
    }
    // The empty answer tells the caller that no filter is left.
    CloseWithReturn(*this, "");
}
