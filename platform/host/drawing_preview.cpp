#include "platform/host/drawing_preview.h"

#include "platform/drawing/database.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <QPainter>

namespace {

struct Wireframe {
    std::vector<std::vector<AcGePoint3d>> chains;
    bool hasSolids = false;

    void add(const AcDbEntity& entity) {
        constexpr int kStepsPerArc = 16;
        if (entity.isKindOf(AcDbCurve::GetThisClass())) {
            chains.push_back(static_cast<const AcDbCurve&>(entity).points(kStepsPerArc));
        } else if (entity.isKindOf(AcDb3dSolid::GetThisClass())) {
            addEdges(entity);
        } else {
            for (const auto& part : entity.explode())
                add(*part);
        }
    }

    void addEdges(const AcDbEntity& solid) {
        constexpr double kChordError = 0.05; // fittings are small
        const SolidMesh mesh = meshOf(solid, kChordError, true);
        for (const SolidMesh::Edge& edge : mesh.edges) {
            std::vector<AcGePoint3d>& chain = chains.emplace_back();
            for (const int vertex : edge.vertices)
                chain.push_back(mesh.vertices[vertex - 1]);
        }
        hasSolids = true;
    }
};

QPointF fromAbove(const AcGePoint3d& point) { return {point.x, -point.y}; }

QPointF atASlant(const AcGePoint3d& point) {
    return {(point.x + point.y) / std::sqrt(2), (point.x - point.y - 2 * point.z) / std::sqrt(6)};
}

} // namespace

DrawingPreview::DrawingPreview(const QString& file) {
    const auto drawing = file.isEmpty() ? nullptr : AcDbDatabase::read(file);
    if (!drawing)
        return;
    Wireframe wireframe;
    for (AcDbObjectId id : drawing->entities()) {
        if (const AcDbObjectPointer<AcDbEntity> entity(id); entity)
            wireframe.add(*entity);
    }
    for (const std::vector<AcGePoint3d>& chain : wireframe.chains)
        std::ranges::transform(chain, std::back_inserter(lines.emplace_back()),
                               wireframe.hasSolids ? atASlant : fromAbove);
}

void DrawingPreview::paint(QPainter& painter, QSize size) const {
    constexpr double kFilled = 0.9, kHair = 1e-9; // a straight line alone has no bounds
    painter.fillRect(QRect(QPoint(), size), Qt::white);
    QRectF bounds;
    for (const QPolygonF& line : lines)
        bounds |= line.boundingRect().adjusted(0, 0, kHair, kHair);
    if (bounds.isEmpty())
        return;
    const double scale = kFilled * std::min(size.width() / bounds.width(), size.height() / bounds.height());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::black, 0));
    painter.translate(size.width() / 2.0, size.height() / 2.0);
    painter.scale(scale, scale);
    painter.translate(-bounds.center());
    for (const QPolygonF& line : lines)
        painter.drawPolyline(line);
}
