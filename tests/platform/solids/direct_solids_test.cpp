// Solids that are put together from their faces are the same as those that the modeller cuts and sweeps.

#include "platform/geometry/curves.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using Vertices = std::vector<OutlineShape::Vertex>;

constexpr double kPi = std::numbers::pi, kThick = 18;
// A bulge is the tangent of a quarter of the arc's angle: tan(22.5°), about 0.414, for a quarter
// circle, and 1 for a half circle. A positive one turns counterclockwise.
const double kQuarter = std::tan(kPi / 8);

// The seed fixes the numbers drawn, so a failing case can be run again. An extra draw anywhere
// changes all that follow it.
struct Dice {
    std::mt19937 engine;

    int below(int count) { return int(engine() % count); }
    // The lower limit can come up, the upper one cannot; there are a million steps between them.
    double between(double from, double to) { return from + (to - from) * below(1'000'000) / 1e6; }
    // The list must not be empty. It is built before the choice is made, so draws inside its items
    // are used up even when another item is taken.
    template <class Item> Item oneOf(const std::vector<Item>& items) {
        return items[below(int(items.size()))];
    }

    // One body in four stays where it is. The others are turned first and then moved, since the
    // right-hand matrix acts first.
    AcGeMatrix3d place() {
        if (below(4) == 0)
            return {};
        return AcGeMatrix3d::translation({between(-5000, 5000), between(-5000, 5000), between(0, 2000)}) *
               AcGeMatrix3d::rotation(oneOf<double>({kPi / 2, kPi, between(0, 6)}),
                                      oneOf<AcGeVector3d>({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 2, 3}}));
    }
};

Curve loopOf(Vertices vertices) { return {OutlineShape{std::move(vertices), true}}; }
Curve lineOf(Vertices vertices) { return {OutlineShape{std::move(vertices)}}; }
Curve ring(double x, double y, double radius) { return {ArcShape{{x, y, 0}, {0, 0, 1}, radius}}; }
// The corners run counterclockwise when both coordinates grow. Swapping one pair, as in (0, 400,
// 600, 0), gives the same rectangle clockwise.
Curve oblong(double x0, double y0, double x1, double y1) {
    return loopOf({{{x0, y0}}, {{x1, y0}}, {{x1, y1}}, {{x0, y1}}});
}
// The length is that of the straight sides; the round ends add r at each end, the left one before
// x.
Curve slot(double x, double y, double length, double r) {
    return loopOf({{{x, y - r}}, {{x + length, y - r}, 1}, {{x + length, y + r}}, {{x, y + r}, 1}});
}
// Each bulge belongs to the vertex where its corner begins. Straight pieces remain only while 2r
// is less than both l and w.
Curve rounded(double l, double w, double r) {
    return loopOf({{{r, 0}},
                   {{l - r, 0}, kQuarter},
                   {{l, r}},
                   {{l, w - r}, kQuarter},
                   {{l - r, w}},
                   {{r, w}, kQuarter},
                   {{0, w - r}},
                   {{0, r}, kQuarter}});
}

// The outline is drawn in the XY plane and moved afterwards. The region made here still knows its
// outline, which the direct way of building needs.
std::unique_ptr<AcDbRegion> regionOf(Curve outline, const AcGeMatrix3d& place = {}) {
    const auto line = AcDbCurve::create(outline);
    auto region = AcDbRegion::createFromCurves({line.get()});
    region->transformBy(place);
    return region;
}

// A region that has forgotten its outline, as one from a file has, is left to the modeller.
std::unique_ptr<AcDbRegion> forModeller(std::unique_ptr<AcDbRegion> region) {
    region->setShape(region->shape());
    return region;
}

// An outline raised between two heights. The height to may lie below from: 18 to 6 goes 12 down
// from the top of a board.
struct Pillar {
    Curve outline;
    double from, to;
    AcGeMatrix3d place;

    AcDb3dSolid solid(bool byModeller = false) const {
        // Lifting comes before placing, so from and to are measured along the placed axis and not
        // along the world's Z.
        auto region = regionOf(outline, place * AcGeMatrix3d::translation({0, 0, from}));
        AcDb3dSolid made;
        EXPECT_TRUE(made.extrude(byModeller ? *forModeller(std::move(region)) : *region, to - from));
        return made;
    }
};

