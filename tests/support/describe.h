#pragma once

#include <string>
#include <vector>

class AcDbDatabase;

// The drawing as lines of text, with all that a user could measure.
std::vector<std::string> describe(const AcDbDatabase& drawing);
