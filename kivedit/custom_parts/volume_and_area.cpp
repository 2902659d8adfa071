#include "kivedit/custom_parts/volume_and_area.h"

#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/solids/solids.h"

#include <map>
#include <numbers>
#include <span>

namespace {

// The ring that one row of a mesh makes.
struct RowSection {
    AcGePoint3d centroid;
    double area = 0, perimeter = 0;
};

// Each point is compared only with those that lie as far along a slant, which no ring of a model keeps to.
std::vector<AcGePoint3d> withoutRepeats(std::span<const AcGePoint3d> points) {
    constexpr double kSamePoint = 1e-6;
    const AcGeVector3d slant = AcGeVector3d{1, std::numbers::e, std::numbers::pi}.normal();
    std::multimap<double, AcGePoint3d> seen;
    std::vector<AcGePoint3d> kept;
    for (const AcGePoint3d& point : points) {
        const double along = (point - AcGePoint3d()).dotProduct(slant);
        bool repeats = false;
        for (auto near = seen.lower_bound(along - kSamePoint);
             !repeats && near != seen.end() && near->first <= along + kSamePoint; ++near)
            repeats = near->second.distanceTo(point) <= kSamePoint;
        if (!repeats) {
            seen.emplace(along, point);
            kept.push_back(point);
        }
    }
    return kept;
}

RowSection ComputeRowSection(std::span<const AcGePoint3d> row) {
    const std::vector<AcGePoint3d> ring = withoutRepeats(row);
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

// The mesh is taken for a tube through its rows, without the two ends. One row makes no tube.
std::optional<VolumeArea> ComputeMeshVolumeArea(const AcDbPolygonMesh::Grid& grid) {
    if (grid.rows() < 2)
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
    return VolumeArea{asShown(measured->volume / 1e9, 6), asShown(measured->area / 1e6, 6)};
}
