// Hollow-core boards: their layers of strips, kept with the board and counted for the lists.

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/board.h"
#include "tests/kivadd/model/model_drawing.h"
#include "tests/kivadd/shell/drawing.h"

namespace {

tagFrameBoardTemp strip(double length, double width, double thickness, int kind = 0,
                        const QString& label = {}) {
    tagFrameBoardTemp s;
    s.length = length, s.width = width, s.thickness = thickness;
    s.kind = kind;
    s.label = label;
    return s;
}

tagOneLayerFrameData layer(double thickness, std::vector<tagFrameBoardTemp> strips) {
    tagOneLayerFrameData l;
    l.thickness = thickness;
    l.strips = std::move(strips);
    return l;
}

class FrameBoards : public Drawing {
protected:
    FrameBoards() { board.SetValue(600, 400, 50, {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100}); }

    ResbufList stored() const { return AcDbObjectPointer<AcDbEntity>(board.id)->xData("BOARD_FRAME"); }

    // What a board reads that has this list.
    bool read(const ResbufList& list, std::vector<tagOneLayerFrameData>& layers) const {
        AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData(list);
        Board other;
        const bool done = other.FromObjectId(board.id);
        layers = other.frameLayers;
        return done;
    }

    Board board;
};

} // namespace

TEST_F(FrameBoards, KeepTheirLayers) {
    tagOneLayerFrameData first = layer(18, {strip(600, 40, 18, 0, "松木"), strip(320, 40, 12, 3)});
    first.parameters.m1 = 7;
    first.parameters.m14to18 = {1, 2, 3, 4, 5};
    first.parameters.m27to28 = {6, 8};
    first.valueA = 3, first.valueB = 4;
    first.strips[1].points = {{1, 2, 3}, {4, 5, 6}};
    first.strips[1].pointValues = {0.5, 0.25};
    first.strips[1].place = {10, 20};
    first.strips[1].valueD = 9;
    first.strips[1].spare = 5;
    kiv_SetFrameData(board, {first, layer(25, {})});
    ASSERT_FALSE(board.id.isNull());
    const ResbufList list = stored();

    std::vector<tagOneLayerFrameData> layers;
    ASSERT_TRUE(read(list, layers));
    ASSERT_EQ(layers.size(), 2);
    EXPECT_EQ(layers[1].thickness, 25);
    EXPECT_EQ(layers[0].parameters.m14to18, first.parameters.m14to18);
    EXPECT_EQ(layers[0].parameters.m30, "松木");
    EXPECT_EQ(layers[0].valueA, 3);
    const tagFrameBoardTemp& last = layers[0].strips.at(1);
    EXPECT_EQ(last.points, first.strips[1].points);
    EXPECT_EQ(last.pointValues, first.strips[1].pointValues);
    EXPECT_EQ(last.place, AcGePoint2d(10, 20));
    EXPECT_EQ(last.valueD, 9);
    EXPECT_EQ(last.spare, 0);
    Board again;
    again.frameLayers = layers;
    EXPECT_EQ(again.FramePrepareXData(), list);

    for (const ResbufList& damaged : damagedCopies(list))
        EXPECT_EQ(read(damaged, layers), damaged.size() == 1) << testing::PrintToString(damaged);
    kiv_SetFrameData(board, {});
    EXPECT_TRUE(stored().empty());
}

TEST_F(FrameBoards, OlderListsShareOneLayout) {
    ASSERT_TRUE(board.Rebuild());
    for (int version : {0, 1, 2, 3, 5}) {
        SCOPED_TRACE(version);
        ResbufList list{{1001, "BOARD_FRAME"}, {1070, version}};
        const auto lengths = [&](std::initializer_list<double> values) {
            for (double value : values)
                list.emplace_back(XCode::Distance, value);
        };
        if (version >= 2)
            list.emplace_back(1070, 2); // layers
        for (int i = 0; i < (version >= 2 ? 2 : 1); i++) {
            list.emplace_back(1070, 1);
            lengths({31, 32, 33, 34, 5, 6, 7, 8, 9, 10, 11, 12, 13, 21, 22, 23, 14, 15, 16, 17, 18});
            for (int value : {24, 25, 26})
                list.emplace_back(1070, value);
            if (version >= 1)
                list.insert(list.end(), {{1040, 27.0}, {1040, 28.0}, {1070, 29}});
            if (version < 2)
                list.emplace_back(1070, 2); // thicknesses
            lengths({18});
            if (version < 2)
                lengths({25});
            if (version >= 3)
                list.insert(list.end(), {{1070, 3}, {1070, 4}});
            list.emplace_back(1070, 1); // strips
            lengths({600, 40, 18, 0, 1, 2});
            list.insert(list.end(), {{1070, 3}, {1000, "松木"}});
            if (version >= 3)
                list.insert(list.end(), {{1070, 1}, {1011, AcGePoint3d{1, 2, 3}}});
        }
        std::vector<tagOneLayerFrameData> layers;
        ASSERT_TRUE(read(list, layers));
        ASSERT_EQ(layers.size(), 2);
        EXPECT_EQ(layers[1].thickness, version < 2 ? 25 : 18);
        EXPECT_EQ(layers[1].valueA, version < 3 ? -1 : 3);
        EXPECT_EQ(layers[1].parameters.m14to18.back(), 18);
        EXPECT_EQ(layers[1].parameters.m29, version < 1 ? 0 : 29);
        ASSERT_EQ(layers[1].strips.size(), 1);
        EXPECT_EQ(layers[1].strips[0].place.y, 2);
        EXPECT_EQ(layers[1].strips[0].points.size(), version < 3 ? 0 : 1);
        EXPECT_EQ(layers[1].strips[0].pointValues.size(), version < 3 ? 0 : 1);
    }
}

