/*
 * Opens small windows on a test desk and checks the order and side effects of opening, closing,
 * activation, keys, clicks, focus, scrolling and timers. The events of w_life go through note(),
 * which appends them to the shared diary and then runs the script that the test put into
 * w_life::when under the event's name. A test thus steers a window from inside its events and
 * afterwards compares the diary. Posted events are still waiting when Open returns and run in
 * Desk::settle(), so it matters on which side of that call a check stands.
 */
#include "tests/support/testdesk.h"

#include "runtime/window/controls.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

#include <QPointer>
#include <QScrollBar>
#include <QThread>

// Qt exports this function for its own test library and declares it in no public header, so the
// signature must match the Qt that is linked.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
                                      Qt::MouseButtons down, Qt::MouseButton button, QEvent::Type type,
                                      Qt::KeyboardModifiers modifiers, int timestamp);
QT_END_NAMESPACE

// Notes what happens to the windows of these tests, in order.
inline QStringList diary;

// Does at each event what a test asks for.
class w_life : public Window {
    Q_OBJECT

public:
    // The script for create runs inside this constructor, before the constructor body of a
    // descendant and before the caller of new has a pointer.
    explicit w_life(Kind kind = Main) : Window(kind) {
        Title("生命");
        Resize(1000, 800);
        note("create");
    }
    // Writes to the diary directly instead of through note(), so no test script gets hold of a
    // window that is being destroyed.
    ~w_life() override { diary << ClassName() + " gone"; }

    SingleLineEdit sle_1{this, "", {40, 40, 400, 80}};
    SingleLineEdit sle_2{this, "", {40, 160, 400, 80}};
    CommandButton cb_ok{this, "确定(&O)", {40, 300, 300, 100}};
    CommandButton cb_cancel{this, "取消", {400, 300, 300, 100}};

    static inline std::map<QString, std::function<void(w_life&)>> when; // by event
    static inline bool staysOpen = false;

public slots:
    void open() override { note("open"); }
    long closequery() override {
        note("closequery");
        // Read after note() has run the script, so a script for closequery can still decide the
        // answer to this very call. True becomes 1, which keeps the window open.
        return staysOpen;
    }
    void close() override { note("close"); }
    void activate() override { note("activate"); }
    void deactivate() override { note("deactivate"); }
    void resize(long, long width, long height) override {
        note(QStringLiteral("resize %1x%2").arg(Units::pixelsX(int(width))).arg(Units::pixelsY(int(height))));
    }
    void key(long code, long flags) override { note(QStringLiteral("key %1 %2").arg(code).arg(flags)); }
    void timer() override { note("timer"); }
    virtual void ue_plain() { note("ue_plain"); }
    virtual long ue_save(long number, const String& text, bool flag) {
        note(QStringLiteral("ue_save %1 '%2' %3").arg(number).arg(text.text()).arg(flag));
        return 1;
    }

protected:
    void note(const QString& event) {
        diary << event;
        // The first word is the key: "resize 213x175" looks up resize. An event without a script
        // is only noted. The script runs from a copy, so it may replace or clear the entries of
        // when while it runs.
        if (const auto found = when.find(event.section(' ', 0, 0)); found != when.end())
            std::function(found->second)(*this);
    }
};

class w_life_response : public w_life {
    Q_OBJECT

public:
    w_life_response() : w_life(Response) {}

public slots:
    void ue_plain() override {
        w_life::ue_plain();
        note("ue_plain of the descendant");
    }
};

