// Boards changed by dialogs and by dragging, and what is copied from one to another. The boards stand
// turned, so that nothing can rest on the axes of the world.

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "platform/editor/output.h"
#include "tests/kivadd/shell/drawing.h"

#include <numbers>

namespace {

const AcGePoint3d kOrigin{1000, 500, 100};
// Length along Y, width along Z and thickness along X form a right-handed frame. A board of 600 x
// 400 x 18 thus fills the box from (1000, 500, 100) to (1018, 1100, 500).
const AcGeVector3d kLength{0, 1, 0}, kWidth{0, 0, 1}, kThickness{1, 0, 0};

class BoardEditing : public Drawing {
protected:
    // Resets position and sizes but not the style, so tests that change the style have to set it
    // themselves. The points lie 100 apart, which differs from all the sizes and so shows that
    // they only give directions.
    static void place(Board& board, const AcGePoint3d& origin = kOrigin) {
        board.SetValue(600, 400, 18, origin, origin + kLength * 100, origin + kWidth * 100,
                       origin + kThickness * 100);
    }
    BoardEditing() {
        place(board);
        // An ASSERT cannot be used in a constructor, so a failure is only noted here.
        EXPECT_TRUE(board.Rebuild());
    }

    // How far the sides have moved on their axes: of the origin and of the far corner of the box that is
    // seen.
    void expectSides(const AcGePoint3d& near, const AcGePoint3d& far, const std::string& what) const {
        AcDbExtents box;
        ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(board.id)->getGeomExtents(box));
        // Turns distances along length, width and thickness into a point of the world: {700, 400,
        // 18} becomes (1018, 1200, 500). All three axes point in positive directions, so the near
        // corner is also the minimum of the box.
        const auto place = [](const AcGePoint3d& onAxes) {
            return kOrigin + kLength * onAxes.x + kWidth * onAxes.y + kThickness * onAxes.z;
        };
        const AcGeTol tolerance{1e-6, 1e-6};
        const AcGePoint3d low = place(near), high = place(far);
        EXPECT_TRUE(box.minPoint.isEqualTo(low, tolerance) && box.maxPoint.isEqualTo(high, tolerance))
            << what << ": " << box.minPoint.x << ',' << box.minPoint.y << ',' << box.minPoint.z << " to "
            << box.maxPoint.x << ',' << box.maxPoint.y << ',' << box.maxPoint.z;
    }

    GeneralBoard board;
};

TEST_F(BoardEditing, ANewSizeLeavesTheChosenSideInPlace) {
    // The near corner shows which side was held. With the second edge held, a length of 700 puts
    // the origin at -100 and leaves the end at 600. A width of 300 about the middle takes 50 from
    // either side. A thickness of 25 with the front held grows 7 downwards.
    const struct {
        void (Board::*modify)();
        const char* answer;
        AcGePoint3d near, far;
    } cases[] = {
        {&Board::ModifyL, "1011=700 OK", {0, 0, 0}, {700, 400, 18}},
        {&Board::ModifyL, "1011=700 1151=第2邊 OK", {-100, 0, 0}, {600, 400, 18}},
        {&Board::ModifyW, "1003=300 1151=第3邊 OK", {0, 100, 0}, {600, 400, 18}},
        {&Board::ModifyW, "1003=300 1151=中間 OK", {0, 50, 0}, {600, 350, 18}},
        {&Board::ModifyH, "1004=25 1151=正面 OK", {0, 0, -7}, {600, 400, 18}},
        {&Board::ModifyH, "1004=25 Cancel", {0, 0, 0}, {600, 400, 18}},
        {&Board::ModifyH, "1004=0 OK", {0, 0, 0}, {600, 400, 18}}, // refused: the dialog stays open
    };
    for (const auto& c : cases) {
        // Starts each case from the same board, since the one before has changed the entity.
        place(board);
        ASSERT_TRUE(board.Rebuild());
        withAnswers(QString("[244] ") + c.answer, [&] { (board.*c.modify)(); });
        expectSides(c.near, c.far, c.answer);
    }
}

