/*
 * Breaks a curve into pieces that answer the same questions: point, derivative, length, nearest
 * parameter, extent and swept area. piecesOf hands the shape to the take overload for its kind,
 * which appends pieces in order of their parameters and leaves out degenerate ones, so the run can
 * be empty or have gaps. Straight pieces and circles are mostly worked out by formula; ellipses
 * and splines lean on Open CASCADE. geomSpline and splineShape convert splines there and back.
 */
#include "platform/geometry/curve_pieces.h"

#include "platform/geometry/matrix.h"

#include <Bnd_Box.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAPI_ProjectPointOnCurve.hxx>
#include <GeomConvert.hxx>
#include <math.hxx>
#include <math_Vector.hxx>
#include <Standard_Failure.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <functional>

namespace {

constexpr double lengthAccuracy = 1e-9;

gp_Pnt toGeom(const AcGePoint3d& p) { return {p.x, p.y, p.z}; }
gp_Dir toGeom(const AcGeVector3d& v) { return {v.x, v.y, v.z}; }
AcGePoint3d fromGeom(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
AcGeVector3d fromGeom(const gp_Vec& v) { return {v.X(), v.Y(), v.Z()}; }

// Open CASCADE reports what it can't work out by throwing.
template <class Result> Result attempt(Result otherwise, const std::function<Result()>& work) {
    try {
        return work();
    } catch (const Standard_Failure&) {
        return otherwise;
    }
}

double curveLength(const Handle(Geom_Curve) & curve, double from, double to) {
    return attempt<double>(
        0, [&] { return GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(curve), from, to, lengthAccuracy); });
}

double curveParamAtLength(const Handle(Geom_Curve) & curve, double from, double length) {
    return attempt<double>(from, [&] {
        return GCPnts_AbscissaPoint(lengthAccuracy, GeomAdaptor_Curve(curve), length, from).Parameter();
    });
}

// Projection finds feet of perpendiculars, and there may be none within the range, or one farther
// off than an end. So the nearer end stands until a foot beats it.
double curveClosestParam(const Handle(Geom_Curve) & curve, double from, double to, const AcGePoint3d& point) {
    double best =
        curve->Value(from).Distance(toGeom(point)) <= curve->Value(to).Distance(toGeom(point)) ? from : to;
    return attempt<double>(best, [&] {
        GeomAPI_ProjectPointOnCurve foot(toGeom(point), curve, from, to);
        bool nearer =
            foot.NbPoints() > 0 && foot.LowerDistance() < curve->Value(best).Distance(toGeom(point));
        return nearer ? foot.LowerDistanceParameter() : best;
    });
}

class StraightPiece : public CurvePiece {
public:
    // One unit wide, so segment 2 of an outline runs from 2 to 3 and the derivative is simply b -
    // a.
    StraightPiece(const AcGePoint3d& a, const AcGePoint3d& b, double from)
        : CurvePiece(from, from + 1), a(a), b(b) {}

    // The end is b itself, since a + (b - a) may round to a neighbour of it.
    AcGePoint3d at(double param) const override { return param == to ? b : a + (b - a) * (param - from); }
    AcGeVector3d derivative(double) const override { return b - a; }
    double length(double param) const override { return (b - a).length() * (param - from); }
    double paramAtLength(double length) const override { return from + length / (b - a).length(); }

    double closestParam(const AcGePoint3d& point) const override {
        // The foot of the perpendicular as a share of the way: for a = (0, 0), b = (4, 0) and the
        // point (1, 3) it is 4 / 16 = 0.25. Shares outside 0 to 1 are held to the ends.
        double t = (b - a).dotProduct(point - a) / (b - a).dotProduct(b - a);
        return t < 0 ? from : t > 1 ? to : from + t;
    }

