#include "tests/platform/dialogs/script.h"

#include "platform/dialogs/dialog.h"
#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/help_key.h"
#include "platform/dialogs/messages.h"

#include <gmock/gmock.h>
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMessageBox>
#include <QPainter>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTimer>
#include <QTreeWidget>
#include <QWheelEvent>
#include <QWindow>

namespace {

using testing::HasSubstr;

// A dialog for a board: its sizes follow each other, and it can be left to pick them in the drawing.
struct BoardDialog : Dialog {
    QString name = QStringLiteral("側板");
    double length = 600, width = 400, depth = 18;
    int style = 0, parts = 1, upright = 0;
    bool glass = false;
    int events = 0;

    BoardDialog() : Dialog(162, "通用板") {
        columns(group("外形尺寸",
                      row(label("長(&L):"), edit(1011, length).range(1, 5000).onChange([this] { follow(); })),
                      row(label("寬(&W):"), edit(1003, width).onAnyChange([this] { events++; })),
                      row(label("厚(&H):"), edit(1004, depth).decimals(1)),
                      row(radio(1079, "平放(&U)", upright), radio(1080, "豎放(&V)", upright))),
                picture(1162, 180, 140).onPaint([](QPainter& painter, QSize size) {
                    painter.fillRect(QRect({}, size), QColor(15, 123, 88));
                }));
        row(label("名稱:"), edit(1058, name), button(1001, "選擇(&S)...", [this] { chooseName(); }));
        row(label("樣式(&T):"), choice(1054, style, {"方形", "圓形", "方形四角倒圓"}).onChange([this] {
            enable(1003, index(1054) != 1);
        }));
        row(label("數量:"), edit("parts", parts));
        row(check(1036, "內嵌玻璃(&G)", glass));
        row(button(1088, "點取長寬>>", [this] {
            if (updateData())
                endDialog(109);
        }));
        buttons(ok("確認"), cancel("取消"), help("CGenBoardDlg"));
    }

    void follow() {
        if (index(1054) == 1)
            setText(1003, text(1011));
    }

