#pragma once

#include "groundwork/dates/uo_comctl_datetime.h"

Date firstOfMonth(); // of today

// The days from the date of one field to that of another, the last one with all its hours. Without a date it has no
// beginning or no end. A last day that was today when it was set is today again.
struct Period {
    Period(const uo_comctl_datetime& from, uo_comctl_datetime& to);

    Date first, next; // next: the day after the last
    QString words;    // "2017-01-01 至 2017-01-31", "" for all days
};
