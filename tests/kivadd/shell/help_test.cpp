/*
 * Checks how help finds a page and shows it. A topic is looked up in kivdat/HtmFile.dat, whose
 * lines pair it with a page in a book folder, and the tests read the outcome from the recorded
 * calls, the messages a Script has printed or the widgets of the help window. Further tests search
 * the pages, use the window beside waiting dialogs and a command line, and try the message windows
 * and the daily tips. Pages and table have to be written before help is opened.
 */
#include "kivadd/shell/help.h"
#include "kivadd/shell/help_search.h"
#include "kivadd/shell/message_windows.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include "platform/editor/commands.h"
#include "platform/editor/input.h"

#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTextBrowser>
#include <QWindow>

class Help : public InstallRoot {};

TEST_F(Help, OpensThePageOfATopic) {
    QDir(folder.path()).mkpath("kivdat/KivOnLine");
    write("kivdat/KivOnLine/board.htm", "");
    // Case and blanks around a topic don't matter. The first line for CBoardDlg names a page that
    // doesn't exist, so the second one is used. CLostDlg has a line but no page and COtherDlg has
    // no line, which gives two different messages.
    write("kivdat/HtmFile.dat", "CBoardDlg,wrong.htm,x\ncboarddlg , board.htm\nCLostDlg,lost.htm\n");
    const std::pair<const char*, const char*> cases[] = {
        {"CBoardDlg", ""}, {"CLostDlg", "找不到幫助文件KivOnLine.chm"}, {"COtherDlg", "找不到對應幫助頁面!"}};
    for (const auto& [topic, message] : cases) {
        Script script({});
        kiv_KivOnlineHelp(topic);
        EXPECT_EQ(script.printed.join('\n'), message) << topic;
    }
    // The topics after CBoardDlg opened nothing, so its page is still the last call.
    ASSERT_FALSE(recordedCalls().empty());
    EXPECT_TRUE(recordedCalls().back().endsWith("KivOnLine/board.htm"));
}

TEST_F(Help, OpensNothingThatCameWithADrawing) {
    for (const char* book : {"order/KivOnLine", "kivdat/KivOnLine"})
        QDir(folder.path()).mkpath(book);
    write("order/offer.desktop", "");
    write("order/KivOnLine/offer.desktop", "");
    AcDbDatabase::working().setFileName(path("order/order.dxf"));
    // The first name exists only in the book folder beside the drawing, the other two lead out of
    // a book folder to a file that does exist. None may be opened, so the message for a missing
    // page is expected.
    for (const QByteArray page : {"offer.desktop", "../offer.desktop", "..\\..\\order\\offer.desktop"}) {
        write("kivdat/HtmFile.dat", "CBoardDlg," + page);
        Script script({});
        kiv_KivOnlineHelp("CBoardDlg");
        EXPECT_EQ(script.printed, QStringList("找不到幫助文件KivOnLine.chm")) << page.data();
    }
    // The working drawing is shared, so its name is taken back before other tests use it.
    AcDbDatabase::working().setFileName({});
}

// A user's own pages come first, whatever else the program brings; so does his book.
TEST_F(Help, OfTheUserComesBeforeTheProgramsOwn) {
    for (const char* file : {"KivOnLine", "kivdat/KivOnLine", "kivdat/KivBook"})
        QDir(folder.path()).mkpath(file);
    // old.htm exists nowhere, so A falls through to its second line. b.htm is in both books, and
    // the one under kivdat wins.
    write("kivdat/HtmFile.dat", "A,old.htm\nA,a.htm\nB,b.htm\n");
    for (const char* page :
         {"KivOnLine/a.htm", "KivOnLine/b.htm", "KivOnLine/index.htm", "kivdat/KivOnLine/b.htm"})
        write(page, "<h1>x</h1>");
    // Gives the page opened last, relative to the installation. The canonical path is cut off
    // because the temporary folder may be reached through a link.
    const auto opened = [&](const std::function<void()>& open) {
        Script script({});
        open();
        EXPECT_EQ(script.printed, QStringList());
        return recordedCalls().back().remove("open " + QFileInfo(folder.path()).canonicalFilePath() + '/');
    };
    EXPECT_EQ(opened([] { kiv_KivOnlineHelp("A"); }), "KivOnLine/a.htm");
    EXPECT_EQ(opened([] { kiv_KivOnlineHelp("B"); }), "kivdat/KivOnLine/b.htm");
    // A book folder without an index page doesn't count, so the general book is opened until
    // KivBook gets its index.html.
    EXPECT_EQ(opened([] { kiv_ShowCHM("KivBook.chm"); }), "KivOnLine/index.htm");
    write("kivdat/KivBook/index.html", "");
    EXPECT_EQ(opened([] { kiv_ShowCHM("KivBook.chm"); }), "kivdat/KivBook/index.html");
}

