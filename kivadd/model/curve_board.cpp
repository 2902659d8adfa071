#include "kivadd/model/curve_board.h"

#include "kivadd/commands.h"

CurveBoard::CurveBoard() {
    name = kindText = "曲線板";
    colour = 2;
}

bool CurveBoard::GetDataFromDlg() { return false; }

void CurveBoard::SetBaseLine(AcDbObjectId) {}

bool CurveBoard::CopyBaseLine(AcDbObjectId, bool) { return false; }

void CurveBoard::GetLength() {}

bool CurveBoard::GetFixCords(AcDbObjectId, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}

void CurveBoard::GetCurveLinePointArray(int, std::vector<AcGePoint3d>&) {}

bool CurveBoard::ModifyBaseLine() { return false; }

void CurveBoard::ModifyW() {}

void CurveBoard::ModifyH() {}

bool CurveBoard::FromObjectId(AcDbObjectId) { return false; }

ResbufList CurveBoard::PrepareXData() const { return {}; }

void CurveBoard::PrepareObject() {}

bool CurveBoard::Rebuild() { return false; }

void CurveBoard::MakeGlassFrame() {}

bool CurveBoard::SetDimension(double, double, double) { return false; }

void CurveBoard::GetStyleLineId(AcDbObjectId&) {}

double CurveBoard::CaculateBoundArea() const { return 0; }

bool CurveBoard::GetAreaCircum(double&, double&) { return false; }

bool CurveBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool CurveBoard::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) { return false; }

void CurveBoard::GetDefaultEdgeMat(std::vector<tagEdgeMat>&) {}

bool CurveBoard::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void CurveBoard::AttribModify(const QString&) {}

void CurveBoard::AttribCopy(AcDbObjectIdArray&, const QStringList&) {}

void CurveBoard::AttribExtract(const QString&) {}

AcDbObjectId kiv_MakeCurveBoard(const QString&, double, double, AcDbObjectId) { return {}; }

void commands::CreateCurveBd() {}
