#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "platform/drawing/curve_entities.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

#include <deque>
#include <set>

namespace {

struct Box : Board {
    Box(double L, double W, double H, const AcGePoint3d& p0, const AcGeVector3d& a, const AcGeVector3d& b,
        const AcGeVector3d& c) {
        SetValue(L, W, H, p0, p0 + a * 100, p0 + b * 100, p0 + c * 100);
    }
    Box(double L, double W, double H, const AcGePoint3d& p0 = {}) : Box(L, W, H, p0, kX, kY, kZ) {}
};

std::multiset<std::array<long, 3>> corners(const AcGePoint3d& p0, const AcGeVector3d& a,
                                           const AcGeVector3d& b, const AcGeVector3d& c, double L, double W,
                                           double H) {
    std::multiset<std::array<long, 3>> all;
    for (double l : {0.0, L}) {
        for (double w : {0.0, W}) {
            for (double h : {0.0, H}) {
                AcGePoint3d p = p0 + a.normal() * l + b.normal() * w + c.normal() * h;
                all.insert({std::lround(p.x), std::lround(p.y), std::lround(p.z)});
            }
        }
    }
    return all;
}

// Every way in which the same box of 600 x 400 x 18 can be described by axes along the given directions.
std::deque<Box> allFrames(const AcGeVector3d& x, const AcGeVector3d& y, const AcGeVector3d& z) {
    std::deque<Box> frames;
    for (int flips = 0; flips < 8; flips++) {
        AcGePoint3d p0{50, 60, 70};
        AcGeVector3d a = x, b = y, c = z;
        if (flips & 1)
            p0 += a * 600, a = -a;
        if (flips & 2)
            p0 += b * 400, b = -b;
        if (flips & 4)
            p0 += c * 18, c = -c;
        frames.emplace_back(600, 400, 18, p0, a, b, c);
        frames.emplace_back(400, 600, 18, p0, b, a, c);
    }
    return frames;
}

} // namespace

// The frame that comes back is the same box, not mirrored, with its axes as wanted.
TEST(BoardPairs, FramesAreTurnedAlike) {
    const AcGeVector3d slanted = AcGeVector3d{1, 2, 0}.normal();
    struct Case {
        AcGeVector3d x, y, z;
        bool fits; // one of the axes is along the wanted length
    };
    for (const Case& c : {Case{kX, kY, kZ, true}, Case{slanted, kZ.crossProduct(slanted), kZ, false}}) {
        for (const Box& board : allFrames(c.x, c.y, c.z)) {
            AcGePoint3d p0, p1, p2, p3;
            double L, W, H;
            ASSERT_TRUE(kiv_ProcessUpOrDown(kZ, kX, board, p0, p1, p2, p3, L, W, H));
            const AcGeVector3d a = p1 - p0, b = p2 - p0, t = p3 - p0;
            EXPECT_EQ(corners(p0, a, b, t, L, W, H),
                      corners(board.p0, board.p1 - board.p0, board.p2 - board.p0, board.p3 - board.p0,
                              board.L, board.W, board.H));
            EXPECT_TRUE(t.isCodirectionalTo(kZ));
            EXPECT_EQ(a.isCodirectionalTo(kX), c.fits);
            const bool wasRightHanded =
                (board.p1 - board.p0).crossProduct(board.p2 - board.p0).dotProduct(board.p3 - board.p0) > 0;
            const bool facing = (board.p3 - board.p0).isCodirectionalTo(kZ);
            EXPECT_EQ(a.crossProduct(b).dotProduct(t) > 0, wasRightHanded || (!c.fits && !facing));
        }
    }
}

TEST(BoardPairs, SideBoardsFaceEachOther) {
    AcGePoint3d p0, p1, p2, p3, q0, q1, q2, q3;
    double L1, W1, H1, L2, W2, H2;
    auto process = [&](const Board& left, const Board& right) {
        return kiv_ProcessLeftRight(left, right, p0, p1, p2, p3, q0, q1, q2, q3, L1, W1, H1, L2, W2, H2);
    };
    // Both upright, their length upwards, their thickness towards the left.
    const Box left(700, 500, 18, {18, 0, 0}, kZ, kY, -kX), right(700, 500, 20, {820, 0, 0}, kZ, kY, -kX);
    ASSERT_TRUE(process(left, right));
    EXPECT_EQ(p0.x, 0);
    EXPECT_EQ(q0.x, 800);
    EXPECT_TRUE((p3 - p0).isCodirectionalTo(kX) && (q3 - q0).isCodirectionalTo(kX));
    EXPECT_TRUE((p2 - p0).isCodirectionalTo(kZ) && (q2 - q0).isCodirectionalTo(kZ));
    EXPECT_THAT((std::array{L1, W1, H1, L2, W2, H2}), testing::ElementsAre(500, 700, 18, 500, 700, 20));

    p0 = {7, 7, 7};
    EXPECT_FALSE(process(left, Box(700, 500, 18)));
    EXPECT_EQ(p0, AcGePoint3d(7, 7, 7));
}

