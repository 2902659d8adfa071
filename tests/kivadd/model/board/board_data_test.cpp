// What boards store in the drawing, and what they make of it when they are read: today's lists, those of
// older releases, damaged ones, and boards that the user has moved, mirrored or scaled.

#include "kivadd/model/board/board.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/output.h"

#include "tests/kivadd/model/model_drawing.h"

#include <numbers>

using std::numbers::pi;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Shows a line in place of the solids, and counts how often it is drawn.
class LineBoard : public Board {
public:
    // Boards of this class are stored under the name LINEBOARD, which the expected list in the
    // first test spells out.
    KIV_CLASS(LineBoard, Board)

    void PrepareObject() override {
        // Counts for this object alone. A board freshly read from the drawing starts at 0, so a
        // test can tell whether that very object was drawn anew or only had its data stored.
        ++drawn;
        sealEdge.AssertDataValid(styleData.Object(style)->hasOneBand());
        // p1 gives only the direction, and the length comes from L. The fixture's p1 lies one unit
        // from p0, yet the line runs from (10, 20, 30) to (610, 20, 30).
        entities.push_back(std::make_unique<AcDbLine>(p0, p0 + (p1 - p0).normal() * L));
    }
    // The qualified calls here and in Rebuild go straight to FurniturePart, so whatever Board
    // itself does in these steps stays out of the tests that use this class.
    bool MakeEntity() override { return FurniturePart::MakeEntity(); }
    bool Rebuild() override { return FurniturePart::Rebuild(); }

    int drawn = 0;
};

struct BoardData : ModelDrawing {
    LineBoard board;

    // The four points are the origin and one point a single unit along each axis, so the sizes
    // cannot be derived from them. The board has no entity until a test calls Rebuild.
    BoardData() { board.SetValue(600, 400, 18, {10, 20, 30}, {11, 20, 30}, {10, 21, 30}, {10, 20, 31}); }
};

TEST_F(BoardData, IsStoredAsOneListForEachTopic) {
    // Both ids are handed over as neighbours below, but one entity is erased first. The stored
    // list must then name the remaining one only.
    const AcDbObjectId neighbour = addLine(), gone = addLine();
    drawing().erase(gone);
    board.SetName("側板", false);
    board.style = Kiv::Board_Style::FilletRect;
    board.styleData.filletRect.SetValue(1, 2, 3, 4);
    board.matStyle = Kiv::Board_MatStyle::Plastic;
    board.specsMode = 6;
    board.specsText = "special";
    // The two numbers differ on purpose, as do the four fillet values above: items swapped in the
    // list would otherwise go unnoticed.
    board.SetBaseEdgeForPlanDraw(2, 3);
    board.text = "note";
    board.SetMobileAxis(Kiv::MobileStyle::Slides, {0, 0, 0}, {0, 0, 5});
    board.SetTMarkState(true);
    board.SetTMarkData({300, 200, pi / 2, 150, false});
    board.AssignNormalInterfereBds({neighbour, gone});
    ASSERT_TRUE(board.Rebuild());

    // The order is part of the format, because the reader goes by position. The items of
    // FurniturePart come first, then those of FurnitureBoard, then those of Board, each group
    // opened by its class name. The style, 11, stands ahead of the sizes, and the values that
    // belong to this style follow them, before the four points.
    EXPECT_THAT(
        listOf(board.id, "KIV_FURPART"),
        ElementsAre(
            resbuf(1001, "KIV_FURPART"), resbuf(1000, "FurniturePart"), resbuf(1000, "側板"),
            resbuf(1000, ""), resbuf(1000, "LINEBOARD"), resbuf(1005, ""), resbuf(1000, "FurnitureBoard"),
            resbuf(1070, 3), resbuf(1070, 3), resbuf(1070, 6), resbuf(1000, "special"), resbuf(1070, 2),
            resbuf(1070, 3), resbuf(1070, 0), resbuf(1000, "Board"), resbuf(1070, 11), resbuf(1042, 600.0),
            resbuf(1042, 400.0), resbuf(1042, 18.0), resbuf(1042, 1.0), resbuf(1042, 2.0), resbuf(1042, 3.0),
            resbuf(1042, 4.0), resbuf(1011, AcGePoint3d{10, 20, 30}), resbuf(1011, AcGePoint3d{11, 20, 30}),
            resbuf(1011, AcGePoint3d{10, 21, 30}), resbuf(1011, AcGePoint3d{10, 20, 31}), resbuf(1070, 2),
            resbuf(1011, AcGePoint3d{}), resbuf(1011, AcGePoint3d{0, 0, 5}), resbuf(1000, "note")));
    EXPECT_THAT(listOf(board.id, "BOARD_TMARK"),
                ElementsAre(resbuf(1001, "BOARD_TMARK"), resbuf(1042, 300.0), resbuf(1042, 200.0),
                            resbuf(1042, pi / 2), resbuf(1042, 150.0), resbuf(1070, 0)));
    EXPECT_THAT(listOf(board.id, "BdsNormalInter"),
                ElementsAre(resbuf(1001, "BdsNormalInter"), resbuf(1005, neighbour.handle())));
    // These two lists are compared with what the board itself prepares. The test shows that they
    // reach the entity under their own names, not what is in them.
    EXPECT_EQ(listOf(board.id, "BOARD_EDGE"), board.EdgePrepareXData());
    EXPECT_EQ(listOf(board.id, "BOARD_MATERIAL"), board.MatPrepareXdata());
}

