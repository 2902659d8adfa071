#include "kivadd/model/board/shape/board_graphics.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/editor/output.h"

namespace {

// Strokes, each given by its ends.
using Strokes = std::vector<AcGePoint3d>;

struct Letter {
    AcGeVector3d right, up;
    Strokes strokes;
};

void draw(const Strokes& strokes, int colour) { kiv_GR_Draw(LineChain::Pairs, strokes, colour); }

constexpr int kRed = 1, kYellow = 2, kGreen = 3;
constexpr double kStep = 100;     // of the grid on which letters and arrow heads are drawn
constexpr double kOverhang = 200; // how far an axis stands out of the board
constexpr double kUpright = 400;  // the axis of the thickness, which is the largest mark of all three

// An axis. It lies on the board as far as `end`; what stands out there is a mark with its letter.
void drawAxis(const AcGePoint3d& origin, const AcGePoint3d& end, const AcGePoint3d& tip,
              const AcGeVector3d& side, const Letter& letter, int arrowColour, int letterColour) {
    const AcGePoint3d back = tip - (tip - end).normal() * kStep;
    const AcGeVector3d half = side * (kStep / 2);
    const MarkPlace place{end, kUpright};
    if (origin != end)
        draw({origin, end}, arrowColour);
    drawMark(place, LineChain::Pairs, {end, tip, tip, back + half, tip, back - half}, arrowColour);
    drawWriting(place, letter.strokes, letter.right, letter.up, letterColour);
}

// Letters stand behind the tip of their axis, on a grid with the steps i to the right and j upwards.
Letter letterX(const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    return {i, j, {tip + i + j, tip + i * 2 - j, tip + i - j, tip + i * 2 + j}};
}

Letter letterL(const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d foot = tip + i - j;
    return {i, j, {tip + i + j, foot, foot, tip + i * 2 - j}};
}

Letter letterY(const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d fork = tip + j * 2, top = tip + j * 3;
    return {i, j, {tip + j, fork, fork, top - i, fork, top + i}};
}

Letter letterW(const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d left = tip + j - i / 2, right = tip + j + i / 2, top = tip + j * 3;
    return {i, j, {top, left, left, top - i, top, right, right, top + i}};
}

Letter letterZ(const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d near = tip + j, far = tip + j * 2;
    return {j, i, {near + i, far + i, near - i, far + i, near - i, far - i}}; // it reads along its axis
}

} // namespace

void drawArrowAlong(const AcGePoint3d& tail, const AcGePoint3d& tip, const AcGeVector3d& up, int colour) {
    constexpr double kHead = 60;
    const AcGeVector3d third = (tip - tail) / 3;
    draw({tail, tip}, colour);
    drawMark({tip, std::max(third.length(), 2 * kHead)}, LineChain::Pairs,
             {tip, tip - third + up * kHead, tip, tip - third - up * kHead}, colour);
}

// Twice: on the edge and halfway across the board.
void Board::GrDraw_Face(int edge, bool reverse, int colour) {
    if (edge < 1 || edge > 4)
        return;
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const bool alongLength = edge == 1 || edge == 3;
    const AcGeVector3d along = alongLength ? ex * L : ey * W;
    const AcGeVector3d across = (alongLength ? ey * W : ex * L) * (edge == 1 || edge == 4 ? 1 : -1);
    AcGePoint3d start = edge == 1 || edge == 4 ? p0 : p0 - across, end = start + along;
    if (reverse)
        std::swap(start, end);
    constexpr double kLift = 15;
    for (const AcGeVector3d& move : {ez * kLift, ez * kLift + across / 2})
        drawArrowAlong(start + move, end + move, ez, colour);
}

void Board::GrDraw_Cords(bool letters, bool thickness, bool show) {
    const AcGeVector3d ex = length(), ey = width(), ez = BoardFrame::thickness();
    const AcGePoint3d endX = p0 + ex * L, endY = p0 + ey * W;
    const AcGePoint3d x = endX + ex * kOverhang, y = endY + ey * kOverhang, z = p0 + ez * kUpright;
    const AcGeVector3d i = ex * kStep, j = ey * kStep;
    const int arrows = show ? kGreen : 0, names = show ? kYellow : 0;
    drawAxis(p0, endX, x, ey, (letters ? letterX : letterL)(x, i, j), arrows, names);
    drawAxis(p0, endY, y, ex, (letters ? letterY : letterW)(y, i, j), arrows, names);
    if (thickness)
        drawAxis(p0, p0, z, ex, letterZ(z, i, ez * kStep), arrows, names);
}

