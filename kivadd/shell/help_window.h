#pragma once

#include "kivadd/shell/help_pages.h"

// Shows a page in the one window for help. It stands beside the drawing, and can be read and used also while
// a dialog waits for its end. The table of contents opens the help as a book, at its first page. A script run
// only writes the page down.
void showHelp(const HelpPages& pages, const QString& page);
