#include "kivcabinet/generation/library_units.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"

static std::optional<UnitSize> ifUsable(const UnitSize& size) {
    if (size.isPositive())
        return size;
    messageBox("此模型沒有給定<寬/深/高>信息!");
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

AcDbObjectId insertDrawing(const QString& file, const AcGePoint3d& point, const AcGeScale3d& scale,
                           double angle) {
    const AcDbObjectId before = AcDbDatabase::working().lastEntity();
    commandWithoutSnap("insert", {file, point, "XYZ", scale.sx, scale.sy, scale.sz, angle * 360 / fullTurn});
    const AcDbObjectId made = AcDbDatabase::working().lastEntity();
    return made == before ? AcDbObjectId() : made;
}
