#pragma once

// Where a board lay when a fitting was placed, compared with where it lies now.

#include "kivadd/model/board/board.h"
#include "kivhardware/model/hardware.h"

#include <algorithm>

inline constexpr double kSamePlace = 0.01;

inline std::array<std::pair<AcGeVector3d, double>, 3> axesOf(const Board& board) {
    return {{{board.length(), board.L}, {board.width(), board.W}, {board.thickness(), board.H}}};
}

inline BoardCorners cornersOf(const Board& board) { return {board.p0, board.farCorner()}; }
inline AcGePoint3d middleOf(const BoardCorners& corners) {
    return corners[0] + (corners[1] - corners[0]) / 2;
}
inline bool isKnown(const BoardCorners& corners) { return !corners[0].isEqualTo(corners[1]); }

inline bool hasSizeOf(const Board& board, const BoardCorners& before) {
    return std::ranges::all_of(axesOf(board), [&](const auto& axis) {
        return std::abs(std::abs((before[1] - before[0]).dotProduct(axis.first)) - axis.second) < kSamePlace;
    });
}

// Whether one end of the board is where it was, in each direction.
inline bool sharesEnds(const Board& board, const BoardCorners& before) {
    return std::ranges::all_of(axesOf(board), [&](const auto& axis) {
        const auto [start, end] = std::minmax(
            {(before[0] - board.p0).dotProduct(axis.first), (before[1] - board.p0).dotProduct(axis.first)});
        return std::min(std::abs(start), std::abs(end - axis.second)) < kSamePlace;
    });
}
