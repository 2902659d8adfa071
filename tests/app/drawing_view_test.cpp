/*
 * Builds a small scene with known places and colours, changes it, and checks the view by the
 * pixels it paints, the entities it finds and the points it snaps to. The fixture's first view
 * hears of changes through the drawing's callback, while the second reads the whole drawing anew
 * for comparison. Changes mostly go through undo steps, so a test can take them back and expect
 * the earlier picture again. The drawing, "osmode" and the part hooks are shared by the whole
 * program, so the fixture replaces the first and the tests that set the others put them back at
 * their end.
 */
#include "app/drawing_view.h"
#include "app/looks.h"
#include "app/object_snap.h"
#include "platform/drawing/part_hooks.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/editor/input.h"
#include "platform/editor/variables.h"
#include "platform/solids/solids.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <QApplication>

namespace {

using testing::UnorderedElementsAreArray;

// The last two aren't colours of their own: 0 takes the colour of the block reference around the
// entity, 256 that of the layer.
constexpr int kRed = 1, kGreen = 3, kBlue = 5, kByBlock = 0, kByLayer = 256;

// Used mostly as a temporary, so the pointer is gone at the end of the statement, before a view
// looks at the entity.
template <class T> AcDbObjectPointer<T> edit(AcDbObjectId id) {
    return AcDbObjectPointer<T>(id, AcDb::kForWrite);
}

// The box is made around the origin and then moved, so x and y are its middle: it reaches 50 to
// each side and its upper face lies at z = 50.
std::unique_ptr<AcDb3dSolid> cubeAt(double x, double y, int colour, const QString& layer = "0") {
    auto cube = std::make_unique<AcDb3dSolid>();
    cube->createBox(100, 100, 100);
    cube->transformBy(AcGeMatrix3d::translation({x, y, 0}));
    cube->setColorIndex(colour);
    cube->setLayer(layer);
    return cube;
}

// Seen from above: a red cabinet at the origin and a green one at 0,1000, both of one block. That holds a
// cube in the cabinet's colour and, at 200,0, a hinge on a blue layer, which is a block of its own.
class View : public TestRoot {
protected:
    View() {
        AcDbDatabase::replaceWorking(nullptr);
        hingeLayer = drawing().addLayer("hinges");
        edit<AcDbLayerTableRecord>(hingeLayer)->color = kBlue;
        hingeBlock = drawing().addBlock("hinge");
        // The cube lies on layer 0 and is coloured by layer, so inside a block it follows the
        // layer of the reference: "hinges", which is blue. Several cases below change the hinge
        // through that layer.
        hingeCube = edit<AcDbBlockTableRecord>(hingeBlock)->append(cubeAt(0, 0, kByLayer));
        const auto block = edit<AcDbBlockTableRecord>(drawing().addBlock("cabinet"));
        block->append(cubeAt(0, 0, kByBlock));
        auto hinge = std::make_unique<AcDbBlockReference>(hingeBlock, AcGePoint3d{200, 0, 0});
        hinge->setLayer("hinges");
        block->append(std::move(hinge));
        red = drawing().append(std::make_unique<AcDbBlockReference>(block->objectId()));
        green = drawing().append(
            std::make_unique<AcDbBlockReference>(block->objectId(), AcGePoint3d{0, 1000, 0}));
        edit<AcDbEntity>(red)->setColorIndex(kRed);
        edit<AcDbEntity>(green)->setColorIndex(kGreen);
        AcDbAttribute label;
        label.textString = "門A";
        label.position = {0, 1100, 0};
        label.height = 60;
        edit<AcDbBlockReference>(green)->attributes = {label};
        for (const AcGePoint3d& corner : {AcGePoint3d{-600, -600, 0}, {1000, 1600, 0}})
            drawing().append(std::make_unique<AcDbPoint>(corner)); // all happens between them

        // The changes made while building are reported before the callback is set, so the views
        // don't hear of them and read the finished scene with showDrawing().
        drawing().reportChanges();
        drawing().onChanged = [this](const AcDbObjectIdArray& changed) { view.updateEntities(changed); };
        // Size and side must be the same for both views, as their pictures are compared pixel by
        // pixel.
        for (DrawingView* each : {&view, &fresh}) {
            each->show();
            each->resize(400, 400);
            QApplication::processEvents();
            each->showDrawing();
            each->look(DrawingView::Top);
        }
    }
    // The callback holds this fixture, and the working drawing lives on after it.
    ~View() override { drawing().onChanged = {}; }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    // Whatever the work changes is one undo step, so a single undo() takes it all back.
    static void step(const std::function<void()>& work) {
        drawing().beginUndoStep();
        work();
        drawing().endUndoStep();
    }

