#include "groundwork/dialogs/w_set_dwfilter.h"

#include "groundwork/grids/datawin_base.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"

static WindowClass<w_set_dwfilter> w_set_dwfilter_("w_set_dwfilter");
static WindowClass<w_set_dwfilter> w_filter_("w_filter");

namespace {
enum Comparison { Contains = 1, Begins, Equal, Unequal, Greater, NotLess, Less, NotGreater, Empty };
const QStringList comparisons = {"包含", "开头是", "等于", "不等于", "大于", "大于等于", "小于", "小于等于", "为空"};
const QStringList operators = {"", "", "=", "<>", ">", ">=", "<", "<=", ""};

QStringList headings(const std::vector<Field>& fields) {
    QStringList result{""};
    for (const Field& field : fields)
        result << field.heading;
    return result;
}
} // namespace

w_set_dwfilter::Condition::Condition(w_set_dwfilter& window, int y)
    : field(&window, {}, {46, y, 576, 88}), comparison(&window, comparisons, {640, y, 366, 88}),
      text(&window, "", {1024, y, 814, 88}), choices(&window, {}, {1024, y, 814, 88}) {
    fill(nullptr);
    field.selectionchanged += [this, &window] { fill(window.fieldOf(*this)); };
    comparison.selectionchanged += [this](long chosen) { text.Enabled(chosen != Empty); };
}

void w_set_dwfilter::Condition::fill(const Field* chosen) {
    const bool offers = chosen && !chosen->choices.isEmpty();
    choices.Reset();
    if (offers)
        choices.addItems(chosen->choices);
    choices.SelectItem(0);
    choices.Visible(offers);
    text.Visible(!offers);
    text.Enabled(chosen);
    comparison.Enabled(chosen);
    comparison.SelectItem(!chosen ? 0 : chosen->type == Any::StringType && !offers ? Contains : Equal);
}

String w_set_dwfilter::Condition::value() const { return Trim(text.Visible() ? text.Text() : choices.Text()); }

w_set_dwfilter::w_set_dwfilter() {
    Title("过滤");
    Resize(1925, 1096);
    rb_all.Checked(true);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { apply(); };
    cb_clear.clicked += [this] { filter("", ""); };
    cb_cancel.clicked += [this] { Close(*this); };
}

std::vector<std::unique_ptr<w_set_dwfilter::Condition>> w_set_dwfilter::makeConditions() {
    std::vector<std::unique_ptr<Condition>> lines;
    for (int line = 0; line < 5; ++line)
        lines.push_back(std::make_unique<Condition>(*this, 104 + line * 112));
    return lines;
}

void w_set_dwfilter::open() {
    w_response::open();
    dw = Message.parm<DataWindow*>();
    fields = Field::of(*dw);
    for (const auto& condition : conditions)
        condition->field.addItems(headings(fields));
}

const Field* w_set_dwfilter::fieldOf(const Condition& condition) const {
    const long chosen = condition.field.Selected(); // the first entry is none
    return chosen > 1 ? &fields[size_t(chosen - 2)] : nullptr;
}

String w_set_dwfilter::expression(const Field& field, const Condition& condition) {
    const long comparison = condition.comparison.Selected();
    const bool isText = field.type == Any::StringType;
    if (comparison == Empty)
        return "(isnull(" + field.name + ")" + (isText ? " or " + field.name + " = ''" : "") + ")";

    const bool isDate = Any::isDate(field.type), isPart = comparison == Contains || comparison == Begins;
    const auto refuse = [&] {
        MessageBox("提示", field.heading + (isDate ? "要填日期，例如 2026-07-03。" : "要填数字。"));
        return String(Null);
    };
    String value = Field::stored(*dw, field, condition.value());
    if (isDate && isPart)
        value = Field::partOfDate(value);
    if (value.isNull())
        return refuse();
    const String quoted = "'" + Escape(Upper(value)) + "'";
    if (isPart) {
        const String text = isText   ? "upper(" + field.value + ")"
                            : isDate ? "string(" + field.value + ",'yyyy-mm-dd')"
                                     : "string(" + field.value + ")";
        return "pos(" + text + "," + quoted + ")" + (comparison == Contains ? " > 0" : " = 1");
    }
    const auto day = isDate ? Format::parseDay(value.text()) : std::nullopt;
    String left = field.value, right = QString(value.text()).remove(','); // as the grid shows it
    if (isText) {
        left = "upper(" + field.value + ")";
        right = quoted;
    } else if (isDate) {
        left = "date(" + field.value + ")";
        right = "date('" + String(day.value_or(Null)) + "')";
    }
    if (!isText && !(isDate ? day.has_value() : bool(IsNumber(right))))
        return refuse();
    const String test = left + " " + operators[comparison - 1] + " " + right;
    return comparison == Unequal ? "(isnull(" + field.value + ") or " + test + ")" : "(" + test + ")";
}

void w_set_dwfilter::apply() {
    String all, label;
    for (const auto& condition : conditions) {
        const Field* const field = fieldOf(*condition);
        if (!field || (condition->value().isEmpty() && condition->comparison.Selected() != Empty))
            continue;
        const String one = expression(*field, *condition);
        if (one.isNull()) {
            condition->text.selectAll();
            return condition->text.SetFocus();
        }
        if (!all.isEmpty()) {
            all += rb_all.Checked() ? " and " : " or ";
            label += rb_all.Checked() ? "，" : " 或 ";
        }
        all += one;
        label += field->heading + condition->comparison.Text() + condition->value();
    }
    filter(all, label);
}

void w_set_dwfilter::filter(const String& expression, const String& label) {
    if (dw->SetFilter(expression) != 1) {
        MessageBox("提示", "这些条件不能用于过滤，请检查。");
        return;
    }
    dw->Filter();
    if (auto* const grid = dynamic_cast<datawin_base*>(dw))
        grid->tellFiltered(label, [grid] {
            grid->SetFilter("");
            grid->Filter();
        });
    CloseWithReturn(*this, label);
}
