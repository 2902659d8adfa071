#include "platform/editor/selection.h"

#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/output.h"
#include "platform/editor/picking.h"
#include "platform/editor/point_text.h"
#include "platform/editor/variables.h"
#include "platform/text_encoding.h"

#include <algorithm>
#include <unordered_set>

namespace {

struct Selected {
    AcDbObjectIdArray entities;
    AcDbObjectIdArray picked; // without what came with their groups

    const AcDbObjectIdArray& as(const SelectionFilter& filter) const {
        return filter.singly ? picked : entities;
    }
};
Selected selected, before; // now, and when the running command started

// Whose the selection is: the running command may still take what was selected before, has its own, or leaves
// one behind.
enum { Offered, Own, Left } state = Own;

void show(Selected next) {
    selected = std::move(next);
    inputSource().redraw();
}

bool matches(const AcDbEntity& entity, const SelectionFilter& filter) {
    if (!filter.layer.isEmpty() && !sameText(entity.layer(), filter.layer))
        return false;
    const bool isType = filter.types.contains(entity.dxfName(), Qt::CaseInsensitive);
    const bool hasApplication =
        std::ranges::any_of(filter.applications, [&](const QString& name) { return entity.hasXData(name); });
    if (filter.typeOrApplication)
        return isType || hasApplication;
    return (filter.types.isEmpty() || isType) && (filter.applications.isEmpty() || hasApplication);
}

bool isWanted(AcDbObjectId id, const SelectionFilter& filter) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    return entity && matches(*entity, filter) && (!filter.wanted || filter.wanted(id));
}

// Entities in the order of picking, each once.
class Selection {
public:
    explicit Selection(const SelectionFilter& filter) : filter(filter) {}

    void add(AcDbObjectId id) {
        if (!known.contains(id) && isWanted(id, filter)) {
            known.insert(id);
            chosen.push_back(id);
        }
    }
    void add(const AcDbObjectIdArray& entities) {
        for (AcDbObjectId id : entities)
            add(id);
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

// A test takes its time: whoever has selected a whole room sees how far it is.
void addTested(Selection& selection, const AcDbObjectIdArray& entities) {
    constexpr size_t kWorthAMeter = 31;
    if (entities.size() < kWorthAMeter)
        return selection.add(entities);
    for (AcDbObjectId id : metered("正在過濾不需要的物體，請稍候", entities))
        selection.add(id);
}

// A pick takes along what is hidden in its groups, and nobody sees what becomes of that.
size_t hiddenAmong(const AcDbObjectIdArray& chosen) {
    const AcDbDatabase& drawing = AcDbDatabase::working();
    return std::ranges::count_if(chosen, [&](AcDbObjectId id) {
        const AcDbObjectPointer<AcDbEntity> entity(id);
        return entity->visibility() == AcDb::kInvisible || drawing.isLayerFrozen(entity->layer());
    });
}

void tellCount(const AcDbObjectIdArray& chosen) {
    const size_t hidden = hiddenAmong(chosen);
    acutPrintf(QString("\n選取了 %1 個物體").arg(chosen.size()) +
               (hidden > 0 ? QString("，其中 %1 個是隱藏的。").arg(hidden) : "。"));
}

// What a pick stands for.
AcDbObjectIdArray meant(const AcDbObjectIdArray& picked, const SelectionFilter& filter) {
    return filter.singly || isSentCommand() ? picked : widenByGroups(picked, filter.beside);
}

// False for an answer that names no entities at all.
bool namedEntities(const InputAnswer& answer, const SelectionFilter& filter, AcDbObjectIdArray& entities) {
    if (!answer.entities.empty() || answer.kind == InputAnswer::Entities) {
        entities = meant(answer.entities, filter);
        return true;
    }
    if (answer.kind == InputAnswer::Text && sameText(answer.text, "all")) {
        entities = AcDbDatabase::working().entities();
        return true;
    }
    if (answer.kind == InputAnswer::Text && sameText(answer.text, "p")) {
        entities = before.as(filter);
        if (entities.empty())
            hint("這個命令開始之前沒有選中的物體。");
        return true;
    }
    AcGePoint3d point = answer.point;
    if (answer.kind != InputAnswer::Point && !pointFromText(answer.text, point))
        return false;
    PickedEntity picked;
    if (pickAt(ucsToWorld(point), picked))
        entities = meant({picked.outermost()}, filter);
    return true;
}

} // namespace

PromptResult acedSSGet(const QString& addPrompt, const QString& removePrompt, const SelectionFilter& filter,
                       AcDbObjectIdArray& chosen) {
    chosen.clear();
    Selection selection(filter);
    const bool isByHand = isAnsweredByHand();
    const auto change = [&](const AcDbObjectIdArray& entities, bool takesOut) {
        if (takesOut)
            selection.remove(entities);
        else
            filter.wanted ? addTested(selection, entities) : selection.add(entities);
        if (isByHand)
            show({selection.chosen});
    };
    if (isByHand) {
        change(std::exchange(state, Own) == Offered ? before.as(filter) : AcDbObjectIdArray(), false);
        if (!selection.chosen.empty())
            tellCount(selection.chosen);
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
        if (sameText(answer.text, "r"))
            isRemoving = true;
        else if (sameText(answer.text, "a"))
            isRemoving = false;
        else if (!answer.moveOnly && !namedEntities(answer, filter, entities))
            rejectAnswer("請選取物體。");
        change(entities, isRemoving || answer.takesOut);
        if (isByHand && !entities.empty())
            tellCount(selection.chosen);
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

const AcDbObjectIdArray& selectedEntities() { return selected.entities; }

void leaveSelected(AcDbObjectIdArray entities) {
    state = Left;
    show({entities, entities});
}

void changeSelection(const AcDbObjectIdArray& picked, bool takeOut) {
    static const SelectionFilter everything;
    Selection all(everything), single(everything);
    all.add(selected.entities);
    single.add(selected.picked);
    const AcDbObjectIdArray widened = widenByGroups(picked);
    takeOut ? all.remove(widened) : all.add(widened);
    takeOut ? single.remove(widened) : single.add(picked);
    show({all.chosen, single.chosen});
    if (hiddenAmong(all.chosen) > 0) // before he deletes them
        tellCount(all.chosen);
}

void offerSelection() {
    before = selected;
    state = Offered;
}

void withdrawSelection() {
    if (state == Offered)
        endSelection();
}

void endSelection() {
    if (std::exchange(state, Own) != Left)
        show({});
}

AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities, const AcDbObjectIdArray& beside) {
    const bool groupsCount = acedGetVar("pickstyle").toInt() & 1;
    // A person who picks a single board means it with its fittings.
    if (!groupsCount && !isAnsweredByHand())
        return entities;
    static const SelectionFilter everything;
    Selection selection(everything);
    const AcDbObjectIdArray leftOut = groupsHolding(beside);
    std::unordered_set<AcDbObjectId> seenGroups(leftOut.begin(), leftOut.end());
    for (AcDbObjectId id : entities) {
        selection.add(id);
        const AcDbObjectId own = plainGroupOf(id);
        for (AcDbObjectId groupId : AcDbDatabase::working().groupsOf(id)) {
            const AcDbObjectPointer<AcDbGroup> group(groupId);
            const bool counts = groupsCount || (groupId == own && group->firstEntity() == id);
            if (counts && group->selectable && seenGroups.insert(groupId).second)
                selection.add(group->entities());
        }
    }
    return std::move(selection.chosen);
}