// The tools are cut in the order given. The flag goes to body and tools alike, so that no part of
// the general solid is built the direct way.
AcDb3dSolid cutFrom(const Pillar& body, const std::vector<Pillar>& tools, bool byModeller = false) {
    AcDb3dSolid solid = body.solid(byModeller);
    for (const Pillar& tool : tools)
        solid.booleanOper(AcDb::kBoolSubtract, tool.solid(byModeller));
    return solid;
}

// Adds up the signed tetrahedra between the first vertex and each triangle, which gives the volume
// if the mesh is closed and its faces point outwards. Measuring from a vertex instead of the
// origin keeps the numbers small for bodies that lie thousands of units away.
double meshVolume(const AcDb3dSolid& solid) {
    const SolidMesh mesh = meshOf(solid, 0.01);
    // Faces count vertices from 1 and may carry a sign, which has no meaning for the volume.
    const auto corner = [&](int number) { return mesh.vertices[std::abs(number) - 1] - mesh.vertices[0]; };
    double sum = 0;
    for (const SolidMesh::Face& face : mesh.faces) {
        // A fourth number of 0 marks a triangle. A four-sided face is split into corners 0, 1, 2
        // and 0, 2, 3.
        for (int i = 2; i < (face[3] ? 4 : 3); ++i)
            sum += corner(face[0]).crossProduct(corner(face[i - 1])).dotProduct(corner(face[i])) / 6;
    }
    return sum;
}

void expectAlike(const AcDb3dSolid& direct, const AcDb3dSolid& general, double precision = 1e-8) {
    // Both ways must agree that nothing is left; only then may the comparison stop here, before
    // dividing by a volume of zero.
    ASSERT_EQ(direct.isNull(), general.isNull());
    if (direct.isNull())
        return;
    // The direct solid may be unsound only where the modeller's own is unsound as well.
    EXPECT_TRUE(isSound(direct) || !isSound(general));
    EXPECT_NEAR(direct.volume() / general.volume(), 1, precision);
    AcDbExtents ours, theirs;
    ASSERT_TRUE(direct.getGeomExtents(ours) && general.getGeomExtents(theirs));
    EXPECT_LT(ours.minPoint.distanceTo(theirs.minPoint) + ours.maxPoint.distanceTo(theirs.maxPoint), 1e-3);
}

// Most sizes lie on a grid, so that holes often touch each other and the outline, or are there twice.
Pillar anyTool(Dice& dice) {
    // The grid runs from -10 to 210 and from -10 to 130, one step beyond a board of 200 by 120 on
    // every side.
    const double x = 10 * dice.below(23) - 10, y = 10 * dice.below(15) - 10;
    // A size or shape that is listed twice comes up twice as often: half of the upright tools are
    // rings.
    const double size = dice.oneOf<double>({2.5, 5, 5, 10, 20, dice.between(1, 15)});
    Curve outline = dice.oneOf<Curve>(
        {ring(x, y, size), ring(x, y, size), oblong(x, y, x + size, y + 10), slot(x, y, 20, size)});
    // The direction in which a tool's outline is drawn must make no difference to the cut.
    if (dice.below(3) == 0 && std::holds_alternative<OutlineShape>(outline.shape))
        outline.reverse();
    // The pairs cover holes right through, pockets from the top and from below, tools that start
    // outside the board, a hollow closed in at 4 to 14, and a tool that only stands on top at 18.
    const auto [from, to] = dice.oneOf<std::pair<double, double>>(
        {{18, -1000}, {0, 18}, {18, 6}, {30, 9}, {0, 9}, {-5, 5}, {0, 12}, {4, 14}, {18, 30}});
    // This turn takes the tool's Y to Z and its Z to -Y. A ring at y = 9 is then in the middle of
    // the thickness, and the height -33 drills 33 deep from the edge at y = 0.
    const AcGeMatrix3d fromEdge = AcGeMatrix3d::rotation(kPi / 2, {1, 0, 0});
    return dice.below(12) ? Pillar{outline, from, to} : Pillar{ring(x + 1, 9, 4), 0, -33, fromEdge};
}

} // namespace

