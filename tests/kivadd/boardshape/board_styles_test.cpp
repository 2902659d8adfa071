#include "kivadd/boardshape/board_styles.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/archive.h"
#include "platform/editor/paths.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

using Kiv::Board_Style;

namespace {

// Every value different from its default and from its neighbours.
tagBoardStyleData unusual() {
    tagBoardStyleData data;
    data.filletRect.SetValue(1, 2, 3, 4);
    data.bossDesk.SetValue(900, 1700, 1100, 60);
    data.random.ArcNum = 7;
    data.random.SameSize = false;
    data.pillarSide.SetValue(5, 6, 7, 8);
    data.randomSect.ArcNum = 9;
    data.randomSect.BitDecode(5);
    data.dwg.dwgName = "腳架";
    data.dwg.dwgOption1 = 4;
    data.dwg.dwgOption4 = 0;
    data.handle.SetValue(201, 101, 21, 11, 7, 31, 3, 4);
    data.handleDown.SetValue(202, 102, 22, 12, 8, 32, 3, 5);
    data.hwithGlass.SetValue(61, 62, 63, 64, 203, 103, 23, 13, 9, 33, 3, 6);
    return data;
}

struct StoredStyle {
    Board_Style style;
    int items;
};
constexpr StoredStyle kStoredStyles[] = {
    {Board_Style::Circle, 0},     {Board_Style::BossDesk, 4},   {Board_Style::Ellipse, 0},
    {Board_Style::PillarSide, 4}, {Board_Style::Handle, 8},     {Board_Style::HwithGlass, 12},
    {Board_Style::RandomSect, 2}, {Board_Style::HandleDown, 8}, {Board_Style::FilletRect, 4},
    {Board_Style::Random, 2},     {Board_Style::Dwg, 5},
};

ResbufList listOf(tagBoardStyleData& data, Board_Style style) { return data.Object(style)->PreparexData(); }

QByteArray archived(tagBoardStyleData& data, Board_Style style) {
    Archive archive;
    data.Object(style)->Serialize(archive);
    return archive.content();
}

} // namespace

TEST(BoardStyles, HaveNamesInBothDirections) {
    Board_Style style = Board_Style::FilletRect;
    QString text;
    kiv_translateStyle(style, text, true);
    EXPECT_EQ(text, "方形四角倒圓");
    text = "橢圓形";
    kiv_translateStyle(style, text, false);
    EXPECT_EQ(style, Board_Style::Ellipse);
    text = "橢圓形 ";
    style = Board_Style::Rectangle;
    kiv_translateStyle(style, text, false);
    EXPECT_EQ(style, Board_Style::Rectangle);
}

// Settings hold the place in a list.
TEST(BoardStyles, KeepTheirPlaceInEveryList) {
    const std::pair<unsigned, const char*> lists[] = {
        {kPlainBoards, "方形 圓形 方形四角倒圓 彎形大班台 橢圓形 台腳側板 自定義外形 自定義截面形狀"},
        {kHandleDoors, "帶上摳手 帶下摳手 帶摳手帶玻璃"},
        {kDoors, "方形 圓形 方形四角倒圓 橢圓形 帶上摳手 帶下摳手 帶摳手帶玻璃 自定義外形 自定義截面形狀"},
        {kDrawerFronts, "方形 圓形 方形四角倒圓 橢圓形 帶上摳手 帶下摳手 自定義外形 自定義截面形狀"},
        {kDrawerFronts | kHandleDoors, "帶上摳手 帶下摳手"},
        {kTops, "方形 圓形 方形四角倒圓 彎形大班台 橢圓形 自定義外形"},
    };
    for (const auto& [list, names] : lists)
        EXPECT_EQ(styleNames(list).join(' '), names);
}

TEST(BoardStyles, ComeBackFromADrawing) {
    for (auto [style, items] : kStoredStyles) {
        SCOPED_TRACE(int(style));
        tagBoardStyleData written = unusual(), read;
        ResbufList list = listOf(written, style);
        ASSERT_EQ(int(list.size()), items);
        list.emplace_back(XCode::Text, "next");

        XDataReader reader(list);
        EXPECT_TRUE(read.Object(style)->ReadxData(reader, style));
        EXPECT_EQ(reader.text(), "next");
        list.pop_back();
        EXPECT_EQ(listOf(read, style), list);
    }
}

TEST(BoardStyles, ShortOrForeignListIsRefusedAndChangesNothing) {
    for (auto [style, items] : kStoredStyles) {
        tagBoardStyleData written = unusual(), read;
        const ResbufList whole = listOf(written, style), before = listOf(read, style);
        for (int kept = 0; kept < items; kept++) {
            SCOPED_TRACE(testing::Message() << "style " << int(style) << ", items " << kept);
            ResbufList list(whole.begin(), whole.begin() + kept);
            XDataReader shortened(list);
            EXPECT_FALSE(read.Object(style)->ReadxData(shortened, style));
            list.emplace_back(XCode::WorldPoint, AcGePoint3d());
            list.insert(list.end(), whole.begin() + kept + 1, whole.end());
            XDataReader foreign(list);
            EXPECT_FALSE(read.Object(style)->ReadxData(foreign, style));
            EXPECT_EQ(listOf(read, style), before);
        }
    }
}

