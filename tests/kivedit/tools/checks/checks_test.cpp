#include "kivadd/model/pairs/board_pairs.h"
#include "kivedit/tools/measure/board_boxes.h"
#include "kivhardware/accessories/hinge.h"
#include "partvault/catalogue/catalogue.h"
#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "platform/drawing/curve_entities.h"
#include "tests/kivedit/tools/placed_cabinet.h"

#include <QApplication>
#include <QMessageBox>
#include <QTimer>

#include <random>

namespace {

struct Checks : PlacedCabinet {
    // The lines that the script puts into the window with this title.
    static std::string report(const QString& script, const QString& title) {
        QStringList lines = run(script).split('\n').filter('[' + title + "] ");
        return lines.replaceInStrings('[' + title + "] ", "").join('|').toStdString();
    }
    static std::string interferences(const QString& boards) {
        return report("CHK_interfere\n" + boards, "板間干涉檢查報告");
    }
    static std::string numbers() {
        return ofBoards([](Board& board) { return board.partNo; });
    }
};

// Somebody at the window, who selects all boards.
struct Person : InputSource {
    Person() {
        setInputSource(this);
        setDialogDriver(nullptr);
    }
    ~Person() override {
        setInputSource(nullptr);
        setDialogDriver(usual);
    }
    InputAnswer ask(const InputRequest&) override {
        const bool isFirst = !std::exchange(hasSelected, true);
        if (isFirst && beforeSelecting)
            beforeSelecting();
        return {.kind = isFirst ? InputAnswer::Text : InputAnswer::Enter, .text = isFirst ? "all" : ""};
    }
    void print(const QString& text) override { said += text; }
    bool isScript() const override { return false; }

    DialogDriver* const usual = dialogDriver();
    bool hasSelected = false;
    std::function<void()> beforeSelecting;
    QString said;
};

TEST_F(Checks, GoodNewsStandsInABox) {
    ensureApplication();
    QString news;
    QTimer closesBox;
    closesBox.callOnTimeout([&] {
        if (auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget())) {
            news = box->text();
            box->close();
        }
    });
    closesBox.start(0);
    Person person;
    runCommand("CHK_interfere");
    EXPECT_EQ(news, "板與板之間無干涉");
}

TEST_F(Checks, BoardsThatCutIntoEachOtherAreNamedInOrderAndStayLit) {
    EXPECT_THAT(printed("CHK_interfere\nall"), HasSubstr("板與板之間無干涉"));
    expectNothingLeftOver();

    addBoard("擱板", "G", 774, 280, {13, 10, 300}, kX, kY); // 5 into each side
    EXPECT_EQ(interferences("all"), "左側板S1 與 擱板G 有干涉|右側板S2 與 擱板G 有干涉");
    EXPECT_EQ(litBoards(), "左側板 右側板 擱板");
    ASSERT_EQ(temporaryVectors().size(), 2u);
    EXPECT_NEAR((place().inverse() * temporaryVectors()[0].from).x, 18, 0.1);
    run("REGENALL");
    expectNothingLeftOver();
    EXPECT_EQ(interferences("$5 $2"), "擱板G 與 右側板S2 有干涉|擱板G 與 左側板S1 有干涉");

    run("ERASE\n$5"); // the sides are still lit, though nothing is wrong with them now
    EXPECT_EQ(interferences("all"), "");
    expectNothingLeftOver();
}

TEST_F(Checks, TheWindowOfFindingsGoesWithTheirDrawingAndTakesItsMarksAlong) {
    ensureApplication();
    addBoard("擱板", "G", 774, 280, {13, 10, 300}, kX, kY);
    const auto findings = []() -> QWidget* {
        for (QWidget* window : QApplication::topLevelWidgets()) {
            if (window->isVisible() && window->windowTitle() == "板間干涉檢查報告")
                return window;
        }
        return nullptr;
    };
    Person person;
    const auto check = [&] {
        person.hasSelected = false;
        runCommand("CHK_interfere");
        ASSERT_TRUE(findings());
        EXPECT_EQ(litBoards(), "左側板 右側板 擱板");
    };
    check();
    check();
    person.beforeSelecting = [&] { findings()->close(); }; // the last report is in the way
    check();
    person.beforeSelecting = {};
    findings()->close();
    expectNothingLeftOver();

    check();
    runCommand("NEW");
    EXPECT_FALSE(findings());
    EXPECT_TRUE(temporaryVectors().empty());
}

