#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

// Every board sits in a group of its own; units and the user's furniture are groups of parts.

// A new group of the entities; a null id when there are none. Making one switches group selection on. A
// furniture group also carries a name, and a flag that lets it be dissolved without a question.
KIVADD_API AcDbObjectId kiv_MakeAGroup(const AcDbObjectIdArray& members);
KIVADD_API AcDbObjectId kiv_MakeKivGroup(const AcDbObjectIdArray& members, const QString& name, bool release);
KIVADD_API bool kiv_IsKivGroup(AcDbObjectId group, QString& name, bool& release);

// The part class of the group's first entity.
KIVADD_API bool kiv_GetGroupUnitClassName(AcDbObjectId group, QString& className);

// Lets a pick take whole groups at all.
void switchGroupSelectionOn();

// Puts a new entity into the groups of an existing one: all of them, or all but its own.
KIVADD_API void kiv_AddToObjectGroup(AcDbObjectId newEntity, AcDbObjectId existing, bool all);

// For other modules; nothing here calls these.

// Whether a pick of one member stands for the whole group. Where it shall, group selection is switched on,
// too.
KIVADD_API void kiv_MakeOneGroupSlectable(AcDbObjectId group, bool selectable);
KIVADD_API void kiv_AllGroupSelectable(bool selectable);

// Appends all groups to the array, or gives those that hold an entity, in the order in which they were made.
KIVADD_API void kiv_GetAllGroups(AcDbObjectIdArray& groups);
KIVADD_API void kiv_GetOneObject_AllGroups(AcDbObjectId entity, AcDbObjectIdArray& groups);