// Seals, materials and a grain mark are set once and stay for all styles, so each round trip
// covers them together with the values of that style.
TEST_F(BoardData, EveryStyleIsReadBackAsItWasWritten) {
    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealTriangle;
    board.sealEdge.segments[0].to = 0;
    board.boardMats.resize(2);
    board.edgeMats.resize(1);
    board.SetTMarkState(true);
    for (int style = 0; style <= 13; ++style) {
        SCOPED_TRACE(style);
        // These two numbers are read as other styles, 2 as 11 and 6 as 12, so a board written with
        // them could not come back equal.
        if (style == 2 || style == 6) // older forms, which are no longer written
            continue;
        // Drops the entity of the style before, so that each style is stored from a fresh start.
        board.SetId({});
        board.style = Kiv::Board_Style(style);
        ASSERT_TRUE(board.Rebuild());
        LineBoard same;
        ASSERT_TRUE(same.FromObjectId(board.id));
        // Comparing whole lists covers everything that is stored, without naming the fields of
        // each style.
        EXPECT_EQ(same.PrepareLists(), board.PrepareLists());
    }
}

TEST_F(BoardData, DamagedListsAreRefused) {
    board.style = Kiv::Board_Style::BossDesk;
    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealDuckBill;
    board.boardMats.resize(1);
    board.edgeMats.resize(1);
    board.SetTMarkState(true);
    board.caves.emplace(1);
    board.millCaves.emplace(1);
    const std::vector<ResbufList> lists = board.PrepareLists();
    const AcDbObjectId whole = entityWith(lists);
    // The undamaged lists have to be readable, or the refusals below would prove nothing.
    EXPECT_TRUE(LineBoard().FromObjectId(whole));
    // Lists 1 and 2 are tried with their last item missing, each beside the main list alone. The
    // loop further down leaves them out and puts the other topics through all the damage that
    // damagedCopies makes.
    const std::vector<ResbufList> cutOff = {{lists[1].begin(), lists[1].end() - 1},
                                            {lists[2].begin(), lists[2].end() - 1}};
    for (const ResbufList& holes : cutOff)
        EXPECT_FALSE(LineBoard().FromObjectId(entityWith({lists[0], holes})));
    for (size_t i : {0, 3, 4, 5, 6, 7}) {
        for (const ResbufList& damaged : damagedCopies(lists[i])) {
            // A list of one item holds nothing but the name of its topic. That is acceptable for
            // the additional topics, but not for list 0, the board itself, which therefore stays
            // in the test.
            if (damaged.size() == 1 && i > 0) // that topic is missing: an older release
                continue;
            std::vector<ResbufList> others = lists;
            // One list is damaged at a time and the others stay whole, so a refusal can be put
            // down to that list.
            others[i] = damaged;
            EXPECT_FALSE(LineBoard().FromObjectId(entityWith(others))) << testing::PrintToString(damaged);
        }
    }
    ResbufList unknownStyle = lists[0];
    // Item 15, counted from 0, is the style: it follows the text "Board" at 14. The value 999 lies
    // beyond the styles, and a reader that took it could not know which values come after the
    // sizes.
    unknownStyle[15] = resbuf(1070, 999);
    EXPECT_FALSE(LineBoard().FromObjectId(entityWith({unknownStyle, lists[6], lists[7]})));
}

