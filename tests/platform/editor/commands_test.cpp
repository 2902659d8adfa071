#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/editor/variables.h"
#include "tests/platform/editor/editor_test.h"

namespace {

using CommandsTest = EditorTest;

TEST_F(CommandsTest, AScriptAnswersTheBoxesOfTheStartAndTheEnd) {
    for (const auto& [word, status, points] : {std::tuple("yes", 0, 1u), std::tuple("no", 1, 0u)}) {
        AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
        QString lines = QString("[message] %1\nPOINT\n0,0").arg(word), said;
        QTextStream script(&lines), out(&said);
        const auto start = [] {
            messageBox("壞了");
            return askYesNo("繼續?");
        };
        EXPECT_EQ(runScript(script, out, false, start, [] { askYesNo("保存?"); }), status);
        EXPECT_EQ(AcDbDatabase::working().entities().size(), points);
        EXPECT_TRUE(said.startsWith("壞了\n繼續?\n") && said.endsWith("保存?\n")) << said.toStdString();
    }
}

TEST_F(CommandsTest, AQuietScriptPrintsWhatItIsAskedForAndWhatGoesWrong) {
    run("? off\nPOINT\n0,0\n? \"a point\"\nSAVEAS\n/no/such/folder/a.dxf\n? on\nPOINT\n1,1\n? off\nNOSUCH");
    const char* lines[] = {"a point", "/no/such/folder", "命令: POINT", "1,1", "NOSUCH"};
    const QStringList said = printed.split('\n', Qt::SkipEmptyParts);
    ASSERT_EQ(said.size(), std::size(lines)) << printed.toStdString();
    for (size_t i = 0; i < std::size(lines); ++i)
        EXPECT_TRUE(said[i].contains(lines[i])) << said[i].toStdString();
}

TEST_F(CommandsTest, WhatCouldNotBeMadeShowsInTheExitStatus) {
    const std::pair<const char*, int> cases[] = {
        {"INSERT\nmissing.dxf", 1}, {"U", 0}, {"POINT\n0,0", 0}, {"TESTCODE", 1}};
    addCommand("test", "TESTCODE", [] { reportFault("\n無法生成 板"); });
    for (const auto& [script, status] : cases) {
        EXPECT_EQ(run("? off\n" + QString(script)), status) << script;
        EXPECT_EQ(printed.isEmpty(), QString(script).startsWith("POINT") || QString(script) == "U") << script;
    }
}

TEST_F(CommandsTest, SentCommandsTakeTheirAnswersAndLeavePausesToTheUser) {
    run("POINT\n0,0,0");
    const AcDbObjectId point = drawing().lastEntity();
    const struct {
        std::vector<CommandArgument> answers;
        const char* typed;
        bool done;
        double x;
    } cases[] = {
        {{point, QString(), AcGePoint3d(), AcGePoint3d{10, 0, 0}}, "", true, 10},
        {{point, QString(), "0,0,0", kPause}, "5,0,0", true, 15},
        {{point, QString(), "0,0,0", kPause}, "~7,0\n0,0,0", true, 15}, // the pointer moves first
        {{point, QString(), "0,0,0", kPause}, "<esc>", false, 15},
        {{point, QString(), "0,0,0"}, "", false, 15}, // an answer is missing
        {{point, QString(), "here", "5,0,0"}, "", false, 15},
        {{AcDbObjectId(), QString(), "0,0,0", "5,0,0"}, "", false, 15},
    };
    for (const auto& c : cases) {
        bool done = false;
        EXPECT_EQ(runInCommand([&] { done = acedCommand("move", c.answers); }, c.typed), 0)
            << printed.toStdString();
        EXPECT_EQ(done, c.done);
        EXPECT_EQ(extentsOf(point).minPoint.x, c.x);
    }
    EXPECT_FALSE(acedCommand("NOSUCHCOMMAND"));
    // The user's answer must fit as everywhere else.
    EXPECT_EQ(runInCommand(
                  [&] {
                      acedCommand("move", {point, QString(), "0,0,0", kPause});
                  },
                  "here\n5,0"),
              1);
}

TEST_F(CommandsTest, EveryUcsCommandCanBeTakenBackOnce) {
    const auto send = [](std::vector<CommandArgument> answers) { return acedCommand("UCS", answers); };
    const AcGePoint3d origin{100, 0, 0}, onX{100, 10, 0}, inPlane{100, 0, 10};
    EXPECT_TRUE(send({"n", "3", origin, onX, inPlane}));
    EXPECT_EQ(ucsToWorld({1, 2, 3}), (AcGePoint3d{103, 1, 2}));
    EXPECT_TRUE(send({QString()}));
    EXPECT_TRUE(send({QString()}));                     // world again
    EXPECT_FALSE(send({"3", origin, origin, inPlane})); // no such system: nothing changes
    EXPECT_FALSE(send({"Object", AcDbObjectId()}));
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(ucsToWorld({1, 2, 3}), (AcGePoint3d{1, 2, 3})) << i;
        EXPECT_TRUE(send({"P"}));
    }
    EXPECT_EQ(ucsToWorld({1, 2, 3}), (AcGePoint3d{103, 1, 2}));
    EXPECT_TRUE(send({"P"}));
    EXPECT_EQ(ucsToWorld({1, 2, 3}), (AcGePoint3d{1, 2, 3}));
    EXPECT_FALSE(send({"P"}));
}

