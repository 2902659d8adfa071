/*
 * Fits the sizes of a band's profile to a board and carries them to and from drawings, archives
 * and callers. AssertDataValid() changes the object itself, and GetSealHeight() and GetSealWidth()
 * call it first, so asking for a thickness T also alters the stored sizes. One exchange() per
 * style serves reading and writing, which makes the order of its items the stored format.
 * SetValue() and GetValue() pass sizes on uncorrected.
 */
#include "kivadd/material/edges/edge_profiles.h"

#include "kivadd/shell/item_exchange.h"
#include "platform/drawing/curve_entities.h"

#include <cmath>
#include <numbers>
#include <tuple>

// The sizes of the profiles: how they are corrected against the board, stored and compared. The sections are
// drawn in edge_sections.cpp.

namespace {

constexpr double kSame = 1e-10;
constexpr int kProfileVersion = 1;
// These bits are stored together as one number, so their values must stay: centred with a groove
// is 3.
constexpr int kCentredBit = 1;
constexpr int kGrooveBit = 2;

bool same(double a, double b) { return std::abs(a - b) < kSame; }
bool isZero(double a) { return same(a, 0); }

int modeOf(bool centred, bool groove) { return (centred ? kCentredBit : 0) | (groove ? kGrooveBit : 0); }

} // namespace

QString SealKindName(int kind) {
    static constexpr const char* names[kSealKindCount] = {"無封邊", "單邊倒圓", "雙邊倒圓", "半圓形",
                                                          "鴨嘴形", "三角形",   "封邊線條", "自定義"};
    // A kind out of range, such as -1, gets the name of one rounded corner, not that of no band.
    return names[kind >= 0 && kind < kSealKindCount ? kind : kSealOneRound];
}

std::unique_ptr<AcDbPolyline> SealEdge::GetEdgeLinePtr(double, int) { return nullptr; }
void SealEdge::AssertDataValid(double) {}

ResbufList SealEdge::PreparexData() const { return storeItems({}, *this); }

// Lists of version 1 lack some items, which exchange() then leaves out. Members are filled as the
// reading goes on, so after false they may be partly changed.
bool SealEdge::ReadxData(XDataReader& p, int version) {
    ItemExchange items(p);
    exchange(items, version == 1);
    return p.ok();
}

void SealEdge::Serialize(Archive& ar) {
    ItemExchange items(ar);
    // The version goes ahead of the sizes. Archives don't use the first layout, so exchange() gets
    // no flag below.
    items.passing(kProfileVersion);
    exchange(items);
}

// Lists in drawings have an empty place for the width.
void SealEdge::exchangeWidth(ItemExchange& items) {
    // Takes up the place without touching width, so that the items behind it stay in step.
    double none = 0;
    items(items.archive ? width : none);
}

// Styles 1 to 5 begin with this. The first layout had no spare, and reading one there would shift
// all that follows.
void SealEdge::exchangeHead(ItemExchange& items, bool isFirstLayout) {
    exchangeWidth(items);
    if (!isFirstLayout)
        items(spare);
}

void SealEdge::GetSealHeight(double T, double& H) {
    AssertDataValid(T);
    H = this->H;
}

void SealEdge::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = width;
}

// One corner rounded

void SealStyle1::SetValue(double R, double H, bool sameHeight, int mode, bool direction, double spare) {
    // Both sides must list the sizes in the same order: the compiler wouldn't notice two flags or
    // two lengths exchanged.
    std::tie(this->R, this->H, this->sameHeight, this->direction, this->spare) =
        std::tie(R, H, sameHeight, direction, spare);
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

void SealStyle1::GetValue(double& R, double& H, bool& sameHeight, int& mode, bool& direction,
                          double& spare) const {
    std::tie(R, H, sameHeight, direction, spare) =
        std::tie(this->R, this->H, this->sameHeight, this->direction, this->spare);
    mode = modeOf(centred, groove);
}

// The height comes first because R is limited by it. With sameHeight on a board of 18, R = 25
// becomes 18, and so does R = 0: it means the largest arc, not a square corner.
void SealStyle1::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
    if (R > H || R <= 0)
        R = H;
}

void SealStyle1::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = R;
}

void SealStyle1::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeHead(items, isFirstLayout);
    // Packed before the exchange and unpacked after it, which works both ways: on writing the
    // flags come back as they were.
    int mode = modeOf(centred, groove);
    items(R, H, sameHeight, mode, direction);
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

// width and spare don't count. H does even with sameHeight, so two profiles fitted to boards of 18
// and 25 differ.
bool SealStyle1::operator==(const SealStyle1& other) const {
    return same(R, other.R) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred && groove == other.groove;
}

