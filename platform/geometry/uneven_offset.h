#pragma once

#include "platform/geometry/curves.h"

#include <optional>

// A closed outline that runs counter-clockwise, with each segment moved inwards by a distance of its own, 0
// or more. Neighbours are extended or trimmed to where they meet, and joined by a short step where they don't
// meet near their ends. Segments of which their neighbours leave nothing are left out. Nothing when no single
// outline remains.
std::optional<OutlineShape> pulledIn(const OutlineShape& outline, const std::vector<double>& distances);
