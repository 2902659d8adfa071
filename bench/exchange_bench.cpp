// The exchange with the renderer: what a cabinet and a row of the quotation cost, among many and among few.
//     bench/exchange_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/shell/text_files.h"
#include "kivparam/units/unit_library.h"

namespace {

// Starts from an empty drawing, so that no layout is added to an earlier one.
void importLayout(const QStringList& lines) {
    kiv_WriteStringFile("layout.ktf", QStringList("%ZelUnitToKiv02%") + lines);
    run("NEW\nImportUnitFromZel\n[file] layout.ktf\n0,0,0");
}

double importCabinets(int count) {
    ParamUnitLib library;
    library.ReadData();
    const auto cabinet = std::ranges::find(library.units, "Cabinet", &Param_Unit::type);
    if (cabinet == library.units.end())
        throw std::runtime_error("no cabinet in the library");
    QStringList lines;
    // Side by side, 600 apart. Cabinet 2 gets the points (1200, 0, 0), (1201, 0, 0) and (1200, 1,
    // 0): its place, then one step along x and one along y from it.
    for (int i = 0; i < count; ++i)
        lines << QString("0^%1^白^600^500^700^%2^0^0^%3^0^0^%2^1^0^^^^0^0^^PVC^^^^^-")
                     .arg(cabinet->name)
                     .arg(i * 600)
                     .arg(i * 600 + 1);
    // Drops the previous drawing before the clock starts; the NEW within importLayout then finds
    // little to clear.
    run("NEW");
    return costOf([&] { importLayout(lines); }, 1);
}

double mergeRows(int count) {
    QStringList lines{"2^石^40^0^0^0^9^0^0^9^9^0", "%start qtdata%"};
    // Even rows share the name 組0 and odd rows have names of their own: ten rows carry six names.
    // Only the export is timed, not the import.
    for (int i = 0; i < count; ++i)
        lines << QString("組%1^a^b^c^d^e^1^個^%2").arg(i % 2 ? i : 0).arg(i);
    importLayout(lines);
    return costOf([] { run("ExportZelQuoDataToXls"); });
}

} // namespace

void addTargets() {
    // Ten times the cabinets at steady cost would give 10, so 12 leaves a little room.
    addTarget("1,000 cabinets imported / 100", 12, [] {
        importCabinets(10); // the first cabinet pays for more than itself
        const double few = importCabinets(100);
        return Costs{importCabinets(1000), few};
    });
    addTarget("100,000 rows merged / 10,000", 15, [] { return Costs{mergeRows(100000), mergeRows(10000)}; });
}
