#include "kivadd/model/part_factory.h"
#include "kivoffice/screens/columns/assembly.h"
#include "kivoffice/screens/columns/column_file.h"
#include "kivoffice/screens/columns/column_placing.h"
#include "kivoffice/screens/joins/column_overlap.h"
#include "platform/editor/output.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr AcGeTol kFine{1e-5, 1e-5};

class Columns : public Installed {
protected:
    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static std::unique_ptr<FsColoum> last() { return openAs<FsColoum>(drawing().lastEntity()); }
    static std::string said(const QString& script) { return run(script).toStdString(); }

    // A straight column at the end of a screen that comes along X. Gives what was said.
    static std::string place(double x = 0, double y = 0, const QString& style = "619", bool warn = true) {
        const auto work = [=] {
            AcGePoint3d next;
            PlaceColoumAtEnd({x - 1000, y}, {x, y}, style, FsClmType::Straight, false, 1500, 1200, next,
                             warn);
        };
        return withAnswers("", work).toStdString();
    }

    void listOnly(const QString& line) { write("kivdat/FsColoum.dat", line.toUtf8() + '\n'); }

    // A post of 60 by 60 that floats from 100 to 900, and the dialog's answer for it.
    static QString definePost(const QString& type) {
        return "Primitive_Box\n0,-30,100\n60,30,100\n800\nEXPLODE\n$-1\nFsColoumDef\n$-1\n[540] 1131=" +
               type + " OK\n";
    }
};

TEST(ColumnTypes, EveryNumberHasATextOfItsOwn) {
    for (int number = 0; number <= 98; ++number)
        EXPECT_EQ(kiv_GetFsClmType(kiv_GetFsClmStr(FsClmType(number))), FsClmType(number));
    const struct {
        int number;
        QString text;
        int screens;
    } cases[] = {{-1, "", 0},
                 {99, "", 0},
                 {9, "120度L形柱", 2},
                 {21, "十字柱(擴展類型2)", 4},
                 {22, "T形柱(擴展類型3)", 3},
                 {32, "L形柱(擴展類型12)", 2},
                 {48, "T形柱(擴展類型19)", 3},
                 {49, "端柱(擴展類型3)", 1},
                 {70, "牆收邊(擴展類型12)", 1},
                 {98, "直線柱(擴展類型30)", 2}};
    for (const auto& c : cases) {
        EXPECT_EQ(kiv_GetFsClmStr(FsClmType(c.number)), c.text);
        EXPECT_EQ(screensJoinedBy(FsClmType(c.number)), c.screens) << c.number;
    }
}

TEST_F(Columns, TheFirstWholeLineOfTheStyleAndTypeCounts) {
    listOnly("Oak\tL形柱\t\th1\t1\noak\tL形柱\tsmall.dwg\th1\t2\nOak\tl形柱\tright.dwg\th2\t50\n"
             "Oak\tL形柱\tlater.dwg\th1\t3");
    QString file, reference;
    double above = 0;
    ASSERT_TRUE(kiv_GetColoumDwgNameAndDeltaH("Oak ", FsClmType::L, file, reference, above));
    EXPECT_EQ(std::tuple(file, reference, above), std::tuple("right.dwg", "h2", 50));
    EXPECT_FALSE(kiv_GetColoumDwgNameAndDeltaH("OAK", FsClmType::L, file, reference, above));
}

TEST_F(Columns, EveryInstalledLineGivesItsColumn) {
    const QStringList lines = QString::fromUtf8(read("kivdat/FsColoum.dat")).split('\n', Qt::SkipEmptyParts);
    EXPECT_EQ(lines.size(), 11);
    for (const QString& line : lines) {
        const FsClmType type = kiv_GetFsClmType(line.section('\t', 1, 1));
        QString reference;
        double above;
        AcDbObjectId id;
        ASSERT_TRUE(
            kiv_InsertColoumAndGetData(line.section('\t', 0, 0), type, false, reference, above, id, true));
        EXPECT_EQ(std::ssize(last()->sockets), screensJoinedBy(type));
        EXPECT_NEAR(extentsOf(id).maxPoint.z, last()->height, 1e-5);
    }
    EXPECT_EQ(drawing().entities().size(), 11u);
}

