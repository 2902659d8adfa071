#include "kivadd/boardshape/board_styles.h"

#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/settings_store.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double kGrooveSlotWidth = 3;

double radians(double degrees) { return degrees * std::numbers::pi / 180; }

} // namespace

void BoardStyle::SetBoardDim(double length, double width, double thickness) {
    L = length;
    W = width;
    H = thickness;
}

void BoardStyle::fitTo(double& length, double& width, double thickness) {
    SetBoardDim(length, width, thickness);
}

void BoardStyle::exchange(ItemExchange& items, Kiv::Board_Style) {
    for (auto [name, value] : numbers().list)
        items(value);
}

ResbufList BoardStyle::PreparexData() const { return storeItems({}, *this); }

bool BoardStyle::ReadxData(XDataReader& reader, Kiv::Board_Style stored) {
    const ResbufList before = PreparexData();
    ItemExchange items(reader);
    exchange(items, stored);
    if (!reader.ok()) {
        XDataReader former(before);
        readItems(former, *this);
    }
    return reader.ok();
}

void BoardStyle::Serialize(Archive& archive) {
    ItemExchange items(archive);
    items.passing(1); // a version, which readers of all releases ignore
    exchange(items);
}

Remembered BoardStyle::remembered() {
    const StyleNumbers own = numbers();
    std::vector<StoredValue> settings;
    for (auto [name, value] : own.list)
        settings.emplace_back(name, value);
    return {own.section, std::move(settings)};
}

void BoardStyle::WriteDataToFile() const { const_cast<BoardStyle*>(this)->remembered().write(); }
void BoardStyle::ReadDataFromFile() { remembered().read(); }
bool BoardStyle::hasValues() { return !remembered().empty(); }

void BdSty_Circle::SetBoardDim(double diameter, double thickness) {
    L = diameter;
    H = thickness;
    radius = diameter / 2;
}

void BdSty_Circle::fitTo(double& length, double& width, double thickness) {
    width = length;
    BoardStyle::SetBoardDim(length, width, thickness);
    radius = length / 2;
}

void BdSty_FilletRect::SetValue(double r1, double r2, double r3, double r4) {
    std::tie(radius1, radius2, radius3, radius4) = std::tie(r1, r2, r3, r4);
}

void BdSty_FilletRect::GetValue(double& r1, double& r2, double& r3, double& r4) const {
    std::tie(r1, r2, r3, r4) = std::tie(radius1, radius2, radius3, radius4);
}

void BdSty_FilletRect::AssertDataValid() {
    auto fit = [](double& first, double& second, double side) {
        if (first + second <= side)
            return;
        first = std::min(first, side / 2);
        second = std::min(second, side / 2);
    };
    fit(radius1, radius2, L);
    fit(radius2, radius3, W);
    fit(radius3, radius4, L);
    fit(radius4, radius1, W);
}

void BdSty_FilletRect::fitTo(double& length, double& width, double thickness) {
    BoardStyle::fitTo(length, width, thickness);
    AssertDataValid();
}

StyleNumbers BdSty_FilletRect::numbers() {
    return {"BdSty_FilletRect",
            {{"radius1", radius1}, {"radius2", radius2}, {"radius3", radius3}, {"radius4", radius4}}};
}

// The older style has one radius for all corners.
void BdSty_FilletRect::exchange(ItemExchange& items, Kiv::Board_Style stored) {
    if (stored != Kiv::Board_Style::OneRadius)
        return BoardStyle::exchange(items, stored);
    items(radius1);
    radius2 = radius3 = radius4 = radius1;
}

void BdSty_FilletRect::mirrorLengthwise(double) {
    std::swap(radius1, radius2);
    std::swap(radius3, radius4);
}

void BdSty_BossDesk::SetBoardDim(double thickness) { H = thickness; }

void BdSty_BossDesk::fitTo(double& length, double& width, double thickness) {
    const auto orSmallest = [](double size) { return size > 0 ? size : 1; };
    const double depth = orSmallest(width - c * std::cos(radians(ang)));
    SetValue(depth, orSmallest(length - c * std::sin(radians(ang)) - depth * std::cos(radians(ang))), c, ang);
    SetBoardDim(thickness);
    length = L;
    width = W;
}

void BdSty_BossDesk::SetValue(double a, double b, double c, double ang) {
    std::tie(this->a, this->b, this->c, this->ang) = std::tie(a, b, c, ang);
    const AcGeVector2d size = *ownSize();
    L = size.x;
    W = size.y;
}

std::optional<AcGeVector2d> BdSty_BossDesk::ownSize() const {
    const double s = std::sin(radians(ang)), k = std::cos(radians(ang));
    return AcGeVector2d{b + c * s + a * k, a + c * k};
}

void BdSty_BossDesk::GetValue(double& a, double& b, double& c, double& ang) const {
    std::tie(a, b, c, ang) = std::tie(this->a, this->b, this->c, this->ang);
}

StyleNumbers BdSty_BossDesk::numbers() {
    return {"BdSty_BossDesk", {{"a", a}, {"b", b}, {"c", c}, {"ang", ang}}};
}

