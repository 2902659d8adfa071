// The list that gives boards which are the same part the same name, code and material.

#include "kivadd/commands/board_names.h"
#include "kivadd/material/material_library.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/board/specs_dialog.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/selection.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/platform/dialogs/script.h"
#include "tests/support/person.h"

namespace {

// Each test starts with three boards of one size, all named A, with the codes 1, 1 and 2. How many
// rows a merged list has depends on what is compared: by name and code there are two, by name
// alone there is one.
class BoardNames : public Drawing {
protected:
    BoardNames() {
        for (const char* code : {"1", "1", "2"}) {
            GeneralBoard board;
            board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
            board.SetName("A", false);
            board.SetPartNo(code, false);
            EXPECT_TRUE(board.Rebuild());
        }
    }
    // The tests switch merging on in parameters that outlive the fixture, so they are put back
    // here, or the next test would start with them.
    ~BoardNames() override { systemParameters() = {}; }

    // Makes one sheet, 18 thick, and one edge band, 1 thick, both the library and the current
    // material file, so that a script can pick a material by its row.
    static void offerWalnut() {
        const std::vector<tagBdMaterial> materials{{.name = "胡桃", .m_type = "刨花板", .thickness = "18"},
                                                   {.name = "胡桃", .m_type = "封邊帶", .thickness = "1"}};
        kiv_WriteMatLibData(materials);
        kiv_WriteCurrentMatFileName("CurMat.lib");
        kiv_WriteCurrentMatData(materials);
    }

    // Reads the boards from the drawing again, so only what a command has stored counts. The order
    // is that of the entities: the second word belongs to the second board.
    static QString names() {
        QStringList texts;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            GeneralBoard board;
            EXPECT_TRUE(board.FromObjectId(id));
            texts << board.GetName() + board.GetPartNo();
        }
        return texts.join(' ');
    }
};

TEST_F(BoardNames, AreWrittenOnOkOnly) {
    // The name B is accepted in the inner dialog, but Cancel in the list drops it again.
    run("BoardNameCode\nall\n[1591] 1042:1,2 1003\n[246] 1058=B OK\n[1591] Cancel");
    EXPECT_EQ(names(), "A1 A1 A2");
    const QString longName(59, QChar('x'));
    // Without merging a row is one board, so row 3 gets the long name and row 2 the code 7.
    // Merging is switched on just before OK and must not spread these values: the first board
    // stays A1.
    run("BoardNameCode\nall\n[1591] 1042:3 1003\n[246] 1058=" + longName +
        " OK\n[1591] 1042:2 1004\n[180] 1136=7 OK\n"
        "[1591] 1005=on OK");
    EXPECT_EQ(names(), "A1 A7 " + longName + "2");
}

TEST_F(BoardNames, APickMarksTheBoardsOfItsGroup) {
    // Only the second board is picked, yet the first gets the name B as well, because the two are
    // in one group.
    run("makegroup\n$1 $2\nBoardNameCode\nall\n[1591] 1001\n$2\n[1591] 1003\n[246] 1058=B OK\n[1591] OK");
    EXPECT_EQ(names(), "B1 B1 A2");
}

// All that a person has selected for the command has an outline, too.
TEST_F(BoardNames, OnlyTheBoardsOfTheRowAreLit) {
    // Notes at each question what is lit at that moment, since the command may change it again
    // before it ends. A selection that was still there would outline boards outside the row, so it
    // has to be empty by then.
    struct Watcher : Person {
        using Person::Person;
        InputAnswer ask(const InputRequest& request) override {
            lit.push_back(AcDbDatabase::working().highlightedEntities());
            EXPECT_TRUE(selectedEntities().empty());
            return Person::ask(request);
        }
        std::vector<AcDbObjectIdArray> lit;
    };
    const AcDbObjectIdArray boards = AcDbDatabase::working().entities();
    // This board is in neither of the rows chosen below; if the command left its light on, it
    // would turn up in both lists.
    kiv_highlightObj(boards[2], true); // by a check
    changeSelection(boards, false);
    // The list is left for a question twice, once for each row, so there is one Enter for each;
    // after it the list comes back for the next line of the script.
    Watcher person({{.kind = InputAnswer::Enter}, {.kind = InputAnswer::Enter}});
    Script script({"[1591] 1042:2 1002", "[1591] 1042:1 1002", "[1591] Cancel"});
    runCommand("BoardNameCode");
    EXPECT_EQ(person.lit, (std::vector<AcDbObjectIdArray>{{boards[1]}, {boards[0]}}));
}

