/*
 * Passes material requests to the render module as commands and keeps the name of an entity's
 * material in its extended data, from which the drawing's materials are gathered again. An import
 * looks through those names first and turns to the library file only for one that no entity
 * carries.
 */
#include "kivadd/material/render_materials.h"

#include "kivadd/shell/text_files.h"
#include "platform/drawing/database.h"
#include "platform/drawing/entity.h"
#include "platform/editor/commands.h"
#include "platform/editor/paths.h"
#include "platform/editor/selection.h"

namespace {

const QString kApplication = "RENDER_MATERIAL"; // an entity's material, by name
const QString kLibrary = "render.mli";          // a name a line

} // namespace

QStringList kiv_GetMatFromCurDwg() {
    acedInvoke({QString("C:rmat"), QString("L")});
    QStringList names;
    for (AcDbObjectId id : AcDbDatabase::working().entitiesWithXData(kApplication)) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        if (!entity)
            continue;
        const ResbufList& list = entity->xData(kApplication);
        XDataReader reader(list);
        // The list opens with the application name, as kiv_SetMatToSet writes it; the material is
        // the text after it.
        reader.skip();
        const QString name = reader.text();
        // Spellings that differ only in case count as one material, and the first one found stays.
        if (!name.isEmpty() && !names.contains(name, Qt::CaseInsensitive))
            names += name;
    }
    return names;
}

void kiv_SetMatToSet(const AcDbObjectIdArray& set, const QString& material) {
    acedInvoke({QString("c:rmat"), QString("A"), material, set});
    // Extended data needs a registered application name, so this comes before the loop.
    AcDbDatabase::working().registerApplication(kApplication);
    for (AcDbObjectId id : set) {
        if (AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite); entity)
            entity->setXData({{XCode::Application, kApplication}, {XCode::Text, material}});
    }
}

QStringList renderLibraryMaterials() {
    QStringList names;
    kiv_ReadStringFile(kLibrary, names);
    names.removeAll(QString());
    return names;
}

bool kiv_ImportMatFromLib(const QString& material) {
    if (kiv_GetMatFromCurDwg().contains(material, Qt::CaseInsensitive))
        return true;
    QString path;
    if (!findInstalledFile(kLibrary, path))
        return false;
    acedInvoke({QString("c:matlib"), QString("I"), material, path});
    // The answer comes from the library's list, not from the command.
    return renderLibraryMaterials().contains(material, Qt::CaseInsensitive);
}

bool kiv_GetSetByLayer(const QString& layer, AcDbObjectIdArray& set) {
    SelectionFilter filter;
    filter.layer = layer;
    set = selectAll(filter);
    return !set.empty();
}
