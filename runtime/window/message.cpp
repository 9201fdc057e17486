/*
 * Sorts a parameter into the fields of a fresh message: a text, another value that isn't null, and
 * the object.
 */
#include "runtime/window/message.h"

MessageObject Message;

MessageObject messageOf(const Parameter& parameter) {
    MessageObject filled;
    if (parameter.value.type() == Any::StringType)
        filled.StringParm = parameter.value.toString();
    else if (!parameter.value.isNull())
        filled.DoubleParm = parameter.value;
    filled.PowerObjectParm = parameter.object;
    return filled;
}
