/*
 * Runs the unit wizard and the expression builder from scripted answers, then checks what they
 * print and what they leave behind. Wizard tests pass their answers through the library dialog and
 * afterwards read the library from its file again, so they see only what was saved. Data that the
 * wizard would not accept or offer is first written straight into that file.
 */
#include "kivparam/dialogs/expression_builder.h"
#include "kivparam/dialogs/unit_wizard.h"
#include "tests/kivparam/dialogs/library_fixture.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

using testing::HasSubstr;

// Changes the open shelves: parameters W, D, H, K; boards 1 to 8, of which 2 is based on 1.
class UnitWizard : public UnitLibrary {
protected:
    static std::string change(const QString& answers) {
        return inLibrary("[605] 修改\n" + answers + "\n[605] OK");
    }
    // Rows count from 1, so row 4 is boards[3]. The answers must end back on the board page,
    // because Next and Finish are sent there.
    static std::string changeBoard(int row, const QString& answers) {
        return change(QString("[1545] Next Next 1141:%1!\n").arg(row) + answers + "\n[1547] Next Finish");
    }
};

TEST_F(UnitWizard, KeepsTheUserOnAPageThatIsNotDone) {
    // The row is chosen once for eight removals, so each must leave another row selected. Where
    // board 1 is removed, Next stops and moves the mark from the chosen row to board 2, whose base
    // is gone.
    const QString boards = "[1545] Next Next ", remove = "刪除\n[message] yes\n[1547] ";
    const struct {
        QString answers;
        std::string printed;
    } cases[] = {
        {"[1545] 部件名稱=\" \" Next\n[1545] Cancel", "部件名不能為空!"},
        {"[1545] 部件名稱=\"單門柜 \" Next\n[1545] Cancel", "已經有相同名稱的部件存在!"},
        {boards + "1141:8 " + remove.repeated(8) + "Next\n[1547] Cancel", "必須至少有一塊板!"},
        {boards + "1141:1 " + remove + "1141:3 Next 1141? Cancel", "> 2 | 右旁板 | A02 | 1 | 坐標系"},
        {boards + "Next 部件編組=on 滑動 Finish Cancel", "必須給定滑動軸兩點的所有坐標值!"},
        {"[1545] Next 增加\n[610] 參數名=A+B OK 參數名=\" \" OK Cancel\n[1546] Cancel",
         "參數中不能含有操作符"},
        {boards + "新建板\n[625] Next\n[625] 板件名稱=A Next Next 1128=1 1135=1 Next\n[620] 1004=1 Next x=0 "
                  "y=0 Next\n"
                  "[613] z=0 Next Next 旋轉 x1=0 y1=0 z1=0 x2=0 y2=1 Finish Cancel\n[1547] Cancel",
         "必須給定滑動軸兩點的所有坐標值!"},
        {boards + "1141:4!\n[625] Next Next 1128=(W-36)) Next Cancel\n[1547] Cancel",
         "頂板的表達式(W-36))中缺少數值、運算符或括號!"},
        {boards + "1141:4!\n[625] Next Next Next z=2(H-18) Next Cancel\n[1547] Cancel",
         "頂板的表達式2(H-18)中缺少數值、運算符或括號!"},
        {boards + "1141:4!\n[625] Next Next Next z=(H-K-18)/ Next Cancel\n[1547] Cancel",
         "頂板的表達式(H-K-18)/中缺少數值、運算符或括號!"},
        {boards + "Next 部件編組=on 滑動 x1=0 y1=0 z1=0 x2=(D y2=0 z2=0 Finish Cancel",
         "開放層架的表達式(D中缺少數值、運算符或括號!"},
    };
    // Each case ends in Cancel, so the file must stay the same to the byte.
    const QByteArray before = read(file);
    for (const auto& [answers, printed] : cases) {
        EXPECT_THAT(change(answers), HasSubstr(printed));
        EXPECT_TRUE(read(file) == before);
    }
}

