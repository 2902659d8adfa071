#include "partvault/manager/item_files.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "partvault/catalogue/catalogue.h"
#include "partvault/manager/kind_tree.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <QDir>

namespace {

bool isBare(const QString& name) { return !name.isEmpty() && !name.contains('\\') && !name.contains('/'); }

QString pathIn(const QString& folder, const QString& stored) {
    const QString name = stored.trimmed();
    return nativePath(isBare(name) ? GetModuleFolder() + folder + name : name);
}

// A catalogue that several share has its pictures beside it.
QString ownPictures() {
    const QString folder = QFileInfo(catalogueName()).path() + '/';
    return (folder == nativePath(GetDataFolder()) ? GetModuleFolder() : folder) + "HwBmp/";
}

} // namespace

QString drillDiagramPath(const QString& name) {
    return name.isEmpty() ? name : nativePath(GetModuleFolder() + "HwBmp/DrillBmp/" + name);
}

QString picturePath(const QString& name) {
    const QString own = nativePath(ownPictures() + name.trimmed());
    return isBare(name.trimmed()) && QFileInfo::exists(own) ? own : pathIn("HwBmp/", name);
}

std::optional<QString> keepPicture(const QString& path) {
    const QFileInfo file(path);
    const std::optional<QByteArray> bytes = bytesOfFile(path);
    if (!bytes) {
        acedAlert("無法打開文件 " + path);
        return {};
    }
    QDir().mkpath(nativePath(ownPictures()));
    QString name = file.fileName();
    for (int number = 2;; ++number) { // another picture may have its name
        const QString copy = nativePath(ownPictures() + name);
        if (bytesOfFile(copy) == bytes)
            return name;
        if (!QFileInfo::exists(copy))
            return writeDataFile(copy, *bytes, true) ? std::optional(name) : std::nullopt;
        name = file.fileName().insert(file.completeBaseName().size(), QString("-%1").arg(number));
    }
}

QString modelPath(const QString& name) { return pathIn("HwDwg/", name); }

QStringList modelsOfKind(const QString& kind) {
    QStringList names;
    for (CDBRecordset row(hwDatabase(), "SELECT * FROM HwDwg WHERE ClassName = ?", {kind}); !row.IsEOF();
         row.MoveNext())
        names.insert(row["Default"].GetAsInt() ? 0 : names.size(), row["DwgName"].GetAsString());
    return names;
}

bool takesModels(const QString& kind) {
    return sameText(kind, kAssemblyKind) || !modelsOfKind(kind).isEmpty();
}
