/*
 * Makes and dissolves groups of entities, and brings boards and groups back in order after the
 * user has edited the drawing. Both dissolving commands ask mayDissolve before they erase a group,
 * and the members themselves are not erased. Each command that changes groups opens an undo step
 * or a command bracket first.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <algorithm>

static const QString furnitureGroup = "家具編組";

static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

void cmd_SetGroupMode() { switchGroupSelectionOn(); }

// A group that can't be opened counts as 0 members, so cmd_UpdateBd treats it like an empty one.
static size_t memberCount(AcDbObjectId id) {
    AcDbObjectPointer<AcDbGroup> group(id);
    return group ? group->entities().size() : 0;
}

// Plain groups, such as a board's own, are never dissolved by the user's commands.
static bool mayDissolve(AcDbObjectId id) {
    AcDbObjectPointer<AcDbGroup> group(id);
    const QStringList known = {furnitureGroup, "自定義家具部件編組"};
    if (group && known.contains(group->description, Qt::CaseInsensitive))
        return true;
    QString name;
    bool release = false;
    // A group that kiv_IsKivGroup marks for release goes without a question. For others the user
    // must agree, as the information kept with the group would be lost.
    return kiv_IsKivGroup(id, name, release) &&
           (release || askYesNo("您選擇的組當中有[" + name +
                                "],它可能具有運動特性等其他信息,\n如果解組這些信息將丟失,是否將其解組?"));
}

static bool pickEntities(AcDbObjectIdArray& ids) {
    return acedSSGet("\n選擇物體:", "不要選擇的物體:", {}, ids) == RTNORM;
}

void cmd_makegroup() {
    const UndoStep step;
    if (AcDbObjectIdArray ids; pickEntities(ids))
        kiv_MakeKivGroup(ids, furnitureGroup, true);
}

void cmd_DeGroup() {
    const UndoStep step;
    AcDbObjectIdArray ids;
    pickEntities(ids);
    // The decision is made group by group, so a no keeps that group while the loop goes on to the
    // next.
    for (AcDbObjectId group : groupsHolding(ids)) {
        if (mayDissolve(group))
            drawing().erase(group);
    }
}

void cmd_DeGroupOne() {
    const UndoStep step;
    AcDbObjectId entity;
    const auto isGrouped = [](AcDbObjectId id) { return !drawing().groupsOf(id).empty(); };
    if (pickFit("\n選擇物體:", entity, isGrouped, "所選的物體不在群組中")) {
        const AcDbObjectIdArray groups = drawing().groupsOf(entity);
        // isGrouped let the entity through only if it has a group, and std::ranges::max needs at
        // least one. Of two groups with 3 and 12 members the one with 12 goes; if they are equal,
        // the first one found.
        if (const AcDbObjectId largest = std::ranges::max(groups, {}, memberCount); mayDissolve(largest))
            drawing().erase(largest);
    }
}

// Brings boards that the user mirrored back to a right-handed frame. Gives how many there were.
static int updateMirroredBoards() {
    AcDbObjectIdArray boards;
    kiv_ssgetPart(boards, Kiv::ssgetType::Board, true, {});
    int updated = 0;
    for (AcDbObjectId id : metered("正在更新鏡像信息，請稍候", boards)) {
        const auto board = openAs<Board>(id);
        // Boards that already have a right-handed frame are neither updated nor counted.
        if (!board || !board->IsMirrored())
            continue;
        board->Update(true);
        ++updated;
    }
    return updated;
}

static void groupLoneBoards() {
    AcDbObjectIdArray parts;
    kiv_ssgetPart(parts, Kiv::ssgetType::Part, true, {});
    for (AcDbObjectId part : parts) {
        if (kiv_IsBoard(part))
            ownGroup(part); // makes it
    }
}

void cmd_UpdateBd() {
    const CCadCommandStart command;
    tell(QString("\n更新了 %1 塊鏡像過的板。").arg(updateMirroredBoards()));
    groupLoneBoards();
    // Comes last, so that it also sees the groups as the two steps above left them.
    for (AcDbObjectId group : drawing().groups()) {
        if (memberCount(group) == 0)
            drawing().erase(group);
    }
}
