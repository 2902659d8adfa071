#include "platform/drawing/cloning.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/part_hooks.h"
#include "platform/drawing/parts_in_blocks.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/geometry/joined_curves.h"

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
        const double way = distance * sideOf(*curve, ucsToWorld(side));
        if (way == 0 || !curve->getOffsetCurves(way, offsets))
            reportFault("\n這一側沒有偏移線。");
        for (auto& offset : offsets) {
            offset->setPropertiesFrom(*curve);
            drawing().append(std::move(offset));
        }
    }
}

bool isPart(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    return entity && entity->hasXData(partHooks().application);
}

// Boards have one scale for all their sizes. Lists show wrong ones for those out of a stretched block.
bool isStretchedPart(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbBlockReference> part(id);
    if (!part || !AcDbObjectPointer<AcDbBlockTableRecord>(part->block)->isBuilt)
        return false;
    const auto& [x, y, z] = part->scale;
    const auto [least, most] = std::minmax({std::abs(x), std::abs(y), std::abs(z)});
    return most > 1.0001 * least;
}

void explodeEntities() {
    AcDbObjectIdArray entities;
    if (!askEntities(entities))
        return;
    // Lists send people here for blocks. A window round everything doesn't mean what they count beside them.
    PartsInBlocks parts(isPart);
    const auto isListed = [&](AcDbObjectId id) {
        const AcDbObjectPointer<AcDbEntity> entity(id);
        const bool isFurniture = entity->hasXData(kLibraryMark) || entity->hasXData(kKitchenMark);
        return isPart(id) || (isFurniture && !parts.isIn(id)); // parts in it count only when they come out
    };
    const bool hasBlocks = std::ranges::any_of(entities, [&](AcDbObjectId id) {
        return AcDbObjectPointer<AcDbBlockReference>(id) && !isListed(id);
    });
    const size_t kept = hasBlocks ? std::erase_if(entities, isListed) : 0;
    size_t lost = 0, refused = 0, thinned = 0;
    const AcDbObjectId last = drawing().lastEntity();
    for (AcDbObjectId id : entities) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        size_t missing = 0;
        if (entity && appendPieces(drawing(), *entity, &missing)) {
            const AcDbObjectPointer<AcDbPolyline> wall(id);
            thinned += wall && wall->width > 0;
            drawing().erase(id);
            lost += missing;
        } else if (missing > 0) {
            ++refused;
        }
    }
    if (kept > 0)
        tell(QString("\n有 %1 件零件或者家具沒有拆開，清單才能統計它們。").arg(kept));
    if (lost > 0)
        tell(QString("\n有 %1 個物體不能這樣變換，拆開後沒有了。").arg(lost));
    if (refused > 0)
        tell(QString("\n有 %1 個圖塊沒有拆開：裡面的物體都不能這樣變換。").arg(refused));
    if (thinned > 0)
        tell(QString("\n有 %1 條粗線拆開後只剩中線。").arg(thinned));
    if (const auto stretched = std::ranges::count_if(drawing().entitiesAfter(last), isStretchedPart))
        tell(QString("\n有 %1 件零件隨圖塊拉伸過，清單裡的尺寸不對！請復原，改用原來大小的圖塊。")
                 .arg(stretched));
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

// Boards are made of polylines alone, but other programs write outlines as splines and as lines in space,
// too.
void makePolyline(AcDbObjectId& id) {
    const AcDbObjectPointer<AcDbCurve> curve(id);
    if (!curve ||
        !(curve->isKindOf(AcDbSpline::GetThisClass()) || curve->isKindOf(AcDb3dPolyline::GetThisClass())))
        return;
    const Curve line = curve->curve();
    const double gap = line.startPoint().distanceTo(line.endPoint());
    auto alone = joinCurves(line, {});
    if (!alone || gap > slackAmong(line.length()))
        return;
    alone->outline.closed = true;
    dropEmptySegments(alone->outline, 1.01 * gap);
    if (Curve{alone->outline}.points(2).size() < 4) // there and back
        return;
    id = replaceByOutline(id, alone->outline);
    acutPrintf("\n已變成復合線。");
}

void editPolyline() {
    AcDbObjectId first;
    acedInitGet(kNoEmpty);
    if (acedEntSel("\n選擇復合線:", first) != RTNORM)
        return;
    makePolyline(first);
    for (;;) {
        QString option;
        AcDbObjectIdArray picked;
        acedInitGet(0, "Join");
        if (acedGetKword("\n選項 [合併(J)]:", option) != RTNORM || !askEntities(picked))
            return;
        std::erase_if(picked,
                      [&](AcDbObjectId id) { return id == first || !AcDbObjectPointer<AcDbCurve>(id); });
        std::vector<Curve> others;
        for (AcDbObjectId id : picked)
            others.push_back(AcDbObjectPointer<AcDbCurve>(id)->curve());
        const AcDbObjectPointer<AcDbCurve> curve(first);
        const auto whole = curve ? joinCurves(curve->curve(), others) : std::nullopt;
        if (!whole) {
            reportFault("\n這個物體不能合併。");
            return;
        }
        for (size_t number : whole->joined)
            drawing().erase(picked[number]);
        if (!whole->joined.empty())
            first = replaceByOutline(first, whole->outline);
        acutPrintf(QString("\n已合併 %1 段。").arg(whole->joined.size()));
    }
}

} // namespace

std::vector<Command> outlineCommands() {
    return {{{}, "OFFSET", offsetCurves}, {{}, "EXPLODE", explodeEntities}, {{}, "PEDIT", editPolyline}};
}
