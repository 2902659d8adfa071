#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"

#include <algorithm>

AcDbObjectIdArray FurnitureBoard::ExtractPrimitive() {
    ExtractPrimBaseLine();
    AcDbObjectIdArray parts;
    for (const KivPrimitive& primitive : primitives) {
        KivPrimitive part = primitive;
        part.baseLinePosition = KivPrimitive::NotInBlock;
        if (part.Rebuild())
            parts.push_back(part.id);
        else
            kiv_DeleteObj(part.baseLine);
    }
    return parts;
}

void FurnitureBoard::ExtractPrimBaseLine() {
    for (KivPrimitive& primitive : primitives) {
        if (primitive.kind == KivPrimitive::Extrusion &&
            primitive.baseLinePosition != KivPrimitive::NotInBlock)
            primitive.baseLine = ExtractKeptLine(id, primitive.baseLinePosition);
    }
}

static AcDb::BoolOperType solidOperation(int operation) {
    return operation == KivPrimitive::Unite       ? AcDb::kBoolUnite
           : operation == KivPrimitive::Intersect ? AcDb::kBoolIntersect
                                                  : AcDb::kBoolSubtract;
}

void FurnitureBoard::BoolOperWithPrimitive() {
    if (primitives.empty() || entities.empty())
        return;
    ExtractPrimBaseLine();
    std::vector<AcDb3dSolid*> solids;
    for (const auto& entity : entities) {
        if (AcDb3dSolid* solid = AsSolid(entity))
            solids.push_back(solid);
    }
    // What is added belongs to the core, and takes the place of the bands there.
    const auto core = std::ranges::find(solids, QString(kCoreLayer), &AcDbEntity::layer);
    for (const KivPrimitive& primitive : primitives) {
        const auto shape = primitive.MakePrimitive();
        if (!shape)
            continue;
        const AcDb::BoolOperType operation = solidOperation(primitive.operation);
        for (AcDb3dSolid* solid : solids) {
            const bool isCore = core != solids.end() && solid == *core;
            solid->booleanOper(operation == AcDb::kBoolUnite && !isCore ? AcDb::kBoolSubtract : operation,
                               *shape);
        }
    }

    SettleCuts(entities);

    for (KivPrimitive& primitive : primitives) {
        if (primitive.kind == KivPrimitive::Extrusion && !primitive.baseLine.isErased())
            primitive.baseLinePosition = keep(primitive.baseLine);
    }
}
