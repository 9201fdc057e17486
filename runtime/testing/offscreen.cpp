/*
 * Describes two screens in a temporary JSON file and points Qt's offscreen platform to it through
 * the environment, while filtering one kind of message from the log.
 */
#include "runtime/testing/offscreen.h"

#include <QTemporaryFile>

void Offscreen::prepare(const QSize& size) {
    // An unset variable ends here too. So does a second call, because the variable then names the
    // settings file as well.
    if (qgetenv("QT_QPA_PLATFORM") != "offscreen")
        return;
    // Static, because a message handler can't capture anything and still has to reach the previous
    // one.
    static const QtMessageHandler usual =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            if (!text.startsWith("This plugin does not support")) // a screen in memory has no stack of windows
                usual(type, context, text);
        });
    // Static, because the file is deleted together with its object, and Qt reads it only later.
    static QTemporaryFile settings;
    if (!settings.open())
        return;
    QStringList screens; // with a gap between them, so that what leaves one doesn't reach the other
    // With a width of 1440 the second screen starts at 2880, which leaves a gap of 1440.
    for (const int number : {0, 1})
        screens << QStringLiteral("{\"name\": \"memory%1\", \"x\": %2, \"y\": 0, \"width\": %3, \"height\": %4, "
                                  "\"logicalDpi\": 96, \"logicalBaseDpi\": 96, \"dpr\": 1}")
                       .arg(number)
                       .arg(2 * number * size.width())
                       .arg(size.width())
                       .arg(size.height());
    settings.write("{\"synchronousWindowSystemEvents\": true, \"screens\": [" + screens.join(", ").toUtf8() + "]}");
    settings.close();
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + settings.fileName().toLocal8Bit());
}
