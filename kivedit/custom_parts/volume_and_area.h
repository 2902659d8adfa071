#pragma once

#include "platform/drawing/ids.h"

#include <optional>

struct VolumeArea {
    double volume = 0, area = 0;
};

// In cubic and square metres, of a solid or of a deformable model: a marked block of polygon meshes. Nothing
// for any other entity.
std::optional<VolumeArea> ComputeEntityVolumeArea(AcDbObjectId entity);
