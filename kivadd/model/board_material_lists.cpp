/*
 * Leaves the edge and board material lists passed by reference exactly as the caller filled them;
 * the functions that have a result return false, so callers must not expect new entries.
 */
#include "kivadd/model/furniture_board.h"

bool FurnitureBoard::GetEdgeMatLengthArray(std::vector<double>&) { return false; }

void FurnitureBoard::GetEdgeMatList(std::vector<tagEdgeMat>&, QStringList&) {}

void FurnitureBoard::UnionEdgeMatList(std::vector<tagEdgeMat>&, std::vector<int>&, QStringList&) {}

void FurnitureBoard::UnionMatList(std::vector<tagBoardMat>&, std::vector<int>&) {}

void FurnitureBoard::GetInfoForMaterialPriceList(const std::vector<tagBdMaterial>&, int,
                                                 tagBoardMatPriceList&) {}

bool FurnitureBoard::GetDataForArrangemat(std::vector<BoardBaseMatData>&) { return false; }
