#pragma once

#include "platform/drawing/object.h"

// Entities that belong together. An entity may be in several groups.
class AcDbGroup : public AcDbObject {
public:
    KIV_OBJECT(AcDbGroup, AcDbObject)

    QString name; // "*A…" for an anonymous group
    QString description;
    bool selectable = true; // picking one member then picks all

    AcDbObjectIdArray entities() const; // those that are not erased, in their order
    AcDbObjectId firstEntity() const;   // of those; null when there is none
    bool has(AcDbObjectId entity) const;
    void append(AcDbObjectId entity); // nothing happens when it is a member
    void putFirst(AcDbObjectId member);
    void remove(AcDbObjectId entity);
    void clear();
    void highlightAll(bool on) const;
    // Without a name, a description and data of its own: it only keeps things beside its first entity.
    bool isPlain() const;

private:
    friend struct DrawingData;
    AcDbObjectIdArray members;
};

// The groups that hold any of the entities, in the order of their making.
AcDbObjectIdArray groupsHolding(const AcDbObjectIdArray& entities);

// The oldest that holds the entity, and the oldest plain one: of a board its own. Null when there is none.
AcDbObjectId firstGroupOf(AcDbObjectId entity);
AcDbObjectId plainGroupOf(AcDbObjectId entity);

// The variable "pickstyle": with 1 or 3 a pick takes whole groups. The user's, whatever drawing is open.
inline int pickStyle = 1;
