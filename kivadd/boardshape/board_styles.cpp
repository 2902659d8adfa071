#include "kivadd/boardshape/board_styles.h"

#include "kivadd/shell/settings_store.h"
#include "platform/editor/archive.h"

#include <cmath>
#include <numbers>

namespace {

// The values of a style under the names by which the settings store knows them.
template <class T> struct Named {
    const char* key;
    T& value;
};
template <class T> Named(const char*, T&) -> Named<T>;

template <class... T> void store(const char* section, const Named<T>&... values) {
    (kiv_W(section, values.key, values.value), ...);
}

template <class... T> void load(const char* section, const Named<T>&... values) {
    (kiv_R(section, values.key, values.value), ...);
}

template <class... T> ResbufList distances(T... values) { return {resbuf(XCode::Distance, values)...}; }

// Takes all values or, from a list that is short or holds something else, none.
template <class... T> bool readDistances(XDataReader& reader, T&... values) {
    const double read[] = {(static_cast<void>(values), reader.real(XCode::Distance))...};
    if (!reader.ok())
        return false;
    int i = 0;
    ((values = read[i++]), ...);
    return true;
}

// Every style begins with a version, which readers of all releases ignore.
template <class... T> void archiveValues(Archive& archive, T&... values) {
    int version = 1;
    archive& version;
    ((archive & values), ...);
}

// Room for the path of a drawn curve, which older releases wrote.
void archiveCurveValues(Archive& archive, int& first, int& second) {
    QString unused;
    archiveValues(archive, first, second, unused);
}

constexpr double kGrooveSlotWidth = 3;

double radians(double degrees) { return degrees * std::numbers::pi / 180; }

} // namespace

BoardStyle::BoardStyle(const BoardStyle& other) : L(other.L), W(other.W), H(other.H) {}

BoardStyle& BoardStyle::operator=(const BoardStyle& other) {
    L = other.L;
    W = other.W;
    H = other.H;
    return *this;
}

void BoardStyle::GetStyleLineId(AcDbObjectId& line) { line = bdLineId = {}; }
ResbufList BoardStyle::PreparexData() const { return {}; }
bool BoardStyle::ReadxData(XDataReader& reader, Kiv::Board_Style) { return reader.ok(); }
void BoardStyle::WriteDataToFile() const {}
void BoardStyle::ReadDataFromFile() {}
void BoardStyle::Serialize(Archive&) {}

void BdSty_Circle::SetBoardDim(double diameter, double thickness) {
    L = diameter;
    H = thickness;
    radius = diameter / 2;
}

void BdSty_Circle::Serialize(Archive& archive) { archiveValues(archive); }

void BdSty_FilletRect::SetBoardDim(double length, double width, double thickness) {
    L = length;
    W = width;
    H = thickness;
}

void BdSty_FilletRect::SetValue(double r1, double r2, double r3, double r4) {
    radius1 = r1;
    radius2 = r2;
    radius3 = r3;
    radius4 = r4;
}

void BdSty_FilletRect::GetValue(double& r1, double& r2, double& r3, double& r4) const {
    r1 = radius1;
    r2 = radius2;
    r3 = radius3;
    r4 = radius4;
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

ResbufList BdSty_FilletRect::PreparexData() const { return distances(radius1, radius2, radius3, radius4); }

bool BdSty_FilletRect::ReadxData(XDataReader& reader, Kiv::Board_Style stored) {
    if (stored == Kiv::Board_Style::FilletRect)
        return readDistances(reader, radius1, radius2, radius3, radius4);
    if (!readDistances(reader, radius1))
        return false;
    radius2 = radius3 = radius4 = radius1;
    return true;
}

void BdSty_FilletRect::WriteDataToFile() const {
    store("BdSty_FilletRect", Named{"radius1", radius1}, Named{"radius2", radius2}, Named{"radius3", radius3},
          Named{"radius4", radius4});
}

void BdSty_FilletRect::ReadDataFromFile() {
    load("BdSty_FilletRect", Named{"radius1", radius1}, Named{"radius2", radius2}, Named{"radius3", radius3},
         Named{"radius4", radius4});
}

void BdSty_FilletRect::Serialize(Archive& archive) {
    archiveValues(archive, radius1, radius2, radius3, radius4);
}

void BdSty_BossDesk::SetBoardDim(double thickness) { H = thickness; }

void BdSty_BossDesk::SetValue(double a, double b, double c, double ang) {
    this->a = a;
    this->b = b;
    this->c = c;
    this->ang = ang;
    double s = std::sin(radians(ang)), k = std::cos(radians(ang));
    L = b + c * s + a * k;
    W = a + c * k;
}

void BdSty_BossDesk::GetValue(double& a, double& b, double& c, double& ang) const {
    a = this->a;
    b = this->b;
    c = this->c;
    ang = this->ang;
}

ResbufList BdSty_BossDesk::PreparexData() const { return distances(a, b, c, ang); }

bool BdSty_BossDesk::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    if (!readDistances(reader, a, b, c, ang))
        return false;
    SetValue(a, b, c, ang);
    return true;
}

