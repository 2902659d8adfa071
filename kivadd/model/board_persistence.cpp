/*
 * Holds a board's plain state: three sizes, the four points of its frame, and its style with the
 * data of that style. SetValue replaces sizes and points together, while SetBdStyle and GetBdStyle
 * move style and data as a pair. The remaining functions return false or empty lists, or do
 * nothing.
 */
#include "kivadd/model/board.h"

Board::Board() {
    kindText = "板";
    p1 = AcGePoint3d(1000, 0, 0);
    p2 = AcGePoint3d(0, 1000, 0);
    p3 = AcGePoint3d(0, 0, 1000);
}

Board::~Board() = default;

// Values are taken as given: nothing compares the distances between the points with the sizes.
void Board::SetValue(double length, double width, double thickness, const AcGePoint3d& origin,
                     const AcGePoint3d& lengthEnd, const AcGePoint3d& widthEnd,
                     const AcGePoint3d& thicknessPoint) {
    L = length, W = width, H = thickness;
    p0 = origin, p1 = lengthEnd, p2 = widthEnd, p3 = thicknessPoint;
}

// Three styles are refused silently, and the old style then stays together with its data. A caller
// that must know reads it back with GetBdStyle.
void Board::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    using enum Kiv::Board_Style;
    if (newStyle == Handle || newStyle == HwithGlass || newStyle == HandleDown)
        return;
    style = newStyle;
    styleData = data;
}

void Board::GetBdStyle(Kiv::Board_Style& currentStyle, tagBoardStyleData& data) const {
    currentStyle = style;
    data = styleData;
}

void Board::GetSelectStyle(QStringList&) const {}

bool Board::IsRectangleStyle() const { return false; }

void Board::GetStyleLineId(AcDbObjectId&) {}

bool Board::FromObjectId(AcDbObjectId) { return false; }

bool Board::FromObjectId(AcDbObjectId, XDataReader&) { return false; }

ResbufList Board::PrepareXData() const { return {}; }

void Board::Update(bool) {}

ResbufList Board::TMarkPrepareXData() const { return {}; }

void Board::TMarkReadXData(const AcDbObject&) {}

void Board::AssignNormalInterfereBds(const AcDbObjectIdArray&) {}

void Board::AddNormalInterfereBds(const AcDbObjectIdArray&) {}

void Board::GetNormalInterfereBds(AcDbObjectIdArray&) const {}

ResbufList Board::InterferePrepareXData() const { return {}; }

void Board::InterfereReadXData(const AcDbObject&) {}

void Board::RecordOrgForAssemble() {}

void Board::RestoreFromAssemble() {}
