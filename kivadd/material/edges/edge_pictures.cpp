/*
 * Paints what the edge dialogs show: a band's section on its board with the sizes named, the icons
 * of the profile kinds, and the joints of band and board. Sections come from sampleSection() with
 * fixed sizes, so the pictures explain the sizes and don't follow what is typed in. In a section
 * the board begins at x = 0, the band lies at negative x and y rises; the painting turns y over
 * for Qt and scales to the space it gets.
 */
#include "kivadd/material/edges/edge_pictures.h"

#include "kivadd/material/edges/edge_data.h"
#include "kivadd/material/sketches.h"
#include "platform/drawing/curve_entities.h"

#include <QIcon>
#include <QPainter>
#include <QPainterPath>

#include <algorithm>

namespace {

const QColor kBandColour(186, 116, 62);

constexpr double kThickness = 24;                         // of the board in the pictures
// Both lie within what AssertDataValid() of SealStyle4 and SealStyle5 leaves alone, so the sample
// isn't bent to another angle than the one marked in the picture.
constexpr double kSampleSlope = 25, kSampleTriangle = 55; // degrees
constexpr int kStepsPerArc = 24;

// A band that shows well what its sizes mean.
std::unique_ptr<AcDbPolyline> sampleSection(int kind) {
    tagSealStyleData styles;
    styles.style1.R = 11;
    styles.style2.R1 = 10;
    styles.style2.R2 = 6;
    styles.style4.SetValue(30, 6, kSampleSlope, kThickness, true, false, false, 0);
    styles.style5.Ang = kSampleTriangle;
    styles.style6.width = 5;
    if (kind == kSealCustom) { // nothing is drawn yet: a moulding
        constexpr double bulge = 0.4;
        return std::make_unique<AcDbPolyline>(std::vector<AcDbPolyline::Vertex>{{{0, 0}},
                                                                                {{0, kThickness}},
                                                                                {{-5, kThickness}, -bulge},
                                                                                {{-9, 17}},
                                                                                {{-12, 17}, 1},
                                                                                {{-12, 7}},
                                                                                {{-6, 7}},
                                                                                {{-6, 0}}},
                                              true);
    }
    SealEdge* profile = styles.Profile(kind);
    return profile ? profile->GetEdgeLinePtr(kThickness, 1) : nullptr;
}

// Arcs become short straight pieces here, and y is negated because Qt's grows downwards.
QPolygonF outline(const AcDbPolyline& section) {
    QPolygonF polygon;
    for (const AcGePoint3d& p : section.points(kStepsPerArc))
        polygon += QPointF(p.x, -p.y);
    return polygon;
}

// inwards has to be one unit long and in painter directions: the line is then 26 long and the name
// centred 9 beyond its end.
void drawRadius(QPainter& painter, QPointF onArc, QPointF inwards, const QString& name) {
    constexpr double length = 26;
    const QPointF end = onArc + inwards * length;
    painter.setPen(QPen(Qt::white, 1));
    painter.drawLine(onArc, end);
    painter.drawEllipse(onArc, 1.5, 1.5);
    painter.drawText(QRectF(end + inwards * 9 - QPointF(16, 8), QSizeF(32, 16)), Qt::AlignCenter, name);
}

// The angle between the horizontal and a line that rises to the right.
void drawAngle(QPainter& painter, QPointF corner, double degrees, const QString& name) {
    constexpr double radius = 30;
    const QRectF circle(corner - QPointF(radius, radius), QSizeF(2 * radius, 2 * radius));
    painter.setPen(QPen(Qt::white, 1));
    painter.drawLine(corner, corner + QPointF(radius + 4, 0));
    // Qt counts anticlockwise from three o'clock, so the arc starts on the horizontal line and
    // rises: 25 degrees are 400 here.
    painter.drawArc(circle, 0, int(degrees * 16)); // in sixteenths of a degree
    const QPointF beside = corner + QPointF(radius + 16, -8);
    painter.drawText(QRectF(beside - QPointF(16, 8), QSizeF(32, 16)), Qt::AlignCenter, name);
}

} // namespace

