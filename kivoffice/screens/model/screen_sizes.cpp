#include "kivoffice/screens/model/screen_sizes.h"

#include "kivoffice/screens/styles/screen_styles.h"

template <class Style> static void takeCommonSizes(ScreenSizes& sizes, const Style& style) {
    sizes.H = style.thick;
    sizes.outCoverType = style.topEdgeStyle;
    sizes.outCoverThick = style.topEdgeThick;
    sizes.glassFrameThick = style.glassFrameThick;
    sizes.bottomCoverH = style.kickH;
    sizes.elevation = style.footH;
    sizes.arcNum = style.arcDiv;
}

void ScreenSizes::takeStyle(const tagFS_RegStyleData& style) {
    takeCommonSizes(*this, style);
    innerCoverThick = style.connectorThick;
    m_stripFlag = style.stripFlag;
}

void ScreenSizes::takeStyle(const tagFS_StyleData& style) {
    takeCommonSizes(*this, style);
    innerCoverThick = style.topAlThick;
    bdDist = style.panelGap;
    glassGroove = style.glassGroove;
    glassPerLevel = style.glassPerLevel;
    doubleSided = style.twoSided;
    sideAllow = style.sideAllow;
}

double ScreenSizes::getUnitheight(const ScrSegment& segment) const {
    double height = elevation + bottomCoverH + innerCoverThick + outCoverThick;
    for (const ScrLay& layer : segment.side1)
        height += layer.height;
    return height + bdDist * std::max(segment.laynum1() - 1, 0);
}
