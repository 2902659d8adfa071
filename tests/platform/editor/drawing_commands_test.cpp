#include "platform/drawing/curve_entities.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/editor/paths.h"
#include "platform/editor/prompts.h"
#include "tests/platform/editor/editor_test.h"

#include <QTemporaryDir>

#include <map>
#include <numbers>
#include <set>

namespace {

class DrawingCommandsTest : public EditorTest {
protected:
    template <class T> static const T& last() { return *AcDbObjectPointer<T>(drawing().lastEntity()); }

    // A block of a line from 0,0 to 10,0 with one attribute.
    static AcDbObjectId addBlock(AcDbDatabase& owner, const QString& name) {
        const AcDbObjectId id = owner.addBlock(name);
        AcDbObjectPointer<AcDbBlockTableRecord> block(id, AcDb::kForWrite);
        block->append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{10, 0, 0}));
        auto definition = std::make_unique<AcDbAttributeDefinition>();
        definition->tag = "length";
        definition->textString = "600";
        definition->position = {1, 2, 0};
        block->append(std::move(definition));
        return id;
    }
};

TEST_F(DrawingCommandsTest, CurvesLieInTheCurrentSystem) {
    // A system that stands upright: X along the world's Y, Y along its Z.
    acedCommand("UCS", {"3", "0,0,100", "0,1,100", "0,0,101"});
    const struct {
        const char* script;
        AcGePoint3d low, high;
    } cases[] = {
        {"LINE\n0,0\n10,5\n<enter>", {0, 0, 100}, {0, 10, 105}},
        {"LINE\n1,0\n@10, 5\n<enter>", {0, 1, 100}, {0, 11, 105}},
        {"CIRCLE\n10,10,3\n2", {3, 8, 108}, {3, 12, 112}},
        {"CIRCLE\n10,10\nD\n2", {0, 9, 109}, {0, 11, 111}},
        {"ARC\n0,0\n5,5\n10,0", {0, 0, 100}, {0, 10, 105}},
        {"ARC\n10,0\n5,5\n0,0", {0, 0, 100}, {0, 10, 105}}, // clockwise or not
        {"ELLIPSE\n-4,0\n4,0\n7", {0, -4, 93}, {0, 4, 107}},
        {"RECTANG\n0,0,2\n10,20", {2, 0, 100}, {2, 10, 120}},
        {"PLINE\n0,0\n10,0\nA\n10,8\nL\n0,8\nC", {0, 0, 100}, {0, 14, 108}},
        {"PLINE\n0,0\nA\nS\n5,5\n10,0\n<enter>", {0, 0, 100}, {0, 10, 105}},
        {"POINT\n1,2,3", {3, 1, 102}, {3, 1, 102}},
        {"CIRCLE\n10,10\n2\nSCALE\n$-1\n10,10\n3", {0, 4, 104}, {0, 16, 116}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(run(c.script), 0) << printed.toStdString();
        const AcDbExtents box = extentsOf(drawing().lastEntity());
        EXPECT_TRUE(box.minPoint.isEqualTo(c.low, {1e-6}) && box.maxPoint.isEqualTo(c.high, {1e-6}))
            << c.script << ": " << testing::PrintToString(box.minPoint)
            << testing::PrintToString(box.maxPoint);
    }
}

TEST_F(DrawingCommandsTest, CurvesWithoutASizeAreNotDrawn) {
    for (const char* script : {"LINE\n1,1\n1,1\n<enter>", "PLINE\n1,1\n1,1\nC", "RECTANG\n1,1\n1,9",
                               "ARC\n0,0\n5,0\n9,0", "ELLIPSE\n1,1\n1,1\n5", "CIRCLE\n1,1\n1,1"}) {
        run(script);
        EXPECT_TRUE(drawing().entities().empty()) << script;
    }
}

TEST_F(DrawingCommandsTest, OffsetsLieOnTheSideOfThePoint) {
    run("RECTANG\n0,0\n100,60");
    const AcDbObjectId outline = drawing().lastEntity();
    const struct {
        AcGePoint3d side;
        double distance, lowest;
    } cases[] = {{{50, 30, 0}, 5, 5}, {{50, 3, 0}, 18, 18}, {{50, -500, 0}, 5, -5}, {{-1, -1, 0}, 18, -18}};
    for (const auto& c : cases) {
        EXPECT_TRUE(acedCommand("OFFSET", {c.distance, outline, c.side, QString()}));
        EXPECT_NEAR(extentsOf(drawing().lastEntity()).minPoint.y, c.lowest, 1e-6);
    }
    // Inside there is no room for it.
    const size_t before = drawing().entities().size();
    EXPECT_FALSE(acedCommand("OFFSET", {40.0, outline, AcGePoint3d{50, 30, 0}, QString()}));
    EXPECT_EQ(drawing().entities().size(), before);
    // Beside a spline with corners runs no spline.
    const AcDbObjectId corner = drawing().append(
        AcDbCurve::create({SplineShape{1, {{0, 0, 0}, {100, 0, 0}, {100, 60, 0}}, {0, 0, 1, 2, 2}, {}}}));
    EXPECT_FALSE(acedCommand("OFFSET", {5.0, corner, AcGePoint3d{50, 30, 0}, QString()}));
    EXPECT_EQ(drawing().entities().size(), before + 1);
}

TEST_F(DrawingCommandsTest, JoiningKeepsTheFirstPiece) {
    run("PLINE\n0,0\n100,0\n<enter>\nLINE\n0,50\n100,50\n<enter>\nLINE\n0,0\n0,50\n<enter>\nARC\n100,0\n125,"
        "25\n100,50\n"
        "LINE\n500,0\n600,0\n<enter>");
    const AcDbObjectIdArray all = drawing().entities();
    EXPECT_TRUE(acedCommand(
        "pedit", {all[0], "j", AcDbObjectIdArray{all[1], all[2], all[3], all[4]}, QString(), QString()}));
    EXPECT_EQ(drawing().entities(), (AcDbObjectIdArray{all[0], all[4]}));
    AcDbObjectPointer<AcDbPolyline> outline(all[0]);
    double area = 0;
    EXPECT_TRUE(outline->closed && outline->getArea(area));
    EXPECT_NEAR(area, 5000 + std::numbers::pi * 25 * 25 / 2, 1e-6);
}

// As other programs leave them.
TEST_F(DrawingCommandsTest, PiecesAreJoinedThatMeetNearlyOrLieThereTwice) {
    using Lines = std::vector<Curve>;
    constexpr double pi = std::numbers::pi, whole = 600 * 400, rounded = whole - 100 * 100 * (1 - pi / 4);
    const auto line = [](double x1, double y1, double x2, double y2, double z = 0) {
        return Curve{LineShape{{x1, y1, z}, {x2, y2, z}}};
    };
    const auto upright = [](double x1, double z1, double x2, double z2) {
        return Curve{LineShape{{x1, 0, z1}, {x2, 0, z2}}};
    };
    const Curve bottom = line(0, 0, 600, 0), right = line(600, 0, 600, 400), top = line(600, 400, 0, 400),
                left = line(0, 400, 0, 0), shorterTop = line(500, 400, 0, 400),
                lowerRight = line(600, 0, 600, 300);
    SplineShape bend{3, {{500, 400, 0}, {555.228, 400, 0}, {600, 355.228, 0}, {600, 300, 0}}};
    bend.knots = {0, 0, 0, 0, 1, 1, 1, 1};
    const struct {
        const char* what;
        Lines pieces;
        size_t left; // the outline and what wasn't joined
        double area; // 0: stays open
    } cases[] = {
        {"two decimals",
         {bottom, left, shorterTop, lowerRight,
          Curve{ArcShape{{500.01, 299.99, 0}, -AcGeVector3d::kZAxis, 100, pi / 2, pi}}},
         1,
         rounded},
        {"an angle with two decimals",
         {bottom, right, left, Curve{ArcShape{{300, 0, 0}, AcGeVector3d::kZAxis, 500, 0.92735, 2.21424}}},
         1,
         whole + 500 * 500 * 0.643501 - 300 * 400},
        {"height", {bottom, line(600, 0, 600, 400, 1e-5), top, left}, 1, whole},
        {"spline", {bottom, left, shorterTop, lowerRight, Curve{bend}}, 1, rounded},
        {"last points twice, or nearly",
         {Curve{OutlineShape{{{{0, 0}}, {{600, 0}}, {{600, 0}}, {{600, 0}}}}}, right,
          Curve{OutlineShape{{{{0, 400}}, {{600, 400}}, {{600, 399.99}}}}}, left},
         1,
         whole},
        {"upright",
         {Curve{LineShape{{5, 0, 0}, {5, 600, 0}}}, Curve{LineShape{{5, 600, 0}, {5, 600, 400}}},
          Curve{LineShape{{5, 600, 400}, {5, 0, 400}}}, Curve{LineShape{{5, 0, 0}, {5, 0, 400}}}},
         1,
         whole},
        {"upright, with a hair",
         {Curve{LineShape{{5, 0, 0}, {5, 600, 0}}}, Curve{LineShape{{5, 600, 0}, {5, 599.99, 0.015}}},
          Curve{LineShape{{5, 599.99, 0.015}, {5, 600, 400}}}, Curve{LineShape{{5, 600, 400}, {5, 0, 400}}},
          Curve{LineShape{{5, 0, 0}, {5, 0, 400}}}},
         1,
         whole},
        {"upright, twice, with a hair that leads on",
         {upright(0, 0, 600, 0), upright(0, 0, 600, 0), upright(600, 0, 600.01, 0),
          upright(600, 0, 600.01, 0), upright(600.01, 0, 600, 400), upright(600.01, 0, 600, 400),
          upright(600, 400, 0, 400), upright(600, 400, 0, 400), upright(0, 400, 0, 0)},
         5,
         whole},
        {"a step on the ground, below a wall of more pieces",
         {bottom, line(600, 0, 600, 400), line(600, 400, 1200, 400), upright(600, 0, 600, 300),
          upright(600, 300, 300, 300), upright(300, 300, 0, 300), upright(0, 300, 0, 0)},
         5,
         0},
        {"on the ground, below an upright one of more pieces",
         {bottom, right, top, left, upright(600, 0, 600, 300), upright(600, 300, 300, 300),
          upright(300, 300, 300, 400), upright(300, 400, 0, 400), upright(0, 400, 0, 0)},
         6,
         whole},
        {"last points rounded and not",
         {Curve{OutlineShape{{{{0, 0}}, {{0, 0.004}}, {{600.004, 0}}, {{600, 0}}}}},
          Curve{OutlineShape{{{{600, 400}}, {{600.004, 0}}, {{600, 0}}}}}, top,
          Curve{OutlineShape{{{{0, 400}}, {{0, 0.004}}, {{0, 0}}}}}},
         1,
         whole},
        {"ends of an exact chain", {bottom, right, top, line(0, 400, 0, 0.003)}, 1, whole},
        {"twice, a hundredth apart",
         {bottom, line(600.01, 0, 600.01, 400), line(0, -0.01, 600, -0.01), top, right, left},
         3,
         whole},
        {"twice", {bottom, line(600, 0, 0, 0), right, right, top, top, left, left}, 5, whole},
        {"twice, with a hair between them",
         {bottom, bottom, line(600, 0, 600, 0.01), line(600, 0.01, 600, 0), line(600, 0.01, 600, 400), top,
          left},
         3,
         whole},
        {"twice, with a step that misses its neighbours",
         {bottom, bottom, right, right, line(600, 400, 300, 400), line(600, 400, 300, 400),
          line(300.01, 400, 300.01, 418), line(300.01, 400, 300.01, 418), line(300, 418, 0, 418),
          line(300, 418, 0, 418), line(0, 418, 0, 0), line(0, 418, 0, 0)},
         7,
         whole + 300 * 18},
        {"twice in parts", {line(600, 0, 200, 0), bottom, line(0, 0, 200, 0), right, top, left}, 2, whole},
        {"halves", {bottom, Curve{ArcShape{{300, 0, 0}, AcGeVector3d::kZAxis, 300, 0, pi}}}, 1, 45000 * pi},
        {"ring with a notch",
         {Curve{ArcShape{{}, AcGeVector3d::kZAxis, 300, 0, 2 * pi - 0.01}}, line(299.985, -3, 300, 0.005)},
         1,
         90000 * pi},
        {"metres, beside a long wall",
         {line(0, 0, 0.6, 0), line(0.6, 0.003, 0.6, 0.4), line(0, 0.003, 0, 0.4), line(0, 3, 20, 3)},
         4,
         0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        run("ERASE\nall");
        for (const Curve& piece : each.pieces)
            drawing().append(AcDbCurve::create(piece));
        EXPECT_EQ(run("PEDIT\n$1\nJ\nall\n<enter>"), 0);
        EXPECT_EQ(drawing().entities().size(), each.left);
        double area = 0;
        const AcDbObjectPointer<AcDbPolyline> outline(drawing().lastEntity());
        EXPECT_EQ(outline && outline->closed && outline->getArea(area), each.area > 0);
        EXPECT_NEAR(area, each.area, 10);
    }
}

// Boards can be made of polylines alone.
TEST_F(DrawingCommandsTest, AnOutlineOfAnotherKindBecomesAPolyline) {
    constexpr double pi = std::numbers::pi;
    const double half = std::sqrt(0.5);
    // Two quarters of a circle and its diameter. Each begins with the last point of the one before.
    const SplineShape halfDisc{2,
                               {{300, 0, 0},
                                {300, 300, 0},
                                {0, 300, 0},
                                {0, 300, 0},
                                {-300, 300, 0},
                                {-300, 0, 0},
                                {-300, 0, 0},
                                {0, 0, 0},
                                {300, 0, 0}},
                               {0, 0, 0, 1, 1, 1, 2, 2, 2, 3, 3, 3},
                               {1, half, 1, 1, half, 1, 1, 1, 1}};
    SplineShape open = halfDisc, bent = halfDisc;
    open.controlPoints.back().y = -50;
    bent.controlPoints[4].z = 1;
    const struct {
        const char* what;
        Curve curve;
        size_t corners; // 0: stays what it is
        double area;
    } cases[] = {
        {"spline", {halfDisc}, 3, 45000 * pi},
        {"line in space with few decimals",
         {PathShape{{{0, 0, 0}, {519.62, 0, 300}, {519.62, 400, 300}, {0.01, 400, 0}, {0, 0, 0}}}},
         4,
         240000},
        {"ends that miss each other by a hair",
         {PathShape{{{0, 0, 0}, {600, 0, 0}, {600, 400, 0}, {0, 400, 0}, {0, 0.001, 0}}}},
         4,
         240000},
        {"a small corner in metres",
         {PathShape{{{0, 0, 0}, {2, 0, 0}, {2, 0.6, 0}, {0.001, 0.6, 0}, {0, 0.599, 0}}, true}},
         5,
         1.2},
        {"open spline", {open}, 0, 0},
        {"spline that isn't flat", {bent}, 0, 0},
        {"there and back", {PathShape{{{0, 0, 0}, {600, 0, 0}}, true}}, 0, 0},
        {"circle", {ArcShape{{}, AcGeVector3d::kZAxis, 300}}, 0, 0},
        {"ellipse", {EllipseShape{{}, AcGeVector3d::kZAxis, {300, 0, 0}, 0.5}}, 0, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        run("ERASE\nall");
        drawing().append(AcDbCurve::create(each.curve));
        EXPECT_EQ(run("PEDIT\n$1\n<enter>"), 0);
        EXPECT_EQ(printed.contains("已變成復合線。"), each.corners > 0);
        const AcDbObjectPointer<AcDbPolyline> outline(drawing().lastEntity());
        ASSERT_EQ(bool(outline), each.corners > 0);
        if (!outline)
            continue;
        double area = 0;
        EXPECT_TRUE(outline->closed && outline->getArea(area));
        EXPECT_EQ(outline->vertices.size(), each.corners);
        EXPECT_NEAR(area, each.area, 10);
    }
}

TEST_F(DrawingCommandsTest, InsertingAsksNothingAboutBlocksAndAttributes) {
    const AcDbObjectId block = addBlock(drawing(), "Cam");
    EXPECT_TRUE(acedCommand("INSERT", {"cam", "5,5,0", "XYZ", 2.0, 3.0, 4.0, QString()}));
    const auto& scaled = last<AcDbBlockReference>();
    EXPECT_TRUE(scaled.block == block && scaled.scale.sx == 2 && scaled.scale.sy == 3 &&
                scaled.scale.sz == 4);
    ASSERT_EQ(scaled.attributes.size(), 1u);
    EXPECT_EQ(scaled.attributes[0].tag, "length");
    EXPECT_EQ(scaled.attributes[0].textString, "600");
    EXPECT_EQ(scaled.attributes[0].position, (AcGePoint3d{7, 11, 0}));

    EXPECT_TRUE(acedCommand("insert", {"Cam", AcGePoint3d{1, 0, 0}, "1", "1", 90.0}));
    EXPECT_NEAR(last<AcDbBlockReference>().rotation, std::numbers::pi / 2, 1e-12);

    EXPECT_TRUE(acedCommand("insert", {"*Cam", AcGePoint3d{1, 0, 0}, QString(), 90.0}));
    const AcDbObjectIdArray all = drawing().entities();
    EXPECT_TRUE(extentsOf(all[2]).maxPoint.isEqualTo({1, 10, 0}, {1e-9}));
    EXPECT_FALSE(acedCommand("insert", {"nowhere", AcGePoint3d{}, QString(), QString()}));
}

TEST_F(DrawingCommandsTest, AMirroredBlockStandsOnTheFloor) {
    AcDbObjectPointer<AcDbBlockTableRecord>(addBlock(drawing(), "Room"), AcDb::kForWrite)
        ->append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{10, 5, 3}));
    const struct {
        const char* answers;
        AcGePoint3d low, high;
    } cases[] = {{"Room\n0,0\n-1\n1\n0", {-10, 0, 0}, {0, 5, 3}},
                 {"Room\n0,0\n-2\n<enter>\n0", {-20, -10, 0}, {0, 0, 6}},
                 {"Room\n0,0\nXYZ\n-1\n1\n-1\n0", {-10, 0, -3}, {0, 5, 0}},
                 {"*Room\n0,0\n-1\n0", {-10, -5, 0}, {0, 0, 3}}};
    for (const auto& each : cases) {
        EXPECT_EQ(run(QString("INSERT\n") + each.answers), 0);
        const AcDbExtents box = extentsOf(drawing().lastEntity());
        EXPECT_EQ(box.minPoint, each.low) << each.answers;
        EXPECT_EQ(box.maxPoint, each.high) << each.answers;
        EXPECT_EQ(printed.contains("XYZ"), each.answers[0] != '*');
    }
}

TEST_F(DrawingCommandsTest, WhatIsLostWithItsBlockIsCounted) {
    const auto add = [](AcDbObjectId block, std::unique_ptr<AcDbEntity> entity) {
        AcDbObjectPointer<AcDbBlockTableRecord>(block, AcDb::kForWrite)->append(std::move(entity));
    };
    const AcDbPolyline round({{{0, 0}, 1}, {{50, 0}}}, true);
    add(addBlock(drawing(), "Top"), std::make_unique<AcDbPolyline>(round));
    add(addBlock(drawing(), "Note"), std::make_unique<AcDbForeignEntity>());
    add(drawing().addBlock("Bent"), std::make_unique<AcDbPolyline>(round));
    const QString lost = "有 %1 個物體不能這樣變換，拆開後沒有了。", kept = "有 1 個圖塊沒有拆開";
    const struct {
        const char* script;
        QString told;
        size_t left;
    } cases[] = {{"INSERT\nTop\n0,0\n2\n1\n0\nEXPLODE\nall", lost.arg(1), 2},
                 {"INSERT\nTop\n0,0\n-2\n2\n30\nEXPLODE\nall", {}, 3},
                 {"INSERT\nNote\n0,0\n1\n1\n0\nEXPLODE\nall", {}, 3},
                 {"INSERT\nNote\n9,0\n1\n1\n0\nINSERT\nTop\n0,0\n2\n1\n0\nEXPLODE\nall", lost.arg(2), 4},
                 {"INSERT\nBent\n0,0\n2\n1\n0\nEXPLODE\nall", kept, 1},
                 {"INSERT\n*Note\n9,0\n1\n0", "有 1 個物體不能這樣變換,沒有插入。", 2}};
    for (const auto& each : cases) {
        EXPECT_EQ(run(QString("ERASE\nall\n") + each.script), 0);
        EXPECT_EQ(drawing().entities().size(), each.left) << each.script;
        EXPECT_EQ(printed.contains("\n有 "), !each.told.isEmpty()) << printed.toStdString();
        EXPECT_TRUE(printed.contains(each.told)) << printed.toStdString();
    }
}

// Also in drawings of earlier releases, whose blocks tell only which file they came from.
TEST_F(DrawingCommandsTest, AFileComesAsItIsNowAndEachContentHasOneBlock) {
    for (const bool isOlder : {false, true}) {
        run("NEW");
        QTemporaryDir folder;
        const std::pair<const char*, int> files[] = {{"a", 10}, {"b", 20}, {"a", 10},
                                                     {"a", 30}, {"b", 10}, {"a", 20}};
        std::map<int, AcDbObjectId> blocks;
        for (const auto& [name, length] : files) {
            AcDbDatabase file;
            file.append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{double(length), 0, 0}));
            const QString path = folder.filePath(QString("%1/Leg.dxf").arg(name));
            QDir().mkpath(QFileInfo(path).path());
            ASSERT_TRUE(file.save(path));
            EXPECT_TRUE(acedCommand("INSERT", {path, "0,0", QString(), QString(), QString()}));
            const AcDbObjectId block = last<AcDbBlockReference>().block;
            EXPECT_EQ(blocks.emplace(length, block).first->second, block) << name << length;
            if (isOlder)
                AcDbObjectPointer<AcDbBlockTableRecord>(block, AcDb::kForWrite)
                    ->setXData({{XCode::Application, "KIV_BLOCK_FILE"}, {XCode::Text, path}});
        }
        for (size_t i = 0; i < std::size(files); ++i)
            EXPECT_EQ(extentsOf(drawing().entities()[i]).maxPoint.x, files[i].second) << i;
        EXPECT_EQ(blocks.size(), 3u);
        if (isOlder)
            continue;
        run("ERASE\n$1 $3 $5"); // all of 10
        EXPECT_EQ(drawing().purgeBlocks(false), 1);
        acedCommand("INSERT", {folder.filePath("a/Leg.dxf"), "0,0", QString(), QString(), QString()});
        EXPECT_EQ(last<AcDbBlockReference>().block, blocks[20]) << "its first name is free again";
    }
}

