#include "kivadd/model/board/shape/board_graphics.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/system_parameters.h"

namespace {

// Strokes, each given by its ends.
using Strokes = std::vector<AcGePoint3d>;

void draw(const Strokes& strokes, int colour) { kiv_GR_Draw(LineChain::Pairs, strokes, colour); }

void add(Strokes& strokes, std::initializer_list<AcGePoint3d> ends) { strokes.insert(strokes.end(), ends); }

constexpr int kRed = 1, kYellow = 2, kGreen = 3;
constexpr double kStep = 100;     // of the grid on which letters and arrow heads are drawn
constexpr double kOverhang = 200; // how far an axis stands out of the board

// An axis from its origin to the tip, with the two lines of its head.
void addAxis(Strokes& strokes, const AcGePoint3d& origin, const AcGePoint3d& tip, const AcGeVector3d& along,
             const AcGeVector3d& side) {
    const AcGePoint3d back = tip - along * kStep;
    const AcGeVector3d half = side * (kStep / 2);
    add(strokes, {origin, tip, tip, back + half, tip, back - half});
}

// Letters stand behind the tip of their axis, on a grid with the steps i to the right and j upwards.
void addX(Strokes& strokes, const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    add(strokes, {tip + i + j, tip + i * 2 - j, tip + i - j, tip + i * 2 + j});
}

void addL(Strokes& strokes, const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d foot = tip + i - j;
    add(strokes, {tip + i + j, foot, foot, tip + i * 2 - j});
}

void addY(Strokes& strokes, const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d fork = tip + j * 2, top = tip + j * 3;
    add(strokes, {tip + j, fork, fork, top - i, fork, top + i});
}

void addW(Strokes& strokes, const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d foot = tip + j, top = tip + j * 3;
    for (double side : {-1.0, 1.0})
        add(strokes, {top, foot + i * (side / 2), foot + i * (side / 2), top + i * side});
}

void addZ(Strokes& strokes, const AcGePoint3d& tip, const AcGeVector3d& i, const AcGeVector3d& j) {
    const AcGePoint3d near = tip + j, far = tip + j * 2;
    add(strokes, {near + i, far + i, near - i, far + i, near - i, far - i});
}

} // namespace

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
    constexpr double kLift = 15, kHead = 60;
    Strokes strokes;
    for (const AcGeVector3d& move : {AcGeVector3d{}, across / 2}) {
        const AcGePoint3d tip = end + ez * kLift + move, back = tip - (end - start) / 3;
        add(strokes, {start + ez * kLift + move, tip, tip, back + ez * kHead, tip, back - ez * kHead});
    }
    draw(strokes, colour);
}

void Board::GrDraw_Cords(bool letters, bool thickness, bool show) {
    const AcGeVector3d ex = length(), ey = width(), ez = BoardFrame::thickness();
    constexpr double kUpright = 400;
    const AcGePoint3d x = p0 + ex * (L + kOverhang), y = p0 + ey * (W + kOverhang), z = p0 + ez * kUpright;
    const AcGeVector3d i = ex * kStep, j = ey * kStep;
    Strokes axes, names;
    addAxis(axes, p0, x, ex, ey);
    addAxis(axes, p0, y, ey, ex);
    (letters ? addX : addL)(names, x, i, j);
    (letters ? addY : addW)(names, y, i, j);
    if (thickness) {
        addAxis(axes, p0, z, ez, ex);
        addZ(names, z, i, ez * kStep);
    }
    draw(axes, show ? kGreen : 0);
    draw(names, show ? kYellow : 0);
}

void Board::GrDraw_Contour(bool show) {
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const AcGePoint3d corners[] = {p0, p0 + ex * L, p0 + ex * L + ey * W, p0 + ey * W};
    const AcGeVector3d up = ez * H;
    Strokes edges;
    for (int i = 0; i < 4; i++) {
        const AcGePoint3d &from = corners[i], &to = corners[(i + 1) % 4];
        add(edges, {from, to, from + up, to + up, from, from + up});
    }
    draw(edges, show ? kRed : 0);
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
    Strokes strokes{origin, onX, onX, opposite, opposite, onY, onY, origin};

    // An arrow stands on the middle of the face; its head begins at its foot.
    const double size = systemParameters().Arrow_Size;
    const AcGeVector3d up = out.normal() * size, i = x.normal() * (size / 6), j = y.normal() * (size / 6);
    const AcGePoint3d middle = origin + (x + y) / 2, base = middle + up;
    const AcGePoint3d tip = base + up * (2.0 / 3);
    add(strokes, {middle, tip, tip, base + i, tip, base - i, tip, base + j, tip, base - j});
    add(strokes, {base + i, base - i, base + j, base - j});
    draw(strokes, colour);
}

void Board::GrdrawSixFaceCords(int face, int arrowColour, int letterColour) {
    double width = 0, height = 0;
    if (!GetFaceNo_Dim(face, width, height))
        return;
    const auto [origin, alongX, alongY, out] = *BoardFrame::face(face);
    const AcGeVector3d i = alongX.normal(), j = alongY.normal();
    const AcGePoint3d x = origin + i * (width + kOverhang), y = origin + j * (height + kOverhang);
    Strokes axes, names;
    addAxis(axes, origin, x, i, j);
    addAxis(axes, origin, y, j, i);
    addX(names, x, i * kStep, j * kStep);
    addY(names, y, i * kStep, j * kStep);
    draw(axes, arrowColour);
    draw(names, letterColour);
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
