#include "kivadd/material/edges/edge_profiles.h"

#include <cmath>
#include <numbers>
#include <tuple>

#include "platform/drawing/curve_entities.h"
#include "platform/editor/archive.h"

// The sizes of the profiles: how they are corrected against the board, stored and compared. The sections are
// drawn in edge_sections.cpp.

namespace {

constexpr double kSame = 1e-10;
constexpr int kProfileVersion = 1;
constexpr int kCentredBit = 1;
constexpr int kGrooveBit = 2;

bool same(double a, double b) { return std::abs(a - b) < kSame; }
bool isZero(double a) { return same(a, 0); }

int modeOf(bool centred, bool groove) { return (centred ? kCentredBit : 0) | (groove ? kGrooveBit : 0); }

} // namespace

// Takes the values of a profile one after the other, to store them or to set them anew.
class SealItems {
public:
    SealItems(bool inDrawing, bool isFirstLayout) : inDrawing(inDrawing), isFirstLayout(isFirstLayout) {}
    virtual ~SealItems() = default;
    virtual SealItems& length(double& value) = 0;
    virtual SealItems& flag(bool& value) = 0;
    virtual SealItems& number(int& value) = 0;
    virtual SealItems& point(AcGePoint3d& value) = 0;
    virtual void emptyText() {} // in archives only

    const bool inDrawing;
    const bool isFirstLayout; // of the lists in drawings
};

namespace {

class ItemsToList : public SealItems {
public:
    explicit ItemsToList(ResbufList& list) : SealItems(true, false), list(list) {}
    SealItems& length(double& value) override { return add(XCode::Distance, value); }
    SealItems& flag(bool& value) override { return add(XCode::Short, value); }
    SealItems& number(int& value) override { return add(XCode::Short, value); }
    SealItems& point(AcGePoint3d& value) override { return add(XCode::Point, value); }

private:
    template <class T> SealItems& add(short code, const T& value) {
        list.emplace_back(code, value);
        return *this;
    }
    ResbufList& list;
};

class ItemsFromList : public SealItems {
public:
    ItemsFromList(XDataReader& p, int version) : SealItems(true, version == 1), p(p) {}
    SealItems& length(double& value) override { return set(value, p.real(XCode::Distance)); }
    SealItems& flag(bool& value) override { return set(value, p.flag()); }
    SealItems& number(int& value) override { return set(value, p.integer()); }
    SealItems& point(AcGePoint3d& value) override { return set(value, p.point(XCode::Point)); }

private:
    template <class T> SealItems& set(T& value, const T& read) {
        value = read;
        return *this;
    }
    XDataReader& p;
};

class ItemsInArchive : public SealItems {
public:
    explicit ItemsInArchive(Archive& ar) : SealItems(false, false), ar(ar) {}
    SealItems& length(double& value) override { return pass(value); }
    SealItems& flag(bool& value) override { return pass(value); }
    SealItems& number(int& value) override { return pass(value); }
    SealItems& point(AcGePoint3d& value) override { return pass(value); }
    void emptyText() override {
        QString text;
        ar& text;
    }

private:
    template <class T> SealItems& pass(T& value) {
        ar& value;
        return *this;
    }
    Archive& ar;
};

} // namespace

QString SealKindName(int kind) {
    static constexpr const char* names[kSealKindCount] = {"無封邊", "單邊倒圓", "雙邊倒圓", "半圓形",
                                                          "鴨嘴形", "三角形",   "封邊線條", "自定義"};
    return names[kind >= 0 && kind < kSealKindCount ? kind : kSealOneRound];
}

std::unique_ptr<AcDbPolyline> SealEdge::GetEdgeLinePtr(double, int) { return nullptr; }
void SealEdge::AssertDataValid(double) {}

ResbufList SealEdge::PreparexData() const {
    ResbufList list;
    ItemsToList items(list);
    const_cast<SealEdge*>(this)->exchange(items); // which only looks at the values
    return list;
}

