// Entities, blocks, groups and data as the commands use them.

#include "platform/drawing/cloning.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/matrix.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::unique_ptr<AcDbLine> line(double x) {
    return std::make_unique<AcDbLine>(AcGePoint3d{x, 0, 0}, AcGePoint3d{x, 100, 0});
}

struct Drawing : testing::Test {
    AcDbDatabase drawing;
    Drawing() { drawing.registerApplication("BOARD"); }

    AcDbObjectId boxBlock(const QString& name, double length) {
        AcDbObjectId block = drawing.addBlock(name);
        AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(
            std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{length, 200, 18}));
        return block;
    }
    void expectExtents(AcDbObjectId id, const AcGePoint3d& min, const AcGePoint3d& max) {
        AcDbExtents extents;
        ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(extents));
        EXPECT_TRUE(extents.minPoint.isEqualTo(min, {1e-9, 1e-9}))
            << testing::PrintToString(extents.minPoint);
        EXPECT_TRUE(extents.maxPoint.isEqualTo(max, {1e-9, 1e-9}))
            << testing::PrintToString(extents.maxPoint);
    }
};

TEST_F(Drawing, DataOfApplicationsStandsApart) {
    auto entity = line(0);
    drawing.registerApplication("EDGE");
    AcDbObjectId id = drawing.append(std::move(entity));
    AcDbObjectPointer<AcDbEntity> open(id, AcDb::kForWrite);
    EXPECT_TRUE(open->setXData({{1001, "BOARD"}, {1005, ""}, {1040, 1.5}}));
    EXPECT_TRUE(open->setXData({{1001, "Edge"}, {1000, "x"}}));
    EXPECT_FALSE(open->setXData({{1001, "NOBODY"}, {1070, 1}}));
    EXPECT_FALSE(open->setXData({{1000, "BOARD"}}));
    EXPECT_FALSE(open->setXData({}));
    EXPECT_EQ(open->xData("board").size(), 3u);
    EXPECT_THAT(drawing.entitiesWithXData("edge"), ElementsAre(id));
    EXPECT_TRUE(open->setXData({{1001, "EDGE"}}));
    EXPECT_THAT(drawing.entitiesWithXData("EDGE"), IsEmpty());
    EXPECT_THAT(drawing.entitiesWithXData("BOARD"), ElementsAre(id));
    XDataReader reader(open->xData("BOARD"));
    reader.skip();
    EXPECT_EQ(reader.text(XCode::Handle), "");
    EXPECT_EQ(reader.real(), 1.5);
    EXPECT_TRUE(reader.ok() && reader.atEnd());
    EXPECT_EQ(reader.integer(), 0);
    EXPECT_FALSE(reader.ok());
}

TEST_F(Drawing, WorldPointsAndLengthsFollowTheirEntity) {
    const double quarter = std::numbers::pi / 2;
    struct Case {
        const char* what;
        AcGeMatrix3d matrix;
        AcGePoint3d point;
        double length;
    };
    const Case cases[] = {
        {"move", AcGeMatrix3d::translation({10, 20, 30}), {11, 22, 33}, 5},
        {"turn", AcGeMatrix3d::rotation(quarter, {0, 0, 1}), {-2, 1, 3}, 5},
        {"mirror", AcGeMatrix3d::mirroring({}, {1, 0, 0}), {-1, 2, 3}, 5},
        {"scale", AcGeMatrix3d::scaling(2.0), {2, 4, 6}, 10},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        AcDbObjectId block = boxBlock("*U", 100);
        AcDbObjectId id = drawing.append(std::make_unique<AcDbBlockReference>(block));
        const AcGePoint3d point{1, 2, 3};
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)
            ->setXData({{1001, "BOARD"}, {1010, point}, {1011, point}, {1040, 5.0}, {1042, 5.0}});
        AcDbObjectId copy = drawing.cloneWithMatrix(id, c.matrix);
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->transformBy(c.matrix);
        for (AcDbObjectId moved : {id, copy}) {
            XDataReader reader(AcDbObjectPointer<AcDbEntity>(moved)->xData("BOARD"));
            reader.skip();
            EXPECT_EQ(reader.point(XCode::Point), point);
            EXPECT_EQ(reader.point(), c.point);
            EXPECT_EQ(reader.real(), 5);
            EXPECT_DOUBLE_EQ(reader.real(XCode::Distance), c.length);
            EXPECT_TRUE(reader.ok());
        }
    }
}

