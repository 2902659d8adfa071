// What must not grow faster than the drawing: the cost for each part in a large one against a small one.
//     bench/growth_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/commands/board_names.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/selection.h"

#include <QApplication>

namespace {

double pickGroupMembers(int count) {
    const AcDbObjectIdArray boards = drawFloor(count);
    const AcDbObjectPointer<AcDbGroup> group(AcDbDatabase::working().addGroup({}), AcDb::kForWrite);
    for (AcDbObjectId board : boards)
        group->append(board);
    return costOf([&] { benchmark::DoNotOptimize(widenByGroups(boards)); }) / count;
}

// Every board has a name of its own, and all are marked.
double answerBoardList(int count, const QString& answer) {
    const AcDbObjectIdArray boards = drawFloor(count);
    systemParameters().BdNameUnion = systemParameters().BdCodeUnion = true;
    const auto work = [&] {
        CBdNameCodeDlg dialog;
        for (AcDbObjectId board : boards)
            dialog.boards.push_back({board, board.handle(), "1", "600x400x18"});
        dialog.marked = boards;
        run("[1591] " + answer, [&] { return dialog.exec() == Dialog::OK; });
    };
    return costOf(work) / count;
}

double sortSelectedRows(int count) { return answerBoardList(count, "1042^1 OK"); }
double mergeRows(int count) { return answerBoardList(count, "1005=on OK"); }

double rebuildInOneCommand(int count) {
    const AcDbObjectIdArray boards = drawFloor(count);
    const auto work = [&] {
        AcDbDatabase::working().beginUndoStep();
        for (AcDbObjectId board : boards)
            openAs<Board>(board)->Rebuild();
        AcDbDatabase::working().endUndoStep();
    };
    return costOf(work, 2) / count;
}

double addOneBoard(int count) {
    constexpr int kTries = 30;
    drawFloor(count);
    systemParameters().Dynamic_Select = true;
    return costOf([] { run("GeneralBd\n[162] OK\n0,0,100"); }, kTries);
}

void addGrowth(const char* name, double (*cost)(int count), int large, int small, double atMost) {
    addTarget(name, atMost, [=] { return Costs{cost(large), cost(small)}; });
}

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const Installation installed;
    addGrowth("pickGroupMembers", pickGroupMembers, 4096, 256, 3);
    addGrowth("sortSelectedRows", sortSelectedRows, 4096, 256, 1.5);
    addGrowth("mergeRows", mergeRows, 2000, 250, 1.7);
    addGrowth("rebuildInOneCommand", rebuildInOneCommand, 16384, 1024, 1.6);
    addGrowth("addOneBoard", addOneBoard, 32768, 8, 1.25);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
