#pragma once

#include "kivadd/material/material_records.h"
#include "kivadd/material/previews.h"

// What both pages of the material wizard work on.
struct MaterialAssignment {
    std::vector<tagBoardMat> layers;
    std::vector<tagEdgeMat> edges;
    QString frameLabel; // the material of a hollow-core board's frame
    bool hasFrame = false;
    bool isSeenAllRound = false;
    double L = 0, W = 0, T = 0;
    OutlinePreview outline;
    std::vector<tagBdMaterial> current; // what is offered; the wizard reads it
};

// False on cancel. Afterwards only the edges that have a band are left.
bool runMaterialWizard(MaterialAssignment& board);
