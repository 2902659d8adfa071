#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/system_parameters.h"
#include "partvault/catalogue/catalogue.h"
#include "platform/editor/installation.h"
#include "tests/kivcabinet/saved_projects.h"
#include "tests/support/built_files.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

// The list shows "Home", then "home".
class ProjectCommands : public SavedProjects {
protected:
    ProjectCommands() {
        addRun(set.groundRuns, "home", "b", {cell(600)});
        addRun(set.groundRuns, "Home", "b", {cell(700)});
        addRun(set.groundRuns, "home", "a", {cell(800)});
        addRun(set.wallRuns, "home", "a", {cell(900)});
        save();
        before = read(file);
    }

    static size_t drawn() { return AcDbDatabase::working().entities().size(); }

    QByteArray before;
};

TEST_F(ProjectCommands, ACancelAtAnyStepLeavesFileAndDrawingAlone) {
    const QStringList newRun{"0,0", "2000,0", "<enter>", "500,-500"};
    const QStringList editing{"[439] 1004@@9,9 menu:40001", "[438] 1001=系統缺省單元 OK"};
    const QStringList ways[] = {
        QStringList{"MakeKit", "[114] 1070:2 新建地柜"} + newRun + QStringList{"[1576] 1139=c OK"} + editing +
            QStringList{"[439] 1002", "[1576] OK"},
        QStringList{"MakeKit", "[114] 新項目", "[117] 1012=new OK", "[114] 新建吊柜"} + newRun +
            QStringList{"[1569] 1139=c OK"} + editing,
        QStringList{"RebuildCab", "[114] 1070:2 1045=<吊柜>a 1219", "[1569] 1139=renamed OK"} + editing,
        {"DelCab", "[114] 1070:2 1004", "[message] yes"},
        {"CabinetDrawing", "[114] 1070:2 1004"}};
    const size_t blocks = AcDbDatabase::working().blocks().size();
    for (const QStringList& way : ways) {
        for (int steps = 1; steps <= way.size(); steps++) {
            SCOPED_TRACE(run(way.first(steps).join('\n')).toStdString()); // all that follows is cancelled
            EXPECT_EQ(read(file), before);
            EXPECT_EQ(drawn(), 0u);
            EXPECT_EQ(AcDbDatabase::working().blocks().size(), blocks);
        }
    }
}

TEST_F(ProjectCommands, NewCabinetsInAnEmptyDrawingAreNobodysYet) {
    addRun(set.groundRuns, "", "a", {cell(600)}); // of a project without a name
    save();
    const std::string projects = run("MakeKit\n[114] 1070?").toStdString();
    EXPECT_THAT(projects, HasSubstr("  home"));
    EXPECT_THAT(projects, Not(HasSubstr("> ")));
}

TEST_F(ProjectCommands, WhatIsDeletedIsWhatTheSortedListShows) {
    run(R"(DelCab
        [114] 1070:2 1045:2 1219
        [message] yes
        [114] 1045:2 1219
        [message] no
        [114] 1045:2 1219
        [message] yes
        [114] OK)");
    KitchenCabinetSet rest = set;
    rest.groundRuns = {set.groundRuns[1]};
    EXPECT_TRUE(saved() == rest);
    EXPECT_EQ(read(file + ".bak"), before);
}

TEST_F(ProjectCommands, NamesThatDifferInCaseAreTwoProjects) {
    run("CabinetDrawing\n[114] 1070:1 1004\n0,0");
    const AcDbObjectId plan = AcDbDatabase::working().entities().at(0);
    EXPECT_EQ(kiv_RetrieveBlock(plan).size(), 8u); // one worktop and one cell

    run("DelCab\n[114] 1070:2 1004\n[message] yes\n[114] OK");
    set.groundRuns = {set.groundRuns[1]};
    set.wallRuns.clear();
    EXPECT_TRUE(saved() == set);
}

