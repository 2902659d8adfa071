/*
 * Builds a board whose second edge carries a band shaped after a drawn polyline, erases that
 * polyline, then turns the board twice and reads it back by its object id. After each rebuild the
 * rounded volumes of the board's solids must equal those of the first build.
 */
#include "kivadd/model/board/board.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/shell/drawing.h"

#include <numbers>

namespace {

// The volumes of a part's solids, smallest first.
std::vector<double> volumes(AcDbObjectId part) {
    std::vector<double> all;
    AcDbObjectPointer<AcDbBlockReference> reference(part);
    for (AcDbObjectId id : AcDbObjectPointer<AcDbBlockTableRecord>(reference->block)->entities()) {
        // Rounded volumes can be compared with plain equality, although turning a solid may change
        // its last digits.
        if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
            all.push_back(std::round(solid->volume()));
    }
    std::ranges::sort(all);
    return all;
}

using CustomBand = Drawing;

// The outline lives on in the board's block, so the drawn one may go, and the board may be turned any way.
TEST_F(CustomBand, StaysTheSameOnATurnedBoard) {
    AcDbObjectId outline = AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{50, 50}}, {{54, 50}}, {{54, 68}}, {{50, 68}}}, true));
    Board board;
    board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    SealEdge_Data data;
    data.segments[1].kind = kSealCustom;
    data.segments[1].styles.style7.SetOldEdgeId(outline, false);
    board.SetSealEdgeInfo(data, false);
    ASSERT_TRUE(board.Rebuild());
    AcDbDatabase::working().erase(outline);
    AcDbObjectId id = board.GetId();
    const std::vector<double> before = volumes(id);
    ASSERT_EQ(before.size(), 2u);
    // The smaller solid is the band: an outline 4 wide and 18 high along the edge of 400 makes
    // 28800.
    EXPECT_EQ(before[0], 4 * 18 * 400);

    for (const AcGeVector3d& axis : {AcGeVector3d{0, 0, 1}, AcGeVector3d{1, 0, 0}}) {
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)
            ->transformBy(AcGeMatrix3d::rotation(std::numbers::pi / 3, axis, {100, 0, 0}));
        Board turned;
        ASSERT_TRUE(turned.FromObjectId(id));
        ASSERT_TRUE(turned.Rebuild());
        EXPECT_EQ(volumes(turned.GetId()), before);
        // The next pass turns the rebuilt board, so the second rotation comes on top of the first.
        id = turned.GetId();
    }
}

} // namespace
