// What the builders of carcasses cost, and that it doesn't grow with the drawing.
//     bench/carcass_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "tests/kivedit/carcass.h"

#include <QApplication>

namespace {

constexpr int kRepeats = 50;

// A new drawing with closets in rows; gives the last.
Closet drawClosets(int count) {
    QString script = "NEW\n";
    for (int i = 0; i < count; ++i)
        script += closetScript(636, 500, 748, {i % 32 * 700.0, i / 32 * 1000.0, 0});
    run(script);
    return Closet::last();
}

// The yardstick: boards like these, made straight from their numbers.
double plainCopies(const AcDbObjectIdArray& ids) {
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : ids)
        boards.push_back(openAs<Board>(id));
    return costOf([&] {
        for (int i = 0; i < kRepeats; ++i) {
            AcDbDatabase::working().beginUndoStep();
            for (const auto& b : boards)
                kiv_MakeBoard(b->name, b->L, b->W, b->H, b->p0, b->p1, b->p2, b->p3, 1);
            AcDbDatabase::working().endUndoStep();
        }
    });
}

// A dialog costs the same whatever is built: the command is also given up behind it.
double costBeyond(const QString& givenUp, const QString& whole) {
    return costOf([&] { run(whole.repeated(kRepeats)); }, 7) -
           costOf([&] { run(givenUp.repeated(kRepeats)); }, 7);
}

Costs closetAgainstBoards() {
    drawClosets(1);
    const double plain = plainCopies(AcDbDatabase::working().entities());
    return {costBeyond("Unit1\n[199] OK\n<esc>\n", "Unit1\n[199] OK\n0,0,0\n"), plain};
}

double backBoardAmong(int closets) {
    const Closet closet = drawClosets(closets);
    const QString command =
        "back_board\n" + picks({closet.left, closet.right, closet.top, closet.floor}) + "[197] OK\nU\n";
    return costOf([&] { run(command.repeated(kRepeats)); });
}

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const Installation installed;
    addTarget("closetAgainstBoards", 1.3, closetAgainstBoards);
    addTarget("backBoardAmongClosets", 2, [] { return Costs{backBoardAmong(1000), backBoardAmong(10)}; });
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
