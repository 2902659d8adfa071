/*
 * Describes a single hole in the coordinates of one board face, and keeps it as a fitting. The
 * command picks a board and a face, asks for the sizes, and places the fitting only when
 * PrePareHwData accepts them. That call copies the face's frame, from which Drill later builds the
 * hole in world coordinates. A through hole takes its depth from the board, both when it is
 * prepared and when it is resettled.
 */
#include "kivhardware/drilling/free_hole.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivhardware/drilling/asked_sizes.h"
#include "platform/editor/prompts.h"

namespace {

// Gives the board's extent at right angles to the face: the thickness behind 5 and 6, the width
// behind 1 and 3, the length behind 2 and 4.
double sizeBehindFace(const Board& board, int face) {
    return face >= 5 ? board.H : face % 2 ? board.W : board.L;
}

// True for the second keyword; Enter takes the first.
bool askEither(const QString& prompt, const QString& first, const QString& second, bool& isSecond) {
    QString answer;
    acedInitGet(0, first + ' ' + second);
    const PromptResult result = acedGetKword(prompt, answer);
    isSecond = result == RTNORM && answer == second;
    return result != RTCAN;
}

// Position comes before size, since the room left beyond the first corner limits a rectangle. On a
// face 60 long the corner is offered at 30, and the offered length of 50 drops to 30. A radius may
// reach past the edge.
bool askHole(const Board& board, int face, tagRandomHole& hole) {
    constexpr double kSmallest = 0.1;
    double faceX = 0, faceY = 0;
    board.GetFaceNo_Dim(face, faceX, faceY);
    hole = {.x = faceX / 2, .y = faceY / 2, .radius = 4, .length = 50, .width = 20, .depth = 10};
    bool rectangular = false;
    if (!askEither("\n方孔<R>/<圓孔>:", "C", "R", rectangular) ||
        !askEither("\n通孔<T>/<盲孔>:", "B", "T", hole.through))
        return false;
    hole.round = !rectangular;
    const QString point = hole.round ? "圓心" : "第一角";
    if (!askSize(point + "的X", hole.x, 0, faceX) || !askSize(point + "的Y", hole.y, 0, faceY))
        return false;
    const bool sized = hole.round ? askSize("半徑", hole.radius, kSmallest, std::max(faceX, faceY))
                                  : askSize("X向長度", hole.length, kSmallest, faceX - hole.x) &&
                                        askSize("Y向寬度", hole.width, kSmallest, faceY - hole.y);
    return sized && (hole.through || askSize("深度", hole.depth, kSmallest, sizeBehindFace(board, face)));
}

} // namespace

HoleHardWare::HoleHardWare() {
    name = "單板自由鑽孔";
    kindText = "虛擬五金連接件";
    // Stored under its own name, apart from OwnItems, so a drawing without the entry keeps the
    // default of true.
    alsoStore("cutsEdge", {XCode::Short, &cutsEdge});
}

// The first id is the board that is drilled. The members are already set when the sizes are
// tested, so after false the object must not be placed.
bool HoleHardWare::PrePareHwData(const AcDbObjectIdArray& ids, int face, const tagRandomHole& description) {
    const auto board = ids.empty() ? nullptr : openAs<Board>(ids.front());
    const auto frame = board ? board->face(face) : std::nullopt;
    if (!frame || face > 6)
        return false;
    SetBoardIdArray(ids);
    SetFrame(frame->origin, frame->x, frame->y, frame->out);
    hole = description;
    if (hole.through)
        hole.depth = sizeBehindFace(*board, face);
    // A round hole cuts the edge when its centre is nearer to one than its radius: x = 3 with
    // radius 4 does, x = 4 doesn't. A rectangular hole is never marked.
    cutsEdge = hole.round && std::min({hole.x, hole.y, frame->x.length() - hole.x,
                                       frame->y.length() - hole.y}) < hole.radius;
    return hole.depth > 0 && (hole.round ? hole.radius > 0 : hole.length > 0 && hole.width > 0);
}

bool HoleHardWare::Resettle(const AcGeVector3d& way, const Board& board, const Board* second) {
    int face = 0;
    const double before = hole.depth;
    // The line from fix[3] to the frame's origin runs into the board and so finds the face again.
    // If the board grows from 18 to 25, a through hole follows and the result is true; a blind one
    // keeps its depth.
    if (hole.through && board.GetHoleFaceNo(fix[3], fix[0], face))
        hole.depth = sizeBehindFace(board, face);
    return HardWare::Resettle(way, board, second) || std::abs(before - hole.depth) > 0.01;
}

std::vector<Holes> HoleHardWare::Drill() const {
    const AcGeVector3d x = Towards(fix[1]), y = Towards(fix[2]);
    const AcGePoint3d mouth = fix[0] + x * hole.x + y * hole.y, bottom = mouth - Towards(fix[3]) * hole.depth;
    if (hole.round)
        return {{roundHole(hole.through ? tagHole::RoundThrough : tagHole::RoundBlind, mouth, bottom,
                           2 * hole.radius, hole.depth)}};
    // For a rectangle `centre` holds the first corner, and the other three follow around the mouth
    // in order.
    return {{tagHole{.kind = hole.through ? tagHole::RectThrough : tagHole::RectBlind,
                     .centre = mouth,
                     .axisPoint = bottom,
                     .corner2 = mouth + x * hole.length,
                     .corner3 = mouth + x * hole.length + y * hole.width,
                     .corner4 = mouth + y * hole.width,
                     .depth = hole.depth}}};
}

void HoleHardWare::OwnItems(ItemExchange& items) {
    items(hole.round, hole.through, hole.x, hole.y, hole.radius, hole.length, hole.width, hole.depth);
}

void cmd_RandomHole() {
    const CCadCommandStart command;
    const LitBoard board("\n請選擇板：");
    if (!board)
        return;
    int face = 0;
    tagRandomHole description;
    HoleHardWare hole;
    if (board->GetFaceNo(face, 1) && askHole(*board, face, description) &&
        hole.PrePareHwData({board->id}, face, description))
        hole.Place();
}
