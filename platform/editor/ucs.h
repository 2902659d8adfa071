#pragma once

#include "platform/geometry/matrix.h"

// The current coordinate system (see prompts.h for reading it) and those before it. Every setting puts one
// entry on the stack, also when nothing changes, so that brackets of setting and restoring always match.
void setUcs(const AcGeMatrix3d& toWorld);
bool restorePreviousUcs(); // false when there is none
void resetUcs();           // the world's, without a past and a last point: a drawing was opened
AcGeVector3d ucsNormal();  // its Z axis

AcGePoint3d& lastPoint(); // that the user gave, in world coordinates
