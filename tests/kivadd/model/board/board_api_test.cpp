/*
 * Exercises the free functions through which other modules make, change, question and draw boards
 * by entity id alone. Boards are created in the working database and judged by their volume, by
 * the geometry handed back or by the number of entities left in the drawing. Questions to the user
 * are answered by prepared input, where the order of the answers has to match the order of the
 * calls. The last tests cover the register of documents, which needs a drawing that has been
 * saved.
 */
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/board/shape/board_graphics.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/entity_sizes.h"

namespace {

// The origin and a point on each axis. They give directions only: a board of 600 has its X point
// at 100.
const AcGePoint3d kO{}, kOnX{100, 0, 0}, kOnY{0, 100, 0}, kOnZ{0, 0, 100};

class BoardApi : public Drawing {
protected:
    static AcDbObjectId makeBoard() { return kiv_MakeBoard("頂板", 600, 400, 18, kO, kOnX, kOnY, kOnZ, 3); }
};

} // namespace

TEST_F(BoardApi, BoardsAreMadeAskedAndChanged) {
    const AcDbObjectId id = makeBoard();
    ASSERT_FALSE(id.isNull());
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(id)->colorIndex(), 3);
    double L, W, H;
    AcGePoint3d p0, p1, p2, p3;
    ASSERT_TRUE(kiv_GetBdSizePoints(id, L, W, H, p0, p1, p2, p3));
    EXPECT_EQ((std::vector{L, W, H}), (std::vector{600.0, 400.0, 18.0}));
    // Changes the entity in place, so the same id is measured afterwards.
    kiv_ModifyBoard(id, 700, 300, 25, kO, kOnX, kOnY, kOnZ);
    EXPECT_NEAR(volumeOf(id), 700 * 300 * 25, 1e-3);
    // A size that isn't positive gives a null id, and an entity that is no board makes the query
    // return false.
    EXPECT_TRUE(kiv_MakeBoard("", 600, -1, 18, kO, kOnX, kOnY, kOnZ, 0).isNull());
    EXPECT_FALSE(kiv_GetBdSizePoints(kiv_MakePoint({}, "0"), L, W, H, p0, p1, p2, p3));

    std::unique_ptr<Board> board;
    EXPECT_TRUE(kiv_pd_GetBoardPtr(id, board));
    EXPECT_EQ(kiv_GetPartName(*board), "頂板");
    // Takes the pointer by reference and leaves it empty.
    kiv_DeletepBoard(board);
    EXPECT_FALSE(board);
}

TEST_F(BoardApi, OutlinesAndSectionsGiveTheMissingSizes) {
    AcDbObjectId outline = AcDbDatabase::working().append(kiv_MakeRect(300, 200));
    // Only the thickness is passed; length and width come from the 300 x 200 outline.
    const AcDbObjectId top = kiv_MakeBoardByContour("檯面", 25, kO, kOnX, kOnY, kOnZ, outline);
    EXPECT_NEAR(volumeOf(top), 300 * 200 * 25, 1e-3);
    const AcDbObjectId section = AcDbDatabase::working().append(kiv_MakeRect(120, 30));
    // Here the section supplies 120 and 30, and only the length of 500 is passed.
    const AcDbObjectId rail =
        kiv_MakeBoardBySection("線條", 0, 500, kO, kOnX, kOnY, kOnZ, true, true, true, section);
    EXPECT_NEAR(volumeOf(rail), 120 * 30 * 500, 1e-3);

    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    ASSERT_TRUE(kiv_GetPlineAntiClockVertex(outline, points, corners));
    EXPECT_EQ(points.size(), 5) << "the four corners and the first again";

    std::unique_ptr<Board> board;
    ASSERT_TRUE(kiv_pd_GetBoardPtr(rail, board));
    Kiv::Board_Style style;
    kiv_getBoardStyle(*board, style);
    EXPECT_EQ(style, Kiv::Board_Style::RandomSect);
    AcDbObjectId copy;
    bool edge1 = false;
    // Hands out an entity with the section placed at the origin, whose box can therefore be
    // compared with the size of the rectangle. The flag starts as false, so finding it true shows
    // that it was set from the board.
    ASSERT_TRUE(kiv_GetBdSectionId(*board, copy, edge1));
    AcDbExtents box;
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(copy)->getGeomExtents(box));
    EXPECT_TRUE(edge1 && box.minPoint.isEqualTo({}, {1e-6, 1e-6}) &&
                box.maxPoint.isEqualTo({120, 30, 0}, {1e-6, 1e-6}));
}