    QPoint at(double x, double y) const { return view.toScreen({x, y, 0}).toPoint(); }
    // A null id when nothing is hit.
    AcDbObjectId pick(double x, double y) {
        const auto hit = view.entityAt(at(x, y));
        return hit ? hit->entity : AcDbObjectId();
    }
    // 0 for the ground.
    int colourAt(double x, double y) {
        // Dark pixels are the ground; the others are sorted by hue, red below 30, green below 150
        // and blue from there on. A bright grey has the hue -1 in Qt and would count as red.
        const QColor seen = view.picture().pixelColor(at(x, y));
        return seen.value() < 120 ? 0 : seen.hue() < 30 ? kRed : seen.hue() < 150 ? kGreen : kBlue;
    }
    // This view isn't told of changes, so it has to read the drawing again. A difference from the
    // first view then means that an update there has missed something.
    QImage freshPicture() {
        fresh.showDrawing();
        return fresh.picture();
    }

    DrawingView view{nullptr}, fresh{nullptr};
    AcDbObjectId hingeLayer, hingeBlock, hingeCube, red, green;
};

TEST_F(View, FollowsEveryChangeAndItsUndo) {
    const auto transform = [&](AcGeMatrix3d matrix) {
        // The matrix is copied, since the parameter is gone by the time the step runs.
        return [=, this] { edit<AcDbEntity>(green)->transformBy(matrix); };
    };
    const AcGePoint3d middle{0, 1000, 0};
    const struct {
        const char* what;
        std::function<void()> change;
        double x, y; // where the green cabinet then has this colour
        // The hinge starts at 200,1000. Moving by 500 takes it to 700,1000, a quarter turn
        // clockwise to 0,800, and mirroring to -200,1000. Stretching by 3 makes the cube reach
        // from -150 to 150, so 120 lies on it. The cube added to the hinge's block sits 200 from
        // the hinge, hence at 400,1000.
        int colour;
    } cases[] = {
        {"moved", transform(AcGeMatrix3d::translation({500, 0, 0})), 700, 1000, kBlue},
        {"turned", transform(AcGeMatrix3d::rotation(-M_PI / 2, {0, 0, 1}, middle)), 0, 800, kBlue},
        {"mirrored", transform(AcGeMatrix3d::mirroring(middle, {1, 0, 0})), -200, 1000, kBlue},
        {"stretched", transform(AcGeMatrix3d::scaling({3, 1, 1}, middle)), 120, 1000, kGreen},
        {"coloured", [&] { edit<AcDbEntity>(green)->setColorIndex(kRed); }, 0, 1000, kRed},
        {"hidden", [&] { edit<AcDbEntity>(green)->setVisibility(AcDb::kInvisible); }, 0, 1000, 0},
        {"erased", [&] { drawing().erase(green); }, 0, 1000, 0},
        {"another block", [&] { edit<AcDbBlockReference>(green)->block = hingeBlock; }, 200, 1000, 0},
        {"another label", [&] { edit<AcDbBlockReference>(green)->attributes[0].textString = "B"; }, 0, 1000,
         kGreen},
        {"layer coloured", [&] { edit<AcDbLayerTableRecord>(hingeLayer)->color = kRed; }, 200, 1000, kRed},
        {"layer frozen", [&] { edit<AcDbLayerTableRecord>(hingeLayer)->frozen = true; }, 200, 1000, 0},
        {"inner cube coloured", [&] { edit<AcDbEntity>(hingeCube)->setColorIndex(kGreen); }, 200, 1000,
         kGreen},
        {"inner cube erased", [&] { drawing().erase(hingeCube); }, 200, 1000, 0},
        {"inner cube added", [&] { edit<AcDbBlockTableRecord>(hingeBlock)->append(cubeAt(200, 0, kRed)); },
         400, 1000, kRed},
        {"a part's own",
         [&] { edit<AcDbBlockTableRecord>(edit<AcDbBlockReference>(green)->block)->isBuilt = true; }, 200,
         1000, 0}, // which keeps its hinge for itself
    };
    // Set for all cases, yet the hinge stays visible until the last one marks the block as built.
    // The name differs from the layer's in its capital letter, which mustn't matter.
    partHooks() = {.unseenLayer = "Hinges"};
    const QImage before = view.picture();
    for (const auto& [what, change, x, y, colour] : cases) {
        SCOPED_TRACE(what);
        step(change);
        EXPECT_EQ(colourAt(x, y), colour);
        // Where the ground is expected, nothing may be picked either.
        EXPECT_EQ(pick(x, y), colour ? green : AcDbObjectId());
        // The middle of the red cabinet must keep its colour, even when the shared hinge block
        // changes.
        EXPECT_EQ(colourAt(0, 0), kRed);
        EXPECT_TRUE(view.picture() != before);
        EXPECT_TRUE(view.picture() == freshPicture());
        // Each case starts from the same scene, so the undo must restore the picture exactly.
        drawing().undo();
        EXPECT_TRUE(view.picture() == before);
    }
    partHooks() = {};
}

TEST_F(View, TheLightGoesWithItsEntity) {
    const QImage before = view.picture();
    step([&] { AcDbObjectPointer<AcDbEntity>(green)->highlight(); });
    const QImage lit = view.picture();
    EXPECT_TRUE(lit != before);
    step([&] { edit<AcDbEntity>(green)->transformBy(AcGeMatrix3d::translation({500, 0, 0})); });
    // The second view shows the light as well after reading the drawing, so highlight() belongs to
    // the entity and not to one view.
    EXPECT_TRUE(view.picture() == freshPicture());
    drawing().undo();
    step([&] { AcDbObjectPointer<AcDbEntity>(green)->unhighlight(); });
    EXPECT_TRUE(view.picture() == before);

    // This light belongs to the view alone and looks different from highlight(). The point is on
    // the green hinge. Once the cabinet is erased, the picture must equal that of the second view,
    // which was never lit this way.
    view.lightUp(at(200, 1000));
    EXPECT_TRUE(view.picture() != before && view.picture() != lit);
    step([&] { drawing().erase(green); });
    EXPECT_TRUE(view.picture() == freshPicture());
}

TEST_F(View, EntitiesOfOneBatchArePickedSingly) {
    AcDbObjectId line;
    step([&] {
        // At z = 50 the line lies exactly in the upper face of the red cube, so depth alone
        // doesn't decide between them.
        line = drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{-40, 0, 50}, AcGePoint3d{40, 0, 50}));
    });
    EXPECT_EQ(pick(0, 0), line); // it lies on the cabinet
    EXPECT_EQ(pick(200, 0), red);
    EXPECT_EQ(pick(100, 0), AcDbObjectId()); // between its cubes

    const struct {
        QRect window;
        bool touching;
        // The red cabinet reaches from -50 to 250. The first window holds all of it; the second
        // ends at 200, inside the hinge, and so holds just the line. The two strips need only
        // touch: 180 to 220 crosses both hinges, while 80 to 120 runs between the cubes, where the
        // cabinets have nothing although their outlines span it. The larger y comes first because
        // the screen counts downwards.
        AcDbObjectIdArray found;
    } cases[] = {
        {{at(-100, 100), at(300, -100)}, false, {red, line}},
        {{at(-100, 100), at(200, -100)}, false, {line}},
        {{at(180, 1020), at(220, -20)}, true, {red, green}},
        {{at(80, 1020), at(120, -20)}, true, {}},
    };
    for (const auto& [window, touching, found] : cases)
        EXPECT_THAT(view.entitiesIn(window, touching), UnorderedElementsAreArray(found));

    // Without surfaces the middle of the hinge is empty, but its edge at 250 can still be hit.
    view.showSurfaces(false);
    EXPECT_EQ(pick(200, 0), AcDbObjectId());
    EXPECT_EQ(pick(250, 0), red);
}

