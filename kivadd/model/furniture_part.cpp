#include "kivadd/model/furniture_part.h"

FurniturePart::FurniturePart() = default;

FurniturePart::~FurniturePart() = default;

bool FurniturePart::FromObjectId(AcDbObjectId) { return false; }

bool FurniturePart::FromObjectId(AcDbObjectId, XDataReader&) { return false; }

bool FurniturePart::ReadFurniturePartxData(XDataReader&) { return false; }

ResbufList FurniturePart::PrepareXData() const { return {}; }

bool FurniturePart::setXData(const ResbufList&) { return false; }

bool FurniturePart::MakeEntity() { return false; }

bool FurniturePart::Rebuild() { return false; }

bool FurniturePart::RebuildData() { return Rebuild(); }

bool FurniturePart::SetName(const QString& text, bool rebuild) {
    name = text.left(NameWidth);
    if (rebuild)
        RebuildData();
    return true;
}

bool FurniturePart::SetPartNo(const QString& text, bool rebuild) {
    partNo = text.left(NameWidth);
    if (rebuild)
        RebuildData();
    return true;
}

QString FurniturePart::GetPartHandle() const { return {}; }

int FurniturePart::colorIndex() const { return 0; }

QString FurniturePart::Layer() const { return {}; }

AcDb::Visibility FurniturePart::visibility() const { return AcDb::kInvisible; }

bool FurniturePart::IsMirrored() const { return false; }

bool FurniturePart::setVisibility(AcDb::Visibility) { return false; }

bool FurniturePart::setColorIndex(int) { return false; }

bool FurniturePart::setLayer(const QString&) { return false; }

bool FurniturePart::highlight() const { return false; }

bool FurniturePart::unhighlight() const { return false; }

bool FurniturePart::ModifyPartName() { return false; }

bool FurniturePart::ModifyPartNo() { return false; }

bool FurniturePart::ModifyColor() { return false; }

bool FurniturePart::ModifyLayer() { return false; }
