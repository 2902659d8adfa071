#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/dialogs/dialog.h"

// What the height of a cell's top follows from, and what its boards need.
struct RunHeights {
    double base = 0;     // the foot height of a ground run, the top elevation of a wall run
    double worktop = -1; // its thickness; a wall run has none
    double highestWorktop = 0;
    double twoSides = 0, floorAndTop = 0;

    // Of the worktop, if the cell is no tall one.
    double topOf(double cellHeight) const;
    bool holdsItsBoards(const CabinetCell& cell) const {
        return cell.kind != CabinetCell::Boards || (cell.width > twoSides && cell.height > floorAndTop);
    }
};

// Sets one cell: its kind, its unit or its doors, its width and height. Take `cell` after OK; a new one has
// yet to be given its place in the run. A new standard or parametric cell begins as the last one of its kind.
class KIVCABINET_API CCabCellDlg : public Dialog {
public:
    CCabCellDlg(const CabinetCell& cell, bool isNew, double maxWidth, RunHeights heights);
    void onInit() override;
    void onOk() override;

    CabinetCell cell;

private:
    enum Id {
        Kind = 1001,
        Width = 1004,
        Height = 1005,
        TopHeight = 1006,
        DoorSide = 1011,
        DoorStyle = 1022,
        MaxWidth = 1037,
        Choose = 1051,
        DoorStyleLabel = 1056,
        DoorSideLabel = 1057,
        Unit = 1171
    };

    void beginAsLastCell();
    void onKindChosen();
    void onWidthChanged();
    void forgetModel();
    void chooseStandardUnit();
    void chooseParametricUnit();
    bool isAcceptable();

    const bool isNew;
    const double maxWidth;
    const RunHeights heights;
};
