#pragma once

#include "kivparam/units/param_unit.h"

// All units that the designer has defined: the file "ParamUnitLib.dat". Nobody keeps it in memory between
// commands.
class KIVPARAM_API ParamUnitLib {
public:
    // False for a file that is missing (with a message), can't be opened or is empty. One that is no library
    // or is damaged gives a message, no units and true; with bytes behind its last unit, the message and the
    // units.
    bool ReadData();
    bool ReadFile(const QString& name); // the same for another file
    // Replaces the file, but makes none, and never replaces one that it couldn't read whole. What another
    // window has written since the reading stays. Says why when it fails; the file is as it was then.
    bool WriteData();
    bool isChanged() const; // since it was last read or written

    // The first unit of that type and name, whatever their case.
    bool GetParamUnitByTypeName(const QString& type, const QString& name, Param_Unit& unit) const;

    void SetValue(const ParamUnitLib& other) { *this = other; }
    void Serialize(Archive& archive);

    std::vector<Param_Unit> units;

private:
    std::optional<std::vector<Param_Unit>> unitsAtStart; // of the file that was read
    bool readingFailed = false;                          // the file may hold units that this object lacks
};
