#pragma once

#include "platform/drawing/entity.h"

#include <string>

// An entity of a kind that this program doesn't draw: a hatch, a leader, a text in paragraphs. It can be
// selected, hidden and put on another layer, and goes back into the file as it was read. It has no extent and
// stays where it is.
class AcDbForeignEntity : public AcDbEntity {
public:
    KIV_OBJECT(AcDbForeignEntity, AcDbEntity)
    bool getGeomExtents(AcDbExtents&) const override { return false; }

    struct Group {
        int code;
        std::string text;
    };
    QString type;
    AcDbObjectId block;        // of a dimension: its lines and texts, by which other programs show it
    std::vector<Group> groups; // what follows the fields that all entities have, with the objects behind it

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// The block that an entity needs: a reference's, a foreign dimension's. Null for all others.
ObjectSlot* blockShownBy(const ObjectSlot* entity);
