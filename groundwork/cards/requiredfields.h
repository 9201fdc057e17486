#pragma once

#include "runtime/view/datawindow.h"

// Fields of a form that mustn't stay empty, and what is said when one does.
struct RequiredField {
    QString column;
    String missing;
};
using RequiredFields = std::vector<RequiredField>;

// Whether all are filled, and lostCategory finds nothing; else the user is told, the cursor in the field.
bool isComplete(DataWindow& form, const RequiredFields& fields);

// The field by which a record is being moved into a category or area that nobody has any more, and what is said then;
// null: there is none. A record may stay where it is.
const RequiredField* lostCategory(const DataStore& records, long row, Buffer buffer = Buffer::Primary);

inline const RequiredFields requiredOfRetailCustomers = {{"custattach", "业务员不能为空,请输入业务员!"},
                                                         {"cz", "姓名不能为空,请输入姓名!"},
                                                         {"customer_id", "编码不能为空,请输入编码!"}};
