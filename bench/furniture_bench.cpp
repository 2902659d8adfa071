// Boards, rebuilt and measured, against the same solids made by direct calls to the library.
//     bench/furniture_bench

#include "bench/ratios.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

#include <benchmark/benchmark.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepGProp.hxx>
#include <BRepOffsetAPI_MakePipeShell.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <gp_Circ.hxx>
#include <GProp_GProps.hxx>
#include <TopTools_ListOfShape.hxx>

namespace {

constexpr double kL = 600, kW = 400, kH = 18, kRadius = 40, kBand = 2;
constexpr int kHoles = 20;

// The mass of volume properties is the volume, as the density is 1.
double volumeOf(const TopoDS_Shape& shape) {
    GProp_GProps properties;
    BRepGProp::VolumeProperties(shape, properties);
    return properties.Mass();
}

double volumeOf(AcDbObjectId part) {
    double sum = 0;
    for (AcDbObjectId id : kiv_RetrieveBlock(part)) {
        // The pointer is empty for an entity that isn't a solid, so whatever else the block holds
        // is passed over.
        if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
            sum += solid->volume();
    }
    return sum;
}

// Gives each measurement an empty drawing, so that none pays for the parts of the one before. The
// application names are registered before any board is rebuilt in it.
void startDrawing() {
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
    for (const char* application : {"KIV_FURPART", "BOARD_EDGE", "BOARD_MATERIAL", "BOARD_FRAME",
                                    "BOARD_CAVE", "BOARD_TMARK", "BOARD_MILLCAVE", "BdsNormalInter"})
        AcDbDatabase::working().registerApplication(application);
}

struct SampleBoard : Board {
    // One corner at the origin and the sides along the axes, the same place that the bare solids
    // take.
    SampleBoard() { SetValue(kL, kW, kH, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}); }
};

// Milliseconds for one piece of work, which gives a volume.
template <class Work> double costOfOne(Work work) {
    // Twenty pieces to a try, since one alone is short to time; the result is divided by the same
    // twenty. The volume that the work returns keeps the compiler from dropping it.
    constexpr int kTimes = 20, kTries = 7;
    const auto often = [&] {
        for (int i = 0; i < kTimes; i++)
            benchmark::DoNotOptimize(work());
    };
    return costOf(often, kTries) / kTimes;
}

using Feature = void (*)(Board&);

// A board with these features, rebuilt and measured.
template <Feature... features> double ours() {
    // The features are applied from left to right, once and before the clock starts. With none
    // given, the board stays plain, so ours<> is the yardstick for the others. The same board is
    // rebuilt each time, so after the first turn a rebuild meets the part that the last one left.
    startDrawing();
    SampleBoard board;
    (features(board), ...);
    return costOfOne([&] {
        board.Rebuild();
        return volumeOf(board.id);
    });
}

// The strip runs along the outline from one corner to another, both given by number.
void addStrip(Board& board, int from, int to) {
    tagOneSegEdgeData segment;
    segment.kind = kSealStrip;
    segment.styles.style6.width = kBand;
    segment.from = from;
    segment.to = to;
    board.sealEdge.segments.push_back(segment);
}

void straightBands(Board& board) {
    // Cleared first, so that the board has these four strips and no others: 0 to 1, 1 to 2, 2 to 3
    // and 3 to 0.
    board.sealEdge.segments.clear();
    for (int i = 0; i < 4; i++)
        addStrip(board, i, (i + 1) % 4);
}

void bandAllRound(Board& board) {
    board.sealEdge.segments.clear();
    // Beginning and end are the same corner, which makes one closed strip instead of four.
    addStrip(board, 0, 0);
}

