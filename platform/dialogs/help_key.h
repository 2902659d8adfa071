#pragma once

#include <QStringList>

#include <functional>

// F1, whichever of the program's windows has the keyboard. `open` is told what the user has in front of him,
// innermost first: the topics of a page's help buttons and its class, then those of the dialog that it
// belongs to, then those of the dialogs below.
void setHelpKey(std::function<void(const QStringList& topics)> open);
