#include "kivadd/model/furniture_unit.h"

#include "platform/drawing/groups.h"

bool FurnitureUnit::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    shift = amount;
    const ResbufList list = PrepareXData();
    const AcDbObjectPointer<AcDbEntity> entity(keyEntity, AcDb::kForWrite);
    return entity && !list.empty() && entity->setXData(list);
}

static bool highlightGroup(AcDbObjectId id, bool on) {
    const AcDbObjectPointer<AcDbGroup> group(id);
    if (group)
        group->highlightAll(on);
    return bool(group);
}

bool FurnitureUnit::highlight() const { return highlightGroup(id, true); }

bool FurnitureUnit::unhighlight() const { return highlightGroup(id, false); }