TEST_F(DrawingCommandsTest, AFileMayHoldABlockOfItsOwnName) {
    QTemporaryDir folder;
    AcDbDatabase file;
    file.append(std::make_unique<AcDbBlockReference>(addBlock(file, "Leg"), AcGePoint3d{5, 0, 0}));
    ASSERT_TRUE(file.save(folder.filePath("Leg.dxf")));
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(
            acedCommand("INSERT", {folder.filePath("Leg.dxf"), "0,0", QString(), QString(), QString()}));
        EXPECT_EQ(extentsOf(drawing().lastEntity()).maxPoint, (AcGePoint3d{15, 0, 0}));
    }
}

// A leg gets further points, and is put beside itself; a plan shows it in each of its states.
TEST_F(DrawingCommandsTest, AFileThatWasPutIntoItselfComesAsItIs) {
    const auto shown = [] {
        std::multiset<double> places;
        for (AcDbObjectId id : drawing().entities()) {
            forEachShown(*AcDbObjectPointer<AcDbEntity>(id),
                         [&](const AcDbEntity& entity, const AcGeMatrix3d& place, const AcDbObjectIdArray&) {
                             places.insert((place * static_cast<const AcDbPoint&>(entity).position).x);
                         });
        }
        return places;
    };
    for (const QString steps : {"point plan self plan", "point plan point self plan self self plan",
                                "point self plan self point plan self plan plan"}) {
        const QTemporaryDir folder;
        const QString leg = folder.filePath("Leg.dxf"), plan = folder.filePath("plan.dxf");
        run("NEW\nSAVEAS\n" + leg + "\nSAVEAS\n" + plan);
        std::map<QString, std::multiset<double>> expected;
        double x = 1;
        for (const QString& step : steps.split(' ')) {
            const QString& file = step == "plan" ? plan : leg;
            run("OPEN\n" + file);
            x *= 3;
            if (step == "point") {
                acedCommand("POINT", {AcGePoint3d{x, 0, 0}});
                expected[file].insert(x);
            } else {
                acedCommand("INSERT", {leg, AcGePoint3d{x, 0, 0}, QString(), QString(), QString()});
                for (const double each : std::multiset(expected[leg]))
                    expected[file].insert(each + x);
            }
            EXPECT_EQ(run("SAVE\nOPEN\n" + file), 0) << printed.toStdString();
            EXPECT_EQ(shown(), expected[file]) << steps.toStdString();
        }
        const size_t blocks = drawing().blocks().size();
        acedCommand("INSERT", {leg, "0,0", QString(), QString(), QString()});
        EXPECT_EQ(drawing().blocks().size(), blocks) << "what is known is shared";
    }
}

