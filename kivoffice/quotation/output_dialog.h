#pragma once

#include <QString>

// Shows the floors and areas of a statistics file, to be put in order and sent to a workbook, to tables in
// the drawing or to the furniture management system. Without a file the user chooses one.
// The next time that the user opens the output himself, it shows this file.
void offerForOutput(const QString& file);
void outputQuotation(const QString& file = {});
