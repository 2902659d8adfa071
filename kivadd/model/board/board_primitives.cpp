#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/blocks/block_entities.h"

AcDbObjectIdArray FurnitureBoard::ExtractPrimitive() {
    AcDbObjectIdArray parts;
    for (const KivPrimitive& primitive : primitives) {
        KivPrimitive part = primitive;
        part.baseLinePosition = KivPrimitive::NotInBlock;
        if (part.Rebuild())
            parts.push_back(part.id);
    }
    return parts;
}

void FurnitureBoard::ExtractPrimBaseLine() {
    for (KivPrimitive& primitive : primitives) {
        if (primitive.kind == KivPrimitive::Extrusion)
            primitive.baseLine = keptLine(id, primitive.baseLinePosition);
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
    for (const KivPrimitive& primitive : primitives) {
        const auto shape = primitive.MakePrimitive();
        if (!shape)
            continue;
        const AcDb::BoolOperType operation = solidOperation(primitive.operation);
        for (const auto& entity : entities) {
            // What is added belongs to the core, and the bands give way to it.
            const bool givesWay = operation == AcDb::kBoolUnite && !IsCore(entity);
            if (AcDb3dSolid* solid = AsSolid(entity))
                solid->booleanOper(givesWay ? AcDb::kBoolSubtract : operation, *shape);
        }
    }

    SettleCuts(entities);

    for (KivPrimitive& primitive : primitives) {
        if (primitive.baseLine)
            primitive.baseLinePosition = keep(*primitive.baseLine);
    }
}
