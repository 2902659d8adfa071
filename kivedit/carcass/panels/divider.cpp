#include "kivedit/carcass/panels/partitions.h"

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivedit/carcass/panels/partition_dialogs.h"
#include "kivedit/carcass/steps/board_command.h"
#include "kivedit/carcass/steps/mirrored_copy.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/reference_boards.h"

namespace {

// The room between an upper and a lower board, in front of a back.
struct Compartment : Levels {
    BoardFrame back; // its thickness points to the front

    double depth() const { return back.farFace().signedDistanceTo(lower.p0); }
};

std::optional<Compartment> fitInFrontOf(const Board& back, const AcGeVector3d& front, const Board& upper,
                                        const Board& lower, const AcGeVector3d& up) {
    const AcGeVector3d across = up.normal().crossProduct(front);
    const std::optional<Levels> levels = fitLevels(upper, lower, up, across);
    const std::optional<BoardFrame> wall = fitBoard(back, front, across);
    if (!levels || !wall)
        return {};
    return Compartment{*levels, *wall};
}

// A mirror image is read from its other large face.
AcGeVector3d thicknessAsBuilt(const Board& board) {
    return board.IsMirrored() ? -board.thickness() : board.thickness();
}

// The front is where the back's thickness points, which matters in a carcass that is open on both sides. Top
// and floor run from the front to the rear; where one of them lies upside down, the carcass has been rebuilt
// since it was mirrored, and they know better. Without their support a back that was drawn by hand may point
// anywhere, so a side with hardly any of the lower board isn't the front.
std::optional<Compartment> fitCompartment(const Board& upper, const Board& lower, const Board& back) {
    if (!upper.isParallelTo(lower) || !back.isPerpendicularTo(upper))
        return {};
    const AcGeVector3d up = upper.nearFace().orthoProject(lower.p0) - lower.p0;
    const auto isUpsideDown = [&](const Board& board) { return thicknessAsBuilt(board).dotProduct(up) < 0; };
    const auto bothRunTo = [&](const AcGeVector3d& way) {
        return upper.width().isCodirectionalTo(way, kContact) &&
               lower.width().isCodirectionalTo(way, kContact);
    };
    AcGeVector3d front = thicknessAsBuilt(back);
    if (bothRunTo(front) && (isUpsideDown(upper) || isUpsideDown(lower)))
        front = -front;
    const bool isSure = bothRunTo(-front) ||
                        !kiv_IsKivClassPart(back.id, GeneralBoard::GetThisClass(), Kiv::ClsDerived::KindOf);
    constexpr double kLeastShare = 0.25;
    const std::optional<Compartment> room = fitInFrontOf(back, front, upper, lower, up);
    const bool isFront = !room || room->depth() > (isSure ? kDeepestGroove : room->lower.W * kLeastShare);
    return isFront ? room : fitInFrontOf(back, -front, upper, lower, up);
}

// Two boards parallel to the divider. The left one comes back first, whichever was picked first.
std::optional<Sides> pickUprights(ReferenceBoards& picked, const QStringList& prompts, const Board& divider) {
    if (!picked.ask(prompts))
        return {};
    const auto first = fitBoard(picked[-2], divider.thickness(), divider.length());
    const auto second = fitBoard(picked[-1], divider.thickness(), divider.length());
    if (!first || !second || picked[-2].id == picked[-1].id)
        return orSay(std::optional<Sides>());
    return first->nearFace().signedDistanceTo(second->p0) > 0 ? Sides{*first, *second}
                                                              : Sides{*second, *first};
}

} // namespace

VerDivideBoard::VerDivideBoard() {
    describeBoard(*this, "立隔板", 0, "深", "高");
    storeFrontEdge(4);
}

bool VerDivideBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇上板：", "\n選擇下板：", "\n選擇背板："}))
        return false;
    const std::optional<Compartment> room = orSay(fitCompartment(picked[0], picked[1], picked[2]));
    if (!room)
        return false;
    picked[2].setFrame(room->back);
    picked[2].GrDraw_PosFace(true); // the face that the divider will touch, until the command ends
    CVerDivideDlg dialog(room->depth(), room->clearHeight());
    if (!dialog.askFor(*this))
        return false;

    const BoardFrame& lower = room->lower;
    setFrame(BoardFrame::at(lower.farFace().point + lower.width() * dialog.front, lower.width(),
                            lower.thickness(), lower.length(), dialog.L, room->clearHeight(), dialog.H));
    const bool placed =
        dialog.placing == CVerDivideDlg::Middle ? LocateInMiddle(picked) : LocateFreely(picked, dialog);
    return placed && kiv_SelectRandomEdge(sealEdge);
}

bool VerDivideBoard::LocateInMiddle(ReferenceBoards& picked) {
    const auto pair = pickUprights(picked, {"\n請選擇區間左板：", "\n請選擇區間右板："}, *this);
    if (pair)
        StandOff(pair->left, (pair->clearWidth() - H) / 2);
    return bool(pair);
}

bool VerDivideBoard::LocateFreely(ReferenceBoards& picked, const CVerDivideDlg& dialog) {
    std::optional<double> range;
    if (dialog.makeTwo) {
        const auto pair = pickUprights(picked, {"\n請選擇對稱左板：", "\n請選擇對稱右板："}, *this);
        if (!pair)
            return false;
        SetSymmetry(pair->left, pair->right);
        StandOff(pair->left, 0);
        range = (pair->clearWidth() - H) / 2;
    }
    if (dialog.placing != CVerDivideDlg::FromBoard) {
        const QString from = dialog.makeTwo ? "與對稱左板內側距" : "與下板左端距";
        return DragLocate("\n移動鼠標定位，單擊確定(" + from + ")：", width(), range);
    }
    if (!picked.ask({"\n選擇基准左板："}))
        return false;
    const std::optional<BoardFrame> base = orSay(fitBoard(picked[-1], thickness(), length()));
    return base && LocateFrom(*base, "\n與基准左板內側距：");
}

void VerDivideBoard::Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) {
    if ((p3 - p0).isParallelTo(normal, kContact))
        buildMirroredCopy(*this, {point, normal});
}

void cmd_VerBoard() { VerDivideBoard().BuildWithTwin(); }
