#pragma once

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/furniture_unit.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/doors/front_board.h"
#include "kivedit/carcass/drawers/drawer_layout.h"
#include "kivedit/carcass/panels/rail.h"
#include "kivedit/carcass/panels/side_boards.h"
#include "kivedit/carcass/panels/tops_and_floors.h"

class Param_Unit;

// The front of a drawer. It may have a handle cut, but no glass.
class DrawerFaceBoard : public FrontBoard {
public:
    KIV_CLASS(DrawerFaceBoard, Board)
    DrawerFaceBoard() : FrontBoard("屜面板", "屜面板") {}

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override { return PrepareFrontXData("DrawerFaceBoard"); }
    void SetBdStyle(Kiv::Board_Style style, const tagBoardStyleData& data) override;
    void GetSelectStyle(QStringList& names) const override;
    bool takesFittings() const override; // not where it is screwed onto an inner front
};

class KIVEDIT_API DrawerBase : public FurnitureUnit {
public:
    KIV_CLASS(DrawerBase, FurnitureUnit)
};

// A front with a box behind it. The drawing keeps it as a group: key entity, front, left and right side,
// back, floor, then inner front and strips if it has any. Beyond its boards only `shift` is stored, which is
// below zero while the drawer stands out of the carcass.
class KIVEDIT_API Drawer : public DrawerBase {
public:
    KIV_CLASS(Drawer, DrawerBase)
    Drawer();
    ~Drawer() override;

    // Asks for the four boards around the opening and for the design, and lays out the lowest drawer.
    // Nothing is in the drawing yet.
    bool MakeFromBoards();
    // Makes it the next drawer of the stack, which is still to be built.
    void MoveUp();
    // Builds what was laid out. When a board fails, those before it stay in the drawing without a group.
    bool Rebuild() override;
    void PrepareObject() override;
    ResbufList PrepareXData() const override;

    bool FromObjectId(AcDbObjectId group) override; // without the strips
    AcGeVector3d GetOpenDirection() const;
    void open() override;
    void close() override;

    DrawerFaceBoard face;
    LeftSideBoard leftSide;
    RightSideBoard rightSide;
    BackBoard back;
    FloorBoard floor;
    LookBoard innerFront;
    bool hasInnerFront = false;

    // What MakeFromBoards was told; no drawing keeps it.
    int drawerCount = 1;
    std::unique_ptr<Param_Unit> libraryUnit; // to be built in place of the boards

private:
    void layOut(const BoardFrame& front, double fromLeft, double span);
    std::vector<Board*> boards();
    void letFloorIn();
    void slideTo(double position);

    std::array<GeneralBoard, DrawerData::kMostStrips> strips;
    size_t stripCount = 0;
    DrawerData design;
    double faceGap = 0;
};

// For the fittings. The direction is that in which the drawer is pulled; asking for its sides shuts it.
bool IsDrawerPart(AcDbObjectId entity, bool wantDirection, AcDbObjectId& drawer, AcGeVector3d& direction);
void GetDrawerSideBoards(AcDbObjectId drawer, AcDbObjectId& left, AcDbObjectId& right);
