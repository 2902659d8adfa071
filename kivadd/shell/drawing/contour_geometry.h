#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/curves.h"

#include <memory>
#include <optional>
#include <vector>

class AcDbCurve;
class AcDbPolyline;

// Turns curves that the user drew into outlines in board coordinates: lower left corner at the origin,
// counter-clockwise, first point repeated, arcs divided into so many steps. The curves stay as they are.

// A copy, arcs and all, as the world sees it from above, whichever way the polyline's own plane faces.
KIVADD_API std::unique_ptr<AcDbPolyline> seenFromAbove(const AcDbPolyline& polyline);

// The curve with the last segment that somebody in a hurry has left out.
Curve withLastSegment(Curve curve);
// The same, without small steps if it crosses itself at them; nothing when it encloses no area.
KIVADD_API std::optional<Curve> closedOutline(const Curve& curve);

// An outline with its arcs, counter-clockwise and seen from above: each segment is an edge, and they follow
// each other as bands count them.
Curve edgeByEdge(const Curve& curve);

// The curve scaled to a length and width, in straight steps unless it has that size already. Nothing when it
// encloses nothing.
KIVADD_API std::optional<Curve> scaledOutline(const Curve& curve, double length, double width, int arcSteps);

// The curve at its own size or scaled to a length and width, which become the size that it got. Null when it
// encloses nothing.
KIVADD_API std::unique_ptr<AcDbPolyline> fittedOutline(const Curve& curve, bool keepSize, double& length,
                                                       double& width, int arcSteps);

// The same as an open path that starts in the middle of its first edge, moved inwards by the width of a band.
// Without a band a curve that keeps its size is taken as it is.
KIVADD_API std::unique_ptr<AcDbCurve> bandPath(const Curve& curve, bool keepSize, double& length,
                                               double& width, std::optional<double> band, int arcSteps);

// The same as points, each with a mark that tells a true vertex from a step of an arc. `corner` is where the
// curve's own lower left corner was. False for what isn't an outline.
KIVADD_API bool contourPoints(const Curve& curve, bool keepSize, double& length, double& width, int arcSteps,
                              std::vector<AcGePoint3d>& points, std::vector<bool>& isVertex,
                              AcGePoint3d* corner = nullptr);

// The section of an edge band that the user drew, and how it lies against the edge of a board.
struct EdgeProfile {
    enum class Scale { None = 0, ToBoardThickness = 1, ToBandHeight = 3 };

    Curve curve;
    bool atCorner = true;
    const AcGePoint3d* basePoint = nullptr; // counts when the profile isn't placed by its corner
    Scale scale = Scale::None;
    double bandHeight = 0;
    double boardThickness = 0;
    int arcSteps = 12;
    bool centred = false;
    bool fromBottom = false;
    bool mirror = false;
};

// The section in the frame of the edge: x = 0 is the edge, y runs from the bottom face to the top face.
KIVADD_API std::unique_ptr<AcDbPolyline> GetSelfDefEdgeLine(const EdgeProfile& profile);

// For other modules; nothing here calls these.

// A copy without repeated vertices, which aren't counted.
KIVADD_API std::unique_ptr<AcDbPolyline> kiv_CopyAcDbPolyline(AcDbObjectId polyline, int& vertexCount,
                                                              bool toWorld);
KIVADD_API std::vector<AcGePoint3d> kiv_GetPlinePoints(AcDbObjectId curve, int arcSteps);
// As fittedOutline, bandPath and contourPoints, for a curve of the drawing; a path is put there too.
KIVADD_API std::unique_ptr<AcDbPolyline> kiv_ScaleCurve(AcDbObjectId curve, bool keepSize, double length,
                                                        double width, int arcSteps, double& lengthOut,
                                                        double& widthOut);
KIVADD_API bool kiv_GetOwnDrawPathId(AcDbObjectId curve, bool keepSize, double length, double width,
                                     bool offset, double distance, int arcSteps, AcDbObjectId& path,
                                     double& lengthOut, double& widthOut, AcGePoint3d& corner);
KIVADD_API bool kiv_GetSelfDefContourVertex(AcDbObjectId polyline, bool keepSize, double length, double width,
                                            int arcSteps, bool atOrigin, double& lengthOut, double& widthOut,
                                            std::vector<AcGePoint3d>& points, std::vector<bool>& isVertex);
