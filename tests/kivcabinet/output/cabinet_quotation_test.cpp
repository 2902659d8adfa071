/*
 * Checks the quotation of a kitchen: which cabinets and fittings are counted, at what price, and
 * what the user is told. Tests fill the set, draw it if fittings matter, and call quote, which
 * saves the set and runs the command for project p. The command leaves a text file, which rows
 * reads, and opens a workbook made from it. Objects are picked by their order in the drawing, as
 * $-2 for the last but one, so the order of the draw and insert commands matters.
 */
#include "kivadd/shell/system_parameters.h"
#include "tests/kivcabinet/saved_projects.h"
#include "tests/support/workbooks.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class CabinetQuotation : public SavedProjects {
protected:
    static CabinetCell groundCell(double width) { return cell(width, "KG-80", "K0101"); }

    // Replaces the set by what the command has saved. Since quote saves the set again, keeping the
    // old one would wipe the identities from the file and part the runs from their drawing.
    void draw(const QString& project) {
        save();
        run("RebuildCab\n[114] 1070=" + project + " 1004");
        set = saved(); // its runs have an identity now
    }
    // Saves first, so a change made to the set just before the call is quoted without being drawn.
    QString quote(const QString& answers) const {
        save();
        return run("CabQuo\n[114] 1070=p 報價\n" + answers);
    }
    // Without the path and the titles.
    std::vector<std::string> rows() const {
        std::vector<std::string> lines;
        for (const QString& line : QString(read(handOff)).split("\r\n", Qt::SkipEmptyParts).mid(2))
            lines.push_back(line.toStdString());
        return lines;
    }

    // The program itself calls this file c:\cabprice.txt.
    const QString handOff = "drive_c/cabprice.txt";
};

// A second cell is made from the first with one change and stands in a run of its own. Letter
// case, the order of the accessories and a note leave one item; a price, a quantity, a factor or a
// hundredth of a millimetre makes two. Replacing the basket by a second rail must count too,
// though each accessory of the second cell is then also found in the first.
TEST_F(CabinetQuotation, CellsAreOneItemWhenAllThatCostsIsEqual) {
    tagCabAsseData basket{.quantity = 1}, rail{.quantity = 2};
    basket.texts[tagTav_ProductInfo::Code] = "b1";
    CabinetCell first = groundCell(600);
    first.accessories = {basket, rail};
    const struct {
        void (*change)(CabinetCell&);
        int items;
    } cases[] = {{[](CabinetCell& c) { c.model = "kg-80", c.productCode = "k0101", c.doorStyle = 2; }, 1},
                 {[](CabinetCell& c) { std::swap(c.accessories[0], c.accessories[1]); }, 1},
                 {[](CabinetCell& c) { c.accessories[0].texts[tagTav_ProductInfo::Note] = "x"; }, 1},
                 {[](CabinetCell& c) { c.accessories[0].texts[tagTav_ProductInfo::UnitPrice] = "5"; }, 2},
                 {[](CabinetCell& c) { c.accessories[0].quantity = 3; }, 2},
                 {[](CabinetCell& c) { c.accessories[0] = c.accessories[1]; }, 2},
                 {[](CabinetCell& c) { c.priceFactor = 1.1; }, 2},
                 {[](CabinetCell& c) { c.width += 0.01; }, 2},
                 {[](CabinetCell& c) { c.depth += 0.01; }, 2},
                 {[](CabinetCell& c) { c.height += 0.01; }, 2}};
    for (const auto& c : cases) {
        CabinetCell second = first;
        c.change(second);
        set = {};
        addRun(set.groundRuns, "p", "a", {first});
        addRun(set.groundRuns, "p", "b", {second});
        quote("[116] OK");
        EXPECT_EQ(rows().at(0), std::to_string(c.items) + ",地柜") << &c - cases;
        // The first item holds both cells when they are alike, 3 - 1 = 2, and one of them when
        // they differ, 3 - 2 = 1.
        EXPECT_EQ(rows().at(1), "KG-80,K0101,地柜,670*600*550," + std::to_string(3 - c.items) + ",台,680.00");
    }
}