TEST_F(BoardApi, HolesAlongOutlinesBelowTheBoard) {
    // Raises the board to 800 while the outlines stay at height 0, so a hole must go through the
    // board whatever the height of its outline.
    const AcGeVector3d up{0, 0, 800};
    const AcDbObjectId top = kiv_MakeBoard("台面", 600, 400, 18, kO + up, kOnX + up, kOnY + up, kOnZ + up, 0);
    const auto outline = [](double size) { return AcDbDatabase::working().append(kiv_MakeRect(size, size)); };
    kiv_MakeCaveOnBoard(top, {outline(100)});
    EXPECT_NEAR(volumeOf(top), (600 * 400 - 100 * 100) * 18, 1e-3);
    // The outline is erased once it has been used, which leaves the board alone in the drawing.
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 1);

    const AcDbObjectId tooLarge = outline(700); // nothing of the board would be left
    // A cut that would remove the whole board is refused: the earlier hole stays the only one, and
    // the outline isn't erased, so there are two entities.
    kiv_MakeCaveOnBoard(top, {tooLarge});
    EXPECT_NEAR(volumeOf(top), (600 * 400 - 100 * 100) * 18, 1e-3);
    EXPECT_FALSE(tooLarge.isErased());
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 2);
}

TEST_F(BoardApi, HolesStayWithTheBoardTheyWereCutInto) {
    constexpr double kWhole = 600 * 400 * 18, kHole = 100 * 100 * 18;
    const auto cut = [](AcDbObjectId board) {
        kiv_MakeCaveOnBoard(board, {AcDbDatabase::working().append(kiv_MakeRect(100, 100))});
    };
    GeneralBoard maker; // of several boards, as the builders of furniture keep one
    maker.SetValue(600, 400, 18, kO, kOnX, kOnY, kOnZ);
    ASSERT_TRUE(maker.Rebuild());
    // The cut goes by the id, and the maker isn't told about it. The following Rebuild of the same
    // entity must still keep the hole.
    cut(maker.id);
    ASSERT_TRUE(maker.Rebuild());
    EXPECT_NEAR(volumeOf(maker.id), kWhole - kHole, 1e-3);
    // With an empty id the next Rebuild makes a new entity. The hole belonged to the old one and
    // must not follow.
    maker.SetId({});
    ASSERT_TRUE(maker.Rebuild());
    EXPECT_NEAR(volumeOf(maker.id), kWhole, 1e-3);

    cut(maker.id);
    // Loading the board brings its holes into the maker, so from here on new entities get them
    // too.
    ASSERT_TRUE(maker.FromObjectId(maker.id)); // but copies of a board have its holes
    // Twice, because making the first copy must not use up the holes that were loaded.
    for (int copies = 0; copies < 2; ++copies) {
        maker.SetId({});
        ASSERT_TRUE(maker.Rebuild());
        EXPECT_NEAR(volumeOf(maker.id), kWhole - kHole, 1e-3);
    }
}

