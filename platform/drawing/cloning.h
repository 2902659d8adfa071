#pragma once

#include "platform/drawing/xdata.h"

class AcDbDatabase;
class AcDbEntity;

// Adds the pieces of an entity to the model space of the drawing. Those of a block that name each other go on
// doing so. False when it has none. Adds to `missing` those that can't be transformed so.
bool appendPieces(AcDbDatabase& drawing, const AcDbEntity& entity, size_t* missing = nullptr);

// What comes in under a name that is taken gets the next of these: name, name_2, name_3 …
QString numberedName(const QString& name, int number);

// Some stored lists keep a handle in an item of plain text, where copying wouldn't see it. Their owner says
// how to find that item in a list of extended data: null for a list that has none.
using TextHandleFinder = resbuf* (*)(ResbufList& list);
void registerTextHandle(TextHandleFinder finder);
