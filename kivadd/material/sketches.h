#pragma once

#include "kivadd/export.h"

#include <QColor>

class QPainter;
class QPointF;
class QString;

// The pictures that explain in a dialog what its values mean: colours and measures that all of them share.

inline const QColor kPaper(250, 250, 247), kBoardColour(226, 196, 152), kLineColour(70, 50, 35),
    kMeasureColour(20, 90, 160);

// A value by its name, between the two ends of what it measures; beside the line where that has no room for
// it.
KIVADD_API void drawMeasure(QPainter& painter, QPointF from, QPointF to, const QString& name);
