/*
 * Keeps a board's edge profiles, layer materials and edge bands, and copies them whole in both
 * directions. SetMaterial only replaces the lists, while SetSealEdgeInfo can also rebuild the
 * board.
 */
#include "kivadd/model/furniture_board.h"

// The new profiles are stored before Rebuild runs, so that it works with them.
void FurnitureBoard::SetSealEdgeInfo(const SealEdge_Data& data, bool rebuild) {
    sealEdge = data;
    if (rebuild)
        Rebuild();
}

void FurnitureBoard::GetSealEdgeInfo(SealEdge_Data& data) const { data = sealEdge; }

void FurnitureBoard::SetMaterial(const std::vector<tagBoardMat>& layers,
                                 const std::vector<tagEdgeMat>& edges) {
    boardMats = layers;
    edgeMats = edges;
}

void FurnitureBoard::GetMaterial(std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges) const {
    layers = boardMats;
    edges = edgeMats;
}

// Assigned means that a list has entries; what they say isn't looked at.
void FurnitureBoard::MaterialAssigned(bool& layers, bool& edges) const {
    layers = !boardMats.empty();
    edges = !edgeMats.empty();
}

void FurnitureBoard::GetDefaultEdgeMat(std::vector<tagEdgeMat>&) {}

ResbufList FurnitureBoard::EdgePrepareXData() const { return {}; }

bool FurnitureBoard::EdgeReadXData(XDataReader&, int) { return false; }

ResbufList FurnitureBoard::MatPrepareXdata() const { return {}; }

bool FurnitureBoard::MatReadXdata(XDataReader&, int) { return false; }

void FurnitureBoard::ModifySealEdge() {}
