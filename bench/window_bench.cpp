// What the window adds to a command, what a frame costs, and how long whole commands take in the window.
//     xvfb-run -a -s "-screen 0 1400x900x24" bench/window_bench

#include "app/drawing_view.h"
#include "app/object_snap.h"
#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/editor/variables.h"
#include "platform/solids/solids.h"

#include <BRep_Builder.hxx>
#include <TopoDS_Compound.hxx>

#include <QApplication>
#include <QWheelEvent>

namespace {

void light(AcDbObjectId board) { AcDbObjectPointer<AcDbEntity>(board)->highlight(); }

void turn(AcDbObjectId board) {
    AcDbObjectPointer<AcDbEntity>(board, AcDb::kForWrite)
        ->transformBy(AcGeMatrix3d::rotation(0.01, AcGeVector3d::kZAxis));
}

void giveName(AcDbObjectId board) { openAs<Board>(board)->SetName("shelf", true); }

// Updating the display after a change to all boards, against showing them first.
Costs update(DrawingView& view, void (*change)(AcDbObjectId board)) {
    const AcDbObjectIdArray boards = drawFloor(1000, Edges::Banded);
    view.showDrawing(); // the solids are worked out by now: that isn't the display's cost
    Costs costs{0, costOf([&] { view.showDrawing(); })};
    AcDbDatabase& drawing = AcDbDatabase::working();
    drawing.onChanged = [&](const AcDbObjectIdArray& changed) {
        costs.ours += costOf([&] { view.updateEntities(changed); }, 1);
    };
    drawing.beginUndoStep();
    std::ranges::for_each(boards, change);
    drawing.endUndoStep();
    drawing.onChanged = {};
    return costs;
}

// While the view moves.
double frameCost(DrawingView& view) {
    constexpr int kTries = 10;
    view.showDrawing();
    const QPointF middle = view.rect().center();
    const auto frame = [&] {
        QWheelEvent wheel(middle, middle, {}, {0, 1}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&view, &wheel);
        QApplication::processEvents();
    };
    return costOf(frame, kTries);
}

// Makes one solid of each so many boards.
void join(const AcDbObjectIdArray& boards, size_t inOne) {
    for (size_t first = 0; first < boards.size(); first += inOne) {
        TopoDS_Compound all;
        BRep_Builder().MakeCompound(all);
        for (size_t i = first; i < first + inOne; ++i) {
            for (AcDbObjectId id : kiv_RetrieveBlock(boards[i])) {
                if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
                    BRep_Builder().Add(all, solid->shape());
            }
            AcDbDatabase::working().erase(boards[i]);
        }
        auto joined = std::make_unique<AcDb3dSolid>();
        joined->setShape(all);
        AcDbDatabase::working().append(std::move(joined));
    }
}

// 10,000 boards against the same triangles in 250 solids.
Costs frame(DrawingView& view) {
    const AcDbObjectIdArray boards = drawFloor(10000);
    const double apart = frameCost(view);
    join(boards, 40);
    return {apart, frameCost(view)};
}

// Finding the snap point where the edges of many of 10,000 boards lie behind each other, against one pick.
Costs snap(DrawingView& view) {
    const AcDbObjectIdArray boards = drawFloor(10000);
    view.showDrawing();
    view.look(DrawingView::Front);
    view.picture();
    AcDbExtents box;
    AcDbObjectPointer<AcDbEntity>(boards[boards.size() / 2])->getGeomExtents(box);
    const QPoint pointer = view.toScreen(box.maxPoint).toPoint();
    acedSetVar("osmode", SnapPoint::End | SnapPoint::Middle);
    SnapPoint found;
    const Costs costs{costOf([&] { snapAt(view, pointer, found); }), costOf([&] { view.lightUp(pointer); })};
    acedSetVar("osmode", 0);
    view.look(DrawingView::Corner);
    return costs;
}

// What a user waits for among 1,000 banded boards: from the last answer until the window shows the result.
void addWait(const char* name, DrawingView& view, const QString& script, const QString& file) {
    const auto measure = [=, &view](benchmark::State& state) {
        drawFloor(1000, Edges::Banded);
        AcDbDatabase::working().save(file);
        view.showDrawing();
        QApplication::processEvents();
        AcDbDatabase::working().onChanged = [&](const AcDbObjectIdArray& changed) {
            view.updateEntities(changed);
        };
        for (auto _ : state) {
            const AcDbObjectId before = AcDbDatabase::working().modelSpace();
            run(script);
            if (AcDbDatabase::working().modelSpace() != before)
                view.showDrawing();
            QApplication::processEvents();
        }
        AcDbDatabase::working().onChanged = {};
    };
    benchmark::RegisterBenchmark(name, measure)
        ->Iterations(3)
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime()
        ->MeasureProcessCPUTime();
}

} // namespace

int main(int argc, char** argv) {
    const QApplication application(argc, argv);
    const Installation installed;
    DrawingView view(nullptr);
    view.show();
    view.resize(1280, 680);
    addTarget("light", 0.1, [&] { return update(view, light); });
    addTarget("move", 0.1, [&] { return update(view, turn); });
    addTarget("rename", 0.1, [&] { return update(view, giveName); });
    addTarget("frame", 1.5, [&] { return frame(view); });
    addTarget("snap", 20, [&] { return snap(view); });
    const QString file = installed.root.filePath("floor.dxf");
    addWait("waitForNewBoard", view, "GeneralBd\n[162] OK\n0,0,100", file);
    addWait("waitForMove", view, "MOVE\nall\n0,0\n10,0", file);
    addWait("waitForSave", view, "SAVE", file);
    addWait("waitForOpen", view, "OPEN\n" + file, file);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
