/*
 * Runs the dialogs that give a board its materials, with scripted answers, against a small library
 * in a temporary installation. The pickers for one layer and one edge are tried alone first, then
 * the wizard that opens them from its two steps, and then the way a board passes its outline,
 * frame and bands to that wizard. The fixture keeps layers and edges between calls, so a later run
 * of the wizard starts from what an earlier one left.
 */
#include "kivadd/material/material_dialogs.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "platform/editor/paths.h"
#include "tests/platform/dialogs/script.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

namespace {

using testing::ElementsAre;

class MaterialDialogs : public testing::Test {
protected:
    // The order matters: the directories must exist before anything is written, and the file name
    // must be set before the current materials, which go to the file it names. Reading them back
    // follows the library, so that has to be written too.
    MaterialDialogs() {
        QDir(root.path()).mkpath("kivdat");
        QDir(root.path()).mkpath("user");
        setInstallRoot(root.path());
        const std::vector<tagBdMaterial> materials{{"g", "Veneer", "V", "面材", "0.6", 1, 30, ""},
                                                   {"g", "Sheet", "S", "面材", "0.6", 1, 18, ""},
                                                   {"g", "MDF", "M16", "纖維板", "16", 1, 50, "dry"},
                                                   {"g", "Pine", "P", "木方", "20", 1, 2600, ""},
                                                   {"g", "PVC", "E2", "封邊帶", "2", 1, 2, ""}};
        kiv_WriteMatLibData(materials);
        kiv_WriteCurrentMatFileName("CurMat.lib");
        kiv_WriteCurrentMatData(materials);
        kiv_ReadCurrentMatData(offered);
    }

    // Runs the wizard for a board of 600 x 400.
    bool assign(double thickness, const QStringList& answers) {
        // The script must exist before the wizard opens, and its messages are kept in told because
        // it ends with this call.
        Script script(answers);
        const bool done = kiv_RectBdMatAssign(600, 400, thickness, layers, edges);
        EXPECT_EQ(script.failure, "");
        told = script.printed.join("\n");
        return done;
    }

