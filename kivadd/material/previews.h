#pragma once

#include "kivadd/export.h"
#include "kivadd/material/board_outline.h"
#include "kivadd/material/vertex_ranges.h"

#include <QColor>
#include <QSize>
#include <QTransform>

class QPainter;

// What the dialogs draw into their pictures. Something without a length or a width gives an empty picture.

// Lays a figure into the middle of a picture, as large as the margin lets it be, y upwards.
KIVADD_API QTransform fitInto(const QRectF& figure, QSize picture, double margin);

// A rectangular board with the names of its four edges, its length and its width.
struct BoardFacePreview {
    double L = 0;
    double W = 0;
    int front = 0; // as an outline's

    void paint(QPainter& painter, QSize size) const;
};

// An outline with numbered vertices and, if it has one, its front; the edges of the marked range stand out.
struct OutlinePreview : BoardOutline {
    QColor markColour;
    QColor numberColour;

    // How many vertices the outline has, the repeated first one included.
    int vertexCount() const;
    void paint(QPainter& painter, QSize size, const VertexRange* marked) const;
};
