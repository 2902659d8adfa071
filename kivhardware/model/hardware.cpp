#include "kivhardware/model/hardware.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/warnings.h"

constexpr double kFixPointDistance = 100;

// Whatever layer is current, a fitting is seen by the layer and the colour of its reference.
static std::unique_ptr<AcDbEntity> byReference(std::unique_ptr<AcDbEntity> piece) {
    if (piece->layer() != "0") // mostly the current one; looking it up takes longer
        piece->setLayer("0");
    piece->setColorIndex(0);
    return piece;
}

tagHole roundHole(tagHole::Kind kind, const AcGePoint3d& mouth, const AcGePoint3d& towards, double diameter,
                  double depth) {
    return {.kind = kind, .centre = mouth, .axisPoint = towards, .radius = diameter / 2, .depth = depth};
}

HardWare::HardWare() {
    name = "五金件";
    kindText = "五金連接件";
    colour = 3;
    layer = kHardwareLayer;
    alsoStore("boardFrom", {XCode::WorldPoint, &boardThen[0]});
    alsoStore("boardTo", {XCode::WorldPoint, &boardThen[1]});
    alsoStore("secondBoard", {XCode::WorldPoint, &secondThen});
    alsoStore("homeless", {XCode::Short, &homeless});
    alsoStore("homeFrom", {XCode::WorldPoint, &home[0]}, Sight::Seen, Written::IfChanged);
    alsoStore("homeTo", {XCode::WorldPoint, &home[1]}, Sight::Seen, Written::IfChanged);
    alsoStore("price", {XCode::Real, &price});
}

void HardWare::StoreRule() { alsoStore("row", {XCode::Text, &rowRule}); }

bool HardWare::Rebuild() {
    if (id.isNull() || (boards.empty() && Carried().isErased()))
        RememberBoards();
    if (forms != Forms::Both)
        realModel = forms == Forms::Real;
    else if (takenApart)
        realModel = true;
    return currentLayout && UpdateHoleData() && BuildEntity();
}

bool HardWare::Place() {
    if (!id.isNull())
        RememberBoards(); // as the rebuild of a new one does
    if (!Rebuild()) {
        hint("無法布置 " + itemText() + "，請檢查它在五金件庫中的尺寸。");
        return false;
    }
    if (!boards.empty())
        kiv_AddToBoardGroup(id, boards.front());
    return true;
}

void HardWare::SetLabel(const tagHwLabel& label) {
    name = label.m_partname;
    partNo = label.m_partno;
    styleNo = label.m_styleno;
}

void HardWare::SetItem(const tagHwLabel& label, const AcDbObjectIdArray& ids) {
    SetLabel(label);
    SetBoardIdArray(ids);
}

bool HardWare::GetPrice(double& value) {
    const bool isListed = GetDataFromLib();
    value = price;
    return isListed;
}

void HardWare::GetFixCords(AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) const {
    std::tie(p0, p1, p2, p3) = std::tuple_cat(fix);
}

void HardWare::SetFixCords(const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                           const AcGePoint3d& p3) {
    fix = {p0, p1, p2, p3};
}

AcGePoint3d HardWare::PointAlong(const AcGeVector3d& direction) const {
    return fix[0] + direction.normal() * kFixPointDistance;
}

bool HardWare::LeadsToFace6(const AcGeVector3d& direction) const {
    const auto first = boards.empty() ? nullptr : openAs<Board>(boards.front());
    return first && direction.dotProduct(first->p3 - first->p0) < 0;
}

void HardWare::SetFrame(const AcGePoint3d& origin, const AcGeVector3d& first, const AcGeVector3d& second,
                        const AcGeVector3d& third) {
    fix[0] = origin;
    fix[1] = PointAlong(first);
    fix[2] = PointAlong(second);
    fix[3] = PointAlong(third);
}

bool HardWare::CaculateCords(const Board& board, int face, double position) {
    const auto frame = board.face(face);
    if (face > 4 || !frame)
        return false;
    SetFrame(frame->origin + frame->x.normal() * position, frame->x, frame->y, frame->out);
    return true;
}

void HardWare::CaculateCords(const Board& board, const AcGePoint3d& p1, const AcGePoint3d& p2,
                             double position) {
    const AcGeVector3d along = (p2 - p1).normal(), thickness = board.p3 - board.p0;
    SetFrame(p1 + along * position, along, thickness, along.crossProduct(thickness));
}

bool HardWare::UpdateHoleData() {
    if (!GetDataFromLib())
        return false;
    holesByBoard = Drill();
    return true;
}

bool HardWare::GetHardWareHolePoints(AcDbObjectId board, Holes& holes) {
    holes.clear();
    if (currentLayout && !UpdateHoleData()) {
        warnOnce("無法計算孔位數據!\n\n請確認在" + name + "庫中是否有 代號為" + partNo + ", 規格為" +
                 styleNo + " 的五金件!\n" + "如果沒有，請在庫中加入，否則不能生成正確的零件圖!");
        return false;
    }
    const size_t place = std::ranges::find(boards, board) - boards.begin();
    if (place == boards.size())
        return false;
    if (place < holesByBoard.size() && !homeless)
        holes = holesByBoard[place];
    return true;
}

void HardWare::AddCylinder(const AcGePoint3d& base, const AcGeVector3d& axis, double radius, double length) {
    if (radius <= 0 || axis.isZeroLength())
        return;
    auto circle = std::make_unique<AcDbCircle>(base, axis.normal(), radius);
    circle->thickness = length;
    entities.push_back(byReference(std::move(circle)));
}

void HardWare::AddBox(const tagHole& hole) {
    const AcGeVector3d depth = (hole.axisPoint - hole.centre).normal() * hole.depth;
    const AcGePoint3d corners[] = {hole.centre, hole.corner2, hole.corner3, hole.corner4};
    for (int i = 0; i < 4; ++i) {
        const AcGePoint3d from = corners[i], to = corners[(i + 1) % 4];
        for (const AcDbLine& edge :
             {AcDbLine(from, to), AcDbLine(from, from + depth), AcDbLine(from + depth, to + depth)})
            entities.push_back(byReference(std::make_unique<AcDbLine>(edge)));
    }
}

void HardWare::PrepareObject() {
    if (realModel)
        return;
    for (const Holes& holes : holesByBoard) {
        for (const tagHole& hole : holes) {
            if (hole.IsRound())
                AddCylinder(hole.centre, hole.axisPoint - hole.centre, hole.radius, hole.depth);
            else
                AddBox(hole);
        }
    }
}

bool HardWare::MakeEntity() { return realModel ? InsertModel() : FurniturePart::MakeEntity(); }

// All fittings of one model share its block, so the reference stands in the model's frame, not at the origin.
bool HardWare::InsertModel() {
    GetDwgBlockCords();
    AcDbObjectId inserted;
    if (!kiv_InsertBlock(tool[0], tool[1], tool[2], dwgName, inserted))
        return false;
    if (id.isNull()) {
        id = inserted;
        return true;
    }
    const AcDbObjectPointer<AcDbBlockReference> model(inserted), own(id, AcDb::kForWrite);
    if (!model || !own)
        return false;
    own->block = model->block;
    own->attributes = model->attributes;
    own->setBlockTransform(model->blockTransform());
    return AcDbDatabase::working().erase(inserted);
}
