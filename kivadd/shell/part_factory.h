#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <memory>

class FurniturePart;
struct RuntimeClass;

namespace Kiv {
enum class ClsDerived { KindOf, Exactly };
}

// Makes the part object that belongs to an entity of the drawing. Each module adds a creator for its own
// classes: it gives an empty object of the class that the entity names, or nothing.
using PartCreator = std::unique_ptr<FurniturePart> (*)(AcDbObjectId entity);
KIVADD_API void kiv_RegPartPtrFunction(PartCreator creator);

// The part of an entity, read from the drawing. Units are never opened this way.
KIVADD_API bool KIV_OpenPart(std::unique_ptr<FurniturePart>& part, AcDbObjectId entity);

// The class name that the entity stores, in capitals.
KIVADD_API bool kiv_GetPartClassName(AcDbObjectId entity, QString& className);

KIVADD_API bool kiv_IsKivClassPart(AcDbObjectId entity, const RuntimeClass& kind, Kiv::ClsDerived mode);
KIVADD_API bool kiv_IsBoard(AcDbObjectId entity);

// Opens the attribute editor of a part, as one command. False when the entity is none.
bool editPartAttributes(AcDbObjectId entity);
