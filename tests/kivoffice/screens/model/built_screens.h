/*
 * Stands screens on the X axis for the tests and measures what they are built of. A test sets up a
 * screen with standOnXAxis, rebuilds it and hands its id to Pieces, which sums up one layer of its
 * block.
 */
#pragma once

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"
#include "tests/support/test_root.h"

inline AcDbObjectId drawOutline(std::vector<AcDbPolyline::Vertex> vertices, bool closed = false) {
    return AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(std::move(vertices), closed));
}

// One screen from x = 0 to 1000, with these layers on both faces. It isn't built yet.
inline void standOnXAxis(FoldScreen& screen, const ScrSide& layers) {
    // The path is shifted by the thickness of the cover: with 18 it runs from -18 to 982, and the
    // screen from 0 to 1000.
    screen.InitUnitsData(drawOutline({{{-screen.outCoverThick, 0}}, {{1000 - screen.outCoverThick, 0}}}));
    screen.segments[0].side1 = screen.segments[0].side2 = layers;
}

// What a screen has on one layer of the drawing.
struct Pieces {
    int count = 0;
    double volume = 0;
    AcDbExtents box;

    Pieces(AcDbObjectId screen, const QString& layer) {
        for (AcDbObjectId id : kiv_RetrieveBlock(screen)) {
            const AcDbObjectPointer<AcDbEntity> piece(id);
            if (piece->layer() != layer)
                continue;
            ++count;
            AcDbExtents own;
            piece->getGeomExtents(own);
            box.addExt(own);
            // Lines and faces are counted and widen the box, but add no volume.
            if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid) {
                EXPECT_TRUE(isSound(*solid)) << layer.toStdString();
                volume += solid->volume();
            }
        }
    }
};
