#include "platform/editor/selection.h"

#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/output.h"
#include "platform/editor/picking.h"
#include "platform/editor/point_text.h"
#include "platform/editor/variables.h"

#include <algorithm>
#include <unordered_set>

namespace {

std::unordered_multiset<AcDbObjectId> passedOver;

AcDbObjectIdArray selected, before; // now, and when the running command started
AcDbObjectIdArray offered;          // of the latter, what the running command can use
AcDbObjectIdArray clicked;          // of these, without what came with their groups
bool isOffered = false;             // the command may still take what was selected before
bool isLeft = false;                // the command leaves a selection behind

void showSelected(AcDbObjectIdArray entities) {
    selected = std::move(entities);
    inputSource().redraw();
}

void selectNothing() {
    clicked.clear();
    showSelected({});
}

bool matches(const AcDbEntity& entity, const SelectionFilter& filter) {
    if (!filter.layer.isEmpty() && entity.layer().compare(filter.layer, Qt::CaseInsensitive) != 0)
        return false;
    const bool isType = filter.types.contains(entity.dxfName(), Qt::CaseInsensitive);
    const bool hasApplication = std::any_of(filter.applications.begin(), filter.applications.end(),
                                            [&](const QString& name) { return entity.hasXData(name); });
    if (filter.typeOrApplication)
        return isType || hasApplication;
    return (filter.types.isEmpty() || isType) && (filter.applications.isEmpty() || hasApplication);
}

// Entities in the order of picking, each once.
class Selection {
public:
    explicit Selection(const SelectionFilter& filter) : filter(filter) {}

    void add(const AcDbObjectIdArray& entities) {
        for (AcDbObjectId id : entities) {
            AcDbObjectPointer<AcDbEntity> entity(id);
            if (entity && matches(*entity, filter) && known.insert(id).second)
                chosen.push_back(id);
        }
    }
    void remove(const AcDbObjectIdArray& entities) {
        for (AcDbObjectId id : entities)
            known.erase(id);
        std::erase_if(chosen, [this](AcDbObjectId id) { return !known.contains(id); });
    }

    bool holds(AcDbObjectId id) const { return known.contains(id); }

    AcDbObjectIdArray chosen;

private:
    const SelectionFilter& filter;
    std::unordered_set<AcDbObjectId> known;
};

// False for an answer that names no entities at all.
bool namedEntities(const InputAnswer& answer, AcDbObjectIdArray& entities) {
    if (!answer.entities.empty() || answer.kind == InputAnswer::Entities) {
        entities = widenByGroups(answer.entities);
        return true;
    }
    if (answer.kind == InputAnswer::Text &&
        answer.text.compare(QLatin1String("all"), Qt::CaseInsensitive) == 0) {
        entities = AcDbDatabase::working().entities();
        return true;
    }
    if (answer.kind == InputAnswer::Text &&
        answer.text.compare(QLatin1String("p"), Qt::CaseInsensitive) == 0) {
        entities = before;
        return true;
    }
    AcGePoint3d point = answer.point;
    if (answer.kind != InputAnswer::Point && !pointFromText(answer.text, point))
        return false;
    PickedEntity picked;
    if (pickAt(ucsToWorld(point), picked))
        entities = widenByGroups({picked.outermost()});
    return true;
}

} // namespace

