// Opening the library of parametric units takes no longer for each unit when there are many.
//     bench/unit_library_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivparam/units/unit_library.h"

namespace {

// Copies of one installed unit in no order, so many of them to a type.
double openLibrary(int count, int inType) {
    ParamUnitLib library;
    library.ReadData();
    library.units.assign(count, Param_Unit(library.units.front()));
    for (int i = 0; i < count; ++i) {
        library.units[i].type = QString::number(i / inType);
        library.units[i].name = QString::number(qHash(i));
    }
    library.WriteData();
    return costOf([] { run("ParamUnit\n[605] Cancel"); }) / count;
}

} // namespace

void addTargets() {
    addTarget("unitsOfOneType", 1.2, [] {
        return Costs{openLibrary(10000, 10000), openLibrary(1000, 1000)};
    });
    addTarget("unitsOfManyTypes", 1.2, [] { return Costs{openLibrary(10000, 5), openLibrary(1000, 5)}; });
}
