/*
 * Ties loose objects to a board through drawing groups, and releases them again. Furniture parts
 * are kept out of both commands by the same test. Each command makes its changes within one undo
 * step and changes nothing if a selection is broken off.
 */
#include "kivedit/tools/arrange/attachments.h"

#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/drawing/database.h"
#include "platform/editor/selection.h"

static bool isFurniturePart(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, FurniturePart::GetThisClass(), Kiv::ClsDerived::KindOf);
}

AcDbObjectIdArray kiv_GetObjInBoardGroup(AcDbObjectId board) {
    AcDbObjectIdArray smallest;
    for (AcDbObjectId group : AcDbDatabase::working().groupsOf(board)) {
        AcDbObjectIdArray members = AcDbObjectPointer<AcDbGroup>(group)->entities();
        // Of groups with 12 and 5 members the one with 5 is taken; at equal size the first found
        // stays. A board without a group gives an empty list.
        if (smallest.empty() || members.size() < smallest.size())
            smallest = std::move(members);
    }
    std::erase(smallest, board);
    return smallest;
}

void cmd_AttachToBd() {
    const UndoStep step;
    AcDbObjectIdArray loose;
    AcDbObjectId board;
    AcGePoint3d at;
    if (acedSSGet("\n選擇要附著到板的物體:", "不要選擇的物體:", {.wanted = std::not_fn(isFurniturePart)},
                  loose) != RTNORM ||
        !kiv_SelectObject("\n附著到板：", board, at))
        return;
    for (AcDbObjectId entity : loose)
        kiv_AddToBoardGroup(entity, board);
}

void cmd_DetachFromBd() {
    const UndoStep step;
    AcDbObjectId entity;
    // Being in some group is what counts as attached; whether a board is in it isn't checked.
    const auto isAttached = [](AcDbObjectId id) {
        return !isFurniturePart(id) && !AcDbDatabase::working().groupsOf(id).empty();
    };
    if (!pickFit("\n選擇要與板分離的物體：", entity, isAttached, "所選的物體沒有附著到板"))
        return;
    // The object leaves every group that holds it, not just the smallest.
    for (AcDbObjectId group : AcDbDatabase::working().groupsOf(entity))
        AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->remove(entity);
}