TEST(BoardPairs, UpperBoardComesFirst) {
    AcGePoint3d p0, p1, p2, p3, q0, q1, q2, q3;
    double L1, W1, H1, L2, W2, H2;
    const Box upper(600, 400, 18, {0, 0, 700}), lower(600, 400, 18);
    auto process = [&](const Board& first, const Board& second) {
        return kiv_ProcessUpDown(kZ, kX, first, second, p0, p1, p2, p3, q0, q1, q2, q3, L1, W1, H1, L2, W2,
                                 H2);
    };
    EXPECT_TRUE(process(upper, lower));
    EXPECT_EQ(p0.z, 700);
    EXPECT_FALSE(process(lower, upper));
}

TEST(BoardPairs, OnlyBoardsThatCutIntoEachOtherInterfere) {
    const Box bottom(600, 400, 18);
    EXPECT_FALSE(kiv_TwoBoards_interfere(bottom, Box(600, 400, 18, {0, 0, 18}), false));
    EXPECT_FALSE(kiv_TwoBoards_interfere(bottom, Box(600, 400, 18, {0, 0, 17.95}), false));
    EXPECT_TRUE(kiv_TwoBoards_interfere(bottom, Box(600, 400, 18, {100, 100, 10}), false));
}

TEST(BoardPairs, StandingBoardTellsItsFoot) {
    const Box bottom(600, 400, 18);
    struct Case {
        const char* what;
        Box board;
        int face; // 0: doesn't stand there
    };
    const Case cases[] = {
        {"on its origin end", Box(700, 400, 18, {18, 0, 18}, kZ, kY, -kX), 4},
        {"upside down", Box(700, 400, 18, {18, 0, 718}, -kZ, kY, kX), 2},
        {"on side 1", Box(400, 700, 18, {18, 0, 18}, kY, kZ, kX), 1},
        {"on side 3", Box(400, 700, 18, {18, 0, 718}, kY, -kZ, -kX), 3},
        {"hanging below", Box(700, 400, 18, {18, 0, -700}, kZ, kY, -kX), 2},
        {"with a gap of 2", Box(700, 400, 18, {18, 0, 20}, kZ, kY, -kX), 4},
        {"with a gap of 3", Box(700, 400, 18, {18, 0, 21}, kZ, kY, -kX), 0},
        {"beside it", Box(700, 400, 18, {700, 0, 18}, kZ, kY, -kX), 0},
        {"through it", Box(700, 400, 18, {18, 0, -100}, kZ, kY, -kX), 0},
        {"lying on it", Box(600, 400, 18, {0, 0, 18}), 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        int face = 0;
        EXPECT_EQ(kiv_GetBoardFixFace(bottom, c.board, face), c.face != 0);
        if (c.face != 0) {
            EXPECT_EQ(face, c.face);
        }
    }
}

TEST(BoardPairs, WhichBoardStandsAgainstTheOther) {
    Box bottom(600, 400, 18), side(700, 400, 18, {18, 0, 18}, kZ, kY, -kX);
    Box against(700, 300, 18, {600, 50, 0}, kX, kY, kZ); // end to end with the bottom
    int face = 0;
    bool found = false, edgeCase = false;
    Board* abutting = nullptr;
    AcDbObjectIdArray ids;
    auto ask = [&](Board& first, Board& second) {
        kiv_AdjustAndGetTwoBdsPos({}, {}, first, second, face, found, ids, abutting, edgeCase);
        return found;
    };
    EXPECT_TRUE(ask(bottom, side));
    EXPECT_EQ(abutting, &side);
    EXPECT_FALSE(edgeCase);
    EXPECT_TRUE(ask(side, bottom));
    EXPECT_EQ(abutting, &side);
    EXPECT_EQ(ids.size(), 2u);
    EXPECT_TRUE(ask(against, bottom));
    EXPECT_EQ(abutting, &against);
    EXPECT_TRUE(edgeCase);
    EXPECT_EQ(face, 4);
    Box apart(100, 100, 18, {0, 0, 5000});
    EXPECT_FALSE(ask(bottom, apart));
    EXPECT_TRUE(ids.empty());
}