TEST(DirectSolids, RandomBoardsAreThoseThatTheModellerCuts) {
    // The fourth outline runs clockwise. In the last, the negative bulges curve into the board:
    // 0.4 of half the 200 edge is 40 deep, and 1.5 of half the 60 edge is 45.
    const std::vector<Curve> outlines{
        oblong(0, 0, 200, 120), rounded(200, 120, 40), ring(100, 60, 70),
        loopOf({{{0, 0}}, {{0, 120}}, {{80, 120}}, {{80, 60}}, {{200, 60}}, {{200, 0}}}),
        loopOf({{{0, 0}, -0.4}, {{200, 0}}, {{200, 120}}, {{140, 120}, -1.5}, {{80, 120}}, {{0, 120}}})};
    for (unsigned seed = 0; seed < 150; ++seed) {
        SCOPED_TRACE(seed);
        Dice dice{std::mt19937(seed)};
        const Pillar body{dice.oneOf(outlines), 0, kThick};
        AcDb3dSolid direct = body.solid(), general = body.solid(true);
        AcGeMatrix3d place;
        // The newest move goes on the left, as it acts last. Thus place always leads from the
        // board as drawn to where both solids are now.
        const auto moveBoth = [&](const AcGeMatrix3d& move) {
            EXPECT_TRUE(direct.transformBy(move) && general.transformBy(move));
            place = move * place;
        };
        moveBoth(dice.place());
        double precision = 1e-7;
        for (int count = 1 + dice.below(10); count > 0; --count) {
            Pillar tool = anyTool(dice);
            // Asked before the tool is moved along with the board; afterwards the axis would
            // differ for any turned board. The wider limit then holds for the rest of this seed.
            if (tool.place.axis(2) != AcGeVector3d::kZAxis)
                precision = 1e-4; // where round walls run through each other, measuring is less exact
            tool.place = place * tool.place;
            direct.booleanOper(AcDb::kBoolSubtract, tool.solid());
            general.booleanOper(AcDb::kBoolSubtract, tool.solid(true));
            // Only the direct solid is looked at between cuts, and this must not change what later
            // cuts do to it.
            if (AcDbExtents firstLook; dice.below(8) == 0)
                direct.getGeomExtents(firstLook);
            // Half of these moves are reflections, which turn the faces inside out unless their
            // direction is put right.
            if (dice.below(12) == 0)
                moveBoth(dice.below(2) ? dice.place() : AcGeMatrix3d::mirroring({7, 0, 0}, {1, 1, 0}));
        }
        if (dice.below(4) == 0)
            moveBoth(AcGeMatrix3d::scaling(2));
        expectAlike(direct, general, precision);
        EXPECT_NEAR(direct.surfaceArea() / general.surfaceArea(), 1, precision);
    }
}

