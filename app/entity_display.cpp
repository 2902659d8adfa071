#include "app/entity_display.h"

#include "platform/drawing/database.h"

#include <algorithm>
#include <set>
#include <utility>

namespace {

constexpr unsigned kHighlightColour = 0x338cff, kSelectedColour = 0xffa62b, kPointerColour = 0xa6d9ff;
// Some forty banded boards. Larger batches are hardly drawn faster, and take longer to put together.
constexpr size_t kPointsInBatch = 10000;

size_t pointsOf(const Look& look) {
    size_t points = 0;
    for (const Look::Part& part : look.parts) {
        for (const auto& [ink, ends] : part.picture->lines)
            points += ends.size();
        for (const auto& [paint, surface] : part.picture->surfaces)
            points += surface.points.size();
    }
    return points;
}

AcGePoint3d originOf(const Look& look) {
    if (look.parts.empty())
        return {};
    const auto& [picture, place] = look.parts.front();
    const AcDbExtents& box = picture->box;
    return originNear(place * (box.minPoint + (box.maxPoint - box.minPoint) / 2));
}

} // namespace

EntityDisplay::EntityDisplay(const Handle(AIS_InteractiveContext) & context)
    : context(context), highlighted(new OutlineObject(kHighlightColour)),
      selected(new OutlineObject(kSelectedColour)), pointedAt(new OutlineObject(kPointerColour)) {
    int priority = 0;
    for (const Handle(OutlineObject) & object : {highlighted, selected, pointedAt}) {
        context->Display(object, 0, -1, false);
        auto usual = context->DisplayPriority(highlighted); // an enumeration since version 7.7
        context->SetDisplayPriority(object, decltype(usual)(usual + priority++));
    }
}

void EntityDisplay::showDrawing() {
    for (const Batch& batch : batches)
        context->Remove(batch.object, false);
    batches.clear();
    shown.clear();
    looks = {};
    show(AcDbDatabase::working().entities());
}

bool EntityDisplay::update(const AcDbObjectIdArray& changed) { return show(looks.forget(changed)); }

void EntityDisplay::setStyle(ViewStyle next) {
    style = next;
    for (Batch& batch : batches)
        remake(batch);
}

bool EntityDisplay::pointAt(AcDbObjectId entity) {
    return std::exchange(underPointer, entity) != entity && outlinePointedAt();
}

bool EntityDisplay::select(const AcDbObjectIdArray& entities) {
    if (selection == entities)
        return false;
    selection = entities;
    outline(selection, selected);
    outlinePointedAt();
    return true;
}

// What is selected keeps its colour: whoever has clicked on a board sees that at once.
bool EntityDisplay::outlinePointedAt() {
    const bool isSelected = std::ranges::find(selection, underPointer) != selection.end();
    return outline({isSelected ? AcDbObjectId() : underPointer}, pointedAt);
}

const Look& EntityDisplay::lookOf(AcDbObjectId entity) const {
    static const Look nothing;
    const auto found = shown.find(entity);
    return found == shown.end() ? nothing : *found->second.look;
}

bool EntityDisplay::show(const AcDbObjectIdArray& ids) {
    std::vector<Look> now = looks.of(ids);
    std::set<size_t> stale;
    for (size_t i = 0; i < ids.size(); ++i) {
        const size_t points = pointsOf(now[i]);
        if (points == 0)
            now[i] = {};
        if (now[i] == lookOf(ids[i]))
            continue;
        const auto [entry, isNew] = shown.try_emplace(ids[i]);
        auto& [look, batch] = entry->second;
        const AcGePoint3d origin = originOf(now[i]);
        if (isNew || (points > 0 && batches[batch].origin != origin)) {
            if (!isNew)
                stale.insert(batch);
            batch = batchWithRoom(origin);
            batches[batch].entities.push_back(ids[i]);
            batches[batch].points += points;
        }
        look = std::make_shared<const Look>(std::move(now[i]));
        stale.insert(batch);
        if (points == 0)
            shown.erase(entry);
    }
    for (size_t batch : stale)
        remake(batches[batch]);
    outline(AcDbDatabase::working().highlightedEntities(), highlighted);
    outline(selection, selected);
    outlinePointedAt();
    return !stale.empty();
}

// Entities that are made one after the other mostly stand together, and then leave the view together.
size_t EntityDisplay::batchWithRoom(const AcGePoint3d& origin) {
    const auto last = std::ranges::find(batches.rbegin(), batches.rend(), origin, &Batch::origin);
    if (last != batches.rend() && last->points < kPointsInBatch)
        return batches.rend() - last - 1;
    batches.push_back({origin});
    return batches.size() - 1;
}

void EntityDisplay::remake(Batch& batch) {
    context->Remove(batch.object, false);
    std::erase_if(batch.entities, [&](AcDbObjectId id) {
        const auto found = shown.find(id);
        return found == shown.end() || &batches[found->second.batch] != &batch;
    });
    BatchObject::Members members;
    for (AcDbObjectId id : batch.entities)
        members.emplace_back(id, shown.at(id).look);
    batch.object = members.empty() ? nullptr : new BatchObject(std::move(members), style, batch.origin);
    context->Display(batch.object, 0, 0, false);
}

void EntityDisplay::countFrom(const AcGePoint3d& origin) {
    for (const Handle(OutlineObject) & object : {highlighted, selected, pointedAt}) {
        object->countFrom(origin);
        context->Redisplay(object, false);
    }
}

Bnd_Box EntityDisplay::boxIn(const Graphic3d_Camera& view) const {
    Bnd_Box all;
    for (const Batch& batch : batches) {
        Bnd_Box box, onScreen;
        if (!batch.object.IsNull())
            batch.object->BoundingBox(box);
        if (box.IsVoid())
            continue;
        const gp_Pnt low = box.CornerMin(), high = box.CornerMax();
        for (int i = 0; i < 8; ++i)
            onScreen.Add(
                view.Project({(i & 1 ? high : low).X(), (i & 2 ? high : low).Y(), (i & 4 ? high : low).Z()}));
        double left, below, near, right, above, far;
        onScreen.Get(left, below, near, right, above, far);
        if (left < 1 && right > -1 && below < 1 && above > -1)
            all.Add(box);
    }
    return all;
}

bool EntityDisplay::outline(const AcDbObjectIdArray& entities, const Handle(OutlineObject) & object) {
    Look all;
    for (AcDbObjectId id : entities)
        all.add(lookOf(id));
    if (all == *object->look)
        return false;
    object->look = std::make_shared<const Look>(std::move(all));
    context->Redisplay(object, false);
    return true;
}
