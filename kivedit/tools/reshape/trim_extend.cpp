// BoardTrim and BoardExtend: one end of a board goes to a boundary, and takes its slant.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/model/pairs/mitre_band.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivedit/tools/reshape/board_span.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"

#include <optional>

namespace {

enum class EndChange { Trim, Extend };

// The space between the two large faces of a board, or the upright plane through the ends of a curve.
struct Boundary {
    AcGePlane face;
    double thickness = 0;
    bool isCurve = false;

    // Only then the boundary gives a straight end across this axis of a board.
    bool runsAlong(const AcGeVector3d& axis) const {
        return isCurve ? axis.isParallelTo(AcGeVector3d::kZAxis, kAligned)
                       : axis.isPerpendicularTo(face.normal, kAligned);
    }
};

std::optional<Boundary> boundaryOf(AcDbObjectId entity) {
    if (const auto board = openAs<Board>(entity))
        return Boundary{board->nearFace(), board->H};
    const AcDbObjectPointer<AcDbCurve> curve(entity);
    AcGePoint3d start, end;
    if (!curve || !curve->getStartPoint(start) || !curve->getEndPoint(end))
        return {};
    const AcGeVector3d across = (end - start).crossProduct(AcGeVector3d::kZAxis);
    if (across.isZeroLength(kAligned))
        return {};
    return Boundary{{start, across.normal()}, 0, true};
}

// The board seen from its side. Places count from the origin along the axis that changes.
struct SideView {
    double size;
    Span bottom, top; // what the boundary covers of the lines of the faces 6 and 5
    double picked;
};

struct NewEnd {
    bool atOrigin;
    double size; // along the longer face
};

// For a board that stays as it is.
QString whyUnchanged(const SideView& view, EndChange change) {
    if (change == EndChange::Trim)
        return "邊界沒有穿過這塊板，沒有修剪。要加長請用「延伸板件」。";
    const double start = kAligned.equalPoint, end = view.size - kAligned.equalPoint;
    const bool isCrossed =
        std::min(view.bottom.low, view.top.low) < end && std::max(view.bottom.high, view.top.high) > start;
    return isCrossed ? "這塊板已經超出邊界，沒有延伸。要截短請用「修剪板件」。"
                     : "這塊板已經到邊界，沒有延伸。";
}

std::optional<NewEnd> SolveTrimExtend(const SideView& view, EndChange change) {
    // A crossing at the very end is none: it would leave nothing of the board, or change nothing.
    const double start = kAligned.equalPoint, end = view.size - kAligned.equalPoint;
    const auto [firstEntry, lastEntry] = std::minmax(view.bottom.low, view.top.low);
    const auto [firstExit, lastExit] = std::minmax(view.bottom.high, view.top.high);
    const NewEnd farEnd{false, lastEntry}, nearEnd{true, view.size - firstExit};
    constexpr double kLeastPiece = 0.1; // plans have few decimals: less only sticks out of the boundary
    const bool startIsFree = firstEntry > kLeastPiece, endIsFree = lastExit < view.size - kLeastPiece;

    if (change == EndChange::Extend) {
        if (startIsFree && farEnd.size > view.size + start)
            return farEnd;
        if (endIsFree && nearEnd.size > view.size + start)
            return nearEnd;
        return {};
    }
    const bool cutsFarEnd = startIsFree && lastEntry < end, cutsNearEnd = endIsFree && firstExit > start;
    if (cutsFarEnd && cutsNearEnd) // the piece that was picked goes
        return view.picked > (view.bottom.middle() + view.top.middle()) / 2 ? farEnd : nearEnd;
    if (cutsFarEnd || cutsNearEnd)
        return cutsFarEnd ? farEnd : nearEnd;
    return {};
}

void changeEnd(Board& board, const AcGePoint3d& picked, const Boundary& boundary, EndChange change) {
    constexpr char kAskew[] = "這塊板的邊不對著邊界，不能修剪或延伸。";
    const AcGeVector3d ex = board.length(), ey = board.width(), ez = board.thickness();
    const bool inLength = boundary.runsAlong(ey);
    const AcGeVector3d axis = inLength ? ex : ey;
    const double rise = axis.dotProduct(boundary.face.normal);
    if (!(inLength || boundary.runsAlong(ex)) || std::abs(rise) < kAligned.equalVector)
        return hint(kAskew);
    const auto covered = [&](const AcGePoint3d& from) {
        const double first = -boundary.face.signedDistanceTo(from) / rise;
        const double second = first + boundary.thickness / rise;
        return Span{std::min(first, second), std::max(first, second)};
    };
    Resize size = inLength ? lengthOf(board) : widthOf(board);
    const SideView view{size.wanted, covered(board.p0), covered(board.p0 + ez * board.H),
                        axis.dotProduct(picked - board.p0)};
    const auto end = SolveTrimExtend(view, change);
    if (!end)
        return hint(whyUnchanged(view, change));

    const double lean = std::atan2(view.top.low - view.bottom.low, board.H);
    const double angle = end->atOrigin ? lean : -lean;
    if (endShape(angle) == EndShape::TooFlat)
        return hint(kAskew);
    // A square end keeps its profile when it is extended; that of a trimmed one has been sawn off.
    if (board.IsRectangleStyle() && (change == EndChange::Trim || endShape(angle) == EndShape::Mitred))
        bandMitre(board, inLength ? (end->atOrigin ? 4 : 2) : (end->atOrigin ? 1 : 3), angle);
    size.wanted = end->size;
    size.atOrigin = end->atOrigin;
    rebuildWith(board, {size});
}

void TrimOrExtendBoards(EndChange change) {
    const CCadCommandStart command;
    AcDbObjectId entity;
    AcGePoint3d at;
    std::optional<Boundary> boundary;
    const auto ask = [&] { return kiv_SelectObject("\n選擇邊界板或邊界線：", entity, at); };
    const auto faultOf = [&] { return (boundary = boundaryOf(entity)) ? "" : "所選的物體不能作邊界"; };
    if (!askUntilFit(ask, faultOf) || !boundary)
        return;
    const HighlightedEntities lit({entity});
    while (kiv_SelectUntilGot("\n點取板：", entity, at)) {
        if (const auto board = openAs<Board>(entity))
            changeEnd(*board, at, *boundary, change);
        else
            hint("所選的物體不是板");
    }
}

} // namespace

void cmd_BoardTrim() { TrimOrExtendBoards(EndChange::Trim); }
void cmd_BoardExtend() { TrimOrExtendBoards(EndChange::Extend); }
