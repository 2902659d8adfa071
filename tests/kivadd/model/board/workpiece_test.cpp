/*
 * Checks the text that workpieceOf gives for a board: equal for boards that are made alike,
 * wherever they lie and however they were drawn, and different otherwise. A case is a list of
 * changes, which build() applies in order to a plain board of 600 x 400 x 18 before it rebuilds
 * it; pieceOf() then opens the board from the drawing and asks for its text. Copies that are
 * turned or mirrored show whether a board and its mirror image are one piece or two. Bent boards
 * get a test of their own, as they are built from a line.
 */
#include "kivadd/model/board/workpiece.h"

#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "tests/kivadd/shell/drawing.h"

#include <gmock/gmock.h>

namespace {

constexpr double kHalfRoot = std::numbers::sqrt2 / 2;
constexpr double kQuarterArc = std::numbers::sqrt2 - 1; // bulges
const double kEighthArc = std::tan(std::numbers::pi / 16);
// A bulge is also twice the arc's height over its chord: 2 * 80 / 806.2 is about 0.198.
const double kBow = 160 / std::hypot(800, 100); // 80 high

using Change = std::function<void(Board&)>;

// The circle has a radius of 30 and lies on the upper face, at z = 18. A depth of 0 means through
// the board.
Change hole(double x, double y, double depth, bool hasPane = false) {
    return [=](Board& board) {
        board.editCaves().push_back({.line = {ArcShape{{x, y, 18}, AcGeVector3d::kZAxis, 30}},
                                     .through = depth == 0,
                                     .depth = depth,
                                     .facePoint = {0, 0, 18},
                                     .dirPoint = {0, 0, 100},
                                     .addGlass = hasPane});
    };
}

// 8 deep, on the right of its path
Change groove(const AcGePoint2d& from, const AcGePoint2d& to, double bulge = 0, double bulgeOfCutter = 0) {
    // The section reaches from 8 below the face to 2 above it and is 6 wide. Its floor slants from
    // the path up to 2 below the face; bulgeOfCutter bends that floor.
    return [=](Board& board) {
        board.editMillCaves().push_back(
            {.path = {OutlineShape{{{from, bulge}, {to}}, false, 18}},
             .facePoint = {0, 0, 18},
             .dirPoint = {0, 0, 100},
             .section = {OutlineShape{{{{0, -8}, bulgeOfCutter}, {{6, -2}}, {{6, 2}}, {{0, 2}}}, true}}});
    };
}

// With a sheet on one face only, the board is no longer the same when it is turned over.
void veneer(Board& board) {
    board.boardMats = {{{.name = "橡木皮", .m_type = "面材", .thickness = "0.5"}},
                       {{.name = "刨花板", .m_type = "刨花板", .thickness = "18"}}};
}

// This replaces the whole list, so the last such change in a case is the one that counts. Edge 3
// ends at corner 0 again.
Change banded(int edge) {
    return [=](Board& board) {
        board.edgeMats = {{{.name = "封邊帶", .thickness = "1"}, edge, (edge + 1) % 4}};
    };
}

Change rounded(bool below) {
    return [=](Board& board) {
        board.sealEdge.segments = {{.from = 0, .to = 1, .kind = kSealOneRound}};
        board.sealEdge.segments[0].styles.style1.direction = below;
    };
}

// Of the same width along one edge, and hollow where the bulge is below zero
Change profiled(double bulge) {
    return [=](Board& board) {
        board.sealEdge.segments = {{.from = 0, .to = 1, .kind = kSealCustom}};
        board.sealEdge.segments[0].styles.style7.outline = {
            OutlineShape{{{{0, 0}}, {{9, 0}}, {{9, 9}, bulge}, {{0, 18}}}, true}};
    };
}

void cutCorner(Board& board) {
    board.takeOutline({polygonThrough({{0, 0}, {600, 0}, {600, 300}, {500, 400}, {0, 400}}, true)});
}

// Through the board unless it has a depth
Change opening(std::vector<OutlineShape::Vertex> vertices, double depth = 0) {
    return [=](Board& board) {
        board.editCaves().push_back({.line = {OutlineShape{vertices, true, 18}},
                                     .through = depth == 0,
                                     .depth = depth,
                                     .facePoint = {0, 0, 18},
                                     .dirPoint = {0, 0, 100}});
    };
}

Change outline(std::vector<OutlineShape::Vertex> vertices) {
    return [=](Board& board) { board.takeOutline({OutlineShape{vertices, true}}); };
}

struct Workpieces : Drawing {
    static AcDbObjectId build(const std::vector<Change>& changes) {
        GeneralBoard board;
        board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        for (const Change& change : changes)
            change(board);
        EXPECT_TRUE(board.Rebuild());
        return board.id;
    }

