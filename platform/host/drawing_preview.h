#pragma once

#include "platform/geometry/points.h"

#include <QImage>

#include <array>
#include <vector>

class AcDbEntity;
class QPainter;

// A drawing file as a small picture: a flat drawing from above, one with solids at a slant and shaded.
class DrawingPreview {
public:
    DrawingPreview() = default;
    explicit DrawingPreview(const QString& file); // blank when it can't be read

    void paint(QPainter& painter, QSize size) const;

    enum Look { Shaded, Outlined };
    QImage pictureOfSolids(QSize size, Look look) const;

    struct Facet {
        std::array<AcGePoint3d, 3> corners;
        AcGeVector3d normal; // towards the eye
        QRgb colour;
    };

private:
    void add(const AcDbEntity& entity);
    void addFacets(const AcDbEntity& solid);
    QTransform fitInto(QSize size) const;

    // As they are seen: x to the right, y downwards, z towards the eye.
    std::vector<std::vector<AcGePoint3d>> lines;
    std::vector<Facet> facets;
    mutable QImage shaded;
};
