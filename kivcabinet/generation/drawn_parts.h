#pragma once

#include "kivcabinet/model/project_runs.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <optional>
#include <set>

// What stands of a run in the drawing. A kitchen may have been moved, mirrored and copied since it was made.
struct DrawnRun {
    AcDbObjectIdArray parts; // its boards with their fittings, and its library units
    AcGeMatrix3d way;        // from where the run was designed to where they stand
    bool hasOthers = false;  // another kitchen stands where the run was designed, or a part of one
};

// Of several copies it is the original, or without that the one nearest to where the run was designed.
DrawnRun drawnRun(const KitchenCabinetSet& set, RunPlace place);
// From where the run was designed to where it stands, whole or not. None when it isn't in the drawing.
std::optional<AcGeMatrix3d> placeInDrawing(const KitchenCabinetSet& set, RunPlace place);

// What else was made for the runs that have been drawn anew since the entity `before`, with its fittings.
struct CopiedParts {
    AcDbObjectIdArray covered; // new parts lie exactly there
    int others = 0;
};
CopiedParts copiesOfNewRuns(AcDbObjectId before, const AcDbObjectIdArray& replaced);

// What isn't drawn yet joins what is.
AcGeMatrix3d wayOfProject(const KitchenCabinetSet& set, const QString& project);

// Whether a block shows parts of one of them. Those can't be reached before it is taken apart.
bool isInBlock(const KitchenCabinetSet& set, const RunPlaces& runs);

// Whether other cabinets stand where a run was drawn: those of a row that it is to replace, or of another
// kitchen. A worktop may run on over the next row's cabinets, unless its own are gone.
bool standsInOtherCabinets(const KitchenCabinet& run, const AcGeMatrix3d& way);
// How many shelves, drawers and doors the user has built into its cabinets since.
int boardsBuiltInto(const KitchenCabinet& run, const DrawnRun& drawn);

// The identities of all runs that have parts in the drawing.
std::set<QString> runsInDrawing();