// F1: the innermost thing that has a page, then the command, then the book.
TEST_F(Help, TellsOfWhatIsDone) {
    QDir(folder.path()).mkpath("KivOnLine");
    for (const char* page : {"index.htm", "sheet.htm", "tools.htm"})
        write(QString("KivOnLine/") + page, "<p>x</p>");
    write("kivdat/HtmFile.dat", "CLostDlg,lost.htm\nCSheet,sheet.htm\ntestwork,tools.htm#TestWork\n");
    // Topics run from the innermost outwards. CPage has no line and the page of CLostDlg is
    // missing, so CSheet answers. Where no topic has a page, the testwork line does, but just
    // inside withAnswers: the same CPage outside it ends at the index.
    const std::pair<QStringList, const char*> cases[] = {
        {{"CPage", "CLostDlg", "CSheet"}, "sheet.htm"}, {{"CPage"}, "tools.htm"}, {{}, "tools.htm"}};
    for (const auto& [topics, page] : cases) {
        withAnswers("", [&] { helpOnWhatIsDone(topics); });
        EXPECT_TRUE(recordedCalls().back().endsWith(page)) << topics.join(' ').toStdString();
    }
    helpOnWhatIsDone({"CPage"});
    EXPECT_TRUE(recordedCalls().back().endsWith("index.htm")) << "nothing runs";
}

// Knows the help window by the text browser in it. The result is null before help was opened, and
// callers use it unchecked.
static QWidget* helpWindow() {
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->findChild<QTextBrowser*>())
            return window;
    return nullptr;
}

// Looks up the parts of the help window when it is made, so help must be open by then. Its members
// refer to the live widgets, which is why they can be changed through a const binding; they must
// not be used once the window is gone.
struct Shown {
    QTextBrowser &list = *helpWindow()->findChild<QTextBrowser*>("list"),
                 &page = *helpWindow()->findChild<QTextBrowser*>("page");
    QLineEdit& wanted = *helpWindow()->findChild<QLineEdit*>();
};

TEST_F(Help, ListsThePagesThatHoldMostOfTheWords) {
    QDir(folder.path()).mkpath("KivOnLine");
    // The links of the index give the list its texts while nothing is looked for, and its first
    // link the page that is shown at the start.
    write("KivOnLine/index.htm", "<a href='a.htm'>1</a><a href='b.htm'>2</a><a href='c.htm'>3</a>");
    write("KivOnLine/a.htm", "<h1>頂板</h1><p>旁板 <b>BACK</b></p>");
    write("KivOnLine/b.htm", "<h1>旁板</h1><p>旁板, back</p>");
    write("KivOnLine/c.htm", "<h1>旁板</h1>");
    kiv_ShowCHM("KivBook.chm");
    const auto& [list, page, wanted] = Shown();
    EXPECT_EQ(page.toPlainText(), "頂板\n旁板 BACK") << "a book opens at its first page";
    // The wide blank parts words too. a.htm and b.htm hold both words and c.htm just one, so c.htm
    // is left out.
    wanted.setText("旁板　back");
    EXPECT_EQ(list.toPlainText(), "旁板\n頂板") << "the one with a word in its title first";
    // Typing doesn't turn the page: a.htm holds the words in two places, b.htm would have three.
    EXPECT_EQ(page.extraSelections().size(), 2);
    EXPECT_EQ(list.extraSelections().size(), 1) << "the page that is shown";
    wanted.setText("抽屜");
    EXPECT_EQ(list.toPlainText(), "沒有找到。");
    wanted.setText("頂板旁板");
    EXPECT_EQ(list.toPlainText(), "頂板") << "typed without blanks";
    // No page has the second word, so the best match is one word of two, which three pages reach.
    wanted.setText("旁板抽屜");
    EXPECT_EQ(list.toPlainText(), "旁板\n旁板\n頂板") << "no page has both";
    wanted.clear();
    // Sends the signal a click on the link would send. With the search cleared, the list is the
    // index again and marks the link of the page shown.
    list.anchorClicked(QUrl("help:/c.htm"));
    EXPECT_EQ(page.toPlainText(), "旁板");
    EXPECT_EQ(list.extraSelections().value(0).cursor.selectedText(), "3");
    EXPECT_EQ(list.toPlainText(), "123");
}

