#pragma once

#include "platform/geometry/points.h"

#include <numbers>

constexpr double kPi = std::numbers::pi;
constexpr double kQuarterBulge = 0.41421356237309503; // of a quarter circle
const AcGeVector3d kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// The usual board of the tests.
constexpr double kThick = 18;
constexpr double kWhole = 600 * 400 * kThick;
