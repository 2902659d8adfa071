#include "platform/drawing/groups.h"
#include "platform/editor/selection.h"
#include "tests/kivcabinet/saved_projects.h"

#include <gmock/gmock.h>

#include <set>

using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::UnorderedElementsAreArray;

namespace {

// Two customers' kitchens that overlap in one drawing, and a front that the designer has drawn himself.
class OwnParts : public SavedProjects {
protected:
    OwnParts() {
        QDir::setCurrent(folder.path());
        for (const auto& [project, x] : {std::pair("lin", 0.0), {"wang", 300.0}}) {
            CabinetCell cabinet = cell(800), dishwasher = cell(600), unit = cell(800);
            cabinet.doorStyle = CabinetCell::OneDoor;
            dishwasher.kind = CabinetCell::Empty;
            unit.kind = CabinetCell::Standard;
            unit.drawing = "$:\\LIB\\家具設計圖庫\\櫥柜\\雙門地柜800.dwg";
            addRun(set.groundRuns, project, "a", {cabinet, dishwasher, unit}, {x, 0, 0});
            addRun(set.wallRuns, project, "a", {cabinet}, {x, 0, 0});
        }
        save();
        lin = drawnBy(kRebuildLin);
        wang = drawnBy("RebuildCab\n[114] 1070=wang 1004");
        front =
            drawnBy("GeneralBd\n[162] 1054=方形 1011=596 1003=18 1004=666 1079=on 1053=0 OK\n802,-568,117");
    }

    ~OwnParts() override { QDir::setCurrent(usualFolder); }

    using Handles = std::vector<std::string>;

    static Handles handlesOf(const AcDbObjectIdArray& entities) {
        Handles handles;
        for (AcDbObjectId id : entities)
            handles.push_back(id.handle().toStdString());
        return handles;
    }
    static QString picked(const Handles& handles) {
        QStringList picks;
        for (const std::string& handle : handles)
            picks << "$#" + QString::fromStdString(handle);
        return picks.join(' ');
    }
    static QString parts(int first, int last) { // of the drawing, in their order
        QStringList picks;
        for (int i = first; i <= last; i++)
            picks << "$" + QString::number(i);
        return picks.join(' ') + '\n';
    }
    static Handles drawnBy(const QString& script) {
        const size_t before = AcDbDatabase::working().entities().size();
        run(script);
        Handles all = handlesOf(AcDbDatabase::working().entities());
        return {all.begin() + before, all.end()};
    }
    static Handles selectedBy(const QString& script) {
        run(script);
        return handlesOf(selectedEntities());
    }

    static std::multiset<std::array<long, 6>> places(const Handles& parts) {
        std::multiset<std::array<long, 6>> boxes;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            AcDbExtents box;
            if (std::ranges::find(parts, id.handle().toStdString()) == parts.end())
                continue;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            const auto [low, high] = std::pair(box.minPoint, box.maxPoint);
            boxes.insert({std::lround(low.x), std::lround(low.y), std::lround(low.z), std::lround(high.x),
                          std::lround(high.y), std::lround(high.z)});
        }
        return boxes;
    }

    static inline const QString kRebuildLin = "RebuildCab\n[114] 1070=lin 1004",
                                kInsertAll = // into a new drawing
                                "SAVEAS\nall.dxf\n[message?] yes\nNEW\nINSERT\n*all.dxf\n0,0\n1\n<enter>";
    const QString usualFolder = QDir::currentPath();
    Handles lin, wang, front;
};

