#pragma once

#include "platform/geometry/curves.h"

class TopoDS_Shape;

// The solid that a flat face leaves behind on its way along a path. Null when there is none.
TopoDS_Shape sweep(const TopoDS_Shape& face, const Curve& path);
