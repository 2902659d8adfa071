#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/drawers/drawer.h"
#include "kivedit/carcass/drawers/drawer_dialog.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "platform/editor/output.h"

namespace {

// Builds one drawer behind each front, from the lowest upwards, until one fails.
template <class Build> void stackDrawers(const Opening& opening, const CMakeDrawerDlg& chosen, Build build) {
    const DrawerData& design = chosen.m_Drawer;
    const BoardFrame lowest =
        opening.front(chosen.covers, chosen.m_left_in, design.m_Face_L, design.m_Face_W, design.m_Face_H);
    const AcGeVector3d step = opening.up() * (lowest.W + chosen.m_face_clear);
    ProgressMeter progress("生成抽屜", chosen.m_make_num);
    for (int i = 0; i < chosen.m_make_num && build(lowest.movedBy(step * i)); ++i)
        progress.step();
}

void buildDesignedDrawers(const Opening& opening, const CMakeDrawerDlg& chosen) {
    const DrawerData& design = chosen.m_Drawer;
    Drawer drawer;
    if (design.m_FaceStyle != DrawerData::Plain) {
        using enum Kiv::Board_Style;
        drawer.face.SetBdStyle(design.m_FaceStyle == DrawerData::HandleUp ? Handle : HandleDown,
                               chosen.m_StyleData);
    }
    const double fromLeft = chosen.covers.left + chosen.m_left_clear;
    const double span = opening.clearWidth() - chosen.m_left_clear - chosen.m_right_clear;
    stackDrawers(opening, chosen, [&](const BoardFrame& front) {
        drawer.LayOut(front, fromLeft, span, design);
        return drawer.Rebuild();
    });
}

// A unit of the library begins at the lower left corner of the front's outer face.
void buildLibraryDrawers(const Opening& opening, const CMakeDrawerDlg& chosen) {
    Param_Unit unit = chosen.m_Param;
    stackDrawers(opening, chosen, [&](const BoardFrame& front) {
        setParam(unit.parameters, "L", front.L);
        setParam(unit.parameters, "H", front.W);
        unit.PlaceAt(front.p0 + front.thickness() * front.H, opening.across(), opening.back());
        return unit.Rebuild();
    });
}

} // namespace

void cmd_drawer() {
    const CCadCommandStart command;
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇抽屜上板(頂板/望板/橫擱板):", "\n選擇抽屜下板(底板/橫擱板/望板/抽屜面板):",
                     "\n選擇抽屜左板:", "\n選擇抽屜右板:"}))
        return;
    const std::optional<Opening> opening = fitOpening(picked[0], picked[1], picked[2], picked[3]);
    if (!opening)
        return;
    CMakeDrawerDlg dialog(*opening);
    if (dialog.exec() != Dialog::OK)
        return;
    if (dialog.m_callunit)
        buildLibraryDrawers(*opening, dialog);
    else
        buildDesignedDrawers(*opening, dialog);
}
