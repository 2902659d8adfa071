// Drawings as files: what is saved comes back equal, and what is damaged is refused, and what others wrote is
// kept.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/part_hooks.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solids.h"
#include "tests/support/describe.h"
#include "tests/support/entity_sizes.h"

#include <csignal>
#include <cstring>
#include <fstream>
#include <gmock/gmock.h>
#include <QFile>
#include <QTemporaryDir>
#include <QtEndian>
#include <sys/resource.h>

namespace {

struct Files : testing::Test {
    QTemporaryDir folder;
    QString path = folder.filePath("drawing.dxf");
    AcDbDatabase drawing;

    AcDbObjectId model(std::unique_ptr<AcDbEntity> entity) { return drawing.append(std::move(entity)); }

    QByteArray content() const {
        QFile file(path);
        file.open(QIODevice::ReadOnly);
        return file.readAll();
    }
    std::unique_ptr<AcDbDatabase> readBack(const QByteArray& bytes, QString* message = nullptr) const {
        QFile file(folder.filePath("changed.dxf"));
        file.open(QIODevice::WriteOnly | QIODevice::Truncate);
        file.write(bytes);
        file.close();
        return AcDbDatabase::read(file.fileName(), message);
    }

    static QByteArray section(const char* name, const QByteArray& groups) {
        return "0\nSECTION\n2\n" + QByteArray(name) + '\n' + groups + "0\nENDSEC\n";
    }
    static QByteArray block(const QByteArray& name, const QByteArray& entities) {
        return "0\nBLOCK\n2\n" + name + '\n' + entities + "0\nENDBLK\n";
    }

    // One of everything.
    void fill() {
        for (const char* application : {"KIV_FURPART", "BOARD_EDGE"})
            drawing.registerApplication(application);
        drawing.addLayer("基板");
        drawing.addLayer("Hidden", true);
        drawing.setCurrentLayer("基板");
        AcDbObjectPointer<AcDbLayerTableRecord> layer(drawing.findLayer("基板"), AcDb::kForWrite);
        layer->linetype = "Center";
        layer->otherFlags = 4;
        layer->isPrinted = 0;
        drawing.setOrthomode(true);

        auto style = std::make_unique<AcDbTextStyleTableRecord>();
        style->name = "TTFONTSTYLE";
        style->typeface = "細明體";
        drawing.addRecord(std::move(style));
        auto dimensions = std::make_unique<AcDbDimStyleTableRecord>();
        dimensions->name = "KIV_DIMSTYLE";
        dimensions->variables = {{"DIMTXT", 30}, {"DIMTAD", 1}, {"DIMSCALE", 1.25}};
        dimensions->textStyle = "TTFONTSTYLE";
        drawing.setCurrentDimensionStyle(drawing.addRecord(std::move(dimensions)));

        AcDbObjectId block = drawing.addBlock("*U", {1, 2, 3});
        AcDbObjectPointer<AcDbBlockTableRecord> content(block);
        auto solid = std::make_unique<AcDb3dSolid>();
        solid->createBox(600, 400, 18);
        AcDb3dSolid hole;
        hole.createCylinder(40, 4);
        solid->booleanOper(AcDb::kBoolSubtract, hole);
        AcDb3dSolid copy = *solid;
        content->append(std::move(solid));
        copy.transformBy(AcGeMatrix3d::translation({0, 0, 1000 / 3.0}));
        content->append(std::make_unique<AcDb3dSolid>(copy));
        content->append(std::make_unique<AcDb3dSolid>()); // one of which nothing is left
        content->append(std::make_unique<AcDbPoint>(AcGePoint3d{0.1, 0.2, 0.3}));
        AcDbPolyline square({{{0, 0}, 0}, {{10, 0}, 0.1}, {{10, 10}, 0}, {{0, 10}, -1}}, true);
        content->append(AcDbRegion::createFromCurves({&square}));
        auto definition = std::make_unique<AcDbAttributeDefinition>();
        definition->tag = "length";
        definition->textString = "600";
        definition->prompt = "長度";
        content->append(std::move(definition));

        auto reference = std::make_unique<AcDbBlockReference>(block, AcGePoint3d{1e-3, 1 / 3.0, 1e6});
        reference->transformBy(AcGeMatrix3d::rotation(1, {1, 1, 0}));
        reference->transformBy(AcGeMatrix3d::mirroring({5, 0, 0}, {1, 0, 0}));
        reference->addAttributes();
        AcDbObjectId board = model(std::move(reference));
        QString longText = QString("長") + QString("一行很長的材料說明 ").repeated(60) + "\n^J第二行^";
        AcDbObjectPointer<AcDbEntity>(board, AcDb::kForWrite)
            ->setXData({{1001, "KIV_FURPART"},
                        {1000, "FurniturePart"},
                        {1000, longText},
                        {1000, " 前後空格 "},
                        {1000, ""},
                        {1005, ""},
                        {1005, "short text"},
                        {1005, board.handle()},
                        {1010, AcGePoint3d{1 / 3.0, 0, -1e-7}},
                        {1011, AcGePoint3d{0.1, 1e300, 2}},
                        {1040, 0.1},
                        {1042, 18.0},
                        {1070, -5},
                        {1071, 123456789}});

        model(std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 0}, AcGePoint3d{1 / 3.0, 1, 1}));
        auto circle = std::make_unique<AcDbCircle>(AcGePoint3d{1, 2, 3}, AcGeVector3d{1, 0, 0}, 4);
        circle->thickness = -7;
        circle->setColorIndex(0);
        model(std::move(circle));
        model(std::make_unique<AcDbArc>(AcGePoint3d{1, 2, 3}, AcGeVector3d{0, 0, 1}, 4, 1, 2));
        model(std::make_unique<AcDbEllipse>(AcGePoint3d{1, 2, 3}, AcGeVector3d{0, 0, 1},
                                            AcGeVector3d{5, 0, 0}, 0.5));
        auto spline = std::make_unique<AcDbSpline>();
        spline->controlPoints = {{0, 0, 0}, {1, 5, 0}, {5, 5, 0}, {9, 0, 0}};
        spline->knots = {0, 0, 0, 0, 1, 1, 1, 1};
        model(std::move(spline));
        auto outline = std::make_unique<AcDbPolyline>(square);
        outline->elevation = 9;
        outline->normal = {0, -1, 0};
        outline->setLinetype("Dashed");
        outline->setLinetypeScale(2);
        outline->setVisibility(AcDb::kInvisible);
        model(std::move(outline));
        model(std::make_unique<AcDb3dPolyline>(std::vector<AcGePoint3d>{{0, 0, 0}, {0, 0, 5}, {5, 0, 5}}));
        auto text = std::make_unique<AcDbText>();
        text->textString = "厚 18%%d";
        text->textStyle = "TTFONTSTYLE";
        text->alignmentPoint = {3, 3, 3};
        text->horizontalMode = AcDb::kTextCenter;
        text->widthFactor = 0.7;
        model(std::move(text));
        auto face = std::make_unique<AcDbFace>();
        face->vertices[2] = {1, 1, 1};
        model(std::move(face));
        auto dimension = std::make_unique<AcDbAlignedDimension>();
        dimension->xLine2Point = {600, 0, 0};
        dimension->dimLinePoint = {300, 50, 0};
        dimension->dimensionText = "600";
        dimension->dimensionStyle = drawing.currentDimensionStyle();
        model(std::move(dimension));
        auto radius = std::make_unique<AcDbRadialDimension>();
        radius->chordPoint = {5, 0, 0};
        model(std::move(radius));
        drawing.erase(model(std::make_unique<AcDbPoint>()));

        AcDbObjectPointer<AcDbGroup> second(drawing.addGroup("", "second"), AcDb::kForWrite);
        AcDbObjectPointer<AcDbGroup> first(drawing.addGroup("抽屜"), AcDb::kForWrite);
        AcDbObjectIdArray entities = drawing.entities();
        for (int i : {3, 0, 1})
            second->append(entities[i]);
        first->append(board);
        first->selectable = false;
        first->setXData({{1001, "KIV_FURPART"}, {1070, 1}});
    }
};

