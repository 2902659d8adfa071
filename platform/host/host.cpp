#include "platform/host/host.h"

#include "platform/drawing/database.h"
#include "platform/drawing/part_hooks.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/prompts.h"
#include "platform/text_encoding.h"

#include <QDir>
#include <QFileInfo>

namespace {

std::function<bool(AcDbObjectId)> attributeEditor;
std::function<void(AcDbObjectId)> libraryDrawingEditor;

QString placingTypeOf(const QString& folderId) {
    QFile file(nativePath(installRoot() + '/' + folderId + "/progtype.txt"));
    const QString type = file.open(QIODevice::ReadOnly) ? decodeText(file.readLine()).trimmed() : QString();
    return type.isEmpty() ? "INSERT2D" : type;
}

} // namespace

// Only the modules themselves use the cells that they lend.
void ZQ_setPrimitive1(std::function<void(AcDbObjectId)>, std::function<AcDbObjectId()>) {}
void ZQ_setPrimitive2(std::function<void(const QString&)>, std::function<QString()>) {}

void ZQ_setPrimitive3(std::function<bool(AcDbObjectId)> editor, std::function<bool(AcDbObjectId)>) {
    attributeEditor = std::move(editor);
    addCommand({}, "ATTEDIT", [] {
        AcDbObjectId part;
        if (acedEntSel("\n選擇要編輯屬性的物體:", part) == RTNORM && !editAttributes(part))
            reportFault("\n這個物體沒有可編輯的屬性。");
    });
}

void ZQ_setFurnitureAttribDataEditor(std::function<void(AcDbObjectId)> editor) {
    libraryDrawingEditor = std::move(editor);
}

bool editAttributes(AcDbObjectId entity) {
    if (attributeEditor && attributeEditor(entity))
        return true;
    if (Normal_Data mark; !libraryDrawingEditor || !ZQ_getNormalData(entity, mark))
        return false;
    libraryDrawingEditor(entity);
    return true;
}

QString ZQ_mtu() { return qEnvironmentVariable("USER", qEnvironmentVariable("LOGNAME")); }

bool ZQ_GetFolderId(const QString& library, const QString& folder, int, QString& folderId) {
    const QString id = QStringLiteral("LIB/%1/%2").arg(library, folder);
    if (!QDir(installRoot()).exists(id))
        return false;
    folderId = id;
    return true;
}

bool ZQ_LibraryGetObjData(const QString& item, ZqStringArray& data) {
    if (item.isEmpty())
        return false;
    const QFileInfo file(item);
    QString place = QStringLiteral("$:/%1/%2").arg(file.path(), file.completeBaseName());
    data = {QStringLiteral("DWGNAME|") + place.replace(QLatin1Char('/'), QLatin1Char('\\')),
            QStringLiteral("ID|") + file.completeBaseName(), "PROGTYPE|" + placingTypeOf(file.path())};
    return true;
}

bool QORFindCDFile(const QString& name, QString& path) {
    QString place = name;
    if (place.startsWith(QStringLiteral("$:")))
        place = installRoot() + place.mid(2);
    return acedFindFile(place, path);
}

bool ZQ_getNormalData(AcDbObjectId entity, Normal_Data& data) {
    const AcDbObjectPointer<AcDbEntity> open(entity);
    if (!open || !open->hasXData(kLibraryMark))
        return false;
    XDataReader reader(open->xData(kLibraryMark));
    reader.skip();
    Normal_Data read;
    read.text = reader.text();
    read.handle = reader.text();
    read.real = reader.real();
    read.objectId = reader.text();
    read.drawingName = reader.text();
    read.flag = reader.flag();
    if (reader.ok())
        data = read;
    return reader.ok();
}

bool ZQ_setNormalData(AcDbObjectId entity, const Normal_Data& data) {
    const AcDbObjectPointer<AcDbEntity> open(entity, AcDb::kForWrite);
    if (!open)
        return false;
    entity.database()->registerApplication(kLibraryMark);
    return open->setXData({{XCode::Application, kLibraryMark},
                           {XCode::Text, data.text},
                           {XCode::Text, data.handle},
                           {XCode::Real, data.real},
                           {XCode::Text, data.objectId},
                           {XCode::Text, data.drawingName},
                           {XCode::Short, data.flag}});
}

void ZQ_saveWorkview() {}

std::vector<AcGePoint3d> ZQ_getPlinePoints(const AcDbCurve& curve, int stepsPerArc) {
    return curve.points(std::max(1, stepsPerArc));
}

bool PointOnArc(const AcGePoint3d& point, const AcGePoint3d& center, const AcGePoint3d& start,
                const AcGePoint3d& end) {
    constexpr double kNear = 1e-6;
    if (std::abs(point.distanceTo(center) - start.distanceTo(center)) > kNear)
        return false;
    if (point.distanceTo(start) <= kNear || point.distanceTo(end) <= kNear)
        return true;
    const AcGeVector3d from = start - center;
    return from.angleTo(point - center, AcGeVector3d::kZAxis) <=
           from.angleTo(end - center, AcGeVector3d::kZAxis);
}
