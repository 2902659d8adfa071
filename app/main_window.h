#pragma once

#include <QString>

#include <functional>

// Shows the drawing in a window, with a command line and menus, until the user closes it. `load` brings in
// the modules and the first drawing as soon as their messages can be seen. With the name of a picture file
// the window is only photographed. Gives the exit status.
int runWindow(const std::function<bool()>& load, const QString& photo = {});
