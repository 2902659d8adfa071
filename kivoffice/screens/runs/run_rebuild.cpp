/*
 * Finds the place of each segment along the centre line and builds the run there. PrepareObject
 * makes corners and segments first, then the cover over them, and closes the block with the line.
 * GetSegUnits uses the same places, so the statistics see the run where it is built. placeSegments
 * also sets baseZ and the column widths, so it has to run before anything that uses them.
 */
#include "kivoffice/screens/runs/fold_screen.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/geometry/curves.h"

#include <functional>
#include <numeric>
#include <utility>

// Where the segments of a run stand, and what is built there.

bool FoldScreen::IsSegNumValid(const CentreLine& line) const {
    if (std::ranges::any_of(segNumPerDir, [](int count) { return count < 1; })) {
        acedAlert("每個方向必須至少有一塊屏風!");
        return false;
    }
    // For example, counts of 3 and 2 need three entries in m_dirSegs and five segments. A mismatch
    // is refused without a message.
    return !segments.empty() && line.m_dirSegs.size() == segNumPerDir.size() + 1 &&
           std::accumulate(segNumPerDir.begin(), segNumPerDir.end(), size_t(0)) == segments.size();
}

// Another run is to meet this one there.
void FoldScreen::FitColumnWidths() {
    for (ScrSegment& segment : segments) {
        if (segment.isColumn())
            segment.width = H;
    }
}

std::vector<PlacedSegment> FoldScreen::placeSegments() {
    const CentreLine line = centreCurve ? ReadPath(*centreCurve) : CentreLine();
    if (!IsSegNumValid(line))
        return {};
    baseZ = line.z;
    // Before the walk, because the widths decide where the segments after a column stand.
    FitColumnWidths();
    return walkRun(line, segNumPerDir, segments, *this);
}

void FoldScreen::GetSegUnits(std::vector<SegUnit>& units) {
    // Cleared first, so a run that can't be placed leaves an empty list. Otherwise there is one
    // unit for each segment, columns included.
    units.clear();
    const auto onFeet = [this](const AcGePoint2d& point) {
        return AcGePoint3d{point.x, point.y, baseZ + elevation};
    };
    for (const PlacedSegment& place : placeSegments()) {
        units.push_back({onFeet(place.points.front()), onFeet(place.points.back()), place.direction.isArc,
                         onFeet(place.direction.centerPt), place.direction.arcDir});
    }
}

// A column is as high as the next screen, or else as the last one.
std::vector<double> FoldScreen::CalcUnitHeights() const {
    // Segments mustn't be empty here. If all are columns, the last one's own height is used.
    const auto last =
        std::find_if_not(segments.rbegin(), segments.rend(), std::mem_fn(&ScrSegment::isColumn));
    double height = getUnitheight(last == segments.rend() ? segments.back() : *last);
    std::vector<double> heights(segments.size());
    // Backwards, so that the next screen's height is known when a column is reached. Column, 1200,
    // column, 1500, column gives 1200, 1200, 1500, 1500, 1500.
    for (size_t i = segments.size(); i-- > 0;) {
        if (!segments[i].isColumn())
            height = getUnitheight(segments[i]);
        heights[i] = height;
    }
    return heights;
}

// The one step of PrepareObject in which the two series differ; FoldScreen1 overrides it.
void FoldScreen::MakeSegmentSolids(const PlanPoints& points, const ScrSegment& segment, double height) {
    solids().regularSegment(points, segment, height);
}

void FoldScreen1::MakeSegmentSolids(const PlanPoints& points, const ScrSegment& segment, double height) {
    solids().frameSegment(points, segment, height);
}

// The cover climbs the start of the run, follows the tops and comes down at the end. Where the height changes
// between two directions it is in two pieces, and the corner is as high as the lower screen.
void FoldScreen::makeCover(const std::vector<PlacedSegment>& placed, const std::vector<double>& heights) {
    constexpr double kSameHeight = 1e-6;
    std::vector<AcGePoint3d> path;
    const auto follow = [&](const PlanPoints& points, double z) {
        std::ranges::copy(PointsAtHeight(points, baseZ + z), std::back_inserter(path));
    };
    // Takes the points out of the path, so the next piece starts empty.
    const auto endPiece = [&] { solids().MakeOutCoverLoft(std::exchange(path, {})); };

    follow({placed.front().points.front()}, elevation);
    for (size_t i = 0; i < placed.size(); ++i) {
        // The path runs below the top of the screen by the thickness of the cover.
        const double top = heights[i] - outCoverThick;
        if (i > 0 && placed[i].beginsDirection) {
            const double before = heights[i - 1] - outCoverThick;
            // Downwards, from 1500 to 1200 with a cover of 20: the first piece drops from 1480 to
            // 1180 at the end of the old direction and stops. The next one begins with the corner
            // at 1180.
            if (top < before - kSameHeight) {
                follow({placed[i - 1].points.back()}, top);
                endPiece();
            }
            follow(placed[i].cornerBefore.centreArc, std::min(top, before));
            // Upwards, from 1200 to 1500: the first piece takes in the corner at 1180 and stops.
            // The next one starts at 1180 and climbs to 1480 at the new direction.
            if (top > before + kSameHeight) {
                endPiece();
                follow({placed[i].points.front()}, before);
            }
        }
        follow(placed[i].points, top);
    }
    follow({placed.back().points.back()}, elevation);
    endPiece();
}

void FoldScreen::PrepareObject() {
    const std::vector<PlacedSegment> placed = placeSegments();
    if (placed.empty())
        return;
    takeCoverSection();
    const std::vector<double> heights = CalcUnitHeights();
    for (size_t i = 0; i < placed.size(); ++i) {
        // The first place must have noCorner set, since there is no height before it.
        if (const ScreenCorner& corner = placed[i].cornerBefore; !corner.noCorner)
            solids().corner(corner.outerArc, std::min(heights[i - 1], heights[i]));
        MakeSegmentSolids(placed[i].points, segments[i], heights[i]);
    }
    makeCover(placed, heights);
    // After all solids and the cover, as the line has to be the last entity. It exists here,
    // because without it there would be no places.
    endBlockWith(AcDbCurve::create(*centreCurve));
}
