#include "kivedit/shell/units.h"

#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"

AcDbObjectId unitHolding(AcDbObjectId entity, const QString& className) {
    AcDbObjectIdArray groups;
    kiv_GetOneObject_AllGroups(entity, groups);
    for (AcDbObjectId group : groups) {
        QString name;
        if (kiv_GetGroupUnitClassName(group, name) && sameText(name, className))
            return group;
    }
    return {};
}