TEST_F(BoardNames, OneMergedRowStandsForEqualBoards) {
    // Fills a list with the boards as they are stored, merges it under the present parameters,
    // chooses one row and leaves with Highlight. The result is the number of boards that row
    // stands for.
    const auto marked = [](const QString& row) {
        CBdNameCodeDlg dialog;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            GeneralBoard board;
            board.FromObjectId(id);
            dialog.boards.push_back({id, board.GetName(), board.GetPartNo(), board.GetSpecs()});
        }
        withAnswers("[1591] 1005=on 1042:" + row + " 1002",
                    [&] { EXPECT_EQ(dialog.exec(), CBdNameCodeDlg::Highlight); });
        return dialog.marked.size();
    };
    systemParameters().BdNameUnion = systemParameters().BdCodeUnion = true;
    systemParameters().BdSpecsUnion = false;
    // Name and code both count here: A1 and A1 share the first row, A2 has the second. Once the
    // code no longer counts, all three are in row 1.
    EXPECT_EQ(marked("1"), 2);
    EXPECT_EQ(marked("2"), 1);
    systemParameters().BdCodeUnion = false;
    EXPECT_EQ(marked("1"), 3);
    systemParameters().BdNameUnion = false; // each board counts by itself
    EXPECT_EQ(marked("3"), 1);
}

// A new price doesn't make another board, as another wood does.
TEST_F(BoardNames, OnlyBoardsOfOneRowGetOneMaterial) {
    // By name alone the three boards would be one row, and the codes, which differ too, are left
    // out of it. So it can only be the wood that keeps the third board apart.
    systemParameters().BdNameUnion = true;
    systemParameters().BdCodeUnion = false;
    const AcDbObjectIdArray ids = AcDbDatabase::working().entities();
    const tagBdMaterial materials[] = {
        {.name = "橡木", .price = 72}, {.name = "橡木", .price = 70}, {.name = "松木", .price = 40}};
    for (size_t i = 0; i < ids.size(); ++i) {
        GeneralBoard board;
        ASSERT_TRUE(board.FromObjectId(ids[i]));
        board.boardMats = {{materials[i]}};
        ASSERT_TRUE(board.Rebuild());
    }
    // Row 1 holds both oak boards, and the first one's material with its price of 72 replaces the
    // 70 of the second. The material is stored when the wizard ends, so cancelling the list
    // afterwards doesn't take it back.
    run("BoardNameCode\nall\n[1591] 1005=on 1042:1 1236\n[CMatStep1] 1194=off Next\n[CMatStep2] 12325\n"
        "[1591] Cancel");
    QStringList prices;
    for (AcDbObjectId id : ids) {
        GeneralBoard board;
        ASSERT_TRUE(board.FromObjectId(id));
        prices << board.boardMats.at(0).name + QString::number(board.boardMats[0].price);
    }
    EXPECT_EQ(prices.join(' '), "橡木72 橡木72 松木40");
}

// A strip on the edge of a drawer's side, which has no front, would come to lie anywhere on the others.
TEST_F(BoardNames, TheFirstBoardThatHasAFrontShowsWhereTheTapeGoes) {
    // Fronts count from 1, with 0 for none, but the places of tape count from 0. In the first case
    // the wizard's fourth edge is place 3, which is front 4 of the second board; the third board
    // has front 1 and so gets place 0, and the first gets no tape.
    const struct {
        std::array<int, 3> fronts;
        const char* expected; // the edge that has it, when the wizard's last one gets it
    } cases[] = {
        {{0, 4, 1}, "- 3 0"},
        {{4, 0, 1}, "3 - 0"},
        {{-1, 4, 1}, "3 3 3"}, // the first was drawn by itself: the edge that looks the same way
        {{0, 0, -1}, "3 3 3"},
    };
    offerWalnut();
    const AcDbObjectIdArray ids = AcDbDatabase::working().entities();
    for (const auto& c : cases) {
        for (size_t i = 0; i < ids.size(); ++i) {
            const auto board = openAs<GeneralBoard>(ids[i]);
            board->frontEdge = c.fronts[i];
            // The cases share the same boards, so tape from the case before has to go, or a board
            // that should get none would still show some.
            board->edgeMats.clear();
            EXPECT_TRUE(board->Rebuild());
        }
        run("BoardNameCode\nall\n[1591] 1042:1-3 1236\n[152] Next\n[153] 1045:4 1247\n"
            "[155] 1507=封邊線條 1044:1 OK\n[153] Finish\n[1591] Cancel");
        QStringList places;
        for (AcDbObjectId id : ids) {
            const auto board = openAs<GeneralBoard>(id);
            places << (board->edgeMats.empty() ? "-" : QString::number(board->edgeMats[0].from));
        }
        EXPECT_EQ(places.join(' ').toStdString(), c.expected);
    }
}