TEST_F(Checks, NormalInterferenceIsPassedOverAndShownAlsoInACopy) {
    addBoard("擱板", "G", 774, 280, {13, 10, 300}, kX, kY);
    run("SETVAR\npickstyle\n0\nSetNInterBds\n$5\n$1\nSETVAR\npickstyle\n1\nCOPY\nall\n0,0\n3000,0\nERASE\n$1 "
        "$5");
    EXPECT_EQ(interferences("all"), "右側板S2 與 擱板G 有干涉");
    run("DisNInterBds\n$5"); // the check has left others lit
    EXPECT_EQ(litBoards(), "左側板");
    EXPECT_FALSE(temporaryVectors().empty()) << "where the boards cut into each other stays marked";
}

TEST_F(Checks, BoardsThatMeetNeedTwoFittings) {
    const auto unjoined = [] {
        return QString::fromStdString(report("REGENALL\nCheckFix\nall", "漏定位檢查報告"))
            .replace("可能少偏心件，圓榫或擱板銷", "!")
            .toStdString();
    };
    addBoard("短板", {}, 759, 280, {20, 10, 300}, kX, kY); // 2 from the left side, 3 from the right one
    EXPECT_EQ(unjoined(),
              "左側板S1與底板!|左側板S1與頂板T!|左側板S1與短板!|右側板S2與底板!|右側板S2與頂板T!");
    run("ERASE\n$5");
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    saveAndOpen();
    EXPECT_THAT(printed("CheckFix\nall"), HasSubstr("無漏定位"));
    expectNothingLeftOver();

    run("EraseHW\n$-1");
    EXPECT_EQ(unjoined(), "右側板S2與頂板T!");
    EXPECT_EQ(litBoards(), "右側板 頂板");
}

// It has room for one, about which it can turn.
TEST_F(Checks, ASingleFittingIsReportedInANarrowRailToo) {
    addBoard("望板", "R", 764, 50, {18, 10, 300}, kX, kY);
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    run("BiasDowelFix\n$5\n$1\n<enter>\n<enter>\n[165] OK");
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"),
              "左側板S1與望板R可能少偏心件，圓榫或擱板銷|右側板S2與望板R可能少偏心件，圓榫或擱板銷");
}

TEST_F(Checks, ADoorNeedsTwoHingesAndNoJoints) {
    const AcDbObjectId door = addDoor();
    const auto addHinge = [&](double at) {
        kiv_HingeFix({"鉸鏈", "JL-35", "35杯 110度"}, {door, entity(1)}, at);
    };
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    addHinge(100);
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"), "門  少鉸鏈");
    EXPECT_EQ(litBoards(), "門");
    addHinge(500);
    EXPECT_THAT(printed("CheckFix\nall"), HasSubstr("無漏定位"));
}

TEST_F(Checks, ADoorHangsOnTheBoardBesideItsHinges) {
    addDoor();
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    run("HingeFix\n$5\n$1\n<enter>\n<enter>\n<enter>");
    EXPECT_THAT(printed("openBd\n$5\n90\n<enter>\nCheckFix\nall"), HasSubstr("無漏定位"));
    EXPECT_EQ(report("ResotreAll\nMOVE\n$5\n0,0,0\n0,0,900\nCheckFix\nall", "漏定位檢查報告"),
              "門  少鉸鏈：有 2 個五金件不在板上，請更新五金件，或刪除後重新布置");
}

// Where its leaf touches the carcass it needs no joint.
TEST_F(Checks, TheDoorOfAParametricUnitNeedsHingesToo) {
    run("NEW\nParamUnit\n[自定義參數化部件庫] 部件類型=Cabinet 部件名稱=單門柜 圖形生成\n"
        "[自定義參數化部件驅動參數] 開始生成\n0,0\n0\n[自定義參數化部件庫] 取消");
    EXPECT_THAT(report("CheckFix\nall", "漏定位檢查報告"),
                testing::AllOf(HasSubstr("門板 B08 少鉸鏈"), testing::Not(HasSubstr("門板B08"))));
}

