#include "app/looks.h"

#include "app/text_shapes.h"
#include "platform/drawing/database.h"
#include "platform/drawing/part_hooks.h"

#include <OSD_Parallel.hxx>

#include <algorithm>
#include <optional>

namespace {

constexpr int kDeepest = 32; // a damaged file may hold a block that shows itself
// All that is of glass lies on these, and the strokes that mark it.
const QStringList kGlassLayers{"玻璃", "屏風玻璃"}, kGlassMarkLayers{"玻璃示意線", "屏風玻璃示意線"};

bool hasDashes(const QString& linetype) {
    const AcDbObjectPointer<AcDbLinetypeTableRecord> record(
        AcDbDatabase::working().findRecord<AcDbLinetypeTableRecord>(linetype));
    return record && !record->dashes.empty();
}

// Nothing for what isn't a dimension.
std::optional<AcDbObjectId> dimensionStyleOf(const AcDbEntity& entity) {
    if (auto* aligned = as<AcDbAlignedDimension>(entity))
        return aligned->dimensionStyle;
    if (auto* radial = as<AcDbRadialDimension>(entity))
        return radial->dimensionStyle;
    return {};
}

} // namespace

bool Look::Part::operator==(const Part& other) const {
    return picture == other.picture && std::ranges::equal(place.entry, other.place.entry, std::ranges::equal);
}

void Look::add(const Look& other, const AcGeMatrix3d& place) {
    for (const Part& part : other.parts)
        parts.push_back({part.picture, place * part.place});
}

Lines Look::lines() const {
    Lines all;
    for (const auto& [picture, place] : parts) {
        for (const auto& [ink, ends] : picture->lines)
            std::ranges::transform(ends, std::back_inserter(all[ink]),
                                   [&](const AcGePoint3d& end) { return place * end; });
    }
    return all;
}

Surfaces Look::surfaces(bool ofBodies) const {
    Surfaces all;
    for (const auto& [picture, place] : parts) {
        for (const auto& [paint, surface] : picture->surfaces) {
            if (ofBodies || !paint.isLit)
                addSurface(all[paint], surface, place);
        }
    }
    return all;
}

std::vector<AcGePoint3d> Look::corners() const {
    std::vector<AcGePoint3d> all;
    for (const auto& [picture, place] : parts) {
        const AcGePoint3d &low = picture->box.minPoint, &high = picture->box.maxPoint;
        for (int i = 0; i < 8 && !picture->box.empty; ++i)
            all.push_back(
                place * AcGePoint3d{(i & 1 ? high : low).x, (i & 2 ? high : low).y, (i & 4 ? high : low).z});
    }
    return all;
}

AcDbExtents Look::box() const {
    AcDbExtents box;
    for (const AcGePoint3d& corner : corners())
        box.addPoint(corner);
    return box;
}

std::vector<Look> Looks::of(const AcDbObjectIdArray& ids) {
    std::vector<Look> looks;
    for (AcDbObjectId id : ids) {
        Sketch sketch{id};
        const AcDbObjectPointer<AcDbEntity> entity(id);
        if (entity && entity->ownerId() == AcDbDatabase::working().modelSpace())
            collect(*entity, {}, sketch);
        looks.push_back(finish(std::move(sketch)));
    }
    const auto paint = [this](int i) { *unpainted[i].first = pictureOf(unpainted[i].second); };
    OSD_Parallel::For(0, int(unpainted.size()), paint, unpainted.size() < 2);
    unpainted.clear();
    pieces.clear();
    return looks;
}

AcDbObjectIdArray Looks::forget(const AcDbObjectIdArray& changed) {
    AcDbObjectIdArray stale;
    std::unordered_set<AcDbObjectId> known;
    const auto note = [&](AcDbObjectId id) {
        if (known.insert(id).second)
            stale.push_back(id);
    };
    for (AcDbObjectId id : changed) {
        note(id);
        if (const AcDbObjectPointer<AcDbEntity> entity(id); entity)
            note(entity->ownerId()); // it may be new in its block
    }
    for (size_t i = 0; i < stale.size(); ++i) { // the list grows meanwhile
        blocks.erase(stale[i]);
        if (const auto found = dependents.extract(stale[i]))
            std::ranges::for_each(found.mapped(), note);
    }
    return stale;
}

