#include "kivadd/boardshape/board_frame.h"

#include "kivadd/shell/drawing/coordinate_systems.h"

#include <algorithm>

AcGeMatrix3d FaceFrame::toWorld() const { return kiv_GetUcsMatrix(origin, origin + x, origin + y); }

bool asPoints(const std::optional<FaceFrame>& face, AcGePoint3d& origin, AcGePoint3d& xPoint,
              AcGePoint3d& yPoint, AcGePoint3d& outPoint) {
    if (face) {
        origin = face->origin;
        xPoint = origin + face->x;
        yPoint = origin + face->y;
        outPoint = origin + face->out;
    }
    return face.has_value();
}

AcGeMatrix3d BoardFrame::toWorld() const { return kiv_GetUcsMatrix(p0, p1, p2); }

BoardFrame BoardFrame::at(const AcGePoint3d& origin, const AcGeVector3d& length, const AcGeVector3d& width,
                          const AcGeVector3d& thickness, double L, double W, double H) {
    const auto along = [&](const AcGeVector3d& axis) { return origin + axis.normal() * 100; };
    return {origin, along(length), along(width), along(thickness), L, W, H};
}

std::pair<double, double> BoardFrame::reachAlong(const AcGeVector3d& direction) const {
    const double middleOfBoard = (middle() - AcGePoint3d()).dotProduct(direction);
    const double half =
        (std::abs(length().dotProduct(direction)) * L + std::abs(width().dotProduct(direction)) * W +
         std::abs(thickness().dotProduct(direction)) * H) /
        2;
    return {middleOfBoard - half, middleOfBoard + half};
}

double BoardFrame::distanceTo(const AcGePoint3d& point) const {
    AcGeVector3d away;
    for (const auto& [axis, size] :
         {std::pair(length(), L), std::pair(width(), W), std::pair(thickness(), H)}) {
        const double place = (point - p0).dotProduct(axis);
        away += axis * (place - std::clamp(place, 0.0, size));
    }
    return away.length();
}

std::optional<FaceFrame> BoardFrame::face(int number) const {
    const AcGeVector3d l = length() * L, w = width() * W, h = thickness() * H;
    switch (number) {
    case 1:
        return {{p0, l, h, -w}};
    case 2:
        return {{p0 + l, w, h, l}};
    case 3:
        return {{p0 + w, l, h, w}};
    case 4:
        return {{p0, w, h, -l}};
    case 5:
        return {{p0 + h, l, w, h}};
    case 6:
        return {{p0, l, w, -h}};
    case 7:
        return {{p0 + l / 2, w, h, l}};
    case 8:
        return {{p0 + w / 2, l, h, -w}};
    case 9:
        return {{p0 + h / 2, l, w, h}};
    default:
        return {};
    }
}

BoardFrame BoardFrame::reversed(AcGePoint3d BoardFrame::*onAxis, double size) const {
    const AcGeVector3d axis = this->*onAxis - p0;
    BoardFrame frame = movedBy(axis.normal() * size);
    frame.*onAxis = frame.p0 - axis;
    return frame;
}

double clearDistance(const BoardFrame& first, const BoardFrame& second) {
    return std::abs(second.nearFace().signedDistanceTo(first.p0)) - first.H;
}

BoardFrame GetBoardFrameTurnedLHW(const BoardFrame& frame) {
    return BoardFrame::at(frame.farFace().point, frame.length(), -frame.thickness(), frame.width(), frame.L,
                          frame.H, frame.W);
}

BoardFrame GetBoardFrameTurnedHLW(const BoardFrame& frame) {
    return BoardFrame::at(frame.farFace().point, -frame.thickness(), frame.width(), frame.length(), frame.H,
                          frame.W, frame.L);
}

BoardFrame withThicknessAlong(const AcGeVector3d& direction, const BoardFrame& frame) {
    const BoardFrame turned =
        frame.thickness().dotProduct(direction) < 0 ? frame.withThicknessReversed() : frame;
    return turned.handedness() < 0 ? turned.withLengthReversed() : turned;
}
