#pragma once

#include "platform/drawing/object.h"
#include "platform/geometry/matrix.h"

namespace AcDb {
enum Visibility : int { kInvisible = 1, kVisible = 0 };
inline constexpr int kByBlock = 0, kByLayer = 256; // colours
} // namespace AcDb

struct AcDbExtents {
    AcGePoint3d minPoint, maxPoint;
    bool empty = true;

    void addPoint(const AcGePoint3d& point);
    void addExt(const AcDbExtents& other);
};

// Something that is seen in the drawing.
class AcDbEntity : public AcDbObject {
public:
    KIV_CLASS(AcDbEntity, AcDbObject)

    QString dxfName() const; // the kind as drawing files and selection filters call it: "LINE", "INSERT"

    QString layer() const { return layerName; }
    // False, and nothing changed, when the drawing has no such layer.
    bool setLayer(const QString& name);

    int colorIndex() const { return color; } // 0 by block, 256 by layer
    void setColorIndex(int index) { color = index; }

    QString linetype() const { return linetypeName; }
    bool setLinetype(const QString& name); // false when the drawing has no such line type
    double linetypeScale() const { return linetypeFactor; }
    void setLinetypeScale(double scale) { linetypeFactor = scale; }

    AcDb::Visibility visibility() const { return visible; }
    void setVisibility(AcDb::Visibility v) { visible = v; }

    void setPropertiesFrom(const AcDbEntity& other); // layer, colour, line type, visibility

    // False when the entity has no extent (an empty text, a reference to an empty block).
    virtual bool getGeomExtents(AcDbExtents& extents) const = 0;

    // Moves the entity with its extended data. False when its kind can't take the matrix (a circle that
    // would become an ellipse); nothing is changed then.
    bool transformBy(const AcGeMatrix3d& matrix);

    // A copy with its extended data, moved; of another kind where the own one can't take the matrix (a circle
    // that becomes an ellipse). Null when none can.
    std::unique_ptr<AcDbEntity> transformedCopy(const AcGeMatrix3d& matrix) const;

    // Highlight is no part of the drawing: it is neither saved nor undone.
    void highlight() const;
    void unhighlight() const;
    bool isHighlighted() const;

    // The parts into which EXPLODE takes the entity apart; none for a simple one.
    virtual std::vector<std::unique_ptr<AcDbEntity>> explode() const;

protected:
    AcDbEntity(); // on the current layer of the working drawing
    virtual bool transformGeometry(const AcGeMatrix3d& matrix) = 0;

private:
    friend struct DxfAccess;
    QString layerName;
    QString linetypeName = QStringLiteral("ByLayer");
    double linetypeFactor = 1;
    int color = 256;
    AcDb::Visibility visible = AcDb::kVisible;
};

using EntityList = std::vector<std::unique_ptr<AcDbEntity>>;
