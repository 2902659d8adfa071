#include "kivcabinet/accessories/placing.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/dragging.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/generation/library_units.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "platform/editor/output.h"
#include "platform/editor/preview.h"

namespace {

bool isLying(const BoardFrame& board) {
    return board.thickness().isParallelTo(AcGeVector3d::kZAxis, {1e-6, 1e-6});
}

// The top face of a board that the user picks, with its length along X. A mirrored worktop has its thickness
// downwards and its length towards the left, but the sink still belongs on top, its tap at the wall, and
// counts from the left.
std::optional<BoardFrame> pickMountingFace(AcDbObjectId& id) {
    const auto board = pickBoard("\n選擇配件安裝板:");
    if (!board)
        return {};
    id = board->id;
    const BoardFrame frame = isLying(*board) ? withThicknessAlong(AcGeVector3d::kZAxis, *board) : *board;
    return frame.movedBy(frame.thickness() * frame.H);
}

bool askOpeningSize(const QString& name, double& size) {
    const PromptResult answer = acedGetReal(QString("\n%1<%2>:").arg(name, fixedText(size, 1)), size);
    return answer == RTNONE || (answer == RTNORM && size > 0);
}

// Gives the front left corner of a rectangle that hangs on the pointer by its middle.
bool DragCabAsseRect(AcGePoint3d& corner, double length, double width) {
    constexpr int kGreen = 3;
    const AcGeVector3d x{length, 0, 0}, y{0, width, 0};
    const auto rectangle = [&](const AcGePoint3d& pointer) {
        const AcGePoint3d a = corner = AcGePoint3d{pointer.x, pointer.y, 0} - (x + y) / 2;
        return LinePairs{a, a + x, a + x, a + x + y, a + x + y, a + y, a + y, a};
    };
    acutPrintf("\n插入點:");
    return dragLines(rectangle, kGreen);
}

AcDbObjectId dragOntoFace(const QString& file, const BoardFrame& face) {
    const std::optional<UnitSize> drawn = sizeOfDrawing(file);
    if (!drawn)
        return {};
    UnitSize size = *drawn;
    if (!askOpeningSize("長", size.width) || !askOpeningSize("寬", size.depth))
        return {};
    const TemporaryUcs onFace(face.p0, face.p1, face.p2);
    AcGePoint3d corner;
    if (!DragCabAsseRect(corner, size.width, size.depth))
        return {};
    constexpr double kRounding = 0.01;
    if (std::min(corner.x, corner.y) < -kRounding || corner.x + size.width > face.L + kRounding ||
        corner.y + size.depth > face.W + kRounding)
        tell("\n配件超出了安裝板的邊, 請檢查它的位置."); // some sinks are made for that
    return insertDrawing(file, corner, drawn->scaleTo(size), 0);
}

void PlaceCabAsseOnBoard(bool cutOpening, const QString& file, const ZqStringArray& item) {
    const CCadCommandStart command;
    AcDbObjectId board;
    const std::optional<BoardFrame> face = pickMountingFace(board);
    const HighlightedEntities lit({board});
    const AcDbObjectId accessory = face ? dragOntoFace(file, *face) : AcDbObjectId();
    if (accessory.isNull())
        return;
    if (cutOpening)
        kiv_MakeHoleByEnt(board, accessory);
    else if (isLying(*face))
        tell("\n按「櫥柜參數」沒有開孔. 要開孔, 請用「為配件開孔」.");
    kiv_WriteLibDwgXdata(accessory, item);
    putOnKitchen(accessory, board);
}

void setDown(const QString& file, const ZqStringArray& item) {
    AcGePoint3d point;
    double angle = 0;
    const auto insert = [&] { return insertDrawing(file, point, {}, angle); };
    const Preview shown(insert);
    if (shown.askPoint("\n插入點:", point) == RTNORM && shown.askAngle("\n旋轉角:", angle, point) != RTCAN)
        kiv_WriteLibDwgXdata(insert(), item);
}

void placeAccessory(const QString& file, const ZqStringArray& item) {
    if (systemParameters().Cabasse_Fix)
        PlaceCabAsseOnBoard(systemParameters().Cabasse_Autohole, file, item);
    else
        setDown(file, item);
}

} // namespace

LibraryInsert InsertCabAsseFromLib(const ZqStringArray& item) {
    if (!kiv_IsDwgLibObjType(item, "CabAsseFix"))
        return LibraryInsert::OtherType;
    QString file;
    if (!kiv_GetDwgLibDwgName(item, file, true))
        return LibraryInsert::NothingInserted;
    placeAccessory(file, item);
    return LibraryInsert::Handled;
}

void cmd_CabAsseFix() {
    QString file;
    ZqStringArray item;
    if (kiv_SelectDwgFromLib("櫥柜", "智能定位配件", file, item, "CabAsseFix"))
        placeAccessory(file, item);
}

void cmd_CabAsseHole() {
    const CCadCommandStart command;
    const auto lies = [](AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        return board && isLying(*board);
    };
    AcDbObjectId accessory, board;
    if (UnitSize size; pickLibraryUnit("\n選擇需要開孔放置的配件(如: 洗菜盆):", accessory, size) &&
                       pickFit("\n選擇開孔的板:", board, lies, "只能在平放的板上開孔, 例如台面"))
        kiv_MakeHoleByEnt(board, accessory);
}