// The first releases had no items of FurnitureBoard, four edges without joints within the list, and whole
// materials as texts behind it.
TEST_F(BoardData, ListsOfOlderReleasesAreRead) {
    // The fourth item is the word NULL where today's list has an empty text. It must come back as
    // an empty part number and not as the word itself.
    const ResbufList head{{1001, "KIV_FURPART"}, {1000, "FurniturePart"}, {1000, "側板"},
                          {1000, "NULL"},        {1000, "BOARD"},         {1005, ""}};
    const ResbufList sizes{{1042, 600.0}, {1042, 400.0}, {1042, 18.0}};
    const ResbufList points{{1011, AcGePoint3d{}},
                            {1011, AcGePoint3d{1, 0, 0}},
                            {1011, AcGePoint3d{0, 1, 0}},
                            {1011, AcGePoint3d{0, 0, 1}}};
    const ResbufList noEdges(4, resbuf(1070, 0));
    const ResbufList rest{{1070, 0}, {1011, AcGePoint3d{}}, {1011, AcGePoint3d{}}, {1000, ""}, {1070, 0},
                          {1070, 0}};
    // The values go between the sizes and the points, as they do today. Style 2 has a single
    // radius, 25, and becomes style 11 with that radius in radius3. Style 6 has one whole number
    // and becomes style 12.
    struct {
        int stored, read;
        ResbufList values;
    } cases[] = {{0, 0, {}}, {2, 11, {{1042, 25.0}}}, {6, 12, {{1070, 8}}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.stored);
        ResbufList list = head;
        for (const ResbufList& items :
             {ResbufList{{1000, "Board"}, {1070, c.stored}}, sizes, c.values, points, noEdges, rest})
            list.insert(list.end(), items.begin(), items.end());
        const AcDbObjectId entity = entityWith({list});
        LineBoard old;
        ASSERT_TRUE(old.FromObjectId(entity));
        EXPECT_EQ(int(old.style), c.read);
        EXPECT_EQ(old.GetPartNo(), "");
        EXPECT_EQ(old.W, 400);
        // No item of the list supplies this 4, so the board has to provide it. The same goes for
        // the 20 expected as radius3 where the list has no radius.
        EXPECT_EQ(old.baseEdgeL, 4);
        EXPECT_THAT(old.sealEdge.segments, IsEmpty());
        EXPECT_EQ(old.styleData.filletRect.radius3, c.stored == 2 ? 25 : 20);
    }
}

// The same boards in a later release, which has come to store more of them.
class LaterBoard : public LineBoard {
public:
    KIV_CLASS(LaterBoard, LineBoard)
    LaterBoard() {
        // The members are initialised before the constructor's body runs, so the text is already
        // "matt" when its address is handed over. The addresses belong to this object.
        alsoStore("varnish", {XCode::Text, &varnish});
        alsoStore("remark", {XCode::Text, &remark}, Sight::Unseen);
        // A point in the world has to follow the entity when that is moved. The spot at (1, 2, 3)
        // is expected at (101, 2, 3) after a shift of 100 along X.
        alsoStore("spot", {XCode::WorldPoint, &spot});
    }

    QString varnish = "matt", remark;
    AcGePoint3d spot;
};

