/*
 * Takes runs of folding screens from a drawn centre line to the finished block and checks where
 * the segments stand, how the cover is parted, and what survives a transform, a save and a
 * rebuild. A run comes from runAlong, may get other segments, and is drawn by Rebuild. The results
 * are then read from the drawing through standingOf, lookOf, coverVolumes and itemsOf, so a
 * reopened run can be compared with the one that was saved. Stored lists that are broken and
 * counts that don't fit must be refused.
 */
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solids.h"
#include "tests/kivoffice/screens/runs/drawn_runs.h"
#include "tests/support/describe.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

#include <QRegularExpression>

#include <set>

namespace {

using ScreenRuns = Installed;

// The pattern is searched for anywhere in the layer name, so 屏風第 finds 屏風第1層 as well as 屏風第2層. The
// pieces belong to the returned list and not to the drawing.
EntityList piecesOf(AcDbObjectId run, const QString& layerPattern) {
    EntityList pieces = AcDbObjectPointer<AcDbBlockReference>(run)->explode();
    std::erase_if(pieces, [&](const auto& piece) {
        return !piece->layer().contains(QRegularExpression(layerPattern));
    });
    return pieces;
}

// The volumes keep the order of the pieces in the block, and the tests compare them in that order.
// What lies on the cover layer but is no solid is left out.
std::vector<double> coverVolumes(AcDbObjectId run) {
    std::vector<double> volumes;
    for (const auto& piece : piecesOf(run, "屏風外蓋")) {
        if (const auto* solid = dynamic_cast<const AcDb3dSolid*>(piece.get()))
            volumes.push_back(solid->volume());
    }
    return volumes;
}

// Layer and extents of the panels, the glass frames, the cover and the marks in plan.
std::multiset<std::string> lookOf(AcDbObjectId run) {
    // A multiset forgets the order of the pieces but counts equal ones, so a rebuild may make them
    // in another order but may not lose or double one.
    std::multiset<std::string> look;
    for (const auto& piece : piecesOf(run, "屏風第|屏風玻璃框|屏風外蓋|2d")) {
        AcDbExtents box;
        piece->getGeomExtents(box);
        QString text = piece->layer();
        for (const AcGePoint3d& corner : {box.minPoint, box.maxPoint}) {
            // Written in tenths. The 0.123 moves values off the halfway point: 12.25 gives 122.5,
            // where a tiny error would decide between 122 and 123, while 122.623 becomes 123
            // either way.
            for (const double value : {corner.x, corner.y, corner.z})
                text += ' ' + QString::number(qRound(value * 10 + 0.123));
        }
        look.insert(text.toStdString());
    }
    return look;
}

ResbufList itemsOf(AcDbObjectId run) { return AcDbObjectPointer<AcDbEntity>(run)->xData("KIV_FURPART"); }
void setItems(AcDbObjectId run, const ResbufList& items) {
    AcDbObjectPointer<AcDbEntity>(run, AcDb::kForWrite)->setXData(items);
}

// A run starts 30, its cover, after the start of the line. At a right angle half the thickness is
// added in the old direction and half in the new one, so after 1030,0 the next segment starts at
// 1055,25. What follows is carried along by that shift.
TEST_F(ScreenRuns, SegmentsFollowTheDirectionsOfTheLineAndEveryCornerShiftsTheRest) {
    const auto upsideDown = [](AcDbPolyline line) {
        line.normal = -kZ; // its X axis points the other way
        return line;
    };
    // A repeated vertex adds no direction, vertices on one straight line share one, and an open
    // line that doubles back goes straight on, its 600 after the 1000. An arc tangent to its
    // neighbours shifts nothing. For the lone arc the 30 run along the curve: 30 / 1000 is an
    // angle of 0.03, which puts the start at 999.55,30, written 1000,30.
    const struct {
        AcDbPolyline line;
        std::vector<int> perDirection;
        const char* standing;
    } cases[] = {
        {AcDbPolyline({{{0, 0}}, {{1000, 0}}, {{1000, 800}}}), {1, 1}, "30,0 1030,0; 1055,25 1055,825"},
        {AcDbPolyline({{{0, 0}}, {{1000, 0}}, {{1000, 0}}, {{1000, -800}}}),
         {1, 1},
         "30,0 1030,0; 1055,-25 1055,-825"},
        {AcDbPolyline({{{0, 0}}, {{100, 0}}, {{300, 0}}, {{600, 0}}, {{600, 500}}}),
         {3, 1},
         "30,0 130,0; 130,0 330,0; 330,0 630,0; 655,25 655,525"},
        {AcDbPolyline({{{0, 0}}, {{1000, 0}}, {{1000, 1000}}, {{0, 1000}}}, true),
         {1, 1, 1, 1},
         "30,0 1030,0; 1055,25 1055,1025; 1030,1050 30,1050; 5,1025 5,25"},
        {AcDbPolyline({{{0, 0}}, {{1000, 0}}, {{400, 0}}}), {2}, "30,0 1030,0; 1030,0 1630,0"},
        {AcDbPolyline({{{0, 0}}, {{1000, 0}}}, true), {1, 1}, "30,0 1030,0; 1030,0 30,0"},
        {AcDbPolyline({{{0, 0}}, {{1000, 0}, kQuarterBulge}, {{1500, 500}}, {{1500, 1500}}}),
         {1, 1, 1},
         "30,0 1030,0; 1030,0 1530,500 left about 1030,500; 1530,500 1530,1500"},
        {upsideDown(AcDbPolyline({{{0, 0}}, {{1000, 0}, kQuarterBulge}, {{1500, 500}}})),
         {1, 1},
         "-30,0 -1030,0; -1030,0 -1530,500 right about -1030,500"},
        // Half a circle leaves the line at a right angle, and comes back to it at one.
        {AcDbPolyline({{{0, 0}}, {{1000, 0}, -1}, {{2000, 0}}, {{3000, 0}}}),
         {1, 1, 1},
         "30,0 1030,0; 1055,25 2055,25 right about 1555,25; 2080,0 3080,0"},
        {AcDbPolyline({{{1000, 0}, kQuarterBulge}, {{0, 1000}}}), {1}, "1000,30 -30,1000 left about 0,0"},
    };
    for (const auto& [line, perDirection, standing] : cases) {
        const auto run = runAlong(line);
        EXPECT_EQ(run->segNumPerDir, perDirection) << standing;
        EXPECT_TRUE(run->Rebuild()) << standing;
        EXPECT_EQ(standingOf(run->GetId()), standing);
    }
}

// The volume of a cover divided by the area of its section is the length of the centroid's path,
// which can be added up by hand. The upright parts end where the cover begins: 1200 + 145 - 30 =
// 1315 and 1500 + 145 - 30 = 1615.
TEST_F(ScreenRuns, TheCoverIsPartedWhereTheHeightChangesAtACorner) {
    // The section's area; its centroid lies so far outside the path, at both sides of a bend.
    constexpr double area = 45 * 27 - 9 * 9, bend = 2 * 12.75, low = 1315, high = 1615;
    // The quarter circle of radius 25 round a corner is made of four chords, 39.02 together, where
    // the true arc would have 39.27.
    const double corner = 4 * 50 * std::sin(kPi / 16);
    // A difference of 1e-9 counts as none and leaves one cover of 1315 + 1000 + 39.02 + 800 + 1315
    // + 51 = 4520.02. With 1200 beside 1500 the corner goes to the lower part and the step of 300
    // to the higher one. On a straight line the step doesn't part the cover, and its two bends,
    // one outward and one inward, cancel out.
    const struct {
        AcGePoint2d end;
        double first, second;
        std::vector<double> lengths;
    } cases[] = {
        {{1000, 800}, 1200, 1200 + 1e-9, {low + 1000 + corner + 800 + low + 2 * bend}},
        {{1000, 800}, 1200, 1500, {low + 1000 + corner + bend, 300 + 800 + high + 2 * bend}},
        {{1000, -800}, 1500, 1200, {high + 1000 + 300 + 2 * bend, corner + 800 + low + bend}},
        {{1800, 0}, 1200, 1500, {low + 1000 + 300 + 800 + high + 2 * bend}},
    };
    for (const auto& [end, first, second, lengths] : cases) {
        const auto run = runAlong(AcDbPolyline({{{0, 0}}, {{1000, 0}}, {end}}));
        // There must be two segments again, because segNumPerDir still holds the counts taken from
        // the line.
        run->segments = {{1000, first}, {800, second}};
        ASSERT_TRUE(run->Rebuild());
        std::vector<double> made = coverVolumes(run->GetId());
        std::ranges::for_each(made, [](double& volume) { volume /= area; });
        EXPECT_THAT(made, testing::Pointwise(testing::DoubleNear(1e-3), lengths)) << first << ' ' << second;
    }
}

TEST_F(ScreenRuns, AGapIsAsWideAsTheRunIsThickAndAsHighAsTheNextScreen) {
    // The line is 1 long because it gives just the direction here; the lengths come from the
    // segments. An empty pair of braces is a gap.
    const AcDbObjectId run = drawStraightRun({0, 0}, {1, 0}, {{1000, 1200}, {}, {800, 1500}, {}});
    EXPECT_EQ(standingOf(run), "30,0 1030,0; 1030,0 1080,0; 1080,0 1880,0; 1880,0 1930,0");
    // Both gaps reach 1500 + 145 - 30 = 1615. The first takes its height from the screen after it,
    // not from the 1200 before it; the last has no screen after it and takes the height of the one
    // before.
    EXPECT_THAT(lookOf(run), testing::IsSupersetOf({"屏風外蓋 10300 250 0 10800 250 16150",
                                                    "屏風外蓋 18800 250 0 19300 250 16150"}));
}

TEST_F(ScreenRuns, ARunIsRebuiltAsItStandsWithItsFacesAndItsOwnCover) {
    const AcGeMatrix3d mirror = AcGeMatrix3d::mirroring({200, 0, 0}, kX);
    const AcGeMatrix3d changes[] = {
        AcGeMatrix3d::translation({5e5, -300, 2800}), AcGeMatrix3d::rotation(kPi / 6, kZ, {100, 100, 0}),
        mirror, AcGeMatrix3d::mirroring({}, kY) * mirror, AcGeMatrix3d::scaling(0.5, {0, 500, 0})};
    for (const AcGeMatrix3d& change : changes) {
        SCOPED_TRACE(&change - changes);
        // Each change starts in an empty drawing, as the count at the end takes in all of model
        // space.
        run("NEW");
        const auto made = runAlong<FoldScreen1>(AcDbPolyline(
            {{{0, 0}}, {{1000, 0}}, {{1000, 800}, -kQuarterBulge}, {{1600, 1400}}, {{2500, 1400}}}));
        // The faces get different layers and materials, so that faces which change places would
        // show in lookOf.
        made->segments[0].side1 = {ScrLay(400, ScrLay::Wood), ScrLay(784)};
        made->segments[1] = {800, 1500};
        made->segments[1].side1[0].kind = made->segments[3].side2[0].kind = ScrLay::Glass;
        made->SetOutCoverType(1, false, drawPolyline(AcDbPolyline({{{0, 5}}, {{9, 0}}, {{9, 10}}}, true)),
                              false);
        ASSERT_TRUE(made->Rebuild());
        kiv_TransformById(made->GetId(), change);
        const auto look = lookOf(made->GetId());
        const auto volumes = coverVolumes(made->GetId());
        // Checked before anything is compared, since two empty lists would match as well.
        ASSERT_EQ(volumes.size(), 3u);
        run("SAVEAS\n" + path("run.dxf") + "\nOPEN\n" + path("run.dxf"));

        // OPEN has replaced the working database, so the run is looked up again. It is the last
        // entity because both lines were drawn before it.
        const AcDbObjectId model = AcDbDatabase::working().modelSpace(),
                           opened = kiv_RetrieveBlock(model).back();
        // The second rebuild starts from what the first one stored, which brings out an error that
        // adds up.
        for (int time = 0; time < 2; ++time) {
            ASSERT_TRUE(openAs<FoldScreen1>(opened)->Rebuild());
            EXPECT_EQ(lookOf(opened), look);
            EXPECT_THAT(coverVolumes(opened), testing::Pointwise(testing::DoubleNear(1), volumes));
        }
        EXPECT_EQ(kiv_RetrieveBlock(model).size(), 3u); // with the two lines that the user drew
    }
}

// A list of the first version has four more items after each face. They are skipped on reading,
// and the rebuild writes the same list without them and with version 2.
TEST_F(ScreenRuns, TheFirstVersionOfAFrameRunIsReadAndWrittenAsTheSecond) {
    using namespace XCode;
    const AcDbObjectId run = drawStraightRun<FoldScreen1>({0, 0}, {1, 0}, {{}});
    ResbufList shared = itemsOf(run);
    shared.erase(shared.begin() + 6, shared.end());
    shared.insert(shared.end(),
                  {{Text, "FoldScreen"}, {Distance, 60},       {Short, 0},  {Distance, 20},   {Short, 1},
                   {Short, 0},           {Distance, 28},       {Short, 0},  {Short, 1},       {Distance, 40},
                   {Distance, 105},      {Short, 8},           {Short, 12}, {Short, 1},       {Short, 1},
                   {Short, 1},           {Distance, 900},      {Short, 1},  {Distance, 1100}, {Short, 1},
                   {Text, ""},           {Text, "FoldScreen1"}});
    const ResbufList sizes = {{Text, "3.5"}, {Distance, 16}, {Distance, 5}, {Distance, 25},
                              {Short, 2},    {Short, 1},     {Short, 3},    {Short, 4}},
                     face1 = {{Text, "a"}, {Text, "b"}},
                     face2 = {{Short, 1}, {Distance, 1100}, {Short, 2}, {Text, "c"}, {Text, "d"}},
                     dropped = {{Short, 1}, {Distance, 1}, {Distance, 2}, {Short, 3}};
    const auto joined = [&](std::initializer_list<ResbufList> rest) {
        ResbufList list = shared;
        for (const ResbufList& items : rest)
            list.insert(list.end(), items.begin(), items.end());
        return list;
    };
    setItems(run, joined({{{Short, 1}}, sizes, face1, dropped, face2, dropped}));
    const auto read = openAs<FoldScreen1>(run);
    ASSERT_TRUE(read && read->FromObjectId(run) && read->Rebuild());
    EXPECT_TRUE(itemsOf(run) == joined({{{Short, 2}}, sizes, face1, face2}));
    // The cover of 20 from the list counts here, not the installed 15: the start is at 20 and the
    // end at 20 + 900.
    EXPECT_EQ(standingOf(run), "20,0 920,0");
    EXPECT_EQ(read->getUnitheight(read->segments.at(0)), 105 + 1100 + 28 + 20 + 25);
}

TEST_F(ScreenRuns, AListThatIsCutShortOrPromisesTooMuchIsNoRun) {
    const AcDbObjectId run = drawStraightRun<FoldScreen1>({0, 0}, {1, 0}, {{1000, 1200}});
    const ResbufList whole = itemsOf(run);
    // The lists stop just before end, so the longest one lacks a single item. They are opened as
    // FoldScreen although the run was drawn as FoldScreen1.
    for (auto end = whole.begin() + 2; end != whole.end(); ++end) {
        setItems(run, ResbufList(whole.begin(), end));
        EXPECT_FALSE(openAs<FoldScreen>(run)) << end - whole.begin();
    }
    // 30000 fits a Short but is far more than the list holds, so reading must give up and not run
    // past the end.
    for (const size_t count : {19, 21, 23}) { // directions, segments, layers
        ResbufList wrong = whole;
        wrong[count] = {XCode::Short, 30000};
        setItems(run, wrong);
        EXPECT_FALSE(openAs<FoldScreen>(run)) << count;
    }
}

TEST_F(ScreenRuns, CountsThatDoNotFitLeaveTheRunAsItWas) {
    const auto run = runAlong(AcDbPolyline({{{0, 0}}, {{1000, 0}}, {{1000, 800}}}));
    ASSERT_TRUE(run->Rebuild());
    const auto before = describe(AcDbDatabase::working());
    // The run has one segment in each of two directions. 2, 0 has the right sum but an empty
    // direction, the one fault here that gets this message; 2 lacks a direction, 1, 2 counts three
    // segments, and the last holds no counts.
    for (const std::vector<int>& counts : {std::vector{2, 0}, {2}, {1, 2}, {}}) {
        run->segNumPerDir = counts;
        const QString printed = withAnswers("", [&] { EXPECT_FALSE(run->Rebuild()); });
        EXPECT_EQ(printed.contains("每個方向必須至少有一塊屏風!"), counts == std::vector({2, 0}));
        EXPECT_EQ(describe(AcDbDatabase::working()), before);
    }
}

TEST_F(ScreenRuns, WhatIsNoCentreLineIsRefusedBeforeTheDesign) {
    // The upright line shrinks to a point in plan and so has no direction to follow.
    for (const QString line : {"CIRCLE\n0,0\n500", "LINE\n0,0,0\n0,0,900\n<enter>"}) {
        run(line);
        EXPECT_TRUE(run("FoldScr2\n[521] 1275=2.5 OK\n$-1").contains("中心線必須是"));
    }
    EXPECT_FALSE(FoldScreen1().InitData("619")); // a style of single units
}

TEST_F(ScreenRuns, ScreensOfTwoStylesAreNotOneSelection) {
    const AcDbObjectId line = drawPolyline(AcDbPolyline({{{0, 0}}, {{1, 0}}})),
                       regular = drawStraightRun({0, 0}, {1, 0}, {{1000, 1200}}),
                       frame = drawStraightRun<FoldScreen1>({0, 0}, {1, 0}, {{1000, 1200}});
    // The plain line is passed over wherever it stands; only the styles of the screens are
    // compared.
    EXPECT_TRUE(kiv_CheckFsIdArrayValid({line, frame, frame}));
    EXPECT_TRUE(withAnswers("", [&] {
                    EXPECT_FALSE(kiv_CheckFsIdArrayValid({regular, line, frame}));
                }).contains("只能選擇一種款式的屏風!"));
}

} // namespace