TEST_F(BoardApi, HolesWithTheFootprintOfADrawing) {
    AcDbDatabase sink;
    // The tags are written in different cases on purpose; they are found regardless of it.
    for (const auto& [tag, text] : {std::pair{"Length", "100"}, {"WIDTH", "50"}, {"height", "20"}}) {
        auto definition = std::make_unique<AcDbAttributeDefinition>();
        definition->tag = tag;
        definition->textString = text;
        sink.append(std::move(definition));
    }
    // Saved in kivdat, where the function finds it by its bare file name.
    ASSERT_TRUE(sink.save(path("kivdat/sink.dwg")));
    double length = 0, width = 0, height = 0;
    EXPECT_TRUE(kiv_GetDwgDimByName("sink.dwg", length, width, height));
    EXPECT_EQ((std::vector{length, width, height}), (std::vector{100.0, 50.0, 20.0}));

    const AcDbObjectId id = makeBoard();
    // Inserted at (200, 100) with a scale of 2 along X and 1 along Y, not turned. The footprint of
    // 100 x 50 becomes 200 x 50, and the hole goes through the whole thickness.
    run("INSERT\nsink.dwg\n200,100\n2\n1\n0\n");
    const AcDbObjectId inserted = AcDbDatabase::working().lastEntity();
    kiv_MakeHoleByEnt(id, inserted);
    EXPECT_NEAR(volumeOf(id), (600 * 400 - 200 * 50) * 18, 1e-3);

    std::unique_ptr<Board> board;
    ASSERT_TRUE(kiv_pd_GetBoardPtr(id, board));
    // Counted beforehand to show that asking for the holes adds nothing to the drawing.
    const size_t entities = AcDbDatabase::working().entities().size();
    std::vector<tagBDCaveData> caves;
    kiv_GetCaveData(*board, caves);
    ASSERT_EQ(caves.size(), 1);
    // The outline of the hole is closed and has the inserted size: 2 * (200 + 50) = 500.
    EXPECT_NEAR(caves[0].line.length(), 2 * (200 + 50), 1e-6);
    EXPECT_EQ(AcDbDatabase::working().entities().size(), entities);
}

// What a module that knows no part class can ask the user about a board, and show him on it.
TEST_F(BoardApi, FacesAndEdgesByTheEntityAlone) {
    const AcDbObjectId id = makeBoard(), point = kiv_MakePoint({}, "0");
    int face = 0;
    // Each N moves on to the next face and Y accepts, so two refusals lead to face 3.
    withAnswers("N\nN\nY", [&] { EXPECT_TRUE(kiv_GetFaceNo(id, face, 0)); });
    EXPECT_EQ(face, 3);
    EXPECT_TRUE(kiv_GetBdFaceNoByNormal(id, AcGeVector3d::kZAxis, face));
    EXPECT_EQ(face, 5);
    EXPECT_FALSE(kiv_GetBdFaceNoByNormal(point, AcGeVector3d::kZAxis, face));

    AcGePoint3d origin, x, y, out, start, end;
    // Face 5 is the upper one, as its normal above shows, so its origin lies at the thickness of
    // 18.
    ASSERT_TRUE(kiv_GetBdFaceCords(id, 5, origin, x, y, out));
    EXPECT_EQ(origin, AcGePoint3d(0, 0, 18));
    withAnswers("N\nN\nY", [&] { EXPECT_TRUE(kiv_GetRandomEdgeFace(id, true, origin, x, y, out)); });
    EXPECT_LT((out - origin).y, 0) << "the first edge comes after the two faces";
    // One refusal leads to the second edge of the outline, along the side at x = 600. The points
    // found are used again below.
    withAnswers("N\nY", [&] { EXPECT_TRUE(kiv_GetRandomBdEdge(id, start, end)); });
    EXPECT_EQ(start, AcGePoint3d(600, 0, 0));
    EXPECT_EQ(end, AcGePoint3d(600, 400, 0));

    bool top = true, edgeWay = false, outlineWay = false;
    // In each question the space bar turns the choice over and enter accepts it. The flags start
    // as true, false, false and must all end reversed.
    withAnswers("<space>\n<enter>\n<space>\n<enter>\n<space>\n<enter>", [&] {
        kiv_SelectBdPosFace("\n面?", id, top);
        kiv_SelectNormalBdEdgeFixDir(id, 1, edgeWay);
        kiv_SelectRandomBdEdgeFixDir(id, start, end, outlineWay);
    });
    EXPECT_TRUE(!top && edgeWay && outlineWay);

    // Leftovers of the questions above would otherwise count as something drawn.
    clearTemporaryVectors();
    // Drawing must both appear when switched on and vanish when switched off. Each call has to
    // leave the screen empty, or the next one would start with its vectors.
    const auto shows = [](const std::function<void(bool)>& draw) {
        draw(true);
        const bool isShown = !temporaryVectors().empty();
        draw(false);
        return isShown && temporaryVectors().empty();
    };
    EXPECT_TRUE(shows([&](bool on) { kiv_GrDraw_Cords(id, true, true, on); }));
    EXPECT_TRUE(shows([&](bool on) { kiv_GrDraw_PosFace(id, on); }));
    EXPECT_TRUE(shows([&](bool on) { kiv_GrDraw_EdgeNo(id, on); }));
    EXPECT_TRUE(shows([&](bool on) { kiv_GrdrawFaceOrEdge(id, 5, {}, {}, on ? 1 : 0); }));
    EXPECT_TRUE(shows([&](bool on) { kiv_GrdrawBdSixFaceCords(id, 5, on ? 3 : 0, on ? 2 : 0); }));

    // The length runs upwards from z = 18, the upper face of the first board, and the thickness
    // along X, so the two boards touch there.
    const AcDbObjectId side =
        kiv_MakeBoard("旁板", 700, 400, 18, {0, 0, 18}, {0, 0, 100}, {0, 100, 18}, {100, 0, 18}, 0);
    EXPECT_TRUE(kiv_GetBoardFixFace(id, side, face)) << "a side stands on the board";
    EXPECT_EQ(face, 4);
}