TEST_F(OwnParts, ARebuildReplacesThemWhateverBecameOfThem) {
    ASSERT_GT(lin.size(), 20u);
    const QString side = "$#" + QString::fromStdString(lin[2]), door = "$#" + QString::fromStdString(lin[9]);
    // One after the other.
    const QString changes[] = {"",
                               "MOVE\nall\n0,0\n700,0",
                               "MIRROR\nall\n0,0\n0,1\ny",
                               "UCS\n3\n500,500,500\n@0,1\n@0,0,1\nROTATE\nall\n0,0\n37\nUCS\n<enter>",
                               "DeGroup\nall",
                               "openBd\n" + door + "\n-90\n<esc>",
                               "MOVE\n" + side + "\n0,0\n0,-3000",
                               "SAVEAS\na.dxf\nNEW\nOPEN\na.dxf",
                               "ERASE\nall\nU"};
    for (const QString& change : changes) {
        const std::string said = run(change).toStdString();
        EXPECT_THAT(selectedBy(kRebuildLin), UnorderedElementsAreArray(lin)) << said;
        run("U");
    }
}

TEST_F(OwnParts, ARebuiltKitchenStandsWhereItHasBeenBroughtTo) {
    const auto designed = places(lin);
    const std::string door = lin[9];
    run("MIRROR\nall\n0,0\n0,1\ny\nROTATE\nall\n0,0\n37\nMOVE\nall\n0,0\n5000,700");
    EXPECT_EQ(places(drawnBy(kRebuildLin)), places(lin));

    // Doors that were forgotten, open or aside, don't tell where their kitchen stood.
    run("U\nU\nU\nU");
    const Handles opened{lin[9]}, aside(lin.end() - 2, lin.end());
    for (const auto& [left, change] :
         {std::pair(opened, "openBd\n%1\n-90\n<esc>"), {aside, "MOVE\n%1\n0,0\n900,0"}}) {
        Handles others = lin;
        std::erase_if(others, [&](const std::string& part) { return std::ranges::count(left, part); });
        run(QString(change).arg(picked(left)) + "\nERASE\n" + picked(others));
        EXPECT_EQ(places(drawnBy(kRebuildLin)), designed) << change;
        run("U\nU\nU");
    }
}

// As the help fits a kitchen: of each row one cabinet is fitted, and copied to the places of its like.
TEST_F(OwnParts, ACabinetThatWasCopiedToThePlaceOfAnotherBelongsToTheKitchen) {
    set = {};
    addRun(set.groundRuns, "lin", "a", {cell(800), cell(800), cell(800)});
    addRun(set.wallRuns, "lin", "a", {cell(800), cell(800), cell(800)});
    save();
    const QString second = "COPY\n%1\n0,0\n-800,0\n", first = "COPY\n%1\n0,0\n-1600,0\n";
    for (const QString& change : {first + second, "MIRROR\n%1\n1600,0\n1600,1\nn\n" + first,
                                  second + first + "COPY\n%1\n0,0\n0,0\nERASE\n%1\n"}) {
        run("NEW");
        const Handles made = drawnBy(kRebuildLin);
        const auto designed = places(made);
        // Each cabinet has 9 boards; plinth, worktop and backsplash lie between the rows.
        ASSERT_EQ(made.size(), 3 * 9 + 5 + 3 * 9);
        Handles fitted, others;
        for (const int row : {0, 32}) {
            const auto cabinets = made.begin() + row;
            others.insert(others.end(), cabinets, cabinets + 18);
            fitted.insert(fitted.end(), cabinets + 18, cabinets + 27);
        }
        const QString secondShelf = "\narrayBoard1\n$2\n$1\n$5\n2\n";
        run("ERASE\n" + picked(others) + secondShelf + change.arg(picked(fitted)) + "MOVE\nall\n0,0\n700,0");
        const Handles all = handlesOf(AcDbDatabase::working().entities());
        EXPECT_THAT(selectedBy(kRebuildLin), UnorderedElementsAreArray(all)) << change.toStdString();
        run("ERASE\np\nMOVE\nall\n0,0\n-700,0");
        EXPECT_EQ(places(handlesOf(AcDbDatabase::working().entities())), designed) << change.toStdString();
    }
}

