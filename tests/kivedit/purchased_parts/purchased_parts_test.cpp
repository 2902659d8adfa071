#include "kivedit/purchased_parts/attached_parts.h"

#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

const QByteArray kHead = "AsseHarware DataVersion=1\n";

struct PurchasedLibrary : Installed {
    void fill(const QByteArray& lines) const { write("kivdat/ToBuyPrt.lib", kHead + lines); }
    std::string stored() const { return read("kivdat/ToBuyPrt.lib").replace(kHead, "").toStdString(); }
    static std::string keep(const QString& answers) { return run("ToBuyPartsLib\n" + answers).toStdString(); }
};

TEST_F(PurchasedLibrary, SoundLinesAreWrittenBackAndAChangedPartKeepsItsPrice) {
    fill("甲^鏡^A^1^1.236^0^^\n甲^燈^B^^0.04^7^廠\n甲^多^C^1^1^0^廠^第八\n乙^鏡^A^1^3^0^^\n");
    keep("[616] 1131=甲 1054=燈!\n[618] 名稱=射燈 OK\n[616] OK");
    EXPECT_EQ(stored(), "甲^鏡^A^1^1.24^0^^\n甲^射燈^B^^0.04^1^廠^\n乙^鏡^A^1^3^0^^\n");
}

TEST_F(PurchasedLibrary, WhatWouldBeLostOrDoubleIsRefused) {
    fill("甲^鏡^A-B^C^1^0^^\n甲^燈^D^^2^0^^\n");
    const std::string before = stored();
    const std::pair<QString, const char*> cases[] = {
        {"[616] 入庫\n[618] 名稱=新 代號=a 規格=b-c OK", "有相同的外購件數據"},
        {"[616] 1054:2 修改\n[618] 代號=A-B 規格=C OK", "有相同的外購件數據"},
        {"[616] 入庫\n[618] 名稱=新 代號=E 生產廠家=a^b OK\n[618] Cancel", "不能含有 ^ 字符!"},
        {"[616] 入庫\n[618] 名稱=新 代號=\" \" 規格=\"\" OK\n[618] 名稱? Cancel", "=新"},
        {"[616] 入庫\n[618] 名稱=\" \" 代號=E OK\n[618] 代號? Cancel", "=E"},
    };
    for (const auto& [answers, said] : cases) {
        EXPECT_THAT(keep(answers + "\n[616] OK"), HasSubstr(said));
        EXPECT_EQ(stored(), before);
    }
}

TEST_F(PurchasedLibrary, TypesTakeTheirPartsAlongAndOnlyOkWrites) {
    fill("A^鏡^1^^1^0^^\nB^燈^2^^2^0^^\na^籃^3^^3^0^^\n");
    const std::string before = stored();
    const QString work =
        "[616] 類型管理\n[619] 1054:2 刪除\n[message] yes\n[619] 修改\n[外購件類型] 類型=Z OK\n"
        "[619] 增加\n[外購件類型] 類型=N OK\n[619] OK\n[616] 入庫\n[618] 名稱=箱 代號=4 價格=4 進口=on OK\n";
    keep(work + "[616] Cancel");
    EXPECT_EQ(stored(), before);
    keep(work + "[616] 1131=Z OK");
    EXPECT_EQ(stored(), "Z^鏡^1^^1^0^^\nZ^籃^3^^3^0^^\nN^箱^4^^4^1^^\n");
    EXPECT_THAT(keep("[616] 1131? Cancel"), HasSubstr("1131=Z"));
}

TEST_F(PurchasedLibrary, ASortedRowStillMeansItsOwnPart) {
    fill("甲^中^1^^9^0^^\n甲^貴^2^^10^0^^\n甲^廉^3^^2^0^^\n");
    keep("[616] 1054^價格 1054=貴 刪除\n[message] yes\n[616] 1054^價格 1054=廉!\n[618] 價格=3 OK\n[616] OK");
    EXPECT_EQ(stored(), "甲^中^1^^9^0^^\n甲^廉^3^^3^0^^\n");
}

TEST_F(PurchasedLibrary, AForeignFileStaysAsASpareCopy) {
    const QByteArray foreign = "AsseHarware DataVersion=2\n甲^鏡^A^1^1^0^^\n";
    write("kivdat/ToBuyPrt.lib", foreign);
    keep("[616] 入庫 修改 刪除 OK\nToBuyPartsLib\n[616] OK");
    EXPECT_EQ(stored(), "");
    EXPECT_EQ(read("kivdat/ToBuyPrt.lib.bak"), foreign);
    EXPECT_FALSE(QFile::exists(path("kivdat/ToBuyPrt.lib.bak2")));
}

TEST_F(PurchasedLibrary, AFileThatCannotBeWrittenHoldsUpOnlyChanges) {
    fill("甲^鏡^A^1^1.2^0^^\n");
    const FullDisk disk(10);
    EXPECT_THAT(keep("[616] OK"), HasSubstr("無法生成文件"));
    EXPECT_THAT(keep("[616] 1054=鏡!\n[618] 價格=3 OK\n[616] OK\n[616] Cancel"), HasSubstr("無法生成文件"));
}

struct Attaching : PurchasedLibrary {
    std::vector<tagDetailItem> fittings, purchased;

    QString said;

