#include "platform/editor/variables.h"

#include "platform/drawing/database.h"

#include <QDir>
#include <QFileInfo>

namespace {

QString drawingName() {
    const QString file = AcDbDatabase::working().fileName();
    return file.isEmpty() ? "Drawing1.dxf" : QFileInfo(file).fileName();
}

QString drawingFolder() {
    const QString file = AcDbDatabase::working().fileName();
    return (file.isEmpty() ? QDir::currentPath() : QFileInfo(file).absolutePath()) + QLatin1Char('/');
}

// What no other part of the program keeps.
int osmode = 0, cvport = 2, dispsilh = 0;
const struct Setting {
    const char* name;
    int& value;
} settings[] = {{"pickstyle", pickStyle}, {"osmode", osmode}, {"cvport", cvport}, {"dispsilh", dispsilh}};

const Setting* findSetting(const QString& name) {
    for (const Setting& setting : settings) {
        if (name.compare(QLatin1String(setting.name), Qt::CaseInsensitive) == 0)
            return &setting;
    }
    return nullptr;
}

bool is(const QString& name, const char* variable) {
    return name.compare(QLatin1String(variable), Qt::CaseInsensitive) == 0;
}

} // namespace

QVariant acedGetVar(const QString& name) {
    if (const Setting* setting = findSetting(name))
        return setting->value;
    if (is(name, "orthomode"))
        return int(AcDbDatabase::working().orthomode());
    if (is(name, "DWGNAME"))
        return drawingName();
    if (is(name, "DWGPREFIX"))
        return drawingFolder();
    if (is(name, "DWGTITLED"))
        return int(!AcDbDatabase::working().fileName().isEmpty());
    return {};
}

bool acedSetVar(const QString& name, const QVariant& value) {
    bool isNumber;
    const int number = value.toInt(&isNumber);
    if (!isNumber)
        return false;
    if (const Setting* setting = findSetting(name)) {
        setting->value = number;
        return true;
    }
    if (!is(name, "orthomode"))
        return false;
    AcDbDatabase::working().setOrthomode(number != 0);
    return true;
}
