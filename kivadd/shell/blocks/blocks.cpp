/*
 * Brings drawing files into the current drawing, lets the user choose curves and library drawings,
 * and finds the viewport for plans. Files go in either through the INSERT command, where a changed
 * last entity is the proof of success, or by reading them into a database and referring to an
 * anonymous block. A library choice runs from folder to item to data lines to file name. Curves
 * from the library are noted in libraryCurves, shared by the functions here, which the command
 * bracket empties at the start with beginLibraryCurves and erases at the end with
 * eraseLibraryCurves.
 */
#include "kivadd/shell/blocks/blocks.h"

#include "kivadd/shell/blocks/part_blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/prompts.h"
#include "platform/editor/variables.h"
#include "platform/host/host.h"

#include <QFileInfo>

namespace {

const QString kPlanLayer = QStringLiteral("2d");
const QString kMeshLayer = QStringLiteral("3d_mesh");

// The rest of the first line that holds the key.
bool itemText(const QStringList& data, const QString& key, QString& text) {
    for (const QString& line : data) {
        if (line.contains(key)) {
            // The key has to open the line, as the cut goes by its length: "ID|42" with the key
            // "ID|" gives "42".
            text = line.mid(key.size());
            return true;
        }
    }
    return false;
}

// Shows the warning itself on a misfit, also for an id that opens as no entity, so callers can
// simply ask again.
bool isCurveOf(AcDbObjectId id, const QStringList& classes, const QString& warning) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity && classes.contains(entity->className(), Qt::CaseInsensitive))
        return true;
    acedAlert(warning);
    return false;
}

bool IsProfileCurve(AcDbObjectId id) {
    return isCurveOf(id, {"AcDbPolyline", "AcDb3dPolyline", "AcDbEllipse", "AcDbSpline"},
                     "線的類型必須是復合線,橢圓,樣條曲線!");
}

bool IsPolylineCurve(AcDbObjectId id) { return isCurveOf(id, {"AcDbPolyline"}, "線的類型必須是復合線!"); }

AcDbObjectIdArray libraryCurves; // of the running command, with what else their drawings held

} // namespace

AcDbObjectId insertDrawing(const QString& file, const AcGePoint3d& point, const AcGeScale3d& scale,
                           double angle) {
    const AcDbObjectId before = AcDbDatabase::working().lastEntity();
    // "XYZ" answers the scale prompt so that the three factors can follow one by one. The command
    // takes degrees: an angle of a quarter of fullTurn becomes 90.
    acedCommand("insert", {file, point, "XYZ", scale.sx, scale.sy, scale.sz, angle * 360 / fullTurn});
    const AcDbObjectId made = AcDbDatabase::working().lastEntity();
    // The command's own result isn't used; the same last entity as before means that nothing was
    // inserted.
    return made == before ? AcDbObjectId() : made;
}

bool kiv_InsertBlock(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY,
                     const QString& file, AcDbObjectId& reference) {
    return InsertDwgFileInUcs(origin, onX, onY, 1, 1, 1, file, reference);
}

bool findModelDrawing(const QString& file, QString& path) {
    // An installed file wins over one of the user's with the same name.
    return findInstalledFile(file, path) || acedFindFile(file, path);
}

bool InsertDwgFileInUcs(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY,
                        double scaleX, double scaleY, double scaleZ, const QString& file,
                        AcDbObjectId& reference) {
    QString path;
    if (!findModelDrawing(file, path))
        return false;
    // Has to be in force before the insertion, whose point {} and angle 0 count in this system:
    // the drawing lands on `origin`.
    const TemporaryUcs place(origin, onX, onY);
    const AcDbObjectId made = insertDrawing(path, {}, {scaleX, scaleY, scaleZ}, 0);
    if (made.isNull())
        return false;
    reference = made;
    return true;
}

std::unique_ptr<AcDbDatabase> readSymbol(const QString& file) {
    // Stands as the message when no file is found; read gets its address for faults of its own.
    QString path, fault = "找不到文件 " + file;
    std::unique_ptr<AcDbDatabase> symbol;
    if (findModelDrawing(file, path))
        symbol = AcDbDatabase::read(path, &fault);
    if (!symbol)
        reportFault('\r' + fault); // said once for all parts that show it
    return symbol;
}

