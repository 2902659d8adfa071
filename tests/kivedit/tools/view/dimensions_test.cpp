#include "kivadd/shell/drawing/entity_makers.h"
#include "platform/drawing/rotated_dimension.h"
#include "tests/kivedit/tools/placed_cabinet.h"

namespace {

enum Type { Rotated, Aligned, Angular };

// As another program writes it.
struct Written {
    Type type;
    AcGePoint2d first, second, line;
    double degrees = 0;
    const char* data = "";
};

struct Dimensions : PlacedCabinet {
    void open(const std::vector<Written>& dimensions) {
        const auto point = [](int code, const AcGePoint2d& p) {
            return QString::asprintf("%d\n%f\n%d\n%f\n", code, p.x, code + 10, p.y);
        };
        QString file = "0\nSECTION\n2\nENTITIES\n";
        for (const Written& d : dimensions)
            file += "0\nDIMENSION\n8\n0\n" + point(10, d.line) + point(13, d.first) + point(14, d.second) +
                    QString::asprintf("70\n%d\n50\n%f\n%s", 32 + d.type, d.degrees, d.data);
        write("other.dxf", (file + "0\nENDSEC\n0\nEOF\n").toUtf8());
        run("NEW\nOPEN\n" + path("other.dxf"));
    }
};

TEST_F(Dimensions, AChainBecomesOneAndWhatIsNoPartOfItStays) {
    // The point that lies far down is further from both ends than they are from each other.
    open({{Rotated, {600, 0}, {618, -50}, {618, 100}},
          {Angular, {0, 0}, {10, 10}, {5, 5}},
          {Aligned, {1200, 20}, {618, 20}, {700, 300}},
          {Rotated, {600, -2000}, {0, 0}, {0, 150}}});
    run("UCS\n3\n9,9,9\n@1,1,0\n@0,0,1\nUniteDim\nall");
    ASSERT_EQ(drawing().entities().size(), 2u);
    EXPECT_THAT(printed("LIST\n$2"), HasSubstr("points 0,0,0 1200,0,0 618,100,0 text 1200\n"));
    run("U");
    EXPECT_EQ(drawing().entities().size(), 4u);
}

TEST_F(Dimensions, ASlantingChainWithRoundedPointsIsMerged) {
    const auto at = [](double along) {
        return AcGePoint2d{5000 + along * std::cos(0.5), along * std::sin(0.5)};
    };
    open({{Aligned, at(0), at(18), {}},
          {Aligned, at(18), at(600.25), {}},
          {Rotated, at(600.25), at(1800.5), {}, 0.5 * 180 / std::numbers::pi}});
    EXPECT_THAT(printed("UniteDim\nall\nLIST\n$1"), HasSubstr("text 1800.5\n"));
}

TEST_F(Dimensions, WhatIsNoChainStaysAsItIs) {
    const Written first{Aligned, {0, 0}, {600, 0}, {0, 100}};
    const std::pair<Written, const char*> cases[] = {
        {first, "有重疊"},
        {{Rotated, {599, 0}, {900, 70}, {}}, "有重疊"},
        {{Aligned, {200, 50}, {100, 50}, {}}, "有重疊"},
        {{Rotated, {600, 0}, {900, 70}, {}, 90}, "不平行"},
        {{Angular, {600, 0}, {900, 0}, {}}, "all\n"},
    };
    for (const auto& [second, message] : cases) {
        open({first, second});
        EXPECT_THAT(printed("UniteDim\nall"), HasSubstr(message));
        EXPECT_FALSE(drawing().isModified());
    }
}

TEST_F(Dimensions, ARotatedOneKeepsWhatItMeasuresWhenItIsTurnedUpAndSaved) {
    open({{Rotated, {0, 0}, {300, 400}, {-100, 0}, 90}});
    EXPECT_THAT(printed("LIST\n$1"),
                HasSubstr("extents -100,0,0 300,400,0 points 0,0,0 300,400,0 -100,0,0 text 400"));
    run("UCS\n3\n0,0,0\n0,1,0\n0,0,1\nROTATE\n$1\n0,0\n90");
    saveAndOpen();
    EXPECT_THAT(printed("LIST\n$1"), HasSubstr("points 0,0,0 300,0,400 -100,0,0 text 400"));
    // Each extension line runs from its own point to the dimension line.
    EXPECT_THAT(printed("EXPLODE\n$1\nLIST\nall"), HasSubstr("extents -101.25,0,400 299.375,0,400"));
}

TEST_F(Dimensions, WhatIsSetForOneAloneGoesBeforeItsStyle) {
    // A text style, which we pass over, a text height of 30 and no decimals.
    const char* own = "1001\nACAD\n1000\nDSTYLE\n1002\n{\n1070\n340\n1005\n11\n"
                      "1070\n140\n1040\n30\n1070\n271\n1070\n0\n1002\n}\n";
    open({{Rotated, {0, 0}, {600.25, 40}, {0, 100}, 0, own}});
    saveAndOpen();
    run("EXPLODE\n$1");
    const AcDbObjectPointer<AcDbText> text(drawing().lastEntity());
    ASSERT_TRUE(text);
    EXPECT_EQ(text->height, 30);
    EXPECT_EQ(text->textString, "600");
}

TEST_F(Dimensions, ANoteShowsInTheCurrentWindowOnlyAndLeavesItsBoardAlone) {
    for (const char* name : {"left", "right"}) {
        auto window = std::make_unique<AcDbViewportTableRecord>();
        window->name = name;
        drawing().addRecord(std::move(window));
    }
    const AcDbObjectId note = kiv_CreateText({}, "左", 20, true, AcDb::kTextLeft, "0", 1);
    kiv_AddToObjectGroup(note, entity(1), true);
    run("SETVAR\nCVPORT\n3\nOneVpShow\n$1\nSETVAR\nCVPORT\n2");
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(note)->layer(), "DimMTextCvport-3");
    EXPECT_THAT(ofBoards([](Board& board) { return board.Layer(); }), Not(HasSubstr("Cvport")));
    const AcDbObjectIdArray windows = drawing().records<AcDbViewportTableRecord>();
    for (size_t i = 0; i < windows.size(); ++i) {
        const ResbufList& frozen = AcDbObjectPointer<AcDbObject>(windows[i])->xData("ACAD");
        EXPECT_EQ(std::ranges::count(frozen, resbuf(XCode::Layer, "DimMTextCvport-3")), i != 1) << i;
    }
}

} // namespace