// A page says 擱板, a designer 層板.
TEST_F(Help, IsFoundHoweverItIsWritten) {
    const struct {
        const char *typed, *text, *lit; // none where it isn't found
    } cases[] = {{"複製櫃子", "復制柜子", "復制柜子"},
                 {"抽屜滑軌", "抽屜滑道、滑道", "抽屜滑道"},
                 {"門片", "門，門板", "門|門板"},
                 {"門", "門板", "門板"},
                 {"資料夾", "文件、文件夾", "文件夾"},
                 {"檔案", "文件、文件夾", "文件|文件"},
                 {"公尺 HIDEb", "HideBoard 2 米", "米|HideB"},
                 {"層板 (x)", "擱板 x", nullptr},
                 {"層板 (x)", "(X)擱板", "擱板|(X)"},
                 {"抽屜", "擱板", nullptr}};
    for (const auto& [typed, text, lit] : cases) {
        const HelpSearch search(typed);
        const int words = QString(typed).count(' ') + 1;
        // Each word found in plain text weighs 1, so a weight equal to the number of words means
        // that the whole query was found. For "層板 (x)" the text "擱板 x" yields one of two, as the
        // brackets count.
        EXPECT_EQ(search.weightIn(text) == words, lit != nullptr) << typed;
        QStringList found;
        // Places come word by word, not in the order of the text: 米 stands last in its text and
        // yet is listed before HideB.
        for (const auto [begin, end] : search.places(text))
            found << QString(text).mid(begin, end - begin);
        // A row without expected places may still have some, for a word that was found, so they
        // aren't compared.
        EXPECT_TRUE(!lit || found.join('|') == lit) << typed << ": " << found.join('|').toStdString();
    }
}

TEST_F(Help, PartsWhatIsTypedWithoutBlanks) {
    // What can't be parted into words becomes overlapping pairs: the four characters of 五金件庫 give
    // three. A single character or letter is dropped beside something longer, but kept where it is
    // all that was typed.
    const std::pair<const char*, const char*> cases[] = {{"刪除板子", "刪除 板子"},
                                                         {"報價單", "報價單"},
                                                         {"五金件庫", "五金 金件 件庫"},
                                                         {"左鉸鏈", "鉸鏈"},
                                                         {"門", "門"},
                                                         {"a 門 MakeCave孔", "makecave"},
                                                         {"", ""}};
    for (const auto& [typed, words] : cases)
        EXPECT_EQ(withBlanks(typed), words) << typed;
}

// By its name and by its text in the menu, also where the page says neither.
TEST_F(Help, IsFoundByTheCommandThatItIsAbout) {
    QDir(folder.path()).mkpath("KivOnLine");
    write("KivOnLine/index.htm", "<a href='a.htm'>1</a><a href='b.htm'>2</a>");
    write("KivOnLine/a.htm", "<h1>甲</h1><p>群組</p>");
    write("KivOnLine/b.htm", "<h1>乙</h1><p>x</p><p><a name='makegroup'></a>y</p>");
    // The table ties the command to an anchor in b.htm, and through it that page is found by words
    // it doesn't hold. a.htm has 群組 in its text, so it joins the result for that word, but after
    // the page of the command.
    write("kivdat/HtmFile.dat", "makegroup,b.htm#makegroup\n");
    kiv_ShowCHM("KivBook.chm");
    const auto& [list, page, wanted] = Shown();
    wanted.setText("MakeG");
    EXPECT_EQ(list.toPlainText(), "乙");
    wanted.setText("建立群組");
    EXPECT_EQ(list.toPlainText(), "乙");
    wanted.setText("群組");
    EXPECT_EQ(list.toPlainText(), "乙\n甲");
    // A link with an anchor marks the text at that anchor.
    list.anchorClicked(QUrl("help:/b.htm#makegroup"));
    EXPECT_EQ(page.extraSelections().value(0).cursor.selectedText(), "y");
}

// Stands for somebody at the keyboard as long as it lives. It leaves no input source behind rather
// than the earlier one, so two must not be nested. Tests declare it first, so that it outlives
// their windows.
struct Person : InputSource {
    Person() { setInputSource(this); }
    ~Person() override { setInputSource(nullptr); }
    bool isScript() const override { return false; }
};

// A dialog that waits blocks all windows but those that belong to it.
TEST_F(Help, CanBeReadWhileADialogWaits) {
    const Person person;
    QDir(folder.path()).mkpath("KivOnLine");
    write("KivOnLine/a.htm", "<h1>a</h1>");
    write("kivdat/HtmFile.dat", "A,a.htm");
    QDialog first, second;
    // Help is opened once, under the first dialog. It must then move over to the second, or that
    // one would block it.
    for (QDialog* dialog : {&first, &second}) { // the second opens while help is shown
        dialog->setModal(true);
        dialog->show();
        dialog->activateWindow();
        QApplication::processEvents();
        if (dialog == &first)
            kiv_KivOnlineHelp("A");
        EXPECT_TRUE(
            dialog->windowHandle()->isAncestorOf(helpWindow()->windowHandle(), QWindow::IncludeTransients));
    }
    // Whoever types on there means the dialog.
    QLineEdit line(&second);
    line.show();
    line.setFocus();
    QKeyEvent key(QEvent::KeyPress, Qt::Key_5, {}, "5");
    // The key goes to the page of the help window, yet the text has to arrive in the focused line
    // of the second dialog.
    QApplication::sendEvent(helpWindow()->findChild<QTextBrowser*>("page"), &key);
    EXPECT_EQ(line.text(), "5");
    helpWindow()->close();
}

