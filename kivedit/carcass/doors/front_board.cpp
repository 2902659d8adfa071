#include "kivedit/carcass/doors/front_board.h"

#include "kivadd/model/board/other_hand.h"
#include "kivedit/carcass/steps/mirrored_copy.h"

FrontBoard::FrontBoard(const QString& partName, const QString& layerName) {
    name = partName;
    layer = layerName;
    lengthCaption = "寬";
    widthCaption = "高";
    colour = 2;
}

void FrontBoard::Update(bool rebuild) {
    if (!rebuild && IsMirrored())
        readFromOtherEnd(*this);
    else
        Board::Update(rebuild);
}

void FrontBoard::MirrorHandleStyles() {
    mirrorHandlesLengthwise(*this);
    mirrorOutline(*this);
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
