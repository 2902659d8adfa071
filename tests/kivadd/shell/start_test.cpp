/*
 * Starts the program's entry point and runs a menu command in an installation folder, then checks
 * what the user is told and which menu changes are requested. A Listener is the input source for
 * as long as it lives and gathers both, so it has to exist before the start or command it should
 * hear.
 */
#include "tests/kivadd/shell/install_root.h"

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"

// Hears what the program says and does to its menus.
struct Listener : InputSource {
    Listener() { setInputSource(this); }
    ~Listener() override { setInputSource(nullptr); }

    InputAnswer ask(const InputRequest&) override { return {}; }
    void print(const QString& text) override { said << text; }
    void changeMenu(const QString& request) override { menus << request; }
    bool isScript() const override { return true; }

    QStringList said, menus;
};

class Start : public InstallRoot {
protected:
    QStringList restart() const {
        // The unloading comes before the listener, so the returned lines are those of the start
        // alone.
        acrxEntryPoint(AcRx::kUnloadAppMsg, 0);
        Listener listener;
        acrxEntryPoint(AcRx::kInitAppMsg, 0);
        return listener.said;
    }
};

TEST_F(Start, LoadsTheInstalledModulesAndNoneThatADrawingBrings) {
    // If the list beside the drawing were followed, the first restart would report stranger.arx as
    // the second does missing.arx.
    QDir(folder.path()).mkpath("received");
    write("received/UserArx.dat", "stranger.arx\n");
    AcDbDatabase drawing;
    ASSERT_TRUE(drawing.save(path("received/desk.dxf")));
    AcDbDatabase::replaceWorking(AcDbDatabase::read(path("received/desk.dxf")));
    EXPECT_EQ(restart(), QStringList());
    write("kivdat/UserArx.dat", "missing.arx\n");
    EXPECT_EQ(restart(), QStringList("找不到模塊「missing.arx」。"));
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
}

TEST_F(Start, GreysTheMenuEntriesThatTheFileNames) {
    write("kivdat/menuid.txt", " 25 \n\n\t\n31");
    Listener listener;
    runCommand("MenuCtrl");
    EXPECT_EQ(listener.menus, QStringList({"GRoom.25=~", "GRoom.31=~"}));
}
