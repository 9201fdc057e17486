#include "common/globals.h"
#include "groundwork/f_get_py.h"
#include "host/frame/programicon.h"
#include "host/gallery.h"
#include "host/login/staff.h"
#include "host/start/opening.h"
#include "host/start/settings.h"
#include "runtime/database/u_transaction.h"
#include "runtime/look/look.h"
#include "runtime/testing/offscreen.h"
#include "runtime/window/application.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QCommandLineParser>
#include <QDir>
#include <QFontDatabase>
#include <QScopeGuard>
#include <QSessionManager>
#include <QTimer>

#include <cstdio>
#include <cstring>

namespace {
// On the command line a file needs no "file:".
QString named(const QString& source, const QDir& folder) {
    const bool isComplete = source.isEmpty() || source.startsWith("odbc:") || source.startsWith("file:");
    return Settings::located(isComplete ? source : "file:" + source, folder);
}

// True once a database is open; false when the user gives up.
bool openBusiness(const QString& source, bool empty) {
    for (;;) {
        try {
            if (!openDatabase(source, empty) && empty)
                MessageBox("数据库", QString(source.startsWith("odbc:") ? "这个数据库" : "这个文件") +
                                         "里已经有业务数据，现在照常打开：\n" + databaseName(source));
            return true;
        } catch (const Fault& fault) {
            const QString text =
                "无法使用数据库：\n" + databaseName(source) + "\n\n" + fault.text() + "\n\n要再试一次吗？";
            if (MessageBox("数据库", text, Icon::StopSign, Buttons::YesNo) != 1)
                return false;
        }
    }
}

bool logIn() {
    if (Staff::nobodyHasPassword())
        Open("w_first_user");
    else
        OpenWithParm("w_login", Settings::lastUser());
    const QString user = Message.StringParm.text();
    if (user.isEmpty())
        return false;
    Settings::setLastUser(user);
    Staff::begin(user);
    return true;
}

// When the user logs out and a window has something to ask, the log-out is called off first: some desktops don't wait,
// not even until windows have closed. Who has answered logs out again. An open message is read before others ask: its
// window may not know yet that what it would ask about is booked.
void endWithSession(QSessionManager& session) {
    if (!session.allowsInteraction())
        return;
    if (!Script::isBehindBox() && mayAllClose())
        withoutMessages(QApplication::closeAllWindows);
    if (!openWindow("w_main"))
        return;
    session.cancel();
    QTimer::singleShot(0, qApp, [] {
        if (!Script::isBehindBox())
            QApplication::closeAllWindows();
        if (QWidget* const unfinished = QApplication::activeModalWidget())
            unfinished->activateWindow();
    });
}

int run(QApplication& application, const QString& source, bool empty) {
    QObject::connect(&application, &QApplication::commitDataRequest, endWithSession);
    const auto leaveDatabase = qScopeGuard([] { sqlca.Disconnect(); }); // while the application is there
    if (!openBusiness(source, empty))
        return 1;
    preparePinyin();
    try {
        if (!logIn())
            return 0;
    } catch (const Fault& fault) {
        MessageBox("错误", fault.text(), Icon::StopSign);
        return 1;
    }
    Open("w_main");
    return application.exec();
}

int draw(const QString& folder, const QStringList& windows) {
    const QStringList problems = drawGallery(folder, windows);
    for (const QString& problem : problems)
        std::fprintf(stderr, "%s\n", qUtf8Printable(problem));
    if (!problems.isEmpty())
        std::fprintf(stderr, "What a window is opened with stands in host/gallery.cpp.\n");
    std::printf("Pictures of the windows are in %s\n", qUtf8Printable(QDir(folder).absolutePath()));
    return problems.isEmpty() ? 0 : 1;
}
} // namespace

int main(int argc, char** argv) {
    QCoreApplication::setApplicationName("backoffice");
    QCommandLineParser parser;
    parser.setApplicationDescription("The back office of a car repair shop with a parts counter.");
    const QCommandLineOption help(QStringList{"h", "help"}, "Show this help.");
    const QCommandLineOption database(
        "database", "Work with another database than the settings say: a file, or odbc:<connection string>.", "source");
    const QCommandLineOption empty("empty", "Leave the sample business out of a new database.");
    const QCommandLineOption gallery("gallery", "Draw all windows, or those named, into a folder, and end.", "folder");
    parser.addOptions({help, database, empty, gallery});
    parser.addPositionalArgument("windows", "For --gallery: the windows to draw.", "[windows…]");

    QStringList arguments;
    for (int i = 0; i < argc; ++i) {
        arguments += QString::fromLocal8Bit(argv[i]);
        // Everybody on the machine sees command lines, and this one may hold a password.
        if (char* const connection = std::strstr(argv[i], "odbc:"))
            std::memset(connection + 5, '*', std::strlen(connection + 5));
    }
    const bool understood =
        parser.parse(arguments) && (parser.isSet(gallery) || parser.positionalArguments().isEmpty());
    if (!understood || parser.isSet(help)) { // without needing a display
        const QCoreApplication application(argc, argv);
        std::fprintf(understood ? stdout : stderr, "%s\n", qUtf8Printable(parser.helpText()));
        return understood ? 0 : 2;
    }

    if (parser.isSet(gallery)) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
    } else if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) {
        qputenv("QT_QPA_PLATFORM", "xcb;wayland"); // on Wayland nobody hears of a log-out
        // Where Wayland knows the input method by itself, nothing names it for X.
        if (qEnvironmentVariableIsEmpty("QT_IM_MODULE") && qEnvironmentVariableIsEmpty("QT_IM_MODULES"))
            qputenv("QT_IM_MODULES", "wayland;ibus;fcitx"); // the first that works
    }
    Offscreen::prepare();
    QApplication::setDesktopSettingsAware(false); // its fonts would cut our texts
    Application application(argc, argv);
    QApplication::setQuitOnLastWindowClosed(false);
    Look::apply(application);
    QApplication::setWindowIcon(programIcon());
    if (parser.isSet(gallery))
        return draw(parser.value(gallery), parser.positionalArguments());

    if (QFontDatabase::families(QFontDatabase::SimplifiedChinese).isEmpty())
        MessageBox("Fonts", "There is no Chinese font. Please install one, for example fonts-noto-cjk.",
                   Icon::StopSign);

    const QDir start = QDir::current();
    Settings::enterFolder();
    if (const QString told = Settings::keepSecret(); !told.isEmpty())
        MessageBox("提示", told, Icon::Exclamation);
    QString source;
    try {
        source = parser.isSet(database) ? named(parser.value(database), start) : Settings::database();
    } catch (const Fault& fault) {
        MessageBox("数据库", fault.text(), Icon::StopSign);
        return 1;
    }
    return run(application, source, parser.isSet(empty));
}
