#include "kivedit/carcass/doors/front_board.h"

#include "kivadd/model/board/other_hand.h"
#include "kivadd/shell/drawing/entity_helpers.h"

FrontBoard::FrontBoard(const QString& partName, const QString& layerName) {
    name = partName;
    layer = layerName;
    lengthCaption = "寬";
    widthCaption = "高";
    colour = 2;
}

FrontBoard::~FrontBoard() { kiv_DeleteObj(mirroredLine); }

void FrontBoard::Update(bool rebuild) {
    if (!IsMirrored())
        return;
    if (rebuild) {
        Rebuild();
        return;
    }
    const AcGePoint3d corner = p0 + (p1 - p0).normal() * L;
    SetFourPoints(corner, corner + (p0 - p1), corner + (p2 - p0), corner + (p3 - p0));
    mirrorEdgesLengthwise(*this);
    MirrorOutline();
}

bool FrontBoard::Rebuild() {
    if (!Board::Rebuild())
        return false;
    kiv_DeleteObj(mirroredLine);
    return true;
}

void FrontBoard::MirrorHandleStyles() {
    mirrorHandlesLengthwise(*this);
    MirrorOutline();
}

void FrontBoard::MirrorOutline() {
    using enum Kiv::Board_Style;
    if (style == FilletRect) {
        std::swap(styleData.filletRect.radius1, styleData.filletRect.radius2);
        std::swap(styleData.filletRect.radius3, styleData.filletRect.radius4);
    } else if (style == RandomSect && styleData.randomSect.Edge1) {
        styleData.randomSect.LeftRight = !styleData.randomSect.LeftRight;
    } else if (style == Random) {
        AcDbObjectId line;
        GetStyleLineId(line);
        if (line.isNull())
            return;
        kiv_TransformById(line, AcGeMatrix3d::mirroring(AcGePoint3d(), AcGeVector3d::kXAxis));
        styleData.random.SetValue(line, false);
        kiv_DeleteObj(mirroredLine);
        mirroredLine = line;
    }
}

ResbufList FrontBoard::PrepareFrontXData(const QString& className) const {
    ResbufList list = Board::PrepareXData();
    list.emplace_back(XCode::Text, className);
    if (hasHandle(style))
        std::ranges::copy(styleData.Object(style)->PreparexData(), std::back_inserter(list));
    return list;
}

bool FrontBoard::ReadFront(AcDbObjectId entity, XDataReader& rest) {
    if (!Board::FromObjectId(entity, rest) || rest.atEnd())
        return false;
    rest.skip(); // the class's name
    if (hasHandle(style) && !styleData.Object(style)->ReadxData(rest, style))
        return false;
    if (IsMirrored())
        mirrorHandlesLengthwise(*this);
    return true;
}
