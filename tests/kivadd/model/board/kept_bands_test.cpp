// Bands and their materials stay on their edges when a board gets another outline, and when another board
// takes them over.

#include "kivadd/model/board/general_board.h"

#include "kivadd/material/edges/edge_map.h"
#include "kivadd/material/vertex_ranges.h"
#include "platform/drawing/curve_entities.h"
#include "tests/kivadd/model/model_drawing.h"

#include <random>
#include <set>

namespace {

using Shape = std::function<void(Board&)>;

// Only sets fields; nothing is rebuilt. A radius above 0 puts an arc edge after the straight edge
// that leads to its corner: with four of them the straight edges are 0-1, 2-3, 4-5 and 6-7, but
// with {0, 0, 50, 0} only 2-3 is an arc and the top edge becomes 3-4.
Shape rounded(double L, double W, const std::array<double, 4>& radii) {
    return [=](Board& board) {
        board.style = Kiv::Board_Style::FilletRect;
        board.styleData.filletRect.SetValue(radii[0], radii[1], radii[2], radii[3]);
        board.L = L, board.W = W;
    };
}

// The first corner becomes vertex 0, so the order of the points decides how the edges are
// numbered.
Shape drawn(const std::vector<AcGePoint2d>& corners) {
    return [=](Board& board) { board.takeOutline({polygonThrough(corners, true)}); };
}

// Its edges are 0-1 at the bottom, 1-2 on the right, 2-3 on top and 3-0 on the left; the expected
// strings count on this.
void square(Board& board) {
    board.style = Kiv::Board_Style::Rectangle;
    board.L = 600, board.W = 400;
}

// The two numbers of a band are the vertices where it starts and ends, so it may cover several
// edges: on a square, 1-3 covers the right and the top one, 2-1 all but the right one, and 0-0
// goes all round.
struct KeptBands : ModelDrawing {
    // Each as "from-to name", as a band and as a material.
    static void band(Board& board, const QString& bands) {
        board.sealEdge.segments.clear();
        board.edgeMats.clear();
        for (const QString& text : bands.split(' ', Qt::SkipEmptyParts)) {
            const QStringList parts = text.split('-');
            tagOneSegEdgeData& band = board.sealEdge.segments.emplace_back();
            tagEdgeMat& material = board.edgeMats.emplace_back();
            band.from = material.from = parts[0].toInt();
            band.to = material.to = parts[1].toInt();
            band.kind = kSealStrip;
            // The last number serves as the strip's width here and as the material's name below,
            // so one string describes both lists.
            band.styles.style6.width = parts[2].toDouble();
            material.name = parts[2];
        }
    }

    // Written in the order of the list, so an expected string fixes the order of the bands too.
    static std::string bandsOf(const Board& board) {
        QStringList bands;
        for (const tagOneSegEdgeData& band : board.sealEdge.segments)
            bands << QString("%1-%2-%3").arg(band.from).arg(band.to).arg(band.styles.style6.width);
        return bands.join(' ').toStdString();
    }

