#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/matrix.h"

#include <QString>

#include <memory>
#include <optional>

class AcDbEntity;

// Small operations on single entities. An id that is null or can't be opened makes each of them do nothing.

// False, and the entity is dropped, when the drawing doesn't take it.
KIVADD_API bool kiv_addToModelSpace(AcDbObjectId& id, std::unique_ptr<AcDbEntity> entity, bool modelSpace);
KIVADD_API void kiv_DeleteObj(AcDbObjectId& id);

KIVADD_API void kiv_SetObjColor(AcDbObjectId id, int colour);
KIVADD_API void kiv_highlightObj(AcDbObjectId id, bool on);

// The entities stay lit up while this lives.
class KIVADD_API HighlightedEntities {
public:
    explicit HighlightedEntities(AcDbObjectIdArray entities);
    ~HighlightedEntities();
    HighlightedEntities(const HighlightedEntities&) = delete;
    HighlightedEntities& operator=(const HighlightedEntities&) = delete;

private:
    const AcDbObjectIdArray entities;
};

KIVADD_API void kiv_TransformById(AcDbObjectId id, const AcGeMatrix3d& matrix);
KIVADD_API void kiv_TransformArray(const AcDbObjectIdArray& ids, const AcGeMatrix3d& matrix);
KIVADD_API std::optional<Curve> curveOf(AcDbObjectId id); // nothing for an entity that is no curve
KIVADD_API AcGeMatrix3d kiv_GetBlockTransformMatrix(AcDbObjectId reference);
KIVADD_API bool kiv_GetObjectExtentDim(AcDbObjectId id, double& sizeX, double& sizeY, double& sizeZ,
                                       AcGePoint3d& minimum, AcGePoint3d& maximum);

KIVADD_API void kiv_GetColorStr(int colour, QString& text); // the name that the user reads

// A label is extended data that holds nothing but its application's name.
KIVADD_API void kiv_SetObjLabelByAppName(AcDbObjectId id, const QString& application);

// For other modules; nothing here calls these.
KIVADD_API bool kiv_GetObjColor(AcDbObjectId id, int& colour);
KIVADD_API bool kiv_GetObjHandle(AcDbObjectId id, QString& handle);
KIVADD_API void kiv_GetEntityClassName(AcDbObjectId id, QString& className);
KIVADD_API bool kiv_IsLabelObjByAppName(AcDbObjectId id, const QString& application);
