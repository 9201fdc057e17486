/*
 * Gives a document sheet its toolbar and its share of the frame's status bar. The toolbar is made
 * in open and stays hidden until set_toolbar gives it an object; its events are passed on to
 * virtual methods that a descendant overrides. What the sheet writes to a pane goes both into
 * microhelp_status and to the frame. While the timer runs, it changes the picture on the toolbar,
 * and a key or a mouse move stops it.
 */
#include "workshop/framework/win_main_base.h"

#include "common/globals.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

#include <QKeyEvent>

namespace {
constexpr int usualHeight = 48;

bool isPane(int pane) { return pane >= 2 && pane <= 6; }
Long notNegative(Long value) { return value > 0 ? value : Long(0); }
} // namespace

win_main_base::win_main_base() {
    Move(9, 388);
    Resize(3657, 1896);
}

// Open and close both come through here, so a sheet whose parent window is no win_mdi_base fails
// with a Fault as soon as it is opened.
win_mdi_base& win_main_base::frame() const {
    if (auto* frame = qobject_cast<win_mdi_base*>(ParentWindow()))
        return *frame;
    throw Fault(QStringLiteral("%1: a sheet needs a frame").arg(ClassName()), 20502);
}

void win_main_base::open() {
    win_base::open();
    frame().microhelp.read_default_status(microhelp_status);
    OpenUserObjectWithParm(toolbar, static_cast<Window*>(this), 0, 0);
    toolbar->Visible(false); // until it has buttons
    // This handler and the three below return what the sheet's method returns, so an override also
    // decides the result of the event.
    toolbar->toolbar_buttonpressed += [this](const String& name) { return toolbar_buttonpressed(name); };
    toolbar->itemchanged +=
        [this](long row, const DwObject& object, const String& data) { return toolbar_itemchanged(row, object, data); };
    toolbar->clicked +=
        [this](long x, long y, long row, const DwObject& object) { return toolbar_clicked(x, y, row, object); };
    toolbar->doubleclicked +=
        [this](long x, long y, long row, const DwObject& object) { return toolbar_doubleclicked(x, y, row, object); };
}

void win_main_base::close() {
    win_base::close();
    frame().microhelp.set_default_status();
    // Posted, not triggered, so that it waits its turn in the queue instead of running in the
    // middle of closing.
    if (w_main)
        w_main->PostEvent("ue_menu");
}

void win_main_base::resize(long type, long width, long height) {
    win_base::resize(type, width, height);
    // A resize may come before open has made the toolbar.
    if (toolbar)
        toolbar->Resize(int(width), toolbar->Height());
}

int win_main_base::toolbarHeight() const { return toolbar && toolbar->Visible() ? toolbar->Height() : 0; }

void win_main_base::set_toolbar(const String& tool_bar_name, const String& tool_bar_title) {
    existing(toolbar.data()).setDataObject(Trim(tool_bar_name).text());
    // Escaped because it is put between quotes in the Modify below. An empty title leaves the
    // texts of the object alone.
    const QString title = Escape(Trim(tool_bar_title)).text();
    if (!title.isEmpty())
        toolbar->Modify("title_a.text='" + title + "' title_b.text='" + title + "'");
    // An empty name hides the toolbar again.
    toolbar->Visible(!toolbar->dataObject().isEmpty());
    // Showing or hiding the toolbar changes toolbarHeight but not the window, so the layout has to
    // be asked for here.
    resize(0, WorkSpaceWidth(), WorkSpaceHeight());
}

void win_main_base::set_toolbar(const String& tool_bar_name, const String& tool_bar_title, Long pheight) {
    const auto height = int(pheight > 1 ? pheight.toInt() : usualHeight);
    // The height comes first, since the call below ends in resize, where descendants lay
    // themselves out by it.
    existing(toolbar.data()).Resize(toolbar->Width(), Units::y(height));
    set_toolbar(tool_bar_name, tool_bar_title);
}

void win_main_base::set_toolbar_protect(const String& button_name, bool on_off) {
    existing(toolbar.data()).set_protect(button_name, on_off);
}

void win_main_base::set_microhelp_text(int no, const String& ptext) {
    const int pane = no + 1;
    if (!isPane(pane))
        return;
    // The list counts from 0 and the frame's panes from 1: the sheet's pane 1 is pane 2 of the
    // frame and entry 1 here.
    microhelp_status.*microhelpPanes[pane - 1].text = ptext;
    frame().microhelp.set_item_text(pane, ptext);
}

void win_main_base::set_microhelp_color(int no, Long pcolor) {
    const int pane = no + 1;
    if (!isPane(pane))
        return;
    const auto color = short(notNegative(pcolor).toInt());
    microhelp_status.*microhelpPanes[pane - 1].color = color;
    frame().microhelp.set_item_color(pane, color);
}

void win_main_base::set_microhelp_width(int no, Long pwidth) {
    const int pane = no + 1;
    if (!isPane(pane))
        return;
    const auto width = long(notNegative(pwidth).toInt());
    // Notes the new width and hands back the old one in one step; the frame is troubled only when
    // they differ.
    if (std::exchange(microhelp_status.*microhelpPanes[pane - 1].width, width) != width)
        frame().microhelp.set_item_width(pane, int(width));
}

// The grid matters to the four buttons that move. The other two raise an event and don't touch it,
// and an unknown name does nothing.
void win_main_base::press_who(DataWindow* dw, const String& who) {
    if (who == "button_locate")
        TriggerEvent("ue_find");
    else if (who == "button_first")
        existing(dw).ScrollToRow(1);
    else if (who == "button_last")
        existing(dw).ScrollToRow(dw->RowCount());
    else if (who == "button_next")
        existing(dw).ScrollNextRow();
    else if (who == "button_prev")
        existing(dw).ScrollPriorRow();
    else if (who == "button_others")
        TriggerEvent("ue_other");
}

int win_main_base::of_settimer(Boolean ab_switch) {
    if (ab_switch.isNull())
        return -1;
    // Ten pictures a second; an interval of 0 stops them.
    Timer(ab_switch ? 0.1 : 0);
    return 0;
}

void win_main_base::timer() {
    if (!toolbar)
        return;
    const String folder = Trim(is_file).isEmpty() ? String() : is_file;
    // Nothing is put between folder and number, so is_file has to end with its separator: "pics/"
    // and 3 give "pics/03.bmp".
    toolbar->Modify("picture.filename='" + Escape(folder + String(il_position, "00") + ".bmp") + "'");
    il_position = il_position == il_pic_num ? 1 : il_position + 1;
}

void win_main_base::key(long code, long) {
    Timer(0);
    if (code == Keyboard::Esc)
        PostEvent("ue_close");
}

// What Esc does is up to that event alone.
void win_main_base::keyPressEvent(QKeyEvent* event) {
    // win_base doesn't get to see this key, so nothing it does with keys can come on top of the
    // posted ue_close.
    if (event->key() == Qt::Key_Escape)
        Script::run([&] { key(Keyboard::code(*event), Keyboard::flags(*event)); });
    else
        win_base::keyPressEvent(event);
}

void win_main_base::mousemove(long, long, long) { Timer(0); }
