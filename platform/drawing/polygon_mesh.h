#pragma once

#include "platform/drawing/entity.h"

#include <array>
#include <span>

// A surface through a net of M rows of N points, as other programs model cushions and turned legs. No command
// here makes one.
class AcDbPolygonMesh : public AcDbEntity {
public:
    KIV_OBJECT(AcDbPolygonMesh, AcDbEntity)

    struct Grid {
        int m = 0, n = 0;
        std::vector<AcGePoint3d> vertices; // row by row

        // A file may hold fewer vertices than it says: rows are missing then, and the last may be shorter.
        int rows() const;
        std::span<const AcGePoint3d> row(int index) const;
        void transformBy(const AcGeMatrix3d& matrix);
    };

    bool isSmoothed() const { return surfaceType != 0; }
    const Grid& surface() const { return isSmoothed() ? fit : frame; }
    // The pieces of the surface, each with its corners in turn, as places in its vertices.
    std::vector<std::array<int, 4>> quads() const;

    bool getGeomExtents(AcDbExtents& extents) const override;
    EntityList explode() const override; // into faces

    Grid frame;          // the vertices that were drawn
    Grid fit;            // those that smoothing has made of them
    int surfaceType = 0; // how it was smoothed, as drawing files number it
    bool closedInM = false, closedInN = false;

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};
