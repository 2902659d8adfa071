#pragma once

#include "platform/geometry/curves.h"

#include <optional>

// An outline made of curves as other programs leave them: ends meet within few decimals, corners are splines,
// and lines are there twice.
struct JoinedCurves {
    OutlineShape outline;
    std::vector<size_t> joined; // which of the others are in it
};
// How far apart ends may lie that meet, among lines of that length: programs that write few decimals leave
// them so. In metres, separate boards stand as near to each other.
double slackAmong(double longest);
// The first one with all that go on from its ends, in any order and direction; nothing when it is no outline.
std::optional<JoinedCurves> joinCurves(const Curve& first, const std::vector<Curve>& others);
