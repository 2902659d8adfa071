#include "kivadd/model/primitive.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr int kColour = 2;
constexpr int kRecordVersion = 1;

// Around the primitive's own origin.
std::unique_ptr<AcDb3dSolid> makeSolid(const KivPrimitive& p) {
    std::unique_ptr<AcDb3dSolid> solid;
    if (p.kind == KivPrimitive::Extrusion) {
        if (p.baseLine)
            kiv_MakeExtrude(*AcDbCurve::create(*p.baseLine), p.height, p.taperAngle, "0", 0, solid);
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

KivPrimitive::KivPrimitive(const KivPrimitive& other) : KivPrimitive() { *this = other; }

KivPrimitive& KivPrimitive::operator=(const KivPrimitive& other) {
    name = other.name;
    partNo = other.partNo;
    kindText = other.kindText;
    PrimitiveDesign::operator=(other);
    return *this;
}

AcGeMatrix3d PrimitiveDesign::toWorld() const {
    const AcGeMatrix3d place = kiv_GetUcsMatrix(p0, p1, p2);
    const bool mirrored = (p3 - p0).dotProduct(place.axis(2)) < 0;
    return mirrored ? place * AcGeMatrix3d::mirroring({}, AcGeVector3d::kZAxis) : place;
}

std::unique_ptr<AcDb3dSolid> KivPrimitive::MakePrimitive() const {
    auto solid = makeSolid(*this);
    return solid && solid->transformBy(toWorld()) ? std::move(solid) : nullptr;
}

void KivPrimitive::GetBaseLineId() {
    if (kind == Extrusion)
        baseLine = keptLine(id, 1);
}

void KivPrimitive::exchange(ItemExchange& items) {
    items.passing(kRecordVersion);
    items(kind, operation, p0, p1, p2, p3, boxLength, boxWidth, height);
    items.as(XCode::Real, taperAngle);
    items(radius, baseLinePosition);
}

ResbufList KivPrimitive::PrexData() const {
    ResbufList list;
    storeItems(list, *this);
    return list;
}

bool KivPrimitive::ReadxData(XDataReader& list) { return takeItems(list, *this); }

bool KivPrimitive::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list) || list.atEnd())
        return false;
    list.text(); // class name
    const bool done = ReadxData(list);
    GetBaseLineId();
    return done;
}

ResbufList KivPrimitive::PrepareXData() const {
    ResbufList list = FurniturePart::PrepareXData();
    list.emplace_back(XCode::Text, "KivPrimitive");
    storeItems(list, *this);
    return list;
}

void KivPrimitive::PrepareObject() {
    if (auto solid = MakePrimitive()) {
        solid->setColorIndex(kColour);
        entities.push_back(std::move(solid));
    }
    if (baseLine)
        keep(*baseLine);
}

std::vector<AttributeRow> KivPrimitive::attributeRows() {
    std::vector<AttributeRow> rows{{kPartNameRow, name, "DDD"}};
    const auto add = [&](const QString& label, double& size, double unit = 1) {
        const auto change = [=, this, &size] {
            double wanted = size / unit;
            if (!askNumber(label, label, wanted, 6))
                return;
            const double before = std::exchange(size, wanted * unit);
            if (!Rebuild())
                size = before;
        };
        rows.push_back({label, kiv_FtoS(size / unit, 1), "EDD", change});
    };
    if (kind == Box) {
        add("長度", boxLength);
        add("寬度", boxWidth);
    }
    if (kind == Sphere || kind == Cylinder)
        add("半徑", radius);
    if (kind != Sphere)
        add("高度", height);
    if (kind == Extrusion)
        add("拉伸角度", taperAngle, std::numbers::pi / 180);
    return rows;
}
