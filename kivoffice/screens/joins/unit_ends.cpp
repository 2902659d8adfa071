/*
 * Finds the end of a single-unit screen that the user means and stands columns on it. A pick gives
 * an entity and a point on it, GetNearestFs2End() turns that into an end with style, height and
 * feet, and standColumnAt() builds the column from this. The command adds end columns one after
 * another and fits them to the screen's height.
 */
#include "kivoffice/screens/joins/unit_ends.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/picking/picking.h"
#include "kivoffice/screens/units/single_unit.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

std::optional<PickedScreen> pickScreenEnd(const QString& prompt,
                                          const std::function<QString(const PickedScreen&)>& faultOf) {
    PickedScreen picked;
    const auto ask = [&] {
        AcGePoint3d point;
        // The click may lie a little beside the entity, so it is snapped onto it. A click that
        // can't be snapped counts as a miss, like one that selects nothing.
        return acedEntSel(prompt, picked.screen, &point) == RTNORM && acedOsnap(point, "nea", picked.at);
    };
    if (!askUntilFit(ask, [&] { return faultOf ? faultOf(picked) : QString(); }))
        return {};
    return picked;
}

std::optional<UnitEnd> GetNearestFs2End(const PickedScreen& picked) {
    const auto screen = openAs<FsUnitDesignBase>(picked.screen);
    if (!screen)
        return {};
    const SegUnit unit = screen->GetSegUnitData();
    const AcGePoint2d pick = kiv_Point3dTo2d(picked.at);
    // Compared in plan, so the height of the pick doesn't matter. At equal distances the start
    // wins.
    const bool isFinish =
        pick.distanceTo(kiv_Point3dTo2d(unit.endPt)) < pick.distanceTo(kiv_Point3dTo2d(unit.startPt));
    // For example, feet of 100 and a height of 1300 at the pick give a height of 1200, and both
    // points are raised by 100.
    UnitEnd found{isFinish ? finishOf(unit) : startOf(unit), screen->styleName,
                  screen->GetHeightAt(picked.at) - screen->elevation, screen->elevation};
    found.end.z += screen->elevation;
    found.inward.z += screen->elevation;
    return found;
}

bool kiv_FsFix_Edge(FsClmType type, AcDbObjectId screen, const AcGePoint3d& pick, AcDbObjectId& column,
                    AcGePoint3d& inward, AcGePoint3d& end) {
    const auto found = GetNearestFs2End({screen, pick});
    if (!found)
        return false;
    // Both points are handed out even if no column can be stood afterwards; `column` changes only
    // on success.
    inward = found->inward;
    end = found->end;
    const auto standing = standColumnAt(*found, {found->style, type});
    if (standing)
        column = standing->part->id;
    return standing.has_value();
}

static void AddEndColoumAt(const PickedScreen& picked) {
    const auto found = GetNearestFs2End(picked);
    if (!found)
        hint(kNoScreen);
    else if (const auto column = standColumnAt(*found, {found->style, FsClmType::End}))
        column->part->ModifyColoum(found->height + column->deltaH);
}

void cmd_AddEndColoum() {
    const CCadCommandStart start;
    // A wrong entity only brings a hint and the next question; a cancelled or missed pick ends the
    // command.
    while (const auto picked = pickScreenEnd("\n請點取屏風加柱或側收邊的一端:"))
        AddEndColoumAt(*picked);
}
