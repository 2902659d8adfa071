/*
 * Checks the sections that the seal profiles draw and the forms in which banding is stored. The
 * section tests set up a profile, let it draw its outline for a board thickness and compare area
 * and extents with values worked out by hand. The storage tests send one segment of every kind
 * through item lists and archives, cut or spoil them, and read lists laid out as older releases
 * wrote them. The last tests cover the rules for runs of edges: which edge belongs to which
 * segment, what a closed curve keeps and when two joints are equal.
 */
#include "kivadd/material/edges/edge_data.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/archive.h"

#include <gtest/gtest.h>

#include <functional>
#include <numbers>

namespace {

constexpr double pi = std::numbers::pi;

struct Measured {
    // An area of -1 marks a section that could not be measured; no expected area is negative, so
    // the comparison fails.
    double area = -1, lowX = 0, highX = 0, lowY = 0, highY = 0;
};

Measured measure(SealEdge& profile, double T) {
    const auto line = profile.GetEdgeLinePtr(T, 1);
    AcDbExtents box;
    Measured m;
    // getArea may already have filled m when getGeomExtents fails, so a fresh Measured is returned
    // instead of m.
    if (!line || !line->closed || !line->getArea(m.area) || !line->getGeomExtents(box))
        return {};
    return {m.area, box.minPoint.x, box.maxPoint.x, box.minPoint.y, box.maxPoint.y};
}

TEST(EdgeProfiles, SectionsHaveTheirSizes) {
    // Each area is the enclosing rectangle less the corner squares plus the quarter circles that
    // replace them. For "one corner" that is 10 * 18 = 180, less 10 * 10, plus 100 * pi / 4 = 25 *
    // pi. For "two corners" it is 6 * 18 = 108, less 36 + 9 = 45, plus 45 * pi / 4. With no radius
    // at all a single corner of 9, half the thickness, is expected.
    struct {
        const char* what;
        int kind;
        std::function<void(tagSealStyleData&)> set;
        // The bottom follows from the placing: a centred section 10 high on a board of 18 starts
        // at (18 - 10) / 2 = 4 and ends at 14, and a small half circle 6 high goes from 6 to 12.
        double T, area, width, bottom, top;
    } cases[] = {
        {"one corner", 1, [](auto& s) { s.style1.SetValue(10, 0, true, 0, false, 0); }, 18,
         180 - 100 + 25 * pi, 10, 0, 18},
        {"with groove", 1, [](auto& s) { s.style1.SetValue(10, 0, true, 2, false, 0); }, 18,
         180 - 100 + 25 * pi - 4.5 * pi, 10, 0, 18},
        {"too low for the groove", 1, [](auto& s) { s.style1.SetValue(10, 0, true, 2, false, 0); }, 16,
         160 - 100 + 25 * pi, 10, 0, 16},
        {"too thin for the groove", 1, [](auto& s) { s.style1.SetValue(2, 0, true, 2, false, 0); }, 18,
         36 - 4 + pi, 2, 0, 18},
        {"radius follows the height", 1, [](auto& s) { s.style1.SetValue(99, 12, false, 0, false, 0); }, 18,
         36 * pi, 12, 6, 18},
        {"centred", 1, [](auto& s) { s.style1.SetValue(5, 10, false, 1, false, 0); }, 18, 50 - 25 + 6.25 * pi,
         5, 4, 14},
        {"turned over", 1, [](auto& s) { s.style1.SetValue(5, 10, false, 0, true, 0); }, 18,
         50 - 25 + 6.25 * pi, 5, 0, 10},
        {"two corners", 2, [](auto& s) { s.style2.SetValue(6, 3, 0, true, 0, false, 0); }, 18,
         108 - 45 + 45 * pi / 4, 6, 0, 18},
        {"no radius at all", 2, [](auto& s) { s.style2.SetValue(0, 0, 0, true, 0, false, 0); }, 18,
         162 - 81 + 81 * pi / 4, 9, 0, 18},
        {"half circle", 3, [](auto& s) { s.style3.SetValue(3, true, false, false, 0); }, 18, 40.5 * pi, 9, 0,
         18},
        {"small half circle", 3, [](auto& s) { s.style3.SetValue(3, false, true, false, 0); }, 18, 4.5 * pi,
         3, 6, 12},
        {"duck bill", 4, [](auto& s) { s.style4.SetValue(40, 8, 10, 24, true, false, false, 0); }, 24,
         1080.385323304, 56.169891790, 0, 24},
        {"tip as high as half the board", 4, [](auto&) {}, 16, 294.181696593, 21.229689536, 0, 16},
        {"triangle", 5, [](auto& s) { s.style5.SetValue(45, 24, true, false, false, 0); }, 18, 162, 18, 0,
         18},
        {"strip", 6, [](auto& s) { s.style6.SetValue(2.5, 7, false, true, 0); }, 18, 45, 2.5, 0, 18},
    };
    for (const auto& c : cases) {
        // Every case starts from new styles, so sizes that it doesn't set are the defaults; "tip
        // as high as half the board" relies on them alone.
        tagSealStyleData styles;
        c.set(styles);
        SealEdge& profile = *styles.Profile(c.kind);
        const Measured m = measure(profile, c.T);
        EXPECT_NEAR(m.area, c.area, 1e-6) << c.what;
        // The board's edge is at x = 0 and the band grows towards negative x, so its width shows
        // up as the lowest x.
        EXPECT_NEAR(m.lowX, -c.width, 1e-6) << c.what;
        EXPECT_NEAR(m.highX, 0, 1e-6) << c.what;
        EXPECT_NEAR(m.lowY, c.bottom, 1e-6) << c.what;
        EXPECT_NEAR(m.highY, c.top, 1e-6) << c.what;
        double W = 0;
        // GetSealWidth has to agree with the width that was really drawn, also where a size was
        // corrected on the way.
        profile.GetSealWidth(c.T, W);
        EXPECT_NEAR(W, c.width, 1e-6) << c.what;
    }
}

// The rounded corner lies at the board's upper face, and at the lower one when the band is turned over.
TEST(EdgeProfiles, DirectionTurnsTheSectionOver) {
    SealStyle1 profile;
    for (bool direction : {false, true}) {
        profile.SetDir(direction);
        const auto line = profile.GetEdgeLinePtr(18, 1);
        // A vertex with a bulge starts an arc, so the first one found tells at which face the
        // rounding begins.
        const auto corner = std::ranges::find_if(line->vertices, [](const auto& v) { return v.bulge != 0; });
        ASSERT_NE(corner, line->vertices.end());
        EXPECT_DOUBLE_EQ(corner->point.y, direction ? 0 : 18);
        // The section is turned over by its points alone; the normal has to stay the same for both
        // directions.
        EXPECT_EQ(line->normal.z, 1);
    }
}

TEST(EdgeProfiles, AnglesAreKeptInBounds) {
    struct {
        // The duck bill stops at 80 degrees, while the triangle still takes 85 but falls back to
        // 80 when given 90. Both raise 0.5 to 10, and 30 passes unchanged.
        double given, duckBill, triangle;
    } cases[] = {{85, 80, 85}, {90, 80, 80}, {0.5, 10, 10}, {30, 30, 30}};
    for (const auto& c : cases) {
        SealStyle4 duckBill;
        SealStyle5 triangle;
        duckBill.Ang = triangle.Ang = c.given;
        duckBill.R2 = 0;
        duckBill.AssertDataValid(24);
        triangle.AssertDataValid(24);
        EXPECT_EQ(duckBill.Ang, c.duckBill);
        // An R2 of 0 can't be drawn and is replaced, by 11 for a thickness of 24.
        EXPECT_EQ(duckBill.R2, 11);
        EXPECT_EQ(triangle.Ang, c.triangle);
    }
}

TEST(EdgeProfiles, CustomSectionFollowsItsOutline) {
    // A new database makes sure that the outline is its only entity, which the check for leftover
    // copies depends on.
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
    auto drawn = std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{100, 50}}, {{104, 50}}, {{104, 58}}, {{100, 58}}}, true);
    AcDbDatabase& drawing = AcDbDatabase::working();
    const AcDbObjectId outline = drawing.append(std::move(drawn));

    SealStyle7 profile;
    EXPECT_EQ(profile.GetEdgeLinePtr(16, 1), nullptr); // nothing drawn yet
    profile.SetOldEdgeId(outline, false);
    struct {
        int mode;
        // The outline is 4 wide and 8 high and keeps its proportions: stretched to the board's 16
        // it gets 8 wide, as drawn it stays 4, and at a given height of 12 it is scaled by 1.5 to
        // 6. The 18 in the first two cases must have no effect.
        double H, height, width;
    } cases[] = {{SealStyle7::kBoardThickness, 18, 16, 8},
                 {SealStyle7::kAsDrawn, 18, 8, 4},
                 {SealStyle7::kGivenHeight, 12, 12, 6}};
    for (const auto& c : cases) {
        profile.SetValue(c.H, c.mode, false, false, false, 4);
        const Measured m = measure(profile, 16);
        EXPECT_NEAR(m.area, c.height * c.width, 1e-6) << c.mode;
        EXPECT_NEAR(m.lowX, -c.width, 1e-6) << c.mode;
        // Whatever its height, the section hangs from the upper face of the board.
        EXPECT_NEAR(m.highY, 16, 1e-6) << c.mode;
    }
    EXPECT_EQ(drawing.entities(), AcDbObjectIdArray{outline}); // no copy is left behind

    // An outline without a height can't be scaled: the sizes stay.
    const AcDbObjectId flat = drawing.append(
        std::make_unique<AcDbPolyline>(std::vector<AcDbPolyline::Vertex>{{{0, 0}}, {{5, 0}}}, false));
    // The 12 and 6 expected below are left from the last case of the loop, so that case has to
    // stay last.
    profile.SetOldEdgeId(flat, false);
    double H, W;
    profile.GetSealHeight(16, H);
    profile.GetSealWidth(16, W);
    EXPECT_EQ(H, 12);
    EXPECT_EQ(W, 6);
}