class EvenLaterBoard : public LaterBoard {
public:
    // Uses a name that the base class has already taken, and with another type. Both values must
    // survive side by side, the text "gloss" and the number 4, so a name need only be unique
    // within its class.
    KIV_CLASS(EvenLaterBoard, LaterBoard)
    EvenLaterBoard() { alsoStore("varnish", {XCode::Short, &coats}); }

    int coats = 1;
};

TEST_F(BoardData, ReleasesReadBoardsOfWhichTheOtherStoresMore) {
    EvenLaterBoard later;
    later.setFrame(board);
    later.varnish = "gloss", later.spot = {1, 2, 3}, later.coats = 4;
    ASSERT_TRUE(later.Rebuild() && board.Rebuild());

    transform(later.id, AcGeMatrix3d::translation({100, 0, 0}));
    LineBoard earlier;
    ASSERT_TRUE(earlier.FromObjectId(later.id));
    // The earlier release reads the board although the class and the added items are strange to
    // it, and its own main list is no longer than that of a board without them.
    EXPECT_EQ(earlier.PrepareXData().size(), board.PrepareXData().size());
    earlier.SetName("頂板", true);
    // The earlier release now writes the whole board again. It must leave alone the items it does
    // not know, or the values checked below would be lost.
    ASSERT_TRUE(earlier.Rebuild());
    EvenLaterBoard again;
    ASSERT_TRUE(again.FromObjectId(later.id));
    EXPECT_EQ(again.name, "頂板");
    EXPECT_EQ(again.varnish, "gloss");
    EXPECT_EQ(again.coats, 4);
    EXPECT_EQ(again.spot, AcGePoint3d(101, 2, 3));

    // The same object is used again while it still holds "gloss", 4 and the moved spot. Items that
    // the entity lacks have to go back to their initial values, or one board's data would leak
    // into the next.
    ASSERT_TRUE(again.FromObjectId(board.id)); // which lacks it all
    EXPECT_EQ(again.varnish, "matt");
    EXPECT_EQ(again.coats, 1);
    EXPECT_EQ(again.spot, AcGePoint3d());
}

TEST_F(BoardData, OnlyWhatIsSeenOfLaterItemsDrawsTheBoardAnew) {
    LaterBoard later;
    ASSERT_TRUE(later.Rebuild());
    later.remark = "for the attic";
    // The remark is stored as unseen, so RebuildData succeeds without drawing and the count stays
    // at the 1 from Rebuild. The varnish, which has no such mark, brings it to 2.
    EXPECT_TRUE(later.RebuildData());
    EXPECT_EQ(later.drawn, 1);
    later.varnish = "gloss";
    EXPECT_TRUE(later.RebuildData());
    EXPECT_EQ(later.drawn, 2);
}

TEST_F(BoardData, FollowsWhatTheUserDoesToTheEntity) {
    board.style = Kiv::Board_Style::BossDesk;
    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealTriangle;
    board.SetTMarkState(true);
    board.SetTMarkData({300, 200, pi / 2, 150, true});
    ASSERT_TRUE(board.Rebuild());
    transform(board.id, AcGeMatrix3d::translation({100, 0, 0}));
    // The centre of the scaling is where p0 lies after the move, 10 + 100 = 110 along X, so p0
    // stays put while the lengths double: L from 600 to 1200 and the mark's x from 300 to 600.
    transform(board.id, AcGeMatrix3d::scaling(2, {110, 20, 30}));
    LineBoard scaled;
    ASSERT_TRUE(scaled.FromObjectId(board.id));
    EXPECT_EQ(scaled.p0, AcGePoint3d(110, 20, 30));
    EXPECT_NEAR(scaled.L, 1200, 1e-9);
    EXPECT_NEAR(scaled.tmark.x, 600, 1e-9);
    // Angles must not grow with the lengths, although both are stored as real numbers. The 70 and
    // 45 degrees below are what the board had from the start, since the test does not set them.
    EXPECT_NEAR(scaled.tmark.angle, pi / 2, 1e-9);
    EXPECT_NEAR(scaled.styleData.bossDesk.ang, 70, 1e-9);
    EXPECT_NEAR(scaled.sealEdge.segments[0].styles.style5.Ang, 45, 1e-9);
    scaled.SetName("大板", true); // lengths are stored anew, so the board must be too
    EXPECT_EQ(scaled.drawn, 1);
    // The stored lengths are now the doubled ones. If the entity kept its scale of 2, the next
    // reading would double them once more.
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(board.id)->scale.sx, 1);
    LineBoard renamed;
    ASSERT_TRUE(renamed.FromObjectId(board.id));
    EXPECT_NEAR(renamed.tmark.angle, pi / 2, 1e-9);
}

