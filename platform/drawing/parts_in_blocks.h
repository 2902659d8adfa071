#pragma once

#include "platform/drawing/ids.h"

#include <functional>
#include <unordered_map>

// What stands in a block isn't counted before that is taken apart. This tells which references show some of
// what a list counts, through however many blocks. Each block is looked through once.
class PartsInBlocks {
public:
    using Test = std::function<bool(AcDbObjectId)>;
    explicit PartsInBlocks(Test counts) : counts(std::move(counts)) {}

    // False for what counts itself, and for a part: its block holds no others.
    bool isIn(AcDbObjectId entity);
    int countBlocks(const AcDbObjectIdArray& entities);

private:
    const Test counts;
    std::unordered_map<AcDbObjectId, bool> blocks;
};