// A segment of every kind, each with sizes of its own and a joint of its own.
SealEdge_Data everyKind() {
    // The segment's index equals its kind, which lets ItemsKeepTheirPlaces pick a profile by kind.
    // The vertices run past those of a rectangle, so this banding is for storing and comparing,
    // not for building.
    SealEdge_Data data;
    data.sameSection = false;
    data.segments.clear();
    for (int kind = 0; kind < kSealKindCount; ++kind) {
        tagOneSegEdgeData s;
        s.from = kind;
        s.to = kind + 1;
        s.kind = kind;
        // Neighbouring sizes differ from each other, so two that change places while being stored
        // are noticed.
        s.styles.style1.SetValue(1, 2, false, 3, true, 4);
        s.styles.style2.SetValue(1, 2, 3, false, 2, true, 4);
        s.styles.style3.SetValue(5, false, true, true, 4);
        s.styles.style4.SetValue(1, 2, 3, 4, false, true, true, 5);
        s.styles.style5.SetValue(50, 2, false, true, true, 5);
        s.styles.style6.SetValue(3, 4, false, true, 5);
        s.styles.style7.SetValue(9, 3, true, true, true, 12);
        s.styles.style7.noBasePoint = false;
        s.styles.style7.basePoint = {1, 2, 3};
        // The remainder runs through the joint types 0 to 4, so each of them is stored at least
        // once.
        s.joint.type = kind % 5;
        s.joint.W = 4, s.joint.H = 5, s.joint.H1 = 6, s.joint.L = 7, s.joint.depthAllowance = 0.5;
        data.segments.push_back(s);
    }
    return data;
}

