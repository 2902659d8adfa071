#include "kivhardware/model/drawing_fittings.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/selection.h"

bool isHardware(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, HardWare::GetThisClass(), Kiv::ClsDerived::KindOf);
}

void CollectAllHardware(AcDbObjectIdArray& fittings) {
    fittings = selectAll({.applications = {"KIV_FURPART"}});
    std::erase_if(fittings, std::not_fn(isHardware));
}

void GetHardwareHolesOnBoard(AcDbObjectId fitting, AcDbObjectId board, Holes& holes) {
    holes.clear();
    if (const auto part = openAs<HardWare>(fitting))
        part->GetHardWareHolePoints(board, holes);
}

AcDbObjectIdArray kiv_Get2BoardHardWares(Board& board1, Board& board2) {
    AcDbObjectIdArray shared = board1.GetHardWare();
    const AcDbObjectIdArray others = board2.GetHardWare();
    std::erase_if(shared, [&](AcDbObjectId fitting) { return !std::ranges::count(others, fitting); });
    return shared;
}

AcDbObjectIdArray hiddenHardware() {
    return selectAll({.applications = {"KIV_FURPART"}, .layer = kHiddenHardwareLayer});
}

bool kiv_AnyHardwareHide(bool warn) {
    const bool any = !hiddenHardware().empty();
    if (any && warn)
        messageBox("有五金件還被隱藏!");
    return any;
}
