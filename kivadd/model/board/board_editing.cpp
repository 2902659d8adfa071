#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/boardshape/texture_marks.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/model/board/size_change.h"
#include "kivadd/model/own_group.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

// A face that is dragged to a place on its axis. The far face is at the size; the near one, at 0, goes
// backwards.
void dragFace(Resize& size, double to) {
    constexpr double kThinnest = 1;
    size.wanted = to > 0 ? to : to < 0 ? size.wanted - to : kThinnest;
    size.atOrigin = to < 0;
}

void modifySize(Board& board, CModifyDimDlg::Mode mode, Resize size) {
    const auto change = askSize(board, mode, {0, 1, 0.5});
    if (!change)
        return;
    size.wanted = change->wanted;
    size.atOrigin = change->atOrigin;
    std::vector<Resize> sizes{size};
    constexpr double kMiddle = 0.5;
    if (mode == CModifyDimDlg::Length && size.atOrigin == kMiddle &&
        board.styleData.Object(board.style)->isRound()) { // its width grows with it, about the same middle
        sizes.push_back(widthOf(board));
        sizes.back().wanted = size.wanted;
        sizes.back().atOrigin = kMiddle;
    }
    rebuildWith(board, sizes);
}

constexpr char kDragSize[] = "\n移動鼠標改變尺寸，單擊確定：", kDragPlace[] = "\n移動鼠標定位，單擊確定：";

enum Direction : int { AlongLength = 1, AlongWidth, AlongBoth };

// The user drags the box of the board, or its far corner, in the plane of the board.
bool dragInPlane(const Board& board, int direction, bool resize, AcGePoint3d& to) {
    if (direction < AlongLength || direction > AlongBoth)
        return false;
    const TemporaryUcs ucs(board.p0, board.p1, board.p2);
    acutPrintf(resize ? kDragSize : kDragPlace);
    return kiv_Grdraw(to, {.way = direction == AlongLength  ? BoxDrag::AlongX
                                  : direction == AlongWidth ? BoxDrag::AlongY
                                                            : BoxDrag::Freely,
                           .sizeX = board.L,
                           .sizeY = board.W,
                           .sizeZ = board.H,
                           .resizes = resize});
}

} // namespace

void Board::ModifyL() { modifySize(*this, CModifyDimDlg::Length, lengthOf(*this)); }

void Board::ModifyW() { modifySize(*this, CModifyDimDlg::Width, widthOf(*this)); }

void Board::ModifyH() { modifySize(*this, CModifyDimDlg::Thickness, thicknessOf(*this)); }

void Board::ModifyArcNum() {
    if (askArcSteps("自定義板圓弧等分數", styleData.random.ArcNum, 1))
        Rebuild();
}

void Board::ModifyBoardStyle() {
    CSelStyleDlg dialog;
    dialog.L = L;
    dialog.W = W;
    dialog.H = H;
    GetSelectStyle(dialog.names);
    dialog.data.ReadDataFromFile();
    dialog.data.CopySpecial(style, styleData);
    const bool wasStretched = !dialog.data.random.SameSize;
    kiv_translateStyle(style, dialog.chosen, true);
    if (dialog.exec() != Dialog::OK)
        return;

    const BoardOutline outline = bandedOutline();
    auto chosen = Kiv::Board_Style::Rectangle;
    kiv_translateStyle(chosen, dialog.chosen, false);
    const Kiv::Board_Style former = std::exchange(style, chosen);
    const tagBoardStyleData formerData = std::exchange(styleData, dialog.data);
    if ((chosen == former || PickShape(true)) && rebuildKeepingBands(outline)) {
        if (chosen != former && wasStretched)
            tellOfStretching(*this);
        return;
    }
    style = former;
    styleData = formerData;
}

void Board::ScaleAlongThickDir() {
    AcGePoint3d to;
    {
        const TemporaryUcs ucs(p0, p3, p1);
        acutPrintf(kDragSize);
        if (!kiv_Grdraw(to, {.way = BoxDrag::AlongX, .sizeX = H, .sizeY = L, .sizeZ = W, .resizes = true}))
            return;
    }
    Resize thickness = thicknessOf(*this);
    dragFace(thickness, to.x);
    rebuildWith(*this, {thickness});
}

void Board::ScaleAlongBoardFace(int direction) {
    AcGePoint3d to;
    if (!dragInPlane(*this, direction, true, to))
        return;
    Resize length = lengthOf(*this), width = widthOf(*this);
    if (direction != AlongWidth)
        dragFace(length, to.x);
    if (direction != AlongLength)
        dragFace(width, to.y);
    rebuildWith(*this, {length, width});
}