TEST_F(Checks, ADrawerIsPassedOverAndAnotherUnitThatSlidesIsNot) {
    join(3, 1), join(3, 2), join(4, 1);
    run("drawer\n$4\n$3\n$1\n$2\n[生成抽屜] 上掩=0 左掩=0 均布=on 抽屜個數=2 OK");
    const std::string missing = report("CheckFix\nall", "漏定位檢查報告");
    EXPECT_THAT(missing, HasSubstr("右側板"));
    EXPECT_THAT(missing, testing::Not(HasSubstr("屜")));
    run("MakeRandom_Unit\n$1 $2 $3 $4\nS\n0,0,0\n0,-1,0");
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"), missing);
}

TEST_F(Checks, UnitsAndThinBacksNeedNoJoints) {
    run("inlay_door\n$4\n$3\n$1\n$2\n[旋轉門] 門樣式=玻璃框架門 安裝方式=掩門 OK");
    run("back_board\n$1\n$2\n$4\n$3\n[背板] 厚=5 OK\n$back = -1\nVerBoard\n$4\n$3\n$back\n"
        "[立隔板] 中間 OK\n$1\n$2");
    ASSERT_GT(drawing().entities().size(), 12u);
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"),
              "底板與立隔板可能少偏心件，圓榫或擱板銷|頂板T與立隔板可能少偏心件，圓榫或擱板銷");
}

// Each joint has cams 54, 150 and 246 from the front, whose holes are 15 wide and those of their bolts 10,
// and dowels between them. The bottom or the left side is cut off behind.
TEST_F(Checks, EveryHoleHasToLieWhollyInItsBoard) {
    for (const QString joint : {"$3\n$1", "$3\n$2", "$4\n$1", "$4\n$2"})
        run("BiasDowelFix\n" + joint + "\n<enter>\n<enter>\n[165] 數量=3 OK");
    run("RandomHole\n$3\nN\nN\nN\nN\nY\n<enter>\n<enter>\n100\n0\n20\n<enter>"); // a notch for a cable
    const struct {
        int board;
        double by;
        std::string found;
    } cases[] = {{3, 0, ""},
                 {3, 46, ""},
                 {3, 47.5, "左側板S1與底板!|右側板S2與底板!"},
                 {3, 60, "左側板S1與底板!|右側板S2與底板!"},
                 {1, 48, ""},
                 {1, 50, "左側板S1與底板!|左側板S1與頂板T!"}};
    for (const auto& [number, by, found] : cases) {
        const auto board = openAs<Board>(entity(number));
        double& depth = number == 3 ? board->W : board->L;
        const double before = std::exchange(depth, depth - by);
        withAnswers("", [&] { board->Rebuild(); });
        EXPECT_EQ(QString::fromStdString(report("CheckFix\nall", "漏定位檢查報告"))
                      .replace("：有 1 個五金件不在板上，請更新五金件，或刪除後重新布置", "!")
                      .toStdString(),
                  found)
            << number << by;
        depth = before;
        withAnswers("", [&] { board->Rebuild(); });
    }
}

// The holes have a radius of 4; the middles lie 283 and 297 from that of a round board, whose radius is 300.
TEST_F(Checks, AHoleMayNotBreakOutOfARoundBoardEither) {
    for (const auto& [place, found] :
         {std::pair(100, ""), {90, "普通板：有 1 個五金件不在板上，請更新五金件，或刪除後重新布置"}}) {
        run(QString("NEW\nGeneralBd\n[162] 1054=圓形 1011=600 OK\n0,0\nRandomHole\n$1\nN\nN\nN\nN\nY\n"
                    "<enter>\n<enter>\n%1\n%1\n4\n<enter>")
                .arg(place));
        openAs<Board>(entity(1))->SetName("普通板", true);
        EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"), found);
    }
}

