#pragma once

// Each part that a kitchen makes remembers what it was made for. That goes with it wherever it is moved,
// copied or inserted, and tells the kitchens of one drawing apart.

#include "kivcabinet/model/kitchen.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <optional>

class AcDbEntity;

// All parts that are drawn while this lives are made for the run.
class PartsOfRun {
public:
    static constexpr int kNoCell = -1; // plinth, worktop, backsplash

    explicit PartsOfRun(const KitchenCabinet& run, int cell = kNoCell);
    ~PartsOfRun();
    PartsOfRun(const PartsOfRun&) = delete;

private:
    const QString run;
    const int cell;
    const AcDbObjectId before;
};

struct PartOrigin {
    QString run;
    int cell = PartsOfRun::kNoCell;
    int number = 0;          // among those of the cell
    AcGeMatrix3d way;        // from where it was made to where it is now
    bool isOriginal = false; // no copy, nor inserted from another drawing, nor of an earlier release
};
std::optional<PartOrigin> originOf(AcDbObjectId part);
AcGePoint3d middleOf(AcDbObjectId part);
AcDbObjectIdArray partsWithOrigin();

// For a part that takes the place of another.
void takeOverOrigin(AcDbObjectId part, AcDbObjectId former);

// A sink isn't replaced with its worktop, but remembers on whose it was put. It has none where that kitchen
// isn't.
void putOnKitchen(AcDbObjectId accessory, AcDbObjectId board);
QString runUnder(const AcDbEntity& accessory);
bool carryAccessories(const AcDbObjectIdArray& parts);
