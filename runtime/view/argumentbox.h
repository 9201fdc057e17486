#pragma once

#include "runtime/datawindow/definition.h"

// Asks for the retrieval arguments that a script didn't give: "" stays a text of no length, an empty number
// or date is null. False: cancelled.
bool askForArguments(const Definition& definition, std::vector<Any>& arguments);