bool SealEdge::ReadxData(XDataReader& p, int version) {
    ItemsFromList items(p, version);
    exchange(items);
    return p.ok();
}

void SealEdge::Serialize(Archive& ar) {
    int version = kProfileVersion;
    ar& version;
    ItemsInArchive items(ar);
    exchange(items);
}

// Lists in drawings have an empty place for the width.
void SealEdge::exchangeWidth(SealItems& items) {
    double none = 0;
    items.length(items.inDrawing ? none : width);
}

void SealEdge::exchangeHead(SealItems& items) {
    exchangeWidth(items);
    if (!items.isFirstLayout)
        items.length(spare);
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

void SealStyle1::exchange(SealItems& items) {
    exchangeHead(items);
    int mode = modeOf(centred, groove);
    items.length(R).length(H).flag(sameHeight).number(mode).flag(direction);
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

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
    R1 = std::max(R1, 0.0);
    R2 = std::max(R2, 0.0);
    if (sameHeight || H <= 0)
        H = T;
    if (R1 + R2 > H)
        R1 = R2 = H / 2;
    if (isZero(R1) && isZero(R2))
        R1 = H / 2;
}

void SealStyle2::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = std::max(R1, R2);
}

void SealStyle2::exchange(SealItems& items) {
    exchangeHead(items);
    int mode = modeOf(centred, groove);
    items.length(R1);
    if (items.isFirstLayout)
        R2 = R1;
    else
        items.length(R2);
    items.length(H).flag(sameHeight).number(mode).flag(direction);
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
    H = 2 * R;
}

void SealStyle3::GetValue(double& R, bool& sameHeight, bool& centred, bool& direction, double& spare) const {
    std::tie(R, sameHeight, centred, direction, spare) =
        std::tie(this->R, this->sameHeight, this->centred, this->direction, this->spare);
}

void SealStyle3::AssertDataValid(double T) {
    if (sameHeight || R <= 0)
        R = T / 2;
    H = 2 * R;
}

void SealStyle3::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = R;
}

void SealStyle3::exchange(SealItems& items) {
    exchangeHead(items);
    items.length(R).flag(sameHeight).flag(centred).flag(direction);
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

void SealStyle4::exchange(SealItems& items) {
    exchangeHead(items);
    items.length(R1).length(R2).length(Ang).length(H).flag(sameHeight).flag(centred).flag(direction);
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
    if (Ang > 89)
        Ang = 80;
    if (Ang < 1)
        Ang = 10;
}

void SealStyle5::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = H / std::tan(Ang * std::numbers::pi / 180);
}

void SealStyle5::exchange(SealItems& items) {
    exchangeHead(items);
    double noRadius = 0; // a triangle has none, but their places are kept
    items.length(noRadius).length(noRadius).length(Ang).length(H);
    items.flag(sameHeight).flag(centred).flag(direction);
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

void SealStyle6::exchange(SealItems& items) {
    if (!items.isFirstLayout) // it had no strips yet
        items.length(width).length(spare).length(H).flag(sameHeight).flag(centred);
}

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

void SealStyle7::exchange(SealItems& items) {
    exchangeWidth(items);
    if (!items.isFirstLayout)
        items.flag(noBasePoint).point(basePoint).number(entityPosition);
    int divisions = int(arcDivisions);
    items.length(H).number(sizeMode).flag(centred).flag(direction).flag(leftRight).number(divisions);
    items.emptyText();
    arcDivisions = unsigned(std::max(divisions, 1));
}

bool SealStyle7::operator==(const SealStyle7& other) const {
    return same(H, other.H) && sizeMode == other.sizeMode && centred == other.centred &&
           direction == other.direction && leftRight == other.leftRight &&
           entityPosition == other.entityPosition && noBasePoint == other.noBasePoint &&
           (noBasePoint || basePoint == other.basePoint);
}
