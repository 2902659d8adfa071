/*
 * Joins the units of several screens into a network, names its joints and walks around it.
 * GetAllData fills lists that share one index for each unit, and collects the nodes from the ends
 * of the units. The statistics keep one record for each node in the same order, and these records
 * point back to the units by index. So after GetAllData has run again, the statistics have to be
 * made again before the union or the walk.
 */
#include "kivoffice/screens/statistics/screen_network.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/geometry/curves.h"

#include <span>

namespace {

// One unit of a walk, in the direction in which it is passed.
struct Passage {
    int unitIndex;
    // True when the unit is passed from its startPt to its endPt.
    bool forward;
    AcGePoint2d from, to;

    Passage(const std::vector<SegUnit>& units, int index, const AcGePoint2d& near)
        : unitIndex(index), from(kiv_Point3dTo2d(units[index].startPt)),
          to(kiv_Point3dTo2d(units[index].endPt)) {
        // The unit is entered at the end that is nearer to the given point.
        forward = near.distanceTo(from) < near.distanceTo(to);
        if (!forward)
            std::swap(from, to);
    }

    // Above zero to the left; going back is the furthest to the left of all.
    double turnTo(const Passage& next) const {
        // Turning back can come out as minus or plus half a turn. Both are made plus, so that the
        // smallest turn is a way back only if there is no other.
        const double turn = turnBetween(to - from, next.to - next.from);
        return turn < -fullTurn / 2 + 1e-10 ? -turn : turn;
    }
};

void drawStartArrow(const Passage& first) {
    constexpr double kBeside = 200, kLength = 460;
    const AcGeVector2d along = (first.to - first.from).normal(), left = along.perpVector();
    // The arrow lies 200 to the right of the unit, on the walker's side.
    const AcGePoint2d tail = first.from - left * kBeside, head = tail + along * kLength;
    const AcGePoint2d neck = head - along * (kLength / 3);
    const auto line = [](const AcGePoint2d& from, const AcGePoint2d& to) {
        kiv_CreateLine(kiv_Point2dTo3d(from), kiv_Point2dTo3d(to), 1, "2d", {});
    };
    line(tail, head);
    line(head, neck + left * (kLength / 12));
    line(head, neck - left * (kLength / 12));
}

} // namespace

void FoldScreenArrayBase::GetAllData() {
    allUnits.clear();
    allSegments.clear();
    unitHeights.clear();
    unitOwners.clear();
    nodes.clear();
    for (FoldScreenBase& screen : opened<FoldScreenBase>(screenIds)) {
        std::vector<SegUnit> units;
        screen.GetSegUnits(units);
        // Units and segments are matched by index, so a screen whose numbers differ is left out as
        // a whole. A run that can't be placed gives no units and ends here.
        if (units.size() != screen.segments.size())
            continue;
        for (size_t i = 0; i < units.size(); ++i) {
            // Columns are skipped in all four lists at once, which keeps their indices equal.
            if (const ScrSegment& segment = screen.segments[i]; !segment.isColumn()) {
                allUnits.push_back(units[i]);
                allSegments.push_back(segment);
                unitHeights.push_back(screen.getUnitheight(segment));
                unitOwners.push_back(screen.id);
            }
        }
    }
    // The first end at a place becomes the node; later ends within tol of it add none. So tol has
    // to be set before.
    for (const SegUnit& unit : allUnits)
        for (const AcGePoint3d& end : {unit.startPt, unit.endPt})
            if (std::ranges::none_of(nodes, [&](const AcGePoint2d& node) { return samePlace(end, node); }))
                nodes.push_back(kiv_Point3dTo2d(end));
}

bool FoldScreenArrayBase::UnitOverLay() const {
    for (auto unit = allUnits.begin(); unit != allUnits.end(); ++unit) {
        const AcGePoint2d start = kiv_Point3dTo2d(unit->startPt), end = kiv_Point3dTo2d(unit->endPt);
        const auto liesOnIt = [&](const SegUnit& other) {
            // The other unit may run the opposite way. Only the ends are compared, so an arc and a
            // straight unit between the same ends count as well.
            return (samePlace(other.startPt, start) && samePlace(other.endPt, end)) ||
                   (samePlace(other.startPt, end) && samePlace(other.endPt, start));
        };
        // Only later units are tried, so no unit is compared with itself.
        if (std::any_of(unit + 1, allUnits.end(), liesOnIt)) {
            acedAlert("有屏風重疊!");
            const TemporaryUcs world;
            kiv_GrdrawCircle(kiv_Point2dTo3d(kiv_MidPoint(start, end)), 600, true);
            kiv_PressKeyToGoon();
            return true;
        }
    }
    return false;
}

