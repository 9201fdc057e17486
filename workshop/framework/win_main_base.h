#pragma once

#include "workshop/framework/win_base.h"
#include "workshop/framework/win_mdi_base.h"

// A document sheet in the frame. It has a toolbar of its own and writes panes of the status bar.
class win_main_base : public win_base {
    Q_OBJECT

public:
    win_main_base();

    // The object with the buttons, and its title; the height is in pixels, 48 when it makes no sense.
    void set_toolbar(const String& tool_bar_name, const String& tool_bar_title);
    void set_toolbar(const String& tool_bar_name, const String& tool_bar_title, Long pheight);
    void set_toolbar_protect(const String& button_name, bool on_off); // greyed and silent

    // Panes 1 to 5 of the sheet are the second to the sixth of the frame; another number does nothing.
    void set_microhelp_text(int no, const String& ptext);
    void set_microhelp_color(int no, Long pcolor);
    void set_microhelp_width(int no, Long pwidth);

    void press_who(DataWindow* dw, const String& who); // the buttons that move through the rows

    // Plays the pictures on the toolbar until a key or the mouse is moved. -1 for null.
    int of_settimer(Boolean ab_switch);

public slots:
    void open() override;
    void close() override;
    void resize(long type, long width, long height) override; // descendants leave room for the toolbar
    void timer() override;
    void key(long code, long flags) override; // Esc posts ue_close
    void mousemove(long flags, long x, long y) override;

    virtual long toolbar_itemchanged(long /*row*/, const DwObject& /*dwo*/, const String& /*data*/) { return 0; }
    virtual long toolbar_clicked(long /*x*/, long /*y*/, long /*row*/, const DwObject& /*dwo*/) { return 0; }
    virtual long toolbar_doubleclicked(long /*x*/, long /*y*/, long /*row*/, const DwObject& /*dwo*/) { return 0; }
    virtual long toolbar_buttonpressed(const String& /*pressed_who*/) { return 0; }
    virtual void ue_other() {}

protected:
    void keyPressEvent(QKeyEvent* event) override;
    int toolbarHeight() const; // 0 while it shows none

    st_microhelp_status microhelp_status; // as this sheet left the panes
    QPointer<datawin_toolbar> toolbar;
    String is_file;      // where the pictures are: 00.bmp, 01.bmp …
    int il_position = 0; // the next one
    int il_pic_num = 7;  // the last one; the first of a later round is 1

private:
    win_mdi_base& frame() const;
};
