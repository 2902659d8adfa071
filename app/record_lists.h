#pragma once

#include "platform/editor/installation.h"

// Name, code, type and thickness. One release wrote 銹 for 鏽 in a name.
inline QByteArray keyOfMaterial(const QByteArray& line) {
    return line.split('^').mid(1, 4).join('^').replace("銹", "鏽");
}

// A material is offered when both of these name it, and the user may have changed only one.
inline const RecordLists kRecordLists = {{"material.pri", keyOfMaterial}, {"CurMat.lib", keyOfMaterial}};
