#pragma once

// A curve taken apart into stretches that each follow one formula. For the sources of this folder; solids
// take their splines from here.

#include "platform/geometry/curves.h"

#include <Geom_Curve.hxx>
#include <Standard_Handle.hxx>

#include <algorithm>
#include <memory>

// Within this distance a point counts as lying on a curve.
inline constexpr double onCurve = 1e-6;
// Nearer than this, two points of a curve are one. A cut without width parts boards by 2e-6: that is still
// two.
inline constexpr double samePlace = 1e-8;

// A damaged file may hold any number: what lies farther out, or nowhere, is no part of a curve.
inline bool inSpace(std::initializer_list<double> numbers) {
    constexpr double limit = 1e12;
    return std::all_of(numbers.begin(), numbers.end(), [](double n) { return std::abs(n) < limit; });
}

class CurvePiece {
public:
    CurvePiece(double from, double to) : from(from), to(to) {}
    virtual ~CurvePiece() = default;

    double from, to; // in the curve's parameters

    virtual AcGePoint3d at(double param) const = 0;
    virtual AcGeVector3d derivative(double param) const = 0;
    virtual double length(double param) const = 0; // from the piece's start
    virtual double paramAtLength(double length) const = 0;
    virtual double closestParam(const AcGePoint3d& point) const = 0;
    virtual std::vector<AcGePoint3d> outermost() const = 0; // points whose box holds the piece
    // What the ray from the pole to the piece sweeps over, along the normal of its plane.
    virtual AcGeVector3d sweptArea(const AcGePoint3d& pole) const = 0;
    // The parameters between the steps, both ends included.
    virtual std::vector<double> divided(int stepsPerArc) const = 0;
    virtual Handle(Geom_Curve) geomCurve() const { return {}; } // none of a straight one

    AcGePoint3d start() const { return at(from); }
    AcGePoint3d end() const { return at(to); }
};

using CurvePieces = std::vector<std::unique_ptr<CurvePiece>>;

// Segments without length are left out; the parameters of the others stay what they are.
CurvePieces piecesOf(const Curve& curve);

// Of the plane that the points lie in if they lie in one; it faces up, and if it is upright to the front.
AcGeVector3d normalOf(const std::vector<AcGePoint3d>& points);

// A spline to and from Open CASCADE; a null handle when its numbers make none.
Handle(Geom_Curve) geomSpline(const SplineShape& spline);
SplineShape splineShape(const Handle(Geom_Curve) & curve);
