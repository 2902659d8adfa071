#include "tests/support/describe.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

static QString number(double value) { return QString::number(std::abs(value) < 1e-9 ? 0 : value, 'g', 12); }
static QString point(const AcGePoint3d& p) { return number(p.x) + ',' + number(p.y) + ',' + number(p.z); }

static void describe(const AcDbObject& object, QStringList& text) {
    for (const auto& [application, list] : object.allXData()) {
        for (const resbuf& item : *list) {
            QString value =
                std::holds_alternative<QString>(item.value)       ? std::get<QString>(item.value)
                : std::holds_alternative<int>(item.value)         ? QString::number(std::get<int>(item.value))
                : std::holds_alternative<AcGePoint3d>(item.value) ? point(std::get<AcGePoint3d>(item.value))
                                                                  : number(std::get<double>(item.value));
            text << QString("  %1 %2").arg(item.code).arg(value);
        }
    }
}

std::vector<std::string> describe(const AcDbDatabase& drawing) {
    QStringList text{drawing.currentLayer(), QString::number(drawing.orthomode()),
                     drawing.applications().join(' ')};
    for (AcDbObjectId id : drawing.records<AcDbLayerTableRecord>()) {
        AcDbObjectPointer<AcDbLayerTableRecord> layer(id);
        text << QString("%1 %2 %3 %4 %5")
                    .arg(layer->name, layer->linetype)
                    .arg(layer->frozen)
                    .arg(layer->otherFlags)
                    .arg(layer->isPrinted);
    }
    for (AcDbObjectId id : drawing.records<AcDbTextStyleTableRecord>()) {
        AcDbObjectPointer<AcDbTextStyleTableRecord> style(id);
        text << id.handle() + ' ' + style->name + ' ' + style->typeface + ' ' + style->fontFile;
    }
    for (AcDbObjectId id : drawing.records<AcDbDimStyleTableRecord>()) {
        AcDbObjectPointer<AcDbDimStyleTableRecord> style(id);
        text << style->name + ' ' + style->textStyle +
                    (id == drawing.currentDimensionStyle() ? " current" : "");
        for (const auto& [name, value] : style->variables)
            text << name + ' ' + number(value);
    }
    for (AcDbObjectId id : drawing.blocks()) {
        AcDbObjectPointer<AcDbBlockTableRecord> block(id);
        text << "block " + block->name + ' ' + point(block->origin);
        for (AcDbObjectId member : block->entities()) {
            AcDbObjectPointer<AcDbEntity> entity(member);
            AcDbExtents extents;
            entity->getGeomExtents(extents);
            text << entity->className() + " #" + member.handle() + ' ' + entity->layer() + ' ' +
                        entity->linetype() + ' ' + number(entity->linetypeScale()) + ' ' +
                        QString::number(entity->colorIndex()) + ' ' + QString::number(entity->visibility()) +
                        ' ' + point(extents.minPoint) + ' ' + point(extents.maxPoint);
            if (AcDbObjectPointer<AcDb3dSolid> solid(member); solid)
                text << "volume " + number(solid->volume());
            if (AcDbObjectPointer<AcDbRegion> region(member); region)
                text << "area " + number(region->area());
            if (AcDbObjectPointer<AcDbCurve> curve(member); curve)
                text << "length " + number(curve->length());
            if (AcDbObjectPointer<AcDbText> words(member); words)
                text << words->textString + ' ' + words->textStyle + ' ' + point(words->alignmentPoint);
            if (AcDbObjectPointer<AcDbAlignedDimension> dimension(member); dimension)
                text << dimension->dimensionText + ' ' + dimension->dimensionStyle.handle();
            if (AcDbObjectPointer<AcDbBlockReference> reference(member); reference) {
                for (const AcDbAttribute& attribute : reference->attributes)
                    text << "attribute " + attribute.tag + ' ' + attribute.textString + ' ' +
                                point(attribute.position);
            }
            describe(*entity, text);
        }
    }
    for (AcDbObjectId id : drawing.groups()) {
        AcDbObjectPointer<AcDbGroup> group(id);
        text << "group #" + id.handle() + ' ' + group->name + ' ' + group->description + ' ' +
                    QString::number(group->selectable);
        for (AcDbObjectId member : group->entities())
            text << member.handle();
        describe(*group, text);
    }
    std::vector<std::string> lines;
    for (const QString& line : text)
        lines.push_back(line.toStdString());
    return lines;
}
