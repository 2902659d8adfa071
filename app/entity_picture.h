#pragma once

#include "platform/drawing/entity.h"

#include <map>
#include <set>

// How lines are drawn. Edges are those of surfaces, in the surface's colour; soft ones, where two surfaces
// meet without a crease, and lines inside of a body are left out where surfaces are shown. A dot is a line
// from a point to itself, which is seen at any distance.
struct Ink {
    enum Stroke { Plain, Dashed, Edge, SoftEdge, Inner, Dot };
    unsigned colour = 0; // 0xRRGGBB
    Stroke stroke = Plain;
    auto operator<=>(const Ink&) const = default;
};

// How surfaces are drawn. Texts are as bright as lines, whatever the light.
struct Paint {
    unsigned colour = 0;
    bool isLit = true;
    auto operator<=>(const Paint&) const = default;
};

struct Surface {
    std::vector<AcGePoint3d> points;
    std::vector<AcGeVector3d> normals; // one a point
    std::vector<int> triangles;        // three places each
};

// What is seen of an entity, in world coordinates: blocks are taken apart, colours and line types worked out,
// and what is invisible or on a frozen layer is left out.
struct EntityPicture {
    std::map<Ink, std::vector<AcGePoint3d>> lines; // two points each
    std::map<Paint, Surface> surfaces;

    // What it depends on, also where that hides something: blocks, directly shown or inside of others, and
    // layers.
    std::set<AcDbObjectId> blocks;
    std::set<QString> layers;
};

// A colour of the drawing as 0xRRGGBB, light enough to be read on the view's dark ground.
unsigned readableColour(int colour);

EntityPicture pictureOf(const AcDbEntity& entity);

// Works out the solids of many entities at once, on all cores. Pictures of them then come quickly.
void workOutSolids(const AcDbObjectIdArray& entities);