TEST_F(View, WhatIsNotYetPaintedCanBePicked) {
    DrawingView unpainted{nullptr};
    unpainted.show();
    unpainted.resize(400, 400);
    unpainted.showDrawing();
    unpainted.look(DrawingView::Top);
    // No picture has been asked for and no events have been processed, so picking can't rely on
    // anything left by painting.
    const QPoint at = unpainted.toScreen({0, 0, 0}).toPoint();
    const auto hit = unpainted.entityAt(at);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->entity, red);
    EXPECT_THAT(unpainted.entitiesIn(QRect(at, QSize(1, 1)), true), UnorderedElementsAreArray({red}));
}

TEST_F(View, WhatLiesJustBelowASurfaceIsNotPickedThroughIt) {
    auto connector = std::make_unique<AcDb3dSolid>();
    connector->createBox(30, 30, 30);
    connector->transformBy(
        AcGeMatrix3d::translation({25, 25, 33})); // its upper face is 2 below the cabinet's
    // The connector reaches from 10 to 40 in x and y, so at 25,25 both parts lie under the
    // pointer. Their upper faces are at 48 and 50, and the higher one has to win.
    step([&] { drawing().append(std::move(connector)); });
    EXPECT_EQ(pick(25, 25), red);
}

TEST_F(View, AnyPlaceOfAnEdgeThatIsSeenLeadsToItsMiddleWhenNothingElseWillDo) {
    step([&] {
        // The top spans 400 to 800 in x, 200 to 800 in y and 30 to 50 in z. The middle of its
        // right edge is therefore 800,500, and the line lies below it, 20 inside that edge.
        const auto desk = edit<AcDbBlockTableRecord>(drawing().addBlock("desk"));
        auto top = std::make_unique<AcDb3dSolid>();
        top->createBox(400, 600, 20);
        top->transformBy(AcGeMatrix3d::translation({600, 500, 40}));
        desk->append(std::move(top));
        desk->append(std::make_unique<AcDbLine>(AcGePoint3d{780, 600, -50}, AcGePoint3d{780, 790, -50}));
        drawing().append(std::make_unique<AcDbBlockReference>(desk->objectId()));
    });
    SnapPoint found;
    acedSetVar("osmode", SnapPoint::Middle);
    EXPECT_TRUE(snapAt(view, at(780, 680), found)); // right over the line that the top hides
    // Only x and y are compared, as the upper and the lower edge have their middles one above the
    // other.
    EXPECT_EQ((AcGePoint2d{found.point.x, found.point.y}), (AcGePoint2d{800, 500}));
    acedSetVar("osmode", SnapPoint::Middle | SnapPoint::End);
    // With ends allowed too, a place far along the edge gives nothing: it is 120 from the end and
    // 180 from the middle.
    EXPECT_FALSE(snapAt(view, at(800, 680), found));
    EXPECT_FALSE(snapAt(view, at(778, 602), found));
    // The hidden end, refused a line earlier, is found once the caller accepts only points at its
    // height.
    EXPECT_TRUE(snapAt(view, at(778, 602), found, [](const AcGePoint3d& place) { return place.z == -50; }));
    EXPECT_EQ(found.point, (AcGePoint3d{780, 600, -50}));
    acedSetVar("osmode", 0);
}