bool sameBanding(const SealEdge_Data& a, const SealEdge_Data& b) {
    const auto sameRun = [](const auto& x, const auto& y) {
        // The ends are compared beside ==, so a run that moved is noticed even if == should look
        // only at the band.
        return x == y && x.from == y.from && x.to == y.to;
    };
    return a.sameSection == b.sameSection && std::ranges::equal(a.segments, b.segments, sameRun);
}

// Drawings and archives of other releases hold the items in this order.
TEST(EdgeProfiles, ItemsKeepTheirPlaces) {
    constexpr short D = XCode::Distance, S = XCode::Short;
    struct {
        int kind;
        ResbufList items;
        // For kinds 1 to 6 this is eight bytes a distance, four a short and four more: kind 1 has
        // 4 * 8 + 3 * 4 + 4 = 48.
        int archived; // bytes
    } cases[] = {
        {1, {{D, 0.}, {D, 4.}, {D, 1.}, {D, 2.}, {S, 0}, {S, 3}, {S, 1}}, 48},
        {2, {{D, 0.}, {D, 4.}, {D, 1.}, {D, 2.}, {D, 3.}, {S, 0}, {S, 2}, {S, 1}}, 56},
        {3, {{D, 0.}, {D, 4.}, {D, 5.}, {S, 0}, {S, 1}, {S, 1}}, 40},
        {4, {{D, 0.}, {D, 5.}, {D, 1.}, {D, 2.}, {D, 3.}, {D, 4.}, {S, 0}, {S, 1}, {S, 1}}, 64},
        {5, {{D, 0.}, {D, 5.}, {D, 0.}, {D, 0.}, {D, 50.}, {D, 2.}, {S, 0}, {S, 1}, {S, 1}}, 64},
        {6, {{D, 3.}, {D, 5.}, {D, 4.}, {S, 0}, {S, 1}}, 36},
        {7,
         {{D, 0.},
          {S, 0},
          {XCode::Point, AcGePoint3d{1, 2, 3}},
          {S, 2},
          {D, 9.},
          {S, 3},
          {S, 1},
          {S, 1},
          {S, 1},
          {S, 12}},
         76},
    };
    SealEdge_Data data = everyKind();
    for (const auto& c : cases) {
        SealEdge& profile = *data.segments[c.kind].Profile();
        EXPECT_EQ(profile.PreparexData(), c.items) << c.kind;
        Archive ar;
        profile.Serialize(ar);
        EXPECT_EQ(ar.content().size(), c.archived) << c.kind;
    }
}

