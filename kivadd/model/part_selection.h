#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <functional>

namespace Kiv {
enum class ssgetType {
    Any,
    Part,
    FurnitureBoard,
    Board,
    CurveBoard,
    BoardOrCurveBoard,
    FrameBoard,
    Primitive,
};
}

// The entities that the user picks, or all of the drawing, as far as they are of the wanted type. False when
// none is left.
KIVADD_API bool kiv_ssgetPart(AcDbObjectIdArray& ids, Kiv::ssgetType type, bool wholeDrawing,
                              const QString& prompt);
// The same for parts that pass a test.
KIVADD_API bool selectParts(AcDbObjectIdArray& ids, const std::function<bool(AcDbObjectId)>& wanted,
                            bool wholeDrawing, const QString& prompt);
// Only what he picks himself: a shelf, and not the cabinet that it is grouped with.
KIVADD_API bool pickSingly(AcDbObjectIdArray& ids, Kiv::ssgetType type, const QString& prompt);

// For other modules; nothing here calls these.
KIVADD_API void kiv_GetAllObjByAppName(const QString& application, AcDbObjectIdArray& ids);
