#include "kivadd/model/primitive.h"

#include "kivadd/model/attribute_editor.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kDegree = std::numbers::pi / 180;
constexpr int kColour = 2;
constexpr int kRecordVersion = 1;

// The sizes that the attribute editor shows, each for the kinds that have it.
struct Size {
    const char* label;
    double KivPrimitive::*value;
    std::initializer_list<KivPrimitive::Kind> kinds;
    double unit = 1;
};
const Size kSizes[] = {
    {"長度", &KivPrimitive::boxLength, {KivPrimitive::Box}},
    {"寬度", &KivPrimitive::boxWidth, {KivPrimitive::Box}},
    {"半徑", &KivPrimitive::radius, {KivPrimitive::Sphere, KivPrimitive::Cylinder}},
    {"高度", &KivPrimitive::height, {KivPrimitive::Extrusion, KivPrimitive::Box, KivPrimitive::Cylinder}},
    {"拉伸角度", &KivPrimitive::taperAngle, {KivPrimitive::Extrusion}, kDegree},
};

// Around the primitive's own origin.
std::unique_ptr<AcDb3dSolid> makeSolid(const KivPrimitive& p) {
    std::unique_ptr<AcDb3dSolid> solid;
    if (p.kind == KivPrimitive::Extrusion) {
        const AcDbObjectPointer<AcDbCurve> outline(p.baseLine);
        if (outline)
            kiv_MakeExtrude(*outline, p.height, p.taperAngle, "0", 0, solid);
        return solid;
    }
    solid = std::make_unique<AcDb3dSolid>();
    solid->setLayer("0");
    solid->setColorIndex(0);
    const bool made = p.kind == KivPrimitive::Sphere     ? solid->createSphere(p.radius)
                      : p.kind == KivPrimitive::Box      ? solid->createBox(p.boxLength, p.boxWidth, p.height)
                      : p.kind == KivPrimitive::Cylinder ? solid->createCylinder(p.height, p.radius)
                                                         : false;
    return made ? std::move(solid) : nullptr;
}

} // namespace

KivPrimitive::KivPrimitive() { name = kindText = "家具基本體素"; }

KivPrimitive::KivPrimitive(const KivPrimitive& other) : FurniturePart() { *this = other; }

KivPrimitive& KivPrimitive::operator=(const KivPrimitive& other) {
    name = other.name;
    partNo = other.partNo;
    kindText = other.kindText;
    PrimitiveDesign::operator=(other);
    return *this;
}

std::unique_ptr<AcDb3dSolid> KivPrimitive::MakePrimitive() const {
    auto solid = makeSolid(*this);
    AcGeMatrix3d toWorld = kiv_GetUcsMatrix(p0, p1, p2);
    const bool mirrored = (p3 - p0).dotProduct(toWorld.axis(2)) < 0;
    if (mirrored)
        toWorld = toWorld * AcGeMatrix3d::mirroring({}, AcGeVector3d::kZAxis);
    return solid && solid->transformBy(toWorld) ? std::move(solid) : nullptr;
}

void KivPrimitive::GetBaseLineId() {
    if (kind == Extrusion && !id.isNull())
        baseLine = ExtractKeptLine(id, 1);
}

ResbufList KivPrimitive::PrexData() const {
    return {{XCode::Short, kRecordVersion},  {XCode::Short, kind},         {XCode::Short, operation},
            {XCode::WorldPoint, p0},         {XCode::WorldPoint, p1},      {XCode::WorldPoint, p2},
            {XCode::WorldPoint, p3},         {XCode::Distance, boxLength}, {XCode::Distance, boxWidth},
            {XCode::Distance, height},       {XCode::Real, taperAngle},    {XCode::Distance, radius},
            {XCode::Short, baseLinePosition}};
}

bool KivPrimitive::ReadxData(XDataReader& list) {
    list.integer(); // version
    kind = list.integer();
    operation = list.integer();
    for (AcGePoint3d* point : {&p0, &p1, &p2, &p3})
        *point = list.point();
    for (double* size : {&boxLength, &boxWidth, &height})
        *size = list.real(XCode::Distance);
    taperAngle = list.real();
    radius = list.real(XCode::Distance);
    baseLinePosition = list.integer();
    return list.ok();
}

bool KivPrimitive::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list) || list.atEnd())
        return false;
    list.text(); // class name
    return ReadxData(list);
}

ResbufList KivPrimitive::PrepareXData() const {
    ResbufList list = FurniturePart::PrepareXData();
    const ResbufList record = PrexData();
    list.emplace_back(XCode::Text, "KivPrimitive");
    list.insert(list.end(), record.begin(), record.end());
    return list;
}

void KivPrimitive::PrepareObject() {
    GetBaseLineId();
    if (auto solid = MakePrimitive()) {
        solid->setColorIndex(kColour);
        entities.push_back(std::move(solid));
    }
    if (kind != Extrusion)
        return;
    kiv_SetObjLayer(baseLine, "Hidden", true);
    keep(baseLine, id.isNull());
}

bool KivPrimitive::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    rows << "零件名稱\t" + name;
    flags << "DDD";
    for (const Size& size : kSizes) {
        if (std::ranges::find(size.kinds, kind) == size.kinds.end())
            continue;
        rows << QString::fromUtf8(size.label) + '\t' + kiv_FtoS(this->*size.value / size.unit, 1);
        flags << "EDD";
    }
    return true;
}

void KivPrimitive::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    for (const Size& size : kSizes) {
        double& value = this->*size.value;
        double wanted = value / size.unit;
        if (label != QString::fromUtf8(size.label) || !askNumber(label, label, wanted, 6))
            continue;
        const double before = std::exchange(value, wanted * size.unit);
        if (!Rebuild())
            value = before;
    }
}