std::unique_ptr<AcDbBlockReference> referTo(const QString& symbol, const AcGePoint3d& position,
                                            double rotation, const QString& layer) {
    const std::unique_ptr<AcDbDatabase> source = readSymbol(symbol);
    // "*U" asks for an anonymous block, so each call makes another one, even for the same file.
    const AcDbObjectId block = source ? AcDbDatabase::working().insert("*U", *source) : AcDbObjectId();
    if (block.isNull())
        return nullptr;
    auto shown = std::make_unique<AcDbBlockReference>(block, position);
    kiv_SetObjLayer(shown.get(), layer, false);
    AppendBlockAttributes(block, *shown);
    // Turns about the insertion point, which therefore stays where it is. The angle is in radians.
    if (std::abs(rotation) >= 1e-10)
        shown->transformBy(AcGeMatrix3d::rotation(rotation, AcGeVector3d::kZAxis, position));
    return shown;
}

bool kiv_InsertDwgFile(const QString& file, const AcGePoint3d& position, AcDbObjectId& reference,
                       double rotation, const QString& layer) {
    auto shown = referTo(file, position, rotation, layer);
    return shown && kiv_addToModelSpace(reference, std::move(shown), true);
}

bool InsertBlockExploded(const QString& file, const AcGePoint3d& position, AcDbObjectId& lastEntity) {
    const AcDbObjectId before = AcDbDatabase::working().lastEntity();
    // The asterisk makes INSERT place single entities in place of a reference. The two empty
    // answers accept its defaults for scale and rotation.
    acedCommand("insert", {"*" + file, position, "", ""});
    const AcDbObjectId last = AcDbDatabase::working().lastEntity();
    if (last == before)
        return false;
    lastEntity = last;
    return true;
}

bool kiv_GetDwgBlockName(AcDbObjectId id, QString& name) {
    const AcDbObjectPointer<AcDbBlockReference> reference(id);
    // Anything but a reference leads to a null block id here, and the name is left alone.
    const AcDbObjectPointer<AcDbBlockTableRecord> block(reference ? reference->block : AcDbObjectId());
    if (block)
        name = block->name;
    return bool(block);
}

bool kiv_GetBlkRefInsPtAndRotAng(AcDbObjectId id, AcGePoint3d& position, double& rotation,
                                 AcGeScale3d& scale) {
    const AcDbObjectPointer<AcDbBlockReference> reference(id);
    if (!reference)
        return false;
    position = reference->position;
    rotation = reference->rotation;
    scale = reference->scale;
    return true;
}

void kiv_PurgeBlocks() { AcDbDatabase::working().purgeBlocks(true); }

bool kiv_Set2dViewportCurrent() {
    // Grows by one with each record, whether it fits or not, since the place in the table gives
    // the number for CVPORT: the first record is 2, the third 4.
    int number = 2; // 1 is the layout itself
    for (AcDbObjectId id : AcDbDatabase::working().records<AcDbViewportTableRecord>()) {
        const AcDbObjectPointer<AcDbViewportTableRecord> viewport(id);
        for (const resbuf& item : viewport->xData("ACAD")) {
            const QString* layer = std::get_if<QString>(&item.value);
            // The viewport for plans is recognised by the mesh layer among the layer names in its
            // extended data.
            if (item.code == XCode::Layer && layer && sameText(*layer, kMeshLayer))
                return acedSetVar("CVPORT", number);
        }
        ++number;
    }
    return false;
}

void kiv_CreateLayerFrzIn2dVPort(const QString& layer) {
    // These two layers are neither created nor frozen here.
    if (sameText(layer, kMeshLayer) || sameText(layer, kPlanLayer))
        return;
    kiv_CreateOneNewLayer(layer, false);
    // VPLAYER works on the current viewport, which the first empty answer accepts; the second ends
    // the command. Hence the viewport is set first. Without one the layer exists but isn't frozen.
    if (kiv_Set2dViewportCurrent())
        acedCommand("vplayer", {"f", newLayerName(layer), "", ""});
}

// The last curve of a library drawing.
static bool insertLibraryCurve(const QString& file, AcDbObjectId& curve) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    // Must be read before the insertion: whatever follows this entity came with the library
    // drawing. All of it is noted, not just the last curve, so that the end of the command can
    // erase it.
    const AcDbObjectId newest = drawing.lastEntity();
    const bool inserted = InsertBlockExploded(file, {}, curve);
    for (AcDbObjectId id = drawing.nextEntity(newest); !id.isNull(); id = drawing.nextEntity(id))
        libraryCurves.push_back(id);
    return inserted;
}