    bool edit(AttachedParts mode, const QString& answers) {
        bool done = false;
        said = withAnswers(answers, [&] { done = EditAttachedParts(fittings, purchased, mode); });
        return done;
    }
    static std::vector<std::string> texts(const std::vector<tagDetailItem>& items) {
        std::vector<std::string> lines;
        for (const tagDetailItem& i : items) {
            lines.push_back(QStringList{i.name, i.code, i.specs, QString::number(i.count),
                                        QString::number(i.price), i.className}
                                .join('|')
                                .toStdString());
        }
        return lines;
    }
};

TEST_F(Attaching, AddedFittingsAreBrokenUpAndOfferedAgainUnticked) {
    fill("甲^鏡^M^5^18.26^0^^\n");
    edit(AttachedParts::Edit, "[617] OK"); // forgets the rows of other tests
    purchased = {{"P", "原有", "", "", 1, "", 1, ""}};
    EXPECT_TRUE(edit(AttachedParts::Add,
                     "[617] 附加=on 選擇\n[104] 1006=腳墊組 1007=3 OK\n[617] 選擇\n[104] 1006=調整腳 OK\n"
                     "[617] 種類=#2 附加=on 選擇\n[616] OK\n[外購件數量] 數量=2 OK\n[617] OK"));
    EXPECT_THAT(texts(fittings),
                ElementsAre("螺杆|LG-0840|M8x40|3|0.4|", "腳墊|JD-5008|D50x8|3|0.7|",
                            "木螺釘|ML-3516|3.5x16|12|0.03|", "調整腳|TZ-100|H100|1|2.5|AsseHw"));
    EXPECT_THAT(texts(purchased), ElementsAre("原有|P||1|1|", "鏡|M|5|2|18.26|"));

    fittings = purchased = {};
    edit(AttachedParts::Add, "[617] 種類=#2 附加=on OK");
    EXPECT_THAT(fittings, IsEmpty());
    EXPECT_THAT(texts(purchased), ElementsAre("鏡|M|5|2|18.26|"));
}

TEST_F(Attaching, OnlyWhatAnEarlierListHadIsSaidToBeLeftOut) {
    const QString reminder = "附加的五金件有 %1 行";
    fittings = {{"X", "鉸鏈", "", "", 2, "", 12, "Hinge"}};
    edit(AttachedParts::Edit, "[617] OK"); // a board's own
    edit(AttachedParts::Add, "[617] OK");
    EXPECT_FALSE(said.contains("沒有勾選"));
    const QString addFeet = "[617] 附加=on 選擇\n[104] 1006=調整腳 OK\n[617] ";
    edit(AttachedParts::Add, addFeet + "附加=off OK"); // thought better of it
    EXPECT_FALSE(said.contains("沒有勾選"));
    edit(AttachedParts::Add, "[617] 附加=on 1054:1 刪除\n[message] yes\n[617] OK");
    for (const QString leave : {"OK", "Cancel", "種類=#2 附加=on Close"}) {
        edit(AttachedParts::Add, "[617] " + leave);
        EXPECT_TRUE(said.contains(reminder.arg(1))) << leave.toStdString();
    }
    edit(AttachedParts::Edit, "[617] OK");
    edit(AttachedParts::Add, "[617] OK");
    EXPECT_FALSE(said.contains("沒有勾選"));
}

// The list that is being made would lack them.
TEST_F(Attaching, WhoeverClosesTheWindowIsAskedAboutTheRowsOfBothTabs) {
    edit(AttachedParts::Edit, "[617] OK"); // forgets the rows of other tests
    const std::pair<QString, bool> cases[] = {
        {"", false},
        {"附加=on ", false}, // nothing
        {"附加=on 選擇\n[104] 1006=調整腳 OK\n[617] 種類=#2 ", true},
        {"", false}, // the row is kept
        {"附加=on ", true},
        {"附加=on 附加=off ", false},
    };
    for (const auto& [steps, asks] : cases) {
        EXPECT_FALSE(edit(AttachedParts::Add, "[617] " + steps + "Cancel\n[message?] yes"));
        EXPECT_EQ(said.contains("還沒有保存"), asks) << steps.toStdString();
    }
}

TEST_F(Attaching, EditedListsAreReplacedAsTheyStand) {
    fittings = {{"JD-50", "腳墊組", "M8-D50", "", 4, "", 1.1, "AsseHw"},
                {"X", "鉸鏈", "", "", 2, "", 12, "Hinge"}};
    purchased = {{"M", "鏡", "", "", 1, "", 5, ""}};
    const QString work = "[617] 1054:2 刪除\n[message] yes\n[617] 數量\n[五金件數量] 數量=6個 "
                         "OK\n[五金件數量] 數量=0 OK\n[五金件數量] 數量=6 OK\n[617] 種類=#2 附加=off ";
    EXPECT_FALSE(edit(AttachedParts::Edit, work + "Cancel"));
    EXPECT_EQ(fittings.size(), 2u);
    EXPECT_TRUE(edit(AttachedParts::Edit, work + "OK"));
    EXPECT_THAT(texts(fittings), ElementsAre("腳墊組|JD-50|M8-D50|6|1.1|AsseHw"));
    EXPECT_THAT(purchased, IsEmpty());

    purchased = {{"M", "鏡", "", "塊", 1, "玻璃", 0.045, ""}};
    EXPECT_TRUE(edit(AttachedParts::Edit, "[617] OK"));
    EXPECT_EQ(std::tuple(purchased[0].unit, purchased[0].material, purchased[0].price),
              std::tuple(QString("塊"), QString("玻璃"), 0.045));
}

} // namespace
