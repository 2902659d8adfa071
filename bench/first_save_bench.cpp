// The first save of a run against the second. A program of its own, since any large piece of memory that was
// freed before would hide the difference; so would the lists of a much larger drawing.

#include "bench/ratios.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

#include <QTemporaryDir>
#include <TopoDS_Shape.hxx>

static Costs firstAndSecondSave() {
    AcDbDatabase drawing;
    for (int i = 0; i < 1000; ++i) {
        auto board = std::make_unique<AcDb3dSolid>();
        board->createBox(600 + i, 400, 18);
        board->shape(); // a rebuild has worked it out before any save
        drawing.append(std::move(board));
    }
    const QTemporaryDir folder;
    const auto save = [&] { drawing.save(folder.filePath("boards.dxf")); };
    return {costOf(save, 1), costOf(save, 1)};
}

int main(int argc, char** argv) {
    addTarget("firstSave/secondSave", 1.5, firstAndSecondSave);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
