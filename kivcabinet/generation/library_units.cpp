#include "kivcabinet/generation/library_units.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/output.h"

static std::optional<UnitSize> ifUsable(const UnitSize& size) {
    if (size.isPositive())
        return size;
    acedAlert("此模型沒有給定<寬/深/高>信息!");
    return {};
}

std::optional<UnitSize> sizeOfDrawing(const QString& file) {
    UnitSize size;
    return kiv_GetDwgDimByName(file, size.width, size.depth, size.height) ? ifUsable(size) : std::nullopt;
}

std::optional<UnitSize> drawnSizeOf(AcDbObjectId reference) {
    UnitSize size;
    return kiv_GetDwgDimByAttdef(reference, size.width, size.depth, size.height) ? ifUsable(size)
                                                                                 : std::nullopt;
}

bool pickLibraryUnit(const QString& prompt, AcDbObjectId& unit, UnitSize& drawn) {
    const auto hasSize = [&](AcDbObjectId entity) {
        const AcDbObjectPointer<AcDbBlockReference> reference(entity);
        if (!reference || reference->hasXData("KIV_FURPART"))
            return false;
        const std::optional<UnitSize> size = drawnSizeOf(entity);
        drawn = size.value_or(UnitSize());
        return size.has_value();
    };
    return pickFit(prompt, unit, hasSize, "所選的物體不是櫥柜單元或配件");
}
