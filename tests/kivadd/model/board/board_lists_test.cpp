#include "kivadd/material/material_library.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/hooks.h"
#include "tests/kivadd/shell/drawing.h"

#include "platform/drawing/curve_entities.h"

#include <gmock/gmock.h>

#include <ranges>

namespace {

tagBdMaterial material(const QString& name, const QString& type, double price,
                       const QString& thickness = "18") {
    tagBdMaterial m;
    m.name = name;
    m.code = "C";
    m.m_type = type;
    m.thickness = thickness;
    m.price = price;
    return m;
}

template <class Record> Record as(const tagBdMaterial& source) {
    Record record;
    static_cast<tagBdMaterial&>(record) = source;
    return record;
}

tagEdgeMat band(int from, int to, const QString& type = "封邊帶", const QString& thickness = "2") {
    auto edge = as<tagEdgeMat>(material("PVC", type, 3, thickness));
    edge.from = from;
    edge.to = to;
    edge.startAllowance = 10;
    edge.endAllowance = 20;
    return edge;
}

class BoardLists : public Drawing {
protected:
    BoardLists() {
        board.SetValue(600, 400, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
        EXPECT_TRUE(board.Rebuild());
    }

    GeneralBoard board;
};

// A fitting that joins these boards, as its own module would store it.
AcDbObjectId addFitting(const AcDbObjectIdArray& boards) {
    ResbufList list = {{XCode::Application, "KIV_FURPART"},
                       {XCode::Text, "FurniturePart"},
                       {XCode::Text, "鉸鏈"},
                       {XCode::Text, ""},
                       {XCode::Text, "HINGE"},
                       {XCode::Handle, ""},
                       {XCode::Text, "HardWare"},
                       {XCode::Text, ""},
                       {XCode::Short, int(boards.size())}};
    for (AcDbObjectId board : boards)
        list.emplace_back(XCode::Handle, board.handle());
    auto entity = std::make_unique<AcDbCircle>(AcGePoint3d{}, AcGeVector3d{0, 0, 1}, 5);
    entity->setXData(list);
    return AcDbDatabase::working().append(std::move(entity));
}

} // namespace

TEST_F(BoardLists, FittingsAndHolesAreThoseThatNameTheBoard) {
    GeneralBoard other;
    other.SetValue(100, 100, 18, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
    ASSERT_TRUE(other.Rebuild());
    const AcDbObjectId hinge = addFitting({other.id, board.id});
    const AcDbObjectId othersOwn = addFitting({other.id});
    addFitting({});
    kiv_cbrGetHardWareHolePoints([](AcDbObjectId, AcDbObjectId, std::vector<tagHole>& holes) {
        tagHole round, slot;
        round.centre = {50, 50, 18};
        round.axisPoint = {50, 50, 0};
        round.radius = 17.5;
        slot = round;
        slot.kind = tagHole::RectBlind;
        holes = {round, slot};
    });
    EXPECT_EQ(board.GetHardWare(), AcDbObjectIdArray{hinge});
    const size_t before = AcDbDatabase::working().entities().size();
    board.ShowHoles();
    EXPECT_EQ(AcDbDatabase::working().entities().size() - before, 2 + 4); // through: on both faces
    board.DeleteHardWares();
    EXPECT_TRUE(hinge.isErased());
    EXPECT_FALSE(othersOwn.isErased());
    kiv_cbrGetHardWareHolePoints(nullptr);
}

TEST_F(BoardLists, EdgeBandsAreAsLongAsTheEdgesTheyCover) {
    const struct {
        int from, to;
        double length;
    } cases[] = {{0, 0, 2000}, {0, 1, 600}, {1, 2, 400}, {3, 1, 1000}, {2, 0, 1000}};
    for (const auto& c : cases) {
        board.edgeMats = {band(c.from, c.to)};
        std::vector<double> lengths;
        ASSERT_TRUE(board.GetEdgeMatLengthArray(lengths));
        EXPECT_DOUBLE_EQ(lengths[0], c.length + 30) << c.from << ' ' << c.to;
    }
    std::vector<tagEdgeMat> edges;
    std::vector<int> counts;
    QStringList sizes;
    board.edgeMats = {band(1, 2), band(3, 0), band(0, 1, "木方")};
    board.GetEdgeMatList(edges, sizes);
    EXPECT_EQ(sizes, (QStringList{"430x18x2", "430x18x2", "630x18x2"}));
    board.UnionEdgeMatList(edges, counts, sizes);
    EXPECT_EQ(counts, (std::vector{2, 1}));
    EXPECT_EQ(sizes, (QStringList{"470x22x2", "670x22x2"})); // with the allowances for sawing

    board.edgeMats = {band(5, 0)};
    withAnswers("", [&] { board.GetEdgeMatList(edges, sizes); });
    EXPECT_TRUE(edges.empty());
}

TEST_F(BoardLists, PricesOfWhatABoardConsumes) {
    board.boardMats = {as<tagBoardMat>(material("刨花板", "刨花板", 10)),
                       as<tagBoardMat>(material("刨花板", "刨花板", 10))};
    board.edgeMats = {band(0, 0), band(0, 1, "其他")};
    tagBdMaterial paint = material("清漆", "油漆", 100), glue = material("白膠", "膠水", 50);
    paint.group = "人造板不貼面材外表面使用的油漆";
    glue.group = "人造板之間使用的膠水";
    tagBoardMatPriceList list;
    board.GetInfoForMaterialPriceList({paint, glue}, 0, list);
    EXPECT_EQ(list.names, (std::vector<QString>{"刨花板", "PVC", "PVC", "清漆", "白膠"}));
    EXPECT_EQ(list.units[0], "平方米");
    EXPECT_EQ(list.units[1], "米");
    EXPECT_EQ(list.units[2], "米"); // metres, whatever the kind of band
    const double quantities[] = {0.48, 2.03, 0.63}, prices[] = {4.8, 6.09, 1.89};
    for (int i = 0; i < 3; ++i) {
        EXPECT_NEAR(list.amounts[i], quantities[i], 1e-9);
        EXPECT_NEAR(list.prices[i], prices[i], 1e-9);
    }
    double sum = 0;
    for (double price : list.prices)
        sum += price;
    EXPECT_NEAR(list.total, sum, 1e-9);
}

TEST_F(BoardLists, PiecesForTheCuttingLayout) {
    board.SetDimension(400, 600, 18);
    board.boardMats = {as<tagBoardMat>(material("刨花板", "刨花板", 10)),
                       as<tagBoardMat>(material("木", "木方", 10))};
    board.tmarkOn = true;
    std::vector<BoardBaseMatData> pieces;
    ASSERT_TRUE(board.GetDataForArrangemat(pieces));
    ASSERT_EQ(pieces.size(), 1);
    EXPECT_EQ((std::pair{pieces[0].size1, pieces[0].size2}), (std::pair{620.0, 420.0}));
    EXPECT_EQ(pieces[0].grain, BoardBaseMatData::AlongSecondSize);
    EXPECT_EQ(pieces[0].material, "刨花板 C 18");

    // the strips of a hollow core too, each in its own size, unless they are sawn from timber
    tagOneLayerFrameData core;
    core.thickness = 12;
    core.strips.resize(3);
    for (size_t i = 0; i < core.strips.size(); ++i) {
        core.strips[i].label = "夾板";
        core.strips[i].length = i == 1 ? 320 : 560;
        core.strips[i].width = 40;
    }
    board.frameLayers = {core};
    pieces.clear();
    ASSERT_TRUE(board.GetDataForArrangemat(pieces));
    std::vector<std::tuple<double, double, QString>> strips;
    for (const BoardBaseMatData& piece : pieces | std::views::drop(1))
        strips.emplace_back(piece.size1, piece.size2, piece.material);
    const std::tuple sawn(560.0, 40.0, QString("夾板 12"));
    EXPECT_THAT(strips, testing::ElementsAre(sawn, sawn, std::tuple(320.0, 40.0, QString("夾板 12"))));

    const tagBdMaterial timber = material("夾板", "木方", 10);
    write("kivdat/material.pri", "");
    ASSERT_TRUE(kiv_WriteMatLibData({timber}));
    board.frameLayers[0].strips[0].label = kiv_BdMat_Label(timber, false);
    pieces.clear();
    ASSERT_TRUE(board.GetDataForArrangemat(pieces));
    EXPECT_EQ(pieces.size(), 1);
}

TEST_F(BoardLists, MaterialsAreOfferedForSawingAndForHollowCores) {
    write("kivdat/material.pri", "");
    const std::vector<tagBdMaterial> materials = {
        material("木皮", "面材", 5, "1"), material("刨花板", "刨花板", 10),
        material("松木", "木方", 20, "30"), material("PVC", "封邊帶", 3, "2"),
        material("刨花板", "刨花板", 12)};
    ASSERT_TRUE(kiv_WriteMatLibData(materials));
    ASSERT_TRUE(kiv_WriteCurrentMatData(materials));
    QStringList sawn, cores;
    kiv_GetNameListforArrange(sawn);
    kiv_GetFrameMat1(cores);
    EXPECT_EQ(sawn, QStringList({"刨花板 C 18", "木皮 C 1"}));
    EXPECT_EQ(cores, QStringList({"刨花板 C", "松木 C"}));
}
