// Drawings of parts that another program has saved in between.

#include "kivedit/carcass/doors/frame_door.h"
#include "platform/host/host.h"
#include "tests/kivedit/carcass/doors/doorway.h"

namespace {

// Saves the drawing of Doorway as DXF, changes its groups as another program might, and opens the
// result. A group is two lines of the file, a code and its value, and each test hands in a
// function that alters the list of these pairs.
class OtherPrograms : public Doorway {
protected:
    using Groups = std::vector<std::pair<int, QByteArray>>; // of the file: a code and its value

    // Saves the drawing, lets the program write the file anew, and opens it; gives what is printed.
    QString openWhatWasWrittenBy(const std::function<void(Groups&)>& program) const {
        run("SAVEAS\n" + path("cabinet.dxf"));
        const QList<QByteArray> lines = read("cabinet.dxf").split('\n');
        Groups groups;
        // A last piece without a partner, such as the empty one behind a closing line break, is
        // left out by i + 1 < lines.size().
        for (qsizetype i = 2; i + 1 < lines.size(); i += 2) // no program keeps the comment at the top
            groups.emplace_back(lines[i].toInt(), lines[i + 1]);
        program(groups);
        QByteArray written;
        for (const auto& [code, value] : groups)
            written += QByteArray::number(code) + '\n' + value + '\n';
        write("cabinet.dxf", written);
        return run("OPEN\n" + path("cabinet.dxf"));
    }

