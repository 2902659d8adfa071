#pragma once

#include <vector>

struct DrawingData;
struct ObjectSlot;

// Whether these blocks of the drawing can be drawn and measured in a time that somebody would wait for. They
// can't when they nest or multiply as those of no drawing do, or when one shows itself. No such file is read,
// so none may be written. What a file only gives the number of makes no room for more.
bool canBeUnfolded(const DrawingData& data, const std::vector<ObjectSlot*>& blocks, int onlyCounted = 0);
