/*
 * Makes groups in the working drawing, adds entities to them and switches whether picking a member
 * selects the whole group. A furniture group is an ordinary group with extended data:
 * kiv_MakeKivGroup writes the record and kiv_IsKivGroup reads it back, so both must keep the same
 * order of fields. Making a group, or making one selectable, also turns on group selection in the
 * editor, since the group's own flag has no effect without it.
 */
#include "kivadd/shell/drawing/groups.h"

#include "kivadd/shell/blocks/part_class_name.h"
#include "platform/drawing/database.h"
#include "platform/editor/variables.h"

static const QString groupData = "KIV_GROUP"; // marks a furniture group, with its name and release flag

static AcDbDatabase& drawing() { return AcDbDatabase::working(); }

void switchGroupSelectionOn() {
    constexpr int groups = 1, groupsAndHatches = 3;
    const QVariant mode = acedGetVar("pickstyle");
    // Mode 3 already includes groups and is kept; 0 and 2 become 1.
    if (mode.isValid() && mode.toInt() != groupsAndHatches)
        acedSetVar("pickstyle", groups);
}

AcDbObjectId kiv_MakeAGroup(const AcDbObjectIdArray& members) {
    if (members.empty())
        return {};
    switchGroupSelectionOn();
    const AcDbObjectId id = drawing().addGroup({});
    AcDbObjectPointer<AcDbGroup> group(id, AcDb::kForWrite);
    for (AcDbObjectId member : members) {
        // Null ids are passed over, so a list of nothing but null ids still makes a group, an
        // empty one.
        if (!member.isNull())
            group->append(member);
    }
    return id;
}

AcDbObjectId kiv_MakeKivGroup(const AcDbObjectIdArray& members, const QString& name, bool release) {
    const AcDbObjectId id = kiv_MakeAGroup(members);
    // An empty member list gave a null id; then nothing opens, no data is written and the null id
    // is returned.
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
    XDataReader data(group->xData(groupData));
    // Passes over the application name and the number 1 that kiv_MakeKivGroup writes before the
    // name.
    data.skip(2);
    const QString storedName = data.text();
    const bool storedRelease = data.flag();
    // The values go through local variables so that the caller's stay as they were when the record
    // is incomplete.
    if (!data.ok())
        return false;
    name = storedName;
    release = storedRelease;
    return true;
}

bool kiv_GetGroupUnitClassName(AcDbObjectId id, QString& className) {
    AcDbObjectPointer<AcDbGroup> group(id);
    return group && kiv_GetPartClassName(group->firstEntity(), className);
}

void kiv_MakeOneGroupSlectable(AcDbObjectId id, bool selectable) {
    if (AcDbObjectPointer<AcDbGroup> group(id); !group)
        return;
    else if (group->selectable != selectable)
        AcDbObjectPointer<AcDbGroup>(id, AcDb::kForWrite)->selectable = selectable;
    if (selectable)
        switchGroupSelectionOn();
}

void kiv_AllGroupSelectable(bool selectable) {
    for (AcDbObjectId group : drawing().groups())
        kiv_MakeOneGroupSlectable(group, selectable);
}

void kiv_GetAllGroups(AcDbObjectIdArray& groups) {
    const AcDbObjectIdArray all = drawing().groups();
    // Appends to what the caller's list holds, whereas kiv_GetOneObject_AllGroups replaces the
    // list.
    groups.insert(groups.end(), all.begin(), all.end());
}

void kiv_GetOneObject_AllGroups(AcDbObjectId entity, AcDbObjectIdArray& groups) {
    groups = drawing().groupsOf(entity);
}

void kiv_AddToObjectGroup(AcDbObjectId newEntity, AcDbObjectId existing, bool all) {
    if (newEntity.isNull())
        return;
    AcDbObjectIdArray groups = drawing().groupsOf(existing);
    // Unless `all` is set, the group that plainGroupOf gives for the existing entity is left out,
    // and the new entity joins only the others.
    if (!all)
        std::erase(groups, plainGroupOf(existing));
    for (AcDbObjectId group : groups)
        AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(newEntity);
}
