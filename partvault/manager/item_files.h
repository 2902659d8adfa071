#pragma once

#include <QStringList>

#include <optional>

// The files that the catalogue names. A bare name lies in its folder of the install root; an empty name gives
// an empty path.
QString drillDiagramPath(const QString& name);
QString picturePath(const QString& name);
QString modelPath(const QString& name);

// Copies a picture to where all who have the catalogue find it. Gives its name there, or none after a
// message.
std::optional<QString> keepPicture(const QString& path);

QStringList modelsOfKind(const QString& kind); // the default drawing first
bool takesModels(const QString& kind);         // else its fittings draw themselves