TEST_F(BoardData, AMirroredBoardGetsARightHandedFrameAgain) {
    board.sealEdge.segments.resize(1);
    board.sealEdge.segments[0].kind = kSealOneRound;
    ASSERT_TRUE(board.Rebuild());
    transform(board.id, AcGeMatrix3d::mirroring({}, {1, 0, 0}));
    LineBoard mirrored;
    ASSERT_TRUE(mirrored.FromObjectId(board.id));
    // Mirroring on the plane x = 0 takes p0 from (10, 20, 30) to (-10, 20, 30) and turns the
    // length to -X. With the width along Y and the thickness still along +Z the frame would be
    // left-handed. So the thickness is reversed, and the origin moves by H to the opposite face:
    // 30 + 18 = 48.
    EXPECT_EQ(mirrored.p0, AcGePoint3d(-10, 20, 48)); // on the other large face
    AcGeVector3d ex, ey, ez;
    mirrored.GetVector3d(ex, ey, ez);
    EXPECT_EQ(ex, AcGeVector3d(-1, 0, 0));
    EXPECT_EQ(ey, AcGeVector3d(0, 1, 0));
    EXPECT_EQ(ez, AcGeVector3d(0, 0, -1));
    EXPECT_TRUE(mirrored.sealEdge.segments[0].Profile()->direction);

    mirrored.Update(true);
    EXPECT_FALSE(mirrored.IsMirrored());
    LineBoard rebuilt;
    ASSERT_TRUE(rebuilt.FromObjectId(board.id));
    // Once it is stored in the new frame, the board must read the same again. A second correction
    // would send the origin back to the first face.
    EXPECT_EQ(rebuilt.p0, mirrored.p0);
}

TEST_F(BoardData, ANewNameLeavesTheSolidsAlone) {
    ASSERT_TRUE(board.Rebuild());
    board.caves.emplace(1);
    const ResbufList holes = board.CavePrepareXData();
    // The holes are written straight to the entity, without a rebuild. The board read below
    // therefore knows of them and sees no difference when it is renamed.
    AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData(holes);
    // The id of the block shows whether the solids were replaced: a board that is drawn anew gets
    // another block, as the next test shows.
    const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(board.id)->block;

    LineBoard same;
    ASSERT_TRUE(same.FromObjectId(board.id));
    same.SetName("頂板", true);
    same.SetPartNo("T-1", true);
    same.specsMode = 3;
    EXPECT_TRUE(same.RebuildData());
    EXPECT_EQ(same.drawn, 0);
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(board.id)->block, block);
    EXPECT_EQ(listOf(board.id, "BOARD_CAVE"), holes);
    LineBoard renamed;
    ASSERT_TRUE(renamed.FromObjectId(board.id));
    EXPECT_EQ(renamed.GetName(), "頂板");
    EXPECT_EQ(renamed.GetPartNo(), "T-1");
    EXPECT_EQ(renamed.specsMode, 3);

    // Each of these alters something that is drawn, so storing the data is not enough. The last
    // one exchanges the one hole for an empty set, which must count as a change too.
    const std::function<void(LineBoard&)> seen[] = {
        [](LineBoard& b) { b.W = 500; },
        [](LineBoard& b) { b.matStyle = Kiv::Board_MatStyle::Glass; },
        [](LineBoard& b) { b.SetTMarkState(true); },
        [](LineBoard& b) { b.sealEdge.segments.emplace_back().kind = kSealStrip; },
        [](LineBoard& b) { b.caves.emplace(); },
    };
    for (const auto& change : seen) {
        LineBoard changed;
        // Reading again gives a count of 0 and the state the entity has now, including the changes
        // of the passes before. Each change must therefore differ from what is already there.
        ASSERT_TRUE(changed.FromObjectId(board.id));
        change(changed);
        changed.SetName("底板", true);
        EXPECT_EQ(changed.drawn, 1) << &change - seen;
    }
}