void FoldScreenArrayBase::StatisticOfConnect() {
    connStats.clear();
    for (const AcGePoint2d& node : nodes)
        connStats.push_back(connectionByShape(armsAt(node)));
}

void FoldScreenArrayBase::StatisticOfConnectStyle() {
    styleStats.clear();
    // Counts across all nodes, so the numbers of unnamed joints start again at 1 with each call.
    int unnamed = 0;
    for (const AcGePoint2d& node : nodes)
        styleStats.push_back(connectionByHeights(armsAt(node), unnamed));
}

void FoldScreenArrayBase::UnionConnectStyle() {
    styleUnion.clear();
    for (const tagFS_ConStyleData& joint : styleStats) {
        // Heights are stored from the highest down, so the order of the arms doesn't matter here.
        // A record starts with quantity 1: three equal joints leave one entry with 3.
        const auto same = std::ranges::find_if(styleUnion, [&](const tagFS_ConStyleData& other) {
            return sameText(other.connName, joint.connName) && other.unitNum == joint.unitNum &&
                   std::ranges::equal(other.heights, joint.heights, sameScreenHeight);
        });
        if (same == styleUnion.end())
            styleUnion.push_back(joint);
        else
            ++same->quantity;
    }
}

bool FoldScreenArrayBase::ElvaExpand(bool drawArrow, std::vector<ScrSegment>& segments,
                                     std::vector<int>& unitIndices, std::vector<bool>& forward) const {
    AcGePoint3d picked;
    // The records are looked up by the index of the node, so their numbers must match before the
    // user is asked.
    if (nodes.empty() || styleStats.size() != nodes.size() ||
        acedGetPoint("\n開始邊沿附近任意點一點:", picked) != RTNORM)
        return false;
    const AcGePoint2d near = kiv_Point3dTo2d(ucsToWorld(picked));
    const tagFS_ConStyleData& start = styleStats[nearestNode(near)];
    // A free end has a single unit, so the start of the walk is certain.
    if (start.connName != kFreeEnd) {
        acedAlert("請從邊沿開始!");
        return false;
    }

    const Passage first(allUnits, start.unitIndex[0], near);
    Passage passage = first;
    // No unit is passed more than twice, unless units lie on each other and the walk never comes back.
    for (size_t step = 0; step < 2 * allUnits.size(); ++step) {
        segments.push_back(allSegments[passage.unitIndex]);
        // Changes the copy in the result; allSegments stays as it was.
        if (!passage.forward)
            segments.back().ExchangeSide();
        unitIndices.push_back(passage.unitIndex);
        forward.push_back(passage.forward);
        // The walk started at a free end, so meeting its unit again means that it has come back.
        // Units 0, 1, 2 in a row are passed as 0, 1, 2, 2, 1, 0.
        if (step > 0 && passage.unitIndex == first.unitIndex) {
            if (drawArrow)
                drawStartArrow(first);
            return true;
        }
        const tagFS_ConStyleData& joint = styleStats[nearestNode(passage.to)];
        if (joint.connName == kInvalidConnection)
            break;
        std::vector<Passage> ways;
        // A valid joint has one to four units, so this stays within the array and finds at least
        // one way. The unit just passed is among them, which is how the walk turns round at a free
        // end.
        for (const int unit : std::span(joint.unitIndex).first(joint.unitNum))
            ways.emplace_back(allUnits, unit, passage.to);
        // The smallest turn is the way furthest to the right. Coming up the stem of a T, the
        // choice is -90, 90 or 180 degrees, and the right arm is taken.
        passage = std::ranges::min(ways, {}, [&](const Passage& way) { return passage.turnTo(way); });
    }
    // What was passed up to here stays in the three lists.
    acedAlert("有無效的連接!");
    return false;
}

bool FoldScreenArrayBase::samePlace(const AcGePoint3d& end, const AcGePoint2d& place) const {
    // Heights are ignored, and ends exactly tol apart don't meet.
    return kiv_Point3dTo2d(end).distanceTo(place) < tol;
}

std::vector<JointArm> FoldScreenArrayBase::armsAt(const AcGePoint2d& node) const {
    std::vector<JointArm> arms;
    // A unit gives one arm even if both its ends are at the node.
    for (size_t i = 0; i < allUnits.size(); ++i)
        if (const SegUnit& unit = allUnits[i]; samePlace(unit.startPt, node) || samePlace(unit.endPt, node))
            arms.push_back({int(i), kiv_GetSegUnitsDir(node, unit), unitHeights[i], unit.isArc});
    return arms;
}

size_t FoldScreenArrayBase::nearestNode(const AcGePoint2d& point) const {
    // Nodes mustn't be empty. The nearest one is taken however far away it is.
    return std::ranges::min_element(nodes, {},
                                    [&](const AcGePoint2d& node) { return node.distanceTo(point); }) -
           nodes.begin();
}
