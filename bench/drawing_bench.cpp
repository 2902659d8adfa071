// What the drawing costs beside Open CASCADE alone, and whether a change costs what it touches.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solids.h"

#include <BinTools.hxx>
#include <BRep_Builder.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBndLib.hxx>
#include <BRepGProp.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <GProp_GProps.hxx>
#include <OSD_Parallel.hxx>
#include <TopoDS_Compound.hxx>

#include <benchmark/benchmark.h>
#include <QTemporaryDir>

namespace {

// Twenty holes, i from 0 to 19: x runs from -430 to 425 in steps of 45 and y cycles through -160,
// -80, 0, 80 and 160. So each hole lies inside the board, which reaches from -500 to 500 and from
// -300 to 300, and none overlaps another.
constexpr int kHoles = 20;
AcGePoint3d holeAt(int i) { return {i * 45.0 - 430, (i % 5) * 80.0 - 160, 0}; }

// A board of 1000 x 600 x 18 with drilled holes.
TopoDS_Shape bareBoard() {
    TopTools_ListOfShape board, holes;
    // The corner is half of each side away from the origin, so the board is centred on it, as
    // holeAt expects.
    board.Append(BRepPrimAPI_MakeBox(gp_Pnt(-500, -300, -9), 1000, 600, 18).Shape());
    for (int i = 0; i < kHoles; ++i) {
        // From -20 to 20, well past the faces at -9 and 9, so that no end of a drill lies in a
        // face of the board.
        gp_Pnt foot(holeAt(i).x, holeAt(i).y, -20);
        holes.Append(BRepPrimAPI_MakeCylinder(gp_Ax2(foot, gp::DZ()), 4, 40).Shape());
    }
    // One cut takes all the drills together, while makeBoard subtracts them one by one.
    BRepAlgoAPI_Cut cut;
    cut.SetArguments(board);
    cut.SetTools(holes);
    cut.Build();
    return cut.Shape();
}

void makeBoardBare(benchmark::State& state) {
    for (auto _ : state) {
        TopoDS_Shape board = bareBoard();
        GProp_GProps properties;
        BRepGProp::VolumeProperties(board, properties);
        Bnd_Box box;
        // A tight box from the exact geometry, with neither triangulation nor tolerances in it:
        // the counterpart of getGeomExtents in makeBoard.
        BRepBndLib::AddOptimal(board, box, false, false);
        benchmark::DoNotOptimize(properties.Mass());
    }
}

void makeBoard(benchmark::State& state) {
    for (auto _ : state) {
        AcDb3dSolid board;
        board.createBox(1000, 600, 18);
        for (int i = 0; i < kHoles; ++i) {
            AcDb3dSolid hole;
            hole.createCylinder(40, 4);
            // The difference from the origin turns the point into the vector that a translation
            // takes.
            hole.transformBy(AcGeMatrix3d::translation(holeAt(i) - AcGePoint3d{}));
            board.booleanOper(AcDb::kBoolSubtract, hole);
        }
        // The extents aren't used afterwards. They are asked for so that both sides do the same
        // work: build, box, volume.
        AcDbExtents extents;
        board.getGeomExtents(extents);
        benchmark::DoNotOptimize(board.volume());
    }
}

// A thousand boards, each with a shape of its own, as a compound and as a drawing.
struct Boards {
    TopoDS_Compound compound;
    AcDbDatabase drawing;
    QTemporaryDir folder;

    Boards() {
        constexpr int count = 1000;
        // Sized beforehand, so that each thread writes only to its own slot and needs no lock. The
        // compound and the drawing are then filled by one thread.
        std::vector<TopoDS_Shape> boards(count);
        OSD_Parallel::For(0, count, [&](int i) { boards[i] = bareBoard(); });
        BRep_Builder builder;
        builder.MakeCompound(compound);
        for (const TopoDS_Shape& board : boards) {
            builder.Add(compound, board);
            auto solid = std::make_unique<AcDb3dSolid>();
            solid->setShape(board);
            // Each solid goes into an anonymous block of its own, and the drawing gets a reference
            // to that block. So a thousand boards make a thousand blocks and a thousand
            // references.
            AcDbObjectId block = drawing.addBlock("*U");
            AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(std::move(solid));
            drawing.append(std::make_unique<AcDbBlockReference>(block));
        }
        // Both files are written here, so that open and openBare find theirs even when a filter
        // leaves out the benchmarks that save.
        drawing.save(path());
        BinTools::Write(compound, barePath().data());
    }
    QString path() const { return folder.filePath("boards.dxf"); }
    QByteArray barePath() const { return folder.filePath("boards.bin").toUtf8(); }

