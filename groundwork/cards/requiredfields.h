#pragma once

#include "runtime/view/datawindow.h"

// Fields of a form that mustn't stay empty, and what is said when one does.
struct RequiredField {
    QString column;
    String missing;
};
using RequiredFields = std::vector<RequiredField>;

// Whether all are filled, and lostChoice finds nothing; else the user is told, the cursor in the field.
bool isComplete(DataWindow& form, const RequiredFields& fields);

// The field in which a category, area or supplier was chosen that isn't there any more, and what is said then; null:
// there is none. What was stored before may stay.
const RequiredField* lostChoice(const DataStore& records, long row, Buffer buffer = Buffer::Primary);

inline const RequiredFields requiredOfRetailCustomers = {{"custattach", "业务员不能为空,请输入业务员!"},
                                                         {"cz", "姓名不能为空,请输入姓名!"},
                                                         {"customer_id", "编码不能为空,请输入编码!"}};
// Whether there is a 接车人 who can be their 业务员; else the user is told before he types anything.
bool mayAddRetailCustomers();
