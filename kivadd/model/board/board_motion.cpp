#include "kivadd/model/board/general_board.h"
#include "kivadd/model/motion.h"
#include "kivadd/model/own_group.h"
#include "platform/drawing/database.h"

void GeneralBoard::ModifyMobile() {
    Kiv::MobileStyle motion;
    AcGePoint3d from, to;
    if (!askForMotion(motion, from, to))
        return;
    SetMobileAxis(motion, from, to);
    Rebuild();
}

bool Board::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    shift = amount;
    return Rebuild();
}

// How far the edges that are nearest to a point have moved. What is in the middle stays there.
static AcGeVector3d wayOfEdges(const AcGePoint3d& point, const BoardFrame& before, const BoardFrame& now) {
    constexpr double kSame = 1e-4;
    AcGeVector3d way;
    for (const AcGeVector3d& axis : {now.length(), now.width(), now.thickness()}) {
        const auto [start, end] = before.reachAlong(axis);
        const auto [newStart, newEnd] = now.reachAlong(axis);
        const double place = (point - AcGePoint3d()).dotProduct(axis),
                     beyondMiddle = place - (start + end) / 2;
        const double atStart = newStart - start, atEnd = newEnd - end;
        way += axis * (std::abs(beyondMiddle) < kSame ? (atStart + atEnd) / 2
                       : beyondMiddle < 0             ? atStart
                                                      : atEnd);
    }
    return way.length() < kSame ? AcGeVector3d() : way;
}

void Board::takeAxisAlong() {
    const BoardFrame before = std::exchange(frameOfAxis, *this);
    if (mobileStyle != Kiv::MobileStyle::Turns || std::abs(shift) >= kClosed || before.L <= 0)
        return;
    pivot += wayOfEdges(axis1, before, *this);
    for (AcGePoint3d* point : {&axis1, &axis2})
        *point += wayOfEdges(*point, before, *this);
}

void Board::leaveOpenAxis() {
    if (std::abs(shift) >= kClosed)
        frameOfAxis = *this;
}

bool Board::isOpenAtHinges() const {
    const AcGeVector3d axis = (axis2 - axis1).normal();
    return mobileStyle == Kiv::MobileStyle::Turns && std::abs(shift) >= kClosed && !id.isNull() &&
           !wayOfEdges(axis1, frameOfAxis, *this).crossProduct(axis).isZeroLength();
}

// A door that gets another size while it stands open is shut for that, with its fittings. Its edge at the
// hinges stays where it was.
bool Board::rebuildShut() {
    DrawingAttempt attempt;
    const double angle = std::exchange(shift, 0);
    const AcGeVector3d axis = (axis2 - axis1).normal();
    movePart(id, {mobileStyle, axis1, axis2}, -angle);
    for (BoardFrame* frame : {static_cast<BoardFrame*>(this), &frameOfAxis}) {
        for (AcGePoint3d* point : {&frame->p0, &frame->p1, &frame->p2, &frame->p3})
            point->transformBy(AcGeMatrix3d::rotation(-angle, axis, axis1));
    }
    const AcGeVector3d across = axis.crossProduct(thickness());
    setFrame(movedBy(across * -wayOfEdges(axis1, frameOfAxis, *this).dotProduct(across)));
    if (!Rebuild() || !movePart(id, {mobileStyle, axis1, axis2}, angle) || !SetShift(angle))
        return false;
    attempt.keep();
    return true;
}

void GeneralBoard::open() {
    if (const double more = letUserOpen(id, {mobileStyle, axis1, axis2}, pivot); more != 0)
        SetShift(shift + more);
}

void Board::close() {
    if (movePart(id, {mobileStyle, axis1, axis2}, -shift))
        SetShift(0);
}

bool Board::isPulledApart(AcDbObjectId board) {
    const AcDbObjectPointer<AcDbEntity> entity(board);
    return entity && entity->hasXData("ASSEMBLE");
}

// Behind the corners follow the board's handle, the drawing's, which a copy in another drawing loses, the
// first corner, and where that belongs. The last two go along with the entity: the board may get another
// corner while it is away, and a copy of it belongs beside the original's place.
static constexpr size_t kHomeItem = 8;

void Board::RecordOrgForAssemble() {
    if (!isPulledApart(id))
        setXData({{XCode::Application, "ASSEMBLE"},
                  {XCode::Point, p0},
                  {XCode::Point, p1},
                  {XCode::Point, p2},
                  {XCode::Point, p3},
                  {XCode::Text, id.handle()},
                  {XCode::Handle, id.database()->modelSpace().handle()},
                  {XCode::WorldPoint, p0},
                  {XCode::WorldPoint, p0}});
}

void Board::PullApart(const AcGeVector3d& way) {
    RecordOrgForAssemble();
    MoveBoardEntity(id, way);
    const AcDbObjectPointer<AcDbEntity> entity(id);
    ResbufList list = entity ? entity->xData("ASSEMBLE") : ResbufList();
    if (list.size() <= kHomeItem) // of an older release
        return;
    AcGePoint3d& home = std::get<AcGePoint3d>(list[kHomeItem].value);
    home = home - way;
    setXData(list);
}

void Board::RestoreFromAssemble() {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (!entity || !entity->hasXData("ASSEMBLE"))
        return;
    XDataReader list(entity->xData("ASSEMBLE"));
    list.skip();
    AcGePoint3d home = list.point(XCode::Point), corner = p0;
    list.skip(3);
    if (!list.atEnd()) {
        const QString board = list.text(), drawing = list.text(XCode::Handle);
        corner = list.point();
        if (board != id.handle() || drawing.isEmpty()) // a copy
            home = list.point();
    }
    if (!list.ok())
        return;

    MoveBoardEntity(id, home - corner);
    setXData({{XCode::Application, "ASSEMBLE"}});
}