TEST_F(BoardApi, DocumentsAreRegisteredBesideTheirDrawing) {
    QString document = "/reports/list.xls";
    // The drawing gets a file and a name first, so that registering doesn't have to ask where to
    // save it.
    ASSERT_TRUE(AcDbDatabase::working().save(path("cabinet.dwg")));
    AcDbDatabase::working().setFileName(path("cabinet.dwg"));
    withAnswers("", [&] { // the register is missing at first, which a message says
        EXPECT_TRUE(kiv_WriteDocument("明細表", false, "", "xls", document));
        EXPECT_TRUE(kiv_WriteDocument("明細表", false, "", "xls", document));
    });
    const QString line = path("CABINET.DWG").toUpper() + ",明細表,/reports/list.xls";
    const QStringList lines =
        QString::fromUtf8(read("kivdat/KivDocument.dat")).split('\n', Qt::SkipEmptyParts);
    // Registering the same document twice gives two lines; repeated entries aren't merged.
    ASSERT_EQ(lines.size(), 2);
    // The part after the first comma is compared in full, the path of the drawing only by its end.
    EXPECT_EQ(lines[0].section(',', 1), line.section(',', 1));
    EXPECT_TRUE(lines[0].section(',', 0, 0).endsWith("CABINET.DWG"));
    // Without a document name nothing can be registered.
    document.clear();
    EXPECT_FALSE(kiv_WriteDocument("明細表", false, "", "xls", document));
}

TEST_F(BoardApi, ADrawingIsRegisteredWithTheExtensionThatItHas) {
    QString document = "/reports/list.xls", name, place;
    bool saved = false;
    run("SAVEAS\n" + path("Cabinet.dxf") + "\n");
    // The name comes back in capitals and without its extension, while the register keeps the full
    // path with .DXF and doesn't assume .DWG.
    kiv_GetCurrentDwgName(name, place, saved);
    EXPECT_EQ(name, "CABINET");
    withAnswers("", [&] { EXPECT_TRUE(kiv_WriteDocument("明細表", false, "", "xls", document)); });
    EXPECT_EQ(QString::fromUtf8(read("kivdat/KivDocument.dat")).section(',', 0, 0),
              path("Cabinet.dxf").toUpper());
}

TEST_F(BoardApi, ADrawingThatCannotBeSavedRegistersNoDocument) {
    QString document = "/reports/list.xls";
    // A drawing without a name makes the function ask for a file. The folder in the answer doesn't
    // exist, so saving fails.
    const Script windows({"[file] " + path("no such folder/cabinet.dwg")});
    EXPECT_FALSE(kiv_WriteDocument("明細表", false, "", "xls", document));
    // The answer was used up, so the refusal came after the question and not before it.
    EXPECT_TRUE(windows.lines.isEmpty());
    // The failed save must leave no trace: no register is created, and the drawing doesn't take on
    // the name that couldn't be written.
    EXPECT_EQ(read("kivdat/KivDocument.dat"), "(no file)");
    EXPECT_EQ(AcDbDatabase::working().fileName(), "");
}
