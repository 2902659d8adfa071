#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/measures.h"

#include <QApplication>
#include <QLineEdit>

#include <numeric>

namespace {

void shape(Board& board, double L, double W, double H, const AcGePoint3d& p0, const AcGeVector3d& x,
           const AcGeVector3d& y) {
    board.SetDimension(L, W, H);
    board.SetFourPoints(p0, p0 + x * 100, p0 + y * 100, p0 + x.crossProduct(y) * 100);
}

// 600 long, 400 wide; its end is at x = 600.
void lying(Board& board, double H = 18) { shape(board, 600, 400, H, {}, kX, kY); }

// 500 high, leaning by an angle from the upright to the outside; its inner side begins at x = 590.
void standing(Board& board, double H = 18, double lean = 0) {
    const AcGeVector3d up{std::sin(lean), 0, std::cos(lean)};
    shape(board, 500, 400, H, AcGePoint3d{590, 0, 0} + up.crossProduct(kY) * -H, up, kY);
}

std::vector<AcDb3dSolid> solids(AcDbObjectId board) {
    std::vector<AcDb3dSolid> found;
    for (AcDbObjectId id : kiv_RetrieveBlock(board))
        if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
            found.push_back(*solid);
    return found;
}

double overlap(AcDbObjectId board1, AcDbObjectId board2) {
    double sum = 0;
    for (const AcDb3dSolid& solid : solids(board1)) {
        for (const AcDb3dSolid& other : solids(board2)) {
            AcDb3dSolid common = solid;
            common.booleanOper(AcDb::kBoolIntersect, other);
            sum += common.volume();
        }
    }
    return sum;
}

AcDbObjectId build(Board& board) {
    EXPECT_TRUE(board.Rebuild());
    return board.GetId();
}

// What gets none of a tape that was ordered for all edges.
double lengthWithoutTape(AcDbObjectId id, AcDbObjectId partner) {
    const auto board = openAs<Board>(id);
    board->edgeMats = {tagEdgeMat()};
    board->AddNormalInterfereBds({partner});
    board->takeTapeOffGluedEnds();
    std::vector<double> lengths;
    EXPECT_TRUE(board->GetEdgeMatLengthArray(lengths));
    return 2 * (board->L + board->W) - std::accumulate(lengths.begin(), lengths.end(), 0.0);
}

constexpr double kDegree = std::numbers::pi / 180;

} // namespace

class AngledBoards : public Drawing {
protected:
    // Two boards that meet with their ends in each other, both in one piece of furniture, the second with a
    // fitting.
    AngledBoards() {
        Board first, second;
        lying(first);
        standing(second);
        a = build(first);
        b = build(second);
        fitting = AcDbDatabase::working().append(
            std::make_unique<AcDbCircle>(AcGePoint3d{590, 200, 9}, AcGeVector3d::kXAxis, 4));
        kiv_AddToObjectGroup(fitting, b, true);
        kiv_MakeKivGroup({a, b, fitting}, "櫃", true);
    }

    AcDbObjectId a, b, fitting;
};

TEST_F(AngledBoards, AMitreFillsTheCornerWithoutOverlap) {
    // As parallel as boards are in a drawing that was rounded to six decimals
    kiv_TransformById(b, AcGeMatrix3d::rotation(1e-8, AcGeVector3d::kZAxis, {}));
    run("BdInter\n$1\n$2\n");
    EXPECT_NEAR(volumeOf(a) + volumeOf(b), 400 * 18 * (608 + 500 - 18), 1e-3);
    EXPECT_NEAR(overlap(a, b), 0, 1e-3);
    EXPECT_NEAR(extentsOf(a).maxPoint.x, 608, 1e-6);
    run("U\n");
    EXPECT_NEAR(extentsOf(a).maxPoint.x, 600, 1e-6);
}

