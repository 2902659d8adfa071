#include "platform/editor/commands.h"
#include "tests/support/test_root.h"

using Menus = Installed;

// A section that no module names, or a slip of the pen, would leave a command out without a word.
TEST_F(Menus, EveryCommandWithASectionStandsInOneMenu) {
    QStringList sections;
    for (const Menu& menu : registeredMenus())
        sections += menu.sections;
    ASSERT_FALSE(sections.isEmpty());
    for (const Command& command : registeredCommands())
        EXPECT_EQ(sections.count(command.menu.section), !command.menu.section.isEmpty())
            << command.name.toStdString();
}

TEST_F(Menus, ModulesShareAMenuInTheOrderOfTheLastAndLispFunctionsStandInIt) {
    const std::vector<Menu> menus = registeredMenus();
    const auto cabinets = std::ranges::find(menus, QString("柜體(&C)"), &Menu::title);
    ASSERT_NE(cabinets, menus.end());
    EXPECT_GT(cabinets->sections.indexOf("參數化單元"), cabinets->sections.indexOf("背板"));
    EXPECT_EQ(std::ranges::count(registeredCommands(), QString("ImportFromZel"), &Command::name), 1);
}
