#include "kivadd/boardshape/board_graphics.h"

#include "kivadd/model/board.h"

void Board::GrDraw_Face(int, bool, int) {}
void Board::GrDraw_Cords(bool, bool, bool) {}
void Board::GrDraw_Contour(bool) {}
void Board::GrdrawFaceOrEdge(int, const AcGePoint3d&, const AcGePoint3d&, int) {}
void Board::GrdrawSixFaceCords(int, int, int) {}

void kiv_GrdrawBdSixFaceCords(AcDbObjectId, int, int, int) {}
void kiv_GrdrawFaceOrEdge(AcDbObjectId, int, const AcGePoint3d&, const AcGePoint3d&, int) {}
void kiv_GrDraw_PosFace(AcDbObjectId, bool) {}
void kiv_GrDraw_EdgeNo(AcDbObjectId, bool) {}