// The cams of the bottom lie 54, 150 and 246 from the front.
TEST_F(Checks, AFittingInACutOutIsLost) {
    for (const QString joint : {"$3\n$1", "$3\n$2", "$4\n$1", "$4\n$2"})
        run("BiasDowelFix\n" + joint + "\n<enter>\n<enter>\n[165] 數量=3 OK");
    const auto cut = [](const BoardFrame& board, double across, const QString& kind) {
        auto circle = std::make_unique<AcDbCircle>(board.p0 + board.length() * 40 + board.width() * across +
                                                       board.thickness() * board.H,
                                                   board.thickness(), 20);
        const AcDbObjectId line = drawing().append(std::move(circle));
        run(QString("MakeCave\n$3\n$#%1\n[開孔槽] 1065=on %2 OK").arg(line.handle(), kind));
    };
    const auto bottom = openAs<Board>(entity(3));
    cut(*bottom, 100, "通孔=on");
    cut(*bottom, 150, "通孔=off 1119=3"); // its ground is drilled
    EXPECT_THAT(printed("CheckFix\nall"), HasSubstr("無漏定位"));
    cut(*bottom, 150, "通孔=on");
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"),
              "左側板S1與底板：有 1 個五金件不在板上，請更新五金件，或刪除後重新布置");
}

// The top lies on pins, 37 from its front and back edge. A pipe needs a notch in its corner. Beside a smaller
// one the pin's tip still carries.
TEST_F(Checks, APinUnderANotchIsLost) {
    join(3, 1), join(3, 2);
    for (const QString side : {"$1", "$2"})
        run("ShelfFix\n$4\n" + side + "\n<enter>\n<enter>\n<enter>\n0\n0");
    for (const auto& [radius, found] : {std::pair(37.5, ""),
                                        {60, "左側板S1與頂板T可能少偏心件，圓榫或擱板銷：有 1 "
                                             "個五金件不在板上，請更新五金件，或刪除後重新布置"}}) {
        const auto top = openAs<Board>(entity(4));
        const AcGePoint3d corner = top->p0 + top->thickness() * top->H;
        drawing().append(std::make_unique<AcDbCircle>(corner, top->thickness(), radius));
        run("MakeCave\n$4\n$-1\n[開孔槽] 1065=on 通孔=on OK");
        EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"), found);
    }
}

TEST_F(Checks, FittingsThatTheCatalogueLacksHoldAllTheSame) {
    const AcDbObjectId door = addDoor();
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    run("HingeFix\n$5\n$1\n<enter>\n<enter>\n<enter>\nHandleFix\n$5\n<enter>\n<enter>\n<enter>");
    for (const QString kind : {"BiasConnector", "Hinge", "FURHandle"})
        ASSERT_TRUE(hwDatabase().execute("DELETE FROM " + kind));
    EXPECT_THAT(printed("CheckFix\nall"), HasSubstr("無漏定位"));
    EXPECT_THAT(printed("openBd\n$5\n90\n<enter>\nCheckFix\nall"), HasSubstr("無漏定位"));
    const auto board = openAs<Board>(door);
    board->L = 700; // the handle is 40 from the other end
    withAnswers("", [&] { board->Rebuild(); });
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"),
              "門：有 1 個五金件不在板上，請更新五金件，或刪除後重新布置");
}

