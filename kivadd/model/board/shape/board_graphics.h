#pragma once

// Temporary graphics of a board for callers that only have its entity. Colour 0 takes a figure away.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// An arrow along an edge, whose head stands upright.
void drawArrowAlong(const AcGePoint3d& tail, const AcGePoint3d& tip, const AcGeVector3d& up, int colour);

// For other modules; nothing here calls these.
KIVADD_API void kiv_GrdrawBdSixFaceCords(AcDbObjectId board, int face, int arrowColour, int letterColour);
// Faces 1 to 6, or with any other number the edge face from e1 to e2.
KIVADD_API void kiv_GrdrawFaceOrEdge(AcDbObjectId board, int face, const AcGePoint3d& e1,
                                     const AcGePoint3d& e2, int colour);
KIVADD_API void kiv_GrDraw_PosFace(AcDbObjectId board, bool show);
KIVADD_API void kiv_GrDraw_EdgeNo(AcDbObjectId board, bool show);
