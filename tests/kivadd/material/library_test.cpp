/*
 * Checks how the material library, the list of current materials and the paint and glue units are
 * read from and written to files. Each test gets a temporary installation, puts files of its own
 * into kivdat and calls the kiv_ functions, which find them through the install root. Besides
 * plain round trips the tests cover older formats, and what may happen to a file that was
 * understood only in part or not at all. Messages go to the script, where the tests look them up.
 */
#include "kivadd/material/material_library.h"

#include "platform/editor/paths.h"
#include "tests/platform/dialogs/script.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QtEndian>

namespace {

using testing::ElementsAre;

// An installation without any files.
class MaterialLibrary : public testing::Test {
protected:
    MaterialLibrary() {
        QDir(root.path()).mkpath("kivdat");
        setInstallRoot(root.path());
    }

    QString path(const QString& name) const { return root.filePath("kivdat/" + name); }
    // ASSERT_TRUE returns from the function it stands in without a value, so this one has to
    // return void.
    void put(const QString& name, const QByteArray& content) const {
        QFile file(path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
    }
    // The lines end as in a Windows text file, and the last one has no line end.
    void putLines(const QString& name, const QStringList& lines) const {
        put(name, lines.join("\r\n").toUtf8());
    }
    // A missing file gives the same empty content as an empty one.
    QByteArray get(const QString& name) const {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    static std::vector<QString> names(const std::vector<tagBdMaterial>& list) {
        std::vector<QString> names;
        for (const tagBdMaterial& m : list)
            names.push_back(m.name);
        return names;
    }

    // Deletes the directory with all files in it when the test is over.
    QTemporaryDir root;
    Script script{{}}; // takes the messages
    std::vector<tagBdMaterial> list;
};

// The first test compares this line with what the library writes, letter by letter, so its
// spelling has to stay.
const QString kHeader = "Material Libary DataVersion=2";

TEST_F(MaterialLibrary, WritesWhatItReads) {
    // The ^ separates the fields and a line end separates the records, so within a name or remark
    // both become spaces. The price is written with two decimals, as 12.35.
    tagBdMaterial oak{"G", "Oak^board", "C1", "薄木", "0.6", 1, 12.345, "two\nlines"};
    kiv_WriteMatLibData({oak, {"G", "Pine", "", "人造板", "18", 1.25, 3, ""}});
    EXPECT_EQ(get("material.pri"), (kHeader + "\nG^Oak board^C1^薄木^0.6^1^12.35^two lines^\n"
                                              "G^Pine^^人造板^18^1.25^3^^\n")
                                       .toUtf8());
    kiv_ReadMatLibData(list);
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[0].name, "Oak board");
    EXPECT_DOUBLE_EQ(list[0].price, 12.35);
    EXPECT_EQ(list[1].m_type, "其它人造板"); // its newer name
    EXPECT_TRUE(script.printed.isEmpty());
}

TEST_F(MaterialLibrary, SkipsWhatIsNoMaterialAndKeepsIt) {
    // A material needs eight separators: "seven" has one too few and is skipped like the rubbish.
    // The byte order mark before the header does no harm.
    putLines("material.pri", {"\uFEFF" + kHeader, "g^seven^c^t^1^1^1^", "g^eight^c^t^1^1^1^^", "rubbish"});
    const QByteArray before = get("material.pri");
    kiv_ReadMatLibData(list);
    EXPECT_THAT(names(list), ElementsAre("eight"));
    kiv_WriteMatLibData(list);
    // The list lacks two of the lines in the file, so writing it would lose them without this
    // copy.
    EXPECT_EQ(get("material.pri.bak"), before);

    put("material.pri", before + "\nmore"); // a second time the first copy stays
    // Nothing was read in between, so the need for a second copy must come from the file as it is
    // now.
    kiv_WriteMatLibData(list);
    EXPECT_EQ(get("material.pri.bak"), before);
    EXPECT_EQ(get("material.pri.bak2"), before + "\nmore");
}

TEST_F(MaterialLibrary, ConvertsTheFirstReleasesRecords) {
    const auto record = [](const QString& name, const QString& kind) {
        // A record is 540 bytes of UTF-16 texts at fixed offsets, filled up with zeros. A text has
        // to end before the next one starts: the kind has the 40 bytes from 200 to 240.
        QByteArray bytes(540, '\0');
        const auto write = [&bytes](int offset, const QString& text) {
            for (int i = 0; i < text.size(); ++i)
                qToLittleEndian<quint16>(text[i].unicode(), bytes.data() + offset + 2 * i);
        };
        write(0, name), write(200, kind), write(240, "0.3"), write(340, "1.5x"), write(440, "none");
        return bytes;
    };
    // The last 100 bytes are less than a record and give no material.
    put("material.pri", record("白膜", "PVC膜") + record("Board", "something") + QByteArray(100, '\0'));
    kiv_ReadMatLibData(list);
    ASSERT_THAT(names(list), ElementsAre("白膜", "Board"));
    EXPECT_EQ(list[0].m_type, "面材");
    EXPECT_EQ(list[0].group, "原材料庫一");
    EXPECT_EQ(list[0].thickness, "0.3");
    // Only the leading number of "1.5x" counts, and a price without any number becomes 0.
    EXPECT_EQ(list[0].factor, 1.5);
    EXPECT_EQ(list[0].price, 0);
    // A kind that isn't known is taken as 纖維板.
    EXPECT_EQ(list[1].m_type, "纖維板");
    kiv_WriteMatLibData(list);
    EXPECT_TRUE(get("material.pri").startsWith(kHeader.toUtf8()));
}

// Saving an empty list over a file that nobody could read would lose it.
TEST_F(MaterialLibrary, NeverWritesOverAForeignFile) {
    for (const QByteArray& foreign : {QByteArray("Material Libary DataVersion=3\na^b^c^d^e^1^1^^\n"),
                                      QByteArray("PK\x03\x04\x00\x00", 6) + QByteArray(2000, 'x')}) {
        put("material.pri", foreign);
        // The script gathers messages over both passes, and exactly one is expected for each.
        script.printed.clear();
        kiv_ReadMatLibData(list);
        EXPECT_TRUE(list.empty());
        ASSERT_EQ(script.printed.size(), 1);
        EXPECT_TRUE(script.printed[0].contains("文件格式或版本不對!"));
        kiv_WriteMatLibData({{"g", "new"}});
        EXPECT_EQ(get("material.pri"), foreign);
    }
}

TEST_F(MaterialLibrary, CurrentMaterialsFollowTheLibrary) {
    putLines("material.pri", {kHeader, "G^Oak^1^薄木^0.6^1^50^^", "G^Pine^2^木方^20^1^9^^"});
    putLines("CurMat.lib",
             {"Current Material DataVersion=1", "X^OAK^1^薄木^0.6^1^7^^", "X^Gone^3^木方^20^1^9^^"});
    putLines("CurMatFile.txt", {"Mine.lib"}); // isn't there yet
    kiv_ReadCurrentMatData(list);
    // Mine.lib doesn't exist, so CurMat.lib is read instead. OAK finds Oak regardless of case and
    // takes its name and its price of 50 in place of 7; Gone isn't in the library and drops out.
    ASSERT_THAT(names(list), ElementsAre("Oak"));
    EXPECT_EQ(list[0].price, 50);

    kiv_WriteCurrentMatData(list);
    // Writing goes to the chosen file, although reading had to use another one.
    EXPECT_TRUE(QFile::exists(path("Mine.lib")));
    EXPECT_EQ(kiv_GetCurrentMatFileName(), "Mine.lib");

    putLines("Mine.lib", {"something else", "X^Oak^1^薄木^0.6^1^7^^"});
    const QByteArray before = get("Mine.lib");
    kiv_ReadCurrentMatData(list);
    EXPECT_TRUE(list.empty());
    kiv_WriteCurrentMatData({});
    // A file with a foreign header is left alone, even when an empty list is to be saved.
    EXPECT_EQ(get("Mine.lib"), before);
}

TEST_F(MaterialLibrary, MissingFilesGiveDefaults) {
    QString paint, glue;
    kiv_ReadMatLibData(list);
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(kiv_GetCurrentMatFileName(), "CurMat.lib");
    kiv_GetPaintGlueUnit(paint, glue);
    EXPECT_EQ(paint, "元/平方米");
    EXPECT_EQ(glue, "元/平方米");
    EXPECT_THAT(script.printed,
                testing::Contains(testing::ResultOf(
                    [](const QString& s) { return s.contains("找不到文件 material.pri"); }, true)));
}

TEST_F(MaterialLibrary, PaintAndGlueAreKept) {
    kiv_WritePaintGlueUnitDataFile("元/克", "元/桶",
                                   {{"漆", "1", "油漆", "", "120"}, {"膠", "2", "膠水", "", ""}});
    QString paint, glue;
    std::vector<tagPaintGlueUnitData> rows;
    kiv_ReadPaintGlueUnitDataFile(paint, glue, rows);
    EXPECT_EQ(glue, "元/桶");
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].gramsPerSquareMetre, "120");
    kiv_GetPaintGlueUnit(paint, glue);
    EXPECT_EQ(paint, "元/克");
    EXPECT_EQ(glue, "元/平方米"); // only the two units that prices are made for
    EXPECT_EQ(kiv_BdMat_PriceUnit("油漆"), "元/克");
    EXPECT_EQ(kiv_BdMat_PriceUnit("木方"), "元/立方米");
}

TEST(MaterialLines, OldWordsBecomeALine) {
    for (auto [words, line] : {std::pair{"榉木皮 0.6 木皮 1.1 30", "^榉木皮^^面材^0.6^1.1^30^^"},
                               {"無封邊 3 線條 1 1", "^無封邊^^^^0^0^^"},
                               {"Glue", "^Glue^^纖維板^^^^^"},
                               {"a^b^c^d^e^1^2^^", "a^b^c^d^e^1^2^^"}}) {
        // The words are name, thickness, type, factor and price, so "榉木皮 0.6 木皮 1.1 30" has its
        // type moved before the thickness and renamed to 面材. A name alone gets the type 纖維板, and
        // text that already has separators stays as it is.
        QString text = words;
        kiv_BdMat_StrVerProcess(text);
        EXPECT_EQ(text, line);
    }
}

} // namespace