TEST_F(ProjectCommands, AfterANewStartAProjectIsRebuiltAsItWasMade) {
    run(R"(MakeKit
        [114] 新項目
        [117] 1012=HOME OK
        [114] 新建地柜
        0,0
        2000,0
        <enter>
        500,-500
        [1576] 1139=b OK
        [439] 1004@@9,9 menu:40001
        [438] 1001=系統缺省單元 OK
        [439] OK)");
    const auto extents = [] {
        std::vector<AcGePoint3d> corners;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            AcDbExtents box;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            corners.insert(corners.end(), {box.minPoint, box.maxPoint});
        }
        return corners;
    };
    const std::vector<AcGePoint3d> made = extents();
    ASSERT_FALSE(made.empty());
    before = read(file);

    restart();
    run("NEW\nRebuildCab\n[114] 1070=HOME 1004");
    EXPECT_EQ(extents(), made);
    run("U");
    EXPECT_EQ(drawn(), 0u);
    EXPECT_EQ(read(file), before);
}

TEST_F(ProjectCommands, WhatARebuiltRunReplacesIsLeftSelected) {
    run("RebuildCab\n[114] 1070:2 1004");
    run("RECTANG\n0,0\n500,-500"); // lies where the kitchen stands, and is none of it
    const AcDbObjectIdArray old = AcDbDatabase::working().entities();
    EXPECT_THAT(run("RebuildCab\n[114] 1070:2 1004\nERASE\np").toStdString(),
                HasSubstr("按Delete鍵即可刪除"));
    EXPECT_EQ(drawn(), old.size());
    for (AcDbObjectId entity : old)
        EXPECT_EQ(entity.isErased(), entity != old.back());
    EXPECT_FALSE(run("ERASE\nall\nRebuildCab\n[114] 1070:2 1004").contains("Delete"));
}

// A narrow cabinet stands at 0,0. Its worktop runs on along 1200, and is left with the backsplash in the end.
TEST_F(ProjectCommands, ANewRowSaysWhatStandsInItsPlace) {
    set.groundRuns[2].cells[0].width = 80;
    set.groundRuns[2].outline[1].x = 1200;
    save();
    run("RebuildCab\n[114] 1070:2 1045=<地柜>a 1219\n[1576] OK\n[439] OK");
    set = saved();
    const struct {
        QString kind, outline;
        bool isInCabinet, isUnderWorktop;
    } rows[] = {{"地柜", "0,0\n988,0\n<enter>\n500,-50", true, true},
                {"吊柜", "0,0\n988,0\n<enter>\n500,-50", false, false},
                {"地柜", "80,0\n1080,0\n<enter>\n500,-50", false, true},
                {"地柜", "0,0\n988,0\n<enter>\n500,50", false, false},             // behind the wall
                {"地柜", "0,-550\n0,-1550\n<enter>\n50,-1000", false, false},      // round the corner
                {"地柜", "-568,-1000\n-568,0\n<enter>\n-500,-500", false, false}}; // looks at its side
    for (const bool isWhole : {true, false}) {
        for (const auto& [kind, outline, isInCabinet, isUnderWorktop] : rows) {
            const QString said = run(QString("MakeKit\n[114] 1070:2 新建%1\n%2\n[%1] 名稱=new OK\n"
                                             "[439] 1004@@9,9 menu:40001\n"
                                             "[438] 1001=系統缺省單元 1004=800 OK\n[439] OK")
                                         .arg(kind, outline));
            EXPECT_EQ(said.contains("還有別的櫥柜板件"), isWhole ? isInCabinet : isUnderWorktop)
                << said.toStdString();
            run("U");
            save();
        }
        QStringList cabinet;
        for (size_t part = 1; part <= drawn() - 2; part++)
            cabinet << QString("$%1").arg(part);
        run("ERASE\n" + cabinet.join(' '));
        EXPECT_EQ(drawn(), 2u);
    }
}

TEST_F(ProjectCommands, SimpleFramesAreNamedOnceWhereTheyAreMade) {
    systemParameters().Cab_Simple = true;
    CabinetCell unit = cell(800);
    unit.kind = CabinetCell::Standard;
    unit.drawing = "$:\\LIB\\家具設計圖庫\\櫥柜\\雙門地柜800.dwg";
    addRun(set.groundRuns, "units", "a", {unit});
    save();
    EXPECT_EQ(run("RebuildCab\n[114] 1070=home 1004").count("只生成了簡單框架"), 1);
    EXPECT_EQ(run("RebuildCab\n[114] 1070=units 1004").count("只生成了簡單框架"), 0);
    systemParameters() = {};
}

