#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/hooks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <algorithm>

namespace {

// Other parts name boards too: those of their unit, or those that they may touch.
bool joins(AcDbObjectId fitting, AcDbObjectId board) {
    const AcDbObjectPointer<AcDbEntity> entity(fitting);
    if (!entity)
        return false;
    constexpr int kPartItems = 6;
    XDataReader list(entity->xData("KIV_FURPART"));
    list.skip(kPartItems);
    if (list.text() != "HardWare")
        return false;
    list.skip(); // the specification
    bool found = false;
    for (int left = list.count(); left > 0 && list.ok(); --left)
        found = AcDbDatabase::working().objectByHandle(list.text(XCode::Handle)) == board || found;
    return found && list.ok();
}

} // namespace

AcDbObjectIdArray FurnitureBoard::GetHardWare() {
    hardware = AcDbDatabase::working().entitiesNaming(id);
    std::erase_if(hardware, [this](AcDbObjectId fitting) { return !joins(fitting, id); });
    return hardware;
}

bool FurnitureBoard::GetHoles() {
    holes.clear();
    for (AcDbObjectId fitting : GetHardWare()) {
        std::vector<tagHole> made;
        kiv_GetHardWareHolePoints(fitting, id, made);
        holes.insert(holes.end(), made.begin(), made.end());
    }
    return true;
}

bool FurnitureBoard::RereadHardWare() {
    GetHoles();
    holesRead = true;
    return true;
}

void FurnitureBoard::DeleteHardWares() {
    for (AcDbObjectId fitting : GetHardWare())
        kiv_DeleteObj(fitting);
}

void FurnitureBoard::ShowHoles() {
    const auto show = [this](std::unique_ptr<AcDbCurve> line) {
        kiv_SetObjLayer(line.get(), "Bd_Hw_Hole", false);
        line->setColorIndex(3);
        AcDbObjectId shown;
        if (kiv_addToModelSpace(shown, std::move(line), true))
            kiv_AddToBoardGroup(shown, id);
    };
    RereadHardWare();
    for (const tagHole& hole : holes) {
        const AcGeVector3d drill = (hole.axisPoint - hole.centre).normal();
        const bool through = hole.kind == tagHole::RoundThrough || hole.kind == tagHole::RectThrough;
        const AcGePoint3d corners[] = {hole.centre, hole.corner2, hole.corner3, hole.corner4};
        for (const AcGeVector3d& depth : {AcGeVector3d{}, drill * H}) {
            if (hole.IsRound()) {
                show(std::make_unique<AcDbCircle>(hole.centre + depth, drill, hole.radius));
            } else if (hole.kind == tagHole::RectBlind || hole.kind == tagHole::RectThrough) {
                for (int i = 0; i < 4; ++i)
                    show(std::make_unique<AcDbLine>(corners[i] + depth, corners[(i + 1) % 4] + depth));
            }
            if (!through)
                break;
        }
    }
}
