/*
 * Checks how a library of parameter units is read from its file and written back. The helpers put
 * the expected bytes together independently, from single values up to a complete library, so that
 * an error shared by reader and writer can't hide. The fixture puts such bytes in the library
 * file, lets the library read or save, and returns the messages. The tests cover the layout, older
 * records, damaged content, failed saves and the search for a unit.
 */
#include "platform/editor/archive.h"
#include "tests/kivparam/units/sample_unit.h"
#include "tests/support/full_disk.h"

namespace {

// The items of a file, put together without our own writer.
QByteArray bytesOf(const QByteArray& bytes) { return bytes; }
QByteArray bytesOf(int value) { return {reinterpret_cast<const char*>(&value), 4}; }
QByteArray bytesOf(double value) { return {reinterpret_cast<const char*>(&value), 8}; }
// A text is stored as the mark FF FE FF, one byte with its length in UTF-16 units, and the units
// themselves: "小柜" gives 2 and then four bytes. The single length byte limits this helper to short
// texts.
QByteArray bytesOf(const char* utf8) {
    const QString text = utf8;
    return "\xFF\xFE\xFF" + QByteArray(1, char(text.size())) +
           QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
}
// The C++ type of each argument picks its encoding, so 80.0 takes eight bytes, while 80 would take
// four and shift all that follows.
QByteArray items(const auto&... values) {
    QByteArray bytes;
    (bytes.append(bytesOf(values)), ...);
    return bytes;
}

QByteArray libraryOf(int count, const QByteArray& units) {
    return items("KIV Parameter Unit Library:", 1, count, units);
}

const QByteArray kRoundedCorners = items(11, 1, 5.0, 6.0, 7.0, 8.0);
// Each list begins with its count. Flags are stored as four-byte integers, so the 0 and 1 on
// either side of 2.5 are the false and true in fullUnit().
const QByteArray kOneOfEachMaterial =
    items(1, "組", "橡木", "M1", "面材", "0.6", 1.5, 80.0, "注", 1.0, 2.0, 3.0, 4.0, //
          1, "邊", "PVC", "E1", "封邊帶", "2", 1.1, 3.0, "", 1, 3, 0, 2.5, 1, 20.0, 10.0, 15.0);
const QByteArray kAssemblies = items(1, "窄", 1, "W", "<", 600.0, 1, "a", "b", "c", 2.5, 4, "d", "e", -5);
const QByteArray kSchemes = items(1, "方案", 2, 7, 9, 3, 0, 1, 2,               //
                                  1, "深", 1, "FixL", ">=", 300.0,              //
                                  1, 3, "擱板銷", "GB-05", "5x16", 37.0, "key", //
                                  1, 1, "H", "!=", 0.0, "FixL/2", 2, "1", "2");

QByteArray boardRecord(int version, const QByteArray& style, const QByteArray& materials) {
    QByteArray unbanded = items(2, 0, 1, 4);
    for (int edge = 0; edge < 4; ++edge)
        unbanded += items(0, edge, (edge + 1) % 4, 1, 0);
    return items(version, 7, "門", "D1", "W", "H", "18", 2, 3, "x", "y", "z", style, materials, unbanded, 30,
                 1, "1", "2", "3", "4", "5", "6");
}

// The version decides which sections follow: none in 1, the assemblies in 2, the assemblies and
// then the schemes in 3.
QByteArray unitRecord(int version, const QByteArray& board, const QByteArray& sections) {
    return items(version, "Cabinet", "小柜", "a.bmp", 1, "W", 600.5, "寬", 1, board, "W", "400", "700", 9, 1,
                 2, "11", "12", "13", "14", "15", "16", sections);
}

const QByteArray kFullRecord =
    unitRecord(3, boardRecord(2, kRoundedCorners, kOneOfEachMaterial), kAssemblies + kSchemes);

// The same unit as kFullRecord, value by value, so a change to one needs the same change in the
// other.
Param_Unit fullUnit() {
    Param_Board board = recipe(7, Param_Board::LikeFront, {"W", "H", "18"}, 3, {"x", "y", "z"});
    board.name = "門", board.partNo = "D1";
    board.style = Kiv::Board_Style::FilletRect;
    board.styleData.filletRect.SetValue(5, 6, 7, 8);
    board.boardMats = {{{"組", "橡木", "M1", "面材", "0.6", 1.5, 80, "注"}, {1, 2, 3, 4}}};
    board.edgeMats = {{{"邊", "PVC", "E1", "封邊帶", "2", 1.1, 3, ""}, 1, 3, false, 2.5, true, 20, 10, 15}};
    board.colour = 30;
    board.motion = Kiv::MobileStyle::Turns;
    board.axis1 = {"1", "2", "3"}, board.axis2 = {"4", "5", "6"};

    Param_Unit unit;
    unit.type = "Cabinet", unit.name = "小柜", unit.picture = "a.bmp";
    unit.parameters = {{"W", 600.5, "寬"}};
    unit.boards = {board};
    unit.length = "W", unit.width = "400", unit.height = "700";
    unit.reserved = 9, unit.grouping = true, unit.motion = Kiv::MobileStyle::Slides;
    unit.axis1 = {"11", "12", "13"}, unit.axis2 = {"14", "15", "16"};
    unit.assemblyCases = {{"窄", {{"W", "<", 600}}, {{"a", "b", "c", 2.5, 4, "d", "e", -5}}}};
    const tagParamUnitHw pin = {tagParamUnitHw::HWTYPE::ShelfDowel,
                                {"擱板銷", "GB-05", "5x16"},
                                37,
                                "key",
                                {{{{"H", "!=", 0}}, "FixL/2"}},
                                {"1", "2"}};
    unit.hardwareSchemes = {{"方案", {7, 9}, 3, 0, true, 2, {{"深", {{"FixL", ">=", 300}}, {pin}}}}};
    return unit;
}

class UnitLibrary : public TestRoot {
protected:
    // Both give what the user is told.
    std::string load(const QByteArray& content, bool result = true) {
        write(kFile, content);
        return withAnswers("", [&] { EXPECT_EQ(library.ReadData(), result); }).toStdString();
    }
    std::string save(bool result = true) {
        return withAnswers("", [&] { EXPECT_EQ(library.WriteData(), result); }).toStdString();
    }
    // The file is emptied and not removed before the save, because a save into a missing file is
    // refused; whatever comes back was therefore written by the library.
    QByteArray savedAgain(const QByteArray& content) {
        load(content);
        write(kFile, "");
        save();
        return read(kFile);
    }

