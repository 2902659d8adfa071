#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/drawers/drawer.h"
#include "kivparam/units/param_unit.h"
#include "platform/editor/output.h"

// A unit of the library begins at the lower left corner of the front's outer face.
static bool buildLibraryDrawer(Param_Unit& unit, const BoardFrame& front) {
    setParam(unit.parameters, "L", front.L);
    setParam(unit.parameters, "H", front.W);
    unit.PlaceAt(front.p0 + front.thickness() * front.H, front.length(), -front.thickness());
    return unit.Rebuild();
}

// Builds from the lowest drawer upwards, until one fails.
void cmd_drawer() {
    const CCadCommandStart command;
    Drawer drawer;
    if (!drawer.MakeFromBoards())
        return;
    const auto build = [&] {
        return drawer.libraryUnit ? buildLibraryDrawer(*drawer.libraryUnit, drawer.face) : drawer.Rebuild();
    };
    ProgressMeter progress("生成抽屜", drawer.drawerCount);
    for (int i = 0; i < drawer.drawerCount && build(); ++i) {
        drawer.MoveUp();
        progress.step();
    }
}
