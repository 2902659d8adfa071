/*
 * Checks how kitchen projects are stored in, read from and joined with a file on disk. Sample
 * describes a file, bytesOf spells it out byte by byte, and setOf builds the set that reading it
 * must give, so the two have to be changed together. The fixture's load writes such bytes and
 * reads them into the shared set, save writes that set to the same path, and both leave in said
 * what the program told the user. The last three tests save the set as another window's work and
 * then join a second set with it.
 */
#include "kivcabinet/model/project_file.h"

#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <map>

using testing::ElementsAre;
using testing::Pair;

namespace {

// The layout, spelled out without the archive.
struct FileBytes : QByteArray {
    // Appends the values as they lie in memory, so T settles the width in the file:
    // raw<quint16>({1}) adds two bytes and ints({1}) four.
    template <class T> FileBytes& raw(std::initializer_list<T> values) {
        append(reinterpret_cast<const char*>(values.begin()), values.size() * sizeof(T));
        return *this;
    }
    FileBytes& ints(std::initializer_list<int> values) { return raw(values); }
    FileBytes& reals(std::initializer_list<double> values) { return raw(values); }
    // Adds two bytes for each UTF-16 unit, with neither a length nor a closing null.
    FileBytes& units(const QString& text) {
        append(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
        return *this;
    }
    // A text is FF FE FF, its length in units and then the units: "K0101" takes 4 + 10 bytes. The
    // length is one byte, so the texts given here have to stay short.
    FileBytes& texts(const QStringList& all) {
        for (const QString& text : all)
            raw<uchar>({0xFF, 0xFE, 0xFF, uchar(text.size())}).units(text);
        return *this;
    }
    // Behind the text lies whatever was in memory.
    FileBytes& field(const QString& text, int width) {
        // The null ends the text and the filler stands behind it, so a reader that takes the whole
        // field gets a wrong text. leftJustified pads but does not cut, so the text must be
        // shorter than the width.
        return units((text + QChar::Null).leftJustified(width, u'屯'));
    }
};

// What a test may get wrong on purpose.
struct Sample {
    // Must stay ahead of header, whose default is chosen by it: Sample{1} gets the old header
    // without being told.
    int version = 3;
    QString header = version == 1 ? "***櫥柜數據記錄文件***" : "***櫥柜數據記錄文件V2on***";
    int kind = 0, depths = 2, corners = 1, segment = 1, wallRuns = 1;
};

// Thirteen texts, all different, so that two of them exchanged in reading would show.
const QStringList kAccessoryTexts = QString("類,碼,型,名,1,2,3,規,色,料,個,9,注").split(',');

// Writes the number of cells, which is one, and the cell that setOf describes. Version 1 has a
// record of fixed size behind a count of two bytes; the later ones have a count of four bytes and
// texts of their own length. Product code and accessories are written for version 3 only, so a
// sample of version 4 has the cell of version 2.
void addCell(FileBytes& file, const Sample& sample) {
    const std::initializer_list<double> sizes{601, 552, 673, 114}, frame{1, 2, 3, 4, 5, 6, 7, 8, 9};
    if (sample.version == 1) {
        const qsizetype start = file.raw<quint16>({1}).size();
        file.ints({1, 3, 7, -1}).reals(sizes).ints({sample.segment, -1}).reals(frame).field("門.dwg", 256);
        file.ints({2, 4}).reals({-598}).field("KG-80", 200).reals({1.25});
        // Without the count: 16 + 32 + 8 + 72 bytes, 512 for the drawing, 8 + 8, 400 for the model
        // and 8 for the factor make 1064.
        EXPECT_EQ(file.size() - start, 1064);
        return;
    }
    file.ints({1}).ints({1, 3, 7, 2, 4}).reals(sizes).texts({"門.dwg"}).ints({sample.segment}).reals(frame);
    file.reals({-598}).texts({"KG-80"});
    if (sample.version == 3)
        file.texts({"K0101"});
    file.reals({1.25}).texts({"名", "類"}).ints({1}).texts({"W"}).reals({450}).texts({"寬"});
    if (sample.version == 3)
        file.ints({1}).texts(kAccessoryTexts).ints({6});
}

// Puts together one ground run and one wall run. The numbers of depths, corners and wall runs come
// from the sample; the outline stays at three points and one wall run is written whatever wallRuns
// says, so that a wrong sample contradicts itself.
QByteArray bytesOf(const Sample& sample) {
    FileBytes file;
    file.texts({sample.header});
    if (sample.version != 1)
        file.ints({sample.version});
    file.texts({"備"}).ints({1}).reals({310, 520, 430}).texts({"石英石", "900*600*15"});

    file.ints({1}).texts({"王宅", "北"}).ints({sample.kind});
    file.ints({3}).reals({0, 0, 0, 3000, 0, 0, 3000, -2000, 0}).ints({sample.depths});
    for (int i = 0; i < sample.depths; i++)
        file.reals({550. + i});
    addCell(file, sample);
    // The number of corners takes two bytes in each version, unlike that of the cells. The zero
    // behind the 3 has no counterpart in setOf.
    file.raw({quint16(sample.corners)});
    for (int i = 0; i < sample.corners; i++)
        file.ints({3, 0}).reals({900});
    // These are 10 to 27, the details of the ground run in setOf: fifteen single values and the
    // three reserved ones.
    for (int i = 0; i < 18; i++)
        file.reals({10. + i});
    file.reals({120, 25, 4321});

    file.ints({sample.wallRuns}).texts({"王宅", "上"}).ints({1, 2}).reals({0, 0, 0, 1600, 0, 0});
    file.ints({1}).reals({380});
    sample.version == 1 ? file.raw<quint16>({0}) : file.ints({0});
    // The wall run in setOf is given no details, so the first eighteen numbers have to equal the
    // defaults of the model. A changed default must be changed here too. The last number is the
    // top elevation.
    file.raw<quint16>({0}).reals({30, 18, 18, 18, 3, 18, 18, 18, 80, 5, 5, 40, 40, 2, 30, 1, 0.5, 5, 2150});
    return file;
}

// What a file of this version must be read as. Fields that a version doesn't store keep their
// defaults, and version 4 gives the same as version 2.
KitchenCabinetSet setOf(int version) {
    CabinetCell cell{.topStyle = 1,
                     .kind = 3,
                     .reserved = 7,
                     .width = 601,
                     .depth = 552,
                     .height = 673,
                     .elevation = 114,
                     .segment = 1,
                     .origin = {1, 2, 3},
                     .widthPoint = {4, 5, 6},
                     .depthPoint = {7, 8, 9},
                     .shift = -598,
                     .model = "KG-80",
                     .priceFactor = 1.25,
                     .doorStyle = 2,
                     .doorSide = 4,
                     .drawing = "門.dwg"};
    if (version != 1) {
        cell.unitName = "名";
        cell.unitType = "類";
        cell.parameters = {{"W", 450, "寬"}};
    }
    if (version == 3) {
        cell.productCode = "K0101";
        std::ranges::copy(kAccessoryTexts, cell.accessories.emplace_back().texts.begin());
        cell.accessories[0].quantity = 6;
    }
    const GroundKitchenCabinet ground{
        {"王宅",
         "北",
         0,
         {{0, 0, 0}, {3000, 0, 0}, {3000, -2000, 0}},
         {550, 551},
         {{3, 900}},
         {cell},
         {10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, {25, 26, 27}}},
        120,
        25,
        4321};
    WallKitchenCabinet wall;
    // The cast assigns the part shared with the ground cabinets as one list; topElevation belongs
    // to the wall run alone and follows by itself.
    static_cast<KitchenCabinet&>(wall) = {"王宅", "上", 1, {{0, 0, 0}, {1600, 0, 0}}, {380}};
    wall.topElevation = 2150;
    return {"備", 1, 310, 520, 430, "石英石", "900*600*15", {ground}, {wall}};
}

class ProjectFile : public TestRoot {
protected:
    const QString name = "kivdat/KitDesign.dat";
    KitchenCabinetSet set;
    QString said;