TEST_F(CommandsTest, CurvesFixTheirCoordinateSystem) {
    const AcGeVector3d normal{1, 0, 0};
    auto outline =
        std::make_unique<AcDbPolyline>(std::vector<AcDbPolyline::Vertex>{{{0, 0}}, {{9, 0}}, {{9, 5}}}, true);
    outline->normal = normal;
    for (AcDbObjectId curve :
         {drawing().append(std::make_unique<AcDbCircle>(AcGePoint3d{1, 2, 3}, normal, 5)),
          drawing().append(
              std::make_unique<AcDbEllipse>(AcGePoint3d{1, 2, 3}, normal, AcGeVector3d{0, 9, 0}, 0.5)),
          drawing().append(std::move(outline))}) {
        EXPECT_TRUE(acedCommand("UCS", {"Object", curve}));
        EXPECT_EQ(ucsToWorld({0, 0, 1}) - ucsToWorld({}), normal);
        acedCommand("UCS", {"P"});
    }
}

TEST_F(CommandsTest, OneCommandIsOneStepWhateverItNests) {
    run("POINT\n0,0");
    runInCommand([&] {
        acedCommand("UNDO", {"G"});
        acedCommand("POINT", {"1,0"});
        acedCommand("UNDO", {"E"});
        acedCommand("POINT", {"2,0"});
        acedCommand("UNDO", {"E"}); // without a beginning
    });
    EXPECT_EQ(drawing().entities().size(), 3u);
    run("U");
    EXPECT_EQ(drawing().entities().size(), 1u);
    run("REDO");
    EXPECT_EQ(drawing().entities().size(), 3u);
    run("UNDO\n2");
    EXPECT_EQ(drawing().entities().size(), 0u);
}

TEST_F(CommandsTest, UInsideACommandTakesBackItsLastGroup) {
    run("POINT\n0,0");
    runInCommand([&] {
        acedCommand("POINT", {"1,0"});
        acedCommand("UNDO", {"G"});
        acedCommand("POINT", {"2,0"});
        acedCommand("POINT", {"3,0"});
        acedCommand("UNDO", {"E"});
        acedCommand("U");
    });
    EXPECT_EQ(drawing().entities().size(), 2u);
}

TEST_F(CommandsTest, PostedCommandsWaitForTheEndOfTheRunningOne) {
    size_t meanwhile = 99;
    runInCommand(
        [&] {
            acedPostCommand("POINT\n");
            meanwhile = drawing().entities().size();
        },
        "1,0");
    EXPECT_EQ(meanwhile, 0u);
    EXPECT_EQ(drawing().entities().size(), 1u);
}

TEST_F(CommandsTest, ANameCanBeTakenOnce) {
    EXPECT_TRUE(addCommand("test", "TwiceCmd", [] {}));
    EXPECT_FALSE(addCommand("other", "TWICECMD", [] {}));
    EXPECT_FALSE(addCommand("test", "List", [] {}));
    removeGroup("TEST");
    EXPECT_FALSE(runCommand("TwiceCmd"));
}

TEST_F(CommandsTest, TemporaryVectorsAreErasedByDrawingThemAgain) {
    clearTemporaryVectors();
    acedCommand("UCS", {"3", "10,0,0", "11,0,0", "10,1,0"});
    acedGrDraw({0, 0, 0}, {5, 0, 0}, 1);
    acedGrDraw({0, 0, 0}, {0, 5, 0}, -1);
    ASSERT_EQ(temporaryVectors().size(), 2u);
    EXPECT_EQ(temporaryVectors()[0].to, (AcGePoint3d{15, 0, 0}));
    acedGrDraw({0, 0, 0}, {0, 5, 0}, -1);
    acedGrDraw({5, 0, 0}, {0, 0, 0}, 0);
    EXPECT_TRUE(temporaryVectors().empty());
}

TEST_F(CommandsTest, VariablesKnowTheDrawing) {
    EXPECT_EQ(acedGetVar("DWGTITLED").toInt(), 0);
    drawing().setFileName("/tmp/櫃.dxf");
    EXPECT_EQ(acedGetVar("dwgname").toString(), "櫃.dxf");
    EXPECT_EQ(acedGetVar("DWGPREFIX").toString(), "/tmp/");
    EXPECT_EQ(acedGetVar("DWGTITLED").toInt(), 1);
    EXPECT_FALSE(acedSetVar("DWGNAME", "x"));
    EXPECT_FALSE(acedSetVar("osmode", "many"));
    EXPECT_FALSE(acedGetVar("nosuch").isValid());
}

} // namespace