TEST(DirectSolids, HolesTakeWhatTheyShould) {
    const auto round = [](double radius, double depth) { return kPi * radius * radius * depth; };
    const AcGeMatrix3d tilted = AcGeMatrix3d::rotation(0.01, {1, 0, 0}, {50, 50, 9});
    // Each volume is counted by hand, with shared parts once. Where pockets meet, the wide one
    // goes from 18 to 6 and the narrow one from 0 to 9, so the narrow one adds only its lower 6.
    // The crosswise grooves cover 800 + 800 - 100 = 1500. The tilted hole is longer than the board
    // is thick by 1 / cos(0.01).
    const struct {
        const char* what;
        std::vector<Pillar> tools;
        double taken;
    } cases[] = {
        {"pockets back to back",
         {{ring(50, 50, 5), 18, 10}, {ring(50, 50, 8), 0, 9}},
         round(5, 8) + round(8, 9)},
        {"pockets that touch",
         {{ring(50, 50, 5), 18, 9}, {ring(50, 50, 8), 0, 9}},
         round(5, 9) + round(8, 9)},
        {"pockets that meet",
         {{ring(50, 50, 8), 18, 6}, {ring(50, 50, 5), 0, 9}},
         round(8, 12) + round(5, 6)},
        {"a hole in a pocket",
         {{ring(50, 50, 8), 18, 6}, {ring(51, 50, 2), 18, 0}},
         round(8, 12) + round(2, 6)},
        {"a pocket round a hole",
         {{ring(51, 50, 2), 18, 0}, {ring(50, 50, 8), 18, 6}},
         round(8, 12) + round(2, 6)},
        {"a pocket in a hole", {{ring(50, 50, 8), 18, 0}, {ring(51, 50, 2), 18, 6}}, round(8, 18)},
        {"twice the same", {{ring(50, 50, 5), 18, 6}, {ring(50, 50, 5), 18, 6}}, round(5, 12)},
        {"side by side", {{oblong(10, 10, 20, 20), 18, 6}, {oblong(20, 10, 30, 20), 18, 6}}, 200 * 12},
        {"crosswise", {{oblong(10, 40, 90, 50), 18, 6}, {oblong(40, 10, 50, 90), 18, 6}}, 1500 * 12},
        {"on the outline", {{ring(0, 50, 5), 18, 0}}, round(5, 18) / 2},
        {"flush with the outline", {{oblong(0, 10, 20, 20), 18, 6}}, 200 * 12},
        {"larger than the board", {{ring(50, 50, 500), 18, 6}}, 100 * 100 * 12},
        {"closed in", {{ring(50, 50, 5), 4, 14}}, round(5, 10)},
        {"a little askew", {{ring(50, 50, 5), -50, 50, tilted}}, round(5, 18) / std::cos(0.01)},
        {"standing on it", {{ring(50, 50, 5), 18, 30}}, 0},
        {"beside it", {{ring(105, 105, 6), 18, 0}}, 0},
    };
    for (const auto& [what, tools, taken] : cases) {
        SCOPED_TRACE(what);
        for (bool byModeller : {false, true}) {
            const AcDb3dSolid solid = cutFrom({oblong(0, 0, 100, 100), 0, kThick}, tools, byModeller);
            EXPECT_TRUE(isSound(solid));
            EXPECT_NEAR(100 * 100 * kThick - solid.volume(), taken, 0.01);
            // The mesh has flat faces where the hole is round, so it is given far more room than
            // the solid's own volume.
            EXPECT_NEAR(meshVolume(solid), solid.volume(), 10);
            const Pillar whole{oblong(0, 0, 100, 100), 0, kThick};
            // Asking about the first tool is enough: wherever something is taken, that tool takes
            // part of it. Touching, as when standing on the board, is no overlap.
            EXPECT_EQ(whole.solid(byModeller).overlaps(tools[0].solid(byModeller)), taken > 0);
        }
    }
}

TEST(DirectSolids, ACutAfterAFirstLookShowsInItAndNotInItsCopy) {
    AcDb3dSolid solid = cutFrom({oblong(0, 0, 100, 100), 0, kThick}, {{ring(20, 20, 5), 18, 0}});
    AcDbExtents before, after;
    ASSERT_TRUE(solid.getGeomExtents(before));
    // The tool reaches past the board everywhere except at x = 60, so that plane becomes its new
    // end. Extents remembered from the first look would still say 100.
    solid.booleanOper(AcDb::kBoolSubtract, Pillar{oblong(60, -1, 101, 101), -1, 19}.solid());
    ASSERT_TRUE(solid.getGeomExtents(after));
    EXPECT_NEAR(after.maxPoint.x, 60, 1e-6);

    AcDb3dSolid first = Pillar{oblong(0, 0, 100, 100), 0, kThick}.solid();
    EXPECT_NEAR(first.volume(), 180000, 1e-6);
    // The copy is made after the volume was asked for, and cutting 10 x 10 x 18 from it gives
    // 180000 - 1800.
    AcDb3dSolid second = first;
    second.booleanOper(AcDb::kBoolSubtract, Pillar{oblong(10, 10, 20, 20), 0, 18}.solid());
    EXPECT_NEAR(second.volume(), 178200, 1e-6);
    // As a tool, it leaves what stands in its hole.
    first.booleanOper(AcDb::kBoolSubtract, second);
    // Just the 1800 of the column are left, which also shows that the cut in the copy did not
    // reach the first solid.
    EXPECT_NEAR(first.volume(), 1800, 1e-6);
}

