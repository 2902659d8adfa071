#include "kivoffice/screens/model/segments.h"

#include "kivadd/shell/texts.h"

#include <algorithm>
#include <cmath>

namespace {

bool sameSize(double a, double b) { return std::abs(a - b) < 1e-10; }

bool sameApartFromFaces(const ScrSegment& a, const ScrSegment& b) {
    return sameSize(a.width, b.width) && sameText(a.headText1, b.headText1) &&
           sameText(a.headText2, b.headText2) && sameText(a.headText3, b.headText3) &&
           a.product == b.product && a.unit.isArc == b.unit.isArc &&
           sameSize(a.unit.Radius(), b.unit.Radius());
}

} // namespace

double SegUnit::Radius() const {
    return isArc ? std::hypot(startPt.x - centerPt.x, startPt.y - centerPt.y) : 0;
}

bool ScrPanel::operator==(const ScrPanel& other) const {
    return kind == other.kind && sameText(text1, other.text1) && sameText(text2, other.text2) &&
           fillCode1 == other.fillCode1 && sameText(fillText1, other.fillText1) &&
           fillCode2 == other.fillCode2 && sameText(fillText2, other.fillText2);
}

bool ScrLayVer::operator==(const ScrLayVer& other) const {
    return sameSize(width, other.width) && ScrPanel::operator==(other);
}

bool ScrLay::operator==(const ScrLay& other) const {
    return sameSize(height, other.height) && ScrPanel::operator==(other) && extFlag == other.extFlag &&
           (!extFlag || (sameSize(extValue1, other.extValue1) && sameSize(extValue2, other.extValue2))) &&
           hasDivisions == other.hasDivisions && (!hasDivisions || divisions == other.divisions);
}

bool kiv_ScrSideEqual(const ScrSide& a, const ScrSide& b) { return a == b; }

bool tagScrCave::operator==(const tagScrCave& other) const {
    return std::ranges::equal(items, other.items, sameText) && sameSize(dim1, other.dim1) &&
           sameSize(dim2, other.dim2) && position.isEqualTo(other.position) && sameText(name, other.name);
}

void ScrSegment::ExchangeSide() {
    side1.swap(side2);
    side1Text.swap(side2Text);
}

void ScrSegment::CopySide1ToSide2() {
    side2 = side1;
    side2Text = side1Text;
}

bool ScrSegment::operator==(const ScrSegment& other) const {
    const auto hasToo = [&](const tagScrCave& cave) { return std::ranges::count(other.caves, cave) > 0; };
    if (caves.size() != other.caves.size() || !std::ranges::all_of(caves, hasToo))
        return false;
    ScrSegment turned = other;
    turned.ExchangeSide();
    return KestrelEqual(other) || KestrelEqual(turned);
}

bool ScrSegment::KestrelEqual(const ScrSegment& other) const {
    return sameApartFromFaces(*this, other) && side1 == other.side1 && side2 == other.side2 &&
           sameText(side1Text, other.side1Text) && sameText(side2Text, other.side2Text);
}
