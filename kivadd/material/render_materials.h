#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QStringList>

// The materials with which a renderer shows the drawing. The render module is a program of its own: it is
// sent its requests, and each entity keeps the name of its material.

KIVADD_API QStringList kiv_GetMatFromCurDwg(); // those that the drawing's entities have
KIVADD_API void kiv_SetMatToSet(const AcDbObjectIdArray& set, const QString& material);
// True when the drawing has the material, if need be out of the render library.
KIVADD_API bool kiv_ImportMatFromLib(const QString& material);
KIVADD_API bool kiv_GetSetByLayer(const QString& layer, AcDbObjectIdArray& set);

// The names of all materials in the render library.
QStringList renderLibraryMaterials();
