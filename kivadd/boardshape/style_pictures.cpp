#include "kivadd/boardshape/style_pictures.h"

#include "kivadd/boardshape/board_styles.h"

#include <QPainter>

namespace {

const QColor kCutColour(176, 138, 94);
const QColor kGlassColour(196, 222, 232);

// The front of the door, and beside it how deep the grooves are.
void drawDoor(StyleSketch& sketch, bool up, bool glass) {
    constexpr double e = 28, f = 34, g = 10, i = 17, j = 3, side = 106, thickness = 12, h = 7, k = 4;
    auto y = [up](double fromEdge) { return up ? 70 - fromEdge : fromEdge; };
    sketch.box(0, 0, 100, 70);
    if (glass) {
        sketch.box(14, 10, 86, 44, kGlassColour);
        sketch.measure(0, 27, 14, 27, "a");
        sketch.measure(80, 44, 80, 70, "b");
        sketch.measure(86, 27, 100, 27, "c");
        sketch.measure(50, 0, 50, 10, "d");
    }
    sketch.box(0, y(i + j), 100, y(i), kCutColour);
    sketch.box(e, y(0), e + f, y(g), kCutColour);
    sketch.measure(0, y(g / 2), e, y(g / 2), "e");
    sketch.measure(e, y(-6), e + f, y(-6), "f");
    sketch.measure(e + f + 5, up ? y(g) : 0, e + f + 5, up ? 70 : y(g), "g");
    sketch.measure(92, y(0), 92, y(i), "i");
    sketch.name(e + 6, y(g + 4), "r");

    sketch.box(side, 0, side + thickness, 70);
    sketch.box(side, y(0), side + h, y(g), kCutColour);
    sketch.box(side, y(i + j), side + k, y(i), kCutColour);
    sketch.name(side + h / 2, y(-5), "h");
    sketch.name(side + k / 2, y(i + j + 6), "k");
}

} // namespace

StyleSketch::StyleSketch(QPainter& painter, QSize size) : painter(painter) {
    constexpr double kWidth = 144, kHeight = 100;
    scale = std::min(size.width() / kWidth, size.height() / kHeight);
    corner = {(size.width() - 100 * scale) / 2, (size.height() + 70 * scale) / 2};
    painter.fillRect(QRect({}, size), kPaper);
    painter.setRenderHint(QPainter::Antialiasing);
}

void StyleSketch::shape(const OutlineVertices& vertices, const QColor& colour, bool edged) {
    shape(AcDbPolyline(vertices, true).curve(), colour, edged);
}

void StyleSketch::shape(const Curve& outline, const QColor& colour, bool edged) {
    QPolygonF polygon;
    for (const AcGePoint3d& p : outline.points(16))
        polygon += place(p.x, p.y);
    painter.setPen(edged ? QPen(kLineColour, 1.5) : QPen(colour, 1.5));
    painter.setBrush(colour);
    painter.drawPolygon(polygon);
    painter.setBrush(Qt::NoBrush);
}

void StyleSketch::box(double x1, double y1, double x2, double y2, const QColor& colour) {
    shape({{{x1, y1}}, {{x2, y1}}, {{x2, y2}}, {{x1, y2}}}, colour);
}

void StyleSketch::ellipse(double width, double height) {
    painter.setPen(QPen(kLineColour, 1.5));
    painter.setBrush(kBoardColour);
    painter.drawEllipse(
        QRectF(place(50 - width / 2, 35 + height / 2), place(50 + width / 2, 35 - height / 2)));
    painter.setBrush(Qt::NoBrush);
}

void StyleSketch::line(double x1, double y1, double x2, double y2) {
    painter.setPen(QPen(kMeasureColour, 1));
    painter.drawLine(place(x1, y1), place(x2, y2));
}

void StyleSketch::name(double x, double y, const char* text) {
    painter.setPen(QPen(kMeasureColour, 1));
    painter.drawText(QRectF(place(x, y) - QPointF(20, 8), QSizeF(40, 16)), Qt::AlignCenter, text);
}

void StyleSketch::measure(double x1, double y1, double x2, double y2, const char* name) {
    drawMeasure(painter, place(x1, y1), place(x2, y2), name);
}

