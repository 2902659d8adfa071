/*
 * Exercises the helpers that draw, label, measure, insert and pick entities in the working
 * drawing. The fixture gives each test a fresh drawing, so a test can count on holding just what
 * it drew. What the user would do is scripted as text: run plays whole commands, while withAnswers
 * feeds the prompts of a function called directly, one line for each answer. In these scripts a
 * leading ~ moves the pointer without a click. Results are read back from the drawing by id, so
 * the tests see what was stored.
 */
#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/prompts.h"
#include "platform/editor/variables.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/shell/drawing.h"

#include <numbers>

class DrawingTools : public Drawing {
protected:
    // Whether the lookup succeeded is not reported: a failure shows as a name that does not match.
    static QString layerOf(AcDbObjectId id) {
        QString layer;
        kiv_GetObjLayer(id, layer);
        return layer;
    }

    // A drawing file with one line from (1, 2) to (11, 2).
    void writeDrawing(const QString& name) const {
        // A database apart from the working one, so its line never turns up in the drawing under
        // test. A failed save ends only this helper, and the test goes on.
        AcDbDatabase drawing;
        drawing.append(std::make_unique<AcDbLine>(AcGePoint3d{1, 2, 0}, AcGePoint3d{11, 2, 0}));
        ASSERT_TRUE(drawing.save(path(name)));
    }
};

TEST_F(DrawingTools, EntitiesLandOnTheLayerThatIsNamed) {
    // Blanks at the ends are cut off and the one inside becomes a hyphen.
    EXPECT_EQ(layerOf(kiv_MakePoint({}, " 裝飾 線 ")), "裝飾-線");
    // A layer that already exists under a name with a blank is taken as it is; tidying the name
    // first would miss it.
    AcDbDatabase::working().addLayer("my layer");
    EXPECT_EQ(layerOf(kiv_MakePoint({}, "my layer")), "my layer");
    kiv_CreateOneNewLayer("裝飾-線", true);
    EXPECT_FALSE(AcDbDatabase::working().isLayerFrozen("裝飾-線"));
    kiv_FreezeLayer("裝飾-線", true);
    EXPECT_TRUE(AcDbDatabase::working().isLayerFrozen("裝飾-線"));
}

TEST_F(DrawingTools, HelperLinesThatAreGoneAgainAreNoStepForUndo) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    drawing.beginUndoStep();
    const AcDbObjectId board = kiv_MakePoint({}, "0");
    drawing.endUndoStep();
    // The second step makes a point and deletes it again, so it changes nothing. Had it been
    // recorded, the single undo below would be spent on it and the board would still be there.
    drawing.beginUndoStep();
    AcDbObjectId helper = kiv_MakePoint({}, "0");
    kiv_DeleteObj(helper);
    drawing.endUndoStep();
    EXPECT_TRUE(drawing.undo());
    EXPECT_TRUE(board.isErased());
}

TEST_F(DrawingTools, LayersAreFrozenInTheWindowOfThePlan) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    // There is no window yet, so the call has to leave the drawing without a new layer.
    kiv_CreateLayerFrzIn2dVPort("2D"); // what the plan shows
    EXPECT_TRUE(drawing.findLayer("2d").isNull());

    // Extended data belongs to a registered application, so this comes before the windows that
    // carry it.
    drawing.registerApplication("ACAD");
    AcDbObjectId plan;
    // One window freezes 2d, the other 3d_mesh. The second still shows 2d and is thus the plan; as
    // it is added last, its id is the one that stays in the variable.
    for (const char* frozen : {"2d", "3d_mesh"}) {
        drawing.addLayer(frozen);
        auto window = std::make_unique<AcDbViewportTableRecord>();
        window->name = frozen;
        window->setXData({{XCode::Application, "ACAD"}, {XCode::Layer, frozen}});
        plan = drawing.addRecord(std::move(window));
    }
    kiv_CreateLayerFrzIn2dVPort("側板 線");
    const ResbufList data = AcDbObjectPointer<AcDbObject>(plan)->xData("ACAD");
    // The application name, 3d_mesh and the new layer: the entry is added behind the old ones and
    // replaces none.
    ASSERT_EQ(data.size(), 3);
    EXPECT_EQ(std::get<QString>(data.back().value), "側板-線");
    // Frozen in the window of the plan only, not in the whole drawing.
    EXPECT_FALSE(drawing.isLayerFrozen("側板-線"));
}

