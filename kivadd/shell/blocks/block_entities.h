#pragma once

// Looks into the block of a part and copies entities out of it.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/curves.h"

#include <optional>

class AcGeMatrix3d;

// The entities of a block, or of the block that a reference shows, in order. Empty for anything else.
KIVADD_API AcDbObjectIdArray kiv_RetrieveBlock(AcDbObjectId blockOrReference);

// A copy in model space, moved by the matrix.
KIVADD_API AcDbObjectId kiv_ARX_CloneEntity(AcDbObjectId entity, const AcGeMatrix3d& matrix);

// A line that a part keeps in its block, by its place counted from the end, from 1; nothing when there is
// none. Where the part lies and which way it faces is told by its frame, not by its lines.
KIVADD_API std::optional<Curve> lineAsDrawn(AcDbObjectId part, int place);
KIVADD_API std::optional<Curve> keptLine(AcDbObjectId part, int place); // grown with the reference

// For other modules; nothing here calls these.

// A copy of the entity with this index, counted from 0, in the block of a reference: where the reference
// shows it, or without `transform` in the block's own coordinates. Null when there is none.
KIVADD_API AcDbObjectId kiv_ARX_ExtractEntity(AcDbObjectId reference, int index, bool transform);