TEST_F(Drawing, EntitiesComeInTheOrderOfTheirMaking) {
    AcDbObjectId a = drawing.append(line(1)), b = drawing.append(line(2)), c = drawing.append(line(3));
    EXPECT_TRUE(drawing.erase(c));
    EXPECT_FALSE(drawing.erase(c));
    EXPECT_EQ(drawing.lastEntity(), b);
    EXPECT_EQ(drawing.entitiesAfter({}), (AcDbObjectIdArray{a, b}));
    EXPECT_EQ(drawing.entitiesAfter(a), AcDbObjectIdArray{b});
    EXPECT_TRUE(drawing.entitiesAfter(b).empty());
    EXPECT_EQ(drawing.objectByHandle(b.handle()), b);
    for (const char* stale : {"", "xyz", "FFFFFF", "-1"})
        EXPECT_TRUE(drawing.objectByHandle(stale).isNull()) << stale;
    EXPECT_TRUE(drawing.objectByHandle(c.handle()).isNull());

    AcDbObjectId block = drawing.addBlock("*U");
    AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(line(0));
    AcDbObjectIdArray copies = drawing.deepClone({b, c, a}, block);
    ASSERT_EQ(copies.size(), 2u);
    AcDbObjectIdArray all = AcDbObjectPointer<AcDbBlockTableRecord>(block)->entities();
    ASSERT_EQ(all.size(), 3u);
    for (int i : {0, 1, 2})
        EXPECT_EQ(AcDbObjectPointer<AcDbLine>(all[i])->startPoint.x, (std::vector<double>{0, 2, 1})[i]);
}

TEST_F(Drawing, ACopiedHandleNamesTheCopy) {
    AcDbObjectId door = drawing.append(line(1)), board = drawing.append(line(2)),
                 other = drawing.append(line(3));
    AcDbObjectPointer<AcDbEntity>(door, AcDb::kForWrite)
        ->setXData({{1001, "BOARD"}, {1005, board.handle()}, {1005, other.handle()}, {1005, "none"}});
    AcDbObjectIdArray copies = drawing.deepClone({door, board}, drawing.modelSpace());
    XDataReader reader(AcDbObjectPointer<AcDbEntity>(copies[0])->xData("BOARD"));
    reader.skip();
    EXPECT_EQ(reader.text(XCode::Handle), copies[1].handle());
    EXPECT_EQ(reader.text(XCode::Handle), other.handle());
    EXPECT_EQ(reader.text(XCode::Handle), "none");
}

TEST_F(Drawing, ExtentsOfAReferenceLeaveOutWhatIsNotSeen) {
    AcDbObjectId block = boxBlock("*U", 600);
    drawing.addLayer("Hidden", true);
    auto far = line(5000);
    ASSERT_FALSE(far->setLayer("Hidden")); // the working drawing has no such layer
    AcDbObjectId id = AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(std::move(far));
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setLayer("hidden"));
    id = AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(line(-700));
    AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setVisibility(AcDb::kInvisible);

    AcDbObjectId reference =
        drawing.append(std::make_unique<AcDbBlockReference>(block, AcGePoint3d{10, 0, 0}));
    expectExtents(reference, {10, 0, 0}, {610, 200, 18});
    AcDbObjectPointer<AcDbEntity>(reference, AcDb::kForWrite)
        ->transformBy(AcGeMatrix3d::rotation(std::numbers::pi / 2, {0, 0, 1}));
    expectExtents(reference, {-200, 10, 0}, {0, 610, 18});
    // Turned by any angle it is the line that counts, not the box about it.
    AcDbObjectPointer<AcDbEntity>(reference, AcDb::kForWrite)
        ->transformBy(
            AcGeMatrix3d::rotation(-std::numbers::pi / 2 - std::atan2(200, 600), {0, 0, 1}, {0, 10, 0}));
    expectExtents(reference, {0, 10, 0}, {std::hypot(200, 600), 10, 18});
}

