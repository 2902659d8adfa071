#include "kivadd/model/board/board.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivhardware/accessories/assembly_fitting.h"
#include "tests/support/built_files.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;
using Matrix = AcGeMatrix3d;
using Texts = std::vector<std::string>;

// The first cabinet of the README, 560 deep, with 20 connectors, 4 shelf pins, 2 hinges and a handle. Fitted
// anew at its final size it shows where a joiner wants the holes of one that was resized.
class ResizedCabinet : public Installed {
protected:
    enum BoardPlace { Left, Right, Top, Floor, Back, Shelf, Door };

    static void build(int width, int height, int depth = 560) {
        run("NEW");
        run(QString("leftright\n[左右旁板] 深=%3 高=%2 厚=18 兩旁板外側距=%1 OK\n0,0\n"
                    "in_top\n$1\n$2\n[兩邊夾頂板] OK\nin_floor\n$1\n$2\n[夾底板] 與旁板底邊距=0 OK\n"
                    "back_board\n$1\n$2\n$3\n$4\n[背板] 厚=5 OK\n"
                    "shelf\n$1\n$2\n$5\n[橫擱板] 相對右板縮進距離=20 以基准板定位 OK\n$4\n333\n"
                    "BiasDowelFix\n$4\n$1\n<enter>\n<space>\n<enter>\n[偏心連接件 + 圓榫 定位] OK\n"
                    "cpDiasDowel\n$4\n$1\n$4\n$2\n$3\n$1\n$3\n$2\n<enter>\n"
                    "ShelfFix\n$6\n$1\n<enter>\n<enter>\n<enter>\n<enter>\n<enter>\n"
                    "ShelfFix\n$6\n$2\n<enter>\n<enter>\n<enter>\n<enter>\n<enter>\n"
                    "inlay_door\n$3\n$4\n$1\n$2\n"
                    "[旋轉門] 安裝方式=掩門 上掩=16 下掩=16 左掩=16 右掩=16 OK\n$door = -1\n"
                    "HingeFix\n$door\n$1\n<enter>\n<enter>\n<enter>\n"
                    "HandleFix\n$door\n<enter>\n<enter>\n<enter>")
                .arg(width)
                .arg(height)
                .arg(depth));
    }

    // Another program makes a block of all, maybe of a copy, and leaves the handles in the data as they were.
    // Then the references are exploded.
    static void takeThroughForeignBlock(const std::vector<Matrix>& references, bool keepsOriginal) {
        AcDbDatabase& drawing = AcDbDatabase::working();
        const AcDbObjectIdArray original = drawing.entities();
        const AcDbObjectId block = drawing.addBlock("cabinet");
        for (AcDbObjectId id : original) {
            std::unique_ptr<AcDbObject> copy = AcDbObjectPointer<AcDbEntity>(id)->copy();
            AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(
                std::unique_ptr<AcDbEntity>(static_cast<AcDbEntity*>(copy.release())));
        }
        for (AcDbObjectId id : keepsOriginal ? AcDbObjectIdArray() : original)
            kiv_DeleteObj(id);
        for (const Matrix& place : references) {
            auto reference = std::make_unique<AcDbBlockReference>(block);
            reference->transformBy(place);
            drawing.append(std::move(reference));
            run("EXPLODE\n$-1");
        }
    }

