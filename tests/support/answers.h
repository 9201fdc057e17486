#pragma once

#include "runtime/database/u_transaction.h"
#include "runtime/datawindow/datastore.h"

#include <gtest/gtest.h>

// What others get who ask a DataWindow object for a column: its values, with blanks between them.
inline std::string answers(const char* object, const std::vector<Any>& arguments, const ColumnName& column) {
    DataStore store(object);
    store.SetTransObject(sqlca);
    store.retrieve(arguments);
    QStringList values;
    for (long row = 1; row <= store.RowCount(); ++row)
        values << String(store.at(row, column)).text();
    return values.join(' ').toStdString();
}

struct Question {
    const char* object;
    std::vector<Any> arguments;
    ColumnName column;
    const char* answer;
};

inline void expectAnswers(const std::vector<Question>& questions) {
    for (const auto& [object, arguments, column, answer] : questions)
        EXPECT_EQ(answers(object, arguments, column), answer) << object;
}