TEST_F(DrawingTools, ObjectSnapComesBackAfterNestedSwitching) {
    // Switching is counted. After two calls of OFF the first ON changes nothing and the second
    // brings 33 back. The third has no OFF to match and must not disturb the mode.
    kiv_SetOsMode(33);
    kiv_OSNAP_OFF();
    kiv_OSNAP_OFF();
    EXPECT_EQ(kiv_GetOsMode(), 0);
    kiv_OSNAP_ON();
    EXPECT_EQ(kiv_GetOsMode(), 0);
    kiv_OSNAP_ON();
    kiv_OSNAP_ON();
    EXPECT_EQ(kiv_GetOsMode(), 33);
}

TEST_F(DrawingTools, ScopesGiveTheUserHisSettingsBack) {
    withAnswers("", [] {
        const AcGePoint3d users{100, 0, 0};
        // An origin away from the world's, so that a scope which merely went back to world
        // coordinates would be noticed.
        kiv_Ucs3Point(users, {101, 0, 0}, {100, 1, 0});
        kiv_SetOsMode(33);
        kiv_SetOrthomode(true);
        const AcDbObjectId line =
            AcDbDatabase::working().append(std::make_unique<AcDbLine>(users, AcGePoint3d()));
        {
            // The scopes end in reverse order at the closing brace. The null id among the
            // highlighted entities has to be tolerated.
            const TemporaryUcs raised({0, 0, 5}, {1, 0, 5}, {0, 1, 5});
            const SnapOff snapOff;
            const TemporaryOrtho freePointer(false);
            const HighlightedEntities lit({AcDbObjectId(), line});
            { const TemporaryUcs impossible({1, 1, 1}, {1, 1, 1}, {1, 1, 1}); }
            // The scope just ended was given three equal points, which span no plane. Neither its
            // start nor its end may disturb the raised system around it.
            EXPECT_EQ(ucsToWorld(AcGePoint3d()), AcGePoint3d(0, 0, 5));
            EXPECT_EQ(kiv_GetOsMode(), 0);
            EXPECT_FALSE(kiv_GetOrthomode());
            EXPECT_TRUE(AcDbObjectPointer<AcDbEntity>(line)->isHighlighted());
        }
        EXPECT_EQ(ucsToWorld(AcGePoint3d()), users);
        EXPECT_EQ(kiv_GetOsMode(), 33);
        EXPECT_TRUE(kiv_GetOrthomode());
        EXPECT_FALSE(AcDbObjectPointer<AcDbEntity>(line)->isHighlighted());
    });
    // Back to world coordinates and no snap, so that the shifted origin and mode 33 do not outlast
    // the test.
    kiv_SETWCS();
    kiv_SetOsMode(0);
}

TEST_F(DrawingTools, ColoursHaveNames) {
    // 0 and 256 are the colours taken from block and layer. Numbers without a name, even a
    // negative one, are shown as digits.
    const std::pair<int, const char*> colours[] = {
        {0, "隨塊"}, {7, "白色"}, {8, "8"}, {-1, "-1"}, {256, "隨層"}};
    for (const auto& [colour, name] : colours) {
        QString text;
        kiv_GetColorStr(colour, text);
        EXPECT_EQ(text, name);
    }
}

TEST_F(DrawingTools, TextOfAShortDimensionStandsInItsMiddle) {
    // Of the three lengths just 30 moves its text: halfway along at x 15, on the dimension line at
    // y 50. The shorter 20 and the longer 40 both keep the usual position, so the range has two
    // ends.
    const std::pair<double, bool> cases[] = {{20, false}, {30, true}, {40, false}};
    for (const auto& [length, own] : cases) {
        const AcDbObjectPointer<AcDbAlignedDimension> dimension(
            kiv_CreateLinearDimension({}, {length, 0, 0}, {5, 50, 0}, "", "2d", {}));
        ASSERT_TRUE(dimension);
        EXPECT_EQ(dimension->ownTextPosition, own) << length;
        EXPECT_TRUE(!own || dimension->textPosition.isEqualTo({15, 50, 0}));
    }
}

