#pragma once

#include <vector>

#include "kivadd/export.h"
#include "kivadd/material/edges/edge_data.h"
#include "platform/dialogs/dialog.h"

// The dialogs in which a board's outline is divided into banded segments.

// For a rectangular board; data changes only on OK.
KIVADD_API void kiv_GetSealEdgeData(SealEdge_Data& data, double L, double W, double H, int unused = 0);

// The sizes of one segment's profile and its joint. Segments are counted from 1; false when nothing was
// changed.
KIVADD_API bool EditSealProfile(int kind, int segment, SealEdge_Data& data);

// Divides any outline. The caller fills points, isVertex and data, and takes data back on OK.
struct KIVADD_API CSegmentEdgeDlg : Dialog {
    std::vector<AcGePoint2d> points; // in order; a closed outline repeats its first point
    std::vector<bool> isVertex;      // for each point; the others only shape an arc
    double L = 1000;
    double W = 1000;
    double H = 0;
    SealEdge_Data data;

    CSegmentEdgeDlg();
    void onInit() override;
    void onOk() override;

private:
    int vertices() const; // without the repeated first one
    void showSegments(int selected);
    void selectionChanged();
    void divideByEdges();
    void closeLoop();
    void addSegment();
    void changeSegment();
    void removeSegment();
    void editProfile();
};
