#include "kivadd/model/board/picked_board.h"

#include "kivadd/model/board/board.h"

static bool isLit(AcDbObjectId entity) {
    const AcDbObjectPointer<AcDbEntity> opened(entity);
    return opened && opened->isHighlighted();
}

HighlightedBoard::HighlightedBoard(const FurnitureBoard& board) : board(board), wasLit(isLit(board.id)) {
    board.highlight();
}

HighlightedBoard::~HighlightedBoard() {
    if (!wasLit)
        board.unhighlight();
}

LitBoard::LitBoard(const QString& prompt, const AcDbObjectIdArray& before, const BoardFault<Board>& faultOf)
    : LitBoard(pickBoard(prompt, before, faultOf)) {}

LitBoard::LitBoard(std::unique_ptr<Board> picked) : board(std::move(picked)) {
    if (board)
        light.emplace(*board);
}

LitBoard::~LitBoard() = default;