    std::vector<AcGePoint3d> outermost() const override { return {a, b}; }
    // The triangle between the pole and the piece. Summed over a closed run, what depends on the
    // pole cancels out.
    AcGeVector3d sweptArea(const AcGePoint3d& pole) const override {
        return (a - pole).crossProduct(b - pole) * 0.5;
    }
    std::vector<double> divided(int) const override { return {from, to}; }

private:
    AcGePoint3d a, b;
};

// center + x cos(angle) + y sin(angle), x and y square to each other: an arc of a circle or of an ellipse.
class RoundPiece : public CurvePiece {
public:
    // The range from and to holds the curve's parameters, which differ from the angles in an
    // outline. After a full turn the last point is a copy of the first, so the ring closes without
    // a gap.
    RoundPiece(const AcGePoint3d& center, const AcGeVector3d& x, const AcGeVector3d& y, double startAngle,
               double sweep, double from, double to)
        // Open CASCADE loses its way on angles a turn or more off.
        : CurvePiece(from, to), center(center), x(x), y(y),
          startAngle(std::fmod(std::fmod(startAngle, fullTurn) + fullTurn, fullTurn)), sweep(sweep),
          circular(std::abs(x.length() - y.length()) <= 1e-12 * x.length()), first(atAngle(startAngle)),
          last(sweep == fullTurn ? first : atAngle(startAngle + sweep)) {}

    // Curves are joined by their ends, so an outline's arc meets its vertices without rounding.
    void setEnds(const AcGePoint3d& a, const AcGePoint3d& b) {
        first = a;
        last = b;
    }

    AcGePoint3d at(double param) const override {
        return param == from ? first : param == to ? last : atAngle(angle(param));
    }

    AcGeVector3d derivative(double param) const override {
        double a = angle(param);
        // The factor is the change of angle per parameter: 1 for a plain arc, whose parameter is
        // the angle, and pi for a half circle in an outline.
        return (y * std::cos(a) - x * std::sin(a)) * (sweep / (to - from));
    }

    double length(double param) const override {
        double turned = angle(param) - startAngle;
        if (circular)
            return x.length() * turned;
        // The ellipse counts angles from its longer axis, so ours lose the shift on the way in and
        // paramAtLength adds it again on the way out.
        auto [ellipse, shift] = geomEllipse();
        return curveLength(ellipse, startAngle - shift, startAngle + turned - shift);
    }

    double paramAtLength(double length) const override {
        if (circular)
            return param(length / x.length());
        auto [ellipse, shift] = geomEllipse();
        return param(curveParamAtLength(ellipse, startAngle - shift, length) + shift - startAngle);
    }

    double closestParam(const AcGePoint3d& point) const override {
        // The turn from the start to the nearest point of the whole ring, between nothing and a full turn.
        double turned = std::fmod(nearestAngle(point) - startAngle, fullTurn);
        // fmod keeps the sign: on an arc from 350 degrees with a sweep of 20, a nearest angle of 5
        // gives -345, then 15, which lies on the arc.
        if (turned < 0)
            turned += fullTurn;
        if (turned <= sweep)
            return param(turned);
        return start().distanceTo(point) <= end().distanceTo(point) ? from : to;
    }

    std::vector<AcGePoint3d> outermost() const override {
        std::vector<AcGePoint3d> points{start(), end()};
        // Along each axis of space the ring turns back at two opposite angles.
        for (double extreme : {std::atan2(y.x, x.x), std::atan2(y.y, x.y), std::atan2(y.z, x.z)}) {
            // Begins at the first turning point that isn't before the start: for an extreme at 0
            // and a start at 100 degrees ceil gives 1, so 180.
            for (double a = extreme + std::ceil((startAngle - extreme) / std::numbers::pi) * std::numbers::pi;
                 a < startAngle + sweep; a += std::numbers::pi)
                points.push_back(atAngle(a));
        }
        return points;
    }

    AcGeVector3d sweptArea(const AcGePoint3d& pole) const override {
        // The integral in closed form: the center's share depends on the chord alone, and the
        // ring's share grows evenly with the angle. A full circle of radius 2 gives 4 * 2 pi / 2 =
        // 4 pi.
        return ((center - pole).crossProduct(end() - start()) + x.crossProduct(y) * sweep) * 0.5;
    }