    using Places = std::vector<std::pair<long, long>>;
    static Places feet(const Matrix& place) {
        Places all;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            if (const auto foot = openAs<AsseHw>(id)) {
                const AcGePoint3d at = place.inverse() * foot->fix[0];
                all.emplace_back(std::lround(at.x), std::lround(at.y));
            }
        }
        std::ranges::sort(all);
        return all;
    }

    static std::vector<std::unique_ptr<Board>> boards() {
        std::vector<std::unique_ptr<Board>> all;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            if (auto board = openAs<Board>(id))
                all.push_back(std::move(board));
        }
        return all;
    }

    // Board, mouth, way and diameter of each, as if the cabinet hadn't been moved.
    static Texts holes(const Matrix& place = {}) {
        Texts all;
        const auto text = [](const auto& p) {
            return QString("%1,%2,%3")
                .arg(std::lround(p.x * 10))
                .arg(std::lround(p.y * 10))
                .arg(std::lround(p.z * 10));
        };
        const Matrix back = place.inverse();
        for (int number = 0; const auto& board : boards()) {
            board->GetHoles();
            for (const tagHole& hole : board->holes)
                all.push_back(
                    QString("%1: %2 > %3 d%4")
                        .arg(number)
                        .arg(text(back * hole.centre), text(back * (hole.axisPoint - hole.centre).normal()))
                        .arg(hole.radius * 2)
                        .toStdString());
            ++number;
        }
        std::ranges::sort(all);
        return all;
    }

    static std::vector<int> rowInLeftSide() {
        std::vector<int> row;
        const auto left = std::move(boards().at(Left));
        left->GetHoles();
        for (const tagHole& hole : left->holes)
            row.push_back(int(std::lround(hole.centre.y)));
        return row;
    }

    // The board's end on that side moves outwards.
    static void extend(BoardPlace place, const AcGeVector3d& side, double more) {
        const auto board = std::move(boards().at(place));
        Resize size = side.isParallelTo(board->length(), {1e-6, 1e-6}) ? lengthOf(*board) : widthOf(*board);
        size.wanted += more;
        size.atOrigin = side.dotProduct(*board.*size.axisPoint - board->p0) < 0;
        rebuildWith(*board, {size});
    }

    static void resize(double wider, double higher, double deeper, const Matrix& place) {
        withAnswers("", [&] {
            const AcGeVector3d x = place * kX, y = place * kY, z = place * kZ;
            MoveBoardEntity(boards().at(Right)->id, x * wider);
            MoveBoardEntity(boards().at(Top)->id, z * higher);
            MoveBoardEntity(boards().at(Back)->id, y * deeper);
            for (BoardPlace lying : {Top, Floor, Back, Shelf, Door})
                extend(lying, x, wider);
            for (BoardPlace upright : {Left, Right, Back, Door})
                extend(upright, z, higher);
            for (BoardPlace deep : {Left, Right, Top, Floor, Shelf})
                extend(deep, y, deeper);
        });
    }
};

struct Standing {
    const char* name;
    Matrix place;
    QString script; // what else is done to the cabinet before it gets another size
};

TEST_F(ResizedCabinet, IsFittedAsIfItHadBeenBuiltInItsNewSize) {
    const struct { int width, height, depth; } sizes[] = {{750, 650, 560}, {450, 900, 400}, {650, 700, 677}};
    const QString file = path("cabinet.dxf");
    QString originals;
    for (int entity = 1; entity <= 34; ++entity) // 7 boards and 27 fittings
        originals += QString("$%1 ").arg(entity);
    const Standing standings[] = {
        {"a copy", Matrix::translation({0, 2000, 50}), "COPY\nall\n0,0\n0,0\nERASE\n" + originals},
        {"as it was built", {}, ""},
        {"lying", Matrix::rotation(fullTurn / 3, {1, 1, 1}), ""},
        {"mirrored", Matrix::mirroring({1000, 0, 0}, kX), ""},
        {"mirrored, rebuilt", Matrix::mirroring({1000, 0, 0}, kX), "UpdateBd"},
        {"reopened", Matrix::rotation(0.6, kZ), "SAVEAS\n" + file + "\nNEW\nOPEN\n" + file},
        {"in one group and a coordinate system of the user's",
         {},
         "makegroup\nall\nUCS\n3\n100,200,300\n@1,2,0\n@0,0,1"},
    };
    for (const auto& [width, height, depth] : sizes) {
        build(width, height, depth);
        const Texts expected = holes();
        // 12 eccentrics with 3 holes, 8 dowels with 2, 4 pins, 2 cups and the 2 screws of the handle
        ASSERT_EQ(expected.size(), 12 * 3 + 8 * 2 + 4 + 2 + 2);
        for (const auto& [name, place, script] : standings) {
            SCOPED_TRACE(name);
            build(600, 720);
            const Texts before = holes();
            kiv_TransformArray(AcDbDatabase::working().entities(), place);
            run(script + "\nUpdateHw"); // all are right already
            EXPECT_EQ(holes(place), before);

            resize(width - 600, height - 720, depth - 560, place);
            EXPECT_LT(holes(place).size(), expected.size());
            EXPECT_THAT(run("CheckFix\nall").toStdString(), HasSubstr("右旁板與底板可能少偏心件"));
            EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("無法")));
            EXPECT_EQ(holes(place), expected);
            EXPECT_THAT(run("CheckFix\nall").toStdString(), HasSubstr("無漏定位"));
            run("U");
            EXPECT_LT(holes(place).size(), expected.size());
            EXPECT_THAT(run("REDO\nUpdateHw").toStdString(), Not(HasSubstr("重新定位")));
            EXPECT_EQ(holes(place), expected);
        }
    }
}