TEST_F(Columns, AssemblingMovesAndTurnsWhateverSystemIsCurrent) {
    run("LINE\n0,0\n100,0\n<enter>\nUCS\n3\n5,5,5\n5,9,5\n5,5,9");
    kiv_FsAssemble(drawing().lastEntity(), {0, 0, 0}, {100, 0, 0}, {500, 500, 0}, {500, 600, 0});
    EXPECT_THAT(said("LIST\nall"), HasSubstr("extents 500,500,0 600,500,0"));
}

TEST_F(Columns, ACornerTurnsRightAndMirroredLeftAndStandsOnTheScreensFeet) {
    run("UCS\n3\n5,5,5\n5,9,5\n5,5,9");
    for (const bool mirror : {false, true}) {
        AcGePoint3d next;
        ASSERT_TRUE(PlaceColoumAtEnd({300, 0, 25}, {300, 900, 25}, "619", FsClmType::L, mirror, 1500, 1200,
                                     next, true));
        EXPECT_TRUE(next.isEqualTo({mirror ? 275. : 325., 925, 25}, kFine)) << testing::PrintToString(next);
        const AcDbExtents box = extentsOf(last()->id);
        EXPECT_TRUE(box.minPoint.isEqualTo({275, 900, 25}, kFine));
        EXPECT_TRUE(box.maxPoint.isEqualTo({325, 950, 1525}, kFine));
        EXPECT_EQ(std::pair(last()->Layer(), last()->colorIndex()), std::pair(QString("屏風柱"), 2));
    }
}

TEST_F(Columns, TheHeightFollowsTheNamedScreenAndNeverVanishes) {
    const std::pair<QString, double> cases[] = {
        {"h1\t20", 1520}, {"H2\t-5", 1195}, {"h3\t300", 300}, {"h3\t0", 1000}, {"h2\t-1300", 1000}};
    for (const auto& [rule, height] : cases) {
        listOnly("619\t直線柱\tFsColoum/619_Straight.dwg\t" + rule);
        place();
        EXPECT_EQ(last()->height, height);
        EXPECT_NEAR(extentsOf(last()->id).maxPoint.z, height, 1e-5);
    }
}

TEST_F(Columns, ARefusedDrawingLeavesNothingBehind) {
    const QString notAColumn = path("kivdat/lines.dwg"), withLines = path("kivdat/both.dwg");
    run("LINE\n0,0\n9,9\n9,0\n<enter>\nSAVEAS\n" + notAColumn +
        "\nINSERT\n*FsColoum/619_L.dwg\n0,0\n<enter>\n<enter>\nSAVEAS\n" + withLines + "\nNEW\n" +
        definePost("直線柱") + "<esc>\n60,0\n99,0\n0,0,100\n0,0,900\n[file] " + path("kivdat/half.dwg"));
    const size_t blocks = drawing().blocks().size();
    const std::pair<QString, const char*> cases[] = {
        {"", "619款屏風 直線柱沒有定義!"},
        {"nowhere.dwg", "找不到柱的圖形文件!"},
        {"lines.dwg", "圖形不是柱!"},
        {"both.dwg", "柱的類型不是直線柱,或款式不是619!"},
        {"FsColoum/07_Straight.dwg", "柱的類型不是直線柱,或款式不是619!"},
        {"half.dwg", "柱的裝配點不足!"}};
    for (const auto& [file, message] : cases) {
        listOnly("619\t直線柱\t" + file + "\th1\t0");
        EXPECT_THAT(place(), HasSubstr(message));
        EXPECT_TRUE(drawing().entities().empty()) << message;
        EXPECT_EQ(drawing().blocks().size(), blocks);
    }
    EXPECT_THAT(place(0, 0, "none", false), Not(HasSubstr("沒有定義")));
}