    QTemporaryDir root;
    std::vector<tagBdMaterial> offered;
    std::vector<tagBoardMat> layers;
    std::vector<tagEdgeMat> edges;
    QString told;
};

TEST_F(MaterialDialogs, LayerPickerRemembersTheType) {
    {
        CMatBdDlg dialog;
        dialog.offered = offered;
        // The first OK comes with nothing chosen, so the dialog shows a message and stays open for
        // the second answer.
        Script script({"[154] OK", "[154] 1060=纖維板 1141:1 OK"});
        EXPECT_EQ(dialog.exec(), Dialog::OK);
        EXPECT_EQ(script.failure, "");
        EXPECT_TRUE(script.printed.join("").contains("請選擇一種材料!"));
        EXPECT_EQ(dialog.Data.name, "MDF");
        EXPECT_EQ(dialog.Data.remark, "dry");
    }
    CMatBdDlg dialog; // opens where the last one was left
    dialog.offered = offered;
    dialog.allowance = {5, 5, 5, 5};
    // Row 1 is MDF only if the list still shows the type 纖維板, so the choice has to outlive the
    // first dialog object.
    Script script({"[154] 1141:1 OK"});
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(dialog.Data.name, "MDF");
    EXPECT_THAT(dialog.allowance, ElementsAre(0, 0, 0, 0)); // only surface sheets have them

    CMatBdDlg given;
    given.offered = offered;
    given.Data = offered[1];
    // The outdated price must not keep the sheet from being found among those offered, and the 18
    // from there replaces it.
    given.Data.price = 1; // as it was when the board got it
    given.typeGiven = true;
    Script sheets({"[154] 1057=3 OK"}); // stands on the sheet that the board has
    EXPECT_EQ(given.exec(), Dialog::OK);
    EXPECT_EQ(sheets.failure, "");
    EXPECT_EQ(given.Data.name, "Sheet");
    EXPECT_EQ(given.Data.price, 18);
    EXPECT_THAT(given.allowance, ElementsAre(0, 3, 0, 0));
}

TEST_F(MaterialDialogs, EdgePickerNumbersTheVertices) {
    CMatEdgeDlg dialog(5);
    dialog.offered = offered;
    // Vertices are typed from 1 and kept from 0, so 4 to 1 becomes 3 to 0. Turning 1512 off opens
    // the thickness, and the 3 typed there wins over the 2 of the tape.
    Script script({"[155] 1507=封邊線條 1044:1 1101=4 1065=1 1512=off 1509=3 1063=10 OK"});
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(dialog.Data.name, "PVC");
    EXPECT_EQ(dialog.Data.from, 3);
    EXPECT_EQ(dialog.Data.to, 0);
    EXPECT_EQ(dialog.Data.bandThickness, 3);
    EXPECT_EQ(dialog.Data.startAllowance, 10);

    CMatEdgeDlg fresh(5);
    Script disabled({"[155] 1510=3"});
    fresh.exec();
    EXPECT_TRUE(disabled.failure.contains("不能用"));
}

TEST_F(MaterialDialogs, TapeIsAsThickAsItComesTimberAsItWasPlaned) {
    const QString timber = "1507=封邊木方 1044=Pine ", tape = "1507=封邊線條 1044=PVC ";
    // The band starts as timber of 10, although Pine is listed with 20. Choosing tape takes its 2,
    // and going back to timber brings the 10 again. With 1512 off the typed 1.8 holds for tape as
    // well.
    const struct {
        QString answers;
        double thickness;
    } cases[] = {{tape, 2}, {timber, 10}, {tape + timber, 10}, {tape + "1512=off 1509=1.8 ", 1.8}};
    for (const auto& c : cases) {
        CMatEdgeDlg dialog(5);
        dialog.offered = offered;
        // The cast assigns only the material part, and the members that belong to the edge stay
        // untouched.
        static_cast<tagBdMaterial&>(dialog.Data) = offered[3];
        dialog.Data.thicknessFromMaterial = false;
        dialog.Data.bandThickness = 10;
        Script script({"[155] " + c.answers + "OK"});
        EXPECT_EQ(dialog.exec(), Dialog::OK);
        EXPECT_EQ(dialog.Data.thicknessOfBand(), c.thickness) << c.answers.toStdString();
    }
}

TEST_F(MaterialDialogs, WizardGivesLayersAndBands) {
    // Three layers of 0.6, 16 and 0.6 add up to the 17.2 of the board, which the first step
    // demands before it goes on. Row 4 of the second step is the edge from vertex 3 back to 0.
    ASSERT_TRUE(
        assign(17.2, {"[CMatStep1] 1194=on 1010", "[154] 1060=面材 1141:1 OK", "[CMatStep1] 1010",
                      "[154] 1060=纖維板 1141:1 OK", "[CMatStep1] 1010", "[154] 1060=面材 1141:1 1002=2 OK",
                      "[CMatStep1] Next", "[CMatStep2] 1045:4 1247", "[155] 1507=封邊線條 1044:1 OK",
                      "[CMatStep2] 12325"}));
    EXPECT_EQ(told, "");
    ASSERT_EQ(layers.size(), 3u);
    EXPECT_EQ(layers[1].name, "MDF");
    EXPECT_EQ(layers[2].allowance[0], 2);
    ASSERT_EQ(edges.size(), 1u); // edges without a band aren't kept
    EXPECT_EQ(edges[0].from, 3);
    EXPECT_EQ(edges[0].to, 0);

    // The same layers on another board: too thin together. Then a sheet gets into the middle.
    const auto before = layers;
    // The layers of the first run are offered again, and their 17.2 is not 18. Next is refused, so
    // Cancel is needed to get out.
    EXPECT_FALSE(assign(18, {"[CMatStep1] Next Cancel"}));
    EXPECT_TRUE(told.contains("材料的厚度和不等于板的厚度"));
    EXPECT_FALSE(assign(17.2, {"[CMatStep1] 1495:1 1132 Next Cancel"}));
    EXPECT_TRUE(told.contains("面材必須位于板的兩表面!"));
    // Changes made before a Cancel must not reach the board's layers.
    EXPECT_EQ(layers, before);
}

TEST_F(MaterialDialogs, WizardChecksTheRanges) {
    struct {
        std::vector<std::pair<int, int>> ranges;
        const char* message;
    } cases[] = {{{{3, 1}, {1, 2}}, nullptr},
                 {{{0, 2}, {1, 3}}, "分段有重疊,請修改!"},
                 {{{0, 0}, {2, 3}}, "分段有重疊,請修改!"},
                 {{{5, 1}}, "分段區域超出范圍, 請修改!"}};
    for (const auto& c : cases) {
        edges.clear();
        for (auto [from, to] : c.ranges) {
            tagEdgeMat edge;
            edge.name = "PVC";
            edge.from = from, edge.to = to;
            edges.push_back(edge);
        }
        const size_t count = edges.size();
        // No layers are given, and the first step lets an empty list pass. A range is checked only
        // on finishing, and a refused one ends the script and so cancels the wizard.
        EXPECT_EQ(assign(18, {"[CMatStep1] Next", "[CMatStep2] 12325"}), !c.message);
        EXPECT_EQ(told, c.message ? c.message : "");
        EXPECT_EQ(edges.size(), count);
    }
}

TEST_F(MaterialDialogs, OneBandForAllEdges) {
    // Button 1187 gives the band of the chosen row to all rows of the list, which has four here
    // because no edge had a band before.
    EXPECT_TRUE(assign(18, {"[CMatStep1] Next", "[CMatStep2] 1045:2 1247", "[155] 1507=封邊木方 1044:1 OK",
                            "[CMatStep2] 1187 12325"}));
    ASSERT_EQ(edges.size(), 4u);
    EXPECT_EQ(edges[3].name, "Pine");
    EXPECT_EQ(edges[3].from, 3);
    // The four bands of the first run are still in edges; 1067 turns them into a single one that
    // starts and ends at the same vertex.
    EXPECT_TRUE(assign(18, {"[CMatStep1] Next", "[CMatStep2] 1045:3 1067 12325"}));
    ASSERT_EQ(edges.size(), 1u);
    EXPECT_EQ(edges[0].from, edges[0].to);
}

// A board outside of any drawing.
struct LooseBoard : FurnitureBoard {
    // The first point is repeated at the end, so a rectangle has five entries. Without hasOutline
    // the call fails, which is how a board without a contour is played.
    bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override {
        points = {{0, 0, 0}, {L, 0, 0}, {L, W, 0}, {0, W, 0}, {0, 0, 0}};
        corners.assign(points.size(), true);
        return hasOutline;
    }
    // Counts the calls and reports success, since the count is never 0 after adding one.
    bool Rebuild() override { return ++rebuilt; }

