#pragma once

#include "platform/geometry/curves.h"

#include <TopoDS_Wire.hxx>

// The edges of a curve in the order of its travel, joined. Segments without length are left out; null when
// nothing remains.
TopoDS_Wire wireOf(const Curve& curve);
