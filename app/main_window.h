#pragma once

// Shows the drawing in a window, with a command line and menus, until the user closes it. Gives the exit status.
int runWindow();
