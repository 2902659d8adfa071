#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "platform/editor/selection.h"
#include "tests/kivedit/part_drawings.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <random>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct BoardRows : Installed {
    BoardRows() { run("NEW"); }
    ~BoardRows() override { systemParameters() = {}; }

    static std::string text(const QString& printed) { return printed.toStdString(); }
};

struct KnownRow {
    AcDbObjectId id;
    std::array<QString, 3> keys; // name, number, size
    int count = 1;
};

// The slow way, as a clerk would do it: each board is compared with the rows so far, from the top.
std::vector<KnownRow> insertOneByOne(const std::vector<KnownRow>& boards, const std::array<bool, 3>& merges,
                                     const std::array<int, 3>& levels) {
    const auto goesBefore = [&](const KnownRow& board, const KnownRow& row) {
        for (int level = 1; level <= 3; ++level) {
            const size_t key = std::ranges::find(levels, level) - levels.begin();
            if (key == levels.size())
                continue;
            if (board.keys[key] > row.keys[key])
                return false;
            if (level == 3 || board.keys[key] < row.keys[key])
                return true;
        }
        return false;
    };
    std::vector<KnownRow> rows;
    for (const KnownRow& board : boards) {
        const auto same = std::ranges::find_if(rows, [&](const KnownRow& row) {
            for (int key = 0; key < 3; ++key)
                if (merges[key] && row.keys[key] != board.keys[key])
                    return false;
            return merges[0] || merges[1] || merges[2];
        });
        if (same != rows.end())
            ++same->count;
        else
            rows.insert(
                std::ranges::find_if(rows, [&](const KnownRow& row) { return goesBefore(board, row); }),
                board);
    }
    return rows;
}

TEST_F(BoardRows, EverySettingGivesTheRowsOfInsertingOneByOne) {
    std::mt19937 random(7);
    std::vector<KnownRow> boards;
    AcDbObjectIdArray ids;
    for (int i = 0; i < 60; ++i) {
        const QString name = QStringList{"a", "A", "側板"}[random() % 3];
        const QString code = QStringList{"", "10", "9"}[random() % 3];
        const auto [L, size] = std::array{std::pair{1000.0, "1000x400x18"}, std::pair{200.0, "200x400x18"},
                                          std::pair{200.04, "200x400x18"}}[random() % 3];
        ids.push_back(addSolidBoard({.name = name, .code = code, .L = L}));
        boards.push_back({ids.back(), {name, code, size}});
    }
    tagParamSet& p = systemParameters();
    for (int setting = 0; setting < 8 * 64; ++setting) {
        const std::array merges{bool(setting & 1), bool(setting & 2), bool(setting & 4)};
        const std::array levels{setting >> 3 & 3, setting >> 5 & 3, setting >> 7 & 3};
        if (std::ranges::any_of(levels,
                                [&](int level) { return level && std::ranges::count(levels, level) > 1; }))
            continue; // SetPara refuses it
        std::tie(p.BdNameUnion, p.BdCodeUnion, p.BdSpecsUnion) = std::tuple_cat(merges);
        std::tie(p.BdNameSort, p.BdCodeSort, p.BdSpecsSort) = std::tuple_cat(levels);
        std::vector<tagDifBoard> rows;
        ASSERT_TRUE(UnionDifBoards(ids, rows, true));
        ASSERT_TRUE(std::ranges::equal(rows, insertOneByOne(boards, merges, levels),
                                       [](auto& a, auto& b) { return a.id == b.id && a.count == b.count; }))
            << testing::PrintToString(merges) << testing::PrintToString(levels);
    }
}

TEST_F(BoardRows, OnlyBoardsOfOneKindAreCounted) {
    const AcDbObjectId solid = addSolidBoard({}), flat = addPartDrawing({});
    addSolidBoard({});
    run("LINE\n0,0\n1,1\n<enter>");
    AcDbObjectIdArray ids;
    std::vector<int> counts;
    ASSERT_TRUE(kiv_UnionBoards(AcDbDatabase::working().entities(), ids, counts, true));
    EXPECT_THAT(ids, ElementsAre(solid));
    EXPECT_THAT(counts, ElementsAre(2));

    const CSelectMode untilTheEnd;
    kiv_SetProcess2dBoard(true);
    ASSERT_TRUE(kiv_UnionBoards(AcDbDatabase::working().entities(), ids, counts, true));
    EXPECT_THAT(ids, ElementsAre(flat));
}

