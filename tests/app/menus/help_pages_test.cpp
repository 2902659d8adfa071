#include "app/menus.h"
#include "platform/editor/commands.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <QApplication>
#include <QDirIterator>
#include <QImage>
#include <QLineEdit>
#include <QMenuBar>
#include <QRegularExpression>
#include <QTextBrowser>

namespace {

const QDir& pageFolder() {
    static const QDir folder(dataFolder() + "/KivOnLine");
    return folder;
}

QString textOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QString textOfPage(const QString& page) { return textOf(pageFolder().filePath(page)); }

QStringList allOf(const QString& pattern, const QString& text) {
    QStringList found;
    for (auto each = QRegularExpression(pattern).globalMatch(text); each.hasNext();)
        found << each.next().captured(1);
    return found;
}

QStringList filesEndingIn(const QString& ending) {
    QStringList found;
    for (QDirIterator all(pageFolder().path(), {'*' + ending}, QDir::Files, QDirIterator::Subdirectories);
         all.hasNext();)
        found << pageFolder().relativeFilePath(all.next());
    return found;
}

// What a page names in "href" or "src", as a path from the folder, with the place on the page.
QStringList named(const QString& page, const QString& attribute) {
    QStringList found;
    for (const QString& target : allOf(attribute + "=\"([^\"]+)", textOfPage(page)))
        found << (target.startsWith('#') ? page + target
                                         : QDir::cleanPath(QFileInfo(page).path() + '/' + target));
    return found;
}

bool isThere(const QString& target) {
    const QString page = target.section('#', 0, 0), place = target.section('#', 1);
    return pageFolder().exists(page) &&
           (place.isEmpty() || textOfPage(page).contains("<a name=\"" + place + "\">"));
}

QMap<QString, QString> pagesOfTopics() {
    QMap<QString, QString> found;
    for (const QString& line : textOf(dataFolder() + "/HtmFile.dat").split('\n', Qt::SkipEmptyParts))
        found[line.section(',', 0, 0).trimmed()] = line.section(',', 1).trimmed().replace('\\', '/');
    return found;
}

TEST(HelpPages, ThereIsOneForEveryTopic) {
    const QMap<QString, QString> pages = pagesOfTopics();
    for (const auto& [topic, page] : pages.asKeyValueRange())
        EXPECT_TRUE(isThere(page)) << topic.toStdString() << " has no page";

    // The topics that the dialogs name
    for (QDirIterator sources(dataFolder() + "/..", {"*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
         sources.hasNext();) {
        const QString source = sources.next();
        if (!source.contains("/../tests/")) {
            for (const QString& topic : allOf("[hH]elp\\((?:\\*this, )?\"(\\w+)\"", textOf(source)))
                EXPECT_TRUE(pages.contains(topic)) << topic.toStdString() << " is missing in HtmFile.dat";
        }
    }
}

TEST(HelpPages, LeadToEachOther) {
    QStringList pictures, listed = named("index.htm", "href") + QStringList("index.htm");
    for (const QString& page : filesEndingIn(".htm*")) {
        EXPECT_EQ(listed.count(page), 1) << page.toStdString() << " doesn't stand in index.htm once";
        for (const QString& file : named(page, "href") + named(page, "src"))
            EXPECT_TRUE(isThere(file)) << page.toStdString() << " names " << file.toStdString();
        pictures += named(page, "src");
        EXPECT_TRUE(page == "index.htm" || textOfPage(page).startsWith("<h1>")) << page.toStdString();
    }
    for (const QString& picture : filesEndingIn(".png")) {
        EXPECT_TRUE(pictures.contains(picture)) << picture.toStdString() << " is shown nowhere";
        EXPECT_LE(QImage(pageFolder().filePath(picture)).width(), 380)
            << picture.toStdString() << " is too wide";
    }
}

void addPaths(const QString& before, const QList<QAction*>& entries, QStringList& paths) {
    static const QRegularExpression decoration("\\(&.\\)|…$");
    for (QAction* entry : entries) {
        const QString path = before + entry->text().section('\t', 0, 0).remove(decoration);
        paths << path;
        if (entry->menu())
            addPaths(path + " › ", entry->menu()->actions(), paths);
    }
}

using HelpPagesAndMenus = Installed;

TEST_F(HelpPagesAndMenus, NameTheSame) {
    QMenuBar bar;
    makeMenus(bar, [](const QString&) {});
    QStringList paths, commands = commandNames();
    addPaths({}, bar.actions(), paths);
    for (const QString& page : filesEndingIn(".htm*")) {
        const QString text = textOfPage(page);
        for (const QString& path : allOf("<i>(.*?)</i>", text))
            EXPECT_TRUE(paths.contains(path)) << page.toStdString() << ": no menu " << path.toStdString();
        for (const QString& command : allOf("<code>(.*?)</code>", text))
            EXPECT_TRUE(commands.contains(command, Qt::CaseInsensitive))
                << page.toStdString() << ": no command " << command.toStdString();
    }
}

TEST_F(HelpPagesAndMenus, ExplainEveryCommand) {
    QMenuBar bar;
    const QMap<QString, QAction*> entries = makeMenus(bar, [](const QString&) {});
    const QStringList topics = pagesOfTopics().keys();
    for (const QString& command : entries.keys())
        EXPECT_TRUE(topics.contains(command, Qt::CaseInsensitive))
            << "no line of data/HtmFile.dat leads to the help on " << command.toStdString();

    // The page of those without a dialog calls each what its menu does.
    static const QRegularExpression row("<a name=\"(\\w+)\"></a>([^<]+)<br>");
    for (auto each = row.globalMatch(textOfPage("Tools.htm")); each.hasNext();) {
        const QRegularExpressionMatch found = each.next();
        const QAction* entry = entries.value(found.captured(1).toLower());
        ASSERT_TRUE(entry) << found.captured(1).toStdString();
        EXPECT_EQ(entry->text().section('\t', 0, 0).remove("…"), found.captured(2));
    }
}

// As somebody in Taiwan types it; the pages use the words of the screen.
TEST_F(HelpPagesAndMenus, AreFoundByTheUsersWords) {
    runCommand("KivBook");
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto help = std::ranges::find_if(
        windows, [](const QWidget* window) { return window->findChild<QTextBrowser*>("list"); });
    ASSERT_NE(help, windows.end());
    const std::pair<const char*, const char*> cases[] = {
        {"櫃子", "排柜子"},     {"複製", "修改板件"},        {"標準", "工藝流程表的工序"},
        {"滑鼠", "看圖與點板"}, {"檔案", "零件明細表"},      {"存檔", "零件明細表"},
        {"滑軌", "抽屜"},       {"側板 底板", "頂板與底板"}, {"層板", "橫擱板"},
        {"塑合板", "原材料庫"}, {"leftright", "左右旁板"},   {"hideboard", "工具"},
        {"鏡射", "工具"}};
    for (const auto& [typed, title] : cases) {
        (*help)->findChild<QLineEdit*>()->setText(typed);
        const QString found = (*help)->findChild<QTextBrowser*>("list")->toPlainText();
        EXPECT_TRUE(found.split('\n').contains(title)) << typed << " finds " << found.toStdString();
    }
}

} // namespace
