#pragma once

class TopoDS_Shape;

// 0 for a null shape.
double volumeOf(const TopoDS_Shape& shape);
double
roughVolumeOf(const TopoDS_Shape& shape); // in a moment; free surfaces make it up to some per cent wrong
double areaOf(const TopoDS_Shape& shape);
