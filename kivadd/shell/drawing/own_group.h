#pragma once

#include "kivadd/shell/drawing/groups.h"

#include <algorithm>

// The board with what travels with it: its fittings, holes and attachments.
KIVADD_API AcDbObjectIdArray withOwnGroup(AcDbObjectId board);

// While this lives, a command that is given a board takes what the board's own group holds (its fittings and
// holes), but not the furniture that the board belongs to.
class OwnGroupOnly {
public:
    // A member of a unit has two own groups.
    explicit OwnGroupOnly(AcDbObjectId board, size_t ownGroups = 1) {
        kiv_GetOneObject_AllGroups(board, others);
        const auto endOfOwn = others.begin() + std::min(ownGroups, others.size());
        for (auto own = others.begin(); own != endOfOwn; ++own)
            kiv_MakeOneGroupSlectable(*own, true); // the user may have switched group selection off
        others.erase(others.begin(), endOfOwn);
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
