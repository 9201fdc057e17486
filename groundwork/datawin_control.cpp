/*
 * Turns clicks on objects whose names begin with button_ into buttonpressed.
 */
#include "groundwork/datawin_control.h"

datawin_control::datawin_control(QWidget* parent, const QString& dataObject, const QRect& place)
    : u_dw(parent, "", place) {
    declare("buttonpressed", buttonpressed);
    Border(false);
    clicked += [this](long, long, long, const DwObject& object) {
        if (object.name.startsWith("button_", Qt::CaseInsensitive))
            buttonpressed(object.name);
    };
    datawin_control::setDataObject(dataObject);
}

void datawin_control::setDataObject(const QString& name) {
    u_dw::setDataObject(name);
    // A data object that comes without rows gets an empty one; rows that it brings itself stay.
    if (definition() && RowCount() == 0)
        InsertRow(0);
}
