/*
 * Lays out sliding doors in a carcass by scripted dialog answers and checks where the boards end
 * up. The helpers write the script: add and menuAt give steps inside the layout dialog, laidOut
 * wraps them into one command and returns the new boards, and plan reduces those to edges and
 * depths. The last test slides a finished door together with its handle.
 */
#include "tests/kivedit/carcass/doors/doorway.h"

namespace {

class SlidingDoors : public Doorway {
protected:
    AcDbObjectIdArray laidOut(const QString& steps) {
        // The steps must end in dialog 177, because the closing OK is meant for it. That is why
        // add returns there, and why gaps put after add are answers to that dialog.
        return added("shift_door\n" + pickOpening() + "[177] " + steps + " OK");
    }
    static QString add(const QString& answers) {
        return "1001@@5,5 menu:32792\n[402] " + answers + " OK\n[177] ";
    }
    // Selects what lies at this point of the plan, and opens the menu.
    static QString menuAt(double x, double y) {
        const QString pixel =
            QString("%1,%2").arg(qRound(25 + (x + 30) * 590 / 860)).arg(qRound(322 - y * 286 / 500));
        return "1001@" + pixel + " 1001@@" + pixel + ' ';
    }
    // Of each door its left and right edge, and its outer and inner face, counted from the opening's corner.
    std::string plan(const AcDbObjectIdArray& doors) const {
        QStringList texts;
        for (const std::string& corners : boxes(doors)) {
            // The box "18,10,48 418,28,1008" becomes "0-400/10-28"; the heights are dropped.
            const QStringList n = QString::fromStdString(corners).replace(' ', ',').split(',');
            texts
                << QString("%1-%2/%3-%4").arg(n[0].toDouble() - 18).arg(n[3].toDouble() - 18).arg(n[1], n[4]);
        }
        return texts.join(' ').toStdString();
    }
};

TEST_F(SlidingDoors, EveryReferencePlacesThem) {
    const std::pair<const char*, const char*> cases[] = {
        {"左側 1152=20", "20-320/10-28"},
        {"右側 1152=20", "480-780/10-28"},
        {"中間", "250-550/10-28"},
        {"中間左 1152=20", "80-380/10-28"},
        {"中間右 1152=20", "420-720/10-28"},
        {"左右對稱兩個 1152=20", "20-320/10-28 480-780/10-28"},
        {"中間對稱兩個 1152=20", "80-380/10-28 420-720/10-28"},
    };
    for (const auto& [reference, expected] : cases) {
        EXPECT_EQ(plan(laidOut(add(QString("1011=300 1151=") + reference))), expected);
        // Without the undo the next reference would start beside the doors of this one.
        run("U");
    }
    EXPECT_EQ(plan(laidOut("")), "");
    EXPECT_EQ(drawing().entities().size(), 4u);
    expectNothingLeftOver();
}

TEST_F(SlidingDoors, TheyFollowTheGapsWhichAreRemembered) {
    // The second pass gives no gaps and must get those of the first.
    for (const QString gaps : {"1132=30 1131=10", ""}) {
        const AcDbObjectIdArray doors = laidOut(add("") + gaps);
        ASSERT_THAT(boxes(doors), ElementsAre("18,10,48 418,28,1008"));
        const auto door = openAs<Board>(doors[0]);
        EXPECT_EQ(door->name + door->Layer() + QString::number(door->colorIndex()), "滑動板門板2");
        EXPECT_EQ(stored(door->id, "DoorBoard"), "DoorBoard Shift_DoorBoard 0");
    }
}

TEST_F(SlidingDoors, TheMenuChangesTheLayout) {
    // Later doors take over what is not given again: the third is 200 wide and at 50-75 like the
    // second, and ends at the middle, 400.
    const QString layout = add("1011=300 1151=右側 1152=10") + add("1011=200 1151=中間 1004=25 1018=50") +
                           add("1151=中間左 1152=0");
    const QString first = menuAt(700, 20), whereTwoOverlap = menuAt(350, 60);
    // Where two doors overlap, the menu acts on the later one. There 32796 passes on a width of
    // 200, so the right-hand door becomes 590-790.
    const std::pair<QString, const char*> cases[] = {
        {"", "490-790/10-28 300-500/50-75 200-400/50-75"},
        {whereTwoOverlap + "menu:32793", "490-790/10-28 300-500/50-75"},
        {first + "menu:32795", "490-790/10-28 300-500/50-68 200-400/50-68"},
        {first + "menu:32796", "490-790/10-28 250-550/50-75 100-400/50-75"},
        {whereTwoOverlap + "menu:32796", "590-790/10-28 300-500/50-75 200-400/50-75"},
        {first + "menu:32797", "490-790/10-28 300-500/10-35 200-400/10-35"},
        {first + "menu:32794\n[402] 1011=100 OK\n[177]", "690-790/10-28 300-500/50-75 200-400/50-75"},
        {first + "menu:32794\n[402] 1011=100 1151=#6 OK\n[177]", "490-790/10-28 300-500/50-75 200-400/50-75"},
        {first + "menu:32798", ""},
    };
    for (const auto& [steps, expected] : cases)
        EXPECT_EQ(plan(laidOut(layout + steps)), expected) << steps.toStdString();
    // The dialog has to show this door's own 10, not the 0 entered last.
    laidOut(layout + first + "menu:32794\n[402] 1152? OK\n[177]");
    EXPECT_THAT(said, HasSubstr("1152=10\n"));
}

TEST_F(SlidingDoors, SlidTwiceItComesBackAlsoAsAMirrorImage) {
    const AcDbObjectId door = laidOut(add("")).at(0);
    const AcDbObjectId handle = added("HandleFix\n" + pick(door) + "<enter>\n<enter>\n<enter>").at(0);
    const std::vector<std::string> whenShut = boxes({door, handle});
    // Slides add up to 100 + 50, and the escape between them changes nothing.
    open(door, "100,30");
    open(door, "<esc>");
    open(door, "50,0");
    EXPECT_EQ(plan({door}), "150-550/10-28");
    // Kept so that the originals are later measured in their own carcass and not in the image's.
    const AcGeMatrix3d carcass = place;
    const AcDbObjectIdArray images = mirrorFurniture();
    shut(images.at(4));
    EXPECT_EQ(boxes({images.at(4), images.at(5)}), whenShut);
    place = carcass;
    shut(door);
    EXPECT_EQ(boxes({door, handle}), whenShut);
    EXPECT_EQ(box(left), "0,0,0 18,500,1036");
    expectNothingLeftOver();
}

} // namespace