// One strip for each edge with the corner behind it.
void roundedWithStrips(Board& board) {
    // The rounded outline has eight points, since each corner becomes an arc between two of them.
    // Strip 0 goes from 0 to 2, over the edge and its arc, and strip 3 from 6 back to 0.
    board.style = Kiv::Board_Style::FilletRect;
    board.styleData.filletRect.SetValue(kRadius, kRadius, kRadius, kRadius);
    board.sealEdge.segments.clear();
    for (int i = 0; i < 4; i++)
        addStrip(board, 2 * i, 2 * (i + 1) % 8);
}

// Every other one goes through.
void holes(Board& board) {
    // In a row along the middle of the board, from x = 30 to 505. They are 25 apart with a radius
    // of 5, so they never touch. The holes are added to what the board has, so this must be
    // applied only once to a board.
    for (int i = 0; i < kHoles; i++) {
        tagBDCaveData cave;
        cave.line = {ArcShape{{30.0 + 25 * i, 200, kH}, AcGeVector3d::kZAxis, 5}};
        cave.through = i % 2 == 1;
        cave.depth = 12;
        cave.dirPoint = {0, 0, 1};
        board.editCaves().push_back(cave);
    }
}

double barePrism() {
    return costOfOne([] {
        // The last argument closes the outline; a face needs a closed wire.
        BRepBuilderAPI_MakePolygon outline({0, 0, 0}, {kL, 0, 0}, {kL, kW, 0}, {0, kW, 0}, true);
        return volumeOf(
            BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire(), true), gp_Vec(0, 0, kH)).Shape());
    });
}

// An edge of the core and the corner behind it, beginning at the middle of the sides' lengths away from (x,
// y).
TopoDS_Wire edgeAndCorner(int side, BRepBuilderAPI_MakeWire* all) {
    // The core is smaller than the board by the band all round, so its corners have a radius of 38
    // about the same centres as the outer 40. For side 0, half is 260 and across is 198: the edge
    // runs from (-260, -198) to (260, -198) and the arc on to (298, -160), seen from the middle of
    // the board.
    const double r = kRadius - kBand, l = kL / 2 - kRadius, w = kW / 2 - kRadius;
    const double half = side % 2 ? w : l, across = side % 2 ? kL / 2 - kBand : kW / 2 - kBand;
    gp_Trsf turn, place;
    turn.SetRotation(gp::OZ(), side * M_PI / 2);
    place.SetTranslation(gp_Vec(kL / 2, kW / 2, 0));
    // The turn comes first and then the move to the board's middle. Side 1, turned by 90 degrees,
    // begins at (298, -160), just where side 0 ended.
    auto at = [&](double x, double y) { return gp_Pnt(x, y, 0).Transformed(place * turn); };
    const gp_Circ corner(gp_Ax2(at(half, r - across), gp::DZ()), r);
    const TopoDS_Edge edge = BRepBuilderAPI_MakeEdge(at(-half, -across), at(half, -across));
    const TopoDS_Edge arc = BRepBuilderAPI_MakeEdge(corner, at(half, -across), at(half + r, r - across));
    // The caller may collect the sides into one outline. It must ask for them in order, as each
    // edge has to meet the wire built so far.
    if (all) {
        all->Add(edge);
        all->Add(arc);
    }
    return BRepBuilderAPI_MakeWire(edge, arc);
}

double barePipeShells() {
    return costOfOne([] {
        BRepBuilderAPI_MakeWire outline;
        double sum = 0;
        for (int side = 0; side < 4; side++) {
            const TopoDS_Wire path = edgeAndCorner(side, &outline);
            BRepOffsetAPI_MakePipeShell band(path);
            // The fixed direction keeps the profile upright while it follows the arc.
            band.SetMode(gp::DZ());
            band.SetTransitionMode(BRepBuilderAPI_RightCorner);
            gp_Trsf turn, place;
            turn.SetRotation(gp::OZ(), side * M_PI / 2);
            place.SetTranslation(gp_Vec(kL / 2, kW / 2, 0));
            const double half = (side % 2 ? kW : kL) / 2 - kRadius, across = (side % 2 ? kL : kW) / 2 - kBand;
            // The profile stands at the start of the path and reaches outward from the core to the
            // board's edge: for side 0 from y = -198 to -200, and from z = 0 to 18.
            auto at = [&](double y, double z) {
                return gp_Pnt(-half, y - across, z).Transformed(place * turn);
            };
            band.Add(
                BRepBuilderAPI_MakePolygon(at(0, 0), at(0, kH), at(-kBand, kH), at(-kBand, 0), true).Wire());
            // The shell must be built before it can be closed to a solid.
            band.Build();
            band.MakeSolid();
            // The volume is negative when the solid's faces point inward, so only its size counts.
            sum += std::abs(volumeOf(band.Shape()));
        }
        // The core comes last, since its outline is closed only after the fourth side.
        sum += volumeOf(
            BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire(), true), gp_Vec(0, 0, kH)).Shape());
        return sum;
    });
}