    static QString pieceOf(AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        return workpieceOf(*board);
    }
};

TEST_F(Workpieces, AreTheSameHoweverTheyLieAndKnowTheirOtherHand) {
    // A board has one hand if some turn brings its mirror image back to it. A hole right through
    // at (100, 100) has one, because the board can be turned over; a veneer on one face or a depth
    // of 8 rules that out. The blind holes at x = 100 and 500 lie evenly about the middle at 300,
    // so the pair has one hand again.
    const struct {
        std::vector<Change> changes;
        bool hasTwoHands;
    } cases[] = {
        {{}, false},
        {{veneer}, false},
        {{banded(0)}, false},
        {{banded(1)}, false},
        {{banded(1), veneer}, false},
        {{banded(1), banded(0), rounded(false)}, false},
        {{cutCorner}, false}, // the other hand is this one, turned over
        {{cutCorner, veneer}, true},
        {{hole(100, 100, 0)}, false},
        {{hole(100, 100, 0, true)}, false},
        {{hole(300, 200, 0), veneer}, false},
        {{hole(100, 100, 0), veneer}, true},
        {{hole(100, 100, 8)}, true},
        {{hole(100, 100, 8), hole(500, 100, 8)}, false},
        {{groove({0, 100}, {600, 100})}, false},
        {{groove({0, 100}, {300, 100})}, true},
        {{[](Board& board) { board.tmarkOn = true, board.tmark.angle = std::numbers::pi / 2; }}, false},
    };
    // Each case must also differ from those before it, such as the hole with a pane from the one
    // without.
    QSet<QString> pieces;
    for (const auto& [changes, hasTwoHands] : cases) {
        SCOPED_TRACE(pieces.size());
        const AcDbObjectId first = build(changes);
        const QString piece = pieceOf(first);
        EXPECT_FALSE(pieces.contains(piece));
        pieces.insert(piece);

        const AcGeVector3d aslant = AcGeVector3d{1, 2, 3}.normal();
        EXPECT_EQ(pieceOf(cloneBoard(first, AcGeMatrix3d::rotation(1, aslant, {500, 0, 70}))), piece);
        const AcDbObjectId mirrored = cloneBoard(first, AcGeMatrix3d::mirroring({900, 0, 0}, aslant));
        EXPECT_EQ(pieceOf(mirrored) != piece, hasTwoHands);
        // A rebuild makes the solids from the board's values anew, and the mirrored hand must
        // survive that.
        EXPECT_TRUE(openAs<Board>(mirrored)->Rebuild());
        EXPECT_EQ(pieceOf(mirrored) != piece, hasTwoHands);
        // Two mirrorings together are only a turn or a move, so the first hand comes back, though
        // the planes differ.
        EXPECT_EQ(pieceOf(cloneBoard(mirrored, AcGeMatrix3d::mirroring({}, AcGeVector3d::kYAxis))), piece);
    }
}

// However they were drawn
TEST_F(Workpieces, AreComparedByWhatIsMade) {
    // Many of these pairs match by a turn. Half a turn in the plane takes edge 0 to edge 2 and the
    // hole at (100, 100) to (500, 300); turning over swaps a rounding above for one below. What
    // lies outside the board doesn't count: the groove from 700 to -50 cuts as much as one from
    // 600 to 0, and both triangles cut the corner along x + y = 80. A depth of 18 in a board of 18
    // is a hole right through.
    const std::pair<std::vector<Change>, std::vector<Change>> same[] = {
        {{}, {[](Board& board) {
             board.takeOutline({polygonThrough({{0, 0}, {0, 400}, {600, 400}, {600, 0}}, true)});
         }}},
        {{}, {[](Board& board) { board.SetDimension(700, 300, 18); }}}, // the size is told apart
        {{banded(0)}, {banded(2)}},
        {{rounded(false)}, {rounded(true)}},
        {{hole(100, 100, 0)}, {hole(500, 300, 0)}},
        {{hole(100, 100, 0)}, {hole(100, 100, 18)}},
        {{groove({0, 100}, {600, 100})}, {groove({700, 300}, {-50, 300})}},
        {{hole(100, 100, 8), hole(200, 300, 0)}, {hole(200, 300, 0), hole(100, 100, 8)}},
        {{hole(100, 100, 0)}, {opening({{{100, 70}, 1}, {{100, 130}, 1}})}},
        {{hole(100, 100, 0)}, {opening({{{124, 118}, 1}, {{76, 82}, 1}})}},
        // A corner is cut off, however far beyond it the line was drawn
        {{opening({{{0, 0}}, {{80, 0}}, {{0, 80}}})}, {opening({{{-20, -20}}, {{100, -20}}, {{-20, 100}}})}},
        // An arc in one piece and in two, and an edge that was drawn in two
        {{outline({{{0, 0}}, {{600, 0}}, {{600, 300}, kQuarterArc}, {{500, 400}}, {{0, 400}}})},
         {outline({{{300, 0}},
                   {{600, 0}},
                   {{600, 300}, kEighthArc},
                   {{500 + 100 * kHalfRoot, 300 + 100 * kHalfRoot}, kEighthArc},
                   {{500, 400}},
                   {{0, 400}},
                   {{0, 0}}})}},
        // A round table, begun at two places
        {{outline({{{600, 300}, 1}, {{0, 300}, 1}})},
         {outline({{{480, 540}, 1}, {{120, 60}, kQuarterArc}, {{540, 120}, kQuarterArc}})}},
        {{outline({{{600, 300}, 1}, {{0, 300}, 1}})}, {[](Board& board) {
             board.style = Kiv::Board_Style::Ellipse;
             board.SetDimension(600, 600, 18);
         }}},
        // A front that bows aslant, for the left and for the right, drawn the one way round and the other
        {{outline({{{0, 0}, kBow}, {{800, 100}}, {{800, 400}}, {{0, 400}}}), banded(1)},
         {outline({{{800, 0}, -kBow}, {{0, 100}}, {{0, 400}}, {{800, 400}}}), banded(2)}},
    };
    // Arcs are compared as curves, not by their vertices. (124, 118) and (76, 82) lie 30 from
    // (100, 100), like the ends of the other circle, and the three points of the second round
    // table lie 300 from (300, 300).
    for (const auto& [one, other] : same)
        EXPECT_EQ(pieceOf(build(one)), pieceOf(build(other))) << "case " << &one - &same[0].first;

    // Most pairs here share their size or their corners, so a comparison of those alone would miss
    // the difference. The square's corners lie on the circle of the hole, both parts of the bent
    // cut fill 600 x 400, and many arcs differ only in the sign of the bulge. Even a rounding with
    // a radius of 2 counts. The bowed board's edge 1 is 300 long and its edge 3 is 400, so a band
    // on one isn't a band on the other.
    const std::pair<std::vector<Change>, std::vector<Change>> different[] = {
        {{opening({{{0, 0}}, {{100, 0}}, {{0, 100}}})},
         {opening({{{-20, -20}}, {{100, -20}}, {{-20, 100}}})}},
        {{opening({{{270, 200}}, {{300, 170}}, {{330, 200}}, {{300, 230}}})}, {hole(300, 200, 0)}},
        // The two parts into which a bent saw cut divides a rectangle
        {{outline({{{0, 0}}, {{400, 100}}, {{600, 400}}, {{0, 400}}})},
         {outline({{{0, 0}}, {{600, 0}}, {{600, 400}}, {{400, 100}}})}},
        {{}, {outline({{{0, 0}}, {{600, 0}}, {{600, 398}, kQuarterArc}, {{598, 400}}, {{0, 400}}})}},
        {{outline({{{0, 0}, kBow}, {{800, 100}}, {{800, 400}}, {{0, 400}}}), banded(1)},
         {outline({{{0, 0}, kBow}, {{800, 100}}, {{800, 400}}, {{0, 400}}}), banded(3)}},
        // Rounded outwards and cut inwards
        {{outline({{{0, 0}}, {{600, 0}}, {{600, 300}, kQuarterArc}, {{500, 400}}, {{0, 400}}})},
         {outline({{{0, 0}}, {{600, 0}}, {{600, 300}, -kQuarterArc}, {{500, 400}}, {{0, 400}}})}},
        {{opening({{{100, 100}}, {{200, 100}, kEighthArc}, {{200, 200}}, {{100, 200}}})},
         {opening({{{100, 100}}, {{200, 100}, -kEighthArc}, {{200, 200}}, {{100, 200}}})}},
        {{groove({100, 100}, {200, 200}, kQuarterArc)}, {groove({100, 100}, {200, 200}, -kQuarterArc)}},
        {{groove({100, 100}, {200, 100}, 0, kQuarterArc)}, {groove({100, 100}, {200, 100}, 0, -kQuarterArc)}},
        {{profiled(kQuarterArc)}, {profiled(-kQuarterArc)}},
        // To the workshop these are two different jobs
        {{groove({0, 100}, {600, 100})}, {opening({{{0, 94}}, {{600, 94}}, {{600, 100}}, {{0, 100}}}, 8)}},
    };
    for (const auto& [one, other] : different)
        EXPECT_NE(pieceOf(build(one)), pieceOf(build(other))) << "case " << &one - &different[0].first;
}

// 300 high, with a quarter of a bend and a hole behind it
TEST_F(Workpieces, KnowWhereABentBoardIsDrilled) {
    const auto bent = [](std::vector<OutlineShape::Vertex> line, double height) {
        CurveBoard board;
        board.baseLine = {OutlineShape{line}};
        // The four points are derived from the line, so the line must be set first.
        CurveBoard::GetFixCords(*board.baseLine, board.p0, board.p1, board.p2, board.p3);
        board.SetDimension(0, 300, 18);
        KivPrimitive hole;
        hole.kind = KivPrimitive::Cylinder;
        hole.radius = hole.height = 60;
        // The hole sits on the straight leg, which runs along y at x = 200; only its height
        // differs between the boards.
        hole.p0 = {200, 300, height};
        hole.p1 = hole.p0 + AcGeVector3d::kYAxis;
        hole.p2 = hole.p0 + AcGeVector3d::kZAxis;
        hole.p3 = hole.p0 + AcGeVector3d::kXAxis;
        board.AppendPrimitive(hole);
        EXPECT_TRUE(board.Rebuild());
        return board.id;
    };
    const auto piece = [](AcDbObjectId id) { return workpieceOf(*openAs<CurveBoard>(id)); };
    const std::vector<OutlineShape::Vertex> line{
        {{0, 0}}, {{100, 0}, kQuarterArc}, {{200, 100}}, {{200, 500}}};
    const AcDbObjectId low = bent(line, 100);
    const AcGeVector3d aslant = AcGeVector3d{1, 2, 3}.normal();
    EXPECT_EQ(piece(cloneBoard(low, AcGeMatrix3d::rotation(1, aslant, {500, 0, 70}))), piece(low));
    // The same line walked from its other end: the points are reversed and the bulge changes its
    // sign.
    EXPECT_EQ(piece(bent({{{200, 500}}, {{200, 100}, -kQuarterArc}, {{100, 0}}, {{0, 0}}}, 100)), piece(low));
    const AcDbObjectId mirrored = cloneBoard(low, AcGeMatrix3d::mirroring({900, 0, 0}, aslant));
    EXPECT_NE(piece(mirrored), piece(low));
    EXPECT_TRUE(openAs<CurveBoard>(mirrored)->Rebuild());
    // In a board 300 high, a hole at 100 has its mirror image at 300 - 100 = 200. At 150, half way
    // up, both hands are the same, which the last check relies on.
    EXPECT_EQ(piece(mirrored), piece(bent(line, 200)));
    EXPECT_EQ(piece(cloneBoard(bent(line, 150), AcGeMatrix3d::mirroring({}, aslant))),
              piece(bent(line, 150)));
}

} // namespace