TEST_F(Drawing, AReferenceTakesEveryStraightMatrix) {
    AcDbObjectId block = drawing.addBlock("box", {5, 6, 7});
    AcDbBlockReference reference(block, {1, 2, 3});
    const AcGeMatrix3d moves[] = {
        AcGeMatrix3d::mirroring({4, 0, 0}, {1, 0, 0}),     AcGeMatrix3d::mirroring({0, 0, 9}, {0, 0, 1}),
        AcGeMatrix3d::rotation(1, {1, 2, 3}, {7, 8, 9}),   AcGeMatrix3d::scaling(AcGeScale3d{1, 1, 3}),
        AcGeMatrix3d::rotation(2, {0, 1, 0}, {0, 100, 0}),
    };
    AcGeMatrix3d expected = reference.blockTransform();
    EXPECT_EQ((expected * AcGePoint3d{5, 6, 7}), (AcGePoint3d{1, 2, 3}));
    for (const AcGeMatrix3d& move : moves) {
        if (!reference.transformBy(move))
            continue;
        expected = move * expected;
        for (const AcGePoint3d& p : {AcGePoint3d{}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}})
            EXPECT_LT((reference.blockTransform() * p).distanceTo(expected * p), 1e-9);
    }
    AcGeMatrix3d skewed;
    skewed.entry[0][1] = 1;
    EXPECT_FALSE(reference.transformBy(skewed));
}

TEST_F(Drawing, ExplodeGivesThePartsAtTheirPlace) {
    AcDbObjectId block = drawing.addBlock("part");
    auto circle = std::make_unique<AcDbCircle>(AcGePoint3d{10, 0, 0}, AcGeVector3d{0, 0, 1}, 5);
    auto outline = std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{0, 0}, 0}, {{10, 0}, 1}, {{10, 10}, 0}}, true);
    EntityList segments = outline->explode();
    ASSERT_EQ(segments.size(), 3u);
    EXPECT_EQ(segments[0]->className(), "AcDbLine");
    ASSERT_EQ(segments[1]->className(), "AcDbArc");
    EXPECT_NEAR(static_cast<AcDbArc&>(*segments[1]).radius, 5, 1e-9);
    AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(std::move(circle));
    AcDbBlockReference reference(block, {100, 0, 0});
    reference.scale = {1, 2, 1};
    EntityList parts = reference.explode();
    ASSERT_EQ(parts.size(), 1u);
    EXPECT_EQ(parts[0]->className(), "AcDbEllipse");
    AcDbExtents extents;
    parts[0]->getGeomExtents(extents);
    EXPECT_NEAR(extents.minPoint.x, 105, 1e-9);
    EXPECT_NEAR(extents.maxPoint.y, 10, 1e-9);
}

TEST_F(Drawing, GroupsKeepTheirMembersInOrder) {
    AcDbObjectId a = drawing.append(line(1)), b = drawing.append(line(2)), c = drawing.append(line(3));
    AcDbObjectId own = drawing.addGroup(""), unit = drawing.addGroup("*GroupName", "unit");
    EXPECT_NE(own, unit);
    for (AcDbObjectId id : {c, a, b, a})
        AcDbObjectPointer<AcDbGroup>(unit, AcDb::kForWrite)->append(id);
    AcDbObjectPointer<AcDbGroup>(own, AcDb::kForWrite)->append(a);
    EXPECT_THAT(AcDbObjectPointer<AcDbGroup>(unit)->entities(), ElementsAre(c, a, b));
    EXPECT_THAT(drawing.groupsOf(a), ElementsAre(own, unit));
    drawing.erase(c);
    EXPECT_THAT(AcDbObjectPointer<AcDbGroup>(unit)->entities(), ElementsAre(a, b));
    AcDbObjectPointer<AcDbGroup>(unit, AcDb::kForWrite)->remove(a);
    EXPECT_THAT(drawing.groupsOf(a), ElementsAre(own));
    drawing.erase(own);
    EXPECT_THAT(drawing.groupsOf(a), IsEmpty());
}