    // Members of groups, and groups in their dictionary, have no order for others.
    static void turnListsRound(Groups& groups) {
        // 340 refers to a member of a group; an entry of a dictionary is a pair, its name under 3
        // and its handle under 350.
        const auto isListed = [](const auto& group) {
            return group.first == 340 || group.first == 3 || group.first == 350;
        };
        // Each pass takes the next unbroken run of these codes, from first up to last, and goes on
        // behind it. When no run is left, both are the end and the loop stops.
        for (auto first = groups.begin(), last = first; first != groups.end(); first = last) {
            first = std::find_if(last, groups.end(), isListed);
            last = std::find_if_not(first, groups.end(), isListed);
            std::reverse(first, last);
            // Reversing a dictionary also turns each pair: 3 A, 350 1, 3 B, 350 2 becomes 350 2, 3
            // B, 350 1, 3 A. Swapping by twos gives 3 B, 350 2, 3 A, 350 1, so each name keeps its
            // handle. A run of 340 has no pairs and fails the condition at once.
            for (auto name = first; name != last && name->first == 350; name += 2)
                std::swap(name[0], name[1]);
        }
    }
};

TEST_F(OtherPrograms, ThatTurnGroupsRoundLeaveUnitsWhole) {
    const AcDbObjectIdArray door = hinged("左掩=0 右掩=0 上掩=0 下掩=0 門樣式=玻璃框架門 1036\n"
                                          "[1564] 1020\n[487] 1118=2 OK\n[1564] OK\n[138]");
    const AcDbObjectIdArray drawer = added("drawer\n" + pickOpening() + "[生成抽屜] OK");
    const AcDbObjectId flap = addBoard({1000, 0, 0}, kX * 400, kZ * 300);
    run("MakeRandom_Unit\n" + pick(flap) + "S\n0,0\n0,1");
    // door[5] and drawer[1] are picked below, so a unit with too few parts has to end the test
    // here.
    ASSERT_TRUE(door.size() > 5 && drawer.size() > 5);
    added("HingeFix\n" + pick(door[1]) + pick(left) + "<enter>\n<enter>\n<enter>");
    groupAll();
    const std::vector<std::string> whenShut = boxes(drawing().entities());
    // The picks and the handle are taken as text before OPEN replaces the drawing; the door is
    // later looked up by this handle and not by its old id.
    const QString frame = pick(door[1]), pane = pick(door[5]), front = pick(drawer[1]), board = pick(flap);
    const QString key = door[0].handle();
    const QString findings = run("CheckFix\nall");

    openWhatWasWrittenBy(turnListsRound);
    EXPECT_EQ(boxes(drawing().entities()), whenShut);
    EXPECT_EQ(run("CheckFix\nall"), findings) << "in the same order, too";
    for (const QString& opening :
         {"openBd\n" + pane + "60\n<esc>", "OpenDrawer\n" + front + "0,-100\n<enter>",
          "OpenDrawer\n" + board + "0,100\n<enter>"}) {
        run(opening);
        // Proves that something moved; otherwise the comparison after closing would pass without
        // testing anything.
        EXPECT_NE(boxes(drawing().entities()), whenShut) << opening.toStdString();
        run("ResotreAll\ncloseBd\n" + frame + "<esc>");
        EXPECT_EQ(boxes(drawing().entities()), whenShut) << opening.toStdString();
    }
    withAnswers("", [&] {
        FrameDoor unit;
        // The door is found through a group of its first part and built anew from what it reads
        // there. Equal boxes show that no part took the role of another when the order was turned.
        ASSERT_TRUE(unit.FromObjectId(drawing().groupsOf(drawing().objectByHandle(key)).front()));
        EXPECT_TRUE(unit.Rebuild());
    });
    EXPECT_EQ(boxes(drawing().entities()), whenShut);
}

TEST_F(OtherPrograms, ThatDropPartsOrTheirDataAreNotMetInSilence) {
    const auto keepNoData = [](Groups& groups) {
        // DXF keeps extended data, and with it the data of the parts, under codes from 1000 up.
        std::erase_if(groups, [](const auto& group) { return group.first >= 1000; });
    };
    const auto addChairs = [] { // of the library; one is deleted again
        for (int i = 0; i < 3; ++i)
            ZQ_setNormalData(
                drawing().append(std::make_unique<AcDbBlockReference>(drawing().addBlock("chair"))), {});
        drawing().erase(drawing().lastEntity());
    };
    addChairs();
    // Even a program that changes no group makes the file count as changed elsewhere, but no part
    // is reported as lost.
    EXPECT_THAT(openWhatWasWrittenBy([](Groups&) {}).toStdString(),
                AllOf(HasSubstr("保存後在別處被修改過"), Not(HasSubstr("零件"))));
    // The four parts come from the doorway; the two pieces of furniture are the chairs left of
    // three.
    EXPECT_THAT(openWhatWasWrittenBy(keepNoData).toStdString(),
                AllOf(HasSubstr("保存後在別處被修改過"), HasSubstr("有 4 個零件在別的程序中失去了數據"),
                      HasSubstr("有 2 件圖庫家具在別的程序中失去了數據")));
    // The helper saves the drawing first, and by now its parts have no data, so there is no
    // further loss to tell.
    EXPECT_THAT(openWhatWasWrittenBy(keepNoData).toStdString(), Not(HasSubstr("零件")));

    addChairs();
    const auto asOfEarlierRelease = [&](Groups& groups) { // which counted no furniture
        // A header variable is two groups, its name under code 9 and then its value, and both have
        // to go. A failing ASSERT_NE leaves only this lambda, not the test.
        const auto count = std::ranges::find(groups, std::pair(9, QByteArray("$USERR2")));
        ASSERT_NE(count, groups.end());
        groups.erase(count, count + 2);
        keepNoData(groups);
    };
    EXPECT_THAT(openWhatWasWrittenBy(asOfEarlierRelease).toStdString(), Not(HasSubstr("零件")));
}

TEST_F(OtherPrograms, PartsThatCannotBeReadAreCounted) {
    const AcDbObjectIdArray door = hinged("門樣式=方板");
    const AcDbObjectIdArray hinges =
        added("HingeFix\n" + pick(door[0]) + pick(left) + "<enter>\n<enter>\n<enter>");
    ASSERT_FALSE(hinges.empty());
    for (AcDbObjectId part : {upper, left, hinges[0]}) {
        const AcDbObjectPointer<AcDbEntity> entity(part, AcDb::kForWrite);
        ResbufList list = entity->xData("KIV_FURPART");
        // Eight items are too few to read the part from, yet the entity still carries KIV_FURPART
        // data and so counts as a part.
        list.erase(list.begin() + 8, list.end());
        entity->setXData(list);
    }
    run("SAVEAS\n" + path("cabinet.dxf"));
    // Two boards and one hinge were cut. The same count must be told when the file is opened, when
    // it is inserted into a new drawing, and when DetailTable reads it as a further file.
    const std::string finding = "有 3 個零件無法讀取";
    EXPECT_THAT(run("OPEN\n" + path("cabinet.dxf")).toStdString(), HasSubstr(finding));
    EXPECT_THAT(run("NEW\nINSERT\n" + path("cabinet.dxf") + "\n0,0\n1\n1\n0").toStdString(),
                HasSubstr(finding));
    EXPECT_THAT(run("DetailTable\n[明細表生成] 統計其它圖形文件中的家具零件=on 選擇文件\n[file] " +
                    path("cabinet.dxf") + "\n[套數] OK\n[明細表生成] OK")
                    .toStdString(),
                HasSubstr(finding));
}

TEST_F(OtherPrograms, APartThatCannotBeReadStopsNoCommandAndKeepsItsData) {
    const AcDbObjectIdArray door = hinged("門樣式=方板");
    hinged("門樣式=玻璃框架門 1036\n[1564] OK\n[138]");
    added("drawer\n" + pickOpening() + "[生成抽屜] OK");
    added("HingeFix\n" + pick(door[0]) + pick(left) + "<enter>\n<enter>\n<enter>\nHandleFix\n" +
          pick(door[0]) + "<enter>\n<enter>\n<enter>\nBiasDowelFix\n" + pick(lower) + pick(left) +
          "<enter>\n<enter>\n[偏心連接件 + 圓榫 定位] OK");
    const auto cutShort = [](ResbufList& list) { // behind its class and, of a fitting, its boards
        // At most 14 items stay, and a shorter list loses its last one: 20 become 14, and 12
        // become 11. So each list is really cut.
        list.erase(list.begin() + std::min<size_t>(14, list.size() - 1), list.end());
    };
    const auto makeStrange = [](ResbufList& list) { list[4] = {XCode::Text, "OF_A_LATER_RELEASE"}; };
    const AcDbObjectIdArray parts = drawing().entitiesWithXData("KIV_FURPART");
    ASSERT_EQ(parts.size(), 25u);
    for (AcDbObjectId part : parts) {
        const auto list = [&] { return AcDbObjectPointer<AcDbEntity>(part)->xData("KIV_FURPART"); };
        const auto store = [&](const ResbufList& items) {
            AcDbObjectPointer<AcDbEntity>(part, AcDb::kForWrite)->setXData(items);
        };
        const ResbufList sound = list();
        // Each lambda has a type of its own, so both are wrapped in std::function to stand in one
        // list.
        for (const std::function<void(ResbufList&)>& damage :
             {std::function(cutShort), std::function(makeStrange)}) {
            ResbufList damaged = sound;
            damage(damaged);
            store(damaged);
            run("CheckFix\nall\nCHK_interfere\nall\nCheckMat\nall\nResotreAll\nUpdateHw");
            // list() opens the entity anew, so this compares what the commands left there with
            // what was stored before them.
            EXPECT_EQ(list(), damaged) << part.handle().toStdString();
        }
        // Puts the part right before the next one is damaged, so the commands meet one unreadable
        // part at a time.
        store(sound);
    }
    EXPECT_EQ(drawing().entitiesWithXData("KIV_FURPART"), parts);
}

} // namespace
