#pragma once

#include "kivadd/export.h"

#include <QString>

// Opens the help page of a topic, as a rule a dialog's class name. In debug mode the topic itself is shown.
KIVADD_API void kiv_KivOnlineHelp(const QString& topic);
KIVADD_API bool kiv_IsKivDebug();
void setKivDebug(bool on);

// Opens a help book at its first page.
KIVADD_API void kiv_ShowCHM(const QString& file);