// What is copied or turned over before the update starts from where the fittings of its joint belong.
TEST_F(ResizedCabinet, AJointCanBeCopiedBeforeTheUpdate) {
    build(750, 650, 500);
    const Texts expected = holes();
    build(600, 720);
    run("Erase2BdHW\n$3\n$1");
    resize(150, -70, -60, {});
    const Texts before = holes();
    run("cpDiasDowel\n$4\n$1\n$3\n$1\n<enter>");
    EXPECT_NE(holes(), before);
    run("U");
    EXPECT_EQ(holes(), before);
    run("REDO\nbiasDowel_CF\n$4\n$2\nbiasDowel_CF\n$4\n$2\nUpdateHw");
    EXPECT_EQ(holes(), expected);
}

// Some of these sizes are far too small. It has two more hinges, and two feet, one of them copied.
TEST_F(ResizedCabinet, ComesBackWithAllItsHolesThroughAnySizes) {
    const std::array<double, 3> sizes[] = {{600, 356, 560}, {70, 720, 160}, {900, 2000, 90},
                                           {300, 100, 400}, {100, 150, 60}, {600, 720, 560}};
    for (const QString meanwhile : {"", "MIRROR\nall\n0,0\n0,1\nY\nUpdateBd"}) {
        build(600, 720);
        run("HingeFix\n$31\n$1\n258\n458\n<enter>\nAsseHwFix\n50,50,0\nCOPY\n$-1\n0,0\n500,0");
        const Texts before = holes();
        const std::string feet = run("HwCords\n$-2 $-1").toStdString();
        std::array<double, 3> now = sizes[5];
        Matrix place;
        for (const auto& size : sizes) {
            resize(size[0] - now[0], size[1] - now[1], size[2] - now[2], place);
            run("UpdateHw");
            now = size;
            if (!meanwhile.isEmpty() && place == Matrix()) {
                run(meanwhile);
                place = Matrix::mirroring({}, kX);
            }
        }
        EXPECT_EQ(holes(place), before);
        if (!meanwhile.isEmpty())
            run("MIRROR\n$-2 $-1\n0,0\n0,1\nY");
        EXPECT_EQ(run("HwCords\n$-2 $-1").toStdString(), feet);
        EXPECT_THAT(run("CheckFix\nall").toStdString(), HasSubstr("無漏定位"));
    }
}

