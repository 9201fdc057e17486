/*
 * Calculates inside a field of the caller's DataWindow, key by key. Clicks and keystrokes both
 * reach press(), which hands them to of_buttonclicked(). There is_currvalue collects the number
 * being typed, is_curroperator holds the pending operation and value the result so far, while
 * type() mirrors each step into the field. An accepted "=" fills in the result and closes the
 * window; forget() brings back the earlier text when a calculation is abandoned.
 */
#include "workshop/framework/win_help_calculator.h"

#include "common/keyboard.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

namespace {
WindowClass<win_help_calculator> registered("win_help_calculator");

constexpr int places = 6; // as many as amounts are stored with

String text(const Decimal& value) { return Round(value, places).toText(); }

// Keys of the keyboard; the number pad's point types no character.
String buttonOf(long code, long flags) {
    switch (code) {
    case Keyboard::Enter:
        return "=";
    case Keyboard::Backspace:
        return "back";
    case Keyboard::Delete:
        return "ce";
    case Keyboard::PadPoint:
        return ".";
    default:
        return gf_keyboard(code, flags);
    }
}
} // namespace

win_help_calculator::win_help_calculator() {
    Resize(787, 660);
    dw_1.Border(false);
    dw_1.buttonclicked += [this](long, long, const DwObject& object) { press(object.text); };
    dw_1.keydown += [this](long code, long flags) {
        if (code == Keyboard::Esc)
            forget();
        if (code == Keyboard::Enter && is_prevkeystroke.isEmpty()) { // nothing was calculated
            Close(*this);
            return true;
        }
        const String key = buttonOf(code, flags);
        press(key);
        return !key.isEmpty();
    };
}

void win_help_calculator::open() {
    win_help_base::open();
    dw_1.InsertRow(0);
    dw_1.SetFocus();
    // This must be read before the first key, since every calculation step overwrites the field.
    // If it stays empty, forget() undoes the typing instead of putting a text back.
    if (st.dw && st.dw->isEditing())
        typedBefore = st.dw->GetText();
}

// Half a calculation is no amount: what stood there before does again.
void win_help_calculator::forget() {
    if (!st.dw || is_prevkeystroke.isEmpty())
        return;
    if (typedBefore.isEmpty())
        st.dw->undoTyping();
    else
        type(typedBefore);
}

// The click elsewhere takes what stands in the field.
void win_help_calculator::deactivate() {
    // A calculation with both operands is finished before leaving: 12 + 3 becomes 15. If that
    // fails, as in a division by zero, the earlier text is put back. After 12 + alone there is
    // nothing to finish, and 12 stays in the field.
    if (!is_curroperator.isEmpty() && !is_currvalue.isEmpty() && of_buttonclicked("=") != 1)
        forget();
    win_help_base::deactivate();
}

void win_help_calculator::press(const String& key) {
    // Only "=" ends the calculator, and only if the field accepts the amount; otherwise the window
    // stays open for more keys.
    if (of_buttonclicked(Trim(key)) == 1 && Trim(key) == "=" && fill(text(value)))
        Close(*this);
}