void BdSty_BossDesk::exchange(ItemExchange& items, Kiv::Board_Style stored) {
    BoardStyle::exchange(items, stored);
    if (items.reader)
        SetValue(a, b, c, ang);
}

void DrawnStyle::SetValue(AcDbObjectId source, bool inBlock) {
    drawn = inBlock ? keptLine(source, 1) : curveOf(source);
}

// Files have room for the path of a drawn curve, which older releases wrote.
static void exchangeCurvePath(ItemExchange& items) {
    if (items.archive)
        items.passing(QString());
}

void BdSty_Random::exchange(ItemExchange& items, Kiv::Board_Style stored) {
    items(ArcNum);
    if (stored == Kiv::Board_Style::OldRandom)
        SameSize = false;
    else
        items(SameSize);
    exchangeCurvePath(items);
}

void BdSty_Random::mirrorLengthwise(double) {
    if (drawn)
        drawn->transformBy(AcGeMatrix3d::mirroring({}, AcGeVector3d::kXAxis));
}

Remembered BdSty_Random::remembered() {
    return {"BdSty_Random", {{"ArcNum", ArcNum}, {"SameSize", SameSize}}};
}

void BdSty_PillarSide::SetValue(double a, double b, double c, double r) {
    std::tie(this->a, this->b, this->c, this->r) = std::tie(a, b, c, r);
}

void BdSty_PillarSide::GetValue(double& a, double& b, double& c, double& r) const {
    std::tie(a, b, c, r) = std::tie(this->a, this->b, this->c, this->r);
}

StyleNumbers BdSty_PillarSide::numbers() {
    return {"BdSty_PillarSide", {{"a", a}, {"b", b}, {"c", c}, {"r", r}}};
}

void BdSty_RandomSect::mirrorLengthwise(double) {
    if (Edge1)
        LeftRight = !LeftRight;
}

void BdSty_RandomSect::BitEncode(int& bits) const {
    bits = LeftRight | UpDown << 1 | Edge1 << 2 | SameSize << 3;
}

void BdSty_RandomSect::BitDecode(int bits) {
    LeftRight = bits & 1;
    UpDown = bits & 2;
    Edge1 = bits & 4;
    SameSize = bits & 8;
}

void BdSty_RandomSect::exchange(ItemExchange& items, Kiv::Board_Style) {
    int bits;
    BitEncode(bits);
    items(ArcNum, bits);
    BitDecode(bits);
    exchangeCurvePath(items);
}

Remembered BdSty_RandomSect::remembered() {
    return {"BdSty_RandomSect",
            {{"ArcNum", ArcNum},
             {"SameSize", SameSize},
             {"LeftRight", LeftRight},
             {"UpDown", UpDown},
             {"Edge1", Edge1}}};
}

void BdSty_Dwg::exchange(ItemExchange& items, Kiv::Board_Style) {
    items(dwgName, dwgOption1, dwgOption2, dwgOption3, dwgOption4);
}

void HandleGroove::SetGroove(double e, double f, double g, double h, double r, double i, double k) {
    std::tie(this->e, this->f, this->g, this->h, this->r, this->i, this->k) = std::tie(e, f, g, h, r, i, k);
    j = kGrooveSlotWidth;
}

void HandleGroove::GetGroove(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                             double& k) const {
    std::tie(e, f, g, h, r, i, k) = std::tie(this->e, this->f, this->g, this->h, this->r, this->i, this->k);
    j = kGrooveSlotWidth;
}

void HandleDoorStyle::SetValue(double e, double f, double g, double h, double r, double i, double, double k) {
    SetGroove(e, f, g, h, r, i, k);
}

void HandleDoorStyle::GetValue(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                               double& k) const {
    GetGroove(e, f, g, h, r, i, j, k);
}

StyleNumbers HandleDoorStyle::numbers() {
    return {section, {{"e", e}, {"f", f}, {"g", g}, {"h", h}, {"r", r}, {"i", i}, {"j", j}, {"k", k}}};
}

void HandleDoorStyle::mirrorLengthwise(double length) { e = length - e - f; }

void BdSty_HwithGlass::SetValue(double a, double b, double c, double d, double e, double f, double g,
                                double h, double r, double i, double, double k) {
    std::tie(this->a, this->b, this->c, this->d) = std::tie(a, b, c, d);
    SetGroove(e, f, g, h, r, i, k);
}

void BdSty_HwithGlass::GetValue(double& a, double& b, double& c, double& d, double& e, double& f, double& g,
                                double& h, double& r, double& i, double& j, double& k) const {
    std::tie(a, b, c, d) = std::tie(this->a, this->b, this->c, this->d);
    GetGroove(e, f, g, h, r, i, j, k);
}

StyleNumbers BdSty_HwithGlass::numbers() {
    return {"BdSty_HwithGlass",
            {{"a", a},
             {"b", b},
             {"c", c},
             {"d", d},
             {"e", e},
             {"f", f},
             {"g", g},
             {"h", h},
             {"r", r},
             {"i", i},
             {"j", j},
             {"k", k}}};
}

void BdSty_HwithGlass::mirrorLengthwise(double length) {
    e = length - e - f;
    std::swap(a, c);
}
