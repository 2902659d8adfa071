/*
 * Accepts calls to draw faces, cords and contours, and draws nothing for them.
 */
#include "kivadd/model/board.h"

void Board::GrDraw_Face(int, bool, int) {}

void Board::GrDraw_Cords(bool, bool, bool) {}

void Board::GrDraw_Contour(bool) {}

void Board::GrdrawFaceOrEdge(int, const AcGePoint3d&, const AcGePoint3d&, int) {}

void Board::GrdrawSixFaceCords(int, int, int) {}
