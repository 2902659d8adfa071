// What drawers cost, and that it grows neither with the drawing nor faster than their number.
//     bench/drawers_bench

#include "bench/closets.h"

namespace {

QString stackIn(const Closet& closet, int count) {
    return "drawer\n" + picks({closet.top, closet.floor, closet.left, closet.right}) +
           QString("[生成抽屜] 均布=on 抽屜個數=%1 OK\n").arg(count);
}

// Picks and dialog cost the same whatever is built, so those of a single drawer are taken off.
double furtherDrawers(int count) {
    const Closet closet = drawClosets(1, 200.0 * count);
    return costOf([&] { run(stackIn(closet, count + 1)); }, 7) - costOf([&] { run(stackIn(closet, 1)); }, 7);
}

// In turns, so that both meet the machine's quiet moments.
Costs drawerAgainstBoards() {
    Costs least{HUGE_VAL, HUGE_VAL};
    for (int turn = 0; turn < 5; ++turn) {
        least.ours = std::min(least.ours, furtherDrawers(kRepeats));
        const AcDbObjectIdArray all = AcDbDatabase::working().entities();
        least.yardstick = std::min(least.yardstick, plainCopies({all.end() - 5, all.end()}));
    }
    return least;
}

double drawerAmong(int closets) {
    const QString command = stackIn(drawClosets(closets), 1) + "U\n";
    return costOf([&] { run(command.repeated(kRepeats)); });
}

double openAndShutAmong(int closets) {
    run(stackIn(drawClosets(closets), 1));
    const QString floor = picks({AcDbDatabase::working().entities().back()});
    const QString commands = "OpenDrawer\n" + floor + "0,-300\n<enter>\nCloseDrawer\n" + floor + "<enter>\n";
    return costOf([&] { run(commands.repeated(kRepeats)); });
}

} // namespace

void addTargets() {
    addTarget("drawerAgainstBoards", 1.3, drawerAgainstBoards);
    addTarget("drawerAmongClosets", 2, [] { return Costs{drawerAmong(1000), drawerAmong(10)}; });
    addTarget("eachDrawerOfAStack", 1.2, [] {
        return Costs{furtherDrawers(400) / 400, furtherDrawers(50) / 50};
    });
    addTarget("openAndShutAmongClosets", 2, [] {
        return Costs{openAndShutAmong(1000), openAndShutAmong(10)};
    });
}
