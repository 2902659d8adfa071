#include "kivhardware/model/drawing_fittings.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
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
    AcDbObjectIdArray hidden = selectAll({.applications = {"KIV_FURPART"}, .layer = kHiddenHardwareLayer});
    std::ranges::copy(
        selectAll({.applications = {"KIV_FURPART"}, .layer = kHiddenBoardLayer, .wanted = isHardware}),
        std::back_inserter(hidden));
    return hidden;
}

bool kiv_AnyHardwareHide(bool warn) {
    const bool any = !hiddenHardware().empty();
    if (any && warn)
        messageBox("有五金件還被隱藏!");
    return any;
}

QString meetingHoles(const std::set<AcDbObjectId>& boards) {
    QString report;
    for (Board& board : opened<Board>(boards)) {
        Holes holes, made;
        for (HardWare& fitting : opened<HardWare>(board.GetHardWare())) {
            if (fitting.GetDataFromLib() && fitting.GetHardWareHolePoints(board.id, made))
                std::ranges::copy(made, std::back_inserter(holes));
        }
        const auto meetsOther = [&](const tagHole& hole) {
            const AcGeVector3d way = (hole.axisPoint - hole.centre).normal();
            return std::ranges::any_of(holes, [&](const tagHole& other) {
                return std::max(hole.depth, other.depth) < board.H && // one that goes through may be stepped
                       hole.depth + other.depth > board.H &&
                       other.centre.distanceTo(hole.centre + way * board.H) < hole.radius + other.radius &&
                       way.isCodirectionalTo(other.centre - other.axisPoint, kContact);
            });
        };
        const QString named = "，" + board.name + board.partNo + "兩面的孔會碰在一起，請錯開";
        if (!report.contains(named) && std::ranges::any_of(holes, meetsOther))
            report += named;
    }
    return report;
}

PlacingReport::PlacingReport() : lastBefore(AcDbDatabase::working().lastEntity()) {}

PlacingReport::~PlacingReport() {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectIdArray placed = drawing.entitiesAfter(lastBefore);
    std::erase_if(placed, [](AcDbObjectId id) { return !isHardware(id); });
    if (placed.empty())
        return;
    std::set<AcDbObjectId> older, boards;
    for (AcDbObjectId id : placed) {
        const auto fitting = openAs<HardWare>(id);
        if (!fitting || fitting->boards.empty())
            continue;
        boards.insert(fitting->boards.begin(), fitting->boards.end());
        for (AcDbObjectId other : drawing.entitiesNaming(fitting->boards.front())) {
            if (std::ranges::count(placed, other) ||
                !kiv_IsKivClassPart(other, fitting->GetRuntimeClass(), Kiv::ClsDerived::Exactly))
                continue;
            if (const auto before = openAs<HardWare>(other); before && before->boards == fitting->boards)
                older.insert(other);
        }
    }
    QString report = QString("\n布置了 %1 個五金件").arg(placed.size());
    if (!older.empty())
        report += QString("，此處原有的 %1 個同類五金件仍在").arg(older.size());
    acutPrintf(report + meetingHoles(boards));
}
