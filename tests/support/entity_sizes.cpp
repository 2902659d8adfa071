#include "tests/support/entity_sizes.h"

#include "platform/drawing/blocks.h"
#include "platform/solids/solids.h"

#include <gtest/gtest.h>

AcDbExtents extentsOf(AcDbObjectId id) {
    AcDbExtents box;
    const AcDbObjectPointer<AcDbEntity> entity(id);
    EXPECT_TRUE(entity && entity->getGeomExtents(box));
    return box;
}

double volumeOf(AcDbObjectId id) {
    double sum = 0;
    const AcDbObjectPointer<AcDbEntity> entity(id);
    EXPECT_TRUE(entity);
    if (entity)
        forEachShown(*entity, [&](const AcDbEntity& shown, const AcGeMatrix3d& place, const auto&) {
            if (shown.isKindOf(AcDb3dSolid::GetThisClass()))
                sum += static_cast<AcDb3dSolid&>(*shown.transformedCopy(place)).volume();
        });
    return sum;
}
