/*
 * Keeps the current coordinate system, the stack of those before it and the last point as globals,
 * and converts points between that system and the world.
 */
#include "platform/editor/ucs.h"

#include "platform/editor/prompts.h"

#include <vector>

namespace {
AcGeMatrix3d current;
std::vector<AcGeMatrix3d> earlier;
AcGePoint3d last;
} // namespace

void setUcs(const AcGeMatrix3d& toWorld) {
    earlier.push_back(current);
    current = toWorld;
}

bool restorePreviousUcs() {
    if (earlier.empty())
        return false;
    current = earlier.back();
    earlier.pop_back();
    return true;
}

void resetUcs() {
    current = {};
    earlier.clear();
    last = {};
}

AcGeVector3d ucsNormal() { return current.axis(2).normal(); }

// Hands out the variable itself: assigning to the result sets the last point.
AcGePoint3d& lastPoint() { return last; }

const AcGeMatrix3d& ucsMatrix() { return current; }
AcGePoint3d ucsToWorld(const AcGePoint3d& point) { return current * point; }
AcGePoint3d worldToUcs(const AcGePoint3d& point) { return current.inverse() * point; }