void Looks::collect(const AcDbEntity& entity, const Surroundings& outside, Sketch& sketch) {
    Surroundings own = outside;
    // Entities on layer "0" of a block lie on the layer of its reference.
    if (outside.layer.isNull() || entity.layer() != QLatin1String("0"))
        own.layer = AcDbDatabase::working().findLayer(entity.layer());
    dependents[own.layer].insert(sketch.subject);
    const AcDbObjectPointer<AcDbLayerTableRecord> layer(own.layer);
    if (entity.visibility() == AcDb::kInvisible || (layer && layer->frozen))
        return;
    if (entity.colorIndex() == AcDb::kByLayer)
        own.colour = layer ? layer->color : Surroundings().colour;
    else if (entity.colorIndex() != AcDb::kByBlock)
        own.colour = entity.colorIndex();
    if (entity.linetype().compare(QLatin1String("ByLayer"), Qt::CaseInsensitive) == 0)
        own.isDashed = layer && hasDashes(layer->linetype);
    else if (entity.linetype().compare(QLatin1String("ByBlock"), Qt::CaseInsensitive) != 0)
        own.isDashed = hasDashes(entity.linetype());
    own.isGlass |= kGlassLayers.contains(entity.layer());

    const Ink ink{readableColour(own.colour), kGlassMarkLayers.contains(entity.layer()) ? Ink::InGlass
                                              : own.isDashed                            ? Ink::Dashed
                                                                                        : Ink::Plain};
    if (auto* reference = as<AcDbBlockReference>(entity)) {
        collectReference(*reference, own, sketch);
    } else if (auto* text = as<AcDbText>(entity)) {
        const AcGeMatrix3d place = textPlace(*text);
        for (const auto& [letter, x] : text->height > 0 ? lettersOf(*text) : std::vector<PlacedLetter>())
            sketch.look.parts.push_back(
                {ofLetter(letter, ink), place * AcGeMatrix3d::translation({x, 0, 0})});
    } else if (const std::optional<AcDbObjectId> style = dimensionStyleOf(entity)) {
        dependents[*style].insert(sketch.subject);
        for (std::unique_ptr<AcDbEntity>& piece : entity.explode())
            collect(*pieces.emplace_back(std::move(piece)), own, sketch);
    } else {
        sketch.plain.push_back({&entity, ink, own.isGlass});
    }
}

void Looks::collectReference(const AcDbBlockReference& reference, const Surroundings& own, Sketch& sketch) {
    dependents[reference.block].insert(sketch.subject);
    Surroundings inside = own;
    if (++inside.depth <= kDeepest)
        sketch.look.add(ofBlock(reference.block, inside), reference.blockTransform());
    for (const AcDbAttribute& attribute : reference.attributes) {
        if (!attribute.invisible)
            collect(attribute, own, sketch);
    }
}

const Look& Looks::ofBlock(AcDbObjectId id, const Surroundings& inside) {
    const auto [known, isNew] = blocks[id].try_emplace(inside);
    const AcDbObjectPointer<AcDbBlockTableRecord> block(id);
    if (!isNew || !block)
        return known->second;
    Sketch sketch{id};
    for (AcDbObjectId member : block->entities()) {
        dependents[member].insert(id);
        const AcDbObjectPointer<AcDbEntity> entity(member);
        if (entity && !as<AcDbAttributeDefinition>(*entity) && !isUnseen(*entity))
            collect(*entity, inside, sketch);
    }
    return known->second = finish(std::move(sketch));
}

std::shared_ptr<const Picture> Looks::ofLetter(char32_t letter, Ink ink) {
    std::shared_ptr<const Picture>& picture = letters[{letter, ink}];
    if (!picture) {
        auto text = std::make_unique<AcDbText>();
        text->textString = QString::fromUcs4(&letter, 1);
        picture = paintLater({{text.get(), ink}});
        pieces.push_back(std::move(text));
    }
    return picture;
}

Look Looks::finish(Sketch sketch) {
    if (!sketch.plain.empty())
        sketch.look.parts.push_back({paintLater(std::move(sketch.plain))});
    return std::move(sketch.look);
}

std::shared_ptr<const Picture> Looks::paintLater(std::vector<InkedEntity> entities) {
    return unpainted.emplace_back(std::make_shared<Picture>(), std::move(entities)).first;
}
