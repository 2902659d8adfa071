/*
 * Builds desks and pedestals from scripts and compares the whole drawing, board by board, with
 * expected text. build starts a new drawing for each script, but the dialogs' stored values live
 * on from one drawing to the next. Several steps therefore rely on what an earlier build in the
 * same test has typed, and their order must stay as it is.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/groups.h"
#include "tests/support/test_root.h"

namespace {

class Desks : public Installed {
protected:
    // Builds in a new drawing; gives class, name, colour and the box of the solids of each board.
    static std::string build(const QString& script) {
        run("NEW\n" + script);
        QString text;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            const auto board = openAs<Board>(id);
            AcDbExtents box;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            text += QString("%1 %2 %3").arg(board->ClassName(), board->name).arg(board->colorIndex());
            // The pointers to members let one loop write a "low..high" pair for each axis.
            for (auto axis : {&AcGePoint3d::x, &AcGePoint3d::y, &AcGePoint3d::z})
                text += ' ' + kiv_FtoS(box.minPoint.*axis, 1) + ".." + kiv_FtoS(box.maxPoint.*axis, 1);
            text += '\n';
        }
        return text.toStdString();
    }
};

const std::string kMainDesk = "CT_TopBoard 頂板 130 0..1800 0..900 700..736\n"
                              "BackBoard 背板 30 100..1700 664..700 170..700\n"
                              "LeftSideBoard 左旁板 6 64..100 50..850 0..700\n"
                              "RightSideBoard 右旁板 6 1700..1736 50..850 0..700\n";

} // namespace

TEST_F(Desks, TheReturnStandsOnEitherSide) {
    EXPECT_EQ(build("OffDesk1\n[101] 完成\n0,0,0"), kMainDesk);
    EXPECT_EQ(build("OffDesk1\n[101] 有附台=on 完成\n0,0,0"),
              kMainDesk + "CT_TopBoard 頂板 130 100..560 -1100..500 578..614\n"
                          "BackBoard 背板 30 121..157 -1052..148 128..578\n"
                          "LeftSideBoard 左旁板 6 116..544 -1088..-1052 0..578\n");
    // The return mirrored about the middle of the 1800 wide desk: its top moves from 100..560 to
    // 1800 - 560 = 1240..1700, and its left side board becomes a right one.
    const std::string onTheRight = kMainDesk + "CT_TopBoard 頂板 130 1240..1700 -1100..500 578..614\n"
                                               "BackBoard 背板 30 1643..1679 -1052..148 128..578\n"
                                               "RightSideBoard 右旁板 6 1256..1684 -1088..-1052 0..578\n";
    // The script doesn't switch the return on; that is remembered from the build before.
    EXPECT_EQ(build("OffDesk1\n[101] 下一步 下一步 下一步 右側 完成\n0,0,0"), onTheRight);
    // Here the side is remembered too, and the turned coordinate system must not move the desk.
    EXPECT_EQ(build("UCS\n3\n5,6,7\n@0,1\n@0,0,1\nOffDesk1\n[101] 完成\n0,0,0"), onTheRight);

    // The main desk takes entries 0 to 3, so 4 is the top of the return.
    const auto top = openAs<Board>(AcDbDatabase::working().entities().at(4));
    ASSERT_EQ(top->sealEdge.segments.size(), 1u);
    const tagOneSegEdgeData& band = top->sealEdge.segments[0];
    EXPECT_EQ(std::tuple(band.kind, band.from, band.to), std::tuple(kSealDuckBill, 0, 1));
}

TEST_F(Desks, ABoardWithoutASizeHoldsUpNoOther) {
    const std::string built = build("OffDesk1\n[101] 下一步 下一步 背板高=0 完成\n0,0,0");
    EXPECT_EQ(built, QString::fromStdString(kMainDesk)
                         .remove("BackBoard 背板 30 100..1700 664..700 170..700\n")
                         .toStdString());
}

TEST_F(Desks, ThePedestalIsOneGroupOfSevenBoards) {
    const std::string usual = "GeneralBoard 台腳左側板 6 100..125 0..550 0..724\n"
                              "GeneralBoard 台腳右側板 6 631..656 0..550 0..724\n"
                              "IN_TopBoard 台腳頂板 130 125..631 18..532 706..724\n"
                              "IN_FloorBoard 台腳底板 130 125..631 18..532 134..152\n"
                              "LookBoard 台腳上望板 6 125..631 0..18 572..724\n"
                              "LookBoard 台腳腳前板 6 125..631 0..18 0..152\n"
                              "BackBoard 台腳背板 30 125..631 532..550 0..724\n";
    // The 99 typed into the inner dialog must be dropped by its Cancel, although the outer dialog
    // ends with OK.
    EXPECT_EQ(build("PillarMake\n[台腳] 側板尺寸\n[側板尺寸] a=99 Cancel\n[台腳] OK\n100,0,0"), usual);
    const AcDbObjectId group = AcDbDatabase::working().groups().back();
    QString name;
    bool release = false;
    // The call stands first because it fills name and release, which the rest of the condition
    // reads.
    EXPECT_TRUE(kiv_IsKivGroup(group, name, release) && name == "台腳編組" && release);
    EXPECT_EQ(AcDbObjectPointer<AcDbGroup>(group)->entities(), AcDbDatabase::working().entities());

    // OK stores the sizes even though <esc> then gives up the base point. In the next drawing a =
    // 100 shows as the rail's height, 724 - 624, and b = 80 as the floor's upper face.
    build("PillarMake\n[台腳] 側板尺寸\n[側板尺寸] a=100 b=80 c=300 OK\n[台腳] OK\n<esc>");
    const QString remembered = QString::fromStdString(build("PillarMake\n[台腳] OK\n0,0,0"));
    EXPECT_TRUE(remembered.contains("台腳上望板 6 25..531 0..18 624..724"));
    EXPECT_TRUE(remembered.contains("台腳底板 130 25..531 18..532 62..80"));
    const BdSty_PillarSide side =
        openAs<Board>(AcDbDatabase::working().entities().at(1))->styleData.pillarSide;
    EXPECT_EQ(std::tuple(side.a, side.b, side.c), std::tuple(100, 80, 300));
}

TEST_F(Desks, ACancelOrAnUndoLeavesNothing) {
    // The script with 1015=寬 types a word instead of a number and must still take Cancel after 完成.
    for (const char* script :
         {"OffDesk1\n[101] Cancel", "OffDesk1\n[101] 完成\n<esc>", "OffDesk1\n[101] 完成\n0,0\nU",
          "OffDesk1\n[101] 下一步 1015=寬 上一步 完成 Cancel", "PillarMake\n[台腳] Cancel",
          "PillarMake\n[台腳] OK\n<esc>", "PillarMake\n[台腳] OK\n0,0\nU"})
        EXPECT_EQ(build(script), "") << script;
}