    void chooseName() {
        struct NameList : Dialog {
            QString chosen;
            NameList() : Dialog(245, "零件名稱列表") {
                row(list(1141, chosen, {"側板", "頂板", "門板"}).sorted().onDoubleClick([this] { onOk(); }));
                buttons(ok(), cancel());
            }
        } names;
        if (names.exec() == OK)
            setText(1058, names.chosen);
    }
};

TEST(Dialog, TakesValuesAndGivesThemBack) {
    Script script({"[162] 1011=720.5 1058=\"門 \"\"左\"\"\" 1054=方形四角倒圓 1080 1036=on parts=3 OK"});
    BoardDialog dialog;
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(dialog.length, 720.5);
    EXPECT_EQ(dialog.name, QStringLiteral("門 \"左\""));
    EXPECT_EQ(dialog.style, 2);
    EXPECT_EQ(dialog.upright, 1);
    EXPECT_EQ(dialog.parts, 3);
    EXPECT_TRUE(dialog.glass);
}

TEST(Dialog, IsAnsweredByTitleAndLabels) {
    Script script(
        {"[通用板] 樣式=方形四角倒圓 長=720 豎放 內嵌玻璃=on 選擇 點取長寬", "[零件名稱列表] 1141:2!"});
    BoardDialog dialog;
    EXPECT_EQ(dialog.exec(), 109);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(std::tuple(dialog.style, dialog.length, dialog.upright, dialog.glass),
              std::tuple(2, 720.0, 1, true));
    EXPECT_EQ(dialog.name, QStringLiteral("門板"));
}

TEST(Dialog, ALabelNamesOneControlAndAQuestionMarkPrintsIt) {
    struct Groove : Dialog {
        Groove() : Dialog(7, "槽 位") {
            row(label("深(H):"), edit(11).onFocusLost([this] { setNumber(12, 2 * number(11)); }));
            row(label("深(H1) :"), edit(12).disabled());
            row(label("深:"), edit(13).hidden());
            row(label("1 邊:"), edit(14), label("a&ng:"), label(15, "45"));
            row(label("材料"), choice(16, {"松", "橡"}), button(17, "材料...", [] {}));
            row(label("余量"), edit(18), label("余量(&R):"), edit(19));
            row(check(20, "通槽 (&T)"), label("刀"), edit(21).hidden());
            group("槽表", report(22, {{"號"}, {"Id", 0}, {"寬"}}));
            addRow(22, QStringList{"A", "1", "6"});
            addRow(22, QStringList{"B", "2", "8"});
        }
    };
    struct {
        const char *steps, *printed, *failure = "";
    } cases[] = {
        {"深=4 深(H1)?", "[槽 位] 深(H1)=8"},
        {"1邊=why? 14?", "[槽 位] 14=why?"},
        {"ang?", "[槽 位] ang=45"},
        {"材料=橡 材料... 材料?", "[槽 位] 材料=橡"},
        {"通槽 通槽?", "[槽 位] 通槽=on"},
        {"槽表:2 槽表?", "[槽 位] 槽表: 2 行\n  A | 6\n> B | 8"},
        {"余量=1", "", "請用編號:18, 19"},
        {"刀?", "", "控件 21 沒有顯示"},
        {"?", "", "沒有控件「」"},
    };
    for (const auto& one : cases) {
        Script script({QStringLiteral("[槽 位] %1").arg(one.steps)});
        Groove().exec();
        EXPECT_EQ(script.printed.join('\n').toStdString(), one.printed) << one.steps;
        EXPECT_EQ(script.failure.isEmpty(), !*one.failure) << one.steps;
        EXPECT_THAT(script.failure.toStdString(), HasSubstr(one.failure));
    }
}

TEST(Dialog, SelectingARowLeavesTheColumnsInSight) {
    struct WideList : Dialog {
        int across = 0;
        WideList() : Dialog(1, "寬表") {
            row(report(1054, {{"甲", 900}, {"乙", 900}}).width(200));
            buttons(button(1010, "選", [this] {
                QScrollBar* bar = qobject_cast<QAbstractItemView*>(widget(1054))->horizontalScrollBar();
                widget(1054)->window()->show(); // a script's dialog has no size until then
                QApplication::processEvents();
                bar->setValue(1000);
                setIndex(1054, addRow(1054, QStringList{"a", "b"}));
                across = bar->value();
            }));
        }
    } dialog;
    Script script({"[1] 選"});
    dialog.exec();
    EXPECT_EQ(dialog.across, 1000);
}

TEST(Dialog, CancelKeepsTheMembers) {
    Script script({"[162] 1011=1 Cancel"});
    BoardDialog dialog;
    EXPECT_EQ(dialog.exec(), Dialog::CANCEL);
    EXPECT_EQ(dialog.length, 600);
}

TEST(Dialog, ShowsNumbersAsShortestTextUnlessToldOtherwise) {
    Script script({"[162] 1011=5"});
    BoardDialog dialog;
    dialog.length = 0.1 + 0.2;
    dialog.width = 1234567.5;
    dialog.updateData(false);
    EXPECT_EQ(dialog.text(1011), "0.3");
    EXPECT_EQ(dialog.text(1003), "1234567.5");
    EXPECT_EQ(dialog.text(1004), "18.0");
}

TEST(Dialog, WrongNumbersAreReportedAndKeepItOpen) {
    struct {
        const char* answer;
        const char* message;
    } cases[] = {
        {"1011=abc", "請輸入一個數字。"},
        {"1011=", "請輸入一個數字。"},
        {"1011=nan", "請輸入一個數字。"},
        {"1011=0.5", "請輸入 1 到 5000 之間的數字。"},
        {"parts=2.5", "請輸入一個整數。"},
        {"parts=99999999999", "請輸入一個整數。"},
        {"1003=1e300", "請輸入 -1000000000 到 1000000000 之間的數字。"},
    };
    for (const auto& wrong : cases) {
        Script script(
            {QStringLiteral("[162] %1 OK").arg(wrong.answer), "[162] 1011=700 1003=400 parts=2 OK"});
        BoardDialog dialog;
        EXPECT_EQ(dialog.exec(), Dialog::OK) << wrong.answer;
        EXPECT_EQ(script.printed, QStringList{wrong.message}) << wrong.answer;
        EXPECT_EQ(dialog.length, 700);
        EXPECT_EQ(dialog.parts, 2);
    }
}

// A top of 1200 that reaches further.
TEST(Dialog, WhatItWorksOutIsWhatOkMakes) {
    struct Top : Dialog {
        double overhang = 0, width = 0;
        Top() : Dialog(1, "頂板") {
            row(edit(11, overhang).onChange([this] { width = 1200 + number(11); }));
            buttons(ok());
        }
    };
    const std::pair<const char*, double> cases[] = {
        {"1,200", 1200}, {"１，２００", 1200},   {"\" 1,200 mm\"", 1200}, {"-1,200.5", -1200.5},
        {"−16", -16},    {"1,234,567", 1234567}, {"600mm", 600}};
    for (const auto& [typed, overhang] : cases) {
        Script script({QStringLiteral("[1] 11=%1 OK").arg(typed)});
        Top top;
        EXPECT_EQ(top.exec(), Dialog::OK) << typed;
        EXPECT_EQ(std::pair(top.overhang, top.width), std::pair(overhang, 1200 + overhang)) << typed;
    }
    for (const char* wrong : {"13,5", "0,500", "1,2000", "1,200,", "12,00", "600x400", "5cm"}) {
        Script script({QStringLiteral("[1] 11=%1 OK").arg(wrong)});
        EXPECT_EQ(Top().exec(), Dialog::CANCEL) << wrong;
        EXPECT_EQ(script.printed, QStringList("請輸入一個數字。")) << wrong;
    }
}

TEST(Dialog, ChangesOfThePersonReachTheHandlersAndThoseOfTheProgramOnlyWhereAsked) {
    Script script({"[162] 1054=圓形 1011=300 1011=300 OK"});
    BoardDialog dialog;
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.width, 300); // disabled, and still read back
    EXPECT_EQ(dialog.events, 3);  // at the opening, and each time it was set, equal or not
}

TEST(Dialog, EndsWithACodeOfItsOwnAndIsShownAgainWithItsValues) {
    Script script({"[162] 1004=25 1088", "[162] OK"});
    BoardDialog dialog;
    ASSERT_EQ(dialog.exec(), 109);
    EXPECT_EQ(dialog.depth, 25);
    dialog.length = 900; // picked in the drawing
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.length, 900);
    EXPECT_EQ(dialog.depth, 25);
}

TEST(Dialog, WhatAButtonOpensTakesTheFollowingLines) {
    Script script({"[BoardDialog] 1001 1004=16 OK", "[245] 1141:2!"});
    BoardDialog dialog;
    ASSERT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.name, QStringLiteral("門板")); // the list sorts itself: 側板, 門板, 頂板
    EXPECT_EQ(dialog.depth, 16);
}

