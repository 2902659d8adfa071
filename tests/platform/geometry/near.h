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