void Board::GrDraw_Contour(bool show) {
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const AcGePoint3d corners[] = {p0, p0 + ex * L, p0 + ex * L + ey * W, p0 + ey * W};
    const AcGeVector3d up = ez * H;
    for (int i = 0; i < 4; i++) {
        const AcGePoint3d &from = corners[i], &to = corners[(i + 1) % 4];
        draw({from, to, from + up, to + up, from, from + up}, show ? kRed : 0);
    }
}

void Board::GrDraw_ForEditing(bool show) {
    GrDraw_EdgeNo(show);
    GrDraw_PosFace(show);
    GrDraw_Cords(false, false, show);
}

void Board::GrdrawFaceOrEdge(int face, const AcGePoint3d& e1, const AcGePoint3d& e2, int colour) {
    const AcGeVector3d edge = e2 - e1, edgeUp = thickness() * H;
    const FaceFrame onEdge{e1, edge, edgeUp, edge.crossProduct(edgeUp)};
    const auto [origin, x, y, out] = face <= 6 ? BoardFrame::face(face).value_or(onEdge) : onEdge;
    const AcGePoint3d onX = origin + x, onY = origin + y, opposite = onX + y;
    draw({origin, onX, onX, opposite, opposite, onY, onY, origin}, colour);

    // An arrow stands on the middle of the face; its head begins at its foot.
    const double size = systemParameters().Arrow_Size;
    const AcGeVector3d up = out.normal() * size, i = x.normal() * (size / 6), j = y.normal() * (size / 6);
    const AcGePoint3d middle = origin + (x + y) / 2, base = middle + up;
    const AcGePoint3d tip = base + up * (2.0 / 3);
    drawMark({middle, middle.distanceTo(tip)}, LineChain::Pairs,
             {middle, tip, tip, base + i, tip, base - i, tip, base + j, tip, base - j, base + i, base - i,
              base + j, base - j},
             colour);
}

void Board::GrdrawSixFaceCords(int face, int arrowColour, int letterColour) {
    double width = 0, height = 0;
    if (!GetFaceNo_Dim(face, width, height))
        return;
    const auto [origin, alongX, alongY, out] = *BoardFrame::face(face);
    const AcGeVector3d i = alongX.normal(), j = alongY.normal();
    const AcGePoint3d endX = origin + i * width, endY = origin + j * height;
    const AcGePoint3d x = endX + i * kOverhang, y = endY + j * kOverhang;
    drawAxis(origin, endX, x, j, letterX(x, i * kStep, j * kStep), arrowColour, letterColour);
    drawAxis(origin, endY, y, i, letterY(y, i * kStep, j * kStep), arrowColour, letterColour);
}

void kiv_GrdrawBdSixFaceCords(AcDbObjectId entity, int face, int arrowColour, int letterColour) {
    Board board;
    if (kiv_IsBoard(entity) && board.FromObjectId(entity))
        board.GrdrawSixFaceCords(face, arrowColour, letterColour);
}

void kiv_GrdrawFaceOrEdge(AcDbObjectId entity, int face, const AcGePoint3d& e1, const AcGePoint3d& e2,
                          int colour) {
    Board board;
    if (kiv_IsBoard(entity) && board.FromObjectId(entity))
        board.GrdrawFaceOrEdge(face, e1, e2, colour);
}

void kiv_GrDraw_PosFace(AcDbObjectId entity, bool show) {
    if (const auto board = openAs<Board>(entity))
        board->GrDraw_PosFace(show);
}

void kiv_GrDraw_EdgeNo(AcDbObjectId entity, bool show) {
    if (const auto board = openAs<Board>(entity))
        board->GrDraw_EdgeNo(show);
}
