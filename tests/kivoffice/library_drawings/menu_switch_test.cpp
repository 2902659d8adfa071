/*
 * Plays a window's menu bar to see that the command ToAcad hides the module menus and kiv shows
 * them again.
 */
#include "tests/support/test_root.h"

namespace {

struct MenuBar : InputSource {
    MenuBar() { setInputSource(this); }
    // Keeps the host from calling a bar that is gone.
    ~MenuBar() override { setInputSource(nullptr); }
    void showModuleMenus(bool shown) override { hasModuleMenus = shown; }

    bool hasModuleMenus = true;
};

using MenuSwitch = Installed;

TEST_F(MenuSwitch, TheModulesMenusGoAndComeBackAlsoInAnotherDrawing) {
    run("NEW");
    MenuBar bar;
    EXPECT_TRUE(runCommand("ToAcad"));
    EXPECT_FALSE(bar.hasModuleMenus);
    EXPECT_TRUE(runCommand("kiv"));
    EXPECT_TRUE(bar.hasModuleMenus);
}

} // namespace