TEST(Dialog, AnAnswerThatFitsNothingStopsTheRun) {
    struct {
        const char* answer;
        const char* reason;
    } cases[] = {
        {"[162] 9999=1", "沒有控件「9999」"},
        {"[162] 1054=三角形", "方形, 圓形"},
        {"[162] 1054=圓形 1003=5", "不能用"},
        {"[162] 1011", "不是按鈕"},
        {"[162] 1036=maybe", "不接受"},
        {"[162] menu:5", "沒有打開菜單"},
        {"[162] OK 1011=5", "已經關閉"},
        {"[379] OK", "在等待回答"},
        {"600,400", "在等待回答"},
    };
    for (const auto& wrong : cases) {
        Script script({wrong.answer, "[162] OK"});
        BoardDialog dialog;
        dialog.exec();
        EXPECT_THAT(script.failure.toStdString(), HasSubstr(wrong.reason)) << wrong.answer;
        EXPECT_EQ(script.lines.size(), 1) << "nothing more is answered";
    }
}

// At a terminal.
TEST(Dialog, WhoeverTriesEscIsToldWhatCancels) {
    QString path;
    const struct {
        std::function<void()> ask;
        const char* answer;
    } cases[] = {
        {[] { BoardDialog().exec(); }, "[162] Cancel"},
        {[] { Dialog().exec(); }, "[Dialog] Cancel"},
        {[] { askYesNo("?"); }, "[message] no"},
        {[] { messageBox("?", Buttons::OkCancel); }, "[message] cancel"},
        {[&] { chooseFileToOpen(path, "*.dwg"); }, "[file] cancel"},
    };
    for (const auto& [ask, answer] : cases) {
        Script script({"<esc>"});
        ask();
        EXPECT_TRUE(script.failure.endsWith(answer)) << script.failure.toStdString();
    }
}

TEST(Dialog, WithoutAnAnswerEverythingIsCancelled) {
    struct Stubborn : Dialog {
        Stubborn() : Dialog(1, "") { buttons(ok(), cancel()); }
        void onCancel() override {
            if (askYesNo("離開?"))
                endDialog(CANCEL);
        }
    } dialog;
    Script script({});
    EXPECT_EQ(dialog.exec(), Dialog::CANCEL);
    EXPECT_EQ(messageBox("?", Buttons::YesNoCancel), Answer::Cancel);
    EXPECT_FALSE(askYesNo("?"));
    QString path = "a.dwg";
    EXPECT_FALSE(chooseFileToOpen(path, "*.dwg"));
    EXPECT_EQ(path, "a.dwg");
}

TEST(Messages, OneButtonIsPrintedAndOthersAreAnswered) {
    Script script({"[message] no", "[message] Yes", "[message] maybe"});
    EXPECT_EQ(messageBox("一"), Answer::Ok);
    EXPECT_EQ(messageBox("二", Buttons::YesNoCancel), Answer::No);
    EXPECT_TRUE(askYesNo("三"));
    EXPECT_EQ(script.printed, QStringList({"一", "二", "三"}));
    EXPECT_FALSE(askYesNo("四"));
    EXPECT_THAT(script.failure.toStdString(), HasSubstr("maybe"));
}

// A list of parts with a menu, as the catalogue dialogs have them.
struct PartsDialog : Dialog {
    int chosen = 0, header = -1;
    QPoint clicked;
    QString left;

    PartsDialog() : Dialog(179, "家具零部件屬性編輯") {
        row(report(1054, {{"序號", 36, Column::Centre}, {"屬性", 112}, {"屬性值", 100}, {"id", 0}})
                .multi()
                .onChange([this] { enable(1056, selectedRows(1054).size() == 1); })
                .onDoubleClick([this] { endDialog(107); })
                .onHeaderClick([this](int column) { header = column; })
                .onMouse([this](Mouse button, QPoint) {
                    if (button == Mouse::Right)
                        chosen = popupMenu({{32792, "布置"}, {0}, {32793, "刪除", false}});
                }));
        row(picture(1001, 200, 60).onMouse([this](Mouse, QPoint at) { clicked = at; }));
        row(edit(1003).onFocusLost([this] { left = text(1003); }));
        buttons(button(1056, "修改 (&M)", [this] { endDialog(107); }), ok("退出"), help("CAttributeDlg"));
    }

    void onInit() override {
        clearRows(1054);
        for (const char* name : {"零件名稱", "零件代號", "圖層"})
            addRow(1054, {QString::number(rowCount(1054) + 1), name, "值", "7"});
        enable(1056, false);
    }
};

TEST(Dialog, RowsMenusAndPicturesCanBeAnswered) {
    Script script({"[179] 1054:2@@ menu:布置 1054^3 1001@40,20 1003=說明 1054:1,3", "[179] 1054:2 1056"});
    PartsDialog dialog;
    EXPECT_EQ(dialog.exec(), 107);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(dialog.chosen, 32792);
    EXPECT_EQ(dialog.header, 2);
    EXPECT_EQ(dialog.clicked, QPoint(40, 20));
    EXPECT_EQ(dialog.left, QStringLiteral("說明"));
    EXPECT_EQ(dialog.rowText(1054, 1, 3), "7"); // a hidden column still holds its texts
    EXPECT_EQ(dialog.selectedRows(1054), std::vector<int>{1});
}

