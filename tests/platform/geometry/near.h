#pragma once

#include "platform/geometry/curves.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Equal to the accuracy in which furniture is drawn.
MATCHER_P(Near, expected, "is near " + testing::PrintToString(expected)) {
    return (arg - expected).length() <= 1e-6;
}

// Points that don't lie on the curve are passed over.
inline std::vector<Curve> splitAt(const Curve& curve, const std::vector<AcGePoint3d>& points) {
    std::vector<double> params;
    for (const AcGePoint3d& point : points) {
        if (double param; curve.paramAtPoint(point, param))
            params.push_back(param);
    }
    return curve.splitAtParams(params);
}
