// Giving a drawing its sizes, and resizing or swapping one that has been placed.

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/generation/library_units.h"
#include "kivcabinet/generation/part_origin.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

struct PlacedUnit {
    AcDbObjectId id;
    AcGePoint3d position;
    double rotation = 0;
    AcGeScale3d scale;
    UnitSize drawn;

    UnitSize size() const {
        return {std::abs(scale.sx) * drawn.width, std::abs(scale.sy) * drawn.depth,
                std::abs(scale.sz) * drawn.height};
    }
    // A mirrored unit stays mirrored, and so stays in its place.
    AcGeScale3d mirroredAlike(const AcGeScale3d& other) const {
        return {std::copysign(other.sx, scale.sx), std::copysign(other.sy, scale.sy),
                std::copysign(other.sz, scale.sz)};
    }
};

std::optional<PlacedUnit> pickPlacedUnit() {
    PlacedUnit unit;
    if (!pickLibraryUnit("\n選擇櫥柜單元或配件:", unit.id, unit.drawn) ||
        !kiv_GetBlkRefInsPtAndRotAng(unit.id, unit.position, unit.rotation, unit.scale))
        return {};
    return unit;
}

bool askUnitSize(const QString& name, double& size) {
    const PromptResult answer = acedGetDist(QString("\n%1<%2>:").arg(name, kiv_FtoS(size, 1)), size);
    return answer == RTNORM || answer == RTNONE;
}

void tellWhatIsQuoted() { tell("只修改了圖形, 櫥柜報價仍按項目中的柜單元計算, 台面上的孔也不變."); }

} // namespace

void cmd_AttdefForCab() {
    constexpr double kTextHeight = 60;
    const UndoStep step;
    UnitSize size;
    AcGePoint3d point;
    if (acedGetDist("\n櫥柜單元/配件的寬度或板件的長度:", size.width) != RTNORM ||
        acedGetDist("\n櫥柜單元/配件的深度或板件的寬度:", size.depth) != RTNORM ||
        acedGetDist("\n櫥柜單元/配件的高度或板件的厚度:", size.height) != RTNORM ||
        acedGetPoint("\n在物體內部任意點一點:", point) != RTNORM)
        return;
    point = ucsToWorld(point);
    point.z = 0;
    for (const auto& [tag, value] :
         {std::pair{"length", size.width}, {"width", size.depth}, {"height", size.height}}) {
        kiv_CreateAttdef(kTextHeight, point, tag, {}, kiv_FtoS(value, 1), true, true, "0", AcDb::kByLayer);
        point.y -= kTextHeight;
    }
}

void cmd_ModCabDim() {
    const UndoStep step;
    const std::optional<PlacedUnit> unit = pickPlacedUnit();
    if (!unit)
        return;
    UnitSize size = unit->size();
    if (!askUnitSize("寬度", size.width) || !askUnitSize("深度", size.depth) ||
        !askUnitSize("高度", size.height) || !size.isPositive() || size == unit->size())
        return;
    AcDbObjectPointer<AcDbBlockReference> reference(unit->id, AcDb::kForWrite);
    reference->scale = unit->mirroredAlike(unit->drawn.scaleTo(size));
    tellWhatIsQuoted();
}

void cmd_ChangeCabUnit() {
    const CCadCommandStart command;
    std::optional<PlacedUnit> old = pickPlacedUnit();
    QString file;
    QStringList item;
    if (!old || !kiv_SelectDwgFromLib("家具設計圖庫", "櫥柜", file, item))
        return;
    const std::optional<UnitSize> drawn = sizeOfDrawing(file);
    if (!drawn)
        return;

    const bool marked = kiv_IsLibDwg(old->id);
    AcGeScale3d scale = systemParameters().Cabasse_ModSize ? drawn->scaleTo(old->size()) : AcGeScale3d();
    if (marked)
        scale.sz = 1;
    const AcDbObjectId unit = insertDrawing(file, old->position, old->mirroredAlike(scale), old->rotation);
    if (unit.isNull())
        return;
    if (marked)
        kiv_WriteLibDwgXdata(unit, item);
    takeOverOrigin(unit, old->id);
    kiv_DeleteObj(old->id);
    tellWhatIsQuoted();
}
