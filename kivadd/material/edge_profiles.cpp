/*
 * Keeps the sizes of the edge profiles, fits them to a board and stores them. SetValue takes
 * values unchecked; AssertDataValid later corrects them against the board's T, and the queries for
 * width and height call it first, so asking can change the object. Values are stored in two ways:
 * as a list, written by PreparexData and read by ReadxData in the same order, and through
 * Serialize, which serves both directions. Comparisons allow a tiny difference in sizes and leave
 * out the spare value.
 */
#include "kivadd/material/edge_profiles.h"

#include <cmath>
#include <numbers>

#include "platform/drawing/curve_entities.h"
#include "platform/editor/archive.h"

// The sizes of the profiles: how they are corrected against the board, stored and compared. The sections are
// drawn in edge_sections.cpp.

namespace {

// An absolute margin, not a share of the size: it absorbs rounding in sizes that went through
// arithmetic or storage.
constexpr double kSame = 1e-10;
// Goes in front of what Serialize stores. It is separate from the version handed to ReadxData,
// where lists above 1 already have a different layout.
constexpr int kArchiveVersion = 1;
constexpr int kCentredBit = 1;
constexpr int kGrooveBit = 2;

bool same(double a, double b) { return std::abs(a - b) < kSame; }
bool isZero(double a) { return same(a, 0); }

// Packs two flags into one stored number: both set give 1 | 2 = 3, a groove alone gives 2.
// SetValue takes them apart with the same bits.
int modeOf(bool centred, bool groove) { return (centred ? kCentredBit : 0) | (groove ? kGrooveBit : 0); }

// Lists of the first layout had no spare value.
double readSpare(XDataReader& p, int version, double before) {
    return version > 1 ? p.real(XCode::Distance) : before;
}

} // namespace

// The texts stand in the order of the kind numbers. A number outside the range gets the name of
// kSealOneRound instead of reading past the array.
QString SealKindName(int kind) {
    static constexpr const char* names[kSealKindCount] = {"無封邊", "單邊倒圓", "雙邊倒圓", "半圓形",
                                                          "鴨嘴形", "三角形",   "封邊線條", "自定義"};
    return names[kind >= 0 && kind < kSealKindCount ? kind : kSealOneRound];
}

// The base profile has no line, nothing to correct and nothing to store. Its ReadxData takes no
// item from the list and just reports whether reading has gone well so far.
std::unique_ptr<AcDbPolyline> SealEdge::GetEdgeLinePtr(double, int) { return nullptr; }
void SealEdge::AssertDataValid(double) {}
ResbufList SealEdge::PreparexData() const { return {}; }
bool SealEdge::ReadxData(XDataReader& p, int) { return p.ok(); }
void SealEdge::Serialize(Archive&) {}

// The correction comes first, so a profile that follows the board returns T and not an outdated
// height. The parameter H hides the member, hence this->H.
void SealEdge::GetSealHeight(double T, double& H) {
    AssertDataValid(T);
    H = this->H;
}

// Returns the stored width. Several profiles below have their own version, because their width
// follows from a radius or an angle.
void SealEdge::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = width;
}

// One corner rounded

void SealStyle1::SetValue(double R, double H, bool sameHeight, int mode, bool direction, double spare) {
    this->R = R;
    this->H = H;
    this->sameHeight = sameHeight;
    // Each bit turns into a bool, and any bit of mode other than these two is dropped.
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
    this->direction = direction;
    this->spare = spare;
}

void SealStyle1::GetValue(double& R, double& H, bool& sameHeight, int& mode, bool& direction,
                          double& spare) const {
    R = this->R;
    H = this->H;
    sameHeight = this->sameHeight;
    mode = modeOf(centred, groove);
    direction = this->direction;
    spare = this->spare;
}

// H is settled before R, because R may not exceed it. With T = 18, H = 0 and R = 25, H becomes 18
// and then R becomes 18; an R of 5 would stay.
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

// The order is the stored format and has to match ReadxData item by item. The leading zero fills
// the place where SealStyle6 keeps its width. The sizes go out as they stand, without being fitted
// to a board.
ResbufList SealStyle1::PreparexData() const {
    return {{XCode::Distance, 0.0},   {XCode::Distance, spare},   {XCode::Distance, R},
            {XCode::Distance, H},     {XCode::Short, sameHeight}, {XCode::Short, modeOf(centred, groove)},
            {XCode::Short, direction}};
}

