#include "platform/drawing/database.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/editor/point_text.h"
#include "platform/solids/solids.h"

namespace {

QString valueText(const resbuf& item) {
    struct {
        QString operator()(const QString& text) const { return text; }
        QString operator()(const AcGePoint3d& point) const { return pointText(point); }
        QString operator()(double real) const { return numberText(real); }
        QString operator()(int number) const { return QString::number(number); }
    } toText;
    return std::visit(toText, item.value);
}

// Its points, and its text as it is seen.
QString dimensionFields(const AcDbEntity& dimension, const std::vector<AcGePoint3d>& points) {
    QString fields = " points";
    for (const AcGePoint3d& point : points)
        fields += " " + pointText(point);
    for (const auto& part : dimension.explode()) {
        if (part->isKindOf(AcDbText::GetThisClass()))
            fields += " text " + static_cast<const AcDbText&>(*part).textString;
    }
    return fields;
}

// What counts for an entity of this kind beside its extents.
QString ownFields(const AcDbEntity& entity) {
    if (entity.isKindOf(AcDb3dSolid::GetThisClass()))
        return " volume " + numberText(static_cast<const AcDb3dSolid&>(entity).volume());
    if (entity.isKindOf(AcDbPolyline::GetThisClass()))
        return " vertices " + QString::number(static_cast<const AcDbPolyline&>(entity).numVerts());
    if (entity.isKindOf(AcDb3dPolyline::GetThisClass()))
        return " vertices " + QString::number(static_cast<const AcDb3dPolyline&>(entity).vertices.size());
    if (entity.isKindOf(AcDbPolygonMesh::GetThisClass())) {
        const AcDbPolygonMesh::Grid& grid = static_cast<const AcDbPolygonMesh&>(entity).surface();
        return QString(" vertices %1x%2").arg(grid.m).arg(grid.n);
    }
    if (entity.isKindOf(AcDbText::GetThisClass()))
        return " text " + static_cast<const AcDbText&>(entity).textString;
    if (entity.isKindOf(AcDbAlignedDimension::GetThisClass())) {
        const auto& linear = static_cast<const AcDbAlignedDimension&>(entity);
        return dimensionFields(linear, {linear.xLine1Point, linear.xLine2Point, linear.dimLinePoint});
    }
    if (entity.isKindOf(AcDbRadialDimension::GetThisClass())) {
        const auto& radial = static_cast<const AcDbRadialDimension&>(entity);
        return dimensionFields(radial, {radial.center, radial.chordPoint});
    }
    return {};
}

class Listing {
public:
    QStringList lines;

    void addEntity(const AcDbEntity& entity, const QString& handle, const QString& indent,
                   const AcGeMatrix3d& toWorld) {
        // As it stands in the drawing, seen through the references around it.
        const std::unique_ptr<AcDbEntity> placed = entity.transformedCopy(toWorld);
        const AcDbEntity& seen = placed ? *placed : entity;
        AcDbExtents box;
        const bool hasBox = seen.getGeomExtents(box);
        lines << indent + entity.className() + handle + " layer " + entity.layer() + " colour " +
                     QString::number(entity.colorIndex()) +
                     (hasBox ? " extents " + pointText(box.minPoint) + " " + pointText(box.maxPoint)
                             : QString()) +
                     ownFields(seen);
        for (AcDbObjectId id : AcDbDatabase::working().groupsOf(entity.objectId())) {
            if (AcDbObjectPointer<AcDbGroup> group(id); group)
                lines << indent + "  group " + group->name;
        }
        addData(entity, indent + "  ");
        if (entity.isKindOf(AcDbBlockReference::GetThisClass()))
            addBlock(static_cast<const AcDbBlockReference&>(entity), indent + "  ", toWorld);
    }

private:
    void addData(const AcDbObject& object, const QString& indent) {
        for (const auto& [application, shared] : object.allXData()) {
            const ResbufList& list = *shared;
            lines << indent + "data " + valueText(list.front());
            for (size_t i = 1; i < list.size(); ++i)
                lines << indent + "  " + QString::number(list[i].code) + " " + valueText(list[i]);
        }
    }

    void addBlock(const AcDbBlockReference& reference, const QString& indent, const AcGeMatrix3d& toWorld) {
        for (const AcDbAttribute& attribute : reference.attributes)
            lines << indent + "attribute " + attribute.tag + " " + attribute.textString;
        AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
        if (!block)
            return;
        lines << indent + "block " + block->name;
        // A damaged file may hold a block that shows itself.
        if (std::find(openBlocks.begin(), openBlocks.end(), reference.block) != openBlocks.end())
            return;
        openBlocks.push_back(reference.block);
        for (AcDbObjectId id : block->entities()) {
            if (AcDbObjectPointer<AcDbEntity> entity(id); entity)
                addEntity(*entity, {}, indent + "  ", toWorld * reference.blockTransform());
        }
        openBlocks.pop_back();
    }

    AcDbObjectIdArray openBlocks;
};

void listEntities() {
    AcDbObjectIdArray entities;
    if (!askEntities(entities))
        return;
    for (AcDbObjectId id : entities) {
        Listing listing;
        listing.addEntity(*AcDbObjectPointer<AcDbEntity>(id), " #" + id.handle(), {}, {});
        acutPrintf("\n" + listing.lines.join('\n'));
    }
}

} // namespace

std::vector<Command> listingCommands() { return {{{}, "LIST", listEntities}}; }
