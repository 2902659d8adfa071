#pragma once

// Picked boards may have been drawn with any axes. Fitting describes them in the directions of the carcass:
// across from left to right, back from its front to its rear, and up. Boards that don't fit give nothing.

#include "kivadd/model/pairs/board_pairs.h"
#include "platform/editor/output.h"

#include <QStringList>

// Boards that don't fit end a command; a person hears why.
template <class Fit> std::optional<Fit> orSay(std::optional<Fit> fit) {
    if (!fit)
        hint("所選的板圍不成安裝空間,請看清提示要的是哪一塊。");
    return fit;
}

constexpr double kDeepestGroove = 40; // that holds a back: no room in which a board could stand

// Two parallel uprights: length back, width up, thickness across. So the left origin is the lower front
// corner of the outer face, the right one that of the inner face.
struct Sides {
    BoardFrame left, right;

    AcGeVector3d across() const { return left.thickness(); }
    AcGeVector3d back() const { return left.length(); }
    AcGeVector3d up() const { return left.width(); }
    double clearWidth() const { return clearDistance(left, right); }
    double outerWidth() const { return left.H + clearWidth() + right.H; }
};
std::optional<Sides> fitSides(const Board& left, const Board& right);

// Two boards one above the other, with their thickness and their length in these directions. The upper one
// has to lie where `up` points.
struct Levels {
    BoardFrame upper, lower;

    double clearHeight() const { return clearDistance(lower, upper); }
};
std::optional<Levels> fitLevels(const Board& upper, const Board& lower, const AcGeVector3d& up,
                                const AcGeVector3d& length);

// How far a door or a drawer front lies over each of the boards around it; a negative one leaves a gap.
struct Covers {
    double up = 0, down = 0, left = 0, right = 0;
};

// The space between four boards. The upper and the lower one: length across, width back, thickness up.
struct Opening : Sides, Levels {
    // For the dialog of reference sizes: clear height and width, then the thicknesses of the upper, lower,
    // left and right board.
    QStringList referenceTexts() const;

    // A door or drawer front: length across, width up, thickness out of the carcass. It lies against the
    // first board that it covers, of left, right, upper and lower; otherwise `indent` inside the left one.
    BoardFrame front(const Covers& covers, double indent, double L, double W, double H) const;
};
// The upper and the lower board may stand on edge, as a rail does: their height counts as thickness then.
std::optional<Opening> fitOpening(const Board& upper, const Board& lower, const Board& left,
                                  const Board& right);
