#pragma once

#include "kivhardware/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <map>
#include <set>

// Brings fittings up to date with the catalogue, and puts them back into their places when their boards have
// changed. One that finds no place any more stays where it is, and drills nothing. Those of a cabinet that is
// pulled apart wait until it is whole again. Those that have lost a board are left as they are.
struct KIVHARDWARE_API HardwareUpdate {
    void run(const AcDbObjectIdArray& fittings);

    bool joinsNeighbours = false; // those of a board that was moved or copied to the next compartment

    int updated = 0;
    int resettled = 0;
    std::set<AcDbObjectId> redrilled; // the boards of those
    int pulledApart = 0;
    AcDbObjectIdArray lost;          // whose board is gone
    std::map<QString, int> failures; // by the label of the item
    std::map<QString, int> homeless; // by the boards of the joint, with the reason
};