// Whatever the angle and the way in which the frames lie, both boards end up with one common cut.
TEST_F(AngledBoards, MitresOfAllAnglesFit) {
    const struct {
        const char* name;
        double H, lean;
        bool otherFace, otherEnd;
        int edge1, edge2;
    } cases[] = {
        {"right angle", 18, 0, false, false, 2, 4},
        {"face to the outside", 18, 0, true, false, 2, 4},
        {"end below", 18, 0, false, true, 2, 2},
        {"obtuse", 18, 30 * kDegree, false, false, 2, 4},
        {"acute", 18, -30 * kDegree, true, false, 2, 4},
        {"thick and thin", 36, 0, false, true, 2, 2},
        {"thick and thin, obtuse", 30, 40 * kDegree, false, false, 2, 4},
        {"the thick one stays square", 36, 30 * kDegree, false, false, 2, 4},
    };
    for (const auto& [name, H, lean, otherFace, otherEnd, edge1, edge2] : cases) {
        SCOPED_TRACE(name);
        Board first, second;
        lying(first);
        standing(second, H, lean);
        AcGeVector3d x, y, z;
        second.GetVector3d(x, y, z);
        if (otherFace)
            shape(second, 500, 400, H, second.p0 + z * H + y * 400, x, -y);
        if (otherEnd)
            shape(second, 500, 400, H, second.p0 + x * 500 + y * 400, -x, -y);
        int gotEdge1 = 0, gotEdge2 = 0;
        AcGePoint3d corner;
        ASSERT_TRUE(kiv_Process2BdInter(first, second, gotEdge1, gotEdge2, corner));
        EXPECT_EQ(gotEdge1, edge1);
        EXPECT_EQ(gotEdge2, edge2);
        const AcDbObjectId id1 = build(first), id2 = build(second);
        EXPECT_NEAR(overlap(id1, id2), 0, 1e-2);
        // The cut runs through the middle of both.
        const AcGeVector3d up{std::sin(lean), 0, std::cos(lean)};
        EXPECT_NEAR(volumeOf(id1), 400 * 18 * corner.x, 1e-2);
        EXPECT_NEAR(volumeOf(id2), 400 * H * (500 - (corner - AcGePoint3d{590, 0, 0}).dotProduct(up)), 1e-2);
        EXPECT_NEAR(lengthWithoutTape(id1, id2), 400, 1e-6);
        EXPECT_NEAR(lengthWithoutTape(id2, id1), 400, 1e-6);
        kiv_TransformById(id2, AcGeMatrix3d::translation(up));
        EXPECT_NEAR(lengthWithoutTape(id1, id2), 0, 1e-6);
    }
}

TEST_F(AngledBoards, OtherBandsStayWhenAnEdgeIsMitred) {
    const auto band = [](int from, int to) {
        tagOneSegEdgeData band;
        band.from = from;
        band.to = to;
        band.kind = kSealStrip;
        return band;
    };
    // Kinds of the bands on the four edges afterwards; the second edge of the lying board is mitred.
    const struct {
        const char* name;
        std::vector<tagOneSegEdgeData> bands;
        std::array<int, 4> kinds;
    } cases[] = {
        {"none", {}, {0, kSealTriangle, 0, 0}},
        {"all round", {band(0, 0)}, {kSealStrip, kSealTriangle, kSealStrip, kSealStrip}},
        {"three edges", {band(0, 3)}, {kSealStrip, kSealTriangle, kSealStrip, 0}},
        {"past the last corner", {band(3, 2)}, {kSealStrip, kSealTriangle, 0, kSealStrip}},
        {"that edge alone", {band(1, 2), band(2, 3)}, {0, kSealTriangle, kSealStrip, 0}},
    };
    for (const auto& [name, bands, kinds] : cases) {
        Board first, second;
        lying(first);
        standing(second);
        SealEdge_Data data;
        data.segments = bands;
        first.SetSealEdgeInfo(data, false);
        int edge1, edge2;
        AcGePoint3d corner;
        ASSERT_TRUE(kiv_Process2BdInter(first, second, edge1, edge2, corner)) << name;
        first.GetSealEdgeInfo(data);
        for (int edge = 0; edge < 4; edge++) {
            const int index = data.GetIndexInEdgeArray(edge);
            EXPECT_EQ(index < 0 ? kSealNone : data.segments[index].kind, kinds[edge])
                << name << ", edge " << edge;
        }
    }
}

