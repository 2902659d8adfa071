#pragma once

#include "kivadd/shell/texts.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/geometry/matrix.h"

// The tests' kitchens stand turned and far from the origin, and are told in their own coordinates.
inline const AcGeMatrix3d kKitchenPlace =
    AcGeMatrix3d::translation({50000, -70000, 0}) * AcGeMatrix3d::rotation(0.65, AcGeVector3d::kZAxis);

using Outline = std::vector<AcGePoint3d>;
using Widths = std::vector<std::vector<double>>; // of the cells, by segment

inline const Outline kStraight{{0, 0, 0}, {2000, 0, 0}};
inline const Outline kInside{{0, 0, 0}, {3000, 0, 0}, {3000, -2000, 0}};
inline const Outline kOutside{{0, 0, 0}, {3000, 0, 0}, {3000, 2000, 0}};

// The first segment is 550 deep and a second one 600. The cells are of boards, 670 high, with two doors.
template <class Run> Run runAlong(const Outline& outline, int corner, const Widths& widths) {
    Run run;
    for (const AcGePoint3d& point : outline)
        run.outline.push_back(kKitchenPlace * point);
    run.corners.assign(outline.size() - 2, {corner, 0});
    for (size_t i = 0; i < widths.size(); ++i) {
        run.depths.push_back(i == 0 ? 550 : 600);
        for (double width : widths[i]) {
            CabinetCell& cell = run.cells.emplace_back();
            cell.kind = CabinetCell::Boards;
            cell.topStyle = run.kind;
            cell.doorStyle = CabinetCell::TwoDoors;
            cell.segment = int(i);
            cell.width = width;
            cell.depth = run.depths[i];
        }
    }
    layOutCells(run);
    return run;
}

inline std::string rounded(double value) {
    return kiv_FtoS(std::round(value * 10) / 10 + 0.0, 1).toStdString();
}

// "x,y x,y …"
inline std::string inPlan(const std::vector<AcGePoint3d>& points) {
    std::string text;
    for (const AcGePoint3d& point : points) {
        const AcGePoint3d own = kKitchenPlace.inverse() * point;
        text += (text.empty() ? "" : " ") + rounded(own.x) + ',' + rounded(own.y);
    }
    return text;
}
