#pragma once

#include "kivadd/export.h"

#include <QStringList>

// Opens the help page of a topic, as a rule a dialog's class name. In debug mode the topic itself is shown.
KIVADD_API void kiv_KivOnlineHelp(const QString& topic);
KIVADD_API bool kiv_IsKivDebug();
void setKivDebug(bool on);

// Opens the page of the first topic that has one, or of the running command, or else the book.
KIVADD_API void helpOnWhatIsDone(QStringList topics);

// Opens a help book at its first page.
KIVADD_API void kiv_ShowCHM(const QString& file);
