#pragma once

#include <QString>

// Keeps a file that is about to be replaced as NAME.bak, or as NAME.bak2 and so on: an earlier copy stays
// too. The copy's name is given also when it can't be made.
bool keepSpareCopy(const QString& path, QString& copy, const QString& ending = ".bak");
