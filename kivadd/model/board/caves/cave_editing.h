#pragma once

// What the commands for caves and mill caves share with the editing of a single one.

#include "kivadd/shell/remembering_dialog.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// The properties of new caves (make mode) or of one cave. The caller presets the members.
class CModCaveDlg : public RememberingDialog {
public:
    explicit CModCaveDlg(bool make);
    void onInit() override;
    void onOk() override;

    bool addGlass = false;
    bool remove = true; // the cave; in make mode the line that the user drew
    double depth = 12;
    bool onFront = true;
    bool through = false;
    bool relocate = false; // the user moves the base line
    bool reselect = false; // the user picks another base line
    const bool make;

private:
    Remembered remembered() override;
    void showEnabled();
};

// Those of the picked entities that can be base lines.
AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray& picked);

// Joint extents in x and y. False when the list is empty or its first entity can't be opened.
bool GetLinesExtents2d(const AcDbObjectIdArray& lines, AcGePoint3d& lowerLeft, double& width, double& height);

// Lays a new base line onto the face of an old one, with the same lower left corner.
bool RelocateCaveLine(AcDbObjectId oldLine, const AcGePoint3d& origin, const AcGePoint3d& xPoint,
                      const AcGePoint3d& yPoint, const AcGePoint3d& outPoint, AcDbObjectId newLine);

// The user picks the section of a mill cave in the drawing or, with "D", takes one from the library. False
// when he cancels.
bool PickMillSection(AcDbObjectId& section, AcGePoint3d& base, int kind);