TEST_F(View, AcrossTheThicknessOfABoardAnEndIsMeant) {
    step([&] {
        drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{500, 0, 0}, AcGePoint3d{540, 0, 0}));
    });
    SnapPoint found;
    acedSetVar("osmode", SnapPoint::Middle | SnapPoint::End);
    // The pointer is exactly on the middle, but 40 units are just a few pixels here, so both ends
    // are within reach and one of them is preferred.
    EXPECT_TRUE(snapAt(view, at(520, 0), found) && found.kind == SnapPoint::End);
    acedSetVar("osmode", 0);
}

// A carcass with its back in grooves, whose hidden corners lie a few pixels beside those that are seen.
TEST_F(View, CornersThatAreSeenAreCaughtAndNoOthers) {
    const AcGePoint3d low{5000, 0, 0}, high{6600, 580, 2100};
    // Takes two opposite corners. createBox() wants the size and centres the box on the origin, so
    // it is then moved to the point halfway between them.
    const auto append = [](const AcGePoint3d& from, const AcGePoint3d& to) {
        auto board = std::make_unique<AcDb3dSolid>();
        board->createBox(to.x - from.x, to.y - from.y, to.z - from.z);
        board->transformBy(AcGeMatrix3d::translation(from + (to - from) / 2 - AcGePoint3d()));
        drawing().append(std::move(board));
    };
    step([&] {
        append(low, {5018, 580, 2100});
        append({6582, 0, 0}, high);
        append({5018, 0, 2082}, {6582, 580, 2100});
        append({5018, 20, 1000}, {6582, 560, 1018}); // a shelf that stands back
        // The back reaches 3 into each side, from 5015 to 6585, which puts its corners right
        // beside those of the boards around it.
        append({5015, 575, 75}, {6585, 580, 2085});
    });
    acedSetVar("osmode", SnapPoint::End);
    const struct {
        DrawingView::Side side;
        // Seen from the corner, just one of the eight is hidden, the one farthest from the eye. In
        // the flat views the four of the nearer face are seen and hide the four behind them.
        std::function<bool(const AcGePoint3d&)> isSeen; // of the outermost corners
    } cases[] = {
        {DrawingView::Corner, [&](const AcGePoint3d& p) { return p != AcGePoint3d(low.x, high.y, low.z); }},
        {DrawingView::Top, [&](const AcGePoint3d& p) { return p.z == high.z; }},
        {DrawingView::Front, [&](const AcGePoint3d& p) { return p.y == low.y; }},
        {DrawingView::Back, [&](const AcGePoint3d& p) { return p.y == high.y; }},
        {DrawingView::Right, [&](const AcGePoint3d& p) { return p.x == high.x; }},
    };
    for (const auto& [side, isSeen] : cases) {
        for (double factor : {1.0, 0.5, 6.0}) {
            view.look(side);
            // The window sets the view anew before each factor, so the scales don't build on one
            // another.
            view.change({.kind = ViewChange::Window, .first = low, .last = high});
            view.change({.kind = ViewChange::Scale, .factor = factor});
            // The three bits of i choose low or high for x, y and z: 5 is high, low, high, the
            // point 6600,0,2100.
            for (int i = 0; i < 8; ++i) {
                const AcGePoint3d corner{(i & 1 ? high : low).x, (i & 2 ? high : low).y,
                                         (i & 4 ? high : low).z};
                SnapPoint found;
                // Being offered another point doesn't count. In a flat view a hidden corner shares
                // its pixel with the nearer one, which is then found in its place.
                const bool isCaught =
                    snapAt(view, view.toScreen(corner).toPoint(), found) && found.point == corner;
                EXPECT_EQ(isCaught, isSeen(corner)) << i << " from " << side << " at " << factor;
            }
        }
    }
    view.look(DrawingView::Front);
    SnapPoint found; // where the side before it ends
    // The shelf begins at the inner face of the side, x = 5018, and stands 20 behind its front. On
    // the screen its corner falls on the edge of the side and still has to be caught.
    EXPECT_TRUE(snapAt(view, view.toScreen({5018, 20, 1018}).toPoint(), found));
    EXPECT_EQ(found.point, (AcGePoint3d{5018, 20, 1018}));
    acedSetVar("osmode", 0);
}

