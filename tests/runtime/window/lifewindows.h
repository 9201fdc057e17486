/*
 * Windows that write their events into a diary as they happen and let a test step in at any of
 * them. An event handler calls note, which adds the line and then runs what the test has put into
 * when under the event's name. Both are shared by the windows and outlast them, so a test has to
 * clear what an earlier one left.
 */
#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// Notes what happens to the windows of these tests, in order.
inline QStringList diary;

// Does at each event what a test asks for.
class w_life : public Window {
    Q_OBJECT

public:
    explicit w_life(Kind kind = Main) : Window(kind) {
        Title("生命");
        Resize(1000, 800);
        // The controls below are members and exist already, so a hook for create may use them.
        note("create");
    }
    // Goes straight to the diary: no hook may run on a window half destroyed.
    ~w_life() override { diary << ClassName() + " gone"; }

    SingleLineEdit sle_1{this, "", {40, 40, 400, 80}};
    SingleLineEdit sle_2{this, "", {40, 160, 400, 80}};
    CommandButton cb_ok{this, "确定(&O)", {40, 300, 300, 100}};
    CommandButton cb_cancel{this, "取消", {400, 300, 300, 100}};

    static inline std::map<QString, std::function<void(w_life&)>> when; // by event
    // While true, closequery returns 1 and the window refuses to close.
    static inline bool staysOpen = false;

public slots:
    void open() override { note("open"); }
    long closequery() override {
        note("closequery");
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
        // The first word is the key: "resize 250x200" looks up "resize". The function is copied
        // before the call, so that it may replace or remove its own entry.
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
        // Starts with the same word, so a hook for ue_plain runs a second time here.
        note("ue_plain of the descendant");
    }
};
