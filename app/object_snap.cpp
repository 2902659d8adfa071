#include "app/object_snap.h"

#include "app/drawing_view.h"
#include "platform/editor/picking.h"
#include "platform/editor/variables.h"

#include <QLineF>

namespace {
constexpr int kReach = 10; // pixels
}

bool snapAt(DrawingView& view, QPoint pointer, SnapPoint& found) {
    const int modes = acedGetVar("osmode").toInt();
    if (!modes)
        return false;
    std::vector<SnapPoint> places, onLines;
    for (const DrawingView::LinePlace& line : view.linesNear(pointer, kReach)) {
        PickedEntity picked;
        if (!pickWithin(line.entity, line.point, picked))
            continue;
        places.insert(places.end(), {{SnapPoint::End, picked.start},
                                     {SnapPoint::End, picked.end},
                                     {SnapPoint::Middle, picked.middle}});
        onLines.push_back({SnapPoint::Nearest, line.point});
    }
    // Where only a middle will do, any place of its line stands for it.
    const double reach = modes == SnapPoint::Middle ? HUGE_VAL : kReach;
    // Ends and middles come before any place of a line.
    for (const std::vector<SnapPoint>& candidates : {places, onLines}) {
        double nearest = reach;
        for (const SnapPoint& place : candidates) {
            const double distance = QLineF(view.toScreen(place.point), pointer).length();
            if ((modes & place.kind) && distance < nearest && !view.isHidden(place.point)) {
                nearest = distance;
                found = place;
            }
        }
        if (nearest < reach)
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