void paintSealProfile(QPainter& painter, QSize size, int kind) {
    painter.fillRect(QRect({}, size), kPaper);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto section = sampleSection(kind);
    if (!section)
        return;
    const QPolygonF band = outline(*section);
    const double bandWidth = -band.boundingRect().left();
    const double boardWidth = kThickness, margin = 8;
    // The smaller scale wins, so that both directions fit. A band 17 wide in 220 x 170 allows 220
    // / 49 = 4.5 across and 170 / 32 = 5.3 upwards; 4.5 is taken.
    const double scale =
        std::min(size.width() / (bandWidth + boardWidth + margin), size.height() / (kThickness + margin));
    // Where the section's origin goes. The band sticks out to the left and the board to the right,
    // so half their difference centres the whole.
    const QPointF corner((size.width() - (boardWidth - bandWidth) * scale) / 2,
                         (size.height() + kThickness * scale) / 2);
    const auto place = [&](double x, double y) { return corner + QPointF(x, -y) * scale; };

    painter.setPen(QPen(kLineColour, 1.5));
    painter.setBrush(kBoardColour);
    painter.drawRect(QRectF(place(0, kThickness), place(boardWidth, 0)));
    painter.setBrush(kBandColour);
    QPolygonF shown;
    // outline() has turned y over already and place() does it again, hence the minus.
    for (QPointF p : band)
        shown += place(p.x(), -p.y());
    painter.drawPolygon(shown);
    painter.setBrush(Qt::NoBrush);

    const bool hasHeight = kind != kSealHalfRound && kind != kSealStrip;
    if (hasHeight)
        drawMeasure(painter, place(boardWidth / 2, 0), place(boardWidth / 2, kThickness), "H");
    if (kind == kSealCustom)
        return;

    // Collected before drawing, since the names depend on their number: a single one is R, two are
    // R1 and R2 in the order of the vertices.
    std::vector<std::pair<QPointF, QPointF>> arcs; // a point on each, and the way to its centre
    const auto& v = section->vertices;
    // The angle sits at a fixed vertex, so this and the next case depend on the order in which the
    // section lists its points.
    if (kind == kSealTriangle)
        drawAngle(painter, place(v[2].point.x, v[2].point.y), kSampleTriangle, "Ang");
    if (kind == kSealDuckBill)
        drawAngle(painter, place(v[3].point.x, v[3].point.y), kSampleSlope, "Ang");
    for (size_t i = 0; i < v.size(); ++i) {
        if (v[i].bulge == 0)
            continue;
        const AcGePoint2d a = v[i].point, b = v[(i + 1) % v.size()].point;
        const AcGeVector2d chord = b - a;
        const AcGeVector2d outwards = -chord.perpVector() / chord.length();
        // A bulge is the height of an arc divided by half its chord: a chord of 20 with bulge 1
        // gives 10, the top of a half circle.
        const AcGePoint2d top = a + chord / 2 + outwards * (v[i].bulge * chord.length() / 2);
        // The way to the centre is against outwards, which negates both; y is turned over once
        // more for the painter, so only x keeps the minus.
        arcs.emplace_back(place(top.x, top.y), QPointF(-outwards.x, outwards.y));
    }
    for (size_t i = 0; i < arcs.size(); ++i)
        drawRadius(painter, arcs[i].first, arcs[i].second,
                   arcs.size() == 1 ? "R" : QString("R%1").arg(i + 1));
}