    std::vector<double> divided(int steps) const override {
        std::vector<double> params;
        for (int i = 0; i <= steps; ++i)
            params.push_back(i == steps ? to : from + (to - from) * i / steps);
        return params;
    }

    Handle(Geom_Curve) geomCurve() const override {
        auto [ring, shift] = geomEllipse();
        if (sweep >= fullTurn - 1e-12)
            return ring;
        return new Geom_TrimmedCurve(ring, startAngle - shift, startAngle + sweep - shift);
    }

private:
    AcGePoint3d center;
    AcGeVector3d x, y;
    double startAngle, sweep; // the sweep is above zero: y points the way that the arc turns
    bool circular;
    // The constructor computes these with atAngle, so they must be declared after center, x and y.
    AcGePoint3d first, last;

    double angle(double param) const { return startAngle + sweep * (param - from) / (to - from); }
    // The inverse of angle. A turn by the whole sweep gives the end parameter without rounding, by
    // which at recognizes the end.
    double param(double turned) const { return turned == sweep ? to : from + (to - from) * turned / sweep; }
    AcGePoint3d atAngle(double a) const { return center + x * std::cos(a) + y * std::sin(a); }

    double nearestAngle(const AcGePoint3d& point) const {
        // On a circle the nearest point lies in the direction of the given one; on an ellipse it
        // needn't, so there it is searched for.
        if (circular)
            return std::atan2(y.dotProduct(point - center), x.dotProduct(point - center));
        auto [ellipse, shift] = geomEllipse();
        return curveClosestParam(ellipse, 0, fullTurn, point) + shift;
    }

    // The whole ring, and how far its own angles lag behind ours: there the longer axis comes first.
    std::pair<Handle(Geom_Curve), double> geomEllipse() const {
        gp_Dir normal = toGeom(x.crossProduct(y));
        if (circular)
            return {new Geom_Circle(gp_Ax2(toGeom(center), normal, toGeom(x)), x.length()), 0};
        // Geom_Ellipse wants the larger radius first.
        if (x.length() > y.length())
            return {new Geom_Ellipse(gp_Ax2(toGeom(center), normal, toGeom(x)), x.length(), y.length()), 0};
        // With y as the first axis the second is minus x. The ellipse's angle 0 is our 90 degrees,
        // hence the shift of a quarter turn.
        return {new Geom_Ellipse(gp_Ax2(toGeom(center), normal, toGeom(y)), y.length(), x.length()),
                std::numbers::pi / 2};
    }
};

// The curve must be a Geom_BSplineCurve underneath: outermost and divided cast it to one and work
// on its knots.
class SplinePiece : public CurvePiece {
public:
    explicit SplinePiece(const Handle(Geom_Curve) & curve)
        : CurvePiece(curve->FirstParameter(), curve->LastParameter()), curve(curve) {}

    AcGePoint3d at(double param) const override { return fromGeom(curve->Value(param)); }
    AcGeVector3d derivative(double param) const override { return fromGeom(curve->DN(param, 1)); }
    double length(double param) const override { return curveLength(curve, from, param); }
    double paramAtLength(double length) const override { return curveParamAtLength(curve, from, length); }
    double closestParam(const AcGePoint3d& point) const override {
        return curveClosestParam(curve, from, to, point);
    }