TEST_F(ProjectCommands, NoRowsAreRebuiltInEachOther) {
    for (const double end : {3098, 3000}) { // an earlier release left the first corner empty
        GroundKitchenCabinet& corner = addRun(set.groundRuns, "corners", QString::number(end),
                                              {cell(800), cell(800), cell(860), cell(800)});
        corner.outline = {{0, 0, 0}, {3000, 0, 0}, {end, -2800, 0}};
        corner.depths = {550, 550};
        corner.corners = {{tagKitchenCabinetCorner::LaterRunsThrough}};
        corner.cells[3].segment = 1;
    }
    save();
    const std::string shown = run("RebuildCab\n[114] 1070=corners 1004").toStdString();
    EXPECT_THAT(shown, HasSubstr("<地柜>3000 第1段的柜單元太長, 伸進了第2段"));
    EXPECT_THAT(shown, Not(HasSubstr("<地柜>3098")));
    EXPECT_GT(drawn(), 0u);
    const std::vector<GroundKitchenCabinet> rebuilt = saved().groundRuns;
    EXPECT_EQ(rebuilt[3].corners[0].kind, tagKitchenCabinetCorner::LeftEmpty);
    EXPECT_EQ(rebuilt[4].corners[0].kind, tagKitchenCabinetCorner::LaterRunsThrough);
}

TEST_F(ProjectCommands, AssigningAModelChangesNothingElse) {
    set.wallRuns[0].cells = {cell(3000), cell(3000)}; // too long, and deeper than their segment
    set.wallRuns[0].depths = {380};
    save();
    run(R"(ModCabStyle
        [114] 1070:2 1045=<吊柜>a 改型號
        [439] 1004@320,240 1004@@9,9 menu:32772
        [價格系數] 系數=1.5 OK
        [439] OK
        [114] OK)");
    set.wallRuns[0].cells[0].priceFactor = 1.5;
    EXPECT_TRUE(saved() == set);
}

TEST_F(ProjectCommands, WhatWasChangedIsNotLostWithoutAQuestion) {
    const QString assign = " 改型號\n[439] 1004@70,240 1004@@9,9 menu:40011\n[539] 產品=K0101 OK\n[439] OK\n";
    const std::pair<QString, bool> ways[] = {
        {"ModCabStyle\n[114] 1070:2\n", false},
        {"ModCabStyle\n[114] 1070:2" + assign, true},
        {"DelCab\n[114] 1070:2 1004\n[message] yes\n", true},
    };
    for (const auto& [way, asks] : ways) {
        EXPECT_EQ(run(way + "[114] Cancel\n[message?] yes").contains("還沒有保存"), asks);
        EXPECT_EQ(read(file), before);
    }
    run("MakeKit\n[114] 1070:2" + assign + "[114] 新建地柜\n<esc>");
    const KitchenCabinetSet kept = saved();
    EXPECT_EQ(kept.groundRuns.size(), set.groundRuns.size());
    EXPECT_EQ(kept.wallRuns[0].cells[0].productCode, "K0101");
}

TEST_F(ProjectCommands, NoCommandWritesOverADamagedFile) {
    const QByteArray cut = before.chopped(30);
    const QByteArray spare = read(file + ".bak");
    write(file, cut);
    for (const char* command : {"MakeKit", "DelCab", "RebuildCab", "ModCabStyle", "CabQuo", "CabinetDrawing"})
        EXPECT_THAT(run(command).toStdString(), HasSubstr("KitDesign.dat\"無效"));
    EXPECT_EQ(read(file), cut);
    EXPECT_EQ(read(file + ".bak"), spare);
}

TEST_F(ProjectCommands, WithoutAHandleForTheDoorsTheyDoNotEndSilently) {
    ASSERT_TRUE(hwDatabase().execute("DELETE FROM FURHandle"));
    EXPECT_THAT(run("MakeKit").toStdString(), HasSubstr("五金件庫中沒有拉手!"));
}

TEST_F(ProjectCommands, AnUpdateLeavesTheProjects) {
    QDir().mkpath(path("update"));
    QFile::remove(path(".installed/KitDesign.dat")); // as in an installation from before there were kitchens
    for (const QByteArray release : {"", "another"}) {
        write("update/KitDesign.dat", release);
        prepareRoot(folder.path(), path("update"), moduleFolder());
        EXPECT_EQ(read(file), before);
    }
}

} // namespace
