#pragma once

#include <QStringList>

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

// Materials with which the render module shows the drawing. They are assigned here and worked with there.

KIVADD_API QStringList kiv_GetMatFromCurDwg(); // the render materials that the drawing holds
KIVADD_API void kiv_SetMatToSet(const AcDbObjectIdArray& set, const QString& material);
// True when the drawing has the material, if need be out of the render library.
KIVADD_API bool kiv_ImportMatFromLib(const QString& material);
KIVADD_API bool kiv_GetSetByLayer(const QString& layer, AcDbObjectIdArray& set);
