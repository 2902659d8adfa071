#include "app/object_snap.h"

#include "app/drawing_view.h"
#include "platform/editor/picking.h"
#include "platform/editor/variables.h"

namespace {

constexpr int kReach = 10; // pixels

// Where only a middle will do, any place of its line stands for it.
bool snapToMiddle(DrawingView& view, QPoint pointer, SnapPoint& found, const DrawingView::Places& counts) {
    const std::vector<DrawingView::PlaceOnEntity> lines = view.linesNear(pointer, kReach, counts);
    const auto nearest = std::ranges::min_element(lines, {}, [&](const DrawingView::PlaceOnEntity& line) {
        return view.nearness(line.point, pointer);
    });
    PickedEntity picked;
    if (nearest == lines.end() || !pickWithin(nearest->entity, nearest->point, picked))
        return false;
    found = {SnapPoint::Middle, picked.middle};
    return true;
}

} // namespace

bool snapAt(DrawingView& view, QPoint pointer, SnapPoint& found, const DrawingView::Places& alwaysCounts) {
    const int modes = acedGetVar("osmode").toInt();
    if (!modes)
        return false;
    const Cover cover = view.coverNear(pointer, kReach);
    const auto counts = [&](const AcGePoint3d& place) { return alwaysCounts(place) || !cover.hides(place); };
    if (modes == SnapPoint::Middle)
        return snapToMiddle(view, pointer, found, counts);
    std::vector<SnapPoint> ends, middles, onLines;
    for (const DrawingView::PlaceOnEntity& line : view.linesNear(pointer, kReach, counts)) {
        PickedEntity picked;
        if (!pickWithin(line.entity, line.point, picked))
            continue;
        ends.push_back({SnapPoint::End, picked.start});
        ends.push_back({SnapPoint::End, picked.end});
        middles.push_back({SnapPoint::Middle, picked.middle});
        onLines.push_back({SnapPoint::Nearest, line.point});
    }
    // The middle of a board's thickness lies beside both ends, which are mostly meant.
    for (const std::vector<SnapPoint>& candidates : {ends, middles, onLines}) {
        std::pair<double, double> nearest{kReach, 0};
        for (const SnapPoint& place : candidates) {
            const std::pair<double, double> distance = view.nearness(place.point, pointer);
            if ((modes & place.kind) && distance.first < kReach && distance < nearest &&
                counts(place.point)) {
                nearest = distance;
                found = place;
            }
        }
        if (nearest.first < kReach)
            return true;
    }
    return false;
}

AcGePoint3d alongAxis(const AcGePoint3d& point, const AcGePoint3d& base) {
    const AcGeVector3d way = point - base;
    const double x = std::abs(way.x), y = std::abs(way.y), z = std::abs(way.z);
    if (z > x && z > y)
        return {base.x, base.y, point.z};
    return x >= y ? AcGePoint3d{point.x, base.y, base.z} : AcGePoint3d{base.x, point.y, base.z};
}