TEST(Dialog, RowsAreChosenByTheirText) {
    struct Lists : PartsDialog {
        Lists() {
            row(report(1042, {{"名稱", 50}, {"代號", 50}, {"厚", 50}, {"id", 0}})
                    .multi()
                    .onDoubleClick([this] { describe(1001, "雙擊"); }),
                list(1141, {"側板", "側板!", "門, 左", "頂板\t18"}).onDoubleClick([this] {
                    describe(1001, "雙擊");
                }));
        }
        void onInit() override {
            PartsDialog::onInit();
            for (const QStringList& cells : {QStringList{"側板", "A", "18", "25"},
                                             {"側板", "B", "25", "18"},
                                             {"圖層", "側板", "25", ""},
                                             {"a", "", "9", ""},
                                             {"A", "", "9", ""},
                                             {"左,右|門", "", "9", ""}})
                addRow(1042, cells);
        }
    };
    const struct {
        QString step;
        const char *selected, *said = "";
    } cases[] = {
        {"1054=圖層", "3"},
        {"1054=圖層,零件名稱", "1 3"},
        {"1054=2", "2"}, // the first column counts, too
        {"1054=圖層@@ menu?", "3", "menu: 布置 | (刪除)"},
        {"1054=值", "", "不接受「值」,可選的有:1054: 3 行\n  1 | 零件名稱 | 值"},
        {"1054=圖", "", "不接受「圖」"},
        {"1054=圖層,色", "", "不接受「圖層,色」"},
        {"1042=側板", "1 2"},
        {"1042=側板!", "1", "雙擊"},
        {"1042=側板|25", "2"}, // what doesn't show doesn't count
        {"1042=側板|18,圖層", "1 3"},
        {"1042=側板|9", "", "不接受「側板|9」"},
        {"1042=A", "5"},
        {"1042=圖層,左,右|門,a", "3 4 6"},
        {"1141=側板!", "2"},
        {"1141=側板!!", "2", "雙擊"},
        {"1141=\"門, 左\"", "3"},
        {"1141=頂板", "4"},
        {"1141=側板,頂板", "", "不接受「側板,頂板」"},
        {"1141=#3", "3"},
    };
    for (const auto& c : cases) {
        Script script({"[179] " + c.step + " 1001?"});
        Lists dialog;
        dialog.exec();
        QStringList selected;
        for (const int row : dialog.selectedRows(c.step.section('=', 0, 0).toInt()))
            selected << QString::number(row + 1);
        EXPECT_EQ(selected.join(" "), c.selected) << c.step.toStdString();
        EXPECT_THAT((script.printed.join('\n') + script.failure).toStdString(), HasSubstr(c.said))
            << c.step.toStdString();
    }
}

TEST(Dialog, ALineWithAQuestionMarkGoesOnlyAsFarAsItFits) {
    Script script({"[179?] 1003=說明 1054:9 1003=錯", "[179] 1054:2 1056"});
    PartsDialog dialog;
    EXPECT_EQ(dialog.exec(), 107);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(dialog.left, QStringLiteral("說明"));
}

TEST(Dialog, AGreyedMenuEntryCanNotBeChosen) {
    Script script({"[179] 1054:1@@", "[179] menu:32793"});
    PartsDialog dialog;
    dialog.exec();
    EXPECT_EQ(dialog.chosen, 0);
    EXPECT_THAT(script.failure.toStdString(), HasSubstr("32793"));
}

// Pages as the parameter sheets and the wizards have them.
struct SizePage : Dialog {
    double tolerance = 20;
    SizePage() : Dialog(1570, "開料余量控制") { row(label("長向"), edit("BdLtol", tolerance).range(0, 100)); }
};
struct SortPage : Dialog {
    int first = 0, second = 0, entered = 0;
    SortPage() : Dialog(763, "板件統計報表") {
        const QStringList order{"不排序", "優先級最高"};
        row(label("代號"), choice("BdCodeSort", first, order));
        row(label("名稱"), choice("BdNameSort", second, order));
    }
    void onEnter() override { entered++; }
    bool onLeave() override {
        if (!updateData())
            return false;
        if (first && first == second)
            messageBox("優先級不能相同");
        return !first || first != second;
    }
};
struct Parameters : Sheet {
    SizePage size;
    SortPage sort;
    explicit Parameters(Kind kind) : Sheet("系統參數設定", kind) {
        addPage(size);
        addPage(sort);
    }
};

TEST(Sheet, ReadsThePagesThatWereShownAndStaysOnOneThatRefuses) {
    Script script({"[Parameters] BdLtol=30 BdCodeSort=優先級最高 BdNameSort=優先級最高 OK",
                   "[763] BdNameSort=不排序 OK"});
    Parameters sheet(Sheet::Tabs);
    EXPECT_EQ(sheet.exec(), Dialog::OK);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(script.printed.value(0), QStringLiteral("優先級不能相同"));
    EXPECT_EQ(sheet.size.tolerance, 30);
    EXPECT_EQ(sheet.sort.second, 0);
}

TEST(Sheet, OpensOnTheChosenPageAndLeavesTheOthersAlone) {
    Script script({"[Parameters] OK"});
    Parameters sheet(Sheet::Tabs);
    sheet.setActivePage(1);
    sheet.size.tolerance = 1000; // out of range, but never shown
    EXPECT_EQ(sheet.exec(), Dialog::OK);
    EXPECT_EQ(sheet.activePage(), 1);
    EXPECT_EQ(sheet.sort.entered, 1);
    EXPECT_EQ(sheet.window()->focusWidget(), sheet.sort.widget("BdCodeSort"));
}

