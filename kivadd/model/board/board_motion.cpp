#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/own_group.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <numbers>

namespace {

constexpr double kClosed = 1e-10;

// The Z axis of the coordinate system runs along the hinge.
TemporaryUcs hingeUcs(const GeneralBoard& board) {
    return {board.axis1, board.pivot,
            board.axis1 + (board.axis2 - board.axis1).crossProduct(board.pivot - board.axis1)};
}

void letUserTurn(const GeneralBoard& board) {
    const TemporaryUcs ucs = hingeUcs(board);
    acutPrintf("\n旋轉角:");
    commandWithoutSnap("ROTATE", {board.id, "", "0,0,0", kPause});
}

void letUserSlide(const GeneralBoard& board) {
    const TemporaryUcs ucs(board.axis1, board.axis1 + (board.axis2 - board.axis1).perpVector(), board.axis2);
    const TemporaryOrtho ortho(true);
    acutPrintf("\n滑動位移:");
    commandWithoutSnap("MOVE", {board.id, "", "0,0,0", kPause});
}

void turnOpen(GeneralBoard& board) {
    const AcGeVector3d before = board.pivot - board.axis1;
    letUserTurn(board);
    if (!board.FromObjectId(board.id))
        return;
    const AcGeVector3d after = board.pivot - board.axis1;
    const bool backwards =
        after.crossProduct(before).isCodirectionalTo(board.axis2 - board.axis1, {1e-6, 1e-6});
    const double angle = before.angleTo(after);
    board.SetShift(board.shift + (backwards ? -angle : angle));
}

void slideOpen(GeneralBoard& board) {
    const AcGePoint3d before = board.axis1;
    letUserSlide(board);
    if (!board.FromObjectId(board.id))
        return;
    const AcGeVector3d way = board.axis1 - before, axis = board.axis2 - board.axis1;
    const AcGeTol tolerance{1e-6, 1e-6};
    if (way.length() <= kClosed)
        return;
    if (way.isParallelTo(axis, tolerance))
        board.SetShift(board.shift + (way.isCodirectionalTo(axis, tolerance) ? way.length() : -way.length()));
    else
        commandWithoutSnap("MOVE", {board.id, "", board.axis1, before});
}

} // namespace

void GeneralBoard::ModifyMobile() {
    QString word;
    acedInitGet(kNoEmpty, "R S");
    if (acedGetKword("\n運動方式 - 旋轉<R>/滑動<S>:", word) != RTNORM)
        return;
    AcGePoint3d from, to;
    if (acedGetPoint("\n運動軸上一點:", from) != RTNORM ||
        acedGetPoint("\n運動軸上另一點:", to, &from) != RTNORM)
        return;
    if (from.distanceTo(to) <= 0) {
        acedAlert("兩點不能相同!");
        return;
    }
    SetMobileAxis(word == "R" ? Kiv::MobileStyle::Turns : Kiv::MobileStyle::Slides, from, to);
    Rebuild();
}

bool GeneralBoard::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    shift = amount;
    return Rebuild();
}

void GeneralBoard::open() {
    if (mobileStyle == Kiv::MobileStyle::Fixed)
        return;
    const OwnGroupOnly group(id);
    if (mobileStyle == Kiv::MobileStyle::Turns)
        turnOpen(*this);
    else
        slideOpen(*this);
}

void GeneralBoard::close() {
    if (std::abs(shift) < kClosed || mobileStyle == Kiv::MobileStyle::Fixed)
        return;
    const OwnGroupOnly group(id);
    if (mobileStyle == Kiv::MobileStyle::Turns) {
        const TemporaryUcs ucs = hingeUcs(*this);
        commandWithoutSnap("ROTATE", {id, "", "0,0,0", -shift * 180 / std::numbers::pi});
    } else {
        commandWithoutSnap("MOVE", {id, "", axis1, axis1 - (axis2 - axis1).normal() * shift});
    }
    SetShift(0);
}

void Board::RecordOrgForAssemble() {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity && !entity->hasXData("ASSEMBLE"))
        setXData({{XCode::Application, "ASSEMBLE"},
                  {XCode::Point, p0},
                  {XCode::Point, p1},
                  {XCode::Point, p2},
                  {XCode::Point, p3}});
}

void Board::RestoreFromAssemble() {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (!entity || !entity->hasXData("ASSEMBLE"))
        return;
    XDataReader list(entity->xData("ASSEMBLE"));
    list.skip();
    const AcGePoint3d recorded = list.point(XCode::Point);
    if (!list.ok())
        return;

    const OwnGroupOnly group(id);
    commandWithoutSnap("MOVE", {id, "", worldToUcs(p0), worldToUcs(recorded)});
    setXData({{XCode::Application, "ASSEMBLE"}});
}
