/*
 * Checks that in plan mode a board's outline is drawn further in by the width of the band on each
 * edge. A test gives a DrawnBoard its outline, L, W and edgeMats; cut() then has
 * GetContourOffsetEx add the new line to the drawing and measures its area. The same call leaves
 * the shift of the corner and the reduced size in contourOffset, so these are read after it. The
 * fixture switches plan mode on for each test and off again at its end.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/plan_drawing.h"

#include "platform/dialogs/dialog.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/measures.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

using Outline = std::shared_ptr<AcDbCurve>;

// A board whose outline the test draws.
struct DrawnBoard : Board {
    Outline drawn;
    std::optional<Curve> outline() override { return drawn->curve(); }
};

using Vertices = std::vector<AcDbPolyline::Vertex>;
std::shared_ptr<AcDbPolyline> polyline(Vertices vertices) {
    return std::make_shared<AcDbPolyline>(std::move(vertices), true);
}
Outline rectangle() { return polyline({{{0, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}}); }

tagEdgeMat band(int from, int to, double width) {
    tagEdgeMat band;
    band.from = from;
    band.to = to;
    band.thicknessFromMaterial = false;
    band.bandThickness = width;
    return band;
}

tagEdgeMat bandOf(const QString& thickness) {
    tagEdgeMat band;
    band.thickness = thickness;
    return band;
}

class UnbandedOutline : public testing::Test {
protected:
    UnbandedOutline() { kiv_pd_SetPlanDrawWithNoSealEdge(true); }
    ~UnbandedOutline() override { kiv_pd_SetPlanDrawWithNoSealEdge(false); }

    // Gives the outline's area; nothing else may be left in the drawing.
    static double cut(DrawnBoard& board) {
        const size_t before = AcDbDatabase::working().entities().size();
        AcDbObjectId line;
        board.GetContourOffsetEx(line);
        EXPECT_EQ(AcDbDatabase::working().entities().size(), before + 1);
        double area = 0;
        const AcDbObjectPointer<AcDbCurve> curve(line);
        EXPECT_TRUE(curve && curve->isClosed() && curve->getArea(area));
        return area;
    }

    Dialog anyDialog; // brings the application object that messages need
    Script messages{{}};
};

} // namespace

TEST_F(UnbandedOutline, IsSmallerByTheBands) {
    // With a normal of -z the polyline's own x axis points to the world's -x, so its vertices at
    // -600 lie at 600 in the world.
    const auto fromBelow = [] {
        auto line = polyline({{{0, 0}}, {{-600, 0}}, {{-600, 400}}, {{0, 400}}});
        line->normal = {0, 0, -1};
        return line;
    };
    const auto rounded = [] { // edge 1 is the rounding
        return polyline({{{0, 0}}, {{550, 0}, kQuarterBulge}, {{600, 50}}, {{600, 400}}, {{0, 400}}});
    };
    // Edges are counted counterclockwise from the first corner, whichever way the line was drawn:
    // in the clockwise case band 0 still lies at the bottom and gives y = 2, and band 1 at the
    // right takes 1 from the length. A range may pass corner 0, so 3 to 1 covers edges 3 and 0.
    // Where two bands claim an edge, the first in the list wins: edge 1 gets 2 and the others 1,
    // which leaves 600 - 2 - 1 = 597.
    const struct {
        const char* name;
        Outline outline;
        std::vector<tagEdgeMat> bands;
        double x, y, length, width, area;
    } cases[] = {
        {"all round", rectangle(), {band(0, 0, 1)}, 1, 1, 598, 398, 598 * 398},
        {"as thick as the material", rectangle(), {bandOf("0.5")}, 0.5, 0.5, 599, 399, 599 * 399},
        {"two edges", rectangle(), {band(0, 2, 2)}, 0, 2, 598, 398, 598 * 398},
        {"past the last corner", rectangle(), {band(3, 1, 2)}, 2, 2, 598, 398, 598 * 398},
        {"four widths",
         rectangle(),
         {band(0, 1, 1), band(1, 2, 2), band(2, 3, 3), band(3, 0, 4)},
         4,
         1,
         594,
         396,
         594 * 396},
        {"the first of two on one edge",
         rectangle(),
         {band(1, 2, 2), band(0, 0, 1)},
         1,
         1,
         597,
         398,
         597 * 398},
        {"bands without thickness", rectangle(), {band(0, 2, 0), band(2, 0, -1)}, 0, 0, 600, 400, 240000},
        {"clockwise",
         polyline({{{0, 0}}, {{0, 400}}, {{600, 400}}, {{600, 0}}}),
         {band(0, 1, 2), band(1, 2, 1)},
         0,
         2,
         599,
         398,
         599 * 398},
        {"drawn from below", fromBelow(), {band(0, 1, 2), band(1, 2, 1)}, 0, 2, 599, 398, 599 * 398},
        {"closed by its last point",
         std::make_shared<AcDbPolyline>(Vertices{{{0, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}, {{0, 0}}}),
         {band(3, 0, 2)},
         2,
         0,
         598,
         400,
         598 * 400},
        {"rounding with the same band",
         rounded(),
         {band(0, 3, 2)},
         0,
         2,
         598,
         398,
         598 * 398 - (1 - kPi / 4) * 48 * 48},
        {"circle",
         polyline({{{300, 0}, 1}, {{-300, 0}, 1}}),
         {band(0, 0, 10)},
         10,
         10,
         580,
         380,
         kPi * 290 * 290},
        {"a rounding below its band vanishes",
         polyline({{{0, 0}}, {{597, 0}, kQuarterBulge}, {{600, 3}}, {{600, 400}}, {{0, 400}}}),
         {band(0, 1, 2), band(1, 2, 5), band(2, 3, 2)},
         0,
         2,
         598,
         398,
         598 * 398},
    };
    for (const auto& [name, outline, bands, x, y, length, width, area] : cases) {
        SCOPED_TRACE(name);
        DrawnBoard board;
        // The reduced size comes from L and W, not from the line: the circle is 600 across, yet
        // its width becomes 400 - 20 = 380, while its radius goes from 300 to 290. A rounding of
        // 50 under a band of 2 keeps a radius of 48; one of 3 under a band of 5 vanishes, and its
        // neighbours meet in a sharp corner.
        board.L = 600;
        board.W = 400;
        board.drawn = outline;
        board.edgeMats = bands;
        EXPECT_NEAR(cut(board), area, 1e-6);
        EXPECT_NEAR(board.contourOffset.x, x, 1e-6);
        EXPECT_NEAR(board.contourOffset.y, y, 1e-6);
        EXPECT_NEAR(board.contourOffset.length, length, 1e-6);
        EXPECT_NEAR(board.contourOffset.width, width, 1e-6);
    }
}

TEST_F(UnbandedOutline, StaysWhereBandsDoNotFit) {
    // A band of 200 on both sides uses up the width of 400, and two of 250 exceed it. These cases,
    // and ranges with a corner outside 0 to 3, need a message that names the part; without plan
    // mode or bands there is nothing to tell.
    const struct {
        const char* name;
        bool planMode;
        std::vector<tagEdgeMat> bands;
        bool message;
    } cases[] = {
        {"plan mode is off", false, {band(0, 0, 1)}, false},
        {"no bands", true, {}, false},
        {"a corner that the board hasn't", true, {band(0, 4, 1)}, true},
        {"a negative corner", true, {band(-1, 2, 1)}, true},
        {"nothing would be left", true, {band(0, 0, 200)}, true},
        {"nothing would be left between two edges", true, {band(0, 1, 250), band(2, 3, 250)}, true},
    };
    for (const auto& [name, planMode, bands, message] : cases) {
        SCOPED_TRACE(name);
        kiv_pd_SetPlanDrawWithNoSealEdge(planMode);
        DrawnBoard board;
        board.L = 600;
        board.W = 400;
        board.drawn = rectangle();
        board.edgeMats = bands;
        board.partNo = "A-7";
        // The script gathers the messages of the whole loop, so one from an earlier case would
        // count for this one.
        messages.printed.clear();
        EXPECT_EQ(cut(board), 240000);
        EXPECT_EQ(messages.printed.join("").contains("A-7"), message);
        EXPECT_EQ(board.contourOffset.x, 0);
        EXPECT_EQ(board.contourOffset.length, 600);
        EXPECT_EQ(board.contourOffset.width, 400);
    }
}

TEST_F(UnbandedOutline, OfAnEllipseHasOneBandAllRoundOrOneOnEachHalf) {
    DrawnBoard board;
    board.L = 600;
    board.W = 400;
    board.drawn = std::make_shared<AcDbEllipse>(AcGePoint3d{300, 200}, AcGeVector3d::kZAxis,
                                                AcGeVector3d{300, 0, 0}, 2.0 / 3);
    board.edgeMats = {band(0, 0, 2)};
    cut(board);
    EXPECT_NEAR(board.contourOffset.x, 2, 1e-3);
    EXPECT_NEAR(board.contourOffset.width, 396, 1e-3);

    // Edge 0 of the ellipse is its upper half, so y stays 0 and the width loses 2 at the top. The
    // length stays 600 because the lower half still reaches both ends.
    board.edgeMats = {band(0, 1, 2)};
    constexpr double kHalfWayRound = 793.27;
    // The strip taken off is 2 wide and half the perimeter long, less 2 * pi: along a half turn
    // the inner line is shorter, which saves pi / 2 times the square of the width.
    EXPECT_NEAR(cut(board), kPi * 300 * 200 - 2 * kHalfWayRound + 2 * kPi, 1);
    EXPECT_NEAR(board.contourOffset.y, 0, 0.01);
    EXPECT_NEAR(board.contourOffset.length, 600, 0.01);
    EXPECT_NEAR(board.contourOffset.width, 398, 0.01);

    board.edgeMats = {band(0, 1, 2), band(1, 0, 1)};
    cut(board);
    // The lower half gives y = 1 and a width of 400 - 2 - 1 = 397. At the ends the narrower band
    // reaches furthest out, so the length is 600 - 1 - 1 = 598.
    EXPECT_NEAR(board.contourOffset.y, 1, 0.01);
    EXPECT_NEAR(board.contourOffset.length, 598, 0.01);
    EXPECT_NEAR(board.contourOffset.width, 397, 0.01);
}
