#include "platform/drawing/cloning.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/geometry/curves.h"

#include <limits>

namespace {

// Above zero when the point lies to the right of the curve's travel, as offsets count.
double sideOf(const AcDbCurve& curve, const AcGePoint3d& point) {
    constexpr double kStep = 0.01;
    double side = 0, least = std::numeric_limits<double>::max();
    for (double step : {kStep, -kStep}) {
        std::vector<std::unique_ptr<AcDbCurve>> beside;
        curve.getOffsetCurves(step, beside);
        for (const auto& candidate : beside) {
            AcGePoint3d closest;
            if (candidate->getClosestPointTo(point, closest) && closest.distanceTo(point) < least) {
                least = closest.distanceTo(point);
                side = step > 0 ? 1 : -1;
            }
        }
    }
    return side;
}

void offsetCurves() {
    double distance;
    acedInitGet(kNoEmpty | kNoZero | kNoNegative);
    if (acedGetDist("\n偏移距離:", distance) != RTNORM)
        return;
    AcDbObjectId id;
    while (acedEntSel("\n選擇要偏移的物體:", id) == RTNORM) {
        AcDbObjectPointer<AcDbCurve> curve(id);
        AcGePoint3d side;
        if (!curve) {
            rejectAnswer("\n這個物體不能偏移。");
            continue;
        }
        if (!askPoint("\n要偏移的一側:", side))
            return;
        std::vector<std::unique_ptr<AcDbCurve>> offsets;
        if (!curve->getOffsetCurves(distance * sideOf(*curve, ucsToWorld(side)), offsets) || offsets.empty())
            reportFault("\n這一側沒有偏移線。");
        for (auto& offset : offsets) {
            offset->setPropertiesFrom(*curve);
            drawing().append(std::move(offset));
        }
    }
}

void explodeEntities() {
    AcDbObjectIdArray entities;
    if (!askEntities(entities))
        return;
    size_t lost = 0, refused = 0;
    for (AcDbObjectId id : entities) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        size_t missing = 0;
        if (entity && appendPieces(drawing(), *entity, &missing)) {
            drawing().erase(id);
            lost += missing;
        } else if (missing > 0) {
            ++refused;
        }
    }
    if (lost > 0)
        tell(QString("\n有 %1 個物體不能這樣變換，拆開後沒有了。").arg(lost));
    if (refused > 0)
        tell(QString("\n有 %1 個圖塊沒有拆開：裡面的物體都不能這樣變換。").arg(refused));
}

// Puts the joined outline in the place of the first piece, which stays the same entity where it can.
AcDbObjectId replaceByOutline(AcDbObjectId id, const OutlineShape& shape) {
    AcDbObjectPointer<AcDbCurve> piece(id, AcDb::kForWrite);
    if (piece->setCurve({shape}))
        return id;
    auto outline = std::make_unique<AcDbPolyline>();
    outline->setCurve({shape});
    outline->setPropertiesFrom(*piece);
    for (const auto& [application, list] : piece->allXData())
        outline->setXData(*list);
    drawing().erase(id);
    return drawing().append(std::move(outline));
}

// Joins what meets the outline's ends, in any order and direction. Gives the pieces that were used up.
AcDbObjectIdArray joinPieces(OutlineShape& outline, AcDbObjectIdArray pieces) {
    AcDbObjectIdArray joined;
    for (size_t i = 0; i < pieces.size();) {
        AcDbObjectPointer<AcDbCurve> piece(pieces[i]);
        OutlineShape next;
        if (piece && piece->curve().toOutline(next) && joinOutline(outline, next)) {
            joined.push_back(pieces[i]);
            pieces.erase(pieces.begin() + i);
            i = 0;
        } else {
            ++i;
        }
    }
    return joined;
}

void editPolyline() {
    AcDbObjectId first;
    acedInitGet(kNoEmpty);
    if (acedEntSel("\n選擇復合線:", first) != RTNORM)
        return;
    for (;;) {
        QString option;
        AcDbObjectIdArray pieces;
        acedInitGet(0, "Join");
        if (acedGetKword("\n選項 [合併(J)]:", option) != RTNORM || !askEntities(pieces))
            return;
        std::erase(pieces, first);
        AcDbObjectPointer<AcDbCurve> curve(first);
        OutlineShape outline;
        if (!curve || !curve->curve().toOutline(outline)) {
            reportFault("\n這個物體不能合併。");
            return;
        }
        const AcDbObjectIdArray joined = joinPieces(outline, pieces);
        for (AcDbObjectId piece : joined)
            drawing().erase(piece);
        if (!joined.empty())
            first = replaceByOutline(first, outline);
        acutPrintf(QString("\n已合併 %1 段。").arg(joined.size()));
    }
}

} // namespace

std::vector<Command> outlineCommands() {
    return {{{}, "OFFSET", offsetCurves}, {{}, "EXPLODE", explodeEntities}, {{}, "PEDIT", editPolyline}};
}
