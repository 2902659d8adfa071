/*
 * Puts two questions to a worked-out solid: whether the modeller finds its shape valid, and how
 * many solids it holds.
 */
#include "platform/solids/soundness.h"

#include "platform/solids/shapes.h"
#include "platform/solids/solids.h"

#include <BRepCheck_Analyzer.hxx>
#include <TopExp_Explorer.hxx>

bool isSound(const AcDb3dSolid& solid) { return isSound(solid.shape()); }

bool isSound(const TopoDS_Shape& shape) {
    // Inside the attempt an invalid shape is turned into a null one.
    return !shape.IsNull() &&
           !attempt([&] { return BRepCheck_Analyzer(shape).IsValid() ? shape : TopoDS_Shape(); }).IsNull();
}

int pieceCount(const AcDb3dSolid& solid) {
    int count = 0;
    for (TopExp_Explorer piece(solid.shape(), TopAbs_SOLID); piece.More(); piece.Next())
        count++;
    return count;
}