// Reads into locals and takes them over only if the whole list was good, so a broken list leaves
// the profile as it was. The first item is read merely to step past it.
bool SealStyle1::ReadxData(XDataReader& p, int version) {
    p.real(XCode::Distance);
    const double spare = readSpare(p, version, 0);
    const double R = p.real(XCode::Distance);
    const double H = p.real(XCode::Distance);
    const bool sameHeight = p.flag();
    const int mode = p.integer();
    const bool direction = p.flag();
    if (p.ok())
        SetValue(R, H, sameHeight, mode, direction, spare);
    return p.ok();
}

void SealStyle1::Serialize(Archive& ar) {
    // The flags travel as one number. When the archive is being read, mode is overwritten by the
    // line below and has to be unpacked afterwards; when it is being written, the unpacking gives
    // back the same flags.
    int version = kArchiveVersion, mode = modeOf(centred, groove);
    ar& version& width& spare& R& H& sameHeight& mode& direction;
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

// The stored width and the spare value do not count: two profiles with equal rounding are equal
// even if these differ.
bool SealStyle1::operator==(const SealStyle1& other) const {
    return same(R, other.R) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred && groove == other.groove;
}

// Both corners rounded

void SealStyle2::SetValue(double R1, double R2, double H, bool sameHeight, int mode, bool direction,
                          double spare) {
    this->R1 = R1;
    this->R2 = R2;
    this->H = H;
    this->sameHeight = sameHeight;
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
    this->direction = direction;
    this->spare = spare;
}

void SealStyle2::GetValue(double& R1, double& R2, double& H, bool& sameHeight, int& mode, bool& direction,
                          double& spare) const {
    R1 = this->R1;
    R2 = this->R2;
    H = this->H;
    sameHeight = this->sameHeight;
    mode = modeOf(centred, groove);
    direction = this->direction;
    spare = this->spare;
}

void SealStyle2::AssertDataValid(double T) {
    R1 = std::max(R1, 0.0);
    R2 = std::max(R2, 0.0);
    if (sameHeight || H <= 0)
        H = T;
    // Radii that do not fit together are both replaced by half the height, and their proportion is
    // lost. With H = 18, radii of 12 and 8 add up to 20 and become 9 and 9.
    if (R1 + R2 > H)
        R1 = R2 = H / 2;
    // One radius may be zero, which leaves that corner square, but not both. In that case the
    // first becomes H / 2 and the second stays zero.
    if (isZero(R1) && isZero(R2))
        R1 = H / 2;
}

void SealStyle2::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    // The larger rounding reaches further in from the edge and so decides the width.
    W = std::max(R1, R2);
}

ResbufList SealStyle2::PreparexData() const {
    return {{XCode::Distance, 0.0},
            {XCode::Distance, spare},
            {XCode::Distance, R1},
            {XCode::Distance, R2},
            {XCode::Distance, H},
            {XCode::Short, sameHeight},
            {XCode::Short, modeOf(centred, groove)},
            {XCode::Short, direction}};
}

bool SealStyle2::ReadxData(XDataReader& p, int version) {
    p.real(XCode::Distance);
    const double spare = readSpare(p, version, 0);
    const double R1 = p.real(XCode::Distance);
    // Lists of version 1 hold a single radius, which then applies to both corners. Reading a
    // second one there would take the height for a radius.
    const double R2 = version > 1 ? p.real(XCode::Distance) : R1;
    const double H = p.real(XCode::Distance);
    const bool sameHeight = p.flag();
    const int mode = p.integer();
    const bool direction = p.flag();
    if (p.ok())
        SetValue(R1, R2, H, sameHeight, mode, direction, spare);
    return p.ok();
}

// Both radii are stored whatever the version. As in SealStyle1, mode must be unpacked after the
// archive has passed over it.
void SealStyle2::Serialize(Archive& ar) {
    int version = kArchiveVersion, mode = modeOf(centred, groove);
    ar& version& width& spare& R1& R2& H& sameHeight& mode& direction;
    centred = mode & kCentredBit;
    groove = mode & kGrooveBit;
}

bool SealStyle2::operator==(const SealStyle2& other) const {
    return same(R1, other.R1) && same(R2, other.R2) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred && groove == other.groove;
}

// Half circle

