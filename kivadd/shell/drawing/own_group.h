#pragma once

#include "kivadd/shell/drawing/groups.h"

#include <algorithm>

// While this lives, a command that is given a board takes what the board's own group holds (its fittings and
// holes), but not the furniture that the board belongs to.
class OwnGroupOnly {
public:
    // A member of a unit has two own groups.
    explicit OwnGroupOnly(AcDbObjectId board, size_t ownGroups = 1) {
        kiv_GetOneObject_AllGroups(board, others);
        others.erase(others.begin(), others.begin() + std::min(ownGroups, others.size()));
        setSelectable(false);
    }
    ~OwnGroupOnly() { setSelectable(true); }
    OwnGroupOnly(const OwnGroupOnly&) = delete;
    OwnGroupOnly& operator=(const OwnGroupOnly&) = delete;

private:
    void setSelectable(bool selectable) {
        for (AcDbObjectId group : others)
            kiv_MakeOneGroupSlectable(group, selectable);
    }

    AcDbObjectIdArray others;
};