// The first cabinet stands 800 wide and 550 deep in front of the wall, between z = 115 and 785.
TEST_F(OwnParts, BoardsThatWereBuiltInAreNamedAndStay) {
    set = {};
    addRun(set.groundRuns, "lin", "a", {cell(800), cell(800)});
    save();
    const struct {
        const char *what, *size, *place;
        bool isBuiltIn;
    } cases[] = {{"a shelf", "1011=764 1004=500 1003=18", "18,-520,300", true},
                 {"a drawer's front", "1011=796 1004=200 1003=18 1079=on 1053=0", "2,-568,117", true},
                 {"a box on the worktop", "1011=300 1004=300 1003=300", "100,-400,815", false},
                 {"a filler", "1011=30 1004=666 1003=18 1079=on 1053=0", "1602,-568,117", false},
                 {"a panel at the end", "1011=18 1004=815 1003=550 1079=on 1053=0", "1600,-550,0", false},
                 {"a stool", "1011=300 1004=300 1003=300", "100,-900,0", false}};
    for (const auto& [what, size, place, isBuiltIn] : cases) {
        for (const QString change :
             {"", "MIRROR\nall\n0,0\n0,1\ny\nROTATE\nall\n0,0\n37\nMOVE\nall\n0,0\n700,0"}) {
            run("NEW\n" + kRebuildLin);
            const Handles board = drawnBy(QString("GeneralBd\n[162] 1054=方形 %1 OK\n%2").arg(size, place));
            ASSERT_EQ(board.size(), 1u);
            run(change);
            for (const QString again : {"", "ERASE\np\n"}) {
                EXPECT_EQ(run(again + kRebuildLin).contains("後來裝進這些櫥柜的1塊板"), isBuiltIn) << what;
                EXPECT_THAT(handlesOf(selectedEntities()), Not(Contains(board[0]))) << what;
            }
        }
    }
}

// Beyond x = 6000 stands what belongs to others: wang's kitchen, and the copies next door.
TEST_F(OwnParts, WhatWasMovedOrCopiedByHandGoesWithTheKitchenWhereItStands) {
    set = {};
    const std::vector<CabinetCell> cabinets{cell(800), cell(800), cell(800)};
    addRun(set.groundRuns, "lin", "north", cabinets);
    addRun(set.groundRuns, "lin", "south", cabinets, {0, -5000, 0});
    addRun(set.wallRuns, "lin", "above", cabinets);
    addRun(set.groundRuns, "wang", "a", cabinets, {10000, 0, 0});
    save();
    // Nine boards a cabinet; behind those of a ground run its plinth, worktop and backsplash.
    const QString north = parts(1, 9), wang = parts(92, 100), all = parts(1, 91);
    const struct {
        const char* what;
        QString change;
    } cases[] = {
        {"room for a fridge", "MOVE\n" + parts(10, 27) + "0,0\n900,0\nMOVE\n" + parts(74, 91) + "0,0\n900,0"},
        {"a copy moved aside", "ERASE\n" + parts(10, 27) + "COPY\n" + north + "0,0\n800,0\nCOPY\n" + north +
                                   "0,0\n1600,0\nMOVE\n" + parts(-9, -1) + "0,0\n5000,0"},
        {"to wang", "ERASE\n" + wang + "COPY\n" + north + "0,0\n10000,0\nERASE\n" + north},
        {"moved to wang", "ERASE\n" + parts(101, 109) + "MOVE\n" + north + "0,0\n10800,0"},
        {"from wang", "COPY\n" + wang + "0,0\n-10000,0\nERASE\n" + north},
        {"from the other row", "COPY\n" + north + "0,0\n0,-5000\nERASE\n" + parts(33, 41)},
        {"next door",
         "COPY\n" + all + "0,0\n20000,0\nERASE\n" + parts(133, 141) + "MOVE\n" + north + "0,0\n20800,0"},
        {"by itself", "COPY\n" + north + "0,0\n7000,-3000\nMOVE\n" + parts(19, 27) + "0,0\n900,0"},
        {"a shelf aside", "MOVE\n$2\n0,0\n0,-3000"},
        {"the old one to compare", // and the new one's worktop is erased
         kRebuildLin + "\nMOVE\np\n0,0\n20000,0\nERASE\n" + parts(-64, -60)},
        {"a shelf from wang", "COPY\n$93\n0,0\n-10000,0"},
        {"copies only", "COPY\n" + all + "0,0\n0,0\nCOPY\n" + all + "0,0\n20000,0\nERASE\n" + all +
                            "ERASE\n" + parts(33, 41) + "MOVE\n" + parts(33, 41) + "0,0\n900,0"},
        {"from a project that is deleted", "COPY\n" + wang + "0,0\n-10000,0\nERASE\n" + north +
                                               "DelCab\n[114] 1070=wang 1004\n[message] yes\n[114] 退出"},
    };
    for (const auto& [what, change] : cases) {
        run("NEW");
        const auto designed = places(drawnBy(kRebuildLin));
        run("RebuildCab\n[114] 1070=wang 1004\n" + change);
        Handles own;
        for (AcDbObjectId id : AcDbDatabase::working().entities()) {
            AcDbExtents box;
            AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
            if (box.minPoint.x < 6000)
                own.push_back(id.handle().toStdString());
        }
        const Handles made = drawnBy(kRebuildLin);
        EXPECT_THAT(handlesOf(selectedEntities()), UnorderedElementsAreArray(own)) << what;
        EXPECT_EQ(places(made), designed) << what;
    }
}