    // Gives two corners of the bounding box, which needn't lie on the curve.
    std::vector<AcGePoint3d> outermost() const override {
        return attempt<std::vector<AcGePoint3d>>({start(), end()}, [&]() -> std::vector<AcGePoint3d> {
            const Handle(Geom_BSplineCurve) spline = Handle(Geom_BSplineCurve)::DownCast(curve);
            Bnd_Box box;
            for (double param : divided(1))
                box.Add(spline->Value(param));
            // Of several spans at once Open CASCADE misses some peaks. A span stays between its control
            // points, so most can't lead out of the box.
            int last = 0;
            for (int knot = 1; knot < spline->LastUKnotIndex(); ++knot) {
                // Counts the knots, repeats included, up to the start of the span, which is also
                // the number of the span's last control point. A cubic with multiplicities 4 1 4
                // has points 1 to 4 on its first span and 2 to 5 on the second.
                last += spline->Multiplicity(knot);
                bool leadsOut = false;
                // Before the curve's own start there are too few knots: the number begins at 0 or
                // less, and the span is passed over.
                for (int pole = last - spline->Degree(); pole > 0 && pole <= last; ++pole)
                    leadsOut |= box.IsOut(spline->Pole(pole));
                if (leadsOut)
                    BndLib_Add3dCurve::AddOptimal(GeomAdaptor_Curve(spline), spline->Knot(knot),
                                                  spline->Knot(knot + 1), 1e-7, box);
            }
            // Otherwise the corners would include the gap that AddOptimal adds for its tolerance.
            box.SetGap(0);
            return {fromGeom(box.CornerMin()), fromGeom(box.CornerMax())};
        });
    }

    AcGeVector3d sweptArea(const AcGePoint3d& pole) const override {
        // Twelve points are exact up to degree 23. On a span of degree n without weights, the
        // product of point and derivative has at most degree 2n - 1.
        constexpr int order = 12; // exact for the spans of every degree in use
        math_Vector nodes(1, order), weights(1, order);
        math::GaussPoints(order, nodes);
        math::GaussWeights(order, weights);
        std::vector<double> spans = divided(1);
        AcGeVector3d sum;
        for (size_t i = 1; i < spans.size(); ++i) {
            // Gauss nodes lie between -1 and 1; on a span from 2 to 6, half is 2 and middle 4,
            // which maps them onto it.
            double half = (spans[i] - spans[i - 1]) / 2, middle = (spans[i] + spans[i - 1]) / 2;
            for (int k = 1; k <= order; ++k) {
                double param = middle + half * nodes(k);
                sum += (at(param) - pole).crossProduct(derivative(param)) * (weights(k) * half / 2);
            }
        }
        return sum;
    }

    std::vector<double> divided(int steps) const override {
        Handle(Geom_BSplineCurve) spline = Handle(Geom_BSplineCurve)::DownCast(curve);
        std::vector<double> params{from};
        // Steps count per span, so crowded knots give closer parameters: knots 0, 1, 4 and two
        // steps make 0, 0.5, 1, 2.5, 4.
        for (int i = spline->FirstUKnotIndex(); i < spline->LastUKnotIndex(); ++i) {
            double first = spline->Knot(i), width = spline->Knot(i + 1) - first;
            for (int k = 1; k <= steps; ++k)
                params.push_back(k == steps ? first + width : first + width * k / steps);
        }
        return params;
    }

