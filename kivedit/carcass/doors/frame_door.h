#pragma once

#include "kivadd/model/furniture_unit.h"
#include "kivedit/carcass/doors/frame_door_data.h"
#include "kivedit/carcass/doors/front_board.h"
#include "kivedit/export.h"

// A piece of a door's frame, or a cross rail.
class FrameDoorBoard : public FrontBoard {
public:
    KIV_CLASS(FrameDoorBoard, Board)
    FrameDoorBoard();
    bool takesFittings() const override { return false; } // the door is made up as a whole
    bool isSeenAllRound() const override { return false; }

    // Which one it is: the place in FrameDoor::pieces, or a cross rail. Older drawings don't tell.
    enum Role : int { Unknown = -1, CrossRail = 4 };
    int role = Unknown;
};

// A hinged door of a frame around glass. Its group holds the key entity, the left, right, top and bottom
// piece, the panes, the cross rails and the strokes that mark the glass. Its shift is the angle by which it
// stands open; its text is the handle of the board that carries its hinges.
class KIVEDIT_API FrameDoor : public FurnitureUnit {
public:
    KIV_CLASS(FrameDoor, FurnitureUnit)
    FrameDoor() { name = "框架門"; }

    // Takes over a design for a door of this width and height, in this place. It is as thick as its thickest
    // piece.
    void CopyDoorData(const FrameDoorData& style, const BoardFrame& frame);

    void open() override;
    void close() override;
    bool GetOpenDirection(AcGeVector3d& direction) const; // where its front looks
    AcDbObjectId HingedPiece() const;                     // null when the door names no side

    bool FromObjectId(AcDbObjectId group) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    void PrepareObject() override;
    // A door of the drawing keeps its group and its boards, with their materials and fittings. When it fails,
    // what was made so far stays.
    bool Rebuild() override;

    FrameDoorData design;
    Kiv::DoorOpenStyle openStyle = Kiv::DoorOpenStyle::Left;
    Kiv::DoorFixStyle fixStyle = Kiv::DoorFixStyle::FullOverlay;
    std::array<AcDbObjectId, 4> pieces; // left, right, top, bottom

private:
    struct Filling;
    double storedShift(double angle) const;
    bool findPieces(const AcDbObjectIdArray& members);
    void findAxis();
    void PrepareGeometry();
    void TurnRoundIfMirrored();
    bool BuildPieces();
    bool BuildFilling(Filling& filling);
    void MakeGroup(const Filling& filling);
    void RecordNeighbours(const Filling& filling) const;
};

// For other modules; nothing here calls these.

// Whether the entity belongs to a frame door; `door` is its group, `direction` where its front looks.
KIVEDIT_API bool kiv_IsFrameDoor(AcDbObjectId entity, bool wantDirection, AcDbObjectId& door,
                                 AcGeVector3d& direction);

// Takes the members of frame doors out of the list, and appends the design of each of these doors.
KIVEDIT_API void kiv_GetFrameDoorData(AcDbObjectIdArray& entities, std::vector<FrameDoorData>& doors);
