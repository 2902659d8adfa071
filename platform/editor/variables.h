#pragma once

#include <QVariant>

// System variables by name, without regard to case: "pickstyle", "osmode", "orthomode", "DWGNAME",
// "DWGPREFIX", "DWGTITLED", "CVPORT", "dispsilh". Invalid for an unknown name.
QVariant acedGetVar(const QString& name);
bool acedSetVar(const QString& name, const QVariant& value); // false: unknown, read-only or of a wrong kind