TEST(EdgeData, BoardKeepsItsBands) {
    const SealEdge_Data data = everyKind();
    const ResbufList list = data.PreparexData();
    SealEdge_Data read;
    XDataReader reader(list);
    // PreparexData puts two items in front that ReadxData doesn't expect, so the caller has to
    // step over them.
    reader.skip(2);
    ASSERT_TRUE(read.ReadxData(reader, 4));
    // Reading must use up exactly its own items, since one too few or too many would shift
    // whatever follows in a list.
    EXPECT_TRUE(reader.atEnd());
    EXPECT_TRUE(sameBanding(read, data));
    EXPECT_EQ(read.PreparexData(), list);
}

TEST(EdgeData, DamagedListsAreRefused) {
    const SealEdge_Data before;
    const ResbufList list = everyKind().PreparexData();
    // The first two items are skipped before reading, so damage starts at the third. One copy ends
    // before the item at length, the other has a handle in its place, a type that stands nowhere
    // in the list.
    for (size_t length = 2; length < list.size(); ++length) {
        ResbufList cut(list.begin(), list.begin() + length), foreign = list;
        foreign[length] = {XCode::Handle, "2A"};
        for (const ResbufList* damaged : {&cut, &foreign}) {
            SealEdge_Data data = before;
            XDataReader reader(*damaged);
            reader.skip(2);
            EXPECT_FALSE(data.ReadxData(reader, 4)) << length;
            // A failed read may not leave half of the new segments behind, however late the damage
            // comes.
            EXPECT_TRUE(sameBanding(data, before)) << length;
        }
    }
}

TEST(EdgeData, ArchiveKeepsItsBands) {
    SealEdge_Data data = everyKind();
    Archive out;
    data.Serialize(out);
    SealEdge_Data read;
    // Serialize works both ways: an empty archive is written to, and one made from content is
    // read.
    Archive in(out.content());
    read.Serialize(in);
    EXPECT_TRUE(in.ok() && in.atEnd());
    EXPECT_TRUE(sameBanding(read, data));

    SealEdge_Data untouched;
    // Without its last byte the archive fails only at the very end, when nearly everything has
    // been read, and still nothing may be taken over.
    Archive cut(out.content().chopped(1));
    untouched.Serialize(cut);
    EXPECT_FALSE(cut.ok());
    EXPECT_TRUE(sameBanding(untouched, SealEdge_Data()));
}

