#pragma once

#include "kivadd/boardshape/style_outlines.h"
#include "kivadd/material/sketches.h"

#include <QPointF>

class BoardStyle;
class QPainter;
class QSize;

// A sample board of a style with the names of its values.
void paintBoardStyle(QPainter& painter, QSize size, const BoardStyle& style);

// Draws in the coordinates of a board of about 100 x 70, y upwards, with room for measures around it.
class StyleSketch {
public:
    StyleSketch(QPainter& painter, QSize size);

    void shape(const OutlineVertices& vertices, const QColor& colour = kBoardColour, bool edged = true);
    void shape(const Curve& outline, const QColor& colour = kBoardColour, bool edged = true);
    void box(double x1, double y1, double x2, double y2, const QColor& colour = kBoardColour);
    void ellipse(double width, double height);
    void line(double x1, double y1, double x2, double y2);
    void name(double x, double y, const char* text);
    void measure(double x1, double y1, double x2, double y2, const char* name);
    void measureSides(double length = 100, double width = 70); // names them

private:
    QPointF place(double x, double y) const;

    QPainter& painter;
    double scale;
    QPointF corner;
};