TEST_F(Files, ADrawingComesBackEqual) {
    fill();
    QString message;
    ASSERT_TRUE(drawing.save(path, &message)) << message.toStdString();
    EXPECT_FALSE(drawing.isModified());
    std::unique_ptr<AcDbDatabase> again = AcDbDatabase::read(path, &message);
    ASSERT_TRUE(again) << message.toStdString();
    EXPECT_THAT(describe(*again), testing::ElementsAreArray(describe(drawing)));
    EXPECT_FALSE(again->undo());
    EXPECT_FALSE(again->isModified());

    // A handle is never given again, also not after the file was written by way of a copy.
    AcDbObjectId next = again->append(std::make_unique<AcDbPoint>());
    EXPECT_TRUE(drawing.objectByHandle(next.handle()).isNull());
    EXPECT_EQ(next.handle(), drawing.append(std::make_unique<AcDbPoint>()).handle());

    QByteArray first = content();
    EXPECT_TRUE(first.contains("$INSUNITS\n70\n4\n")); // millimetres, for others
    again->erase(next);
    again = AcDbDatabase::read(path);
    ASSERT_TRUE(again->save(path));
    again = AcDbDatabase::read(path);
    ASSERT_TRUE(again->save(path));
    EXPECT_NEAR(content().size(), first.size(), first.size() / 100);
}

TEST_F(Files, ABrokenNumberSpoilsOnlyItsEntity) {
    const AcDbObjectId good = model(std::make_unique<AcDbPoint>(AcGePoint3d{1, 2, 3}));
    for (double broken : {std::nan(""), HUGE_VAL, 1e150})
        model(std::make_unique<AcDbLine>(AcGePoint3d{broken, 0, 0}, AcGePoint3d{1, 1, 1}));
    ASSERT_TRUE(drawing.save(path));
    const auto read = AcDbDatabase::read(path);
    ASSERT_TRUE(read);
    const AcDbObjectPointer<AcDbPoint> point(read->objectByHandle(good.handle()));
    ASSERT_TRUE(point);
    EXPECT_TRUE(point->position.isEqualTo({1, 2, 3}));
}

TEST_F(Files, CopiesOfASolidAreWrittenOnce) {
    fill();
    AcDbDatabase one, many;
    auto solid = std::make_unique<AcDb3dSolid>();
    solid->createSphere(100);
    ASSERT_TRUE(one.append(std::make_unique<AcDb3dSolid>(*solid)).database());
    for (int i = 0; i < 3; ++i) {
        solid->transformBy(AcGeMatrix3d::translation({250, 0, 0}));
        many.append(std::make_unique<AcDb3dSolid>(*solid));
    }
    ASSERT_TRUE(many.save(path));
    EXPECT_EQ(content().count("XRECORD"), 1);
    std::unique_ptr<AcDbDatabase> again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    EXPECT_EQ(describe(*again), describe(many));
}

TEST_F(Files, AProgramThatMovesTheMeshMovesTheSolid) {
    auto box = std::make_unique<AcDb3dSolid>();
    box->createBox(600, 400, 18);
    model(std::move(box));
    ASSERT_TRUE(drawing.save(path));
    // As others write it: no checksum, and the world points of the extended data have moved with the mesh.
    QByteArray moved = content();
    moved = moved.mid(moved.indexOf('\n', 4) + 1);
    moved.replace("1011\n0.0\n", "1011\n1000.0\n").replace("1011\n1.0\n", "1011\n1001.0\n");
    std::unique_ptr<AcDbDatabase> again = readBack(moved);
    ASSERT_TRUE(again);
    AcDbExtents extents;
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(again->lastEntity())->getGeomExtents(extents));
    EXPECT_NEAR(extents.minPoint.x, 700, 1e-9);
    EXPECT_NEAR(extents.maxPoint.x, 1300, 1e-9);

    // Where the exact shape was dropped, the mesh stays.
    again = readBack(moved.left(moved.indexOf("0\nSECTION\n2\nOBJECTS")) + "0\nEOF\n");
    ASSERT_TRUE(again);
    EXPECT_NEAR(volumeOf(again->lastEntity()), 600 * 400 * 18, 1);
    ASSERT_TRUE(again->save(path));
    EXPECT_TRUE(AcDbDatabase::read(path));
}

TEST_F(Files, ACutIsRefusedAndAChangeAnywhereIsNoticed) {
    fill();
    ASSERT_TRUE(drawing.save(path));
    QByteArray whole = content();
    ASSERT_TRUE(readBack(whole));
    QString message;
    for (int i = 0; i < 200; ++i) {
        qsizetype at = (i * 7919 * whole.size() / 200 + i) % whole.size();
        message.clear();
        EXPECT_FALSE(readBack(whole.left(at), &message)) << "cut at " << at;
        EXPECT_FALSE(message.isEmpty());
        QByteArray changed = whole;
        changed[at] = changed[at] == '1' ? '7' : '1';
        message.clear();
        readBack(changed, &message);
        EXPECT_FALSE(message.isEmpty()) << "changed at " << at;
    }
    for (int i = 0; i < 30; ++i) {
        QByteArray changed = whole;
        changed[i] = 'x';
        message.clear();
        readBack(changed, &message);
        EXPECT_FALSE(message.isEmpty()) << "changed at " << i;
    }
    EXPECT_FALSE(AcDbDatabase::read(folder.filePath("none.dxf"), &message));
    EXPECT_FALSE(AcDbDatabase::read(folder.path(), &message));
}

// Files of other programs have no checksum, so that every kind of nonsense reaches the reader.
TEST_F(Files, NonsenseFromOthersDoesNoHarm) {
    fill();
    ASSERT_TRUE(drawing.save(path));
    QByteArray whole = content();
    whole = whole.mid(whole.indexOf("\n", 4) + 1);
    ASSERT_TRUE(readBack(whole));
    QList<QByteArray> lines = whole.split('\n');
    const QByteArray nonsense[] = {"",      "0",        "-1", "99999999999999999999", "nan", "ENDSEC",
                                   "1e999", "\x80\xff", "*U1"};
    int kind = 0, read = 0;
    // The middle of the file is the mesh, which says the same again and again.
    for (qsizetype i = 0; i < lines.size(); i += i < 2500 || i > lines.size() - 400 ? 10 : 301) {
        QList<QByteArray> changed = lines;
        changed[i] = nonsense[kind++ % std::size(nonsense)];
        if (std::unique_ptr<AcDbDatabase> result = readBack(changed.join('\n'))) {
            ++read;
            describe(*result);
            result->purgeBlocks(false);
        }
    }
    EXPECT_GT(read, 50);
}

TEST_F(Files, ACoordinateBeyondAllPlacesIsRefusedAndAnyOtherLargeNumberIsNot) {
    const QByteArray mesh = "0\nPOLYLINE\n10\n0\n70\n64\n1001\nKIV_SOLID\n1000\nAcDb3dSolid\n1005\n1A\n"
                            "1011\n0\n1021\n0\n1031\n0\n1011\n1\n1021\n0\n1031\n0\n"
                            "1011\n0\n1021\n1\n1031\n0\n1011\n0\n1021\n0\n1031\n1\n"; // without its shape
    const QByteArray corners = "0\nVERTEX\n10\n0\n20\n?\n30\n0\n70\n192\n0\nVERTEX\n10\n5\n70\n192\n"
                               "0\nVERTEX\n20\n5\n70\n192\n0\nVERTEX\n71\n1\n72\n2\n73\n3\n70\n128\n";
    const struct {
        QByteArray entity;
        bool isCoordinate;
    } cases[] = {{"LINE\n10\n0\n11\n?\n", true},    {"LWPOLYLINE\n10\n0\n20\n?\n10\n5\n20\n0\n", true},
                 {"INSERT\n2\nb\n30\n?\n", true},   {mesh.mid(2) + corners + "0\nSEQEND\n", true},
                 {"CIRCLE\n10\n0\n40\n?\n", false}, {"POINT\n10\n0\n1001\nA\n1040\n?\n", false}};
    for (const auto& [entity, isCoordinate] : cases) {
        for (const auto& [number, opens] : {std::pair("7", true),
                                            {"1e20", true},
                                            {"-1e99", true},
                                            {"1e101", !isCoordinate},
                                            {"-1e308", !isCoordinate},
                                            {"nan", false},
                                            {"inf", false}}) {
            const QByteArray changed = QByteArray(entity).replace("?", number);
            EXPECT_EQ(bool(readBack(section("HEADER", "9\n$EXTMAX\n10\n1e308\n") +
                                    section("ENTITIES", "0\n" + changed) + "0\nEOF\n")),
                      opens)
                << changed.toStdString();
        }
    }
}

