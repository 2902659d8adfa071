#include "platform/editor/ucs.h"

#include "platform/editor/prompts.h"

#include <vector>

namespace {
AcGeMatrix3d current;
std::vector<AcGeMatrix3d> earlier;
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
}

AcGeVector3d ucsNormal() { return current.axis(2).normal(); }

const AcGeMatrix3d& ucsMatrix() { return current; }
AcGePoint3d ucsToWorld(const AcGePoint3d& point) { return current * point; }
AcGePoint3d worldToUcs(const AcGePoint3d& point) { return current.inverse() * point; }