// One foot was placed and copied to the other corners. Nothing else tells which size the floor had.
TEST_F(ResizedCabinet, FeetGoWithTheBoardThatTheyCarry) {
    const QString file = path("feet.dxf");
    const Standing standings[] = {
        {"as it was built", {}, ""},
        {"turned", Matrix::rotation(0.6, kZ), "UpdateHw"},
        {"mirrored", Matrix::mirroring({}, kX), ""},
        {"reopened", Matrix::rotation(fullTurn / 4, kZ), "SAVEAS\n" + file + "\nNEW\nOPEN\n" + file},
        {"a copy of its group", Matrix::translation({0, 2000, 0}),
         "makegroup\nall\nCOPY\n$1\n0,0\n0,0\nSETVAR\npickstyle\n0\n"
         "ERASE\n$1 $2 $3 $4 $5 $6 $7 $8 $9 $10 $11"},
    };
    for (const auto& [name, place, script] : standings) {
        SCOPED_TRACE(name);
        build(600, 720);
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            if (openAs<HardWare>(id))
                AcDbDatabase::working().erase(id);
        }
        run("AsseHwFix\n50,50,0\nCOPY\n$-1\n0,0\n500,0\nCOPY\n$-2 $-1\n0,0\n0,400");
        const Places before = {{50, 50}, {50, 450}, {550, 50}, {550, 450}};
        EXPECT_EQ(feet({}), before);
        kiv_TransformArray(AcDbDatabase::working().entities(), place);
        run(script);
        resize(-100, 0, 60, place);
        run("UpdateHw");
        EXPECT_EQ(feet(place), (Places{{50, 50}, {50, 510}, {450, 50}, {450, 510}}));
        withAnswers("", [&] { extend(Floor, place * -kX, 200); });
        run("UpdateHw");
        EXPECT_EQ(feet(place), (Places{{-150, 50}, {-150, 510}, {450, 50}, {450, 510}}));
        withAnswers("", [&] { extend(Floor, place * -kX, -200); });
        resize(-330, 0, -400, place);
        run("UpdateHw");
        resize(430, 0, 340, place);
        run("UpdateHw");
        EXPECT_EQ(feet(place), before);
    }
    // One was taken elsewhere, and stays there.
    run("MOVE\n$-1\n0,0\n0,0,-30");
    const Places before = feet({});
    EXPECT_THAT(run("ERASE\n$4\nUpdateHw").toStdString(), Not(HasSubstr("位")));
    EXPECT_EQ(feet({}), before);
}

// A cabinet 600 wide with a foot 50 from each end of its floor
TEST_F(ResizedCabinet, WhatWasPutRightByHandIsNotMovedAgain) {
    const QString narrower = "MOVE\n$2\n0,0\n-100,0\nATTEDIT\n$3\n<enter>\n[179] 1054=寬(L) 修改\n"
                             "[244] 長=464 1151=第4邊 OK\n[179] OK\n",
                  atMiddle = "COPY\n$1\n0,0\n291,0\nBoardBreak\n$3\n$-1\n0\n";
    const std::pair<QString, long> cases[] = {
        {narrower, 450},
        {narrower + "MOVE\n$5\n0,0\n-80,0\n", 470},
        {narrower + "ERASE\n$5\nCOPY\n$4\n0,0\n380,0\n", 430},
        {atMiddle, 550},
    };
    for (const auto& [changes, foot] : cases) {
        SCOPED_TRACE(changes.toStdString());
        run("NEW\nleftright\n[左右旁板] 深=560 高=720 厚=18 兩旁板外側距=600 OK\n0,0,100\n"
            "in_floor\n$1\n$2\n[夾底板] 與旁板底邊距=0 OK\nAsseHwFix\n50,50,100\nCOPY\n$4\n0,0\n500,0\n" +
            changes + "UpdateHw");
        EXPECT_EQ(feet({}), (Places{{50, 50}, {foot, 50}}));
    }
}

TEST_F(ResizedCabinet, FittingsInTheBlockOfAnotherProgramJoinTheBoardsInWhichTheySit) {
    const Matrix aside = Matrix::translation({650, 0, 0}), turned = Matrix::rotation(0.6, kZ, {-900, 0, 0}),
                 mirrored = Matrix::mirroring({-100, 0, 0}, kX);
    const struct {
        const char* name;
        std::vector<Matrix> references;
        bool keepsOriginal;
    } cases[] = {
        {"where it stood", {Matrix()}, false},
        {"turned", {turned}, false},
        {"mirrored", {mirrored}, false},
        {"beside the original", {aside}, true},
        {"several", {aside, turned, mirrored}, false},
    };
    for (const auto& [name, references, keepsOriginal] : cases) {
        SCOPED_TRACE(name);
        build(600, 720);
        run("AsseHwFix\n50,50,0");
        run("MOVE\n$4\n0,0,0\n0,0,60"); // the floor, with its fittings
        const Texts expected = holes();
        takeThroughForeignBlock(references, keepsOriginal);
        const size_t cabinets = references.size() + keepsOriginal;
        const std::string all = QString("更新了 %1 個五金件").arg(28 * cabinets).toStdString();
        EXPECT_THAT(run("UpdateHw").toStdString(),
                    testing::AllOf(HasSubstr(all), Not(HasSubstr("位")), Not(HasSubstr("刪除"))));
        EXPECT_THAT(run("CheckFix\nall").toStdString(), HasSubstr("無漏定位"));
        if (cabinets == 1) {
            EXPECT_EQ(holes(references[0]), expected);
        }
    }
}