TEST_F(View, TwoCornersAreShownHoweverFarAwayAStrayPartLies) {
    step([&] { drawing().append(std::make_unique<AcDbPoint>(AcGePoint3d{1e7, 0, 0})); });
    view.look(DrawingView::Top);
    // The corners come in mixed order, with the larger x first. The window is 600 by 400 in a
    // square view, so the width decides: 0 and 600 fall on the left and right borders and y = 200
    // on half the height.
    view.change({.kind = ViewChange::Window, .first = {600, 0, 0}, .last = {0, 400, 0}});
    EXPECT_NEAR(view.toScreen({0, 200, 0}).x(), 0, 1);
    EXPECT_NEAR(view.toScreen({600, 200, 0}).x(), view.width(), 1);
    EXPECT_NEAR(view.toScreen({300, 200, 0}).y(), view.height() / 2.0, 1);
}

// Where surveyors' plans lie, alone there and with another part at the origin.
TEST_F(View, ItLooksTheSameFarFromTheOrigin) {
    // At 2770000000 neighbouring single precision numbers are 256 apart, more than a cube is wide.
    // Equal pictures are possible only if the coordinates are taken relative to a place nearby
    // before they lose digits.
    const AcGeVector3d away{302000000, 2770000000, 0};
    // All entities move in one step, so one undo brings them back.
    const auto moveAll = [](const AcGeVector3d& way) {
        step([&] {
            for (AcDbObjectId id : drawing().entities())
                edit<AcDbEntity>(id)->transformBy(AcGeMatrix3d::translation(way));
        });
    };
    // Paints the green cabinet with a selection, vectors, marks and something dragged, all shifted
    // by the same distance, so that each of these ways of drawing is tried far out. It clears them
    // again before it returns, since the next call starts from a plain view.
    const auto shows = [&](DrawingView::Side side, const AcGeVector3d& place) {
        const AcGePoint3d a{0, 1000, 0}, b{-300, 300, 50}, c{600, 300, 50};
        view.look(side);
        view.change({.kind = ViewChange::Window,
                     .first = AcGePoint3d{-300, 500, 0} + place,
                     .last = AcGePoint3d{500, 1300, 0} + place});
        view.showSelected({green});
        view.showVectors({{b + place, c + place, kRed}});
        view.showMarks({{a + place, b + place, 0xffffff}});
        view.drag({a + place, c + place});
        view.dragTo(AcGeMatrix3d::rotation(0.5, AcGeVector3d::kZAxis, a + place));
        const QImage picture = view.picture();
        acedSetVar("osmode", SnapPoint::End);
        const AcGePoint3d corner = AcGePoint3d{50, 950, 50} + place;
        SnapPoint found;
        EXPECT_TRUE(snapAt(view, view.toScreen(corner).toPoint(), found));
        // Doubles are about 5e-7 apart at this distance, so the corner can't be expected to the
        // last digit.
        EXPECT_LT(found.point.distanceTo(corner), 1e-5);
        acedSetVar("osmode", 0);
        const auto hit = view.entityAt(view.toScreen(a + place).toPoint());
        EXPECT_TRUE(hit && hit->entity == green);
        view.showVectors({});
        view.showMarks({});
        view.drag({});
        view.showSelected({});
        return picture;
    };
    for (DrawingView::Side side : {DrawingView::Corner, DrawingView::Top}) {
        const QImage near = shows(side, {});
        moveAll(away);
        EXPECT_TRUE(shows(side, away) == near) << side;
        AcDbObjectId other;
        // With this cube at the origin the drawing spans the whole distance, so its middle is no
        // longer near what is looked at.
        step([&] { other = drawing().append(cubeAt(0, 0, kRed)); });
        EXPECT_TRUE(shows(side, away) == near) << side;
        // The first undo removes the cube, the second takes back the move.
        drawing().undo();
        drawing().undo();
        EXPECT_TRUE(shows(side, {}) == near) << side;
    }
}

TEST_F(View, ATextIsSeenAndLitAmongLinesToo) {
    view.showSurfaces(false);
    const QImage without = view.picture();
    auto text = std::make_unique<AcDbText>();
    text->textString = "門";
    text->position = {0, 400, 0};
    text->height = 200;
    AcDbObjectId id;
    step([&] { id = drawing().append(std::move(text)); });
    const QImage with = view.picture();
    EXPECT_TRUE(with != without);
    // The window crosses the letter, which stands between 400 and 600, and needs only touch it.
    EXPECT_EQ(view.entitiesIn({at(-50, 500), at(100, 450)}, true), AcDbObjectIdArray{id});
    step([&] { AcDbObjectPointer<AcDbEntity>(id)->highlight(); });
    EXPECT_TRUE(view.picture() != with);
}