TEST(Sheet, AWizardGivesTheKeyboardToTheNextPage) {
    Script script({"[1570] Next Cancel"});
    Parameters sheet(Sheet::Wizard);
    sheet.exec();
    EXPECT_EQ(sheet.window()->focusWidget(), sheet.sort.widget("BdCodeSort"));
}

TEST(Dialog, TheFirstControlGetsTheKeyboardBackFromADialogAboveIt) {
    Script script({"[162] 1001", "[245] Cancel", "[162] Cancel"});
    BoardDialog dialog;
    dialog.exec();
    EXPECT_EQ(dialog.window()->focusWidget(), dialog.widget(1011));
}

// A sheet stands above a dialog with a help button, and a box above the sheet.
TEST(Sheet, F1AsksForWhatTheUserHasInFrontOfHim) {
    struct Below : Dialog {
        Below() { buttons(ok(), help("CGenBoardDlg")); }
    } below;
    Parameters sheet(Sheet::Tabs);
    sheet.setActivePage(1);
    std::vector<QStringList> heard;
    setHelpKey([&](const QStringList& topics) { heard.push_back(topics); });
    const auto pressF1 = [] {
        QKeyEvent key(QEvent::KeyPress, Qt::Key_F1, Qt::NoModifier);
        QApplication::sendEvent(QApplication::activeModalWidget()->windowHandle(), &key);
    };
    const auto then = [](const std::function<void()>& work) { QTimer::singleShot(0, qApp, work); };
    then([&] {
        pressF1();
        then([&] {
            pressF1();
            then([&] {
                pressF1();
                QApplication::activeModalWidget()->close();
            });
            messageBox("?");
            sheet.close();
        });
        sheet.exec();
        below.close();
    });
    below.exec();
    const QStringList aroundSheet = {"CGenBoardDlg", "Below"},
                      inSheet = QStringList{"SortPage", "Parameters"} + aroundSheet;
    EXPECT_EQ(heard, (std::vector{aroundSheet, inSheet, inSheet}));
    setHelpKey([](const QStringList&) {});
}

TEST(Sheet, AWizardGoesFromPageToPage) {
    Script script({"[1570] BdLtol=500 Next", "[1570] BdLtol=50 Next Back Next BdCodeSort=#2 Finish"});
    Parameters sheet(Sheet::Wizard);
    EXPECT_EQ(sheet.exec(), Dialog::FINISH);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(sheet.size.tolerance, 50);
    EXPECT_EQ(sheet.sort.first, 1);

    Script enterKeys({"[1570] OK", "[763] OK"});
    EXPECT_EQ(sheet.exec(), Dialog::FINISH);
}

TEST(Dialog, AWindowThatStaysOpenIsWrittenToAndAnsweredAtAnyTime) {
    struct Messages : Dialog {
        Messages() : Dialog(239, "動態信息顯示") { row(edit(1171).lines(4).readOnly()); }
    } window;
    Script script({});
    EXPECT_FALSE(answerOpenWindow("[239] Close"));
    window.show();
    window.setText(1171, "間距 32");
    EXPECT_TRUE(window.isOpen());
    EXPECT_TRUE(answerOpenWindow("[239] Close"));
    EXPECT_FALSE(window.isOpen());
    EXPECT_EQ(window.text(1171), QStringLiteral("間距 32"));
}

struct Browser : Dialog {
    QStringList heard;

    Browser() : Dialog(129, "瀏覽") {
        auto* tree = new QTreeWidget;
        auto* doors = new QTreeWidgetItem(tree, {"門"});
        new QTreeWidgetItem(doors, {"鉸鏈"});
        new QTreeWidgetItem(tree, {"抽屜"});
        splitColumns(custom(1008, tree).onChange([this] { heard << text(1008); }),
                     report(1010, {{"名稱"}, {"規格"}})
                         .onHeaderClick([this](int column) { heard << QString("head %1").arg(column); })
                         .onMouse([this](Mouse, QPoint) {
                             heard << QString("row %1").arg(index(1010));
                             popupMenu({{1, "新增"}, {}, {2, "刪除", false}});
                         }));
        standAlone({600, 400});
    }
    void onClose() override { heard << "close"; }
};

TEST(Dialog, TreesHeadsAndTheBlankPartOfAListCanBeAnswered) {
    Script script({});
    Browser window;
    window.show();
    answerOpenWindow("[129] 1008:3 1008=鉸鏈 1008? 1010^規格 1010@@20,40 menu?");
    window.addRow(1010, QStringList{"圓榫", "8x30"});
    answerOpenWindow("[129] 1010@@20,10 1010@@20,40 Close");
    EXPECT_EQ(window.heard.join(','), "抽屜,鉸鏈,head 1,row -1,row 0,row -1,close");
    EXPECT_EQ(script.printed.join('\n'),
              "[瀏覽] 1008: 3 行\n  門\n>   鉸鏈\n  抽屜\n[瀏覽] menu: 新增 | (刪除)");
    EXPECT_EQ(script.failure, "");

    answerOpenWindow("[129] 1010:1/規格=8x40");
    EXPECT_THAT(script.failure.toStdString(), HasSubstr("不能修改"));
}