void Board::DragAlongBoardFace(int direction) {
    AcGePoint3d to;
    if (!dragInPlane(*this, direction, false, to))
        return;
    MoveBoardEntity(id, length() * (direction == AlongWidth ? 0 : to.x) +
                            width() * (direction == AlongLength ? 0 : to.y));
}

void Board::ModifyTextureMark() {
    tagTextureMark mark = tmark;
    {
        const TemporaryUcs ucs(p0, p1, p2);
        AcGePoint3d cursor;
        acutPrintf("\n移動鼠標給定木紋方向和大小，單擊確定：");
        if (!DragTMark(TMarkDrag::SizeAndAngle, colorIndex(), mark.x, mark.y, mark.size, mark.angle, cursor))
            return;
        GetTMarkSizeAndAngle(mark.x, mark.y, cursor, mark.size, mark.angle);
        acutPrintf(kDragPlace);
        if (!DragTMark(TMarkDrag::Position, colorIndex(), mark.x, mark.y, mark.size, mark.angle, cursor))
            return;
        mark.x = cursor.x;
        mark.y = cursor.y;
    }
    tmark = mark;
    Rebuild();
}

namespace {

// The user picks another line, which takes the place of the base line.
void replaceBaseLine(Curve& line, const CaveFace& face) {
    AcDbObjectId picked;
    AcGePoint3d at;
    if (!kiv_SelectUntilGot("\n選擇孔槽新基線：", picked, at) || !IsCaveBaseLine(picked, true))
        return;
    std::optional<Curve> other = closedOutline(*curveOf(picked));
    if (other && RelocateCaveLine(line, face, *other))
        line = *other;
    else
        tellUnusable(1);
}

// The user moves the base line, beginning where he picked it.
void moveBaseLine(Curve& line, const ShownLines& lines, size_t place, const CaveFace& face,
                  const AcGePoint3d& pickedAt) {
    AcGePoint3d onLine, base;
    const bool snapped = acedOsnap(pickedAt, "nea", onLine);
    if (snapped)
        onLine = ucsToWorld(onLine);
    const TemporaryUcs ucs(face.origin, face.origin + face.x, face.origin + face.y);
    if (snapped)
        base = worldToUcs(onLine);
    lines.move(place, base, line);
}

// The user changes one of the caves. False when he leaves all as it is.
bool editCave(Board& board, std::vector<tagBDCaveData>& caves) {
    ShownLines lines(board, caves);
    AcGePoint3d pickedAt;
    const auto place = lines.pickOne("\n選擇孔槽：", pickedAt);
    if (!place)
        return false;
    tagBDCaveData& cave = caves[*place];
    CModCaveDlg dialog(false);
    dialog.through = cave.through;
    if (!cave.through) // else it is that of the tool
        dialog.depth = cave.depth;
    dialog.onFront = cave.onFront;
    dialog.addGlass = cave.addGlass;
    dialog.remove = dialog.relocate = dialog.reselect = false;
    if (dialog.exec() != Dialog::OK)
        return false;
    const auto face = board.caveFace(cave.facePoint, cave.dirPoint);
    if (dialog.remove)
        caves.erase(caves.begin() + *place);
    if (dialog.remove || !face)
        return true;
    cave.depth = dialog.depth;
    cave.through = dialog.through;
    cave.addGlass = dialog.addGlass;
    if (cave.onFront != dialog.onFront) {
        cave.onFront = dialog.onFront;
        std::swap(cave.facePoint, cave.dirPoint);
    }
    const Curve former = cave.line;
    if (dialog.reselect) {
        replaceBaseLine(cave.line, *face);
        lines.replace(*place, cave.line);
    }
    if (dialog.relocate) {
        board.setVisibility(AcDb::kVisible);
        moveBaseLine(cave.line, lines, *place, *face, pickedAt);
    }
    if ((dialog.reselect || dialog.relocate) && !PlainBoard(board).isCutBy(cave)) {
        tellUnusable(1);
        cave.line = former;
    }
    return true;
}

} // namespace

void Board::ModifyCave() {
    GrDraw_ForEditing(false);
    std::vector<tagBDCaveData> edited = storedCaves();
    if (editCave(*this, edited)) {
        caves = std::move(edited);
        Rebuild();
    }
    GrDraw_ForEditing(true);
}