TEST_F(DrawingTools, CirclesBecomePolylinesAndSectionsSolids) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const AcDbObjectId circle =
        drawing.append(std::make_unique<AcDbCircle>(AcGePoint3d{100, 0, 5}, AcGeVector3d::kZAxis, 50));
    AcDbObjectId round;
    ASSERT_TRUE(kiv_transformCircleToPline(circle, round));
    const AcDbObjectPointer<AcDbPolyline> polyline(round);
    // The full circumference to 1e-6: the polyline consists of arcs, since chords would come out
    // shorter.
    EXPECT_NEAR(polyline->length(), 100 * std::numbers::pi, 1e-6);
    EXPECT_EQ(polyline->elevation, 5);
    // A polyline is no circle and is refused, even with the same variable as input and output.
    EXPECT_FALSE(kiv_transformCircleToPline(round, round));
    // A square in a circle of radius 50 has sides of 50 times the root of 2, four of them together
    // 200 times that root. Two points enclose nothing, so there is no result.
    EXPECT_NEAR(kiv_MakeDivideCircle({}, 50, 4)->length(), 200 * std::numbers::sqrt2, 1e-6);
    EXPECT_FALSE(kiv_MakeDivideCircle({}, 50, 2));

    const AcDbObjectId section = drawing.append(kiv_MakeRegion(*kiv_MakeRect(10, 20)));
    std::unique_ptr<AcDb3dSolid> rail;
    // A section of 10 x 20 along a straight path of 300 gives a volume of 60000. Below, the region
    // itself is passed as the path and refused, as it is no curve to follow.
    ASSERT_TRUE(kiv_MakeLoft(kiv_MakeLine({}, {0, 0, 300}, "0", 0), section, "線條", 3, rail));
    EXPECT_NEAR(rail->volume(), 10 * 20 * 300, 1e-3);
    EXPECT_FALSE(kiv_MakeLoft(section, section, "線條", 3, rail));
}

TEST_F(DrawingTools, DimensionsTakeTheStyleThatWasSet) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    kiv_SetDimensionStyle(35);
    const AcDbObjectId style = drawing.currentDimensionStyle();
    EXPECT_EQ(AcDbObjectPointer<AcDbDimStyleTableRecord>(style)->variables.at("DIMTXT"), 35);
    const AcDbObjectId radius = kiv_CreateRadialDimension({}, {50, 0, 0}, 30, "R50", "DIM", style);
    QStringList texts;
    // What the user sees of a dimension is found by exploding it. Comparing the whole list also
    // shows that there is just one text, with the height of 35 from the style.
    for (const auto& shown : AcDbObjectPointer<AcDbEntity>(radius)->explode()) {
        if (const auto* text = dynamic_cast<const AcDbText*>(shown.get()))
            texts << text->textString + ' ' + QString::number(text->height);
    }
    EXPECT_EQ(texts, QStringList{"R50 35"});
}

TEST_F(DrawingTools, EntitiesAreLabelledAndFoundByTheirLabel) {
    const AcDbObjectId point = kiv_MakePoint({}, "0"), line = kiv_MakeLine({}, {1, 0, 0}, "0", 3);
    kiv_SetObjLabelByAppName(line, "MARKED");
    EXPECT_TRUE(kiv_IsLabelObjByAppName(line, "MARKED") && !kiv_IsLabelObjByAppName(point, "MARKED"));
    int colour = 0;
    QString name;
    // The call with a null id comes second and gets the same variable, so the check for 3 below
    // also shows that a refusal leaves the output alone.
    EXPECT_TRUE(kiv_GetObjColor(line, colour) && !kiv_GetObjColor({}, colour));
    EXPECT_EQ(colour, 3);
    kiv_GetEntityClassName(line, name);
    EXPECT_EQ(name, "AcDbLine");
}

TEST_F(DrawingTools, MarksOfGlass) {
    // Over a length of 300 the long line takes the middle third, 100 to 200. The two short ones
    // are 30 long around the middle at 150 and lie 15 to either side.
    const auto lines = kiv_CreateGlsLines({0, 0, 0}, {300, 0, 0}, "0", 7);
    const AcGePoint3d expected[][2] = {
        {{100, 0, 0}, {200, 0, 0}}, {{135, -15, 0}, {165, -15, 0}}, {{135, 15, 0}, {165, 15, 0}}};
    ASSERT_EQ(lines.size(), 3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(lines[i]->startPoint.isEqualTo(expected[i][0], {1e-9, 1e-9}));
        EXPECT_TRUE(lines[i]->endPoint.isEqualTo(expected[i][1], {1e-9, 1e-9}));
    }
}

