/*
 * Opens windows and DataWindow objects one by one, saves a picture of each and arranges the
 * pictures on contact sheets. The functions that register parameters, objects, the frame and
 * exclusions only fill variables shared in this file, so they have to be called before draw reads
 * them. For each name, show chooses the way of opening by what the name stands for. A Fault or a
 * Desk failure becomes a line of draw's answer, and the run goes on with the next name.
 */
#include "runtime/testing/gallery.h"

#include "runtime/database/u_transaction.h"
#include "runtime/look/look.h"
#include "runtime/testing/desk.h"
#include "runtime/window/hooks.h"

#include <QDir>
#include <QPainter>

namespace {
struct Shown {
    // The title stays empty for a DataWindow object, which has no window of its own.
    QString name, title;
    QImage image;
};

// The keys are lower case, so that a name is found however it is written.
std::map<QString, std::function<Parameter()>> parameters;
QString frameName;
QStringList leftOut, objects;

// Opened with its retrieval arguments, if it has any.
Shown showObject(const QString& name, const MessageObject& given) {
    DataWindow shown(nullptr, name, {0, 0, 7300, 2000});
    shown.SetTransObject(sqlca);
    if (shown.definition()->kind == Definition::Print)
        shown.Modify("datawindow.print.preview=yes");
    if (shown.definition()->select.isEmpty())
        shown.InsertRow(0);
    // Without registered arguments, or with a parameter of another type, it retrieves with an
    // empty list.
    shown.retrieve(given.has<std::vector<Any>>() ? given.parm<std::vector<Any>>() : std::vector<Any>());
    return {name, {}, Desk::picture(shown)};
}

std::optional<Shown> show(const QString& name) {
    std::optional<Shown> shown;
    // Runs while the window is open. A transaction that is still open then would last as long as
    // the user looks at the window, so it counts as a failure.
    const auto take = [&](Window& window) {
        shown = {name, window.Title(), Desk::picture(window)};
        if (sqlca.inTransaction())
            Desk::fail("keeps others from saving while its user thinks");
    };
    const auto known = parameters.find(name.toLower());
    const Parameter parameter = known == parameters.end() ? Parameter() : known->second();
    Message = messageOf(parameter); // constructors may read it
    if (Definition::find(name))
        return showObject(name, Message);
    // Made only to learn whether the name is a window and of which kind. The one in the picture is
    // opened by name below.
    const auto unopened = createWindow(name);
    if (!unopened)
        return shown;
    const Window::Kind kind = unopened->kind();
    if (kind == Window::Response) {
        // Has to be set before opening: a response window is modal, and OpenWithParm returns only
        // when it has closed. The picture is therefore taken from inside, and take fills the
        // result.
        Desk::inNextWindow(take);
        OpenWithParm(name, parameter);
        return shown;
    }
    if (kind == Window::Sheet) {
        // A sheet lives inside a frame, so the frame is opened first. If it doesn't open, the
        // result stays empty.
        Open(frameName);
        if (Window* frame = openWindow(frameName))
            OpenSheet(name, *frame, parameter);
    } else {
        OpenWithParm(name, parameter);
    }
    Desk::settle();
    // A window may close itself while it opens. The result is then empty, and draw reports that it
    // did not open.
    if (Window* window = openWindow(name))
        take(*window);
    return shown;
}

constexpr int across = 4, down = 5, margin = 16;
constexpr QSize thumbnail(400, 280);

QImage contactSheet(const QList<Shown>& windows) {
    // Rounds up: 9 windows give (9 + 3) / 4 = 3 lines.
    const int lines = static_cast<int>(windows.size() + across - 1) / across;
    // A cell measures 416 by 320: the thumbnail, the margin and 24 pixels for the line with name
    // and title.
    const QSize cell = thumbnail + QSize(margin, margin + 24);
    QImage sheet(across * cell.width() + margin, lines * cell.height() + margin, QImage::Format_RGB32);
    sheet.fill(Look::line);
    QPainter painter(&sheet);
    painter.setFont(Look::font());
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    for (int i = 0; i < windows.size(); ++i) {
        const QPoint corner(margin + i % across * cell.width(), margin + i / across * cell.height());
        const QRect words(corner, QSize(thumbnail.width(), 20));
        painter.drawText(words, Qt::AlignVCenter, windows[i].name + "  " + windows[i].title);
        QImage small = windows[i].image;
        // Pictures are only made smaller; a small one keeps its size.
        if (small.width() > thumbnail.width() || small.height() > thumbnail.height())
            small = small.scaled(thumbnail, Qt::KeepAspectRatio, Qt::SmoothTransformation);
        painter.drawImage(corner + QPoint(0, 22), small);
    }
    return sheet;
}
} // namespace

void Gallery::parameter(const QString& window, std::function<Parameter()> make) {
    parameters[window.toLower()] = std::move(make);
}

void Gallery::object(const QString& name, std::function<std::vector<Any>()> arguments) {
    objects += name;
    // The arguments travel as one parameter that holds a vector, which is the type showObject
    // looks for.
    parameters[name.toLower()] = [arguments] { return Parameter(arguments()); };
}

void Gallery::frame(const QString& window) { frameName = window; }
void Gallery::leaveOut(const QStringList& windows) { leftOut += windows; }

QStringList Gallery::draw(const QString& folder, const QStringList& only) {
    QStringList problems;
    QString current;
    // The name is captured by reference, so a failure is reported under the name being drawn at
    // that moment.
    Desk::onFailure([&](const QString& what) { problems.append(current + ": " + what); });
    QDir().mkpath(folder);
    QList<Shown> all;
    // Without a selection, the windows come first and then the registered objects. Names left out
    // are skipped even when they are asked for.
    for (const QString& name : only.isEmpty() ? windowNames() + objects : only) {
        if (leftOut.contains(name, Qt::CaseInsensitive))
            continue;
        current = name;
        Desk::start();
        Hooks::arguments = [](std::vector<Any>& arguments) {
            arguments.assign(9, "%"); // everything; surplus ones are ignored
            return true;
        };
        try {
            if (const auto shown = show(name)) {
                all.append(*shown);
                if (!shown->image.save(folder + '/' + name + ".png"))
                    Desk::fail("the picture can't be saved in " + folder);
            } else {
                Desk::fail("did not open");
            }
        } catch (const Fault& fault) {
            Desk::fail(fault.text());
        }
        Desk::finish();
        // Undoes what the window left uncommitted, so that it doesn't carry over to the next
        // picture.
        if (sqlca.inTransaction())
            sqlca.Rollback();
    }
    // Each sheet takes 20 pictures: 45 of them give three sheets, the last one with 5.
    for (int first = 0, number = 1; first < all.size(); first += across * down, ++number)
        contactSheet(all.mid(first, across * down)).save(QStringLiteral("%1/contact-%2.png").arg(folder).arg(number));
    return problems;
}
