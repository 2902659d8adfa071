#include "kivadd/model/board/picked_board.h"

#include "kivadd/model/board/board.h"

HighlightedBoard::HighlightedBoard(const FurnitureBoard& board) : board(board) { board.highlight(); }

HighlightedBoard::~HighlightedBoard() { board.unhighlight(); }

LitBoard::LitBoard(const QString& prompt) : LitBoard(pickBoard(prompt)) {}

LitBoard::LitBoard(std::unique_ptr<Board> picked) : board(std::move(picked)) {
    if (board)
        light.emplace(*board);
}

LitBoard::~LitBoard() = default;
