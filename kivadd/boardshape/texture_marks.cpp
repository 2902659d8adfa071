#include "kivadd/boardshape/texture_marks.h"

#include "kivadd/commands.h"

bool DragTMark(TMarkDrag, int, double, double, double, double, AcGePoint3d&) { return false; }
void GetTMarkSizeAndAngle(double, double, AcGePoint3d&, double&, double&) {}
std::vector<AcGePoint2d> GetTMarkOutline(double, double, double, double) { return {}; }

void commands::TMark() {}
void commands::DelTMark() {}
void commands::HideTMark() {}
void commands::ViewTMark() {}