TEST_F(OwnParts, WhatIsNotOfTheKitchenStays) {
    CabinetCell cabinet = cell(800), gap = cell(800);
    cabinet.doorStyle = CabinetCell::OneDoor;
    gap.kind = CabinetCell::Empty;
    set = {};
    addRun(set.groundRuns, "lin", "below", {cabinet, cabinet, cabinet});
    addRun(set.wallRuns, "lin", "above", {cabinet, cabinet, cabinet});
    // Eleven parts a cabinet, the last two its door and handle; plinth, worktop and backsplash are 34 to 38.
    const auto copyFirstOfRow = [](int first) { // to the places of the others
        const QString copy = "COPY\n" + parts(first, first + 10) + "0,0\n";
        return "ERASE\n" + parts(first + 11, first + 32) + copy + "800,0\n" + copy + "1600,0\n";
    };
    const QString copyBelow = copyFirstOfRow(1), copyAbove = copyFirstOfRow(39);
    const struct {
        const char* what;
        QString change;
        std::vector<CabinetCell> above; // as the wall row is designed then
        int stays;
    } cases[] = {
        {"a hood here, and none next door",
         copyAbove + "COPY\nall\n0,0\n4100,0\nERASE\n" + parts(61, 71),
         {},
         71},
        {"no wall row here, but next door", "COPY\nall\n0,0\n4100,0\nERASE\n" + parts(39, 71), {}, 71},
        {"a peninsula",
         "COPY\n" + parts(1, 11) + "0,0\n0,0\nROTATE\n" + parts(-11, -1) + "0,0\n-90\nMOVE\n" +
             parts(-11, -1) + "0,0\n600,-600",
         {},
         11},
        {"a worktop as a shelf", "COPY\n$37\n0,0,0\n0,0,600", {}, 1},
        {"fronts of copies", copyBelow + "MOVE\n" + parts(-2, -1) + "0,0\n0,-1500", {}, 0},
        {"copies where the new ones stand",
         copyAbove + "MOVE\n" + parts(-22, -1) + "0,0\n800,0",
         {cabinet, gap, cabinet, cabinet},
         0},
        {"a longer row, kept to compare", kRebuildLin + "\nMOVE\np\n0,0\n0,-4000", {cabinet, cabinet}, 71},
    };
    for (const auto& [what, change, above, stays] : cases) {
        save();
        run("NEW\n" + kRebuildLin);
        if (!above.empty()) {
            KitchenCabinetSet changed = saved();
            changed.wallRuns.front().cells = above;
            ASSERT_TRUE(SaveKitchenProjects(path(file), changed));
        }
        run(change);
        const Handles made = drawnBy(kRebuildLin);
        run("ERASE\np");
        EXPECT_EQ(AcDbDatabase::working().entities().size(), made.size() + stays) << what;
    }
}

