// Edge bands changed in the dialog; the outline of a custom profile is picked in the drawing.

#include "kivadd/model/board.h"

#include "tests/kivadd/model/model_drawing.h"

namespace {

struct EdgeEditing : ModelDrawing {
    AcDbObjectId profile = drawing().append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{0, 0}}, {{5, 0}}, {{5, 18}}, {{0, 18}}}, true));
    Board board;

    EdgeEditing() {
        board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        EXPECT_TRUE(board.Rebuild());
    }

    // Each segment as from, to, kind.
    std::string edit(const QString& answers) {
        EXPECT_EQ(runInCommand([this] { board.ModifySealEdge(); }, answers), 0) << printed.toStdString();
        Board stored;
        EXPECT_TRUE(stored.FromObjectId(board.id));
        QStringList segments;
        for (const tagOneSegEdgeData& s : stored.sealEdge.segments)
            segments << QString("%1-%2:%3").arg(s.from).arg(s.to).arg(s.kind);
        return segments.join(' ').toStdString();
    }
};

TEST_F(EdgeEditing, BandsAreStoredOnOk) {
    EXPECT_EQ(edit("[1589] 1003\n[1590] 1012=2 1013=3 OK\n[1589] OK\n"), "1-2:1");
    EXPECT_EQ(edit("[1589] 1003\n[1590] 1012=3 1013=4 OK\n[1589] Cancel\n"), "1-2:1");
}

TEST_F(EdgeEditing, ACustomBandNeedsAnOutlineOnce) {
    const QString addCustom = "[1589] 1003\n[1590] 1010=自定義 1012=%1 1013=%2 OK\n[1589] OK\n";
    EXPECT_EQ(edit(addCustom.arg(1).arg(2) + "<esc>\n"), "");
    EXPECT_TRUE(board.sealEdge.segments.empty());
    EXPECT_EQ(edit(addCustom.arg(1).arg(2) + "$1\n"), "0-1:7");
    EXPECT_EQ(edit(addCustom.arg(3).arg(4)), "0-1:7 2-3:7");
    EXPECT_FALSE(profile.isErased());
}

} // namespace