void SealStyle3::SetValue(double R, bool sameHeight, bool centred, bool direction, double spare) {
    this->R = R;
    // The height of a half circle always comes from its radius. That is why H is neither asked for
    // nor stored nor compared in this profile.
    H = 2 * R;
    this->sameHeight = sameHeight;
    this->centred = centred;
    this->direction = direction;
    this->spare = spare;
}

void SealStyle3::GetValue(double& R, bool& sameHeight, bool& centred, bool& direction, double& spare) const {
    R = this->R;
    sameHeight = this->sameHeight;
    centred = this->centred;
    direction = this->direction;
    spare = this->spare;
}

// With sameHeight and T = 18 the radius becomes 9 and the height 18. Without sameHeight a positive
// radius is kept, and H is again set to twice its value.
void SealStyle3::AssertDataValid(double T) {
    if (sameHeight || R <= 0)
        R = T / 2;
    H = 2 * R;
}

void SealStyle3::GetSealWidth(double T, double& W) {
    AssertDataValid(T);
    W = R;
}

ResbufList SealStyle3::PreparexData() const {
    return {{XCode::Distance, 0.0},     {XCode::Distance, spare}, {XCode::Distance, R},
            {XCode::Short, sameHeight}, {XCode::Short, centred},  {XCode::Short, direction}};
}

// Fills a copy and takes it over only when the whole list was good. A list without a spare value
// keeps the present one, where SealStyle1 and SealStyle2 set it to 0. H is not in the list and
// follows from R when AssertDataValid next runs.
bool SealStyle3::ReadxData(XDataReader& p, int version) {
    SealStyle3 read = *this;
    p.real(XCode::Distance);
    read.spare = readSpare(p, version, spare);
    read.R = p.real(XCode::Distance);
    read.sameHeight = p.flag();
    read.centred = p.flag();
    read.direction = p.flag();
    if (p.ok())
        *this = read;
    return p.ok();
}

void SealStyle3::Serialize(Archive& ar) {
    int version = kArchiveVersion;
    ar& version& width& spare& R& sameHeight& centred& direction;
}

bool SealStyle3::operator==(const SealStyle3& other) const {
    return same(R, other.R) && sameHeight == other.sameHeight && direction == other.direction &&
           centred == other.centred;
}

// Duck bill

void SealStyle4::SetValue(double R1, double R2, double Ang, double H, bool sameHeight, bool centred,
                          bool direction, double spare) {
    this->R1 = R1;
    this->R2 = R2;
    this->Ang = Ang;
    this->H = H;
    this->sameHeight = sameHeight;
    this->centred = centred;
    this->direction = direction;
    this->spare = spare;
}

void SealStyle4::GetValue(double& R1, double& R2, double& Ang, double& H, bool& sameHeight, bool& centred,
                          bool& direction, double& spare) const {
    R1 = this->R1;
    R2 = this->R2;
    Ang = this->Ang;
    H = this->H;
    sameHeight = this->sameHeight;
    centred = this->centred;
    direction = this->direction;
    spare = this->spare;
}

// H comes first, since the limit of R2 depends on it. With T = 18 and sameHeight, an R2 of 12
// exceeds 9 and becomes 18 / 2 - 1 = 8, while 9 itself stays. Angles are in degrees: 85 becomes
// 80, and anything below 1 becomes 10.
void SealStyle4::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
    if (R1 <= 0)
        R1 = 40;
    if (R2 <= 0 || R2 > H / 2)
        R2 = H / 2 - 1;
    if (Ang > 80)
        Ang = 80;
    if (Ang < 1)
        Ang = 10;
}

ResbufList SealStyle4::PreparexData() const {
    return {{XCode::Distance, 0.0},     {XCode::Distance, spare}, {XCode::Distance, R1},
            {XCode::Distance, R2},      {XCode::Distance, Ang},   {XCode::Distance, H},
            {XCode::Short, sameHeight}, {XCode::Short, centred},  {XCode::Short, direction}};
}

bool SealStyle4::ReadxData(XDataReader& p, int version) {
    SealStyle4 read = *this;
    p.real(XCode::Distance);
    read.spare = readSpare(p, version, spare);
    // Each pass takes one item from the list, so the order inside the braces is the stored order
    // and must agree with PreparexData. The same holds for the flags below.
    for (double* value : {&read.R1, &read.R2, &read.Ang, &read.H})
        *value = p.real(XCode::Distance);
    for (bool* value : {&read.sameHeight, &read.centred, &read.direction})
        *value = p.flag();
    if (p.ok())
        *this = read;
    return p.ok();
}

