#include "kivadd/boardshape/board_solids.h"
#include "kivadd/boardshape/board_styles.h"
#include "kivadd/shell/drawing/entity_makers.h"

#include <numbers>

// The thickness of a door may run downwards: then it is below 0 here.

namespace {

AcDbPolyline rectangle(double x1, double y1, double x2, double y2) {
    return AcDbPolyline({{{x1, y1}}, {{x2, y1}}, {{x2, y2}}, {{x1, y2}}}, true);
}

// The finger pull and the slot of both kinds of door. The mouth of the pull widens with the radius of its
// corners.
std::vector<MilledArea> handleOf(const HandleGroove& d, bool up, double L, double W) {
    auto fromEdge = [&](double v) { return up ? W - v : v; };
    const double widening = (up ? -1 : 1) * (std::numbers::sqrt2 - 1);
    std::vector<MilledArea> areas;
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
        areas.push_back({std::move(groove), d.h});
    }
    if (d.k > 0)
        areas.push_back({rectangle(-1, fromEdge(d.i + d.j), L + 1, fromEdge(d.i)), d.k});
    return areas;
}

// All of the thickness from depth H on
bool cut(AcDb3dSolid& door, MilledArea area, double H) {
    area.outline.elevation = std::copysign(std::max(std::abs(H) - area.depth, 0.0), H);
    auto cutter = RaiseCore(area.outline, H);
    return cutter && door.booleanOper(AcDb::kBoolSubtract, *cutter);
}

// Nothing is left of a door that its slot would cut in two.
void mill(EntityList& door, const std::vector<MilledArea>& areas, double slot, double H) {
    std::erase_if(door, [&](const auto& core) {
        return slot >= std::abs(H) || !std::ranges::all_of(areas, [&](const MilledArea& area) {
                   return cut(*AsSolid(core), area, H);
               });
    });
}

template <class Door>
EntityList doorOf(Door style, int dir, double L, double W, double H, const std::array<double, 4>& widths) {
    const auto [w1, w2, w3, w4] = widths;
    style.SetBoardDim(L, W, dir * H);
    EntityList door;
    if (auto panel = RaiseCore(rectangle(w4, w1, L - w2, W - w3), dir * H))
        door.push_back(std::move(panel));
    style.finishCore(door);
    return door;
}

} // namespace

EntityList HandleDoorStyle::MakeDoor(int dir, double length, double width, double thickness,
                                     const std::array<double, 4>& widths) const {
    return doorOf(*this, dir, length, width, thickness, widths);
}

EntityList BdSty_HwithGlass::MakeDoor(int dir, double length, double width, double thickness,
                                      const std::array<double, 4>& widths) const {
    return doorOf(*this, dir, length, width, thickness, widths);
}

std::vector<MilledArea> HandleDoorStyle::milledAreas() const { return handleOf(*this, handleUp, L, W); }

void HandleDoorStyle::finishCore(EntityList& door) const { mill(door, milledAreas(), k, H); }

std::vector<MilledArea> BdSty_HwithGlass::milledAreas() const {
    std::vector<MilledArea> areas = handleOf(*this, true, L, W);
    areas.insert(areas.begin(), {rectangle(a, d, L - c, W - b), std::abs(H), true});
    return areas;
}

void BdSty_HwithGlass::finishCore(EntityList& door) const {
    const double right = L - c, top = W - b, middle = std::abs(H) / 2;
    if (right <= a || top <= d)
        return door.clear();
    mill(door, milledAreas(), k, H);

    auto addGlass = [&](std::unique_ptr<AcDbEntity> entity, const char* layer) {
        DressGlass(*entity, layer);
        door.push_back(std::move(entity));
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
        door.push_back(std::move(line));
}
