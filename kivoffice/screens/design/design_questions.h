#pragma once

#include "kivoffice/screens/model/segments.h"

#include <QSizeF>

#include <optional>

// What the menus of the design dialog ask. Each gives nothing after Cancel.

std::optional<QSizeF> askSegmentSize(QSizeF present); // as typed; a text that is no number is 0
std::optional<ScrLay> askLayer();
std::optional<ScrLay> askLayer(const ScrLay& present); // a new layer: it has only a height and a kind
std::optional<ScrSide> askLayerStack();

struct UnitShape {
    bool isArc = false;
    double innerRadius = 0;
};
std::optional<UnitShape> askUnitShape(UnitShape present);

// Screens by their numbers, counted from 1.
struct ScreenRange {
    bool all = false;
    int first = 0, last = 0;

    bool contains(int number) const { return all || (first >= 1 && number >= first && number <= last); }
};
std::optional<ScreenRange> askLayerCopyRange(int layerNumber);
