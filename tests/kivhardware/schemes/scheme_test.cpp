/*
 * Checks how a dowel scheme, a list of increments from one position to the next, is fitted to a
 * face length and searched for positions beyond it, then how its file fares through loading,
 * editing and failed saves. The first two tests call the scheme functions directly; the others run
 * scripted BiasDef dialogs and compare the file's bytes afterwards.
 */
#include "kivhardware/schemes/scheme.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

CDiposeScheme schemeOf(const std::vector<std::pair<double, QString>>& increments) {
    CDiposeScheme scheme;
    for (const auto& [increment, parameter] : increments)
        scheme.positions.push_back({.increment = increment, .parameter = parameter});
    return scheme;
}

// Names match regardless of case, and the last new name is solved so that the far margin equals
// the first increment: 50 + 184 + 32 + 184 leaves 50 of 500. In the third row that name is B,
// since "a" repeats A. The last row would need L = -12, so it fails with its increments unchanged.
TEST(SchemeFit, TheLastParameterMakesBothEndsEqual) {
    const struct {
        CDiposeScheme scheme;
        bool fits;
        std::vector<double> increments;
    } cases[] = {
        {schemeOf({{50, ""}, {1, "L"}, {32, ""}, {2, "l"}}), true, {50, 184, 32, 184}},
        {schemeOf({{1, "L"}, {50, ""}, {1, "L"}}), true, {150, 50, 150}},
        {schemeOf({{40, "A"}, {1, "B"}, {40, "a"}}), true, {40, 380, 40}},
        {schemeOf({{40, ""}, {900, ""}}), true, {40, 900}},
        {schemeOf({{240, ""}, {5, "L"}, {32, ""}}), false, {240, 5, 32}},
    };
    // Taken by value, because fitting rewrites the increments in place.
    for (auto [scheme, fits, expected] : cases) {
        EXPECT_EQ(FitDisposeSchemeToFace(scheme, 500), fits);
        std::vector<double> increments;
        for (const CHardwarePos& position : scheme.positions)
            increments.push_back(position.increment);
        EXPECT_EQ(increments, expected);
    }
}

// Positions are running sums, and both 0 and 500 count as inside. 300, -200, -150 stands at 300,
// 100, -50, so index 2 is the first outside.
TEST(SchemeFit, NoFittingMayLieOutsideTheJoint) {
    const std::pair<CDiposeScheme, int> cases[] = {{schemeOf({{0, ""}, {500, ""}}), -1},
                                                   {schemeOf({{40, ""}, {500, ""}}), 1},
                                                   {schemeOf({{-600, ""}, {700, ""}}), 0},
                                                   {schemeOf({{300, ""}, {-200, ""}, {-150, ""}}), 2}};
    for (const auto& [scheme, outside] : cases)
        EXPECT_EQ(scheme.firstOutside(500), outside);
}

class SchemeFile : public Installed {
protected:
    const QString file = "kivdat/BiasDef1.dat";
    // One scheme "S" of one dowel: label "a", "b", none; 32 further, parameter "P", offset 7.
    const QByteArray sample =
        QByteArray::fromHex("01000000 01000000 fffeff015300 01000000 02000000 fffeff016100"
                            "fffeff016200 fffeff00 0000000000004040 fffeff015000 0000000000001c40");
};

TEST_F(SchemeFile, AnyVersionIsReadAndWrittenBackAsTheFirst) {
    write(file, "\7" + sample.mid(1));
    EXPECT_THAT(run("BiasDef\n[1601] 1006? OK\n").toStdString(), HasSubstr("> a | b |  | 32 | P | 7"));
    EXPECT_EQ(read(file), sample);
}

TEST_F(SchemeFile, ADamagedFileIsReportedAndLeftAlone) {
    // In order: a cut in the last number, a cut in the scheme count, trailing bytes, a count of
    // 2147483647, a NaN offset, and text.
    const QByteArray damaged[] = {sample.chopped(1),
                                  sample.left(6),
                                  sample + "more",
                                  sample.left(4) + "\xff\xff\xff\x7f" + sample.mid(8),
                                  sample.chopped(2) + "\xff\x7f",
                                  "not a file of schemes"};
    for (const QByteArray& content : damaged) {
        write(file, content);
        EXPECT_THAT(run("BiasDef\nBiasDef\n").toStdString(), HasSubstr("無法讀取文件 BiasDef1.dat"));
        EXPECT_EQ(read(file), content);
    }
}

TEST_F(SchemeFile, AnEmptyFileCanBeFilledAndAMissingOneStaysMissing) {
    write(file, "");
    run("BiasDef\n[1601] +\n[布置方案] 方案=S OK\n[1601] OK\n");
    // The first 14 bytes end with the name S; the four zeros are its dowel count.
    EXPECT_EQ(read(file), sample.left(14) + QByteArray(4, 0));
    QFile::remove(path(file));
    run("BiasDef\nBiasDef\n");
    EXPECT_FALSE(QFile::exists(path(file)));
}

TEST_F(SchemeFile, AFullDiskIsReportedAndKeepsTheOldSchemes) {
    // Read before the disk fills, as the failed save must leave these bytes whole.
    const QByteArray before = read(file);
    const FullDisk disk(100);
    const QString printed = run("BiasDef\n[1601] 刪除 OK\n");
    EXPECT_THAT(printed.toStdString(), HasSubstr("無法生成文件 BiasDef1.dat"));
    EXPECT_EQ(read(file), before);
}

} // namespace