// It has no front, but nobody has to ask where its tape goes.
TEST_F(BoardNames, ADoorWithTapeAllRoundGivesThatToTheOthers) {
    const AcDbObjectIdArray ids = AcDbDatabase::working().entities();
    for (size_t i = 0; i < ids.size(); ++i) {
        const auto board = openAs<GeneralBoard>(ids[i]);
        // The others have their front at edge 4, which is place 3, and tape from 3 to 0, on that
        // edge alone. The first has the same start and end, which means all round, and no front.
        board->frontEdge = i == 0 ? 0 : 4;
        board->edgeMats.assign(1, {{.name = "橡"}});
        board->edgeMats[0].from = 3;
        board->edgeMats[0].to = i == 0 ? 3 : 0;
        EXPECT_TRUE(board->Rebuild());
    }
    run("BoardNameCode\nall\n[1591] 1042:1-3 1236\n[152] Next\n[153] Finish\n[1591] Cancel");
    for (AcDbObjectId id : ids) {
        const auto board = openAs<GeneralBoard>(id);
        ASSERT_EQ(board->edgeMats.size(), 1u);
        // The wizard was passed without a change, so equal ends on each board show that the first
        // one's tape was handed on whole, not fitted to a front.
        EXPECT_EQ(board->edgeMats[0].from, board->edgeMats[0].to);
    }
}

TEST_F(BoardNames, WhoeverReplacesOtherMaterialsIsTold) {
    const QString same = "", other = "[152] 1495:1 1247\n[154] 1060=刨花板 1141:1 OK\n",
                  added = "[152] 1010\n[154] 1060=刨花板 1141:1 OK\n";
    // A message is due when a board that has materials differs from the first one, be it in sheet
    // or tape. A board without materials loses nothing, so the empty one in the fourth case
    // doesn't count; but if the first is the empty one, the others do lose theirs.
    const struct {
        std::array<const char*, 3> former; // sheet and tape; none of a new board
        QString sheet;
        bool isTold;
    } cases[] = {
        {{"白 白", "白 白", "白 白"}, other, false}, {{"白 白", "白 白", "橡 白"}, other, true},
        {{"白 白", "白 橡", "白 白"}, other, true},  {{"白 白", "", "白 白"}, other, false},
        {{"白 白", "白 白", "白 白"}, same, false},  {{"白 白", "白 白", "橡 白"}, same, true},
        {{"", "白 白", "白 白"}, added, true},       {{"", "白 白", "橡 白"}, added, true},
    };
    offerWalnut();
    const AcDbObjectIdArray ids = AcDbDatabase::working().entities();
    for (const auto& c : cases) {
        for (size_t i = 0; i < ids.size(); ++i) {
            const auto board = openAs<GeneralBoard>(ids[i]);
            const QStringList names = QString(c.former[i]).split(' ', Qt::SkipEmptyParts);
            // Two words make one sheet and one tape; an empty text makes none of either, as 0 / 2
            // leaves both lists empty.
            board->boardMats.assign(names.size() / 2, {{.name = names.value(0), .thickness = "18"}});
            board->edgeMats.assign(names.size() / 2, {{.name = names.value(1)}});
            EXPECT_TRUE(board->Rebuild());
        }
        const QString assigning = "[1591] 1042:1-3 1236\n" + c.sheet + "[152] Next\n[153] Finish\n";
        // The second time all are alike.
        const QString printed = run("BoardNameCode\nall\n" + assigning + assigning + "[1591] Cancel");
        // The text may appear once at most, though the assignment runs twice: a second message
        // would make the count 2 and fail even where one is expected.
        EXPECT_EQ(printed.count("現在都換成一樣的了"), c.isTold) << printed.toStdString();
    }
}

TEST_F(BoardNames, SpecificationsTakeAnOrderOfTheSizes) {
    // Two sizes settle the third: W and L leave H for the end. Changing HxWxL to begin with L
    // would give L twice, so the dialog stays open until the last size becomes H. Text of the
    // Direct mode is kept as it stands.
    const struct {
        int mode;
        QString specs, answers, result;
    } cases[] = {
        {CBdSpecsTypeDlg::Default, "", "1506=on 1008=W 1053=L OK", "WxLxH"},
        {CBdSpecsTypeDlg::Expression, "HxWxL", "OK", "HxWxL"},
        {CBdSpecsTypeDlg::Expression, "HxWxL", "1008=L OK\n[149] 1054=H OK", "LxWxH"}, // refused first
        {CBdSpecsTypeDlg::Expression, "HxWxL", "1503=on OK", ""},
        {CBdSpecsTypeDlg::Direct, "600長", "OK", "600長"},
    };
    for (const auto& c : cases) {
        CBdSpecsTypeDlg dialog;
        dialog.mode = c.mode;
        dialog.specs = c.specs;
        withAnswers("[149] " + c.answers, [&] { EXPECT_EQ(dialog.exec(), Dialog::OK); });
        EXPECT_EQ(dialog.specs, c.result) << c.answers.toStdString();
    }
}

} // namespace
