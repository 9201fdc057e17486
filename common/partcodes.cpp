/*
 * Finds a typed part code in the spelling in which it is stored. find tries several spellings
 * against one table; PartCodes::of prefers the stock's spelling to the card's and makes a new code
 * where neither has one.
 */
#include "common/partcodes.h"

#include "common/texts.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/width.h"

static String find(const QString& table, const QString& column, const String& typed) {
    if (isBlank(typed))
        return Null;
    String stored = Null;
    const QString text = typed.text().trimmed(), half = halfWidth(text), full = fullWidth(half);
    // The text as typed goes first, so an exact match wins. Full width is made from half, which
    // evens out mixed input.
    for (const QString& code : {text, half, full, full.toUpper()}) // only half width disregards letter case
        if (sqlca.Read("配件编码", QString("select %1 from %2 where %1 = ?").arg(column, table), {code}, stored))
            break;
    return stored;
}

String PartCodes::onCard(const String& typed) { return find("ba_car_partinfo_list", "配件编码", typed); }
String PartCodes::inStock(const String& typed) { return find("HY_qxqp_qipei_KC_kucun_main", "pjbm", typed); }

String PartCodes::of(const String& typed) {
    for (const String& stored : {inStock(typed), onCard(typed)})
        if (!stored.isNull())
            return stored;
    return typed.isNull() ? typed : String(halfWidth(typed.text().trimmed()));
}
