#include "kivadd/model/board/picked_board.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/motion.h"
#include "kivadd/shell/drawing/coordinate_systems.h"

#include <numbers>

HighlightedBoard::HighlightedBoard(const FurnitureBoard& board) : board(board) { board.highlight(); }

HighlightedBoard::~HighlightedBoard() { board.unhighlight(); }

LitBoard::LitBoard(const QString& prompt) : LitBoard(pickBoard(prompt)) {}

LitBoard::LitBoard(std::unique_ptr<Board> picked) : board(std::move(picked)) {
    if (board)
        light.emplace(*board);
}

LitBoard::~LitBoard() = default;

void rotateBoard(AcDbObjectId board, const AcGePoint3d& origin, const AcGePoint3d& onX,
                 const AcGePoint3d& onY, double degrees) {
    const AcGePoint3d onZ = origin + kiv_GetUcsMatrix(origin, onX, onY).axis(2) * 100;
    movePart(board, {Kiv::MobileStyle::Turns, origin, onZ}, degrees * std::numbers::pi / 180);
}
