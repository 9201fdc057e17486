#pragma once

#include <QChar>

// Radicals and some rare characters share their pictures with ordinary ones: a PDF file may say ⼾ or 㬵 where 户 or 胶
// is seen, which no search finds. Answers the ordinary one, for all others themselves.
QChar ordinaryCharacter(QChar character);
