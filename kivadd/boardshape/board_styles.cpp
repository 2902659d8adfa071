#include "kivadd/boardshape/board_styles.h"

#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/settings_store.h"
#include "platform/editor/archive.h"

#include <cmath>
#include <numbers>
#include <span>

namespace {

// The numbers of a style in the order in which drawings and files hold them, with their names in the settings
// store.
template <class Style> struct Number {
    const char* name;
    double Style::*value;
};

constexpr Number<BdSty_FilletRect> kRadii[] = {{"radius1", &BdSty_FilletRect::radius1},
                                               {"radius2", &BdSty_FilletRect::radius2},
                                               {"radius3", &BdSty_FilletRect::radius3},
                                               {"radius4", &BdSty_FilletRect::radius4}};
constexpr Number<BdSty_BossDesk> kDeskTop[] = {{"a", &BdSty_BossDesk::a},
                                               {"b", &BdSty_BossDesk::b},
                                               {"c", &BdSty_BossDesk::c},
                                               {"ang", &BdSty_BossDesk::ang}};
constexpr Number<BdSty_PillarSide> kNotch[] = {{"a", &BdSty_PillarSide::a},
                                               {"b", &BdSty_PillarSide::b},
                                               {"c", &BdSty_PillarSide::c},
                                               {"r", &BdSty_PillarSide::r}};
constexpr Number<HandleDoorStyle> kHandle[] = {{"e", &HandleDoorStyle::e}, {"f", &HandleDoorStyle::f},
                                               {"g", &HandleDoorStyle::g}, {"h", &HandleDoorStyle::h},
                                               {"r", &HandleDoorStyle::r}, {"i", &HandleDoorStyle::i},
                                               {"j", &HandleDoorStyle::j}, {"k", &HandleDoorStyle::k}};
constexpr Number<BdSty_HwithGlass> kHandleAndGlass[] = {
    {"a", &BdSty_HwithGlass::a}, {"b", &BdSty_HwithGlass::b}, {"c", &BdSty_HwithGlass::c},
    {"d", &BdSty_HwithGlass::d}, {"e", &BdSty_HwithGlass::e}, {"f", &BdSty_HwithGlass::f},
    {"g", &BdSty_HwithGlass::g}, {"h", &BdSty_HwithGlass::h}, {"r", &BdSty_HwithGlass::r},
    {"i", &BdSty_HwithGlass::i}, {"j", &BdSty_HwithGlass::j}, {"k", &BdSty_HwithGlass::k}};

Remembered rememberedNumbers(const char* section, auto& style, const auto& numbers) {
    std::vector<StoredValue> settings;
    for (const auto& [name, value] : numbers)
        settings.emplace_back(name, style.*value);
    return {section, std::move(settings)};
}

ResbufList distances(const auto& style, const auto& numbers) {
    ResbufList list;
    for (const auto& [name, value] : numbers)
        list.emplace_back(XCode::Distance, style.*value);
    return list;
}

// Takes all numbers or, from a list that is short or holds something else, none.
template <class Style> bool readDistances(XDataReader& reader, Style& style, const auto& numbers) {
    Style read = style;
    for (const auto& [name, value] : numbers)
        read.*value = reader.real(XCode::Distance);
    if (reader.ok())
        style = read;
    return reader.ok();
}

// Every style begins with a version, which readers of all releases ignore.
template <class... T> void archiveValues(Archive& archive, T&... values) {
    int version = 1;
    archive& version;
    ((archive & values), ...);
}

void archiveNumbers(Archive& archive, auto& style, const auto& numbers) {
    archiveValues(archive);
    for (const auto& [name, value] : numbers)
        archive& style.*value;
}

// Room for the path of a drawn curve, which older releases wrote.
void archiveCurveValues(Archive& archive, int& first, int& second) {
    QString unused;
    archiveValues(archive, first, second, unused);
}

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

ResbufList BoardStyle::PreparexData() const { return {}; }
bool BoardStyle::ReadxData(XDataReader& reader, Kiv::Board_Style) { return reader.ok(); }
Remembered BoardStyle::remembered() { return {}; }
void BoardStyle::WriteDataToFile() const { const_cast<BoardStyle*>(this)->remembered().write(); }
void BoardStyle::ReadDataFromFile() { remembered().read(); }
bool BoardStyle::hasValues() { return !remembered().empty(); }
void BoardStyle::Serialize(Archive&) {}
void BoardStyle::mirrorLengthwise(double) {}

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

void BdSty_Circle::Serialize(Archive& archive) { archiveValues(archive); }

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

ResbufList BdSty_FilletRect::PreparexData() const { return distances(*this, kRadii); }

bool BdSty_FilletRect::ReadxData(XDataReader& reader, Kiv::Board_Style stored) {
    if (stored == Kiv::Board_Style::FilletRect)
        return readDistances(reader, *this, kRadii);
    if (!readDistances(reader, *this, std::span(kRadii).first(1)))
        return false;
    radius2 = radius3 = radius4 = radius1;
    return true;
}

Remembered BdSty_FilletRect::remembered() { return rememberedNumbers("BdSty_FilletRect", *this, kRadii); }
void BdSty_FilletRect::Serialize(Archive& archive) { archiveNumbers(archive, *this, kRadii); }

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
    double s = std::sin(radians(ang)), k = std::cos(radians(ang));
    L = b + c * s + a * k;
    W = a + c * k;
}

