#include "app/object_snap.h"

#include "app/drawing_view.h"
#include "platform/editor/picking.h"
#include "platform/editor/variables.h"

#include <QLineF>

namespace {

constexpr int kReach = 10; // pixels

// Where only a middle will do, any place of its line stands for it.
bool snapToMiddle(DrawingView& view, QPoint pointer, SnapPoint& found,
                  const DrawingView::Places& alwaysCounts) {
    const std::vector<DrawingView::PlaceOnEntity> lines = view.linesNear(pointer, kReach, alwaysCounts);
    const auto nearest = std::ranges::min_element(lines, {}, [&](const DrawingView::PlaceOnEntity& line) {
        return QLineF(view.toScreen(line.point), pointer).length();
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
    if (modes == SnapPoint::Middle)
        return snapToMiddle(view, pointer, found, alwaysCounts);
    std::vector<SnapPoint> ends, middles, onLines;
    for (const DrawingView::PlaceOnEntity& line : view.linesNear(pointer, kReach, alwaysCounts)) {
        PickedEntity picked;
        if (!pickWithin(line.entity, line.point, picked))
            continue;
        ends.push_back({SnapPoint::End, picked.start});
        ends.push_back({SnapPoint::End, picked.end});
        middles.push_back({SnapPoint::Middle, picked.middle});
        onLines.push_back({SnapPoint::Nearest, line.point});
    }
    DrawingView::FrontDepths fronts;
    // The middle of a board's thickness lies beside both ends, which are mostly meant.
    for (const std::vector<SnapPoint>& candidates : {ends, middles, onLines}) {
        double nearest = kReach;
        for (const SnapPoint& place : candidates) {
            const double distance = QLineF(view.toScreen(place.point), pointer).length();
            if ((modes & place.kind) && distance < nearest &&
                (alwaysCounts(place.point) || !view.isHidden(place.point, fronts))) {
                nearest = distance;
                found = place;
            }
        }
        if (nearest < kReach)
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