    Handle(Geom_Curve) geomCurve() const override { return curve; }

private:
    Handle(Geom_Curve) curve;
};

void addStraight(CurvePieces& pieces, const AcGePoint3d& a, const AcGePoint3d& b, double from) {
    // Keeps out pieces without length, by which StraightPiece divides. The segments that follow
    // keep their numbers, so parameters still match the vertices.
    if (inSpace({a.x, a.y, a.z, b.x, b.y, b.z}) && a.distanceTo(b) > AcGeTol{}.equalPoint)
        pieces.push_back(std::make_unique<StraightPiece>(a, b, from));
}

void addRound(CurvePieces& pieces, const AcGePoint3d& center, const AcGeVector3d& x, const AcGeVector3d& y,
              double startAngle, double endAngle) {
    if (endAngle <= startAngle) // as in "from 350 to 10 degrees"
        endAngle += fullTurn;
    // More than one turn is cut to one. An end that lies a turn or more before the start, as in 0
    // to -540 degrees, is still not above it here, and no piece is made.
    endAngle = std::min(endAngle, startAngle + fullTurn);
    double radius = std::min(x.length(), y.length());
    if (inSpace({center.x, center.y, center.z, x.length(), y.length(), startAngle}) &&
        endAngle > startAngle && radius > AcGeTol{}.equalPoint)
        pieces.push_back(std::make_unique<RoundPiece>(center, x, y, startAngle, endAngle - startAngle,
                                                      startAngle, endAngle));
}

void take(CurvePieces& pieces, const LineShape& line) {
    addStraight(pieces, line.startPoint, line.endPoint, 0);
}

void take(CurvePieces& pieces, const ArcShape& arc) {
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(arc.normal);
    addRound(pieces, arc.center, plane.axis(0) * arc.radius, plane.axis(1) * arc.radius, arc.startAngle,
             arc.endAngle);
}

void take(CurvePieces& pieces, const EllipseShape& ellipse) {
    AcGeVector3d minor = ellipse.normal.normal().crossProduct(ellipse.majorAxis) * ellipse.radiusRatio;
    addRound(pieces, ellipse.center, ellipse.majorAxis, minor, ellipse.startAngle, ellipse.endAngle);
}

void take(CurvePieces& pieces, const SplineShape& spline) {
    if (Handle(Geom_Curve) curve = geomSpline(spline); !curve.IsNull())
        pieces.push_back(std::make_unique<SplinePiece>(curve));
}

void take(CurvePieces& pieces, const OutlineShape& outline) {
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(outline.normal);
    auto world = [&](const AcGePoint2d& p) { return plane * AcGePoint3d{p.x, p.y, outline.elevation}; };
    size_t count = outline.vertices.size();
    // Adding on the left instead of subtracting from count keeps an open outline without vertices
    // out of the loop, where count - 1 would wrap round. Four vertices give three segments when
    // open and four when closed.
    for (size_t i = 0; i + !outline.closed < count; ++i) {
        const OutlineShape::Vertex &a = outline.vertices[i], &b = outline.vertices[(i + 1) % count];
        BulgeArc arc;
        if (!bulgeArc(a.point, b.point, a.bulge, arc)) {
            addStraight(pieces, world(a.point), world(b.point), double(i));
            continue;
        }
        AcGePoint3d center = world(arc.center);
        // This axis leads to the first vertex, so the angle starts at 0. The other is turned over
        // for a clockwise arc, because RoundPiece needs a sweep above zero.
        AcGeVector3d x = world(a.point) - center;
        AcGeVector3d y = plane.axis(2).crossProduct(x) * (arc.sweep > 0 ? 1 : -1);
        if (!inSpace({center.x, center.y, center.z}) || x.length() <= AcGeTol{}.equalPoint)
            continue;
        auto piece = std::make_unique<RoundPiece>(center, x, y, 0, std::abs(arc.sweep), double(i), i + 1.0);
        piece->setEnds(world(a.point), world(b.point));
        pieces.push_back(std::move(piece));
    }
}

void take(CurvePieces& pieces, const PathShape& path) {
    size_t count = path.vertices.size();
    for (size_t i = 0; i + !path.closed < count; ++i)
        addStraight(pieces, path.vertices[i], path.vertices[(i + 1) % count], double(i));
}

} // namespace

CurvePieces piecesOf(const Curve& curve) {
    CurvePieces pieces;
    std::visit([&](const auto& shape) { take(pieces, shape); }, curve.shape);
    return pieces;
}

