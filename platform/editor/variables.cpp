/*
 * Reads and sets system variables by name: a table of references to ints is searched before the
 * names that are answered from the working drawing.
 */
#include "platform/editor/variables.h"

#include "platform/drawing/database.h"
#include "platform/text_encoding.h"

#include <QDir>
#include <QFileInfo>

namespace {

QString drawingName() {
    const QString file = AcDbDatabase::working().fileName();
    return file.isEmpty() ? "Drawing1.dxf" : QFileInfo(file).fileName();
}

QString drawingFolder() {
    const QString file = AcDbDatabase::working().fileName();
    // Ends in a slash, so a file name can be appended as it is.
    return (file.isEmpty() ? QDir::currentPath() : QFileInfo(file).absolutePath()) + QLatin1Char('/');
}

// What no other part of the program keeps.
int osmode = 0, cvport = 2, dispsilh = 0;
// References, so acedGetVar and acedSetVar share one row per variable and a change reaches the int
// itself, wherever it is defined.
const struct Setting {
    const char* name;
    int& value;
} settings[] = {{"pickstyle", pickStyle}, {"osmode", osmode}, {"cvport", cvport}, {"dispsilh", dispsilh}};

const Setting* findSetting(const QString& name) {
    for (const Setting& setting : settings) {
        if (sameText(name, setting.name))
            return &setting;
    }
    return nullptr;
}

} // namespace

QVariant acedGetVar(const QString& name) {
    if (const Setting* setting = findSetting(name))
        return setting->value;
    if (sameText(name, "orthomode"))
        return int(AcDbDatabase::working().orthomode());
    if (sameText(name, "DWGNAME"))
        return drawingName();
    if (sameText(name, "DWGPREFIX"))
        return drawingFolder();
    if (sameText(name, "DWGTITLED"))
        return int(!AcDbDatabase::working().fileName().isEmpty());
    return {};
}

bool acedSetVar(const QString& name, const QVariant& value) {
    bool isNumber;
    const int number = value.toInt(&isNumber);
    // Tested before the name, so a text like "abc" is refused for known names too, while "3"
    // passes as 3.
    if (!isNumber)
        return false;
    if (const Setting* setting = findSetting(name)) {
        setting->value = number;
        return true;
    }
    if (!sameText(name, "orthomode"))
        return false;
    // Anything but zero switches it on: 5 is passed on as true.
    AcDbDatabase::working().setOrthomode(number != 0);
    return true;
}