TEST_F(Files, OddExtendedDataAreReadAndSavedAgain) {
    for (const char* items : {"1133\n1\n", "1000\ngoes on^_\n1040\n1\n1000\nb\n"}) {
        const auto other =
            readBack(section("ENTITIES", QByteArray("0\nPOINT\n1001\nA\n") + items) + "0\nEOF\n");
        ASSERT_TRUE(other && other->save(path)) << items;
        EXPECT_TRUE(AcDbDatabase::read(path)) << items;
    }
}

TEST_F(Files, KindsThatOnlyOthersDrawAreKept) {
    const QByteArray foreign =
        "0\nMTEXT\n5\nFF\n330\n1\n100\nAcDbEntity\n8\n說明\n62\n3\n100\nAcDbMText\n10\n5.0\n1\n厚度\n"
        "1001\nACAD\n1070\n7\n"
        "0\nPOLYLINE\n8\n0\n66\n1\n70\n64\n71\n2\n72\n2\n0\nVERTEX\n8\n0\n10\n4.5\n0\nSEQEND\n8\n0\n";
    std::unique_ptr<AcDbDatabase> other =
        readBack("0\nSECTION\n2\nENTITIES\n" + foreign + "0\nENDSEC\n0\nEOF\n");
    ASSERT_TRUE(other);
    AcDbObjectIdArray ids = other->entities();
    ASSERT_EQ(ids.size(), 2u);
    EXPECT_EQ(ids[0].handle(), "FF");
    AcDbObjectPointer<AcDbEntity> text(ids[0], AcDb::kForWrite);
    EXPECT_EQ(text->dxfName(), "MTEXT");
    EXPECT_EQ(text->layer(), "說明");
    text->setVisibility(AcDb::kInvisible);
    ASSERT_TRUE(other->save(path));
    QByteArray written = content();
    EXPECT_TRUE(written.contains("62\n3\n60\n1\n100\nAcDbMText\n10\n5.0\n1\n厚度\n1001\nACAD\n1070\n7\n"));
    EXPECT_TRUE(written.contains("8\n0\n10\n4.5\n0\nSEQEND"));
    other = AcDbDatabase::read(path);
    ASSERT_TRUE(other);
    EXPECT_EQ(other->entities().size(), 2u);
}

TEST_F(Files, APolygonMeshIsItsSmoothedSurfaceAndKeepsItsFrame) {
    // A frame of 2 by 2, smoothed to two rings of three and a third that breaks off.
    QByteArray mesh = "0\nPOLYLINE\n8\n0\n66\n1\n70\n52\n71\n2\n72\n2\n73\n3\n74\n3\n75\n6\n";
    const auto vertex = [&](int flags, int x, int y, int z) {
        mesh += QString("0\nVERTEX\n8\n0\n10\n%1\n20\n%2\n30\n%3\n70\n%4\n")
                    .arg(x)
                    .arg(y)
                    .arg(z)
                    .arg(flags)
                    .toUtf8();
    };
    for (int x : {-50, 50, -50, 50})
        vertex(80, x, 0, 0);
    for (int z : {0, 10}) {
        vertex(72, 0, 0, z);
        vertex(72, 4, 0, z);
        vertex(72, 0, 3, z);
    }
    vertex(72, 0, 0, 20);
    auto other = readBack(section("ENTITIES", mesh + "0\nSEQEND\n") + "0\nEOF\n");
    ASSERT_TRUE(other);
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(other->lastEntity(), AcDb::kForWrite)
                    ->transformBy(AcGeMatrix3d::translation({100, 0, 0})));
    ASSERT_TRUE(other->save(path));
    other = AcDbDatabase::read(path);

    const AcDbObjectPointer<AcDbPolygonMesh> again(other->lastEntity());
    ASSERT_TRUE(again);
    AcDbExtents box;
    again->getGeomExtents(box);
    EXPECT_EQ(box.minPoint, (AcGePoint3d{100, 0, 0}));
    EXPECT_EQ(box.maxPoint, (AcGePoint3d{104, 3, 20}));
    EXPECT_EQ(again->explode().size(), 3u);
    ASSERT_EQ(again->frame.vertices.size(), 4u);
    EXPECT_EQ(again->frame.vertices[0].x, 50);
}

TEST_F(Files, ABlockThatShowsItselfIsRefused) {
    AcDbObjectId outer = drawing.addBlock("outer"), inner = drawing.addBlock("inner");
    AcDbObjectPointer<AcDbBlockTableRecord>(outer)->append(std::make_unique<AcDbBlockReference>(inner));
    AcDbObjectPointer<AcDbBlockTableRecord>(inner)->append(std::make_unique<AcDbBlockReference>(outer));
    AcDbExtents extents;
    EXPECT_FALSE(AcDbBlockReference(outer).getGeomExtents(extents));
    EXPECT_FALSE(readBack(
        section("BLOCKS", block("outer", "0\nINSERT\n2\ninner\n") + block("inner", "0\nINSERT\n2\nouter\n")) +
        "0\nEOF\n"));
}

TEST_F(Files, BlocksThatNestOrMultiplyWithoutMeasureAreRefused) {
    const struct {
        int depth, copies;
        bool isSound;
    } cases[] = {{30, 1, true}, {3, 100, true}, {40, 2, false}, {5, 1000, false}, {1000, 1, false}};
    for (const auto& [depth, copies, isSound] : cases) {
        QByteArray blocks = block("0", "0\nPOINT\n");
        for (int i = 1; i <= depth; ++i)
            blocks += block(QByteArray::number(i),
                            ("0\nINSERT\n2\n" + QByteArray::number(i - 1) + '\n').repeated(copies));
        EXPECT_EQ(bool(readBack(section("BLOCKS", blocks) + "0\nEOF\n")), isSound)
            << depth << " x " << copies;
    }
}

// Round bodies cut flat have edges of every kind.
std::vector<AcDb3dSolid> cutBodies() {
    const AcGePoint3d inside{60, 0, 0}, outside{100, 0, 0}, top{60, 0, 40};
    const AcDbLine sides[] = {{inside, outside}, {outside, top}, {top, inside}};
    const auto section = AcDbRegion::createFromCurves({&sides[0], &sides[1], &sides[2]});
    AcDb3dSolid slanted, cylinder, ball;
    slanted.extrudeAlongPath(*section, AcDbCircle({0, 0, 0}, {0, 0, 1}, 100));
    cylinder.createCylinder(80, 100);
    ball.createSphere(100);
    std::vector<AcDb3dSolid> bodies;
    for (const AcDb3dSolid& body : {slanted, cylinder, ball}) {
        for (double lean : {0.0, 0.3, std::numbers::pi / 4}) { // the last is the slope of the slanted side
            AcDb3dSolid cutter;
            cutter.createBox(300, 300, 300);
            cutter.transformBy(AcGeMatrix3d::translation({80, 0, 0}) *
                               AcGeMatrix3d::rotation(-lean, {0, 1, 0}) *
                               AcGeMatrix3d::translation({150, 0, 0}));
            bodies.push_back(body);
            bodies.back().booleanOper(AcDb::kBoolSubtract, cutter);
        }
    }
    return bodies;
}