TEST_F(DrawingTools, LinesAreDashedWithTheScaleThatWasUsedLast) {
    const AcDbObjectId id = kiv_MakeLine({}, {100, 0, 0}, "0", 7);
    const AcDbObjectPointer<AcDbLine> line(id);
    // The scale 0 is turned down and the dialog answered a second time, so 2.5 is what counts.
    run("SetDshLine\n$1\n[180] 1136=0 OK\n[180] 1136=2.5 OK\n"); // no line has the scale 0
    EXPECT_EQ(line->linetype(), "Dashed");
    EXPECT_EQ(line->linetypeScale(), 2.5);
    run("SetSldLine\n$1\n");
    EXPECT_EQ(line->linetype(), "Continuous");
    EXPECT_EQ(line->linetypeScale(), 1);
    // Confirmed without typing a scale. The line itself was just set back to 1, so 2.5 must have
    // been remembered from the earlier dialog.
    run("SetDshLine\n$1\n[180] OK\n");
    EXPECT_EQ(line->linetypeScale(), 2.5);
    // Takes back the last command alone, which returns the line to the continuous type and not to
    // its first dashing.
    run("U\n");
    EXPECT_EQ(AcDbObjectPointer<AcDbLine>(id)->linetype(), "Continuous");
}

TEST_F(DrawingTools, AttributesTakeTheColourOfTheirReference) {
    auto shown = std::make_unique<AcDbBlockReference>(AcDbDatabase::working().addBlock("*U"));
    // The attribute starts with a colour of its own, which the new colour of the reference has to
    // replace.
    shown->attributes.emplace_back().setColorIndex(3);
    const AcDbObjectId id = AcDbDatabase::working().append(std::move(shown));
    kiv_SetObjColor(id, 1);
    const AcDbObjectPointer<AcDbBlockReference> reference(id);
    EXPECT_EQ(reference->colorIndex(), 1);
    EXPECT_EQ(reference->attributes[0].colorIndex(), 1);
}

TEST_F(DrawingTools, DrawingFilesAreInserted) {
    writeDrawing("kivdat/knob.dwg");
    AcDbObjectId id;
    AcDbExtents extents;
    const TemporaryUcs own({1000, 0, 0}, {1000, 100, 0}, {1000, 0, 100}); // the user's own system has no say
    // The line from (1, 2) to (11, 2), turned by 90 degrees, runs from (-2, 1) to (-2, 11); moved
    // by 100 it begins at (98, 1). The file was written to kivdat, but the bare name has to find
    // it.
    ASSERT_TRUE(kiv_InsertDwgFile("knob.dwg", {100, 0, 0}, id, std::numbers::pi / 2, "五金"));
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(extents));
    EXPECT_TRUE(extents.minPoint.isEqualTo({98, 1, 0}, {1e-6, 1e-6}));
    EXPECT_EQ(layerOf(id), "五金");

    const AcGeMatrix3d before = ucsMatrix();
    // The second point gives the direction of X and the third that of Y. X therefore runs along
    // the world's Y from 1 to 11, and the line's y of 2 lies upwards from 50, at 52.
    ASSERT_TRUE(kiv_InsertBlock({0, 0, 50}, {0, 1, 50}, {0, 0, 51}, "knob.dwg", id)); // X upwards along Y
    // Emptied first, so that nothing of the box measured before can remain in it.
    extents = {};
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(extents));
    EXPECT_TRUE(extents.maxPoint.isEqualTo({0, 11, 52}, {1e-6, 1e-6}));
    EXPECT_FALSE(kiv_InsertBlock({0, 0, 0}, {1, 0, 0}, {0, 1, 0}, "missing.dwg", id));
    // Holds after the insertion that worked and after the one that failed: both must leave the
    // user's own system as it was.
    EXPECT_TRUE(ucsMatrix().origin().isEqualTo(before.origin()) &&
                ucsMatrix().axis(0).isCodirectionalTo(before.axis(0)));

    ASSERT_TRUE(InsertBlockExploded("knob.dwg", {0, 0, 0}, id));
    // The id has to lead to the line itself; a block reference would not open as an AcDbLine.
    EXPECT_TRUE(AcDbObjectPointer<AcDbLine>(id));
}

