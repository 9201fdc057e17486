#pragma once

#include <QStringList>

// Columns of a master grid and the columns of its detail that match them, in pairs.
struct u_ncs_linkageattrib {
    QStringList is_mastercolarg;
    QStringList is_detailcolarg;
};