void SealStyle4::Serialize(Archive& ar) {
    int version = kArchiveVersion;
    ar& version& width& spare& R1& R2& Ang& H& sameHeight& centred& direction;
}

bool SealStyle4::operator==(const SealStyle4& other) const {
    return same(R1, other.R1) && same(R2, other.R2) && same(Ang, other.Ang) && same(H, other.H) &&
           sameHeight == other.sameHeight && direction == other.direction && centred == other.centred;
}

// Triangle

void SealStyle5::SetValue(double Ang, double H, bool sameHeight, bool centred, bool direction, double spare) {
    this->Ang = Ang;
    this->H = H;
    this->sameHeight = sameHeight;
    this->centred = centred;
    this->direction = direction;
    this->spare = spare;
}

void SealStyle5::GetValue(double& Ang, double& H, bool& sameHeight, bool& centred, bool& direction,
                          double& spare) const {
    Ang = this->Ang;
    H = this->H;
    sameHeight = this->sameHeight;
    centred = this->centred;
    direction = this->direction;
    spare = this->spare;
}

// Angles from 1 to 89 degrees are kept; larger ones become 80 and smaller ones 10. This keeps the
// tangent in GetSealWidth away from zero, by which it would divide, and from its pole at 90
// degrees.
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
    // The width is the side next to the angle in a right triangle of height H. With H = 18, 45
    // degrees give a width of 18 and 60 degrees about 10.4.
    W = H / std::tan(Ang * std::numbers::pi / 180);
}

// Two radii, which a triangle doesn't have, keep their places in what is stored.

ResbufList SealStyle5::PreparexData() const {
    return {{XCode::Distance, 0.0},     {XCode::Distance, spare}, {XCode::Distance, 0.0},
            {XCode::Distance, 0.0},     {XCode::Distance, Ang},   {XCode::Distance, H},
            {XCode::Short, sameHeight}, {XCode::Short, centred},  {XCode::Short, direction}};
}

bool SealStyle5::ReadxData(XDataReader& p, int version) {
    SealStyle5 read = *this;
    double radius;
    p.real(XCode::Distance);
    read.spare = readSpare(p, version, spare);
    // Both radii go into the same variable and are dropped; they are read just to reach the angle
    // behind them.
    for (double* value : {&radius, &radius, &read.Ang, &read.H})
        *value = p.real(XCode::Distance);
    for (bool* value : {&read.sameHeight, &read.centred, &read.direction})
        *value = p.flag();
    if (p.ok())
        *this = read;
    return p.ok();
}

void SealStyle5::Serialize(Archive& ar) {
    int version = kArchiveVersion;
    // Stand in for the two radii, so that the archive has the same layout as that of SealStyle4.
    // Zeros are written, and whatever is read into them is ignored.
    double radius1 = 0, radius2 = 0;
    ar& version& width& spare& radius1& radius2& Ang& H& sameHeight& centred& direction;
}

bool SealStyle5::operator==(const SealStyle5& other) const {
    return same(Ang, other.Ang) && same(H, other.H) && sameHeight == other.sameHeight &&
           direction == other.direction && centred == other.centred;
}

// Moulding strip

void SealStyle6::SetValue(double width, double H, bool sameHeight, bool centred, double spare) {
    this->width = width;
    this->H = H;
    this->sameHeight = sameHeight;
    this->centred = centred;
    this->spare = spare;
}

void SealStyle6::GetValue(double& width, double& H, bool& sameHeight, bool& centred, double& spare) const {
    width = this->width;
    H = this->H;
    sameHeight = this->sameHeight;
    centred = this->centred;
    spare = this->spare;
}

// Fits the height alone. The width of a strip is a size of its own, and no correction derives it
// from the board.
void SealStyle6::AssertDataValid(double T) {
    if (sameHeight || H <= 0)
        H = T;
}

// Here the first item carries the real width, where the other profiles put a zero. There is no
// item for a direction, so ReadxData reads two flags and not three.
ResbufList SealStyle6::PreparexData() const {
    return {{XCode::Distance, width},
            {XCode::Distance, spare},
            {XCode::Distance, H},
            {XCode::Short, sameHeight},
            {XCode::Short, centred}};
}