TEST_F(BoardEditing, ARoundOneGrowsAboutItsMiddle) {
    // A circle is as wide as it is long, so one new length alters both directions. About the
    // middle, 700 adds 50 on all four sides. With the second edge held, the length grows back to
    // -100, while the width grows from its origin side up to 700.
    const struct {
        const char* answer;
        AcGePoint3d near, far;
    } cases[] = {{"1011=700 1151=中間 OK", {-50, -50, 0}, {650, 650, 18}},
                 {"1011=700 1151=第2邊 OK", {-100, 0, 0}, {600, 700, 18}}};
    for (const auto& [answer, near, far] : cases) {
        place(board);
        // The fixture's 400 would not fit a circle with a length of 600.
        board.W = 600;
        board.style = Kiv::Board_Style::Circle;
        ASSERT_TRUE(board.Rebuild());
        withAnswers(QString("[244] ") + answer, [&] { board.ModifyL(); });
        expectSides(near, far, answer);
    }
}

TEST_F(BoardEditing, FacesAreDraggedToTheirPlace) {
    const auto thickness = [](Board& board) { board.ScaleAlongThickDir(); };
    const auto both = [](Board& board) { board.ScaleAlongBoardFace(3); };
    // Scaling moves the side to which the point belongs: 30 lifts the top face, while -5 lowers
    // the bottom and leaves the top at 18. A point on the bottom itself leaves a thickness of 1
    // and not 0. Directions 1 and 2 ignore the other coordinate, 3 takes both, and 4 asks for
    // nothing and changes nothing. Dragging shifts the board and keeps its size.
    const struct {
        void (*drag)(Board&);
        const char* to; // in a coordinate system on the board
        AcGePoint3d near, far;
    } cases[] = {
        {thickness, "30,0", {0, 0, 0}, {600, 400, 30}},
        {thickness, "-5,0", {0, 0, -5}, {600, 400, 18}},
        {thickness, "0,0", {0, 0, 0}, {600, 400, 1}},
        {thickness, "<esc>", {0, 0, 0}, {600, 400, 18}},
        {[](Board& board) { board.ScaleAlongBoardFace(1); }, "500,77", {0, 0, 0}, {500, 400, 18}},
        {[](Board& board) { board.ScaleAlongBoardFace(2); }, "77,-50", {0, -50, 0}, {600, 400, 18}},
        {both, "650,-50", {0, -50, 0}, {650, 400, 18}},
        {[](Board& board) { board.ScaleAlongBoardFace(4); }, "", {0, 0, 0}, {600, 400, 18}},
        {[](Board& board) { board.DragAlongBoardFace(1); }, "50,60", {50, 0, 0}, {650, 400, 18}},
        {[](Board& board) { board.DragAlongBoardFace(2); }, "50,60", {0, 60, 0}, {600, 460, 18}},
        {[](Board& board) { board.DragAlongBoardFace(3); }, "50,60", {50, 60, 0}, {650, 460, 18}},
    };
    for (const auto& c : cases) {
        place(board);
        ASSERT_TRUE(board.Rebuild());
        withAnswers(c.to, [&] { c.drag(board); });
        expectSides(c.near, c.far, c.to);
    }
}

TEST_F(BoardEditing, AShapeWithASizeOfItsOwnStaysWhereItIs) {
    // The fourth point, (300, 300), makes a notch in the long side, so the outline is no plain
    // rectangle, while its extents are still 600 by 400.
    run("PLINE\n0,0\n600,0\n600,400\n300,300\n0,400\nC\n");
    withAnswers("[163] 1063=自定義外形 OK\n$-1", [this] { board.ModifyBoardStyle(); });
    ASSERT_EQ(board.style, Kiv::Board_Style::Random);
    // The size comes from the curve. Neither the dialog nor dragging may stretch the board or move
    // its origin, even when another side is to be held.
    withAnswers("[244] 1011=700 1151=第2邊 OK", [this] { board.ModifyL(); });
    expectSides({0, 0, 0}, {600, 400, 18}, "dialog");
    withAnswers("-50,-50", [this] { board.ScaleAlongBoardFace(3); });
    expectSides({0, 0, 0}, {600, 400, 18}, "dragged");

    // A single call takes all three answers, because the dialog comes back after each refusal.
    withAnswers("[180] 1136=0 OK\n[180] 1136=999999999 OK\n[180] 1136=6 OK",
                [this] { board.ModifyArcNum(); }); // the first two are refused
    // Read from the drawing, so that the number is known to be stored and not just held by the
    // object.
    GeneralBoard stored;
    ASSERT_TRUE(stored.FromObjectId(board.id));
    EXPECT_EQ(stored.styleData.random.ArcNum, 6);
}