// The 3 heading the ground cabinets counts kinds, with the one that has no product, but only two
// rows follow it: a reader that trusted the number would run into the wall cabinets. The comma
// typed in the material comes out full-width, or it would start another column. The empty cell and
// the worktop of q appear nowhere.
TEST_F(CabinetQuotation, TheWorkbookIsMisledNeitherByACountNorByAComma) {
    CabinetCell dearer = groundCell(450.25), gap = cell(100);
    dearer.priceFactor = 1.25;
    gap.kind = CabinetCell::Empty;
    addRun(set.groundRuns, "p", "a", {groundCell(600), cell(500, "gone", "X"), gap, dearer, groundCell(600)})
        .worktopLength = 2280.4;
    addRun(set.wallRuns, "p", "a", {cell(800, "KW-80", "K0201")});
    addRun(set.groundRuns, "q", "a", {groundCell(600)}).worktopLength = 999;
    const std::string said = quote("[116] 材料=石英石,白 OK").toStdString();
    EXPECT_THAT(said, HasSubstr("仍按型號的單價計算: KG-80 寬 600. "))
        << "the others have a factor or its width";
    EXPECT_THAT(rows(), ElementsAre("3,地柜", "KG-80,K0101,地柜,670*600*550,2,台,680.00",
                                    "KG-80,K0101,地柜,670*450.3*550,1,台,850.00", "1,吊柜",
                                    "KW-80,K0201,吊柜,670*800*550,1,台,520.00", "1,配件",
                                    "台面,,石英石，白,1000*600*12,2.280,米,300.00"));
    EXPECT_TRUE(partOfWorkbook(lastOpenedFile()).contains("&amp;Lp&amp;R")) << "the project heads each page";
    // The factor makes 680 * 1.25 = 850 and the worktop 2.28 * 300 = 684, so the total is 1360 +
    // 850 + 520 + 684 = 3414.
    EXPECT_EQ(rowsOfWorkbook(lastOpenedFile()).join('\n').toStdString(),
              "廚柜報價單\n"
              "注意: 有 1 種柜單元沒有產品資料, 未計入合計.\n"
              "類別|型號|編碼|規格 (mm)|功能|單位|數量|單價 (元)|金額 (元)\n"
              "地柜|KG-80|K0101|670*600*550|地柜|台|#2|#680|#1360\n"
              "|KG-80|K0101|670*450.3*550|地柜|台|#1|#850|#850\n"
              "吊柜|KW-80|K0201|670*800*550|吊柜|台|#1|#520|#520\n"
              "配件|台面||1000*600*12|石英石，白|米|#2.28|#300|#684\n"
              "合計||||||||#3414");
}

TEST_F(CabinetQuotation, TheTermsAreKeptButNotWhatWasTypedBeforeTheSchemeChanged) {
    addRun(set.groundRuns, "p", "a", {groundCell(600), groundCell(600), groundCell(600)}).cells[1].kind =
        CabinetCell::Empty;
    // A cancelled dialog neither saves the terms nor writes the file.
    quote("[116] 1004 1064=1 Cancel");
    EXPECT_TRUE(saved() == set);
    EXPECT_FALSE(QFile::exists(path(handOff)));

    // Nothing is drawn where the kitchen was designed.
    EXPECT_THAT(quote("[116] 1015=999 1004 1064=650 OK").toStdString(), HasSubstr("報價不含水槽等配件"));
    // The 1.800 equals all three cells of 600, the empty one in the middle included.
    EXPECT_THAT(rows(), ElementsAre("1, 地柜", ",,,,1.800,米,650.00", "1,配件",
                                    "台面,,人造石,1000*600*12,0.000,米,300.00"));
    // These two are all that may differ in the saved set; the 999 typed earlier must have left no
    // trace.
    set.pricing = KitchenCabinetSet::ByLength;
    set.groundPrice = 650;
    EXPECT_TRUE(saved() == set);
}

TEST_F(CabinetQuotation, NoWorkbookOpensWithoutItsFileOrAFittingsProduct) {
    addRun(set.groundRuns, "p", "a", {groundCell(600)});
    const QString opened = lastOpenedFile();
    // A directory in the place of the file makes writing it fail.
    QDir().mkpath(path(handOff));
    EXPECT_THAT(quote("[116] OK").toStdString(), HasSubstr("無法生成文件 c:\\cabprice.txt"));
    EXPECT_EQ(lastOpenedFile(), opened);

    QDir().rmdir(path(handOff));
    ASSERT_TRUE(
        QFile::copy(path("LIB/家具設計圖庫/櫥柜/雙門吊柜800.dwg"), path("LIB/家具設計圖庫/櫥柜/x.dwg")));
    draw("p");
    run("LIBINSERT\n家具設計圖庫\\櫥柜\\x\n1000,-400\n0"); // has no product
    // The text file is written here, but cancelling the question about the product keeps the
    // workbook from opening.
    EXPECT_THAT(quote("[116] OK\n[769] Cancel").toStdString(), Not(HasSubstr("不含水槽")));
    EXPECT_TRUE(read(handOff).startsWith("類別,"));
    EXPECT_EQ(lastOpenedFile(), opened);
}

