#include "platform/editor/archive.h"

#include <gtest/gtest.h>

namespace {

QByteArray written(QString text) {
    Archive archive;
    archive(text);
    return archive.content();
}

TEST(Archive, TextsBeginWithTheirLengthInUnits) {
    const struct {
        QString text;
        QByteArray beginning;
    } cases[] = {
        {"", QByteArray::fromHex("fffeff00")},
        {"板A", QByteArray::fromHex("fffeff02 7f67 4100")},
        {QString(254, 'x'), QByteArray::fromHex("fffefffe 7800")},
        {QString(255, 'x'), QByteArray::fromHex("fffeffffff00 7800")},
        {QString(0xFFFD, 'x'), QByteArray::fromHex("fffefffffdff 7800")},
        {QString(0xFFFE, 'x'), QByteArray::fromHex("fffeffffffff feff0000 7800")},
    };
    for (const auto& c : cases) {
        const QByteArray bytes = written(c.text);
        EXPECT_EQ(bytes.left(c.beginning.size()).toHex(), c.beginning.toHex()) << c.text.size();
        QString read = "before";
        Archive archive(bytes);
        archive(read);
        EXPECT_TRUE(archive.ok() && archive.atEnd() && read == c.text) << c.text.size();
    }
}

TEST(Archive, ReadsTextsOfOneByteACharacter) {
    QString text;
    Archive archive(QByteArray::fromHex("04 aa4f 4131"));
    archive(text);
    EXPECT_EQ(text.toStdString(), "板A1");
}

TEST(Archive, NumbersAreLittleEndian) {
    int count = -2;
    double length = 1.5;
    bool flag = true;
    AcGePoint3d point{1, 2, 3};
    Archive out;
    out(count, length, flag, point);
    EXPECT_EQ(out.content().left(16).toHex(), "feffffff000000000000f83f01000000");
    EXPECT_EQ(out.content().size(), 4 + 8 + 4 + 24);
}

TEST(Archive, WhatIsCutOffLeavesTheValuesAlone) {
    QString text = "四個單位";
    AcGePoint3d point{1, 2, 3};
    Archive whole;
    whole(text, point);
    for (int size = 0; size < whole.content().size(); ++size) {
        QString readText = "old";
        AcGePoint3d readPoint{7, 7, 7};
        Archive cut(whole.content().left(size));
        cut(readText, readPoint);
        EXPECT_FALSE(cut.ok()) << size;
        EXPECT_EQ(readPoint, (AcGePoint3d{7, 7, 7})) << size;
        EXPECT_TRUE(readText == "old" || readText == text) << size;
    }
}

TEST(Archive, AShortCountGrowsAtFFFF) {
    const std::pair<int, QByteArray> cases[] = {{2, "0200"}, {0xFFFE, "feff"}, {0xFFFF, "ffffffff0000"}};
    for (const auto& [count, hex] : cases) {
        Archive out;
        out.shortCount(count, 1);
        EXPECT_EQ(out.content().toHex(), hex);
        EXPECT_EQ(Archive(out.content() + QByteArray(count, 'x')).shortCount(0, 1), count);
        Archive tooFew(out.content() + QByteArray(count - 1, 'x'));
        EXPECT_EQ(tooFew.shortCount(0, 1), 0);
        EXPECT_FALSE(tooFew.ok());
    }
}

TEST(Archive, ATextFieldKeepsItsWidthAndEndsAtItsFirstZero) {
    QString fitting = "a", tooLong = "abcd", first, second;
    Archive out;
    out.textField(fitting, 3);
    out.padding(2);
    out.textField(tooLong, 3);
    EXPECT_EQ(out.content().toHex(), "6100000000000000610062000000");

    Archive in(QByteArray::fromHex("610000007800 cdcd 610062006300"));
    in.textField(first, 3);
    in.padding(2);
    in.textField(second, 3);
    EXPECT_EQ(first + '|' + second, "a|abc");
    EXPECT_TRUE(in.ok() && in.atEnd());
}

TEST(Archive, RefusesCountsThatTheFileCannotHold) {
    for (int count : {-1, 3, 0x7fffffff}) {
        Archive out;
        out(count);
        int rest[2] = {};
        out(rest[0], rest[1]);
        Archive in(out.content());
        EXPECT_EQ(in.count(0), 0) << count;
        EXPECT_FALSE(in.ok()) << count;
    }
}

} // namespace
