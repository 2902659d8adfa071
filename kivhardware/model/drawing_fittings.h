#pragma once

// The fittings of the drawing. Nothing is kept between calls: the drawing knows who names which board.

#include "kivhardware/model/hardware.h"

#include <set>

inline const QString kHiddenHardwareLayer = QStringLiteral("HardwareHidden");
// An earlier release hid the fittings of a board with it.
inline const QString kHiddenBoardLayer = QStringLiteral("BoardHidden");

bool isHardware(AcDbObjectId entity);
void CollectAllHardware(AcDbObjectIdArray& fittings);
AcDbObjectIdArray hiddenHardware();

// Ends a report: names boards in which holes from both sides meet, as of level shelves beside a divider.
QString meetingHoles(const std::set<AcDbObjectId>& boards);

// A command that places fittings: says at its end how many it has placed, since in a shaded picture they lie
// unseen inside the boards, and whether there were such fittings before.
class PlacingReport {
public:
    PlacingReport();
    ~PlacingReport();
    PlacingReport(const PlacingReport&) = delete;
    PlacingReport& operator=(const PlacingReport&) = delete;

private:
    const AcDbObjectId lastBefore;
};
void GetHardwareHolesOnBoard(AcDbObjectId fitting, AcDbObjectId board, Holes& holes);

// Those that are attached to both boards, also when a board was moved away from them since.
KIVHARDWARE_API AcDbObjectIdArray kiv_Get2BoardHardWares(Board& board1, Board& board2);
// Whether one is hidden; `warn` tells the user so.
KIVHARDWARE_API bool kiv_AnyHardwareHide(bool warn);
