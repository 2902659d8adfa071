#pragma once

#include "kivedit/carcass/steps/layout_picture.h"

// One door of a layout.
struct tagShiftDoorData {
    // What the user measures its place from. The last two are no door's: each makes a pair of doors.
    enum Reference : int { Left, Right, Centred, LeftOfMiddle, RightOfMiddle, BothSides, BothOfMiddle };

    double m_Width = 0;
    double m_Thick = 18;
    double m_OffsetX = 0;      // of its left edge, from the left board
    double m_OffsetFront = 10; // of its outer face, from the front edge of the lower board
    int m_PosRef = Left;

    double distance(double openingWidth) const; // from its reference
    void placeAt(double distance, double openingWidth);
};

// The doors of one opening, seen from above. All are equally high, and stand equally far above the lower
// board.
class CShiftDoorDlg : public LayoutDialog {
public:
    CShiftDoorDlg();

    double doorHeight() const { return m_InnerHeight - m_up - m_down; }

    double m_Depth = 0; // of the lower board
    double m_up = 4;
    double m_down = 4;
    std::vector<tagShiftDoorData> m_Doors;

private:
    Remembered remembered() override;
    LayoutView view() const override;
    void paint(const LayoutPainter& picture) const override;
    int partAt(QPointF point) const override;
    bool isEmpty() const override { return m_Doors.empty(); }
    std::vector<Action> actions() override;

    QString placeText(const tagShiftDoorData& door) const;
    void addDoors();
    void modifyDoor();
    void giveToAll(double tagShiftDoorData::*value);

    bool m_display = true;
};
