#pragma once

// Each kind of entity as drawing files hold it.

#include "platform/drawing/entity.h"
#include "platform/dxf/dxf_fields.h"

struct DxfEntityKind {
    const RuntimeClass& (*runtimeClass)();
    const char* dxfName;
    std::unique_ptr<AcDbEntity> (*make)();
    void (*exchange)(DxfFields& fields, AcDbEntity& entity);
    void (*exchangeParts)(DxfFields& fields, AcDbEntity& entity); // objects behind it: vertices, attributes
};

const DxfEntityKind* dxfKindOf(const AcDbEntity& entity); // null for solids, which files hold in another way
const DxfEntityKind* dxfKindOf(std::string_view dxfName, const std::vector<DxfGroup>& groups); // never null

// What others have left without a name
inline const QString kNamelessBlock = QStringLiteral("*U00");

// What all objects have: the fields of every entity, and extended data.
struct DxfAccess {
    static void exchangeCommon(DxfFields& fields, AcDbEntity& entity);
    static void writeXData(std::string& out, const ResbufList& list);
    static void writeXData(std::string& out, const AcDbObject& object);
    static void readXData(DxfFields& fields, AcDbObject& object);
    static ResbufList takeXData(AcDbObject& object, const QString& application); // out of the object
    static void transformShape(AcDbEntity& entity, const AcGeMatrix3d& matrix);  // and not its data
};
