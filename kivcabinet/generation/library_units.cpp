#include "kivcabinet/generation/library_units.h"

#include "kivadd/model/board/board_api.h"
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