// A drawing may hold millions of letters, so only those that can be read have their strokes.
TEST_F(View, ALetterIsADashFromAfar) {
    const QImage without = view.picture();
    auto text = std::make_unique<AcDbText>();
    text->textString = "二"; // nothing is in its middle
    text->position = {0, 400, 0};
    text->height = 20;
    step([&] { drawing().append(std::move(text)); });
    const QImage fromAfar = view.picture();
    EXPECT_TRUE(fromAfar != without);
    // From afar the letter is less than four pixels high. This window is 65 wide on 400 pixels,
    // which makes it about 120 high, so its strokes appear.
    view.change({.kind = ViewChange::Window, .first = {-20, 380, 0}, .last = {45, 445, 0}});
    const QImage near = view.picture();
    // The gap between the two strokes shows the ground; a dash or a filled box would cover it.
    EXPECT_EQ(colourAt(12, 410), 0);
    view.change({.kind = ViewChange::Previous});
    EXPECT_TRUE(view.picture() == fromAfar);
    // Near again, so that the undo has to remove the strokes and not just the dash.
    view.change({.kind = ViewChange::Window, .first = {-20, 380, 0}, .last = {45, 445, 0}});
    drawing().undo();
    EXPECT_TRUE(view.picture() != near);
}

TEST_F(View, ADimensionFollowsItsStyle) {
    const AcDbObjectId style = drawing().currentDimensionStyle();
    auto dimension = std::make_unique<AcDbAlignedDimension>();
    dimension->xLine1Point = {0, 300, 0};
    dimension->xLine2Point = {600, 300, 0};
    dimension->dimLinePoint = {0, 500, 0};
    dimension->dimensionStyle = style;
    step([&] { drawing().append(std::move(dimension)); });
    const QImage before = view.picture();
    // The dimension only refers to its style and isn't changed itself, so the view must find out
    // who uses the style.
    step([&] { edit<AcDbDimStyleTableRecord>(style)->variables["DIMTXT"] = 100; });
    EXPECT_TRUE(view.picture() != before);
    EXPECT_TRUE(view.picture() == freshPicture());
    drawing().undo();
    EXPECT_TRUE(view.picture() == before);
}

TEST_F(View, ARoundBarIsPickedBetweenItsEndsAmongLinesToo) {
    auto bar = std::make_unique<AcDbCircle>();
    bar->center = {0, 500, 0};
    bar->normal = AcGeVector3d::kXAxis;
    bar->radius = 4;
    // With its normal along x, the circle becomes a bar from 0 to 600 at y = 500. It is 8 thick,
    // less than two pixels from afar, and 300 is far from both ends.
    bar->thickness = 600;
    AcDbObjectId id;
    step([&] { id = drawing().append(std::move(bar)); });
    EXPECT_EQ(pick(300, 500), id);
    view.showSurfaces(false);
    EXPECT_EQ(pick(300, 500), id);
}

// As other programs model a cushion.
TEST_F(View, ANetIsSeenAndPickedAsASurface) {
    AcDbObjectId id;
    step([&] {
        auto net = std::make_unique<AcDbPolygonMesh>();
        net->setColorIndex(kRed);
        // Two rows of three points make two fields that meet in a ridge at x = 500. The places 400
        // and 600 lie on one field each, and 750 is 50 beyond the border.
        net->frame = {
            2,
            3,
            {{300, 300, 0}, {500, 300, 50}, {700, 300, 0}, {300, 700, 0}, {500, 700, 50}, {700, 700, 0}}};
        id = drawing().append(std::move(net));
    });
    for (double x : {400, 600}) {
        EXPECT_EQ(colourAt(x, 550), kRed);
        EXPECT_EQ(pick(x, 550), id);
    }
    EXPECT_EQ(pick(750, 550), AcDbObjectId());
}

TEST_F(View, ABlockIsPaintedOnceWhereverItGoes) {
    Looks looks;
    // forget() makes the look be built anew, so equal pointers mean that the pictures were taken
    // over and not painted again. The returned vector keeps them alive, so a new picture can't get
    // the address of an old one by chance.
    const auto pictures = [&](AcDbObjectId entity) {
        std::vector<std::shared_ptr<const Picture>> all;
        looks.forget({entity});
        const Look look = looks.of({entity}).front();
        for (const Look::Part& part : look.parts)
            all.push_back(part.picture);
        return all;
    };
    const auto before = pictures(green);
    edit<AcDbEntity>(green)->transformBy(AcGeMatrix3d::mirroring({}, {1, 1, 0}));
    EXPECT_EQ(pictures(green), before);
    // The hinge has its colour from its layer, so both cabinets can share it although their own
    // colours differ.
    EXPECT_EQ(pictures(red).front(), before.front()); // the hinge
}

TEST_F(View, ShowingAllShowsWhatACommandHasDrawn) {
    const TemporaryVector wall{{0, 5000, 0}, {3000, 5000, 0}, kGreen};
    TemporaryVector dragged{{-90000, 0, 0}, {-90000, 100, 0}, kGreen};
    // What follows the pointer mustn't count when everything is shown; at -90000 it would shrink
    // the rest to a dot.
    dragged.followsPointer = true;
    const auto isSeen = [&](const AcGePoint3d& point) {
        return QRectF(view.rect()).contains(view.toScreen(point));
    };
    view.change({.kind = ViewChange::Scale, .factor = 8}); // the user has come near
    view.showVectors({wall, dragged});
    // The user has chosen this view, so new vectors don't move it; look() then takes them in.
    EXPECT_FALSE(isSeen(wall.to));
    for (DrawingView::Side side : {DrawingView::Corner, DrawingView::Front, DrawingView::Top}) {
        view.look(side);
        EXPECT_TRUE(isSeen(wall.from) && isSeen(wall.to) && isSeen({-600, -600, 0}));
        EXPECT_FALSE(isSeen(dragged.from));
    }
    view.showVectors({wall, {{0, 9000, 0}, {0, 9100, 0}, kGreen}}); // the view still holds everything
    EXPECT_TRUE(isSeen({0, 9100, 0}));
}

