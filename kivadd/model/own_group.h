#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

class AcDbGroup;
class FurnitureBoard;

// A part's own group holds what travels with it: a board's its fittings, holes and attachments, a unit's key
// entity the whole unit. The furniture that the part belongs to stays.

// A board that has none, as one that another program has copied, gets it here.
KIVADD_API AcDbObjectId ownGroup(AcDbObjectId part);
AcDbObjectId ownGroup(FurnitureBoard& board);
KIVADD_API AcDbObjectIdArray withOwnGroup(AcDbObjectId part); // the part comes first
KIVADD_API void MoveBoardEntity(AcDbObjectId part, const AcGeVector3d& way);
KIVADD_API void turnBoardEntity(AcDbObjectId part, const AcGePoint3d& onAxis, const AcGeVector3d& axis,
                                double radians);

// What a group is about: the unit or the board whose first group it is. Null for that of a whole cabinet.
AcDbObjectId headOfGroup(const AcDbGroup& group);

// A further board, like the old one but moved by the matrix. It has a group of its own, and not what one
// board keeps for its whole cabinet under these names.
KIVADD_API AcDbObjectId cloneBoard(AcDbObjectId board, const AcGeMatrix3d& matrix = {});
inline const QString kImportedQuotationData = "ZeltoKiv", kSpareQuotationData = "ZeltoKivSpare",
                     kUnitAssemblyData = "ParamUnitAsse";
