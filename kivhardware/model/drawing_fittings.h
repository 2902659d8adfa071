#pragma once

// The fittings of the drawing. Nothing is kept between calls: the drawing knows who names which board.

#include "kivhardware/model/hardware.h"

inline const QString kHiddenHardwareLayer = QStringLiteral("HardwareHidden");

bool isHardware(AcDbObjectId entity);
void CollectAllHardware(AcDbObjectIdArray& fittings);
AcDbObjectIdArray hiddenHardware();
void GetHardwareHolesOnBoard(AcDbObjectId fitting, AcDbObjectId board, Holes& holes);

// Those that are attached to both boards.
KIVHARDWARE_API AcDbObjectIdArray kiv_Get2BoardHardWares(Board& board1, Board& board2);
// Whether one is hidden; `warn` tells the user so.
KIVHARDWARE_API bool kiv_AnyHardwareHide(bool warn);