bool SealStyle6::ReadxData(XDataReader& p, int version) {
    // Returns before taking any item, so the profile keeps its present values and the reader its
    // place.
    if (version == 1) // strips were not stored yet
        return p.ok();
    SealStyle6 read = *this;
    for (double* value : {&read.width, &read.spare, &read.H})
        *value = p.real(XCode::Distance);
    read.sameHeight = p.flag();
    read.centred = p.flag();
    if (p.ok())
        *this = read;
    return p.ok();
}

void SealStyle6::Serialize(Archive& ar) {
    int version = kArchiveVersion;
    ar& version& width& spare& H& sameHeight& centred;
}

// Unlike in the other profiles the width is compared, because here it is given and not derived.
bool SealStyle6::operator==(const SealStyle6& other) const {
    return same(width, other.width) && same(H, other.H) && sameHeight == other.sameHeight &&
           centred == other.centred;
}

// Custom section

void SealStyle7::SetValue(double H, int sizeMode, bool centred, bool direction, bool leftRight,
                          unsigned arcDivisions) {
    this->H = H;
    this->sizeMode = sizeMode;
    this->centred = centred;
    this->direction = direction;
    this->leftRight = leftRight;
    this->arcDivisions = arcDivisions;
}

void SealStyle7::GetValue(double& H, int& sizeMode, bool& centred, bool& direction, bool& leftRight,
                          unsigned& arcDivisions) const {
    H = this->H;
    sizeMode = this->sizeMode;
    centred = this->centred;
    direction = this->direction;
    leftRight = this->leftRight;
    arcDivisions = this->arcDivisions;
}

// The id of the outline and its flag are neither written by PreparexData or Serialize nor
// compared, so whoever restores a profile has to set them again.
void SealStyle7::SetOldEdgeId(AcDbObjectId id, bool inBlock) {
    outline = id;
    this->inBlock = inBlock;
}

void SealStyle7::GetOldEdgeId(AcDbObjectId& id, bool& inBlock) const {
    id = outline;
    inBlock = this->inBlock;
}

ResbufList SealStyle7::PreparexData() const {
    return {{XCode::Distance, 0.0},           {XCode::Short, noBasePoint}, {XCode::Point, basePoint},
            {XCode::Short, entityPosition},   {XCode::Distance, H},        {XCode::Short, sizeMode},
            {XCode::Short, centred},          {XCode::Short, direction},   {XCode::Short, leftRight},
            {XCode::Short, int(arcDivisions)}};
}

bool SealStyle7::ReadxData(XDataReader& p, int version) {
    SealStyle7 read = *this;
    p.real(XCode::Distance);
    // Lists of version 1 lack these three items, and the copy then keeps the values that the
    // profile has now.
    if (version > 1) {
        read.noBasePoint = p.flag();
        read.basePoint = p.point(XCode::Point);
        read.entityPosition = p.integer();
    }
    read.H = p.real(XCode::Distance);
    read.sizeMode = p.integer();
    for (bool* value : {&read.centred, &read.direction, &read.leftRight})
        *value = p.flag();
    const int divisions = p.integer();
    // Tested while the number still has its sign: as an unsigned 32-bit number, -1 would turn into
    // 4294967295 divisions. Failing the reader also keeps the copy from being taken over below.
    if (divisions < 0)
        p.fail();
    read.arcDivisions = unsigned(divisions);
    if (p.ok())
        *this = read;
    return p.ok();
}

void SealStyle7::Serialize(Archive& ar) {
    // The number of divisions passes through a signed variable, so that a negative one in the
    // archive can be recognised after reading, before it is converted.
    int version = kArchiveVersion, divisions = int(arcDivisions);
    // Holds the place of a text at the end of the layout: an empty one is written, and one that is
    // read is dropped. Taking it out would shift whatever follows in the archive.
    QString unused;
    ar& version& width& noBasePoint& basePoint& entityPosition& H& sizeMode& centred& direction& leftRight&
        divisions& unused;
    if (divisions < 0)
        ar.fail();
    else
        arcDivisions = unsigned(divisions);
}

// The base points matter only when they are in use: if both profiles have noBasePoint set,
// differing points are ignored.
bool SealStyle7::operator==(const SealStyle7& other) const {
    return same(H, other.H) && sizeMode == other.sizeMode && centred == other.centred &&
           direction == other.direction && leftRight == other.leftRight &&
           entityPosition == other.entityPosition && noBasePoint == other.noBasePoint &&
           (noBasePoint || basePoint == other.basePoint);
}
