#pragma once

#include <QString>

#include <functional>

// Shows the drawing in a window, with a command line and menus, until the user closes it. `load` brings in
// the modules as soon as their messages can be seen; then `open` may open a drawing. With the name of a
// picture file the window is only photographed. Gives the exit status.
int runWindow(const std::function<void()>& load, const std::function<bool()>& open,
              const QString& photo = {});
