#include "kivedit/shell/units.h"

#include "kivadd/model/furniture_unit.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"

// The group of a whole cabinet may begin with the key entity of its drawer too, but it was made later.
static bool isFirstGroupOfItsKey(AcDbObjectId group) {
    return firstGroupOf(AcDbObjectPointer<AcDbGroup>(group)->firstEntity()) == group;
}

AcDbObjectId unitHolding(AcDbObjectId entity, const QString& className) {
    for (AcDbObjectId group : AcDbDatabase::working().groupsOf(entity)) {
        QString name;
        if (kiv_GetGroupUnitClassName(group, name) && sameText(name, className) &&
            isFirstGroupOfItsKey(group))
            return group;
    }
    return {};
}

AcDbObjectIdArray unitsHolding(AcDbObjectId entity) {
    AcDbObjectIdArray groups = AcDbDatabase::working().groupsOf(entity);
    std::erase_if(groups, [](AcDbObjectId group) {
        const AcDbObjectId key = AcDbObjectPointer<AcDbGroup>(group)->firstEntity();
        return !isFirstGroupOfItsKey(group) ||
               !kiv_IsKivClassPart(key, FurnitureUnit::GetThisClass(), Kiv::ClsDerived::KindOf);
    });
    return groups;
}
