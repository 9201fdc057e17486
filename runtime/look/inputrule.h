#pragma once

#include "runtime/datawindow/definition.h"

// What may be typed into a field and how it is put in shape on the way: the width in GBK bytes, capitals,
// numbers with their groups, dates whose hyphens come by themselves.
class InputRule {
public:
    enum Kind { Text, Number, Date };

    InputRule() = default;
    InputRule(const Definition::Column& column, const EditStyle& style);
    explicit InputRule(const QString& numberMask); // whose places before the point limit the digits, too

    // What only he knows for sure who has seen the keys.
    struct Typing {
        bool hasTypedCommas; // which have to part thousands; ours follow the digits
        bool isPasted;       // not typed key by key
    };

    // `text` is what typing or pasting made of `before`, `cursor` its place in it. Puts both in shape; a
    // change that is refused leaves `before`. What is no number stays as typed: accepting it tells what is wrong.
    void shape(const QString& before, QString& text, int& cursor, std::optional<Typing> typing = {}) const;

    Kind kind = Text;
    int bytes = 0; // 0: any length
    bool capitals = false;
    bool severalLines = false;
    bool latin = false; // nothing is composed
    QString mask;       // "" : a plain edit, which takes any character

private:
    void readNumberMask();
    bool take(const QString& before, QString& text, int& cursor, std::optional<Typing> typing) const; // false: refused
    bool takeNumber(QString& text, int& cursor, const Typing& typing) const;
    bool takeDate(const QString& before, QString& text, int& cursor) const;
    int digits = 18; // of a masked number, before the point
    int places = 0;  // … and behind it
    int parts = 6;   // of a date: up to days or seconds
    bool groups = false;
    bool isAccepted = true; // else nobody would tell, and what is no number is refused at once
};
