/*
 * Makes, marks, queries and dissolves groups in the working drawing, and carries out the user's
 * grouping commands. A furniture group is an ordinary group with extra data attached; the
 * dissolving commands go by that data, or by the group's description, before they erase anything.
 * Membership is looked up in the drawing each time, not kept here. Since an entity's groups come
 * in the order of their making, a board needs its own group before it joins a furniture group.
 */
#include "kivadd/shell/groups.h"

#include "kivadd/commands.h"
#include "kivadd/model/board.h"
#include "kivadd/shell/command_bracket.h"
#include "kivadd/shell/part_factory.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

#include <algorithm>

static const QString groupData = "KIV_GROUP"; // marks a furniture group, with its name and release flag
static const QString furnitureGroup = "家具編組";

static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

void commands::SetGroupMode() {
    constexpr int groups = 1, groupsAndHatches = 3;
    const QVariant mode = acedGetVar("pickstyle");
    // Mode 3 includes groups already and is kept, so hatches stay selectable with their
    // boundaries. Other values become 1, and nothing is set when the variable can't be read.
    if (mode.isValid() && mode.toInt() != groupsAndHatches)
        acedSetVar("pickstyle", groups);
}

AcDbObjectId kiv_MakeAGroup(const AcDbObjectIdArray& members) {
    if (members.empty())
        return {};
    commands::SetGroupMode();
    const AcDbObjectId id = drawing().addGroup({});
    AcDbObjectPointer<AcDbGroup> group(id, AcDb::kForWrite);
    for (AcDbObjectId member : members) {
        // Null ids are left out, so an array of nothing but null ids still gives a group, though
        // an empty one.
        if (!member.isNull())
            group->append(member);
    }
    return id;
}

AcDbObjectId kiv_MakeKivGroup(const AcDbObjectIdArray& members, const QString& name, bool release) {
    const AcDbObjectId id = kiv_MakeAGroup(members);
    // Without members the id is null, the group doesn't open and no data is written.
    if (AcDbObjectPointer<AcDbGroup> group(id, AcDb::kForWrite); group)
        group->setXData({{XCode::Application, groupData},
                         {XCode::Short, 1},
                         {XCode::Text, name},
                         {XCode::Short, release}});
    return id;
}

bool kiv_IsKivGroup(AcDbObjectId id, QString& name, bool& release) {
    AcDbObjectPointer<AcDbGroup> group(id);
    if (!group || !group->hasXData(groupData))
        return false;
    // Reads in the order that kiv_MakeKivGroup writes: past the application name and the 1, then
    // name and flag. The caller's variables change only once both have been read.
    XDataReader data(group->xData(groupData));
    data.skip(2);
    const QString storedName = data.text();
    const bool storedRelease = data.flag();
    if (!data.ok())
        return false;
    name = storedName;
    release = storedRelease;
    return true;
}

bool kiv_GetGroupUnitClassName(AcDbObjectId id, QString& className) {
    AcDbObjectPointer<AcDbGroup> group(id);
    const AcDbObjectIdArray members = group ? group->entities() : AcDbObjectIdArray();
    return !members.empty() && kiv_GetPartClassName(members.front(), className);
}

void kiv_MakeOneGroupSlectable(AcDbObjectId id, bool selectable) {
    if (AcDbObjectPointer<AcDbGroup> group(id); !group)
        return;
    else if (group->selectable != selectable)
        AcDbObjectPointer<AcDbGroup>(id, AcDb::kForWrite)->selectable = selectable;
    // Done even when the group's own flag was right already, as the editor's mode may still be
    // off. Nothing switches that mode off again.
    if (selectable)
        commands::SetGroupMode();
}

void kiv_AllGroupSelectable(bool selectable) {
    for (AcDbObjectId group : drawing().groups())
        kiv_MakeOneGroupSlectable(group, selectable);
}

void kiv_GetAllGroups(AcDbObjectIdArray& groups) {
    const AcDbObjectIdArray all = drawing().groups();
    groups.insert(groups.end(), all.begin(), all.end());
}

