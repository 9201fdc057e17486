/*
 * Asks the user by a modal box and answers the number of the button, counted from 1. MessageBox
 * first deals with a null text and with silence, then hands over to a hook if one is set, and
 * otherwise shows a Box and runs a loop until it has finished. The box ends through `done` with a
 * button's number, whether by click, letter or Esc, and that number is its result. At program
 * start the database's two callbacks are set to ask and tell through the same function.
 */
#include "runtime/window/messagebox.h"

#include "runtime/database/u_transaction.h"
#include "runtime/look/look.h"
#include "runtime/window/hooks.h"
#include "runtime/window/input.h"
#include "runtime/window/script.h"
#include "runtime/window/typedletters.h"
#include "runtime/window/windowlife.h"

#include <QApplication>
#include <QDialog>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QScopedValueRollback>

namespace {
// The place of a caption in the list, counted from 1, is the number that its button answers.
struct Choice {
    QStringList captions;
    int escape; // the button that Esc and the close box mean, 0: there is no way out
};

Choice choiceOf(Buttons buttons) {
    switch (buttons) {
    case Buttons::OKCancel:
        return {{"确定", "取消"}, 2};
    case Buttons::YesNo:
        return {{"是(&Y)", "否(&N)"}, 0};
    case Buttons::YesNoCancel:
        return {{"是(&Y)", "否(&N)", "取消"}, 3};
    case Buttons::OK:
        break;
    }
    return {{"确定"}, 1};
}

// A disc in the colour of the matter, with its sign.
class Sign : public QWidget {
public:
    Sign(Icon icon, QWidget* parent) : QWidget(parent), icon(icon) { setFixedSize(36, 36); }

protected:
    // Information and question share the accent colour; exclamation and stop share the sign "!"
    // and differ by colour alone.
    void paintEvent(QPaintEvent*) override {
        const bool calm = icon == Icon::Information || icon == Icon::Question;
        const QColor color = calm ? Look::accent : icon == Icon::Exclamation ? Look::warning : Look::danger;
        const QString sign = icon == Icon::Information ? "i" : icon == Icon::Question ? "?" : "!";
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(color);
        painter.drawEllipse(rect());
        QFont font = Look::font();
        font.setPixelSize(22);
        font.setBold(true);
        painter.setFont(font);
        painter.setPen(Look::paper);
        painter.drawText(rect(), Qt::AlignCenter, sign);
    }

private:
    Icon icon;
};

// The dialog itself. It filters the keys of its buttons, so that typed letters are gathered before
// a button sees them.
class Box : public QDialog {
public:
    Box(const QString& caption, const QString& text, Icon icon, Buttons buttons, int defaultButton)
        : choice(choiceOf(buttons)) {
        setWindowTitle(caption.isEmpty() ? " " : caption); // else it would bear the name of the program
        setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
        setWindowFlag(Qt::WindowCloseButtonHint, choice.escape != 0);
        letters.awaitRest(300);

        auto* message = new QLabel(text, this);
        // Else Qt would guess the format, and a text with tags in it would lose them.
        message->setTextFormat(Qt::PlainText);
        message->setTextInteractionFlags(Qt::TextSelectableByMouse);
        message->setFocusPolicy(Qt::NoFocus);
        message->setMinimumWidth(180);
        // The hint is taken before wrapping, so it is the width of the longest line: a text of 300
        // pixels keeps its lines, one of 700 is wrapped at 480.
        message->setWordWrap(message->sizeHint().width() > 480);
        if (message->wordWrap())
            message->setFixedWidth(480);
        auto* upper = new QHBoxLayout;
        upper->setSpacing(16);
        if (icon != Icon::None)
            upper->addWidget(new Sign(icon, this), 0, Qt::AlignTop);
        upper->addWidget(message, 1, Qt::AlignVCenter);

        auto* lower = new QHBoxLayout;
        lower->setSpacing(8);
        lower->addStretch();
        for (int number = 1; number <= choice.captions.size(); ++number) {
            auto* button = new QPushButton(choice.captions[number - 1], this);
            button->setMinimumSize(84, 28);
            button->installEventFilter(this);
            connect(button, &QPushButton::clicked, this, [this, number] { done(number); });
            lower->addWidget(button);
            // The first button takes default and focus, and a later one with the wanted number
            // takes them over. A number that no button has thus leaves the first as default.
            if (number == defaultButton || number == 1) {
                button->setDefault(true);
                button->setFocus();
            }
        }

        auto* all = new QVBoxLayout(this);
        all->setContentsMargins(24, 22, 20, 16);
        all->setSpacing(20);
        // The box keeps the size its content needs, and the user can't resize it.
        all->setSizeConstraint(QLayout::SetFixedSize);
        all->addLayout(upper);
        all->addLayout(lower);
    }

