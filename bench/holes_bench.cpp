// Holes as users make them: by commands, many on a board and on many boards. What their boards cost when they
// are only rebuilt is the yardstick.
//     bench/holes_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"

namespace {

constexpr int kBoards = 100, kHoles = 20;

// Each board gets the same circles and one MakeCave.
void cutHoles(const AcDbObjectIdArray& boards, int holes, double radius, const QString& how) {
    QString script;
    for (AcDbObjectId board : boards) {
        const AcGePoint3d at = openAs<Board>(board)->p0;
        QStringList picked;
        for (int i = 0; i < holes; ++i) {
            script += QString("CIRCLE\n%1,%2,18\n%3\n")
                          .arg(at.x + 50 + i % 10 * 50)
                          .arg(at.y + 150 + i / 10 * 100)
                          .arg(radius);
            picked << QString("$-%1").arg(i + 1);
        }
        script +=
            "MakeCave\n$#" + board.handle() + '\n' + picked.join(' ') + "\n[開孔槽] 1065=on " + how + " OK\n";
    }
    run(script);
}

double costOfRebuilding() {
    return costOf([] { rebuildAll(AcDbDatabase::working().entities()); });
}

Costs makeHoles() {
    const double cost = costOf([] { cutHoles(drawFloor(kBoards), kHoles, 5, "1036=off 1137=on"); });
    return {cost, costOfRebuilding()};
}

Costs copyHoles() {
    const AcDbObjectIdArray boards = drawFloor(kBoards);
    cutHoles({boards[0]}, kHoles, 5, "1036=off 1137=on");
    QStringList others;
    for (int i = 1; i < kBoards; ++i)
        others << "$#" + boards[i].handle();
    const QString copying = "ATTEDIT\n$1\n<enter>\n[179] 1054=開孔 復制\n" + others.join(' ') + "\n[179] OK";
    const double cost = costOf([&] { run(copying); }, 1);
    return {cost, costOfRebuilding()};
}

Costs keepPanes() {
    const auto rebuilt = [](const char* how) {
        cutHoles(drawFloor(kBoards), 1, 40, how);
        return costOfRebuilding();
    };
    return {rebuilt("1036=on 1137=on"), rebuilt("1036=off 1137=on")};
}

} // namespace

void addTargets() {
    addTarget("MakeCave", 5, makeHoles);
    addTarget("CopyHoles", 4, copyHoles);
    addTarget("PanesInHoles", 4, keepPanes);
}
