#include "kivadd/boardshape/texture_marks.h"

#include "kivadd/commands.h"

bool DragTMark(TMarkDrag, int, double, double, double, double, AcGePoint3d&) { return false; }
void GetTMarkSizeAndAngle(double, double, AcGePoint3d&, double&, double&) {}

std::vector<AcGePoint2d> GetTMarkOutline(double x, double y, double length, double angle) {
    const double half = length / 2, barb = length / 5;
    auto turned = [&](double along, double across) {
        return AcGePoint2d{x, y} + AcGeVector2d{along, across}.rotateBy(angle);
    };
    const AcGePoint2d tip = turned(half, 0);
    return {turned(-half, 0), tip, turned(half - barb, barb / 2), tip, turned(half - barb, -barb / 2)};
}

void commands::TMark() {}
void commands::DelTMark() {}
void commands::HideTMark() {}
void commands::ViewTMark() {}
