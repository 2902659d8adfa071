#include "kivedit/carcass/drawers/drawer.h"

#include "kivadd/model/motion.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/picking.h"
#include "kivedit/carcass/drawers/drawer_dialog.h"
#include "kivedit/carcass/steps/opening_sides.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "kivedit/shell/normal_interference.h"
#include "kivedit/shell/units.h"
#include "kivhardware/drilling/board_slots.h"
#include "platform/drawing/groups.h"
#include "platform/editor/output.h"

bool DrawerFaceBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return ReadFront(entity, rest);
}

void DrawerFaceBoard::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    if (newStyle == Kiv::Board_Style::HwithGlass)
        return;
    style = newStyle;
    styleData = data;
}

void DrawerFaceBoard::GetSelectStyle(QStringList& names) const { names += styleNames(kDrawerFronts); }

bool DrawerFaceBoard::takesFittings() const {
    const AcDbObjectPointer<AcDbGroup> drawer(unitHolding(id, "Drawer"));
    return FrontBoard::takesFittings() &&
           !(drawer && std::ranges::any_of(drawer->entities(), isExactly<LookBoard>));
}

Drawer::Drawer() {
    name = "抽屜";
    leftSide.name = "屜左旁板";
    rightSide.name = "屜右旁板";
    back.name = "屜背板";
    floor.name = "屜底板";
    innerFront.name = "屜前板";
    // What is seen of the box are the upper edges.
    leftSide.frontEdge = rightSide.frontEdge = floor.frontEdge = innerFront.frontEdge = Board::kNoFront;
    for (GeneralBoard& strip : strips)
        strip.name = "加強條";
}

Drawer::~Drawer() = default;

// In the order of the group.
std::vector<Board*> Drawer::boards() {
    std::vector<Board*> all{&face, &leftSide, &rightSide, &back, &floor};
    if (hasInnerFront)
        all.push_back(&innerFront);
    for (size_t i = 0; i < stripCount; ++i)
        all.push_back(&strips[i]);
    return all;
}

bool Drawer::MakeFromBoards() {
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇抽屜上板(頂板/望板/橫擱板):", "\n選擇抽屜下板(底板/橫擱板/望板/抽屜面板):",
                     "\n選擇抽屜左板:", "\n選擇抽屜右板:"}))
        return false;
    const auto [left, right] = findLeftAndRight(picked);
    const std::optional<Opening> opening = orSay(fitOpening(picked[0], picked[1], left, right));
    if (!opening)
        return false;
    CMakeDrawerDlg chosen(*opening);
    if (chosen.exec() != Dialog::OK)
        return false;

    design = chosen.m_Drawer;
    drawerCount = chosen.m_make_num;
    faceGap = chosen.m_face_clear;
    if (chosen.m_callunit)
        libraryUnit = std::make_unique<Param_Unit>(chosen.m_Param);
    if (design.m_FaceStyle > 0)
        face.SetBdStyle(stylesIn(DrawerData::kHandleFronts)[design.m_FaceStyle - 1], chosen.m_StyleData);
    layOut(opening->front(chosen.covers, chosen.m_left_in, design.m_Face_L, design.m_Face_W, design.m_Face_H),
           chosen.covers.left + chosen.m_left_clear,
           opening->clearWidth() - chosen.m_left_clear - chosen.m_right_clear);
    return true;
}

void Drawer::layOut(const BoardFrame& front, double fromLeft, double span) {
    const DrawerBox box = layOutBox(front, fromLeft, span, design);
    face.setFrame(front);
    leftSide.setFrame(box.left);
    rightSide.setFrame(box.right);
    back.setFrame(box.back);
    floor.setFrame(box.floor);
    hasInnerFront = box.innerFront.has_value();
    if (hasInnerFront)
        innerFront.setFrame(*box.innerFront);
    stripCount = box.strips.size();
    for (size_t i = 0; i < stripCount; ++i)
        strips[i].setFrame(box.strips[i]);
}

void Drawer::MoveUp() {
    const AcGeVector3d step = face.width() * (face.W + faceGap);
    id = keyEntity = {};
    for (Board* board : boards()) {
        board->setFrame(board->movedBy(step));
        board->SetId({});
    }
}

