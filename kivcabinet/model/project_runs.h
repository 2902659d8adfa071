#pragma once

#include "kivcabinet/model/kitchen.h"

#include <QStringList>

// A project is no record: it is the runs that carry its name. Names are compared exactly.

// Where a run stands in the set.
struct RunPlace {
    int kind = KitchenCabinet::Ground;
    int index = -1;
};
using RunPlaces = std::vector<RunPlace>;

// Hands the run to `use` as the ground or wall run that it is.
decltype(auto) withRun(auto& set, RunPlace place, auto use) {
    return place.kind == KitchenCabinet::Ground ? use(set.groundRuns[place.index])
                                                : use(set.wallRuns[place.index]);
}
const KitchenCabinet& runAt(const KitchenCabinetSet& set, RunPlace place);

// What the parts of a run know it by, whatever it is renamed to: no other run has it, in any installation.
// Empty until the run has been given one.
KIVCABINET_API QString identityOf(const KitchenCabinet& run);
void giveIdentity(KitchenCabinet& run); // unless it has one

// What a run is listed as. No two runs of a project have the same.
QString runText(int kind, const QString& name);

// Ground runs come first in all three.
RunPlaces allRuns(const KitchenCabinetSet& set);
QStringList projectNames(const KitchenCabinetSet& set);
RunPlaces runsOfProject(const KitchenCabinetSet& set, const QString& project);

// Tells the ground runs of a project what hangs on its walls.
KIVCABINET_API void findWallCabinets(KitchenCabinetSet& set, const QString& project);

void removeRun(KitchenCabinetSet& set, RunPlace place);
void removeProject(KitchenCabinetSet& set, const QString& project);