// Whether a size, a name or a code counts or not
TEST_F(BoardRows, BoardsOfOtherLayersOrBandsAreNeverOneRow) {
    const auto thin = [](int from, int to) {
        tagEdgeMat band = tape(from, to);
        band.thickness = "1";
        return band;
    };
    tagBoardMat wrapped = veneer(), wrappedBehind = veneer();
    wrapped.allowance = {0, 20, 0, 5}, wrappedBehind.allowance = {0, 5, 0, 20};
    const struct {
        SampleBoard one, other;
        bool alike;
    } cases[] = {
        {{}, {.layers = {fibreboard()}}, false},
        {{}, {.layers = {chipboard(), chipboard()}}, false},
        {{.layers = {veneer(), chipboard(), fibreboard()}},
         {.layers = {fibreboard(), chipboard(), veneer()}}, // mirrored
         true},
        {{.layers = {chipboard(), wrapped}}, {.layers = {wrappedBehind, chipboard()}}, true},
        {{.layers = {chipboard(), wrapped}}, {.layers = {chipboard(), veneer()}}, false},
        {{}, {.bands = {tape(0, 1)}}, false},
        {{.bands = {tape(0, 1)}}, {.bands = {thin(0, 1)}}, false},
        {{.bands = {tape(0, 1)}}, {.bands = {tape(2, 3)}}, true}, // the left side and the right one
        {{.bands = {tape(0, 1)}}, {.bands = {tape(1, 2)}}, false},
        {{.bands = {tape(0, 1), thin(1, 2)}}, {.bands = {thin(0, 1), tape(1, 2)}}, false},
        {{.bands = {tape(0, 0)}}, {.bands = {tape(0, 1), tape(1, 2), tape(2, 3), tape(3, 0)}}, true},
    };
    for (const auto& [one, other, alike] : cases) {
        for (bool sizesCount : {true, false}) {
            systemParameters().BdSpecsUnion = sizesCount;
            SampleBoard second = other;
            second.L = sizesCount ? one.L : 2 * one.L;
            std::vector<tagDifBoard> rows;
            ASSERT_TRUE(UnionDifBoards({addSolidBoard(one), addSolidBoard(second)}, rows, true));
            EXPECT_EQ(rows.size(), alike ? 1u : 2u) << "case " << &one - &cases[0].one;
        }
    }
}

TEST_F(BoardRows, ABandOnAnotherSideOfADrawnOutlineIsAnotherBoardAndAMirroredOneIsNot) {
    run("PLINE\n0,0\n900,0\n900,300\n400,300\n400,700\n0,700\nC\n"
        "GeneralBd\n[162] 1054=自定義外形 OK\n$1\n");
    const auto withBand = [](const char* copy, int from, int to) {
        run(copy);
        const auto board = openAs<Board>(AcDbDatabase::working().lastEntity());
        board->SetMaterial({chipboard()}, {tape(from, to)});
        board->Rebuild();
        return board->id;
    };
    const AcDbObjectId first = withBand("", 2, 3);
    const AcDbObjectId other = withBand("COPY\n$-1\n0,0\n0,2000", 4, 5);
    run("MIRROR\n$#" + first.handle() + "\n0,0\n0,1\nN");
    const AcDbObjectId mirrored = AcDbDatabase::working().lastEntity();
    std::vector<tagDifBoard> rows;
    ASSERT_TRUE(UnionDifBoards({first, other, mirrored}, rows, true));
    using testing::FieldsAre;
    EXPECT_THAT(rows, ElementsAre(FieldsAre(first, 2), FieldsAre(other, 1)));
}

TEST_F(BoardRows, ABoardWithoutABaseStopsReportsButNotThePicker) {
    const AcDbObjectIdArray boards{addSolidBoard({}), addSolidBoard({.layers = {veneer()}}),
                                   addSolidBoard({.layers = {}})};
    AcDbObjectIdArray ids;
    std::vector<int> counts;
    withAnswers("all", [&] { EXPECT_TRUE(kiv_SelectBoards(ids, counts)); });
    EXPECT_THAT(counts, ElementsAre(1, 1, 1));

    const QString said = withAnswers("", [&] { EXPECT_FALSE(kiv_UnionBoards(boards, ids, counts, true)); });
    EXPECT_EQ(said.count("有板沒有指定基材!"), 1);
    EXPECT_TRUE(ids.empty() && counts.empty());
    EXPECT_THAT(AcDbDatabase::working().highlightedEntities(), ElementsAre(boards[1]));
    changeSelection(boards, false);
    withAnswers("", [&] { EXPECT_FALSE(kiv_UnionBoards({boards[2]}, ids, counts, true)); });
    EXPECT_TRUE(selectedEntities().empty()) << "its outline would cover the one that is lit";
    EXPECT_THAT(AcDbDatabase::working().highlightedEntities(), ElementsAre(boards[2]));
}