// Both hang on the side between them, with their hinges in the same places. The right one was erased, and
// maybe made anew: the hinges that it has left come last or first.
TEST_F(ResizedCabinet, DoorsWithoutAGapKeepTheirHingesInTheBlockOfAnotherProgram) {
    const auto board = [](const QString& kind, const QString& size, const QString& at) {
        return QString("GeneralBd\n[通用板] 樣式=方形 %1 %2 厚=18 豎放 OK\n%3\n").arg(kind, size, at);
    };
    const QString right = board("旋轉角=0", "長=600 寬=700", "600,0,0"),
                  hinges = "HingeFix\n$-1\n$1\n100\n600\n<enter>\n",
                  erased = "SETVAR\npickstyle\n0\nERASE\n$door\n\n";
    const struct {
        QString drawn;
        int kept, left;
    } cases[] = {{"", 4, 0}, {erased, 2, 2}, {erased + right + hinges, 4, 2}};
    for (const auto& [drawn, kept, left] : cases) {
        SCOPED_TRACE(drawn.toStdString());
        run("NEW");
        run(board("旋轉角=90", "長=482 寬=700", "591,18,0") + board("旋轉角=0", "長=600 寬=700", "0,0,0") +
            hinges + right + "$door = -1\n" + hinges + drawn);
        const Texts expected = holes();
        takeThroughForeignBlock({Matrix()}, false);
        EXPECT_EQ(holes(), expected);
        const QString said = run("UpdateHw");
        EXPECT_TRUE(said.contains(QString("更新了 %1 個").arg(kept))) << said.toStdString();
        EXPECT_EQ(said.contains(QString("刪除了 %1 個").arg(left)), left > 0) << said.toStdString();
    }
}

// The lines show the holes of the floor.
TEST_F(ResizedCabinet, HoleMarksAreNamedWhenTheirHolesHaveMoved) {
    build(600, 720);
    run("SETVAR\npickstyle\n0\nShowHwHoles\n$4");
    const std::string named = "圖上標出的孔位還是以前的";
    EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr(named)));
    withAnswers("", [] { extend(Top, kY, 40); });
    EXPECT_THAT(run("UpdateHw").toStdString(), testing::AllOf(HasSubstr("按板"), Not(HasSubstr(named))));
    withAnswers("", [] { extend(Floor, kY, 40); });
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr(named));
    run("RemoveHwHoles\nall\nShowHwHoles\n$4");
    EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr(named)));
    run("HWLIB\n[129] 1008=圓榫 1009:1/d1=10 Close"); // another dowel under the same name
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr(named));
    run("RemoveHwHoles\nall\nShowHwHoles\n$4\nbiasDowel_CF\n$4\n$1"); // the cams to the other face
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr(named));

    const QString shelf = "GeneralBd\n[162] 樣式=方形 長=600 寬=400 厚=18 平放 OK\n0,0,300\n$shelf = -1\n";
    for (const QString& holes :
         {shelf + "$marked = -1\nRandomHole\n$shelf\nN\nN\nN\nN\nY\nR\nB\n300\n200\n50\n20\n10\n",
          "PLINE\n0,0\n1000,0\n<enter>\nCreateCurveBd\n$-1\n[696] 1003=700 1004=18 OK\n$marked = -1\n" +
              shelf + "BiasDowelFix_edge\n$shelf\n$marked\nY\n<enter>\n<enter>\n[165] OK\n"})
        EXPECT_THAT(run("NEW\n" + holes +
                        "ShowHwHoles\n$marked\nATTEDIT\n$shelf\n<enter>\n[179] 1054=長(L) 修改\n"
                        "[修改尺寸] 長=500 基准=第2邊 OK\n[179] OK\nUpdateHw")
                        .toStdString(),
                    HasSubstr(named));
}