namespace {

// The section's X axis points to the right of the path, its Y axis up.
AcDb3dSolid sweptAlong(const Curve& section, Curve path, const AcGeMatrix3d& place = {},
                       bool byModeller = false) {
    // The path must start level, since a vertical start has no right-hand side. For a path along
    // X, X cross Z gives -Y.
    const AcGeVector3d up{0, 0, 1}, right = path.firstDeriv(path.startParam()).crossProduct(up).normal();
    auto region = regionOf(
        section, place * AcGeMatrix3d().setCoordSystem(path.startPoint(), right, up, right.crossProduct(up)));
    // The path is moved only now, because its start and direction were read above in their unmoved
    // place and place was already applied to the section. Moving it earlier would move the section
    // twice.
    path.transformBy(place);
    AcDb3dSolid solid;
    // The result is not checked here: a sweep that fails is for the callers to compare or judge.
    solid.extrudeAlongPath(byModeller ? *forModeller(std::move(region)) : *region, *AcDbCurve::create(path));
    return solid;
}

const Curve kBevelled = loopOf({{{0, 0}}, {{6, 0}}, {{6, 10}}, {{2, 18}}, {{0, 18}}});
// Going up with bulge 1, the arc swells to the right, to x = 9 at half height.
const Curve kBullnose = loopOf({{{0, 0}, 1}, {{0, 18}}});

} // namespace

TEST(DirectSolids, BandsAreThoseThatTheModellerSweeps) {
    // The third section lies on both sides of the path and the last wholly to its left, so mitres
    // have to come out right on the inside and on the outside of a bend.
    const Curve sections[] = {kBullnose, oblong(0, 0, 2, 18), oblong(3, 5, -4, -1), kBevelled,
                              loopOf({{{-9, 0}}, {{-9, 9}}, {{-6, 9}}, {{-6, 3}}, {{-2, 3}}, {{-2, 0}}})};
    // The rectangle comes in both directions, which puts the right-hand side of the path once
    // outside and once inside. The paths also have bends that touch their legs smoothly, and a
    // full circle without corners.
    const Curve paths[] = {
        lineOf({{{10, 20}}, {{400, 90}}}),
        lineOf({{{0, 0}, 0.3}, {{300, 0}}}),
        lineOf({{{0, 0}, -1.4}, {{100, 50}}}),
        lineOf({{{0, 0}}, {{300, 0}}, {{300, 200}}, {{500, 260}}, {{560, 100}}}),
        lineOf(
            {{{0, 0}}, {{300, 0}, kQuarter}, {{340, 40}, -kQuarter}, {{380, 80}}, {{500, 80}}, {{500, 300}}}),
        loopOf({{{100, 0}}, {{300, 0}}, {{300, 100}}, {{150, 100}}, {{120, 250}}, {{0, 250}}, {{0, 0}}}),
        oblong(0, 0, 600, 400),
        oblong(0, 400, 600, 0),
        rounded(600, 400, 20),
        ring(5, 5, 200),
    };
    // One default-seeded row of draws serves all pairs, so each run is the same, but leaving out a
    // pair changes the places of those after it.
    Dice dice;
    for (const Curve& path : paths) {
        for (const Curve& section : sections) {
            SCOPED_TRACE(testing::Message()
                         << "path " << &path - paths << ", section " << &section - sections);
            const AcGeMatrix3d place = dice.place();
            const AcDb3dSolid direct = sweptAlong(section, path, place);
            expectAlike(direct, sweptAlong(section, path, place, true), 1e-6);
            // Stricter than the comparison above, which lets an unsound band pass if the
            // modeller's is unsound too.
            EXPECT_TRUE(isSound(direct));
            EXPECT_NEAR(meshVolume(direct) / direct.volume(), 1, 0.01);
        }
    }
}