    const QString kFile = "kivdat/ParamUnitLib.dat";
    ParamUnitLib library;
};

TEST_F(UnitLibrary, EveryFieldHasItsPlaceInTheFile) {
    // A file without a byte fails to load, yet unlike a damaged one it may be saved over.
    load("", false);
    save();
    // 1b is 27, the length of the title; the eight bytes after the title are the integers 1 and 0,
    // the latter being the number of units.
    EXPECT_EQ(read(kFile).toHex(), "fffeff1b4b0049005600200050006100720061006d00650074006500720020005500"
                                   "6e006900740020004c006900620072006100720079003a000100000000000000");
    library.units = {fullUnit(), fullUnit()};
    save();
    const QByteArray expected = libraryOf(2, kFullRecord + kFullRecord);
    EXPECT_EQ(read(kFile).toHex(), expected.toHex());
    library = {};
    EXPECT_EQ(savedAgain(expected).toHex(), expected.toHex());
}

TEST_F(UnitLibrary, OlderRecordsAreReadAndWrittenInTheNewestForm) {
    // In the old form a material is one text with ^ between its fields, and the four band texts
    // belong to the edges by position. The second, 無封邊, yields no band, so 甲, 乙 and 丙 end up at
    // edges 0-1, 2-3 and 3-0.
    const QByteArray lines =
        items(1, "組^刨花板^P1^刨花板^18^1.2^45^注^", 4, "^甲^^封邊帶^1^1^2^注^", "^無封邊^^封邊帶^0^1^0^注^",
              "^乙^^封邊帶^1^1^2^注^", "^丙^^封邊帶^1^1^2^注^");
    const auto band = [](const char* name, int from, int to) {
        // The old text has nothing for the values after the two vertices, so these are the
        // defaults the reader must fill in.
        return items("", name, "", "封邊帶", "1", 1.0, 2.0, "注", from, to, 1, 0.0, 1, 0.0, 0.0, 0.0);
    };
    const QByteArray records =
        items(1, "組", "刨花板", "P1", "刨花板", "18", 1.2, 45.0, "注", 0.0, 0.0, 0.0, 0.0, //
              3, band("甲", 0, 1), band("乙", 2, 3), band("丙", 3, 0));
    const QByteArray older = boardRecord(1, items(0), lines), newer = boardRecord(2, items(0), records);
    EXPECT_EQ(savedAgain(libraryOf(2, unitRecord(1, older, {}) + unitRecord(2, older, kAssemblies))).toHex(),
              libraryOf(2, unitRecord(3, newer, items(0, 0)) + unitRecord(3, newer, items(kAssemblies, 0)))
                  .toHex());
}

TEST_F(UnitLibrary, StylesKeepTheirValuesAndThoseThatDontExistAreRefused) {
    const auto withStyle = [](const QByteArray& style) {
        return libraryOf(1, unitRecord(3, boardRecord(2, style, items(0, 0)), items(0, 0)));
    };
    for (const QByteArray& style :
         {items(0), items(1, 1), items(2), items(3, 1, 900.0, 1700.0, 800.0, 60.0), items(4, 1),
          items(5, 1, 1.0, 2.0, 3.0, 4.0), items(6), items(13, 1, "腳.dwg", 1, 0, 0, 1)})
        EXPECT_EQ(savedAgain(withStyle(style)).toHex(), withStyle(style).toHex());
    for (int style : {-1, 14})
        EXPECT_THAT(load(withStyle(items(style))), HasSubstr("文件格式不對!"));
}

TEST_F(UnitLibrary, AFileThatWasNotReadWholeIsReportedAndNeverReplaced) {
    const QByteArray whole = libraryOf(1, kFullRecord);
    // In turn: a title without its colon, a missing last byte, a negative count, a count far
    // beyond the content, and bytes left over after the last unit. Only the last of these keeps a
    // unit.
    const std::pair<QByteArray, size_t> cases[] = {{items("KIV Parameter Unit Library", 1, 0), 0},
                                                   {whole.chopped(1), 0},
                                                   {libraryOf(-1, {}), 0},
                                                   {libraryOf(INT_MAX, kFullRecord), 0},
                                                   {libraryOf(1, kFullRecord + kFullRecord), 1}};
    for (const auto& [content, usableUnits] : cases) {
        // A good load comes first, so a count of 0 shows that its unit was dropped. ReadData
        // returns true for the bad content too; the message and the blocked save are what tell the
        // difference.
        load(whole);
        EXPECT_THAT(load(content), HasSubstr("文件格式不對!"));
        EXPECT_EQ(library.units.size(), usableUnits);
        // The block on saving has to survive copying and assignment, or a copy could overwrite the
        // file.
        library = ParamUnitLib(library);
        EXPECT_THAT(save(false), HasSubstr("沒有保存"));
        EXPECT_EQ(read(kFile), content);
    }
    EXPECT_EQ(savedAgain(whole), whole);
}

TEST_F(UnitLibrary, NoCutOrChangedByteDoesHarm) {
    const QByteArray whole = libraryOf(1, kFullRecord);
    const auto isRead = [](const QByteArray& content) {
        Archive archive(content);
        ParamUnitLib().Serialize(archive);
        return archive.ok();
    };
    int refused = 0;
    // Every shorter prefix has to be refused. A changed byte may still leave a readable file, such
    // as one with another letter in a name, so the four tries per byte need only average more than
    // one refusal.
    for (qsizetype at = 0; at < whole.size(); ++at) {
        EXPECT_FALSE(isRead(whole.left(at))) << at;
        for (char other : {'\x00', '\x02', '\x7F', '\xFF'})
            refused += !isRead(QByteArray(whole).replace(at, 1, &other, 1));
    }
    EXPECT_GT(refused, whole.size());
}

TEST_F(UnitLibrary, AMissingFileIsReportedAndNotMade) {
    EXPECT_THAT(withAnswers("", [&] { EXPECT_FALSE(library.ReadData()); }).toStdString(),
                HasSubstr("找不到文件 ParamUnitLib.dat"));
    EXPECT_THAT(save(false), HasSubstr("找不到文件 ParamUnitLib.dat"));
    EXPECT_FALSE(QFile::exists(path(kFile)));
}

TEST_F(UnitLibrary, ASaveThatFailsHalfWayLeavesTheOldFile) {
    const QByteArray old = libraryOf(1, kFullRecord);
    load(old);
    library.units.push_back(fullUnit());
    bool saved = true;
    const QString printed = withAnswers("", [&] {
        const FullDisk disk(old.size());
        saved = library.WriteData();
    });
    EXPECT_FALSE(saved);
    EXPECT_THAT(printed.toStdString(), HasSubstr("無法生成文件 "));
    EXPECT_EQ(read(kFile), old);
}

TEST_F(UnitLibrary, AUnitIsFoundInAnyCaseAndTheReceiverKeepsItsPlace) {
    library.units = {sampleUnit(), fullUnit()};
    Param_Unit unit;
    unit.origin = {1, 2, 3};
    EXPECT_FALSE(library.GetParamUnitByTypeName("Cabinet", "大柜", unit));
    ASSERT_TRUE(library.GetParamUnitByTypeName("cabinet", "小柜", unit));
    // Both units answer to this type and name; three boards show that the first one, sampleUnit(),
    // was taken.
    EXPECT_EQ(unit.boards.size(), 3u);
    EXPECT_EQ(coordinates(unit.origin), "1,2,3");
    // Copy construction, unlike the lookup, starts without the place of its source.
    EXPECT_EQ(coordinates(Param_Unit(unit).origin), "0,0,0");
}

} // namespace
