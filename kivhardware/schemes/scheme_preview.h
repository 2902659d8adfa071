#pragma once

#include "kivhardware/schemes/scheme.h"

#include <QRect>

#include <optional>

class QPainter;

// A scheme drawn as a chain of dimensions: eccentrics are circles, dowels rectangles. With a joint it shows
// where that ends.
class SchemePreview {
public:
    static void paintBackground(QPainter& painter, QSize size);

    SchemePreview(const CDiposeScheme& scheme, std::optional<double> jointLength, QSize size);

    void paint(QPainter& painter, int currentRow) const;
    int rowAt(QPoint point) const; // -1 beside the fittings

private:
    struct Dimension {
        double value;
        QString label;
    };
    std::vector<Dimension> dimensions() const;
    std::vector<QRect> fittingBoxes() const;
    void paintFittings(QPainter& painter, int currentRow) const;
    void paintEnds(QPainter& painter) const;
    void paintDimensions(QPainter& painter) const;
    int xOf(double distance) const;

    const CDiposeScheme& scheme;
    const std::optional<double> jointLength;
    const int width, height;
    double scale = 0; // 0: there is no length to draw
};
