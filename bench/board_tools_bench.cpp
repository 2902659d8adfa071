// The tools that go through all boards of a drawing: 1,000 cabinets against 100.
//     bench/board_tools_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivedit/carcass/doors/hinged_door.h"

namespace {

// 100 cabinets fit the processor's cache, 1,000 don't: by the clock they cost more than ten times as much, by
// instructions they don't.
constexpr double kAtMost = 25;

constexpr AcGeVector3d kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

AcDbObjectId addBoard(double L, double W, const AcGePoint3d& p0, const AcGeVector3d& x,
                      const AcGeVector3d& y) {
    return kiv_MakeBoard("板", L, W, 18, p0, p0 + x, p0 + y, p0 + x.crossProduct(y), 1);
}

// Gives its door. Each check finds something: the shelf is too long, and nothing is joined.
AcDbObjectId addCabinet(const AcGePoint3d& at) {
    const AcDbObjectId door = kiv_MakeRotateBoard("門", 600, 700, 18, at, at + kX, at + kZ, at - kY, 0,
                                                  at - kY * 18, at - kY * 18 + kZ * 700, {});
    kiv_MakeKivGroup(
        {door, addBoard(400, 700, at, kY, kZ), addBoard(400, 700, at + kX * 582, kY, kZ),
         addBoard(564, 400, at + kX * 18, kX, kY), addBoard(570, 400, at + kX * 18 + kZ * 340, kX, kY),
         addBoard(564, 400, at + kX * 18 + kZ * 682, kX, kY), addBoard(600, 700, at + kY * 418, kX, kZ)},
        "柜", false);
    return door;
}

// In rows of 25, side against side, with their doors open. The whole room is a group too.
void drawCabinets(int count) {
    run("NEW");
    QString opening = "openBd\n";
    AcDbDatabase::working().beginUndoStep();
    for (int i = 0; i < count; ++i)
        opening += "$#" + addCabinet({i % 25 * 600.0, i / 25 * 1500.0, 0}).handle() + "\n-30\n";
    kiv_MakeKivGroup(AcDbDatabase::working().entities(), "房間", false);
    AcDbDatabase::working().endUndoStep();
    run(opening + "<enter>");
}

double costAmong(int cabinets, const QString& script, const QString& back) {
    drawCabinets(cabinets);
    double least = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        least = std::min(least, costOf([&] { run(script); }, 1));
        run(back);
    }
    return least;
}

void addGrowth(const char* name, const QString& script, const QString& back) {
    addTarget(name, kAtMost, [=] {
        return Costs{costAmong(1000, script, back), costAmong(100, script, back)};
    });
}

} // namespace

void addTargets() {
    drawCabinets(1);
    run("Assemble\nall\n[message] no\nall\n[message] yes"); // from now on it doesn't offer hole marks
    addGrowth("CHK_interfere", "CHK_interfere\nall", "REGENALL");
    addGrowth("CheckFix", "CheckFix\nall", "REGENALL");
    addGrowth("Assemble", "Assemble\nall\nall\n[message] yes", "U");
    addGrowth("AssembleAndRestore", "Assemble\nall\nall\n[message] yes\nAsmRestore\nall", {});
    addGrowth("ResotreAll", "ResotreAll", "U");
    addTarget("UndoOfResotreAll", kAtMost, [] {
        const auto cost = [](int cabinets) {
            drawCabinets(cabinets);
            run("ResotreAll");
            return costOf([] { run("U\nREDO"); });
        };
        return Costs{cost(1000), cost(100)};
    });
    addGrowth("AutoNo", "AutoNo\nall\n[196] OK", "U");
    addGrowth("HideBoard", "HideBoard\nall\nDisplayBdAll", {});
    addGrowth("RevHideBdByName", "RevHideBdByName\n[195] 1141:1 OK", "U");
}
