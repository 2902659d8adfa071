#include "kivedit/shell/units.h"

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
