/*
 * A code list without scroll bars that reads its rows as it opens, once dw_main has been given its
 * connection, which the reading needs.
 */
#pragma once

#include "catalog/codes/codelist.h"

class w_warehouses : public w_code_list {
    Q_OBJECT

public:
    w_warehouses(const String& title, const QString& object, const CodeListOptions& options)
        : w_code_list(title, object, options) {
        dw_main.HScrollBar(false);
        dw_main.VScrollBar(false);
    }

public slots:
    void open() override {
        w_code_list::open();
        dw_main.SetTransObject(sqlca);
        dw_main.Retrieve();
    }
};