TEST_F(Drawing, PurgeTakesBlocksThatOnlyUnusedOnesShow) {
    AcDbObjectId inner = boxBlock("*U", 1), outer = drawing.addBlock("*U"), named = boxBlock("door", 1);
    AcDbObjectPointer<AcDbBlockTableRecord>(outer)->append(std::make_unique<AcDbBlockReference>(inner));
    AcDbObjectId reference = drawing.append(std::make_unique<AcDbBlockReference>(outer));
    EXPECT_EQ(drawing.purgeBlocks(true), 0);
    drawing.erase(reference);
    EXPECT_EQ(drawing.purgeBlocks(true), 2);
    EXPECT_TRUE(inner.isErased() && outer.isErased());
    EXPECT_EQ(drawing.findBlock("DOOR"), named);
    EXPECT_EQ(drawing.purgeBlocks(false), 1);
    EXPECT_FALSE(drawing.modelSpace().isErased());
}

TEST_F(Drawing, AnotherDrawingComesInWithAllThatItRefersTo) {
    AcDbObjectId block = boxBlock("*U", 600);
    drawing.addLayer("Hidden", true);
    AcDbObjectId reference = drawing.append(std::make_unique<AcDbBlockReference>(block));
    AcDbObjectPointer<AcDbEntity> board(reference, AcDb::kForWrite);
    board->setLayer("Hidden");
    board->setXData({{1001, "BOARD"}, {1011, AcGePoint3d{1, 0, 0}}});
    AcDbObjectPointer<AcDbGroup> group(drawing.addGroup("", "own"), AcDb::kForWrite);
    group->setXData({{1001, "BOARD"}, {1070, 1}});
    group->append(reference);
    std::unique_ptr<AcDbDatabase> part = drawing.wblock({reference}, {0, 0, 5});

    AcDbDatabase other;
    other.addBlock("*U"); // so that numbers of anonymous blocks meet
    AcDbObjectIdArray copies = other.insertExploded(*part, AcGeMatrix3d::translation({0, 100, 0}));
    ASSERT_EQ(copies.size(), 1u);
    expectExtents(copies[0], {0, 100, -5}, {600, 300, 13});
    EXPECT_TRUE(other.isLayerFrozen("Hidden"));
    EXPECT_EQ(other.entitiesWithXData("board"), copies);
    XDataReader reader(AcDbObjectPointer<AcDbEntity>(copies[0])->xData("BOARD"));
    reader.skip();
    EXPECT_EQ(reader.point(), (AcGePoint3d{1, 100, -5}));
    ASSERT_EQ(other.groupsOf(copies[0]).size(), 1u);
    EXPECT_TRUE(AcDbObjectPointer<AcDbGroup>(other.groups()[0])->hasXData("BOARD"));

    AcDbObjectPointer<AcDbLayerTableRecord>(other.findLayer("Hidden"), AcDb::kForWrite)->frozen = false;
    AcDbObjectId asBlock = other.insert("cabinet", *part);
    AcDbObjectId placed = other.append(std::make_unique<AcDbBlockReference>(asBlock, AcGePoint3d{0, 0, 100}));
    expectExtents(placed, {0, 0, 95}, {600, 200, 113});
}

