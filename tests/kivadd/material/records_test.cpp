/*
 * Checks the records that describe a board's materials: what counts as the same material, how edge
 * ranges are split, and how layers and edge bands travel through a ResbufList and back. The
 * helpers fill the fields shared through tagBdMaterial, and each test then changes a field or two
 * to show whether it matters. Reading back is tried for the list that BoardMaterialsToXdata writes
 * and for a textual form, chosen by the number passed to BoardMaterialsFromXdata.
 */
#include "kivadd/material/material_records.h"

#include <gtest/gtest.h>

namespace {

tagBdMaterial material(const QString& name, const QString& type = "纖維板", const QString& thickness = "18") {
    tagBdMaterial m;
    m.name = name;
    m.m_type = type;
    m.thickness = thickness;
    return m;
}

// Assigning through a base reference fills only the tagBdMaterial part, so whatever T adds keeps
// its defaults. T must derive from tagBdMaterial.
template <class T> T with(const tagBdMaterial& m) {
    T t;
    static_cast<tagBdMaterial&>(t) = m;
    return t;
}

// In the table the answers nest: a board material is also a frame and a base material, and a frame
// material is also a base one. A type that isn't known is none of them.
TEST(MaterialRecords, TypeSaysWhatAMaterialCanBe) {
    struct {
        const char* type;
        bool board, frame, base;
    } cases[] = {
        {"薄木", true, true, true},    {"木方", false, true, true},     {"玻璃", false, false, true},
        {"面材", false, false, false}, {"封邊帶", false, false, false}, {"Mat_Unknown", false, false, false},
    };
    for (const auto& c : cases) {
        const tagBdMaterial m = material("x", c.type);
        EXPECT_EQ(m.IsBoardMat(), c.board) << c.type;
        EXPECT_EQ(m.IsFrameMat(), c.frame) << c.type;
        EXPECT_EQ(m.IsBaseMat(), c.base) << c.type;
    }
}

TEST(MaterialRecords, EqualityLooksAtWhatMakesAMaterial) {
    // Names are compared without regard to case, while group and price don't count. Thickness
    // does: 18 against 16 makes two materials.
    tagBdMaterial a = material("Oak"), b = material("OAK");
    b.group = "other";
    b.price = 5;
    EXPECT_TRUE(a == b);
    b.thickness = "16";
    EXPECT_FALSE(a == b);

    // Allowances are compared with a tolerance that lies between 1e-11 and 1e-9.
    auto layer = with<tagBoardMat>(a), wider = layer;
    wider.allowance[2] = 1e-11;
    EXPECT_TRUE(layer == wider);
    wider.allowance[2] = 1e-9;
    EXPECT_FALSE(layer == wider);

    // The range isn't part of an edge material's identity, so equal bands on different edges
    // compare equal.
    auto edge = with<tagEdgeMat>(a), elsewhere = edge;
    elsewhere.to = 3;
    EXPECT_TRUE(edge == elsewhere);
}

TEST(MaterialRecords, PriceListMergesEqualRows) {
    tagBoardMatPriceList one;
    // The columns are parallel vectors, so a row needs an entry at the same index in each of them.
    one.names = {"Oak"}, one.codes = {"A"}, one.types = {"木方"}, one.thicknesses = {"20"},
    one.amounts = {1.5};
    one.units = {"元/立方米"}, one.counts = {2}, one.unitPrices = {100}, one.factors = {1},
    one.prices = {300};
    tagBoardMatPriceList all;
    all.Add(one, 0);
    // The source row lies in the list that is growing, so Add must cope with being given its own
    // object. It appends the equal row rather than merging it, hence the size of 2 below.
    all.Add(all, 0);
    all.Add(one, 7); // no such row
    ASSERT_EQ(all.names.size(), 2u);
    // Rows that differ only in their amount are still equal; another unit price separates them. An
    // index past the end compares as unequal.
    all.amounts[1] = 9;
    EXPECT_TRUE(all.Equal(1, one, 0));
    all.unitPrices[1] = 101;
    EXPECT_FALSE(all.Equal(1, one, 0));
    EXPECT_FALSE(all.Equal(5, one, 0));
}

TEST(MaterialRecords, RangesAreCutAtTheFirstVertex) {
    struct {
        int from, to;
        std::vector<std::pair<int, int>> plain;
    } cases[] = {{1, 3, {{1, 3}}}, {3, 1, {{0, 1}, {3, 4}}}, {3, 0, {{3, 4}}}, {0, 0, {{0, 1}, {1, 4}}}};
    for (const auto& c : cases) {
        tagEdgeMat edge;
        edge.from = c.from;
        edge.to = c.to;
        edge.startAllowance = 7;
        std::vector<tagEdgeMat> result;
        // The 5 counts the first vertex again at the end of a four-cornered outline, so index 4 is
        // vertex 0 once more. The range 3->1 becomes 0-1 and 3-4, but 3->0 is just 3-4, without an
        // empty 0-0. Equal ends mean the whole outline, still cut at vertex 1.
        UnwrapEdgeMatRanges({edge}, result, 5);
        std::vector<std::pair<int, int>> plain;
        for (const tagEdgeMat& r : result) {
            plain.emplace_back(r.from, r.to);
            // The pieces of a split range keep the other settings of the band.
            EXPECT_EQ(r.startAllowance, 7);
        }
        EXPECT_EQ(plain, c.plain) << c.from << "->" << c.to;
    }
}

TEST(MaterialRecords, BoardKeepsItsMaterials) {
    auto layer = with<tagBoardMat>(material("Oak", "面材", "0.6"));
    layer.group = "g", layer.code = "c", layer.remark = "r", layer.factor = 1.2, layer.price = 33;
    layer.allowance = {1, 2, 3, 4};
    auto edge = with<tagEdgeMat>(material("PVC", "封邊帶", "2"));
    edge.from = 2, edge.thicknessFromMaterial = false, edge.bandThickness = 3, edge.bandHeight = 22;
    edge.heightIsBoardThickness = false, edge.startAllowance = 5, edge.endAllowance = 6;

    const ResbufList list = BoardMaterialsToXdata({layer, layer}, {edge});
    std::vector<tagBoardMat> layers;
    std::vector<tagEdgeMat> edges;
    XDataReader reader(list);
    // The material data begins after two leading entries, which the caller has to consume.
    reader.skip(2);
    ASSERT_TRUE(BoardMaterialsFromXdata(reader, 2, layers, edges));
    EXPECT_TRUE(reader.atEnd());
    // Writing the result again and comparing the lists covers the written fields without naming
    // them one by one.
    EXPECT_EQ(BoardMaterialsToXdata(layers, edges), list);

    // A list that was cut off anywhere is refused, and what the board had stays.
    for (size_t length = 2; length < list.size(); ++length) {
        // Lengths start at 2 because the entries skipped below must exist. The vectors still hold
        // the result of the good read, so a refused read that had cleared or extended them would
        // change the sizes checked after the loop.
        const ResbufList cut(list.begin(), list.begin() + length);
        XDataReader p(cut);
        p.skip(2);
        EXPECT_FALSE(BoardMaterialsFromXdata(p, 2, layers, edges)) << length;
    }
    EXPECT_EQ(layers.size(), 2u);
    EXPECT_EQ(edges.size(), 1u);
}

TEST(MaterialRecords, OldBoardsHoldMaterialsAsText) {
    // Each Short is the number of texts that follow: one layer, then four edges. A text is
    // separated by blanks or by ^.
    const ResbufList list{{XCode::Short, 1},
                          {XCode::Text, "中纖板 18 基材 1.1 45"},
                          {XCode::Short, 4},
                          {XCode::Text, "木條 5 木方 1 2"},
                          {XCode::Text, "木條 5 木方 1 2"},
                          {XCode::Text, "無封邊 0 線條 1 1"},
                          {XCode::Text, "g^PVC^c^封邊帶^2^1^3^^"}};
    std::vector<tagBoardMat> layers;
    std::vector<tagEdgeMat> edges;
    XDataReader reader(list);
    ASSERT_TRUE(BoardMaterialsFromXdata(reader, 1, layers, edges));
    ASSERT_EQ(layers.size(), 1u);
    // The stored type 基材 is translated on reading, so it doesn't come back as it was written.
    EXPECT_EQ(layers[0].m_type, "其它人造板");
    EXPECT_EQ(layers[0].thicknessValue(), 18);
    EXPECT_DOUBLE_EQ(layers[0].price, 45);
    // The edge without a band is dropped, but positions are counted before that: the fourth text
    // still starts at vertex 3, and as the last edge it ends at vertex 0. The two equal neighbours
    // stay separate.
    ASSERT_EQ(edges.size(), 3u);
    EXPECT_EQ(edges[1].from, 1);
    EXPECT_EQ(edges[2].name, "PVC");
    EXPECT_EQ(edges[2].from, 3);
    EXPECT_EQ(edges[2].to, 0);
}

TEST(MaterialRecords, SameProductMayHaveOtherPictures) {
    QuotationData a;
    a.name = "Desk", a.unitprice = 10, a.productClass = "x";
    QuotationData b = a;
    // Case, number and picture don't make another product, but the product class does.
    b.name = "DESK", b.number = 4, b.colorpic = "p.jpg";
    EXPECT_TRUE(a == b);
    b.productClass = "y";
    EXPECT_FALSE(a == b);
    b.SetEmpty();
    EXPECT_TRUE(b == QuotationData());
}

} // namespace
