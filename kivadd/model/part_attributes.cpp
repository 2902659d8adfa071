#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/furniture_part.h"

void FurniturePart::Attribute() {}

void FurniturePart::AttribEditLoop() {}

void FurniturePart::PrepareDataForAttrib(CAttributeDlg&) {}

bool FurniturePart::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void FurniturePart::AttribModify(const QString&) {}

void FurniturePart::AttribCopy(AcDbObjectIdArray&, const QStringList&) {}
