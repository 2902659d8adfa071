#pragma once

#include "platform/drawing/entity.h"

namespace AcDb {
enum TextHorzMode : int { kTextLeft, kTextCenter, kTextRight, kTextAlign, kTextMid, kTextFit };
enum TextVertMode : int { kTextBase, kTextBottom, kTextVertMid, kTextTop };
} // namespace AcDb

class AcDbPoint : public AcDbEntity {
public:
    KIV_OBJECT(AcDbPoint, AcDbEntity)
    AcDbPoint() = default;
    explicit AcDbPoint(const AcGePoint3d& position) : position(position) {}
    bool getGeomExtents(AcDbExtents& extents) const override;

    AcGePoint3d position;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

class AcDbText : public AcDbEntity {
public:
    KIV_OBJECT(AcDbText, AcDbEntity)
    bool getGeomExtents(AcDbExtents& extents) const override;

    // Left and base: the text stands at its position. Otherwise at its alignment point.
    bool isDefaultAlignment() const {
        return horizontalMode == AcDb::kTextLeft && verticalMode == AcDb::kTextBase;
    }

    QString textString;
    QString textStyle = QStringLiteral("Standard");
    AcGePoint3d position, alignmentPoint;
    AcGeVector3d normal{0, 0, 1};
    double height = 2.5;
    double widthFactor = 1; // of the letters, beside their usual width
    double rotation = 0;
    AcDb::TextHorzMode horizontalMode = AcDb::kTextLeft;
    AcDb::TextVertMode verticalMode = AcDb::kTextBase;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// A text with a tag, kept with a block reference.
class AcDbAttribute : public AcDbText {
public:
    KIV_OBJECT(AcDbAttribute, AcDbText)
    QString tag;
    int fieldLength = 0;
    bool invisible = false;
};

// Stands in a block and says which attributes its references get; textString is the default text.
class AcDbAttributeDefinition : public AcDbText {
public:
    KIV_OBJECT(AcDbAttributeDefinition, AcDbText)
    QString tag, prompt;
    int fieldLength = 0;
    bool invisible = false, constant = false, verifiable = false, preset = false;
};

class AcDbFace : public AcDbEntity {
public:
    KIV_OBJECT(AcDbFace, AcDbEntity)
    bool getGeomExtents(AcDbExtents& extents) const override;

    AcGePoint3d vertices[4];
    int hiddenEdges = 0; // a bit for each, which only other programs heed

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// Dimensions draw themselves by explode(): lines, arrows and the text as their style wants them.
class AcDbAlignedDimension : public AcDbEntity {
public:
    KIV_OBJECT(AcDbAlignedDimension, AcDbEntity)
    bool getGeomExtents(AcDbExtents& extents) const override;
    std::vector<std::unique_ptr<AcDbEntity>> explode() const override;

    AcGePoint3d xLine1Point, xLine2Point, dimLinePoint;
    AcGePoint3d textPosition;
    bool ownTextPosition = false; // otherwise the style places the text
    QString dimensionText;        // empty: the measured length
    AcDbObjectId dimensionStyle;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

class AcDbRadialDimension : public AcDbEntity {
public:
    KIV_OBJECT(AcDbRadialDimension, AcDbEntity)
    bool getGeomExtents(AcDbExtents& extents) const override;
    std::vector<std::unique_ptr<AcDbEntity>> explode() const override;

    AcGePoint3d center, chordPoint;
    double leaderLength = 0;
    QString dimensionText;
    AcDbObjectId dimensionStyle;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};