    std::optional<Curve> outline() override { return {}; }
    bool IsRectangleStyle() const override { return true; }
    double CaculateBoundArea() const override { return 0; }
    bool GetAreaCircum(double&, double&) override { return false; }
    bool Is2dBoard() const override { return false; }
    bool GetDataFromDlg() override { return false; }
    void PrepareObject() override {}

    bool isSeenAllRound() const override { return isDoor; }

    bool hasOutline = true, isDoor = false;
    int rebuilt = 0;
};

// Only edges that have a band stand in the list, so nobody sees that the others get none.
TEST_F(MaterialDialogs, TheEdgesOfADoorThatStayBareAreNamed) {
    const struct {
        bool isDoor;
        std::vector<std::pair<int, int>> banded;
        const char* bare;
    } cases[] = {
        {true, {{0, 1}, {2, 3}}, "2->3、4->1"},
        {true, {{3, 2}}, "3->4"},
        {true, {{0, 0}}, ""},
        {false, {{0, 1}, {2, 3}}, ""},
    };
    for (const auto& c : cases) {
        LooseBoard board;
        board.isDoor = c.isDoor;
        for (const auto& [from, to] : c.banded) {
            tagEdgeMat& edge = board.edgeMats.emplace_back();
            edge.name = "PVC", edge.from = from, edge.to = to;
        }
        // The list holds only the rows that have a band, so 1187 doesn't reach the bare edges
        // here.
        Script script({"[CMatStep1] Next", "[CMatStep2] 1045:1 1187 12325"});
        EXPECT_TRUE(board.GetMaterialInfoFromDlg());
        const QString told = script.printed.join("");
        // The edges stand between the colon and the full stop of the message; without a message
        // both cuts give an empty text.
        EXPECT_EQ(told.section("：", 1).section("。", 0, 0), c.bare) << told.toStdString();
    }
}

TEST_F(MaterialDialogs, FrameOfAHollowBoardIsOneLayer) {
    LooseBoard board;
    tagOneLayerFrameData layer;
    layer.thickness = 8.4;
    layer.strips.resize(2);
    layer.strips[0].label = "Old O";
    // Two frame layers of 8.4 are shown to the wizard as one layer of 16.8.
    board.frameLayers = {layer, layer};
    {
        Script script({"[CMatStep1] 1495:1 1065"});
        EXPECT_FALSE(board.GetMaterialInfoFromDlg());
        EXPECT_TRUE(script.failure.contains("不能用")); // the frame can't be taken away here
    }
    // The chosen timber, given by name and code, goes to every strip of every frame layer and
    // replaces the old label. The quotes keep its two words together.
    Script script({"[CMatStep1] 1238=\"Pine P\" Next", "[CMatStep2] 12325"});
    EXPECT_TRUE(board.GetMaterialInfoFromDlg());
    EXPECT_EQ(script.failure, "");
    // The cancelled wizard above must not have rebuilt the board, so this is the first time.
    EXPECT_EQ(board.rebuilt, 1);
    ASSERT_EQ(board.boardMats.size(), 1u);
    EXPECT_TRUE(board.boardMats[0].IsFrameBd());
    EXPECT_EQ(board.boardMats[0].thickness, "16.8");
    EXPECT_EQ(board.frameLayers[1].strips[1].label, "Pine P");

    // Without its frame the board loses the layer that stood for it.
    board.frameLayers.clear();
    Script plain({"[CMatStep1] Next", "[CMatStep2] 12325"});
    EXPECT_TRUE(board.GetMaterialInfoFromDlg());
    EXPECT_TRUE(board.boardMats.empty());

    board.hasOutline = false;
    Script nothing({});
    EXPECT_FALSE(board.GetMaterialInfoFromDlg());
    // The count stays at 2, as a board without an outline is turned away before anything is
    // rebuilt.
    EXPECT_EQ(board.rebuilt, 2);
}

TEST_F(MaterialDialogs, BoardNeedsAName) {
    QString name = "old", number = "1";
    {
        // A name made of spaces counts as none, so OK is refused and the caller's name isn't
        // touched.
        Script script({"[679] 1058=\"  \" OK"});
        EXPECT_FALSE(kiv_GetBoardInfo(1, 1, 1, name, number, layers, edges));
        EXPECT_EQ(name, "old");
    }
    Script script({"[679] 1058=\" Side \" 1136=7 OK"});
    EXPECT_TRUE(kiv_GetBoardInfo(1, 1, 1, name, number, layers, edges));
    // Spaces around the name are cut off before it is stored.
    EXPECT_EQ(name, "Side");
    EXPECT_EQ(number, "7");

    CBoardMatTypeDlg type;
    type.matStyle = 3;
    Script mirror({"[136] 1008=鏡子 OK"});
    EXPECT_EQ(type.exec(), Dialog::OK);
    EXPECT_EQ(type.matStyle, 4);
}

} // namespace
