#pragma once

#include "platform/drawing/entity.h"

#include <map>

// The entity if it is of that kind, otherwise null.
template <class T> const T* as(const AcDbEntity& entity) {
    return entity.isKindOf(T::GetThisClass()) ? static_cast<const T*>(&entity) : nullptr;
}

// How lines are drawn. Edges are those of surfaces, in the surface's colour; soft ones, where two surfaces
// meet without a crease, and lines inside of a body are left out where surfaces are shown. A dot is a line
// from a point to itself, which is seen at any distance. The strokes that mark glass are seen inside of it.
struct Ink {
    enum Stroke { Plain, Dashed, Edge, SoftEdge, Inner, Dot, InGlass };
    unsigned colour = 0; // 0xRRGGBB
    Stroke stroke = Plain;
    auto operator<=>(const Ink&) const = default;
};

// How surfaces are drawn. Texts are as bright as lines, whatever the light; glass shows what is behind it.
struct Paint {
    unsigned colour = 0;
    bool isLit = true;
    bool isGlass = false;
    auto operator<=>(const Paint&) const = default;
};

struct Surface {
    std::vector<AcGePoint3d> points;
    std::vector<AcGeVector3d> normals; // one a point; none of a text, which no light falls on
    std::vector<int> triangles;        // three places each
};

using Lines = std::map<Ink, std::vector<AcGePoint3d>>; // two points each
using Surfaces = std::map<Paint, Surface>;

// What is seen of some entities, in their own coordinates.
struct Picture {
    Lines lines;
    Surfaces surfaces;
    AcDbExtents box;

    bool isLetter() const { return !surfaces.empty() && !surfaces.begin()->first.isLit; }
};

// An entity that holds no others, with its colour and line type worked out.
struct InkedEntity {
    const AcDbEntity* entity;
    Ink ink;
    bool isGlass = false;
};

// Several threads may do this at the same time. A text comes in the size of the font: see textPlace().
Picture pictureOf(const std::vector<InkedEntity>& entities);

// Adds a surface where the matrix puts it, which may stretch and mirror it.
void addSurface(Surface& whole, const Surface& part, const AcGeMatrix3d& matrix = {});

// A colour of the drawing as 0xRRGGBB, light enough to be read on the view's dark ground.
unsigned readableColour(int colour);