TEST_F(UnitWizard, LeavesAnExpressionThatTheLibraryHoldsAsItIs) {
    // Typed in the wizard, this expression would be refused. Here only the name is changed, and
    // the untouched length must not hold the user back.
    changeStored([](std::vector<Param_Unit>& units) { units[0].boards[3].length = "(W-36))"; });
    changeBoard(4, "[625] 板件名稱=蓋板 Next Next Next Next Next Finish");
    EXPECT_EQ(stored()[0].boards[3].name, "蓋板");
    EXPECT_EQ(stored()[0].boards[3].length, "(W-36))");
}

TEST_F(UnitWizard, TakesNoParameterTwice) {
    // A name taken in any case is refused and the row that bears it becomes current. So trying d
    // on K leads to D, and the deletion removes D while K keeps its 60. W may become w, as its
    // only match is itself.
    const std::string printed = change("[1545] Next 增加\n[610] 參數名=w 參數值=1 OK\n[1546] 1000? 1000=K!\n"
                                       "[610] 參數名=d OK\n[1546] 刪除\n[message] yes\n"
                                       "[1546] 增加\n[610] 參數名=\" WW \" 參數值=2.5 描述=x OK\n"
                                       "[1546] 1000=W!\n[610] 參數名=w OK\n[1546] Next Next Finish");
    EXPECT_THAT(printed, HasSubstr("4 行\n> W | 800 | 寬度"));
    EXPECT_EQ(
        stored()[0].parameters,
        (ParamList{{"w", 800, "寬度"}, {"H", 1200, "高度"}, {"K", 60, "踢腳板高度"}, {"WW", 2.5, "x"}}));
}

TEST_F(UnitWizard, AParameterFromTheBuilderStaysOnlyWhenBuilderAndWizardAreConfirmed) {
    const auto adding = [](const QString& name, const QString& end) {
        return "[620] 1532\n[1593] 增加參數\n[610] 參數名=" + name + " OK\n[1593] 1012 1002 " + end + "\n";
    };
    changeBoard(1, "[625] Next Next\n" + adding("A", "OK") + "[620] Cancel");
    // B goes with its cancelled builder and k is refused because of K. The digits pressed beside k
    // still count: D becomes D+1, then D+1+1 with C, the only new parameter.
    changeBoard(1, "[625] Next Next\n" + adding("B", "Cancel") + adding("k", "OK") + adding("C", "OK") +
                       "[620] Next Next Next Finish");
    const Param_Unit unit = stored()[0];
    ASSERT_EQ(unit.parameters.size(), 5u);
    EXPECT_EQ(unit.parameters.back().name, "C");
    EXPECT_EQ(unit.boards[0].length, "D+1+1");
}

TEST_F(UnitWizard, BasesABoardOnlyOnEarlierOnesAndNumbersCopiesFromTheLast) {
    // With eight boards, a last serial of 20 shows that a copy gets the last serial plus one, 21,
    // and not the count plus one, 9.
    changeStored([](std::vector<Param_Unit>& units) { units[0].boards.back().serial = 20; });
    const std::string printed =
        changeBoard(3, "[625] Next Next Next 1150? 基准板=#3 1150? Next Next Finish\n[1547] 復制");
    EXPECT_THAT(printed, testing::AllOf(HasSubstr("基點在部件坐標系"), HasSubstr("基點在2號板坐標系")));
    const Param_Board copy = stored()[0].boards.back();
    EXPECT_EQ(std::tuple(copy.serial, copy.name, copy.baseBoard), std::tuple(21, "底板的復件", 2));

    QString refused;
    QTextStream out(&refused);
    // Board 3 may be based on the unit, board 1 or board 2. That makes #3 board 2, while #4
    // doesn't exist and ends the script with 1.
    EXPECT_EQ(
        runScript("ParamUnit\n[605] 修改\n[1545] Next Next 1141:3!\n[625] Next Next Next 基准板=#4\n", out),
        1);
    EXPECT_THAT(refused.toStdString(), HasSubstr("不接受「#4」"));
}

