// Edge bands changed in the dialog; the outline of a custom profile is picked in the drawing.

#include "kivadd/model/board/board.h"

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

TEST_F(EdgeEditing, EachCustomBandChangesItsOutlineAndBasePoint) {
    drawing().append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{0, 100}}, {{10, 100}}, {{10, 118}}, {{0, 118}}}, true));
    const QString addCustom = "[1589] 1048=off 1003\n[1590] 1010=自定義 1012=%1 1013=%2 OK\n[1589] OK\n";
    edit(addCustom.arg(1).arg(2) + "$1\n");
    edit(addCustom.arg(3).arg(4));
    const auto change = [this](const QString& row, const QString& answers) {
        EXPECT_EQ(runInCommand([&] { board.AttribModify(row + '\t'); }, answers), 0) << printed.toStdString();
        EXPECT_TRUE(board.FromObjectId(board.id));
        std::vector<double> widths;
        board.CaculateSealWidth(widths);
        return widths;
    };
    EXPECT_EQ(change("1->2自定義封邊線", "<esc>"), (std::vector{5.0, 5.0}));
    EXPECT_EQ(change("1->2自定義封邊線", "$-1"), (std::vector{10.0, 5.0}));

    const auto band = [this] { return board.sealEdge.segments.at(0).styles.style7; };
    change("1->2封邊線基點", "0,-500\n<esc>");
    EXPECT_TRUE(band().noBasePoint);
    change("1->2封邊線基點", "0,-500\n10,-500"); // the outline is moved there, and a point picked on it
    EXPECT_FALSE(band().noBasePoint);
    EXPECT_TRUE(band().basePoint.isEqualTo({10, 100, 0}));
    change("1->2封邊線基點", "[message] yes");
    EXPECT_TRUE(band().noBasePoint);
    EXPECT_EQ(drawing().entities().size(), 3);
}

} // namespace
