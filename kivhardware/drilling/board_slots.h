#pragma once

// The groove in which one board is let into another. It is a free hole of the grooved board, in the groups of
// the inserted one. Each function gives its entity, or a null id.

#include "kivhardware/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

class Board;

// For a panel between four boards. It cuts nothing and leaves the list alone.
KIVHARDWARE_API void kiv_CreateSlot(Board& panel, double leftDepth, double rightDepth, double upDepth,
                                    double downDepth, double marginL, double marginW, double marginH,
                                    AcDbObjectId left, AcDbObjectId right, AcDbObjectId up, AcDbObjectId down,
                                    int flag, AcDbObjectIdArray& slots);

// For other modules; nothing here calls these.

// The groove is cut from p1 towards p2, and as deep. Its section holds p2 to p5, as far as the face reaches.
KIVHARDWARE_API AcDbObjectId kiv_MakeBoardSlot(AcDbObjectId inserted, AcDbObjectId grooved,
                                               const AcGePoint3d& p1, const AcGePoint3d& p2,
                                               const AcGePoint3d& p3, const AcGePoint3d& p4,
                                               const AcGePoint3d& p5);

// For a narrow face (1 to 4) of the inserted board. The margins are the play along its length, width and
// thickness, on each side.
KIVHARDWARE_API AcDbObjectId kiv_CreateBdSlot(const Board& inserted, AcDbObjectId grooved, int face,
                                              double depth, double marginL, double marginW, double marginH);
KIVHARDWARE_API AcDbObjectId kiv_MakeBoardSlot(AcDbObjectId inserted, AcDbObjectId grooved, int face,
                                               double depth, double marginL, double marginW, double marginH);