// However its outline was drawn, and also after the part has been turned.
TEST(DirectSolids, ARoundProfileHasSoundMitres) {
    const Curve paths[] = {loopOf({{{0, 0}}, {{300, 0}}, {{300, 200}}, {{150, 260}}, {{0, 200}}}),
                           lineOf({{{400, 0}, kQuarter}, {{0, 400}}, {{0, 0}}})};
    // The first four are the same half disc, differing in where the outline starts, which way it
    // runs and the sign of the bulge. The fifth is a quarter disc of radius 10 about the origin.
    const Curve sections[] = {kBullnose, loopOf({{{0, 18}}, {{0, 0}, 1}}), loopOf({{{0, 18}, -1}, {{0, 0}}}),
                              loopOf({{{0, 0}}, {{0, 18}, -1}}),
                              loopOf({{{0, 0}}, {{0, 10}, -kQuarter}, {{10, 0}}})};
    Dice dice;
    for (const Curve& path : paths) {
        for (const Curve& section : sections) {
            SCOPED_TRACE(testing::Message()
                         << "path " << &path - paths << ", section " << &section - sections);
            AcDb3dSolid band = sweptAlong(section, path);
            // Here the finished band is turned, not its section and path beforehand, so its faces
            // and edges must still fit after the move.
            band.transformBy(dice.place());
            EXPECT_TRUE(isSound(band));
        }
    }
}

// The modeller loses all of it, unless it begins in the middle of the straight edge.
TEST(DirectSolids, ABandRoundAHalfMoonIsWhole) {
    // The arc covers about 155 degrees and the closing edge is straight. The path begins at a
    // corner between the two, so the band's start and end meet in a mitre.
    EXPECT_TRUE(isSound(sweptAlong(kBevelled, loopOf({{{150, 300}, 0.8}, {{-250, -250}}}))));
}

TEST(DirectSolids, BandsThatRunIntoThemselvesAreLeftToTheModeller) {
    // The sections reach 6 to the right, the inner side of the first two turns. A leg of 4 would
    // lose 6 at each end there, and a bend of radius 2 would need an inner radius of -4.
    const Curve paths[] = {
        lineOf({{{0, 0}}, {{100, 0}}, {{100, -4}}, {{0, -4}}}),                // a leg is lost
        lineOf({{{0, 0}}, {{100, 0}, -kQuarter}, {{102, -2}}, {{102, -100}}}), // a bend is
        lineOf({{{0, 0}}, {{100, 0}}, {{100, 50}}, {{50, 50}}, {{50, -50}}}),  // it crosses itself
        lineOf({{{0, 0}, -1}, {{4, 0}}}),                                      // about an axis within it
    };
    for (const Curve& path : paths) {
        for (const Curve& section : {oblong(0, 0, 6, 18), kBevelled}) {
            SCOPED_TRACE(&path - paths);
            expectAlike(sweptAlong(section, path), sweptAlong(section, path, {}, true));
        }
    }
}

// Of what is cut from a board, its band all round loses only what reaches into it.
TEST(DirectSolids, ToolsThatMissABandLeaveIt) {
    // The path runs counterclockwise, so the band lies outside the square. The first and third
    // tools miss it; the ring at x = 2 reaches to -3 and cuts it. The last, turned on its side,
    // drills along Y from -30 to 30 at height 9.
    const Pillar tools[] = {
        {ring(50, 50, 5), 18, -1000},
        {ring(2, 50, 5), 18, 6},
        {ring(-20, 50, 5), 18, 0},
        {oblong(-1.5, 20, -0.5, 30), 18, 6},
        {oblong(-1.5, 20, -0.5, 30), 5, 9},
        {ring(50, 50, 500), 18, 12},
        {ring(50, 9, 4), 30, -30, AcGeMatrix3d::rotation(kPi / 2, {1, 0, 0})},
    };
    for (const Curve& section : {oblong(0, 0, 2, 18), kBevelled, kBullnose}) {
        for (const Pillar& tool : tools) {
            SCOPED_TRACE(&tool - tools);
            const AcDb3dSolid whole = sweptAlong(section, oblong(0, 0, 100, 100));
            // The band is split into what the tool leaves and what it shares. The two must add up
            // to the whole, so a piece that is lost or counted twice shows even though no volume
            // is given.
            AcDb3dSolid rest = whole, taken = whole;
            rest.booleanOper(AcDb::kBoolSubtract, tool.solid());
            taken.booleanOper(AcDb::kBoolIntersect, tool.solid());
            EXPECT_TRUE(isSound(rest));
            EXPECT_NEAR(rest.volume() + taken.volume(), whole.volume(), 0.05);
            EXPECT_EQ(tool.solid().overlaps(whole), !taken.isNull());
        }
    }
}