// The file of a solid, with other bytes in the place of its exact shape.
struct ExactShapes : Files {
    void SetUp() override {
        AcDb3dSolid cylinder;
        cylinder.createCylinder(40, 4);
        takeFileOf(cylinder);
    }
    void takeFileOf(const AcDb3dSolid& solid) {
        volume = solid.volume();
        drawing.erase(drawing.lastEntity());
        model(std::make_unique<AcDb3dSolid>(solid));
        ASSERT_TRUE(drawing.save(path));
        const QByteArray whole = content();
        const QByteArray head = "\n280\n1\n310\n";
        const qsizetype from = whole.indexOf(head) + head.size(), to = whole.lastIndexOf("\n0\nENDSEC");
        before = whole.left(from);
        shape = qUncompress(QByteArray::fromHex(whole.mid(from, to - from).replace("\n310\n", "")));
        behind = whole.mid(to);
    }
    // Otherwise the drawing opens with the mesh that stands there for other programs.
    bool opens(const QByteArray& bytes) const {
        QString message;
        const auto drawing = readBack(before + qCompress(bytes).toHex() + behind, &message);
        EXPECT_TRUE(drawing);
        const bool isExact = !message.contains("1 個實體的精確外形已損壞");
        if (const AcDbObjectPointer<AcDb3dSolid> solid(drawing->lastEntity()); !isExact) {
            EXPECT_NEAR(solid->volume(), volume, volume / 8);
        }
        return isExact;
    }
    QByteArray headFor(int parts) const {
        return shape.left(shape.indexOf("TShapes")) + "TShapes " + QByteArray::number(parts) + '\n';
    }
    static QByteArray part(int fromEnd) {
        return '\0' + QByteArray(reinterpret_cast<const char*>(&fromEnd), sizeof fromEnd) + QByteArray(4, 0);
    }

    bool opensWith(qsizetype at, char byte) const {
        QByteArray changed = shape;
        changed[at] = byte;
        return opens(changed);
    }

    double volume = 0;
    QByteArray before, shape, behind;
};

TEST_F(ExactShapes, ThatNestOrMultiplyWithoutMeasureAreRefused) {
    const auto compounds = [&](int depth, int copies) {
        QByteArray bytes = headFor(depth);
        for (int i = 0; i < depth; ++i)
            bytes +=
                QByteArray(8, 0) + part(depth - i + 1).repeated(i ? copies : 0) + '*'; // kind, flags, parts
        return bytes + part(1);
    };
    EXPECT_TRUE(opens(compounds(5, 2)));
    EXPECT_FALSE(opens(compounds(40, 2)));
    EXPECT_FALSE(opens(compounds(1000, 1)));
}

TEST_F(ExactShapes, WithAnEdgeWithoutEndsAreRefused) {
    const QByteArray edge = '\6' + QByteArray(19, 0) + '*'; // kind, tolerance, flags, no curves, no parts
    EXPECT_FALSE(opens(headFor(1) + edge + part(1)));
}

// Nothing is left of a mesh whose faces have lost their corners.
TEST_F(ExactShapes, OpenWithoutASoundMeshToo) {
    for (const char* corner : {"\n72\n", "\n73\n", "\n74\n"})
        before.replace(corner, "\n1071\n");
    const auto opened = readBack(before + "00" + behind);
    ASSERT_TRUE(opened);
    EXPECT_EQ(AcDbObjectPointer<AcDb3dSolid>(opened->lastEntity())->volume(), 0);
}

TEST_F(ExactShapes, WithAWrongNumberAreRefused) {
    EXPECT_TRUE(opensWith(0, shape[0]));
    for (int fromEnd : {9, 8, 5, 4, 1}) // the whole shape's orientation, number and location
        EXPECT_FALSE(opensWith(shape.size() - fromEnd, 0x7f)) << fromEnd;
    for (qsizetype at = shape.indexOf("Curve2ds"); at < shape.size(); ++at)
        opensWith(at, 0x7f); // many are only other coordinates; none may crash

    // A radius that is none, or would take the modeller hours
    const double radius = 4;
    const qsizetype place = shape.lastIndexOf(QByteArray(reinterpret_cast<const char*>(&radius), 8));
    for (const auto& [other, isSound] : {std::pair(4.0, true),
                                         {5.0, false},
                                         {0.0, false},
                                         {-4.0, false},
                                         {1e12, false},
                                         {std::numeric_limits<double>::quiet_NaN(), false}}) {
        QByteArray changed = shape;
        std::memcpy(changed.data() + place, &other, 8);
        EXPECT_EQ(opens(changed), isSound) << other;
    }
}

TEST_F(ExactShapes, WithEdgesOfEveryKindAreReadWithCare) {
    for (const AcDb3dSolid& body : cutBodies()) {
        takeFileOf(body);
        EXPECT_TRUE(opens(shape));
        for (qsizetype at = shape.indexOf("Curve2ds"); at < shape.size(); at += 97)
            opensWith(at, 0x7f);
    }
}

// A claim is no reason to take so much from the system.
TEST_F(ExactShapes, OfAbsurdLengthTakeNoMemory) {
    constexpr quint32 claimed = 1'000'000'000;
    QByteArray packed =
        qCompress(shape) + QByteArray(claimed / 1000, '\0'); // the best packing leaves so much
    qToBigEndian(claimed, packed.data());
    long pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    rlimit usual;
    getrlimit(RLIMIT_AS, &usual);
    const rlimit tight{rlim_t(pages) * 4096 + claimed / 2, usual.rlim_max};
    setrlimit(RLIMIT_AS, &tight);
    const auto opened = readBack(before + packed.toHex() + behind);
    setrlimit(RLIMIT_AS, &usual);
    ASSERT_TRUE(opened);
    EXPECT_NEAR(volumeOf(opened->lastEntity()), volume, volume / 8); // of its mesh
}

TEST_F(Files, AFileChangedElsewhereOpensWithAWarning) {
    fill();
    ASSERT_TRUE(drawing.save(path));
    const QByteArray whole = content(), renamed = QByteArray(whole).replace("抽屜", "門板");
    const auto mailed = [](QByteArray text) { return text.replace("\n", "\r\n"); };
    const std::pair<QByteArray, bool> cases[] = {{whole, false},
                                                 {mailed(whole), false},
                                                 {whole + '\n', true},
                                                 {whole.chopped(1), true},
                                                 {whole.mid(whole.indexOf("0\nSECTION")), true},
                                                 {renamed, true},
                                                 {mailed(renamed), true}};
    for (size_t i = 0; i < std::size(cases); ++i) {
        QString message;
        const auto read = readBack(cases[i].first, &message);
        ASSERT_TRUE(read) << i;
        EXPECT_EQ(read->entities().size(), drawing.entities().size()) << i;
        EXPECT_EQ(message.contains("修改過"), cases[i].second) << i;
    }
}

TEST_F(Files, CutRoundBodiesComeBackEqual) {
    for (const AcDb3dSolid& body : cutBodies())
        model(std::make_unique<AcDb3dSolid>(body));
    QString message;
    ASSERT_TRUE(drawing.save(path, &message));
    EXPECT_EQ(message, "");
    const auto again = AcDbDatabase::read(path, &message);
    ASSERT_TRUE(again);
    EXPECT_EQ(message, "");
    for (AcDbObjectId id : drawing.entities()) {
        EXPECT_GT(volumeOf(id), 1000);
        EXPECT_DOUBLE_EQ(volumeOf(again->objectByHandle(id.handle())), volumeOf(id));
    }
}

// One that couldn't be read again.
TEST_F(Files, AnExcessiveShapeIsSavedAsItsMesh) {
    auto disc = std::make_unique<AcDb3dSolid>();
    disc->createCylinder(10, 1e6);
    disc->transformBy(AcGeMatrix3d::scaling(100));
    const double volume = disc->volume();
    EXPECT_GT(volume, 1e6);
    model(std::move(disc));
    QString message;
    ASSERT_TRUE(drawing.save(path, &message));
    EXPECT_TRUE(message.contains("1 個實體")) << message.toStdString();
    const auto again = AcDbDatabase::read(path, &message);
    ASSERT_TRUE(again);
    EXPECT_NEAR(volumeOf(again->lastEntity()), volume, volume / 50);
}

TEST_F(Files, ACopyFarAwayComesBack) {
    AcDb3dSolid box;
    box.createBox(600, 400, 18);
    for (double distance : {0.0, 1e9, 1e13, 1e17}) {
        auto copy = std::make_unique<AcDb3dSolid>(box);
        copy->transformBy(AcGeMatrix3d::translation({distance, 0, 0}) *
                          AcGeMatrix3d::rotation(distance, {0, 0, 1}));
        model(std::move(copy));
    }
    ASSERT_TRUE(drawing.save(path));
    const auto again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    for (AcDbObjectId id : drawing.entities()) {
        AcDbExtents saved, read;
        AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(saved);
        AcDbObjectPointer<AcDbEntity>(again->objectByHandle(id.handle()))->getGeomExtents(read);
        EXPECT_TRUE(read.maxPoint.isEqualTo(saved.maxPoint)) << saved.maxPoint.x;
    }
}