TEST(Dialog, AMinimisedWindowComesBackAsLargeAsItWas) {
    Browser window;
    window.maximise();
    window.show();
    window.minimise();
    EXPECT_TRUE(window.window()->isMinimized());
    window.show();
    EXPECT_EQ(window.window()->windowState() & ~Qt::WindowActive, Qt::WindowMaximized);
    window.window()->close();
    EXPECT_EQ(window.heard, QStringList{"close"});
    EXPECT_TRUE(window.window()->isVisible()) << "its class didn't agree";
}

TEST(Messages, SavingAddsTheExtensionAndAsksBeforeItReplacesAFile) {
    QTemporaryDir folder;
    const QString path = folder.filePath("cabinet");
    Script script({"[file] " + path, "[message?] yes", "[file] " + path, "[message] no", "[file] " + path,
                   "[message?] yes"});
    QString chosen = "old.dwg";
    EXPECT_TRUE(chooseFileToSave(chosen, "*.dwg", "dwg"));
    EXPECT_EQ(chosen, path + ".dwg");
    QFile(chosen).open(QIODevice::WriteOnly);
    QString again = "old.dwg";
    EXPECT_FALSE(chooseFileToSave(again, "*.dwg", "dwg"));
    EXPECT_EQ(again, "old.dwg");
    EXPECT_TRUE(chooseFileToSave(again, "*.dwg", "dwg"));
    EXPECT_EQ(script.failure.toStdString(), "");
    for (const auto& [typed, saved] : {std::pair("/櫃 2.5", "/櫃 2.5.dwg"),
                                       {"/k.v2", "/k.v2.dwg"},
                                       {"/k.dw", "/k.dw.dwg"},
                                       {"/k.DWG", "/k.DWG"},
                                       {"/k.txt", "/k.txt"}}) {
        const Script window({QString("[file] ") + typed});
        EXPECT_TRUE(chooseFileToSave(chosen, "圖形 (*.dxf *.dwg);;所有文件 (*)", "dwg"));
        EXPECT_EQ(chosen, saved);
    }
}

TEST(Messages, AFileIsReplacedOnlyAfterAQuestionWhateverItsCapitals) {
    const QTemporaryDir folder;
    QDir(folder.path()).mkdir("Wang");
    const QString present = folder.filePath("Wang/hall.dxf");
    QFile(present).open(QIODevice::WriteOnly);
    for (const auto& [typed, asks] : {std::pair("Wang/hall.dxf", true),
                                      {"Wang/Hall", true},
                                      {"Wang/HALL.DXF", true},
                                      {"wang/hall", true},
                                      {"Wang/hall2", false}}) {
        Script script({"[file] " + folder.filePath(typed), "[message?] no"});
        QString chosen;
        EXPECT_EQ(chooseFileToSave(chosen, "(*.dxf)", "dxf"), !asks) << typed;
        EXPECT_EQ(script.printed.join('\n').contains(present), asks) << typed;
    }
}

TEST(Messages, AFileIsReplacedAfterASingleYesAndNeverByEnterAlone) {
    const QTemporaryDir folder;
    QFile(folder.filePath("hall.dxf")).open(QIODevice::WriteOnly);
    ensureApplication();
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs); // this person only knows Qt's
    for (const auto& [typed, saysYes] : {std::pair("hall", false),
                                         {"hall", true},
                                         {"hall.dxf", false},
                                         {"hall.dxf", true},
                                         {"Hall.dxf", false},
                                         {"Hall.dxf", true}}) {
        int questions = 0;
        QTimer person;
        person.callOnTimeout([&, saysYes = saysYes] {
            QWidget* window = QApplication::activeModalWidget();
            const auto* question = qobject_cast<QMessageBox*>(window);
            const bool hasReturned = questions && !question; // so that another name can be typed
            questions += question != nullptr;
            if (question && saysYes) {
                for (QAbstractButton* button : question->buttons())
                    if (question->buttonRole(button) == QMessageBox::YesRole)
                        return button->click();
            }
            const Qt::Key key = hasReturned ? Qt::Key_Escape : Qt::Key_Return;
            if (window)
                QApplication::postEvent(window, new QKeyEvent(QEvent::KeyPress, key, Qt::NoModifier));
        });
        person.start(10);
        QString chosen = folder.filePath(typed);
        EXPECT_EQ(chooseFileToSave(chosen, "(*.dxf)", "dxf"), saysYes) << typed;
        EXPECT_EQ(questions, 1) << typed;
    }
}

TEST(Messages, AColourOfTheDrawingIsChosen) {
    Script script({"[ColourDialog] palette@0,0 OK", "[ColourDialog] ByLayer OK", "[ColourDialog] colour=0 OK",
                   "[ColourDialog] colour=7 OK"});
    int colour = 1;
    EXPECT_TRUE(acedSetColorDialog(colour, true));
    EXPECT_EQ(colour, 10);
    EXPECT_EQ(drawingColour(colour), 0xFF0000u);
    EXPECT_TRUE(acedSetColorDialog(colour, true));
    EXPECT_EQ(colour, 256);
    EXPECT_TRUE(acedSetColorDialog(colour, false)) << "by block isn't offered";
    EXPECT_EQ(colour, 7);
}

// A person at the keyboard.
TEST(Dialog, APastedTextStaysOneLine) {
    struct Pasting : Dialog {
        QString requirement;
        Pasting() : Dialog(9, "貼上") {
            row(edit(11, requirement), button(12, "貼", [] {
                    QApplication::clipboard()->setText("順紋\r\n對花\n"); // two cells of a spreadsheet
                    for (QWidget* widget : QApplication::allWidgets())
                        if (auto* line = qobject_cast<QLineEdit*>(widget))
                            line->paste();
                }));
            buttons(ok());
        }
    };
    Script script({"[9] 貼 OK"});
    Pasting dialog;
    dialog.exec();
    EXPECT_EQ(dialog.requirement.toStdString(), "順紋 對花");
}