TEST_F(BoardRows, CustomPartsMergeWhateverTheCaseWhenTheyCostTheSame) {
    AcDbObjectIdArray parts;
    for (const QString texts :
         {"Leg,B,50", "腳,B,50", "LEG,b,50", "Leg,B,60", "Leg,C,50", "Leg,B,50,oak", "Leg,B,50,Oak"}) {
        KIV_CustomObj part;
        kiv_addToModelSpace(part.id, std::make_unique<AcDbLine>(), true);
        part.name = texts.section(',', 0, 0);
        part.partNo = texts.section(',', 1, 1);
        part.specification = texts.section(',', 2, 2);
        if (const QString material = texts.section(',', 3); !material.isEmpty())
            part.materials = {{{.name = material, .m_type = "木方"}}};
        ASSERT_TRUE(part.Rebuild());
        parts.push_back(part.id);
    }
    parts.emplace_back();
    std::vector<tagDifBoard> rows;
    ASSERT_TRUE(UnionDifCustomObjs(parts, rows));
    using testing::FieldsAre;
    EXPECT_THAT(rows, ElementsAre(FieldsAre(parts[0], 2), FieldsAre(parts[1], 1), FieldsAre(parts[3], 1),
                                  FieldsAre(parts[4], 1), FieldsAre(parts[5], 2)));
}

TEST_F(BoardRows, TheModeIsAskedOnlyWhereThereIsAChoiceAndEndsWithTheReport) {
    const auto modeAfter = [](const QString& answers) {
        int mode = -1;
        withAnswers(answers, [&] {
            CSelectMode report;
            if (report.GetSelectMode(mode, {}, {}))
                EXPECT_EQ(kiv_IsProcess2dBoard(), mode == 1);
            else
                mode = -1;
        });
        EXPECT_FALSE(kiv_IsProcess2dBoard());
        return mode;
    };
    addSolidBoard({});
    EXPECT_EQ(modeAfter(""), 0);
    addPartDrawing({});
    EXPECT_EQ(modeAfter("[253] 選擇二維零件圖板件 Cancel"), -1);
    EXPECT_EQ(modeAfter("[253] OK"), 0);
    EXPECT_EQ(modeAfter("[253] 選擇二維零件圖板件 OK"), 1);
    EXPECT_EQ(modeAfter("[253] OK"), 1);
    systemParameters().AskForSelect2D = false;
    EXPECT_EQ(modeAfter(""), 0);
}

TEST_F(BoardRows, EveryListSaysAtItsEndHowManyBlocksHoldBoardsThatItLeavesOut) {
    addSolidBoard({});
    run("SAVEAS\n" + path("shelf.dxf") + "\nNEW\nINSERT\n" + path("shelf.dxf") + "\n0,0\n1\n1\n0\nSAVEAS\n" +
        path("room.dxf") + "\nNEW\nINSERT\n" + path("room.dxf") +
        "\n0,0\n1\n1\n0\nCOPY\n$1\n0,0\n0,900\nCIRCLE\n0,0\n5\n");
    const std::string two = "\n有 2 個圖塊中的板件未統計，請用 EXPLODE 分解圖塊後再統計。\n";
    for (const char* empty : {"MatList\nall", "BdProcedure\nall", "CL_MatList\nall", "PriceList\nall",
                              "DetailTable\n[392] 1036=on OK\nall\n[617] OK"})
        EXPECT_THAT(text(run(empty)), testing::EndsWith(two));
    addSolidBoard({});
    EXPECT_THAT(text(run("MatList\nall\n1\n[file] cancel")), testing::EndsWith(two));
    EXPECT_THAT(text(run("EXPLODE\n$1 $2\nMatList\nall\n1\n[file] cancel")), testing::EndsWith(two));
    EXPECT_THAT(text(run("EXPLODE\n$-1 $-2\nMatList\nall\n1\n[file] cancel")),
                testing::Not(HasSubstr("EXPLODE 分解")));
}

TEST_F(BoardRows, BlocksComeApartWithoutTheBoardsBesideThem) {
    addSolidBoard({});
    run("SAVEAS\n" + path("shelf.dxf") + "\nINSERT\n" + path("shelf.dxf") + "\n0,900\n1\n1\n0\nEXPLODE\nall");
    EXPECT_EQ(AcDbDatabase::working().entitiesWithXData("KIV_FURPART").size(), 2u);
    run("EXPLODE\nall"); // where there are no blocks, the boards are meant
    EXPECT_TRUE(AcDbDatabase::working().entitiesWithXData("KIV_FURPART").empty());
}

