#include "kivadd/shell/picking/user_moves.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"

bool letUserMove(const AcDbObjectIdArray& entities, const AcGePoint3d& from) {
    const KeepingLevel level;
    return acedCommand("MOVE", {entities, "", from, kPause});
}

void placeExtracted(const AcDbObjectIdArray& entities) {
    double x, y, z;
    AcGePoint3d lowest, highest;
    if (entities.empty() || !kiv_GetObjectExtentDim(entities.front(), x, y, z, lowest, highest))
        return;
    kiv_SetObjLayer(entities.front(), "0", false);
    const TemporaryOrtho freePointer(false);
    if (letUserMove(entities, worldToUcs(kiv_MidPoint(lowest, highest))))
        return;
    for (AcDbObjectId entity : entities)
        AcDbDatabase::working().erase(entity);
}

bool pickBasePoint(AcDbObjectId line, AcGePoint3d& base) {
    const auto start = [line] {
        AcGePoint3d point;
        if (const AcDbObjectPointer<AcDbCurve> curve(line); curve)
            curve->getStartPoint(point);
        return point;
    };
    const TemporaryOrtho freePointer(false);
    const AcGePoint3d before = start();
    if (!letUserMove({line}, worldToUcs(base)))
        return false;
    const AcGeVector3d way = start() - before;
    const AcGePoint3d from = worldToUcs(base + way);
    AcGePoint3d point;
    if (acedGetPoint("\n新基點：", point, &from) != RTNORM)
        return false;
    base = ucsToWorld(point) - way;
    return true;
}
