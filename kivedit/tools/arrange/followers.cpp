#include "kivedit/tools/arrange/followers.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/drawing/database.h"
#include "platform/editor/selection.h"

#include <unordered_set>

bool Followers::SelectFollowers(const AcDbObjectIdArray& boards, bool wanted) {
    if (!wanted)
        return true;
    if (acedSSGet("\n選擇跟隨物體，不選請按<Return>鍵：", "不要選擇的物體:", {.beside = boards}, entities) ==
        RTCAN)
        return false;
    std::unordered_set<AcDbObjectId> moving;
    for (AcDbObjectId board : boards)
        std::ranges::copy(withOwnGroup(board), std::inserter(moving, moving.end()));
    std::erase_if(entities, [&](AcDbObjectId entity) { return moving.contains(entity); });
    if (entities.empty())
        return true;
    if (const auto board = boards.size() == 1 ? openAs<Board>(boards[0]) : pickBoard("\n跟隨哪一塊板：")) {
        leader = board->id;
        start = board->p0;
    }
    return true;
}

void Followers::MoveFollowers() const {
    if (const auto board = openAs<Board>(leader); board && !board->p0.isEqualTo(start))
        kiv_TransformArray(entities, AcGeMatrix3d::translation(board->p0 - start));
}
