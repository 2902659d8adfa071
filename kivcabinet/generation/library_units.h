#pragma once

// Units and accessories that are library drawings. Their attributes tell the size in which they were drawn.

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <QString>

#include <optional>

struct UnitSize {
    double width = 0, depth = 0, height = 0;

    bool isPositive() const { return width > 0 && depth > 0 && height > 0; }
    bool operator==(const UnitSize&) const = default;
    AcGeScale3d scaleTo(const UnitSize& wanted) const {
        return {wanted.width / width, wanted.depth / depth, wanted.height / height};
    }
};

// None, with a warning, when a size is missing or nothing could be scaled from it.
std::optional<UnitSize> sizeOfDrawing(const QString& file);
std::optional<UnitSize> drawnSizeOf(AcDbObjectId reference);
// False when the user cancels, or a script picks something else. A person is asked again.
bool pickLibraryUnit(const QString& prompt, AcDbObjectId& unit, UnitSize& drawn);
