#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/hooks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <algorithm>

namespace {

// None for what is no fitting. Other parts name boards too: those of their unit, or those that they may
// touch.
AcDbObjectIdArray boardsJoinedBy(AcDbObjectId fitting) {
    const AcDbObjectPointer<AcDbEntity> entity(fitting);
    if (!entity)
        return {};
    constexpr int kPartItems = 6;
    XDataReader list(entity->xData("KIV_FURPART"));
    list.skip(kPartItems);
    if (list.text() != "HardWare")
        return {};
    list.skip(); // the specification
    AcDbObjectIdArray boards(list.count());
    for (AcDbObjectId& board : boards)
        board = AcDbDatabase::working().objectByHandle(list.text(XCode::Handle));
    return list.ok() ? boards : AcDbObjectIdArray();
}

// The point is in the board's coordinates.
bool isAtBoard(const FurnitureBoard& board, const AcGePoint3d& point) {
    constexpr double kBeside = 20; // a hole may be drilled from beside the board
    const auto within = [](double value, double size) { return value > -kBeside && value < size + kBeside; };
    return within(point.x, board.L) && within(point.y, board.W) && within(point.z, board.H);
}

bool anyReaches(const std::vector<tagHole>& holes, const FurnitureBoard& board) {
    const AcGeMatrix3d toBoard = board.toWorld().inverse();
    return std::ranges::any_of(holes, [&](const tagHole& hole) {
        return isAtBoard(board, toBoard * hole.centre) || isAtBoard(board, toBoard * hole.axisPoint);
    });
}

} // namespace

AcDbObjectIdArray FurnitureBoard::GetHardWare() {
    hardware = AcDbDatabase::working().entitiesNaming(id);
    std::erase_if(hardware,
                  [this](AcDbObjectId fitting) { return !std::ranges::count(boardsJoinedBy(fitting), id); });
    return hardware;
}

// Fittings travel with their first board. Those of a shelf that was copied or moved go on naming the sides,
// which is right only while the shelf stands between them.
bool FurnitureBoard::GetHoles() {
    holes.clear();
    for (AcDbObjectId fitting : GetHardWare()) {
        std::vector<tagHole> made;
        kiv_GetHardWareHolePoints(fitting, id, made);
        if (anyReaches(made, *this) || boardsJoinedBy(fitting).front() == id)
            holes.insert(holes.end(), made.begin(), made.end());
    }
    return true;
}

bool FurnitureBoard::RereadHardWare() {
    GetHoles();
    holesRead = true;
    return true;
}

void FurnitureBoard::GetFaceABHolesPos(std::vector<AcGePoint2d>& centres, std::vector<double>& radii) {
    RereadHardWare();
    centres.clear();
    radii.clear();
    const AcGeMatrix3d toBoard = toWorld().inverse();
    for (const tagHole& hole : holes) {
        const AcGePoint3d centre = toBoard * hole.centre;
        if (hole.IsRound() && (hole.axisPoint - hole.centre).isParallelTo(p3 - p0) &&
            isAtBoard(*this, centre)) {
            centres.push_back(kiv_Point3dTo2d(centre));
            radii.push_back(hole.radius);
        }
    }
}

void FurnitureBoard::DeleteHardWares() {
    for (AcDbObjectId fitting : GetHardWare())
        kiv_DeleteObj(fitting);
}

void FurnitureBoard::ShowHoles() {
    const auto show = [this](std::unique_ptr<AcDbCurve> line) {
        kiv_SetObjLayer(line.get(), "Bd_Hw_Hole", false);
        line->setColorIndex(3);
        AcDbObjectId shown;
        if (kiv_addToModelSpace(shown, std::move(line), true))
            kiv_AddToBoardGroup(shown, id);
    };
    RereadHardWare();
    for (const tagHole& hole : holes) {
        const AcGeVector3d drill = (hole.axisPoint - hole.centre).normal();
        const bool through = hole.kind == tagHole::RoundThrough || hole.kind == tagHole::RectThrough;
        const AcGePoint3d corners[] = {hole.centre, hole.corner2, hole.corner3, hole.corner4};
        for (const AcGeVector3d& depth : {AcGeVector3d{}, drill * H}) {
            if (hole.IsRound()) {
                show(std::make_unique<AcDbCircle>(hole.centre + depth, drill, hole.radius));
            } else if (hole.kind == tagHole::RectBlind || hole.kind == tagHole::RectThrough) {
                for (int i = 0; i < 4; ++i)
                    show(std::make_unique<AcDbLine>(corners[i] + depth, corners[(i + 1) % 4] + depth));
            }
            if (!through)
                break;
        }
    }
}
