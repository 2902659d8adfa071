#pragma once

#include "platform/editor/prompts.h"

// What lies at a point of the drawing. Points are in world coordinates. Entities on frozen layers and
// invisible ones are never found.
struct PickedEntity {
    AcDbObjectId entity;            // the one whose lines were found, maybe inside of blocks
    AcDbObjectIdArray references;   // the block references around it, innermost first
    AcGePoint3d point;              // the nearest point of its lines
    AcGePoint3d start, middle, end; // of the straight or round piece that it lies on

    AcDbObjectId outermost() const { return references.empty() ? entity : references.back(); }
};

// The entity nearest to the point, none when all are farther away than a pick may come.
bool pickAt(const AcGePoint3d& point, PickedEntity& picked);
// The same among the parts of one entity, however far away it is.
bool pickWithin(AcDbObjectId entity, const AcGePoint3d& point, PickedEntity& picked);

// A point that shows the entity: on one of its lines where it has any.
AcGePoint3d pointOn(AcDbObjectId entity);
