/*
 * Free functions for callers that hold a board's entity id or an open Board. Getters for sizes,
 * corner points, names, style, base edges and band widths hand the question on to the board's own
 * members. The functions that take an entity id give a fixed answer, a null id or false or nothing
 * at all, and leave their reference arguments as the caller set them.
 */
#include "kivadd/model/board_api.h"
#include "kivadd/model/general_board.h"

// The id is null, so a caller has to test it before opening anything with it.
AcDbObjectId kiv_MakeBoard(const QString&, double, double, double, const AcGePoint3d&, const AcGePoint3d&,
                           const AcGePoint3d&, const AcGePoint3d&, int) {
    return {};
}

AcDbObjectId kiv_MakeTopBoard(const QString&, double, double, double, const AcGePoint3d&, const AcGePoint3d&,
                              const AcGePoint3d&, const AcGePoint3d&, AcDbObjectId) {
    return {};
}

AcDbObjectId kiv_MakeBoardByContour(const QString&, double, const AcGePoint3d&, const AcGePoint3d&,
                                    const AcGePoint3d&, const AcGePoint3d&, AcDbObjectId) {
    return {};
}

AcDbObjectId kiv_MakeBoardBySection(const QString&, double, double, const AcGePoint3d&, const AcGePoint3d&,
                                    const AcGePoint3d&, const AcGePoint3d&, bool, bool, bool, AcDbObjectId) {
    return {};
}

// After false the sizes and points are still the caller's own values.
bool kiv_GetBdSizePoints(AcDbObjectId, double&, double&, double&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&,
                         AcGePoint3d&) {
    return false;
}

void kiv_ModifyBoard(AcDbObjectId, double, double, double, const AcGePoint3d&, const AcGePoint3d&,
                     const AcGePoint3d&, const AcGePoint3d&) {}

bool kiv_GetBoardMatType(AcDbObjectId, Kiv::Board_MatStyle&) { return false; }

void kiv_MakeCaveOnBoard(AcDbObjectId, const AcDbObjectIdArray&) {}

void kiv_MakeHoleByEnt(AcDbObjectId, AcDbObjectId) {}

// The pointer isn't touched; the result alone tells whether there is a board to ask.
bool kiv_pd_GetBoardPtr(AcDbObjectId, std::unique_ptr<Board>&) { return false; }

// Destroys the board and leaves the caller's pointer null, so calling it twice does no harm.
void kiv_DeletepBoard(std::unique_ptr<Board>& board) { board.reset(); }

void kiv_getDim(const Board& board, double& L, double& W, double& H) { board.GetDimension(L, W, H); }

// Gives the same answer as kiv_getDim.
void kiv_GetBdDim(const Board& board, double& L, double& W, double& H) { board.GetDimension(L, W, H); }

void kiv_GetCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    board.GetFourPoints(p0, p1, p2, p3);
}

void kiv_GetBdCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) {
    board.GetFourPoints(p0, p1, p2, p3);
}

QString kiv_getBoardSpecs(Board& board) { return board.GetSpecs(); }

QString kiv_GetPartName(const Board& board) { return board.GetName(); }

QString kiv_GetPartNo(const Board& board) { return board.GetPartNo(); }

// Only the style goes out; the data that GetBdStyle takes along with it ends with this call.
void kiv_getBoardStyle(const Board& board, Kiv::Board_Style& style) {
    tagBoardStyleData data;
    board.GetBdStyle(style, data);
}

void kiv_getBdBaseEdge(const Board& board, int& lengthEdge, int& widthEdge) {
    board.GetBaseEdgeForPlanDraw(lengthEdge, widthEdge);
}

void kiv_GetFourSealWidth(Board& board, double& w1, double& w2, double& w3, double& w4) {
    board.GetFourSealWidth(w1, w2, w3, w4);
}

bool kiv_GetBdSectionId(Board&, AcDbObjectId&, bool&) { return false; }

void kiv_GetCaveData(Board&, std::vector<tagBDCaveData>&) {}

void kiv_GetMillCaveArray(Board&, std::vector<tagMillCaveData>&) {}

// Neither list is cleared, so points from an earlier call would still be there after false.
bool kiv_GetPlineAntiClockVertex(AcDbObjectId, std::vector<AcGePoint3d>&, std::vector<bool>&) {
    return false;
}

void kiv_GetNameListforArrange(QStringList&) {}