TEST_F(View, GoesBackWhenTheMarksForWhichItMadeRoomAreGone) {
    const std::vector<TemporaryVector> arrow = {{{0, 0, 0}, {9000, 0, 0}, kGreen}};
    const AcGePoint3d corner{1000, 1600, 0};
    const QPointF before = view.toScreen(corner);
    view.showVectors(arrow);
    // The view showed everything, so it widened for the arrow, and the corner moved on the screen.
    EXPECT_GT((view.toScreen(corner) - before).manhattanLength(), 20);
    view.showVectors({});
    EXPECT_EQ(view.toScreen(corner), before);

    // Unless the command has made something out there, or the user has chosen another view meanwhile.
    view.showVectors(arrow);
    view.updateEntities({drawing().append(cubeAt(5000, 0, kRed))});
    view.showVectors({});
    // The new cube reaches to 5050, far outside the earlier view, so going back to that would lose
    // it.
    EXPECT_TRUE(QRectF(view.rect()).contains(view.toScreen({5100, 100, 100})));
    view.showVectors(arrow);
    view.change({.kind = ViewChange::Scale, .factor = 3});
    const QPointF chosen = view.toScreen(corner);
    // After a change of scale by the user, removing the arrow must leave the view alone.
    view.showVectors({});
    EXPECT_EQ(view.toScreen(corner), chosen);
}

TEST_F(View, AnotherDrawingIsSeenFromTheCorner) {
    view.showVectors({{{0, 0, 0}, {9000, 0, 0}, kGreen}}); // of a command in the drawing before
    view.change({.kind = ViewChange::Scale, .factor = 5});
    view.showAnotherDrawing();
    // The second view shows the same scene plainly from the corner. Had the vectors or the scale
    // of the first one survived, the points would lie elsewhere.
    fresh.look(DrawingView::Corner);
    for (const AcGePoint3d& point : {AcGePoint3d{-600, -600, 0}, {1000, 1600, 0}, {0, 0, 50}})
        EXPECT_LT((view.toScreen(point) - fresh.toScreen(point)).manhattanLength(), 1);
}

// How large a figure is that a command draws beside a board, in pixels.
TEST_F(View, AMarkStaysSmallAndByItsPlaceWhereverTheUserLooks) {
    const AcGePoint3d place{400, 700, 0};
    view.showVectors({{{500, 700, 0}, {3500, 700, 0}, kGreen, {place, 3000}}});
    // Measures the bright green pixels in the row of y = 700, which the green cabinet doesn't
    // touch, and checks that they begin at the given place. If there are none the result is
    // negative, so the lower limit below fails.
    const auto length = [&, y = 700.0] {
        const QImage picture = view.picture();
        int first = picture.width(), last = 0;
        const int row = view.toScreen({0, y, 0}).toPoint().y();
        for (int x = 0; x < picture.width(); ++x) {
            const QColor seen = picture.pixelColor(x, row);
            if (seen.green() > 200 && seen.red() < 100)
                first = std::min(first, x), last = std::max(last, x);
        }
        EXPECT_LT(std::abs(first - view.toScreen(place).x()), 5);
        return last - first;
    };
    for (double factor : {1.0, 3.0, 0.2}) {
        // The vector is 3000 long in the drawing, but at each scale it must take between a
        // twentieth and a tenth of the view's height, 20 to 40 pixels of 400.
        view.change({.kind = ViewChange::Scale, .factor = factor});
        EXPECT_GT(length(), view.height() / 20);
        EXPECT_LE(length(), view.height() / 10);
    }
}

TEST_F(View, WhatIsDraggedStandsInItsPlaceUntilThePointerTellsAnother) {
    const std::vector<AcGePoint3d> line = {{300, 300, 0}, {800, 300, 0}};
    fresh.drag(line);
    const QImage inPlace = fresh.picture();
    view.drag(line);
    view.dragTo(AcGeMatrix3d::translation({0, 500, 0}));
    EXPECT_FALSE(view.picture() == inPlace);
    view.drag(line); // by the next command
    // A new drag starts without the earlier shift. The scale of 0 would shrink the line to a
    // point; it must be passed over, leaving the line where it was given.
    view.dragTo(AcGeMatrix3d::scaling(0));
    EXPECT_TRUE(view.picture() == inPlace);
}

