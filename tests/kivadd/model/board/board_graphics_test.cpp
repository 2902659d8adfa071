#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/input.h"
#include "platform/editor/output.h"

#include <gmock/gmock.h>

#include <deque>

namespace {

struct BoardGraphics : testing::Test {
    Board board;

    BoardGraphics() { board.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100}); }
    void SetUp() override { clearTemporaryVectors(); }

    // How far the strokes of one colour reach.
    AcDbExtents reach(int colour) {
        AcDbExtents extents;
        for (const TemporaryVector& stroke : temporaryVectors()) {
            if (stroke.colour == colour) {
                extents.addPoint(stroke.from);
                extents.addPoint(stroke.to);
            }
        }
        return extents;
    }
};

// Answers with keys, then with a click.
struct Keys : InputSource {
    std::deque<int> keys;
    QString printed;

    explicit Keys(std::deque<int> keys) : keys(std::move(keys)) { setInputSource(this); }
    ~Keys() override { setInputSource(nullptr); }
    InputAnswer ask(const InputRequest&) override {
        InputAnswer answer;
        answer.kind = keys.empty() ? InputAnswer::Point : InputAnswer::Key;
        answer.hasPoint = keys.empty();
        if (!keys.empty()) {
            answer.key = keys.front();
            keys.pop_front();
        }
        return answer;
    }
    void print(const QString& text) override { printed += text; }
    bool isScript() const override { return true; }
};

} // namespace

TEST_F(BoardGraphics, AxesEndBehindTheBoard) {
    board.GrDraw_Cords(true, true, true);
    EXPECT_EQ(reach(3).maxPoint, AcGePoint3d(800, 600, 400));
    EXPECT_EQ(reach(2).maxPoint, AcGePoint3d(1000, 900, 600));
    board.GrdrawSixFaceCords(2, 1, 5);
    EXPECT_EQ(reach(1).maxPoint, AcGePoint3d(600, 600, 218));
}

TEST_F(BoardGraphics, ArrowStandsOnAFace) {
    board.GrdrawFaceOrEdge(3, {}, {}, 3); // the arrow is 300 high up to its head
    EXPECT_EQ(reach(3).minPoint, AcGePoint3d(0, 400, -41));
    EXPECT_EQ(reach(3).maxPoint, AcGePoint3d(600, 900, 59));
    board.GrdrawFaceOrEdge(0, {0, 0, 0}, {300, 0, 0}, 1);
    EXPECT_EQ(reach(1).minPoint, AcGePoint3d(0, -500, -41));
}

TEST_F(BoardGraphics, ArrowAlongAnEdge) {
    board.GrDraw_Face(1, true, 2);
    const auto strokes = temporaryVectors();
    ASSERT_EQ(strokes.size(), 6u);
    EXPECT_EQ(strokes[0].from, AcGePoint3d(600, 0, 15));
    EXPECT_EQ(strokes[0].to, AcGePoint3d(0, 0, 15));
    EXPECT_EQ(strokes[1].to, AcGePoint3d(200, 0, 75));
    EXPECT_EQ(strokes[3].from, AcGePoint3d(600, 200, 15));
    clearTemporaryVectors();
    board.GrDraw_Face(5, false, 2);
    EXPECT_TRUE(temporaryVectors().empty());
}

TEST_F(BoardGraphics, EveryFigureCanBeTakenAway) {
    for (bool show : {true, false}) {
        for (int i = 1; i <= 6; i++) {
            board.GrDraw_Face(i, i % 2, show ? 2 : 0);
            board.GrdrawFaceOrEdge(i, {}, {}, show ? 3 : 0);
            board.GrdrawSixFaceCords(i, show ? 3 : 0, show ? 2 : 0);
        }
        board.GrDraw_Cords(false, true, show);
        board.GrDraw_Contour(show);
        EXPECT_EQ(temporaryVectors().empty(), !show);
    }
}

TEST_F(BoardGraphics, SpaceBarChangesTheChoice) {
    constexpr int kSpace = 32, kEnter = 13;
    struct Case {
        std::deque<int> keys;
        bool dir, top;
    };
    for (const Case& c : {Case{{kEnter, kSpace}, false, true}, Case{{kSpace, 'x', kEnter}, true, false},
                          Case{{kSpace, kSpace, kEnter}, false, true}, Case{{}, false, true}}) {
        bool dir = true, top = false;
        Keys forEdge(c.keys);
        kiv_SelectNormalBdEdgeFixDir(&board, 1, dir);
        EXPECT_EQ(dir, c.dir);
        EXPECT_EQ(forEdge.printed, "\n空格鍵選擇定位方向，回車確定");
        Keys forFace(c.keys);
        kiv_SelectBdPosFace("\n面?", &board, top);
        EXPECT_EQ(top, c.top);
    }
}
