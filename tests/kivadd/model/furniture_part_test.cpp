// How a part lives in the drawing: one reference, one block, one list, and what remains when a rebuild fails.

#include "tests/kivadd/model/stick.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FurniturePartTest : ModelDrawing {
    static double lengthOf(AcDbObjectId part) {
        AcDbExtents extents;
        AcDbObjectPointer<AcDbEntity>(part)->getGeomExtents(extents);
        return extents.maxPoint.x - extents.minPoint.x;
    }
    static int blockCount() { return int(drawing().blocks().size()); }
};

TEST_F(FurniturePartTest, IsStoredAndReadBack) {
    Stick stick;
    stick.SetName("橫檔" + QString(80, 'x'), false);
    stick.SetPartNo("A-1", false);
    stick.SetUpperHandle("2F");
    ASSERT_TRUE(stick.Rebuild());
    const QString name = "橫檔" + QString(57, 'x');
    EXPECT_THAT(listOf(stick.GetId(), "KIV_FURPART"),
                ElementsAre(resbuf(1001, "KIV_FURPART"), resbuf(1000, "FurniturePart"), resbuf(1000, name),
                            resbuf(1000, "A-1"), resbuf(1000, "STICK"), resbuf(1005, "2F"),
                            resbuf(1042, 100.0)));

    Stick read;
    ASSERT_TRUE(read.FromObjectId(stick.GetId()));
    EXPECT_EQ(read.GetName(), name);
    EXPECT_EQ(read.GetPartNo(), "A-1");
    EXPECT_EQ(read.GetUpperHandle(), "2F");
}

TEST_F(FurniturePartTest, OlderReleasesWroteNullForNoNumber) {
    const AcDbObjectId entity = entityWith({{{1001, "KIV_FURPART"},
                                             {1000, "FurniturePart"},
                                             {1000, "板"},
                                             {1000, "null"},
                                             {1000, "STICK"},
                                             {1005, ""}}});
    Stick stick;
    ASSERT_TRUE(stick.FromObjectId(entity));
    EXPECT_EQ(stick.GetPartNo(), "");
}

TEST_F(FurniturePartTest, DamagedListsAreRefused) {
    const ResbufList whole{{1001, "KIV_FURPART"}, {1000, "FurniturePart"}, {1000, "板"},
                           {1000, "A"},           {1000, "STICK"},         {1005, "2F"}};
    Stick stick;
    for (const ResbufList& list : damagedCopies(whole))
        EXPECT_FALSE(stick.FromObjectId(entityWith({list}))) << testing::PrintToString(list);
    EXPECT_FALSE(stick.FromObjectId(addLine()));
    EXPECT_FALSE(stick.FromObjectId({}));
    EXPECT_EQ(stick.GetName(), "家具零件");
}

TEST_F(FurniturePartTest, RebuildKeepsTheEntityAndWhatTheUserGaveIt) {
    drawing().addLayer("mine");
    Stick stick;
    ASSERT_TRUE(stick.Rebuild());
    const AcDbObjectId entity = stick.GetId();
    EXPECT_EQ(stick.Layer(), "0");
    EXPECT_EQ(stick.colorIndex(), 0);
    {
        AcDbObjectPointer<AcDbBlockReference> reference(entity, AcDb::kForWrite);
        reference->setLayer("mine");
        reference->setColorIndex(5);
        reference->transformBy(AcGeMatrix3d::mirroring({500, 0, 0}, {1, 0, 0}));
    }
    EXPECT_TRUE(stick.IsMirrored());
    AcDbObjectPointer<AcDbBlockReference>(entity, AcDb::kForWrite)->scale = {-1, -1, 1};
    EXPECT_FALSE(stick.IsMirrored()); // half a turn, as other programs may write it

    AcDbObjectPointer<AcDbBlockReference>(entity, AcDb::kForWrite)->scale = {-1, 1, 1};
    stick.length = 250;
    ASSERT_TRUE(stick.Rebuild());
    EXPECT_EQ(stick.GetId(), entity);
    EXPECT_FALSE(stick.IsMirrored());
    EXPECT_NEAR(lengthOf(entity), 250, 1e-9);
    EXPECT_EQ(stick.Layer(), "mine");
    EXPECT_EQ(stick.colorIndex(), 5);
}

TEST_F(FurniturePartTest, AttributesFollowTheBlock) {
    Stick stick;
    stick.labels = {{"CODE", "Code?", "A", {10, 0, 0}, 5, 0}, {"NAME", "Name?", "B", {20, 0, 0}, 5, 0}};
    ASSERT_TRUE(stick.Rebuild());
    stick.labels = {{"CODE", "Code?", "C", {10, 0, 0}, 5, 0}};
    ASSERT_TRUE(stick.Rebuild());
    AcDbObjectPointer<AcDbBlockReference> reference(stick.GetId());
    ASSERT_EQ(reference->attributes.size(), 1u);
    EXPECT_EQ(reference->attributes[0].textString, "C");
}

