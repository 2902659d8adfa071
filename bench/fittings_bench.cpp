// What fittings cost, and that it doesn't grow with the drawing.
//     bench/fittings_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/connectors/bias_connector.h"

namespace {

constexpr int kInJoint = 5;

// The boards need not touch for the work to be the same.
void fitJoint(AcDbObjectId first, AcDbObjectId second) {
    // Opened once for all five fittings, which get only a plain pointer to it. They sit at 64,
    // 128, up to 320.
    const auto board = openAs<Board>(first);
    for (int i = 1; i <= kInJoint; ++i) {
        BiasConnector fitting;
        fitting.PrePareHWData({"偏心件", "PX-18", "15x13.5"}, {first, second}, board.get(), 2, true, 64 * i);
        if (!fitting.Place())
            throw std::runtime_error("the catalogue lacks the connector");
    }
}

// Puts all that the work changes into a single undo step.
template <class Work> void asCommand(Work work) {
    AcDbDatabase::working().beginUndoStep();
    work();
    AcDbDatabase::working().endUndoStep();
}

AcDbObjectIdArray fittedFloor(int count) {
    const AcDbObjectIdArray boards = drawFloor(count);
    asCommand([&] {
        // A ring: each board is joined to the next and the last to the first. So there are as many
        // joints as boards, and 500 boards get 2500 fittings.
        for (int i = 0; i < count; ++i)
            fitJoint(boards[i], boards[(i + 1) % count]);
    });
    return boards;
}

// The whole command, on two boards of its own.
double placeJoint(int fittings) {
    // Five fittings to a joint and one joint to a board: 10000 fittings need 2000 boards, 100 need
    // 20.
    fittedFloor(fittings / kInJoint);
    run("GeneralBd\n[162] 1054=方形 平放 旋轉角=0 長=600 寬=400 厚=18 OK\n0,-1000,0\n"
        "GeneralBd\n[162] OK\n600,-1000,0");
    // The two boards just made are the last entities, and the command picks them by their handles.
    const AcDbObjectIdArray all = AcDbDatabase::working().entities();
    const QString command = QString("BAFix2_edge\n$#%1\n$#%2\nN\nY\n<enter>\n2\n1\n<enter>\n[449] OK\n")
                                .arg(all.end()[-2].handle(), all.back().handle());
    return costOf([&] { run(command.repeated(10)); }, 5);
}

double costOfRebuilding(const AcDbObjectIdArray& parts) {
    return costOf([&] { rebuildAll(parts); }) / parts.size();
}

Costs rebuildFitting() {
    const AcDbObjectIdArray boards = fittedFloor(500), all = AcDbDatabase::working().entities();
    // The last 500 entities came after the boards, with the fittings. They are set against the 500
    // boards, each as the cost of one part.
    return {costOfRebuilding({all.end() - 500, all.end()}), costOfRebuilding(boards)};
}

// The boards are opened before the clock starts, so only the question is timed. The result is for
// all boards together; whoever wants the cost of one divides by the count.
template <auto Question> double askEveryBoard(int count) {
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : fittedFloor(count))
        boards.push_back(openAs<Board>(id));
    return costOf([&] {
        for (const auto& board : boards)
            benchmark::DoNotOptimize(std::invoke(Question, board));
    });
}

} // namespace

void addTargets() {
    constexpr auto holes = askEveryBoard<&Board::GetHoles>, fittings = askEveryBoard<&Board::GetHardWare>;
    addTarget("placeJoint", 1.5, [] { return Costs{placeJoint(10000), placeJoint(100)}; });
    addTarget("rebuildFitting", 2, rebuildFitting);
    // Four times the boards should cost about four times as much, so 5 allows some growth beyond
    // that. The next target divides by the count, so there 1 would be steady.
    addTarget("holesOfAllBoards", 5, [] { return Costs{holes(1000), holes(250)}; });
    addTarget("fittingsOfOneBoard", 2, [] { return Costs{fittings(2000) / 2000, fittings(200) / 200}; });
}
