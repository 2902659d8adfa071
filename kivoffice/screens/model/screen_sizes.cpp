#include "kivoffice/screens/model/screen_sizes.h"

#include "kivoffice/screens/styles/screen_styles.h"

#include <tuple>

namespace {

// The same sizes, in the same order, of a screen and of a style.
template <class Sizes> auto regularSizesOf(Sizes& s) {
    return std::tie(s.H, s.outCoverType, s.outCoverThick, s.glassFrameThick, s.bottomCoverH, s.elevation,
                    s.arcNum, s.innerCoverThick, s.m_stripFlag);
}
template <class Style> auto sizesOfRegular(Style& s) {
    return std::tie(s.thick, s.topEdgeStyle, s.topEdgeThick, s.glassFrameThick, s.kickH, s.footH, s.arcDiv,
                    s.connectorThick, s.stripFlag);
}
template <class Sizes> auto generalSizesOf(Sizes& s) {
    return std::tie(s.H, s.outCoverType, s.outCoverThick, s.glassFrameThick, s.bottomCoverH, s.elevation,
                    s.arcNum, s.innerCoverThick, s.bdDist, s.glassGroove, s.glassPerLevel, s.doubleSided,
                    s.sideAllow);
}
template <class Style> auto sizesOfGeneral(Style& s) {
    return std::tie(s.thick, s.topEdgeStyle, s.topEdgeThick, s.glassFrameThick, s.kickH, s.footH, s.arcDiv,
                    s.topAlThick, s.panelGap, s.glassGroove, s.glassPerLevel, s.twoSided, s.sideAllow);
}

} // namespace

void ScreenSizes::takeStyle(const tagFS_RegStyleData& style) {
    regularSizesOf(*this) = sizesOfRegular(style);
}
void ScreenSizes::takeStyle(const tagFS_StyleData& style) { generalSizesOf(*this) = sizesOfGeneral(style); }
void ScreenSizes::fillStyle(tagFS_RegStyleData& style) const {
    sizesOfRegular(style) = regularSizesOf(*this);
}
void ScreenSizes::fillStyle(tagFS_StyleData& style) const { sizesOfGeneral(style) = generalSizesOf(*this); }

double ScreenSizes::getUnitheight(const ScrSegment& segment) const {
    double height = elevation + bottomCoverH + innerCoverThick + outCoverThick;
    for (const ScrLay& layer : segment.side1)
        height += layer.height;
    return height + bdDist * std::max(segment.laynum1() - 1, 0);
}