// Squeezed together, the fittings would meet: the row keeps to one end, and the rest is named.
TEST_F(ResizedCabinet, ARowWithoutRoomKeepsToItsEnd) {
    build(600, 720);
    resize(0, 0, -400, {});
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr("無法定位 3 個: 底板與左旁板，超出板邊"));
    EXPECT_EQ(rowInLeftSide(), (std::vector<int>{56, 88, 56, 88, 57, 118}));
    const QString copied = run("Erase2BdHW\n$4\n$2\ncpDiasDowel\n$4\n$1\n$4\n$2\n<enter>");
    EXPECT_THAT(copied.toStdString(), HasSubstr("布置了 2 個")); // the others lie nowhere
}

// 80 from each end of a door that gets 196 high, the cups of 35 just pass each other.
TEST_F(ResizedCabinet, ALowDoorKeepsBothHinges) {
    run("NEW\nUnit1\n[柜單元框架] 寬=600 深=330 高=720 OK\n0,0,0\ninlay_door\n$3\n$4\n$1\n$2\n"
        "[旋轉門] 安裝方式=掩門 上掩=16 下掩=16 左掩=16 右掩=16 OK\n$door = -1\n"
        "HingeFix\n$door\n$1\n80\n636\n<enter>\n"
        "ATTEDIT\n$door\n<enter>\n[179] 1054:5 修改\n[修改尺寸] 寬=196 OK\n[179] OK");
    EXPECT_THAT(run("UpdateHw").toStdString(), testing::AllOf(HasSubstr("1 個按板"), Not(HasSubstr("無法"))));
}

// A rail gets 60 lower. In 170, one eccentric with two dowels is usual, but it has got two with theirs: 51,
// 83, 147 and 179 from its lower edge.
TEST_F(ResizedCabinet, ARowThatStillFitsKeepsToTheMiddle) {
    const auto resizeRail = [](int height) {
        return QString("ATTEDIT\n$6\n<enter>\n[179] 1054=高(W) 修改\n[244] 寬=%1 1151=第1邊 OK\n[179] OK\n")
            .arg(height);
    };
    run("NEW\nUnit1\n[柜單元框架] 寬=600 深=500 高=800 OK\n0,0,0\nMOVE\n$6\n0,0,0\n0,0,-410\n" +
        resizeRail(230) + "BiasDowelFix\n$6\n$1\n<enter>\n<enter>\n[165] 數量=2 OK");
    const auto heights = [] {
        std::vector<int> row;
        const auto side = std::move(boards().at(Left));
        side->GetHoles();
        for (const tagHole& hole : side->holes)
            row.push_back(int(std::lround(hole.centre.z)) - 300);
        return row;
    };
    const std::vector<int> before = {51, 83, 147, 179};
    EXPECT_EQ(heights(), before);
    EXPECT_THAT(run(resizeRail(170) + "UpdateHw").toStdString(), Not(HasSubstr("無法")));
    EXPECT_EQ(heights(), (std::vector<int>{21, 53, 117, 149}));
    EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("重新定位")));
    run(resizeRail(230) + "UpdateHw");
    EXPECT_EQ(heights(), before);
}