int win_help_calculator::of_buttonclicked(const String& as_key) {
    QString key = Lower(as_key).text();
    if (key == ",") // the point's neighbour, which parts nothing here
        key = ".";
    // Removing the last character is treated as "ce", so the field shows 0 and not an empty text.
    // With nothing typed, the key is ignored.
    if (key == "back") {
        if (is_currvalue.isEmpty())
            return 0;
        is_currvalue.chop(1);
        if (is_currvalue.isEmpty())
            key = "ce";
    }
    if (key == "c") {
        is_curroperator = is_currvalue = is_repeatoperator = "";
        repeatvalue = 0;
        show(0);
    } else if (key == "ce") {
        // Only the number being typed is dropped. With an operation pending, value is kept: 12 +
        // 3, ce, 4 = gives 16.
        is_currvalue = "";
        repeatvalue = 0;
        if (is_curroperator.isEmpty())
            show(0);
        else
            type("0");
    } else if (key == "back") {
        repeatvalue = Decimal(is_currvalue);
        type(is_currvalue);
    } else if (key == ".") {
        // A second point is ignored, and a point typed first becomes "0.".
        if (is_currvalue.contains('.'))
            return 0;
        is_currvalue += is_currvalue.isEmpty() ? "0." : ".";
        type(is_currvalue);
    } else if (key.size() == 1 && key.front().isDigit()) {
        repeatvalue = Decimal(is_currvalue + key); // a digit too many changes nothing
        is_currvalue += key;
        type(is_currvalue);
    } else if (!of_isoperator(key) && key != "=") {
        return -1;
    } else if (of_isoperator(key) && of_isoperator(is_prevkeystroke)) {
        // Of two operators in a row the later one counts, without calculating: 12 + * 3 = gives
        // 36.
        is_curroperator = key;
    } else if (calculate(key) != 1) {
        return -1;
    }
    // Ignored and failed keys have returned before this, so they don't count as the previous
    // keystroke.
    is_prevkeystroke = key;
    return 1;
}

// Operations go from left to right.
int win_help_calculator::calculate(const QString& key) {
    // The work is done on a copy. When a division by zero is refused, value, operator and operand
    // are all as they were, and the user can correct the number.
    Decimal result = value;
    int done = 1;
    // A pending operation is carried out as soon as the next operator arrives: 2 + 3 * 4 = first
    // makes 5 and then 20. Without a pending one, the typed number itself becomes the result. With
    // no number typed, "=" repeats the last operation: after 12 + 3 = 15, another "=" makes 18.
    if (!is_currvalue.isEmpty() && !is_curroperator.isEmpty())
        done = of_performmath(result, is_curroperator, Decimal(is_currvalue));
    else if (!is_currvalue.isEmpty())
        result = Decimal(is_currvalue);
    else if (key == "=" && !is_repeatoperator.isEmpty())
        done = of_performmath(result, is_repeatoperator, repeatvalue);
    if (done != 1)
        return -1;

    if (of_isoperator(key)) {
        // The result is remembered as operand too, in case "=" follows at once: 5 + = gives 10. A
        // digit typed next replaces it.
        is_repeatoperator = key;
        repeatvalue = result;
    }
    is_curroperator = of_isoperator(key) ? key : "";
    is_currvalue = "";
    show(result);
    return 1;
}

bool win_help_calculator::of_isoperator(const String& as_operator) {
    // The length has to be tested, because contains() is true for an empty text and would also
    // accept "+-".
    return as_operator.text().size() == 1 && QStringLiteral("/*+-").contains(as_operator.text());
}

int win_help_calculator::of_performmath(Decimal& adbl_value, const String& as_operator, const Decimal& operand) {
    if (!of_isoperator(as_operator))
        return -1;
    if (as_operator == "/" && operand == 0) {
        MessageBox("被零除错误...", "不能被零除!", Icon::Exclamation);
        return -1;
    }
    if (as_operator == "/")
        adbl_value = adbl_value / operand;
    else if (as_operator == "*")
        adbl_value = adbl_value * operand;
    else if (as_operator == "+")
        adbl_value = adbl_value + operand;
    else
        adbl_value = adbl_value - operand;
    return 1;
}

void win_help_calculator::show(const Decimal& result) {
    // value keeps the result unrounded for the next step, while the field gets six places: 1 / 3
    // shows 0.333333.
    value = result;
    type(text(value));
}

int win_help_calculator::of_setvalue(const Decimal& adbl_value, bool ab_setrequestor) {
    // A null is refused and leaves value as it was. The field is touched only when ab_setrequestor
    // asks for it.
    if (adbl_value.isNull())
        return -1;
    value = adbl_value;
    if (ab_setrequestor)
        of_setvalueonrequestor(text(value));
    return 1;
}

int win_help_calculator::of_setvalueonrequestor(const String& as_value) {
    // An answer of -1 means that there is no DataWindow to write to; whether the field accepted
    // the text is not part of the answer.
    if (!st.dw)
        return -1;
    fill(as_value);
    return 1;
}
