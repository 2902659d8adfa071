/*
 * Reads a drawing once and paints it at any size. The constructor sorts entities into lines and
 * facets, and solids decide the view: with facets everything is seen at a slant, without them from
 * above. paint then draws the solids through DepthImage, which settles per pixel what hides what,
 * and lays the lines on top. The picture of the solids is kept between calls and made anew when
 * the size in pixels changes.
 */
#include "platform/host/drawing_preview.h"

#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <QPainter>

namespace {

using Facet = DrawingPreview::Facet;

// Pixel rows count downwards, so y changes its sign.
AcGePoint3d fromAbove(const AcGePoint3d& p) { return {p.x, -p.y, p.z}; }

// Three unit directions square to each other, so lengths and angles in space survive. The new x
// runs right, y down and z towards the eye: a point 1 up, (0,0,1), becomes (0, -0.82, 0.58).
AcGePoint3d atASlant(const AcGePoint3d& p) {
    return {(p.x + p.y) / std::sqrt(2), (p.x - p.y - 2 * p.z) / std::sqrt(6),
            (p.x - p.y + p.z) / std::sqrt(3)};
}

QPointF flat(const AcGePoint3d& point) { return {point.x, point.y}; }

// What takes its colour from elsewhere, or is white, is shown as steel.
QRgb colourOf(const AcDbEntity& solid) {
    constexpr QRgb kWhite = 0xffffff, kSteel = 0xc8d4e6;
    const QRgb own = drawingColour(solid.colorIndex());
    return own == kWhite ? kSteel : own;
}

QRgb dimmed(QRgb colour, double brightness) {
    return qRgb(int(qRed(colour) * brightness), int(qGreen(colour) * brightness),
                int(qBlue(colour) * brightness));
}

QRgb litColourOf(const Facet& facet) {
    constexpr double kInShadow = 0.65;
    // In the coordinates of the slanted view: from the upper left, on the viewer's side. A facet
    // turned away from it keeps 0.65 of its colour.
    static const AcGeVector3d light = AcGeVector3d{-0.4, -0.7, 0.8}.normal();
    return dimmed(facet.colour, kInShadow + (1 - kInShadow) * std::max(facet.normal.dotProduct(light), 0.0));
}

// Keeps in each pixel what is nearest to the eye.
class DepthImage {
public:
    DepthImage(QSize size, const QTransform& toPixels)
        : size(size), toPixels(toPixels), pixels(size_t(size.width()) * size.height()) {}

    void fill(const Facet& facet) {
        const auto& [first, second, third] = facet.corners;
        const QPointF a = toPixels.map(flat(first)), b = toPixels.map(flat(second)),
                      c = toPixels.map(flat(third));
        const auto cross = [](QPointF u, QPointF v) { return u.x() * v.y() - u.y() * v.x(); };
        const double area = cross(b - a, c - a);
        const QRect box = QPolygonF({a, b, c}).boundingRect().toAlignedRect() & QRect({}, size);
        // A facet seen edge-on has no area and is skipped, as the weights below divide by it.
        for (int y = box.top(); area != 0 && y <= box.bottom(); y++) {
            for (int x = box.left(); x <= box.right(); x++) {
                const QPointF at(x + 0.5, y + 0.5);
                // The weights of the corners at the pixel's middle, which add up to 1. Dividing by
                // the signed area makes them positive inside for corners in either order.
                const double ofA = cross(b - at, c - at) / area, ofB = cross(c - at, a - at) / area,
                             ofC = cross(a - at, b - at) / area;
                const AcGePoint3d point = first + (second - first) * ofB + (third - first) * ofC;
                Pixel& nearest = pixels[size_t(y) * size.width() + x];
                // z grows towards the eye, so the greater one wins. The pixel keeps a pointer to
                // the facet, which therefore must stay in place until the image is made.
                if (std::min({ofA, ofB, ofC}) >= 0 && (!nearest.facet || point.z > nearest.point.z))
                    nearest = {&facet, point};
            }
        }
    }

    QImage image(DrawingPreview::Look look) const {
        constexpr double kEdgeBrightness = 0.5;
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::white);
        // The outermost pixels are left white, since isOnEdge reads all four neighbours.
        for (int y = 1; y + 1 < size.height(); y++) {
            for (int x = 1; x + 1 < size.width(); x++) {
                const Facet* facet = pixelAt(x, y).facet;
                if (look == DrawingPreview::Shaded && facet)
                    image.setPixel(x, y, dimmed(litColourOf(*facet), isOnEdge(x, y) ? kEdgeBrightness : 1));
                else if (look == DrawingPreview::Outlined && isOnEdge(x, y))
                    image.setPixel(x, y, qRgb(0, 0, 0));
            }
        }
        return image;
    }

private:
    struct Pixel {
        const Facet* facet = nullptr;
        AcGePoint3d point;
    };

    const Pixel& pixelAt(int x, int y) const { return pixels[size_t(y) * size.width() + x]; }