TEST_F(Columns, OlderListsAreReadAndDamagedOnesRefused) {
    using namespace XCode;
    place();
    const AcDbObjectId id = drawing().lastEntity();
    const auto store = [&](const ResbufList& items) {
        ResbufList list = FsColoum().FurniturePart::PrepareXData();
        list.push_back({Text, "FsColoum"});
        list.insert(list.end(), items.begin(), items.end());
        list.insert(list.end(), {{WorldPoint, AcGePoint3d{1, 2}}, {WorldPoint, AcGePoint3d{9, 2}}});
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setXData(list);
        return last();
    };
    const resbuf zero{Distance, 0}, height{Distance, 700};
    const auto first = store({{Short, 1}, {Text, "牆收邊"}, zero, zero, height, {Short, 1}});
    ASSERT_TRUE(first);
    EXPECT_EQ(std::tuple(first->type, first->style, first->height), std::tuple(FsClmType::WallTrim, "", 700));
    AcGePoint3d point, towards;
    EXPECT_TRUE(first->GetAssePt(1, point, towards) && !first->GetAssePt(2, point, towards));
    EXPECT_EQ(towards, (AcGePoint3d{1, 102}));

    const auto second = store({{Short, 2},
                               {Text, "端柱"},
                               {Text, QString(40, 'x')},
                               {Distance, 7},
                               zero,
                               height,
                               {Text, "kept"},
                               {Text, ""},
                               {Short, 1}});
    ASSERT_TRUE(second && second->RebuildData());
    EXPECT_THAT(said("LIST\nall"), HasSubstr("1070 3\n    1070 0\n    1000 " + std::string(29, 'x') +
                                             "\n    1042 7\n    1042 0\n    1042 700\n    1000 kept\n"));

    EXPECT_FALSE(store({{Short, 1}, {Text, "端柱"}, zero, zero, height, {Short, 2}}));
    EXPECT_FALSE(store({{Short, 1}, {Text, "端柱"}, zero, zero, height, {Short, 30000}}));
    EXPECT_FALSE(store({{Short, 4}, {Short, 0}, zero, zero, height, {Short, 1}}));
}

TEST_F(Columns, TheHeightIsEditedAndCopiedToOtherColumnsOnly) {
    place();
    place(500);
    const std::string output =
        said("Primitive_Box\n0,0\n9,9\n9\nATTEDIT\n$1\n"
             "[179] 1054=柱高 修改\n[180] 柱高=3000 OK\n[179] 1054=柱高 修改\n[180] 柱高=-4 OK\n"
             "[179] 1054=柱高 復制\nall\n[179] OK");
    EXPECT_THAT(output, Not(HasSubstr("無法生成")));
    const AcDbObjectIdArray all = drawing().entities();
    for (AcDbObjectId id : {all[0], all[1]}) {
        EXPECT_NEAR(extentsOf(id).maxPoint.z, 3000, 1e-5) << output;
        EXPECT_EQ(openAs<FsColoum>(id)->height, 3000);
    }
    EXPECT_NEAR(extentsOf(all[2]).maxPoint.z, 9, 1e-5);
}

TEST_F(Columns, ADefinitionThatIsNotFinishedChangesNothing) {
    for (const char* answers : {"<esc>", "0,0\n-9,0\n0,0,100\n<esc>", "0,0\n-9,0\n0,0,100\n5,5,100",
                                "0,0\n-9,0\n0,0,900\n0,0,100"}) {
        run("NEW\n" + definePost("端柱") + answers);
        EXPECT_THAT(said("LIST\nall"), HasSubstr("\nAcDb3dSolid"));
        EXPECT_NEAR(extentsOf(drawing().lastEntity()).minPoint.z, 100, 1e-5) << answers;
    }
}

TEST_F(Columns, ADefinedColumnStaysInTheDrawingWhenItGetsIntoNoFile) {
    for (const QString file : {"cancel", "/nowhere/post.dwg"}) {
        QString output;
        QTextStream stream(&output);
        runScript("NEW\n" + definePost("T形柱") +
                      "0,0,100\n-9,0,100\n<esc>\n60,0,500\n99,0\n0,0,100\n30,30,900\n[file] " + file,
                  stream);
        ASSERT_EQ(drawing().entities().size(), 1u);
        ASSERT_TRUE(last());
        EXPECT_EQ(std::tuple(last()->type, last()->style, last()->height),
                  std::tuple(FsClmType::T, "619", 800));
        ASSERT_EQ(last()->sockets.size(), 2u);
        EXPECT_EQ(last()->sockets[1].point, (AcGePoint3d{60, 0, 0}));
        EXPECT_TRUE(extentsOf(last()->id).maxPoint.isEqualTo({60, 30, 800}, kFine));
    }
}