TEST(Dialog, OnlyWhatIsTypedLosesWhatNobodySees) {
    struct Part : Dialog {
        QString code = "舊 ", floor = "一樓 ";
        Part() : Dialog(9, "零件") {
            row(edit(11, code), choice(12, floor, {"一樓 ", "二樓", "三樓 "}).editable());
            buttons(ok());
        }
    };
    const struct {
        const char *answer, *code, *floor;
    } cases[] = {{"", "舊 ", "一樓 "},
                 {"11=舊 12=\"二樓 \"", "舊", "二樓"},
                 {"11=\"K1 \" 12=\"三樓 \"", "K1", "三樓 "},
                 {"11=\"\u3000K\u200B1\u00A0\" 12=\"四樓\u2028\"", "K1", "四樓"},
                 {"11=\"K\uFFFD1\t2\x01\"", "K 1 2", "一樓 "}};
    for (const auto& [answer, code, floor] : cases) {
        Script script({QStringLiteral("[9] %1 OK").arg(answer)});
        Part part;
        part.exec();
        EXPECT_EQ(part.code.toStdString(), code) << answer;
        EXPECT_EQ(part.floor.toStdString(), floor) << answer;
    }
}

TEST(Dialog, WhatIsTypedIntoAChoiceStaysAsTyped) {
    struct Place : Dialog {
        QString floor;
        Place() : Dialog(388, "家具統計") { row(label("樓層:"), choice(1001, floor, {"12"}).editable()); }
    } dialog;
    QTimer::singleShot(0, [&] {
        dialog.setText(1001, {});
        QKeyEvent event(QEvent::KeyPress, Qt::Key_1, Qt::NoModifier, "1");
        QApplication::sendEvent(dialog.widget(1001), &event);
        dialog.onOk();
    });
    dialog.exec();
    EXPECT_EQ(dialog.floor, "1");
}

TEST(Dialog, WhoIsSentToAFieldReplacesANumberAndGoesOnWithAText) {
    QString expression = "L-";
    double width = 600;
    Dialog dialog(1, "尺寸");
    dialog.row(dialog.edit(1, expression), dialog.edit(2, width));
    dialog.show();
    for (const int field : {1, 2}) {
        dialog.focus(field);
        QKeyEvent event(QEvent::KeyPress, Qt::Key_8, Qt::NoModifier, "8");
        QApplication::sendEvent(dialog.widget(field), &event);
    }
    EXPECT_EQ(dialog.text(1) + ' ' + dialog.text(2), "L-8 8");
}

TEST(Dialog, WhatIsTypedAfterAWrongNumberReplacesIt) {
    double width = 600, height = 300;
    Dialog dialog(1, "尺寸");
    dialog.row(dialog.edit(1, width), dialog.choice(2, height, {"200", "300"}));
    dialog.show();
    for (const int field : {1, 2}) {
        dialog.setText(field, "3o0");
        Script script({});
        EXPECT_FALSE(dialog.updateData());
        QKeyEvent event(QEvent::KeyPress, Qt::Key_8, Qt::NoModifier, "8");
        QApplication::sendEvent(dialog.widget(field), &event);
        EXPECT_EQ(dialog.text(field), "8");
    }
}

TEST(Dialog, ADoubleClickSelectsAWholeNumber) {
    struct {
        const char* text;
        int place;
        const char* selected;
    } cases[] = {
        {"-1", 2, "-1"},          {"560.5", 1, "560.5"}, {"560.5", 5, "560.5"},   {"(W-18.5*T)/3", 4, "18.5"},
        {"(W-18.5*T)/3", 1, "W"}, {"2*-3", 3, "-3"},     {"100,-50,0", 6, "-50"}, {"門－５", 2, "－５"},
        {"LS-96b", 4, "96b"}};
    struct Sizes : Dialog {
        Sizes() : Dialog(1, "尺寸") { row(edit(1011)); }
    } dialog;
    dialog.show();
    auto* line = static_cast<QLineEdit*>(dialog.widget(1011));
    for (const auto& [text, place, selected] : cases) {
        line->setText(text);
        line->setCursorPosition(place);
        const QPointF at = line->inputMethodQuery(Qt::ImCursorRectangle).toRectF().center();
        const auto send = [&](QEvent::Type type, QPointF where, Qt::MouseButtons held) {
            QMouseEvent event(type, where, line->mapToGlobal(where), Qt::LeftButton, held, Qt::NoModifier);
            QApplication::sendEvent(line, &event);
        };
        send(QEvent::MouseButtonDblClick, at, Qt::LeftButton);
        send(QEvent::MouseMove, at + QPointF(-3, 1), Qt::LeftButton); // no hand is quite still
        send(QEvent::MouseButtonRelease, at, Qt::NoButton);
        EXPECT_EQ(line->selectedText(), selected) << text;
    }
}

