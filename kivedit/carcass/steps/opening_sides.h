#pragma once

class Board;
class ReferenceBoards;
struct Opening;

struct OpeningSides {
    const Board &left, &right;
};

// The sides of an opening that gets a door or a drawer, from the boards picked for it: upper, lower, left and
// right. Where a back closes what would be the front, the right side was picked first.
OpeningSides findLeftAndRight(const ReferenceBoards& picked);

// How deep a box may be that begins so far behind the front edges of the sides: up to the back.
double roomBehind(const Opening& opening, double front);
