/*
 * Calls the functions through which other code builds, selects and lists parametric units, and
 * checks the boards they draw or the values they hand back. The fixture writes a library of two
 * units to the data folder, and the calls find their unit there by type and name. Results are read
 * as the corners of what stands in model space.
 */
#include "kivparam/api/param_api.h"

#include "platform/drawing/blocks.h"
#include "tests/kivparam/units/sample_unit.h"

namespace {

class ParamApi : public Installed {
protected:
    // The sample, and a kitchen unit that is one board of L by W, H above a plinth.
    ParamApi() {
        Param_Unit kitchen;
        kitchen.type = "櫥柜", kitchen.name = "台面";
        // The parameter is a small l while the board's formula uses L, so the tests also need
        // names to match whatever their case.
        kitchen.parameters = {{"l", 500}, {"W", 300}, {"H", 600}, {"plinth", 100, "腳高"}};
        kitchen.boards = {recipe(1, Param_Board::LikeTop, {"L", "W", "18"}, 0, {"0", "0", "H+plinth"})};
        ParamUnitLib library;
        library.units = {sampleUnit(), kitchen};
        write("kivdat/ParamUnitLib.dat", "");
        EXPECT_TRUE(library.WriteData());
    }

    static Texts drawn() {
        return cornersOfAll(
            AcDbObjectPointer<AcDbBlockTableRecord>(AcDbDatabase::working().modelSpace())->entities());
    }
};

TEST_F(ParamApi, AKitchenCabinetTakesTheCallersValuesAndStandsAtItsElevation) {
    const auto make = [](const QString& name) {
        return withAnswers("", [&] {
            // The sizes 800, 550 and 700 become L, W and H, and 550 wins over the w of 500 in the
            // list. The second and third points fix the axes: L runs along y, W towards negative
            // x, from 1000 to 450. The elevation 1400 replaces the 7, so the board lies at 1400 +
            // 700 + 150 = 2250.
            kiv_MakeCabParamUnit("櫥柜", name, {{"w", 500}, {"PLINTH", 150}, {"unused", 1}}, 800, 550, 700,
                                 {1000, 0, 7}, {1000, 30, 7}, {990, 0, 7}, 1400);
        });
    };
    EXPECT_THAT(make("沒有").toStdString(), HasSubstr("在部件庫中找不到 類型為櫥柜，名稱為沒有 的部件!"));
    make("台面");
    EXPECT_THAT(drawn(), ElementsAre("450,0,2250 1000,800,2268"));
}

TEST_F(ParamApi, ACabinetOfAnyHeightHasAllItsBoards) {
    Param_Unit unit;
    unit.type = "櫥柜", unit.name = "吊柜";
    unit.parameters = {{"L", 800}, {"W", 300}, {"H", 700}};
    for (const char* height : {"0", "340", "H-28", "H-18", "H"}) // also right below the top, and on it
        unit.boards.push_back(recipe(int(unit.boards.size()) + 1, Param_Board::LikeTop, {"L", "W", "18"}, 0,
                                     {"0", "0", height}));
    ParamUnitLib library;
    library.units = {unit};
    EXPECT_TRUE(library.WriteData());
    // At 350 the fixed 340 comes close to the top as well: that board spans 340 to 358 and
    // overlaps the one at H-18, from 332 to 350. Neither may be dropped for it.
    for (const int height : {700, 350}) {
        run("NEW\n");
        kiv_MakeCabParamUnit("櫥柜", "吊柜", {}, 800, 300, height, {}, {1, 0, 0}, {0, 1, 0}, 1500);
        EXPECT_EQ(drawn().size(), unit.boards.size()) << height;
    }
}

TEST_F(ParamApi, ACabinetIsBuiltByItsNameAlone) {
    for (const QString name : {"台面", "小柜"}) {
        const auto make = [&] {
            kiv_CreateParamUnit(name, 500, 300, 900, 1, 2, {0, 0, 10}, {1, 0, 10}, {0, 1, 10});
        };
        EXPECT_THAT(withAnswers("", make).toStdString(), Not(HasSubstr("message")));
    }
    // These boards come from 小柜. A 台面 would lie at 10 + 900 + 100 = 1010, so that name draws
    // nothing here, and without a message.
    EXPECT_THAT(drawn(), ElementsAre("0,0,10 18,300,910", "18,0,110 500,300,128", "0,-18,10 500,0,910"));
}

TEST_F(ParamApi, AKitchenCabinetIsChosenBeginningWithItsPresentValues) {
    QString type = "沒有", name = "沒有";
    std::vector<tagCabParamItem> chosen = {{"old"}};
    const auto select = [&](const ParamList& present, const QString& answers) {
        withAnswers(answers, [&] { kiv_SelectCabFromParamUnitLib(type, name, present, chosen); });
    };
    select({}, "[605] 部件類型=櫥柜 繼續\n[608] Cancel\n[605] Cancel");
    EXPECT_EQ(type + name + chosen.at(0).name, "沒有沒有old");

    // The caller's unit does not exist yet, so its plinth of 1 is ignored and the stored 100
    // stands. The next call starts from the type and name set here, and its 150 is taken over.
    select({{"plinth", 1}}, "[605] 部件類型=櫥柜 繼續\n[608] OK");
    EXPECT_EQ(type + name, "櫥柜台面");
    EXPECT_EQ(chosen, (ParamList{{"l", 500}, {"W", 300}, {"H", 600}, {"plinth", 100, "腳高"}}));

    select({{"plinth", 150}}, "[605] 繼續\n[608] OK");
    EXPECT_EQ(chosen, (ParamList{{"l", 500}, {"W", 300}, {"H", 600}, {"plinth", 150, "腳高"}}));
}

TEST_F(ParamApi, TheCatalogueIsListedByKind) {
    const std::pair<int, QString> firstItems[] = {
        {0, "偏心件"}, {1, "圓榫"}, {2, "鉸鏈"}, {3, "擱板銷"}, {6, "抽屜滑道"}};
    std::vector<tagHwLabel> labels;
    for (const auto& [kind, name] : firstItems) {
        kiv_GetHwArrayByType(tagParamUnitHw::HWTYPE(kind), labels);
        ASSERT_THAT(labels, Not(IsEmpty()));
        EXPECT_THAT(labels.front().m_partname.toStdString(), HasSubstr(name.toStdString()));
    }
    // The list still holds the items of kind 6, so this also shows that it is cleared.
    kiv_GetHwArrayByType(tagParamUnitHw::HWTYPE(4), labels);
    EXPECT_THAT(labels, IsEmpty());
}

} // namespace
