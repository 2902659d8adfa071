#pragma once

#include "kivadd/shell/drawing/groups.h"

// While this lives, a command that is given a board takes what the board's own group holds (its fittings and
// holes), but not the furniture that the board belongs to.
class OwnGroupOnly {
public:
    explicit OwnGroupOnly(AcDbObjectId board) {
        kiv_GetOneObject_AllGroups(board, others);
        if (!others.empty())
            others.erase(others.begin());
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