// Both corners rounded

void SealStyle2::SetValue(double R1, double R2, double H, bool sameHeight, int mode, bool direction,
                          double spare) {
    std::tie(this->R1, this->R2, this->H, this->sameHeight, this->direction, this->spare) =
        std::tie(R1, R2, H, sameHeight, direction, spare);
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

void SealStyle2::GetValue(double& R1, double& R2, double& H, bool& sameHeight, int& mode, bool& direction,
                          double& spare) const {
    std::tie(R1, R2, H, sameHeight, direction, spare) =
        std::tie(this->R1, this->R2, this->H, this->sameHeight, this->direction, this->spare);
    mode = modeOf(centred, groove);
}

void SealStyle2::AssertDataValid(double T) {
    // Negative radii are raised first, or they would hide an excess in the sum below.
    R1 = std::max(R1, 0.0);
    R2 = std::max(R2, 0.0);
    if (sameHeight || H <= 0)
        H = T;
    // At a height of 12, radii of 10 and 6 don't fit and both become 6; at 18 they stay.
    if (R1 + R2 > H)
        R1 = R2 = H / 2;
    // At least one corner has to be round, so R1 gets half the height.
    if (isZero(R1) && isZero(R2))
        R1 = H / 2;
}

void SealStyle2::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    // The band has to hold the deeper arc: 10 and 6 give 10.
    W = std::max(R1, R2);
}

void SealStyle2::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeHead(items, isFirstLayout);
    int mode = modeOf(centred, groove);
    items(R1);
    // The first layout had one radius for both corners.
    if (isFirstLayout)
        R2 = R1;
    else
        items(R2);
    items(H, sameHeight, mode, direction);
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

bool SealStyle2::operator==(const SealStyle2& other) const {
    return same(R1, other.R1) && same(R2, other.R2) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred && groove == other.groove;
}

// Half circle

void SealStyle3::SetValue(double R, bool sameHeight, bool centred, bool direction, double spare) {
    std::tie(this->R, this->sameHeight, this->centred, this->direction, this->spare) =
        std::tie(R, sameHeight, centred, direction, spare);
    // H follows from R in this profile and is neither stored nor compared.
    H = 2 * R;
}

void SealStyle3::GetValue(double& R, bool& sameHeight, bool& centred, bool& direction, double& spare) const {
    std::tie(R, sameHeight, centred, direction, spare) =
        std::tie(this->R, this->sameHeight, this->centred, this->direction, this->spare);
}

// Without sameHeight the radius isn't limited by the board: R = 12 on a board of 18 gives a band
// 24 high.
void SealStyle3::AssertDataValid(double T) {
    if (sameHeight || R <= 0)
        R = T / 2;
    H = 2 * R;
}

void SealStyle3::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = R;
}

void SealStyle3::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeHead(items, isFirstLayout);
    items(R, sameHeight, centred, direction);
}

bool SealStyle3::operator==(const SealStyle3& other) const {
    return same(R, other.R) && sameHeight == other.sameHeight && direction == other.direction &&
           centred == other.centred;
}

// Duck bill

void SealStyle4::SetValue(double R1, double R2, double Ang, double H, bool sameHeight, bool centred,
                          bool direction, double spare) {
    std::tie(this->R1, this->R2, this->Ang, this->H, this->sameHeight, this->centred, this->direction,
             this->spare) = std::tie(R1, R2, Ang, H, sameHeight, centred, direction, spare);
}

void SealStyle4::GetValue(double& R1, double& R2, double& Ang, double& H, bool& sameHeight, bool& centred,
                          bool& direction, double& spare) const {
    std::tie(R1, R2, Ang, H, sameHeight, centred, direction, spare) =
        std::tie(this->R1, this->R2, this->Ang, this->H, this->sameHeight, this->centred, this->direction,
                 this->spare);
}

// The height is settled first, as R2 depends on it: at H = 24 an R2 of 12 becomes 11. An angle
// under 1 becomes 10, not 1.
void SealStyle4::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
    if (R1 <= 0)
        R1 = 40;
    if (R2 <= 0 || R2 >= H / 2) // no room for the slope between the arcs
        R2 = H / 2 - 1;
    if (Ang > 80)
        Ang = 80;
    if (Ang < 1)
        Ang = 10;
}

void SealStyle4::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeHead(items, isFirstLayout);
    items(R1, R2, Ang, H, sameHeight, centred, direction);
}

bool SealStyle4::operator==(const SealStyle4& other) const {
    return same(R1, other.R1) && same(R2, other.R2) && same(Ang, other.Ang) && same(H, other.H) &&
           sameHeight == other.sameHeight && direction == other.direction && centred == other.centred;
}