double bareCut() {
    return costOfOne([] {
        TopTools_ListOfShape board, drills;
        board.Append(BRepPrimAPI_MakeBox(kL, kW, kH).Shape());
        for (int i = 0; i < kHoles; i++) {
            // The same holes as in the feature above. Even ones go from z = 6 to the top at 18;
            // odd ones begin at z = -1000 and so pass through the whole board.
            const double depth = i % 2 ? kH + 1000 : 12;
            const gp_Ax2 axis(gp_Pnt(30 + 25 * i, 200, kH - depth), gp::DZ());
            drills.Append(BRepPrimAPI_MakeCylinder(axis, 5, depth).Shape());
        }
        BRepAlgoAPI_Cut cut;
        cut.SetArguments(board);
        cut.SetTools(drills);
        cut.Build();
        return volumeOf(cut.Shape());
    });
}

// Every board of a drawing in turn: the time for each must not grow with their number.
void rebuildMany(benchmark::State& state) {
    startDrawing();
    std::vector<SampleBoard> boards(state.range(0));
    // The first rebuild, which makes the parts, isn't timed; the loop below only rebuilds parts
    // that exist.
    for (Board& board : boards)
        board.Rebuild();
    for (auto _ : state) {
        for (Board& board : boards)
            board.Rebuild();
    }
    // Gives boards per second, which can be compared directly between 100 and 1000 boards.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void renameBoard(benchmark::State& state) {
    startDrawing();
    SampleBoard board;
    board.Rebuild();
    int number = 0;
    for (auto _ : state) {
        // A new number each time, so that no rename finds the name already there. The volume is
        // taken as well, so that if a rename made the solid be worked out again, the time would
        // show it.
        board.SetName(QString::number(number++), true);
        benchmark::DoNotOptimize(volumeOf(board.id));
    }
}

// Both sides are measured afresh for each target, one straight after the other, so a yardstick
// used twice is also timed twice.
void compare(const char* name, double atMost, double (*ours)(), double (*yardstick)()) {
    addTarget(name, atMost, [=] { return Costs{ours(), yardstick()}; });
}

} // namespace

BENCHMARK(rebuildMany)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(renameBoard)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    compare("plain board / bare prism", 2, ours<>, barePrism);
    compare("four straight bands / plain board", 8, ours<straightBands>, ours<>);
    compare("band all round / plain board", 8, ours<bandAllRound>, ours<>);
    // A limit below 1 asks the board to beat the direct calls: here it may take three tenths of
    // their time, and for the holes below a quarter.
    compare("rounded with four strips / bare pipe shells", 0.3, ours<roundedWithStrips>, barePipeShells);
    compare("20 holes / plain board", 20, ours<holes>, ours<>);
    compare("20 holes / bare cut", 0.25, ours<holes>, bareCut);
    // The yardstick has the holes too, so this limits what the bands add to a drilled board.
    compare("20 holes and four bands / 20 holes", 1.5, ours<holes, straightBands>, ours<holes>);
    compare("20 holes and a band all round / 20 holes", 1.5, ours<holes, bandAllRound>, ours<holes>);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
