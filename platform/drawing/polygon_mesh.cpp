#include "platform/drawing/polygon_mesh.h"

#include "platform/drawing/text_entities.h"

#include <algorithm>

int AcDbPolygonMesh::Grid::rows() const {
    return m > 0 && n > 0 ? int(std::min<size_t>(m, (vertices.size() + n - 1) / n)) : 0;
}

std::span<const AcGePoint3d> AcDbPolygonMesh::Grid::row(int index) const {
    const std::span<const AcGePoint3d> rest = std::span(vertices).subspan(size_t(index) * n);
    return rest.first(std::min<size_t>(n, rest.size()));
}

void AcDbPolygonMesh::Grid::transformBy(const AcGeMatrix3d& matrix) {
    for (AcGePoint3d& vertex : vertices)
        vertex.transformBy(matrix);
}

std::vector<std::array<int, 4>> AcDbPolygonMesh::quads() const {
    const Grid& grid = surface();
    const int rows = grid.rows(), n = grid.n;
    std::vector<std::array<int, 4>> pieces;
    for (int i = 0; i < (closedInM && rows > 2 ? rows : rows - 1); ++i) {
        const int here = i * n, next = (i + 1) % rows * n;
        for (int k = 0; k < (closedInN && n > 2 ? n : n - 1); ++k) {
            const int beside = (k + 1) % n;
            const std::array quad{here + k, here + beside, next + beside, next + k};
            if (size_t(std::ranges::max(quad)) < grid.vertices.size())
                pieces.push_back(quad);
        }
    }
    return pieces;
}

bool AcDbPolygonMesh::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    for (const AcGePoint3d& vertex : surface().vertices)
        extents.addPoint(vertex);
    return !extents.empty;
}

EntityList AcDbPolygonMesh::explode() const {
    EntityList faces;
    for (const std::array<int, 4>& quad : quads()) {
        auto face = std::make_unique<AcDbFace>();
        face->setPropertiesFrom(*this);
        std::ranges::transform(quad, face->vertices, [this](int at) { return surface().vertices[at]; });
        faces.push_back(std::move(face));
    }
    return faces;
}

bool AcDbPolygonMesh::transformGeometry(const AcGeMatrix3d& matrix) {
    frame.transformBy(matrix);
    fit.transformBy(matrix);
    return true;
}
