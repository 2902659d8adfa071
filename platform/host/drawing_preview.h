#pragma once

#include <QPolygonF>

#include <vector>

class QPainter;

// The lines of a drawing file as a small picture: a flat drawing from above, one with solids at a slant.
class DrawingPreview {
public:
    DrawingPreview() = default;
    explicit DrawingPreview(const QString& file); // blank when it can't be read

    bool isBlank() const { return lines.empty(); }
    void paint(QPainter& painter, QSize size) const;

private:
    std::vector<QPolygonF> lines;
};
