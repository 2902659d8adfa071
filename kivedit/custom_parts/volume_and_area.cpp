#include "kivedit/custom_parts/volume_and_area.h"

#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <span>

namespace {

// The ring that one row of a mesh makes.
struct RowSection {
    AcGePoint3d centroid;
    double area = 0, perimeter = 0;
};

RowSection ComputeRowSection(std::span<const AcGePoint3d> row) {
    constexpr double kSamePoint = 1e-6;
    std::vector<AcGePoint3d> ring;
    for (const AcGePoint3d& point : row) {
        if (std::ranges::none_of(ring,
                                 [&](const AcGePoint3d& p) { return p.distanceTo(point) <= kSamePoint; }))
            ring.push_back(point);
    }
    const AcGePoint3d first = ring.front();
    AcGeVector3d offsets, twiceTheArea;
    double perimeter = 0;
    for (size_t i = 0; i < ring.size(); ++i) {
        const AcGePoint3d &from = ring[i], &to = ring[(i + 1) % ring.size()];
        offsets += from - first;
        twiceTheArea += (from - first).crossProduct(to - first);
        perimeter += from.distanceTo(to);
    }
    return {first + offsets / double(ring.size()), twiceTheArea.length() / 2, perimeter};
}

// The mesh is taken for a tube through its rows, without the two ends.
std::optional<VolumeArea> ComputeMeshVolumeArea(const AcDbPolygonMesh::Grid& grid) {
    if (grid.rows() == 0)
        return {};
    VolumeArea sum;
    RowSection previous = ComputeRowSection(grid.row(0));
    for (int row = 1; row < grid.rows(); ++row) {
        const RowSection section = ComputeRowSection(grid.row(row));
        const double distance = section.centroid.distanceTo(previous.centroid);
        sum.volume += distance * (previous.area + section.area) / 2;
        sum.area += distance * (previous.perimeter + section.perimeter) / 2;
        previous = section;
    }
    return sum;
}

bool isDeformable(const AcDbBlockReference& reference) {
    static const QString application = "QOR5_TYPE";
    if (!reference.hasXData(application))
        return false;
    XDataReader list(reference.xData(application));
    list.skip();
    return sameText(list.text(), "QOR5_DEFORMOBJ");
}

std::optional<VolumeArea> measureMeshesOf(const AcDbBlockReference& reference) {
    const AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
    if (!block)
        return {};
    VolumeArea sum;
    bool any = false;
    for (AcDbObjectId id : block->entities()) {
        const AcDbObjectPointer<AcDbPolygonMesh> mesh(id);
        if (!mesh)
            continue;
        AcDbPolygonMesh::Grid placed = mesh->surface();
        placed.transformBy(reference.blockTransform());
        if (const std::optional<VolumeArea> measured = ComputeMeshVolumeArea(placed)) {
            sum.volume += measured->volume;
            sum.area += measured->area;
            any = true;
        }
    }
    return any ? std::optional(sum) : std::nullopt;
}

std::optional<VolumeArea> measureInMillimetres(AcDbObjectId entity) {
    if (const AcDbObjectPointer<AcDb3dSolid> solid(entity); solid && !solid->isNull())
        return VolumeArea{solid->volume(), solid->surfaceArea()};
    if (const AcDbObjectPointer<AcDbBlockReference> reference(entity); reference && isDeformable(*reference))
        return measureMeshesOf(*reference);
    return {};
}

} // namespace

std::optional<VolumeArea> ComputeEntityVolumeArea(AcDbObjectId entity) {
    const std::optional<VolumeArea> measured = measureInMillimetres(entity);
    if (!measured)
        return {};
    const auto rounded = [](double value) { return kiv_FtoS(value, 6).toDouble(); };
    return VolumeArea{rounded(measured->volume / 1e9), rounded(measured->area / 1e6)};
}
