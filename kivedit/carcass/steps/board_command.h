#pragma once

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/command_bracket.h"

// For the constructor of a class of boards. Its layer is named as its boards are until the user renames one.
inline void describeBoard(Board& board, const QString& name, int colour, const QString& lengthCaption,
                          const QString& widthCaption) {
    board.name = board.layer = name;
    board.colour = colour;
    board.lengthCaption = lengthCaption;
    board.widthCaption = widthCaption;
}

// The whole of a command that makes one board.
template <std::derived_from<Board> Kind> void buildBoard() {
    const CCadCommandStart command;
    if (Kind board; board.GetDataFromDlg())
        board.Rebuild();
}
