#include "kivadd/model/part_factory.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/furniture_unit.h"
#include "kivadd/model/primitive.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/part_log.h"
#include "platform/drawing/database.h"

using PartPointer = std::unique_ptr<FurniturePart>;

static std::vector<PartCreator>& creators() {
    static std::vector<PartCreator> all;
    return all;
}

void kiv_RegPartPtrFunction(PartCreator creator) {
    if (std::ranges::count(creators(), creator) == 0) // a module may be started again
        creators().push_back(creator);
}

static PartPointer createPart(AcDbObjectId entity) {
    PartPointer part = createPartOf<Board, CurveBoard, GeneralBoard, KivPrimitive>(entity);
    for (auto create = creators().begin(); !part && create != creators().end(); ++create)
        part = (*create)(entity);
    return part;
}

bool KIV_OpenPart(PartPointer& part, AcDbObjectId entity) {
    part = createPart(entity);
    if (part && part->kivIsKindOf(FurnitureUnit::GetThisClass())) {
        part.reset();
    } else if (!part || !part->FromObjectId(entity)) {
        if (QString kind; kiv_GetPartClassName(entity, kind))
            qCDebug(partLog) << kind << entity.handle() << "can't be read: unknown here, or damaged";
        part.reset();
    }
    return part != nullptr;
}

bool kiv_IsKivClassPart(AcDbObjectId entity, const RuntimeClass& kind, Kiv::ClsDerived mode) {
    const PartPointer part = createPart(entity);
    if (!part)
        return false;
    return mode == Kiv::ClsDerived::KindOf ? part->kivIsKindOf(kind) : part->ClassName() == kind.name;
}

bool kiv_IsBoard(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, Board::GetThisClass(), Kiv::ClsDerived::KindOf);
}

QString missingParts(const AcDbDatabase& drawing) {
    const auto isUnreadable = [](AcDbObjectId entity) {
        PartPointer part;
        return !KIV_OpenPart(part, entity) &&
               !kiv_IsKivClassPart(entity, FurnitureUnit::GetThisClass(), Kiv::ClsDerived::KindOf);
    };
    const auto unreadable = std::ranges::count_if(drawing.entitiesWithXData("KIV_FURPART"), isUnreadable);
    QStringList reasons;
    if (drawing.partsLost() > 0)
        reasons << QString("有 %1 個零件在別的程序中失去了數據,或被刪除。").arg(drawing.partsLost());
    if (unreadable > 0)
        reasons << QString("有 %1 個零件無法讀取:由較新的版本保存,或已損壞。").arg(unreadable);
    return reasons.isEmpty() ? QString() : reasons.join('\n') + "\n所有清單都不會計入這些零件。";
}

QString missingFromLists(const AcDbDatabase& drawing) {
    QStringList missing{missingParts(drawing)};
    if (drawing.furnitureLost() > 0)
        missing << QString("有 %1 件圖庫家具在別的程序中失去了數據,或被刪除。\n報價不會計入這些家具。")
                       .arg(drawing.furnitureLost());
    missing.removeAll(QString());
    return missing.join('\n');
}

bool editPartAttributes(AcDbObjectId entity) {
    const CCadCommandStart command;
    PartPointer part;
    if (!KIV_OpenPart(part, entity))
        return false;
    part->Attribute();
    return true;
}
