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

bool isSelectionLeft = false; // it is what shines in the drawing
AcDbObjectIdArray leftBefore; // by the last command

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

    AcDbObjectIdArray chosen;

private:
    const SelectionFilter& filter;
    std::unordered_set<AcDbObjectId> known;
};

// Shows a person what the selection holds so far. Entities that shone before go on doing so.
class SelectionLight {
public:
    ~SelectionLight() { show({}); }

    void show(const AcDbObjectIdArray& chosen) {
        for (AcDbObjectId id : lit)
            acedRedraw(id, kUnhighlight);
        lit.clear();
        for (AcDbObjectId id : chosen) {
            if (AcDbObjectPointer<AcDbEntity> entity(id); entity && !entity->isHighlighted()) {
                entity->highlight();
                lit.push_back(id);
            }
        }
    }

private:
    AcDbObjectIdArray lit;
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
        entities = leftBefore;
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
    SelectionLight light;
    bool isRemoving = false;
    for (bool isComplete = false; !isComplete;) {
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
        else if (!answer.moveOnly && answer.kind != InputAnswer::Missed && !namedEntities(answer, entities))
            rejectAnswer("請選取物體。");
        isRemoving ? selection.remove(entities) : selection.add(entities);
        if (isAnsweredByHand())
            light.show(selection.chosen);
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

static void light(const AcDbObjectIdArray& entities, RedrawMode mode) {
    for (AcDbObjectId entity : entities)
        acedRedraw(entity, mode);
}

void leaveSelected(const AcDbObjectIdArray& entities) {
    light(AcDbDatabase::working().highlightedEntities(), kUnhighlight);
    light(entities, kHighlight);
    isSelectionLeft = true;
}

AcDbObjectIdArray leftSelection() { return leftBefore; }

void startWithLeftSelection() {
    leftBefore.clear();
    if (std::exchange(isSelectionLeft, false))
        leftBefore = AcDbDatabase::working().highlightedEntities();
    light(leftBefore, kUnhighlight);
}

AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities) {
    const bool groupsCount = acedGetVar("pickstyle").toInt() & 1;
    if (!groupsCount)
        return entities;
    static const SelectionFilter everything;
    Selection selection(everything);
    std::unordered_set<AcDbObjectId> seenGroups;
    for (AcDbObjectId id : entities) {
        selection.add({id});
        for (AcDbObjectId groupId : AcDbDatabase::working().groupsOf(id)) {
            const AcDbObjectPointer<AcDbGroup> group(groupId);
            if (group && group->selectable && !passedOver.contains(groupId) &&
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
