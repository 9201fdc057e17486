#pragma once

#include "runtime/datawindow/posting.h"

#include <QStringList>

// Where records of a kind may still be needed, and what is said then. `count` counts the rows that name a code.
struct Need {
    QString count;
    String caption, message;
};
using Needs = std::vector<Need>;

inline const Needs needsOfAreas = {{"select count(*) from BA_qxqp_repair_repaircustomer_info where custarea = ?",
                                    "提示",
                                    "该区域已经在车辆资料里使用，不能删除。请先把这些客户的所属区域改为别的区域。"},
                                   {"select count(*) from BA_qxqp_repair_salecustomer_info where custarea = ?", "提示",
                                    "该区域已经在零售客户资料里使用，不能删除"}};

enum class Released { Yes, Needed, Failed };

// A posting for records that go: it begins by asking whether something still needs one of their codes. Without
// steps it only asks. The user is told why nothing was done; a question that fails is a failure, too.
Released release(const Needs& needs, const std::vector<String>& codes, const std::function<void(Posting&)>& steps = {},
                 const String& failure = "数据删除失败");

// Deletes the current record of a list, which `called` tells from others, when nothing needs its code, the user agrees
// and nobody has changed it since. `lost` says what goes with it.
void deleteCurrent(DataStore& rows, const Needs& needs, const String& code, const QStringList& called,
                   const QString& lost = "");
