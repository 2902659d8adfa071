// What the builders of carcasses cost, and that it doesn't grow with the drawing.
//     bench/carcass_bench

#include "bench/closets.h"
#include "platform/editor/commands.h"

namespace {

// A dialog costs the same whatever is built, so it is taken off. The yardstick, the same boards made straight
// from their numbers, comes behind it too and in an equally large drawing: caches and memory are alike then.
Costs closetAgainstBoards() {
    drawClosets(1);
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : AcDbDatabase::working().entities())
        boards.push_back(openAs<Board>(id));
    addCommand("Bench", "PlainBoards", [&] {
        for (const auto& b : boards)
            kiv_MakeBoard(b->name, b->L, b->W, b->H, b->p0, b->p1, b->p2, b->p3, 1);
    });
    const QString endings[] = {"<esc>\n", "0,0,0\n", "<esc>\nPlainBoards\n"};
    double least[] = {HUGE_VAL, HUGE_VAL, HUGE_VAL};
    for (int turn = 0; turn < 30; ++turn) {
        run("NEW");
        const QString script = ("Unit1\n[199] OK\n" + endings[turn % 3]).repeated(kRepeats);
        least[turn % 3] = std::min(least[turn % 3], costOf([&] { run(script); }, 1));
    }
    removeGroup("Bench");
    return {least[1] - least[0], least[2] - least[0]};
}

double backBoardAmong(int closets) {
    const Closet closet = drawClosets(closets);
    const QString command =
        "back_board\n" + picks({closet.left, closet.right, closet.top, closet.floor}) + "[197] OK\nU\n";
    return costOf([&] { run(command.repeated(kRepeats)); });
}

} // namespace

void addTargets() {
    addTarget("closetAgainstBoards", 1.3, closetAgainstBoards);
    addTarget("backBoardAmongClosets", 2, [] { return Costs{backBoardAmong(1000), backBoardAmong(10)}; });
}
