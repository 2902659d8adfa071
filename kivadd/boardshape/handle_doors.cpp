#include "kivadd/boardshape/board_solids.h"
#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/drawing/entity_makers.h"

#include <numbers>

namespace {

AcDbPolyline rectangle(double x1, double y1, double x2, double y2) {
    return AcDbPolyline({{{x1, y1}}, {{x2, y1}}, {{x2, y2}}, {{x1, y2}}}, true);
}

// Takes away the outline from `depth` below the door's front face upwards; all of the thickness from depth H
// on.
bool cut(AcDb3dSolid& door, AcDbPolyline outline, double depth, int dir, double H) {
    outline.elevation = std::max(H - depth, 0.0) * dir;
    auto cutter = RaiseCore(outline, dir * H);
    return cutter && door.booleanOper(AcDb::kBoolSubtract, *cutter);
}

// The finger pull and the slot of both kinds of door. The mouth of the pull widens with the radius of its
// corners.
bool cutHandle(AcDb3dSolid& solid, const HandleGroove& d, bool up, int dir, double L, double W, double H) {
    auto fromEdge = [&](double v) { return up ? W - v : v; };
    const double widening = (up ? -1 : 1) * (std::numbers::sqrt2 - 1);
    if (d.k >= H) // the slot would cut the door in two
        return false;
    if (d.h > 0) {
        AcDbPolyline groove({{{d.e - d.r, fromEdge(0)}, widening},
                             {{d.e, fromEdge(d.r)}},
                             {{d.e, fromEdge(d.g - d.r)}, -widening},
                             {{d.e + d.r, fromEdge(d.g)}},
                             {{d.e + d.f - d.r, fromEdge(d.g)}, -widening},
                             {{d.e + d.f, fromEdge(d.g - d.r)}},
                             {{d.e + d.f, fromEdge(d.r)}, widening},
                             {{d.e + d.f + d.r, fromEdge(0)}}},
                            true);
        if (!cut(solid, std::move(groove), d.h, dir, H))
            return false;
    }
    return d.k <= 0 || cut(solid, rectangle(-1, fromEdge(d.i + d.j), L + 1, fromEdge(d.i)), d.k, dir, H);
}

std::unique_ptr<AcDb3dSolid> panel(int dir, double L, double W, double H,
                                   const std::array<double, 4>& widths) {
    auto [w1, w2, w3, w4] = widths;
    return RaiseCore(rectangle(w4, w1, L - w2, W - w3), dir * H);
}

} // namespace

EntityList HandleDoorStyle::MakeDoor(int dir, double length, double width, double thickness,
                                     const std::array<double, 4>& widths) const {
    EntityList entities;
    auto door = panel(dir, length, width, thickness, widths);
    if (door && cutHandle(*door, *this, handleUp, dir, length, width, thickness))
        entities.push_back(std::move(door));
    return entities;
}

EntityList BdSty_HwithGlass::MakeDoor(int dir, double length, double width, double thickness,
                                      const std::array<double, 4>& widths) const {
    EntityList entities;
    const double right = length - c, top = width - b;
    if (right <= a || top <= d)
        return entities;
    auto door = panel(dir, length, width, thickness, widths);
    if (door && cut(*door, rectangle(a, d, right, top), thickness, dir, thickness) &&
        cutHandle(*door, *this, true, dir, length, width, thickness))
        entities.push_back(std::move(door));

    const double middle = thickness / 2;
    auto addGlass = [&](std::unique_ptr<AcDbEntity> entity, const char* layer) {
        DressGlass(*entity, layer);
        entities.push_back(std::move(entity));
    };
    auto pane = std::make_unique<AcDbFace>();
    const AcGePoint3d corners[] = {
        {a, d, middle}, {right, d, middle}, {right, top, middle}, {a, top, middle}};
    std::copy(std::begin(corners), std::end(corners), pane->vertices);
    addGlass(std::move(pane), kPaneLayer);
    auto frame = std::make_unique<AcDbPolyline>(rectangle(a, top, right, d));
    frame->elevation = middle;
    addGlass(std::move(frame), kGlassMarkLayer);
    for (auto& line : kiv_CreateGlassLines(corners[0], corners[2]))
        entities.push_back(std::move(line));
    return entities;
}

EntityList HandleDoorStyle::MakeCore(double t) const { return MakeDoor(1, L, W, H, {t, t, t, t}); }
EntityList BdSty_HwithGlass::MakeCore(double t) const { return MakeDoor(1, L, W, H, {t, t, t, t}); }
