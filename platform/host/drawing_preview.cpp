#include "platform/host/drawing_preview.h"

#include "platform/drawing/database.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <QPainter>

namespace {

using Facet = std::array<AcGePoint3d, 3>;

AcGePoint3d fromAbove(const AcGePoint3d& p) { return {p.x, -p.y, p.z}; }

AcGePoint3d atASlant(const AcGePoint3d& p) {
    return {(p.x + p.y) / std::sqrt(2), (p.x - p.y - 2 * p.z) / std::sqrt(6),
            (p.x - p.y + p.z) / std::sqrt(3)};
}

QPointF flat(const AcGePoint3d& point) { return {point.x, point.y}; }

QRgb colourOf(const Facet& facet) {
    constexpr double kInShadow = 0.4;
    static const AcGeVector3d light = AcGeVector3d{-0.4, -0.7, 0.8}.normal();
    const AcGeVector3d normal = (facet[1] - facet[0]).crossProduct(facet[2] - facet[0]).normal();
    const double lit = std::max(normal.dotProduct(light) * (normal.z < 0 ? -1 : 1), 0.0);
    const double brightness = kInShadow + (1 - kInShadow) * lit;
    return qRgb(int(200 * brightness), int(212 * brightness), int(230 * brightness)); // steel
}

// Keeps in each pixel what is nearest to the eye.
class DepthImage {
public:
    explicit DepthImage(QSize size)
        : image(size, QImage::Format_RGB32), depths(size_t(size.width()) * size.height(), -HUGE_VAL) {
        image.fill(Qt::white);
    }

    void fill(const Facet& facet, const QTransform& toPixels) {
        const QPointF a = toPixels.map(flat(facet[0])), b = toPixels.map(flat(facet[1])),
                      c = toPixels.map(flat(facet[2]));
        const auto cross = [](QPointF u, QPointF v) { return u.x() * v.y() - u.y() * v.x(); };
        const double area = cross(b - a, c - a);
        const QRect box = QPolygonF({a, b, c}).boundingRect().toAlignedRect() & image.rect();
        const QRgb colour = colourOf(facet);
        for (int y = box.top(); area != 0 && y <= box.bottom(); y++) {
            for (int x = box.left(); x <= box.right(); x++) {
                const QPointF at(x + 0.5, y + 0.5);
                const double ofA = cross(b - at, c - at) / area, ofB = cross(c - at, a - at) / area,
                             ofC = cross(a - at, b - at) / area;
                const double depth = ofA * facet[0].z + ofB * facet[1].z + ofC * facet[2].z;
                double& nearest = depths[size_t(y) * image.width() + x];
                if (std::min({ofA, ofB, ofC}) >= 0 && depth > nearest) {
                    nearest = depth;
                    image.setPixel(x, y, colour);
                }
            }
        }
    }

    QImage image;

private:
    std::vector<double> depths;
};

} // namespace

DrawingPreview::DrawingPreview(const QString& file) {
    const auto drawing = file.isEmpty() ? nullptr : AcDbDatabase::read(file);
    if (!drawing)
        return;
    for (AcDbObjectId id : drawing->entities()) {
        if (const AcDbObjectPointer<AcDbEntity> entity(id); entity)
            add(*entity);
    }
    for (std::vector<AcGePoint3d>& line : lines)
        std::ranges::transform(line, line.begin(), facets.empty() ? fromAbove : atASlant);
}

void DrawingPreview::add(const AcDbEntity& entity) {
    constexpr int kStepsPerArc = 16;
    if (entity.isKindOf(AcDbCurve::GetThisClass())) {
        lines.push_back(static_cast<const AcDbCurve&>(entity).points(kStepsPerArc));
    } else if (entity.isKindOf(AcDb3dSolid::GetThisClass())) {
        addFacets(entity);
    } else {
        for (const auto& part : entity.explode())
            add(*part);
    }
}

void DrawingPreview::addFacets(const AcDbEntity& solid) {
    constexpr double kChordError = 0.02; // fittings are small
    const SolidMesh mesh = meshOf(solid, kChordError);
    for (const SolidMesh::Face& face : mesh.faces) {
        const auto corner = [&](int i) { return atASlant(mesh.vertices[std::abs(face[i]) - 1]); };
        facets.push_back({corner(0), corner(1), corner(2)});
        if (face[3])
            facets.push_back({corner(0), corner(2), corner(3)});
    }
}

QTransform DrawingPreview::fitInto(QSize size) const {
    constexpr double kFilled = 0.9, kHair = 1e-9; // a straight line has no width
    QPolygonF points;
    for (const auto& line : lines)
        std::ranges::transform(line, std::back_inserter(points), flat);
    for (const Facet& facet : facets)
        std::ranges::transform(facet, std::back_inserter(points), flat);
    const QRectF bounds = points.boundingRect().adjusted(0, 0, kHair, kHair);
    const double scale = kFilled * std::min(size.width() / bounds.width(), size.height() / bounds.height());
    return QTransform::fromTranslate(size.width() / 2.0, size.height() / 2.0)
        .scale(scale, scale)
        .translate(-bounds.center().x(), -bounds.center().y());
}

QImage DrawingPreview::shade(QSize size) const {
    constexpr int kFiner = 2; // smooths the outlines
    DepthImage canvas(size * kFiner);
    const QTransform toPixels = fitInto(size * kFiner);
    for (const Facet& facet : facets)
        canvas.fill(facet, toPixels);
    return canvas.image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

void DrawingPreview::paint(QPainter& painter, QSize size) const {
    if (shaded.size() != size)
        shaded = shade(size);
    painter.drawImage(0, 0, shaded);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::black);
    const QTransform toPixels = fitInto(size);
    for (const auto& line : lines) {
        QPolygonF points;
        std::ranges::transform(line, std::back_inserter(points), flat);
        painter.drawPolyline(toPixels.map(points));
    }
}
