#pragma once

class Board;
class ReferenceBoards;

struct OpeningSides {
    const Board &left, &right;
};

// The sides of an opening that gets a door or a drawer, from the boards picked for it: upper, lower, left and
// right. Where a back closes what would be the front, the right side was picked first.
OpeningSides findLeftAndRight(const ReferenceBoards& picked);