void BdSty_BossDesk::GetValue(double& a, double& b, double& c, double& ang) const {
    std::tie(a, b, c, ang) = std::tie(this->a, this->b, this->c, this->ang);
}

ResbufList BdSty_BossDesk::PreparexData() const { return distances(*this, kDeskTop); }

bool BdSty_BossDesk::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    if (!readDistances(reader, *this, kDeskTop))
        return false;
    SetValue(a, b, c, ang);
    return true;
}

Remembered BdSty_BossDesk::remembered() { return rememberedNumbers("BdSty_BossDesk", *this, kDeskTop); }
void BdSty_BossDesk::Serialize(Archive& archive) { archiveNumbers(archive, *this, kDeskTop); }

void BdSty_Ellipse::Serialize(Archive& archive) { archiveValues(archive); }

void DrawnStyle::SetValue(AcDbObjectId source, bool inBlock) {
    drawn = inBlock ? keptLine(source, 1) : curveOf(source);
}

ResbufList BdSty_Random::PreparexData() const { return {{XCode::Short, ArcNum}, {XCode::Short, SameSize}}; }

bool BdSty_Random::ReadxData(XDataReader& reader, Kiv::Board_Style stored) {
    int number = reader.integer();
    bool same = stored == Kiv::Board_Style::Random && reader.flag();
    if (!reader.ok())
        return false;
    ArcNum = number;
    SameSize = same;
    return true;
}

void BdSty_Random::mirrorLengthwise(double) {
    if (drawn)
        drawn->transformBy(AcGeMatrix3d::mirroring({}, AcGeVector3d::kXAxis));
}

Remembered BdSty_Random::remembered() {
    return {"BdSty_Random", {{"ArcNum", ArcNum}, {"SameSize", SameSize}}};
}

void BdSty_Random::Serialize(Archive& archive) {
    int same = SameSize;
    archiveCurveValues(archive, ArcNum, same);
    SameSize = same;
}

void BdSty_PillarSide::SetValue(double a, double b, double c, double r) {
    std::tie(this->a, this->b, this->c, this->r) = std::tie(a, b, c, r);
}

void BdSty_PillarSide::GetValue(double& a, double& b, double& c, double& r) const {
    std::tie(a, b, c, r) = std::tie(this->a, this->b, this->c, this->r);
}

ResbufList BdSty_PillarSide::PreparexData() const { return distances(*this, kNotch); }

bool BdSty_PillarSide::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, *this, kNotch);
}

Remembered BdSty_PillarSide::remembered() { return rememberedNumbers("BdSty_PillarSide", *this, kNotch); }
void BdSty_PillarSide::Serialize(Archive& archive) { archiveNumbers(archive, *this, kNotch); }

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

ResbufList BdSty_RandomSect::PreparexData() const {
    int bits;
    BitEncode(bits);
    return {{XCode::Short, ArcNum}, {XCode::Short, bits}};
}

bool BdSty_RandomSect::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    int number = reader.integer(), bits = reader.integer();
    if (!reader.ok())
        return false;
    ArcNum = number;
    BitDecode(bits);
    return true;
}

Remembered BdSty_RandomSect::remembered() {
    return {"BdSty_RandomSect",
            {{"ArcNum", ArcNum},
             {"SameSize", SameSize},
             {"LeftRight", LeftRight},
             {"UpDown", UpDown},
             {"Edge1", Edge1}}};
}

void BdSty_RandomSect::Serialize(Archive& archive) {
    int bits;
    BitEncode(bits);
    archiveCurveValues(archive, ArcNum, bits);
    BitDecode(bits);
}

ResbufList BdSty_Dwg::PreparexData() const {
    return {{XCode::Text, dwgName},
            {XCode::Short, dwgOption1},
            {XCode::Short, dwgOption2},
            {XCode::Short, dwgOption3},
            {XCode::Short, dwgOption4}};
}

bool BdSty_Dwg::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    BdSty_Dwg read = *this;
    read.dwgName = reader.text();
    for (int* option : {&read.dwgOption1, &read.dwgOption2, &read.dwgOption3, &read.dwgOption4})
        *option = reader.integer();
    if (reader.ok())
        *this = read;
    return reader.ok();
}

void BdSty_Dwg::Serialize(Archive& archive) {
    archiveValues(archive, dwgName, dwgOption1, dwgOption2, dwgOption3, dwgOption4);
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

ResbufList HandleDoorStyle::PreparexData() const { return distances(*this, kHandle); }

bool HandleDoorStyle::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, *this, kHandle);
}

void HandleDoorStyle::Serialize(Archive& archive) { archiveNumbers(archive, *this, kHandle); }

Remembered HandleDoorStyle::remembered() { return rememberedNumbers(section, *this, kHandle); }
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

ResbufList BdSty_HwithGlass::PreparexData() const { return distances(*this, kHandleAndGlass); }

bool BdSty_HwithGlass::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, *this, kHandleAndGlass);
}

Remembered BdSty_HwithGlass::remembered() {
    return rememberedNumbers("BdSty_HwithGlass", *this, kHandleAndGlass);
}
void BdSty_HwithGlass::Serialize(Archive& archive) { archiveNumbers(archive, *this, kHandleAndGlass); }

void BdSty_HwithGlass::mirrorLengthwise(double length) {
    e = length - e - f;
    std::swap(a, c);
}
