#include "kivadd/model/board/general_board.h"
#include "kivadd/model/motion.h"
#include "kivadd/shell/drawing/own_group.h"

void GeneralBoard::ModifyMobile() {
    Kiv::MobileStyle motion;
    AcGePoint3d from, to;
    if (!askForMotion(motion, from, to))
        return;
    SetMobileAxis(motion, from, to);
    Rebuild();
}

bool GeneralBoard::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    shift = amount;
    return Rebuild();
}

void GeneralBoard::open() {
    if (const double more = letUserOpen(id, {mobileStyle, axis1, axis2}, pivot); more != 0)
        SetShift(shift + more);
}

void GeneralBoard::close() {
    if (movePart(id, {mobileStyle, axis1, axis2}, -shift))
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

    MoveBoardEntity(id, recorded - p0);
    setXData({{XCode::Application, "ASSEMBLE"}});
}