void BdSty_BossDesk::WriteDataToFile() const {
    store("BdSty_BossDesk", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"ang", ang});
}

void BdSty_BossDesk::ReadDataFromFile() {
    load("BdSty_BossDesk", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"ang", ang});
}

void BdSty_BossDesk::Serialize(Archive& archive) { archiveValues(archive, a, b, c, ang); }

void BdSty_Ellipse::SetBoardDim(double length, double width, double thickness) {
    L = length;
    W = width;
    H = thickness;
}

void BdSty_Ellipse::Serialize(Archive& archive) { archiveValues(archive); }

void DrawnStyle::SetValue(AcDbObjectId source, bool inBlock) {
    sourceLineId = source;
    sourceInBlock = inBlock;
}

void DrawnStyle::GetValue(AcDbObjectId& source, bool& inBlock) const {
    source = sourceLineId;
    inBlock = sourceInBlock;
}

BdSty_Random::BdSty_Random(const BdSty_Random& other) : DrawnStyle(other) { bdLineId = other.bdLineId; }

BdSty_Random& BdSty_Random::operator=(const BdSty_Random& other) {
    DrawnStyle::operator=(other);
    bdLineId = other.bdLineId;
    return *this;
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

void BdSty_Random::WriteDataToFile() const {
    store("BdSty_Random", Named{"ArcNum", ArcNum}, Named{"SameSize", SameSize});
}

void BdSty_Random::ReadDataFromFile() {
    load("BdSty_Random", Named{"ArcNum", ArcNum}, Named{"SameSize", SameSize});
}

void BdSty_Random::Serialize(Archive& archive) {
    int same = SameSize;
    archiveCurveValues(archive, ArcNum, same);
    SameSize = same;
}

void BdSty_PillarSide::SetBoardDim(double length, double width, double thickness) {
    L = length;
    W = width;
    H = thickness;
}

void BdSty_PillarSide::SetValue(double a, double b, double c, double r) {
    this->a = a;
    this->b = b;
    this->c = c;
    this->r = r;
}

void BdSty_PillarSide::GetValue(double& a, double& b, double& c, double& r) const {
    a = this->a;
    b = this->b;
    c = this->c;
    r = this->r;
}

ResbufList BdSty_PillarSide::PreparexData() const { return distances(a, b, c, r); }

bool BdSty_PillarSide::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, a, b, c, r);
}

void BdSty_PillarSide::WriteDataToFile() const {
    store("BdSty_PillarSide", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"r", r});
}

void BdSty_PillarSide::ReadDataFromFile() {
    load("BdSty_PillarSide", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"r", r});
}

void BdSty_PillarSide::Serialize(Archive& archive) { archiveValues(archive, a, b, c, r); }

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

void BdSty_RandomSect::WriteDataToFile() const {
    store("BdSty_RandomSect", Named{"ArcNum", ArcNum}, Named{"SameSize", SameSize},
          Named{"LeftRight", LeftRight}, Named{"UpDown", UpDown}, Named{"Edge1", Edge1});
}