TEST_F(Columns, ADirectionUpTheColumnsEdgeIsAskedForAgain) {
    EXPECT_THAT(said(definePost("端柱") + "0,0,100\n0,0,900\n-9,0\n0,0,100\n0,0,900\n[file] cancel"),
                HasSubstr("方向點必須在裝配點的旁邊"));
    ASSERT_TRUE(last());
    EXPECT_EQ(last()->sockets.at(0).direction, (AcGePoint3d{-9, 0, 0}));
}

struct OakColumn : FsColoum {
    KIV_CLASS(OakColumn, FsColoum)
};

TEST_F(Columns, AColumnCanBeOfAnotherModulesClass) {
    static bool isOffered;
    kiv_RegClmPtrFunction([](const QString& style) -> std::unique_ptr<FsColoum> {
        return isOffered && style == "619" ? std::make_unique<OakColumn>() : nullptr;
    });
    isOffered = true;
    run(definePost("端柱") + "0,0\n-9,0\n0,0,100\n0,0,900\n[file] cancel");
    isOffered = false;
    EXPECT_THAT(said("LIST\nall"), HasSubstr("1000 OAKCOLUMN"));
    run("ColoumClass\n$1\n[180] 柱類名=fscoloum OK");
    EXPECT_TRUE(last());
    run("ColoumClass\n$1\n[180] OK");
    EXPECT_TRUE(last());
}

TEST_F(Columns, TheListKeepsWhatItDoesNotShow) {
    const QByteArray others = "a note\nOak\t端柱\tx.dwg\th1\t0\n";
    write("kivdat/FsColoum.dat", others + "619\tL形柱(擴展類型1)\t a.dwg \th2\t0\n619\t端柱\tb.dwg\th1\t0\n");
    const std::string output =
        said("FsStyCol\n[542] 1054=L形柱(擴展類型1)!\n[543] 1298=12 OK\n"
             "[542] 增加\n[543] 1295=L形柱 1296=c.dwg OK\n"
             "[542] 增加\n[543] 1295=T形柱 OK\n"
             "[542] 增加\n[543] 1295=十字柱 1004=h4 1295=端柱 1004? 1296=twice.dwg OK\n"
             "[542] 刪除 1130=0.7 增加\n[543] 1296=d.dwg OK\n[542] OK");
    EXPECT_THAT(output, HasSubstr("1004=h1"));
    EXPECT_EQ(read("kivdat/FsColoum.dat"), others + "619\tL形柱(擴展類型1)\ta.dwg\th2\t12\n"
                                                    "619\tL形柱\tc.dwg\th1\t0\n0.7\t直線柱\td.dwg\th1\t0\n");
}

TEST_F(Columns, AListThatWasNotReadIsNotWritten) {
    const QByteArray styles = read("kivdat/FsStyle.dat"), columns = read("kivdat/FsColoum.dat");
    const QString adding = "FsStyCol\n[542] 增加\n[543] 1296=d.dwg OK\n[542] OK";
    write("kivdat/FsStyle.dat", "");
    run(adding);
    EXPECT_EQ(read("kivdat/FsColoum.dat"), columns);
    write("kivdat/FsStyle.dat", styles);
    QFile::remove(path("kivdat/FsColoum.dat"));
    EXPECT_THAT(said(adding), HasSubstr("FsColoum.dat"));
    EXPECT_FALSE(QFile::exists(path("kivdat/FsColoum.dat")));
}

TEST_F(Columns, TheFirstColumnThatOverlapsIsPointedOut) {
    const auto check = [] { return withAnswers("", kiv_FsColoumOverLay).toStdString(); };
    EXPECT_THAT(check(), Not(HasSubstr("重疊")));
    place();
    place(200);
    place(100, 180);
    EXPECT_THAT(check(), HasSubstr("無轉接柱或收邊重疊!"));
    place(-150);
    place(210);
    withAnswers("", [] {
        EXPECT_TRUE(kiv_FsColoum_OverLay(drawing().entities()));
        EXPECT_EQ(drawing().highlightedEntities(), AcDbObjectIdArray{drawing().entities()[3]});
        EXPECT_NEAR(temporaryVectors().back().to.distanceTo({-150, 0}), 600, 1e-5);
    });
}

} // namespace
