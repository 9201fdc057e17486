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

    // `text` is what typing or pasting made of `before`, `cursor` its place in it. Puts both in shape; a
    // change that is refused leaves `before`. What is no number stays as typed: accepting it tells what is wrong.
    // Our commas follow the digits, typed ones have to part thousands; who has seen the keys can tell them apart.
    void shape(const QString& before, QString& text, int& cursor, std::optional<bool> hasTypedCommas = {}) const;

    Kind kind = Text;
    int bytes = 0; // 0: any length
    bool capitals = false;
    bool severalLines = false;
    bool latin = false; // nothing is composed
    QString mask;       // "" : a plain edit, which takes any character

private:
    void readNumberMask();
    bool take(const QString& before, QString& text, int& cursor,
              std::optional<bool> hasTypedCommas) const; // false: refused
    bool takeNumber(QString& text, int& cursor, bool hasTypedCommas) const;
    bool takeDate(const QString& before, QString& text, int& cursor) const;
    int digits = 18; // of a masked number, before the point
    int places = 0;  // … and behind it
    int parts = 6;   // of a date: up to days or seconds
    bool groups = false;
    bool isAccepted = true; // else nobody would tell, and what is no number is refused at once
};
