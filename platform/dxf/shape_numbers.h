#pragma once

#include <string_view>

// Whether a shape in the modeller's binary form says nothing that makes no sense. The modeller takes every
// count, number and name of a part there as it stands; a forged one would crash it, or cost all memory, or
// hours.
bool hasSoundNumbers(std::string_view bytes);