TEST(Dialog, EnterConfirmsAndEscapeCancels) {
    struct {
        Qt::Key key;
        bool hasOk;
        int result;
    } cases[] = {{Qt::Key_Return, true, Dialog::OK},
                 {Qt::Key_Return, false, Dialog::OK},
                 {Qt::Key_Escape, true, Dialog::CANCEL}};
    for (const auto& pressed : cases) {
        struct Sizes : Dialog {
            double length = 600;
            int picked = 0;
            explicit Sizes(bool hasOk) : Dialog(244, "修改尺寸") {
                row(label("長(&L):"), edit(1011, length), button(1088, ">>", [this] { picked++; }));
                if (hasOk)
                    buttons(ok(), cancel());
            }
        } dialog(pressed.hasOk);
        QTimer::singleShot(0, [&] {
            dialog.setText(1011, "700");
            QKeyEvent event(QEvent::KeyPress, pressed.key, Qt::NoModifier);
            QApplication::sendEvent(dialog.widget(1011), &event);
        });
        EXPECT_EQ(dialog.exec(), pressed.result);
        EXPECT_EQ(dialog.length, pressed.result == Dialog::OK ? 700 : 600);
        EXPECT_EQ(dialog.picked, 0);
    }
}

// Scripts that were written before there was a question go on.
TEST(Dialog, WhatIsNotSavedIsDroppedOnlyAfterAQuestion) {
    struct Names : Dialog {
        bool unsaved = true;
        Names() : Dialog(622, "庫名") {
            buttons(button(1, "保存", [this] { unsaved = false; }), cancel());
        }
        bool hasUnsaved() const override { return unsaved; }
    };
    const struct {
        QStringList lines;
        int questions;
    } cases[] = {
        {{"[622] Cancel"}, 0},
        {{"[622] Cancel", "[message] yes"}, 1},
        {{"[622] Cancel", "[message] no", "[622] Close", "[message?] yes"}, 2},
        {{"[622] Cancel", "[message] no", "[622] 保存 Cancel"}, 1},
    };
    for (const auto& [lines, questions] : cases) {
        const Script script(lines);
        Names names;
        EXPECT_EQ(names.exec(), Dialog::CANCEL);
        EXPECT_EQ(script.failure, "");
        EXPECT_EQ(script.printed.size(), questions) << lines.join(' ').toStdString();
    }
}

TEST(Sheet, AsksBeforeItIsCancelledOnceSomethingWasEnteredOnAPage) {
    for (const auto& [steps, questions] :
         {std::pair{"Next Back", 0}, {"BdLtol=30", 1}, {"Next BdCodeSort=#2 Back", 1}}) {
        const Script script({QStringLiteral("[Parameters] %1 Cancel").arg(steps), "[message?] yes"});
        Parameters sheet(Sheet::Wizard);
        for (int time = 1; time <= 2; time++) // the second showing has nothing yet
            sheet.exec();
        EXPECT_EQ(script.printed.size(), questions) << steps;
    }
}

TEST(Dialog, TheWheelTurnsNoListThatIsClosed) {
    struct Door : Dialog {
        int style = 0;
        Door() : Dialog(1, "門") { row(choice(1054, style, QString("左開 右開 ").repeated(40).split(' '))); }
    } dialog;
    dialog.show();
    auto& list = static_cast<QComboBox&>(*dialog.widget(1054));
    const auto turnWheel = [](QWidget& over) {
        QWheelEvent event({5, 5}, over.mapToGlobal(QPointF(5, 5)), {}, {0, -120}, Qt::NoButton,
                          Qt::NoModifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&over, &event);
        return event.isAccepted();
    };
    list.setFocus();
    EXPECT_FALSE(turnWheel(list)) << "what stands around it may scroll";
    EXPECT_EQ(list.currentIndex(), 0);
    EXPECT_NE(list.focusPolicy(), Qt::WheelFocus) << "the next digit would choose in it";
    list.showPopup();
    turnWheel(*list.view()->viewport());
    EXPECT_GT(list.view()->verticalScrollBar()->value(), 0);
}

TEST(Dialog, AScrollBarMovesByLinesPagesAndItsThumb) {
    struct Wide : Dialog {
        int position = 0;
        std::vector<int> seen;
        Wide() : Dialog(384, "立面") {
            scrollBar(1000, position).onChange([this] { seen.push_back(position); });
            buttons(button(1088, "縮小", [this] { setScrollRange(1000, 0, 0, 0); }), ok());
        }
        void onInit() override { setScrollRange(1000, 500, 10, 50); }
    } dialog;
    Script script({"[384] 1000=page+ 1000=line- 1000=900 1000=page- 1000? 縮小 1000? 1000=line+"});
    dialog.exec();
    EXPECT_EQ(dialog.seen, (std::vector{50, 40, 500, 450}));
    EXPECT_EQ(dialog.position, 0);
    EXPECT_EQ(script.printed, QStringList({"[立面] 1000=450/500", "[立面] 1000=0/0"}));
    EXPECT_TRUE(script.failure.contains("現在不能用"));
}

TEST(Dialog, AChoiceOfNumbersTakesAnyNumberAndNothingElse) {
    struct Panel : Dialog {
        double height = 312.5;
        Panel() : Dialog(387, "面板") { row(label("高:"), choice(1009, height, {"200", "300"})); }
    } dialog;
    Script script({"[387] 1009? 1009=高 OK 1009=#1 OK", "[387] 1009? 1009=450.5 OK"});
    dialog.exec();
    dialog.exec();
    EXPECT_EQ(dialog.height, 450.5);
    ASSERT_EQ(script.printed.size(), 3);
    EXPECT_EQ(script.printed[0], "[面板] 1009=312.5");
    EXPECT_TRUE(script.printed[1].contains("請輸入一個數字"));
    EXPECT_EQ(script.printed[2], "[面板] 1009=200");
}

} // namespace
