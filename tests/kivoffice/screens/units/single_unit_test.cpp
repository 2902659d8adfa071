/*
 * Checks a single screen as the user meets it: moved, mirrored, saved and reopened, changed
 * through the design dialog alone or with others, and shown as a mark in plan or as solids. Most
 * tests draw a unit, send commands and then read its end point, its box or its stored items. Since
 * a rebuild makes the block anew from those items, several tests rebuild and compare. Some depend
 * on places in the drawing, so the order in which entities are drawn matters.
 */
#include "kivadd/shell/drawing/entity_helpers.h"
#include "tests/kivoffice/screens/units/drawn_units.h"

namespace {

class SingleUnit : public DrawnUnits {
protected:
    // A failed ASSERT leaves only this helper; the calling test goes on with its own checks.
    static void rebuild(AcDbObjectId id) {
        const auto screen = openAs<FoldScreen2>(id);
        ASSERT_TRUE(screen && screen->Rebuild());
    }

    // A quarter circle of radius 1000 that leaves the origin along X and turns left.
    static void makeArc(FoldScreen2&, ScrSegment& segment) {
        // A quarter of 2 * pi * 1000. The end follows from the start, the centre and this width,
        // so the end given to drawUnit need not lie on the arc.
        segment.width = kPi * 500;
        segment.unit.isArc = true;
        segment.unit.centerPt = {0, 1000, 0};
    }

    static std::string endOf(AcDbObjectId id) {
        return textOf(openAs<FoldScreen2>(id)->GetSegUnitData().endPt);
    }

    static ResbufList itemsOf(AcDbObjectId id) {
        return AcDbObjectPointer<AcDbEntity>(id)->xData("KIV_FURPART");
    }
    static void setItems(AcDbObjectId id, const ResbufList& list) {
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setXData(list);
    }

