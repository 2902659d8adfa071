#pragma once

// Lets the user choose a face of a board or a direction along an edge. The choice is shown as temporary
// graphics; the space bar toggles it, Enter accepts it.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <array>

class Board;
class FurnitureBoard;

// `dir` is false along the edge from its start, true from its end. Edges 1 to 4 are those of the rectangle.
KIVADD_API void kiv_SelectNormalBdEdgeFixDir(Board* board, int edge, bool& dir);
KIVADD_API void kiv_SelectRandomBdEdgeFixDir(FurnitureBoard* board, const AcGePoint3d& p1,
                                             const AcGePoint3d& p2, bool& dir);

// One of two faces. `chosen` is an index into them: of the one that is shown first, then of the user's
// choice.
KIVADD_API void kiv_SelectBoardFace(const QString& prompt, FurnitureBoard* board,
                                    const std::array<int, 2>& faces, int& chosen);

// The top face (5) or the bottom face (6), the top face first.
KIVADD_API void kiv_SelectBdPosFace(const QString& prompt, FurnitureBoard* board, bool& top);

// Puts a fitting or a hole into every group that holds the board.
KIVADD_API void kiv_AddToBoardGroup(AcDbObjectId entity, AcDbObjectId board);

// For other modules; nothing here calls these.

// The choices above by entity, and operations of Board; false when it is no board.
KIVADD_API void kiv_SelectNormalBdEdgeFixDir(AcDbObjectId board, int edge, bool& dir);
KIVADD_API void kiv_SelectRandomBdEdgeFixDir(AcDbObjectId board, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                             bool& dir);
KIVADD_API void kiv_SelectBdPosFace(const QString& prompt, AcDbObjectId board, bool& top);
KIVADD_API bool kiv_GetRandomBdEdge(AcDbObjectId board, AcGePoint3d& p1, AcGePoint3d& p2);
KIVADD_API bool kiv_GetRandomEdgeFace(AcDbObjectId board, bool erase, AcGePoint3d& origin,
                                      AcGePoint3d& xPoint, AcGePoint3d& yPoint, AcGePoint3d& outPoint);
KIVADD_API bool kiv_GetBdFaceCords(AcDbObjectId board, int face, AcGePoint3d& origin, AcGePoint3d& xPoint,
                                   AcGePoint3d& yPoint, AcGePoint3d& outPoint);
// The face whose outward normal has this direction.
KIVADD_API bool kiv_GetBdFaceNoByNormal(AcDbObjectId board, const AcGeVector3d& normal, int& face);
