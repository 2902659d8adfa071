#pragma once

// What the modeller reports as done isn't always a body. Both questions work the solid out.

class AcDb3dSolid;
class TopoDS_Shape;

// Whether its faces enclose a space properly. To find out takes about as long as a cut.
bool isSound(const AcDb3dSolid& solid);
bool isSound(const TopoDS_Shape& shape);

// Of how many loose pieces it consists; 0 when nothing is left of it.
int pieceCount(const AcDb3dSolid& solid);
