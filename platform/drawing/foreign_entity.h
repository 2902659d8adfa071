#pragma once

#include "platform/drawing/entity.h"

#include <string>

struct ForeignObject;

// A code and its value, as they stand in a file.
struct ForeignGroup {
    int code;
    std::string text;
    std::shared_ptr<const ForeignObject> object = nullptr; // whose handle in the last file the text is
    bool namesObject() const { return (code >= 320 && code < 370) || (code >= 390 && code < 400); }
    bool operator==(const ForeignGroup&) const = default;
};

// Something without a look that entities need: the file that an image shows, the style of a multiple line.
struct ForeignObject {
    std::string type, dictionary, name; // the dictionary of the drawing that lists it, and its name there
    std::vector<ForeignGroup> groups;
    bool operator==(const ForeignObject&) const = default;
};

// An entity of a kind that this program doesn't draw: a hatch, an image, a text in paragraphs. It can be
// selected, hidden and put on another layer, and goes back into the file as it was read. It has no extent and
// stays where it is.
class AcDbForeignEntity : public AcDbEntity {
public:
    KIV_OBJECT(AcDbForeignEntity, AcDbEntity)
    bool getGeomExtents(AcDbExtents&) const override { return false; }

    QString type;
    AcDbObjectId block; // of a dimension or table: its lines and texts, by which other programs show it
    // What follows the fields that all entities have, with the objects behind it.
    std::vector<ForeignGroup> groups;
    // Files of 2013 and later keep what a body consists of apart from it, and there it isn't read.
    bool isHollow() const;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// The block that an entity needs: a reference's, a foreign dimension's. Null for all others.
ObjectSlot* blockShownBy(const ObjectSlot* entity);

// These blocks and all that they show, through however many others.
std::vector<ObjectSlot*> withAllShown(std::vector<ObjectSlot*> blocks);