TEST_F(OwnParts, AWallRowHangsAsHighAsItDidWhenAHoodHasTakenAFloor) {
    set = {};
    addRun(set.groundRuns, "lin", "below", {cell(800), cell(800)});
    addRun(set.wallRuns, "lin", "above", {cell(800), cell(800)});
    save();
    for (const QString& copy : {QString(), "COPY\nall\n0,0\n0,0\nERASE\n" + parts(1, 40), kInsertAll}) {
        run("NEW");
        const Handles made = drawnBy(kRebuildLin);
        // Each cabinet has nine boards; plinth, worktop and backsplash lie between the rows.
        run("MOVE\n" + parts(24, 41) + "0,0,0\n0,0,100");
        const auto hung = places(made);
        run("ERASE\n$33\n" + copy);
        EXPECT_EQ(places(drawnBy(kRebuildLin)), hung) << copy.toStdString();
    }
}

TEST_F(OwnParts, ACabinetFromAnotherCustomersDrawingGoesWithTheKitchenWhereItStands) {
    const struct {
        double y; // where the other kitchen was designed
        QString copy;
    } cases[] = {{0, ""}, {-9000, ""}, {0, kInsertAll}, {-9000, kInsertAll}};
    for (const auto& [y, copy] : cases) {
        set = {};
        addRun(set.groundRuns, "lin", "a", {cell(800), cell(800)});
        addRun(set.groundRuns, "wang", "a", {cell(800), cell(800)}, {0, y, 0});
        save();
        run("NEW\nRebuildCab\n[114] 1070=wang 1004\nERASE\n" + parts(10, 23) +
            "SAVEAS\ncabinet.dxf\n[message?] yes\nNEW");
        const auto designed = places(drawnBy(kRebuildLin));
        run("ERASE\n" + parts(10, 18) + copy + QString("\nINSERT\n*cabinet.dxf\n800,%1\n1\n<enter>").arg(-y));
        run(kRebuildLin + "\nERASE\np");
        EXPECT_EQ(places(handlesOf(AcDbDatabase::working().entities())), designed) << y << copy.toStdString();
    }
}

// The first is a cabinet's floor, the last a board beside the cabinets.
TEST_F(OwnParts, ABoardThatWasMovedOrCopiedALittleIsReplacedWhereItBelongs) {
    const auto all = [] { return handlesOf(AcDbDatabase::working().entities()); };
    const auto built = places(all());
    for (const QString command : {"MOVE", "COPY"}) {
        for (const size_t part : {size_t(0), lin.size() - 1}) {
            run(command + '\n' + picked({lin[part]}) + "\n0,0,0\n0,-5,5");
            lin = drawnBy(kRebuildLin);
            run("ERASE\np");
            EXPECT_EQ(places(all()), built) << command.toStdString() << part;
        }
    }
}

TEST_F(OwnParts, ARunThatIsAddedToAMirroredKitchenIsDesignedWithTheOthers) {
    run("MIRROR\nall\n0,0\n0,1\ny");
    const Handles added = drawnBy("MakeKit\n[114] 1070=lin 新建吊柜\n-3000,0\n-2000,0\n<enter>\n-2500,-40\n"
                                  "[吊柜] 名稱=b 下一步\n[櫥柜] 預覽@@9,9 menu:添加\n"
                                  "[438] 單元類型=系統缺省單元 單元寬度=1000 OK\n[櫥柜] 完成");
    const std::vector<AcGePoint3d> outline = saved().wallRuns.back().outline;
    ASSERT_EQ(outline.size(), 2u);
    EXPECT_LT(outline[0].distanceTo({2000, 0, 0}) + outline[1].distanceTo({3000, 0, 0}), 1e-6);
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        AcDbExtents box;
        AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
        if (std::ranges::find(added, id.handle().toStdString()) != added.end()) {
            EXPECT_TRUE(box.minPoint.x > -3001 && box.maxPoint.x < -1999);
        }
    }
}

