#include "kivparam/units/parameters.h"

#include "kivadd/shell/texts.h"

#include <algorithm>
#include <cmath>

const tagParamData* findParam(const ParamList& parameters, const QString& name) {
    const auto found = std::ranges::find_if(
        parameters, [&](const tagParamData& parameter) { return sameText(parameter.name, name); });
    return found == parameters.end() ? nullptr : &*found;
}

void setParam(ParamList& parameters, const QString& name, double value) {
    for (tagParamData& parameter : parameters) {
        if (sameText(parameter.name, name))
            parameter.value = value;
    }
}

static bool liesInZone(double value, const tagDimZone& zone) {
    constexpr double kSame = 1e-10;
    if (zone.relation == u">")
        return value > zone.value;
    if (zone.relation == u"<")
        return value < zone.value;
    if (zone.relation == u">=")
        return value >= zone.value;
    if (zone.relation == u"<=")
        return value <= zone.value;
    if (zone.relation == u"=")
        return std::abs(value - zone.value) < kSame;
    if (zone.relation == u"!=")
        return std::abs(value - zone.value) >= kSame;
    return true;
}

bool MatchDimZones(const std::vector<tagDimZone>& zones, const ParamList& parameters) {
    for (const tagDimZone& zone : zones) {
        for (const tagParamData& parameter : parameters) {
            if (sameText(parameter.name, zone.name) && !liesInZone(parameter.value, zone))
                return false;
        }
    }
    return true;
}
