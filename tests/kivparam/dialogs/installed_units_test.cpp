/*
 * Builds the units of the installed library through its dialog and measures the furniture that
 * results. Boards are reduced to boxes, from which the tests take the outer extents, the number of
 * boards and whether they touch without overlapping. Further tests compare the library file with
 * what its sample script produces, open doors and drawers, and check undo. NEW empties the drawing
 * between builds, since the measurements take in whatever boards it holds.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/editor/prompts.h"
#include "tests/kivparam/dialogs/library_fixture.h"
#include "tests/support/built_files.h"

namespace {

using InstalledUnits = UnitLibrary;

struct Box {
    AcGePoint3d low, high;

    // Along each axis, how far the two reach into each other; negative is a gap. Sorted.
    std::array<double, 3> shared(const Box& other) const {
        std::array depths{std::min(high.x, other.high.x) - std::max(low.x, other.low.x),
                          std::min(high.y, other.high.y) - std::max(low.y, other.low.y),
                          std::min(high.z, other.high.z) - std::max(low.z, other.low.z)};
        std::ranges::sort(depths);
        return depths;
    }
};

std::vector<Box> boxesOfBoards() {
    std::vector<Box> boxes;
    for (const AcDbObjectId id : AcDbDatabase::working().entities()) {
        double size = 0;
        // Things that are not boards are passed over. The three sizes go into one throwaway
        // variable, as the corners are what counts.
        if (Box box; openAs<Board>(id) && kiv_GetObjectExtentDim(id, size, size, size, box.low, box.high))
            boxes.push_back(box);
    }
    return boxes;
}

std::string extentsOf(const std::vector<Box>& boxes) {
    QStringList ranges;
    for (const auto axis : {&AcGePoint3d::x, &AcGePoint3d::y, &AcGePoint3d::z}) {
        // With no boxes these limits stay as they are and give a range that matches no expected
        // text.
        double low = 1e9, high = -1e9;
        for (const Box& box : boxes) {
            low = std::min(low, box.low.*axis);
            high = std::max(high, box.high.*axis);
        }
        ranges << QString("%1..%2").arg(qRound(low)).arg(qRound(high));
    }
    return ranges.join(' ').toStdString();
}

// No board lies in another, and each rests against one with a face.
void expectSoundFurniture(const std::vector<Box>& boxes) {
    constexpr double kTolerance = 1e-6;
    for (const Box& box : boxes) {
        int contacts = 0;
        for (const Box& other : boxes) {
            if (&other == &box)
                continue;
            const std::array depths = box.shared(other);
            EXPECT_LT(depths[0], kTolerance) << &box - boxes.data() << " and " << &other - boxes.data();
            // Depths are sorted, so this asks for one axis where the faces meet and two where they
            // overlap by more than 1. A shelf end against a side gives about 0, 18, 300 and
            // counts; boards that meet along an edge give two zeros and do not.
            contacts += depths[0] > -kTolerance && depths[1] > 1;
        }
        EXPECT_GT(contacts, 0) << &box - boxes.data();
    }
}

TEST_F(InstalledUnits, AreWhatTheirScriptMakes) {
    const QByteArray installed = read(file);
    // Without its boards the file differs from the installed one, so a script that did nothing
    // would fail.
    changeStored([](std::vector<Param_Unit>& units) { units[0].boards.clear(); });
    QFile script(dataFolder() + "/../samples/parametric_units.kiv");
    ASSERT_TRUE(script.open(QIODevice::ReadOnly));
    run(QString::fromUtf8(script.readAll()));
    EXPECT_TRUE(read(file) == installed);
}

TEST_F(InstalledUnits, HavePicturesDescriptionsAndMaterialsOfTheRightThickness) {
    ASSERT_EQ(stored().size(), 5u);
    for (const Param_Unit& unit : stored()) {
        SCOPED_TRACE(unit.name.toStdString());
        EXPECT_TRUE(CDIB().Load(unit.picture));
        for (const tagParamData& parameter : unit.parameters)
            EXPECT_FALSE(parameter.description.isEmpty());
        for (const Param_Board& board : unit.boards) {
            ASSERT_EQ(board.boardMats.size(), 1u);
            EXPECT_EQ(board.boardMats[0].thickness, board.thickness);
        }
    }
    EXPECT_TRUE(CDIB().Load("ParamUnit.bmp") && CDIB().Load("UnitCreate.bmp"));
}

TEST_F(InstalledUnits, AreSoundWithTheirOwnValuesAndWithOthersTurned) {
    const struct {
        QString type, name;
        size_t boards;
        std::string own, changed; // the second with 901, 503, 707 and 90, turned by 90 degrees
    } cases[] = {
        {"Cabinet", "開放層架", 8, "0..800 0..300 0..1200", "497..1000 2000..2901 50..757"},
        {"Cabinet", "單門柜", 8, "0..450 -18..400 0..800", "497..1018 2000..2901 50..757"},
        {"櫥柜", "雙門吊柜", 8, "0..800 -18..320 0..700", "497..1018 2000..2901 50..757"},
        {"櫥柜", "雙門地柜", 9, "0..800 -18..560 0..720", "497..1018 2000..2901 50..757"},
        {"抽屜", "抽屜盒", 5, "0..400 0..418 0..160", "275..1000 2000..2901 50..553"},
    };
    QString otherValues;
    // The first three values give the size: turned by 90 degrees about 1000,2000,50, 901 runs
    // along y to 2901, 503 towards negative x to 497, and 707 up to 757. A front 18 thick stands
    // out to 1018. For the drawer the second value is the height, 50 + 503 = 553, and the third
    // the depth, 1000 - 707 - 18 = 275.
    for (int row = 0; const int value : {901, 503, 707, 90})
        otherValues += QString("[608] 1481:%1!\n[參數值修改] 參數值=%2 OK\n").arg(++row).arg(value);
    for (const auto& unit : cases) {
        SCOPED_TRACE(unit.name.toStdString());
        const QString choice = QString("[605] 部件類型=%1 部件名稱=%2 圖形生成\n").arg(unit.type, unit.name);
        for (const auto& [answers, extents] :
             {std::pair(choice + "[608] OK\n0,0,0\n<enter>", unit.own),
              {choice + otherValues + "[608] OK\n1000,2000,50\n1000,2100,900", unit.changed}}) {
            run("NEW\n");
            const QString printed = QString::fromStdString(inLibrary(answers + "\n[605] Cancel"));
            // Lines other than the command and its two prompts would be complaints about the unit,
            // so they fail the test.
            for (const QString& line : printed.split('\n', Qt::SkipEmptyParts))
                EXPECT_THAT(line.toStdString(), testing::ContainsRegex("ParamUnit|部件基點|旋轉角"));
            const std::vector<Box> boxes = boxesOfBoards();
            EXPECT_EQ(boxes.size(), unit.boards);
            EXPECT_EQ(extentsOf(boxes), extents);
            expectSoundFurniture(boxes);
        }
    }
}

TEST_F(InstalledUnits, OpenTheirDoorsAndDrawersOutwards) {
    // Fronts face negative y, so that is where the extents must grow. The drawer is picked by a
    // single board but moves as a whole: 0..418 becomes -300..118.
    const struct {
        QString unit, opening;
        std::string extents;
    } cases[] = {
        {"部件名稱=單門柜", "openBd\n$8\n-90", "-16..450 -446..400 0..800"},
        {"部件類型=櫥柜 部件名稱=雙門吊柜", "openBd\n$6\n-90\n$7\n90", "-16..816 -397..320 0..700"},
        {"部件類型=抽屜", "OpenDrawer\n$3\n0,-300", "0..400 -300..118 0..160"},
    };
    for (const auto& [unit, opening, extents] : cases) {
        run("NEW\n");
        inLibrary("[605] " + unit + " 圖形生成\n[608] OK\n0,0,0\n<enter>\n[605] Cancel\n" + opening);
        EXPECT_EQ(extentsOf(boxesOfBoards()), extents);
    }
}

TEST_F(InstalledUnits, OfOneRunGoWithOneUndoAndStandInWorldCoordinates) {
    const QString build = "[605] 圖形生成\n[608] OK\n";
    const QByteArray before = read(file);
    run("UCS\n3\n500,500,0\n@0,1\n@0,0,1\n");
    // Esc at the base point and Esc at the angle leave nothing behind, so 16 boards are two units
    // of 8. The last angle point lies straight above its base point and gives no direction in
    // plan, so that unit stays unturned, from 800 to 1600.
    inLibrary(build + "<esc>\n" + build + "0,0,0\n<esc>\n" + build + "0,0,0\n<enter>\n" + build +
              "800,0,0\n800,0,70\n[605] Cancel");
    EXPECT_EQ(boxesOfBoards().size(), 16u);
    EXPECT_EQ(extentsOf(boxesOfBoards()), "0..1600 0..300 0..1200");
    // The user's UCS must be in force again after the command, although the units were placed in
    // world coordinates.
    EXPECT_EQ(ucsToWorld({}), AcGePoint3d(500, 500, 0));
    EXPECT_TRUE(read(file) == before);
    run("U\n");
    EXPECT_TRUE(AcDbDatabase::working().entities().empty());
}

} // namespace
