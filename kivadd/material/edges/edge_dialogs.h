#pragma once

#include "kivadd/export.h"
#include "kivadd/material/board_outline.h"
#include "kivadd/material/edges/edge_data.h"
#include "platform/dialogs/dialog.h"

// The dialogs in which a board's outline is divided into banded segments.

// False, and no change, on cancel.
KIVADD_API bool askForBands(SealEdge_Data& data, const BoardOutline& outline, double H);

// The sizes of one segment's profile and its joint. Segments are counted from 1; false when nothing was
// changed.
KIVADD_API bool EditSealProfile(int kind, int segment, SealEdge_Data& data);

// Divides any outline. The caller fills in the outline and data, and takes data back on OK.
struct KIVADD_API CSegmentEdgeDlg : Dialog, BoardOutline {
    double L = 1000;
    double W = 1000;
    double H = 0;
    SealEdge_Data data;

    CSegmentEdgeDlg();
    void onInit() override;
    void onOk() override;

private:
    void showSegments(int selected);
    void selectionChanged();
    void divideByEdges();
    void closeLoop();
    void addSegment();
    void changeSegment();
    void removeSegment();
    void editProfile();
};

// For other modules; nothing here calls these.

// As askForBands, for a rectangular board.
KIVADD_API void kiv_GetSealEdgeData(SealEdge_Data& data, double L, double W, double H, int unused = 0);