void BdSty_RandomSect::ReadDataFromFile() {
    load("BdSty_RandomSect", Named{"ArcNum", ArcNum}, Named{"SameSize", SameSize},
         Named{"LeftRight", LeftRight}, Named{"UpDown", UpDown}, Named{"Edge1", Edge1});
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
    BdSty_Dwg read;
    read.dwgName = reader.text();
    for (int* option : {&read.dwgOption1, &read.dwgOption2, &read.dwgOption3, &read.dwgOption4})
        *option = reader.integer();
    if (!reader.ok())
        return false;
    dwgName = read.dwgName;
    dwgOption1 = read.dwgOption1;
    dwgOption2 = read.dwgOption2;
    dwgOption3 = read.dwgOption3;
    dwgOption4 = read.dwgOption4;
    return true;
}

void BdSty_Dwg::Serialize(Archive& archive) {
    archiveValues(archive, dwgName, dwgOption1, dwgOption2, dwgOption3, dwgOption4);
}

void HandleGroove::SetGroove(double e, double f, double g, double h, double r, double i, double k) {
    this->e = e;
    this->f = f;
    this->g = g;
    this->h = h;
    this->r = r;
    this->i = i;
    this->j = kGrooveSlotWidth;
    this->k = k;
}

void HandleGroove::GetGroove(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                             double& k) const {
    e = this->e;
    f = this->f;
    g = this->g;
    h = this->h;
    r = this->r;
    i = this->i;
    j = kGrooveSlotWidth;
    k = this->k;
}

void HandleDoorStyle::SetValue(double e, double f, double g, double h, double r, double i, double, double k) {
    SetGroove(e, f, g, h, r, i, k);
}

void HandleDoorStyle::GetValue(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                               double& k) const {
    GetGroove(e, f, g, h, r, i, j, k);
}

ResbufList HandleDoorStyle::PreparexData() const { return distances(e, f, g, h, r, i, j, k); }

bool HandleDoorStyle::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, e, f, g, h, r, i, j, k);
}

void HandleDoorStyle::Serialize(Archive& archive) { archiveValues(archive, e, f, g, h, r, i, j, k); }

namespace {

void storeHandle(const char* section, const HandleGroove& d) {
    store(section, Named{"e", d.e}, Named{"f", d.f}, Named{"g", d.g}, Named{"h", d.h}, Named{"r", d.r},
          Named{"i", d.i}, Named{"j", d.j}, Named{"k", d.k});
}

void loadHandle(const char* section, HandleGroove& d) {
    load(section, Named{"e", d.e}, Named{"f", d.f}, Named{"g", d.g}, Named{"h", d.h}, Named{"r", d.r},
         Named{"i", d.i}, Named{"j", d.j}, Named{"k", d.k});
}

} // namespace

void BdSty_Handle::WriteDataToFile() const { storeHandle("BdSty_Handle", *this); }
void BdSty_Handle::ReadDataFromFile() { loadHandle("BdSty_Handle", *this); }
void BdSty_HandleDown::WriteDataToFile() const { storeHandle("BdSty_HandleDown", *this); }
void BdSty_HandleDown::ReadDataFromFile() { loadHandle("BdSty_HandleDown", *this); }

void BdSty_HwithGlass::SetValue(double a, double b, double c, double d, double e, double f, double g,
                                double h, double r, double i, double, double k) {
    this->a = a;
    this->b = b;
    this->c = c;
    this->d = d;
    SetGroove(e, f, g, h, r, i, k);
}

void BdSty_HwithGlass::GetValue(double& a, double& b, double& c, double& d, double& e, double& f, double& g,
                                double& h, double& r, double& i, double& j, double& k) const {
    a = this->a;
    b = this->b;
    c = this->c;
    d = this->d;
    GetGroove(e, f, g, h, r, i, j, k);
}

ResbufList BdSty_HwithGlass::PreparexData() const { return distances(a, b, c, d, e, f, g, h, r, i, j, k); }

