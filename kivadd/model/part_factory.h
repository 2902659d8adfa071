#pragma once

#include "kivadd/export.h"
#include "kivadd/model/furniture_part.h"
#include "kivadd/shell/blocks/part_class_name.h"

#include <memory>
#include <ranges>

namespace Kiv {
enum class ClsDerived { KindOf, Exactly };
}

// Makes the part object that belongs to an entity of the drawing. Each module adds a creator for its own
// classes: it gives an empty object of the class that the entity names, or nothing.
using PartCreator = std::unique_ptr<FurniturePart> (*)(AcDbObjectId entity);
KIVADD_API void kiv_RegPartPtrFunction(PartCreator creator);

// A creator for these classes: kiv_RegPartPtrFunction(createPartOf<Hinge, Dowel>).
template <class... Parts> std::unique_ptr<FurniturePart> createPartOf(AcDbObjectId entity) {
    QString name;
    std::unique_ptr<FurniturePart> part;
    const auto names = [&](const RuntimeClass& kind) {
        return name.compare(QLatin1String(kind.name), Qt::CaseInsensitive) == 0;
    };
    if (kiv_GetPartClassName(entity, name))
        (void)((names(Parts::GetThisClass()) && (part = std::make_unique<Parts>())) || ...);
    return part;
}

// The part of an entity, read from the drawing. Units are never opened this way.
KIVADD_API bool KIV_OpenPart(std::unique_ptr<FurniturePart>& part, AcDbObjectId entity);

// The same for one class of parts; null for an entity of another.
template <class Part> std::unique_ptr<Part> openAs(AcDbObjectId entity) {
    std::unique_ptr<FurniturePart> part;
    const bool fits = KIV_OpenPart(part, entity) && part->kivIsKindOf(Part::GetThisClass());
    return std::unique_ptr<Part>(fits ? static_cast<Part*>(part.release()) : nullptr);
}
// Those of that class among the entities. Each is opened when its turn comes, and gone after it:
//     for (Board& board : opened<Board>(ids))
template <class Part> auto opened(auto&& ids) {
    const auto part = std::make_shared<std::unique_ptr<Part>>();
    const auto open = [part](AcDbObjectId id) { return (*part = openAs<Part>(id)) != nullptr; };
    return std::forward<decltype(ids)>(ids) | std::views::filter(open) |
           std::views::transform([part](AcDbObjectId) -> Part& { return **part; });
}

KIVADD_API bool kiv_IsKivClassPart(AcDbObjectId entity, const RuntimeClass& kind, Kiv::ClsDerived mode);
KIVADD_API bool kiv_IsBoard(AcDbObjectId entity);
template <class Part> bool isExactly(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, Part::GetThisClass(), Kiv::ClsDerived::Exactly);
}

// Tells the user which parts of a drawing no list can count. Empty when there are none.
KIVADD_API QString missingParts(const AcDbDatabase& drawing);
// The same, and how much library furniture no quotation can count.
QString missingFromLists(const AcDbDatabase& drawing);

// Opens the attribute editor of a part, as one command. False when the entity is none.
bool editPartAttributes(AcDbObjectId entity);