// Triangle

void SealStyle5::SetValue(double Ang, double H, bool sameHeight, bool centred, bool direction, double spare) {
    std::tie(this->Ang, this->H, this->sameHeight, this->centred, this->direction, this->spare) =
        std::tie(Ang, H, sameHeight, centred, direction, spare);
}

void SealStyle5::GetValue(double& Ang, double& H, bool& sameHeight, bool& centred, bool& direction,
                          double& spare) const {
    std::tie(Ang, H, sameHeight, centred, direction, spare) =
        std::tie(this->Ang, this->H, this->sameHeight, this->centred, this->direction, this->spare);
}

void SealStyle5::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
    // 89 itself is still allowed; anything steeper falls back to 80, and below 1 to 10. This keeps
    // the tangent in GetSealWidth() away from zero and from huge values.
    if (Ang > 89)
        Ang = 80;
    if (Ang < 1)
        Ang = 10;
}

void SealStyle5::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    // The slope runs over the whole height: 24 high at 55 degrees gives 24 / 1.43 = 16.8.
    W = H / std::tan(Ang * std::numbers::pi / 180);
}

void SealStyle5::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeHead(items, isFirstLayout);
    double noRadius = 0; // a triangle has none, but their places are kept
    // The list thus has the same order as that of SealStyle4.
    items(noRadius, noRadius, Ang, H, sameHeight, centred, direction);
}

bool SealStyle5::operator==(const SealStyle5& other) const {
    return same(Ang, other.Ang) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred;
}

// Moulding strip

void SealStyle6::SetValue(double width, double H, bool sameHeight, bool centred, double spare) {
    std::tie(this->width, this->H, this->sameHeight, this->centred, this->spare) =
        std::tie(width, H, sameHeight, centred, spare);
}

void SealStyle6::GetValue(double& width, double& H, bool& sameHeight, bool& centred, double& spare) const {
    std::tie(width, H, sameHeight, centred, spare) =
        std::tie(this->width, this->H, this->sameHeight, this->centred, this->spare);
}

void SealStyle6::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
}

void SealStyle6::exchange(ItemExchange& items, bool isFirstLayout) {
    // width is a size of its own here and goes into drawings too, so exchangeHead(), which would
    // leave its place empty there, isn't used.
    if (!isFirstLayout) // it had no strips yet
        items(width, spare, H, sameHeight, centred);
}

// width counts here, while the other profiles leave it out of the comparison.
bool SealStyle6::operator==(const SealStyle6& other) const {
    return same(width, other.width) && same(H, other.H) && sameHeight == other.sameHeight &&
           centred == other.centred;
}

// Custom section

void SealStyle7::SetValue(double H, int sizeMode, bool centred, bool direction, bool leftRight,
                          unsigned arcDivisions) {
    std::tie(this->H, this->sizeMode, this->centred, this->direction, this->leftRight, this->arcDivisions) =
        std::tie(H, sizeMode, centred, direction, leftRight, arcDivisions);
}

void SealStyle7::GetValue(double& H, int& sizeMode, bool& centred, bool& direction, bool& leftRight,
                          unsigned& arcDivisions) const {
    std::tie(H, sizeMode, centred, direction, leftRight, arcDivisions) = std::tie(
        this->H, this->sizeMode, this->centred, this->direction, this->leftRight, this->arcDivisions);
}

void SealStyle7::exchange(ItemExchange& items, bool isFirstLayout) {
    exchangeWidth(items);
    // The first layout had no base point and no position; they keep their values then.
    if (!isFirstLayout) {
        items(noBasePoint);
        items.as(XCode::Point, basePoint);
        items(entityPosition);
    }
    int divisions = int(arcDivisions);
    items(H, sizeMode, centred, direction, leftRight, divisions);
    // Archives have a text place here that drawings don't; it is passed in both directions to keep
    // what follows in step.
    if (items.archive)
        items.passing(QString());
    // A stored 0 or negative number becomes 1 before the conversion could turn it into a huge one.
    arcDivisions = unsigned(std::max(divisions, 1));
}

// The base point counts only where one is set: if both have none, leftover coordinates make no
// difference.
bool SealStyle7::operator==(const SealStyle7& other) const {
    return same(H, other.H) && sizeMode == other.sizeMode && centred == other.centred &&
           direction == other.direction && leftRight == other.leftRight &&
           entityPosition == other.entityPosition && noBasePoint == other.noBasePoint &&
           (noBasePoint || basePoint == other.basePoint);
}