TEST_F(AngledBoards, WhatCannotBeJoinedStaysAsItIs) {
    Board parallel, skew, round;
    shape(parallel, 600, 400, 18, {0, 0, 300}, kX, kY);
    const AcGeVector3d x = AcGeVector3d{1, 1, 0}.normal();
    shape(skew, 600, 400, 18, {0, 0, 300}, x, (x.crossProduct(kZ) + kZ).normal());
    standing(round);
    round.style = Kiv::Board_Style::FilletRect;
    const struct {
        Board& board;
        QString message;
    } cases[] = {{parallel, "兩板平行!"}, {skew, "兩板沒有平行邊!"}, {round, ""}};
    for (const auto& [board, message] : cases) {
        const AcDbObjectId id = build(board);
        const QString printed = run("BdInter\n$1\n$-1\n");
        EXPECT_TRUE(printed.contains(message + "\n")) << printed.toStdString();
        EXPECT_TRUE(printed.contains("兩板無法角接!")) << printed.toStdString();
        EXPECT_NEAR(extentsOf(a).maxPoint.x, 600, 1e-6);
        AcDbDatabase::working().erase(id);
    }
}

TEST_F(AngledBoards, TheAngleIsShownAndChanged) {
    EXPECT_TRUE(run("AngAdjust\n$1\n$2\n120\n").contains("兩板夾角<90>:"));
    const AcDbExtents leaning = extentsOf(b);
    EXPECT_NEAR(leaning.maxPoint.z - leaning.minPoint.z, 500 * std::cos(30 * kDegree) + 9, 1e-6);
    EXPECT_NEAR(extentsOf(a).maxPoint.x, 600, 1e-6) << "the other board of the furniture stays";
    EXPECT_GT(extentsOf(fitting).maxPoint.z - extentsOf(fitting).minPoint.z, 0);
    run("AngDisplay\n$1\n$2\n");
    QStringList shown;
    for (const QWidget* widget : QApplication::allWidgets())
        if (const auto* line = qobject_cast<const QLineEdit*>(widget))
            shown << line->text();
    EXPECT_TRUE(shown.contains("兩板夾角為120度")) << shown.join('|').toStdString();
    EXPECT_FALSE(temporaryVectors().empty()) << "the arc shows which angle that is";
    run("AngAdjust\n$1\n$2\n<esc>\n");
    EXPECT_NEAR(extentsOf(b).maxPoint.z, leaning.maxPoint.z, 1e-9);
}

TEST_F(AngledBoards, ABoardTurnsAboutItsAxesWithItsFittings) {
    // The standing board's length runs up from 608,0,0, its width along y and its thickness towards -x.
    const struct {
        const char* axis;
        AcGePoint3d min, max, fitting;
    } cases[] = {
        {"X", {208, -18, 0}, {608, 0, 500}, {408, -18, 9}},
        {"y", {608, 0, 0}, {1108, 400, 18}, {617, 200, 18}},
        {"Z", {590, 0, -400}, {608, 500, 0}, {590, 9, -200}},
    };
    for (const auto& [axis, min, max, centre] : cases) {
        run(QString("BdRot\n$2\n%1\n90\n").arg(axis));
        EXPECT_LE(extentsOf(b).minPoint.distanceTo(min), 1e-6) << axis;
        EXPECT_LE(extentsOf(b).maxPoint.distanceTo(max), 1e-6) << axis;
        EXPECT_LE(AcDbObjectPointer<AcDbCircle>(fitting)->center.distanceTo(centre), 1e-6) << axis;
        EXPECT_NEAR(extentsOf(a).maxPoint.x, 600, 1e-6) << "the furniture stays";
        run("U\n");
    }
}