TEST_F(DrawingCommandsTest, WblockTakesTheEntitiesOut) {
    QTemporaryDir folder;
    for (const char* point : {"1,1", "5,1"})
        acedCommand("POINT", {point});
    const AcDbObjectId first = drawing().entities()[0];
    for (int again = 0; again < 2; ++again) {
        EXPECT_TRUE(acedCommand("WBLOCK", {folder.filePath("a.dwg"), "Y", QString(), AcGePoint3d{},
                                           drawing().entities()[0], QString()}));
        EXPECT_EQ(drawing().entities().size(), 1u - again);
    }
    EXPECT_TRUE(first.isErased());
    const auto written = AcDbDatabase::read(folder.filePath("a.dwg"));
    ASSERT_TRUE(written);
    EXPECT_EQ(written->entities().size(), 1u);
}

TEST_F(DrawingCommandsTest, PurgeRemovesUnusedBlocks) {
    addBlock(drawing(), "used");
    addBlock(drawing(), "unused");
    acedCommand("INSERT", {"used", "0,0", QString(), QString(), QString()});
    EXPECT_TRUE(acedCommand("Purge", {"block", QString(), "N"}));
    EXPECT_TRUE(drawing().findBlock("unused").isNull());
    EXPECT_FALSE(drawing().findBlock("used").isNull());
}