// The door hangs on the left side and has a handle. Two eccentrics join each corner of the cabinet, under
// which stands a foot.
TEST_F(Checks, WhatHasLostItsBoardIsNamedAndGoesWithAnUpdate) {
    addDoor();
    join(3, 1), join(3, 2), join(4, 1), join(4, 2);
    run("HingeFix\n$5\n$1\n<enter>\n<enter>\n<enter>\nHandleFix\n$5\n<enter>\n<enter>\n<enter>\n"
        "UCS\nw\nAsseHwFix\n5000,3000\nSETVAR\npickstyle\n0");
    const struct {
        const char *change, *found;
        int deleted;
    } cases[] = {
        {"HideBoard\n$1", "", 0},
        {"openBd\n$5\n90\n<enter>", "", 0},
        {"Assemble\nall\n[message] no\nall\n[message] yes", "", 0},
        {"MIRROR\nall\n0,0\n0,1\nY", "", 0},
        {"ERASE\n$5", "左側板S1!2|拉手 LS-96 96!1", 3},
        {"HideBoard\n$1\nERASE\n$5", "左側板S1!2|拉手 LS-96 96!1", 3},
        {"ERASE\n$2", "底板!2|頂板T!2", 4},
        {"ERASE\n$3", "左側板S1!2|右側板S2!2", 4},
        {"COPY\n$1\n0,0\n0,0\nERASE\n$1", "底板與左側板S1?|頂板T與左側板S1?|底板!2|頂板T!2", 4},
    };
    for (const auto& [change, found, deleted] : cases) {
        SCOPED_TRACE(change);
        run(QString("UNDO\nBegin\n") + change);
        const auto check = [] {
            return QString::fromStdString(report("CheckFix\nall", "漏定位檢查報告"))
                .replace("可能少偏心件，圓榫或擱板銷", "?")
                .replace("：有 ", "!")
                .remove(" 個五金件不在板上，請更新五金件，或刪除後重新布置")
                .toStdString();
        };
        EXPECT_EQ(check(), found);
        const QString told = QString("刪除了 %1 個五金件").arg(deleted);
        EXPECT_EQ(run("UpdateHw").contains(told), deleted > 0);
        EXPECT_THAT(check(), Not(HasSubstr("!")));
        run("UNDO\nEnd\nU");
    }
    EXPECT_TRUE(run("ERASE\n$1\nUpdateHw").contains("無法定位 2 個: 門，所連的板已刪除"));
}

// A leg isn't a board: it may have been united with one, or stand in a block that was taken apart.
TEST_F(Checks, AnUpdateKeepsWhatJoinsABoardToALeg) {
    run("Primitive_Box\n-60,0,0\n0,60\n700\nBiasDowelFix_edge\n$3\n$-1\nY\n<enter>\n<enter>\n[165] OK\n"
        "SETVAR\npickstyle\n0");
    const size_t fitted = AcDbDatabase::working().entities().size();
    ASSERT_GT(fitted, 5u);
    run("MOVE\nall\n0,0\n1000,0\nERASE\n$5");
    EXPECT_FALSE(run("UpdateHw").contains("刪除了"));
    EXPECT_EQ(AcDbDatabase::working().entities().size(), fitted - 1);
}

TEST_F(Checks, ACancelledCheckSaysNothing) {
    run("LINE\n0,0\n100,0\n<enter>");
    for (const QString command : {"CHK_interfere", "CheckFix", "CheckMat"}) {
        for (const char* answer : {"<esc>", "<enter>", "$5"}) {
            EXPECT_EQ(run(command + '\n' + answer).count('\n'), 2) << command.toStdString();
            expectNothingLeftOver();
        }
    }
}

TEST_F(Checks, MissingMaterialsAreNamed) {
    const auto assign = [](int place, size_t layers, size_t edges) {
        const auto board = openAs<Board>(entity(place));
        board->SetMaterial(std::vector<tagBoardMat>(layers), std::vector<tagEdgeMat>(edges));
        board->Rebuild();
    };
    assign(1, 1, 1), assign(2, 0, 0), assign(3, 1, 1), assign(4, 1, 0);
    EXPECT_EQ(report("CheckMat\nall", "板件材料檢查報告"),
              "右側板 S2 沒有指定基材與面材|右側板 S2 沒有指定封邊材料|頂板 T 沒有指定封邊材料");
    EXPECT_EQ(litBoards(), "右側板 頂板");
    assign(2, 1, 1), assign(4, 1, 1);
    run("back_board\n$1\n$2\n$4\n$3\n[背板] 厚=5 OK");
    EXPECT_EQ(report("CheckMat\nall", "板件材料檢查報告"), "背板  沒有指定基材與面材");
    assign(5, 1, 0);
    EXPECT_THAT(printed("CheckMat\nall"), HasSubstr("所有板件已經指定材料！"));
}