bool kiv_SelectFromScreenOrLib(const QString& prompt, const QString& library, const QString& folder,
                               bool polylinesOnly, AcDbObjectId& curve) {
    const auto fits = [&](AcDbObjectId id, bool) {
        return polylinesOnly ? IsPolylineCurve(id) : IsProfileCurve(id);
    };
    return pickCurve(prompt, library, folder, fits, curve);
}

bool pickCurve(const QString& prompt, const QString& library, const QString& folder, const CurveTest& fits,
               AcDbObjectId& curve) {
    for (;;) {
        AcDbObjectId picked;
        // Repeated in each round, because the keyword holds for the next prompt alone.
        acedInitGet(0, "D");
        const PromptResult result = acedEntSel(prompt, picked);
        // RTERROR, a pick that hit nothing, leads to another round; other results, such as a
        // cancel, end the choice without touching `curve`.
        if (result != RTNORM && result != RTERROR && result != RTKWORD)
            return false;
        const bool fromLibrary = result == RTKWORD;
        QString file;
        QStringList data;
        // Leaving the library without a drawing, or a failed insertion, returns to the prompt and
        // doesn't end the command.
        if (fromLibrary &&
            (!kiv_SelectDwgFromLib(library, folder, file, data) || !insertLibraryCurve(file, picked)))
            continue;
        if (!picked.isNull() && fits(picked, fromLibrary)) {
            curve = picked;
            return true;
        }
        // A refused curve from the library goes at once; one that the user picked in the drawing
        // stays.
        if (fromLibrary)
            AcDbDatabase::working().erase(picked);
    }
}

void beginLibraryCurves() { libraryCurves.clear(); }

void eraseLibraryCurves() {
    // The list is emptied before the erasing starts, so a second call finds nothing to do.
    for (AcDbObjectId id : std::exchange(libraryCurves, {}))
        AcDbDatabase::working().erase(id);
}

bool kiv_SelectDwgFromLib(const QString& library, const QString& folder, QString& file, QStringList& data,
                          const QString& helpTopic) {
    QString folderId, item;
    if (!ZQ_GetFolderId(library, folder, 1, folderId)) {
        reportNoDrawingsIn(folder);
        return false;
    }
    // The order matters, as each step feeds the next: the item gives the data lines and these give
    // the file. The first failure ends the chain with false.
    return ZQ_SelectLibrary(folderId, item, helpTopic) && ZQ_LibraryGetObjData(item, data) &&
           kiv_GetDwgLibDwgName(data, file, true);
}

// Without `check` the first name is returned as it stands, "DWGNAME|door" giving "door.dwg",
// whether or not there is such a file. With it the result is the path of an existing file.
bool kiv_GetDwgLibDwgName(const QStringList& data, QString& file, bool check) {
    const QString key = "DWGNAME|";
    for (const QString& line : data) {
        if (!line.contains(key))
            continue;
        const QString name = line.mid(key.size()) + ".dwg";
        if (!check) {
            file = name;
            return true;
        }
        QString path;
        // A name that the search can't find ends the function, while a path that is no file lets
        // the next line have its turn.
        if (!QORFindCDFile(name, path))
            return false;
        if (QFileInfo(path).isFile()) {
            file = path;
            return true;
        }
    }
    return false;
}

bool kiv_GetDwgLibObjId(const QStringList& data, QString& objectId) {
    return itemText(data, "ID|", objectId);
}

bool kiv_IsLibDwg(AcDbObjectId entity) {
    Normal_Data mark;
    // The answer is whether the mark can be read; its contents are dropped.
    return ZQ_getNormalData(entity, mark);
}

void kiv_WriteLibDwgXdata(AcDbObjectId entity, const QStringList& data) {
    Normal_Data mark;
    // The name is taken without looking for the file. Data without a name leave the entity
    // unmarked.
    if (entity.isErased() || !kiv_GetDwgLibDwgName(data, mark.drawingName, false))
        return;
    mark.drawingName = mark.drawingName.toUpper();
    // The name was built with ".dwg" at its end, so four characters can go: "DOOR.DWG" is stored
    // as "DOOR".
    mark.drawingName.chop(4); // the extension
    // The result is ignored: an item without an id is marked all the same.
    kiv_GetDwgLibObjId(data, mark.objectId);
    mark.handle = entity.handle();
    mark.flag = true;
    ZQ_setNormalData(entity, mark);
}

bool KIV_QORFindCDFile(const QString& file, QString& path) { return QORFindCDFile(file, path); }
void kiv_InterUseSaveWorkView() { ZQ_saveWorkview(); }