TEST_F(DrawingTools, CurvesComeFromTheScreenOrTheLibrary) {
    QDir(folder.path()).mkpath("LIB/家具設計圖庫/外形庫");
    // Saved from a database of its own, so the rectangle can reach the working drawing through the
    // library only.
    AcDbDatabase library;
    library.append(kiv_MakeRect(300, 200));
    ASSERT_TRUE(library.save(path("LIB/家具設計圖庫/外形庫/rect.dwg")));
    kiv_MakeLine({}, {10, 0, 0}, "0", 1);

    bool picked = false;
    AcDbObjectId curve;
    // Shared by both runs, with picked and curve caught by reference: the second run starts with
    // true left from the first.
    const auto pick = [&] {
        picked = kiv_SelectFromScreenOrLib("\n從外形庫中選擇<D>/<從屏幕選擇>:", "家具設計圖庫", "外形庫",
                                           true, curve);
    };
    withAnswers("$1\nD\n[LibraryDialog] 1001=rect.dwg OK\n", pick); // a line is refused first
    ASSERT_TRUE(picked);
    // Four corners, so it is the rectangle from the file and not the line on the screen.
    EXPECT_EQ(AcDbObjectPointer<AcDbPolyline>(curve)->vertices.size(), 4);
    // The line is refused again, and with no further answer the selection ends without a curve.
    withAnswers("$1\n", pick);
    EXPECT_FALSE(picked);
}

TEST_F(DrawingTools, WhatLiesUnderThePointerIsPickedWhereItIs) {
    // A global setting that a new drawing does not reset, hence the line at the end that switches
    // it off.
    systemParameters().Dynamic_Select = true;
    const AcDbObjectId line = kiv_MakeLine({}, {100, 0, 0}, "0", 7);
    // The line lies on y = 0 and the pointer at 0.5 beside it, near enough to hit. The expected
    // point is (50, 0), on the line itself, even when the click comes at (50, 70) while the line
    // is still lit up.
    const struct {
        const char* answers;
        bool picked;
    } cases[] = {{"50,70\n50,0.5\n", true},  // the first click hits nothing
                 {"~50,0.5\n50,70\n", true}, // the line stays lit up in empty space
                 {"~50,0.5\n<esc>\n", false}};
    for (const auto& c : cases) {
        // Starts as the opposite of what is expected, so a pick that never ran cannot pass.
        bool picked = !c.picked;
        AcDbObjectId entity;
        AcGePoint3d point;
        withAnswers(c.answers, [&] { picked = kiv_SelectObject("\n選擇物體:", entity, point); });
        EXPECT_EQ(picked, c.picked) << c.answers;
        // After escape the id stays null, although the line was lit up at that moment.
        EXPECT_EQ(entity, picked ? line : AcDbObjectId()) << c.answers;
        EXPECT_TRUE(!picked || point.isEqualTo({50, 0, 0})) << c.answers;
    }
    systemParameters().Dynamic_Select = false;
}

TEST_F(DrawingTools, DraggedBoxes) {
    // With a range the box moves along its own axis only and stops at the ends: y 40 becomes 0,
    // -900 becomes -600, and x is dropped. Without a range the clicked point comes back as it is,
    // (25, 3). A typed 25 is a size when the box resizes, whatever side the pointer is on;
    // otherwise the number takes the pointer's side, so 300 with the pointer at y -40 gives -300.
    const struct {
        const char* answers;
        BoxDrag::Way way;
        std::optional<std::pair<double, double>> range;
        AcGePoint3d point;
        bool resizes = true;
    } cases[] = {{"~10,40\n7,40\n", BoxDrag::AlongY, {{-600, 0}}, {0, 0, 0}},
                 {"5,-900\n", BoxDrag::AlongY, {{-600, 0}}, {0, -600, 0}},
                 {"5,-300\n", BoxDrag::AlongY, {{-600, 0}}, {0, -300, 0}},
                 {"25,3\n", BoxDrag::AlongX, {}, {25, 3, 0}},
                 // a typed number: the size, or the way towards the pointer
                 {"~-10,3\n25\n", BoxDrag::AlongX, {}, {25, 0, 0}},
                 {"~10,-40\n300\n", BoxDrag::AlongY, {{-600, 600}}, {0, -300, 0}, false}};
    for (const auto& c : cases) {
        bool picked = false;
        AcGePoint3d point;
        withAnswers(c.answers, [&] {
            picked = kiv_Grdraw(point, {.way = c.way,
                                        .sizeX = 50,
                                        .sizeY = 100,
                                        .sizeZ = 18,
                                        .resizes = c.resizes,
                                        .range = c.range});
        });
        EXPECT_TRUE(picked);
        EXPECT_TRUE(point.isEqualTo(c.point)) << c.answers;
    }
    // Set to true beforehand, so it is the escape that has to turn it to false, even though the
    // pointer had already moved the box.
    bool picked = true;
    AcGePoint3d point;
    withAnswers("~3,3\n<esc>\n", [&] { picked = kiv_Grdraw(point, {.sizeX = 1, .sizeY = 1, .sizeZ = 1}); });
    EXPECT_FALSE(picked);
}