void Drawer::PrepareObject() { PrepareKeyPoint(face.p0); }

ResbufList Drawer::PrepareXData() const {
    ResbufList list = DrawerBase::PrepareXData();
    list.insert(list.end(), {{XCode::Text, "Drawer"}, {XCode::Distance, shift}});
    return list;
}

bool Drawer::Rebuild() {
    if (!BuildKeyEntity())
        return false;
    AcDbObjectIdArray members{keyEntity};
    for (Board* board : boards()) {
        board->SetUpperHandle(keyEntity.handle());
        if (!board->Rebuild())
            return false;
        members.push_back(board->id);
    }
    id = kiv_MakeKivGroup(members, "抽屜編組", false);
    if (!design.m_floorsupport)
        letFloorIn();
    return true;
}

void Drawer::letFloorIn() {
    const AcDbObjectId inFront = hasInnerFront ? innerFront.id : face.id;
    const double depth = design.floorInGroove();
    AcDbObjectIdArray grooves;
    kiv_CreateSlot(floor, depth, depth, depth, depth, design.m_L_clear, design.m_L_clear, design.m_H_clear,
                   leftSide.id, rightSide.id, back.id, inFront, 0, grooves);
    SetNormalInterfere(floor.id, {leftSide.id, back.id, rightSide.id, inFront});
}

bool Drawer::FromObjectId(AcDbObjectId group) {
    XDataReader list;
    AcDbObjectIdArray members;
    if (!ReadGroup(group, list, members))
        return false;
    list.skip(); // the class name
    shift = list.real(XCode::Distance);

    const auto read = [&]<class Part>(Part& board) {
        const auto member = std::ranges::find_if(members, isExactly<Part>);
        return member != members.end() && board.FromObjectId(*member);
    };
    if (!list.ok() || !read(face) || !read(leftSide) || !read(rightSide) || !read(back) || !read(floor))
        return false;
    hasInnerFront = read(innerFront);
    return true;
}

AcGeVector3d Drawer::GetOpenDirection() const { return face.thickness(); }

// How far behind its place in the closed drawer the user drags the front.
static std::optional<double> dragFront(const BoardFrame& closed, double reach) {
    const AcGePoint3d corner = closed.p0 + closed.thickness() * closed.H;
    const TemporaryUcs ucs(corner, corner + closed.length() * 100, corner - closed.thickness() * 100);
    const DragDisplay display;
    acutPrintf("\n滑動位移:");
    AcGePoint3d point;
    if (!kiv_Grdraw(point, {.way = BoxDrag::AlongY,
                            .sizeX = closed.L,
                            .sizeY = closed.H,
                            .sizeZ = closed.W,
                            .range = {{-reach, reach}},
                            .opensBackwards = true}))
        return {};
    return point.y;
}

void Drawer::open() {
    const BoardFrame closed = face.movedBy(GetOpenDirection() * shift);
    if (const std::optional<double> position = dragFront(closed, leftSide.L + face.H))
        slideTo(*position);
}

void Drawer::close() {
    if (std::abs(shift) >= kClosed)
        slideTo(0);
}

void Drawer::slideTo(double position) {
    MoveBoardEntity(keyEntity, GetOpenDirection() * (shift - position));
    SetShift(position);
}

bool IsDrawerPart(AcDbObjectId entity, bool wantDirection, AcDbObjectId& group, AcGeVector3d& direction) {
    direction = -AcGeVector3d::kYAxis;
    const AcDbObjectId found = unitHolding(entity, "Drawer");
    if (found.isNull())
        return false;
    group = found;
    if (wantDirection) {
        Drawer drawer;
        drawer.FromObjectId(group);
        if (!drawer.face.id.isNull()) // the front tells it, whatever has become of the box
            direction = drawer.GetOpenDirection();
    }
    return true;
}

void GetDrawerSideBoards(AcDbObjectId group, AcDbObjectId& left, AcDbObjectId& right) {
    Drawer drawer;
    if (drawer.FromObjectId(group)) {
        drawer.highlight();
        drawer.close();
    }
    left = drawer.leftSide.id;
    right = drawer.rightSide.id;
}
