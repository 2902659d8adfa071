#include "kivadd/model/own_group.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/furniture_unit.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "platform/drawing/database.h"
#include "platform/drawing/groups.h"

#include <algorithm>

static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

AcDbObjectId ownGroup(FurnitureBoard& board) {
    if (const AcDbObjectId plain = plainGroupOf(board.id); !plain.isNull())
        return plain;
    AcDbObjectIdArray members = board.fittingsItCarries();
    members.insert(members.begin(), board.id);
    return kiv_MakeAGroup(members);
}

AcDbObjectId ownGroup(AcDbObjectId part) {
    if (const AcDbObjectId plain = plainGroupOf(part); !plain.isNull())
        return plain;
    if (kiv_IsKivClassPart(part, FurnitureBoard::GetThisClass(), Kiv::ClsDerived::KindOf)) {
        Board board; // its id is enough
        board.SetId(part);
        return ownGroup(board);
    }
    const AcDbObjectIdArray groups = drawing().groupsOf(part);
    return groups.empty() ? AcDbObjectId() : groups.front();
}

AcDbObjectIdArray withOwnGroup(AcDbObjectId part) {
    const AcDbObjectPointer<AcDbGroup> group(ownGroup(part));
    AcDbObjectIdArray members = group ? group->entities() : AcDbObjectIdArray();
    std::erase(members, part);
    members.insert(members.begin(), part);
    return members;
}

void MoveBoardEntity(AcDbObjectId part, const AcGeVector3d& way) {
    kiv_TransformArray(withOwnGroup(part), AcGeMatrix3d::translation(way));
}

void turnBoardEntity(AcDbObjectId part, const AcGePoint3d& onAxis, const AcGeVector3d& axis, double radians) {
    kiv_TransformArray(withOwnGroup(part), AcGeMatrix3d::rotation(radians, axis, onAxis));
}

AcDbObjectId headOfGroup(const AcDbGroup& group) {
    const auto isHead = [&](AcDbObjectId member) {
        const auto is = [&](const RuntimeClass& kind) {
            return kiv_IsKivClassPart(member, kind, Kiv::ClsDerived::KindOf);
        };
        return firstGroupOf(member) == group.objectId() &&
               (is(FurnitureUnit::GetThisClass()) || (group.isPlain() && is(FurnitureBoard::GetThisClass())));
    };
    const AcDbObjectIdArray members = group.entities();
    const auto head = std::ranges::find_if(members, isHead);
    return head == members.end() ? AcDbObjectId() : *head;
}

AcDbObjectId cloneBoard(AcDbObjectId board, const AcGeMatrix3d& matrix) {
    const AcDbObjectId copy = drawing().cloneWithMatrix(board, matrix);
    if (const AcDbObjectPointer<AcDbEntity> entity(copy, AcDb::kForWrite); entity) {
        for (const QString& ofCabinet : {kImportedQuotationData, kSpareQuotationData, kUnitAssemblyData})
            entity->setXData({{XCode::Application, ofCabinet}});
        kiv_MakeAGroup({copy});
    }
    return copy;
}