Handle(Geom_Curve) geomSpline(const SplineShape& spline) {
    int points = int(spline.controlPoints.size());
    bool weighted = !spline.weights.empty();
    // A cubic with 4 points needs 4 + 3 + 1 = 8 knots. Empty weights stand for 1 at each point.
    if (spline.degree < 1 || points <= spline.degree ||
        int(spline.knots.size()) != points + spline.degree + 1 ||
        (weighted && int(spline.weights.size()) != points))
        return {};
    bool sound = std::all_of(spline.controlPoints.begin(), spline.controlPoints.end(),
                             [](const AcGePoint3d& p) {
                                 return inSpace({p.x, p.y, p.z});
                             }) &&
                 std::all_of(spline.knots.begin(), spline.knots.end(), [](double k) { return inSpace({k}); });
    if (!sound)
        return {};

    constexpr double sameKnot = 1e-12;
    const auto weight = [&](int i) { return weighted ? spline.weights[i] : 1; };
    std::vector<gp_Pnt> poles;
    std::vector<double> weights, knots;
    std::vector<int> counts;
    double scale = 1;
    for (int i = 0; i < int(spline.knots.size()); ++i) {
        double knot = spline.knots[i];
        // Some programs write a bend twice, as the end of one part and the beginning of the next. Its knot
        // then counts once more than Open CASCADE takes.
        if (i > spline.degree && i < points && spline.knots[i + spline.degree] <= knot + sameKnot) {
            if (spline.controlPoints[i].distanceTo(spline.controlPoints[i - 1]) <= onCurve && weight(i) > 0) {
                // The rest is scaled so that the second part starts with the weight at which the
                // first ended; a common factor doesn't change its shape. Where 1 meets 2 and then
                // 4, the scale is 0.5: the 2 would be 1 and is dropped with its knot, and the 4
                // becomes 2.
                scale *= weight(i - 1) / weight(i);
                continue;
            }
            // For degree 2 and knots 0 0 0 1 1 1 2 2 2 the first 1 becomes 0.999999. That leaves 1
            // twice, as often as the degree allows inside a curve.
            knot -= (knot - knots.back()) * 1e-6; // parts that lie apart: a straight line leads across
        }
        if (i < points) {
            poles.push_back(toGeom(spline.controlPoints[i]));
            weights.push_back(weight(i) * scale);
        }
        // Open CASCADE takes distinct knots with their counts: 0 0 0 1 1 1 becomes 0 1 with 3 3.
        if (!knots.empty() && knot <= knots.back() + sameKnot) {
            ++counts.back();
        } else {
            knots.push_back(knot);
            counts.push_back(1);
        }
    }
    return attempt<Handle(Geom_Curve)>({}, [&]() -> Handle(Geom_Curve) {
        const int poleCount = int(poles.size()), knotCount = int(knots.size());
        // The arrays are views of the vectors' memory, which must therefore last until the
        // constructor has copied them.
        Handle(Geom_BSplineCurve) curve =
            new Geom_BSplineCurve(TColgp_Array1OfPnt(poles.front(), 1, poleCount),
                                  TColStd_Array1OfReal(weights.front(), 1, poleCount),
                                  TColStd_Array1OfReal(knots.front(), 1, knotCount),
                                  TColStd_Array1OfInteger(counts.front(), 1, knotCount), spline.degree);
        // Some knots are accepted and yet give no curve: only drawing it tells.
        for (double param : SplinePiece(curve).divided(2))
            curve->Value(param);
        return curve;
    });
}

SplineShape splineShape(const Handle(Geom_Curve) & curve) {
    Handle(Geom_BSplineCurve) source = GeomConvert::CurveToBSplineCurve(curve);
    // A periodic spline doesn't follow the rule of points + degree + 1 knots that geomSpline asks
    // for.
    if (source->IsPeriodic())
        source->SetNotPeriodic();
    SplineShape spline;
    spline.degree = source->Degree();
    for (int i = 1; i <= source->NbPoles(); ++i) {
        spline.controlPoints.push_back(fromGeom(source->Pole(i)));
        if (source->IsRational())
            spline.weights.push_back(source->Weight(i));
    }
    // Writes a knot out as often as it counts, the form that geomSpline reads: 0 1 with 3 3
    // becomes 0 0 0 1 1 1.
    for (int i = 1; i <= source->NbKnots(); ++i)
        spline.knots.insert(spline.knots.end(), source->Multiplicity(i), source->Knot(i));
    return spline;
}
