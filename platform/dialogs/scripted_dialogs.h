#pragma once

#include <QString>

#include <optional>
#include <vector>

class Dialog;
class QWidget;
struct MenuItem;

// What dialogs and question boxes ask of a script, while one answers them.

bool isScripted();
void answerDialog(Dialog& dialog);                  // until it has ended
int answerMenu(const std::vector<MenuItem>& items); // the chosen id; 0 when the menu is left alone
// What stands after `[box]`; none: cancel. `cancelled` is what somebody could answer who wants that.
std::optional<QString> answerBox(const QString& box, const QString& asked,
                                 const QString& cancelled = "cancel");
bool isBoxAwaited(const QString& box);    // by the next line, or by a person
void refuseAnswer(const QString& reason); // stops the run

void noteOpenWindow(Dialog* dialog, bool open);

// KIV_PHOTOS=DIR keeps a picture of everything that is shown, as DIR/<name>-<n>.png.
void photograph(QWidget& window, const QString& name);