const QIcon& sealKindIcon(int kind) {
    // Made once at the first call and kept, so the returned reference stays valid.
    static const std::vector<QIcon> icons = [] {
        std::vector<QIcon> made(kSealKindCount);
        constexpr int side = 16;
        for (int kind = kSealOneRound; kind < kSealKindCount; ++kind) {
            QPixmap pixmap(side, side);
            pixmap.fill(Qt::transparent);
            const auto section = sampleSection(kind);
            const QPolygonF band = section ? outline(*section) : QPolygonF();
            const QRectF box = band.boundingRect();
            // A kind without a section has an empty box, which would mean dividing by zero below;
            // its icon stays transparent.
            if (!box.isEmpty()) {
                // Ends with this block, before the pixmap goes into the icon.
                QPainter painter(&pixmap);
                painter.setRenderHint(QPainter::Antialiasing);
                const double scale = (side - 2) / std::max(box.width(), box.height());
                // These apply from the last to the first: the band's centre goes to the origin, is
                // scaled there and then moved to the middle of the icon.
                painter.translate(side / 2.0, side / 2.0);
                painter.scale(scale, scale);
                painter.translate(-box.center());
                // The scale applies to the pen too, so this comes out one pixel wide.
                painter.setPen(QPen(kLineColour, 1 / scale));
                painter.setBrush(kBandColour);
                painter.drawPolygon(band);
            }
            made[kind] = QIcon(pixmap);
        }
        return made;
    }();
    return icons[kind > kSealNone && kind < kSealKindCount ? kind : kSealNone];
}

void paintEdgeJoint(QPainter& painter, QSize size, int type) {
    painter.fillRect(QRect({}, size), kPaper);
    painter.setRenderHint(QPainter::Antialiasing);
    // Drawn on a sheet of 120 x 100: the board from x = 45, its thickness from y = 15 to 85.
    const double scale = std::min(size.width() / 120.0, size.height() / 100.0);
    const QPointF shift((size.width() - 120 * scale) / 2, (size.height() - 100 * scale) / 2);
    const auto place = [&](double x, double y) { return shift + QPointF(x, y) * scale; };
    const auto box = [&](const QColor& colour, double x, double y, double w, double h) {
        painter.setPen(QPen(kLineColour, 1.5));
        painter.setBrush(colour);
        painter.drawRect(QRectF(place(x, y), place(x + w, y + h)));
    };

    // No separate band and no groove: the board's own edge is curved. The control point at x = 15
    // isn't reached; the curve goes out to x = 30.
    if (type == CEdge_Connect::kMilled) {
        QPainterPath board(place(110, 15));
        board.lineTo(place(45, 15));
        board.quadTo(place(15, 50), place(45, 85));
        board.lineTo(place(110, 85));
        board.closeSubpath();
        painter.setPen(QPen(kLineColour, 1.5));
        painter.setBrush(kBoardColour);
        painter.drawPath(board);
        return;
    }
    // Drawn first, since later boxes cover it; the tenon in turn is painted over its band.
    box(kBoardColour, 45, 15, 65, 70);
    switch (type) {
    case CEdge_Connect::kInlaidStrip: // a strip in the edge, with a narrower tongue behind it
        box(kBandColour, 45, 40, 22, 20);
        box(kBandColour, 67, 45, 14, 10);
        drawMeasure(painter, place(45, 66), place(67, 66), "H");
        drawMeasure(painter, place(67, 66), place(81, 66), "H1");
        break;
    case CEdge_Connect::kInlaidEdge: // a band with a tongue in the board
        box(kBandColour, 30, 15, 15, 70);
        box(kBandColour, 45, 40, 25, 20);
        drawMeasure(painter, place(45, 66), place(70, 66), "H");
        break;
    case CEdge_Connect::kTenon: // a tongue of the board in a thick band
        box(kBandColour, 12, 15, 33, 70);
        box(kBoardColour, 22, 40, 23, 20);
        drawMeasure(painter, place(22, 66), place(45, 66), "H");
        break;
    default:
        box(kBandColour, 35, 15, 10, 70);
        return;
    }
    // In the three joints that get here the groove runs from y = 40 to 60, so the same two
    // measures fit them.
    drawMeasure(painter, place(95, 15), place(95, 40), "L");
    drawMeasure(painter, place(95, 40), place(95, 60), "W");
}
