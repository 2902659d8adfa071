// Boards that are a drawing of the library, stretched to their size.

#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/groups.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/kivadd/shell/drawing.h"

namespace {

// In the library there is a louvre of 100 x 50 x 20, and one that doesn't tell its size.
class LibraryBoards : public Drawing {
protected:
    LibraryBoards() {
        QDir(folder.path()).mkpath("LIB/家具設計圖庫/板件");
        AcDbDatabase louvre;
        auto body = std::make_unique<AcDb3dSolid>();
        body->createBox(100, 50, 20);
        // A new box has its centre at the origin, so this moves its lowest corner there.
        body->transformBy(AcGeMatrix3d::translation({50, 25, 10}));
        louvre.append(std::move(body));
        // Saved before the attributes are added, so this copy has the same body but tells no size.
        // The second save, after the loop, has both.
        EXPECT_TRUE(louvre.save(path("LIB/家具設計圖庫/板件/plain.dwg")));
        for (const auto& [tag, text] : {std::pair{"LENGTH", "100"}, {"WIDTH", "50"}, {"HEIGHT", "20"}}) {
            auto definition = std::make_unique<AcDbAttributeDefinition>();
            definition->tag = tag;
            definition->textString = text;
            louvre.append(std::move(definition));
        }
        EXPECT_TRUE(louvre.save(path("LIB/家具設計圖庫/板件/louvre.dwg")));
        // After the sizes come points, not directions: the origin, then one each along the length,
        // the width and the thickness. The board stands upright, with its length along y, its
        // width along z and its thickness along x.
        board.SetValue(600, 400, 18, {1000, 0, 0}, {1000, 100, 0}, {1000, 0, 100}, {1100, 0, 0});
        EXPECT_TRUE(board.Rebuild());
    }

    // Sets the style before the attribute is modified, so the field says Dwg even if the drawing
    // turns out to be unusable.
    void choose(const QString& drawing) {
        board.style = Kiv::Board_Style::Dwg;
        withAnswers(QString("[LibraryDialog] 1001=%1 OK").arg(drawing),
                    [this] { board.AttribModify("板外觀\t"); });
    }

    GeneralBoard board;
};

// Compares the volume as well as the extents, since a body with a gap could still reach all sides
// of the box.
void expectBox(AcDbObjectId id, const AcGePoint3d& low, const AcGePoint3d& high, const char* what) {
    const Body body(id);
    const AcGeVector3d size = high - low;
    EXPECT_NEAR(body.volume, size.x * size.y * size.z, 1) << what;
    AcDbExtents box;
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box));
    const AcGeTol near{1e-3, 1e-3};
    EXPECT_TRUE(box.minPoint.isEqualTo(low, near) && box.maxPoint.isEqualTo(high, near))
        << what << ": " << box.minPoint.x << ',' << box.minPoint.y << ',' << box.minPoint.z << " to "
        << box.maxPoint.x << ',' << box.maxPoint.y << ',' << box.maxPoint.z;
}

TEST_F(LibraryBoards, StretchTheDrawingToTheirSize) {
    const AcDbObjectId id = board.id;
    choose("louvre.dwg");
    // The board is replaced in place: whoever holds its id must still find it.
    EXPECT_EQ(board.id, id);
    expectBox(id, {1000, 0, 0}, {1018, 600, 400}, "chosen");

    GeneralBoard read;
    ASSERT_TRUE(read.FromObjectId(id));
    EXPECT_EQ(read.style, Kiv::Board_Style::Dwg);
    // Length 700 runs along y, width 300 along z and thickness 25 along x, hence the corner at
    // 1025, 700, 300.
    read.SetDimension(700, 300, 25);
    EXPECT_TRUE(read.Rebuild());
    expectBox(id, {1000, 0, 0}, {1025, 700, 300}, "another size");

    // The entity is moved behind the back of the object, so the board has to be read again before
    // it is rebuilt; otherwise it would return to its former place.
    AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->transformBy(AcGeMatrix3d::translation({0, 0, 50}));
    ASSERT_TRUE(read.FromObjectId(id));
    EXPECT_TRUE(read.Rebuild());
    expectBox(id, {1000, 0, 50}, {1025, 700, 350}, "moved");

    // Twice the size about the low corner: 25 becomes 50, 700 becomes 1400, and 300 becomes 600,
    // which ends at z 650. A rebuild must keep the doubled size.
    AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->transformBy(AcGeMatrix3d::scaling(2, {1000, 0, 50}));
    ASSERT_TRUE(read.FromObjectId(id));
    expectBox(id, {1000, 0, 50}, {1050, 1400, 650}, "scaled");
    EXPECT_TRUE(read.Rebuild());
    expectBox(id, {1000, 0, 50}, {1050, 1400, 650}, "scaled and rebuilt");

    // The mirror is the plane x = 1000, so 1000 to 1050 becomes 950 to 1000, and a rebuild must
    // not flip the board back.
    AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)
        ->transformBy(AcGeMatrix3d::mirroring({1000, 0, 0}, {1, 0, 0}));
    ASSERT_TRUE(read.FromObjectId(id));
    expectBox(id, {950, 0, 50}, {1000, 1400, 650}, "mirrored");
    EXPECT_TRUE(read.Rebuild());
    expectBox(id, {950, 0, 50}, {1000, 1400, 650}, "mirrored and rebuilt");

    // The place, size and mirroring must outlast the change of style too.
    read.style = Kiv::Board_Style::Rectangle;
    EXPECT_TRUE(read.Rebuild());
    expectBox(id, {950, 0, 50}, {1000, 1400, 650}, "a rectangle again");
}

TEST_F(LibraryBoards, StayAsTheyWereWithoutAUsableDrawing) {
    choose("plain.dwg");
    expectBox(board.id, {1000, 0, 0}, {1018, 600, 400}, "no size in the drawing");
    // Nothing of the rejected drawing is left behind.
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 1);
    // The field of the fixture's board was set by choose, so what the drawing stores is read into
    // another board.
    GeneralBoard stored;
    ASSERT_TRUE(stored.FromObjectId(board.id));
    EXPECT_EQ(stored.style, Kiv::Board_Style::Rectangle);
}

TEST_F(LibraryBoards, AreMadeAnewInAGroupOfTheirOwn) {
    choose("louvre.dwg");
    // Without an id the board has no entity to replace, so the rebuild makes a new one, which
    // needs its own group and layer.
    board.SetId({});
    ASSERT_TRUE(board.Rebuild());
    expectBox(board.id, {1000, 0, 0}, {1018, 600, 400}, "new");
    AcDbObjectIdArray groups;
    kiv_GetOneObject_AllGroups(board.id, groups);
    EXPECT_EQ(groups.size(), 1);
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(board.id)->layer(), "Board");
}

} // namespace
