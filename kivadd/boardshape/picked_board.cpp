#include "kivadd/boardshape/picked_board.h"

#include "kivadd/boardshape/own_group.h"
#include "kivadd/model/board.h"
#include "kivadd/shell/command_bracket.h"
#include "kivadd/shell/coordinate_systems.h"
#include "kivadd/shell/drawing_settings.h"
#include "kivadd/shell/part_factory.h"
#include "kivadd/shell/picking.h"
#include "platform/editor/commands.h"

std::unique_ptr<Board> pickBoard(const QString& prompt) {
    AcDbObjectId id;
    AcGePoint3d at;
    std::unique_ptr<FurniturePart> part;
    if (!kiv_SelectObject(prompt, id, at) || !kiv_IsBoard(id) || !KIV_OpenPart(part, id))
        return nullptr;
    return std::unique_ptr<Board>(static_cast<Board*>(part.release()));
}

HighlightedBoard::HighlightedBoard(Board& board) : board(board) { board.highlight(); }

HighlightedBoard::~HighlightedBoard() { board.unhighlight(); }

void rotateBoard(AcDbObjectId board, const AcGePoint3d& origin, const AcGePoint3d& onX,
                 const AcGePoint3d& onY, double degrees) {
    const OwnGroupOnly ownGroup(board);
    kiv_Ucs3Point(origin, onX, onY);
    kiv_OSNAP_OFF();
    acedCommand("ROTATE", {board, "", AcGePoint3d(), degrees});
    kiv_OSNAP_ON();
    kiv_SETPUCS();
}
