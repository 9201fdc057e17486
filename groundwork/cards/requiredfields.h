#pragma once

#include "runtime/view/datawindow.h"

// Fields of a form that mustn't stay empty, and what is said when one does.
struct RequiredField {
    QString column;
    String missing;
};
using RequiredFields = std::vector<RequiredField>;

bool isComplete(DataWindow& form, const RequiredFields& fields); // else the user is told, the cursor in the field

inline const RequiredFields requiredOfRetailCustomers = {{"custattach", "业务员不能为空,请输入业务员!"},
                                                         {"cz", "姓名不能为空,请输入姓名!"},
                                                         {"customer_id", "编码不能为空,请输入编码!"}};
