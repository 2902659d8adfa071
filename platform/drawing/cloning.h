#pragma once

class AcDbDatabase;
class AcDbEntity;

// Adds the pieces of an entity to the model space of the drawing. Those of a block that name each other go on
// doing so. False when it has none.
bool appendPieces(AcDbDatabase& drawing, const AcDbEntity& entity);