void kiv_GetOneObject_AllGroups(AcDbObjectId entity, AcDbObjectIdArray& groups) {
    groups = drawing().groupsOf(entity);
}

void kiv_AddToObjectGroup(AcDbObjectId newEntity, AcDbObjectId existing, bool all) {
    if (newEntity.isNull())
        return;
    AcDbObjectIdArray groups = drawing().groupsOf(existing);
    // The first group counts as the entity's own, being the oldest. For a board with its own group
    // and then a furniture group, only the furniture group is left.
    if (!all && !groups.empty())
        groups.erase(groups.begin());
    for (AcDbObjectId group : groups)
        AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(newEntity);
}

// What it tests is membership in at least one group.
bool HasPersistentReactors(AcDbObjectId entity) { return !drawing().groupsOf(entity).empty(); }

static size_t memberCount(AcDbObjectId id) {
    AcDbObjectPointer<AcDbGroup> group(id);
    // A group that can't be opened counts as empty.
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
    // A group without the furniture data is refused before a question is asked; a set release flag
    // skips the question.
    return kiv_IsKivGroup(id, name, release) &&
           (release || askYesNo("您選擇的組當中有[" + name +
                                "],它可能具有運動特性等其他信息,\n如果解組這些信息將丟失,是否將其解組?"));
}

static bool pickEntities(AcDbObjectIdArray& ids) {
    return acedSSGet("\n選擇物體:", "不要選擇的物體:", {}, ids) == RTNORM;
}

void commands::makegroup() {
    const UndoStep step;
    if (AcDbObjectIdArray ids; pickEntities(ids))
        kiv_MakeKivGroup(ids, furnitureGroup, true);
}

void commands::DeGroup() {
    const UndoStep step;
    // All groups are gathered before the first is erased, and each just once. Two picked members
    // of one group would otherwise bring its question up twice.
    AcDbObjectIdArray ids, found;
    if (pickEntities(ids)) {
        for (AcDbObjectId id : ids) {
            for (AcDbObjectId group : drawing().groupsOf(id)) {
                if (std::ranges::find(found, group) == found.end())
                    found.push_back(group);
            }
        }
    }
    for (AcDbObjectId group : found) {
        if (mayDissolve(group))
            drawing().erase(group);
    }
}

void commands::DeGroupOne() {
    const UndoStep step;
    AcDbObjectId entity;
    if (acedEntSel("\n選擇物體:", entity) == RTNORM) {
        const AcDbObjectIdArray groups = drawing().groupsOf(entity);
        // Usually the furniture rather than the board's own group: of groups with 4 and 20 members
        // the one with 20 is taken. On a tie it is the older one; without groups the result is
        // end(), which must be tested first.
        const auto largest = std::ranges::max_element(groups, {}, memberCount);
        if (largest != groups.end() && mayDissolve(*largest))
            drawing().erase(*largest);
    }
}

// Brings boards that the user mirrored back to a right-handed frame.
static void updateMirroredBoards() {
    AcDbObjectIdArray boards;
    kiv_ssgetPart(boards, Kiv::ssgetType::Board, true, {});
    // One more than the boards, so the total is never zero.
    ProgressMeter meter("正在更新鏡像信息，請稍候", int(boards.size()) + 1);
    for (AcDbObjectId id : boards) {
        meter.step();
        if (const auto board = openAs<Board>(id))
            board->Update(true);
    }
}

static void groupLoneBoards() {
    AcDbObjectIdArray parts;
    kiv_ssgetPart(parts, Kiv::ssgetType::Part, true, {});
    for (AcDbObjectId part : parts) {
        // A board that is in some group already is left alone, even if that group is not its own.
        if (drawing().groupsOf(part).empty() && kiv_IsBoard(part))
            kiv_MakeAGroup({part});
    }
}

// Updates mirrored boards, gives a group to each board that has none, and then clears out groups
// without members.
void commands::UpdateBd() {
    const CCadCommandStart command;
    updateMirroredBoards();
    groupLoneBoards();
    for (AcDbObjectId group : drawing().groups()) {
        if (memberCount(group) == 0)
            drawing().erase(group);
    }
}