TEST_F(OwnParts, OfCopiesOnlyOneIsReplaced) {
    run("MIRROR\nall\n0,-3000\n1,-3000\nn\nCOPY\nall\n0,0\n9000,0");
    EXPECT_THAT(run(kRebuildLin).toStdString(), HasSubstr("另外84個零件"));
    EXPECT_THAT(handlesOf(selectedEntities()), UnorderedElementsAreArray(lin));

    // Without the one that stands in its place it is the nearest.
    run("U\nERASE\n" + picked(lin));
    EXPECT_EQ(selectedBy(kRebuildLin).size(), lin.size());
    for (AcDbObjectId id : selectedEntities()) {
        AcDbExtents box;
        AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box);
        EXPECT_TRUE(box.maxPoint.y < -5000 && box.maxPoint.x < 5000);
    }
}

TEST_F(OwnParts, ThoseOfAnotherInstallationAreNoneOfAProjectWithTheSameName) {
    save(); // the same runs, but these have never been drawn
    EXPECT_THAT(run(kRebuildLin).toStdString(), HasSubstr("還有別的櫥柜板件"));
    EXPECT_TRUE(selectedEntities().empty());
}

// As earlier releases have left them.
TEST_F(OwnParts, WithoutTheirNoteTheyCountWhereTheCabinetsHaveTheirSides) {
    run("ERASE\n" + picked(wang));
    Handles sides;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        const AcDbObjectPointer<AcDbEntity> part(id, AcDb::kForWrite);
        part->setXData({{XCode::Application, "KIV_KITCHEN_PART"}});
        if (part->layer() == "櫥柜左旁板")
            sides.push_back(id.handle().toStdString());
    }
    const std::string floor = lin.front();
    run("ERASE\n" + picked({floor}));
    std::erase(lin, floor);
    EXPECT_THAT(selectedBy(kRebuildLin), UnorderedElementsAreArray(lin));
    for (const QString& change : {"ERASE\n" + picked(sides), QString("MOVE\nall\n0,0\n700,0")}) {
        run("U\n" + change);
        EXPECT_THAT(run(kRebuildLin).toStdString(), HasSubstr("還有別的櫥柜板件"));
        EXPECT_TRUE(selectedEntities().empty());
    }
}

TEST_F(OwnParts, WithoutTheirNoteTheyAreFoundBesideShelvesThatHaveOne) {
    const std::string shelf = lin[1], shelfAbove = lin[lin.size() - 8];
    run("ERASE\n" + picked(wang));
    const Handles copied = drawnBy("COPY\n" + picked({shelf}) + "\n0,0,0\n0,0,100\nCOPY\n" +
                                   picked({shelfAbove}) + "\n0,0,0\n0,0,-1300");
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        AcDbExtents box;
        const AcDbObjectPointer<AcDbEntity> part(id, AcDb::kForWrite);
        part->getGeomExtents(box);
        if (box.maxPoint.z < 1000 && !std::ranges::count(copied, id.handle().toStdString())) // the ground row
            part->setXData({{XCode::Application, "KIV_KITCHEN_PART"}});
    }
    lin.insert(lin.end(), copied.begin(), copied.end());
    EXPECT_THAT(run(kRebuildLin).toStdString(), Not(HasSubstr("還有別的櫥柜板件")));
    EXPECT_THAT(handlesOf(selectedEntities()), UnorderedElementsAreArray(lin));
}

} // namespace
