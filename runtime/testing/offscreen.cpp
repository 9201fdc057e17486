#include "runtime/testing/offscreen.h"

#include <QTemporaryFile>

void Offscreen::prepare(const QSize& size) {
    if (qgetenv("QT_QPA_PLATFORM") != "offscreen")
        return;
    static const QtMessageHandler usual =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            if (!text.startsWith("This plugin does not support")) // a screen in memory has no stack of windows
                usual(type, context, text);
        });
    static QTemporaryFile settings;
    if (!settings.open())
        return;
    settings.write(QStringLiteral("{\"synchronousWindowSystemEvents\": true, \"screens\": [{\"name\": \"memory\", "
                                  "\"x\": 0, \"y\": 0, \"width\": %1, \"height\": %2, \"logicalDpi\": 96, "
                                  "\"logicalBaseDpi\": 96, \"dpr\": 1}]}")
                       .arg(size.width())
                       .arg(size.height())
                       .toUtf8());
    settings.close();
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + settings.fileName().toLocal8Bit());
}