// The command that waits may be about to erase something.
TEST_F(Help, TakesEnterOnlyWhereSomethingIsLookedFor) {
    const Person person;
    QDir(folder.path()).mkpath("KivOnLine");
    write("KivOnLine/index.htm", "<a href='a.htm'>1</a><a href='b.htm'>2</a>");
    write("KivOnLine/a.htm", "<h1>頂板</h1>");
    write("KivOnLine/b.htm", "<h1>旁板</h1>");
    QWidget program;
    QLineEdit command(&program);
    int answers = 0;
    QObject::connect(&command, &QLineEdit::returnPressed, [&] { ++answers; });
    program.show();
    program.activateWindow();
    command.setFocus();
    QApplication::processEvents();
    kiv_ShowCHM("KivBook.chm");
    const auto& [list, page, wanted] = Shown();
    // Sends the key straight to the widget, after giving it the focus as a user would.
    const auto press = [](QWidget& widget, Qt::Key key) {
        widget.setFocus();
        QKeyEvent event(QEvent::KeyPress, key, {}, "\r");
        QApplication::sendEvent(&widget, &event);
    };
    // Enter opens the best match. The later two queries have none, so the page stays, and not one
    // of the six presses may reach the command line behind.
    for (const char* typed : {"旁板", "抽屜", ""}) { // the last two find nothing
        wanted.setText(typed);
        press(wanted, Qt::Key_Return);
        press(wanted, Qt::Key_Enter);
        EXPECT_EQ(page.toPlainText(), "旁板") << typed;
    }
    EXPECT_EQ(answers, 0);
    // In the page there is nothing to look for, so here Enter does go on to the command.
    press(page, Qt::Key_Return);
    EXPECT_EQ(answers, 1);
    helpWindow()->close();
}

TEST_F(Help, MakesRoomForItsListOnlyWhereThereIsSome) {
    const Person person;
    QDir(folder.path()).mkpath("KivOnLine");
    write("KivOnLine/index.htm", "<a href='a.htm'>1</a>");
    write("KivOnLine/a.htm", "<h1>a</h1>");
    kiv_ShowCHM("KivBook.chm");
    QWidget& window = *helpWindow();
    QAction* shown = nullptr;
    // The switch for the list is taken to be the checkable action of the window. If there were
    // several, the last one would be used.
    for (QAction* action : window.findChildren<QAction*>())
        if (action->isCheckable())
            shown = action;
    shown->setChecked(false);
    const int width = window.width();
    window.showMaximized();
    const QSize screen = window.size();
    // A maximized window can't grow, so its size must stay. The room for the list is made up for
    // once the window is normal again, and given back exactly when the list is hidden.
    shown->setChecked(true);
    EXPECT_EQ(window.size(), screen);
    window.showNormal();
    // The change of state has to arrive before the width is read.
    QApplication::processEvents();
    EXPECT_GT(window.width(), width);
    shown->setChecked(false);
    EXPECT_EQ(window.width(), width);
    window.close();
}

// A dragged value would flood the output, so it isn't among the printed lines. The other two
// windows put their title in brackets before the text.
TEST_F(Help, AScriptPrintsTheMessageWindowsButNoDrag) {
    Script script({});
    showDraggedValue("12.5");
    kiv_MsgShowDlg_SetMsg("面積為2");
    kiv_CheckMsgDlg_SetTitle("檢查");
    kiv_CheckMsgDlg_AddMsg("側板沒有孔");
    EXPECT_EQ(script.printed, QStringList({"[動態信息顯示] 面積為2", "[檢查] 側板沒有孔"}));
}

// The first showing ends with the second tip, so the next one begins with the third and last.
TEST_F(Help, TipsGoOnWhereTheyStopped) {
    // The note, the blank line and the indented line don't count as tips of their own, which
    // leaves three. The first run goes from the first to the second; the second run starts at the
    // third, so its press runs past the end and gives the message.
    write("kivdat/KivTips.txt", "; a note\n一\n\n  more\n二\n三\n");
    const auto tipAfter = [&](const QString& presses) {
        Script script({"[1592] " + presses + " OK"});
        runCommand("TipofDay");
        return script.printed;
    };
    EXPECT_EQ(tipAfter("1002"), QStringList());
    EXPECT_EQ(tipAfter("1002"), QStringList("您已經閱讀完所有的提示信息!"));
}
