#pragma once

#include "kivhardware/model/row_rule.h"

// A fitting on a line along its board, as it was placed there.
struct LineMember {
    double place = 0, length = 0;
    bool fromFarEnd = false;     // measured from there
    std::optional<RowRule> rule; // of one that stands in a row
};

// Where the fittings of one kind belong when their board has got another length. That follows from how they
// were placed alone, so it doesn't matter which lengths the board has had in between.
//
// A row follows its rule. Of other fittings the outer ones and what stands beside them keep to their ends,
// what stands in the middle stays there, and the rest keep their part of the way between the outer ones. When
// two would come nearer to each other than `room`, or the rule has no place for all, they stay together: in
// the middle of the board if they can, and else as far from their end, where it may leave some beyond the
// other one.
KIVHARDWARE_API std::vector<double> placesOn(double length, const std::vector<LineMember>& line, double room);
