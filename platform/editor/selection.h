#pragma once

#include "platform/editor/prompts.h"

#include <functional>

// Which entities a selection takes, and what a pick means in it. What is left empty doesn't matter; all that
// is set must hold.
struct SelectionFilter {
    QStringList types;        // names as in a drawing file: "TEXT", "INSERT"; one of them
    QStringList applications; // has extended data of one of them
    QString layer;
    bool typeOrApplication = false;           // one of the types or one of the applications is enough
    std::function<bool(AcDbObjectId)> wanted; // asked last
    // A pick stands for the whole of each selectable group that holds it, while "pickstyle" is 1 or 3.
    bool singly = false;      // for itself alone: a shelf, and not its cabinet
    AcDbObjectIdArray beside; // not for groups that hold one of these
};

// Asks for entities, with a prompt for adding and one for removing. They come in the order of picking;
// without any the answer is RTNONE, or RTCAN. What a person selected before the command is taken by its first
// question when that is a selection, and counts as if he picked it now: he is asked when the filter takes
// nothing of it. Later ones begin with nothing. A command that a handler has sent takes just the entities
// that it is given.
PromptResult acedSSGet(const QString& addPrompt, const QString& removePrompt, const SelectionFilter& filter,
                       AcDbObjectIdArray& chosen);

// The whole drawing, in the order of making; entities on frozen layers too.
AcDbObjectIdArray selectAll(const SelectionFilter& filter);

// The entities with all members of the groups that they stand for.
AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities, const AcDbObjectIdArray& beside = {});

// What is selected is shown until the command ends that asked for it. Between commands a person selects, or a
// command leaves something selected: for the next one, or for any question of it that "p" answers.
const AcDbObjectIdArray& selectedEntities();
void leaveSelected(AcDbObjectIdArray entities);
void changeSelection(const AcDbObjectIdArray& picked, bool takeOut); // by a person, with their groups