// Lists of older releases: kinds 2 and 6 as they were stored by the first one, four edges that become fewer
// segments.
TEST(EdgeData, OldListsAreRead) {
    ResbufList first;
    first.push_back({XCode::Short, 2});
    for (double value : {0.0, 4.0, 20.0}) // spacer, radius, height
        first.push_back({XCode::Distance, value});
    // The first three zeros still belong to kind 2. The 6 stands alone, since a strip had no items
    // of its own then, and the two zeros after it are bare edges that give no segment.
    for (int value : {0, 0, 0, 6, 0, 0}) // flags; then a strip and two edges without a band
        first.push_back({XCode::Short, value});
    XDataReader reader(first);
    SealEdge_Data data;
    ASSERT_TRUE(data.ReadxData(reader, 1));
    EXPECT_TRUE(reader.atEnd());
    ASSERT_EQ(data.segments.size(), 2u);
    EXPECT_EQ(data.segments[0].styles.style2.R2, 4);
    EXPECT_EQ(data.segments[1].from, 1); // one segment an edge, in their order

    // Which edges become one segment: kinds of the four edges, and what they make.
    struct {
        // Neighbours with the same band join, also across the last vertex: kinds 3, 3, 0, 3 band
        // the edges 3, 0 and 1, which makes one run from 3 to 2. Four equal edges make a run from
        // 0 to 0, and kinds that alternate stay four segments.
        std::array<int, 4> kinds;
        std::vector<std::array<int, 3>> segments; // from, to, kind
    } cases[] = {
        {{3, 3, 0, 3}, {{3, 2, 3}}}, {{0, 0, 0, 0}, {}},
        {{3, 3, 3, 3}, {{0, 0, 3}}}, {{3, 5, 5, 3}, {{3, 1, 3}, {1, 3, 5}}},
        {{0, 3, 3, 3}, {{1, 0, 3}}}, {{3, 5, 3, 5}, {{0, 1, 3}, {1, 2, 5}, {2, 3, 3}, {3, 0, 5}}},
    };
    for (const auto& c : cases) {
        // The last of these three items is the number of segments that follow.
        ResbufList list{{XCode::Short, 0}, {XCode::Short, 1}, {XCode::Short, 4}};
        for (int i = 0; i < 4; ++i) {
            tagOneSegEdgeData s;
            s.kind = c.kinds[i];
            list.push_back({XCode::Short, s.kind});
            // A segment without a band has no profile and puts no items between its kind and its
            // vertices.
            if (s.Profile()) {
                const ResbufList items = s.Profile()->PreparexData();
                list.insert(list.end(), items.begin(), items.end());
            }
            list.push_back({XCode::Short, i});
            list.push_back({XCode::Short, (i + 1) % 4});
        }
        XDataReader p(list);
        // The same data takes every list, so ReadxData has to replace the old segments and not add
        // to them.
        ASSERT_TRUE(data.ReadxData(p, 3));
        std::vector<std::array<int, 3>> segments;
        for (const auto& s : data.segments)
            segments.push_back({s.from, s.to, s.kind});
        EXPECT_EQ(segments, c.segments);
    }
}

TEST(EdgeData, FindsTheSegmentOfAnEdge) {
    SealEdge_Data data;
    EXPECT_EQ(data.GetIndexInEdgeArray(3), 3);
    EXPECT_FALSE(data.HaveSealEdge() || data.OneLoop());
    data.segments.resize(2);
    // The first run goes over the end of the outline and holds the edges 3 and 0; the second holds
    // 1 and 2.
    data.segments[0].from = 3, data.segments[0].to = 1;
    data.segments[1].from = 1, data.segments[1].to = 3;
    for (auto [vertex, segment] : {std::pair{0, 0}, {1, 1}, {2, 1}, {3, 0}})
        EXPECT_EQ(data.GetIndexInEdgeArray(vertex), segment) << vertex;
    // With the second run gone, nothing covers edge 1.
    data.segments.resize(1);
    EXPECT_EQ(data.GetIndexInEdgeArray(1), -1);
    data.segments[0].to = 3;
    EXPECT_TRUE(data.OneLoop());
    // One loop holds every edge, so even an index beyond the outline finds segment 0.
    EXPECT_EQ(data.GetIndexInEdgeArray(7), 0);
}

TEST(EdgeData, ClosedCurvesHaveOneBand) {
    SealEdge_Data data;
    data.segments.resize(3);
    data.segments[0].kind = kSealOneRound;
    data.segments[2].kind = kSealTwoRound;
    // The copy has to be taken first, because AssertDataValid removes the segment without a band
    // from data itself.
    SealEdge_Data circle = data;
    data.AssertDataValid(false);
    EXPECT_EQ(data.segments.size(), 2u);
    circle.AssertDataValid(true);
    ASSERT_EQ(circle.segments.size(), 1u);
    // Of several bands on a closed curve the first one stays and is stretched all round.
    EXPECT_EQ(circle.segments[0].kind, kSealOneRound);
    EXPECT_TRUE(circle.OneLoop());
}

TEST(EdgeData, JointsCompareWhatMatters) {
    CEdge_Connect a, b;
    b.H1 = 2;
    // H1 differs between the two, but counts only for type 2.
    for (auto [type, equal] : {std::pair{0, true}, {1, true}, {2, false}, {3, true}, {4, true}}) {
        a.type = b.type = type;
        EXPECT_EQ(a == b, equal) << type;
    }
    // Both joints still have type 4 from the end of the loop, and for that type L does count.
    b.L = 1;
    EXPECT_FALSE(a == b);
}

} // namespace
