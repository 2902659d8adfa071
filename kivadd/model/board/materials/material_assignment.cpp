#include "kivadd/material/material_types.h"
#include "kivadd/material/material_wizard.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/texts.h"

#include <algorithm>

// The frame of a hollow-core board stands as one layer among the others.
static void showFrameAsLayer(MaterialAssignment& board, const std::vector<tagOneLayerFrameData>& frame) {
    board.hasFrame = true;
    if (!frame[0].strips.empty())
        board.frameLabel = frame[0].strips[0].label;
    if (std::ranges::any_of(board.layers, &tagBdMaterial::IsFrameBd))
        return;
    double thickness = 0;
    for (const tagOneLayerFrameData& layer : frame)
        thickness += layer.thickness;
    tagBoardMat layer;
    layer.name = kFrameLayer;
    layer.m_type = kUnknownType;
    layer.thickness = kiv_FtoS(thickness, 1);
    board.layers.push_back(layer);
}

bool FurnitureBoard::GetMaterialInfoFromDlg() {
    MaterialAssignment board;
    static_cast<BoardOutline&>(board.outline) = bandedOutline();
    if (board.outline.points.empty())
        return false;
    board.L = L, board.W = W, board.T = H;
    board.layers = boardMats;
    board.edges = edgeMats;
    board.isSeenAllRound = isSeenAllRound();
    GetDefaultEdgeMat(board.edges);

    if (IsFrameBoard() && !frameLayers.empty())
        showFrameAsLayer(board, frameLayers);
    else if (const auto frame = std::ranges::find_if(board.layers, &tagBdMaterial::IsFrameBd);
             frame != board.layers.end())
        board.layers.erase(frame);

    if (!runMaterialWizard(board))
        return false;
    boardMats = board.layers;
    edgeMats = board.edges;
    if (board.hasFrame) {
        for (tagOneLayerFrameData& layer : frameLayers) {
            for (tagFrameBoardTemp& strip : layer.strips)
                strip.label = board.frameLabel;
        }
    }
    tellMisfit();
    return RebuildData(); // materials don't change the solids
}