TEST_F(BoardData, ARealBoardIsRenamedWithinItsBlock) {
    // A closed rectangle as high as the board is thick, 18, whose width alone tells one seal from
    // another.
    const auto section = [](double width) {
        return AcDbPolyline({{{0, 0}}, {{width, 0}}, {{width, 18}}, {{0, 18}}}, true).curve();
    };
    // A plain Board and not a LineBoard, so that its own drawing and its own way of storing are
    // put to the test.
    Board real;
    real.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    real.sealEdge.segments[0].kind = kSealCustom;
    real.sealEdge.segments[0].styles.style7.outline = section(2);
    ASSERT_TRUE(real.Rebuild());
    const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(real.id)->block;
    Board same;
    ASSERT_TRUE(same.FromObjectId(real.id));
    same.SetName("頂板", true);
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(real.id)->block, block);
    EXPECT_EQ(listOf(real.id, "KIV_FURPART")[2], resbuf(1000, "頂板"));

    same.sealEdge.segments[0].styles.style7.outline = section(5); // no list tells of it
    same.SetName("底板", true);
    EXPECT_NE(AcDbObjectPointer<AcDbBlockReference>(real.id)->block, block);
}

TEST_F(BoardData, ReturnsToWhereItStoodBeforeAssembly) {
    ASSERT_TRUE(board.Rebuild());
    const AcDbObjectId fitting = addLine(), other = addLine();
    // The board belongs to two groups. Only the fitting, in the first of them, may move back along
    // with it.
    for (const AcDbObjectIdArray& members :
         {AcDbObjectIdArray{board.id, fitting}, AcDbObjectIdArray{board.id, other}}) {
        AcDbObjectPointer<AcDbGroup> group(drawing().addGroup({}), AcDb::kForWrite);
        for (AcDbObjectId member : members)
            group->append(member);
    }
    board.RecordOrgForAssemble();
    // The board is lifted twice by 500, and each time it is read anew before the record is
    // repeated. If a later record replaced the first, the board would return to 530 or 1030
    // instead of 30.
    for (int i = 0; i < 2; ++i) {
        transform(board.id, AcGeMatrix3d::translation({0, 0, 500}));
        ASSERT_TRUE(board.FromObjectId(board.id));
        board.RecordOrgForAssemble(); // the first record counts
    }
    runInCommand([this] { board.RestoreFromAssemble(); });
    ASSERT_TRUE(board.FromObjectId(board.id));
    EXPECT_EQ(board.p0, AcGePoint3d(10, 20, 30));
    // The fitting was not lifted, so the board's way back, 1000 down, takes it from 0 to -1000.
    EXPECT_EQ(AcDbObjectPointer<AcDbLine>(fitting)->startPoint.z, -1000); // in the board's own group
    EXPECT_EQ(AcDbObjectPointer<AcDbLine>(other)->startPoint.z, 0);
    // The record has to go, since a first record counts: one left behind would send the board to
    // an outdated place after the next assembly.
    EXPECT_THAT(listOf(board.id, "ASSEMBLE"), IsEmpty());
}

