#include "kivadd/model/board/shape/face_picking.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/board_graphics.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

constexpr int kArrow = 2, kFace = 3; // colours of what is chosen
constexpr char kDirectionPrompt[] = "\n空格鍵選擇定位方向，回車確定";

// Shows one of two choices and lets the space bar change it. A click ends the choice like Enter.
void toggle(const QString& prompt, const std::function<void(bool on)>& show,
            const std::function<void()>& change) {
    if (isCancelled())
        return;
    show(true);
    acutPrintf(prompt);
    GrEvent event;
    while (acedGrRead(event)) {
        if (event.type == GrEvent::Move)
            continue;
        if (event.type != GrEvent::Key || event.key == kEnterKey)
            break;
        if (event.key != kSpaceKey)
            continue;
        show(false);
        change();
        show(true);
    }
}

// An arrow along an edge of the outline, halfway up the thickness.
void drawEdgeArrow(const FurnitureBoard& board, const AcGePoint3d& p1, const AcGePoint3d& p2, bool dir,
                   int colour) {
    const AcGeVector3d ez = board.thickness(), up = ez * (board.H / 2);
    drawArrowAlong((dir ? p2 : p1) + up, (dir ? p1 : p2) + up, ez, colour);
}

// Reads what every Board has, whatever its class.
bool readBoard(AcDbObjectId entity, Board& board) {
    return kiv_IsBoard(entity) && board.FromObjectId(entity);
}

} // namespace

void kiv_SelectNormalBdEdgeFixDir(Board* board, int edge, bool& dir) {
    dir = false;
    toggle(
        kDirectionPrompt, [&](bool on) { board->GrDraw_Face(edge, dir, on ? kArrow : 0); },
        [&] { dir = !dir; });
}

void kiv_SelectNormalBdEdgeFixDir(AcDbObjectId entity, int edge, bool& dir) {
    if (const auto board = openAs<Board>(entity))
        kiv_SelectNormalBdEdgeFixDir(board.get(), edge, dir);
}

void kiv_SelectRandomBdEdgeFixDir(FurnitureBoard* board, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                  bool& dir) {
    dir = false;
    toggle(
        kDirectionPrompt, [&](bool on) { drawEdgeArrow(*board, p1, p2, dir, on ? kArrow : 0); },
        [&] { dir = !dir; });
}

void kiv_SelectRandomBdEdgeFixDir(AcDbObjectId entity, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                  bool& dir) {
    if (const auto board = openAs<Board>(entity))
        kiv_SelectRandomBdEdgeFixDir(board.get(), p1, p2, dir);
}

void kiv_SelectBoardFace(const QString& prompt, FurnitureBoard* board, const std::array<int, 2>& faces,
                         int& chosen) {
    if (!board->kivIsKindOf(Board::GetThisClass()))
        return;
    chosen = chosen != 0;
    auto show = [&](bool on) {
        static_cast<Board*>(board)->GrdrawFaceOrEdge(faces[chosen], {}, {}, on ? kFace : 0);
    };
    toggle(prompt, show, [&] { chosen = 1 - chosen; });
}

void kiv_SelectBdPosFace(const QString& prompt, FurnitureBoard* board, bool& top) {
    int chosen = 1;
    kiv_SelectBoardFace(prompt, board, {6, 5}, chosen);
    top = chosen == 1;
}

void kiv_SelectBdPosFace(const QString& prompt, AcDbObjectId entity, bool& top) {
    if (const auto board = openAs<Board>(entity))
        kiv_SelectBdPosFace(prompt, board.get(), top);
}

bool kiv_GetRandomBdEdge(AcDbObjectId entity, AcGePoint3d& p1, AcGePoint3d& p2) {
    Board board;
    return readBoard(entity, board) && board.GetRandomBdEdge(p1, p2);
}

bool kiv_GetRandomEdgeFace(AcDbObjectId entity, bool erase, AcGePoint3d& origin, AcGePoint3d& xPoint,
                           AcGePoint3d& yPoint, AcGePoint3d& outPoint) {
    const auto board = openAs<Board>(entity);
    return board && board->GetRandomEdgeFace(erase, origin, xPoint, yPoint, outPoint);
}

bool kiv_GetBdFaceCords(AcDbObjectId entity, int face, AcGePoint3d& origin, AcGePoint3d& xPoint,
                        AcGePoint3d& yPoint, AcGePoint3d& outPoint) {
    Board board;
    return readBoard(entity, board) && board.GetFaceNoCords(face, origin, xPoint, yPoint, outPoint);
}

bool kiv_GetBdFaceNoByNormal(AcDbObjectId entity, const AcGeVector3d& normal, int& face) {
    Board board;
    return readBoard(entity, board) && board.GetHoleFaceNo({}, AcGePoint3d{} - normal.normal() * 100, face);
}

void kiv_AddToBoardGroup(AcDbObjectId entity, AcDbObjectId board) {
    if (entity.isNull())
        return;
    ownGroup(board); // makes it
    kiv_AddToObjectGroup(entity, board, true);
}
