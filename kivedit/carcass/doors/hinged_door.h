#pragma once

#include "kivedit/carcass/doors/door_board.h"
#include "kivedit/export.h"

// A door that turns about one of its edges. Its shift is the angle by which it stands open, about its axis;
// its text is the handle of the board that carries its hinges.
class Rotate_DoorBoard : public DoorBoard {
public:
    KIV_CLASS(Rotate_DoorBoard, DoorBoard)
    Rotate_DoorBoard() { name = "旋轉門"; }

    Kiv::DoorOpenStyle GetOpenStyle() const { return m_OpenStyle; }
    Kiv::DoorFixStyle GetFixStyle() const { return m_FixStyle; }
    void SetOpenStyle(Kiv::DoorOpenStyle side) { m_OpenStyle = side; } // the axis stays
    void SetFixStyle(Kiv::DoorFixStyle fixing) { m_FixStyle = fixing; }

    void HingeAt(Kiv::DoorOpenStyle side); // the axis lies on this edge of the front face
    // For a door of the drawing: shuts it, takes its hinges off and rebuilds it.
    void SetOpenDir(Kiv::DoorOpenStyle side) override;

    void open() override;
    void close() override;
    // Adds the mirror image of a door that stands across the plane.
    void Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) override;

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;

    // The item of a stored list that names the board with the hinges; null in the list of any other part. It
    // is plain text, so copying has to be told of it.
    static resbuf* carrierItem(ResbufList& list);

    std::vector<AttributeRow> attributeRows() override;

private:
    void RenewAxisOnEdge();
    void ChangeOpenDirByDialog();
    void EraseDoorHinges();

    Kiv::DoorOpenStyle m_OpenStyle = Kiv::DoorOpenStyle::Left;
    Kiv::DoorFixStyle m_FixStyle = Kiv::DoorFixStyle::Inset;
};

// A full-overlay door for other modules; a null id when it can't be built. Side 0 opens left, 1 right. Of the
// four edge flags the second and the fourth count: they round off the upright edges.
KIVEDIT_API AcDbObjectId kiv_MakeRotateBoard(const QString& name, double L, double W, double H,
                                             const AcGePoint3d& p0, const AcGePoint3d& p1,
                                             const AcGePoint3d& p2, const AcGePoint3d& p3, int side,
                                             const AcGePoint3d& axisStart, const AcGePoint3d& axisEnd,
                                             const std::array<bool, 4>& edgeFlags);