    // Built at the first call and then shared by the four benchmarks of files. They call it before
    // their timed loops, so the building isn't counted, and it isn't repeated when the library
    // runs a function again to settle its number of iterations.
    static Boards& get() {
        static Boards boards;
        return boards;
    }
};

void saveBare(benchmark::State& state) {
    Boards& boards = Boards::get();
    for (auto _ : state)
        BinTools::Write(boards.compound, boards.barePath().data());
}

void save(benchmark::State& state) {
    Boards& boards = Boards::get();
    for (auto _ : state)
        boards.drawing.save(boards.path());
}

void openBare(benchmark::State& state) {
    Boards& boards = Boards::get();
    for (auto _ : state) {
        // A new shape for each turn, so that nothing read before is carried over.
        TopoDS_Shape shape;
        BinTools::Read(shape, boards.barePath().data());
    }
}

void open(benchmark::State& state) {
    Boards& boards = Boards::get();
    for (auto _ : state)
        benchmark::DoNotOptimize(AcDbDatabase::read(boards.path()));
}

// Drawings of different sizes with ten entities that carry data.
std::unique_ptr<AcDbDatabase> drawingOf(int entities) {
    auto drawing = std::make_unique<AcDbDatabase>();
    drawing->registerApplication("BOARD");
    for (int i = 0; i < entities; ++i) {
        AcGePoint3d at{(i % 100) * 1000.0, (i / 100) * 1000.0, 0};
        AcDbObjectId id = drawing->append(std::make_unique<AcDbLine>(at, at + AcGeVector3d{500, 0, 0}));
        if (i % (entities / 10) == 0)
            AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setXData({{1001, "BOARD"}, {1070, 1}});
    }
    return drawing;
}

// One step that adds, erases and changes entities. The undo at the end of each turn takes it back,
// so the drawing doesn't grow while it is timed.
void undoOneCommand(benchmark::State& state) {
    auto drawing = drawingOf(int(state.range(0)));
    for (auto _ : state) {
        drawing->beginUndoStep();
        drawing->erase(drawing->append(std::make_unique<AcDbPoint>()));
        AcDbObjectPointer<AcDbEntity>(drawing->lastEntity(), AcDb::kForWrite)->setColorIndex(1);
        drawing->append(std::make_unique<AcDbPoint>());
        drawing->endUndoStep();
        drawing->undo();
    }
}

void buildPartAnew(benchmark::State& state) {
    auto drawing = drawingOf(int(state.range(0)));
    // The references come after the lines, so that the last entity is a reference whose block can
    // be exchanged below.
    for (int i = 0; i < state.range(0); ++i)
        drawing->append(std::make_unique<AcDbBlockReference>(drawing->addBlock("*U")));
    int leftBehind = 0; // as many as there are parts
    for (auto _ : state) {
        drawing->beginUndoStep();
        AcDbObjectId block = drawing->addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(std::make_unique<AcDbPoint>());
        // The reference now points to the new block, and the block it had is left without a user.
        AcDbObjectPointer<AcDbBlockReference>(drawing->lastEntity(), AcDb::kForWrite)->block = block;
        // With 1000 parts, the purge comes at every 1000th turn. Its cost is thus spread over as
        // many turns as there are parts, and each turn bears a share for about one block.
        if (++leftBehind % state.range(0) == 0)
            drawing->purgeBlocks(true);
        drawing->endUndoStep();
    }
}

// Ten entities match in either size, so a longer time in the larger drawing comes from the search,
// not from the result.
void selectByData(benchmark::State& state) {
    auto drawing = drawingOf(int(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(drawing->entitiesWithXData("BOARD"));
}

void pick(benchmark::State& state) {
    auto drawing = drawingOf(int(state.range(0)));
    AcDbExtents box;
    box.addPoint({1990, 1990, -10});
    box.addPoint({2010, 2010, 10});
    // Asked once before the clock starts, so that whatever the first question sets up isn't
    // counted.
    drawing->entitiesNear(box);
    for (auto _ : state)
        benchmark::DoNotOptimize(drawing->entitiesNear(box));
}

} // namespace

// The processor time of all threads, since we use several where the library uses one.
BENCHMARK(makeBoardBare)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(makeBoard)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(saveBare)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(save)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(openBare)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(open)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
// From here on, each runs in a small and in a ten times larger drawing. Times that stay close show
// a cost that follows the change and not the drawing.
BENCHMARK(undoOneCommand)->Arg(1000)->Arg(10000);
BENCHMARK(buildPartAnew)->Arg(1000)->Arg(10000);
BENCHMARK(selectByData)->Arg(1000)->Arg(10000);
BENCHMARK(pick)->Arg(1000)->Arg(10000);

BENCHMARK_MAIN();
