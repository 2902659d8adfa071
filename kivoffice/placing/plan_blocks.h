#pragma once

#include <QString>

// Makes what a library drawing holds on layer "2d" a block of the working drawing: "Kiv2d_" and its name.
// False when it holds nothing there, or when a drawing of another folder has taken that name.
bool Make2dBlockFromLibDwg(const QString& drawingPath, QString& blockName);
