/*
 * Keeps the main window in step with its sheets and with the day. Opening it builds the menu bar
 * and the start page, sets the working date and starts the timer; until then menu and page are
 * null. A change of sheet reaches the menu through a posted ue_menu, and ue_status renews the date
 * and the status line together.
 */
#include "host/frame/w_frame.h"

#include "common/globals.h"
#include "host/frame/m_main.h"
#include "host/frame/startpage.h"
#include "runtime/values/functions.h"

#include <QCoreApplication>
#include <QShortcut>

static WindowClass<w_frame> w_main_("w_main");

w_frame::w_frame() {
    Title("汽车维修与配件管理");
    setMinimumSize(800, 500);
    new QShortcut(QKeySequence::NextChild, &mdi_1, &mdi_1, &QMdiArea::activateNextSubWindow);
    connect(&mdi_1, &QMdiArea::subWindowActivated, this, [this] { PostEvent("ue_menu"); });
}

w_frame::~w_frame() {
    // Another frame may have taken w_main over by now, and its pointer has to stay.
    if (w_main == this)
        w_main = nullptr;
    ScriptObject::mayRaise = nullptr;
}

void w_frame::open() {
    w_main = this;
    ScriptObject::mayRaise = [](const QString& event) { return ::mayRaise(event); };
    menu = new m_main(*this);
    setMenuBar(menu);
    page = new StartPage(mdi_1.viewport(), *this);
    ue_status();
    // Comes last, since timer() needs page.
    Timer(60);
}

void w_frame::close() { QCoreApplication::exit(); }

// The working date goes on at midnight.
void w_frame::timer() {
    page->update(); // it greets by the hour
    if (g_dqrq != Today())
        ue_status();
}

void w_frame::ue_status() {
    g_dqrq = Today();
    st_microhelp_status status;
    status.text_1 = is_报表标题.isEmpty() ? String("就绪") : is_报表标题;
    status.text_5 = gs_opername;
    status.width_5 = 500;
    status.text_6 = String(g_dqrq);
    status.width_6 = 420;
    microhelp.change_default_status(status);
}

void w_frame::ue_menu() {
    const QMdiSubWindow* sub = mdi_1.currentSubWindow();
    menu->follow(sub ? qobject_cast<Window*>(sub->widget()) : nullptr);
}
