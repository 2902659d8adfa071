#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// Loose things that the user names, and that go the same way as one of the boards that he moves.
class Followers {
public:
    // Before the boards move. Asks nothing unless the user's settings want it; false when he cancels.
    bool SelectFollowers(const AcDbObjectIdArray& boards, bool wanted);
    void MoveFollowers() const; // afterwards

private:
    AcDbObjectIdArray entities;
    AcDbObjectId leader;
    AcGePoint3d start; // of the leader
};