TEST_F(Files, ATurnedCopyIsSavedAgainAfterItWasRead) {
    AcDb3dSolid box;
    box.createBox(600, 400, 18);
    for (int degrees = 0; degrees < 90; degrees += 7) {
        auto copy = std::make_unique<AcDb3dSolid>(box);
        copy->transformBy(AcGeMatrix3d::translation({5123.123, 17.7, 0.3}) *
                          AcGeMatrix3d::rotation(degrees * std::numbers::pi / 180, {0, 0, 1}));
        model(std::move(copy));
    }
    ASSERT_TRUE(drawing.save(path));
    const auto again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    EXPECT_TRUE(again->save(path));
    EXPECT_TRUE(AcDbDatabase::read(path));
}

TEST_F(Files, AFileOfAnotherProgramStaysBesideOurs) {
    const QByteArray foreign = section("ENTITIES", "0\nPOINT\n") + "0\nEOF\n";
    const QString changed = folder.filePath("changed.dxf");
    for (const char* copy : {".bak", ".bak2"}) {
        QString message;
        ASSERT_TRUE(readBack(foreign)->save(changed, &message));
        path = changed + copy;
        EXPECT_EQ(content(), foreign);
        EXPECT_TRUE(message.endsWith(path));
    }
    ASSERT_TRUE(drawing.save(changed));
    EXPECT_FALSE(QFile::exists(changed + ".bak3"));
}

TEST_F(Files, AForeignDimensionKeepsItsBlock) {
    const QByteArray angular = "0\nDIMENSION\n8\n0\n100\nAcDbDimension\n2\n*D1\n70\n34\n";
    const QByteArray aligned = "0\nDIMENSION\n8\n0\n2\n*D2\n70\n33\n14\n600\n";
    const auto other =
        readBack(section("BLOCKS", block("*D1", "0\nINSERT\n2\ntick\n") + block("*D2", "0\nPOINT\n") +
                                       block("tick", "0\nPOINT\n") + block("*Paper_Space0", "0\nPOINT\n")) +
                 section("ENTITIES", aligned + angular) + "0\nEOF\n");
    ASSERT_TRUE(other);
    EXPECT_TRUE(other->findBlock("*D2").isNull());
    EXPECT_TRUE(other->findBlock("*Paper_Space0").isNull());
    other->purgeBlocks(false);
    drawing.insertExploded(*other, {});
    for (AcDbDatabase* holder : {other.get(), &drawing}) {
        ASSERT_TRUE(holder->save(path));
        const auto again = AcDbDatabase::read(path);
        ASSERT_TRUE(again);
        const AcDbObjectPointer<AcDbForeignEntity> dimension(again->lastEntity());
        ASSERT_TRUE(dimension);
        const AcDbObjectPointer<AcDbBlockTableRecord> lines(dimension->block);
        ASSERT_TRUE(lines);
        ASSERT_EQ(lines->entities().size(), 1u);
        AcDbExtents tick;
        EXPECT_TRUE(AcDbObjectPointer<AcDbEntity>(lines->entities()[0])->getGeomExtents(tick));
    }
}

// An image names its file by an object, which a dictionary lists.
QByteArray imageOf(const QByteArray& file) {
    return Files::section("CLASSES", "0\nCLASS\n1\nIMAGE\n2\nAcDbRasterImage\n") +
           Files::section("TABLES", "0\nLTYPE\n2\ndots\n49\n0\n49\n-2\n0\nLAYER\n2\naxes\n6\ndots\n") +
           Files::section("BLOCKS", "0\nBLOCK\n2\nhouse\n70\n12\n1\n../house.dwg\n0\nENDBLK\n") +
           Files::section("ENTITIES", "0\nIMAGE\n5\nA0\n8\naxes\n100\nAcDbRasterImage\n340\nA1\n360\nA2\n"
                                      "0\nINSERT\n5\nA3\n2\nhouse\n") +
           Files::section("OBJECTS", "0\nDICTIONARY\n5\nB0\n3\nACAD_IMAGE_DICT\n350\nB1\n"
                                     "0\nDICTIONARY\n5\nB1\n3\nphoto\n350\nA1\n"
                                     "0\nIMAGEDEF\n5\nA1\n330\nB1\n100\nAcDbRasterImageDef\n1\n" +
                                         file + "\n0\nIMAGEDEF_REACTOR\n5\nA2\n330\nA0\n") +
           "0\nEOF\n";
}

TEST_F(Files, ImagesAndExternalDrawingsAreStillNamed) {
    for (const char* file : {"site.png", "site.png", "kitchen.png"}) {
        auto other = readBack(imageOf(file));
        ASSERT_TRUE(other);
        drawing.insertExploded(*other, {});
        ASSERT_TRUE(other->save(path));
        EXPECT_EQ(content().count(file), 1);
    }
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(time == 0 ? drawing.save(path) : AcDbDatabase::read(path)->save(path));
        const QByteArray text = content();
        EXPECT_EQ(text.count("\nAcDbRasterImage\n340\n"), 3);
        EXPECT_EQ(text.count("\nIMAGEDEF\n"), 2) << "the same one only once";
        EXPECT_EQ(text.count("\n3\nphoto"), 2);
        EXPECT_TRUE(text.contains("\n70\n12\n") && text.contains("\n1\n../house.dwg\n"));
        EXPECT_TRUE(text.contains("\n2\ndots\n") && text.contains("\nCLASS\n"));
    }
}

// A leader names the style of its text and the block at its end by their handles.
TEST_F(Files, StylesAndBlocksOfForeignEntitiesComeAlong) {
    const auto other = readBack(
        section("TABLES", "0\nSTYLE\n5\nC1\n2\nnotes\n0\nBLOCK_RECORD\n5\nC2\n2\ntag\n") +
        section("BLOCKS", "0\nBLOCK\n2\ntag\n0\nCIRCLE\n40\n5\n0\nENDBLK\n") +
        section("ENTITIES", "0\nMULTILEADER\n100\nAcDbMLeader\n343\nC1\n344\nC2\n330\n77\n") + "0\nEOF\n");
    ASSERT_TRUE(other);
    drawing.insertExploded(*other, {});
    drawing.purgeBlocks(false);
    const AcDbObjectId style = drawing.findRecord<AcDbTextStyleTableRecord>("notes"),
                       block = drawing.findBlock("tag");
    ASSERT_FALSE(style.isNull() || block.isNull());
    ASSERT_TRUE(drawing.save(path));
    EXPECT_TRUE(content().contains(
        ("\n343\n" + style.handle() + "\n344\n" + block.handle() + "\n330\n0\n").toLatin1()));
}

