#pragma once

#include "platform/drawing/text_entities.h"

// Measures how far two points lie apart in a given direction, mostly level or upright, and not along the line
// between them.
class AcDbRotatedDimension : public AcDbAlignedDimension {
public:
    KIV_OBJECT(AcDbRotatedDimension, AcDbAlignedDimension)
    bool getGeomExtents(AcDbExtents& extents) const override;
    EntityList explode() const override;

    AcGeVector3d direction() const;
    AcGePoint3d measuredEnd() const; // the second point, brought in line with the first

    double rotation = 0; // of the direction, in radians about the normal
    AcGeVector3d normal{0, 0, 1};

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};