TEST_F(FrameBoards, StripsAreCounted) {
    std::vector<tagFrameBoardTemp> strips, gathered;
    std::vector<int> counts;
    kiv_SetFrameBoardHeight({layer(25, {strip(600, 40, 18), strip(600, 40, 18, 3)})}, strips);
    ASSERT_EQ(strips.size(), 2);
    EXPECT_EQ(strips[0].thickness, 25);
    EXPECT_EQ(strips[1].thickness, 18);

    kiv_FrameBoardGather({strip(600, 40, 18), strip(600, 40, 18, 3), strip(40, 600, 18), strip(300, 40, 18),
                          strip(40, 600, 18, 3), strip(600, 40, 18)},
                         gathered, counts);
    EXPECT_EQ(counts, (std::vector<int>{3, 2, 1}));
    ASSERT_EQ(gathered.size(), 3);
    EXPECT_EQ(gathered[0].width, 40);
    EXPECT_EQ(gathered[1].width, 18);
    EXPECT_EQ(gathered[1].thickness, 40);

    std::vector<tagOneLayerFrameData> merged;
    kiv_UnionFrameBoardByThick({layer(18, {strip(1, 1, 1)}), layer(25, {strip(2, 2, 2)}),
                                layer(18, {strip(3, 3, 3), strip(4, 4, 4)})},
                               merged);
    ASSERT_EQ(merged.size(), 2);
    EXPECT_EQ(merged[0].strips.size(), 3);
    EXPECT_EQ(merged[1].strips.size(), 1);
}

TEST_F(FrameBoards, FindTheMaterialOfTheirStrips) {
    tagBdMaterial thin, thick, timber;
    thin.name = thick.name = "夾板";
    thin.m_type = thick.m_type = "夾板";
    thin.thickness = "9", thick.thickness = "18";
    timber.name = "松木";
    timber.m_type = "木方";
    timber.thickness = "30";
    write("kivdat/material.pri", "");
    kiv_WriteMatLibData({thin, thick, timber});

    const struct {
        tagBdMaterial asked;
        double thickness;
        bool found, isTimber;
    } cases[] = {{thick, 18, true, false},
                 {thick, 12, false, false},
                 {timber, 12, true, true},
                 {{}, 18, false, false}};
    for (const auto& c : cases) {
        const QString label = kiv_BdMat_Label(c.asked, false);
        SCOPED_TRACE(label.toStdString());
        bool isTimber = !c.isTimber;
        tagBdMaterial material;
        EXPECT_EQ(kiv_GetFrameMatInfo(label, c.thickness, isTimber, material), c.found);
        EXPECT_EQ(isTimber, c.isTimber);
        EXPECT_EQ(material.thickness, c.found ? c.asked.thickness : QString());
        kiv_FrameIsCube(label, isTimber);
        EXPECT_EQ(isTimber, c.isTimber);
    }
}

TEST_F(FrameBoards, ListTheRoundHolesOfTheirLargeFaces) {
    struct Drilled : Board {
        std::vector<tagHole> drilled;
        bool RereadHardWare() override {
            holes = drilled;
            return true;
        }
    } drilled;
    drilled.SetValue(600, 400, 18, {0, 0, 100}, {0, 100, 100}, {-100, 0, 100}, {0, 0, 200});
    const auto drill = [&](double x, double y, const AcGeVector3d& way, int kind = tagHole::RoundBlind) {
        tagHole hole;
        hole.kind = kind;
        hole.centre = {-y, x, 118}; // where the board has (x, y)
        hole.axisPoint = hole.centre + way;
        hole.radius = 4;
        drilled.drilled.push_back(hole);
    };
    const AcGeVector3d down{0, 0, -12};
    drill(50, 60, down);
    drill(619, 60, down);
    drill(620, 60, down);
    drill(50, 60, {0, 12, 0});
    drill(50, 60, down, tagHole::RectBlind);
    std::vector<AcGePoint2d> centres(7);
    std::vector<double> radii;
    kiv_GetFaceABHolesPos(drilled, centres, radii);
    ASSERT_EQ(centres.size(), 2);
    EXPECT_TRUE(centres[0].isEqualTo({50, 60}, {1e-9, 1e-9}));
    EXPECT_EQ(radii, (std::vector<double>{4, 4}));
}