// A divider gets deeper than the floor. What lies behind that stays lost beside the fittings that got their
// places.
TEST_F(ResizedCabinet, WhatFoundNoPlaceFindsNoneTheSecondTime) {
    run("NEW\nleftright\n[左右旁板] 深=350 高=720 厚=18 兩旁板外側距=900 OK\n0,0\n"
        "in_top\n$1\n$2\n[兩邊夾頂板] OK\nin_floor\n$1\n$2\n[夾底板] 與旁板底邊距=0 OK\n"
        "back_board\n$1\n$2\n$3\n$4\n[背板] 厚=8 OK\n"
        "VerBoard\n$3\n$4\n$5\n[立隔板] 厚=18 相對下板縮進距離=20 中間 OK\n$1\n$2\n"
        "BiasDowelFix\n$4\n$1\n<enter>\n<enter>\n[165] 數量=3 OK\ncpDiasDowel\n$4\n$1\n$6\n$4\n<enter>");
    withAnswers("", [] {
        extend(Shelf, kY, 230); // the divider
    });
    const std::string lost = "無法定位 2 個: 立隔板與底板，超出板邊";
    EXPECT_THAT(run("UpdateHw").toStdString(), HasSubstr(lost));
    EXPECT_THAT(run("UpdateHw").toStdString(), testing::AllOf(HasSubstr(lost), Not(HasSubstr("重新定位"))));
}

// The first cam of the floor was moved by 10, and only then the cabinet got deeper.
TEST_F(ResizedCabinet, AMovedFittingStaysBesideItsPlace) {
    build(600, 720);
    run("SETVAR\npickstyle\n0\nMOVE\n$7\n0,0\n0,10\nSETVAR\npickstyle\n1");
    resize(0, 0, 40, {});
    run("UpdateHw");
    std::vector<int> row = rowInLeftSide();
    row.resize(5);
    EXPECT_EQ(row, (std::vector<int>{54, 76, 300, 524, 556}));

    // Put right by hand, after the cabinet had got another depth
    const std::tuple<int, const char*, std::vector<int>> cases[] = {
        {-160, "$9\n0,0\n0,-80\n", {40, 72, 200, 328, 360}},
        {-20, "$7\n0,0\n0,-10\n", {46, 78, 270, 462, 494}},
    };
    for (const auto& [deeper, way, expected] : cases) {
        build(600, 720);
        resize(0, 0, deeper, {});
        run(QString("SETVAR\npickstyle\n0\nMOVE\n") + way + "SETVAR\npickstyle\n1\nUpdateHw");
        row = rowInLeftSide();
        row.resize(5);
        EXPECT_EQ(row, expected);
    }
}

TEST_F(ResizedCabinet, TheFittingsOfABoardThatIsCutInTwoStay) {
    build(600, 720);
    const std::vector<int> before = rowInLeftSide();
    run("PLINE\n-10,200\n700,200\n<enter>\nBoardBreak\n$4\n$-1\n0");
    ASSERT_EQ(boards().size(), 8);
    EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("位")));
    EXPECT_THAT(rowInLeftSide(), testing::UnorderedElementsAreArray(before));
}

// 100, 300 and 500 from the front or from the back of a top, which is 40 deeper behind.
TEST_F(ResizedCabinet, ARowKeepsToTheEndThatItWasMeasuredFrom) {
    const std::pair<const char*, std::vector<int>> ends[] = {{"", {100, 300, 500}},
                                                             {"<space>\n", {500, 300, 100}}};
    for (const auto& [end, expected] : ends) {
        run("NEW\nGeneralBd\n[通用板] 樣式=方形 平放 旋轉角=0 長=564 寬=560 厚=18 OK\n18,0,702\n"
            "GeneralBd\n[通用板] 樣式=方形 豎放 旋轉角=90 長=600 寬=720 厚=18 "
            "OK\n0,0,0\nBiasDowelFix\n$1\n$2\n" +
            QString(end) +
            "<enter>\n<enter>\n[165] 自動計算=off 只布置偏心件 數量=3 L1=100 1093=200 OK\n"
            "ATTEDIT\n$1\n<enter>\n[179] 1054=寬(W) 修改\n[修改尺寸] 寬=600 OK\n[179] OK\nUpdateHw");
        const auto side = openAs<Board>(AcDbDatabase::working().entities()[1]);
        side->GetHoles();
        std::vector<int> row;
        for (const tagHole& hole : side->holes)
            row.push_back(int(std::lround(hole.centre.y)));
        EXPECT_EQ(row, expected);
    }
}

