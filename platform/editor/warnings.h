#pragma once

#include <QString>

// A warning box for what a command may meet again with every part: it shows each text once.
void warnOnce(const QString& text);