TEST_F(BoardEditing, AStyleWithoutItsCurveIsNotTaken) {
    run("LINE\n0,0\n600,0\n<enter>\nPLINE\n0,0\n600,0\n<enter>\n");
    // The line is the last entity but one and the open polyline is the last. After a curve of the
    // wrong kind the question is asked again and has to be cancelled. One without an area ends it
    // at once.
    for (const char* curve : {"<esc>", "$-2\n<esc>", "$-1"}) { // none, of the wrong kind, without an area
        GeneralBoard edited;
        ASSERT_TRUE(edited.FromObjectId(board.id));
        // The length is changed in the same session, after the style has failed. This shows that
        // the editor goes on and that the rest of the board can still be edited.
        withAnswers(QString("<enter>\n[179] 1054=板樣式 1056\n[163] 1063=自定義外形 OK\n") + curve +
                        "\n[179] 1054=長(L) 1056\n[244] 1011=700 OK\n[179] OK",
                    [&] { edited.Attribute(); });
        EXPECT_EQ(edited.style, Kiv::Board_Style::Rectangle) << curve;
        expectSides({0, 0, 0}, {700, 400, 18}, curve);
        // The board, the line and the polyline: a failed style must neither use up the curve nor
        // leave anything new behind.
        EXPECT_EQ(AcDbDatabase::working().entities().size(), 3) << curve;
    }
}

TEST_F(BoardEditing, TheEditorShowsTheBoardAsItIs) {
    // The length runs along Y, so the highest Y of the temporary lines follows it. The result also
    // includes whatever is drawn beyond the board's end.
    const auto shownUpTo = [] {
        double up = 0;
        for (const TemporaryVector& line : temporaryVectors())
            up = std::max({up, line.from.y, line.to.y});
        return up - kOrigin.y;
    };
    double before = 0, after = 0;
    withAnswers("<enter>\n[179] 1054=長(L) 1056\n[244] 1011=900 OK", [&] {
        clearTemporaryVectors();
        board.GrDraw_ForEditing(true);
        before = shownUpTo();
        board.Attribute();
        after = shownUpTo();
    });
    // That surplus is the same before and after, so the difference is the change of length alone:
    // 900 - 600. The second edit makes it 300 - 600, again measured from the first picture.
    EXPECT_NEAR(after, before + 300, 1e-6);
    withAnswers("<enter>\n[179] 1054=長(L) 1056\n[244] 1011=300 OK", [&] {
        board.Attribute();
        after = shownUpTo();
    });
    EXPECT_NEAR(after, before - 300, 1e-6);
}

TEST_F(BoardEditing, TheGrainMarkIsDraggedToItsSizeAndPlace) {
    board.SetTMarkState(true);
    board.tmark = {300, 200, 0, 200, true};
    const auto drag = [this](const char* answers) {
        withAnswers(answers, [this] { board.ModifyTextureMark(); });
        const tagTextureMark& mark = board.tmark;
        return std::vector{mark.x, mark.y, mark.size, mark.angle};
    };
    // The first point alone changes nothing. When the second is cancelled, the mark keeps its size
    // and direction too.
    EXPECT_EQ(drag("300,300\n<esc>"), (std::vector{300.0, 200.0, 200.0, 0.0}));
    // The first point is half the size away from the middle: from (300, 200) to (250, 200) is 50,
    // which gives a size of 100 and the direction pi. The second point is the new middle.
    EXPECT_EQ(drag("250,200\n100,50"), (std::vector{100.0, 50.0, 100.0, std::numbers::pi}));
    GeneralBoard stored;
    ASSERT_TRUE(stored.FromObjectId(board.id));
    EXPECT_EQ(stored.tmark.size, 100);
}

