#include "kivedit/shell/units.h"

#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"

// The group of a whole cabinet may begin with the key entity of its drawer too, but it was made later.
static bool isFirstGroupOfItsKey(AcDbObjectId group) {
    return firstGroupOf(AcDbObjectPointer<AcDbGroup>(group)->firstEntity()) == group;
}

AcDbObjectIdArray unitsHolding(AcDbObjectId entity, const QString& className) {
    AcDbObjectIdArray groups = AcDbDatabase::working().groupsOf(entity);
    std::erase_if(groups, [&](AcDbObjectId group) {
        QString name;
        return !kiv_GetGroupUnitClassName(group, name) || !sameText(name, className) ||
               !isFirstGroupOfItsKey(group);
    });
    return groups;
}

AcDbObjectId unitHolding(AcDbObjectId entity, const QString& className) {
    const AcDbObjectIdArray units = unitsHolding(entity, className);
    return units.empty() ? AcDbObjectId() : units.front();
}