TEST_F(BoardRows, LibraryFurnitureComesApartOnlyForThePartsInIt) {
    const auto insert = [&](const char* file) { return "INSERT\n" + path(file) + "\n0,0\n1\n1\n0\n"; };
    run("LINE\n0,0\n9,9\n<enter>\nSAVEAS\n" + path("sofa.dxf") + "\nNEW");
    addSolidBoard({});
    run("SAVEAS\n" + path("shelf.dxf") + "\nNEW\n" + insert("shelf.dxf") + "SAVEAS\n" + path("room.dxf") +
        "\nNEW\n" + insert("sofa.dxf") + insert("sofa.dxf") + insert("sofa.dxf") + insert("room.dxf"));
    const AcDbObjectIdArray blocks = AcDbDatabase::working().entities();
    const char* marks[] = {nullptr, "LIBRARY_DRAWING", "KIV_KITCHEN_PART", "LIBRARY_DRAWING"};
    for (size_t i : {1, 2, 3}) {
        AcDbDatabase::working().registerApplication(marks[i]);
        AcDbObjectPointer<AcDbEntity>(blocks[i], AcDb::kForWrite)
            ->setXData({{XCode::Application, marks[i]}, {XCode::Short, 1}});
    }
    run("EXPLODE\nall");
    std::vector<bool> apart;
    for (AcDbObjectId block : blocks)
        apart.push_back(block.isErased());
    EXPECT_THAT(apart, ElementsAre(true, false, false, true));
}

TEST_F(BoardRows, BillAndPriceListAlsoNameBlocksOfOtherParts) {
    const QString insert = "\nNEW\nINSERT\n" + path("sofa.dxf") + "\n0,0\n1\n1\n0\nLINE\n0,0\n9,9\n<enter>\n";
    addSolidBoard({});
    run("EXPLODE\n$1\nSAVEAS\n" + path("sofa.dxf") + insert);
    const QString bill = "DetailTable\n[392] 1036=on OK\nall\n[617] OK", prices = "PriceList\nall";
    EXPECT_THAT(text(run(bill)), testing::Not(HasSubstr("EXPLODE 分解"))); // plain solids
    run("OPEN\n" + path("sofa.dxf") +
        "\nCtmPropAssign\n$1\n[431] 名稱=沙發 類別=外購件及其它另配件 價格=3200 OK\nSAVE" + insert);
    const std::string one = "\n有 1 個圖塊中的零件未統計，請用 EXPLODE 分解圖塊後再統計。\n";
    EXPECT_THAT(text(run(bill)), testing::EndsWith(one));
    EXPECT_THAT(text(run(prices)), testing::EndsWith(one));
    EXPECT_THAT(text(run("MatList\nall")), testing::Not(HasSubstr("EXPLODE 分解")));
}

TEST_F(BoardRows, BoardsOutOfAStretchedBlockAreToldToHaveWrongSizes) {
    addSolidBoard({});
    run("SAVEAS\n" + path("shelf.dxf"));
    for (const auto& [scale, isStretched] :
         {std::pair("1\n1", false), {"-1\n1", false}, {"2\n2", false}, {"2\n1", true}})
        EXPECT_EQ(
            run("INSERT\n" + path("shelf.dxf") + "\n0,0\n" + scale + "\n30\nEXPLODE\n$-1").contains("拉伸"),
            isStretched)
            << scale;
}

TEST_F(BoardRows, PartDrawingsAreChosenFromAList) {
    AcDbObjectIdArray chosen;
    const auto choose = [&](const QString& answers) {
        return text(withAnswers(answers, [&] {
            const bool any = kiv_SelectPlandrawBoard(chosen);
            EXPECT_EQ(any, !chosen.empty());
        }));
    };
    addSolidBoard({});
    choose("");
    const QString longName(50, u'長');
    const AcDbObjectIdArray flat{addPartDrawing({.name = "側板", .code = "A1"}),
                                 addPartDrawing({.name = longName, .layers = {veneer()}}),
                                 addPartDrawing({})};
    const std::string shown = choose("[248] boards? boards=板,側板 OK");
    EXPECT_THAT(shown, HasSubstr("側板 | A1 | 600x400x18 | \n"));
    EXPECT_THAT(shown, HasSubstr(text(longName + " |  | 600x400x18 | 未指定\n")));
    EXPECT_THAT(chosen, ElementsAre(flat[0], flat[2]));
    choose("[248] 全選 OK");
    EXPECT_EQ(chosen, flat);
    choose("[248] 全選 Cancel");
    EXPECT_TRUE(chosen.empty());
}

} // namespace