TEST_F(FurniturePartTest, BlocksLeftBehindAreClearedAway) {
    Stick stick;
    ASSERT_TRUE(stick.Rebuild());
    drawing().addBlock("the user's own");
    const int blocks = blockCount();
    int most = 0, fewest = 1000;
    for (int i = 0; i < 93; ++i) {
        ASSERT_TRUE(stick.Rebuild());
        most = std::max(most, blockCount());
        fewest = std::min(fewest, blockCount());
    }
    EXPECT_EQ(fewest, blocks);
    EXPECT_EQ(most, blocks + 30);
    EXPECT_FALSE(drawing().findBlock("the user's own").isNull());
}

TEST_F(FurniturePartTest, AFailedRebuildLeavesTheDrawingAsItWas) {
    struct {
        const char* what;
        std::function<void(Stick&)> spoil;
    } cases[] = {
        {"nothing to show", [](Stick& s) { s.length = 0; }},
        {"no list", [](Stick& s) { s.hasList = false; }},
        {"a list that the drawing refuses", [](Stick& s) { s.application = "UNKNOWN"; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Stick stick;
        drawing().beginUndoStep();
        ASSERT_TRUE(stick.Rebuild());
        drawing().endUndoStep();
        const AcDbObjectId entity = stick.GetId();
        drawing().beginUndoStep();
        AcDbObjectPointer<AcDbEntity>(entity, AcDb::kForWrite)
            ->transformBy(AcGeMatrix3d::translation({0, 70, 0}));
        drawing().endUndoStep();
        const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(entity)->block;
        const ResbufList list = listOf(entity, "KIV_FURPART");
        const int blocks = blockCount();

        drawing().beginUndoStep();
        stick.length = 300;
        c.spoil(stick);
        EXPECT_FALSE(stick.Rebuild());
        drawing().endUndoStep();

        EXPECT_EQ(stick.GetId(), entity);
        AcDbObjectPointer<AcDbBlockReference> reference(entity);
        ASSERT_TRUE(reference);
        EXPECT_EQ(reference->block, block);
        EXPECT_EQ(reference->position.y, 70);
        EXPECT_EQ(listOf(entity, "KIV_FURPART"), list);
        EXPECT_EQ(blockCount(), blocks);
        drawing().undo(); // the command before
        EXPECT_EQ(AcDbObjectPointer<AcDbBlockReference>(entity)->position.y, 0);

        stick.SetId({});
        const size_t entities = drawing().entities().size();
        EXPECT_FALSE(stick.Rebuild());
        EXPECT_TRUE(stick.GetId().isNull());
        EXPECT_EQ(drawing().entities().size(), entities);
    }
}

TEST_F(FurniturePartTest, ItsOwnLinesEndTheBlockAndAreFoundByTheirPlaces) {
    Stick stick;
    stick.lines = {Curve{LineShape{{}, {1, 0, 0}}}, Curve{ArcShape{.radius = 2}}};
    stick.hasList = false;
    EXPECT_FALSE(stick.Rebuild());
    EXPECT_TRUE(drawing().entities().empty());

    stick.hasList = true;
    stick.labels = {{"CODE", "Code?", "A", {10, 0, 0}, 5, 0}};
    ASSERT_TRUE(stick.Rebuild());
    const AcDbObjectId block = AcDbObjectPointer<AcDbBlockReference>(stick.GetId())->block;
    const AcDbObjectIdArray entities = AcDbObjectPointer<AcDbBlockTableRecord>(block)->entities();
    ASSERT_EQ(entities.size(), 4u) << "the stick, its label and the two lines, which aren't kept twice";
    const auto at = [&](int place) { return AcDbObjectPointer<AcDbCurve>(entities[4 - place]); };
    EXPECT_EQ(at(stick.places[0])->length(), 1);
    EXPECT_EQ(at(stick.places[1])->className(), "AcDbCircle");
    EXPECT_EQ(at(stick.places[0])->layer(), "Hidden");
}

TEST_F(FurniturePartTest, KindsAreComparedByName) {
    const RuntimeClass sameNameElsewhere{"FurniturePart", nullptr}, other{"Board", nullptr};
    Stick stick;
    EXPECT_TRUE(stick.kivIsKindOf(sameNameElsewhere));
    EXPECT_FALSE(stick.kivIsKindOf(other));
}

TEST_F(FurniturePartTest, AnswersForAPartThatIsGone) {
    Stick stick;
    ASSERT_TRUE(stick.Rebuild());
    drawing().erase(stick.GetId());
    EXPECT_EQ(stick.colorIndex(), 0);
    EXPECT_EQ(stick.Layer(), "");
    EXPECT_EQ(stick.visibility(), AcDb::kInvisible);
    EXPECT_EQ(stick.GetPartHandle(), "");
    EXPECT_FALSE(stick.setColorIndex(3) || stick.setLayer("x") || stick.setVisibility(AcDb::kVisible) ||
                 stick.highlight() || stick.unhighlight() || stick.IsMirrored() || stick.Rebuild());
}

} // namespace
