#pragma once

// Fittings of earlier releases don't tell the rule of their row. It is read from where they stand, once.

#include "kivhardware/model/hardware.h"

void findMissingRules(const std::vector<HardWare::Joint>& joints);

// The places of some fittings along a joint, in any order.
struct Row {
    std::vector<double> places;
    double length = 0;
};

// The rules of rows that don't tell them, as a joiner would read them from where the fittings stand, in the
// order of the rows and their places. Nothing for a row that was measured from one end. Of equal rows in
// joints of nearly the same length one is the copy of the other.
KIVHARDWARE_API std::vector<std::optional<std::vector<RowRule>>> readRules(const std::vector<Row>& rows);
