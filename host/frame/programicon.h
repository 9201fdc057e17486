#pragma once

#include <QIcon>

QIcon programIcon(); // in title bars and the task bar