    // Esc and the close box both arrive here. Without a way out, as for YesNo, nothing happens and
    // the box stays open; else the result is a button's number and not QDialog's own 0.
    void reject() override {
        if (choice.escape != 0)
            done(choice.escape);
    }

protected:
    bool eventFilter(QObject*, QEvent* event) override { // of the buttons, which a blank presses
        if (event->type() != QEvent::KeyPress)
            return false;
        const auto& key = static_cast<QKeyEvent&>(*event);
        // A blank goes straight to the button only if no letters are pending and it wasn't typed
        // ahead; otherwise it counts as part of the text. For the other keys, what `take` returns
        // decides: true keeps the key from the button.
        return (key.key() != Qt::Key_Space || !letters.isEmpty() || Input::isTypedAhead(key)) && letters.take(key);
    }

    void keyPressEvent(QKeyEvent* event) override { // the arrows walk along the buttons
        if (event->key() == Qt::Key_Left || event->key() == Qt::Key_Right)
            focusNextPrevChild(event->key() == Qt::Key_Right);
        else
            QDialog::keyPressEvent(event);
    }

private:
    // "y" looks for "(&Y)" and clicks the first button that bears it. Captions without such a
    // mark, like that of OK, can't be reached by a letter.
    void press(const QString& letter) {
        for (auto* button : findChildren<QPushButton*>())
            if (button->text().contains("(&" + letter + ")", Qt::CaseInsensitive))
                return button->click();
    }

    Choice choice;
    // A letter alone presses its button, too; a scanned code or a word that somebody types on answers nothing.
    TypedLetters letters{[this](const QString& text) { press(text); }};
};

bool areMessagesShown = true;
} // namespace

long MessageBox(const String& caption, const String& text, Icon icon, Buttons buttons, int defaultButton) {
    if (text.isNull())
        return 0;
    // The count of captions is the number of the last button: 2 for YesNo, 3 for YesNoCancel. A
    // null text has already been answered with 0.
    if (!areMessagesShown)
        return choiceOf(buttons).captions.size();
    WindowLife::showWhoAsks();
    Script::aboutToWait(text.text());
    if (Hooks::messageBox)
        return Hooks::messageBox(caption.text(), text.text(), icon, buttons, defaultButton);

    Box box(caption.text(), text.text(), icon, buttons, defaultButton);
    box.setWindowModality(Qt::ApplicationModal);
    WindowLife::putAbove(box, WindowLife::active());
    // `show` returns at once, so this loop holds the function, and the box on its stack, until
    // `finished` comes. By then `done` has stored the result that is read below.
    Script::Loop loop(Script::Loop::Wait);
    QObject::connect(&box, &QDialog::finished, &box, [&loop] { loop.quit(); });
    box.show();
    Input::awaitKeyboard(box);
    loop.exec();
    Script::post(qApp, [] { // who asked may be closing
        if (Window* const left = WindowLife::active())
            left->activateWindow();
    });
    return box.result();
}

bool isYes(const String& caption, const String& question) {
    // Button 2, the refusal, is the default. A null question (0) and a silenced one (2) count as
    // no, too.
    return MessageBox(caption, question, Icon::Question, Buttons::YesNo, 2) == 1;
}

void withoutMessages(const std::function<void()>& script) {
    // Restores the former value even if the script throws, and a nested call leaves the outer one
    // silent.
    const QScopedValueRollback silence(areMessagesShown, false);
    script();
}

// A lost answer is the only thing that the database floor speaks to a person about.
static const bool asksAboutServer = [] {
    // Only OK answers true. While messages are silenced the answer is 2, hence false.
    waitForServer = [](const QString& why) {
        return MessageBox("数据库", why + "\n\n网络恢复后请按“确定”，马上查明。", Icon::Exclamation,
                          Buttons::OKCancel) == 1;
    };
    // Posted, so that the caller doesn't wait for the user; the text is copied because the box
    // opens later.
    tellNews = [](const QString& news) { Script::post(nullptr, [news] { MessageBox("数据库", news); }); };
    return true;
}();

void Beep(long times) {
    if (Hooks::beep)
        return Hooks::beep(times);
    for (long i = 0; i < times; ++i)
        QApplication::beep();
}

void SetPointer(Qt::CursorShape pointer) {
    QApplication::setOverrideCursor(pointer);
    Script::atEnd(nullptr, [] {
        // Each SetPointer puts one more cursor on Qt's stack, so all of them are taken off.
        while (QApplication::overrideCursor())
            QApplication::restoreOverrideCursor();
    });
}
