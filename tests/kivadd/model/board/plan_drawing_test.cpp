/*
 * Checks what a plan drawing is told about a board: the bands on its edges, its surface sheets and
 * its sawn size. The fixture's board gets bands in two lists: edgeMats decide the sawn size and
 * the listed edges, sealEdge the drawn widths and sections. Planned passes a board to
 * kiv_pd_PrepareDataForPlanDraw and keeps all that it fills in. Plan mode is a state outside the
 * board, so the fixture switches it off after each test.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/plan_drawing.h"

#include "platform/dialogs/dialog.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "tests/platform/dialogs/script.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

using testing::ElementsAre;

tagEdgeMat material(const QString& name, int from, int to, double width) {
    tagEdgeMat band;
    band.name = name;
    band.from = from;
    band.to = to;
    band.thicknessFromMaterial = false;
    band.bandThickness = width;
    return band;
}

tagOneSegEdgeData strip(int from, int to, double width) {
    tagOneSegEdgeData band;
    band.from = from;
    band.to = to;
    band.kind = kSealStrip;
    band.styles.style6.SetValue(width, 18, true, false, 0);
    return band;
}

struct Planned {
    std::unique_ptr<tagDataForPlane> data;
    std::vector<tagHole> holes;
    BandSections bands;
    // The nines must be overwritten, even by 0 for an edge without a strip, so one left over fails
    // the test.
    std::array<double, 4> widths{9, 9, 9, 9};

    explicit Planned(Board& board) { kiv_pd_PrepareDataForPlanDraw(board, data, holes, bands, widths); }
};

class PlanDrawing : public testing::Test {
protected:
    PlanDrawing() {
        board.SetDimension(1000, 600, 18);
        board.SetFourPoints({10, 20, 30}, {10, 120, 30}, {-90, 20, 30}, {10, 20, 130}); // length along y
        board.edgeMats = {material("a", 0, 1, 1), material("b", 1, 2, 2), material("c", 2, 3, 1),
                          material("d", 3, 0, 2)};
        // Edge 3 has a material but no strip, so the results show which of the two lists they come
        // from.
        board.sealEdge.segments = {strip(0, 1, 1), strip(1, 2, 2), strip(2, 3, 1)};
    }
    ~PlanDrawing() override { kiv_pd_SetPlanDrawWithNoSealEdge(false); }

    Dialog anyDialog; // brings the application object that messages need
    Script messages{{}};
    Board board;
};

} // namespace

TEST_F(PlanDrawing, TellsWhatIsGluedToTheEdges) {
    board.tmark.angle = std::numbers::pi / 2;
    const AcDbObjectIdArray before = AcDbDatabase::working().entities();
    const Planned plan(board);
    EXPECT_EQ(AcDbDatabase::working().entities(), before);
    // The bands on edges 1 and 3 take 2 + 2 from the length of 1000, those on edges 0 and 2 take 1
    // + 1 from the width of 600.
    EXPECT_EQ(plan.data->sawSize, "鋸邊尺寸: 996x598x18");
    EXPECT_THAT(plan.data->edges, ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(plan.data->edgeMaterials[3].name, "d");
    EXPECT_NEAR(plan.data->tmarkAngle, 90, 1e-9);
    EXPECT_THAT(plan.widths, ElementsAre(1, 2, 1, 0));
    EXPECT_TRUE(plan.bands[1] && plan.bands[5] && !plan.bands[3] && !plan.bands[7]);
    EXPECT_EQ(kiv_pd_getBoardSpecs(board), "1000x600x18") << "plan mode is off again";
}

TEST_F(PlanDrawing, InPlanModeTheBoardIsAsItWasSawn) {
    kiv_pd_SetPlanDrawWithNoSealEdge(true);
    kiv_pd_SetBdOffsetMode(board);
    double L, W, H;
    kiv_pd_getDim(board, L, W, H);
    EXPECT_EQ(L, 996);
    EXPECT_EQ(W, 598);
    EXPECT_EQ(kiv_pd_getBoardSpecs(board), "996x598x18");
    AcGePoint3d p0, p1, p2, p3;
    kiv_pd_GetCords(board, p0, p1, p2, p3);
    // The width runs towards -x, so band 0 moves the corner from x = 10 to 9; band 3 moves it
    // along the length from y = 20 to 22.
    EXPECT_EQ(p0, (AcGePoint3d{9, 22, 30}));
    EXPECT_EQ(p1 - p0, (AcGeVector3d{0, 100, 0}));

    const Planned plan(board);
    // The bands come off only once: a board already measured as 996 x 598 isn't reduced again.
    EXPECT_EQ(plan.data->sawSize, "鋸邊尺寸: 996x598x18");
    EXPECT_TRUE(plan.data->edges.empty());
    EXPECT_THAT(plan.widths, ElementsAre(0, 0, 0, 0));
    EXPECT_FALSE(plan.bands[0]);
}

TEST_F(PlanDrawing, SurfaceSheetsAreToldByTheirSide) {
    tagBoardMat sheet, core;
    sheet.m_type = "面材";
    // The layers run from top to bottom. A sheet in first place is the top surface, one in last
    // place the bottom surface, and a single sheet counts as the top only.
    const struct {
        std::vector<tagBoardMat> layers;
        bool top, bottom;
    } cases[] = {{{sheet}, true, false},
                 {{core, sheet}, false, true},
                 {{sheet, core, sheet}, true, true},
                 {{}, false, false}};
    for (const auto& [layers, top, bottom] : cases) {
        board.boardMats = layers;
        const Planned plan(board);
        EXPECT_EQ(plan.data->layers.size(), layers.size());
        EXPECT_EQ(plan.data->topSurface, top) << layers.size();
        EXPECT_EQ(plan.data->bottomSurface, bottom) << layers.size();
    }
}

TEST_F(PlanDrawing, CurvedOutlinesShowABandThatGoesAllRound) {
    using enum Kiv::Board_Style;
    // A band from a corner to itself goes all round. The rounded rectangle shows that one but not
    // a band from 0 to 1, and the pillar side shows it on edges 1 and 3 only.
    const struct {
        Kiv::Board_Style style;
        std::vector<tagOneSegEdgeData> bands;
        std::array<double, 4> widths;
    } cases[] = {
        {FilletRect, {strip(0, 0, 2)}, {2, 2, 2, 2}},
        {FilletRect, {strip(0, 1, 2)}, {0, 0, 0, 0}},
        {PillarSide, {strip(0, 0, 2)}, {0, 2, 0, 2}},
        {Rectangle, {strip(0, 0, 2)}, {2, 2, 2, 2}},
        {Rectangle, {}, {0, 0, 0, 0}},
    };
    for (const auto& [style, bands, widths] : cases) {
        board.style = style;
        board.sealEdge.segments = bands;
        EXPECT_EQ(Planned(board).widths, widths) << int(style);
    }
}

TEST_F(PlanDrawing, EqualBandsAreListedOnce) {
    bool oneLoop = true;
    std::vector<int> from, kinds;
    std::vector<std::unique_ptr<AcDbPolyline>> sections;
    std::vector<CEdge_Connect> joints;
    kiv_pd_GetEdgeInfoForPlanDraw(board, oneLoop, from, sections, joints, kinds);
    EXPECT_FALSE(oneLoop);
    // Strip 2 is equal to strip 0, so only the strips that begin at corners 0 and 1 are listed.
    EXPECT_THAT(from, ElementsAre(0, 1));
    EXPECT_THAT(kinds, ElementsAre(int(kSealStrip), int(kSealStrip)));
    EXPECT_EQ(joints.size(), 2u);
    ASSERT_EQ(sections.size(), 2u);
    AcDbExtents section;
    EXPECT_TRUE(sections[1]->getGeomExtents(section));
    EXPECT_NEAR(section.maxPoint.x - section.minPoint.x, 2, 1e-9);
}

TEST_F(PlanDrawing, DamagedRangesOfBandsAreLeftOut) {
    // One end of each range is a real corner, yet the whole band is dropped, not cut down to the
    // edges that exist.
    board.edgeMats = {material("far", 0, 2000000000, 1), material("negative", -5, 1, 1)};
    EXPECT_TRUE(Planned(board).data->edges.empty());
}