void StyleSketch::measureSides(double length, double width) {
    measure(0, -6, length, -6, "L");
    measure(-6, 0, -6, width, "W");
}

QPointF StyleSketch::place(double x, double y) const { return corner + QPointF(x, -y) * scale; }

void BoardStyle::draw(StyleSketch& sketch) const {
    std::optional<Curve> board = outline();
    AcGePoint3d low, high;
    if (!board || !board->extents(low, high))
        return;
    const AcGeVector3d size = high - low;
    const double scale = std::min(100 / size.x, 70 / size.y);
    board->transformBy(AcGeMatrix3d::scaling({scale, scale, scale}) *
                       AcGeMatrix3d::translation(AcGePoint3d() - low));
    sketch.shape(*board);
    sketch.measureSides(size.x * scale, size.y * scale);
}

void BdSty_Circle::draw(StyleSketch& sketch) const {
    sketch.ellipse(70, 70);
    sketch.measure(15, 35, 85, 35, "L");
}

void BdSty_Ellipse::draw(StyleSketch& sketch) const {
    sketch.ellipse(100, 70);
    sketch.measureSides();
}

void BdSty_FilletRect::draw(StyleSketch& sketch) const {
    sketch.shape(FilletRectOutline(100, 70, {16, 16, 16, 16}, 0));
    sketch.name(12, 10, "R1");
    sketch.name(88, 10, "R2");
    sketch.name(88, 60, "R3");
    sketch.name(12, 60, "R4");
    sketch.measureSides();
}

void BdSty_BossDesk::draw(StyleSketch& sketch) const {
    constexpr double a = 30, b = 50, c = 40, ang = 60;
    sketch.shape(BossDeskOutline(a, b, c, ang, 0));
    const auto p = BossDeskCorners(a, b, c, ang, 0);
    sketch.measure(-6, p[0].y, -6, p[5].y, "a");
    sketch.measure(p[0].x, p[0].y - 5, p[1].x, p[1].y - 5, "b");
    const AcGeVector2d inside = (p[2] - p[1]).perpVector().normal() * 6;
    sketch.measure(p[1].x + inside.x, p[1].y + inside.y, p[2].x + inside.x, p[2].y + inside.y, "c");
    sketch.line(p[1].x, p[1].y, p[1].x, 0);
    sketch.name(p[1].x + 8, p[1].y - 15, "ang");
}

void BdSty_PillarSide::draw(StyleSketch& sketch) const {
    constexpr double a = 18, b = 18, c = 45, r = 8;
    sketch.shape(PillarSideOutline(100, 70, a, b, c, r, 0));
    sketch.measure(-6, 70 - a, -6, 70, "a");
    sketch.measure(-6, 0, -6, b, "b");
    sketch.measure(0, 35, c, 35, "c");
    sketch.name(c - 9, b + 8, "r");
}

void BdSty_Random::draw(StyleSketch& sketch) const {
    sketch.shape(
        {{{0, 0}}, {{70, 0}, 0.4}, {{100, 35}}, {{80, 70}}, {{45, 70}, -0.5}, {{15, 70}}, {{0, 50}}});
    sketch.measureSides();
}

// The section in front, and the board behind it.
void BdSty_RandomSect::draw(StyleSketch& sketch) const {
    const OutlineVertices section{{{0, 10}},  {{80, 10}},       {{80, 24}, 0.6},
                                  {{64, 32}}, {{20, 32}, -0.5}, {{0, 24}}};
    constexpr int kSteps = 80;
    for (int i = kSteps; i >= 0; i--) {
        OutlineVertices moved = section;
        for (AcDbPolyline::Vertex& vertex : moved)
            vertex.point = vertex.point + AcGeVector2d{0.25, 0.3} * i;
        const bool end = i == 0 || i == kSteps;
        sketch.shape(moved, i == 0 ? kBoardColour : kCutColour, end);
    }
}

void HandleDoorStyle::draw(StyleSketch& sketch) const { drawDoor(sketch, handleUp, false); }
void BdSty_HwithGlass::draw(StyleSketch& sketch) const { drawDoor(sketch, true, true); }

void paintBoardStyle(QPainter& painter, QSize size, const BoardStyle& style) {
    StyleSketch sketch(painter, size);
    style.draw(sketch);
}
