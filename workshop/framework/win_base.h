#pragma once

#include "common/structures.h"
#include "groundwork/grids/datawin_apply.h"
#include "groundwork/n_cst_resize.h"
#include "groundwork/u_var_array.h"
#include "runtime/window/window.h"

// The root of the workshop's windows: the events that their button bars trigger by name, a list of their
// DataWindow controls, named values, and controls that follow the window's size.
class win_base : public Window {
    Q_OBJECT

public:
    explicit win_base(Kind kind = Main);

    // Controls are known by their name, which the window has given them before; each name counts once.
    // All answer 0, or -1 for "none", and then `found` stays as it was.
    int add_dw(datawin_apply& dw);
    int get_dw_num() const { return int(dwarray.size()); }
    int get_dw(long number, datawin_apply*& found) const;
    int get_dw(const String& name, datawin_apply*& found) const;
    int get_dw_main(datawin_apply*& found) const;
    int get_dw_brow(datawin_apply*& found) const;

    // Values live until the window closes. Names disregard letter case and blanks around them.
    int set_var(const String& name, const Date& value);
    int set_var(const String& name, const DateTime& value);
    int set_var(const String& name, const Decimal& value);
    int set_var(const String& name, double value);
    int set_var(const String& name, int value);
    int set_var(const String& name, long value);
    int set_var(const String& name, const String& value);
    int get_var(const String& name, st_elem_value& value);

    int of_setresize(Boolean on); // 1 done, 0 it was so already, -1 null

public slots:
    void open() override;
    void close() override;
    void resize(long type, long width, long height) override;

    virtual long ue_retrieve() { return 0; }
    virtual long ue_find() { return 0; }
    virtual long ue_save(int /*abswitch*/) { return 0; }
    virtual void ue_close() {}
    virtual long ue_delete() { return 0; }
    virtual long ue_print() { return 0; }
    virtual long ue_insert() { return 0; }
    virtual long ue_sum() { return 0; }
    virtual void ue_printpreview() {}
    virtual void ue_open() {}
    virtual long ue_copy() { return 0; }
    virtual void ue_cancel() {}
    virtual void ue_modify() {}
    virtual void ue_paste() {}
    virtual void ue_change() {}
    virtual void pfc_default() {}
    virtual void pfc_cancel() {}

protected:
    bool raiseOf(const String& button); // the event that it stands for on every bar; false: none

    std::unique_ptr<n_cst_resize> inv_resize; // while it is switched on
    u_var_array vararray;

private:
    int find(const std::function<bool(const datawin_apply&)>& fits, datawin_apply*& found) const;
    st_elem_var& variable(const String& name, char type);

    std::vector<datawin_apply*> dwarray;
};
