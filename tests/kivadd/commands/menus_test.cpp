#include "platform/editor/commands.h"
#include "tests/support/test_root.h"

using Menus = Installed;

// A section that no module names, or a slip of the pen, would leave a command out without a word.
TEST_F(Menus, EveryCommandWithAMenuTextStandsInOneMenu) {
    QStringList sections;
    for (const Menu& menu : registeredMenus())
        sections += menu.sections;
    ASSERT_FALSE(sections.isEmpty());
    for (const Command& command : registeredCommands())
        EXPECT_EQ(sections.count(command.menu.section), !command.menu.text.isEmpty())
            << command.name.toStdString();
}