PromptResult acedSSGet(const QString& addPrompt, const QString& removePrompt, const SelectionFilter& filter,
                       AcDbObjectIdArray& chosen) {
    chosen.clear();
    Selection selection(filter);
    const bool isByHand = isAnsweredByHand();
    const auto change = [&](const AcDbObjectIdArray& entities, bool takesOut) {
        takesOut ? selection.remove(entities) : selection.add(entities);
        if (!isByHand || entities.empty())
            return;
        showSelected(selection.chosen);
        acutPrintf(QString("\n選取了 %1 個物體。").arg(selection.chosen.size()));
    };
    if (isByHand && isOffered) {
        narrowSelection([&](AcDbObjectId id) {
            const AcDbObjectPointer<AcDbEntity> entity(id);
            return entity && matches(*entity, filter);
        });
        change(offered, false);
        isOffered = offered.empty(); // the next question withdraws it then
    }
    bool isRemoving = false;
    for (bool isComplete = !selection.chosen.empty(); !isComplete;) {
        const InputAnswer answer =
            nextAnswer({InputRequest::Selection, isRemoving ? removePrompt : addPrompt});
        if (answer.kind == InputAnswer::Escape)
            return RTCAN;
        if (answer.kind == InputAnswer::Enter || answer.kind == InputAnswer::Key ||
            answer.kind == InputAnswer::RightButton)
            break;
        AcDbObjectIdArray entities;
        if (answer.text.compare(QLatin1String("r"), Qt::CaseInsensitive) == 0)
            isRemoving = true;
        else if (answer.text.compare(QLatin1String("a"), Qt::CaseInsensitive) == 0)
            isRemoving = false;
        else if (!answer.moveOnly && !namedEntities(answer, entities))
            rejectAnswer("請選取物體。");
        change(entities, isRemoving || answer.takesOut);
        isComplete = answer.endsSelection;
    }
    chosen = std::move(selection.chosen);
    return chosen.empty() ? RTNONE : RTNORM;
}

AcDbObjectIdArray selectAll(const SelectionFilter& filter) {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    const bool byApplication = filter.applications.size() == 1 && !filter.typeOrApplication;
    Selection selection(filter);
    selection.add(byApplication ? drawing.entitiesWithXData(filter.applications.front())
                                : drawing.entities());
    return std::move(selection.chosen);
}

const AcDbObjectIdArray& selectedEntities() { return selected; }

void leaveSelected(AcDbObjectIdArray entities) {
    isLeft = true;
    clicked = entities;
    showSelected(std::move(entities));
}

void changeSelection(const AcDbObjectIdArray& picked, bool takeOut) {
    static const SelectionFilter everything;
    Selection selection(everything);
    selection.add(selected);
    takeOut ? selection.remove(widenByGroups(picked)) : selection.add(widenByGroups(picked));
    clicked.insert(clicked.end(), picked.begin(), picked.end());
    std::erase_if(clicked, [&](AcDbObjectId id) { return !selection.holds(id); });
    showSelected(std::move(selection.chosen));
}

void narrowSelection(const std::function<bool(AcDbObjectId)>& wanted) {
    if (isOffered)
        std::erase_if(offered, std::not_fn(wanted));
}

void narrowSelectionToClicked() {
    const std::unordered_set<AcDbObjectId> pointedAt(clicked.begin(), clicked.end());
    narrowSelection([&](AcDbObjectId id) { return pointedAt.contains(id); });
}

void offerSelection() {
    offered = before = selected;
    isOffered = true;
    isLeft = false;
}

void withdrawSelection() {
    if (std::exchange(isOffered, false))
        selectNothing();
}

void endSelection() {
    isOffered = false;
    if (!std::exchange(isLeft, false))
        selectNothing();
}

AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities) {
    const bool groupsCount = acedGetVar("pickstyle").toInt() & 1;
    // A person who picks a single board means it with its fittings.
    if (!groupsCount && !isAnsweredByHand())
        return entities;
    static const SelectionFilter everything;
    Selection selection(everything);
    std::unordered_set<AcDbObjectId> seenGroups;
    for (AcDbObjectId id : entities) {
        selection.add({id});
        const AcDbObjectId own = plainGroupOf(id);
        for (AcDbObjectId groupId : AcDbDatabase::working().groupsOf(id)) {
            const AcDbObjectPointer<AcDbGroup> group(groupId);
            const bool counts = groupsCount || (groupId == own && group->firstEntity() == id);
            if (counts && group->selectable && !passedOver.contains(groupId) &&
                seenGroups.insert(groupId).second)
                selection.add(group->entities());
        }
    }
    return std::move(selection.chosen);
}

PassedOverGroups::PassedOverGroups(AcDbObjectIdArray ids) : groups(std::move(ids)) {
    passedOver.insert(groups.begin(), groups.end());
}

PassedOverGroups::~PassedOverGroups() {
    for (AcDbObjectId group : groups)
        passedOver.erase(passedOver.find(group));
}
