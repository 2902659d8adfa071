#pragma once

#include "kivoffice/export.h"
#include "platform/drawing/ids.h"

#include <QString>

namespace KivOffice {
// A kind of screen stands for that class alone, the last two for the classes that derive from them too.
enum class ssgetType { FoldScreen = 1, FoldScreen1, FoldScreen2, FsColoum, FsUnitDesignBase };
} // namespace KivOffice

// The screens or columns that the user picks, or all of the drawing. False when there is none.
KIVOFFICE_API bool kiv_Office_ssgetPart(AcDbObjectIdArray& ids, KivOffice::ssgetType kind, bool wholeDrawing,
                                        const QString& prompt);
