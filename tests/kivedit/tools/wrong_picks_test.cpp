#include "platform/editor/selection.h"
#include "tests/kivedit/tools/placed_cabinet.h"
#include "tests/support/person.h"

namespace {

using WrongPicks = PlacedCabinet;

TEST_F(WrongPicks, APersonIsToldWhatDoesntFitAndAskedAgain) {
    enum { Left = 1, Right, Floor, Top, Door, Circle };
    addDoor();
    run("CIRCLE\n0,0\n50");
    const struct {
        const char* command;
        std::vector<int> selected, clicks; // the last click but one doesn't fit
        const char* heard;
    } cases[] = {
        {"dist_in", {}, {Circle, Left}, "選擇板1:\n所選的物體不是板\n選擇板1:\n選擇板2:\n"},
        {"LR_Mirror",
         {},
         {Top, Door},
         "所選的板不是門板、橫擱板或立隔板\n選擇板(門板、橫擱板、立隔板)：\n請選擇對稱左板：\n"},
        {"Adjust_InnerDist",
         {Left},
         {Floor, Right},
         "所選的板與基准板不平行，不能移動。\n選擇基准板：\n板與基板的內側距\n"},
        {"Adjust_InnerDist", {Left}, {Left, Right}, "這塊板已經選過，請選另一塊\n選擇基准板：\n"},
        {"Per_Justify1", {Left}, {Right, Floor}, "所選的板與基准板不垂直，不能移動。\n選擇基准板：\n"},
        {"BoardTrim", {}, {Circle, Left}, "所選的物體不能作邊界\n選擇邊界板或邊界線：\n點取板：\n"},
        {"HingeFix",
         {},
         {Door, Right, Left},
         "這塊板不在門轉動的一邊，請選另一塊\n請選擇安裝鉸鏈的旁板:\n第1個鉸鏈的距離"},
        {"BiasDowelFix",
         {},
         {Floor, Floor, Left},
         "這塊板已經選過，請選另一塊\n請選擇與板1相連的板或實木件:\n"},
    };
    for (const auto& c : cases) {
        std::vector<InputAnswer> clicks;
        for (int place : c.clicks)
            clicks.push_back(Person::click(entity(place)));
        for (int place : c.selected)
            changeSelection({entity(place)}, false);
        Person person(clicks);
        runCommand(c.command);
        EXPECT_THAT(person.heard, HasSubstr(c.heard)) << c.command;
        expectNothingLeftOver();
    }
}

} // namespace
