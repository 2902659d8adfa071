/*
 * Joins whole runs of screens to each other at their gaps. The user chooses what to move, then
 * picks a point on a moving run and one on a standing run. The first pick finds an end to move,
 * the second the face of a gap to move it to, and kiv_FsAssemble moves the whole choice in one go.
 * Both searches reduce the runs to joints with jointsOf() and take the joint nearest to the pick.
 * The two commands differ only in which points of a moving run count as its ends.
 */
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/picking/picking.h"
#include "kivoffice/screens/columns/assembly.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/selection/office_parts.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <set>

// Runs meet without columns: one leaves a gap, a segment without panels, and the other ends there or passes
// through with a gap of its own.

namespace {

// How the moved run meets the gap: with its first or last point, or with one side of a gap of its
// own, so that the rest of it lies beyond the standing run.
enum class RunMeeting { AtItsEnd, Crossing };

struct RunGap {
    AcGePoint3d start, end;
    // Measured across the run; the face of the gap lies half of this from the middle line.
    double width;

    AcGePoint3d middle() const { return kiv_MidPoint(start, end); }
};

// Where some runs can be joined: on the floor, so that one with feet and one without stay on it.
struct RunJoints {
    std::vector<ScreenEnd> ends;
    std::vector<RunGap> gaps;
};

RunJoints jointsOf(const AcDbObjectIdArray& runs) {
    RunJoints joints;
    for (FoldScreen& run : opened<FoldScreen>(runs)) {
        std::vector<SegUnit> units;
        run.GetSegUnits(units);
        for (SegUnit& unit : units)
            unit.startPt.z = unit.endPt.z = run.baseZ;
        // Two ends for each run, the start of its first unit and the finish of its last; the
        // joints between its units don't count. A run without units adds nothing, and front() and
        // back() would be invalid on it.
        if (!units.empty())
            joints.ends.insert(joints.ends.end(), {startOf(units.front()), finishOf(units.back())});
        for (size_t i = 0; i < units.size(); ++i) {
            // Relies on units and segments running in step, one unit for each segment.
            if (run.segments[i].isColumn())
                joints.gaps.push_back({units[i].startPt, units[i].endPt, run.segments[i].width});
        }
    }
    return joints;
}

// The first of those whose point lies nearest in plan.
template <class Joint, class Point>
std::optional<Joint> nearestJoint(const std::vector<Joint>& joints, const AcGePoint3d& pick, Point point) {
    // std::ranges::min needs at least one element.
    if (joints.empty())
        return {};
    return std::ranges::min(joints, {}, [&](const Joint& joint) {
        return kiv_Point3dTo2d(std::invoke(point, joint)).distanceTo(kiv_Point3dTo2d(pick));
    });
}

// Where the run ends or, for a crossing, where it stops at one of its gaps.
std::optional<ScreenEnd> GetNearestFsEnd(const AcDbObjectIdArray& runs, const AcGePoint3d& pick,
                                         RunMeeting meeting) {
    const RunJoints joints = jointsOf(runs);
    std::vector<ScreenEnd> atGaps;
    // Each gap gives two ends, one on either side, with the inward point leading away from the gap
    // into the run. A gap from x = 1000 to 1100 gives the end 1000 with inward 900, and the end
    // 1100 with inward 1200.
    for (const RunGap& gap : joints.gaps) {
        atGaps.push_back({.end = gap.start, .inward = gap.start + (gap.start - gap.end)});
        atGaps.push_back({.end = gap.end, .inward = gap.end + (gap.end - gap.start)});
    }
    return nearestJoint(meeting == RunMeeting::Crossing ? atGaps : joints.ends, pick, &ScreenEnd::end);
}

// The face of a gap on the side of the pick, and the way out of it.
struct GapFace {
    AcGePoint3d middle;
    AcGeVector3d outward;
};

std::optional<GapFace> GetNearestFsGap(const AcDbObjectIdArray& runs, const AcGePoint3d& pick) {
    const std::optional<RunGap> gap = nearestJoint(jointsOf(runs).gaps, pick, &RunGap::middle);
    if (!gap)
        return {};
    // For a gap that runs along +x this is -y, the right-hand side as seen from above. A pick at y
    // = 30 then gives a negative product, so outward is +y, and with a width of 50 the face lies
    // at y = 25. A pick exactly on the middle line counts as left.
    const AcGeVector3d right = (gap->end - gap->start).crossProduct(AcGeVector3d::kZAxis).normal();
    const AcGeVector3d outward = (pick - gap->start).dotProduct(right) > 0 ? right : -right;
    return GapFace{gap->middle() + outward * (gap->width / 2), outward};
}

// Has to cover the same two kinds that runsOtherThan() gathers.
bool isRun(AcDbObjectId entity) { return isExactly<FoldScreen>(entity) || isExactly<FoldScreen1>(entity); }

AcDbObjectIdArray runsOtherThan(const AcDbObjectIdArray& moving) {
    // A run that moves can't be the one to join to: its gaps would move along with it.
    const std::set<AcDbObjectId> leftOut(moving.begin(), moving.end());
    AcDbObjectIdArray others;
    for (const auto kind : {KivOffice::ssgetType::FoldScreen, KivOffice::ssgetType::FoldScreen1}) {
        AcDbObjectIdArray runs;
        kiv_Office_ssgetPart(runs, kind, true, {});
        std::ranges::copy_if(runs, std::back_inserter(others),
                             [&](AcDbObjectId run) { return !leftOut.contains(run); });
    }
    return others;
}

bool pickOnRun(const QString& prompt, AcGePoint3d& point) {
    if (acedGetPoint(prompt, point) != RTNORM)
        return false;
    // The snap only refines the point. When it finds nothing the point stays as given, which is
    // enough to search for the nearest joint.
    if (AcGePoint3d snapped; acedOsnap(point, "nea", snapped))
        point = snapped;
    return true;
}

void FixFsAtGap(RunMeeting meeting) {
    const CCadCommandStart command;
    // `chosen` is what gets moved, with other objects that go along; `moving` holds just the runs
    // in it, where the joint is searched.
    AcDbObjectIdArray chosen, moving;
    const auto ask = [&] {
        return acedSSGet("\n選擇要裝配定位的屏風(允許攜帶其他屏風和物體)：", "不要選擇的物體:", {}, chosen) ==
               RTNORM;
    };
    const auto faultOf = [&] {
        // A refused choice leaves `moving` empty, so asking again doesn't append to an older
        // choice.
        std::ranges::copy_if(chosen, std::back_inserter(moving), isRun);
        return moving.empty() ? "所選的物體中沒有屏風" : "";
    };
    if (!askUntilFit(ask, faultOf))
        return;
    const AcDbObjectIdArray fixed = runsOtherThan(moving);
    if (fixed.empty())
        hint("圖中沒有別的整排屏風，沒有裝配。");
    AcGePoint3d from, to;
    if (moving.empty() || fixed.empty() || !pickOnRun("\n從點：", from) || !pickOnRun("\n到點：", to))
        return;
    const std::optional<ScreenEnd> end = GetNearestFsEnd(moving, from, meeting);
    const std::optional<GapFace> face = GetNearestFsGap(fixed, to);
    // The end goes to the middle of the face, which lies on the floor of the standing run. The
    // direction is passed as a second point, made from the way out of the gap.
    if (end && face)
        kiv_FsAssemble(chosen, end->inward, end->end, face->middle, pointLeftOf(face->middle, face->outward));
    else
        hint(end ? "不動的屏風沒有空位，沒有裝配。" : "要裝配的屏風沒有空位，沒有裝配。");
}

} // namespace

void cmd_FsFix() { FixFsAtGap(RunMeeting::AtItsEnd); }
void cmd_Cross_FsFix() { FixFsAtGap(RunMeeting::Crossing); }
