#pragma once

#include "kivadd/export.h"

#include <QString>

KIVADD_API void kiv_PressKeyToGoon();
// Whether something is really to go, after a line that says what else is lost with it.
KIVADD_API bool askToDelete(const QString& loss = {});
KIVADD_API bool kiv_ToDeleteIt();
KIVADD_API void kiv_CannotFindFile(const QString& file);

// Asks for a drawing file to open or to save; the path is the proposal and the answer.
KIVADD_API bool kiv_GetDwgFileName(const QString& title, bool save, QString& path,
                                   const QString& unused = {});

// Opens a workbook template with the desktop's program for it, or else the workbook that its stand-in writes.
// False when there is none to open.
KIVADD_API bool kiv_InvokeExcel(const QString& file, bool officeMessage);
