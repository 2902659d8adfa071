#include "partvault/manager/item_files.h"

#include "kivadd/shell/texts.h"
#include "partvault/catalogue/catalogue.h"
#include "partvault/manager/kind_tree.h"
#include "platform/editor/paths.h"

#include <QFileInfo>

static QString pathIn(const QString& folder, const QString& stored) {
    const QString name = stored.trimmed();
    const bool isBare = !name.isEmpty() && !name.contains('\\') && !name.contains('/');
    return nativePath(isBare ? GetModuleFolder() + folder + name : name);
}

QString drillDiagramPath(const QString& name) {
    return name.isEmpty() ? name : nativePath(GetModuleFolder() + "HwBmp/DrillBmp/" + name);
}

// A catalogue that several share may have its pictures beside it.
QString picturePath(const QString& name) {
    const QString beside = nativePath(QFileInfo(catalogueName()).path() + "/HwBmp/" + name.trimmed());
    return QFileInfo(beside).isFile() ? beside : pathIn("HwBmp/", name);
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
