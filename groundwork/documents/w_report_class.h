#pragma once

#include "groundwork/dates/period.h"
#include "groundwork/grids/u_dw.h"
#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// A report over a range of dates: the descendant sets the object and retrieves it in cb_1.clicked.
class w_report_class : public Window {
    Q_OBJECT

public:
    struct Button { // of the toolbar; one without a caption ends a group
        QString caption, event, tooltip;
    };
    explicit w_report_class(const std::vector<Button>& buttons = {{"打印", "ue_print", "打印报表"},
                                                                  {"导出", "ue_daochu", "保存为文件"},
                                                                  {},
                                                                  {"关闭", "ue_close", "关闭"}});

    kvt_vo_toolbar dw_button{this, {0, 0, 4400, 192}};
    StaticText st_1{this, "日期从", {46, 240, 400, 64}};
    uo_comctl_datetime uo_1{this, {460, 228, 480, 88}};
    StaticText st_2{this, "至", {970, 240, 110, 64}};
    uo_comctl_datetime uo_2{this, {1090, 228, 480, 88}};
    CommandButton cb_1{this, "查询(&Q)", {1630, 222, 340, 100}};
    u_dw dw_report{this, "", {0, 352, 4400, 2048}};

public slots:
    void open() override { dw_report.SetTransObject(sqlca); }
    void resize(long type, long width, long height) override;
    virtual void ue_print(); // previews what the report shows
    virtual void ue_daochu();
    virtual void ue_close() { Close(*this); }

protected:
    Period period() { return {uo_1, uo_2}; }
};
