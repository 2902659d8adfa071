/*
 * Measures the solids of a part as they stand in the drawing, so that tests can compare a part
 * with what it should be after a change. Body adds up the volumes and gathers the extents,
 * expectSame compares two such bodies, and userTransformations supplies the changes to try.
 */
#pragma once

#include "kivadd/shell/blocks/block_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

#include <gtest/gtest.h>

// What a part's reference shows: all its solids together.
struct Body {
    double volume = 0;
    AcDbExtents extents;

    // The solids are kept in the block's own coordinates, so a copy of each is placed by the
    // reference before it is measured. Entities that aren't solids are passed over.
    explicit Body(AcDbObjectId part) {
        const AcDbObjectPointer<AcDbBlockReference> reference(part);
        for (AcDbObjectId id : kiv_RetrieveBlock(part)) {
            const AcDbObjectPointer<AcDb3dSolid> solid(id);
            if (!solid)
                continue;
            const auto shown = solid->transformedCopy(reference->blockTransform());
            volume += static_cast<AcDb3dSolid&>(*shown).volume();
            shown->getGeomExtents(extents);
        }
    }
};

inline void expectSame(const Body& body, const Body& expected) {
    constexpr AcGeTol near{1e-5, 1e-5};
    // The tolerance grows with the volume: for 10,800,000 it is about 0.01.
    EXPECT_NEAR(body.volume, expected.volume, expected.volume * 1e-9);
    EXPECT_TRUE(body.extents.minPoint.isEqualTo(expected.extents.minPoint, near));
    EXPECT_TRUE(body.extents.maxPoint.isEqualTo(expected.extents.maxPoint, near));
}

// What a user may do to a part as a whole.
inline std::vector<std::pair<const char*, AcGeMatrix3d>> userTransformations() {
    return {{"moved", AcGeMatrix3d::translation({100, 200, 300})},
            {"turned", AcGeMatrix3d::rotation(0.7, {0, 0, 1}, {50, 60, 70})},
            {"tilted", AcGeMatrix3d::rotation(0.5, {1, 2, 3}, {500, 0, 0})},
            {"mirrored", AcGeMatrix3d::mirroring({100, 0, 0}, {1, 0.5, 0})},
            {"turned over", AcGeMatrix3d::mirroring({0, 0, 40}, {0, 0, 1})},
            {"scaled", AcGeMatrix3d::scaling(2, {10, 20, 30})}};
}