// Most drawings have a "Standard", each with its own factor and sizes. Others leave out what is usual in the
// format, and a dimension of a kind that isn't drawn here calls its style by name.
TEST_F(Files, DimensionsLookInOtherDrawingsAsInTheirOwn) {
    const QByteArray factor = "144\n10\n", mark = "9\n$USERI1\n70\n19273\n";
    const struct {
        QByteArray header, style;
        const char *name, *text;
        double height;
    } cases[] = {
        {"", "140\n12\n" + factor, "Standard_2", "4100", 12},
        {"", factor, "Standard_3", "4100", 0.18},
        {"", "140\n12\n", "Standard_4", "410", 12},
        {"", "40\n1\n41\n0.18\n140\n0.18\n" + factor, "Standard_3", "4100", 0.18}, // the same, said
        {"", "40\n0\n140\n12\n", "Standard_5", "410", 12},
        {mark, "", "Standard", "410", 2.5}, // ours, written anew by another program
        {mark, "40\n25\n", "Standard_6", "410", 4.5},
    };
    const auto expectLast = [](const AcDbDatabase& holder, const char* name, const char* text,
                               double height) {
        const AcDbObjectIdArray all = holder.entities();
        const AcDbObjectPointer<AcDbAlignedDimension> width(all.at(all.size() - 2));
        const AcDbObjectPointer<AcDbForeignEntity> angle(all.back());
        ASSERT_TRUE(width && angle);
        EXPECT_EQ(AcDbObjectPointer<AcDbSymbolTableRecord>(width->dimensionStyle)->name, name);
        EXPECT_THAT(angle->groups, testing::Contains(ForeignGroup{3, name}));
        const EntityList pieces = width->explode();
        const auto& number = static_cast<const AcDbText&>(*pieces.back());
        EXPECT_EQ(number.textString, text);
        EXPECT_DOUBLE_EQ(number.height, height);
    };
    std::set<AcDbObjectId> blocks;
    for (int time = 0; time < 2; ++time) {
        for (const auto& [header, style, name, text, height] : cases) {
            SCOPED_TRACE(name);
            const auto other =
                readBack(section("HEADER", "9\n$ACADVER\n1\nAC1015\n" + header) +
                         section("TABLES", "0\nDIMSTYLE\n2\nStandard\n" + style) +
                         section("ENTITIES", "0\nDIMENSION\n3\nSTANDARD\n10\n410\n20\n90\n70\n33\n14\n410\n"
                                             "0\nDIMENSION\n100\nAcDbDimension\n3\nStandard\n70\n34\n") +
                         "0\nEOF\n");
            ASSERT_TRUE(other);
            expectLast(*other->wblock(other->entities(), {}), "Standard", text, height);
            drawing.insertExploded(*other, {});
            expectLast(drawing, name, text, height);
            blocks.insert(drawing.insert("plan", *other));
        }
    }
    EXPECT_EQ(drawing.records<AcDbDimStyleTableRecord>().size(), 6u);
    EXPECT_EQ(blocks.size(), 6u);
    ASSERT_TRUE(drawing.save(path));
    expectLast(*AcDbDatabase::read(path), "Standard_6", "410", 4.5);
}

TEST_F(Files, ADimensionWhoseStyleIsMissingKeepsItsNumber) {
    const auto plan = readBack(section("TABLES", "0\nDIMSTYLE\n2\nStandard\n144\n1000\n") + "0\nEOF\n");
    const auto other = readBack(section("ENTITIES", "0\nDIMENSION\n3\nISO-25\n10\n4100\n20\n90\n70\n1\n"
                                                    "14\n4100\n") +
                                "0\nEOF\n");
    ASSERT_TRUE(plan && other);
    plan->insertExploded(*other, {});
    ASSERT_TRUE(plan->save(path));
    const auto again = AcDbDatabase::read(path);
    const EntityList pieces = AcDbObjectPointer<AcDbAlignedDimension>(again->entities().front())->explode();
    EXPECT_EQ(static_cast<const AcDbText&>(*pieces.back()).textString, "4100");
}

TEST_F(Files, TheNumbersOfDimensionsHaveTheirDecimalsAndStandAboveTheLine) {
    const struct {
        QByteArray header, style;
        const char* text;
        double height = 90.18;
    } cases[] = {{"1\nAC1009\n9\n$LUPREC\n70\n0\n", "", "4123"}, // the drawing's, in the old form
                 {"1\nAC1009\n9\n$LUPREC\n70\n1\n", "", "4123.5"},
                 {"1\nAC1015\n9\n$LUPREC\n70\n0\n", "", "4123.4567"},
                 {"1\nAC1015\n9\n$LUPREC\n70\n0\n", "271\n2\n", "4123.46"},
                 {"1\nAC1015\n", "271\n2147483647\n", "4123.45671"},
                 {"1\nAC1015\n", "271\n-3\n", "4123"},
                 {"1\nAC1015\n", "77\n0\n", "4123.4567", 90}};
    for (const auto& [header, style, text, height] : cases) {
        const auto other = readBack(section("HEADER", "9\n$ACADVER\n" + header) +
                                    section("TABLES", "0\nDIMSTYLE\n2\nStandard\n" + style) +
                                    section("ENTITIES", "0\nDIMENSION\n10\n4123.45671\n20\n90\n70\n1\n"
                                                        "14\n4123.45671\n") +
                                    "0\nEOF\n");
        ASSERT_TRUE(other);
        const EntityList pieces =
            AcDbObjectPointer<AcDbAlignedDimension>(other->entities().front())->explode();
        const auto& number = static_cast<const AcDbText&>(*pieces.back());
        EXPECT_EQ(number.textString, text);
        EXPECT_DOUBLE_EQ(number.alignmentPoint.y, height);
    }
}

TEST_F(Files, OldTextsAreReadInTheCodePageOfTheirFile) {
    const struct {
        QByteArray codePage, bytes, text;
    } cases[] = {{"ANSI_950", "\xb0\xbc\xaa\x4f", "側板"},
                 {"", "\xb0\xbc\xaa\x4f", "側板"},
                 {"ANSI_950",
                  "\xa6\x5e"
                  "A",
                  "回A"}, // the second byte is a caret's
                 {"ANSI_936", "\xb3\xf8\xb7\xbf", "厨房"},
                 {"ANSI_936", "\xc4\xbe", "木"}, // would be valid UTF-8
                 {"ansi_1252",
                  "K\xfc"
                  "che caf\xe9",
                  "Küche café"},
                 {"ANSI_1252", "Küche", "Küche"}};
    for (const auto& [codePage, bytes, text] : cases) {
        const auto other =
            readBack(section("HEADER", "9\n$ACADVER\n1\nAC1015\n9\n$DWGCODEPAGE\n3\n" + codePage + '\n') +
                     section("ENTITIES", "0\nMTEXT\n8\n0\n3\n" + bytes.left(1) + "\n1\n" + bytes.mid(1) +
                                             "\n0\nTEXT\n1\n" + bytes + '\n') +
                     "0\nEOF\n");
        ASSERT_TRUE(other && other->save(path));
        EXPECT_EQ(content().count("\n1\n" + text + '\n'), 2) << text.data();
    }
}

TEST_F(Files, HabitsOfOtherProgramsAreUnderstood) {
    const auto other =
        readBack(section("HEADER", "9\n$ACADVER\n1\nAC1015\n0\nENDSEC\n9\n$ORTHOMODE\n70\n1\n") +
                 section("TABLES", "0\nLAYER\n2\noff\n62\n-3\n") + "0\nEOF");
    ASSERT_TRUE(other);
    EXPECT_TRUE(other->orthomode());
    EXPECT_TRUE(other->isLayerFrozen("off"));
    EXPECT_EQ(AcDbObjectPointer<AcDbLayerTableRecord>(other->findLayer("off"))->color, 3);
}

TEST_F(Files, AnOutlineOfTheOldFormBecomesOneOfToday) {
    const QByteArray frame = "0\nVERTEX\n10\n7\n20\n7\n70\n16\n", end = "0\nSEQEND\n",
                     drawn = "0\nVERTEX\n10\n0\n20\n0\n0\nVERTEX\n10\n600\n20\n0\n42\n1\n"
                             "0\nVERTEX\n10\n600\n20\n400\n70\n8\n";
    const auto other =
        readBack(section("ENTITIES", "0\nPOLYLINE\n8\nfront\n66\n1\n30\n18\n70\n5\n220\n-1\n230\n0\n" +
                                         frame + drawn + end + "0\nPOLYLINE\n66\n1\n70\n4\n" + frame + frame +
                                         end + "0\nPOLYLINE\n66\n1\n70\n12\n" + frame + drawn + end) +
                 "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    for (const auto& read : {AcDbDatabase::read(folder.filePath("changed.dxf")), AcDbDatabase::read(path)}) {
        ASSERT_TRUE(read);
        const AcDbObjectIdArray ids = read->entities();
        ASSERT_EQ(ids.size(), 3u);
        const AcDbObjectPointer<AcDbPolyline> outline(ids[0]), smoothedByTheReader(ids[1]);
        ASSERT_TRUE(outline && smoothedByTheReader);
        EXPECT_EQ(outline->className(), "AcDbPolyline");
        EXPECT_EQ(outline->layer(), "front");
        EXPECT_TRUE(outline->closed);
        EXPECT_EQ(outline->numVerts(), 3);
        EXPECT_EQ(outline->vertices[1].bulge, 1);
        EXPECT_TRUE(outline->getPointAt(2).isEqualTo({600, -18, 400}));
        EXPECT_EQ(smoothedByTheReader->numVerts(), 2);
        const AcDbObjectPointer<AcDb3dPolyline> spatial(ids[2]);
        ASSERT_TRUE(spatial);
        EXPECT_EQ(spatial->vertices.size(), 3u);
    }
}

