// What the user hears of files, at the window and in a script.

#include "platform/drawing/curve_entities.h"
#include "tests/platform/dialogs/script.h"
#include "tests/platform/editor/editor_test.h"

#include <QFileInfo>
#include <QTemporaryDir>

namespace {

// Somebody at the window, who types these lines.
struct Person : InputSource {
    explicit Person(const QStringList& lines) : lines(lines) { setInputSource(this); }
    ~Person() override { setInputSource(nullptr); }
    InputAnswer ask(const InputRequest&) override {
        // With no lines left the answer is empty, which cancels, so a command that asks more than
        // expected still ends. An empty line is a press of Enter.
        if (lines.isEmpty())
            return {};
        const QString line = lines.takeFirst();
        return {.kind = line.isEmpty() ? InputAnswer::Enter : InputAnswer::Text, .text = line};
    }
    void print(const QString&) override {}
    bool isScript() const override { return false; }

    QStringList lines;
};

struct SavingTest : EditorTest {
    QTemporaryDir folder;
};

TEST_F(SavingTest, APersonWritesAndInsertsABlockThroughFileWindows) {
    const QString kitchen = folder.filePath("kitchen");
    // The file is saved before the point is drawn and so holds nothing. This lets the counts below
    // tell an overwritten file from one left alone.
    ASSERT_EQ(run("SAVEAS\n" + kitchen + ".dxf\nPOINT\n1,1"), 0);
    // The file exists, so its window is followed by a question. After no, the file still has 0
    // entities and the drawing keeps its point. After yes, the file has 1 and the drawing 0,
    // because what is written as a block leaves the drawing.
    for (const auto& [answer, written] : {std::pair("no", 0u), {"yes", 1u}}) {
        const Person person({"", "0,0", "all", ""});
        const Script windows({"[file] " + kitchen, QString("[message] ") + answer});
        runCommand("WBLOCK");
        EXPECT_EQ(AcDbDatabase::read(kitchen + ".dxf")->entities().size(), written);
        EXPECT_EQ(drawing().entities().size(), 1 - written);
    }
    // The cancelled window ends the first INSERT before it asks anything, so all four lines are
    // left for the second.
    const Person person({"5,5", "", "", ""});
    const Script windows({"[file] cancel", "[file] " + kitchen + ".dxf"});
    runCommand("INSERT");
    EXPECT_TRUE(drawing().entities().empty());
    runCommand("INSERT");
    EXPECT_TRUE(AcDbObjectPointer<AcDbBlockReference>(drawing().lastEntity()));
}

TEST_F(SavingTest, APersonGetsADxfFileOrABoxThatSaysWhyNot) {
    const Person person({});
    // The .2 at the end of the first name isn't an extension, so .dxf has to be added behind it.
    // The folder none doesn't exist, which makes the second window's file fail.
    Script windows({"[file] " + folder.filePath("櫃 1.5 v1.2"), "[file] " + folder.filePath("none/cabinet")});
    QString shown;
    // The new name has to be set by the time the change is announced, or a title drawn from it
    // would show the old one. The handler refers to a local variable and is taken off again right
    // after the command.
    drawing().onChanged = [&](const AcDbObjectIdArray&) { shown = drawing().fileName(); };
    runCommand("SAVE");
    drawing().onChanged = {};
    EXPECT_EQ(shown, folder.filePath("櫃 1.5 v1.2.dxf"));
    EXPECT_TRUE(openDrawing(folder.filePath("櫃 1.5 v1.2.dwg"))) << "as a stored name may call it";
    runCommand("SAVEAS");
    EXPECT_TRUE(windows.printed.join(' ').contains("無法保存"));
}

TEST_F(SavingTest, AScriptGoesOnAfterAFailedFileAndEndsWithOne) {
    // The status 1 remembers the failure, while the circle shows that the lines after it were
    // still carried out. WBLOCK needs something to write, hence its point.
    for (const QString failing : {"SAVEAS\n%1", "OPEN\n%1", "POINT\n0,0\nWBLOCK\n%1\n<enter>\n0,0\nall"}) {
        EXPECT_EQ(run(failing.arg(folder.filePath("none/a.dxf")) + "\nCIRCLE\n0,0\n5"), 1);
        EXPECT_TRUE(AcDbObjectPointer<AcDbCircle>(drawing().lastEntity()));
    }
}

TEST_F(SavingTest, WhatCannotBeShownOrMovedIsSaidOnce) {
    QFile file(folder.filePath("room.dxf"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // The drawing itself has six entities. Two MTEXT, the BODY and the HATCH inside the block wall
    // make the four that can't be shown, each kind named once. The solid comes without its data
    // and is counted apart, as is the external reference.
    file.write("0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n2\nwall\n0\nHATCH\n0\nENDBLK\n"
               "0\nBLOCK\n2\nhouse\n70\n4\n1\n../house.dwg\n0\nENDBLK\n0\nENDSEC\n"
               "0\nSECTION\n2\nENTITIES\n0\nMTEXT\n0\nMTEXT\n0\nINSERT\n2\nwall\n"
               "0\nBODY\n100\nAcDbModelerGeometry\n1\nacis\n0\n3DSOLID\n100\nAcDbModelerGeometry\n70\n1\n"
               "0\nINSERT\n2\nhouse\n0\nENDSEC\n0\nEOF\n");
    file.close();
    ASSERT_EQ(run("OPEN\n" + file.fileName() + "\nCOPY\nall\n0,0\n5,5"), 0);
    EXPECT_EQ(printed.count("4 個物體不能顯示 (MTEXT, BODY, HATCH)"), 1) << printed.toStdString();
    EXPECT_EQ(printed.count("1 個實體不能顯示 (3DSOLID),保存時會丟失其內容"), 1);
    EXPECT_EQ(printed.count("1 個外部參照不能顯示 (../house.dwg)"), 1);
    EXPECT_EQ(printed.count("4 個物體不能這樣變換"), 1);
    // Four of the six can't be moved, so COPY adds two.
    EXPECT_EQ(drawing().entities().size(), 8u);
    // The asterisk inserts the single entities instead of a block, so each has to be moved, and
    // the same number is left out.
    ASSERT_EQ(run("INSERT\n*" + file.fileName() + "\n5,5\n1\n0"), 0);
    EXPECT_EQ(printed.count("4 個物體不能這樣變換,沒有插入"), 1) << printed.toStdString();
}

} // namespace
