#pragma once

#include <QStringList>

// The files that the catalogue names. A bare name lies in its folder of the install root; an empty name gives
// an empty path.
QString drillDiagramPath(const QString& name);
QString picturePath(const QString& name);
QString modelPath(const QString& name);

QStringList modelsOfKind(const QString& kind); // the default drawing first
bool takesModels(const QString& kind);         // else its fittings draw themselves
