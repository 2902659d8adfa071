/*
 * Gives doors and drawer fronts their defaults, stores the handle groove's values behind the
 * board's own, and reads a mirrored front from the other end of its length. Writer and reader must
 * keep the same order.
 */
#include "kivedit/carcass/doors/front_board.h"

#include "kivadd/shell/item_exchange.h"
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

void FrontBoard::MirrorHandleStyles() { styleData.Object(style)->mirrorLengthwise(L); }

ResbufList FrontBoard::PrepareFrontXData(const QString& className) const {
    ResbufList list = Board::PrepareXData();
    list.emplace_back(XCode::Text, className);
    return hasHandle(style) ? storeItems(std::move(list), *styleData.Object(style)) : list;
}

bool FrontBoard::ReadFront(AcDbObjectId entity, XDataReader& rest) {
    // A list that ends with the board's own data names no front class, so it is refused.
    if (!Board::FromObjectId(entity, rest) || rest.atEnd())
        return false;
    rest.skip(); // the class's name
    if (!hasHandle(style))
        return true;
    BoardStyle& values = *styleData.Object(style);
    if (!values.ReadxData(rest, style))
        return false;
    // The values were stored for the unmirrored length, so they are turned round after reading.
    if (IsMirrored())
        values.mirrorLengthwise(L);
    return true;
}
