#pragma once

#include "workshop/framework/win_help_base.h"

// A calculator for a number field. It has no display: what is typed and every result stand in the field, which is asked
// to take the last one only.
class win_help_calculator : public win_help_base {
    Q_OBJECT

public:
    win_help_calculator();

    DataWindow dw_1{this, "d_calculator", {5, 4, 778, 652}};

    // 0 … 9, ".", + - * /, "=", c (clear), ce (clear entry) and back (its last digit). 1 done, 0 a second point, -1
    // refused.
    int of_buttonclicked(const String& as_key);
    // The number it goes on with, put into the field, too, when wanted. -1: null, or there is no field.
    int of_setvalue(const Decimal& adbl_value, bool ab_setrequestor);
    int of_setvalueonrequestor(const String& as_value);
    static bool of_isoperator(const String& as_operator);
    int of_performmath(Decimal& adbl_value, const String& as_operator, const Decimal& operand); // 1 done, -1 refused

public slots:
    void open() override;
    void deactivate() override; // what was begun is finished

private:
    void press(const String& key);
    void forget();
    int calculate(const QString& key);
    void show(const Decimal& result); // as if it had been typed

    String typedBefore; // into the field, and not accepted yet
    Decimal value;
    QString is_currvalue; // the entry: digits typed since the last operator
    QString is_curroperator;
    QString is_repeatoperator; // what "=" applies when nothing was typed since
    Decimal repeatvalue;
    QString is_prevkeystroke;
};
