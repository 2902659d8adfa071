#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/model/board/board.h"

#include <optional>

class ReferenceBoards;
struct CVerDivideDlg;
struct Sides;

// What shelves and dividers share. The carcass fixes their size, and the user says where along their
// thickness they stand. He may have a second one made, where the other half of the carcass mirrors the first.
class PartitionBoard : public Board {
public:
    void BuildWithTwin();                           // the whole command
    void PullApart(const AcGeVector3d&) override {} // it stays where it is, amid the others

protected:
    // Lets the user move the board along its thickness, from where it is now, and by no more than `range`
    // when there is one. Its front edge, which starts at p0, hangs at the pointer. He sees how far he has
    // come; the prompt says from where that counts.
    bool DragLocate(const QString& prompt, const AcGeVector3d& alongFront, std::optional<double> range = {});
    // Moves it along its thickness to a distance from the far face of a parallel board.
    void StandOff(const BoardFrame& base, double distance);
    bool LocateFrom(const BoardFrame& base, const QString& prompt); // the user says how far
    // There is to be a twin, mirrored about the middle between two uprights.
    void SetSymmetry(const BoardFrame& left, const BoardFrame& right);

private:
    std::optional<AcGePlane> symmetry;
};

// Length from left to right, width from front to back, thickness upwards
class ShelfBoard : public PartitionBoard {
public:
    KIV_CLASS(ShelfBoard, Board)
    ShelfBoard();

    bool GetDataFromDlg() override;
    // Makes a copy, which this object is from then on. The plane has to be square to the length.
    void Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) override;
    void Update(bool rebuild) override;
    bool takesFittings() const override { return true; } // glass lies on pins too

private:
    bool PickSymmetry(ReferenceBoards& picked, const Sides& sides);
    bool LocateAboveBoard(ReferenceBoards& picked, const Sides& sides);

    bool keepsUpperFace = false; // its own mirrored copy does; any other mirror image is read upside down
};

// Length from front to back, width upwards, thickness from left to right
class VerDivideBoard : public PartitionBoard {
public:
    KIV_CLASS(VerDivideBoard, Board)
    VerDivideBoard();

    bool GetDataFromDlg() override;
    void MirrorSealEdgeStyle() override { sealEdge.ReverseAllDir(); }
    // As the shelf's; the plane has to be square to the thickness.
    void Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) override;

private:
    bool LocateInMiddle(ReferenceBoards& picked);
    bool LocateFreely(ReferenceBoards& picked, const CVerDivideDlg& dialog); // by drag or by distance
};
