/*
 * Draws a run in plan and tells which segment and which cell lie under a point of the picture. The
 * constructor builds the wall, segments and cells as polygons in the run's coordinates and maps
 * them to pixels with one transform. Painting and picking share these polygons, so a click hits
 * what is seen there. Colours and models are still read from the run at each painting, by the same
 * index as the polygons. So the run must outlive the preview, and after cells come, go or move a
 * new preview is needed.
 */
#include "kivcabinet/editor/run_preview.h"

#include "kivadd/material/previews.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/model/run_geometry.h"

#include <QPainter>

namespace {

constexpr int kMargin = 28; // holds the segments' numbers
constexpr int kLabelHeight = 13, kNumberHeight = 16, kLabelPadding = 3;

// Indices into the polygons that parallelogram() makes; its order of points must stay the same as
// this one.
enum Corner { FrontLeft, FrontRight, BackRight, BackLeft };

QPointF inPlan(const AcGePoint3d& point) { return {point.x, point.y}; }

QPolygonF parallelogram(const AcGePoint3d& left, const AcGePoint3d& right, const AcGeVector3d& toBack) {
    return QPolygonF({inPlan(left), inPlan(right), inPlan(right + toBack), inPlan(left + toBack)});
}

// Where shapes overlap, the one with the lowest index wins; -1 if none holds the point.
int firstAt(const std::vector<QPolygonF>& shapes, QPoint at) {
    const auto hit = std::ranges::find_if(
        shapes, [at](const QPolygonF& shape) { return shape.containsPoint(at, Qt::OddEvenFill); });
    return hit == shapes.end() ? -1 : int(hit - shapes.begin());
}

QColor colourOf(const CabinetCell& cell) {
    switch (cell.kind) {
    case CabinetCell::Empty:
        return {100, 100, 230};
    case CabinetCell::Standard:
        return {30, 230, 196};
    case CabinetCell::Parametric:
        return {36, 226, 126};
    default:
        return {0, 0, 255};
    }
}

void setTextHeight(QPainter& painter, int pixels) {
    QFont font = painter.font();
    font.setPixelSize(pixels);
    painter.setFont(font);
}

// Along the cell's front; across it, where that gives a long text more room. On a dark plate, since neither
// red nor yellow can be read on all the cells' colours.
void paintLabel(QPainter& painter, const QPolygonF& cell, const QString& text, QColor colour) {
    const QLineF front(cell[FrontLeft], cell[FrontRight]), side(cell[FrontLeft], cell[BackLeft]);
    const QFontMetricsF metrics(painter.font());
    const auto holds = [&](const QLineF& line) {
        return metrics.horizontalAdvance(text) + 2 * kLabelPadding <= line.length();
    };
    // The edge that lies closer to the horizontal on the screen, so that text stays level where it
    // fits.
    const QLineF level = std::abs(front.dx()) >= std::abs(front.dy()) ? front : side;
    const QLineF longer = front.length() >= side.length() ? front : side;
    // For example, a text 50 wide needs 56 with its padding: if the level edge has 40 and the
    // other 90, it runs along the 90. If neither holds it, the longer one shows the most of it
    // before it is cut.
    const QLineF along = holds(level) ? level : longer;
    const QString shown = metrics.elidedText(text, Qt::ElideRight, along.length() - 2 * kLabelPadding);
    if (shown.isEmpty())
        return;

    QRectF plate(0, 0, metrics.horizontalAdvance(shown) + 2 * kLabelPadding, kLabelHeight + kLabelPadding);
    plate.moveCenter({});
    painter.save();
    // The diagonal's middle is the cell's middle. The plate is centred on the origin, so it turns
    // about that point.
    painter.translate(QLineF(cell[FrontLeft], cell[BackRight]).center());
    // QLineF counts angles counterclockwise, the painter turns clockwise. An edge at 0 or 180
    // gives 0, one at 90 or 270 gives -90, and one at 91 gives 89.
    painter.rotate(89 - std::fmod(along.angle() + 89, 180)); // never upside down; upright ones read upwards
    painter.fillRect(plate, Qt::black);
    painter.setPen(colour);
    painter.drawText(plate, Qt::AlignCenter | Qt::TextDontClip, shown);
    painter.restore();
}

} // namespace