// What one board gives to another that lies elsewhere and has another size.
class BoardCopying : public BoardEditing {
protected:
    BoardCopying() {
        place(other, kOrigin + kThickness * 500);
        // Width and thickness now differ from those of the source, while the length is the same,
        // so a test can see which of them were copied.
        other.SetDimension(600, 300, 25);
        EXPECT_TRUE(other.Rebuild());
    }

    // Both boards are stored first, because the copy is made between entities. The result is read
    // from the drawing, and the returned reference holds only until the next call, which replaces
    // the object.
    const GeneralBoard& copied(const QString& row) {
        EXPECT_TRUE(board.Rebuild() && other.Rebuild());
        withAnswers("all\n", [&] {
            AcDbObjectIdArray targets;
            board.AttribCopy(targets, {row + "\t"});
        });
        result = std::make_unique<GeneralBoard>();
        EXPECT_TRUE(result->FromObjectId(other.id));
        return *result;
    }

    GeneralBoard other;
    std::unique_ptr<GeneralBoard> result;
};

TEST_F(BoardCopying, TakesTheChosenPropertyOnly) {
    const GeneralBoard& wider = copied("寬(W)");
    // Only the width has come over. The target's own thickness of 25 is still there, not the 18 of
    // the source.
    EXPECT_EQ(std::tuple(wider.L, wider.W, wider.H), std::tuple(600, 400, 25));

    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealStrip;
    board.SetPartNo("A-1", false);
    // The source has a seal by now, but the chosen row is the part number, so the seal must stay
    // behind.
    EXPECT_TRUE(copied("零件代號").sealEdge.segments.empty());
    EXPECT_EQ(result->GetPartNo(), "A-1");
    EXPECT_EQ(copied("封邊樣式").sealEdge.segments.size(), 1);

    board.tmarkOn = true;
    board.tmark = {100, 50, 1, 120, true};
    EXPECT_EQ(copied("木紋方向大小位置").tmark.size, 120);
    EXPECT_TRUE(result->tmarkOn);
}

// A board that notes how often boards of its kind are rebuilt.
class CountedBoard : public GeneralBoard {
public:
    KIV_CLASS(CountedBoard, GeneralBoard)
    bool Rebuild() override {
        ++rebuilds;
        return GeneralBoard::Rebuild();
    }
    // Shared by all objects of the class, because copying works on objects that it gets from the
    // factory. A counter within the targets declared in the test would not move.
    static inline int rebuilds;
};

TEST_F(BoardCopying, RebuildsEachTargetOnceForPropertiesOfAllKinds) {
    // Answers for its own class only and returns null for the rest, such as the plain boards.
    // Without it the targets would be read as another class, and their rebuilds would not be
    // counted.
    kiv_RegPartPtrFunction([](AcDbObjectId entity) -> std::unique_ptr<FurniturePart> {
        QString className;
        if (kiv_GetPartClassName(entity, className) && className == "COUNTEDBOARD")
            return std::make_unique<CountedBoard>();
        return nullptr;
    });
    CountedBoard targets[2];
    for (CountedBoard& target : targets) {
        place(target, kOrigin + kThickness * 700);
        ASSERT_TRUE(target.Rebuild());
    }
    board.SetDimension(500, 300, 25);
    board.SetName("側板", false);
    board.SetPartNo("A-1", false);
    board.matStyle = Kiv::Board_MatStyle::Metal;
    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealStrip;
    ASSERT_TRUE(board.Rebuild() && board.setColorIndex(5));

    // The rebuilds that placed the targets have been counted too and must not enter the result.
    CountedBoard::rebuilds = 0;
    withAnswers("all\n", [this] {
        AcDbObjectIdArray picked;
        board.AttribCopy(
            picked, {"零件名稱\t", "零件代號\t", "材料類型\t", "長(L)\t", "厚(H)\t", "封邊樣式\t", "顏色\t"});
    });
    // Seven properties go to two targets, and one rebuild for each property would make 14. The
    // changes have to be gathered for each board before it is drawn.
    EXPECT_EQ(CountedBoard::rebuilds, 2);
    for (const CountedBoard& target : targets) {
        GeneralBoard stored;
        ASSERT_TRUE(stored.FromObjectId(target.id));
        EXPECT_EQ(stored.name + stored.partNo, "側板A-1");
        EXPECT_EQ(stored.matStyle, Kiv::Board_MatStyle::Metal);
        // The width was not among the rows, so the targets keep 400 while length and thickness
        // come from the source.
        EXPECT_EQ(std::tuple(stored.L, stored.W, stored.H), std::tuple(500, 400, 25));
        EXPECT_EQ(stored.sealEdge.segments.size(), 1);
        EXPECT_EQ(stored.colorIndex(), 5);
    }
}