    static std::string materialsOf(const Board& board) {
        QStringList materials;
        for (const tagEdgeMat& strip : board.edgeMats)
            materials << QString("%1-%2-%3").arg(strip.from).arg(strip.to).arg(strip.name);
        return materials.join(' ').toStdString();
    }
};

// In each case a board gets bands on one shape, changes to another and has to keep them. An edge
// that disappears takes its band with it only if the band is nowhere else: from round to square,
// 3-4-2 sat on the arc alone and is lost, while in 2-3-1 3-4-1 the same band is still on the right
// edge and nothing is reported.
TEST_F(KeptBands, StayOnTheirEdges) {
    const Shape round = rounded(600, 400, {50, 50, 50, 50}), oneCorner = rounded(600, 400, {0, 0, 50, 0});
    // The notch puts the edges 2-3 and 3-4 between the right edge and the top one, which becomes
    // 4-5. If all edges of the square had bands, 2-3 takes that of the top edge, since both look
    // up, and 3-4 that of the right one.
    const Shape notched = drawn({{0, 0}, {600, 0}, {600, 300}, {500, 300}, {500, 400}, {0, 400}});
    const Shape longerNotched = drawn({{0, 0}, {900, 0}, {900, 300}, {800, 300}, {800, 400}, {0, 400}});
    const Shape slanted = drawn({{500, 400}, {0, 400}, {0, 0}, {600, 0}}); // begins at another corner
    const Shape circle = [](Board& board) { board.style = Kiv::Board_Style::Circle; };
    const struct {
        Shape from, to;
        const char *given, *expected;
        int lost = 0; // told twice: the band and its material
    } cases[] = {
        {square, round, "1-2-1 3-0-2", "2-3-1 6-7-2"},
        {round, square, "2-3-1 6-7-2", "1-2-1 3-0-2"},
        {round, rounded(800, 300, {50, 0, 0, 20}), "2-3-1 4-5-2", "1-2-1 2-3-2"},
        {square, oneCorner, "1-3-1", "1-4-1"}, // it goes on round the corner
        {square, oneCorner, "1-2-1 2-3-2", "1-2-1 3-4-2"},
        {square, round, "0-0-1", "0-0-1"},
        {round, square, "2-3-1 3-4-2", "1-2-1", 1}, // the corner had a band of its own
        {round, square, "2-3-1 3-4-1", "1-2-1"},
        {rounded(600, 400, {0, 50, 50, 0}), rounded(600, 100, {0, 50, 50, 0}), "2-3-1 4-5-2", "3-4-2", 1},
        {rounded(600, 400, {0, 50, 0, 0}), rounded(600, 400, {0, 200, 200, 0}), "2-3-1 3-4-2", "1-3-1 3-4-2"},
        {rounded(600, 400, {0, 0, 180, 0}), rounded(600, 400, {0, 180, 0, 0}), "1-2-1 3-4-2", "2-3-1 3-4-2"},
        {rounded(600, 400, {0, 0, 300, 0}), rounded(600, 400, {0, 300, 0, 0}), "1-2-1 3-4-2", "2-3-1 3-4-2"},
        {square, notched, "0-1-1 1-2-2 2-3-3", "0-1-1 1-2-2 4-5-3"},
        {notched, longerNotched, "2-3-1 3-4-2", "2-3-1 3-4-2"},
        {square, slanted, "1-2-1 2-3-2", "0-1-2 3-0-1"},
        {square, circle, "1-2-1", "0-0-1"},
        {square, circle, "1-2-1 2-3-2", "0-0-1", 1},
        {circle, square, "0-0-1", "0-0-1"},
        {slanted, square, "0-1-2 3-0-1", "1-2-1 2-3-2"},
        // No edge was bare, so none is: a new one has what is on the old one that looks the same way.
        {square, notched, "2-1-1 1-2-2", "1-2-2 2-3-1 3-4-2 4-1-1"},
        {square, oneCorner, "2-1-1 1-2-2", "1-3-2 3-1-1"},
        {notched, square, "5-2-1 2-3-2 3-4-1 4-5-2", "2-3-2 3-2-1"},
        {notched, square, "4-2-1 2-4-2", "0-0-1", 1},
        {notched, square, "5-5-1", "0-0-1"},
    };
    // The cases have no names, so a failure tells the index in the table, counted from 0.
    int number = 0;
    for (const auto& c : cases) {
        Board board;
        c.from(board);
        band(board, c.given);
        // Has to be taken before the shape changes: keepBands compares the former edges with the
        // present ones, and afterwards the board knows only the latter.
        const BoardOutline former = board.bandedOutline();
        c.to(board);
        runInCommand([&] { board.keepBands(former); });
        EXPECT_EQ(bandsOf(board), c.expected) << "case " << number;
        EXPECT_EQ(materialsOf(board), c.expected) << "case " << number;
        // The printed text has to be that of this case alone; if it piled up over the loop, the
        // cases after the first loss would fail.
        EXPECT_EQ(printed.count("已去掉"), 2 * c.lost) << "case " << number << printed.toStdString();
        ++number;
    }
}

TEST_F(KeptBands, GoToTheSameEdgesOfAnotherBoard) {
    Board from, to;
    square(from);
    band(from, "1-2-1");
    rounded(900, 500, {30, 30, 30, 30})(to);
    // Bands and materials are taken by separate calls, and both have to find the new number of the
    // edge: the right one is 1-2 on the square and 2-3 with rounded corners.
    to.takeBands(from);
    to.TakeMaterial(from);
    EXPECT_EQ(bandsOf(to), "2-3-1");
    EXPECT_EQ(materialsOf(to), "2-3-1");
    std::vector<double> lengths;
    ASSERT_TRUE(to.GetEdgeMatLengthArray(lengths));
    // The right edge is 500 long and gives up a radius of 30 at either end: 500 - 30 - 30 = 440.
    EXPECT_NEAR(lengths.at(0), 440, 1e-6);
}

// Bands follow the front instead of the edge numbers. From front 4 to front 1 each edge moves on
// by one, 3 to 0 and 0 to 1, so 2-1-1, which covers 2, 3 and 0, becomes 3-2-1. A receiver with
// front 0 keeps the numbers, but what was only on the front is dropped while another edge is bare:
// of 2-0-1 just 2-3-1 arrives.
TEST_F(KeptBands, GoFromFrontToFront) {
    const Shape notched = drawn({{0, 0}, {500, 0}, {500, 100}, {600, 100}, {600, 400}, {0, 400}});
    const Shape door = rounded(400, 700, {0, 0, 0, 0});
    const struct {
        // Counted from 1, so 1 is edge 0-1 and 4 is edge 3-0; 0 means that no edge is the front.
        int from, to; // the fronts
        const char *given, *expected;
        Shape shape = square;
    } cases[] = {
        {4, 1, "3-0-1", "0-1-1"},             // of a side, for a floor
        {4, 1, "1-2-1", "2-3-1"},             // its back
        {4, 1, "2-1-1", "3-2-1"},             // front and both ends
        {4, 1, "0-0-1", "0-0-1"},             // all round
        {1, 4, "0-1-1 2-3-2", "1-2-2 3-0-1"}, // of a floor, for a side
        {4, 4, "3-0-1", "3-0-1"},
        {4, 1, "3-0-1", "0-1-1", notched},
        {4, 0, "3-0-1", ""}, // of a side, for a back
        {4, 0, "2-0-1", "2-3-1"},
        {4, 0, "0-0-1", "0-0-1"},
        {4, 0, "0-1-1 1-2-1 2-3-1 3-0-1", "0-1-1 1-2-1 2-3-1 3-0-1"},
        {4, 0, "0-3-1 3-0-2", "0-1-1 2-3-1 1-2-1 3-0-1"}, // none was bare
        // Another kind below, where nobody sees it
        {4, 0, "0-1-2 1-0-1", "0-1-2 1-0-1", door},
        {0, 4, "0-1-2 1-0-1", "0-1-2 1-2-1 2-3-2 3-0-1", notched},
        {4, 0, "0-1-2 1-2-1 2-3-3 3-0-1", "0-1-2 1-2-1 2-3-3 3-0-1", door},
        // On both ends, where a door beside a floor, or a drawer's front beside a side, has its long edges
        {1, 0, "0-1-1 1-2-2 2-3-1 3-0-2", "1-2-2 3-0-2 0-1-2 2-3-2", door},
        {4, 0, "0-1-2 1-2-1 2-3-2 3-0-1", "0-1-2 2-3-2 1-2-2 3-0-2"},
        // Front and rear differ, and a back has neither: what another edge has, too
        {4, 0, "2-3-3 0-1-1 1-2-2 3-0-1", "2-3-3 0-1-1 1-2-1 3-0-1"},
        {4, 0, "2-3-3 0-1-1 1-2-1 3-0-2", "2-3-3 0-1-1 1-2-1 3-0-1"},
        {0, 1, "1-2-1 2-3-2", "1-2-1"}, // of a back, for a floor
        {0, 0, "3-0-1", "3-0-1"},
    };
    for (const auto& c : cases) {
        Board from, to;
        (c.from == 0 ? door : square)(from);
        c.shape(to);
        // The fronts have to be set before anything is taken, because they decide which edge goes
        // where.
        from.frontEdge = c.from;
        to.frontEdge = c.to;
        band(from, c.given);
        // There is one allowance for each edge, and only that of edge 3 differs from 0, so its
        // place afterwards shows how the sheet was turned.
        from.boardMats = {tagBoardMat{{}, {0, 0, 0, 7}}};
        to.takeBands(from);
        to.TakeMaterial(from);
        EXPECT_EQ(bandsOf(to), c.expected) << c.from << " to " << c.to << ": " << c.given;
        EXPECT_EQ(materialsOf(to), c.expected) << c.from << " to " << c.to << ": " << c.given;
        const bool isTurned = c.from == 4 && c.to == 1; // the sheet reaches beyond the same edge
        // From 4 to 1 edge 3 becomes edge 0 and the 7 goes with it. From 1 to 4 the turn is the
        // other way: edge 0 becomes edge 3 and brings its 0 along. With the other pairs the 7
        // stays at 3.
        EXPECT_EQ(to.boardMats[0].allowance[isTurned ? 0 : 3], c.from == 1 && c.to == 4 ? 0 : 7);
    }
}

// Tries random pairs of shapes and fronts in which every edge of the giver has a strip. Two things
// must hold each time: no edge of the receiver is bare, and the names reported as lost are just
// those that are gone.
TEST_F(KeptBands, LeaveNoEdgeBareThatWasNot) {
    // The second lacks a piece of 60 x 100 at the lower left and the third one at the upper right.
    // Both have six edges, but the top one is 2-3 in the one and 4-5 in the other.
    const Shape shapes[] = {
        square,
        drawn({{60, 0}, {600, 0}, {600, 400}, {0, 400}, {0, 100}, {60, 100}}),
        drawn({{0, 0}, {600, 0}, {600, 300}, {540, 300}, {540, 400}, {0, 400}}),
    };
    // The fixed seed repeats the same trials at each run, so a failure can be reproduced.
    std::mt19937 random(1);
    const auto any = [&random](int count) { return int(random() % count); };
    for (int trial = 0; trial < 500; ++trial) {
        Board from, to;
        shapes[any(3)](from);
        shapes[any(3)](to);
        // Gives -1 to 4: the four edges, no front, and a value below that.
        from.frontEdge = any(6) - 1;
        to.frontEdge = any(6) - 1;
        const int edges = from.bandedOutline().edges();
        QStringList given;
        // Each edge gets a strip of its own, named 1, 2 or 3, so neighbours may share a name. The
        // shuffle below makes sure that the order in the list says nothing about the place on the
        // board.
        for (int edge = 0; edge < edges; ++edge)
            given << QString("%1-%2-%3").arg(edge).arg((edge + 1) % edges).arg(1 + any(3));
        std::ranges::shuffle(given, random);
        band(from, given.join(' '));

        // Calls takeOver directly and with materials only; it changes the makeup in place and
        // returns a text for each loss, whose last word is the name.
        BoardMakeup taken{.edgeMats = from.edgeMats};
        // Sets, because several edges may have strips of one name, and then it counts once.
        std::set<QString> told, lost;
        for (const QString& text : takeOver(taken, from.bandedOutline(), to.bandedOutline()))
            told.insert(text.section(' ', -1));
        for (const tagEdgeMat& strip : from.edgeMats) {
            if (std::ranges::find(taken.edgeMats, strip) == taken.edgeMats.end())
                lost.insert(strip.name);
        }
        EXPECT_EQ(told, lost) << given.join(' ').toStdString();
        for (int edge = 0; edge < to.bandedOutline().edges(); ++edge) {
            const auto isOnIt = [edge](const tagEdgeMat& strip) { return coversEdge(strip, edge); };
            EXPECT_TRUE(std::ranges::any_of(taken.edgeMats, isOnIt)) << given.join(' ').toStdString();
        }
    }
}

// Nobody has told where a board that was drawn by itself has its front.
TEST_F(KeptBands, GoWhereTheOtherFrontLooks) {
    const AcGeVector3d x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
    // Sets the outline first and then the place; the thickness runs along the cross product of
    // length and width.
    const auto put = [](Board& board, const AcGeVector3d& length, const AcGeVector3d& width) {
        square(board);
        board.setFrame(BoardFrame::at({}, length, width, length.crossProduct(width), 600, 400, 18));
    };
    Board side;
    put(side, y, z);
    // Edge 3-0 lies where the length begins and looks against it, so the front of this side looks
    // towards -y. On the shelf edge 0-1 looks that way. With the length along -y it is 1-2, at the
    // far end, and on the back no edge does.
    side.frontEdge = 4;
    const struct {
        AcGeVector3d length, width;
        const char *front, *allRound;
    } cases[] = {
        {x, y, "0-1-1", "0-0-1"},  // a shelf
        {-y, x, "1-2-1", "0-0-1"}, // one that is drawn from the back
        {x, z, "", "0-0-1"},       // a back
    };
    for (const auto& c : cases) {
        Board other;
        put(other, c.length, c.width);
        other.frontEdge = Board::kUnknownFront;
        band(side, "3-0-1");
        other.TakeMaterial(side);
        EXPECT_EQ(materialsOf(other), c.front);
        band(side, "0-0-1");
        // Taking again replaces what came the first time, so the former strip doesn't show up in
        // the result.
        other.TakeMaterial(side);
        EXPECT_EQ(materialsOf(other), c.allRound);
    }
}

// Its band goes round; only the sides have it, and the material is ordered for them.
TEST_F(KeptBands, AreOnBothPartsOfANotchedSide) {
    Board board;
    square(board);
    band(board, "1-2-1 3-0-1");
    const BoardOutline before = board.bandedOutline();
    board.style = Kiv::Board_Style::PillarSide;
    board.styleData.pillarSide.SetValue(100, 80, 200, 20);
    // Kept for the way back, for which this is the former outline.
    const BoardOutline notched = board.bandedOutline();
    runInCommand([&] { board.keepBands(before); });
    EXPECT_EQ(bandsOf(board), "0-0-1");
    std::vector<double> lengths;
    ASSERT_TRUE(board.GetEdgeMatLengthArray(lengths));
    // The whole side still needs 400 and the notched one a piece on either part, 100 and 80. Their
    // order doesn't matter.
    EXPECT_THAT(lengths, testing::UnorderedElementsAre(400, 100, 80));
    // Back to a rectangle: the one band that went all round has to shrink to the two sides again,
    // and nothing may be reported as lost.
    square(board);
    runInCommand([&] { board.keepBands(notched); });
    EXPECT_EQ(materialsOf(board), "1-2-1 3-0-1");
    EXPECT_FALSE(printed.contains("已去掉"));
}

} // namespace
