/*
 * Makes two date fields into a range from first up to, but without, next, and words for it.
 */
#include "groundwork/dates/period.h"

#include "runtime/values/functions.h"

// On the 17th this goes 1 - 17 = -16 days.
Date firstOfMonth() { return RelativeDate(Today(), 1 - Day(Today())); }

Period::Period(const uo_comctl_datetime& from, uo_comctl_datetime& to) : first(Date(gf_getdate(from))) {
    // Renewed before next and words are taken from it.
    if (to.isOutdated())
        to.date(Today());
    // A last day of 2017-01-31 gives 2017-02-01.
    next = to.date().isNull() ? Date(2999, 12, 31) : RelativeDate(to.date(), 1);
    const bool begins = !from.date().isNull(), ends = !to.date().isNull();
    if (begins)
        words = String(first).text() + (ends ? " " : " 起");
    if (ends)
        words += "至 " + String(to.date()).text();
}
