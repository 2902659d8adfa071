#pragma once

#include "platform/drawing/text_entities.h"

#include <functional>

// What other programs show in place of a block. It isn't read here.
struct ExternalDrawing {
    static constexpr int kAttached = 4, kSwitches = kAttached | 8 | 16 | 32;
    int switches = 0; // attached, as an overlay, a part of one, found
    QString file;
    bool isAttached() const { return switches & kAttached; }
};

// A named list of entities: model space, paper space, or a block that references show. The order in which
// entities were added is data: it survives saving, loading, undo and purging.
class AcDbBlockTableRecord : public AcDbObject {
public:
    KIV_CLASS(AcDbBlockTableRecord, AcDbObject)
    std::unique_ptr<AcDbObject> copy() const override;

    QString name;       // "*U…" for an anonymous block
    AcGePoint3d origin; // the base point
    ExternalDrawing external;
    bool isBuilt = false; // by a part, which keeps there what nobody sees
    bool isAnonymous() const { return name.startsWith(QLatin1Char('*')); }

    // The drawing owns the entity from then on.
    AcDbObjectId append(std::unique_ptr<AcDbEntity> entity);
    // Those that are not erased, in their order.
    AcDbObjectIdArray entities() const;
};

// Shows a block at a place. Kept at the origin with the identity transform by furniture parts.
class AcDbBlockReference : public AcDbEntity {
public:
    KIV_OBJECT(AcDbBlockReference, AcDbEntity)
    AcDbBlockReference() = default;
    explicit AcDbBlockReference(AcDbObjectId block, const AcGePoint3d& position = {})
        : block(block), position(position) {}

    AcGeMatrix3d blockTransform() const; // from the block's coordinates to the world's
    bool setBlockTransform(const AcGeMatrix3d& matrix);

    // Entities on frozen layers and invisible ones don't count.
    bool getGeomExtents(AcDbExtents& extents) const override;
    EntityList explode() const override;
    // Gives the reference the attributes that its block defines, with their default texts.
    void addAttributes();

    AcDbObjectId block; // may be pointed at another block
    AcGePoint3d position;
    double rotation = 0; // radians, about the normal
    AcGeVector3d normal{0, 0, 1};
    AcGeScale3d scale;
    std::vector<AcDbAttribute> attributes;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// Visits the entity itself or, of a block reference, all that it shows through however many blocks; nothing
// that is invisible or on a frozen layer. `place` leads from the visited entity's coordinates to the world's,
// and the references around it come innermost first.
using ShownVisitor = std::function<void(const AcDbEntity& shown, const AcGeMatrix3d& place,
                                        const AcDbObjectIdArray& references)>;
void forEachShown(const AcDbEntity& entity, const ShownVisitor& visit);