bool BdSty_HwithGlass::ReadxData(XDataReader& reader, Kiv::Board_Style) {
    return readDistances(reader, a, b, c, d, e, f, g, h, r, i, j, k);
}

void BdSty_HwithGlass::WriteDataToFile() const {
    store("BdSty_HwithGlass", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"d", d});
    storeHandle("BdSty_HwithGlass", *this);
}

void BdSty_HwithGlass::ReadDataFromFile() {
    load("BdSty_HwithGlass", Named{"a", a}, Named{"b", b}, Named{"c", c}, Named{"d", d});
    loadHandle("BdSty_HwithGlass", *this);
}

void BdSty_HwithGlass::Serialize(Archive& archive) {
    archiveValues(archive, a, b, c, d, e, f, g, h, r, i, j, k);
}

BoardStyle* tagBoardStyleData::Object(Kiv::Board_Style style) {
    using enum Kiv::Board_Style;
    switch (style) {
    case Rectangle:
        return nullptr;
    case Circle:
        return &circle;
    case OneRadius:
    case FilletRect:
        return &filletRect;
    case BossDesk:
        return &bossDesk;
    case Ellipse:
        return &ellipse;
    case PillarSide:
        return &pillarSide;
    case OldRandom:
    case Random:
        return &random;
    case Handle:
        return &handle;
    case HwithGlass:
        return &hwithGlass;
    case RandomSect:
        return &randomSect;
    case HandleDown:
        return &handleDown;
    case Dwg:
        return &dwg;
    }
    return nullptr;
}

const BoardStyle* tagBoardStyleData::Object(Kiv::Board_Style style) const {
    return const_cast<tagBoardStyleData*>(this)->Object(style);
}

void tagBoardStyleData::SetBoardDim(Kiv::Board_Style style, double& L, double& W, double H) {
    using enum Kiv::Board_Style;
    if (style == Circle) {
        W = L;
        circle.SetBoardDim(L, H);
    } else if (style == BossDesk) {
        auto [c, ang] = std::pair(bossDesk.c, bossDesk.ang);
        auto orSmallest = [](double size) { return size > 0 ? size : 1; };
        double a = orSmallest(W - c * std::cos(radians(ang)));
        double b = orSmallest(L - c * std::sin(radians(ang)) - a * std::cos(radians(ang)));
        bossDesk.SetValue(a, b, c, ang);
        bossDesk.SetBoardDim(H);
        L = bossDesk.L;
        W = bossDesk.W;
    } else if (style == Ellipse) {
        ellipse.SetBoardDim(L, W, H);
    } else if (style == PillarSide) {
        pillarSide.SetBoardDim(L, W, H);
    } else if (style == FilletRect) {
        filletRect.SetBoardDim(L, W, H);
    }
}

void tagBoardStyleData::CopySpecial(Kiv::Board_Style style, const tagBoardStyleData& source) {
    using enum Kiv::Board_Style;
    switch (style) {
    case Circle:
        circle = source.circle;
        break;
    case BossDesk:
        bossDesk = source.bossDesk;
        break;
    case Ellipse:
        ellipse = source.ellipse;
        break;
    case PillarSide:
        pillarSide = source.pillarSide;
        break;
    case Handle:
        handle = source.handle;
        break;
    case HwithGlass:
        hwithGlass = source.hwithGlass;
        break;
    case RandomSect:
        randomSect = source.randomSect;
        break;
    case HandleDown:
        handleDown = source.handleDown;
        break;
    case FilletRect:
        filletRect = source.filletRect;
        break;
    case Random:
        random = source.random;
        break;
    case Dwg:
        dwg = source.dwg;
        break;
    case Rectangle:
    case OneRadius:
    case OldRandom:
        break;
    }
}

void tagBoardStyleData::ReadDataFromFile() {
    for (BoardStyle* style :
         std::initializer_list<BoardStyle*>{&circle, &filletRect, &bossDesk, &ellipse, &random, &pillarSide,
                                            &randomSect, &dwg, &handle, &hwithGlass, &handleDown})
        style->ReadDataFromFile();
}
