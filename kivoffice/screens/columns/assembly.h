#pragma once

#include "kivoffice/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// Screens and columns are put together by moving them and turning them about an upright axis. Points are in
// world coordinates, whatever system is current.

// Moves the entities, and no others of their groups, so that p2 lands on p3, and turns them so that what lay
// from p2 towards p1 has p4 on its left.
KIVOFFICE_API void kiv_FsAssemble(const AcDbObjectIdArray& entities, const AcGePoint3d& p1,
                                  const AcGePoint3d& p2, const AcGePoint3d& p3, const AcGePoint3d& p4);
KIVOFFICE_API void kiv_FsAssemble(AcDbObjectId entity, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                  const AcGePoint3d& p3, const AcGePoint3d& p4);

// The p4 for something that is to run from a point in a direction.
AcGePoint3d pointLeftOf(const AcGePoint3d& point, const AcGeVector3d& direction);
