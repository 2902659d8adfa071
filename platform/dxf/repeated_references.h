#pragma once

#include "platform/drawing/ids.h"

#include <vector>

struct DrawingData;

// Others draw a row of holes as one reference, which shows its block in columns and rows.
struct RepeatedReference {
    AcDbObjectId first;
    int columns = 1, rows = 1;
    double across = 0, up = 0; // from one to the next
};

// Each repetition becomes a reference of its own, in the same groups. Gives how many would be too many. At
// the end, when all handles of the file are taken.
qint64 repeatReferences(DrawingData& data, const std::vector<RepeatedReference>& repeated);
