#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/model/board/general_board_dialog.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Settings are kept in a folder of their own.
struct StyleDialogs : InstallRoot {
    tagBoardStyleData data;

    // Gives what went wrong.
    QString edit(const QString& style, const QString& answer) {
        Script script(answer.isEmpty() ? QStringList() : QStringList(answer));
        kiv_GetBdStyleData(style, 600.04, 700, 18, data);
        return script.failure + script.lines.join(' ');
    }

    std::array<double, 8> handle(const HandleDoorStyle& d) {
        std::array<double, 8> v;
        d.GetValue(v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7]);
        return v;
    }
};

} // namespace

TEST_F(StyleDialogs, ConfirmedValuesBecomeTheDefaults) {
    EXPECT_EQ(edit("方形四角倒圓", "[184] 1512=1 1513=2 1514=3 1515=4 OK"), "");
    EXPECT_EQ(edit("彎形大班台", "[186] 1042=1000 1053=60 1043=1500 1044=800 OK"), "");
    EXPECT_EQ(edit("台腳側板", "[187] 1042=1 1043=2 1044=3 1046=4 OK"), "");
    EXPECT_EQ(edit("自定義外形", "[657] 1186=24 1089=off OK"), "");
    EXPECT_EQ(edit("自定義截面形狀", "[432] 1186=6 1000=off 1029=off OK"), "");
    EXPECT_EQ(edit("帶下摳手", "[141] 1040=50 OK"), "");
    EXPECT_EQ(edit("帶摳手帶玻璃", "[201] 1042=70 1048=0 OK"), "");
    EXPECT_EQ(data.filletRect.PreparexData(),
              ResbufList({{1042, 1.0}, {1042, 2.0}, {1042, 3.0}, {1042, 4.0}}));
    EXPECT_NEAR(data.bossDesk.W, 1400, 1e-9);
    EXPECT_EQ(data.randomSect.ArcNum, 6);
    EXPECT_TRUE(!data.randomSect.Edge1 && !data.randomSect.LeftRight && data.randomSect.UpDown);
    EXPECT_EQ(data.handle.e, 200);
    EXPECT_EQ(data.handleDown.e, 50);

    tagBoardStyleData next;
    next.ReadDataFromFile();
    for (auto style : {Kiv::Board_Style::FilletRect, Kiv::Board_Style::BossDesk, Kiv::Board_Style::PillarSide,
                       Kiv::Board_Style::Random, Kiv::Board_Style::RandomSect, Kiv::Board_Style::HandleDown,
                       Kiv::Board_Style::HwithGlass})
        EXPECT_EQ(next.Object(style)->PreparexData(), data.Object(style)->PreparexData()) << int(style);
}

TEST_F(StyleDialogs, NothingChangesWithoutOk) {
    EXPECT_EQ(edit("方形四角倒圓", "[184] 1512=1 Cancel"), "");
    EXPECT_EQ(data.filletRect.radius1, 20);
    EXPECT_EQ(edit("方形", ""), "");
    EXPECT_EQ(edit("something else", ""), "");
}

TEST_F(StyleDialogs, ImpossibleValuesAreRefused) {
    for (const char* answer : {"[186] 1053=1 OK", "[186] 1053=89 OK"}) {
        edit("彎形大班台", answer);
        EXPECT_EQ(data.bossDesk.ang, 70);
    }
}

TEST_F(StyleDialogs, GrooveOfADoorCanBeMilled) {
    struct Case {
        const char* answer;
        std::array<double, 8> values;
    };
    for (const Case& c : {Case{"[141] 1038=0 1046=6 OK", {200, 100, 20, 10, 6, 30, 3, 3}},
                          Case{"[141] 1038=8 1046=6 OK", {200, 100, 8, 10, 4, 30, 3, 3}},
                          Case{"[141] 1041=-1 1046=0 1038=30 OK", {200, 100, 30, 10, 15, 30, 3, 3}},
                          Case{"[141] 1038=0 1004=0 OK", {200, 100, 0, 0, 6, 30, 3, 3}}}) {
        data = {};
        EXPECT_EQ(edit("帶上摳手", c.answer), "");
        EXPECT_EQ(handle(data.handle), c.values) << c.answer;
    }
}

TEST_F(StyleDialogs, PickerOffersTheValuesOfAStyle) {
    CSelStyleDlg dialog;
    dialog.names = QStringList{"方形", "圓形", "方形四角倒圓"};
    dialog.chosen = "圓形";
    Script script({"[163] 1063=方形四角倒圓 1001", "[184] 1512=33 OK", "[163] OK"});
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(dialog.chosen, "方形四角倒圓");
    EXPECT_EQ(dialog.data.filletRect.radius1, 33);
    Script unchanged({"[163] OK"});
    dialog.chosen = "圓形";
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.chosen, "圓形");
    Script disabled({"[163] 1001"});
    dialog.exec();
    EXPECT_NE(disabled.failure, "");
}

TEST_F(StyleDialogs, TheTypedSizeComesBackAfterTheDeskTop) {
    CGenBoardDlg dialog;
    Script script({"[162] 1011=600 1003=400 1054=彎形大班台 1054=橢圓形 OK"});
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(std::pair(dialog.L, dialog.W), std::pair(600.0, 400.0));
}

TEST_F(StyleDialogs, GeneralBoardRemembersItsValues) {
    {
        CGenBoardDlg dialog;
        Script script({"[162] 1054=圓形 1011=600 1004=25 1080 1053=30 OK"});
        ASSERT_EQ(dialog.exec(), Dialog::OK);
        EXPECT_EQ(script.failure, "");
        EXPECT_EQ(dialog.W, 600);
    }
    CGenBoardDlg dialog;
    Script script({"[162] 1054=彎形大班台 1088", "[162] OK"});
    ASSERT_EQ(dialog.exec(), CGenBoardDlg::PickSize);
    EXPECT_NEAR(dialog.L, 3081.7, 1e-9);
    dialog.L = 2500;
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_THAT((std::array<double, 3>{dialog.H, dialog.ang, double(dialog.vertical)}),
                ElementsAre(25, 30, 1));
    EXPECT_EQ(dialog.style, 3);
}