// Walls are often drawn as one thick line. An arrow, which gets thinner on its way, is no wall.
TEST_F(Files, AThickLineKeepsItsWidth) {
    const QByteArray corners[] = {"10\n0\n20\n0\n", "10\n600\n20\n0\n", "10\n600\n20\n400\n"};
    const auto light = [&](const char* head, const char* first, const char* second, const char* last) {
        return "0\nLWPOLYLINE\n" + (head + corners[0]) + first + corners[1] + second + corners[2] + last;
    };
    const auto old = [&](const char* head, const char* second, const char* last) {
        const QByteArray vertex = "0\nVERTEX\n";
        return "0\nPOLYLINE\n66\n1\n" + (head + vertex + corners[0]) + vertex + corners[1] + second + vertex +
               corners[2] + last + "0\nSEQEND\n";
    };
    const char *wide = "40\n240\n41\n240\n", *thin = "40\n0\n41\n0\n", *tip = "40\n50\n41\n0\n";
    const struct {
        QByteArray line;
        double width;
    } cases[] = {{light("", "", "", ""), 0},
                 {light("43\n240\n", "", "", ""), 240},
                 {light("43\n240\n", thin, thin, thin), 240},
                 {light("", wide, wide, thin), 240}, // nothing begins at the last vertex
                 {light("70\n1\n", wide, wide, thin), 0},
                 {light("", thin, tip, ""), 0},
                 {light("43\n-5\n", "", "", ""), 0},
                 {light("43\nwide\n", "", "", ""), 0},
                 {light("", "40\nnan\n", wide, ""), 0},
                 {old("", "", ""), 0},
                 {old(wide, "", ""), 240},
                 {old(wide, wide, thin), 240},
                 {old(wide, thin, ""), 0},
                 {old(tip, "", ""), 0},
                 {old("40\nwide\n", "", ""), 0}};
    for (const auto& [line, width] : cases) {
        const auto other = readBack(section("ENTITIES", line) + "0\nEOF\n");
        ASSERT_TRUE(other && other->save(path)) << line.data();
        EXPECT_EQ(content().contains("\n43\n"), width > 0) << line.data();
        const auto again = AcDbDatabase::read(path);
        EXPECT_EQ(AcDbObjectPointer<AcDbPolyline>(again->lastEntity())->width, width) << line.data();
    }
}