// Copied rows stand in boards that end before the others. The hinges' distances were typed, so in another
// height a new wardrobe has them elsewhere.
TEST_F(ResizedCabinet, TheSampleWardrobeGetsTheHolesOfANewOneAndComesBack) {
    QFile sample(dataFolder() + "/../samples/wardrobe.kiv");
    ASSERT_TRUE(sample.open(QIODevice::ReadOnly));
    const QString script =
        "NEW\n" + QString::fromUtf8(sample.readAll()).section("# Every board gets a number", 0, 0);
    struct Size {
        const char *asDrawn, *instead;
        std::vector<BoardFrame> frames = {};
        Texts holes = {};
    } sizes[] = {{"深=580", "深=480"},   {"深=580", "深=680"},   {"高=2100", "高=2350"},
                 {"距=1600", "距=1200"}, {"距=1600", "距=2200"}, {"", ""}};
    for (Size& size : sizes) {
        run(QString(script).replace(size.asDrawn, size.instead));
        size.holes = holes();
        for (const auto& board : boards())
            size.frames.push_back(*board);
    }
    for (const Size& size : sizes) {
        SCOPED_TRACE(size.instead);
        withAnswers("", [&] {
            for (size_t i = 0; const auto& board : boards()) {
                board->setFrame(size.frames.at(i++));
                board->Rebuild();
            }
        });
        EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("無法")));
        if (!QString(size.asDrawn).startsWith("高")) {
            EXPECT_EQ(holes(), size.holes);
        }
        EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("重新定位")));
    }
}

// 200 wider on the left of the divider, then 200 lower, with the commands that the guide names.
TEST_F(ResizedCabinet, TheSampleWardrobeKeepsAllItsHoles) {
    QFile sample(dataFolder() + "/../samples/wardrobe.kiv");
    ASSERT_TRUE(sample.open(QIODevice::ReadOnly));
    QString script =
        "NEW\n" + QString::fromUtf8(sample.readAll()).section("# Every board gets a number", 0, 0);
    const auto size = [](const QString& board, const QString& row, const QString& answer) {
        return QString("ATTEDIT\n%1\n<enter>\n[179] 1054=%2 修改\n[244] %3 OK\n[179] OK\n")
            .arg(board, row, answer);
    };
    const auto holesOfEach = [] {
        std::vector<size_t> counts;
        for (const auto& board : boards()) {
            board->GetHoles();
            counts.push_back(board->holes.size());
        }
        return counts;
    };
    run(script);
    const std::vector<size_t> before = holesOfEach();

    const QString changes[] = {
        "MOVE\n$divider $right $shelf $middle $upper $lowest $second $highest\n0,0\n200,0\n"
        "BoardExtend\n$right\n$top\n$bottom\n$plinth\n<enter>\nBoardExtend\n$divider\n$hat\n<enter>\n" +
            size("$back", "寬(L)", "長=1770") + size("$door", "寬(L)", "長=497.5") +
            size("$secondDoor", "寬(L)", "長=497.5") + "MOVE\n$secondDoor\n0,0\n100,0\n",
        "Adjust_InnerDist\n$top\n$bottom\n1804\n<enter>\n" + size("$left", "高(W)", "寬=1900") +
            size("$right", "高(W)", "寬=1900") + size("$back", "高(W)", "寬=1810") +
            size("$divider", "高(W)", "寬=1804") + size("$door", "高(W)", "寬=1828") +
            size("$secondDoor", "高(W)", "寬=1828"),
    };
    for (const QString& change : changes) {
        script += change;
        run(script);
        EXPECT_NE(holesOfEach(), before);
        EXPECT_THAT(run("UpdateHw").toStdString(), Not(HasSubstr("無法")));
        EXPECT_EQ(holesOfEach(), before);
        const std::string checks = run("CheckFix\nall\nCHK_interfere\nall").toStdString();
        EXPECT_THAT(checks, HasSubstr("無漏定位"));
        EXPECT_THAT(checks, HasSubstr("板與板之間無干涉"));
    }
    // The handle of the left door, which reaches from 2 to 499.5 and from 70 to 1898: 40 from its edge, half
    // way up.
    EXPECT_THAT(run("HwCords\nall").toStdString(), HasSubstr("拉手 LS-96 96: 459.5,-18,984"));
}

} // namespace
