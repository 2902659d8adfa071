#pragma once

#include "kivadd/export.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"

#include <optional>
#include <utility>

// Frames of boards that have been turned and moved, or rounded by another program, often agree no better than
// this.
constexpr AcGeTol kAligned{1e-6, 1e-5};

// A face of a board: one of its corners, from there its two edges, and a way out of the board.
struct KIVADD_API FaceFrame {
    AcGePoint3d origin;
    AcGeVector3d x, y, out;

    AcGeMatrix3d toWorld() const; // the third coordinate is the height above x and y, whichever side is out
    AcGePlane plane() const { return {origin, out.normal()}; }
};

// As points, for the functions that other modules call. False, and no change, when there is no face.
bool asPoints(const std::optional<FaceFrame>& face, AcGePoint3d& origin, AcGePoint3d& xPoint,
              AcGePoint3d& yPoint, AcGePoint3d& outPoint);

// The box of a board, seen from one of its corners: the origin, a point along the length, the width and the
// thickness, and the sizes in these directions.
struct KIVADD_API BoardFrame {
    AcGePoint3d p0, p1, p2, p3;
    double L = 0, W = 0, H = 0;

    static BoardFrame at(const AcGePoint3d& origin, const AcGeVector3d& length, const AcGeVector3d& width,
                         const AcGeVector3d& thickness, double L, double W, double H);

    // Unit vectors
    AcGeVector3d length() const { return (p1 - p0).normal(); }
    AcGeVector3d width() const { return (p2 - p0).normal(); }
    AcGeVector3d thickness() const { return (p3 - p0).normal(); }

    // 1 for a right-handed frame with right angles, -1 for a left-handed one, 0 for one that spans no space.
    double handedness() const { return length().crossProduct(width()).dotProduct(thickness()); }

    // From coordinates along length and width; the third one is right-handed, even when the frame isn't.
    AcGeMatrix3d toWorld() const;

    // Faces 1 to 6, and the middle planes across length (7), width (8) and thickness (9)
    std::optional<FaceFrame> face(int number) const;
    // The large faces: through the origin, and one thickness further. Both look along the thickness.
    AcGePlane nearFace() const { return {p0, thickness()}; }
    AcGePlane farFace() const { return {p0 + thickness() * H, thickness()}; }
    AcGePoint3d farCorner() const { return p0 + length() * L + width() * W + thickness() * H; }
    AcGePoint3d middle() const { return p0 + (length() * L + width() * W + thickness() * H) / 2; }
    std::pair<double, double> reachAlong(const AcGeVector3d& direction) const; // from the world's origin
    double distanceTo(const AcGePoint3d& point) const;                         // 0 within the board

    BoardFrame movedBy(const AcGeVector3d& way) const {
        return {p0 + way, p1 + way, p2 + way, p3 + way, L, W, H};
    }
    // The same box, seen from the other end of one axis.
    BoardFrame withLengthReversed() const { return reversed(&BoardFrame::p1, L); }
    BoardFrame withWidthReversed() const { return reversed(&BoardFrame::p2, W); }
    BoardFrame withThicknessReversed() const { return reversed(&BoardFrame::p3, H); }

private:
    BoardFrame reversed(AcGePoint3d BoardFrame::*onAxis, double size) const;
};

// Between two parallel frames whose thickness points from the first to the second.
KIVADD_API double clearDistance(const BoardFrame& first, const BoardFrame& second);

// The same box with its width, or its length, taken as its thickness.
KIVADD_API BoardFrame GetBoardFrameTurnedLHW(const BoardFrame& frame);
KIVADD_API BoardFrame GetBoardFrameTurnedHLW(const BoardFrame& frame);

// The same box, right-handed, with the same direction of the width and its thickness on the side given.
KIVADD_API BoardFrame withThicknessAlong(const AcGeVector3d& direction, const BoardFrame& frame);
