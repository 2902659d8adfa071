#pragma once

#include "kivadd/material/edges/edge_data.h"
#include "kivadd/material/material_records.h"

// What a board is made of.
struct BoardMakeup {
    SealEdge_Data sealEdge;
    std::vector<tagBoardMat> boardMats; // the layers from the front face to the back
    std::vector<tagEdgeMat> edgeMats;   // the bands of ranges of edges

    bool hasMaterials() const { return !boardMats.empty() || !edgeMats.empty(); }
};

// What is said of a new board besides its shape and its place.
struct BoardDesign : BoardMakeup {
    QString name;
    QString partNo;
};