TEST_F(Checks, BoardsThatAreNotAsThickAsTheirSheetsAreNamed) {
    struct Layer {
        const char *type, *thickness;
    };
    const Layer sheet{"刨花板", "18"}, laminate{"面材", "1"}, veneer{"薄木", "0.6"}, pane{"玻璃", "5"};
    const struct {
        double thickness;
        std::vector<Layer> layers;
        const char* sum = nullptr; // when it is told
    } cases[] = {
        {18, {sheet}},
        {16, {sheet}, "18"},
        {18, {sheet, sheet}, "36"}, // a new colour was added to the old one
        {36, {sheet, sheet}},
        {18, {veneer, sheet, veneer}},
        {18, {laminate, sheet}},
        {20, {laminate, sheet, laminate}},
        {25, {laminate, sheet, laminate}, "20"},
        {25, {{"纖維板", "24"}}}, // as it is sold
        {18, {sheet, pane}},      // of a door
        {18, {pane}},
        {23, {{"木方", "25"}, veneer}}, // planed
        {18, {{"纖維板", ""}}},
    };
    for (const auto& c : cases) {
        const auto board = openAs<Board>(entity(4));
        board->boardMats.clear();
        for (const Layer& layer : c.layers)
            board->boardMats.push_back({{.m_type = layer.type, .thickness = layer.thickness}});
        board->H = c.thickness;
        board->Rebuild();
        const QString told =
            c.sum ? QString("頂板: 材料加起來厚 %1，板厚 %2。").arg(c.sum).arg(c.thickness) : QString();
        EXPECT_EQ(run("CheckMat\nall").split('\n').filter("加起來").join('|').toStdString(),
                  told.toStdString());
    }
    // A section may be thicker, as a worktop with its upstand, but not drawn on edge.
    for (const auto& [corner, told] : {std::pair{"18,100", true}, {"100,18", false}, {"600,60", false}}) {
        run(QString("NEW\nRECTANG\n0,0\n%1\nGeneralBd\n[通用板] 樣式=自定義截面形狀 寬=900 OK\n$-1")
                .arg(corner));
        const auto board = openAs<Board>(drawing().entities().back());
        board->boardMats = {{{.m_type = "刨花板", .thickness = "18"}}};
        board->Rebuild();
        EXPECT_EQ(run("CheckMat\nall").contains("材料加起來厚 18"), told) << corner;
    }
}

TEST_F(Checks, BoardsThatAreMadeThickerThanTheirSheetsAreNamedAtOnce) {
    for (int i : {1, 2}) {
        const auto board = openAs<Board>(entity(i));
        board->boardMats = {{{.m_type = "刨花板", .thickness = "18"}}};
        board->Rebuild();
    }
    const QString said = run("ATTEDIT\n$1\n<enter>\n[179] 1054=厚(H) 修改\n[244] 1004=25 OK\n"
                             "[179] 1054=厚(H) 復制\n$2\n[179] OK");
    EXPECT_EQ(said.count("材料加起來厚 18，板厚 25。"), 2) << said.toStdString();

    run("LINE\n0,0\n900,0\n<enter>\nCreateCurveBd\n$-1\n[曲線板] 厚=18 OK");
    const auto bent = openAs<FurnitureBoard>(drawing().entities().back());
    bent->boardMats = {{{.m_type = "刨花板", .thickness = "18"}}};
    bent->Rebuild();
    const QString saidOfBent = run("ATTEDIT\n$-1\n[179] 1054=厚(H) 修改\n[244] 1004=25 OK\n[179] OK");
    EXPECT_TRUE(saidOfBent.contains("材料加起來厚 18，板厚 25。")) << saidOfBent.toStdString();
}

TEST_F(Checks, NumbersRunInTheOrderOfPickingAndNoBoardIsMadeAnew) {
    const AcDbObjectIdArray blocks = drawing().blocks();
    run("AutoNo\n$3\n[零件自動編號] 開始號碼=9 OK"); // the pick takes the whole cabinet
    EXPECT_EQ(numbers(), "H20A-10 H20A-11 H20A-09 H20A-12");
    EXPECT_EQ(drawing().blocks(), blocks);
    run("U\nAutoNo\nall\n[196] Cancel");
    EXPECT_EQ(numbers(), "S1 S2 T");
    run("AutoNo\nall\n[196] 編號頭=\"  \" OK");
    EXPECT_EQ(numbers(), "09 10 11 12");
    run("AutoNo\nall\n[196] 編號頭=\" K \" 開始號碼=99 OK");
    EXPECT_EQ(numbers(), "K-99 K-100 K-101 K-102");
}

