/*
 * Runs every drawing found in the installed library folders through the dialogs that use it, and
 * counts the sound solids in the block that results. The names come from the folders themselves,
 * and scripted answers pick each one in the library dialog. Outlines and sections go through a
 * command, edge profiles through a Board built in code, and a removed folder has to produce a
 * message.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"
#include "tests/support/test_root.h"

namespace {

struct InstalledShapes : Installed {
    QStringList drawingsOf(const QString& shelf) const {
        const QStringList names = QDir(path("LIB/家具設計圖庫/" + shelf)).entryList(QDir::Files);
        // An empty folder would let the loops below pass without testing anything.
        EXPECT_FALSE(names.isEmpty()) << shelf.toStdString();
        return names;
    }

    static QString choosing(const QString& name) { return "D\n[LibraryDialog] 1001=" + name + " OK\n"; }

    static int soundSolidsOf(AcDbObjectId part) {
        // Entities other than solids are passed over and an unsound solid isn't counted, so a
        // broken body fails the test just as an absent one does.
        return int(std::ranges::count_if(kiv_RetrieveBlock(part), [](AcDbObjectId id) {
            const AcDbObjectPointer<AcDb3dSolid> solid(id);
            return solid && isSound(*solid);
        }));
    }
};

} // namespace

TEST_F(InstalledShapes, EveryOutlineAndSectionMakesABoard) {
    for (const auto& [shelf, style] : {std::pair{"外形庫", "自定義外形"}, {"截面庫", "自定義截面形狀"}}) {
        for (const QString& name : drawingsOf(shelf)) {
            run(QString("NEW\nGeneralBd\n[162] 1054=%1 OK\n").arg(style) + choosing(name));
            const AcDbObjectIdArray made = AcDbDatabase::working().entities();
            ASSERT_EQ(made.size(), 1u) << name.toStdString();
            EXPECT_EQ(soundSolidsOf(made[0]), 1) << name.toStdString();
        }
    }
}

TEST_F(InstalledShapes, EveryProfileMakesABand) {
    for (const QString& name : drawingsOf("封邊庫")) {
        Board board;
        board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        board.sealEdge.segments.assign(1, {});
        tagOneSegEdgeData& band = board.sealEdge.segments[0];
        band.kind = kSealCustom;
        // Equal ends mean a band all round.
        band.from = band.to = 0;
        withAnswers(choosing(name),
                    [&] { EXPECT_TRUE(kiv_SelectRandomEdge(board.sealEdge) && board.Rebuild()); });
        // One solid is the board, the other its band.
        EXPECT_EQ(soundSolidsOf(board.id), 2) << name.toStdString();
    }
}

TEST_F(InstalledShapes, AMissingFolderSaysThatItHasNoDrawings) {
    ASSERT_TRUE(QDir(path("LIB/家具設計圖庫/外形庫")).removeRecursively());
    EXPECT_TRUE(
        run("GeneralBd\n[162] 1054=自定義外形 OK\nD\n<esc>\n").contains("圖庫「外形庫」裏沒有圖形。"));
}
