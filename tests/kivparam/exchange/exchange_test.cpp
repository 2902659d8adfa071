/*
 * Checks the commands that carry boards, cabinets, worktops and quotations to and from text files
 * with fields parted by '^'. A test writes such a file, imports it by script into the working
 * drawing and looks at the resulting entities, whose index follows the order of the lines that
 * built something. The drawing lasts from one run to the next within a test, so imports add up
 * there. Quotations travel with the imported entities and are checked through the file that their
 * export writes.
 */
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivparam/units/unit_library.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/platform/geometry/near.h"
#include "tests/support/test_root.h"
#include "tests/support/workbooks.h"

namespace {

struct Exchange : Installed {
    QString import(const QString& command, const QStringList& lines, const QString& more = {}) {
        write("in.txt", lines.join('\n').toUtf8());
        return run(command + "\n[file] " + path("in.txt") + '\n' + more);
    }

    // The place answers the question where the import goes, and is given in the user coordinate
    // system. Files for ImportFromZel need another heading and use import directly.
    QString importLayout(QStringList lines, const QString& place = "0,0,0") {
        lines.prepend("%ZelUnitToKiv02%");
        return import("ImportUnitFromZel", lines, place);
    }

    // Of the quotation that the drawing gives after the script.
    std::string quantity(const QString& script) {
        // An earlier export would otherwise be taken for the new one when the command writes
        // nothing. Line ends don't part fields, so field 7 of the whole text is the quantity in
        // the first row of the first group.
        QFile::remove(path("drive_c/zeltokiv.txt"));
        run(script + "\nExportZelQuoDataToXls");
        return QFile::exists(path("drive_c/zeltokiv.txt"))
                   ? QString(read("drive_c/zeltokiv.txt")).section('^', 7, 7).toStdString()
                   : "none";
    }

    static AcDbObjectIdArray all() { return AcDbDatabase::working().entities(); }

    // Lists the layers first, as name/type/thickness, then the bands with the two corners between
    // which each runs. The id must be that of a board.
    static std::string materials(AcDbObjectId id) {
        const std::unique_ptr<Board> board = openAs<Board>(id);
        QStringList texts;
        for (const tagBoardMat& layer : board->boardMats)
            texts << layer.name + '/' + layer.m_type + '/' + layer.thickness;
        for (const tagEdgeMat& band : board->edgeMats)
            texts << QString("%1/%2/%3-%4").arg(band.name, band.thickness).arg(band.from).arg(band.to);
        return texts.join(' ').toStdString();
    }

    static void expectBox(AcDbObjectId id, AcGePoint3d low, AcGePoint3d high) {
        const Body body(id);
        EXPECT_THAT(body.extents.minPoint, Near(low));
        EXPECT_THAT(body.extents.maxPoint, Near(high));
    }

