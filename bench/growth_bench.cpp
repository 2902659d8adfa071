// What must not grow faster than the drawing: the cost for each part in a large one against a small one.
//     bench/growth_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/commands/board_names.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/selection.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int kShortTries = 30; // of what takes a few milliseconds

double pickGroupMembers(int count) {
    const AcDbObjectIdArray boards = drawFloor(count);
    const AcDbObjectPointer<AcDbGroup> group(AcDbDatabase::working().addGroup({}), AcDb::kForWrite);
    for (AcDbObjectId board : boards)
        group->append(board);
    return costOf([&] { benchmark::DoNotOptimize(widenByGroups(boards)); }, kShortTries) / count;
}

// Every board has a name of its own, and one in so many is marked.
double answerBoardList(int count, const QString& answer, int markedOneIn = 1) {
    const AcDbObjectIdArray boards = drawFloor(count);
    systemParameters().BdNameUnion = systemParameters().BdCodeUnion = true;
    const auto work = [&] {
        CBdNameCodeDlg dialog;
        for (AcDbObjectId board : boards)
            dialog.boards.push_back({board, board.handle(), "1", "600x400x18"});
        for (int i = 0; i < count; i += markedOneIn)
            dialog.marked.push_back(boards[i]);
        run("[1591] " + answer, [&] { return dialog.exec() == Dialog::OK; });
    };
    return costOf(work) / count;
}

double sortSelectedRows(int count) { return answerBoardList(count, "1042^1 OK"); }
double sortScatteredRows(int count) { return answerBoardList(count, "1042^1 OK", 2); }
double mergeRows(int count) { return answerBoardList(count, "1005=on OK"); }

double rebuildInOneCommand(int count) {
    const AcDbObjectIdArray boards = drawFloor(count);
    return costOf([&] { rebuildAll(boards); }, 2) / count;
}

double addOneBoard(int count) {
    drawFloor(count);
    systemParameters().Dynamic_Select = true;
    return costOf([] { run("GeneralBd\n[162] OK\n0,0,100"); }, kShortTries);
}

// Memory that an earlier drawing gave back costs half as much to use as new memory, and a small drawing would
// find enough of it. So each begins with none. Not a number when the measuring fails.
double inOwnProcess(double (*cost)(int count), int count) {
    double result = std::numeric_limits<double>::quiet_NaN();
    int ends[2];
    if (pipe(ends) != 0)
        return result;
    const pid_t child = fork();
    if (child == 0) {
        result = cost(count);
        _exit(write(ends[1], &result, sizeof result) < 0);
    }
    close(ends[1]);
    if (read(ends[0], &result, sizeof result) >= 0)
        waitpid(child, nullptr, 0);
    close(ends[0]);
    return result;
}

void addGrowth(const char* name, double (*cost)(int count), int large, int small, double atMost) {
    addTarget(name, atMost, [=] { return Costs{inOwnProcess(cost, large), inOwnProcess(cost, small)}; });
}

} // namespace

void addTargets() {
    addGrowth("pickGroupMembers", pickGroupMembers, 4096, 256, 3);
    addGrowth("sortSelectedRows", sortSelectedRows, 4096, 256, 1.5);
    addGrowth("sortScatteredRows", sortScatteredRows, 4096, 256, 1.5);
    addGrowth("mergeRows", mergeRows, 2000, 250, 1.7);
    addGrowth("rebuildInOneCommand", rebuildInOneCommand, 16384, 1024, 1.6);
    addGrowth("addOneBoard", addOneBoard, 32768, 8, 1.25);
}