TEST_F(View, AMarkOnASurfaceOfItsOwnColourHasADarkRim) {
    view.showVectors({{{-40, 1000, 0}, {90, 1000, 0}, kGreen}});
    // 200 units on 400 pixels make two pixels to a unit, so the cube fills the surroundings of the
    // line and the darkness found can't be the ground.
    view.change({.kind = ViewChange::Window, .first = {-100, 900, 0}, .last = {100, 1100, 0}});
    const QImage picture = view.picture();
    const QPoint middle = at(25, 1000);
    // Goes four pixels up and down across the line; on a plain green surface with a green line
    // nothing there would be dark.
    int darkest = 255;
    for (int y = -4; y <= 4; ++y)
        darkest = std::min(darkest, picture.pixelColor(middle + QPoint(0, y)).green());
    EXPECT_LT(darkest, 60);
}

TEST_F(View, GlassShowsWhatIsBehindItInWhateverOrderItWasDrawn) {
    // A pane reaches from -200 to 200 in x and from -50 to 50 in y, so it covers the cabinet at 0
    // as well as the ground at 100. Its layer makes it glass: both names used here end in 玻璃.
    const auto pane = [&](double z, int colour, const QString& layer) {
        auto solid = std::make_unique<AcDb3dSolid>();
        solid->createBox(400, 100, 5);
        solid->transformBy(AcGeMatrix3d::translation({0, 0, z}));
        solid->setColorIndex(colour);
        solid->setLayer(layer);
        return drawing().append(std::move(solid));
    };
    drawing().addLayer("玻璃");
    drawing().addLayer("屏風玻璃");
    const QImage without = view.picture();
    AcDbObjectId upper;
    step([&] { pane(200, kBlue, "玻璃"), upper = pane(300, kGreen, "屏風玻璃"); });
    const QImage with = view.picture();
    for (double x : {0, 100}) // the cabinet and the ground
        EXPECT_NE(with.pixelColor(at(x, 0)), without.pixelColor(at(x, 0)));
    // The red cube must still add its colour through both panes, compared with the bare ground.
    EXPECT_GT(with.pixelColor(at(0, 0)).red(), with.pixelColor(at(100, 0)).red() + 30);
    // Glass can be seen through but not picked through: the upper pane is what the pointer hits.
    EXPECT_EQ(pick(0, 0), upper);
    acedSetVar("osmode", SnapPoint::End);
    SnapPoint corner; // of the cube below
    EXPECT_TRUE(snapAt(view, at(52, 52), corner) && corner.point.isEqualTo({50, 50, 50}));
    acedSetVar("osmode", 0);
    drawing().undo();
    // The same panes at the same heights, drawn in the opposite order. Mixing the colours may
    // round differently, hence the small tolerance.
    step([&] { pane(300, kGreen, "屏風玻璃"), pane(200, kBlue, "玻璃"); });
    const QColor other = view.picture().pixelColor(at(0, 0)), first = with.pixelColor(at(0, 0));
    EXPECT_LE(std::abs(other.red() - first.red()) + std::abs(other.green() - first.green()) +
                  std::abs(other.blue() - first.blue()),
              9);
}

TEST_F(View, CornersBehindAPaneCanBeSnappedToWhereItIsPartOfABoard) {
    step([&] {
        drawing().addLayer("玻璃");
        auto pane = std::make_unique<AcDb3dSolid>();
        pane->createBox(400, 400, 5);
        // The hinge itself stands at 200, so the shift of -200 puts the pane over the middle of
        // the cabinet, where it covers the cube's corner.
        pane->transformBy(AcGeMatrix3d::translation({-200, 0, 200})); // above the red cube
        pane->setLayer("玻璃");
        edit<AcDbBlockTableRecord>(hingeBlock)->append(std::move(pane));
    });
    view.picture(); // shows the change
    acedSetVar("osmode", SnapPoint::End);
    SnapPoint corner;
    EXPECT_TRUE(snapAt(view, at(52, 52), corner) && corner.point.isEqualTo({50, 50, 50}));
    acedSetVar("osmode", 0);
    const auto hit = view.entityAt(at(0, 0));
    // The pane lies above 200 and the cube ends at 50, so the height shows that the glass was hit,
    // and as a part of the red cabinet.
    EXPECT_TRUE(hit && hit->entity == red && hit->point.z > 200);
    const QPoint reach(5, 5);
    EXPECT_EQ(view.entitiesIn(QRect(at(0, 0) - reach, at(0, 0) + reach), true), AcDbObjectIdArray{red});
}

// A hinge lies 6 behind the face of its door, and from afar a pixel is as large as that.
TEST_F(View, FittingsInsideOfABoardDoNotShineThrough) {
    view.look(DrawingView::Corner);
    const QImage before = view.picture();
    step([&] {
        auto cup = std::make_unique<AcDb3dSolid>();
        cup->createBox(35, 35, 35);
        // The cup reaches from 9 to 44 in x and z and from -44 to -9 in y, so it stays 6 behind
        // each of the three faces that are seen from the corner. Not a single pixel may change.
        cup->transformBy(AcGeMatrix3d::translation({26.5, -26.5, 26.5}));
        drawing().append(std::move(cup));
    });
    EXPECT_TRUE(view.picture() == before);
}

} // namespace