RunPreview::RunPreview(const KitchenCabinet& run, QSize size) : run(run), size(size) {
    for (const AcGePoint3d& point : run.outline)
        wall << inPlan(point);
    // The scale follows from the wall and the segments; the cells don't count towards it.
    QPolygonF extent = wall;
    for (const CabSegmentData& front : ComputeSegmentGeometry(run)) {
        segments.push_back(parallelogram(front.frontStart, front.frontEnd, front.toWall));
        extent << segments.back();
    }

    const QTransform toPixels = fitInto(extent.boundingRect(), size, kMargin);
    wall = toPixels.map(wall);
    for (QPolygonF& segment : segments)
        segment = toPixels.map(segment);
    for (const CabinetCell& cell : run.cells)
        cells.push_back(
            toPixels.map(parallelogram(cell.origin, cell.widthPoint, cell.depthPoint - cell.origin)));
}

RunSelection RunPreview::pick(QPoint at) const { return {firstAt(segments, at), firstAt(cells, at)}; }

void RunPreview::paint(QPainter& painter, RunSelection current) const {
    painter.fillRect(QRect({}, size), Qt::black);
    painter.setRenderHint(QPainter::Antialiasing);
    // The cells are filled, so they come first; the outlines, labels and numbers would otherwise
    // vanish beneath them.
    paintCells(painter, current.cell);
    painter.setPen(QPen(Qt::white, 2));
    painter.drawPolyline(wall);
    for (const QPolygonF& segment : segments)
        painter.drawPolygon(segment);
    if (current.segment >= 0 && hasDepth(run, current.segment)) {
        painter.setPen(QPen(Qt::red, 2));
        painter.drawPolygon(segments[current.segment]);
    }
    paintLabels(painter);
    paintSegmentNumbers(painter);
}

void RunPreview::paintCells(QPainter& painter, int current) const {
    painter.setPen(QPen(Qt::white, 2));
    for (size_t i = 0; i < cells.size(); i++) {
        painter.setBrush(colourOf(run.cells[i]));
        painter.drawPolygon(cells[i]);
    }
    // With the last cell's brush still set, the segments drawn next would be filled and cover the
    // cells.
    painter.setBrush(Qt::NoBrush);
    if (current >= 0) {
        painter.setPen(QPen(Qt::white, 1));
        painter.drawLine(cells[current][FrontLeft], cells[current][BackRight]);
        painter.drawLine(cells[current][FrontRight], cells[current][BackLeft]);
    }
}

void RunPreview::paintLabels(QPainter& painter) const {
    setTextHeight(painter, kLabelHeight);
    for (size_t i = 0; i < cells.size(); i++) {
        const CabinetCell& cell = run.cells[i];
        const QString text = cell.kind == CabinetCell::Empty ? "空" : cell.model;
        paintLabel(painter, cells[i], text, sameText(text, kNoModel) ? QColor(255, 70, 70) : Qt::yellow);
    }
}

// Behind the wall, where no cabinet hides them.
void RunPreview::paintSegmentNumbers(QPainter& painter) const {
    setTextHeight(painter, kNumberHeight);
    painter.setPen(Qt::yellow);
    for (int i = 1; i < wall.size(); i++) {
        const QLineF leg(wall[i - 1], wall[i]);
        QRectF place(0, 0, kMargin, kMargin);
        // The offset is at right angles to the leg, half a margin long: on a leg drawn to the
        // right, the number's centre lies 14 pixels above it.
        place.moveCenter(leg.center() + QLineF::fromPolar(kMargin / 2.0, leg.angle() + 90).p2());
        painter.drawText(place, Qt::AlignCenter, QString::number(i));
    }
}
