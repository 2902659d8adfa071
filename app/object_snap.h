#pragma once

#include "platform/geometry/points.h"

#include <QPoint>

#include <functional>

class DrawingView;

// A place of an entity that the pointer is drawn to.
struct SnapPoint {
    enum Kind { End = 1, Middle = 2, Nearest = 512 } kind = End; // as "osmode" counts them
    AcGePoint3d point;                                           // world
};

// The place near the pointer, of the kinds that "osmode" allows, that is seen or counts in any case. False
// when there is none.
bool snapAt(
    DrawingView& view, QPoint pointer, SnapPoint& found,
    const std::function<bool(const AcGePoint3d&)>& alwaysCounts = [](const AcGePoint3d&) { return false; });

// With the orthogonal mode on the pointer goes along one axis from the base point, the one that it is nearer
// to.
AcGePoint3d alongAxis(const AcGePoint3d& point, const AcGePoint3d& base);