    // Two sides, the left one named as older programs wrote it.
    void addCabinetToLibrary() {
        // The library is emptied and not read, so this cabinet is the only one in it. Its
        // parameters are all 1, so any real size found later must come from the imported line.
        write("kivdat/ParamUnitLib.dat", "");
        ParamUnitLib library;
        Param_Unit& unit = library.units.emplace_back();
        unit.type = "Cabinet";
        unit.name = "B2";
        unit.parameters = {{"w", 1}, {"D", 1}, {"H", 1}};
        for (const auto& [name, x] : {std::pair{"酘籥啣", "0"}, {"右旁板", "W-18"}}) {
            Param_Board& side = unit.boards.emplace_back(
                Param_Board{.length = "D", .width = "H", .thickness = "18", .basePoint = {x, "0", "0"}});
            side.name = name;
            side.partNo = "S";
            side.edgeMats = {{{.name = "紙", .thickness = "1"}, 0, 1}};
        }
        ASSERT_TRUE(library.WriteData());
    }
};

// After the three sizes come the origin and one point on each axis. This board is 400 along x, 700
// along z and 18 against y, so it fills 0,-18,0 to 400,0,700.
const QString kSingleBoard = "1^P7^橡木^400^700^18^0^0^0^1^0^0^0^0^1^0^-1^0^^^^^0^0^0^0^-";

TEST_F(Exchange, BoardsAreExportedWithFrameShapeAndOutline) {
    run("GeneralBd\n[162] 1054=方形 1011=600 1003=400 1004=18 OK\n10,20,30\n"
        "GeneralBd\n[162] 1054=圓形 1011=600 OK\n0,0,0\nLINE\n0,0\n5,5\n<enter>\n"
        "ExportBdToZel\nall\n[file] " +
        path("out"));
    const QStringList lines = QString(read("out.txt")).remove('\r').split('\n', Qt::SkipEmptyParts);
    ASSERT_EQ(lines.size(), 3);
    EXPECT_EQ(lines[0], "%KivToZel01%");
    // After the sizes and the origin come points 100 along each axis: 110,20,30 for x. Field 16 is
    // 0 here and 1 for the round board, and the outline repeats its first corner at the end.
    EXPECT_EQ(lines[1].section('^', 1).remove(".000000").toStdString(),
              "600^400^18^10^20^30^110^20^30^10^120^30^10^20^130^0^"
              "10^20^30^610^20^30^610^420^30^10^420^30^10^20^30^");
    EXPECT_EQ(lines[2].section('^', 16, 16), "1");
}

TEST_F(Exchange, ImportedBoardsStandWhereTheFileSaysAndBadLinesCostOnlyThemselves) {
    // The triples after the thickness are an origin and points, not directions. Seen from 1000,0,0
    // they lead along y, z and x, so the board stands upright with its thickness along x.
    const QString upright = "^18^1000^0^0^1000^1^0^1000^0^1^1001^0^0^";
    import("ImportFromZel",
           {"%zeltokiv01%", "短^1^2", "層板^中纖板^600^400^18^0^0^50^1^0^50^0^1^50^0^0^51^0.5^0^-1^2^2.7^",
            "無邊^中纖板^0^0" + upright + "0^0^0^0^0^1000^0^0",
            "無向^中纖板^0^0^18^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^0^9^0^0^9^9^0",
            "三角^刨花板^0^0" + upright + "1^1^1^1^0^1000^100^50^1000^400^50^1000^100^250"});
    // Nothing comes of the line with too few fields, the one with neither sizes nor a full
    // outline, and the one whose axis points all fall on the origin.
    ASSERT_EQ(all().size(), 2u) << "and no helper line";
    expectBox(all()[0], {0, 0, 50}, {600, 400, 68});
    // Of the thicknesses 0.5, 0, -1 and 2, only the first and the last give a band.
    EXPECT_EQ(materials(all()[0]), "中纖板/纖維板/18 封邊帶/0.5/0-1 封邊帶/2/3-0");
    expectBox(all()[1], {1000, 100, 50}, {1018, 400, 250});
    EXPECT_NEAR(Body(all()[1]).volume, 300 * 200 / 2 * 18, 1e-3);
    EXPECT_EQ(materials(all()[1]), "刨花板/纖維板/18");

    // A single undo has to take back the whole import.
    run("U");
    EXPECT_TRUE(all().empty());
}

TEST_F(Exchange, BoardsWithLeftHandedFramesKeepTheirPlaceAndTheirBands) {
    // The x and y axes would give a normal along +z, but the third point lies at -z. The boards
    // must therefore reach from 0 down to -18 without being mirrored in their plane.
    const QString downwards = "^600^400^18^0^0^0^1^0^0^0^1^0^0^0^-1^";
    import("ImportFromZel", {"%ZelToKiv01%", "層板^中纖板" + downwards + "1^2^0^0^1",
                             "三角^中纖板" + downwards + "0^0^0^0^0^100^50^0^400^50^0^100^250^0"});
    ASSERT_EQ(all().size(), 2u);
    expectBox(all()[0], {0, 0, -18}, {600, 400, 0});
    expectBox(all()[1], {100, 50, -18}, {400, 250, 0});
    std::vector<AcGePoint3d> corners;
    openAs<Board>(all()[1])->GetRealRandomContourVertex(corners);
    EXPECT_THAT(corners, testing::Contains(Near(AcGePoint3d(100, 250, 0))));
    openAs<Board>(all()[0])->GetRealRandomContourVertex(corners);
    // The band of 2 is second in the line but runs from corner 3 to 0, because the corners of such
    // a board are numbered so that corner 3 is at 600,400.
    EXPECT_EQ(materials(all()[0]), "中纖板/纖維板/18 封邊帶/1/0-1 封邊帶/2/3-0");
    EXPECT_THAT(corners.at(3), Near(AcGePoint3d(600, 400, 0))) << "the thick band is at the far end";
}

TEST_F(Exchange, ADoorWithALeftHandedFrameHasItsHandleInFront) {
    importLayout({"1^P8^橡木^400^700^18^0^0^0^1^0^0^0^0^1^0^1^0^^^^^1^100^600^0^ls-96"});
    ASSERT_EQ(all().size(), 2u);
    expectBox(all()[0], {0, 0, 0}, {400, 18, 700});
    double size = 0;
    AcGePoint3d low, high;
    // The three sizes don't matter here, so one variable takes them all. The handle is centred on
    // 100,600 and reaches y = 48, which is 30 past the door's face at 18.
    kiv_GetObjectExtentDim(all()[1], size, size, size, low, high);
    EXPECT_THAT(low, Near(AcGePoint3d(40, 0, 595)));
    EXPECT_THAT(high, Near(AcGePoint3d(160, 48, 605)));
}

TEST_F(Exchange, LinesWithoutDirectionsOrBeyondAllMeasureBuildNothing) {
    const QString rest = "^^^^0^0^^^^^^^-";
    // The first cabinet has no axes and the second has both on one line, so neither spans a plane.
    // The next three have a size or position beyond all measure; in the last line only the handle
    // has.
    importLayout({"0^單門柜^白^500^420^700^0^0^0^0^0^0^0^0^0" + rest,
                  "0^單門柜^白^500^420^700^0^0^0^1^0^0^2^0^0" + rest,
                  "0^單門柜^白^1e300^420^700^0^0^0^1^0^0^0^1^0" + rest,
                  "1^P^白^400^700^18^1e30^0^0^2e30^0^0^1e30^1^0^1e30^0^1^^^^^0^0^0^0^-",
                  "2^石^40^0^1e12^0^100^1e12^0^0^1000000000100^0",
                  "1^P^白^400^700^18^0^0^0^1^0^0^0^1^0^0^0^1^^^^^1^1e300^600^0^ls-96"});
    EXPECT_EQ(all().size(), 1u) << "the last door, without its handle";
}

// The second byte of 回 is that of '^'.
TEST_F(Exchange, AFileInTheTraditionalCodePageIsRead) {
    // The first '^' after the byte a6 belongs to the character and the second one parts the
    // fields. Splitting the bytes before decoding them would break the name and shift the fields.
    write("in.ktf", "%ZelUnitToKiv02%\r\n2^\xa6^^40^0^0^0^90^0^0^0^90^0^\r\n");
    run("ImportUnitFromZel\n[file] " + path("in.ktf") + "\n<esc>");
    ASSERT_EQ(all().size(), 1u) << "it stays when it isn't moved";
    EXPECT_EQ(materials(all()[0]), "回/其它人造板/40");
    run("U");
    EXPECT_TRUE(all().empty());
}

TEST_F(Exchange, AFileOfAnotherKindIsRefused) {
    for (const char* command : {"ImportFromZel", "ImportUnitFromZel"}) {
        // The board line is valid, so a command that overlooked the heading would build something.
        EXPECT_TRUE(import(command, {"%KivToZel01%", kSingleBoard}).contains("文件格式不對!"));
        EXPECT_TRUE(import(command, {}).contains("文件格式不對!"));
    }
    EXPECT_TRUE(all().empty());
}

TEST_F(Exchange, ACabinetOfTheLibraryIsSizedPlacedAndDressed) {
    addCabinetToLibrary();
    run("GeneralBd\n[162] OK\n0,0,0\nUCS\n3\n0,0,500\n1,1,500\n-1,1,500");
    // Its width runs along y, its depth against x.
    importLayout({"0^none^白^1^1^1^0^0^0^1^0^0^0^1^0^^^^0^0^^^^^^^-",
                  "0^b2^白^800^600^700^0^0^0^0^1^0^-1^0^0^^^^0^3^胡桃^PVC^^^^^-"},
                 "0,0,-400");
    ASSERT_EQ(all().size(), 3u);
    EXPECT_EQ(materials(all()[0]), "") << "it was there before";
    // The place of -400 counts from the user origin at z = 500, hence 100. The turned user axes
    // don't turn the cabinet.
    expectBox(all()[1], {0, 0, 100}, {580, 18, 800});
    // The width of 800 makes W-18 come to 782, although the parameter is stored as w.
    expectBox(all()[2], {0, 782, 100}, {580, 800, 800});
    // The file renames the band from 紙 to PVC, but its thickness and corners stay those of the
    // library.
    EXPECT_EQ(materials(all()[1]), "胡桃/面材/0.3 中纖板/纖維板/18 胡桃/面材/0.3 PVC/1/0-1");
    EXPECT_EQ(materials(all()[2]), "胡桃/面材/0.3 中纖板/纖維板/18 胡桃/面材/0.3 PVC/1/0-1");
    EXPECT_EQ(openAs<Board>(all()[1])->name, "左旁板");
    // The prefix is the name as the file writes it, b2, though the library has B2.
    EXPECT_EQ(openAs<Board>(all()[2])->partNo, "b2-S");
}

TEST_F(Exchange, DrawingsSingleBoardsAndWorktopsAreImported) {
    run("GeneralBd\n[162] 1054=方形 1011=600 1003=400 1004=18 OK\n0,0,0\nSAVEAS\n" + path("LIB/case.dwg") +
        "\nNEW\nUCS\n3\n0,0,0\n1,0,0\n0,0,1");
    const QString withHandle = "1^P8^橡木^400^700^18^0^0^0^1^0^0^0^0^1^0^-1^0^^^^^1^200^600^0^ls-96";
    importLayout({"0^case^白^0^0^0^100^0^0^100^1^0^0^0^0^^^^1^4^胡桃^PVC^^^^^-",
                  "2^石^40^50^60^900^1050^60^900^1050^660^900^50^660^900", "2^石", kSingleBoard, withHandle});
    ASSERT_EQ(all().size(), 5u);
    // Seen from 100,0,0 the axis points lead along y and against x. One is 1 away and the other
    // 100, yet the drawing keeps its size: only the direction counts.
    expectBox(all()[0], {-300, 0, 0}, {100, 600, 18});
    EXPECT_EQ(materials(all()[0]), "胡桃/面材/0.3 中纖板/纖維板/18 胡桃/面材/0.3");
    // The corners are given at z = 900, but the worktop is expected to lie on z = 0.
    expectBox(all()[1], {50, 60, 0}, {1050, 660, 40});
    EXPECT_EQ(materials(all()[1]), "石/其它人造板/40");
    expectBox(all()[2], {0, -18, 0}, {400, 0, 700});
    EXPECT_EQ(openAs<Board>(all()[2])->name, "面板(橡木)");
    EXPECT_EQ(openAs<FurniturePart>(all()[4])->ClassName(), "FURHandle");
}

TEST_F(Exchange, QuotationRowsOfAllImportsAreMergedAndGrouped) {
    importLayout({kSingleBoard, "%START qtdata%", "柜體^地柜^A1^600^白^-^2^個^100.5",
                  "五金^拉手^H^96^銀^-^4^只^3.125", "柜體^少一欄^A1^600^白^2^個^1", "%start qtdata%"});
    // No closing mark follows, so the rows run to the end of the file. A1 and a1 merge into 2 + 3
    // = 5, while the price of 90 keeps its own row.
    importLayout({kSingleBoard, "%start qtdata%", "柜體^地柜^a1^600^白^-^3^個^100.5",
                  "柜體^地柜^A1^600^白^-^1^個^90"});
    run("ExportZelQuoDataToXls");
    EXPECT_EQ(read("drive_c/zeltokiv.txt").replace('\r', "").toStdString(),
              "柜體^2\n1^地柜^A1^600^白^-^5^個^100.50^502.50^\n2^地柜^A1^600^白^-^1^個^90.00^90.00^\n"
              "五金^1\n1^拉手^H^96^銀^-^4^只^3.12^12.50^\n");
    const size_t opened = recordedCalls().size();
    // The price 3.125 is shown as 3.12, but the amount is 4 * 3.125 = 12.5. The total is 502.5 +
    // 90 + 12.5 = 605.
    EXPECT_EQ(
        rowsOfWorkbook(lastOpenedFile()).mid(2),
        QStringList({"柜體", "#1|地柜|A1|600|白|-|#5|個|#100.5|#502.5", "#2|地柜|A1|600|白|-|#1|個|#90|#90",
                     "五金", "#1|拉手|H|96|銀|-|#4|只|#3.12|#12.5", "合計|||||||||#605"}));

    QFile::remove(path("drive_c/zeltokiv.txt"));
    // A folder under the name of the text file makes writing fail, and then no workbook may be
    // opened.
    QDir().mkdir(path("drive_c/zeltokiv.txt"));
    EXPECT_TRUE(run("ExportZelQuoDataToXls").contains("無法生成文件"));
    EXPECT_EQ(recordedCalls().size(), opened) << "the workbook would show an earlier quotation";
}

const QStringList kTwoPieces{kSingleBoard, kSingleBoard, "%start qtdata%", "柜體^地柜^A1^600^白^-^2^個^100"};

TEST_F(Exchange, AQuotationLastsAsLongAsAnyOfItsPartsAndCopiesDoNotDoubleIt) {
    EXPECT_EQ(quantity(""), "none");
    importLayout(kTwoPieces);
    // The copy and the mirrored piece become the third and fourth entity. Erasing all but the
    // second must still leave the quotation, counted once.
    EXPECT_EQ(quantity("COPY\n$1\n0,0\n0,2000\nMIRROR\n$2\n0,0\n0,1\nN"), "2");
    EXPECT_EQ(quantity("ERASE\n$1 $3 $4"), "2");
    importLayout(kTwoPieces);
    EXPECT_EQ(quantity("SAVEAS\n" + path("two.dxf") + "\nNEW\nOPEN\n" + path("two.dxf")), "4")
        << "the same cabinets in another room";
    EXPECT_EQ(quantity("ERASE\nall"), "none");
}

// They add up the rows of all entities that have any.
TEST_F(Exchange, OtherProgramsFindAQuotationOnOneEntity) {
    importLayout(kTwoPieces);
    run("COPY\nall\n0,0\n0,3000");
    EXPECT_EQ(AcDbDatabase::working().entitiesWithXData(kImportedQuotationData).size(), 1u);
    EXPECT_EQ(quantity("ERASE\n$1"), "2") << "the others have it too";
}

TEST_F(Exchange, AQuotationThatAnEarlierReleaseStoredOnManyEntitiesCountsOnce) {
    importLayout(kTwoPieces);
    importLayout(kTwoPieces);
    for (AcDbObjectId id : AcDbDatabase::working().entitiesWithXData(kSpareQuotationData)) {
        const AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite);
        ResbufList rows = entity->xData(kSpareQuotationData);
        // The first item of the extended data names the application it belongs to, so renaming it
        // moves the rows to the other name.
        rows.front().value = kImportedQuotationData;
        entity->setXData(rows);
        // An application name without any values after it removes the data stored under that name.
        entity->setXData({{XCode::Application, kSpareQuotationData}});
    }
    EXPECT_EQ(AcDbDatabase::working().entitiesWithXData(kImportedQuotationData).size(), 4u);
    // Four entities with a quantity of 2 each would add up to 8. Each of the two imports counts
    // once, although their rows are alike.
    EXPECT_EQ(quantity(""), "4");
}

TEST_F(Exchange, AVeryLongQuotationSurvivesSaving) {
    // All rows are alike and merge into one, so a single row lost in saving would show as less
    // than 70000.
    importLayout(QStringList{kSingleBoard, "%start qtdata%"} + QStringList(70000, "組^a^b^c^d^e^1^個^1"));
    run("SAVEAS\n" + path("long.dxf") + "\nNEW\nOPEN\n" + path("long.dxf") + "\nExportZelQuoDataToXls");
    EXPECT_TRUE(read("drive_c/zeltokiv.txt").contains("^70000^"));
}

} // namespace