    // Through the attribute editor, with the screen selected in the design dialog.
    static QString modify(const QString& design) {
        return type("ATTEDIT;$-1;[179] 1054=屏風整體 1056;[384] 1001@60,200 1001@@60,200 " + design +
                    ";[384] OK;[179] OK");
    }
};

TEST_F(SingleUnit, StaysWhereTheUserPutItAndKeepsItsFacesAndItsCover) {
    // In the last case the UCS has its origin at 300,0 and its X axis along the world's Y. The
    // mirror line is thus x = 300, and the end at 1000 goes to 600 - 1000 = -400.
    const struct {
        const char *moves, *end;
    } cases[] = {
        {"MOVE;$-1;0,0,0;100,200,300", "1100,1200,300"},
        {"ROTATE;$-1;0,0;90", "-1000,1000,0"},
        {"MIRROR;$-1;0,0;1,0;Y", "1000,-1000,0"},
        {"MIRROR;$-1;0,0;1,0;Y;MIRROR;$-1;0,0;0,1;Y", "-1000,-1000,0"},
        {"UCS;3;300,0;300,1;0,0;MIRROR;$-1;0,0;1,0;Y", "-400,1000,0"},
    };
    for (const bool arc : {false, true}) {
        for (const auto& c : cases) {
            SCOPED_TRACE(QString(arc ? "arc: %1" : "straight: %1").arg(c.moves).toStdString());
            type("NEW;PLINE;0,0;10,0;5,30;Close");
            const AcDbObjectId drawn =
                drawUnit({}, {1000, 1000, 0}, [&](FoldScreen2& screen, ScrSegment& segment) {
                    screen.doubleSided = screen.outCoverType = 1;
                    screen.outCoverLine = curveOf(entity(1));
                    segment.side1 = {ScrLay(1000, ScrLay::Wood)};
                    segment.side2 = {ScrLay(400), ScrLay(584)};
                    if (arc)
                        makeArc(screen, segment);
                });
            const double cover = volumeOf(onLayer(drawn, "屏風外蓋"));
            // The triangle drawn 10 wide and 30 high is fitted to the cover, 50 wide and 15 high,
            // so its area is 15 * 50 / 2 = 375. Volume over length gives that area; the straight
            // screen is 1000 * sqrt(2) long.
            EXPECT_NEAR(cover / (arc ? kPi * 500 : 1414.2), 15 * 50 / 2.0, 3);

            type(QString("%1;SAVEAS;%2;NEW;OPEN;%2")
                     .arg(c.moves, path(QString("%1-%2.dxf").arg(arc).arg(&c - cases))));
            const AcDbObjectId id = entity(2);
            // Only the one face has a second panel.
            const auto upperPanel = [id] {
                // The copies are needed just for measuring and go when the attempt ends; the count
                // of entities below would show any that stayed. They are moved by the block's
                // transform because the faces lie in block coordinates.
                const DrawingAttempt forgotten;
                AcDbObjectIdArray placed;
                for (AcDbObjectId face : onLayer(id, "屏風第2層"))
                    placed.push_back(kiv_ARX_CloneEntity(face, kiv_GetBlockTransformMatrix(id)));
                return boxOf(placed);
            };
            const std::string box = boxOf({id}), panel = upperPanel();
            // The first round shows whether the reopened screen rebuilds in place, the second
            // whether the rebuilt one does.
            for (int round = 0; round < 2; ++round) {
                rebuild(id);
                EXPECT_EQ(boxOf({id}), box);
                EXPECT_EQ(upperPanel(), panel);
                EXPECT_EQ(endOf(id), c.end);
                EXPECT_NEAR(volumeOf(onLayer(id, "屏風外蓋")), cover, 1);
                EXPECT_EQ(drawing().entities().size(), 2);
            }
        }
    }
}

TEST_F(SingleUnit, ReadsOlderListsAndRefusesBrokenOnes) {
    const AcDbObjectId id = drawUnit({}, {1200, 0, 0}, [](FoldScreen2& screen, ScrSegment& segment) {
        screen.sideAllow = 10;
        screen.is3d = false;
        segment.side1.front().text1 = "布";
        segment.side2 = {ScrLay(400), ScrLay(584, ScrLay::Wood)};
    });
    // Behind the six items of every part.
    constexpr int kVersion = 7, kStyle = 8, kAllowance = 29, kSolid = 33, kLayerCount = 35,
                  kBetweenFaces = 40;
    const ResbufList written = itemsOf(id);
    // The one layer of the first face takes four items, 36 to 39. Behind it come two more items
    // and the two layers of the second face, 50 in all.
    ASSERT_EQ(written.size(), kBetweenFaces + 2 + 2 * 4);
    EXPECT_EQ(written[kAllowance], resbuf(XCode::Distance, 10.0));

    // The second version has no allowance yet, so the item is taken out and must be read as 0.
    ResbufList second = written;
    second[kVersion] = {XCode::Short, 2};
    second.erase(second.begin() + kAllowance);
    ResbufList first = written;
    first[kVersion] = {XCode::Short, 1};
    first[kStyle] = {XCode::Text, QString(200, 'x')};
    // Changed from the back to the front: the insertion at 40 and the removal at 33 leave the
    // earlier places valid, so the constants still fit.
    first.insert(first.begin() + kBetweenFaces,
                 {{XCode::Short, 1}, {XCode::Text, "a"}, {XCode::Distance, 1.0}, {XCode::Short, 2}});
    first.erase(first.begin() + kSolid);
    first.erase(first.begin() + kAllowance);
    for (const ResbufList* list : {&second, &first}) {
        setItems(id, *list);
        rebuild(id);
        const auto screen = openAs<FoldScreen2>(id);
        EXPECT_EQ(itemsOf(id)[kVersion], written[kVersion]);
        EXPECT_EQ(screen->sideAllow, 0);
        // The first version doesn't say whether the screen is solid, and it counts as solid. In
        // the second the stored false remains.
        EXPECT_EQ(screen->is3d, list == &first);
        // The name of 200 letters is cut on reading.
        EXPECT_LE(screen->styleName.size(), 29);
        EXPECT_EQ(screen->segments.at(0).side1.at(0).text1, "布");
        EXPECT_EQ(screen->segments.at(0).side2.at(1), ScrLay(584, ScrLay::Wood));
    }

    ResbufList tooMany = written;
    tooMany[kLayerCount] = {XCode::Short, 30000};
    // One list promises more layers than it holds, the other lacks its last item.
    for (const ResbufList& list : {tooMany, ResbufList(written.begin(), written.end() - 1)}) {
        setItems(id, list);
        EXPECT_FALSE(openAs<FoldScreen2>(id));
    }
}

TEST_F(SingleUnit, ANewShapeLeavesTheStartInTheSameDirection) {
    const QString straight = "menu:32807;[773] 1294=off OK";
    const QString arc = "menu:32807;[773] 1294=on 1046=475 OK"; // its length makes half a circle
    drawUnit({}, {1000, 0, 0}, makeArc);
    type("MIRROR;$-1;0,0;1,0;Y");
    const struct {
        QString design;
        const char* end;
    } steps[] = {{arc, "0,-1000,0"}, {straight, "1571,0,0"}, {arc, "0,1000,0"}, {straight, "1571,0,0"}};
    // The length of 1571 stays through all steps; over pi it gives a radius of 500, so the half
    // circle ends 1000 to the side. The mirrored arc turns right, and a new arc still does. A
    // straight screen has no side to remember, so the arc after it turns left.
    for (const auto& step : steps) {
        SCOPED_TRACE(modify(step.design).toStdString());
        EXPECT_EQ(endOf(entity(1)), step.end);
    }
}

TEST_F(SingleUnit, AnArcThatWouldRunThroughItselfLeavesTheScreenAsItWas) {
    type("PLINE;0,0;10,0;5,30;Close");
    const AcDbObjectId id = drawUnit({}, {1000, 0, 0}, [](FoldScreen2& screen, ScrSegment& segment) {
        screen.outCoverType = 1;
        screen.outCoverLine = curveOf(entity(1));
        makeArc(screen, segment);
    });
    const ResbufList before = itemsOf(id);
    // The full circle of radius 1000 measures 6283.19, so 6284 is already too long, while 6283
    // below fits and ends 0.19 before its start.
    for (const QString width : {"6284", "1e6"}) {
        const QString said = modify("menu:32794;[385] 1128=" + width + " OK;[384] OK;[384] 回退");
        EXPECT_TRUE(said.contains("整圓的周長")) << said.toStdString();
        const auto screen = openAs<FoldScreen2>(id); // also without the dialog
        screen->segments.front().width = width.toDouble();
        EXPECT_FALSE(screen->Rebuild());
        // The refused rebuild must leave the stored items alone, although the open object already
        // holds the new width.
        ASSERT_EQ(itemsOf(id), before);
        EXPECT_EQ(drawing().entities().size(), 2);
    }
    modify("menu:32794;[385] 1128=6283 OK");
    EXPECT_EQ(endOf(id), "0,0,0");
    EXPECT_EQ(openAs<FoldScreen2>(id)->outCoverType, 1);
}

TEST_F(SingleUnit, TheDesignerSeesTheWidthWithItsAllowance) {
    const AcDbObjectId id =
        drawUnit({}, {1000, 0, 0}, [](FoldScreen2& screen, auto&) { screen.sideAllow = 10; });
    const QString said = modify("menu:32794;[385] 1128? Cancel;[384] 1036;[516] 1092=5 1006=自定義 OK");
    // The designer sees 1000 + 2 * 10 = 1020. That total stays when the allowance becomes 5, so
    // the screen itself grows to 1020 - 2 * 5 = 1010.
    EXPECT_TRUE(said.contains("1128=1020")) << said.toStdString();
    EXPECT_EQ(endOf(id), "1010,0,0");
    // No outline has been given for the cover of one's own, so the choice doesn't take effect.
    EXPECT_EQ(openAs<FoldScreen2>(id)->outCoverType, 0);
}

TEST_F(SingleUnit, SeveralAreModifiedTogetherAndEachKeepsItsPlaceAndCover) {
    type("PLINE;0,0;10,0;5,30;Close");
    const AcDbObjectId arc = drawUnit({}, {1000, 0, 0}, makeArc);
    const AcDbObjectId covered = drawUnit({5000, 0, 0}, {5000, 800, 0}, [](FoldScreen2& screen, auto&) {
        screen.outCoverType = 1;
        screen.outCoverLine = curveOf(entity(1));
    });
    drawUnit({9000, 0, 0}, {9000, 800, 0}, [](FoldScreen2& screen, auto&) { screen.styleName = "0.7"; });
    type("MIRROR;$2;0,0;1,0;Y");
    const QString first = "$2", second = "$3", other = "$4";

    // The third unit has another style, and that ends the selection before any design.
    EXPECT_TRUE(type("ModifyFs2;" + first + ";" + other + ";<enter>").contains("必須選擇同一款式屏風!"));
    type("ModifyFs2;" + first + ";<esc>");

    const QString said = type("ModifyFs2;" + first + ";" + first + ";$1;" + second +
                              ";<enter>;<enter>;[384] 1001@60,200 1001@@60,200 menu:32814;"
                              "[384] 1036;[516] 1007=80 OK;[384] OK");
    // Picking the first screen again or the polyline doesn't count, so the second screen is asked
    // for three times.
    EXPECT_EQ(said.count("請選擇第2塊屏風:"), 3) << said.toStdString();
    EXPECT_EQ(endOf(arc), "1000,-1000,0");
    // Takes over the quarter circle but keeps its own start and direction: from 5000,0 upward and
    // to the left it ends at 4000,1000. It turns left although the first one was mirrored and
    // turns right.
    EXPECT_EQ(endOf(covered), "4000,1000,0");
    EXPECT_EQ(openAs<FoldScreen2>(covered)->H, 80);
    EXPECT_EQ(openAs<FoldScreen2>(covered)->outCoverType, 1);
    // One undo takes back the change to all of them.
    type("U");
    EXPECT_EQ(endOf(covered), "5000,800,0");
}

// The design of the first one counts for all.
TEST_F(SingleUnit, WhoseSecondFaceGoesWhenSeveralAreModifiedIsNamedBefore) {
    // Only a second face that differs from the first is lost, and only when the first screen has
    // none. The question mark in the script lets the message stay away in the other cases.
    const struct {
        bool firstHasTwoFaces, othersDiffer, goes;
    } cases[] = {{false, true, true}, {true, true, false}, {false, false, false}};
    for (const auto& c : cases) {
        type("NEW");
        drawUnit({}, {1000, 0, 0},
                 [&](FoldScreen2& screen, auto&) { screen.doubleSided = c.firstHasTwoFaces; });
        const AcDbObjectId other = drawUnit({0, 500, 0}, {1000, 500, 0}, [&](auto& screen, auto& segment) {
            screen.doubleSided = true;
            if (c.othersDiffer)
                segment.side2 = {ScrLay(400), ScrLay(584)};
        });
        const QString said = type("ModifyFs2;$1;$2;<enter>;<enter>;[384] OK;[message?] yes");
        EXPECT_EQ(said.contains("要保留面2，請分開修改"), c.goes) << said.toStdString();
        EXPECT_EQ(openAs<FoldScreen2>(other)->segments[0].side2.size(), c.othersDiffer && !c.goes ? 2u : 1u);
    }
}

TEST_F(SingleUnit, GivesItsSizesToAnotherThroughTheAttributeEditor) {
    drawUnit({}, {1000, 0, 0}, [](FoldScreen2& screen, auto&) {
        screen.H = 80;
        screen.elevation = 125;
        screen.bottomCoverH = 300;
    });
    const AcDbObjectId target = drawUnit({0, 500, 0}, {1000, 500, 0});
    const QString said = type("ATTEDIT;$1;[179] 1054? 1054=屏風厚,膠腳高 1057;$2;[179] OK");
    EXPECT_TRUE(said.contains("膠腳高 | 125")) << said.toStdString();
    // The thickness of 80 shows as 500 - 41 to 500 + 41, the same 1 beyond each side as the 26 of
    // a screen 50 thick.
    EXPECT_EQ(boxOf({target}), "0,459,0 1000,541,1273");
}

TEST_F(SingleUnit, IsAPlanMarkOrSolidsAsTheUserChooses) {
    const AcDbObjectId id = drawUnit({}, {1000, 0, 0});
    const std::string solid = boxOf({id});
    // The line is there so that "all" also catches something that is no screen. The rebuild after
    // it must keep the mark and not bring back the solids.
    type("LINE;0,0;1,1;<enter>;FsBuild2d;all");
    rebuild(id);
    EXPECT_EQ(boxOf({id}), "0,-25,0 1000,25,0");
    type("FsBuild2d3d;all");
    EXPECT_EQ(boxOf({id}), solid);
    EXPECT_EQ(solid, "0,-26,0 1000,26,1173");

    EXPECT_TRUE(type("ShowFsFace1Face2;all;<enter>").contains("鍵繼續"));
    // Entity 2 is the line, so there is no face to show and nothing to wait for.
    EXPECT_FALSE(type("ShowFsFace1Face2;$2").contains("鍵繼續"));
}

TEST_F(SingleUnit, ThePlanViewportHidesTheSolidsAlone) {
    // Of these layers only 屏風第1層 may be added to the plan viewport's list.
    for (const char* layer : {"3d_mesh", "屏風", "屏風柱", "2d", "屏風第1層", "高隔間第1層"})
        drawing().addLayer(layer);
    drawing().registerApplication("ACAD");
    const auto addViewport = [](const char* frozen) {
        auto viewport = std::make_unique<AcDbViewportTableRecord>();
        viewport->name = frozen;
        viewport->setXData({{XCode::Application, "ACAD"}, {XCode::Layer, frozen}});
        drawing().addRecord(std::move(viewport));
    };
    // Writes a bar for each viewport's application item and after it the layers frozen there, so
    // the viewports stay apart in the text.
    const auto frozen = [] {
        QStringList layers;
        for (AcDbObjectId id : drawing().records<AcDbViewportTableRecord>())
            for (const resbuf& item : AcDbObjectPointer<AcDbObject>(id)->xData("ACAD"))
                layers << (item.code == XCode::Layer ? std::get<QString>(item.value) : "|");
        return layers.join(' ').toStdString();
    };
    addViewport("2d");
    type("FsTransToPlan");
    // A viewport that freezes just 2d is not taken for the plan, and nothing is added.
    EXPECT_EQ(frozen(), "| 2d");

    addViewport("3d_mesh");
    type(QString("SAVEAS;%1;NEW;OPEN;%1;FsTransToPlan").arg(path("plan.dxf")));
    EXPECT_EQ(frozen(), "| 2d | 3d_mesh 屏風第1層");
    // The layer is hidden in that viewport alone and stays visible elsewhere.
    EXPECT_FALSE(drawing().isLayerFrozen("屏風第1層"));
    type("U");
    EXPECT_EQ(frozen(), "| 2d | 3d_mesh");
    type(QString("REDO;SAVE;NEW;OPEN;%1").arg(path("plan.dxf")));
    EXPECT_EQ(frozen(), "| 2d | 3d_mesh 屏風第1層");
}

} // namespace
