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

// Behind the corners follow the board's handle, the drawing's, which a copy in another drawing loses, the
// first corner, and where that belongs. The last two go along with the entity: the board may get another
// corner while it is away, and a copy of it belongs beside the original's place.
static constexpr size_t kHomeItem = 8;

void Board::RecordOrgForAssemble() {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity && !entity->hasXData("ASSEMBLE"))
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