TEST(BoardStyles, OlderLayoutsAreRead) {
    const ResbufList oneRadius{{XCode::Distance, 35.0}};
    XDataReader radius(oneRadius);
    BdSty_FilletRect rectangle;
    ASSERT_TRUE(rectangle.ReadxData(radius, Board_Style::OneRadius));
    EXPECT_EQ(rectangle.PreparexData(), ResbufList(4, {XCode::Distance, 35.0}));

    const ResbufList arcs{{XCode::Short, 24}};
    XDataReader number(arcs);
    BdSty_Random outline;
    ASSERT_TRUE(outline.ReadxData(number, Board_Style::OldRandom));
    EXPECT_EQ(outline.ArcNum, 24);
    EXPECT_FALSE(outline.SameSize);
}

TEST(BoardStyles, ComeBackFromAFile) {
    for (auto [style, items] : kStoredStyles) {
        SCOPED_TRACE(int(style));
        tagBoardStyleData written = unusual(), read;
        QByteArray bytes = archived(written, style);
        bytes[0] = 17; // whatever the version
        Archive archive(bytes);
        read.Object(style)->Serialize(archive);
        EXPECT_TRUE(archive.ok() && archive.atEnd());
        EXPECT_EQ(listOf(read, style), listOf(written, style));
    }
}

TEST(BoardStyles, FileLayout) {
    BdSty_RandomSect section;
    section.ArcNum = 12;
    section.BitDecode(13);
    Archive archive;
    section.Serialize(archive);
    // Version, arcs, flags, an empty text.
    EXPECT_EQ(archive.content().toHex(), "01000000"
                                         "0c000000"
                                         "0d000000"
                                         "fffeff00");
}

TEST(BoardStyles, DefaultsOfTheUserComeBack) {
    QTemporaryDir root;
    QDir(root.path()).mkdir("arx");
    QFile module(root.filePath("arx/kivadd.arx"));
    ASSERT_TRUE(module.open(QIODevice::WriteOnly));
    QString usual = installRoot();
    setInstallRoot(root.path());

    tagBoardStyleData written = unusual(), read;
    for (auto [style, items] : kStoredStyles)
        written.Object(style)->WriteDataToFile();
    read.ReadDataFromFile();
    setInstallRoot(usual);

    tagBoardStyleData defaults;
    for (auto [style, items] : kStoredStyles) {
        SCOPED_TRACE(int(style)); // which library drawing was used last isn't kept
        EXPECT_EQ(listOf(read, style), listOf(style == Board_Style::Dwg ? defaults : written, style));
    }
}

TEST(BoardStyles, SectionFlagsArePacked) {
    BdSty_RandomSect section;
    section.UpDown = false;
    int bits = 0;
    section.BitEncode(bits);
    EXPECT_EQ(bits, 13);
    section.BitDecode(2);
    EXPECT_FALSE(section.LeftRight || section.Edge1 || section.SameSize);
    EXPECT_TRUE(section.UpDown);
}

TEST(BoardStyles, DeskTopHasTheSizeOfItsValues) {
    BdSty_BossDesk desk;
    desk.SetValue(1000, 1800, 1000, 70);
    EXPECT_NEAR(desk.L, 3081.713, 1e-3);
    EXPECT_NEAR(desk.W, 1342.020, 1e-3);
}

TEST(BoardStyles, RadiiFitIntoTheRectangle) {
    BdSty_FilletRect rectangle;
    rectangle.SetBoardDim(300, 200, 18);
    rectangle.SetValue(200, 200, 50, 50);
    rectangle.AssertDataValid();
    double r[4];
    rectangle.GetValue(r[0], r[1], r[2], r[3]);
    EXPECT_THAT(r, testing::ElementsAre(150, 150, 50, 50));
}

TEST(BoardStyles, MirrorImageKeepsItsShape) {
    tagBoardStyleData data;
    data.filletRect.SetValue(1, 2, 3, 4);
    data.filletRect.mirrorLengthwise(600);
    EXPECT_EQ(data.filletRect.PreparexData(),
              ResbufList({{1042, 2.0}, {1042, 1.0}, {1042, 4.0}, {1042, 3.0}}));
    for (bool alongLength : {true, false}) {
        data.randomSect.Edge1 = alongLength;
        data.randomSect.LeftRight = true;
        data.randomSect.mirrorLengthwise(600);
        EXPECT_EQ(data.randomSect.LeftRight, !alongLength);
    }
}

TEST(BoardStyles, SlotOfADoorIsAlwaysAsWideAsTheCutter) {
    BdSty_Handle door;
    door.SetValue(200, 100, 20, 10, 6, 30, 5, 3);
    EXPECT_EQ(door.j, 3);
    door.j = 5;
    double e, f, g, h, r, i, j, k;
    door.GetValue(e, f, g, h, r, i, j, k);
    EXPECT_EQ(j, 3);
}

TEST(BoardStyles, OneStyleIsCopiedAlone) {
    tagBoardStyleData defaults, source = unusual();
    for (auto [chosen, count] : kStoredStyles) {
        tagBoardStyleData target;
        target.CopySpecial(chosen, source);
        for (auto [style, items] : kStoredStyles) {
            SCOPED_TRACE(testing::Message() << int(chosen) << " " << int(style));
            EXPECT_EQ(listOf(target, style), listOf(style == chosen ? source : defaults, style));
        }
    }
    tagBoardStyleData target;
    target.CopySpecial(Board_Style::Rectangle, source);
    target.CopySpecial(Board_Style::OneRadius, source);
    EXPECT_EQ(listOf(target, Board_Style::FilletRect), listOf(defaults, Board_Style::FilletRect));
}
