#pragma once

#include <QString>

// For what a command may meet again with every part: a warning box or a line that shows each text once.
void warnOnce(const QString& text);
void tellOnce(const QString& text);