    bool isOnEdge(int x, int y) const {
        // Both pixels beside an edge count, so an outline is two pixels wide here, or one after
        // pictureOfSolids halves the image.
        return std::ranges::any_of(
            std::array<QPoint, 4>{{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}},
            [&](QPoint step) { return hasEdgeBetween(pixelAt(x, y), pixelAt(x + step.x(), y + step.y())); });
    }

    // An outline, a crease or a step.
    bool hasEdgeBetween(const Pixel& a, const Pixel& b) const {
        constexpr double kCreaseCosine = 0.8;
        if (!a.facet || !b.facet)
            return a.facet != b.facet;
        // How far b's point lies off the plane of a's facet, in pixels. At 4 pixels a unit, half a
        // unit makes 2 and counts as a step; within one plane it is 0, however steep the facet.
        const double stepInPixels =
            std::abs((b.point - a.point).dotProduct(a.facet->normal)) * toPixels.m11();
        return a.facet->normal.dotProduct(b.facet->normal) < kCreaseCosine || stepInPixels > 1;
    }

    QSize size;
    QTransform toPixels;
    std::vector<Pixel> pixels;
};

} // namespace

DrawingPreview::DrawingPreview(const QString& file) {
    const auto drawing = file.isEmpty() ? nullptr : AcDbDatabase::read(file);
    if (!drawing)
        return;
    // The plan symbol is shown only where there are no solids to hide it.
    for (const bool ofPlan : {false, true}) {
        for (AcDbObjectId id : drawing->entities()) {
            const AcDbObjectPointer<AcDbEntity> entity(id);
            if (entity && (entity->layer().toLower() == "2d") == ofPlan)
                add(*entity);
        }
        if (!facets.empty())
            break;
    }
    // Only now is it known whether there are facets, which were slanted as they were added. The
    // lines must follow the same view to lie on them.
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
        // Anything else is taken apart until curves and solids remain.
        for (const auto& part : entity.explode())
            add(*part);
    }
}

void DrawingPreview::addFacets(const AcDbEntity& solid) {
    constexpr double kChordError = 0.02; // fittings are small
    const SolidMesh mesh = meshOf(solid, kChordError);
    const auto addFacet = [&](const AcGePoint3d& a, const AcGePoint3d& b, const AcGePoint3d& c) {
        // The corners are already slanted, so z below 0 means facing away from the eye. Turning
        // such a normal round makes the light independent of the order of the corners.
        const AcGeVector3d normal = (b - a).crossProduct(c - a).normal();
        facets.push_back({{a, b, c}, normal.z < 0 ? -normal : normal, colourOf(solid)});
    };
    for (const SolidMesh::Face& face : mesh.faces) {
        // Corner numbers count from 1 and their sign is ignored. A fourth number of 0 marks a
        // triangle; otherwise the face is split along the diagonal from its first to its third
        // corner.
        const auto corner = [&](int i) { return atASlant(mesh.vertices[std::abs(face[i]) - 1]); };
        addFacet(corner(0), corner(1), corner(2));
        if (face[3])
            addFacet(corner(0), corner(2), corner(3));
    }
}

QTransform DrawingPreview::fitInto(QSize size) const {
    constexpr double kFilled = 0.9, kHair = 1e-9; // a straight line has no width
    QPolygonF points;
    for (const auto& line : lines)
        std::ranges::transform(line, std::back_inserter(points), flat);
    for (const Facet& facet : facets)
        std::ranges::transform(facet.corners, std::back_inserter(points), flat);
    const QRectF bounds = points.boundingRect().adjusted(0, 0, kHair, kHair);
    // The tighter direction decides: bounds of 200 by 100 in a square of 100 give 0.9 * 0.5 =
    // 0.45.
    const double scale = kFilled * std::min(size.width() / bounds.width(), size.height() / bounds.height());
    // Applied to a point from the last step to the first: the middle of the drawing goes to the
    // origin, is scaled there and lands in the middle of the picture.
    return QTransform::fromTranslate(size.width() / 2.0, size.height() / 2.0)
        .scale(scale, scale)
        .translate(-bounds.center().x(), -bounds.center().y());
}

QImage DrawingPreview::pictureOfSolids(QSize size, Look look) const {
    constexpr int kFiner = 2; // smooths the outlines
    DepthImage canvas(size * kFiner, fitInto(size * kFiner));
    for (const Facet& facet : facets)
        canvas.fill(facet);
    return canvas.image(look).scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

void DrawingPreview::paint(QPainter& painter, QSize size) const {
    const double scale = painter.device()->devicePixelRatioF();
    // The solids are drawn in device pixels and the lines in the painter's units. A width of 300
    // at a ratio of 1.5 needs an image 450 wide, and the ratio set on it brings it back to 300, in
    // register with the lines.
    if (const QSize pixels = size * scale; shaded.size() != pixels) {
        shaded = pictureOfSolids(pixels, Shaded);
        shaded.setDevicePixelRatio(scale);
    }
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