TEST_F(Checks, AHeapOfBoardsGivesWhatAComparisonOfAllPairsWould) {
    run("NEW");
    std::mt19937 random(2);
    const auto oneOf = [&](std::vector<double> values) { return values[random() % values.size()]; };
    // On a grid, so that many meet exactly, and others just within the gap or just beyond it.
    const auto position = [&] { return oneOf({0, 100, 200, 300}) + oneOf({0, 0, 18, 18, 20.4, 20.6, -2.4}); };
    const AcGeMatrix3d heaps[] = {{}, place(), AcGeMatrix3d::rotation(0.6, {1, 2, 3}, {900, 0, 0})};
    const AcGeVector3d axes[] = {kX, kY, kZ, kX};
    for (int i = 0; i < 210; ++i) {
        const size_t axis = random() % 3;
        const AcGeMatrix3d tilt = AcGeMatrix3d::rotation(oneOf({0, 0, 0, 0, 0.3, 2}), {3, 1, 2});
        addBoard("板", QString::number(i), oneOf({82, 100, 182, 200}), oneOf({82, 100, 182}),
                 {position(), position(), position()}, tilt * axes[axis], tilt * axes[axis + 1],
                 heaps[i % 3]);
    }
    addBoard("長板", {}, 20000, 200, {-9000, 50, 100}, kX, kY);
    kiv_MakeBoard("藏板", 50, 50, 5, {9, 9, 6}, {10, 9, 6}, {9, 10, 6}, {9, 9, 7}, 1);
    addBoard("外板", {}, 100, 100, {0, 0, 0}, kX, kY, {}); // all around the last one

    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : drawing().entities())
        boards.push_back(openAs<Board>(id));
    QStringList cutting, meeting;
    for (size_t i = 0; i < boards.size(); ++i) {
        for (size_t j = i + 1; j < boards.size(); ++j) {
            const Board &a = *boards[i], &b = *boards[j];
            if (kiv_TwoBoards_interfere(a, b, false))
                cutting << a.name + a.partNo + " 與 " + b.name + b.partNo + " 有干涉";
            if (int face = 0; kiv_GetBoardFixFace(b, a, face) || kiv_GetBoardFixFace(a, b, face))
                meeting << a.name + a.partNo + "與" + b.name + b.partNo + "可能少偏心件，圓榫或擱板銷";
        }
    }
    ASSERT_GT(std::min(cutting.size(), meeting.size()), 30);
    EXPECT_EQ(interferences("all"), cutting.join('|').toStdString());
    EXPECT_EQ(report("CheckFix\nall", "漏定位檢查報告"), meeting.join('|').toStdString());
}

TEST(NearBoxes, AreThoseThatAComparisonOfAllPairsFinds) {
    std::mt19937 random(1);
    const auto upTo = [&](double x, double y, double z) {
        return AcGeVector3d{double(random() % int(x)), double(random() % int(y)), double(random() % int(z))};
    };
    std::vector<AcDbExtents> boxes(300);
    for (AcDbExtents& box : boxes) {
        box.addPoint(AcGePoint3d() + upTo(60, 200, 40));
        box.addPoint(box.minPoint + upTo(20, 50, 20));
    }
    const auto neighbours = laterNeighbours(boxes, 2.5);
    for (size_t a = 0; a < boxes.size(); ++a) {
        std::vector<int> expected;
        for (size_t b = a + 1; b < boxes.size(); ++b) {
            const AcGeVector3d ahead = boxes[b].minPoint - boxes[a].maxPoint,
                               behind = boxes[a].minPoint - boxes[b].maxPoint;
            if (std::max({ahead.x, ahead.y, ahead.z, behind.x, behind.y, behind.z}) <= 2.5)
                expected.push_back(b);
        }
        EXPECT_EQ(neighbours[a], expected);
    }
}

} // namespace
