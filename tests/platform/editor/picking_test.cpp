/*
 * Draws lines, solids and blocks and asks pickAt what lies at a place. The same place is asked
 * about before and after a command, an undo, an erasure, an addition to a block and the thawing of
 * a layer, so an answer kept from before the change would fail.
 */
#include "platform/editor/picking.h"

#include "platform/drawing/curve_entities.h"
#include "platform/solids/solids.h"
#include "tests/platform/editor/editor_test.h"

namespace {

class PickingTest : public EditorTest {
protected:
    // Gives the entity that stands in the drawing itself, so a hit inside a block yields the
    // outermost reference, and a miss a null id.
    static AcDbObjectId entityAt(const AcGePoint3d& point) {
        PickedEntity picked;
        return pickAt(point, picked) ? picked.outermost() : AcDbObjectId();
    }
    static AcDbObjectId addLine(const AcGePoint3d& from, const AcGePoint3d& to) {
        return drawing().append(std::make_unique<AcDbLine>(from, to));
    }
};

TEST_F(PickingTest, FollowsEveryChange) {
    // The second line is twenty million long; a place far out on it has to be found as well as one
    // near its middle. Half a unit beside a line still hits, 20 units don't.
    const AcDbObjectId line = addLine({0, 0, 0}, {100, 0, 0}), far = addLine({-1e7, 40, 0}, {1e7, 40, 0});
    EXPECT_EQ(entityAt({50, 0.5, 0}), line);
    EXPECT_EQ(entityAt({5e6, 40, 0}), far);
    EXPECT_EQ(entityAt({50, 20, 0}), AcDbObjectId());

    // Only the height changes, so a search that looked at x and y alone would still find the line
    // at its old place.
    acedCommand("MOVE", {line, QString(), "0,0", "0,0,5000"});
    EXPECT_EQ(entityAt({50, 0, 0}), AcDbObjectId());
    EXPECT_EQ(entityAt({50, 0, 5000}), line);
    run("U");
    EXPECT_EQ(entityAt({50, 0, 0}), line);
    drawing().erase(line);
    EXPECT_EQ(entityAt({50, 0, 0}), AcDbObjectId());
}

TEST_F(PickingTest, SeesIntoBlocks) {
    const AcDbObjectId inner = drawing().addBlock("inner"), outer = drawing().addBlock("outer");
    auto solid = std::make_unique<AcDb3dSolid>();
    solid->createBox(100, 100, 100);
    solid->setColorIndex(3);
    const AcDbObjectId box =
        AcDbObjectPointer<AcDbBlockTableRecord>(inner, AcDb::kForWrite)->append(std::move(solid));
    const AcDbObjectId nested =
        AcDbObjectPointer<AcDbBlockTableRecord>(outer, AcDb::kForWrite)
            ->append(std::make_unique<AcDbBlockReference>(inner, AcGePoint3d{0, 0, 50}));
    const AcDbObjectId reference =
        drawing().append(std::make_unique<AcDbBlockReference>(outer, AcGePoint3d{1000, 0, 0}));

    PickedEntity picked;
    // The box reaches 50 to each side of its middle. The outer reference moves it by 1000 along x
    // and the nested one lifts it by 50, so its lower right edge runs at x 1050 and z 0, half a
    // unit from the place asked for. The references come innermost first.
    ASSERT_TRUE(pickAt({1050.5, 10, 0}, picked));
    EXPECT_EQ(picked.entity, box);
    EXPECT_EQ(picked.references, (AcDbObjectIdArray{nested, reference}));
    EXPECT_EQ(picked.point, (AcGePoint3d{1050, 10, 0}));
    EXPECT_EQ(picked.middle, (AcGePoint3d{1050, 0, 0}));

    // What is added to the inner block shows up in the drawing.
    EXPECT_EQ(entityAt({1000, 0, 950}), AcDbObjectId());
    // Lifted by 50, the new line reaches from 850 to 1000 in the drawing and so covers 950. The
    // pointer is a temporary, which closes the block before the next pick.
    AcDbObjectPointer<AcDbBlockTableRecord>(inner, AcDb::kForWrite)
        ->append(std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 800}, AcGePoint3d{0, 0, 950}));
    EXPECT_EQ(entityAt({1000, 0, 950}), reference);
}

TEST_F(PickingTest, NeverHitsFrozenLayers) {
    drawing().addLayer("Hidden", true);
    const AcDbObjectId line = addLine({0, 0, 0}, {100, 0, 0});
    AcDbObjectPointer<AcDbEntity>(line, AcDb::kForWrite)->setLayer("Hidden");
    EXPECT_EQ(entityAt({50, 0, 0}), AcDbObjectId());
    run("LAYER\nThaw\nHidden\n<enter>");
    EXPECT_EQ(entityAt({50, 0, 0}), line);
}

} // namespace