// Where the kitchen is now, and not where it was designed.
TEST_F(CabinetQuotation, ItCountsWhatBelongsToTheKitchen) {
    addRun(set.groundRuns, "p", "a", {groundCell(800), groundCell(800)});
    addRun(set.groundRuns, "q", "a", {groundCell(800)}, {0, -3000, 0});
    draw("q");
    draw("p");
    const auto add = [](const QString& drawing, const QString& place) {
        run("LIBINSERT\n" + drawing + '\n' + place);
    };
    // Switched off only while the fittings are put at points of their own. The parameters outlive
    // the commands, so they are set back to their defaults before anything is quoted.
    systemParameters().Cabasse_Fix = false;
    add("櫥柜\\智能定位配件\\水槽", "100,-450,815\n0");
    add("櫥柜\\智能定位配件\\爐具", "100,-3450,815\n0"); // the other customer's
    add("辦公家具\\文件柜\\文件柜900", "1000,-400\n0");  // stands in the row as an appliance does
    systemParameters() = {};
    const auto fittings = [&] {
        return rows().size() - 4;
    }; // behind two titles, the cabinets and the worktop

    // The changes pile up in one drawing. The sink and the filing cabinet must still be found once
    // each, however the kitchen has been copied, mirrored or turned, and the hob of q never.
    for (const QString change : {"", "COPY\nall\n0,0\n0,0,3000", "COPY\nall\n0,0\n0,9000",
                                 "MIRROR\nall\n0,0\n1,1\ny", "ROTATE\nall\n0,0\n30"}) {
        run(change);
        quote("[116] OK");
        EXPECT_EQ(fittings(), 2u) << change.toStdString();
        EXPECT_THAT(rows(), Contains(StartsWith("SK-70,"))) << change.toStdString();
    }
    run("NEW\nRebuildCab\n[114] 1070=q 1004");
    EXPECT_THAT(run("CabQuo\n[114] 1070? 報價\n[116] OK").toStdString(), HasSubstr("> q"));
    EXPECT_THAT(quote("[116] OK").toStdString(), HasSubstr("圖中沒有項目 \"p\" 的櫥柜"));
    EXPECT_EQ(fittings(), 0u);
}

TEST_F(CabinetQuotation, ASinkInABlockIsNamedWhereItWouldCount) {
    addRun(set.groundRuns, "p", "a", {groundCell(800), groundCell(800)});
    draw("p");
    EXPECT_THAT(quote("[116] OK").toStdString(), Not(HasSubstr("圖塊")));
    systemParameters().Cabasse_Fix = false;
    // The lines reach 9000 to each side, so the block covers the kitchen in plan even where its
    // sink lies far off. The extents of the block alone can't decide whether to name it.
    run("LIBINSERT\n櫥柜\\智能定位配件\\水槽\n100,-450,815\n0\n"
        "LINE\n-9000,-300\n9000,-300\n<enter>\nLINE\n300,-9000\n300,9000\n<enter>"); // walls
    systemParameters() = {};
    run("WBLOCK\n" + path("plan.dxf") + "\n<enter>\n0,0\n$-1 $-2 $-3");
    // Insertion point, both scales and the angle, applied to the sink at 100,-450. Mirrored at
    // 1600 it comes to 1500,-450, and turned by 180 at 900,-600 to 800,-150, both in the kitchen.
    // Five times as large at 0,1900 it comes to 500,-350, but at 0,0 to 500,-2250, which is
    // outside.
    const std::pair<QString, bool> places[] = {
        {"0,0\n1\n1\n0", true},        {"5000,0\n1\n1\n0", false},      {"0,0,3000\n1\n1\n0", false},
        {"0,0\n-1\n1\n0", false},      {"1600,0\n-1\n1\n0", true},      {"0,0\n1\n1\n180", false},
        {"900,-600\n1\n1\n180", true}, {"0,1900,-3700\n5\n5\n0", true}, {"0,0\n5\n5\n0", false}};
    for (const auto& [place, isNamed] : places) {
        run("INSERT\n" + path("plan.dxf") + '\n' + place);
        // A sink inside the block is only named; once the block is exploded it is an object of the
        // drawing and gets the fifth row.
        for (const QString apart : {"", "EXPLODE\n$-1"}) {
            run(apart);
            const bool isSaid = quote("[116] OK").contains("有 1 個圖塊中的家具沒有計入報價");
            EXPECT_EQ(isSaid, isNamed && apart.isEmpty()) << place.toStdString();
            EXPECT_EQ(rows().size(), isNamed && !apart.isEmpty() ? 5u : 4u) << place.toStdString();
        }
        // Takes back EXPLODE and INSERT, so that the next place is tried without this block.
        run("U\nU");
    }
}