namespace {
WindowClass<w_life> w_life_("w_life");
// The pop-up is the same class under a second name, so a test can have both open at once and tell
// them apart by kind().
WindowFactory w_life_popup_("w_life_popup", [] { return new w_life(Window::Popup); });
WindowClass<w_life_response> w_life_response_("w_life_response");

class Windows : public TestDesk {
protected:
    // diary, when and staysOpen are static and outlive a test. Without this reset the scripts of
    // one test, which may refer to its local variables, would run in the next.
    void SetUp() override {
        TestDesk::SetUp();
        diary.clear();
        w_life::when.clear();
        w_life::staysOpen = false;
    }
    // Settles before it returns, so posted events have already run. The cast is unchecked: the
    // name must belong to w_life or a descendant, and no script may have closed the window on the
    // way.
    static w_life& opened(const QString& name = "w_life") {
        Open(name);
        Desk::settle();
        return static_cast<w_life&>(*openWindow(name));
    }
    // Timers need real time, so this keeps handling events in steps of about 2 ms until the time
    // is up, instead of settling just once.
    static void wait(int milliseconds) {
        for (const QDeadlineTimer end(milliseconds); !end.hasExpired(); QThread::msleep(2))
            Desk::settle();
    }
    static w_life& as(Window& window) { return static_cast<w_life&>(window); }
};

TEST_F(Windows, OpenInOrder) {
    w_life::when["open"] = [](w_life& w) {
        EXPECT_EQ(w.Width(), 1000);
        w.PostEvent("ue_plain");
    };
    w_life::when["ue_plain"] = [](w_life& w) {
        EXPECT_TRUE(w.isVisible());
        w.PostEvent("ue_save");
    };
    // The name is found whatever its case. When Open returns the window is active, but ue_plain,
    // posted from open, is still waiting; it and the ue_save it posts in turn run in settle().
    EXPECT_EQ(Open("W_Life"), 1);
    EXPECT_EQ(diary, QStringList({"create", "open", "resize 213x175", "activate"}));
    Desk::settle();
    EXPECT_EQ(diary.mid(4), QStringList({"ue_plain", "ue_save 0 '' 0"}));
    w_life& w = as(*openWindow("w_life"));
    EXPECT_TRUE(w.sle_1.hasFocus()) << "the lowest tab order";

    EXPECT_EQ(Open("w_life"), 1) << "is open: comes to the front";
    EXPECT_EQ(diary.count("open"), 1);
    EXPECT_EQ(Open("w_unknown"), -1);
}

TEST_F(Windows, CloseInOrder) {
    w_life& w = opened();
    diary.clear();
    w_life::staysOpen = true;
    Close(w);
    EXPECT_EQ(diary, QStringList({"closequery"}));
    EXPECT_TRUE(w.isOpen());

    w_life::staysOpen = false;
    w_life::when["close"] = [](w_life& w) { w.PostEvent("ue_plain"); }; // in vain
    // Closing again from within closequery asks one more time and then stops: the diary holds two
    // questions but a single close.
    w_life::when["closequery"] = [](w_life& w) { Close(w); };
    Desk::closeBox(w);
    EXPECT_EQ(diary, QStringList({"closequery", "closequery", "close", "w_life gone"}));
    EXPECT_EQ(openWindow("w_life"), nullptr);
}

TEST_F(Windows, StayOnceWhenTheQuestionFails) {
    w_life& w = opened();
    w_life::when["closequery"] = [](w_life&) { throw Fault("array index"); };
    Desk::answer(1);
    // The first failure of closequery only reports the fault and keeps the window open.
    Close(w);
    // From the second failure on, the report is followed by a question whose default is button 2.
    // Answer 2 keeps the window open, as the next round checks; answer 1 closes it despite the
    // fault.
    for (const int answer : {2, 1}) {
        EXPECT_TRUE(w.isOpen());
        Desk::answer(1);
        Desk::answer(answer); // whether it closes nevertheless
        Close(w);
        EXPECT_EQ(Desk::lastBox().defaultButton, 2);
    }
    EXPECT_FALSE(w.isOpen());
}

TEST_F(Windows, CloseThemselvesAtAnyMoment) {
    for (const QString name : {"w_life", "w_life_response"})
        for (const QString event : {"open", "resize", "activate"}) {
            // The script goes on after closing its own window, so the object has to outlive it.
            // Open still answers 1 although openWindow no longer finds the window, and after
            // settle() the diary must end with its destruction.
            w_life::when = {{event, [](w_life& w) {
                                 Close(w);
                                 CloseWithReturn(w, "late");
                                 w.Title("still there"); // the object lives as long as the script
                             }}};
            diary.clear();
            EXPECT_EQ(Open(name), 1);
            EXPECT_EQ(openWindow(name), nullptr);
            Desk::settle();
            EXPECT_EQ(diary.last(), name + " gone") << event.toStdString();
        }
}

TEST_F(Windows, AnswerTheFirstReturn) {
    Desk::inNextWindow([](Window& w) {
        CloseWithReturn(w, "first");
        CloseWithReturn(w, "second");
    });
    OpenWithParm("w_life_response", "hello");
    EXPECT_EQ(Message.StringParm.text(), "first");

    // This dialog gives no answer itself, so what its close event writes into Message is what the
    // opener finds.
    Desk::inNextWindow([](Window&) {});
    w_life::when["close"] = [](w_life&) { Message.StringParm = "written by close"; };
    OpenWithParm("w_life_response", "hello");
    EXPECT_EQ(Message.StringParm.text(), "written by close");

    // An answer given only in the close event still counts. The number 0 fills DoubleParm and
    // leaves StringParm empty, so the parameter "hello" can't pass for an answer.
    w_life::when["close"] = [](w_life& w) { CloseWithReturn(w, 0); };
    Desk::inNextWindow([](Window&) {});
    OpenWithParm("w_life_response", "hello");
    EXPECT_FALSE(Message.DoubleParm.isNull());
    EXPECT_EQ(Message.StringParm.text(), "");
}

TEST_F(Windows, AnswerNothingWhenCancelled) {
    struct Chosen {
        int code = 7;
    };
    // The parameter can be read already while the window is being constructed, and is still there
    // in open.
    w_life::when["create"] = [](w_life&) { EXPECT_EQ(Message.parm<Chosen>().code, 7); };
    w_life::when["open"] = [](w_life&) { EXPECT_TRUE(Message.has<Chosen>()); };
    // The close box gives no answer, so the parameter itself must vanish from Message; otherwise
    // the opener would take what it sent for the person's choice.
    Desk::inNextWindow([](Window& w) { Desk::closeBox(w); });
    OpenWithParm("w_life_response", Chosen());
    EXPECT_FALSE(Message.has<Chosen>());
    EXPECT_THROW(Message.parm<Chosen>(), Fault);
    EXPECT_EQ(Message.StringParm.text(), "");
}

// What waits in the queue must not come between an answer and the statement that reads it.
TEST_F(Windows, PostedEventsWaitForTheOpener) {
    w_life& w = opened();
    QString answer;
    w.cb_ok.clicked = [&] {
        // ue_plain is posted to the opener while the dialog is up. If it ran before the line after
        // Open has read Message, answer would be "spoilt". The diary shows at the end that it
        // wasn't lost.
        Desk::inNextWindow([&](Window& dialog) {
            w.PostEvent("ue_plain");
            CloseWithReturn(dialog, "answer");
        });
        w_life::when["ue_plain"] = [](w_life&) { Message.StringParm = "spoilt"; };
        Open("w_life_response");
        answer = Message.StringParm.text();
    };
    Desk::click(w.cb_ok);
    EXPECT_EQ(answer, "answer");
    EXPECT_TRUE(diary.contains("ue_plain"));
}

TEST_F(Windows, FindEventsByName) {
    w_life& w = opened("w_life");
    diary.clear();
    // Event names are compared without regard to case, and parameters that TriggerEvent isn't
    // given arrive as 0, an empty text and false.
    EXPECT_EQ(w.TriggerEvent("UE_Save"), 1);
    EXPECT_EQ(diary, QStringList({"ue_save 0 '' 0"}));
    // Slots that come from Qt, such as show and deleteLater, must not be reachable as events; they
    // answer -1 like an unknown name.
    for (const char* name : {"ue_nothing", "show", "setFocus", "deleteLater", "mousemove", ""})
        EXPECT_EQ(w.TriggerEvent(name), -1) << name;

    int clicks = 0, own = 0;
    w.cb_ok.clicked = [&] { ++clicks; };
    w.cb_ok.on("ue_Key") += [&] { ++own; };
    EXPECT_EQ(w.cb_ok.TriggerEvent("Clicked"), 1);
    EXPECT_EQ(w.cb_ok.TriggerEvent("ue_key"), 1);
    EXPECT_EQ(w.cb_cancel.TriggerEvent("clicked"), -1) << "no script";
    EXPECT_EQ(w.cb_cancel.TriggerEvent("ue_key"), -1) << "of another button";
    // Tens count the clicks and ones count ue_key, so 11 means that each script ran exactly once.
    EXPECT_EQ(clicks * 10 + own, 11);

    Desk::inNextWindow([](Window& w) {
        diary.clear();
        w.TriggerEvent("ue_plain");
        EXPECT_EQ(diary, QStringList({"ue_plain", "ue_plain of the descendant"}));
    });
    Open("w_life_response");
}

TEST_F(Windows, ReportAFaultOnceAndGoOn) {
    w_life& w = opened();
    int after = 0;
    w.on("ue_deep") += [] { throw Fault("array index", 3); };
    // The fault is thrown two scripts deep. It skips the increment here too, yet raises a single
    // box, and the next click works as usual.
    w.cb_ok.clicked = [&] {
        w.TriggerEvent("ue_deep");
        ++after;
    };
    Desk::answer(1);
    Desk::click(w.cb_ok);
    EXPECT_EQ(Desk::boxes().size(), 1);
    EXPECT_EQ(Desk::lastBox().text, "array index");
    EXPECT_EQ(after, 0) << "the fault ends the scripts that called";

    w.cb_ok.clicked = [&] { ++after; };
    Desk::click(w.cb_ok);
    EXPECT_EQ(after, 1);
}

// A timer that fails would otherwise raise box after box, and nobody could close the window.
TEST_F(Windows, ReportAFaultInAnyEventOnce) {
    // Each case names the event whose script throws and what then brings it about. The scripts for
    // open, activate and resize have already failed while the window opened, so their causes add
    // nothing. The timer is due every 10 ms during a wait of 60 ms, so it would fail several times
    // if it went on.
    const std::pair<QString, std::function<void(w_life&)>> cases[] = {
        {"open", [](w_life& w) { EXPECT_TRUE(w.isVisible()); }},
        {"activate", [](w_life&) {}},
        {"resize", [](w_life&) {}},
        {"deactivate", [](w_life&) { Desk::activate(nullptr); }},
        {"key", [](w_life& w) { Desk::press(w, Qt::Key_F8); }},
        {"timer", [](w_life& w) { w.Timer(0.01), wait(60); }},
        {"closequery", [](w_life& w) { Close(w); }},
        {"close", [](w_life& w) { Close(w); }},
    };
    for (const auto& [event, cause] : cases) {
        w_life::when = {{event, [](w_life&) { throw Fault("null object reference", 20502); }}};
        // Counted before opening, because some of the events fail right there.
        const auto before = Desk::boxes().size();
        Desk::answer(1);
        w_life& w = opened();
        cause(w);
        EXPECT_EQ(Desk::boxes().size(), before + 1) << event.toStdString();
        // Takes the failing script away first, so that a window its fault kept open can be closed
        // before the next case.
        w_life::when.clear();
        Close(w);
        Desk::settle();
    }
}

TEST_F(Windows, RestoreAtTheEndOfTheOutermostScript) {
    QStringList order;
    Script::run([&] {
        // Registered first but run last: the end of the inner script doesn't count, only that of
        // the outermost one.
        Script::atEnd(nullptr, [&] { order << "restored"; });
        Script::run([&] { order << "inner"; });
        order << "outer";
    });
    EXPECT_EQ(order, QStringList({"inner", "outer", "restored"}));
}

TEST_F(Windows, PostsVanishWithTheirObject) {
    auto* w = &opened();
    bool ran = false;
    auto* control = new CommandButton(w, "x", {0, 500, 100, 100});
    control->on("ue_x") += [&] { ran = true; };
    // One post goes to a control that is deleted, the other to a window that closes before the
    // queue is handled. Neither may run, since its object is gone by then.
    control->PostEvent("ue_x");
    delete control;
    Script::post(w, [&] { ran = true; });
    Close(*w);
    Desk::settle();
    EXPECT_FALSE(ran);
}

// A window that another one's script waits for must survive being closed meanwhile.
TEST_F(Windows, LiveUntilTheWaitingScriptHasEnded) {
    // A QPointer turns null when its object is destroyed, so it shows when the window really goes:
    // not in the settle() inside the dialog, but once the click script has ended.
    QPointer<w_life> w = &opened();
    w->cb_ok.clicked = [&] {
        Desk::inNextWindow([&](Window&) {
            Close(*w);
            Desk::settle();
        });
        Open("w_life_response");
        ASSERT_TRUE(w);
        EXPECT_TRUE(w->isClosed());
        w->Title("used after closing");
    };
    Desk::click(w->cb_ok);
    EXPECT_FALSE(w);
}

TEST_F(Windows, TellWhichOneIsActive) {
    w_life& main = opened();
    // The pop-up closes itself as soon as it loses the activation, while main only notes the
    // event.
    w_life::when["deactivate"] = [](w_life& w) {
        if (w.kind() == Window::Popup)
            Close(w);
    };
    diary.clear();
    opened("w_life_popup");
    // main is deactivated only after the pop-up has been opened and sized, directly before the
    // pop-up is activated.
    EXPECT_EQ(diary, QStringList({"create", "open", "resize 213x175", "deactivate", "activate"}));
    Desk::answer(1);
    MessageBox("box", "is no window");
    EXPECT_TRUE(openWindow("w_life_popup"));
    // Starts out true, so that false can only come from the activate script that the click on main
    // sets off.
    bool wasLeft = true;
    w_life::when["activate"] = [&](w_life& w) { wasLeft = w.wasLeftForAnother(); };
    Desk::click(main.sle_2);
    EXPECT_FALSE(wasLeft) << "what stands below the click stays there";
    EXPECT_FALSE(openWindow("w_life_popup")) << "closes when it loses the activation";
    diary.clear();
    // With no window active at all, as when the person goes to another program, main hears both of
    // leaving and of coming back.
    Desk::activate(nullptr);
    Desk::activate(&main);
    EXPECT_EQ(diary, QStringList({"deactivate", "activate"}));

    w_life::when.clear();
    w_life& other = opened("w_life_popup");
    Desk::activate(nullptr);
    Desk::activate(&other);
    diary.clear();
    // This activation comes straight through Qt while the pop-up is the active window, and main
    // must still be told of it.
    QEvent fromTheDesktop(QEvent::WindowActivate);
    QCoreApplication::sendEvent(&main, &fromTheDesktop);
    EXPECT_EQ(diary.last(), "activate");
}

TEST_F(Windows, GoWithTheirOpener) {
    w_life& main = opened();
    opened("w_life_popup");
    // The script sets the answer that closequery returns right after it: the pop-up refuses and
    // main agrees. Closing main therefore fails only because its pop-up is asked as well.
    w_life::when["closequery"] = [](w_life& w) { w_life::staysOpen = w.kind() == Window::Popup; };
    EXPECT_FALSE(mayAllClose());
    Close(main);
    EXPECT_TRUE(main.isOpen()) << "something in the pop-up isn't saved";
    w_life::when.clear();
    w_life::staysOpen = false;
    EXPECT_TRUE(mayAllClose());
    Close(main);
    EXPECT_FALSE(openWindow("w_life_popup"));
}

TEST_F(Windows, ComeToTheFrontBeforeTheyAsk) {
    w_life& main = opened();
    opened("w_life_popup");
    // Answer 1 makes the window stay, so the closing ends with this question. The pop-up was
    // active before; the two activation entries after closequery show that main came forward for
    // its box.
    w_life::when["closequery"] = [](w_life&) { w_life::staysOpen = MessageBox("生命", "保存所做的改变吗?") == 1; };
    diary.clear();
    Desk::answer(1);
    Close(main);
    EXPECT_EQ(diary, QStringList({"closequery", "deactivate", "activate"}));
    w_life::when.clear();
    w_life::staysOpen = false;
}

TEST_F(Windows, PassOnUnusedKeys) {
    w_life& w = opened();
    diary.clear();
    QList<long> heard;
    w.sle_1.keydown = [&](long code, long flags) {
        heard << code << flags;
        return code == 66; // swallows b
    };
    Desk::type(w.sle_1, "aBc");
    EXPECT_EQ(w.sle_1.Text().text(), "ac");
    // The code names the key and not the letter: a gives 65, the code of A, and B gives 66 with
    // flag 1 for Shift. With Ctrl the flag is 2, as F8 shows below.
    EXPECT_EQ(heard, QList<long>({65, 0, 66, 1, 67, 0}));
    // Keys that the field has used or its script has swallowed don't reach the key event of the
    // window.
    EXPECT_EQ(diary, QStringList());
    Desk::press(w, Qt::Key_F8, Qt::ControlModifier);
    // No button is marked with Cancel here, so Esc goes to the key event and then closes the
    // window.
    Desk::press(w, Qt::Key_Escape);
    EXPECT_EQ(diary, QStringList({"key 119 2", "key 27 0", "closequery", "close", "w_life gone"}));
}

TEST_F(Windows, EscAndAccessKeysClick) {
    w_life& w = opened();
    int ok = 0, cancelled = 0;
    w.cb_ok.clicked = [&] { ++ok; };
    w.cb_cancel.clicked = [&] { ++cancelled; };
    // From now on Esc clicks this button and no longer closes the window, which the later key
    // presses rely on.
    w.cb_cancel.Cancel(true);
    diary.clear();
    Desk::press(w, Qt::Key_Escape);
    EXPECT_EQ(cancelled, 1);
    Desk::press(w, Qt::Key_O, Qt::AltModifier);
    EXPECT_EQ(ok, 1);
    Desk::press(w.sle_1, Qt::Key_Z, Qt::AltModifier);
    EXPECT_EQ(w.sle_1.Text().text(), "") << "a mistaken access key is no text";
    w.cb_ok.SetFocus();
    Desk::press(w, Qt::Key_Return);
    EXPECT_EQ(ok, 2) << "the focus is enough";
    w.sle_1.SetFocus();
    Desk::press(w, Qt::Key_Return);
    EXPECT_EQ(ok, 2) << "no button is the default one by itself";
    // The default button matters only while no button has the focus: from the field Return clicks
    // cb_ok, but on cb_cancel it clicks that one. At the end 32 means three clicks on cb_ok and
    // two on cb_cancel, one of them by Esc.
    w.cb_ok.Default(true);
    w.sle_1.SetFocus();
    Desk::press(w, Qt::Key_Return);
    EXPECT_EQ(ok, 3);
    w.cb_cancel.SetFocus();
    Desk::press(w, Qt::Key_Return);
    EXPECT_EQ(ok * 10 + cancelled, 32) << "the button with the focus comes first";
}

// The first click may have closed a window or opened one.
TEST_F(Windows, ASecondClickMeansNothingElse) {
    w_life& w = opened();
    QString heard;
    // The first click puts cb_cancel where cb_ok was, so a quick second click falls on another
    // button and must be ignored.
    w.cb_ok.clicked = [&] {
        heard += "ok ";
        w.cb_cancel.Move(w.cb_ok.X(), w.cb_ok.Y());
        w.cb_cancel.BringToTop();
    };
    w.cb_cancel.clicked = [&] { heard += "cancel "; };
    QPoint at = w.cb_ok.geometry().center();
    // The event times are set by hand, so that the gap between two clicks doesn't depend on how
    // fast the test runs.
    quint64 time = 1000;
    QWidget* receiver = &w;
    // The event goes to the QWindow, as one from the platform would, so that Qt itself finds the
    // widget below the pointer. Sent to the button directly it would skip that path.
    const auto send = [&](QEvent::Type type) {
        const QPoint place = w.mapToGlobal(at);
        QMouseEvent event(type, receiver->mapFromGlobal(place), place, Qt::LeftButton,
                          type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, Qt::NoModifier);
        event.setTimestamp(time);
        QCoreApplication::sendEvent(receiver->windowHandle(), &event);
        Desk::settle();
    };
    const auto click = [&](int later, bool isSecond) { // as the window system tells it
        time += later;
        send(QEvent::MouseButtonPress);
        // A quick second press arrives twice, as a press and as a double click, and must still
        // count as one click.
        if (isSecond)
            send(QEvent::MouseButtonDblClick);
        send(QEvent::MouseButtonRelease);
    };
    w.sle_1.SetFocus();
    click(0, false);
    // Puts the focus back into the field, so that the check below also shows that an ignored click
    // doesn't move the focus.
    w.sle_1.SetFocus();
    at += QPoint(3, 3); // the hand slips
    click(100, true);
    EXPECT_EQ(heard, "ok ");
    EXPECT_TRUE(w.sle_1.hasFocus());
    // A second later the same place means a fresh click on cb_cancel. The next one, 100 ms after
    // it, hits the same button and counts too.
    click(1000, false);
    click(100, true);
    EXPECT_EQ(heard, "ok cancel cancel ") << "quick clicks on one button all count";

    QWidget list(&w, Qt::Popup); // the first click opens it, the second closes it, the third means the button again
    // Otherwise Qt could pass the press that closes the pop-up on to the button below it and so
    // add a click.
    list.setAttribute(Qt::WA_NoMouseReplay);
    list.setGeometry(QRect(w.mapToGlobal(w.cb_ok.geometry().bottomLeft()), QSize(50, 50)));
    list.show();
    receiver = &list;
    click(100, true);
    EXPECT_FALSE(list.isVisible());
    receiver = &w;
    // The click before this one fell on the pop-up and not on another button, so this one counts
    // although only 100 ms have passed.
    click(100, false);
    EXPECT_EQ(heard, "ok cancel cancel cancel ");
}

// From line to line and from left to right, whatever was made first; a frame holds together what stands on it.
TEST_F(Windows, WalkAsTheEyeGoes) {
    // cb_ok now shares the line of sle_1. The frame starts at 200, above cb_cancel at 300, so the
    // field inside it comes before cb_cancel although it stands lower, at 450.
    w_life::when["open"] = [](w_life& w) {
        w.cb_ok.Move(500, 40); // beside the first field
        new GroupBox(&w, "", {20, 200, 320, 400});
        new SingleLineEdit(&w, "in", {40, 450, 200, 80});
    };
    w_life& w = opened();
    std::string way;
    // Five stops, one for each control in the walk. A control that is none of the four known ones
    // is taken for the field in the frame.
    for (int stop = 0; stop < 5; ++stop) {
        const QWidget* const now = w.focusWidget();
        way += now == &w.sle_1       ? "1 "
               : now == &w.sle_2     ? "2 "
               : now == &w.cb_ok     ? "ok "
               : now == &w.cb_cancel ? "cancel "
                                     : "in ";
        Desk::press(w, Qt::Key_Tab);
    }
    EXPECT_EQ(way, "1 ok 2 in cancel ");
}

TEST_F(Windows, WalkLastToWhatIsToComeLast) {
    w_life::when["open"] = [](w_life& w) {
        // Order 0 takes sle_2 out of the walk, and order 2 puts sle_1 behind the buttons. The walk
        // is cb_ok, cb_cancel, sle_1, so two Tabs lead from the first to the last.
        w.sle_1.TabOrder(2);
        w.sle_2.TabOrder(0);
    };
    w_life& w = opened();
    EXPECT_TRUE(w.cb_ok.hasFocus());
    for (int stop = 0; stop < 2; ++stop)
        Desk::press(w, Qt::Key_Tab);
    EXPECT_TRUE(w.sle_1.hasFocus());
}

TEST_F(Windows, TellWhoHasTheFocus) {
    w_life& w = opened();
    QStringList heard;
    w.sle_1.modified = [&] { heard << "modified"; };
    w.sle_1.losefocus = [&] { heard << "losefocus"; };
    w.sle_2.getfocus = [&] { heard << "getfocus"; };
    // Typing alone isn't reported as modified; that comes when the focus leaves the field, and
    // before losefocus. The message box in between must cause none of the three events.
    Desk::type(w.sle_1, "x");
    Desk::answer(1);
    MessageBox("box", "takes no focus");
    EXPECT_EQ(heard, QStringList());
    Send(Handle(w.sle_1), 256, Keyboard::Tab);
    EXPECT_EQ(heard, QStringList({"modified", "losefocus", "getfocus"}));
}

TEST_F(Windows, KeepGeometryAsWritten) {
    w_life& w = opened();
    // X and Width return the numbers as they were set and not ones worked out from the widget,
    // which counts in whole pixels and can't have a negative width.
    w.sle_1.Move(-33, 7);
    w.sle_1.Resize(-5, 0);
    EXPECT_EQ(w.sle_1.X(), -33);
    EXPECT_EQ(w.sle_1.Width(), -5);
    EXPECT_TRUE(w.sle_1.widget()->width() >= 0);
    w.Move(-101, 203);
    EXPECT_EQ(w.X(), -101);
    EXPECT_EQ(w.Y(), 203);
    diary.clear();
    // Width and height both change, but one call must bring one resize event and not two.
    w.Resize(1501, 903);
    Desk::settle();
    EXPECT_EQ(w.Width(), 1501);
    EXPECT_EQ(w.Height(), 903);
    EXPECT_EQ(diary.size(), 1) << "one resize";
}

TEST_F(Windows, DialogsLargerThanTheScreenFollowTheFocus) {
    w_life::when["open"] = [](w_life& w) {
        // Window and button reach far beyond the screen, so the dialog has to scroll to whatever
        // takes the focus.
        w.Resize(30000, 20000);
        w.cb_cancel.Move(29000, 19000);
    };
    Desk::inNextWindow([](Window& w) {
        // Going back from the first control leads to cb_cancel in the far corner, so the dialog
        // has to scroll there for the click.
        Desk::press(w, Qt::Key_Tab, Qt::ShiftModifier); // the last one
        bool isClicked = false;
        as(w).cb_cancel.clicked += [&] { isClicked = true; };
        Desk::click(as(w).cb_cancel);
        EXPECT_TRUE(isClicked);
        SingleLineEdit& field = as(w).sle_1;
        field.SetFocus();
        Desk::settle();
        // Where sle_1 stands when nothing is scrolled.
        const QPoint home(Units::pixelsX(40), Units::pixelsY(40));
        EXPECT_EQ(field.pos(), home);

        // The focus leaves the field so that the click below brings it back, and the bars are
        // moved by 5 pixels so that an unwanted scroll would show in the position.
        as(w).sle_2.SetFocus();
        Desk::settle();
        for (QScrollBar* const bar : w.findChildren<QScrollBar*>())
            bar->setValue(5);
        const QPoint scrolled = field.pos();
        EXPECT_EQ(scrolled, home - QPoint(5, 5));
        const QPointF place = field.geometry().center();
        for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) // as the window system tells it
            qt_handleMouseEvent(w.windowHandle(), place, w.mapToGlobal(place),
                                type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton, type,
                                Qt::NoModifier, 1000);
        // Getting the focus by a click must not scroll, or the field would move away under the
        // mouse. Typing does scroll and brings the field home.
        Desk::settle();
        EXPECT_TRUE(field.hasFocus());
        EXPECT_EQ(field.pos(), scrolled) << "the second click means the same";
        Desk::type(field, "1");
        EXPECT_EQ(field.pos(), home);
        for (QScrollBar* const bar : w.findChildren<QScrollBar*>())
            bar->setValue(5);
        // Selecting text isn't typing, so the dialog stays where the person has scrolled it.
        field.selectAll(); // as some fields do when the mouse goes up
        Desk::settle();
        EXPECT_EQ(field.pos(), scrolled) << "somebody looks for something else";
        Close(w);
    });
    Open("w_life_response");
}

TEST_F(Windows, ThatCanBeMadeSmallerFitTheScreen) {
    w_life::when["open"] = [](w_life& w) {
        // A dialog that can be resized is cut down to the desktop, yet may still be made larger
        // than it is then.
        w.Resizable(true);
        w.Resize(30000, 20000);
    };
    Desk::inNextWindow([](Window& w) {
        EXPECT_TRUE(Units::toPixels(w.desktop()).contains(w.QWidget::geometry()));
        EXPECT_GT(w.maximumWidth(), w.width());
        Close(w);
    });
    Open("w_life_response");
}

TEST_F(Windows, HaveATimer) {
    w_life& w = opened();
    // Timer(0) stops the timer from within its own event. At 10 ms the wait of 60 ms has room for
    // several events, so a count of 1 shows that it stopped.
    w_life::when["timer"] = [](w_life& w) { w.Timer(0); };
    w.Timer(0.01);
    wait(60);
    EXPECT_EQ(diary.count("timer"), 1);
}
} // namespace

#include "window_test.moc"