TEST_F(UnitWizard, KeepsAStyleThatItDoesNotOfferAndDropsACustomProfile) {
    changeStored([](std::vector<Param_Unit>& units) {
        units[0].boards[0].style = Kiv::Board_Style::BossDesk;
        units[0].boards[0].orientation = 5;
    });
    changeBoard(1, "[625] Next Next Next Next 點擊此處指定封邊\n[1589] 1001=段1!\n[1590] 1010=#8 OK\n"
                   "[1589] 1001=段2!\n[1590] 1010=#2 OK\n[1589] OK\n[628] Next Finish");
    const Param_Board board = stored()[0].boards[0];
    EXPECT_EQ(board.style, Kiv::Board_Style::BossDesk);
    EXPECT_EQ(board.orientation, Param_Board::LikeFront);
    EXPECT_EQ(board.sealEdge.segments[0].kind, kSealNone);
    EXPECT_EQ(board.sealEdge.segments[1].kind, kSealOneRound);
}

TEST_F(UnitWizard, AsksNoAxisOfAUnitThatIsNotGrouped) {
    // The empty sliding axis would block Finish while grouping is on. With grouping off it isn't
    // asked for, but the chosen motion is still stored.
    change("[1545] Next Next Next 部件編組=on 滑動 部件編組=off Finish");
    EXPECT_FALSE(stored()[0].grouping);
    EXPECT_EQ(stored()[0].motion, Kiv::MobileStyle::Slides);
}

TEST_F(UnitWizard, HandsTheUnitToOutsideDesignersWhileTheyAreRegistered) {
    const QString pressBoth = "[1545] Next 配件 Next 五金安裝 Next Finish";
    kiv_cbrGetParamUnitAsse([](const QStringList& names, std::vector<tagAsseByDim>& cases) {
        cases.push_back({names.join(' ')});
        return 0;
    });
    kiv_cbrGetParamUnitHw([](const QStringList& names, const std::vector<tagParamBd>& boards,
                             std::vector<ParamUnitHwFix>& schemes) {
        EXPECT_EQ(boards.at(2).outline.at(2), AcGePoint3d(100, 100, 0));
        schemes.push_back({names.join(' ') + boards[2].name + boards[2].code, {boards[2].serial}});
        return 0;
    });
    change(pressBoth);
    kiv_cbrGetParamUnitAsse(nullptr);
    kiv_cbrGetParamUnitHw(nullptr);
    // Without designers the same buttons neither add to nor clear the one case and one scheme that
    // the first pass stored.
    change(pressBoth);
    const Param_Unit unit = stored()[0];
    ASSERT_EQ(std::pair(unit.assemblyCases.size(), unit.hardwareSchemes.size()),
              std::pair(size_t(1), size_t(1)));
    EXPECT_EQ(unit.assemblyCases[0].name, "W D H K");
    EXPECT_EQ(unit.hardwareSchemes[0].name, "W D H K FixL底板A03");
    EXPECT_EQ(unit.hardwareSchemes[0].boards, std::vector{3});
}

TEST_F(TestRoot, TheExpressionBuilderAppendsAndFillsTheClipboard) {
    const struct {
        QString answers, expression, clipboard;
        bool confirmed;
    } cases[] = {
        {"1012 1016 1000=a 1019 1015 1003 1011 1017 OK", "W+(a /20)", "W+(a /20)", true},
        {"清空 1000=L 1000=L 1014 1000=w OK", "L*w", "L*w", true}, // the same row again adds nothing
        {"清空 OK", "", "", true},
        {"1002 Cancel", "W", "W1", false},
    };
    for (const auto& expected : cases) {
        QGuiApplication::clipboard()->clear();
        QString expression = "W";
        withAnswers("[1593] " + expected.answers + "\n", [&] {
            EXPECT_EQ(kiv_GetExpression({"w", "L", "a"}, expression), expected.confirmed);
        });
        // Cancel leaves the caller's expression at W although the clipboard already holds W1: the
        // clipboard is filled before the dialog is confirmed.
        EXPECT_EQ(expression, expected.expression);
        EXPECT_EQ(QGuiApplication::clipboard()->text(), expected.clipboard);
    }
}

} // namespace
