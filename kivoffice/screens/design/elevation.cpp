#include "kivoffice/screens/design/elevation.h"

#include <algorithm>

namespace {

constexpr int kSideMargin = 15, kRoomAbove = 36, kRoomBelow = 18; // for the texts
constexpr int kLeastMargins = 20;                                 // less than that is scrolled
constexpr double kMostPixels = 1e9;                               // a scroll bar counts in whole numbers

} // namespace

Elevation::Elevation(const RunDraft& draft, QSize picture) : draft(draft), picture(picture) {
    double highest = 1;
    for (const int screen : draft.screens())
        highest = std::max(highest, draft.height(screen));
    scale = (picture.height() - kRoomAbove - kRoomBelow) / highest;

    const double floor = picture.height() - kRoomBelow;
    double x = kSideMargin;
    for (int i = 0; i < std::ssize(draft.segments); ++i) {
        const QSizeF size(pixels(draft.segments[i].width), pixels(draft.height(i)));
        boxes.emplace_back(QPointF(x, floor - size.height()), size);
        x += size.width();
    }
}

int Elevation::lastScrollPosition() const {
    const double beyond = std::min(pixels(draft.width()), kMostPixels) - picture.width();
    return beyond + kLeastMargins > 0 ? int(beyond + 2 * kSideMargin) : 0;
}

std::vector<QRectF> Elevation::layerBoxes(int screen) const {
    std::vector<QRectF> layers;
    const QRectF whole = box(screen);
    double bottom = whole.bottom() - pixels(draft.sizes.bottomCoverH);
    for (const ScrLay& layer : draft.segments[screen].side1) {
        layers.emplace_back(whole.left(), bottom - pixels(layer.height), whole.width(), pixels(layer.height));
        bottom -= pixels(layer.height + draft.sizes.bdDist);
    }
    return layers;
}

ElevationPick Elevation::segmentAt(QPointF point) const {
    const auto hit = std::ranges::find_if(boxes, [&](const QRectF& box) {
        return point.x() >= box.left() && point.x() < box.right() && point.y() >= box.top();
    });
    return hit == boxes.end() ? ElevationPick() : ElevationPick{int(hit - boxes.begin())};
}

ElevationPick Elevation::layerAt(QPointF point) const {
    const ElevationPick hit = segmentAt(point);
    const std::vector<QRectF> layers = hit ? layerBoxes(hit.segment) : std::vector<QRectF>();
    if (layers.empty() || point.y() > layers.front().bottom())
        return {};
    const auto layer =
        std::ranges::find_if(layers, [&](const QRectF& box) { return point.y() >= box.top(); });
    return layer == layers.end() ? ElevationPick() : ElevationPick{hit.segment, int(layer - layers.begin())};
}
