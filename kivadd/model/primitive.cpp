#include "kivadd/model/primitive.h"
#include "platform/solids/solids.h"

KivPrimitive::KivPrimitive() { name = kindText = "家具基本體素"; }

KivPrimitive::KivPrimitive(const KivPrimitive& other) : FurniturePart() { *this = other; }

KivPrimitive& KivPrimitive::operator=(const KivPrimitive& other) {
    name = other.name;
    partNo = other.partNo;
    kindText = other.kindText;
    kind = other.kind;
    operation = other.operation;
    baseLine = other.baseLine;
    baseLinePosition = other.baseLinePosition;
    p0 = other.p0;
    p1 = other.p1;
    p2 = other.p2;
    p3 = other.p3;
    boxLength = other.boxLength;
    boxWidth = other.boxWidth;
    radius = other.radius;
    height = other.height;
    taperAngle = other.taperAngle;
    return *this;
}

std::unique_ptr<AcDb3dSolid> KivPrimitive::MakePrimitive() const { return {}; }

void KivPrimitive::GetBaseLineId() {}

ResbufList KivPrimitive::PrexData() const { return {}; }

bool KivPrimitive::ReadxData(XDataReader&) { return false; }

bool KivPrimitive::FromObjectId(AcDbObjectId) { return false; }

ResbufList KivPrimitive::PrepareXData() const { return {}; }

void KivPrimitive::PrepareObject() {}

bool KivPrimitive::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void KivPrimitive::AttribModify(const QString&) {}
