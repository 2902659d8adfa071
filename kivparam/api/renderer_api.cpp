#include "kivparam/api/renderer_api.h"

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/accessories/handle.h"

namespace {

bool (*addInfoCallback)(AcDbObjectId, tagZelToKivPartAddInfo&) = nullptr;
void (*quotationCallback)(const QString&, std::vector<tagZel2KivQtData>&) = nullptr;

std::optional<tagZelToKivPartAddInfo> addInfoOf(AcDbObjectId part) {
    tagZelToKivPartAddInfo info;
    if (addInfoCallback && addInfoCallback(part, info))
        return info;
    return std::nullopt;
}

bool rebuildFromInfo(FurnitureBoard& board, const tagBoardInfo& info) {
    BoardDesign design = info;
    design.sealEdge = board.sealEdge; // the renderer's side knows no profiles
    board.setDesign(design);
    board.SetDimension(info.L, info.W, info.H); // a curved board keeps its length
    board.SetFourPoints(info.p0, info.p1, info.p2, info.p3);
    return board.Rebuild();
}

} // namespace

void kiv_cbrGetZelBoardAddInfo(decltype(addInfoCallback) function) { addInfoCallback = function; }
void kiv_cbrGetZel2KivQtData(decltype(quotationCallback) function) { quotationCallback = function; }

void kiv_GetZel2KivQtData(const QString& text, std::vector<tagZel2KivQtData>& rows) {
    if (quotationCallback)
        quotationCallback(text, rows);
}

bool kiv_GetDoorInfo(AcDbObjectId door, tagHdDoorInfo& info) {
    if (const auto added = addInfoOf(door))
        info = {added->text1, added->text2};
    return true;
}

bool kiv_GetBoardInfo(AcDbObjectId entity, bool withAddInfo, tagBoardInfo& info) {
    const auto board = openAs<FurnitureBoard>(entity);
    if (!board)
        return false;
    static_cast<BoardDesign&>(info) = board->design();
    static_cast<BoardFrame&>(info) = *board;
    info.frameBoard = board->IsFrameBoard();
    if (!withAddInfo)
        return true;
    const auto added = addInfoOf(entity);
    if (added)
        info.addInfo = *added;
    return added.has_value();
}

bool kiv_SetBoardInfo(AcDbObjectId entity, const tagBoardInfo& info) {
    const auto board = openAs<FurnitureBoard>(entity);
    return board && rebuildFromInfo(*board, info);
}

AcDbObjectIdArray kiv_CreateDoor(const QString& name, const QString& code, double L, double W, double T,
                                 const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                 const AcGePoint3d& p3, const std::vector<tagBoardMat>& boardMats,
                                 const std::vector<tagEdgeMat>& edgeMats, tagZelToKivPartAddInfo::DoorOpenDir,
                                 int, bool withHandle, const QString& handleCode, double handleX,
                                 double handleY, double handleDegrees) {
    GeneralBoard door;
    if (!rebuildFromInfo(door, {{{{}, boardMats, edgeMats}, name, code}, {p0, p1, p2, p3, L, W, T}}))
        return {};
    AcDbObjectId handle;
    if (tagHwLabel label; withHandle && FindHandleLabel(handleCode, label))
        MakeDoorHandle(handle, door.id, handleX, handleY, label, handleDegrees);
    return handle.isNull() ? AcDbObjectIdArray{door.id} : AcDbObjectIdArray{door.id, handle};
}

bool FindHandleLabel(const QString& code, tagHwLabel& label) {
    for (const tagHwLabel& item : FURHandle().GetHwLabelArray()) {
        if (sameText(item.m_partno, code)) {
            label = item;
            return true;
        }
    }
    return false;
}

void MakeDoorHandle(AcDbObjectId& id, AcDbObjectId door, double x, double y, const tagHwLabel& label,
                    double degrees) {
    id = placeHandle(label, door, x, y, degrees);
}
