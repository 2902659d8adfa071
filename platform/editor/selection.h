#pragma once

#include "platform/editor/prompts.h"

#include <functional>

// Which entities a selection takes. What is left empty doesn't matter; all that is set must hold.
struct SelectionFilter {
    QStringList types;        // names as in a drawing file: "TEXT", "INSERT"; one of them
    QStringList applications; // has extended data of one of them
    QString layer;
    bool typeOrApplication = false; // one of the types or one of the applications is enough
};

// Asks for entities, with a prompt for adding and one for removing; RTNONE when nothing was chosen. Entities
// come in the order of picking. A picked member of a selectable group stands for the whole group while
// "pickstyle" is 1 or 3.
PromptResult acedSSGet(const QString& addPrompt, const QString& removePrompt, const SelectionFilter& filter,
                       AcDbObjectIdArray& chosen);

// The whole drawing, in the order of making; entities on frozen layers too.
AcDbObjectIdArray selectAll(const SelectionFilter& filter);

// The entities with all members of the selectable groups that hold them, as a sent command takes them.
AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities);

// What is selected is shown until the command ends that asked for it. Between commands a person selects, or a
// command leaves something selected. The next command takes that when its first question is a selection; at
// any other one "p" names it.
const AcDbObjectIdArray& selectedEntities();
void leaveSelected(AcDbObjectIdArray entities);

// For a command that can't use all of that: its first question takes only what passes, and asks when nothing
// does.
void narrowSelection(const std::function<bool(AcDbObjectId)>& wanted);
// Or only what was clicked itself, when the others of its group mustn't come along.
void narrowSelectionToClicked();

void changeSelection(const AcDbObjectIdArray& picked, bool takeOut); // by a person, with their groups

// While this lives, the groups count as not selectable. The drawing isn't changed: its history would keep a
// copy of a whole room's group for every door that is shut in it.
class PassedOverGroups {
public:
    explicit PassedOverGroups(AcDbObjectIdArray ids);
    ~PassedOverGroups();
    PassedOverGroups(const PassedOverGroups&) = delete;
    PassedOverGroups& operator=(const PassedOverGroups&) = delete;

private:
    const AcDbObjectIdArray groups;
};