    bool load(const QByteArray& bytes) {
        write(name, bytes);
        bool loaded = false;
        said = withAnswers("", [&] { loaded = LoadKitchenProjects(path(name), set); });
        return loaded;
    }
    bool save() {
        bool saved = false;
        said = withAnswers("", [&] { saved = SaveKitchenProjects(path(name), set); });
        return saved;
    }
    // A refused file must be named to the user and leave the set empty, with nothing of what was
    // read before the damage was met.
    void expectRefused(const QByteArray& bytes) {
        EXPECT_FALSE(load(bytes));
        EXPECT_TRUE(said.contains("文件\"" + path(name) + "\"無效")) << said.toStdString();
        EXPECT_TRUE(set == KitchenCabinetSet());
    }
};

TEST_F(ProjectFile, TheNewestVersionIsWrittenByteForByte) {
    set = setOf(3);
    ASSERT_TRUE(save());
    EXPECT_EQ(read(name).toHex(), bytesOf({}).toHex());
}

// Saving puts the file that was there into the .bak, unchanged, and writes version 3, also over a
// file of version 4. The set is emptied before the new file is read, so that the comparison can't
// pass on what was still in memory.
TEST_F(ProjectFile, EveryVersionIsReadAndStaysBesideTheNewFile) {
    for (int version : {1, 2, 3, 4}) {
        SCOPED_TRACE(version);
        const QByteArray old = bytesOf({version});
        ASSERT_TRUE(load(old));
        EXPECT_TRUE(set == setOf(version));
        ASSERT_TRUE(save());
        EXPECT_EQ(read(name + ".bak"), old);
        EXPECT_TRUE(read(name).startsWith(FileBytes().texts({Sample().header}).ints({3})));
        set = {};
        ASSERT_TRUE(load(read(name)));
        EXPECT_TRUE(set == setOf(version));
    }
    // The letters of the header may be of either case.
    EXPECT_TRUE(load(bytesOf({.header = "***櫥柜數據記錄文件v2ON***"})));
}

TEST_F(ProjectFile, AFileThatIsCutAnywhereIsRefused) {
    for (int version : {1, 3}) {
        const QByteArray whole = bytesOf({version});
        // Starts at 1 because an empty file is accepted, as a later test shows. Stops at the first
        // failure, as the cuts after it would mostly repeat it.
        for (int size = 1; size < whole.size() && !HasFailure(); size++)
            expectRefused(whole.left(size));
    }
}

// The outline has three points, thus two segments: it needs two depths and one corner, and a cell
// may stand on segment 0 or 1. With no wall run announced, the bytes of the one written are left
// over; with 0x7fffffff the file ends long before.
TEST_F(ProjectFile, DamagedFilesAreRefused) {
    const Sample damaged[] = {{.header = "***別的文件***"},
                              {.kind = 1},
                              {.depths = 1},
                              {.depths = 3},
                              {.corners = 0},
                              {.corners = 2},
                              {.segment = -1},
                              {.segment = 2},
                              {.version = 1, .segment = 2},
                              {.wallRuns = 0},
                              {.wallRuns = -1},
                              {.wallRuns = 0x7fffffff}};
    for (const Sample& sample : damaged) {
        SCOPED_TRACE(&sample - damaged);
        expectRefused(bytesOf(sample));
    }
    // Eight bytes of FF are a double that is not a number. The sizes are an outline point, a
    // depth, a cell's width, a detail, the foot height and the wall run's top, found by their
    // bytes; replace changes each place where they occur.
    for (double size : {3000, 551, 601, 11, 120, 2150})
        expectRefused(bytesOf({}).replace(FileBytes().reals({size}), QByteArray(8, '\xFF')));
}

TEST_F(ProjectFile, AnEmptiedFileDoesNotReplaceTheCopyOfTheLastProjects) {
    const QByteArray projects = bytesOf({});
    ASSERT_TRUE(load(projects) && save());
    EXPECT_EQ(read(name + ".bak"), projects);
    // Loading no bytes succeeds and gives an empty set. Saving it must not push the empty file
    // into the .bak, which would lose the last copy of the projects.
    ASSERT_TRUE(load({}) && save());
    EXPECT_EQ(read(name + ".bak"), projects);
}

TEST_F(ProjectFile, ASaveThatFailsSaysSoAndLosesNothing) {
    ASSERT_TRUE(load(bytesOf({})));
    // A ground run takes 612 bytes, so twenty of them go far beyond the 4000 that the disk is
    // given. The disk goes out of scope before the next save, which then fails for the missing
    // depths alone.
    set.groundRuns.resize(20, set.groundRuns[0]);
    {
        const FullDisk disk(4000);
        EXPECT_FALSE(save());
    }
    EXPECT_TRUE(said.contains("無法生成文件 " + path(name)));
    EXPECT_EQ(read(name), bytesOf({}));

    set.groundRuns[3].depths.clear(); // couldn't be read again
    EXPECT_FALSE(save());
    EXPECT_EQ(read(name), bytesOf({}));
}

// Another window has changed one kitchen, added one and deleted one since this one has read the file.
TEST_F(ProjectFile, WhatAnotherWindowHasSavedStays) {
    const auto runNamed = [](const char* project, double foot) {
        GroundKitchenCabinet run;
        run.projectName = project;
        run.outline = {{0, 0, 0}, {foot, 0, 0}};
        run.depths = {550};
        run.footHeight = foot;
        return run;
    };
    // Takes mine by value, as the join changes it, so each call starts from the same state. The
    // result lists each project with its foot height, in order, and then the worktop price.
    const auto feetAfter = [&](const KitchenCabinetSet& atStart, KitchenCabinetSet mine,
                               const QString& answer) {
        said = withAnswers(answer, [&] { JoinKitchenProjects(path(name), atStart, mine); });
        std::string feet;
        for (const GroundKitchenCabinet& run : mine.groundRuns)
            feet += run.projectName.toStdString() + std::to_string(int(run.footHeight)) + ' ';
        return feet + std::to_string(int(mine.worktopPrice));
    };
    KitchenCabinetSet atStart;
    atStart.groundRuns = {runNamed("林", 100), runNamed("王", 100), runNamed("李", 100)};
    set.worktopPrice = 350;
    set.groundRuns = {runNamed("林", 100), runNamed("王", 120), runNamed("陳", 100)};
    ASSERT_TRUE(save());

    KitchenCabinetSet mine = atStart;
    // Nothing was changed here, so the file wins throughout: 王 has 120, 李 is gone, 陳 has come and
    // the price is 350.
    EXPECT_EQ(feetAfter(atStart, mine, {}), "林100 王120 陳100 350");
    mine.groundRuns[0].footHeight = 80;
    mine.groundRuns.push_back(runNamed("張", 100));
    EXPECT_EQ(feetAfter(atStart, mine, {}), "林80 王120 張100 陳100 350");
    // Now both windows have changed 王 from 100, to 90 here and 120 in the file, so the user is
    // asked: yes keeps 90, no takes 120.
    mine.groundRuns[1].footHeight = 90;
    EXPECT_EQ(feetAfter(atStart, mine, "[message] yes"), "林80 王90 張100 陳100 350");
    EXPECT_EQ(feetAfter(atStart, mine, "[message] no"), "林80 王120 張100 陳100 350");
    EXPECT_TRUE(said.contains("王"));
}

// Each window has begun a kitchen for a customer called 林, and a row called 南 for 王.
TEST_F(ProjectFile, WhatTwoWindowsBeginUnderOneNameStaysTwo) {
    // The length tells the rows apart when their names have been changed, and is the key under
    // which they are looked up below.
    const auto rowOf = [](const char* project, const char* name, double length) {
        GroundKitchenCabinet run;
        run.projectName = project;
        run.name = name;
        run.outline = {{0, 0, 0}, {length, 0, 0}};
        run.depths = {550};
        return run;
    };
    KitchenCabinetSet atStart;
    atStart.groundRuns = {rowOf("王", "北", 1000)};
    set.groundRuns = {rowOf("王", "北", 1000), rowOf("王", "南", 2000), rowOf("林", "北", 3000),
                      rowOf("林(2)", "北", 4000), rowOf("LIN", "a", 4500)};
    ASSERT_TRUE(save());
    const struct {
        GroundKitchenCabinet mine;
        // 林 wasn't there at the start, so this is another customer and gets the first free number,
        // (3), even for a row 東 that nobody has. 王 was there, so only a row whose name is taken is
        // renamed. LIN and lin count as two names.
        std::string named;
    } cases[] = {{rowOf("林", "北", 5000), "林(3) 北"}, {rowOf("林", "東", 5000), "林(3) 東"},
                 {rowOf("王", "南", 5000), "王 南(2)"}, {rowOf("王", "東", 5000), "王 東"},
                 {rowOf("李", "北", 5000), "李 北"},    {rowOf("lin", "a", 5000), "lin a"}};
    for (const auto& [mine, named] : cases) {
        KitchenCabinetSet joined = atStart;
        joined.groundRuns.push_back(mine);
        const QString said = withAnswers({}, [&] { JoinKitchenProjects(path(name), atStart, joined); });
        std::map<double, std::string> names;
        for (const GroundKitchenCabinet& run : joined.groundRuns)
            names[run.outline[1].x] = (run.projectName + ' ' + run.name).toStdString();
        EXPECT_THAT(names, ElementsAre(Pair(1000, "王 北"), Pair(2000, "王 南"), Pair(3000, "林 北"),
                                       Pair(4000, "林(2) 北"), Pair(4500, "LIN a"), Pair(5000, named)));
        EXPECT_EQ(said.contains("改名為"), (named.find('(') != std::string::npos)) << named;
    }
}

// Both windows have changed one row and called it 南, or one of them has begun another row of that name.
TEST_F(ProjectFile, ARowThatTwoWindowsRenameAlikeStaysOne) {
    const auto setWith = [](const char* name, double foot, double identity) {
        GroundKitchenCabinet run;
        run.name = name;
        run.outline = {{0, 0, 0}, {1000, 0, 0}};
        run.depths = {550};
        run.footHeight = foot;
        // From 2 to the 52nd on, neighbouring doubles lie 1 apart, so adding 1 or 2 gives two
        // exact and different identities.
        run.details.reserved.back() = 0x1p52 + identity;
        KitchenCabinetSet set;
        set.groundRuns = {run};
        return set;
    };
    set = setWith("南", 120, 1);
    ASSERT_TRUE(save());
    // The file holds identity 1 with a foot of 120. The same identity is one row that both have
    // changed, and the answer picks 80 or 120; identity 2 is another row, so both stay and one is
    // renamed.
    const std::tuple<double, const char*, std::vector<double>> cases[] = {
        {1, "yes", {80}}, {1, "no", {120}}, {2, "yes", {80, 120}}};
    for (const auto& [identity, answer, feet] : cases) {
        KitchenCabinetSet joined = setWith("南", 80, identity);
        said = withAnswers(QString("[message?] %1").arg(answer),
                           [&] { JoinKitchenProjects(path(name), setWith("北", 100, identity), joined); });
        std::vector<double> stay;
        for (const GroundKitchenCabinet& run : joined.groundRuns)
            stay.push_back(run.footHeight);
        EXPECT_EQ(stay, feet);
        EXPECT_EQ(said.contains("改名為"), identity == 2) << said.toStdString();
    }
}

} // namespace
