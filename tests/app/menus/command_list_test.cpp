#include "app/menus.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <QMenuBar>
#include <QRegularExpression>

namespace {

using CommandList = Installed;

// "柜體(&C)" and "復原\tU" as they are read.
QString plainText(const QString& text) {
    static const QRegularExpression accessKey("\\(&.\\)");
    return text.section('\t', 0, 0).remove(accessKey);
}

QString linesOf(const QMenu& menu, const QString& heading, const QMap<QAction*, QString>& commands) {
    QString entries, submenus;
    for (QAction* entry : menu.actions()) {
        if (entry->menu())
            submenus += linesOf(*entry->menu(), heading + '#', commands);
        else if (commands.contains(entry))
            entries += "| " + plainText(entry->text()) + " | `" + commands[entry] + "` |\n";
    }
    if (!entries.isEmpty())
        entries.prepend("\n| menu | command |\n|---|---|\n");
    return '\n' + heading + ' ' + plainText(menu.title()) + '\n' + entries + submenus;
}

// Of two commands with one name only the first would run.
TEST_F(CommandList, NamesEachOnce) {
    static QStringList twice;
    twice.clear();
    const auto former = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) {
        if (text.startsWith("There is already a command"))
            twice << text;
    });
    restart();
    qInstallMessageHandler(former);
    EXPECT_EQ(twice, QStringList());
}

// docs/commands.md is what the menus say. KIV_ACCEPT=1 writes it anew.
TEST_F(CommandList, IsThatOfTheMenus) {
    QMenuBar bar;
    QMap<QString, QAction*> entries = makeMenus(bar, [](const QString&) {});
    QMap<QAction*, QString> commands;
    QMap<QString, QString> texts; // also of those in no menu
    for (const Command& command : registeredCommands())
        texts[command.name] = command.menu.text;
    QStringList typed;
    for (const QString& name : commandNames()) {
        if (QAction* entry = entries.value(name.toLower()))
            commands[entry] = name;
        else
            typed << '`' + name + "` " + texts.value(name);
    }
    QString page = "# All commands\n\nIn the order of the menus. Each can also be typed.\n";
    for (QAction* menu : bar.actions())
        page += linesOf(*menu->menu(), "##", commands);
    page += "\n## In no menu\n\n" + typed.join(", ").replace(" ,", ",").trimmed() + "\n";

    QFile file(dataFolder() + "/../docs/commands.md");
    if (qEnvironmentVariableIsSet("KIV_ACCEPT")) {
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(page.toUtf8());
    } else {
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        EXPECT_TRUE(QString::fromUtf8(file.readAll()) == page)
            << "docs/commands.md is out of date: KIV_ACCEPT=1 ./check -R test_app_menus";
    }
}

} // namespace