TEST_F(DrawingCommandsTest, ALayerIsFoundByItsPastedName) {
    acedCommand("LAYER", {"N", "Side"});
    acedCommand("LAYER", {"M", "Side\n"});
    EXPECT_EQ(drawing().currentLayer(), "Side");
    acedCommand("LAYER", {"S", "0"});
    acedCommand("LINE", {"0,0", "10,0", QString()});
    acedCommand("CHPROP", {drawing().lastEntity(), QString(), "LA", "\tSide\u3000", QString()});
    EXPECT_EQ(last<AcDbLine>().layer(), "Side");

    drawing().addLayer("Top\n"); // as earlier releases made it
    acedCommand("LAYER", {"S", "Top\n"});
    EXPECT_EQ(drawing().currentLayer(), "Top\n");
}

TEST_F(DrawingCommandsTest, AFileThatCannotBeReadLeavesTheDrawingAlone) {
    QTemporaryDir folder;
    QFile broken(folder.filePath("broken.dxf"));
    broken.open(QFile::WriteOnly);
    broken.write("0\nSECTION\n2\nENTITIES\n0\nLINE\n10\n");
    broken.close();
    run("POINT\n1,1\nOPEN\n" + broken.fileName() + "\nOPEN\n" + folder.path());
    EXPECT_EQ(drawing().entities().size(), 1u);
    EXPECT_TRUE(drawing().fileName().isEmpty());
}

} // namespace
