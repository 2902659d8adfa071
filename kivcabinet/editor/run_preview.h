#pragma once

#include "kivcabinet/editor/run_editing.h"

#include <QPolygonF>
#include <QSize>

class QPainter;

// A run in plan, fitted into a picture. Its cells must have been laid out.
class RunPreview {
public:
    RunPreview(const KitchenCabinet& run, QSize size);

    void paint(QPainter& painter, RunSelection current) const;
    RunSelection pick(QPoint at) const;

private:
    void paintCells(QPainter& painter, int current) const;
    void paintLabels(QPainter& painter) const;
    void paintSegmentNumbers(QPainter& painter) const;

    const KitchenCabinet& run;
    QSize size;
    // In pixels. Segments and cells go round from their front left corner, along the front first.
    QPolygonF wall;
    std::vector<QPolygonF> segments, cells;
};