// The board stands upright: its length runs along Y, its width up, its top face looks along X.
TEST_F(BoardData, ShowsItsTopFaceAndEdgeNumbersForAWhile) {
    board.SetFourPoints({}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
    // The extents of all temporary vectors together. This is why the leftovers of other tests are
    // cleared before the first drawing.
    const auto box = [] {
        AcDbExtents extents;
        for (const TemporaryVector& vector : temporaryVectors()) {
            extents.addPoint(vector.from);
            extents.addPoint(vector.to);
        }
        return extents;
    };
    const double arrow = systemParameters().Arrow_Size, figure = systemParameters().EdgeNo_Size;
    clearTemporaryVectors();
    board.GrDraw_PosFace(true);
    // The top face lies at x = 18, one thickness from the origin, and nothing is drawn below it.
    // The arrow rises from there by 5/3 of its size: a size of 30 would reach 68.
    EXPECT_EQ(box().minPoint, AcGePoint3d(18, 0, 0));
    EXPECT_EQ(box().maxPoint, AcGePoint3d(18 + arrow * 5 / 3, 600, 400));
    board.GrDraw_PosFace(false);
    EXPECT_THAT(temporaryVectors(), IsEmpty());

    board.GrDraw_EdgeNo(true);
    // The figures stand outside the outline, a third of their height away from it. Below the board
    // that makes 1/3 + 1 = 4/3 of the height, and beyond its end 1/3 plus a figure's width of
    // 0.68. With a height of 30 these are -40 and 630.4.
    EXPECT_NEAR(box().minPoint.z, -figure * 4 / 3, 1e-9);
    EXPECT_NEAR(box().maxPoint.y, 600 + figure * (1.0 / 3 + 0.68), 1e-9);
    EXPECT_NEAR(box().maxPoint.x, 0, 1e-9);
    board.GrDraw_EdgeNo(false);
    EXPECT_THAT(temporaryVectors(), IsEmpty());
}

TEST_F(BoardData, SpecificationFollowsItsMode) {
    // The first angle is slightly off the width and the second points backwards along the length.
    // Both must still count as the direction they are close to.
    const tagTextureMark none, alongWidth{0, 0, pi / 2 + 0.05}, alongLength{0, 0, pi};
    // In mode 1 the size along the grain comes first, in mode 2 the size across it. Mode 5 fills
    // in the capital letters L, W and H and leaves a small w as it is. Mode 3 shows 600.25 as
    // 600.3, rounded to one decimal. The unknown mode 9 gives the plain size.
    struct {
        int mode;
        const char* text;
        // A reference, because the loop tells the case without a mark by comparing addresses with
        // none. A copy would have an address of its own and switch the mark on everywhere.
        const tagTextureMark& mark;
        double L, W;
        const char* specs;
    } cases[] = {
        {0, "", none, 600, 400, "600x400x18"},        {1, "", none, 600, 400, "600x400x18"},
        {1, "", alongWidth, 600, 400, "400x600x18"},  {1, "", alongLength, 600, 400, "600x400x18"},
        {2, "", alongLength, 600, 400, "400x600x18"}, {2, "", alongWidth, 600, 400, "600x400x18"},
        {3, "", none, 400, 600.25, "600.3x400x18"},   {4, "", none, 600, 400, "400x600x18"},
        {5, "WxLxH", none, 600, 400, "400x600x18"},   {5, "Lx20xH", none, 600, 400, "600x20x18"},
        {5, "L*W", none, 600, 400, "600x400x18"},     {5, "wxLxH", none, 600, 400, "wx600x18"},
        {6, "as drawn", none, 600, 400, "as drawn"},  {9, "", none, 600, 400, "600x400x18"},
    };
    for (const auto& c : cases) {
        board.SetDimension(c.L, c.W, 18);
        board.specsMode = c.mode;
        board.specsText = c.text;
        board.SetTMarkState(&c.mark != &none);
        board.SetTMarkData(c.mark);
        EXPECT_EQ(board.GetSpecs(), c.specs) << c.mode << c.text;
    }
    // The setting for all boards goes before the board's own mode 6. Type 4 puts the width first,
    // so 400 by 600 gives 600x400x18.
    systemParameters().AllBdSpecsType = 4;
    board.specsMode = 6;
    board.SetDimension(400, 600, 18);
    EXPECT_EQ(board.GetSpecs(), "600x400x18");
    EXPECT_EQ(board.specsText, "");
    // The parameters outlive this test, so the setting is put back. The checks above are EXPECTs,
    // which do not leave the function when they fail.
    systemParameters().AllBdSpecsType = 0;
}

} // namespace