// The spacings turn with the reference, but don't grow with it.
TEST_F(Files, AReferenceInColumnsAndRowsBecomesOneForEach) {
    const QByteArray row = "0\nINSERT\n5\nA0\n2\nhole\n10\n100\n50\n90\n41\n-2\n42\n2\n70\n2\n71\n3\n44\n10\n"
                           "45\n30\n0\nATTRIB\n10\n101\n2\nnumber\n0\nSEQEND\n";
    const auto other = readBack(
        section("BLOCKS", block("hole", "0\nCIRCLE\n40\n1\n")) +
        section("ENTITIES", row + "0\nPOINT\n5\nA1\n") +
        section("OBJECTS", "0\nDICTIONARY\n3\nACAD_GROUP\n350\nC1\n0\nDICTIONARY\n5\nC1\n3\npins\n350\n"
                           "C2\n0\nGROUP\n5\nC2\n340\nA0\n340\nA1\n") +
        "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    const auto again = AcDbDatabase::read(path);
    for (const AcDbDatabase* read : {other.get(), again.get()}) {
        std::vector<std::pair<int, int>> places;
        for (AcDbObjectId id : read->entities()) {
            const AcDbObjectPointer<AcDbBlockReference> hole(id);
            if (!hole)
                continue;
            const AcGePoint3d& at = hole->position;
            places.emplace_back(std::lround(at.x), std::lround(at.y));
            EXPECT_TRUE(hole->attributes.at(0).position.isEqualTo(at + AcGeVector3d{1, 0, 0}));
        }
        EXPECT_THAT(places,
                    testing::UnorderedElementsAre(std::pair(100, 0), std::pair(100, 10), std::pair(70, 0),
                                                  std::pair(70, 10), std::pair(40, 0), std::pair(40, 10)));
        const AcDbObjectPointer<AcDbGroup> pins(read->findGroup("pins"));
        EXPECT_EQ(pins->entities().size(), 7u);
        EXPECT_TRUE(AcDbObjectPointer<AcDbPoint>(read->objectByHandle("A1")));
    }
}

TEST_F(Files, RepetitionsMakeNoDrawingUnreadable) {
    const QByteArray row = "0\nINSERT\n2\nhole\n", many = "70\n25000\n44\n1\n",
                     pattern = block("pattern", row + many), shown = "0\nINSERT\n2\npattern\n";
    const struct {
        QByteArray blocks, row;
        size_t shown;
        const char* missing;
    } cases[] = {
        {"", row + "70\n-2\n71\n2\n44\n1\n45\n1\n", 2, ""},
        {"", row + "70\ntwo\n71\n9999999999\n44\nnan\n", 1, ""},
        {"", row + "70\n5\n", 1, ""}, // all in one place
        {"", row + "70\n32767\n71\n32767\n44\n1\n45\n1\n", 1, " 1073676288 "},
        {"", (row + "70\n2147483647\n71\n2147483647\n44\n1\n45\n1\n").repeated(3), 3, " 2999999999997 "},
        {"", row + "70\n3\n44\n1e300\n", 1, " 2 "},
        {pattern, shown + many, 1, " 49998 "}}; // 25,000 times as many
    for (const auto& [blocks, rows, count, missing] : cases) {
        QString message;
        const auto other = readBack(section("BLOCKS", block("hole", "0\nCIRCLE\n40\n1\n") + blocks) +
                                        section("ENTITIES", rows) + "0\nEOF\n",
                                    &message);
        ASSERT_TRUE(other) << rows.data();
        EXPECT_EQ(other->entities().size(), count) << rows.data();
        EXPECT_EQ(message.isEmpty(), !*missing) << message.toStdString();
        EXPECT_TRUE(message.contains(missing)) << message.toStdString();
    }
}

// Programs that know no height write it as 0.
TEST_F(Files, ABlockWithoutHeightCanBeTakenApart) {
    const auto other =
        readBack(section("BLOCKS", block("sink", "0\nCIRCLE\n40\n10\n0\nTEXT\n40\n10\n1\nsink\n")) +
                 section("ENTITIES", "0\nINSERT\n2\nsink\n41\n-3\n42\n3\n43\n0\n") + "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    const auto again = AcDbDatabase::read(path);
    for (const AcDbDatabase* read : {other.get(), again.get()}) {
        const EntityList pieces = AcDbObjectPointer<AcDbEntity>(read->lastEntity())->explode();
        ASSERT_EQ(pieces.size(), 2u);
        EXPECT_DOUBLE_EQ(static_cast<AcDbCircle&>(*pieces[0]).radius, 30);
        EXPECT_DOUBLE_EQ(static_cast<AcDbText&>(*pieces[1]).height, 30);
    }
}

TEST_F(Files, AForeignEntityMayNameWhatItLiesIn) {
    const QByteArray records = section("TABLES",
                                       "0\nBLOCK_RECORD\n5\nB1\n2\n*Model_Space\n0\nBLOCK_RECORD\n5\nB2\n2\n"
                                       "door\n0\nBLOCK_RECORD\n5\nB3\n2\nwall\n"),
                     wall = block("wall", "0\nINSERT\n2\ndoor\n");
    const struct {
        QByteArray inDoor;
        bool opens;
    } cases[] = {{"0\nACAD_PROXY_ENTITY\n100\nAcDbProxyEntity\n330\nB1\n", true},
                 {"0\nACAD_PROXY_ENTITY\n100\nAcDbProxyEntity\n340\nB2\n", true},
                 {"0\nACAD_PROXY_ENTITY\n100\nAcDbProxyEntity\n340\nB3\n", true}, // which shows the door
                 {"0\nACAD_TABLE\n100\nAcDbBlockReference\n2\nwall\n", false},
                 {"0\nINSERT\n2\nwall\n", false}};
    for (const auto& [inDoor, opens] : cases) {
        const auto other = readBack(records + section("BLOCKS", block("door", inDoor) + wall) +
                                    section("ENTITIES", "0\nINSERT\n2\nwall\n") + "0\nEOF\n");
        ASSERT_EQ(bool(other), opens) << inDoor.data();
        if (opens) {
            ASSERT_TRUE(other->save(path));
            EXPECT_TRUE(AcDbDatabase::read(path)) << inDoor.data();
            EXPECT_TRUE(content().contains(inDoor.mid(inDoor.indexOf("100\n")))) << inDoor.data();
        }
    }
}

// Other programs look for the mark behind the first class name.
TEST_F(Files, WhatLiesOnPaperIsSavedThere) {
    const QByteArray
        table = "0\nACAD_TABLE\n8\n0\n67\n1\n100\nAcDbBlockReference\n2\n*T1\n100\nAcDbTable\n340\nB2\n",
        path3d = "0\nPOLYLINE\n67\n1\n70\n8\n0\nVERTEX\n10\n1\n0\nVERTEX\n10\n2\n0\nSEQEND\n",
        old = "0\nTRACE\n8\n0\n67\n1\n11\n5\n";
    const auto other = readBack(section("TABLES", "0\nBLOCK_RECORD\n5\nB2\n2\nlogo\n") +
                                section("BLOCKS", block("*T1", "0\nPOINT\n") + block("logo", "0\nPOINT\n")) +
                                section("ENTITIES", table + path3d + old + "0\nPOINT\n") + "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    EXPECT_EQ(content().count("\n67\n1\n"), 6);
    EXPECT_EQ(content().count("\n100\nAcDbEntity\n67\n1\n8\n0\n"), 6);
    EXPECT_TRUE(content().contains("\nAcDbBlockReference\n2\n*T1\n")) << "not the block in one of its cells";
    const auto again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    EXPECT_EQ(again->entities().size(), 1u);
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockTableRecord>(again->paperSpace())->entities().size(), 3u);
}

// Ours never show it. Others do, unless its layer is frozen.
TEST_F(Files, WhatAPartKeepsForItselfIsHiddenFromOthers) {
    partHooks() = {.unseenLayer = "Hidden"};
    const AcDbObjectId layer = drawing.addLayer("Hidden", true), block = drawing.addBlock("*U"),
                       beam = model(std::make_unique<AcDbPoint>()),
                       kept = AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(
                           std::make_unique<AcDbPoint>());
    model(std::make_unique<AcDbBlockReference>(block));
    AcDbObjectPointer<AcDbBlockTableRecord>(block, AcDb::kForWrite)->isBuilt = true;
    for (AcDbObjectId id : {beam, kept})
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setLayer("Hidden");
    for (bool isFrozen : {true, false}) {
        AcDbObjectPointer<AcDbLayerTableRecord>(layer, AcDb::kForWrite)->frozen = isFrozen;
        ASSERT_TRUE(drawing.save(path));
        EXPECT_EQ(content().count("\n60\n1\n"), isFrozen ? 0 : 1);
    }
    partHooks() = {};
}

TEST_F(Files, AReferenceWithoutANameShowsAnEmptyBlock) {
    const auto other = readBack(section("BLOCKS", block("*U1", "0\nPOINT\n")) +
                                section("ENTITIES", "0\nINSERT\n2\n\n0\nINSERT\n2\n*U1\n") + "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    const auto again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    for (size_t shown : {0, 1}) {
        const AcDbObjectPointer<AcDbBlockReference> reference(again->entities()[shown]);
        const AcDbObjectPointer<AcDbBlockTableRecord> block(reference->block);
        ASSERT_TRUE(block);
        EXPECT_EQ(block->entities().size(), shown);
    }
}

// Its record may have one, or references have none either.
TEST_F(Files, ABlockWithoutANameIsStillShown) {
    const auto other = readBack(section("TABLES", "0\nBLOCK_RECORD\n5\nB1\n2\nbeam\n") +
                                section("BLOCKS", block("", "330\nB1\n0\nPOINT\n") + block("", "0\nLINE\n") +
                                                      block("", "0\nPOINT\n")) +
                                section("ENTITIES", "0\nINSERT\n2\nbeam\n0\nINSERT\n2\n\n") + "0\nEOF\n");
    ASSERT_TRUE(other && other->save(path));
    const auto again = AcDbDatabase::read(path);
    ASSERT_TRUE(again);
    for (size_t shown : {0, 1}) {
        const AcDbObjectPointer<AcDbBlockReference> reference(again->entities()[shown]);
        EXPECT_EQ(AcDbObjectPointer<AcDbBlockTableRecord>(reference->block)->entities().size(), shown + 1);
    }
}

// What erased parts leave behind stays for undo only.
TEST_F(Files, NamelessBlocksThatNothingShowsAreNotSaved) {
    const auto place = [this](AcDbObjectId shown, AcDbObjectId block) {
        return AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(
            std::make_unique<AcDbBlockReference>(shown));
    };
    const AcDbObjectId user = drawing.addBlock("user"), inUser = drawing.addBlock("*U"),
                       part = drawing.addBlock("*U"), inPart = drawing.addBlock("*U"),
                       foreign = drawing.addBlock("*U"), table = drawing.addBlock("*T1");
    place(inUser, user);
    place(inPart, part);
    drawing.registerApplication("OTHER");
    AcDbObjectPointer<AcDbBlockTableRecord>(foreign, AcDb::kForWrite)->setXData({{1001, "OTHER"}, {1070, 1}});
    auto solid = std::make_unique<AcDb3dSolid>();
    solid->createBox(600, 400, 18);
    const AcDbObjectId inside = AcDbObjectPointer<AcDbBlockTableRecord>(inPart)->append(std::move(solid));
    AcDbObjectPointer<AcDbGroup>(drawing.addGroup(""), AcDb::kForWrite)->append(inside);
    const AcDbObjectId reference = place(part, drawing.modelSpace());

    const AcDbObjectIdArray all{user, inUser, part, inPart, foreign, table};
    const auto saved = [&] {
        EXPECT_TRUE(drawing.save(path));
        const auto read = AcDbDatabase::read(path);
        std::vector<bool> there;
        for (AcDbObjectId block : all)
            there.push_back(read && !read->objectByHandle(block.handle()).isNull());
        EXPECT_EQ(read->groups().size(), size_t(there[2]));
        return there;
    };
    const std::vector<bool> whole(6, true), withoutPart{true, true, false, false, true, true};
    EXPECT_EQ(saved(), whole);
    drawing.beginUndoStep();
    drawing.erase(reference);
    drawing.endUndoStep();
    EXPECT_EQ(saved(), withoutPart);
    EXPECT_FALSE(content().contains("XRECORD"));
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(saved(), whole);
    EXPECT_TRUE(drawing.redo());
    EXPECT_EQ(saved(), withoutPart);
}

TEST_F(Files, TheLayerToDrawOnIsShown) {
    const auto other = readBack(section("TABLES", "0\nLAYER\n2\n0\n62\n-7\n") + "0\nEOF\n");
    ASSERT_TRUE(other);
    EXPECT_FALSE(other->isLayerFrozen(other->currentLayer()));
}

TEST_F(Files, AFailedSaveLeavesTheOldFile) {
    ASSERT_TRUE(drawing.save(path));
    QByteArray before = content();
    QString message;
    EXPECT_FALSE(drawing.save(folder.filePath("no/such/folder.dxf"), &message));
    EXPECT_FALSE(message.isEmpty());
    EXPECT_EQ(drawing.fileName(), path);
    EXPECT_EQ(content(), before);

    // A limit for the size of files stands in for a full disk.
    model(std::make_unique<AcDbPoint>());
    const auto formerHandler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit former;
    getrlimit(RLIMIT_FSIZE, &former);
    const rlimit full{3000, former.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool saved = drawing.save(path, &message);
    setrlimit(RLIMIT_FSIZE, &former);
    std::signal(SIGXFSZ, formerHandler);
    EXPECT_FALSE(saved);
    EXPECT_TRUE(message.endsWith(qt_error_string(EFBIG))) << message.toStdString();
    EXPECT_TRUE(drawing.isModified());
    EXPECT_EQ(content(), before);
}

} // namespace
