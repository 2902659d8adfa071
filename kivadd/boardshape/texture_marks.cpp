#include "kivadd/boardshape/texture_marks.h"

#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/editor/prompts.h"

#include <numbers>

using std::numbers::pi;

bool DragTMark(TMarkDrag mode, int colour, double x, double y, double length, double angle,
               AcGePoint3d& cursor) {
    constexpr int kWhite = 7;
    std::vector<AcGePoint3d> shown;
    auto show = [&](std::vector<AcGePoint3d> outline) {
        kiv_GR_Draw(LineChain::Joined, shown, 0);
        shown = std::move(outline);
        kiv_GR_Draw(LineChain::Joined, shown, colour ? colour : kWhite);
    };
    GrEvent event;
    while (acedGrRead(event)) {
        if (event.type == GrEvent::Pick)
            return true;
        if (event.type != GrEvent::Move)
            continue;
        cursor = event.point;
        if (mode == TMarkDrag::SizeAndAngle) {
            GetTMarkSizeAndAngle(x, y, cursor, length, angle);
        } else {
            x = cursor.x;
            y = cursor.y;
        }
        std::vector<AcGePoint3d> outline;
        for (const AcGePoint2d& p : GetTMarkOutline(x, y, length, angle))
            outline.push_back({p.x, p.y, 0});
        show(std::move(outline));
    }
    show({});
    return false;
}

void GetTMarkSizeAndAngle(double x0, double y0, AcGePoint3d& cursor, double& length, double& angle) {
    cursor.z = 0;
    const AcGeVector2d way{cursor.x - x0, cursor.y - y0};
    length = 2 * way.length();
    angle = way.angle();
    if (!kiv_GetOrthomode())
        return;
    // Halfway between two directions neither is meant.
    const double quarters = angle / (pi / 2), nearest = std::round(quarters);
    const bool between = std::abs(std::abs(quarters - nearest) - 0.5) < 1e-12;
    angle = between ? 0 : std::fmod(nearest, 4) * pi / 2;
}

std::vector<AcGePoint2d> GetTMarkOutline(double x, double y, double length, double angle) {
    const double half = length / 2, barb = length / 5;
    auto turned = [&](double along, double across) {
        return AcGePoint2d{x, y} + AcGeVector2d{along, across}.rotateBy(angle);
    };
    const AcGePoint2d tip = turned(half, 0);
    return {turned(-half, 0), tip, turned(half - barb, barb / 2), tip, turned(half - barb, -barb / 2)};
}