TEST_F(Drawing, BlocksOfOneNameStayApartUnlessTheyLookTheSame) {
    AcDbDatabase other;
    other.addLayer("W");
    AcDbObjectIdArray blocks;
    for (const double x : {600, 800, 600, 800}) {
        AcDbDatabase room;
        auto dashes = std::make_unique<AcDbLinetypeTableRecord>();
        auto style = std::make_unique<AcDbDimStyleTableRecord>();
        dashes->name = style->name = "own";
        style->variables["DIMTXT"] = x / 100;
        room.addRecord(std::move(dashes));
        // What a layer looks like here doesn't count there.
        AcDbObjectPointer<AcDbLayerTableRecord>(room.addLayer("W"), AcDb::kForWrite)->linetype = "own";
        auto edge = line(x);
        edge->setLayer("W");
        auto width = std::make_unique<AcDbAlignedDimension>();
        width->xLine2Point = {100, 0, 0};
        width->dimensionStyle = room.addRecord(std::move(style));

        const AcDbObjectId sink = room.addBlock("sink"), top = room.addBlock("top");
        AcDbObjectPointer<AcDbBlockTableRecord>(sink, AcDb::kForWrite)->append(std::move(edge));
        AcDbObjectPointer<AcDbBlockTableRecord>(top, AcDb::kForWrite)
            ->append(std::make_unique<AcDbBlockReference>(sink));
        AcDbObjectPointer<AcDbBlockTableRecord>(top, AcDb::kForWrite)->append(std::move(width));
        room.append(std::make_unique<AcDbBlockReference>(top));
        blocks.push_back(AcDbObjectPointer<AcDbBlockReference>(other.insertExploded(room, {}).at(0))->block);
    }
    EXPECT_EQ(blocks[0], blocks[2]);
    EXPECT_EQ(blocks[1], blocks[3]);
    AcDbExtents first, second;
    AcDbObjectPointer<AcDbEntity>(other.entities()[0])->getGeomExtents(first);
    AcDbObjectPointer<AcDbEntity>(other.entities()[1])->getGeomExtents(second);
    EXPECT_EQ(first.maxPoint.x, 600);
    EXPECT_EQ(second.maxPoint.x, 800);
}

TEST_F(Drawing, GroupsComeOutOfTheBlocksThatADrawingWasPutInto) {
    const AcDbObjectId a = drawing.append(line(1)), b = drawing.append(line(2)), c = drawing.append(line(3));
    const std::pair<const char*, AcDbObjectIdArray> groups[] = {{"own", {a, b}}, {"unit", {c, a, b}}};
    for (const auto& [description, members] : groups) {
        AcDbObjectPointer<AcDbGroup> group(drawing.addGroup("", description), AcDb::kForWrite);
        for (AcDbObjectId member : members)
            group->append(member);
    }
    const auto expectGroups = [](AcDbDatabase& where, AcDbObjectId lastPiece) {
        AcDbObjectIdArray found = where.groupsOf(lastPiece);
        ASSERT_EQ(found.size(), 1u);
        const AcDbObjectIdArray members = AcDbObjectPointer<AcDbGroup>(found[0])->entities();
        ASSERT_EQ(members.size(), 3u);
        EXPECT_EQ(members[0], lastPiece);
        found = where.groupsOf(members[1]);
        ASSERT_EQ(found.size(), 2u);
        EXPECT_EQ(AcDbObjectPointer<AcDbGroup>(found[0])->description, "own");
    };
    AcDbDatabase other;
    const AcDbObjectId inner = other.insert("inner", drawing);
    other.append(std::make_unique<AcDbBlockReference>(inner));
    AcDbDatabase outermost;
    const AcDbObjectId outer = outermost.insert("outer", other);
    for (int round = 0; round < 2; ++round) { // each piece of the block that holds another, then its own
        ASSERT_TRUE(appendPieces(outermost, AcDbBlockReference(outer)));
        const AcDbObjectId reference = outermost.lastEntity();
        ASSERT_TRUE(appendPieces(outermost, *AcDbObjectPointer<AcDbBlockReference>(reference)));
        expectGroups(outermost, outermost.lastEntity());
    }
}

TEST_F(Drawing, IdsOfAClosedDrawingNameNothing) {
    auto former = AcDbDatabase::replaceWorking(nullptr);
    AcDbObjectId id = AcDbDatabase::working().append(line(1));
    AcDbDatabase::replaceWorking(std::move(former));
    EXPECT_TRUE(id.isErased());
    EXPECT_FALSE(AcDbObjectPointer<AcDbLine>(id));
    EXPECT_EQ(id.database(), nullptr);
}

} // namespace
