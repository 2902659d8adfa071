#pragma once

#include "kivparam/export.h"

#include <QString>

#include <vector>

class Archive;

// A driving parameter of a unit. Names are compared whatever their case.
struct tagParamData {
    QString name;
    double value = 0;
    QString description;

    bool operator==(const tagParamData&) const = default;
};

KIVPARAM_API void exchangeParameter(tagParamData& parameter, Archive& archive); // reads or writes it

using ParamList = std::vector<tagParamData>;

KIVPARAM_API const tagParamData* findParam(const ParamList& parameters, const QString& name); // or null
// Gives the value to every parameter of that name; adds none.
KIVPARAM_API void setParam(ParamList& parameters, const QString& name, double value);

// A condition on a parameter: H >= 700.
struct tagDimZone {
    QString name;
    QString relation; // > < = >= <= !=
    double value = 0;
};

// Whether all conditions hold. One with another relation, or on a parameter that isn't there, asks nothing.
KIVPARAM_API bool MatchDimZones(const std::vector<tagDimZone>& zones, const ParamList& parameters);

// The first of several cases whose `conditions` hold; null when there is none.
template <class Case> const Case* firstMatch(const std::vector<Case>& cases, const ParamList& parameters) {
    for (const Case& candidate : cases) {
        if (MatchDimZones(candidate.conditions, parameters))
            return &candidate;
    }
    return nullptr;
}