TEST_F(CabinetQuotation, ARunThatIsNotDrawnIsNamed) {
    addRun(set.groundRuns, "p", "a", {groundCell(800)});
    draw("p");
    // Added after drawing, so that the project has this run and the drawing doesn't.
    addRun(set.wallRuns, "p", "b", {groundCell(800)});
    EXPECT_THAT(quote("[116] OK").toStdString(), HasSubstr("圖中沒有<吊柜>b, 報價不含那裡的"));
}

// As earlier releases have left it, nothing tells a kitchen but its place.
TEST_F(CabinetQuotation, AnOlderKitchenKeepsItsSinkAlsoWhenABoardIsMissing) {
    addRun(set.groundRuns, "p", "a", {groundCell(800), groundCell(800)});
    // Has the two cells of p and one more in the same place, so the boards of p could pass for a
    // part of it.
    addRun(set.groundRuns, "q", "a", {groundCell(800), groundCell(800), groundCell(800)}); // not drawn
    draw("p");
    run("LIBINSERT\n櫥柜\\智能定位配件\\水槽\n$-2\n<enter>\n<enter>\n800,300");
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        const AcDbObjectPointer<AcDbEntity> part(id, AcDb::kForWrite);
        // Extended data with nothing but the application's name removes what that application had
        // stored, which leaves the parts without their marks.
        for (const char* mark : {"KIV_KITCHEN_PART", "KIV_KITCHEN_ACCESSORY"})
            part->setXData({{XCode::Application, mark}});
    }
    for (const QString missing : {"$2", "$3"}) { // a shelf, a side
        run("ERASE\n" + missing);
        quote("[116] OK");
        EXPECT_THAT(rows(), Contains(StartsWith("SK-70,"))) << missing.toStdString();
        run("U");
        run("CabQuo\n[114] 1070=q 報價\n[116] OK");
        EXPECT_THAT(rows(), Not(Contains(StartsWith("SK-70,"))));
    }
}

// The runs share the stretch from 300 to 1600, so place alone can't tell whose a fitting is. Each
// is fixed right after its own kitchen is drawn, while $-2 still picks a part of that one. For p
// the sink is counted, and the hob is only mentioned.
TEST_F(CabinetQuotation, WhereKitchensOverlapASinkBelongsToTheWorktopItWasPutOn) {
    addRun(set.groundRuns, "p", "a", {groundCell(800), groundCell(800)});
    addRun(set.groundRuns, "q", "a", {groundCell(800), groundCell(800)}, {300, 0, 0});
    for (const auto& [project, accessory] : {std::pair("p", "水槽"), {"q", "爐具"}}) {
        draw(project);
        run(QString("CabAsseFix\n[智能定位配件] 圖形=%1.dwg OK\n$-2\n<enter>\n<enter>\n800,300")
                .arg(accessory));
    }
    EXPECT_THAT(quote("[116] OK").toStdString(), HasSubstr("有 1 件配件裝在別的或已刪除的櫥柜上"));
    EXPECT_EQ(rows().size(), 5u);
    EXPECT_TRUE(rows().back().starts_with("SK-70,"));
}

// The quoted row has cabinets along 1600 of a wall of 4000.
TEST_F(CabinetQuotation, NothingIsSaidOfASinkInTheKitchenNextDoor) {
    const struct {
        AcGePoint3d start;
        const char *move, *sink;
    } neighbours[] = {{{1600, 0, 0}, "0,0,0", "385,300"}, // reaches over the end of this one's worktop
                      {{2400, 0, 0}, "0,0,0", "800,300"},
                      {{0, 550, 0}, "0,0,0", "800,300"}, // behind the wall
                      {{0, 0, 0}, "0,0,3000", "800,300"}};
    for (const auto& [start, move, sink] : neighbours) {
        set = {};
        addRun(set.groundRuns, "p", "a", {groundCell(800), groundCell(800)});
        addRun(set.groundRuns, "q", "a", {groundCell(800), groundCell(800)}, start);
        run("NEW");
        // Drawn, fitted and moved before p exists, as MOVE takes everything in the drawing.
        draw("q");
        run(QString("CabAsseFix\n[智能定位配件] 圖形=水槽.dwg OK\n$-2\n<enter>\n<enter>\n%1\n"
                    "MOVE\nall\n0,0,0\n%2")
                .arg(sink, move));
        draw("p");
        // Quoted again after turning, so that the neighbour must also be told apart when the walls
        // no longer follow the axes.
        for (const QString turn : {"", "ROTATE\nall\n0,0\n33"}) {
            run(turn);
            EXPECT_THAT(quote("[116] OK").toStdString(), Not(HasSubstr("件配件裝在"))) << start.x << move;
            EXPECT_EQ(rows().size(), 4u);
        }
    }
}

} // namespace