TEST_F(BoardCopying, HollowCoresAreCopiedBetweenBoardsOfOneSize) {
    tagOneLayerFrameData layer;
    layer.strips.resize(2);
    layer.strips[0].label = "松木";
    board.frameLayers = {layer};
    EXPECT_FALSE(copied("空心板骨架布置").IsFrameBoard()); // the sizes differ
    other.SetDimension(600, 400, 18);
    EXPECT_EQ(copied("空心板骨架布置").frameLayers.size(), 1);

    // The target has two layers and the source one. The strips of the second layer must still get
    // the source's material, and the layout itself stays as it is.
    other.frameLayers = {{}, layer};
    other.frameLayers[1].strips[0].label = "杉木";
    EXPECT_EQ(copied("骨料所用材料").frameLayers[1].strips[0].label, "松木");
    // A source without strips must leave the target's material alone, not blank it.
    board.frameLayers[0].strips.clear(); // has no material to give
    EXPECT_EQ(copied("骨料所用材料").frameLayers[1].strips[0].label, "杉木");
    // Being solid is copied as well: the target loses its layers.
    board.frameLayers.clear();
    EXPECT_FALSE(copied("空心板").IsFrameBoard());
}

// Another module may know how to lay out the strips; this one asks it and keeps what it gives.
TEST_F(BoardCopying, HollowCoresAreLaidOutByWhoeverRegisteredForIt) {
    // The numbers of layers differ, two from the first function and one from the second, so the
    // count shows which of them was called.
    kiv_Reg_CALLBACK_CreateFrameDefault([](FurnitureBoard& hollow) {
        kiv_SetFrameData(hollow, std::vector<tagOneLayerFrameData>(2));
        return true;
    });
    kiv_Reg_CALLBACK_ModifyFrameLayOut([](FurnitureBoard& hollow) { kiv_SetFrameData(hollow, {{}}); });
    // Counts the layers in the drawing and not in the board at hand, so a layout that was not
    // stored would be noticed.
    const auto layersAfter = [this](const QString& row, const QString& answers = {}) {
        withAnswers(answers, [&] { board.AttribModify(row + "\t"); });
        GeneralBoard stored;
        EXPECT_TRUE(stored.FromObjectId(board.id));
        return stored.frameLayers.size();
    };
    EXPECT_EQ(layersAfter("空心板"), 2);
    EXPECT_EQ(copied("空心板").frameLayers.size(), 2);
    EXPECT_EQ(layersAfter("空心板骨架布置"), 1);
    // The board is hollow by now, so the same row asks whether to give that up. A refusal keeps
    // the one layer, and consent removes it.
    EXPECT_EQ(layersAfter("空心板", "[message] no"), 1);
    EXPECT_EQ(layersAfter("空心板", "[message] yes"), 0);

    // The registration outlasts this test and has to be undone. It also allows the last check:
    // with nobody to lay out the strips, the board stays solid.
    kiv_Reg_CALLBACK_CreateFrameDefault(nullptr);
    kiv_Reg_CALLBACK_ModifyFrameLayOut(nullptr);
    EXPECT_EQ(layersAfter("空心板"), 0);
}

} // namespace
