#pragma once

// Fittings and purchased parts that belong to a board or to a report without being drawn.

#include "kivadd/model/board/board_records.h"
#include "kivedit/export.h"

#include <limits>
#include <vector>

// A batch may be a million: a row's count stops at the largest number rather than turning negative.
inline int limitedCount(qint64 count) {
    return int(std::min<qint64>(count, std::numeric_limits<int>::max()));
}

// Appends what the catalogue lists for `count` fittings: the parts that they are taken apart into, then those
// that go with them. `exploded` tells that there are parts of the first sort, which replace the fitting.
KIVEDIT_API void ExplodeHardwareItem(const QString& className, const QString& name, const QString& code,
                                     const QString& styleNo, int count, std::vector<tagDetailItem>& items,
                                     bool& exploded);

enum class AttachedParts {
    Add = 0,  // offers the rows of the last time, and appends those taken, fittings broken up
    Edit = 1, // shows the two lists, and replaces them
};

// Lets the user attach fittings of the catalogue and purchased parts. False, and the lists as they were, on
// cancel.
KIVEDIT_API bool EditAttachedParts(std::vector<tagDetailItem>& fittings,
                                   std::vector<tagDetailItem>& purchased, AttachedParts mode);
